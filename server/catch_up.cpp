#include "server/catch_up.h"

#include "platform/base/date_time.h"
#include "server/challenges.h"
#include "server/chests.h"
#include "server/claims.h"
#include "server/divisions.h"
#include "server/events.h"
#include "server/ledger.h"
#include "server/mail.h"

namespace server {
namespace {

// Only forwards, or a clock that is set back and forth would sell the daily gift again and again.
void BeginDay(Player& player) {
  std::int64_t today = StartOfDay(player.Now());
  const Value& begun = player.document["dailyStatistics"]["date"]["startDate"];
  if (!begun.IsNone() && Number(begun) >= today) return;

  Value date = Value::Map({{"startDate", today}, {"endDate", today + base::DayMs}});
  player.document.Set("dailyStatistics", Value::Map({{"statistics", Value::Map()}, {"date", date}}));
  Value purchases = player.Section("purchases");
  for (const auto& [limit, count] : std::vector(purchases.Entries())) {
    if (limit.starts_with("daily")) purchases.Erase(limit);
  }
  ForgetOldChallenges(player);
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
  BeginDay(player);
  RefillFreeChest(player);
  ForgetPastEvents(player);
  JoinLoginCycle(player);
  FollowSeasons(player);
  AnnounceBanners(player);
}

}  // namespace server
