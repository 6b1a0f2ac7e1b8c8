// Login bonus, achievements, daily challenges and events, each where a claim can go wrong.

#include "live_game.h"
#include "sdk/gamedata/events.h"
#include "sdk/liveops/events/events.h"
#include "sdk/liveops/progression/achievements.h"
#include "sdk/liveops/progression/daily_challenges.h"
#include "sdk/liveops/progression/timed_login_bonus.h"

namespace {

// The tests begin on a Wednesday, whose challenges are score3, tackle15 and rush40.
constexpr const char* ThreeTouchdowns = R"({"touchdown": 3})";

// A step passes from Waiting to Ready when its time has come, and to Claimable when its condition
// is met as well. Only in the last state does a claim succeed.
TEST(LoginBonus, WaitsForItsTimeAndThenForItsConditions) {
  LiveGame game(false);
  game.EditData("gamedata/login_bonus.json", [](Value& file) {
    // The Value made here shares its data with the file, so setting a field on it changes the file
    // that the game will load.
    Value(file["timedLoginSteps"].Items()[1]).Set("timedLoginConditionId", "playedThree");
  });
  game.Start();
  TimedLoginBonus& bonus = game.User().TimedLoginBonus();
  auto status = [&] { return bonus.GetActiveStep()->GetStatus(); };
  int received = 0;
  bonus.OnRewardsReceived.Add(game, [&](const ItemCollection&) { ++received; });

  // The badge is named after the cycle and the step counted from 0, so the first step of "week"
  // has week0.
  EXPECT_TRUE(game.Badge("week0"));
  EXPECT_TRUE(game.Await(bonus.TryClaimCurrent()));
  EXPECT_FALSE(game.Badge("week0"));
  // The next step opens twenty hours after the claim. The text stops at 19:59:5 to allow for the
  // seconds that have passed since.
  EXPECT_THAT(game.Do("timed.login.status"),
              AllOf(HasSubstr("- time remaining: 19:59:5"), HasSubstr("- current step: 1"),
                    HasSubstr("- - Status:Claimed Chase:False Rewards:[{ Item:CM Quantity:50}]\n- - Status:Waiting")));

  game.JumpDays(1);
  for (int match = 0; match < 3; ++match) {
    // Checked before each report, so the step must still be only Ready after the second match and
    // a claim must still fail.
    EXPECT_EQ(status(), StepStatus::Ready);
    EXPECT_FALSE(game.Await(bonus.TryClaimCurrent()));
    game.ReportMatch("localTraining", false);
  }
  EXPECT_EQ(status(), StepStatus::Claimable);
  EXPECT_TRUE(game.Await(bonus.TryClaimCurrent()));

  EXPECT_FALSE(game.Await(bonus.TryClaimCurrent())) << "the backend refuses what comes too early";
  EXPECT_THAT(game.TakeErrors(), Contains("Failed to claim timed login step"));
  // Two claims were granted. The ones that failed did not raise the event.
  EXPECT_EQ(received, 2);
}

TEST(LoginBonus, HasNoCycleForAProfileThatTheGameDataDoesNotFit) {
  LiveGame game;
  TimedLoginBonus& bonus = game.User().TimedLoginBonus();
  // Step 8 lies past the end of the cycle, step 0 before its beginning, and "gone" is no known
  // cycle. The texts lack their closing brace because the format below adds the claim time to the
  // same object.
  for (auto current :
       {R"({"id": "week", "currentStep": 8)", R"({"id": "week", "currentStep": 0)", R"({"id": "gone")"}) {
    bonus.SetUserData(TimedLoginBonusUserData(
        Json(fmt::format(R"({{"timedLogin": {{"current": {}, "lastClaimTimestamp": 0}}}}}})", current))));
    EXPECT_THAT(game.TakeErrors(), SizeIs(1));
    EXPECT_FALSE(bonus.IsReadyToClaim());
    EXPECT_FALSE(game.Await(bonus.TryClaimCurrent()));
  }
  // The three claims were refused by the client itself, so not one request was sent.
  EXPECT_THAT(game.sent["ClaimItem"], IsEmpty());
}

TEST(Claims, ThatFailLeaveTheRewardAndItsBadgeForAnotherTry) {
  LiveGame game;
  game.ReportMatch("localTraining", true, ThreeTouchdowns);
  game.Run(2000);
  int attempts = 0;
  game->Achievements()->AchievementClaimedEvent.Add(game, [&](const auto&, const auto&) { ++attempts; });
  game->DailyChallenges()->DailyChallengesClaimedEvent.Add(game, [&](const auto&, const auto&) { ++attempts; });

  game.answers = {{"CollectAchievement", Refusal(500)}, {"DailyChallengesClaimReward", Refusal(500)}};
  // The first round meets the refusals: no reward, and the badges stay. Then the answers are
  // cleared, and the same claims are granted in the second round and take the badges away.
  for (bool isGranted : {false, true}) {
    EXPECT_EQ(game.Await(game->Achievements()->Claim("firstWin")).has_value(), isGranted);
    EXPECT_EQ(game.Await(game->DailyChallenges()->Claim("score3")).has_value(), isGranted);
    EXPECT_EQ(!game.Badge("firstWin"), isGranted);
    EXPECT_EQ(!game.Badge("score3"), isGranted);
    game.answers.clear();
  }
  // Two claims in two rounds make four, so the events are raised for refused claims as well.
  EXPECT_EQ(attempts, 4);
  game.TakeErrors();
}

TEST(DailyChallenges, AreMarkedOnceEachAndOpenTheExtraOnesWhenAllAreClaimed) {
  LiveGame game;
  DailyChallenges& challenges = *game->DailyChallenges();
  // An answer that cannot be read leaves the challenges unmarked, and the client tries again
  // later.
  game.answers["DailyChallengesMarkAsCompleted"] = "not an envelope";
  // Completes all three at once: 3 touchdowns, 15 tackles and 100 rushing yards where 40 are
  // asked.
  game.ReportMatch("localTraining", true, R"({"touchdown": 3, "tackle": 15, "rushYards": 100})");
  game.Run(1500);
  EXPECT_THAT(game.TakeErrors(), Not(IsEmpty()));

  game.answers.clear();
  game.sent.clear();
  game.Run(10'000);
  // Since sent was cleared, these are the renewed attempts alone, one for each challenge. The
  // analytics counts were not cleared, so 3 there shows that the failed attempt was not measured.
  EXPECT_EQ(game.sent["DailyChallengesMarkAsCompleted"].size(), 3u);
  EXPECT_EQ(game.measured[Analytics::EventTag::Challenge_completed], 3);
  for (const DailyChallengesProgress& challenge : challenges.GetProgress()) {
    // Checked before each of the three claims: even with two of them claimed, the extra challenges
    // are still closed.
    EXPECT_THAT(challenges.GetExtraProgress(), IsEmpty());
    EXPECT_TRUE(game.Await(challenges.Claim(challenge.ID())));
  }
  EXPECT_THAT(game.Do("extra.daily.challenges"), HasSubstr("ID: pick1 field: interception current: 0 target: 1"));
  game.ReportMatch("localTraining", true, R"({"interception": 1})");
  EXPECT_TRUE(game.Badge("pick1"));

  game.JumpDays(1);
  // The new day brings other challenges at 0, and the statistics of the day before no longer
  // count.
  EXPECT_THAT(game.Do("daily.challenges"),
              HasSubstr("ID: play3 field: matches.played current: 0 target: 3 claimed:False"));
  EXPECT_THAT(game.Do("daily.statistics"), HasSubstr("User does not have Daily Statisticss"));
}

TEST(DailyChallenges, AreMarkedOnceWhileTheGamesTimeZoneIsStillInYesterday) {
  LiveGame game(false);
  game.EditData("gamedata/general.json",
                [](Value& file) { file.Find("generalParameters")->Set("defaultTimeZone", "-05:00:00"); });
  game.Start();
  // Noon plus fourteen hours is 02:00 on Thursday in UTC, but 21:00 on Wednesday five hours behind
  // it. Three hours remain in the game's day, shown as 02:59 once a moment has passed.
  game.Jump(14 * base::HourMs);  // two o'clock on Thursday; Wednesday evening in the game
  EXPECT_EQ(game->DailyChallenges()->RemainingTimeToString().substr(0, 5), "02:59");
  // Unlike an unreadable answer, this refusal settles the matter: ten seconds later there is still
  // one request and one line in the log.
  game.answers["DailyChallengesMarkAsCompleted"] = Refusal(409);  // marked before
  game.ReportMatch("localTraining", true, ThreeTouchdowns);
  game.Run(10'000);
  EXPECT_EQ(game.sent["DailyChallengesMarkAsCompleted"].size(), 1u);
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("CONFLICT")));
}

TEST(Events, AreAnnouncedWhenTheyOpenAndClose) {
  LiveGame game;
  // Lets the start settle before the handler is added, so that the five quiet seconds that follow
  // show that nothing is announced without a change.
  game.Run(2000);
  std::vector<std::string> told;
  game->OnEventAvailabilityChanged.Add(
      game, [&](const EventDefinition& event, bool isOpen) { told.push_back((isOpen ? "+" : "-") + event.id); });
  game.Run(5000);
  EXPECT_THAT(told, IsEmpty());
  EXPECT_TRUE(game->CanPlayEvent("weekCup"));

  // Five days after Wednesday is Monday, when the old weekCup has closed and the next one has
  // opened.
  game.JumpDays(5);
  EXPECT_THAT(told, AllOf(Contains("-weekCup"), Contains(StartsWith("+"))));
  EXPECT_TRUE(game->CanPlayEvent("weekCup")) << "there is a new one every week";
  EXPECT_FALSE(game->CanPlayEvent("frostBowl"));
  EXPECT_THAT(game.Do("startevent frostBowl"), HasSubstr("Event not available right now: frostBowl"));
  // The refusal comes from the client, before any request to enter is sent.
  EXPECT_THAT(game.sent["EnterEvent"], IsEmpty());
}

TEST(Events, CostTheirEntryOnceAndLockAfterTheLastTry) {
  LiveGame game;
  Events& events = *game->Events();
  std::vector<ResponseCode> codes;
  events.OnStartEventResult.Add(game, [&](ResponseCode code, bool, const std::string&) { codes.push_back(code); });
  const int coins = game.Coins(), gems = game.Gems();
  game.Do("startevent weekCup");
  game.Do("startevent weekCup");
  EXPECT_THAT(codes, ElementsAre(ResponseCode::SUCCESS, ResponseCode::NOT_ACCEPTABLE));
  // The second start is refused while the first entry still holds, so 50 coins are paid once and
  // not twice.
  EXPECT_EQ(game.Coins(), coins - 50);

  for (int lost = 0; lost < 3; ++lost) {
    // Checked before each match, so two losses must leave the event open and the third locks it.
    EXPECT_FALSE(events.IsLocked("weekCup"));
    game.ReportMatch("weekCup", false, R"({"driveStop": 1})");
  }
  EXPECT_THAT(game.Do("eventprogress"), HasSubstr("id: weekCup completed: False locked: True tries: 3\n---Step 1->"));
  // Each of the three matches added one driveStop, and the sum is kept with the event's progress.
  EXPECT_THAT(game.Do("statprogress weekCup driveStop.more"), HasSubstr("Value 3"));
  // Unlocking is paid in the other currency: it costs 5 gems and leaves the coins alone.
  game.Do("unlock.event weekCup");
  EXPECT_FALSE(events.IsLocked("weekCup"));
  EXPECT_EQ(game.Gems(), gems - 5);
}

TEST(Events, AnswerAClaimThatNeverReachedTheBackend) {
  LiveGame game;
  std::vector<ResponseCode> codes;
  game->Events()->OnClaimStepResult.Add(game,
                                        [&](ResponseCode code, const auto&, const auto&) { codes.push_back(code); });
  game->BackendClient()->Disable(true);
  // Each claim must be answered through the event although the client is disabled. Step 1 gets
  // CLIENT_DISABLED. Steps count from 1, so 0 names none and is turned down with INTERNAL_ERROR
  // instead.
  game.Await(game->Events()->ClaimStep("weekCup", 1));
  game.Await(game->Events()->ClaimStep("weekCup", 0));
  EXPECT_THAT(codes, ElementsAre(ResponseCode::CLIENT_DISABLED, ResponseCode::INTERNAL_ERROR));
}

}  // namespace
