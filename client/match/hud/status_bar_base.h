#pragma once
// What any game shows throughout a match: clock, scores and names. It opens the result,
// and keeps the engine's time at the match's speed.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class MatchController;
class MatchTeam;
class MatchTeamMember;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class MatchResultUI;

class MatchStatusUI : public MonoSingleton<MatchStatusUI> {
  DECLARE_FIELDS();

 public:
  // Null until the match plays, and again when it has been left.
  SDK::MatchTeamMember* UserTeamMember() const;
  SDK::MatchTeamMember* UserOpponentTeamMember() const;
  SDK::MatchTeam* UserTeam() const;
  SDK::MatchTeam* OpponentTeam() const;

  bool InOvertime() const { return m_inOvertime; }
  ZarnVorda::MatchResultUI* MatchResultUI() const;  // null until it is shown
  Event<ZarnVorda::MatchResultUI&> OnMatchResultDIsplayed;

 protected:
  void OnSingletonAwake() override { Run(WaitForPlay()); }
  void OnSingletonDestroy() override { engine::Time().scale = 1; }
  void OnFrame() override;
  void OnLateFrame() override;

  virtual void OnPlayBegun();  // once; the match may be over already
  virtual void UpdateTimer();
  virtual void UpdateTeamMembers();
  virtual void OnMatchFinished();
  void ShowOvertimeUI();
  void UpdateScores();
  void ShowClock(int seconds);
  SDK::MatchController* Match() const;
  bool IsPlaying() const;

  Ref<Text> m_userTeamText, m_userTeamScoreText, m_opponentTeamText, m_opponentTeamScoreText, m_timerText;
  Ref<Object> m_overtimeLabel, m_regularTimeLabel;

 private:
  Routine WaitForPlay();
  void OnMatchAbortError();

  Ref<Object> m_matchResultPrefab, m_matchErrorPrefab;
  Ref<Object> m_result;
  std::weak_ptr<const void> m_matchLife;  // a rematch has another controller while this bar still stands
  bool m_inOvertime = false;
};

}  // namespace Kalvon::ZarnVorda
