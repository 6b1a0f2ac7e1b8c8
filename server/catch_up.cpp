#include "server/catch_up.h"

#include "platform/base/date_time.h"
#include "server/challenges.h"
#include "server/chests.h"
#include "server/claims.h"
#include "server/divisions.h"
#include "server/events.h"
#include "server/ledger.h"
#include "server/mail.h"
#include "server/matches.h"

namespace server {
namespace {

// Also a day that has been before, as the machine's clock may have been ahead. But its gifts come once: a clock that is
// set back and forth would sell them again and again.
void BeginDay(Player& player) {
  std::int64_t today = StartOfDay(player.Now());
  const Value& begun = player.document["dailyStatistics"]["date"]["startDate"];
  if (!begun.IsNone() && Number(begun) == today) return;

  Value date = Value::Map({{"startDate", today}, {"endDate", today + base::DayMs}});
  player.document.Set("dailyStatistics", Value::Map({{"statistics", Value::Map()}, {"date", date}}));
  ForgetOldChallenges(player);
  if (!Once(player, fmt::format("day {}", today))) return;
  Value purchases = player.Section("purchases");
  for (const auto& [limit, count] : std::vector(purchases.Entries())) {
    if (limit.starts_with("daily")) purchases.Erase(limit);
  }
}

// The machine's clock was ahead while he played, and has been set right. What began then begins now, so that nothing
// takes longer than it should. Nobody gains by that.
void LeaveTheFuture(Player& player) {
  const std::int64_t now = player.Now();
  auto moveBack = [&](Value times, std::string_view start, std::string_view end, std::int64_t latestStart) {
    const std::int64_t ahead = Number(times[start]) - latestStart;
    if (ahead <= 0) return;
    times.Set(std::string(start), latestStart);
    if (!end.empty()) times.Set(std::string(end), Number(times[end]) - ahead);
  };
  const Value &chests = player.document["chestSlots"], &score = chests["statChest"]["chests"]["1"];
  for (const char* group : {"timedChest", "freeChest"}) {
    for (const auto& [slot, chest] : chests[group]["chests"].Entries()) {
      moveBack(chest["CustomData"], "unlockStart", "unlockEnd", now);
    }
  }
  if (const SDK::ChestDefinition* chest = player.tables.chestGameData.GetById(Text(score["ItemId"]))) {
    moveBack(score["CustomData"], "startDate", "", now + chest->unlockTime);
  }
  for (const auto& [placement, clips] : player.document["watchToEarn"].Entries()) {
    moveBack(clips, "startedAt", "finishAt", now);
  }
  moveBack(player.document["timedLogin"]["current"], "lastClaimTimestamp", "", now);
  for (const Value& run : player.document["events"].Items()) moveBack(run, "entered", "", now);
}

void AnnounceBanners(Player& player) {
  for (const Value& banner : player.world.content.Live()["homeBanners"].Items()) {
    if (Once(player, "banner " + Text(banner))) {
      Badge(player.world, player.id, "HOME_BANNER", Value::Map({{"id", banner}}));
    }
  }
}

}  // namespace

void CatchUp(Player& player) {
  LeaveTheFuture(player);
  BeginDay(player);
  RefillFreeChest(player);
  ForgetPastEvents(player);
  JoinLoginCycle(player);
  FollowSeasons(player);
  SettleDesertedMatches(player);
  AnnounceBanners(player);
}

}  // namespace server
