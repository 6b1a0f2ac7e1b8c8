/*
 * Checks what becomes of a match, from the search for an opponent to the result in both profiles.
 * A match is opened by MatchStart, left by FinishLastMatchInfo and settled by MatchEnd, each sent
 * by the player it concerns; most of these tests vary the order in which two players send them.
 * The matchmaking tests create tickets, read their state and cancel them. Time stands still until
 * a test advances the clock, and what falls due is then done by DoDueWork, or by the next request;
 * RunFrames delivers the calls for a house opponent.
 */
#include <gmock/gmock.h>

#include "platform/base/encoding.h"
#include "served.h"
#include "support/log_lines.h"
#include "support/run_until.h"

namespace server {
namespace {

// Not a mere query: it sends the report, which settles the match for this player, and takes the
// new rating from the answer.
std::int64_t RatingAfter(const Client& player, const Value& report) {
  return Number(player.Payload("MatchEnd", report)["status"]["skillRating"]);
}

TEST(Matches, BothPlayersAreRatedByWhatTheyHadBeforeTheMatch) {
  Served world;
  // The numbers are Elo with a factor of 32. At 1000 against 1400 the weaker one is expected to
  // get 1 / (1 + 10) of a point, so a win brings 32 × 10/11, about 29, and a loss costs 32/11,
  // about 3. A draw moves nobody. At 125 the loser would fall to 109 but stops at 120, and the
  // winner gets 32 instead of 16.
  struct {
    int ann, bob, annScores, bobScores, annAfter, bobAfter;
  } cases[] = {{1000, 1400, 7, 0, 1029, 1371},
               {1000, 1400, 0, 7, 997, 1403},
               {1000, 1400, 7, 7, 1000, 1400},
               {125, 125, 0, 7, 120, 157},   // the second stadium has a floor,
               {555, 555, 0, 7, 539, 571}};  // the fourth has none
  for (const auto& match : cases) {
    Client ann = world.NewPlayer(fmt::format(R"({{"skillRating": {}}})", match.ann));
    Client bob = world.NewPlayer(fmt::format(R"({{"skillRating": {}}})", match.bob));
    Value report = ann.Report("ladderOnline", match.annScores, match.bobScores, "{}", bob.Id());
    EXPECT_EQ(RatingAfter(ann, report), match.annAfter);
    EXPECT_EQ(Number(bob.Profile()["skillRating"]), match.bob) << "a report settles its sender only";
    // Ann's rating has moved by now. In the last row she stands at 539, against which Bob's win
    // would be worth only about 15; he gets 16, as against her old 555.
    EXPECT_EQ(RatingAfter(bob, report), match.bobAfter);
  }
}

TEST(Matches, AReportCountsOnceAndTheFirstOfTwoHolds) {
  LogLines log;
  Served world;
  Client ann = world.NewPlayer(R"({"skillRating": 110, "maxSkillRating": 110})"), bob = world.NewPlayer();
  // Only the touchdowns get into her statistics. The negative count and the name with a dot are
  // dropped, and "matches" may not overwrite the counter the server keeps under that name.
  Value report = ann.Report("ladderOnline", 14, 7, R"({"touchdown": 2, "matches": 5, "sack": -1, "a.b": 1})", bob.Id());
  ann.Ask("MatchStart", report);
  EXPECT_EQ(Number(ann.Profile()["lastMatchInfo"]["finishedAt"]), 0);

  std::string answer = Written(ann.Ask("MatchEnd", report));
  // Starting it again does not reopen a settled match: the second report gets the first answer
  // word for word, and the statistics below show one match.
  ann.Ask("MatchStart", report);
  EXPECT_EQ(Written(ann.Ask("MatchEnd", report)), answer);
  Value profile = ann.Profile();
  EXPECT_EQ(Written(profile["statistics"]),
            R"({"touchdown":2,"score":14,"matches":{"played":1,"won":1,"lost":0,"drawn":0}})");
  EXPECT_EQ(Written(profile["dailyStatistics"]["statistics"]), Written(profile["statistics"]));
  EXPECT_EQ(Written(profile["streak"]), R"({"win":1,"lose":0})");
  EXPECT_EQ(Number(profile["lastMatchInfo"]["finishedAt"]), base::UtcNow());
  EXPECT_EQ(Written(ann.Badges("STADIUM_UNLOCK").at(0)), R"({"current":1,"previous":0})");

  // Bob's later version would make him the winner. The first result stays, he gets no rewards, and
  // the contradiction goes to the log.
  report.Set("teamResults", Json("[0, 50]"));
  EXPECT_EQ(Written(bob.Payload("MatchEnd", report)["rewards"]), "[]");
  EXPECT_EQ(Written(bob.Payload("GetMatches")["docs"].Items().at(0)["teamResults"]), "[14,7]");
  EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("different results")));

