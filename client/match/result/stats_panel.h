/*
 * Declares a panel that pairs each configured stat with a row of two counts, one per side, and
 * builds those rows once, on the first Show.
 */
#pragma once
// Both sides' figures of the finished match, over the result.

#include "client/engine.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

class FadeBackgroundUI;

class ZarnEndResultScreenStatsValue : public Component {
  DECLARE_FIELDS();

 public:
  void SetValueName(std::string_view name) { m_valueName->text = name; }
  // The flag picks the column. Each call replaces the text there and adds nothing to it.
  void SetCount(int count, bool localUser) { (localUser ? m_localText : m_visitText)->text = std::to_string(count); }

 private:
  Ref<Text> m_valueName, m_localText, m_visitText;
};

class ZarnEndResultScreenStatsUI : public Component {
  DECLARE_FIELDS();

 public:
  void Show();  // it is filled the first time
  void Hide();

 private:
  void Init();
  void UpdateTeamMembers();
  void InstantiateStatsValues(const std::vector<TeamStatDef>& stats);
  void GetStatsValues(const base::Value& team, bool localUser);

  Ref<Button> m_closeButton;
  Ref<FadeBackgroundUI> m_fadeBackground;
  Ref<Object> m_fade, m_container;
  Ref<Text> m_userTeamText, m_userTeamScoreText, m_opponentTeamText, m_opponentTeamScoreText;
  Ref<Image> m_userAvatar, m_rivalAvatar;
  Ref<Text> m_userLeagueText, m_rivalLeagueText;
  // Both lists share one row map, so their order decides the order of the rows, and a stat's list
  // decides how it is counted.
  std::vector<TeamStatDef> m_unitStats;  // summed over a player's units
  std::vector<TeamStatDef> m_teamStats;  // the number of entries
  Ref<ZarnEndResultScreenStatsValue> m_statsPrefab;
  Ref<Object> m_statsValuesContainer;
  Ref<Text> m_statsName, m_vs;

  // Filled by InstantiateStatsValues and only then read. As a map key, TeamStatDef needs an
  // ordering that tells stats apart.
  std::map<TeamStatDef, Ref<ZarnEndResultScreenStatsValue>> m_statsValues;
  bool m_init = false;
};

}  // namespace Kalvon::ZarnVorda
