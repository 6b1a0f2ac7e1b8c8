/*
 * Walks the statistics from teams to members to units and folds them into one named list for each
 * team. A member with units adds the sums that unitStats asks for and the entry counts that
 * teamStats asks for. For the "cards" statistic the entries are also split by role and by rarity,
 * which is why the card definitions are needed. The shorter overload takes statistics and
 * definitions from the running core and hands them to the longer one.
 */
#include "game/match/match_stats_utils.h"

#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda::MatchStatsUtils {
namespace {

// OWideReceiver becomes "dropped_wr". A role outside the table keeps the name that NameOf gives
// it, without the prefix.
std::string RoleKey(ZarnPosition role) {
  using enum ZarnPosition;
  static constexpr std::pair<ZarnPosition, std::string_view> kShortNames[] = {
      {DCornerback, "cb"},  {DLine, "dl"},        {DMiddleLinebacker, "lb"}, {DSafety, "safety"},
      {OQuarterback, "qb"}, {ORunningBack, "rb"}, {OWideReceiver, "wr"},     {OLine, "ol"}};
  for (const auto& [known, name] : kShortNames) {
    if (known == role) return "dropped_" + std::string(name);
  }
  return std::string(base::NameOf(role));
}

// Each entry adds 1, whatever value it holds. An id without a template is skipped, and a card that
// is no unit counts by rarity only: one DLine unit and one such card give a role total of 1 and a
// rarity total of 2. A map that stays empty adds no entry to the list.
void AddDroppedCards(const base::Value& dropped, const SDK::CardDefinitions& cards, MatchAnalyticsData::List& list) {
  MatchAnalyticsData::Counts byRole, byRarity;
  for (const auto& [id, counts] : dropped.Entries()) {
    const ZarnCardTemplate* card = ZarnCardTemplate::Of(cards.GetCardTemplate(id));
    if (!card) continue;
    if (const UnitAttributes* unit = card->GetUnitAttributes()) ++byRole[RoleKey(unit->Role())];
    ++byRarity[card->Data().rarityId];
  }
  if (!byRole.empty()) list.push_back({"", "cards_dropped_by_role", byRole});
  if (!byRarity.empty()) list.push_back({"", "cards_dropped_by_rarity", byRarity});
}

}  // namespace

std::int32_t SumOverUnits(const base::Value& member, std::string_view statKey) {
  std::int32_t sum = 0;
  // A unit without a number under the key adds 0, so 4, a missing value and 3 sum to 7.
  for (const auto& [id, unit] : member["units"].Entries()) sum += unit[statKey].As<std::int32_t>().value_or(0);
  return sum;
}

MatchAnalyticsData::List GetMatchStats(const base::Value& stats, const SDK::CardDefinitions& cards, int teamIndx,
                                       std::span<const MatchAnalyticsData> unitStats,
                                       std::span<const MatchAnalyticsData> teamStats) {
  base::Value teams, team;
  base::TryGetDictionary(stats, "teams", teams);
  MatchAnalyticsData::List result;
  for (int idx : {0, 1}) {
    base::TryGetDictionary(teams, std::to_string(idx), team);
    MatchAnalyticsData::List list;
    for (const auto& [id, member] : team.Entries()) {
      // Such a member adds nothing at all, not even zeros.
      if (!member.Find("units")) continue;
      for (const MatchAnalyticsData& stat : unitStats) {
        list.push_back({stat.statKey, stat.statName, SumOverUnits(member, stat.statKey)});
      }
      for (const MatchAnalyticsData& stat : teamStats) {
        const base::Value& entries = member[stat.statKey];
        // A missing statistic is left out of the list, while one that is there but has no entries
        // is reported as 0.
        if (entries.IsNone()) continue;
        list.push_back({stat.statKey, stat.statName, static_cast<std::int32_t>(entries.Entries().size())});
        if (stat.statKey == "cards") AddDroppedCards(entries, cards, list);
      }
    }
    // teamIndx chooses the names and not the order: with 1, the bot's list comes first and the
    // player's second.
    result.push_back({"", std::string(idx == teamIndx ? kPlayerStatsName : kBotStatsName), std::move(list)});
  }
  return result;
}

MatchAnalyticsData::List GetMatchStats(int teamIndx, std::span<const MatchAnalyticsData> unitStats,
                                       std::span<const MatchAnalyticsData> teamStats) {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->MatchController()) return {};
  return GetMatchStats(core->MatchController()->Stats(), *core->CardDef(), teamIndx, unitStats, teamStats);
}

}  // namespace Kalvon::ZarnVorda::MatchStatsUtils
