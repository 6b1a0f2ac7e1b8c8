#pragma once
// What any game shows when a match is over: names, scores, who has won, and the ways on.

#include "client/engine.h"

namespace Kalvon::SDK {
class MatchController;
}

namespace Kalvon::ZarnVorda {

class FinalWhistle;

class MatchResultUI : public Component {
  DECLARE_FIELDS();

 public:
  // Before it starts.
  void SetFinalWhistle(std::shared_ptr<const FinalWhistle> whistle) { m_whistle = std::move(whistle); }
  int RemainingMatches() const { return m_remainingMatches; }
  virtual void ExitMatch();
  void Rematch();
  void ShareScreenshot();
  void OnCopyMatchReplayToClipboard();

  static std::string ReplayLink(std::string_view deepLinkAddress, std::string matchId);

 protected:
  void OnStart() override;
  virtual void UpdateScores();
  virtual void OnMatchRewards();
  virtual void ShowOponentRematchRequestSignal(const std::string& playerAlias);
  virtual void ShowPlayerRematchRequestSignal();
  virtual void ShowOpponentCantPlayAgainWarning();

  static SDK::MatchController& Match();  // throws in the few frames by which the screen outlasts it
  static bool HasResult();               // the backend has answered, or was not asked
  static bool CanRematch();
  const FinalWhistle& Whistle();

  int m_userScore = 0, m_opponentScore = 0, m_margin = 0;  // whoever has won has a margin above 0

  Ref<Button> m_shareReplayButton, m_exitButton, m_rematchButton;
  Ref<Object> m_opponentRematchRequest, m_playerRematchRequest, m_opponentCantRematch;
  Ref<Text> m_remainingRematchLabel, m_userTeamText, m_userTeamScoreText, m_opponentTeamText, m_opponentTeamScoreText;
  Ref<Object> m_victoryRoot, m_defeatRoot, m_drawRoot;
  engine::Asset<engine::Texture> m_shareStamp;
  Ref<Text> m_matchIdTxt;

 private:
  void UpdateTeamMembers();
  void UpdateResult();

  std::shared_ptr<const FinalWhistle> m_whistle;
  int m_remainingMatches = 0;
};

}  // namespace Kalvon::ZarnVorda
