// A game that is left open shows on each day what a new start would show.

#include "live_game.h"
#include "sdk/core/clock.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/store/core_store.h"
#include "sdk/store/store.h"

namespace {

constexpr UnixMs Sunday = 1'773'576'000'000;  // 2026-03-15, noon

// Writes events, challenges, stores and badges as lines of text that two games can be compared by.
// A multiset ignores the order in which they are listed but still notices a line that appears
// twice.
std::multiset<std::string> ShownToday(StartedGame& game) {
  std::multiset<std::string> lines;
  for (const EventDefinition* event : game->Events()->GetAvailableEvents()) {
    lines.insert(fmt::format("{} until {}", event->id, event->endDate.value_or(0)));
  }
  for (const DailyChallengesProgress& challenge : game->DailyChallenges()->GetProgress()) {
    lines.insert(fmt::format("{} {}", challenge.ID(), challenge.GetDailyKey()));
  }
  for (const auto& store : game->Store()->CoreStores()) {
    // Time left is counted in hours, since the open game and the fresh one do not reach this point
    // at exactly the same moment.
    lines.insert(fmt::format("{} {} {}", store->StoreId(), store->CanShowStore(),
                             game->Store()->Availability().RemainingTime(store->StoreDefinitionData()) / base::HourMs));
  }
  for (const NotificationPtr& badge : game->NotificationTracker()->Notifications()) {
    if (!std::dynamic_pointer_cast<BackendNotification>(badge)) lines.insert(badge->Type());  // those are his own news
  }
  return lines;
}

// The client fetches the stores again whenever it is told to.
void FollowStores(Core& core) {
  // Subscribes once the core is initialized, because prepare runs before the start. The handler
  // cannot wait for the fetch, so the task is detached.
  core.ExecuteOnceWhenInitialized([&core] {
    core.Store()->Availability().UpdateAvailableShopsEvent.Add(
        core, [&core] { base::Detach(base::WithoutResult(core.Store()->GetCoreStoresAsync(true))); });
  });
}

TEST(NewDay, AGameLeftOpenShowsWhatANewStartWouldShow) {
  std::vector<std::multiset<std::string>> shown;
  {
    StartedGame open({.utc = Sunday, .prepare = FollowStores});
    open.Run(6'000);
    // The first entry is Sunday's, and each jump of a day adds one more, so shown[day] belongs to
    // Sunday plus that many days.
    for (shown = {ShownToday(open)}; shown.size() < 3; shown.push_back(ShownToday(open))) open.JumpDays(1);
  }
  // Makes sure that there is something to compare: two games that both showed nothing would also
  // be equal.
  EXPECT_THAT(shown[1], Contains(StartsWith("weekCup")));
  for (int day = 0; day < 3; ++day) {
    // Starts at the date the open game had reached after the same number of jumps. The open game
    // has been destroyed by then, at the end of its block.
    StartedGame fresh({.utc = Sunday + day * base::DayMs, .prepare = FollowStores});
    fresh.Run(6'000);
    EXPECT_EQ(shown[day], ShownToday(fresh)) << day;
  }
}

// The new day needs new game data. While GetTitleData fails nothing is announced, and when the
// data can be had again the announcement still waits for the match to end.
TEST(NewDay, ComesHoweverLongTheServerIsAwayAndNeverDuringAMatch) {
  StartedGame game({.utc = Sunday});
  bool isAway = true;
  int announced = 0;
  game->OnNewDay.Add(game.GetCore(), [&] {
    ++announced;
    EXPECT_EQ(game->MatchController(), nullptr);
  });
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    if (!isAway || request.arguments["name"].As<std::string>() != "GetTitleData") return std::nullopt;
    return services::MakeError(services::ErrorCode::InternalError, "away");
  };
  // Kept only to compare addresses: after the new day the game must hold another GameData object.
  const GameData* yesterdays = game->GameData();
  game.JumpDays(1);
  game.Run(3 * base::MinuteMs);
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("game data")));

  // The match is requested while the server is still away, so its return falls within the match.
  // Twenty seconds pass without an announcement, and leaving brings exactly one.
  ASSERT_TRUE(game->RequestNewMatch("localTraining"));
  isAway = false;
  game.Run(20'000);
  EXPECT_EQ(announced, 0);
  game.Do("leave");
  game.Run(3000);
  EXPECT_EQ(announced, 1);
  EXPECT_NE(game->GameData(), yesterdays);
}

TEST(NewDay, IsNotMissedWhenItBeginsDuringTheStart) {
  int announced = 0;
  // Noon plus twelve hours less 3000 ms is three seconds before midnight. The handler is added in
  // prepare, since one added after Start would miss an announcement made during it.
  StartedGame game({.utc = Sunday + 12 * base::HourMs - 3000, .start = false, .prepare = [&](Core& core) {
                      core.OnNewDay.Add(core, [&] { ++announced; });
                    }});
  game.intercept = [](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    // This request fails until midnight has passed, which stretches the start across the change of
    // day. From then on the condition is false and the request goes through.
    const bool isLate = request.arguments["name"].As<std::string>() == "CheckActiveDivisionSeason" &&
                        base::UtcNow() < Sunday + 12 * base::HourMs;
    if (!isLate) return std::nullopt;
    return services::MakeError(services::ErrorCode::ConnectionError, "away");
  };
  game.Start();
  game.Run(3000);
  EXPECT_EQ(announced, 1);
  game.TakeErrors();
}

}  // namespace
