#pragma once
// The football match's status bar: clock and down from the simulation, clans and avatars, the reason for a refused
// card, the match's music, and the pause between the final whistle and the result.

#include "client/match/hud/card_hand.h"
#include "client/match/hud/floating_warnings.h"
#include "client/match/hud/status_bar_base.h"
#include "game/match/match_screen_handlers.h"

namespace Kalvon::ZarnVorda {

class ZarnMatchStatusUI : public MatchStatusUI, public IHideMatchUIFeedback {
  DECLARE_FIELDS();

 public:
  static ZarnMatchStatusUI* Instance() { return dynamic_cast<ZarnMatchStatusUI*>(MatchStatusUI::Instance()); }
  static inline bool showFPS = false;

  ZarnVorda::CardSelectorUI* CardSelectorUI() const { return m_cardSelectorUI.Get(); }
  Text* AllyLeague() const { return m_allyLeague.Get(); }
  Text* EnemyLeague() const { return m_enemyLeague.Get(); }
  Image* UserAvatar() const { return m_userAvatar.Get(); }
  Image* RivalAvatar() const { return m_rivalAvatar.Get(); }
  void SetAvatar(bool isLocalUser, const base::Value& customData);

  void ExitMatch();
  void ForceUserWin();  // both only where the debug configuration allows it
  void ForceOpponentWin();
  void HideUIFeedback(const std::string& feedbackID, bool hide) override { m_hiddenFeedback[feedbackID] = hide; }

  Event<> ExitMatchButton, ForceUserWinButton, ForceOpponentWinButton;
  Event<> OnMatchEnd;  // just before the result is shown

 private:
  void OnSingletonAwake() override;
  void OnSingletonDestroy() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPlayBegun() override;
  void UpdateTimer() override;
  void UpdateTeamMembers() override;
  void OnMatchFinished() override;

  void Subscribe();
  void AskToExit();
  void ShowUI(bool show);
  void ShowDebugFigures();
  void ShowResult();
  void UpdateDowns();
  void UpdateTeamMember(bool isLocal, const SDK::MatchTeamMember* member);
  void UpdatePlayType(PlayType playType);
  void OnPhaseChange(GamePhase phase);
  void OnAttemptPlayCard();
  void OnPlayCard(const EventPlayCard& event);

  Ref<Text> m_allyLeague, m_enemyLeague;
  Ref<Image> m_userAvatar, m_rivalAvatar;
  Ref<Text> m_downsCount;  // its parent is shown and hidden
  Ref<Text> m_playTypeTxt;
  Ref<Object> m_playTypeContainer;
  Ref<CanvasGroup> m_canvasGroup;
  Ref<FloatingWarnings> m_warnings;
  Ref<Object> m_matchOverLabel, m_emotesCanvas;
  std::vector<Ref<Object>> m_hideOnMatchEnd;
  Ref<Text> m_phaseName, m_debugWwise, m_showFPSObject;
  Ref<ZarnVorda::CardSelectorUI> m_cardSelectorUI;
  Ref<Button> m_exitButton;
  Ref<Button> m_forceWinButton, m_forceLossButton;  // their parent is shown to developers
  float m_showCanvasDelay = 2;

  PlayType m_playType = PlayType::None;  // last announced for the own team
  bool m_showingUI = false, m_enabledForceWin = false;
  bool m_touchAnswersPopup = false;  // the last touch began on one of the coach's messages, which it may have closed
  std::map<std::string, bool> m_hiddenFeedback;
  std::optional<bool> m_lastSecondHalf;
  float m_previousTimeLeft = 0;
};

}  // namespace Kalvon::ZarnVorda
