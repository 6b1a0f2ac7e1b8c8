/*
 * Carries out the tutorial's steps on the game's widgets: it finds or creates them by id, fills
 * popups, highlights and presses elements, and calls back when something awaited has happened. It
 * registers itself as the handler of the step interfaces once a tutorial manager exists. The
 * widget methods share a pattern: get the element from the registry, ask its object for the
 * component needed and do nothing if there is none. Between calls it keeps the last popup's id,
 * one awaited event, the forced elements and which kind of scene was initialized last.
 */
#include "client/tutorial/tutorial_ui_manager.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/ui_manager.h"
#include "client/match/hud/status_bar_base.h"
#include "client/screens/account/alias_popup.h"
#include "client/screens/account/rate_prompts.h"
#include "client/screens/common/badges.h"
#include "client/tutorial/fade_overlay.h"
#include "client/tutorial/highlight_element.h"
#include "client/tutorial/play_card_zone.h"
#include "client/tutorial/tutorial_widgets.h"
#include "client/tutorial/visuals_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/buttons.h"
#include "client/ui/popups/plain_popups.h"
#include "client/ui/popups/tutorial_popups.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

template <class Kind>
Kind* CarriedBy(const UIElement* element) {
  // Looks on the element's object, not at the element itself, so the wanted component may sit
  // beside it. Null goes through, which lets callers pass a failed lookup straight in.
  return element ? element->GetObject().Get<Kind>() : nullptr;
}

void SetListed(std::set<std::string>& list, const std::string& id, bool listed) {
  // The list is a set, so forcing an id twice needs only one release, and releasing an id that is
  // not listed changes nothing.
  listed ? (void)list.insert(id) : (void)list.erase(id);
}

}  // namespace

DEFINE_FIELDS(ZarnTutorialUIManager, MonoSingleton, delayStep, maxWaitTime);

// It is older than the core.
Routine ZarnTutorialUIManager::RegisterHandlers() {
  while (!CurrentTutorialManager()) co_await engine::NextFrame{};
  RegisterTutorialHandler<ITutorialUIManager, IShowPopUp, IHighlight, IHighlightLastMessage, IHighlightUnit,
                          IWaitClosePopUpHandler, IEnableElement, IWaitButton, IWaitEvent, IChangePlayButtonMatch,
                          ZarnPopUp, IZarnStepProgress, IZarnForceDeactivation, ISetAlias,
                          IPauseQuantumSimulationOnAppPause, IShowRateApp, IUpgradeCard, IWaitForActiveScene,
                          IZarnHighlight, ISetPlayButton, IAutoDisableNavigation, IZarnButtonActions,
                          IZarnPulseCustomData, ISetupTutorialMatch, IZarnAlterUI, IZarnAlterUISetHighlightBGCookie,
                          IZoneAreaRBDestiny, IWaitForSceneTypeReady, IJustInTimeHandler, IZarnShowHelperCardUI>(*this);
  UnityCore* app = UnityCore::Instance();
  if (!app) co_return;
  // Both flags are written together, so that the readiness of one scene ends as soon as the other
  // is initialized.
  auto setScene = [this](bool isMatch) {
    m_matchSceneInitialized = isMatch;
    m_mainMenuSceneInitialized = !isMatch;
  };
  app->OnMatchSceneInitialized.Add(*this, [setScene] { setScene(true); });
  app->OnMainMenuInitialized.Add(*this, [setScene](bool) { setScene(false); });
}

// ---- Elements

UIElement* ZarnTutorialUIManager::GetActiveUIElement(const std::string& elementId, bool logError) const {
  UIElement* element = Find(elementId);
  if (!element && logError) Logger::LogError("[TutorialManager] Couldn't get active UI element: {}", elementId);
  return element;
}

UIElement* ZarnTutorialUIManager::InstantiateUIELement(const std::string& elementId, bool logError, bool logWarning) {
  UIElement* element = Find(elementId);
  if (element && logError) Logger::LogError("UIElement already being shown: {}", elementId);
  // An element that is there already is returned, not refused, so showing a popup again under the
  // same id puts the new text into the open widget.
  return element ? element : Instantiate(elementId, logWarning);
}

void ZarnTutorialUIManager::Highlight(const std::string& elementId, bool enabled) {
  // The lookup is the silent one: a missing element is not logged as an error here.
  HighlightAddress([this](const std::string& id) { return Find(id); }, elementId, enabled);
}

void ZarnTutorialUIManager::Enable(const std::string& element, bool enable) {
  EnableAddress([this](const std::string& id) { return Find(id); }, element, enable);
}

