/*
 * Shows the finished match's figures for both sides in a panel that is filled on its first
 * showing. Init connects the ways to close it, copies avatars and league texts from the status bar
 * and the result screen, and creates one row per stat. The rows have to exist before
 * GetStatsValues runs, since it looks them up in m_statsValues and writes into them. Later
 * showings just switch the same objects on again.
 */
#include "client/match/result/stats_panel.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/status_bar.h"
#include "client/match/result/result_screen.h"
#include "client/match/start/player_looks.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "game/match/match_stats_utils.h"
#include "platform/base/json_tools.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEndResultScreenStatsUI, Component, m_closeButton, m_fadeBackground, m_fade, m_container,
              m_userTeamText, m_userTeamScoreText, m_opponentTeamText, m_opponentTeamScoreText, m_userAvatar,
              m_rivalAvatar, m_userLeagueText, m_rivalLeagueText, m_unitStats, m_teamStats, m_statsPrefab,
              m_statsValuesContainer, m_statsName, m_vs, &ZarnEndResultScreenStatsUI::Show,
              &ZarnEndResultScreenStatsUI::Hide);

void ZarnEndResultScreenStatsUI::Show() {
  SetShown(std::vector{m_fade, m_container}, true);
  // exchange returns the old flag while setting it, so the first call sees false and runs Init,
  // and later calls see true.
  if (!std::exchange(m_init, true)) Init();
}

void ZarnEndResultScreenStatsUI::Hide() { SetShown(std::vector{m_fade, m_container}, false); }

void ZarnEndResultScreenStatsUI::Init() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
  if (m_fadeBackground) m_fadeBackground->OnPointerUpAction.Add(*this, [this] { Hide(); });
  m_vs->text = UnityCore::GetTranslationOrDefault("Common/vs");
  m_statsName->text = UnityCore::GetTranslationOrDefault("GameStats/statsTitle");

  // An image that is missing or has no sprite yet falls back to the default avatar.
  auto avatarOf = [](const Image* shown) { return shown && shown->sprite ? shown->sprite : AvatarOrDefault({}); };
  // The status bar and the result screen may each be absent, in which case the fields they would
  // fill stay as they are.
  if (const ZarnMatchStatusUI* status = ZarnMatchStatusUI::Instance()) {
    m_userAvatar->sprite = avatarOf(status->UserAvatar());
    m_rivalAvatar->sprite = avatarOf(status->RivalAvatar());
  }
  if (const auto* result = engine::FindFirst<ZarnMatchResultUI>()) {
    m_userLeagueText->text = result->UserLeagueText();
    m_rivalLeagueText->text = result->RivalLeagueText();
  }

  const SDK::MatchController* match = MatchHelpers::GetMatch();
  // The texts above need no match, but everything below does.
  if (!match) return;
  UpdateTeamMembers();
  InstantiateStatsValues(m_unitStats);
  InstantiateStatsValues(m_teamStats);

  // The reported statistics are preferred, provided they really are a map. Otherwise the figures
  // kept by the match itself are used.
  const bool isReported = match->LastMatchStats() && match->LastMatchStats()->statistics.IsMap();
  const base::Value& statistics = isReported ? match->LastMatchStats()->statistics : match->Stats();
  constexpr auto kLog = base::EOnNotFound::LogError;
  base::Value teams, team;
  // Without this entry the rows keep their names but receive no counts, and the absence is logged.
  if (!base::TryGetDictionary(statistics, "teams", teams, kLog)) return;
  for (int idx : {0, 1}) {
    if (base::TryGetDictionary(teams, std::to_string(idx), team, kLog)) {
      // Teams are keyed "0" and "1", whichever side is local. If the local player is in team 1,
      // the figures under "0" go to the visitor's column.
      GetStatsValues(team, MatchHelpers::IsLocalTeam(idx));
    }
  }
}

void ZarnEndResultScreenStatsUI::UpdateTeamMembers() {
  const SDK::MatchTeam& own = *MatchHelpers::GetLocalTeam();
  const SDK::MatchTeam& rival = *MatchHelpers::GetOpponentTeam();
  m_userTeamText->text = MemberNames(own);
  m_opponentTeamText->text = MemberNames(rival);
  m_userTeamScoreText->text = std::to_string(own.Score());
  m_opponentTeamScoreText->text = std::to_string(rival.Score());
}

void ZarnEndResultScreenStatsUI::InstantiateStatsValues(const std::vector<TeamStatDef>& stats) {
  for (const TeamStatDef& stat : stats) {
    ZarnEndResultScreenStatsValue& row = engine::Copy(*m_statsPrefab, m_statsValuesContainer);
    // Switched on explicitly, so the prefab itself can stay inactive in the scene.
    row.SetActive(true);
    row.SetValueName(UnityCore::GetTranslationOrDefault(stat.sumLocalizationKey));
    // Remembers the row under its stat, which is how GetStatsValues finds it again. Rows are
    // created in list order, unit stats before team stats.
    m_statsValues[stat] = row;
  }
}

void ZarnEndResultScreenStatsUI::GetStatsValues(const base::Value& team, bool localUser) {
  for (const auto& [playerId, player] : team.Entries()) {
    for (const TeamStatDef& stat : m_unitStats) {
      // Indexing the map would create an empty reference for an unknown stat, so this relies on
      // rows having been made from the same lists. The figure is a sum over the player's units.
      m_statsValues[stat]->SetCount(MatchStatsUtils::SumOverUnits(player, stat.statKey), localUser);
    }
    for (const TeamStatDef& stat : m_teamStats) {
      // Here the figure is the number of entries, so a value holding three entries shows 3. If the
      // player has no such key, the cell is left untouched.
      if (const base::Value* entries = player.Find(stat.statKey)) {
        m_statsValues[stat]->SetCount(static_cast<int>(entries->Entries().size()), localUser);
      }
    }
  }
}

DEFINE_FIELDS(ZarnEndResultScreenStatsValue, Component, m_valueName, m_localText, m_visitText);

}  // namespace Kalvon::ZarnVorda
