/*
 * Sets the contracts between tutorial steps or hints and the screens: abstract interfaces, with a
 * few plain types for their arguments. A caller looks a handler up by interface type when it needs
 * it, so a screen may register later than a waiting step starts. Operations that return nothing
 * suit HandlerStepBuilder, which passes the row's arguments in parameter order and, for a step
 * that is called back, the completion last; a changed signature therefore changes the readers of
 * its step. Members that return a value are for callers that ask again until the answer suits
 * them.
 */
#pragma once
// What the game's tutorial steps and hints ask of the screens, beside the SDK's handlers and those of the match's HUD.
// A screen registers under each interface that it serves (handler_lookup.h).
// Messages, titles and button texts are terms.

#include <cstdint>
#include <functional>
#include <string>

#include "game/match/match_screen_handlers.h"
#include "sdk/tutorial/tutorial_handlers.h"

namespace Kalvon::ZarnVorda {

// A declaration is enough here, because the struct is only passed and returned by reference below.
struct TutorialMatchSetup;

// ---- Popups

class ZarnPopUp {
 public:
  virtual ~ZarnPopUp() = default;
  // The message stands before the title, and as all four texts are strings, swapped arguments
  // still compile. The id is what CloseZarnPopUp and ChangeZarnPopupPosition take later.
  virtual void ZarnShowPopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                             const std::string& buttonText, bool showTop, bool hideBackground) = 0;
  // The first touch anywhere closes this one.
  virtual void ShowSensitivePopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                                  const std::string& buttonText) = 0;
  // Takes no completion, so a HandlerStep that requires it ends with the call and not when the
  // popup closes.
  virtual void ShowTimedPopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                              float closeTime) = 0;
  virtual void CloseZarnPopUp(const std::string& popUpId) = 0;
  virtual void ChangeZarnPopupPosition(const std::string& popUpId, std::int32_t posX, std::int32_t posY) = 0;
  // Returns a reference, so the implementation has to keep the string itself and cannot build it
  // for the answer.
  virtual const std::string& LastTutorialPopup() const = 0;
};

class IZarnStepProgress {
 public:
  virtual ~IZarnStepProgress() = default;
  // The percentage sits between the texts, so a step's readers must follow exactly this order:
  // element, title, subtitle, number, label, reward.
  virtual void ChangeZarnPopupStepProgress(const std::string& elementId, const std::string& title,
                                           const std::string& subTitle, float percentage, const std::string& label,
                                           const std::string& reward) = 0;
};

// ---- Elements

class IZarnHighlight {
 public:
  virtual ~IZarnHighlight() = default;
  // Waits for the element. x and y displace the hand; the callback may be empty.
  virtual void ZarnHighlight(const std::string& elementId, bool enabled, std::int32_t x, std::int32_t y,
                             std::function<void()> onHighlight) = 0;
};

class IZarnAlterUI {
 public:
  virtual ~IZarnAlterUI() = default;
  virtual void ZarnAlterUI() = 0;
};

class IZarnAlterUISetHighlightBGCookie {
 public:
  virtual ~IZarnAlterUISetHighlightBGCookie() = default;
  virtual void ZarnAlterUISetHighlightBGCookie(const std::string& spriteId) = 0;
};

class IZarnButtonActions {
 public:
  virtual ~IZarnButtonActions() = default;
  virtual void ZarnButtonClick(const std::string& elementId) = 0;
  virtual void ZarnButtonSetInteractive(const std::string& elementId, bool setInteractive) = 0;
};

class IZarnForceDeactivation {
 public:
  virtual ~IZarnForceDeactivation() = default;
  virtual void SetElementForcedDeactivation(const std::string& elementId, bool forced) = 0;
  virtual void SetElementForcedActivation(const std::string& elementId, bool forced) = 0;
};

class IZarnPulseCustomData {
 public:
  virtual ~IZarnPulseCustomData() = default;
  virtual void ZarnPulseCustomData(const std::string& key, const std::string& data, const std::string& extra) = 0;
};

class IZarnShowHelperCardUI {
 public:
  virtual ~IZarnShowHelperCardUI() = default;
  virtual void ShowHelperCardUI(const std::string& elementId, bool enable, const std::string& message) = 0;
};

// ---- The main menu