  // An unknown type, a number for the teams and a list for the statistics: the report is still
  // accepted and stored. It takes the first page of the history, so the match before it is on the
  // second.
  EXPECT_EQ(ann.Code("MatchEnd", R"({"matchId": "m", "matchType": "gone", "teams": 3, "statistics": []})"), 200);
  EXPECT_EQ(Text(ann.Payload("GetMatches", R"({"page": 2, "limit": 1})")["docs"].Items().at(0)["_id"]),
            Text(report["matchId"]));
}

TEST(Matches, WhoLeavesOneForGoodHasLostItAndWhoWasAwayAtItsEndHasTheOthersResult) {
  // Ann starts each case with three wins in a row. Open is that streak untouched, which means the
  // match has not been settled for her.
  constexpr std::string_view Open = R"({"win":3,"lose":0})", Won = R"({"win":4,"lose":0})",
                             Lost = R"({"win":0,"lose":1})";
  // Each row is played four times: on the ladder and in a cup, with Ann leaving before and after
  // Bob's report. She is always ahead 7 to 0, so a loss can only come from her leaving.
  struct {
    const char* name;
    std::function<void(const Client&)> leave;
    bool isReported;
    std::string_view streakIfBefore, streakIfAfter;  // the report
  } cases[] = {
      {"by the menu, or finds the room gone", [](const Client& ann) { ann.Ask("FinishLastMatchInfo"); }, true, Lost,
       Won},
      {"for another one", [](const Client& ann) { ann.Ask("MatchStart", ann.Report("ladderOnline", 0, 0)); }, true, Won,
       Won},
      {"both of them", [](const Client& ann) { ann.Ask("FinishLastMatchInfo"); }, false, Open, Open},
      {"only his link", [](const Client&) {}, true, Open, Open},
  };
  Served world;
  for (const auto& [name, leave, isReported, streakIfBefore, streakIfAfter] : cases) {
    for (const char* type : {"ladderOnline", "weekCup"}) {
      for (bool leavesFirst : {true, false}) {
        SCOPED_TRACE(fmt::format("{}: {}, {}", type, name, leavesFirst ? "before the report" : "after it"));
        Client ann = world.NewPlayer(R"({"skillRating": 1000, "streak": {"win": 3, "lose": 0}})");
        Client bob = world.NewPlayer(R"({"skillRating": 1000})");
        ann.Ask("EnterEvent", R"({"eventId": "weekCup"})");
        const Value report = ann.Report(type, 7, 0, "{}", bob.Id());
        Value bobsReport = report.Clone();
        // Bob starts and reports the match under another cup than Ann, and her try must still be
        // counted in hers.
        bobsReport.Set("event", "harvestCup");  // all cups have one queue
        ann.Ask("MatchStart", report), bob.Ask("MatchStart", bobsReport);
        if (leavesFirst) leave(ann);
        isReported ? bob.Ask("MatchEnd", bobsReport) : bob.Ask("FinishLastMatchInfo");
        if (!leavesFirst) leave(ann);
        world.clock.Advance(base::MinuteMs);  // his own report could still be on its way

        Value profile = ann.Profile();
        const std::string_view streak = leavesFirst ? streakIfBefore : streakIfAfter;
        const bool isCup = type == std::string_view("weekCup");
        EXPECT_EQ(Written(profile["streak"]), streak);
        // Both start at 1000, so a result moves the ladder rating by half of 32: 1016 or 984. Cups
        // do not touch it.
        EXPECT_EQ(Number(profile["skillRating"]), isCup || streak == Open ? 1000 : streak == Won ? 1016 : 984);
        // The condition is a bool and stands for 1 or 0: a try is used up only by a lost cup
        // match.
        EXPECT_EQ(Number(profile["events"].Items().at(0)["tries"]), isCup && streak == Lost);
        const Value history = ann.Payload("GetMatches")["docs"];
        // A match that is still open is not in the history yet.
        EXPECT_EQ(history.Items().size(), streak == Open ? 0u : 1u);
        if (streak != Open) {
          EXPECT_EQ(Text(history.Items()[0]["statistics"]["leftBy"]), streak == Lost ? ann.Id() : "");
        }
      }
    }
  }
}