void ZarnTutorialUIManager::ZarnHighlight(const std::string& elementId, bool enabled, std::int32_t x, std::int32_t y,
                                          std::function<void()> onHighlight) {
  // The highlight may have to wait over many frames, so this returns at once and the callback
  // reports when it is done.
  Run(HighlightWhenActive(elementId, enabled, x, y, std::move(onHighlight)));
}

// The id and the callback are taken by value because the routine outlives the call; references
// would dangle after its first wait. There is no time limit: it waits until the id is registered.
Routine ZarnTutorialUIManager::HighlightWhenActive(std::string elementId, bool enabled, int x, int y,
                                                   std::function<void()> onHighlight) {
  if (!Find(elementId)) Logger::Log("[FTUE] ZarnHighlight: waiting {} to be active", elementId);
  while (!Find(elementId)) co_await engine::NextFrame{};
  // The callback belongs to a highlight that took place: an element of another type gets neither
  // the highlight nor the call.
  if (auto* element = dynamic_cast<TutorialMenuHighlightElement*>(Find(elementId))) {
    element->ZarnHighlight(enabled, x, y);
    RunIfSet(onHighlight);
  }
}

void ZarnTutorialUIManager::ZarnAlterUISetHighlightBGCookie(const std::string& spriteId) {
  TutorialFadeUI* overlay = TutorialFadeUI::Instance();
  // An empty id asks for the default cookie, so a step can undo an earlier choice without knowing
  // that cookie's name.
  if (overlay) overlay->SetCookie(spriteId.empty() ? TutorialFadeUI::kCookieDefaultFullFilled : spriteId, true);
}

void ZarnTutorialUIManager::ShowHelperCardUI(const std::string& elementId, bool enable, const std::string& message) {
  if (auto* element = dynamic_cast<TutorialMenuHighlightElement*>(Find(elementId))) {
    element->ShowHelperCardUI(enable, message);
  }
}

void ZarnTutorialUIManager::WaitButtonTap(const std::string& buttonAddress, std::function<void()> callback) {
  Logger::Log("Waiting for button {}", buttonAddress);
  UIElement* element = Find(buttonAddress);
  // Without the button no tap can come, so the step goes on at once instead of getting stuck.
  if (!element) return callback();
  auto* listener = CarriedBy<BaseButtonListener>(element);
  if (!listener) listener = &element->GetObject().Add<BaseButtonListener>();
  // The handler has to end its own subscription, which exists only after Add has returned. Both
  // sides therefore share this holder, which is filled afterwards. The first tap ends the
  // subscription before it calls back, so one wait is answered once.
  auto waiting = std::make_shared<base::Subscription>();
  *waiting = listener->onClick.Add([waiting, callback = std::move(callback)] {
    waiting->End();
    callback();
  });
}

void ZarnTutorialUIManager::ZarnButtonClick(const std::string& elementId) {
  // The element is created if it is not registered yet; a press is passed on only if its object
  // carries a clicker.
  if (auto* clicker = CarriedBy<ZarnTutorialButtonClicker>(InstantiateUIELement(elementId))) clicker->Click();
}

void ZarnTutorialUIManager::ZarnButtonSetInteractive(const std::string& elementId, bool setInteractive) {
  if (auto* clicker = CarriedBy<ZarnTutorialButtonClicker>(InstantiateUIELement(elementId))) {
    clicker->SetInterative(setInteractive);
  }
}

void ZarnTutorialUIManager::ZarnPulseCustomData(const std::string& key, const std::string& data, const std::string&) {
  if (key != "TrainingCamp_FirstOpen") return;
  // For this key the data is the id of the element that carries the badge; if it is not
  // registered, the pulse is dropped.
  if (auto* badge = CarriedBy<ZarnBadgeTrainingCampFromCustomDataPulse>(Find(data))) badge->SetFirstBadge("1");
}

void ZarnTutorialUIManager::ChangeZarnPopupStepProgress(const std::string& elementId, const std::string& title,
                                                        const std::string& subTitle, float percentage,
                                                        const std::string& label, const std::string& reward) {
  // Only updates a window that is open already; unlike the popup methods, it does not create one.
  if (auto* window = CarriedBy<ZarnTutorialProgressWindow>(Find(elementId))) {
    window->Build(title, subTitle, percentage, label, reward);
  }
}

void ZarnTutorialUIManager::SetElementForcedDeactivation(const std::string& elementId, bool forced) {
  // An id is in at most one of the two lists, so it leaves the other one first, even when the
  // force is being released. The first event is raised in between, when listeners find the id in
  // neither list. Forcing an element off and then on thus ends with it in the activations alone.
  m_currentForcedActivations.erase(elementId);
  OnCurrentForcedActivationChange.Raise();
  SetListed(m_currentForcedDeactivations, elementId, forced);
  TutorialFadeUI* overlay = TutorialFadeUI::Instance();
  // The overlay is also told directly, before the listeners hear of the change.
  if (elementId == "TutorialFadeUI" && forced && overlay) overlay->Deactivate({}, true);
  OnCurrentForcedDeactivationChange.Raise();
}

