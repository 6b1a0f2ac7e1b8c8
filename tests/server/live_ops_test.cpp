/*
 * Plays through what the server gives out over time: gifts, clips, the login bonus, achievements,
 * daily challenges, cups and division seasons. Each test builds its own server with a clock that
 * stands still until the test moves it, sends requests as one or more players, and reads the
 * effect back from answer codes, balances, mails, badges and the profile. The steps of a test
 * build on each other, so their order matters: a refusal is often checked just before the step
 * that makes the same request succeed. Small lambdas wrap the request that a test repeats.
 */
#include <gmock/gmock.h>

#include "served.h"
#include "server/statistics.h"

namespace server {
namespace {

TEST(Claims, AMailedGiftIsItsReceiversAndGivenOnce) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  std::string id = Text(ann.Mails("KALVON_ADMIN_MESSAGE").at(0)["_id"]);
  auto claim = [](const Client& who, const std::string& message, const char* event) {
    return who.Code("ClaimItem",
                    Value::Map({{"inboxMessageId", message}, {"deleteMessage", true}, {"claimEvent", event}}));
  };
  // Bob names Ann's account in his request and still gets his own mailbox: the sender decides, not
  // the field.
  EXPECT_EQ(Written(bob.Payload("GetInboxMessages", Value::Map({{"playfabId", ann.Id()}}))),
            Written(bob.Payload("GetInboxMessages")));
  EXPECT_EQ(claim(bob, id, "welcomeGift"), 404);
  EXPECT_EQ(claim(ann, id, "other"), 404);
  // An id is compared as text, so a zero in front makes it the id of no message. The three
  // refusals must leave the gift unclaimed for the next line.
  EXPECT_EQ(claim(ann, "0" + id, "welcomeGift"), 404);
  EXPECT_EQ(claim(ann, id, "welcomeGift"), 200);
  // The first claim also deleted the message, yet the answer is 409 and not 404: the claim is
  // remembered beyond the mail.
  EXPECT_EQ(claim(ann, id, "welcomeGift"), 409);
  EXPECT_EQ(ann.Coins(), 650);
  EXPECT_TRUE(ann.Mails("KALVON_ADMIN_MESSAGE").empty());

