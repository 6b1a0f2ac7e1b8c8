/*
 * Declares a plain row and one seen from the player's side; both are filled through Initialize,
 * which hands over to the virtual FillData.
 */
#pragma once
// One row of the match history.

#include "client/match/history/past_team.h"

namespace Kalvon::ZarnVorda {

class MatchItemUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(SDK::MatchStats match);
  virtual void CopyMatchIdToClipboard();

 protected:
  // Runs inside Initialize once m_matchStats is set; an override must store whatever else it reads
  // before Initialize is called.
  virtual void FillData();
  TeamMatchUI& InstantiateItem() const { return engine::Copy(*m_itemPrefabs, m_content); }

  Ref<Text> m_itemTitleTxt, m_finishedAtTxt;
  SDK::MatchStats m_matchStats;

 private:
  void OnStart() override;

  Ref<TeamMatchUI> m_itemPrefabs;
  Ref<Button> m_replayBtn;
  Ref<Object> m_content;
  std::string m_resultLocText = "Replays/resultLoc";
};

// As the player sees it: his side first, and whether he has won.
class ZarnMatchItemUI : public MatchItemUI {
  DECLARE_FIELDS();

 public:
  void OnInit(SDK::MatchStats match, ZarnMemberTeamMatch::DeckAction actionOnTapped);
  void CopyMatchIdToClipboard() override;

 private:
  void FillData() override;
  void ShowResult();

  Ref<Text> m_itemResult;
  // The three result texts go through the translation lookup, while the joiner is put between the
  // scores as it is.
  std::string m_joinMatchResults = "-", m_winText = "WIN", m_lossText = "LOSS", m_tieText = "TIE";
  Colour m_winColour, m_lossColour;
  Ref<Button> m_gameIdButton;

  // Kept so that FillData can pass it to each team.
  ZarnMemberTeamMatch::DeckAction m_actionOnTapped;
};

}  // namespace Kalvon::ZarnVorda