void ZarnTutorialUIManager::SetElementForcedActivation(const std::string& elementId, bool forced) {
  m_currentForcedDeactivations.erase(elementId);
  OnCurrentForcedDeactivationChange.Raise();
  SetListed(m_currentForcedActivations, elementId, forced);
  // For this id the flag goes to the menu's manager too: forcing makes the navigation toggleable
  // and releasing takes that back.
  if (elementId == "Navigation" && UIManager::Instance()) UIManager::Instance()->IsNavigationToggleable(forced);
  OnCurrentForcedActivationChange.Raise();
}

// ---- Popups

template <class Kind>
Kind* ZarnTutorialUIManager::ObtainPopup(const std::string& popUpId) {
  // Stored before the lookup, so the id counts as the last popup even if the widget cannot be
  // created or lacks the wanted component.
  m_lastTutorialPopup = popUpId;
  return CarriedBy<Kind>(InstantiateUIELement(popUpId));
}

void ZarnTutorialUIManager::ShowPopUp(const std::string& popUpId, const std::string& title,
                                      const std::string& message) {
  // The order changes here: the step gives the title first, the popup takes the message first.
  if (auto* popup = ObtainPopup<ZarnUIPopUp>(popUpId)) popup->Show(message, title);
}

void ZarnTutorialUIManager::ShowSimplePopUp(const std::string& popUpId, const std::string& message,
                                            const std::string& variant) {
  // Asks for the bare element, since three kinds of popup can answer this step; the first kind
  // found on the object gets the text. An empty variant selects the shorter call, which leaves the
  // look to the popup's defaults. Only the plain kind is handed a text that has been translated
  // here.
  const UIElement* element = ObtainPopup<UIElement>(popUpId);
  if (auto* popup = CarriedBy<ZarnUIPopUp>(element)) {
    variant.empty() ? popup->Show(message) : popup->Show(message, "", variant, false);
  } else if (auto* simple = CarriedBy<ZarnUISimplePopUp>(element)) {
    variant.empty() ? simple->Show(message) : simple->Show(message, variant);
  } else if (auto* plain = CarriedBy<UISimplePopUp>(element)) {
    plain->Show(UnityCore::GetTranslationOrDefault(message));
  }
}

void ZarnTutorialUIManager::ZarnShowPopUp(const std::string& popUpId, const std::string& message,
                                          const std::string& title, const std::string& buttonText, bool showTop,
                                          bool hideBackground) {
  if (auto* popup = ObtainPopup<ZarnUIPopUp>(popUpId)) popup->Show(message, title, buttonText, hideBackground);
  // Comes after the showing, because the position is changed through a new lookup of the id, which
  // has to be registered by then.
  if (showTop) ChangePopupPositionToTop(popUpId);
}

void ZarnTutorialUIManager::ShowSensitivePopUp(const std::string& popUpId, const std::string& message,
                                               const std::string& title, const std::string& buttonText) {
  if (auto* popup = ObtainPopup<ZarnUIPopUp>(popUpId)) {
    // Set before the text is handed over, so the popup already knows it when it is shown.
    popup->SetSensitive();
    popup->Show(message, title, buttonText, false);
  }
}

void ZarnTutorialUIManager::ShowTimedPopUp(const std::string& popUpId, const std::string& message,
                                           const std::string& title, float closeTime) {
  if (auto* popup = ObtainPopup<ZarnUITimedPopUp>(popUpId)) popup->Show(message, title, closeTime);
}

// One that fades out counts as closed, or the next text of its id would go with it.
void ZarnTutorialUIManager::CloseZarnPopUp(const std::string& popUpId) {
  UIElement* popup = Find(popUpId);
  if (!popup) return;
  // An element that belongs to the scene keeps its entry, so that the next step with this id can
  // find it again instead of creating a second one.
  if (!popup->SceneElement()) Remove(*popup);
  popup->Close();
}

void ZarnTutorialUIManager::ChangeZarnPopupPosition(const std::string& popUpId, std::int32_t posX, std::int32_t posY) {
  if (auto* popup = CarriedBy<ZarnUIPopUpBase>(Find(popUpId))) popup->SetPosition(Vec2(posX, posY));
}

