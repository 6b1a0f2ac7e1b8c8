// The steps that ask a handler to show something.

#include "game/tutorial/game_steps.h"
#include "game/tutorial/handler_step.h"
#include "game/tutorial/handlers.h"

namespace Kalvon::ZarnVorda {
namespace {

// A popup's row. With both of its last arguments the popup is moved there.
struct ZarnPopUpData {
  // logId is only handed on to the reading of the id. All texts are copied out of the row, so the
  // popup does not depend on it later.
  ZarnPopUpData(const SDK::StepRow& row, bool logId)
      : popUpId(row.GetStringArg(0, logId)), message(row.Text(1)), title(row.Text(2)), buttonText(row.Text(3)) {
    // One coordinate alone is ignored, and the popup then stays where it opens.
    if (!row.GetArgs(4).IsNone() && !row.GetArgs(5).IsNone()) position = {row.Integer(4), row.Integer(5)};
  }

  void Show(ZarnPopUp& popups) const {
    popups.ZarnShowPopUp(popUpId, message, title, buttonText, false, false);
    Move(popups);
  }
  // Does nothing without a position, so callers need not test for one. The popup is found by its
  // id and is moved after it has been shown.
  void Move(ZarnPopUp& popups) const {
    if (position) popups.ChangeZarnPopupPosition(popUpId, position->x, position->y);
  }

  std::string popUpId, message, title, buttonText;
  std::optional<TargetPos> position;
};

// The row is read once, here, and the lambda keeps the result. Running the step again shows the
// same popup.
auto ShowPopUpOf(const SDK::StepRow& row) {
  return [popup = ZarnPopUpData(row, false)](ZarnPopUp& popups) { popup.Show(popups); };
}

auto ShowSensitivePopUpOf(const SDK::StepRow& row) {
  return [popup = ZarnPopUpData(row, true)](ZarnPopUp& popups) {
    popups.ShowSensitivePopUp(popup.popUpId, popup.message, popup.title, popup.buttonText);
    popup.Move(popups);
  };
}

// Column 3 is the closing time in this row, where the other popups have the text of their button.
// ZarnPopUpData reads it as that too, but the text is not used here.
auto ShowTimedPopUpOf(const SDK::StepRow& row) {
  return [closeTime = StepArgument::StrictNumber(3)(row), popup = ZarnPopUpData(row, true)](ZarnPopUp& popups) {
    popups.ShowTimedPopUp(popup.popUpId, popup.message, popup.title, closeTime);
    popup.Move(popups);
  };
}

// The target is in columns 2 and 3, after the card's index and the flag, which the list below
// reads itself.
TargetPos HandTargetOf(const SDK::StepRow& row) { return {row.Integer(2), row.Integer(3)}; }

// The picker, after a popup if the row names one.
class ShowFavTeamCommand : public SDK::TutorialStep {
 public:
  explicit ShowFavTeamCommand(const SDK::StepRow& row) {
    // An empty id means no popup, and then the other popup columns are not read at all.
    if (!row.Text(0).empty()) m_popup.emplace(row, true);
  }

 private:
  // The popup gets one chance: if its handler is missing now, it is skipped. The picker is
  // different, as Update keeps looking for its handler.
  void Execute() override {
    if (auto* popups = m_popup ? Handler<ZarnPopUp>() : nullptr) m_popup->Show(*popups);
    m_asked = false;
    Update();
  }
  void Update() override {
    // Updates go on while the player chooses, and m_asked keeps them from opening the picker
    // again. It is set before the call, so it already holds if the picker answers at once. The
    // picker's answer completes the step.
    if (auto* picker = m_asked ? nullptr : Handler<IShowFavTeam>()) {
      m_asked = true;
      picker->ShowFavTeamPopup(Completion());
    }
  }

  std::optional<ZarnPopUpData> m_popup;
  bool m_asked = false;
};

// Points at a tab until it is the open one.
class ActivateTabCommand : public SDK::TutorialStep {
 public:
  explicit ActivateTabCommand(const SDK::StepRow& row)
      : m_elementId(row.Text(0)), m_x(row.Integer(1)), m_y(row.Integer(2)) {}