TEST(Matches, WhoStaysHasWonEvenIfHeIsBehindAndWhateverHeClaims) {
  Served world;
  for (bool hasLeft : {true, false}) {
    Client ann = world.NewPlayer(), bob = world.NewPlayer();
    Value report = ann.Report("ladderOnline", 7, 0, "{}", bob.Id());
    ann.Ask("MatchStart", report), bob.Ask("MatchStart", report);
    if (hasLeft) ann.Ask("FinishLastMatchInfo");
    // Bob claims in both rounds that Ann has left. Only her own FinishLastMatchInfo makes it true;
    // without it he loses by the score.
    report.Find("statistics")->Set("leftBy", ann.Id());
    bob.Ask("MatchEnd", report);
    EXPECT_EQ(Written(bob.Profile()["streak"]), hasLeft ? R"({"win":1,"lose":0})" : R"({"win":0,"lose":1})");
  }
}

TEST(Matches, AWonOneStaysWonWhenALostLinkBringsItsReportAfterTheNextStart) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  Value report = ann.Report("ladderOnline", 7, 0, "{}", bob.Id());
  ann.Ask("MatchStart", report), bob.Ask("MatchStart", report);
  bob.Ask("MatchEnd", report);
  ann.Ask("MatchStart", ann.Report("ladderOnline", 0, 0));
  ann.Profile();  // which settles what she has left
  // Half of the minute that the test of leaving waits before it looks at the result, so her own
  // report is still in time.
  world.clock.Advance(base::MinuteMs / 2);
  ann.Profile();
  ann.Ask("MatchEnd", report);
  EXPECT_EQ(Written(ann.Profile()["streak"]), R"({"win":1,"lose":0})");
}

TEST(Matches, ARecordingIsKeptForAMatchOfItsSenderAndStaysInItsFolder) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  auto start = [](const Client& who, const char* id) {
    who.Ask("MatchStart", Value::Map({{"matchId", id}, {"matchType", ""}}));
  };
  auto save = [](const Client& who, const char* id, const char* bytes) {
    return who.Code("SaveReplay", Value::Map({{"matchId", id}, {"file", base::ToBase64(bytes)}}));
  };
  // She has not started this match yet, so there is nothing the recording could belong to.
  EXPECT_EQ(save(ann, "m-1", "first"), 404);
  EXPECT_EQ(Text(bob.Payload("GetReplay", R"({"matchId": "m-1"})")["url"]), "");
  // MatchStart accepts any id, even one with a path in it. It is SaveReplay that refuses this one
  // with 400, before it becomes a file name.
  start(ann, "m-1"), start(bob, "m-1"), start(bob, "../escaped");
  EXPECT_EQ(save(ann, "m-1", "first"), 200);
  // Accepted, but into Bob's own folder. Ann's file keeps its content, and GetReplay goes on
  // pointing to hers, which came first.
  EXPECT_EQ(save(bob, "m-1", "forged"), 200);
  EXPECT_EQ(base::ReadFile(world.StateFolder() / "replays" / ann.Id() / "m-1"), "first");
  const std::string address = "https://replays.invalid/" + ann.Id() + "/m-1";
  EXPECT_EQ(Text(bob.Payload("GetReplay", R"({"matchId": "m-1"})")["url"]), address);
  EXPECT_EQ(save(bob, "../escaped", "x"), 400);
  EXPECT_EQ(Text(bob.Payload("GetReplay", R"({"matchId": "../server.key"})")["url"]), "");

  // With m-1 Bob sends 202 recordings, of which 200 remain. Were the limit shared by the players,
  // his flood could push out Ann's.
  for (int match = 0; match < 201; ++match) {
    const std::string id = fmt::format("invented-{}", match);
    start(bob, id.c_str()), save(bob, id.c_str(), "x");
  }
  EXPECT_EQ(Text(bob.Payload("GetReplay", R"({"matchId": "m-1"})")["url"]), address)
      << "each player has 200 of his own";
  EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(world.StateFolder() / "replays" / bob.Id())),
            200);
}

