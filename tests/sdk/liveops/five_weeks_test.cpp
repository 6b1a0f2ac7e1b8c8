// A player comes every day for five weeks, plays, and claims all there is: with a double tap,
// and again after a restart.

#include "live_game.h"
#include "sdk/gamedata/events.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/liveops/progression/timed_login_bonus.h"

namespace {

// One round is PlayThreeMatches followed by ClaimEverything. Each claim goes through TapTwice,
// which books what was granted in two ledgers: rewards counts over all days, granted holds the
// amounts of the last round and is compared with the player's balance.
class FiveWeeks : public Test {
 protected:
  using Claim = std::function<base::Task<std::optional<ItemCollection>>()>;

  // Enough for every challenge of every weekday.
  void PlayThreeMatches() {
    const char* counts =
        R"({"touchdown": 1, "driveStop": 1, "tackle": 5, "passYards": 50, "rushYards": 40, "yards": 150,
                             "interception": 1, "fieldgoal": 1})";
    // Joins the event only when there is no progress in it, as on the first day or when a new week
    // has begun.
    if (!game->Events()->GetEventProgress("weekCup")) game.Do("startevent weekCup");
    for (int i = 0; i < 3; ++i) {
      // When the cup cannot be played the match goes to the ladder, so the daily challenges get
      // their three matches either way.
      game.ReportMatch(game->CanPlayEvent("weekCup") ? "weekCup" : "ladderOnline", true, counts);
    }
    game.Run(4000);  // the challenges are marked, one a second
  }

  // Whatever the screens would or would not offer.
  void ClaimEverything() {
    // The balance is read after a refresh, so that the sum below starts from the backend's
    // numbers.
    game.RefreshProfile();
    const int coins = game.Coins(), gems = game.Gems();
    granted.clear();

    TapTwice("login", [&] { return game.User().TimedLoginBonus().TryClaimCurrent(); });
    DailyChallenges& challenges = *game->DailyChallenges();
    for (const auto& regular : challenges.GetProgress()) {
      TapTwice("challenge", [&] { return challenges.Claim(regular.ID()); });
    }
    for (const auto& extra : challenges.GetExtraProgress()) {
      // Playing does not complete the extra challenges here; they are marked by hand before they
      // can be claimed.
      game.Await(challenges.MarkCompleted(extra.ID()));
      TapTwice("extra challenge", [&] { return challenges.Claim(extra.ID()); });
    }
    for (const auto& goal : game->Achievements()->GetAchievementsProgress()) {
      TapTwice("achievement " + goal.ID(), [&] { return game->Achievements()->Claim(goal.ID()); });
    }
    // Tries all four steps in each round, also those claimed on earlier days, which must then be
    // refused.
    for (int step = 1; step <= 4; ++step) {
      TapTwice("event step", [&] { return ItemsOf(game->Events()->ClaimStep("weekCup", step)); });
    }
    Inbox& inbox = game.User().Inbox();
    game.Await(inbox.UpdateMessages());
    for (int i = 0; i < inbox.GetMessageCount(); ++i) {
      const auto mail = inbox.GetMessage(i);
      // Messages without a reward have nothing to claim.
      if (!mail->rewardContent) continue;
      TapTwice(mail->style + " mail", [&] { return ItemsOf(mail->rewardContent->ClaimReward(mail->id)); });
    }

    game.RefreshProfile();
    // Checks that the balance grew by exactly what the claims reported. The lookup by [] also adds
    // an entry of 0 when nothing was granted, so after a round without rewards granted holds CM
    // and LG, both 0.
    EXPECT_EQ(game.Coins(), coins + granted["CM"]);
    EXPECT_EQ(game.Gems(), gems + granted["LG"]);
    // The second taps must fail, but only in these ways; other errors are faults.
    EXPECT_THAT(game.TakeErrors(), Each(AnyOf(StartsWith("Can't be claimed"), StartsWith("Failed to claim"),
                                              HasSubstr("Code CONFLICT"), HasSubstr("Code NOT_ACCEPTABLE"))));
  }

  void TapTwice(const std::string& what, const Claim& claim) {
    // Both claims are started while the list is built, before the first is awaited. They overlap
    // like a real double tap, and at most one may be granted.
    for (const auto& tap : {claim(), claim()}) {
      const std::optional<ItemCollection> items = game.Await(tap);
      if (!items) continue;
      ++rewards[what];
      EXPECT_FALSE(items->Empty()) << what;
      for (const Item& item : items->Items()) granted[item.id] += item.amount;
    }
  }

  // Brings the two result types into the form of Claim. The task is taken by value and so lives in
  // the coroutine until its answer has come.
  static base::Task<std::optional<ItemCollection>> ItemsOf(base::Task<EventRewardsResult> claim) {
    const EventRewardsResult result = co_await claim;
    co_return IsSuccess(result.code) ? std::optional(result.rewards) : std::nullopt;
  }
  static base::Task<std::optional<ItemCollection>> ItemsOf(base::Task<ItemCollectionResult> claim) {
    const ItemCollectionResult result = co_await claim;
    co_return result.Succeeded() ? std::optional(result.collection) : std::nullopt;
  }

  LiveGame game;
  std::map<std::string, int> rewards;  // how often each kind was granted
  std::map<std::string, int> granted;  // amounts, in the last round of claims
};

TEST_F(FiveWeeks, EveryRewardArrivesExactlyOnce) {
  // Stops at the first day with a failure, since the days after it would only repeat it.
  for (int day = 0; day < 35 && !HasFailure(); ++day) {
    SCOPED_TRACE(day);
    PlayThreeMatches();
    EXPECT_THAT(game.BadgeIds("DailyChallenges"), SizeIs(3));
    ClaimEverything();
    EXPECT_THAT(game.BadgeIds("DailyChallenges"), IsEmpty());
    EXPECT_THAT(game.BadgeIds("Achievement"), IsEmpty());

    // On days 0, 3, 6 and so on up to 33, twelve in all, a second round follows a restart. It must
    // grant nothing, whatever the new process still knows.
    if (day % 3 == 0) {
      game.Restart();
      ClaimEverything();
      EXPECT_THAT(granted, Each(Pair(_, 0)));
    }
    game.JumpDays(1);
  }

  // From Wednesday to Tuesday the days touch six weeks, of which five end.
  std::map<std::string, int> expected = {{"login", 35},         {"challenge", 3 * 35},      {"extra challenge", 35},
                                         {"event step", 4 * 6}, {"completionist mail", 35}, {"division mail", 5},
                                         {"admin mail", 1}};
  // Over the whole time each achievement may be granted once, however often it is claimed.
  for (const auto& goal : game->Achievements()->GetAchievementsProgress()) expected["achievement " + goal.ID()] = 1;
  for (const char* later : {"play125", "play250"}) expected.erase(fmt::format("achievement {}", later));  // played 105
  // Compares the whole map, so a reward granted twice, one that is missing and one of an
  // unexpected kind all fail: a login bonus paid double on one day would give 36 instead of 35.
  EXPECT_EQ(rewards, expected);
}

}  // namespace