class INavigationBar {
 public:
  virtual ~INavigationBar() = default;
  // The id is a view, unlike the string references elsewhere: an implementation that keeps it
  // after the call must copy it.
  virtual bool GetActiveTab(std::string_view elementId) const = 0;
};

class INavigation {
 public:
  virtual ~INavigation() = default;
  // A row need not supply both arguments: with Integer(0) and Always(true) as readers, a row whose
  // argument 0 is 2 gives SetIndex(2, true).
  virtual void SetIndex(int index, bool animate) = 0;
};

class IAutoDisableNavigation {
 public:
  virtual ~IAutoDisableNavigation() = default;
  virtual void SetAutoDisableNavigation(bool enable) = 0;
};

class IChangePlayButtonMatch {
 public:
  virtual ~IChangePlayButtonMatch() = default;
  virtual void ChangePlayButtonMatch(const std::string& matchType, bool enable) = 0;
};

class IShowFavTeam {
 public:
  virtual ~IShowFavTeam() = default;
  // The screen has to invoke completedAction in the end. A step built with CallsBack calls this
  // once and then never completes by itself, so a dropped callback leaves the tutorial standing at
  // that step.
  virtual void ShowFavTeamPopup(std::function<void()> completedAction) = 0;
};

class ISetAlias {
 public:
  virtual ~ISetAlias() = default;
  // Without a callback, a step cannot learn from this call when the player is done; a required one
  // completes as soon as the call returns.
  virtual void ShowSetAlias() = 0;
};

class IShowRateApp {
 public:
  virtual ~IShowRateApp() = default;
  // The same duty as in ShowFavTeamPopup: a step built with CallsBack waits until
  // completedCallback is invoked.
  virtual void Show(std::function<void()> completedCallback) = 0;
};

// ---- Guided flows: the screens say how far the player has come, and the step looks at that in every tick

enum class ChestStates { WaitingChangeState, Locked, ChestPopUpOpen, Unlocking, Unlocked, Opening, Completed };

// The state is shared: both the screen and the step may set it. GetChestState returns nothing, so
// call it first and then read CurrentState for an answer that is up to date.
class IOpenChest {
 public:
  virtual ~IOpenChest() = default;
  virtual bool HasChest(std::int32_t id) = 0;
  virtual ChestStates CurrentState() const = 0;
  virtual void SetCurrentState(ChestStates state) = 0;
  virtual void GetChestState() = 0;  // brings the state up to date
  // A flag beside ChestStates::Completed; the interface does not promise that setting one of them
  // sets the other.
  virtual bool Completed() const = 0;
  virtual void SetCompleted(bool completed) = 0;
};

// Interrupted follows Completed, so a comparison such as state >= Completed takes in both. Keep
// that in mind when adding or moving values.
enum class UpgradeCardStates {
  WaitingChangeState,
  HighlightCard,
  ClickedCard,
  HighlightInfo,
  OpenCardInfo,
  Upgrading,
  Completed,
  Interrupted,
};

class IUpgradeCard {
 public:
  virtual ~IUpgradeCard() = default;
  virtual UpgradeCardStates CurrentState() const = 0;
  virtual void SetCurrentState(UpgradeCardStates state) = 0;
  virtual std::int32_t ExpectedCard() const = 0;
  virtual void SetExpectedCard(std::int32_t slotId) = 0;
  virtual void SelectCard(std::int32_t slotId) = 0;
  // Callers subscribe to the implementation's own event through this reference, so it must be a
  // member that lives as long as the handler.
  virtual base::Event<>& OnUpgradeCompleted() = 0;
  virtual void InvokeOnUpgradeCompleted() = 0;
};

// ---- Waits

class IWaitForActiveScene {
 public:
  virtual ~IWaitForActiveScene() = default;
  // The callback comes last, where HandlerStepBuilder puts the completion; one reader for
  // sceneName is all that a step needs.
  virtual void WaitForActiveScene(const std::string& sceneName, std::function<void()> callback) = 0;
};

class IWaitForSceneTypeReady {
 public:
  virtual ~IWaitForSceneTypeReady() = default;
  // Nothing is announced here: the caller has to ask again until the answer is true.
  virtual bool IsSceneReady(const std::string& scene) const = 0;  // "Match" or "MainMenu"
};

// ---- The match