// Creates a ticket for the player himself on the ladder and returns its id. Unless told otherwise
// it waits for 60 seconds.
std::string Search(const Client& who, std::string_view attributes, std::int32_t seconds = 60) {
  return who.Do(op::CreateTicket, who.session.entity, Json(attributes), seconds, "ladderOnline").Result();
}

// Asks for the ladder queue only, and as the given player: a ticket is shown to nobody but its
// members.
services::Ticket StateOf(const Client& who, const std::string& ticket) {
  return who.Do(op::GetTicket, ticket, "ladderOnline").Result();
}

TEST(Matchmaking, TicketsFitByVersionAndByWhatTheySayOfBots) {
  Served world;
  // Different versions never fit. An AllowBot of 0 fits a ticket that does not mention it, but not
  // a 1. A bot meets neither somebody who allows none, whichever of them came first, nor another
  // bot.
  struct {
    const char *first, *second;
    bool fit;
  } cases[] = {{R"({"Version": "1", "AllowBot": 0})", R"({"Version": "1", "AllowBot": 0})", true},
               {R"({"Version": "1"})", R"({"Version": "2"})", false},
               {R"({"AllowBot": 0})", R"({})", true},
               {R"({"AllowBot": 0})", R"({"AllowBot": 1})", false},
               {R"({"AllowBot": 0})", R"({"Bot": 1})", false},
               {R"({"Bot": 1})", R"({"AllowBot": 0})", false},
               {R"({"Bot": 1, "AllowBot": 1})", R"({"Bot": 1, "AllowBot": 1})", false},
               {R"({"Bot": 1, "AllowBot": 1})", R"({"Bot": 0})", true}};
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  for (const auto& [first, second, fit] : cases) {
    std::string ticket = Search(ann, first);
    Search(bob, second);
    EXPECT_EQ(StateOf(ann, ticket).status, fit ? "Matched" : "WaitingForMatch") << first << second;
    // The 60 seconds of a search: tickets that did not fit run out here and cannot meet the next
    // pair.
    world.clock.Advance(base::MinuteMs);
  }
}

TEST(Matchmaking, AMatchIsCalledOffByWhoGivesUpBeforeHeHasReadIt) {
  Served world;
  for (bool hasRead : {false, true}) {
    Client ann = world.NewPlayer(), bob = world.NewPlayer();
    const std::string ticket = Search(ann, "{}"), other = Search(bob, "{}");
    // Reading the match is what commits Bob to it. After that his cancelling no longer takes it
    // from Ann.
    if (hasRead) bob.Do(op::GetMatch, "ladderOnline", StateOf(bob, other).matchId, true, true);
    bob.Do(op::CancelAllTickets, bob.session.entity, "ladderOnline");
    EXPECT_EQ(StateOf(ann, ticket).status, hasRead ? "Matched" : "Canceled");
  }
}

