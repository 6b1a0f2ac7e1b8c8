/*
 * Lets tutorial steps act on screens and lets screens answer back. Steps show progress, press or
 * lock buttons and force elements on or off through these components, most of which are placed in
 * layouts and set up by their fields. Answers go out by ReportTutorialEvent with an event name,
 * for instance when the progress window has faded or when an object reaches a chosen moment of its
 * life. The forced elements instead listen to the tutorial UI manager and ask it about their own
 * id. The skip button ends the running tutorial and, when online, resets the game once the save is
 * done or its time is up.
 */
#include "client/tutorial/tutorial_widgets.h"

#include "client/app/core/app_core.h"
#include "client/devtools/debug_config.h"
#include "client/match/hud/energy_bar.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/progress/login_bonus_screen.h"
#include "client/screens/progress/login_bonus_steps.h"
#include "client/screens/store/store_assets.h"
#include "client/tutorial/highlight_element.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/button_extensions.h"
#include "client/ui/popups/tutorial_popups.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/clock.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

// ---- The progress window

const bool ZarnTutorialProgressWindow::s_known =
    engine::AddType<ZarnTutorialProgressWindow>("ZarnTutorialProgressWindow");

void ZarnTutorialProgressWindow::Describe(engine::Fields& fields) {
  UIElement::Describe(fields);
  // Names and arguments pair up by position, so a new field must go into both lists at the same
  // place.
  fields(
      "m_root, m_title, m_subTitle, m_slider, m_rewardIcon, m_completedVFX, m_tutorialProgressDisableEvent, "
      "m_highlightedSortingOrder, m_canvas",
      m_root, m_title, m_subTitle, m_slider, m_rewardIcon, m_completedVFX, m_tutorialProgressDisableEvent,
      m_highlightedSortingOrder, m_canvas);
}

void ZarnTutorialProgressWindow::OnStart() {
  UIElement::OnStart();
  m_slider->OnCompletedEvent.Add(*this, [this] {
    // Off and then on, because the effect plays on being switched on: one left on by an earlier
    // completion would not start again.
    for (bool shown : {false, true}) SetShown(m_completedVFX, shown);
  });
}

// Fills the window and fades it in, or, with the disabling title, only starts the fade out and
// leaves texts, slider and icon as they were.
void ZarnTutorialProgressWindow::Build(const std::string& title, const std::string& subTitle, float percentage,
                                       const std::string& label, const std::string& reward) {
  // A subtitle of "1500" gives 1500 / 1000 = 1.5 seconds; one that holds no number gives 3
  // seconds.
  if (title == kTitleAsArgCommandDisable) return FadeOutAfter(base::IntOf(subTitle).value_or(3000) / 1000.f);

  m_title->text = ZarnLoc::GetTranslationOrDefault(title);
  m_subTitle->text = ZarnLoc::GetTranslationOrDefault(subTitle);
  // The delay equals the length of the fade in below, so the slider starts to move when the window
  // is fully visible. The percentage and label are copied into the callback because the caller's
  // strings may be gone by then.
  engine::After(*this, 0.3f, [this, percentage, label] {
    m_slider->SetValueSmooth(percentage, 0.3f, engine::Ease::OutExpo);
    m_slider->SetLabel(label, true);
  }).RealTime();
  // Without a reward the icon keeps the picture it had. With one, the picture is set when its load
  // ends, which can be after the window has appeared.
  if (!reward.empty()) {
    m_chestSprite.Load(AssetsUtils::GetItemSpriteAddress(reward), [this](engine::Asset<Sprite> picture) {
      m_rewardIcon->sprite = m_rewardIcon->overrideSprite = picture;
    });
  }
  // The root must be active before the fade, or the rising alpha would show nothing.
  m_root->SetActive(true);
  engine::FadeTo(*m_root, 1, 0.3f);
}

void ZarnTutorialProgressWindow::FadeOutAfter(float seconds) {
  engine::After(*this, seconds, [this] {
    // The report waits for the end of the fade, so a waiting step goes on only when the window is
    // no longer visible. With the default of 3 seconds that is 3.5 seconds after the call.
    engine::FadeTo(*m_root, 0, 0.5f).OnEnd([this] { ReportTutorialEvent(m_tutorialProgressDisableEvent); });
  }).RealTime();
}

void ZarnTutorialProgressWindow::Highlight(bool highlighted) {
  // The sorting order is written in both cases, but it counts only while overriding is on;
  // switched off, the canvas sorts with its parent again.
  m_canvas->overrideSorting = highlighted;
  m_canvas->sortingOrder = m_highlightedSortingOrder;
}

// ---- Buttons

DEFINE_FIELDS(ZarnTutorialButtonClicker, UIElement);

// Presses the button on this same object, as if the player had; with no button there it logs an
// error and does nothing else.
void ZarnTutorialButtonClicker::Click() {
  Button* button = GetObject().Get<Button>();
  button ? button->Press() : engine::Log(engine::LogKind::Error, "Button is missing, forced click error");
}

