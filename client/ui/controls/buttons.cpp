/*
 * Connects the buttons of a layout with the code that acts on them. ButtonBlock and ButtonSave are
 * handed their action by an owner, while BaseButtonListener, MultipleClickButton and
 * MultiLabelButtonUI subscribe by themselves in OnWake. The two key components look at the input
 * on every frame and call Press, so that a key takes the place of a tap. ExitButtonController
 * decides once, at its start, whether its object stays active.
 */
#include "client/ui/controls/buttons.h"

#include "client/ui/common/views.h"
#include "client/ui/popups/back_key.h"
#include "client/ui/popups/fade_background.h"
#include "platform/engine/drive/sight.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ButtonBlock, Component, m_button);

void ButtonBlock::Initialize(std::function<void(ButtonBlock&)> actionOnTapped) {
  // The lambda owns the action and passes this block along, so one handler can serve several
  // blocks and still tell which was tapped.
  m_actionOnTapped = m_button->clicked.Add([this, action = std::move(actionOnTapped)] { action(*this); });
}

DEFINE_FIELDS(ButtonSave, Component, m_button);

void ButtonSave::Initialize(std::function<void()> actionOnTapped) {
  m_actionOnTapped = m_button->clicked.Add(std::move(actionOnTapped));
}

DEFINE_FIELDS(ButtonUIElement, UIElement, m_objectToEnable);

void ButtonUIElement::Highlight(bool highlighted) { SetShown(m_objectToEnable, highlighted); }

DEFINE_FIELDS(BaseButtonListener, Component, onClick, m_button);

void BaseButtonListener::OnWake() {
  // The button has to be settled before the next line subscribes to it.
  DefaultToOwn(m_button, *this);
  m_button->clicked.Add(*this, [this] { onClick.Raise(); });
  onClick.Add(*this, [this] { Clicked(); });
}

DEFINE_FIELDS(MultipleClickButton, Component, m_clicksToActivate, m_onClickAction, m_restartCount, m_eventName);

void MultipleClickButton::OnWake() {
  Button* button = GetObject().Get<Button>();
  if (!button) return;
  m_currentClicks = m_clicksToActivate;
  // Drops whatever was listening to the button before, so that a single tap sets off nothing but
  // the count.
  button->clicked.Clear();
  button->clicked.Add(*this, [this] { Count(); });
}

void MultipleClickButton::Count() {
  // With 5 clicks to activate, the taps leave 4, 3, 2, 1 and 0, and the fifth acts. The test keeps
  // the count from going below 0 when it is not restarted.
  if (m_currentClicks > 0) --m_currentClicks;
  Logger::Log("Clicks to activate {}: {}", m_eventName, m_currentClicks);
  if (m_currentClicks > 0) return;
  // Refilled before the action runs, so the action already finds a fresh count; with 5 clicks the
  // next call comes at the tenth tap.
  if (m_restartCount) m_currentClicks = m_clicksToActivate;
  InvokeAction();
}

DEFINE_FIELDS(MultiLabelButtonUI, Component, m_label, m_animator);

void MultiLabelButtonUI::OnWake() {
  OnTap(GetObject().Get<Button>(), *this, [this] { Step(); });
}

void MultiLabelButtonUI::AddLabel(int value, std::string label) {
  m_labels.push_back({value, std::move(label)});
  // The first label is shown at once, since m_index is 0 and points at it; later ones wait for
  // their turn.
  if (m_labels.size() == 1) UpdateCurrentLabel();
}

void MultiLabelButtonUI::UpdateLabelValue(int value, std::string label) {
  auto entry = std::ranges::find(m_labels, value, &KeyValue::value);
  if (entry == m_labels.end()) {
    return Logger::LogError("Trying to update label {} in MultiLabelButtton but it doesn't exist", value);
  }
  entry->label = std::move(label);
}

void MultiLabelButtonUI::Step() {
  if (m_labels.empty()) return;
  // Wraps round at the end: with three labels the index goes 0, 1, 2, 0. The empty list has
  // returned above, as a remainder by 0 is undefined.
  m_index = (m_index + 1) % m_labels.size();
  UpdateCurrentLabel();
  OnClickEvent.Raise(*this);
  if (m_animator) m_animator->Play("default");
}

DEFINE_FIELDS(ZarnMapButtonKey, Component, m_key, m_button);

void ZarnMapButtonKey::OnStart() {
  if (!m_button) engine::Destroy(*this);
}

void ZarnMapButtonKey::OnFrame() {
  if (m_button && engine::KeyWentDown(m_key)) m_button->Press();
}

// The back key works the button where a finger could, once it has nothing left to close.
class BackKeyButton : public Component {
  FIELDS(BackKeyButton, Component);

  void OnFrame() override {
    // BeginAnew is asked first, and so on every frame, also while there is still something open to
    // close.
    if (!m_presses.BeginAnew() || !FadeBackgroundUI::CloseStackIsEmpty()) return;
    if (engine::Sight().ReachOf(GetObject()).point) Ref(GetObject().Get<Button>())->Press();
  }

  BackKeyPresses m_presses;
};

DEFINE_FIELDS(ExitButtonController, Component);

void ExitButtonController::OnStart() {
  constexpr std::string_view kTutorialMatches[] = {"tutorialOffense", "tutorialDefense", "tutorialFinal"};
  const SDK::MatchController* match = SDK::Core::Instance() ? SDK::Core::Instance()->MatchController() : nullptr;
  // Without a core or a match the object keeps the state it has.
  if (!match) return;
  const bool isTutorial = match->Setup() && std::ranges::count(kTutorialMatches, match->Setup()->id) > 0;
  if (match->Mode() == SDK::MatchMode::Online || isTutorial) SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