TEST(Matchmaking, OnlyItsMembersReadAMatchAndOnlyForTenMinutes) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), eve = world.NewPlayer();
  std::string ticket = Search(ann, R"({"Id": "ann"})");
  // The ticket is always for Ann, whoever asks: Ann fails because she already has one waiting or
  // names no known queue, Eve because she is not Ann.
  auto create = [&](const Client& who, const char* queue) {
    return ErrorOf(who.Do(op::CreateTicket, ann.session.entity, Json("{}"), 60, queue));
  };
  EXPECT_EQ(create(ann, "ladderOnline"), ErrorCode::MatchmakingTicketMembershipLimitExceeded);
  EXPECT_EQ(create(ann, "../weekCup"), ErrorCode::NotFound);
  EXPECT_EQ(create(eve, "weekCup"), ErrorCode::EntityTokenInvalid);
  EXPECT_THAT(ann.Do(op::ListTickets, ann.session.entity, "ladderOnline").Result(), testing::ElementsAre(ticket));

  std::string match = StateOf(bob, Search(bob, R"({"Id": "bob"})")).matchId;
  EXPECT_EQ(StateOf(ann, ticket).matchId, match);
  auto members = bob.Do(op::GetMatch, "ladderOnline", match, true, true).Result();
  // Members are listed in the order in which they came, Ann first.
  EXPECT_EQ(members.at(0).attributes + members.at(1).attributes, R"({"Id":"ann"}{"Id":"bob"})");
  // A stranger gets the same answer as for a match that does not exist, so she learns nothing from
  // it.
  EXPECT_EQ(ErrorOf(eve.Do(op::GetMatch, "ladderOnline", match, true, true)), ErrorCode::NotFound);
  EXPECT_EQ(ErrorOf(eve.Do(op::GetTicket, ticket, "ladderOnline")), ErrorCode::NotFound);

  // DoDueWork returns when it wants to be called next, here when the match is to be forgotten.
  // After that nothing is left to wait for, and it returns nullopt.
  EXPECT_EQ(world.backend->DoDueWork(), base::SteadyNow() + 10 * base::MinuteMs);
  world.clock.Advance(10 * base::MinuteMs);
  EXPECT_EQ(world.backend->DoDueWork(), std::nullopt);
  EXPECT_EQ(ErrorOf(ann.Do(op::GetTicket, ticket, "ladderOnline")), ErrorCode::NotFound);
}

TEST(Matchmaking, WhoHasGoneIsNobodysOpponent) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), eve = world.NewPlayer();
  Search(ann, "{}");
  world.backend->LinkClosed(ann.link);
  std::string waiting = Search(bob, "{}");
  EXPECT_EQ(StateOf(bob, waiting).status, "WaitingForMatch");
  // Eve proves that Bob's ticket was in order: he waited only because Ann's had gone with her
  // link.
  Search(eve, "{}");
  EXPECT_EQ(StateOf(bob, waiting).status, "Matched");
}