void ZarnTutorialButtonClicker::SetInterative(bool interactable) {
  CanvasGroup* group = GetObject().Get<CanvasGroup>();
  if (!group) return engine::Log(engine::LogKind::Error, "CanvasGroup is missing, forced interactable error");
  // Both flags change together: a locked group neither reacts nor stops touches meant for what
  // lies behind it.
  group->interactable = group->blocksTouches = interactable;
}

void ZarnTutorialButtonClicker::Enable(const std::string& component, bool enable) {
  Object* child = ChildByNumberOrPath(GetObject(), component);
  if (!child) return;
  UIElement* element = child->Get<UIElement>();
  // A child that is a UIElement gets the call itself, so its own way of being enabled is kept; a
  // plain object is just switched. An unknown child is passed over.
  element ? element->Enable(enable) : child->SetActive(enable);
}

// Hears the first click of the game's button.
class ZarnTutorialButtonListener : public BaseButtonListener {
  FIELDS(ZarnTutorialButtonListener, BaseButtonListener);

  void OnWake() override {
    // Passes the button's click on to this listener's event. If the object has no
    // ButtonExtensions, no click is heard.
    if (auto* button = GetObject().Get<ButtonExtensions>()) m_clicks = button->onClick.Add([this] { onClick.Raise(); });
    onClick.Add(*this, [this] { Clicked(); });
  }
  // Ends the link to the button. The first click raises onClick, which comes here; a second one is
  // no longer passed on.
  void Clicked() override { m_clicks.End(); }

  base::Subscription m_clicks;
};

// The save would die with the core, and the tutorial begin again.
static Task<> ResetGameOnceSaved(Task<> save) {
  // The save gets at most this long. A save that hangs or is slow therefore delays the reset below
  // but cannot prevent it.
  const std::int64_t limit = base::SteadyNow() + SDK::RunningCore().GameData()->general.longTimeout;
  while (!save.Done() && base::SteadyNow() < limit) co_await base::MainQueue::NextFrame();
  co_await UnityCore::ResetGame();
}

DEFINE_FIELDS(SkipTutorialButton, MultipleClickButton, m_objectsToDestroyOnSkip);

void SkipTutorialButton::OnStart() {
  // The flag is static and outlives the button, so a skip from before a reset must be cleared
  // here.
  TutorialWasSkipped = false;
  // A missing config counts as not allowed, and the button hides itself.
  if (!ZarnConfig::Config() || !ZarnConfig::Config()->canSkipTutorial) SetActive(false);
}

// It cannot be seen, so it takes no touch that it has no use for.
void SkipTutorialButton::OnFrame() {
  if (Image* area = GetObject().Get<Image>()) area->SetCatchesTouches(IsTutorialRunning());
}

void SkipTutorialButton::InvokeAction() {
  SDK::TutorialManager* tutorials = CurrentTutorialManager();
  // With no tutorial running the taps do nothing, and the flag stays as it was.
  if (!tutorials || !tutorials->CurrentTutorial()) return;
  // Set before the skip, so that whatever runs during it can already see that the tutorial was
  // skipped.
  TutorialWasSkipped = true;
  for (const Ref<Object>& object : m_objectsToDestroyOnSkip) {
    // An object may have gone by itself since the layout was loaded, hence the test.
    if (object) engine::Destroy(*object);
  }
  tutorials->CurrentTutorial()->SkipTutorialForced();
  // The wait for the save is asked for after the skip, and runs detached so that the tap returns
  // at once. Offline there is no reset.
  if (!SDK::RunningCore().Config().offlineMode) base::Detach(ResetGameOnceSaved(tutorials->WaitForSave()));
}

class PlayTutorialButton : public Component {
  FIELDS(PlayTutorialButton, Component, m_tutorialName, m_startIfCompleted, m_button);

  void OnStart() override {
    OnTap(m_button, *this, [this] {
      // The name is typed into a layout, so spaces around it are cut: " intro " starts "intro".
      SDK::RunningCore().TutorialManager()->StartTutorial(std::string(base::Trim(m_tutorialName)), m_startIfCompleted);
    });
  }

  std::string m_tutorialName;
  bool m_startIfCompleted = true;
  Ref<Button> m_button;
};

// ---- Elements that steps force off and on

// Only the opposite forcing undoes one.
class ZarnTutorialForcedDeactivationElement : public Component {
  FIELDS(ZarnTutorialForcedDeactivationElement, Component, m_elementID, m_targetObjects, m_isCanvasGroup,
         m_isCanvasGroupVisibility, m_isObjectVisibility, m_isButton);

  void OnEnable() override { Run(Subscribe()); }