  Value badges = ann.Payload("GetBadges")["badges"], removal = Value::List();
  for (const Value& badge : badges.Items()) removal.Add(Value::Map({{"id", badge["_id"]}}));
  // Bob sends the ids of Ann's badges. The request goes through, but it touches nothing of hers.
  bob.Ask("RemoveBadges", Value::Map({{"badges", removal}}));
  EXPECT_EQ(Written(ann.Payload("GetBadges")["badges"]), Written(badges));
  ann.Ask("RemoveBadges", Value::Map({{"badges", removal}}));
  EXPECT_EQ(Written(ann.Payload("GetBadges")["badges"]), "[]");
}

TEST(Claims, ClipsRunOutUntilTheirWindowEnds) {
  Served world;
  Client ann = world.NewPlayer();
  auto watch = [&](const char* place) {
    return ann.Code("ClaimItem", Value::Map({{"claimEvent", "watchToEarnClaim"}, {"watchToEarnId", place}}));
  };
  // Three clips fit into a window; the fourth has to wait.
  for (int code : {200, 200, 200, 409}) EXPECT_EQ(watch("rewardedVideo"), code);
  EXPECT_EQ(watch("elsewhere"), 404);
  world.clock.Advance(8 * base::HourMs + 1);
  EXPECT_EQ(watch("rewardedVideo"), 200);
  // Four claims were paid with 50 coins each, 550 + 200 = 750; the refused ones gave nothing.
  EXPECT_EQ(ann.Coins(), 550 + 4 * 50);
}

TEST(Claims, TheLoginBonusTakesADayAStepAndItsLastStepThreeMatchesOfAllItsDays) {
  Served world;
  Client ann = world.NewPlayer();
  auto claim = [&] { return ann.Code("ClaimItem", R"({"claimEvent": "timedLoginStep"})"); };
  auto played = [&] { return Number(ann.Profile()["timedLoginStatistics"]["matches"]["played"]); };
  // Played on the first day, but it counts for the last step: after six days the counter still
  // stands at 1.
  ann.Play("localTraining", 0, 0);
  for (int step = 1; step <= 6; ++step) {
    EXPECT_EQ(claim(), 200) << step;
    EXPECT_EQ(claim(), 406) << step;
    world.clock.Advance(base::DayMs);
  }
  EXPECT_TRUE(ann.Profile()["chestSlots"]["timedChest"]["chests"]["1"].Entries().empty()) << "its chest opens at once";
  // The seventh step needs three matches. With one and with two the claim is refused, and the
  // match at the end of the second round brings the third.
  for (int match = 1; match < 3; ++match) {
    EXPECT_EQ(played(), match);
    EXPECT_EQ(claim(), 406);
    ann.Play("localTraining", 0, 0);
  }
  EXPECT_EQ(claim(), 200);
  EXPECT_EQ(Number(ann.Profile()["timedLogin"]["current"]["currentStep"]), 1);
  EXPECT_EQ(played(), 0) << "the next week has its own";
}

TEST(Challenges, AnAchievementPaysOnceItIsReached) {
  Served world;
  Client ann = world.NewPlayer();
  auto collect = [&] { return ann.Ask("CollectAchievement", R"({"id": "firstWin"})"); };
  // A refusal carries an empty list of rewards as well as its code, so a reader of the answer
  // finds the field either way.
  EXPECT_THAT(Written(collect()), testing::AllOf(testing::HasSubstr("406"), testing::HasSubstr(R"("rewards":[])")));
  ann.Play("localTraining", 7, 0);
  EXPECT_EQ(Written(collect()["payload"]["rewards"]), R"([{"type":"currency","id":"CM","amount":50}])");
  EXPECT_EQ(Number(collect()["code"]), 409);
}

TEST(Challenges, WhatIsMarkedTodayCanBeClaimedUntilTomorrowEnds) {
  Served world;
  world.clock.SetUtc(Monday + 12 * base::HourMs);
  Client ann = world.NewPlayer();
  auto mark = [&](const char* id) {
    return ann.Code("DailyChallengesMarkAsCompleted", Value::Map({{"challengeId", id}, {"challengeDate", Monday}}));
  };
  auto claim = [&](const char* id) {
    // The date goes out as text here and as a number in mark; the server has to take both.
    return ann.Code("DailyChallengesClaimReward",
                    Value::Map({{"challengeId", id}, {"challengeDate", std::to_string(Monday)}}));
  };
  EXPECT_EQ(mark("score3"), 406);
  // Two matches are enough for the scores and tackles, but play3 and eventPlay still lack the cup
  // match that follows.
  for (int match = 0; match < 2; ++match) {
    ann.Play("localTraining", 21, 0, R"({"touchdown": 3, "tackle": 15, "driveStop": 3})");
  }
  EXPECT_EQ(mark("eventPlay"), 406) << "a training match is no event";
  ann.Play("weekCup", 0, 0);
  // Reached is not enough: a challenge must be marked before it can be claimed.
  EXPECT_EQ(claim("score3"), 406);
  EXPECT_EQ(mark("stop3"), 406) << "not on a Monday";
  for (const char* id : {"score3", "tackle15", "play3", "eventPlay"}) EXPECT_EQ(mark(id), 201) << id;
  EXPECT_EQ(mark("score3"), 409);
  EXPECT_EQ(std::pair(claim("score3"), claim("tackle15")), std::pair(200L, 200L));
  EXPECT_EQ(claim("score3"), 409);
  EXPECT_TRUE(ann.Mails("COMPLETIONIST_REWARD").empty());

  // The profile is asked for at each time so that the server notices the jump. Neither the way
  // ahead nor the way back may make it forget that score3 was claimed.
  for (std::int64_t time : {Monday + 30 * base::DayMs, Monday + 12 * base::HourMs}) {  // ahead, and set right
    world.clock.SetUtc(time);
    ann.Profile();
  }
  EXPECT_EQ(claim("score3"), 409);
  ann.Play("localTraining", 21, 0, R"({"touchdown": 3})");
  // Not 3 + 3 + 3 = 9: the jump ahead emptied the day's counters, and the return did not bring
  // them back.
  EXPECT_EQ(Count(ann.Profile()["dailyStatistics"]["statistics"], "touchdown"), 3);

  // From Monday noon to Tuesday midnight: the day's statistics start anew, while Monday's marked
  // challenges stay open for one more day.
  world.clock.Advance(12 * base::HourMs);
  EXPECT_EQ(Written(ann.Profile()["dailyStatistics"]["statistics"]), "{}");
  // The third claim of that Monday. It brings the completionist mail although eventPlay is still
  // unclaimed.
  EXPECT_EQ(claim("play3"), 200);
  Value prize =
      Value::Map({{"inboxMessageId", ann.Mails("COMPLETIONIST_REWARD").at(0)["_id"]}, {"claimEvent", "completionist"}});
  EXPECT_EQ(Number(FindBy(ann.Payload("ClaimItem", prize)["claimResult"], "id", "CM")["amount"]), 60);
  EXPECT_TRUE(ann.Mails("COMPLETIONIST_REWARD").empty());

  // Now it is Wednesday, and what was left of Monday is gone for good, hence 410.
  world.clock.Advance(base::DayMs);
  EXPECT_EQ(claim("eventPlay"), 410);
}

TEST(Events, ARunCompletesItsStepsInOrderLocksAfterThreeLossesAndEndsWithItsWeek) {
  Served world;
  Client ann = world.NewPlayer();
  const char* cup = R"({"eventId": "weekCup"})";
  auto run = [&] { return FindBy(ann.Profile()["events"], "id", "weekCup"); };
  auto claim = [&](int step) {
    return ann.Ask("ClaimRewardByEventAndStepId", Value::Map({{"eventId", "weekCup"}, {"stepIndex", step}}));
  };
  // A match played before the entry opens no run: EnterEvent still answers 200 after it, and 409
  // only the second time. The fee is taken once, 550 - 50 = 500.
  ann.Play("weekCup", 0, 0, R"({"touchdown": 9})");
  for (int code : {200, 409}) EXPECT_EQ(ann.Code("EnterEvent", cup), code);
  EXPECT_EQ(ann.Coins(), 500);
  EXPECT_EQ(ann.Code("UnlockEvent", cup), 409);

  ann.Play("weekCup", 0, 7, R"({"driveStop": 3, "touchdown": 1})");
  EXPECT_EQ(Number(claim(2)["code"]), 406);
  ann.Play("weekCup", 0, 7, R"({"touchdown": 1})");
  EXPECT_EQ(Written(ann.Badges("STEPS_UNLOCK").at(0)), R"({"event":"weekCup","stepsCompleted":[0,1]})");
  EXPECT_EQ(Written(claim(1)["payload"]["item1"]), R"({"type":"currency","id":"CM","amount":150})");
  EXPECT_EQ(Number(claim(1)["code"]), 409);

  // The third loss, which locks the run. The win after it would be enough for the remaining steps
  // but does not count; the same result completes them once the run is unlocked.
  ann.Play("weekCup", 0, 7);
  ann.Play("weekCup", 7, 0, R"({"touchdown": 4, "yards": 900})");
  EXPECT_TRUE(IsTrue(run()["locked"]) && !IsTrue(run()["completed"]));
  EXPECT_EQ(ann.Code("UnlockEvent", cup), 200);
  EXPECT_EQ(ann.Gems(), 95);
  ann.Play("weekCup", 7, 0, R"({"touchdown": 4, "yards": 900})");
  EXPECT_TRUE(IsTrue(run()["completed"]));

  world.clock.SetUtc(Monday + 7 * base::DayMs + 1);
  // At least 15 more than the 95 gems left after unlocking.
  EXPECT_GE(ann.Gems(), 110) << "what he has reached and not claimed is given";
  EXPECT_EQ(Text(ann.Mails("KALVON_CS_MESSAGE").at(0)["payload"]["title"]), "An event has ended");
  EXPECT_EQ(ann.Code("EnterEvent", cup), 200);
  EXPECT_EQ(Written(run()["stats"]), "{}");

  // One minute before the cup's second week ends. The match starts now and is reported one minute
  // into the next week.
  world.clock.SetUtc(Monday + 14 * base::DayMs - base::MinuteMs);
  const Value last = ann.Report("weekCup", 0, 7, R"({"touchdown": 2})");
  ann.Ask("MatchStart", last);
  const std::int64_t coins = ann.Coins();
  world.clock.Advance(2 * base::MinuteMs);
  ann.Ask("MatchEnd", last);
  EXPECT_EQ(ann.Coins(), coins + 150) << "a match that began in time counts";
  EXPECT_TRUE(run().IsNone());
}

TEST(Events, StepsMayAskForOneMatchOrForTheBestOfSeveral) {
  Served world;
  world.UseData("gamedata/events.json", R"({
    "events": {"every": {"name": "", "description": "", "matchType": "weekCup", "HasSteps": true, "rematchCap": 0,
                         "LinearCumulative": false, "maxTries": 0, "entryCurrencyCode": "", "entryCurrencyAmount": 0,
                         "continueCurrencyCode": "", "continueCurrencyAmount": 0},
               "rows": [{"id": "views", "event": "views", "AccumulateStats": true},
                        {"id": "alone", "event": "alone", "AccumulateStats": false}]},
    "eventSteps": {"views": [{"step": 1, "condition": "best", "reward": "coinsSmall", "asset": ""},
                             {"step": 2, "condition": "three", "reward": "coinsSmall", "asset": ""}],
                   "alone": [{"step": 1, "condition": "three", "reward": "coinsSmall", "asset": ""}]},
    "eventStepConditions": {"best": [{"field": "sack.max", "operator": "greater than", "value": 2},
                                     {"field": "sack.occurrences", "operator": "equals", "value": 2}],
                            "three": [{"field": "sack", "operator": "greater than or equal", "value": 3}]}})");
  // "alone" looks at single matches: 2 and 2 do not add up to 3, one match with 3 does. In "views"
  // the first step wants a best above 2 and exactly two matches with sacks, so 3, 0, 1 completes
  // it. The second step counts only from there: 2 is too few, 2 + 1 = 3 is enough. That is why the
  // 3 of the first match does not help it.
  struct {
    const char* event;
    std::vector<std::pair<int, int>> sacksAndStepsDone;
  } cases[] = {{"alone", {{2, 0}, {2, 0}, {3, 1}}}, {"views", {{3, 0}, {0, 0}, {1, 1}, {2, 1}, {1, 2}}}};
  for (const auto& [event, matches] : cases) {
    Client ann = world.NewPlayer();
    ann.Ask("EnterEvent", Value::Map({{"eventId", event}}));
    for (auto [sacks, done] : matches) {
      Value report = ann.Report("weekCup", 0, 0, fmt::format(R"({{"sack": {}}})", sacks));
      // Both events share the match type weekCup, so the report has to say which of them it is
      // for.
      report.Set("event", event);
      ann.Ask("MatchEnd", report);
      Value steps = FindBy(ann.Profile()["events"], "id", event)["steps"];
      EXPECT_EQ(std::ranges::count_if(steps.Items(), [](const Value& step) { return IsTrue(step["completed"]); }), done)
          << event << ' ' << sacks;
    }
  }
}

