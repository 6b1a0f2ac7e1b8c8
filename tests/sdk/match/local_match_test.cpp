/*
 * Plays whole matches of the event "localTraining", in which no second client takes part, from the
 * request through play and results back to the menu. Most tests start with PlayLocally and then
 * step the game with Run or WaitFor, because answers and changes of state need game time to
 * arrive. What is checked comes from the state of the match, from the log and errors taken from
 * the game, and from the player's own records such as match counts, statistics and chests. The
 * last two tests leave the usual path: one lets two bots play each other, the other steers the
 * match by typed commands.
 */
#include "plain_game.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/bots_match_config.h"
#include "sdk/match/match_states.h"

namespace Kalvon::SDK {
namespace {

// Leaves the match in Playing, ready for Finish. ASSERT_TRUE ends only this function, so after a
// refused request the test has failed but its caller still runs on.
void PlayLocally(PlainGame& game) {
  ASSERT_TRUE(game->RequestNewMatch("localTraining"));
  game.WaitFor(EState::Playing);
}

TEST(LocalMatch, GoesFromTheRequestToTheMenuAndIsSettled) {
  PlainGame game;
  // Drops what the start of the game has logged, so that the events listed at the end begin with
  // this match.
  game.TakeLog();
  PlayLocally(game);
  EXPECT_TRUE(game.InState<MatchGameState>());
  // Counted here for one unit of one member, the 4 must turn up at the end in the user's
  // statistics under the bare name "tackle".
  game.Match().Teams()[0]->Members()[0]->UnitStats().CollectStat("c910021", "tackle", 4);
  game.Match().Finish(7, 3);
  // Must be read before the game is stepped again: after Finish the rewards are still to come, and
  // by Results they have arrived.
  EXPECT_FALSE(game.State<MatchFinishedState>()->ReceivedRewards());
  game.WaitFor(EState::Results);
  EXPECT_TRUE(game.State<MatchFinishedState>()->ReceivedRewards());
  EXPECT_EQ(game.Match().GetWinningTeamIndex(), 0);
  game->ExitCurrentMatch();
  game.WaitForMenu();

  // ElementsAre fixes the order and allows no extras, so an event raised twice would fail here
  // too.
  EXPECT_THAT(MatchEventsIn(game.TakeLog()),
              ElementsAre("OnMatchInit", "OnMatchRequested", "OnMatchTeamsReady", "OnMatchWarmUp", "OnMatchPlaying",
                          "OnMatchFinished", "OnMatchRewards", "OnMatchExited"));
  EXPECT_EQ(game.Matches("won"), 1);
  EXPECT_EQ(game.User().Statistics()["tackle"].As<int>(), 4);
}

TEST(LocalMatch, AgainstTheSimulatorGivesItsChestOnThisDeviceOnly) {
  PlainGame game;
  game->EnableOfflineTutorial();
  PlayLocally(game);
  game.Match().Finish(7, 3);
  game.WaitFor(EState::Results);
  EXPECT_EQ(game.User().LastMatchInfo().matchId, game.Match().MatchID());
  EXPECT_FALSE(game.User().LastMatchInfo().IsUnfinishedMatch());
  game->ExitCurrentMatch();
  game.WaitForMenu();
  EXPECT_THAT(game->LastMatchRewards()->Items(), ElementsAre(Item{"chest", "bronze", 1}));
  EXPECT_EQ(game.User().ChestCollection().TimedChests().Count(), 1u);

  // Leaving the mode takes its gains away: the chest count falls from 1 to 0, and the match does
  // not count as played.
  game->DisableOfflineTutorialMode();
  EXPECT_EQ(game.Matches("played"), 0);
  EXPECT_EQ(game.User().ChestCollection().TimedChests().Count(), 0u);
}

TEST(LocalMatch, TheResultArrivesAlsoWhenThePlayerLeavesBeforeTheBackendAnswers) {
  PlainGame game;
  bool isDown = true;
  // The lambda holds isDown by reference, so setting the variable to false later ends the outage
  // in the middle of the test.
  game.Refuse("MatchEnd", [&] { return isDown; });
  PlayLocally(game);
  game.Match().Finish(7, 3);
  // Five seconds of refusals leave the match in Finished, because Results needs the answer to
  // MatchEnd.
  game.Run(5000);
  EXPECT_EQ(game.Match().State(), EState::Finished);
  game->ExitCurrentMatch();
  // Started while the result of the first match is still outstanding, so the late answer falls
  // into this second one.
  PlayLocally(game);

  isDown = false;
  game.TakeLog();
  game.Run(5000);
  EXPECT_THAT(MatchEventsIn(game.TakeLog()), IsEmpty());  // the old result is not the new match's
  EXPECT_EQ(game.Match().State(), EState::Playing);
  // The late result is counted all the same: the one win belongs to the first match, as the second
  // is still being played.
  EXPECT_EQ(game.Matches("won"), 1);
  game.TakeErrors();
}

TEST(LocalMatch, WithoutABackendNothingIsReported) {
  PlainGame game({.offline = true});
  PlayLocally(game);
  // Even after a 0 to 3 defeat the match reaches Results without a backend. There are then no
  // rewards, and the rating at the end is the one the player already has.
  game.Match().Finish(0, 3);
  game.WaitFor(EState::Results);
  EXPECT_FALSE(game.Match().Rewards());
  EXPECT_EQ(game.Match().SkillRatingAtMatchEnd(), game.User().SkillRating());
}

TEST(LocalMatch, ALostConnectionDoesNotTouchItAndComesBack) {
  PlainGame game;
  PlayLocally(game);
  // The test does nothing to restore the link, so within five seconds the session has to reconnect
  // by itself while the match plays on.
  game.Hub().CutLinks(game.User().UserID());
  game.Run(5000);
  EXPECT_EQ(game.Match().State(), EState::Playing);
  EXPECT_TRUE(game.Session().IsConnectionReady());
  game.TakeErrors();
}

TEST(LocalMatch, ItsReplayHasTheSameTeamsAndOneThatCannotStartLeadsBackToTheMenu) {
  PlainGame game;
  PlayLocally(game);
  // Set before the match is aborted so that the replay contains it; it is looked up again below as
  // member 0 of team 0.
  game.Match().SetTeamMemberCustomData(game.User().UserID(), "favTeam", "owls");
  game.Match().AbortMatchChecksumError(200);
  EXPECT_TRUE(game.InState<MatchAbortErrorState>());
  game->ExitCurrentMatch();

  // Filled from the encoded data alone, so what is played below has gone through encoding and
  // decoding.
  auto replay = std::make_shared<PlainReplay>();
  ASSERT_TRUE(replay->LoadFromEncodedData(game->LastMatchReplay()->GetEncodedData()));
  ASSERT_TRUE(game->ReplayMatch(replay));
  game.WaitFor(EState::Playing);
  EXPECT_EQ(game.Match().GetTeamMemberCustomData(0, 0, "favTeam").As<std::string>(), "owls");
  EXPECT_EQ(game.Match().Teams()[1]->Members()[0]->UserName(), "Default Random Bot");
  game.Match().Finish(7, 0);
  // No waiting is needed here: a replay is in Results as soon as Finish returns, whereas a live
  // match first passes through Finished.
  EXPECT_EQ(game.Match().State(), EState::Results);
  game->ExitCurrentMatch();
  EXPECT_EQ(game.Matches("played"), 0);

  // The same replay that has just been played can no longer start with this key in its custom
  // data. It must lead to the menu with one error, and a new match must still be possible
  // afterwards.
  replay->data.customData.Set("damaged", true);
  game->ReplayMatch(replay);
  game.WaitForMenu();
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("could not be started")));
  PlayLocally(game);
}

