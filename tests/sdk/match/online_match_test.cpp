/*
 * Plays online matches between the game and a Rival, a second player whom the tests steer. A start
 * has fixed steps: the two meet, enter a room, introduce themselves, report ready, and the one who
 * entered first sets his start key. Rival::Play goes through all of this, while the tests of
 * failing starts leave out or spoil a step. The later parts cover forged messages, cut links,
 * rematches, and a restarted game that needs the other player's data to resume. For that,
 * PlayAndRestart collects the messages the game itself sends to a returning rival, and SendCatchUp
 * hands them back, whole or damaged.
 */
#include "platform/base/clock.h"
#include "platform/base/random_id.h"
#include "rival.h"
#include "sdk/gamedata/events.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/match/match_tracker.h"
#include "support/json_text.h"

namespace Kalvon::SDK {
namespace {

using EventCode = Rival::EventCode;

TEST(OnlineMatch, GoesFromTheRequestToTheMenuAndIsSettledOnce) {
  PlainGame game;
  Rival rival(game);
  int refusals = 2;
  // True for the first two calls, with 2 and then 1 left, and false from the third on. The game
  // therefore has to try MatchStart again until it is accepted.
  game.Refuse("MatchStart", [&] { return refusals-- > 0; });
  game.TakeLog();
  const std::string matchId = rival.Play();
  game.TakeErrors();

  PlainMatch& match = game.Match();
  EXPECT_EQ(match.MatchID(), matchId);
  EXPECT_EQ(match.OpponentAttributes()["Id"].As<std::string>(), rival.Id());
  EXPECT_FALSE(match.Teams()[1]->Members()[0]->Controller().IsLocal());
  // What the rival said when he introduced himself has become the record of team 1: his id, his
  // alias and one card of level 3.
  EXPECT_EQ(match.LastMatchStats()->teams[1].members[0], (MatchStatUser{rival.Id(), "Zoë", {{{"c910021", 3}}}}));
  // 0 against 400: he is expected to win one match in eleven.
  const double k = game.User().CurrentStadium()->eloRatingK;
  // By the Elo formula a gap of 400 gives an expected score of 1 / (1 + 10) = 1/11. A win then
  // brings k * (1 - 1/11) = k * 10/11 and a defeat costs k * 1/11; with a k of 22 that would be
  // +20 and -2.
  EXPECT_EQ(match.RequestExpectedSkillRating(true, game.User().UserID()), std::lround(k * 10 / 11));
  EXPECT_EQ(match.RequestExpectedSkillRating(false, game.User().UserID()), -std::lround(k / 11));

  match.Finish(7, 3);
  game.WaitFor(EState::Results);
  // Read before the match is left, and compared in the menu with the rating that the user has
  // kept.
  const std::int32_t rating = match.SkillRatingAtMatchEnd();
  EXPECT_GT(rating, 0);
  EXPECT_FALSE(match.Rewards()->Empty());
  game->ExitCurrentMatch();
  game.WaitForMenu();

  // The two refused starts leave no trace here: every event comes once and in this order.
  EXPECT_THAT(
      MatchEventsIn(game.TakeLog()),
      ElementsAre("OnMatchInit", "OnMatchRequested", "OnMatchmaking", "OnMatchFound", "OnMatchAttributes",
                  "OnMatchJoinedRoom", "OnMatchTeamsReady", "OnMatchPlayerCustomData", "OnMatchPlayersSynchronized",
                  "OnMatchWarmUp", "OnMatchPlaying", "OnMatchFinished", "OnMatchRewards", "OnMatchExited"));
  EXPECT_EQ(game.Matches("played"), 1);
  EXPECT_EQ(game.User().SkillRating(), rating);
  EXPECT_EQ(game->MatchTracker()->LastPlayerId(), rival.Id());
}

TEST(OnlineMatch, TheSecondPlayerStartsWhenBothHaveLoadedAndTheFirstHasStarted) {
  PlainGame game;
  Rival rival(game);
  // Marks the player as not loaded as soon as he joins, so the session has to stay in
  // WaitingToSync although the rival is ready.
  base::Subscription loading =
      game->OnMatchJoinedRoom.Add([&] { game.Match().UpdatePlayerSynchronizationKeyState(false); });
  rival.Enter(rival.Meet());
  rival.Introduce();
  rival.BeReady();
  game.Run(10'000);
  EXPECT_THAT(game.Session().DebugStatus(), HasSubstr("WaitingToSync"));
  // With both loaded, the session moves on to its last wait, the one for the start of the first
  // player.
  game.Match().UpdatePlayerSynchronizationKeyState(true);
  game.Run(5000);
  EXPECT_THAT(game.Session().DebugStatus(), HasSubstr("WaitingToStart"));

  // The rival entered first, so start key 1 is his, and setting it lets the player begin. Having
  // come second, the player belongs to the team with index 1.
  rival.Set(RoomProtocol::StartKey(1), true);
  game.WaitFor(EState::Playing);
  EXPECT_TRUE(game.Match().Teams()[1]->HasMember(game.User().UserID()));
}

// ---- Starts that fail

struct FailedStart {
  const char* name;
  std::function<void(PlainGame&, Rival&, const std::string& room)> happen;
};

class OnlineStart : public testing::TestWithParam<FailedStart> {};

// The case may end the start however it likes, but the same game and the same rival must be able
// to play a full match afterwards.
TEST_P(OnlineStart, EndsAtTheMenuFromWhereTheNextMatchStarts) {
  PlainGame game;
  Rival rival(game);
  GetParam().happen(game, rival, rival.Meet());
  ASSERT_TRUE(game.WaitForMenu());
  EXPECT_THAT(MatchEventsIn(game.TakeLog()), testing::Not(Contains("OnMatchPlaying")));
  game.TakeErrors();

  // Nothing may go on refusing requests from here on, or the second match could not start either.
  game.intercept = nullptr;
  // Depending on the case the rival has never entered or has already left, so he leaves only if he
  // is still in a room.
  if (rival.client->InRoom()) rival.Leave();
  rival.Play();
}

// Until the player waits for the backend to accept the start.
void ReachRefusedStart(PlainGame& game, Rival& rival, const std::string& room) {
  // Set before the rival arrives and never lifted, so the start is still pending when the three
  // seconds are over.
  game.Refuse("MatchStart", [] { return true; });
  rival.EnterSecond(room);
  rival.Introduce();
  rival.BeReady();
  game.Run(3000);
}

// The cases follow the start from a rival who never comes to a backend that never agrees.
// RivalNeverStarts lets him enter first, because then the player has to wait for his start key.
// RoomHasNoPlace opens the room for one player only and fills it with the rival.
const FailedStart FailedStarts[] = {
    {"RivalNeverComes", [](auto&, auto&, auto&) {}},
    {"RivalIsNeverReady", [](auto&, Rival& rival, auto& room) { rival.EnterSecond(room), rival.Introduce(); }},
    {"RivalLeaves",
     [](auto& game, Rival& rival, auto& room) { rival.EnterSecond(room), game.Run(500), rival.Leave(); }},
    {"RivalNeverStarts",
     [](auto&, Rival& rival, auto& room) { rival.Enter(room), rival.Introduce(), rival.BeReady(); }},
    {"RecordIsNoMap",
     [](auto&, Rival& rival, auto& room) { rival.EnterSecond(room), rival.Introduce(5), rival.BeReady(); }},
    {"RecordLacksAKey",
     [](auto&, Rival& rival, auto& room) {
       Value record = Rival::Record();
       // One missing key in a record that is otherwise complete is enough to end the start.
       record.Find("base")->Erase("skillrating");
       rival.EnterSecond(room), rival.Introduce(record), rival.BeReady();
     }},
    {"RoomHasNoPlace", [](auto&, Rival& rival, auto& room) { rival.client->JoinOrCreateRoom(room, 1, {}); }},
    {"RivalLeavesWhileTheBackendRefuses",
     [](auto& game, Rival& rival, auto& room) { ReachRefusedStart(game, rival, room), rival.Leave(); }},
    {"PlayerCancelsWhileTheBackendRefuses",
     [](auto& game, auto& rival, auto& room) { ReachRefusedStart(game, rival, room), game->CancelMatchRequest(); }},
    {"LinkIsCutWhileTheBackendRefuses",
     [](PlainGame& game, auto& rival, auto& room) {
       ReachRefusedStart(game, rival, room), game.Hub().CutLinks(game.User().UserID());
     }},
};
// The names of the rows become part of the test names, so they have to be unique and consist of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(, OnlineStart, testing::ValuesIn(FailedStarts), [](auto& row) { return row.param.name; });

TEST(OnlineMatch, IsNotWaitedForOnceTheLinkIsLostBeforeTheRivalHasCome) {
  PlainGame game;
  Rival rival(game);
  rival.Meet();
  game.RunUntil([&] { return game.Session().InRoom(); });
  // The outcome returned here takes the place of the backend's answer, so from now on each request
  // fails as if there were no connection.
  game.intercept = [](const services::Request&) -> std::optional<services::Outcome<Value>> {
    return services::MakeError(services::ErrorCode::ConnectionError, "No link");
  };
  game.Hub().CutLinks(game.User().UserID());
  const std::int64_t start = base::SteadyNow();
  game.RunUntil([&] { return !game->MatchController(); });
  // The rival has never entered the room, so there is nothing worth waiting for: the match has to
  // be gone within two seconds of the cut.
  EXPECT_LT(base::SteadyNow() - start, 2000);
  game.TakeErrors();
}

TEST(OnlineMatch, IsGivenUpAtOnceWhenTheRivalsLinkIsCutJustBeforeTheKickOff) {
  PlainGame game;
  Rival rival(game);
  rival.Enter(rival.Meet());
  rival.Introduce();
  rival.BeReady();
  // The rival entered first and never sets his start key, so the session stays in this state, one
  // step before play, until his link is cut.
  game.RunUntil([&] { return game.Session().DebugStatus().find("WaitingToStart") != std::string::npos; });
  game.Hub().CutLinks(rival.Id());
  game.RunUntil([&] { return !game->MatchController(); }, 1000);
}

// ---- During the match

TEST(OnlineMatch, WhatTheRivalForgesIsRefusedWithOneLineEach) {
  PlainGame game;
  Rival rival(game);
  const std::string room = rival.Play();
  std::vector<std::string> emotes;
  base::Subscription hearing = game.Match().OnEmojiTriggered.Add(
      [&](MatchTeamMember& member, int index) { emotes.push_back(fmt::format("{} {}", member.UserName(), index)); });
  base::Subscription watching = game.Match().PlayerDataUpdated.Add([](auto&) {});
  auto json = [](std::vector<Value::Entry> entries) { return base::WriteJson(Value::Map(std::move(entries))); };

  // One fault each: broken JSON, an emote without an index, an emote in the player's name, a
  // request that is no map, a request in the player's name, one for the room they are already in,
  // and one with a malformed room id.
  const std::pair<EventCode, std::string> forgeries[] = {
      {EventCode::SendEmote, "{"},
      {EventCode::SendEmote, json({{"CasterUserID", rival.Id()}})},
      {EventCode::SendEmote, json({{"CasterUserID", game.User().UserID()}, {"EmojiIndex", 1}})},
      {EventCode::RematchRequest, "[]"},
      {EventCode::RematchRequest, json({{"UserId", game.User().UserID()}, {"RoomId", base::NewRandomId()}})},
      {EventCode::RematchRequest, json({{"UserId", rival.Id()}, {"RoomId", room}})},
      {EventCode::RematchRequest, json({{"UserId", rival.Id()}, {"RoomId", "../x"}})},
  };
  for (const auto& [code, content] : forgeries) {
    rival.Send(code, content);
    // The game is not stepped in between, so the message has to be dealt with by the time Send
    // returns.
    EXPECT_EQ(game.TakeErrors().size(), 1u) << content;
  }
  // A second introduction in the middle of the match, with a text where a record belongs, also
  // costs one error and nothing more.
  rival.Introduce("nonsense");
  game.Run(500);
  EXPECT_EQ(game.TakeErrors().size(), 1u);

  // After all the forgeries a proper emote still gets through, so the rival has not been shut out.
  // The player's own emote does not reach this handler, which is why the list holds only one
  // entry.
  rival.Send(EventCode::SendEmote, json({{"CasterUserID", rival.Id()}, {"EmojiIndex", 4}}));
  game.Match().SendEmojiToRoom(game.User().UserID(), 2);
  game.Run(500);
  EXPECT_THAT(emotes, ElementsAre("Zoë 4"));
  EXPECT_EQ(game.Match().State(), EState::Playing);
}

TEST(OnlineMatch, KeepsItsPaceWhateverThePlayerTypes) {
  PlainGame game;
  Rival rival(game);
  rival.Play();
  game.Do("replayspeed 10");
  EXPECT_THAT(game.TakeErrors(), ElementsAre("The speed of an online match cannot be changed"));
  const float before = game.Match().seconds;
  game.Run(2000);
  // Two seconds of running are two seconds of match time: the factor has stayed at 1, although the
  // same command works in a local match.
  EXPECT_NEAR(game.Match().seconds - before, 2, 0.01);
}

TEST(OnlineMatch, StandsStillWhileTheLinkIsCutAndEndsWhenTheRoomHasGone) {
  PlainGame game;
  Rival rival(game);
  rival.Play();
  game.Hub().CutLinks(game.User().UserID());
  // The game returns to the room without any help, and the match counts a single reconnect while
  // it is still in Playing.
  game.RunUntil([&] { return game.Match().reconnects == 1; });
  EXPECT_EQ(game.Match().State(), EState::Playing);

  // Now both links are cut, so nobody is left to keep the room, and the match has to end with the
  // event for an error.
  game.Hub().CutLinks(rival.Id());
  game.Hub().CutLinks(game.User().UserID());
  game.WaitForMenu();
  EXPECT_THAT(MatchEventsIn(game.TakeLog()), Contains("OnLeaveMatchOnError"));
  game.TakeErrors();
}

// ---- Rematches

TEST(Rematch, NeedsBothPlayersAndIsPlayedInTheRoomOfTheSecondRequestUpToTheCap) {
  PlainGame game;
  Rival rival(game);
  std::vector<std::string> askers;
  base::Subscription hearing = game->OnRematchRequestReceived.Add([&](auto& alias) { askers.push_back(alias); });
  rival.Play();

  // However he insists, it ends no running match and starts none that the player has not asked for.
  auto insist = [&] {
    // The two requests name different rooms, so the second is no mere repetition of the first.
    for (int i = 0; i < 2; ++i) rival.AskForRematch(base::NewRandomId());
    rival.Set(RoomProtocol::RematchAgreed, true);
    game.Run(1000);
  };
  insist();
  EXPECT_THAT(askers, IsEmpty());
  game.Match().Finish(7, 3);
  game.WaitFor(EState::Results);
  insist();
  // Four requests have arrived by now, two during play and two in the results, yet the player is
  // told of just one.
  EXPECT_THAT(askers, ElementsAre("Zoë"));

  ASSERT_TRUE(game.Match().RematchRequest());
  game.Run(300);
  // The rival asked first here, so the player's request is the second, and the room it names is
  // where the rematch has to take place.
  std::string room = base::TextOf(Json(rival.received.back().second)["RoomId"]);
  // With a cap of 3 the loop runs three times and ends by the break. Together with the first match
  // that makes the 4 played matches checked at the end.
  for (int rematch = 1;; ++rematch) {
    rival.Leave();
    rival.Play(room);
    EXPECT_TRUE(game.Match().IsRematch());
    EXPECT_EQ(game.Match().MatchID(), room);
    game.Match().Finish(0, 3);
    game.WaitFor(EState::Results);
    EXPECT_EQ(game.Match().GetLastPlayerRematchAmount(), rematch);
    if (rematch == game.Match().Event()->rematchCap) break;

    ASSERT_TRUE(game.Match().RematchRequest());
    // Asking again while a request is open is refused without an error; the list taken at the end
    // holds only the line about the cap.
    EXPECT_FALSE(game.Match().RematchRequest());
    game.Run(500);
    // From the second round on the roles are reversed: the rival asks second, so the next round
    // has to be played in his new room.
    rival.AskForRematch(room = base::NewRandomId());
  }
  EXPECT_FALSE(game.Match().RematchRequest());
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Event ladderOnline has reached max rematch limit!"));
  EXPECT_EQ(game.Matches("played"), 4);
}

TEST(Rematch, SurvivesAShortLossOfEitherLinkAndNoLongOne) {
  PlainGame game;
  Rival rival(game);
  int departures = 0;
  base::Subscription counting = game->OnAllOpponentsDisconnected.Add([&] { ++departures; });
  // Cuts one link and leaves five seconds for the recovery. The rival's client has to be told to
  // reconnect, whereas the game does it by itself.
  auto blink = [&](const std::string& player) {
    game.Hub().CutLinks(player);
    if (player == rival.Id()) game.RunUntil([&] { return rival.client->ReconnectAndRejoin(); });
    game.Run(5000);
  };

  rival.Play();
  blink(rival.Id());
  game.Match().Finish(7, 3);
  game.WaitFor(EState::Results);
  ASSERT_TRUE(game.Match().RematchRequest());
  game.Run(300);
  blink(game.User().UserID());
  blink(rival.Id());
  // Three cuts, one of them during play and two in the results, and none counts as a departure
  // because each player was back in time.
  EXPECT_EQ(departures, 0);

  // This time nobody reconnects the rival, so within the five seconds he counts as gone.
  game.Hub().CutLinks(rival.Id());
  game.Run(5000);
  EXPECT_EQ(departures, 1);
  game.Hub().CutLinks(game.User().UserID());  // the empty room ends
  game.Run(5000);
  // The end of the room is announced by the same event as the departure of the rival, hence 2, and
  // the session is idle afterwards.
  EXPECT_EQ(departures, 2);
  EXPECT_TRUE(game.Session().SessionState().IsIdle());
  game.TakeErrors();
}

TEST(Rematch, EndsWithEitherLinkAndIsNotTheNextSearch) {
  for (const bool isOwnLink : {false, true}) {
    PlainGame game;
    Rival rival(game);
    rival.Play();
    game.Match().Finish(7, 3);
    game.WaitFor(EState::Results);
    ASSERT_TRUE(game.Match().RematchRequest());
    game.Run(300);
    rival.AskForRematch(base::NewRandomId());
    // Both have asked, so the session is already on its way to the rematch when the link is cut,
    // but the rival has not entered its room.
    ASSERT_TRUE(game.Session().IsRematch());
    game.Hub().CutLinks(isOwnLink ? game.User().UserID() : rival.Id());
    const std::int64_t start = base::SteadyNow();
    game.WaitForMenu();
    // The two cases have different limits: less than 60 seconds to reach the menu when the
    // player's own link is cut, and less than 12 when it is the rival's.
    EXPECT_LT(base::SteadyNow() - start, isOwnLink ? 60'000 : 12'000);

    // The waiting screen asks at once, because a rematch cannot be given up.
    bool isRematch = true;
    // The flag starts as true, so the check below also fails if the event is not raised while
    // RequestNewMatch runs.
    const base::Subscription asking = game->OnMatchRequested.Add([&] { isRematch = game.Session().IsRematch(); });
    game->RequestNewMatch(Rival::Queue);
    EXPECT_FALSE(isRematch) << isOwnLink;
    game.TakeErrors();
  }
}

// ---- Coming back

// The game itself makes what a returning player is sent: the rival drops out and returns, and keeps it.
struct CatchUp {
  // These three are kept parsed so that a test can change single fields; the replay stays the text
  // that was received.
  Value stats, history, snapshot;
  std::string replay;
};

// Returns when the restarted game is back in the room but has not been sent the data it needs to
// go on. The caller has to follow with SendCatchUp.
CatchUp PlayAndRestart(PlainGame& game, Rival& rival) {
  rival.Play();
  // Counted before the rival drops out, so the stats he is sent on his return include it.
  game.Match().GetTeamMember(game.User().UserID())->CollectStat("rarityOther", 5);
  game.Hub().CutLinks(rival.Id());
  game.RunUntil([&] { return rival.client->ReconnectAndRejoin(); });
  game.RunUntil([&] { return rival.received.size() == 4; });
  // The indexes used below rest on this order: stats, history, snapshot, replay.
  EXPECT_THAT(rival.received,
              ElementsAre(testing::Key(EventCode::SendStats), testing::Key(EventCode::SendRematchHistory),
                          testing::Key(EventCode::SendSnapshot), testing::Key(EventCode::SendReplay)));
  const auto& got = rival.received;
  CatchUp sent{Json(got[0].second), Json(got[1].second), Json(got[2].second), got[3].second};
  // Ends the game without leaving the match. After the new start it has to find its way back to
  // the room without a request from the test.
  game.Kill();
  game.Start();
  game.RunUntil([&] { return game.Session().InRoom(); });
  return sent;
}

// Sends the four parts in the reverse of the order in which the game sent them, so resuming must
// not depend on which comes first.
void SendCatchUp(Rival& rival, const CatchUp& catchUp) {
  rival.Send(EventCode::SendReplay, catchUp.replay);
  rival.Send(EventCode::SendSnapshot, base::WriteJson(catchUp.snapshot));
  rival.Send(EventCode::SendRematchHistory, base::WriteJson(catchUp.history));
  rival.Send(EventCode::SendStats, base::WriteJson(catchUp.stats));
}

TEST(Rejoin, ResumesAfterARestartWithTheCountsTheHistoryAndHisOwnEvent) {
  PlainGame game({.start = false});
  // The data is changed before the game starts, so the second event of the match type
  // "ladderOnline" is there from the beginning.
  game.EditData("gamedata/events.json", [](Value& data) {
    data.Find("events")->Find("rows")->Add(
        Json(R"({"id": "rivals", "event": "rivals", "name": "", "description": "", "matchType": "ladderOnline"})"));
  });
  game.Start();
  Rival rival(game);
  CatchUp catchUp = PlayAndRestart(game, rival);
  // The snapshot comes from the rival and names his event. That is accepted because the match type
  // is the same, but the player must keep his own, as checked below.
  catchUp.snapshot.Set("EventId", "rivals");
  // An older match against the same rival, with no event set. With it in the history the resumed
  // match has to count as a rematch, and the last match in the tracker must have an event all the
  // same.
  catchUp.history.Add(MatchPlayed{nullptr, "ladderOnline", "before", rival.Id(), "", false}.ToJson());
  game.Hub().CutLinks(game.User().UserID());  // even this is survived
  game.Run(3000);
  game.TakeErrors();
  SendCatchUp(rival, catchUp);
  ASSERT_TRUE(game.WaitFor(EState::Playing));
  EXPECT_EQ(game.Match().Event()->id, "ladderOnline");
  EXPECT_TRUE(game.Match().IsRematch());
  EXPECT_TRUE(game->MatchTracker()->GetLastMatchPlayed()->event);

  game.Match().Finish(7, 3);
  game.WaitFor(EState::Results);
  EXPECT_EQ(game.Matches("won"), 1);
  // The 5 were collected before the restart, so they can only come from the stats that were sent
  // back.
  EXPECT_EQ(game.User().Statistics()["rarityOther"].As<int>(), 5);
}

// One way to spoil the data for a return. It changes the copy in place before sending, and the
// rest of the data stays sound.
struct Damage {
  const char* name;
  std::function<void(CatchUp&)> apply;
};

class DamagedRejoin : public testing::TestWithParam<Damage> {};

TEST_P(DamagedRejoin, IsGivenUpForGood) {
  PlainGame game;
  Rival rival(game);
  CatchUp catchUp = PlayAndRestart(game, rival);
  GetParam().apply(catchUp);
  // Clears what the restart may have logged, so that the single error counted below is the one
  // about the damage.
  game.TakeErrors();
  SendCatchUp(rival, catchUp);
  ASSERT_TRUE(game.WaitForMenu());
  EXPECT_THAT(game.TakeErrors(), testing::SizeIs(1));
  EXPECT_EQ(game.Matches("played"), 0);
  // Given up for good means that the match is no longer marked as unfinished, and it has not been
  // counted as played either.
  EXPECT_FALSE(game.User().LastMatchInfo().IsUnfinishedMatch());
}

// The first four spoil the form of one part: a replay cut to 20 characters, a number for the
// snapshot, stats without an id, a text for the history. The next five are well formed but do not
// fit the match. "weekCup" is refused here, while "rivals" passes in the test above because it
// shares the match type. The last one fits as well, but its custom data has the key "damaged".
const Damage Damages[] = {
    {"ReplayIsCutOff", [](CatchUp& c) { c.replay.resize(20); }},
    {"SnapshotIsNoRecord", [](CatchUp& c) { c.snapshot = 5; }},
    {"StatsHaveNoId", [](CatchUp& c) { c.stats.Erase("matchId"); }},
    {"HistoryIsNoList", [](CatchUp& c) { c.history = "x"; }},
    {"AnotherMatch", [](CatchUp& c) { c.snapshot.Set("Id", "other"); }},
    {"AnotherEvent", [](CatchUp& c) { c.snapshot.Set("EventId", "weekCup"); }},
    {"AnotherVersion", [](CatchUp& c) { c.snapshot.Set("GameDataVersion", "999"); }},
    {"TeamsChangedPlaces",
     [](CatchUp& c) {
       // Copied out first, because the next line replaces the list they come from. The swap puts
       // each player on the other's side.
       const std::vector<Value> teams = c.snapshot["Teams"].Items();
       c.snapshot.Set("Teams", Value::List({teams[1], teams[0]}));
     }},
    {"FrameIsRefused", [](CatchUp& c) { c.snapshot.Find("CustomData")->Set("damaged", true); }},
};
INSTANTIATE_TEST_SUITE_P(, DamagedRejoin, testing::ValuesIn(Damages), [](auto& row) { return row.param.name; });

}  // namespace
}  // namespace Kalvon::SDK