void ZarnTutorialUIManager::ChangePopupPositionToTop(const std::string& popUpId) {
  if (auto* popup = CarriedBy<ZarnUIPopUpBase>(Find(popUpId))) {
    // Stretches the popup along the upper edge of its parent. With the pivot at its own top right
    // corner, the zero offset below puts its top edge exactly on that edge.
    popup->SetAnchors({0, 1}, {1, 1});
    popup->SetPivot({1, 1});
    popup->SetPosition({0, 0});
    popup->EnableNotchUIHelper();
  }
}

// ---- Waits

void ZarnTutorialUIManager::WaitEvent(const std::string& eventName, std::function<void()> callback) {
  // There is room for one wait: a new one replaces the event and drops the callback of the one
  // before.
  m_waitedEvent = eventName;
  m_eventCompleted = std::move(callback);
}

void ZarnTutorialUIManager::EventCompleted(const std::string& eventName) {
  // Upper and lower case count as equal. An event that comes while nothing is awaited is only
  // logged and not kept for a later wait.
  if (m_waitedEvent.empty() || !base::EqualsIgnoringCase(eventName, m_waitedEvent)) {
    return Logger::Log("Completed event: {}, expecting : {}", eventName, m_waitedEvent);
  }
  Logger::Log("Completed event: {}", eventName);
  // Both parts are cleared before the callback runs, because it may call WaitEvent for the next
  // step; clearing afterwards would wipe out that new wait.
  m_waitedEvent.clear();
  RunIfSet(std::exchange(m_eventCompleted, nullptr));
}

void ZarnTutorialUIManager::WaitForActiveScene(const std::string& sceneName, std::function<void()> callback) {
  base::Detach(AwaitActiveScene(sceneName, std::move(callback)));
}

Task<> ZarnTutorialUIManager::AwaitActiveScene(std::string sceneName, std::function<void()> callback) {
  for (int waited = 0; engine::Scenes::ActiveName() != sceneName; waited += delayStep) {
    // A limit of 0 means to wait without end. The limit is checked between steps and can be
    // overrun by part of one: with steps of 100 and a limit of 250 it gives up at 300
    // milliseconds.
    if (maxWaitTime != 0 && waited > maxWaitTime) break;
    co_await base::MainQueue::Delay(delayStep);
  }
  // Also reached when the time has run out, so the callback cannot take it for granted that the
  // scene is active.
  callback();
}

bool ZarnTutorialUIManager::IsSceneReady(const std::string& scene) const {
  // A match needs its status display as well as the flag. A name other than these two is not ready
  // at any time.
  if (scene == "Match") return m_matchSceneInitialized && MatchStatusUI::HasInstance();
  return scene == "MainMenu" && m_mainMenuSceneInitialized;
}

// ---- The menu

void ZarnTutorialUIManager::ChangePlayButtonMatch(const std::string& matchType, bool enable) {
  MatchType = matchType;
  OverrideMatchType = enable;
}

void ZarnTutorialUIManager::SetAutoDisableNavigation(bool enable) {
  if (UIManager::HasInstance()) UIManager::SetAutomaticNavigationDisableOnStart(enable);
}

void ZarnTutorialUIManager::SelectCard(std::int32_t slotId) {
  // An interruption is not undone by a tap. Otherwise the expected card moves the state on, and a
  // different one sends it back to waiting.
  if (m_currentState == UpgradeCardStates::Interrupted) return;
  m_currentState = slotId == m_expectedCard ? UpgradeCardStates::ClickedCard : UpgradeCardStates::WaitingChangeState;
}

void ZarnTutorialUIManager::ShowSetAlias() {
  auto* menu = SDK::RunningCore().GameStateManager()->GetState<SDK::MenuState>();
  // Both are checked before a state is built, so a call from elsewhere leaves the menu's states as
  // they were.
  if (!menu || !SettingsPopup::Instance()) return Logger::LogError("The name can be set in the main menu only");
  menu->InitNewChildState(menu->GetCore().GameStateBuilder()->BuildGameState<SDK::PlayerSettingsState>());
  SettingsPopup::Instance()->OnShowContent();
}

void ZarnTutorialUIManager::Show(std::function<void()> completedCallback) {
  ExperimentRateAppHandler::Show(std::move(completedCallback));
}

// ---- The match

void ZarnTutorialUIManager::PauseQuantumSimulationOnAppPause(bool enable) {
  UnityCore::Instance()->UseDeltaTimeOnUpdate = enable;
}

void ZarnTutorialUIManager::ShowZoneAreaRBDestiny(const std::string& popUpId) {
  if (auto* marker = CarriedBy<TutorialShowZoneAreaRB>(InstantiateUIELement(popUpId))) {
    // Only the carrier's depth is passed on: the marker moves up and down the screen alone, so the
    // place across the field can stay 0.
    marker->SetPosition({0, TutorialVisualsController::GetBallCarrierPosition().y});
  }
}

}  // namespace Kalvon::ZarnVorda