  // The manager may come later than this element, so it is awaited frame by frame before anything
  // is subscribed.
  Routine Subscribe() {
    while (!ZarnTutorialUIManager::HasInstance()) co_await engine::NextFrame{};
    ZarnTutorialUIManager& manager = *ZarnTutorialUIManager::Instance();
    m_deactivations = manager.OnCurrentForcedDeactivationChange.Add([this] { DoForcedDeactivation(); });
    m_activations = manager.OnCurrentForcedActivationChange.Add([this] { DoForcedActivation(); });
    // An id forced off before this element was enabled raised its event too early to be heard, so
    // the state is asked for once here.
    DoForcedDeactivation();
  }
  // The event carries no id: each change makes the element look up its own, and it acts only if
  // that is in the set. An id taken out of the set changes nothing here.
  void DoForcedDeactivation() {
    if (ZarnTutorialUIManager::Instance()->IsElementForcedToDeactivate(m_elementID)) Force(false);
  }
  void DoForcedActivation() {
    if (ZarnTutorialUIManager::Instance()->IsElementForcedActivate(m_elementID)) Force(true);
  }

  // Applies the ways chosen in the layout to each target; several may be on together. Parts that a
  // target lacks are skipped.
  void Force(bool on) {
    for (const Ref<Object>& target : m_targetObjects) {
      if (!target) continue;
      CanvasGroup* group = target->Get<CanvasGroup>();
      Button* button = target->Get<Button>();
      if (m_isCanvasGroup && group) group->interactable = on;
      // Changes only the alpha; whether the group can be used is up to the flag above.
      if (m_isCanvasGroupVisibility && group) group->alpha = on ? 1 : 0;
      if (m_isObjectVisibility) target->SetActive(on);
      if (m_isButton && button) button->interactable = on;
    }
  }

  std::string m_elementID;
  std::vector<Ref<Object>> m_targetObjects;
  bool m_isCanvasGroup = false, m_isCanvasGroupVisibility = false, m_isObjectVisibility = false, m_isButton = false;
  base::Subscription m_deactivations, m_activations;
};

// ---- Reports to the step that waits

class ZarnTriggerTutorialEvent : public Component {
  FIELDS(ZarnTriggerTutorialEvent, Component, m_eventName, m_executeOn);

 public:
  enum class ExecuteOn { Create, Enable, Begin, Disable, Destroy };

 private:
  void OnWake() override { Report(ExecuteOn::Create); }
  void OnEnable() override { Report(ExecuteOn::Enable); }
  void OnStart() override { Report(ExecuteOn::Begin); }
  void OnDisable() override { Report(ExecuteOn::Disable); }
  void OnDestroy() override { Report(ExecuteOn::Destroy); }
  // Every life-cycle method comes here with its moment, and only the one chosen in the layout is
  // reported. Moments that repeat, such as Enable, report each time.
  void Report(ExecuteOn moment) const {
    if (moment == m_executeOn) ReportTutorialEvent(m_eventName);
  }

  std::string m_eventName;
  ExecuteOn m_executeOn = ExecuteOn::Create;
};

// Enabling it shows the login bonus. A step that waits for that to close goes on also where it cannot be shown.
class ZarnTutorialOpenTimedLoginBonus : public UIElement {
  FIELDS(ZarnTutorialOpenTimedLoginBonus, UIElement);

 public:
  using UIElement::Enable;
  // The argument is ignored, so a call with false does the same as one with true.
  void Enable(bool) override try {
    if (PlayersLoginBonus().IsUnlocked()) {
      if (TutorialUtils::OnFtue()) Ref(TimedLoginUI::Instance())->Show();
    } else {  // not at once: that step begins to wait only after this call
      engine::After(*this, 0.1f, [] { ReportTutorialEvent(ZarnTimedLoginUI::TutorialEvent); });
    }
  } catch (const std::exception&) {
    // The exception ends here, so the step that made the call is not broken off by it.
    Logger::LogException(std::current_exception(), "Failed to open tutorial timed login bonus!");
  }
};

// ---- Popups

// A message with the chest that the running match gives.
class ZarnTutorialMatchPopup : public ZarnUIPopUp {
  FIELDS(ZarnTutorialMatchPopup, ZarnUIPopUp, m_rewardTitle, m_rewardName, m_rewardIcon);

 public:
  using ZarnUIPopUp::Show;
  void Show() override {
    // The base goes first, so the message is shown even when there is no match or chest to add.
    ZarnUIPopUp::Show();
    const SDK::Core& core = SDK::RunningCore();
    if (!core.MatchController()) return;
    // What is given depends on both the match's id and the player's current stadium.
    const std::vector<std::string> chests = core.GameData()->chestRewards.GetRewards(
        core.MatchController()->Setup()->id, core.User()->CurrentStadium()->id);
    Translate(m_rewardTitle, "Achievements/reward");
    // The title is already set by now; with no chest, the name and icon keep what they had.
    if (chests.empty()) return;
    // Only the first chest is shown, even if the list holds more.
    SetText(m_rewardName, ZarnLoc::GetChestDisplayName(chests.front()));
    if (m_rewardIcon) m_rewardIcon->sprite = CardsUtils::GetChestSprite(chests.front());
  }

 private:
  Ref<Text> m_rewardTitle, m_rewardName;
  Ref<Image> m_rewardIcon;
};

}  // namespace Kalvon::ZarnVorda