 private:
  // A tab that is already open completes the step without a highlight ever being shown.
  void Execute() override { IsActive() ? Complete() : Highlight(true); }
  // The highlight is taken away before the step completes, as no later update of this step would
  // do it.
  void Update() override {
    if (!IsActive()) return;
    Highlight(false);
    Complete();
  }

  // A missing navigation bar counts as a tab that is not open, so the step waits for it.
  bool IsActive() {
    const auto* tabs = Handler<INavigationBar>();
    return tabs && tabs->GetActiveTab(m_elementId);
  }
  // Without the handler the step still works: it shows no highlight but completes once the tab is
  // open. Turning the highlight off passes the same element and offsets as turning it on.
  void Highlight(bool enabled) {
    if (auto* elements = Handler<IZarnHighlight>()) elements->ZarnHighlight(m_elementId, enabled, m_x, m_y, {});
  }

  std::string m_elementId;
  std::int32_t m_x, m_y;
};

class WaitForSceneTypeReadyCommand : public SDK::TutorialStep {
 public:
  explicit WaitForSceneTypeReadyCommand(const SDK::StepRow& row) : m_sceneType(row.Text(0)) {}

 private:
  // Asks in every update instead of listening for an event, so a scene that was ready before the
  // step began is noticed too. A missing handler counts as not ready.
  void Update() override {
    const auto* scenes = Handler<IWaitForSceneTypeReady>();
    if (scenes && scenes->IsSceneReady(m_sceneType)) Complete();
  }

  std::string m_sceneType;
};

// It changes nothing: the menu's navigation blocks itself during the first run.
class LockNavigationCommand : public SDK::TutorialStep {
 public:
  // The flag is read but its value is dropped, so true and false act alike.
  explicit LockNavigationCommand(const SDK::StepRow& row) { StepArgument::StrictBool(0)(row); }

