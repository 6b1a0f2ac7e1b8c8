/*
 * Reads the division tables of the title data and joins them by division id. The definitions come
 * first, because the rewards are then copied into them and the announcements are checked against
 * them. Rows that match no division are reported to the log but stay in their own lists.
 * DivisionSeason is read separately, from a backend answer.
 */
#include "sdk/gamedata/divisions.h"

namespace Kalvon::SDK {
namespace {

// None has two causes: the key was not read, which is reported as the policy says, or its text is
// no date, which is a warning whatever the policy.
std::optional<UnixMs> ReadDate(const Value& row, std::string_view key, std::string_view what, EOnNotFound policy) {
  std::string text;
  if (!Read(row, key, text, policy)) return std::nullopt;
  std::optional<UnixMs> date = ToUnixMsOrNull(text);
  if (!date) Logger::LogWarning("[DivisionsGameData] Failed to parse {} datetime: {}", what, text);
  return date;
}

}  // namespace

DivisionReward::DivisionReward(const Value& row) {
  Read(row, "id", id, EOnNotFound::Warning);
  Read(row, "fromRank", fromRank, EOnNotFound::Warning);
  Read(row, "toRank", toRank, EOnNotFound::Warning);
  Read(row, "reward", reward, EOnNotFound::Warning);
  Read(row, "asset", asset, EOnNotFound::Warning);
}

DivisionDefinition::DivisionDefinition(const Value& row) {
  Read(row, "id", id, EOnNotFound::LogError);
  Read(row, "name", name, EOnNotFound::LogError);
  Read(row, "demotionZone", demotionZone, EOnNotFound::Nothing);
  Read(row, "promotionZone", promotionZone, EOnNotFound::Nothing);
}

DivisionAnnouncement::DivisionAnnouncement(const Value& row) {
  Read(row, "id", id, EOnNotFound::Warning);
  Read(row, "name", name, EOnNotFound::Warning);
  // The start is no optional, so a missing or unreadable one becomes 0, that is 1970, and sorts
  // ahead of later dates.
  startDate = ReadDate(row, "startDate", "start", EOnNotFound::Warning).value_or(0);
  showSinceDate = ReadDate(row, "showSinceDate", "showSince", EOnNotFound::Nothing);
  endDate = ReadDate(row, "endDate", "end", EOnNotFound::Nothing);
}

DivisionsGameData::DivisionsGameData(const Value& titleData) {
  ForEachRow(ReadList(titleData, "divisions", EOnNotFound::Nothing), "divisions", [&](const Value& row) {
    DivisionDefinition division(row);
    definitions.Add(division.id, std::move(division));
  });
  allRewards =
      ReadRows<DivisionReward>(ReadList(titleData, "divisionsRewards", EOnNotFound::Nothing), "divisionsRewards");
  for (const DivisionReward& reward : allRewards) {
    // The id of a reward names its division, so several rewards with id 3 all end up in division
    // 3, in table order.
    if (DivisionDefinition* division = definitions.Find(reward.id)) {
      division->rewards.push_back(reward);
    } else {
      Logger::LogError("Got division reward data not matching any division. division id: {}", reward.id);
    }
  }
  announcements = ReadRows<DivisionAnnouncement>(ReadList(titleData, "divisionsComingSoon", EOnNotFound::Nothing),
                                                 "divisionsComingSoon");
  for (const DivisionAnnouncement& announcement : announcements) {
    if (!definitions.ContainsKey(announcement.id)) {
      Logger::LogWarning("Division season in divisionsComingSoon does not match any division definition");
    }
  }
  // Stable, so announcements with the same start keep the order of the table.
  std::ranges::stable_sort(announcements, {}, &DivisionAnnouncement::startDate);
}

DivisionSeason::DivisionSeason(const Value& answer) {
  Read(answer, "activeSeason", active, EOnNotFound::Nothing);
  Read(answer, "seasonCount", seasonCount, EOnNotFound::Nothing);
  Read(answer, "id", seasonId, EOnNotFound::Nothing);
}

}  // namespace Kalvon::SDK
