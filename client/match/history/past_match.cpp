/*
 * Fills one row of the match history from a match record and, in the derived row, turns it towards
 * the signed-in player. Initialize stores the record, clears the old teams and calls the virtual
 * FillData, so the row's class decides what is written and how the copied team views are set up.
 * The derived OnInit reorders the record and stores the deck action before that call, because its
 * FillData reads both. The team views then fill in their own players.
 */
#include "client/match/history/past_match.h"

#include <fmt/ranges.h>

#include "client/app/core/app_core.h"
#include "client/devtools/debug_config.h"
#include "client/match/history/match_history.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/dialog.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/links.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/match_result.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Swaps teams and results together, so that a score stays with its team: if the player is in the
// second team, results of 7 and 21 become 21 and 7. If he is in the first team, or in neither, the
// record stays as it is.
void PutPlayerFirst(SDK::MatchStats& match) {
  const std::string& userId = SDK::SignedInUser().UserID();
  if (match.teams.size() < 2 || !std::ranges::count(match.teams[1].members, userId, &SDK::MatchStatUser::id)) return;
  std::swap(match.teams[0], match.teams[1]);
  if (match.teamResults.size() >= 2) std::swap(match.teamResults[0], match.teamResults[1]);
}

}  // namespace

DEFINE_FIELDS(MatchItemUI, Component, m_itemTitleTxt, m_finishedAtTxt, m_itemPrefabs, m_replayBtn, m_content,
              m_resultLocText, &MatchItemUI::CopyMatchIdToClipboard);

void MatchItemUI::OnStart() {
  // The id is read at the tap and not here, so the row may get its match after this has run.
  OnTap(m_replayBtn, *this, [this] { MatchesUI::Instance()->Replay(m_matchStats.matchId); });
}

void MatchItemUI::Initialize(SDK::MatchStats match) {
  m_matchStats = std::move(match);
  // A row that is filled again would otherwise keep the teams of its former match.
  engine::DestroyChildren(*m_content);
  FillData();
}

void MatchItemUI::FillData() {
  m_itemTitleTxt->text = fmt::format("{} {}", UnityCore::GetTranslationOrDefault(m_resultLocText),
                                     fmt::join(m_matchStats.teamResults, " - "));
  m_finishedAtTxt->text = engine::FormatTime(m_matchStats.finishedAt.milliseconds, "yyyy/MM/dd HH:mm:ss");
  MatchesUI::LogNumberOfMatches();
  for (int number = 1; const SDK::MatchStatTeam& team : m_matchStats.teams) {
    Logger::Log("index  team {}", number);
    // The count moves on only in this last use, so the log line and the title carry the same
    // number, starting at 1.
    InstantiateItem().Setup(team, m_matchStats, fmt::format("Team #{}", number++));
  }
}

void MatchItemUI::CopyMatchIdToClipboard() {
  if (!m_matchStats.matchId.empty()) engine::SetClipboard(m_matchStats.matchId);
}

DEFINE_FIELDS(ZarnMatchItemUI, MatchItemUI, m_itemResult, m_joinMatchResults, m_winText, m_lossText, m_tieText,
              m_winColour, m_lossColour, m_gameIdButton);

void ZarnMatchItemUI::OnInit(SDK::MatchStats match, ZarnMemberTeamMatch::DeckAction actionOnTapped) {
  PutPlayerFirst(match);
  m_actionOnTapped = std::move(actionOnTapped);
  Initialize(std::move(match));
  SetShown(m_gameIdButton, ZarnConfig::Config() && ZarnConfig::Config()->showGameIDButtonOnLogs);
}

void ZarnMatchItemUI::FillData() {
  ShowResult();
  m_itemTitleTxt->text = fmt::to_string(fmt::join(m_matchStats.teamResults, m_joinMatchResults));
  const std::int64_t finishedAt = base::ToLocalTime(m_matchStats.finishedAt).milliseconds;
  m_finishedAtTxt->text = engine::FormatTime(finishedAt, "date") + " " + engine::FormatTime(finishedAt, "longtime");
  for (const SDK::MatchStatTeam& team : m_matchStats.teams) {
    // The prefab has to be a ZarnTeamMatchUI; for another kind the reference cast throws
    // std::bad_cast.
    dynamic_cast<ZarnTeamMatchUI&>(InstantiateItem()).OnInit(team, m_matchStats, m_actionOnTapped);
  }
}

void ZarnMatchItemUI::ShowResult() {
  const std::vector<std::int32_t>& scores = m_matchStats.teamResults;
  // With fewer than two scores there is no result, so a text left from an earlier match is
  // cleared.
  if (scores.size() < 2) return m_itemResult->text.clear();
  const std::string leaver = base::TextOf(m_matchStats.statistics["leftBy"]);
  // PutPlayerFirst has put his score in front, so a margin above zero counts as his win and one
  // below zero as his loss.
  const int margin = SDK::WinningMargin(scores[0], scores[1], leaver, leaver == SDK::SignedInUser().UserID());
  m_itemResult->text = UnityCore::GetTranslationOrDefault(margin == 0  ? m_tieText
                                                          : margin > 0 ? m_winText
                                                                       : m_lossText);
  // A tie leaves the colour as it was.
  if (margin != 0) m_itemResult->colour = margin > 0 ? m_winColour : m_lossColour;
}

void ZarnMatchItemUI::CopyMatchIdToClipboard() {
  MatchItemUI::CopyMatchIdToClipboard();
  ZarnDialogUI::Instance()->Show("", UnityCore::GetTranslationOrDefault("Replays/gameIDCopiedKey"), "Ok");
}

}  // namespace Kalvon::ZarnVorda