 private:
  void Execute() override { Complete(); }
};

}  // namespace

// Ties each command name of the script to a handler's method or to one of the classes above. The
// names are spelled as scripts write them, some all in lower case, so tidying one up would break
// the rows that use it.
StepBuilders ScreenStepBuilders() {
  using namespace StepArgument;
  // The readers follow the order of the method's parameters, and their number is the column in the
  // row. Always fills a parameter that the row does not give: "settab" takes its index from column
  // 0 and passes true as the second argument. HandTargetOf shows that a reader may also combine
  // several columns into one argument. Changing a method's parameters means changing its readers
  // here too.
  return {
      // Popups
      Required<ZarnPopUp>("ZarnShowPopUp", ShowPopUpOf),
      Required<ZarnPopUp>("ShowSensitivePopUp", ShowSensitivePopUpOf),
      Required<ZarnPopUp>("ShowTimedPopUp", ShowTimedPopUpOf),
      Required("ClosePopUp", &ZarnPopUp::CloseZarnPopUp, LoggedText(0)),
      Required("ChangePopUpPosition", &ZarnPopUp::ChangeZarnPopupPosition, LoggedText(0), Integer(1), Integer(2)),
      IfRegistered("ZarnStepProgress", &IZarnStepProgress::ChangeZarnPopupStepProgress, Text(0), Text(1), Text(2),
                   Real(3), Text(4), Text(5)),

      // Elements
      CallsBack("ZarnHighlight", &IZarnHighlight::ZarnHighlight, Text(0), JsonBool(1), Integer(2), Integer(3)),
      IfRegistered("ZarnAlterUI", &IZarnAlterUI::ZarnAlterUI),
      IfRegistered("ZarnAlterUISetHighlightBGCookie",
                   &IZarnAlterUISetHighlightBGCookie::ZarnAlterUISetHighlightBGCookie, Text(0)),
      IfRegistered("ZarnButtonClick", &IZarnButtonActions::ZarnButtonClick, Text(0)),
      IfRegistered("ZarnButtonSetInteractive", &IZarnButtonActions::ZarnButtonSetInteractive, Text(0), JsonBool(1)),
      IfRegistered("ZarnForceDeactivation", &IZarnForceDeactivation::SetElementForcedDeactivation, Text(0),
                   JsonBool(1)),
      IfRegistered("ZarnForceActivation", &IZarnForceDeactivation::SetElementForcedActivation, Text(0), JsonBool(1)),
      IfRegistered("ZarnPulseCustomData", &IZarnPulseCustomData::ZarnPulseCustomData, Text(0), Text(1), Text(2)),
      IfRegistered("ZarnShowHelperCardUI", &IZarnShowHelperCardUI::ShowHelperCardUI, Text(0), JsonBool(1), Text(2)),

      // The main menu
      SDK::BuilderOf<ActivateTabCommand>("ActivateTab"),
      Required("settab", &INavigation::SetIndex, Integer(0), Always(true)),
      SDK::BuilderOf<LockNavigationCommand>("enablenavigation"),
      IfRegistered("AutoDisableNavigation", &IAutoDisableNavigation::SetAutoDisableNavigation, JsonBool(0)),
      IfRegistered("ChangePlayButtonMatch", &IChangePlayButtonMatch::ChangePlayButtonMatch, Text(0), JsonBool(1)),
      SDK::BuilderOf<ShowFavTeamCommand>("ShowFavTeam"),
      Required("setalias", &ISetAlias::ShowSetAlias),
      CallsBack("ShowRateApp", &IShowRateApp::Show),

      // Waits
      CallsBack("waitevent", &IWaitEvent::WaitEvent, Text(0)),
      CallsBack("WaitForActiveScene", &IWaitForActiveScene::WaitForActiveScene, Text(0)),
      SDK::BuilderOf<WaitForSceneTypeReadyCommand>("WaitForSceneTypeReady"),

      // The match's screens
      Required("HideMatchUIFeedback", &IHideMatchUIFeedback::HideUIFeedback, Text(0), StrictBool(1)),
      Required("ShowSetPlayButton", &ISetPlayButton::SetShowButton, JsonBool(0)),
      Required("ShowForceSetPlayButton", &IShowForceSetPlayButton::SetForceShowButton, Always(nullptr)),
      IfRegistered("ShowTrophiesMatchInResultUI", &IShowTrophiesMatchInResultUI::ShowTrophiesMatchInResultUI,
                   Integer(0)),
      Required("PauseQuantumSimulationOnAppPause", &IPauseQuantumSimulationOnAppPause::PauseQuantumSimulationOnAppPause,
               JsonBool(0)),
      IfRegistered("SendMatchAnalytics", &ITutorialMatchAnalyticsHandler::Setup, Text(0), Real(1)),
      IfRegistered("StopMatchAnalytics", &ITutorialMatchAnalyticsHandler::StopAnalytics),

      // Hands and the running back's marker
      Required("ShowHandOnInGameCard", &IShowHandOnInGameCard::ShowHandOnInGameCard, Integer(0), JsonBool(1),
               HandTargetOf),
      Required("ShowHandOnInGameCardToKickOffDestiny",
               &IShowHandOnInGameCardToKickOffDestiny::ShowHandOnInGameCardToKickOffDestiny, Integer(0), JsonBool(1)),
      Required("ShowHandOnInGameCardToQBDestiny", &IShowHandOnInGameCardToQBDestiny::ShowHandOnInGameCardToQBDestiny,
               Integer(0), JsonBool(1)),
      Required("ShowZoneAreaRBDestiny", &IZoneAreaRBDestiny::ShowZoneAreaRBDestiny, LoggedText(0)),
      Required("HideZoneAreaRBDestiny", &IZoneAreaRBDestiny::HideZoneAreaRBDestiny, LoggedText(0)),
  };
}

}  // namespace Kalvon::ZarnVorda