TEST(Matchmaking, ALonePlayerGetsAHouseOpponentWhoseMatchesChangeNothing) {
  Served world;
  // The order matters: the clock makes the call due, DoDueWork issues it, and RunFrames lets it
  // arrive. The result is the number of house opponents called so far, not just in this step.
  auto after = [&](std::int64_t milliseconds) {
    world.clock.Advance(milliseconds);
    world.backend->DoDueWork();
    RunFrames();
    return world.houseBots.size();
  };
  Client ann = world.NewPlayer(), bot = world.NewPlayer();
  std::string first = Search(ann, R"({"AllowBot": 0})", 6);
  // The house is called exactly two seconds after the search began, and once per search: half a
  // second later it is still one.
  EXPECT_EQ(after(1999), 0u);
  EXPECT_EQ(after(1), 1u);
  EXPECT_EQ(after(500), 1u);

  std::string waiting = Search(bot, R"({"Bot": 1, "AllowBot": 1, "Skill": 400})");
  // 2000 + 500 + 3500 ms are the six seconds of Ann's search. The other ticket has waited long
  // enough for a house opponent too, but a bot's search calls none.
  EXPECT_EQ(after(3500), 1u);
  EXPECT_EQ(StateOf(ann, first).cancellationReason, "Timeout");
  Search(ann, "{}");
  EXPECT_EQ(StateOf(bot, waiting).status, "Matched");

  // The ladder rating stays at the 400 that its ticket claimed, and the win brings nothing. The
  // cup below lets it in without taking the fee.
  EXPECT_EQ(Written(bot.Play("ladderOnline", 7, 0)), R"({"rewards":[],"status":{"skillRating":400}})");
  EXPECT_EQ(bot.Code("EnterEvent", R"({"eventId": "weekCup"})"), 200);
  EXPECT_EQ(bot.Coins(), 550);
  EXPECT_FALSE(ann.Do(op::GetLeaderboardAround, "SkillRating", bot.Id(), 1).Ok()) << "it claimed its rating itself";
  EXPECT_EQ(Number(bot.Payload("CheckActiveDivisionSeason")["seasonCount"]), 0) << "it takes nobody's seat";

  std::string last = Search(ann, "{}");
  ann.Do(op::CancelAllTickets, ann.session.entity, "ladderOnline");
  EXPECT_EQ(StateOf(ann, last).cancellationReason, "CanceledByUser");
  // Each cancelled search leaves a ticket behind, and fifty of them push the older one out.
  for (int search = 0; search < 50; ++search) {
    Search(ann, "{}");
    ann.Do(op::CancelAllTickets, ann.session.entity, "ladderOnline");
  }
  EXPECT_FALSE(ann.Do(op::GetTicket, last, "ladderOnline").Ok()) << "only so many are remembered";
  // Ann has cancelled everything, so none of her searches calls for an opponent any more.
  EXPECT_EQ(after(5000), 1u);

  // A rating of 600 brings a stronger opponent than the newcomer Ann got.
  Search(world.NewPlayer(R"({"skillRating": 600})"), "{}");
  after(2000);
  EXPECT_THAT(world.houseBots, testing::ElementsAre("rookie2", "veteran3"));
}

// After the coach's training he wins one match, and loses the next.
TEST(Matchmaking, ANewcomerMeetsTheTwoWeakestHouseOpponentsInTurn) {
  Served world;
  // An odd number of matches played leads to rookie1, an even one to rookie2; the rating of 40 in
  // the second row changes nothing.
  for (const char* newcomer : {R"({"statistics": {"matches": {"played": 1}}})",
                               R"({"statistics": {"matches": {"played": 2}}, "skillRating": 40})",
                               R"({"statistics": {"matches": {"played": 3}}})"}) {
    Client player = world.NewPlayer(newcomer);
    Search(player, "{}");
    world.clock.Advance(2000);
    world.backend->DoDueWork();
    RunFrames();
    // Otherwise the next newcomer would be matched with this player and would need no house
    // opponent.
    player.Do(op::CancelAllTickets, player.session.entity, "ladderOnline");
  }
  EXPECT_THAT(world.houseBots, testing::ElementsAre("rookie1", "rookie2", "rookie1"));
}

TEST(Matchmaking, EverySearchThatHasCalledInVainForAHouseOpponentEnds) {
  Served world;
  // The house refuses each call. The restart gives the server the changed options, and it comes
  // before the player is created in the capture below.
  world.options.startHouseBot = [](const std::string&, const Value&) { return false; };
  world.Restart();
  auto search = [&, player = world.NewPlayer()](std::int64_t milliseconds) {
    const std::string ticket = Search(player, "{}");
    world.clock.Advance(milliseconds);
    world.backend->DoDueWork();
    EXPECT_EQ(StateOf(player, ticket).status, "WaitingForMatch") << "the house has not answered yet";
    RunFrames();
    const std::string reason = StateOf(player, ticket).cancellationReason;
    player.Do(op::CancelAllTickets, player.session.entity, "ladderOnline");
    return reason;
  };
  EXPECT_EQ(search(2000), "Outdated");
  // After one second the house has not been called yet, so there is no refusal that could end the
  // search.
  EXPECT_EQ(search(1000), "") << "somebody may still come who has the same version";
  // A third search, to show that the house is asked anew each time and the answer ends the search
  // that asked.
  EXPECT_EQ(search(2000), "Outdated");
}

}  // namespace
}  // namespace server
