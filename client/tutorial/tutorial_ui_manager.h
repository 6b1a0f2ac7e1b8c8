/*
 * Gives tutorial steps one object through which they reach the screens. A step calls one of the
 * handler interfaces with a text id, and that id picks the element or popup to act on. Other calls
 * only store a value, such as the match setup, the expected card or the upgrade state, which
 * screens read back later. Waits run the other way: a step leaves a callback with an event name,
 * and a widget reports that name through EventCompleted. Forcing an element on or off is kept as
 * ids in two sets, with an event for each set so that elements can look again.
 */
#pragma once
// The tutorial's way to the screens: it knows the living elements by their ids, makes the coach's popups, and keeps
// what the steps have set for others to read. It lives as long as the app core.

#include <set>

#include "client/app/core/singleton.h"
#include "client/tutorial/element_registry.h"
#include "game/tutorial/handlers.h"
#include "game/tutorial/match_setup.h"

namespace Kalvon::ZarnVorda {

// There is room for one waited event: one name and one callback. TutorialMatchSetup() hands out a
// reference to the member, so a caller that changes it changes what later readers get, while
// GetWaitedEvent() returns a copy. SetShowButton and SetCanShowButton write the same flag, so the
// last call to either decides. Handlers are registered by a routine started on awake, so code must
// not take the existence of the instance as proof that registration has ended. The empty overrides
// are needed because their interfaces demand them, and a step that calls one simply goes on.
class ZarnTutorialUIManager : public MonoSingleton<ZarnTutorialUIManager>,
                              public TutorialElementRegistry,
                              public SDK::IShowPopUp,
                              public SDK::IHighlight,
                              public SDK::IHighlightLastMessage,
                              public SDK::IHighlightUnit,
                              public SDK::IWaitClosePopUpHandler,
                              public SDK::IEnableElement,
                              public SDK::IWaitButton,
                              public IWaitEvent,
                              public IChangePlayButtonMatch,
                              public ZarnPopUp,
                              public IZarnStepProgress,
                              public IZarnForceDeactivation,
                              public ISetAlias,
                              public IPauseQuantumSimulationOnAppPause,
                              public IShowRateApp,
                              public IUpgradeCard,
                              public IWaitForActiveScene,
                              public IZarnHighlight,
                              public ISetPlayButton,
                              public IAutoDisableNavigation,
                              public IZarnButtonActions,
                              public IZarnPulseCustomData,
                              public ISetupTutorialMatch,
                              public IZarnAlterUI,
                              public IZarnAlterUISetHighlightBGCookie,
                              public IZoneAreaRBDestiny,
                              public IWaitForSceneTypeReady,
                              public IJustInTimeHandler,
                              public IZarnShowHelperCardUI {
  DECLARE_FIELDS();

 public:
  // ---- Elements. What is asked of one that is missing, or of another kind, is not done.

  UIElement* GetActiveUIElement(const std::string& elementId, bool logError = false) const;
  // The one that is there, or a new one from the template of that id.
  UIElement* InstantiateUIELement(const std::string& elementId, bool logError = false, bool logWarning = false);

  void Highlight(const std::string& elementId, bool enabled) override;
  void Enable(const std::string& element, bool enable) override;
  void ZarnHighlight(const std::string& elementId, bool enabled, std::int32_t x, std::int32_t y,
                     std::function<void()> onHighlight) override;
  void ZarnAlterUISetHighlightBGCookie(const std::string& spriteId) override;
  void ShowHelperCardUI(const std::string& elementId, bool enable, const std::string& message) override;
  void WaitButtonTap(const std::string& buttonAddress, std::function<void()> callback) override;  // missing: at once
  void ZarnButtonClick(const std::string& elementId) override;
  void ZarnButtonSetInteractive(const std::string& elementId, bool setInteractive) override;
  void ZarnPulseCustomData(const std::string& key, const std::string& data, const std::string& extra) override;
  void ChangeZarnPopupStepProgress(const std::string& elementId, const std::string& title, const std::string& subTitle,
                                   float percentage, const std::string& label, const std::string& reward) override;

  // An id is forced off, forced on, or neither; here its case counts.
  void SetElementForcedDeactivation(const std::string& elementId, bool forced) override;
  void SetElementForcedActivation(const std::string& elementId, bool forced) override;
  bool IsElementForcedToDeactivate(const std::string& id) const { return m_currentForcedDeactivations.contains(id); }
  bool IsElementForcedActivate(const std::string& id) const { return m_currentForcedActivations.contains(id); }
  Event<> OnCurrentForcedDeactivationChange, OnCurrentForcedActivationChange;

  // ---- Popups. One that is open is shown again with the new texts.

  void ShowPopUp(const std::string& popUpId, const std::string& title, const std::string& message) override;
  void ShowSimplePopUp(const std::string& popUpId, const std::string& message, const std::string& variant) override;
  void ZarnShowPopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                     const std::string& buttonText, bool showTop, bool hideBackground) override;
  void ShowSensitivePopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                          const std::string& buttonText) override;
  void ShowTimedPopUp(const std::string& popUpId, const std::string& message, const std::string& title,
                      float closeTime) override;
  void CloseZarnPopUp(const std::string& popUpId) override;
  void ChangeZarnPopupPosition(const std::string& popUpId, std::int32_t posX, std::int32_t posY) override;
  void ChangePopupPositionToTop(const std::string& popUpId);
  const std::string& LastTutorialPopup() const override { return m_lastTutorialPopup; }
  bool IsPopUpOpen(const std::string& popUp) const override { return Find(popUp) != nullptr; }
  bool IsLastTutorialPopupOpen() const override { return IsPopUpOpen(m_lastTutorialPopup); }

  // ---- Waits

  void WaitEvent(const std::string& eventName, std::function<void()> callback) override;  // in place of an earlier one
  void EventCompleted(const std::string& eventName) override;
  std::string GetWaitedEvent() const override { return m_waitedEvent; }
  void WaitForActiveScene(const std::string& sceneName, std::function<void()> callback) override;
  bool IsSceneReady(const std::string& scene) const override;
  bool IsMatchSceneReady() const { return IsSceneReady("Match"); }
  int delayStep = 25, maxWaitTime = 0;  // of the wait for a scene, in milliseconds; 0 is no limit

  // ---- The menu

  void ChangePlayButtonMatch(const std::string& matchType, bool enable) override;
  std::string MatchType;  // what Play starts in place of an online match, while the next is set
  bool OverrideMatchType = false;

  void SetAutoDisableNavigation(bool enable) override;
  void ShowSetAlias() override;
  void Show(std::function<void()> completedCallback) override;  // asks for a rating

  UpgradeCardStates CurrentState() const override { return m_currentState; }
  void SetCurrentState(UpgradeCardStates state) override { m_currentState = state; }
  std::int32_t ExpectedCard() const override { return m_expectedCard; }
  void SetExpectedCard(std::int32_t slotId) override { m_expectedCard = slotId; }
  void SelectCard(std::int32_t slotId) override;
  Event<>& OnUpgradeCompleted() override { return m_onUpgradeCompleted; }
  void InvokeOnUpgradeCompleted() override { m_onUpgradeCompleted.Raise(); }

  // ---- The match

  ZarnVorda::TutorialMatchSetup& TutorialMatchSetup() override { return m_matchSetup; }
  void SetTutorialMatchSetup(const ZarnVorda::TutorialMatchSetup& setup) override { m_matchSetup = setup; }
  void SetShowButton(bool show) override { m_canShowButton = show; }
  bool CanShowButton() const override { return m_canShowButton; }
  void SetCanShowButton(bool can) override { m_canShowButton = can; }
  const std::string& LastCompletedJit() const override { return m_lastCompletedJit; }
  void SetLastCompletedJit(std::string stateName) override { m_lastCompletedJit = std::move(stateName); }
  void PauseQuantumSimulationOnAppPause(bool enable) override;
  void ShowZoneAreaRBDestiny(const std::string& popUpId) override;
  void HideZoneAreaRBDestiny(const std::string& popUpId) override { CloseZarnPopUp(popUpId); }

  // ---- Steps for which this game has nothing to show

  void HighlightLastTutorialMessage() override {}
  void HighlightUnit(const std::string&) override {}
  void ZarnAlterUI() override {}

 private:
  void OnSingletonAwake() override { Run(RegisterHandlers()); }
  Routine RegisterHandlers();
  Routine HighlightWhenActive(std::string elementId, bool enabled, int x, int y, std::function<void()> onHighlight);
  Task<> AwaitActiveScene(std::string sceneName, std::function<void()> callback);
  template <class Kind>
  Kind* ObtainPopup(const std::string& popUpId);

  std::string m_lastTutorialPopup;
  std::set<std::string> m_currentForcedDeactivations, m_currentForcedActivations;
  bool m_matchSceneInitialized = false, m_mainMenuSceneInitialized = true;
  std::string m_waitedEvent;
  std::function<void()> m_eventCompleted;

  UpgradeCardStates m_currentState = UpgradeCardStates::WaitingChangeState;
  std::int32_t m_expectedCard = 0;
  Event<> m_onUpgradeCompleted;

  ZarnVorda::TutorialMatchSetup m_matchSetup;
  bool m_canShowButton = false;
  std::string m_lastCompletedJit;
};

}  // namespace Kalvon::ZarnVorda