TEST(Divisions, ASeasonThatEndsWhileAPlayerIsAwayIsSettledOnce) {
  Served world;
  const char* silver = R"({"division": {"divisionId": 1}})";
  Client ann = world.NewPlayer(silver), bob = world.NewPlayer(silver);
  EXPECT_EQ(Written(ann.Payload("CheckActiveDivisionSeason")),
            R"({"activeSeason":true,"seasonCount":1,"id":"2024-01-08"})");
  for (int win = 0; win < 22; ++win) ann.Play("ladderOnline", 7, 0);

  Value group = ann.Profile()["division"];
  std::vector<Value> ranking = bob.Payload("GetDivisionGroupLeaderboard", group).Items();
  // Only two players exist, yet the group has ten places: the server fills up the rest.
  ASSERT_EQ(ranking.size(), 10u);
  EXPECT_EQ(Written(ranking[0]),
            fmt::format(R"({{"playerId":"{}","alias":"Player 12345","skillRating":592,"rank":1}})", ann.Id()));
  EXPECT_EQ(Written(bob.Payload("GetDivisionGroupLeaderboard", R"({"groupId": "77"})")), "[]");

  // The two season ids below lie 21 days apart, and this step crosses the border between them.
  world.clock.Advance(20 * base::DayMs);
  // The first request after the border settles the season. The second round shows that asking
  // again adds no further badge or mail.
  for (int twice = 0; twice < 2; ++twice) {
    ASSERT_EQ(ann.Badges("DIVISION_UPDATE").size(), 1u);
    ASSERT_EQ(ann.Mails("DIVISION_REWARD").size(), 1u);
  }
  EXPECT_EQ(Written(ann.Badges("DIVISION_UPDATE")[0]),
            R"({"newDivision":2,"previousDivision":1,"rank":1,"previousReward":"divisionTop",)"
            R"("previousSeasonId":"2024-01-08","newSeasonId":"2024-01-29"})");
  // Bob has not won a match and goes down from 1 to 0.
  EXPECT_EQ(Number(bob.Profile()["division"]["divisionId"]), 0);

  Value mail = ann.Mails("DIVISION_REWARD")[0], byMessage = Value::Map({{"inboxMessageId", mail["_id"]}});
  EXPECT_EQ(bob.Code("DivisionClaimReward", byMessage), 404);
  // The reward can be claimed by the group, read before the season ended, or by the mail. Both
  // lead to the same reward, so the second way finds it taken.
  EXPECT_EQ(ann.Code("DivisionClaimReward", group), 200);
  EXPECT_EQ(ann.Code("DivisionClaimReward", byMessage), 409);
  EXPECT_EQ(ann.Gems(), 120);
  EXPECT_TRUE(IsTrue(ann.Mails("DIVISION_REWARD")[0]["payload"]["rewards"].Items()[0]["claimed"]));
}

}  // namespace
}  // namespace server