TEST(LocalMatch, BotsPlayEachOtherOnlyAsTwoKnownOnes) {
  PlainGame game;
  const EventDefinition* event = game->GameData()->events.definitions.Find("localTraining");
  const BotsMatchConfig::Team one{{"regular1"}};
  // Each config breaks one rule: no event, a bot that is not known, a team of two. Each is refused
  // with a single error.
  for (const BotsMatchConfig& config : {BotsMatchConfig{"no event", 1, {one, one}, nullptr},
                                        {"unknown", 1, {one, {{"nobody"}}}, event},
                                        {"three", 1, {one, {{"regular1", "regular1"}}}, event}}) {
    EXPECT_FALSE(game->StartBotsMatch(config)) << config.name;
    EXPECT_EQ(game.TakeErrors().size(), 1u) << config.name;
  }

  // The same bot may stand on both sides. Two bots over 20 seconds make the 40 drops expected
  // below.
  ASSERT_TRUE(game->StartBotsMatch({"twins", 1, {one, one}, event}));
  game.Run(20'000);
  const MatchSetup& setup = *event->matchSetup;
  EXPECT_NEAR(static_cast<double>(game.Match().drops.size()), 40, 2);  // each one card a second
  for (std::int32_t slot : game.Match().selections) EXPECT_TRUE(slot >= 0 && slot < setup.handLength);
  for (WorldPosition at : game.Match().drops) {
    // Positions count from the middle of the field, so half the width is the limit on either side:
    // with 9 columns x may go from -4.5 to 4.5.
    EXPECT_LE(std::abs(at.x) * 2, setup.playFieldSetup.columns);
    EXPECT_LE(std::abs(at.y) * 2, setup.playFieldSetup.rows);
  }
}

TEST(LocalMatch, CommandsReachTheMatchAndBadOnesChangeNothing) {
  PlainGame game;
  PlayLocally(game);
  game.Do("replayspeed 0");  // the bot rests
  // Each instruction is paired with the whole text of its error. For positions and speeds the
  // error quotes the argument at fault: 1.5 is a number but no valid position, and 2,5 fails where
  // 2.5 is accepted below.
  const std::pair<const char*, const char*> refused[] = {
      {"select 256", "argument is not a card index"},
      {"emoji -1", "argument is not an emoji index"},
      {"drop 1.5 2 0", "1.5 - argument is not a valid position"},
      {"drop 3 -4 x", "x - argument is not a valid position"},
      {"rs 2,5", "2,5 - argument is not a valid speed factor"},
      {"rs 1e30", "1e30 - argument is not a valid speed factor"},
  };
  for (auto [instruction, error] : refused) {
    game.Do(instruction);
    EXPECT_THAT(game.TakeErrors(), ElementsAre(error));
  }
  // The bot rests and the refused commands have left nothing behind, so the lists below hold just
  // the one entry made by each of these short forms.
  game.Do("s 2");
  game.Do("d 3 -4 2");
  EXPECT_THAT(game.Match().selections, ElementsAre(2));
  EXPECT_THAT(game.Match().drops, ElementsAre(WorldPosition{3, -4}));

  // At a factor of 2.5 the 2000 ms that follow are 5 seconds of match time.
  game.Do("rs 2.5");
  float before = game.Match().seconds;
  game.Run(2000);
  EXPECT_FLOAT_EQ(game.Match().seconds - before, 5);
  game.Do("LEAVE");
  game.WaitForMenu();
}

}  // namespace
}  // namespace Kalvon::SDK