class ISetupTutorialMatch {
 public:
  virtual ~ISetupTutorialMatch() = default;
  // Inside this class the method's name hides the struct of the same name, hence the qualified
  // type. The reference is mutable, so a caller can change single fields without
  // SetTutorialMatchSetup.
  virtual ZarnVorda::TutorialMatchSetup& TutorialMatchSetup() = 0;
  virtual void SetTutorialMatchSetup(const ZarnVorda::TutorialMatchSetup& setup) = 0;
};

class IQBCommand {
 public:
  virtual ~IQBCommand() = default;
  virtual std::int32_t ForcedPlayType() const = 0;
  virtual void SetForcedPlayType(std::int32_t playType) = 0;
};

class IPauseQuantumSimulationOnAppPause {
 public:
  virtual ~IPauseQuantumSimulationOnAppPause() = default;
  virtual void PauseQuantumSimulationOnAppPause(bool enable) = 0;
};

// The hint manager writes the name when it stops a triggered hint. Only the latest is kept, so a
// reader that asks rarely can miss one in between.
class IJustInTimeHandler {
 public:
  virtual ~IJustInTimeHandler() = default;
  virtual const std::string& LastCompletedJit() const = 0;  // empty before the first hint has ended
  // Taken by value because the hint that owns the name may be destroyed right after the call.
  virtual void SetLastCompletedJit(std::string stateName) = 0;
};

class ITutorialMatchAnalyticsHandler {
 public:
  virtual ~ITutorialMatchAnalyticsHandler() = default;
  virtual void Setup(const std::string& matchAnalyticsPrefix, float secondsBetweenCalls) = 0;
  virtual void StopAnalytics() = 0;
};

// ---- Zones on the field, in its units, and hands that drag a card of the hand

class IChangePlayCardZone {
 public:
  virtual ~IChangePlayCardZone() = default;
  // Hints place two zones by two calls in a row, for example at x -4 and 4, so a second call must
  // not remove the first zone.
  virtual void ChangePlayCardZone(bool enable, float x, float y, float width, float height, bool showAnimation,
                                  const std::string& messageHelper) = 0;
  // Has offsets in place of a position. The hints send 0 for offSetX and use offSetY alone to move
  // the zone along the field.
  virtual void ChangePlayCardZoneToQBDestiny(bool enable, float width, float height, std::int32_t offSetX,
                                             std::int32_t offSetY, bool showAnimation,
                                             const std::string& messageHelper) = 0;
  // Here the message comes before showAnimation, the reverse of the two operations above.
  virtual void ChangePlayCardZoneToKickOffDestiny(bool enable, float width, float height,
                                                  const std::string& messageHelper, bool showAnimation) = 0;
  virtual void HidePlayCardZone() = 0;
  // Hints call this before they place a zone unless told to keep the old one, so it must also bear
  // a call when there is no zone.
  virtual void DestroyPlayCardZone() = 0;
};

class IZoneAreaRBDestiny {
 public:
  virtual ~IZoneAreaRBDestiny() = default;
  virtual void ShowZoneAreaRBDestiny(const std::string& popUpId) = 0;
  virtual void HideZoneAreaRBDestiny(const std::string& popUpId) = 0;
};

// The end of a drag, in screen units from its beginning.
struct TargetPos {
  // The default of 0, 0 is a drag that ends where it began.
  std::int32_t x = 0, y = 0;
};

class IShowHandOnInGameCard {
 public:
  virtual ~IShowHandOnInGameCard() = default;
  // The position is a single argument, so a step needs one reader that joins two columns into a
  // TargetPos.
  virtual void ShowHandOnInGameCard(std::int32_t index, bool enable, TargetPos pos) = 0;
};

class IShowHandOnInGameCardToKickOffDestiny {
 public:
  virtual ~IShowHandOnInGameCardToKickOffDestiny() = default;
  // No target is passed, so the implementation has to find the end of the drag itself.
  virtual void ShowHandOnInGameCardToKickOffDestiny(std::int32_t index, bool enable) = 0;
};

class IShowHandOnInGameCardToQBDestiny {
 public:
  virtual ~IShowHandOnInGameCardToQBDestiny() = default;
  virtual void ShowHandOnInGameCardToQBDestiny(std::int32_t index, bool enable) = 0;
};

}  // namespace Kalvon::ZarnVorda
