/*
 * Checks a HostedMatch at its edges: decks that it must refuse, a snapshot on which the rules
 * cannot run, and a win ordered from outside. The fixture loads the assets and turns the
 * simulation log's errors into a counter, which tells a match that gives up once from one that
 * fails on each tick.
 */
#include "sim/host/hosted_match.h"

#include <gtest/gtest.h>

#include "bot_game.h"
#include "platform/simulation/log.h"
#include "sim/rules/game_params.h"

namespace Kalvon::ZarnVorda {
namespace {

class HostedMatches : public testing::Test {
 protected:
  HostedMatches() {
    // Errors and exceptions go to the same counter, so a test need not know which of the two a
    // failure is logged as.
    SimulationLog().error = SimulationLog().exception = [this](std::string_view) { ++errors; };
  }
  // The log is global and its sinks hold a pointer to this fixture, so they have to go before it
  // does.
  ~HostedMatches() override { SimulationLog() = {}; }

  static MatchArguments ArgumentsWith(const RuntimePlayer& home, const RuntimePlayer& away) {
    return {.sessionConfig = CreateSessionConfig(2, false, ShippedData().quantumSessionSettings),
            .players = {home, away}};
  }
  static void Play(HostedMatch& match, int ticks) {
    for (int i = 0; i < ticks; ++i) match.Tick();
  }

  BotGame game;
  int errors = 0;
};

TEST_F(HostedMatches, StartOnlineWithLawfulDecksOnly) {
  const SDK::MatchSetup& setup = *ShippedData().matches.GetMatchSetup("maxCardLevelOnlineTest");
  // Replaces the assets that the fixture loaded, since this test plays by another setup.
  AssetDatabase::Init(CreateMatchAssets(ShippedData().sourceData, ShippedCards(), setup));
  const RuntimePlayer home = PlayerOf(BotGame::Bot("tester1"), setup);
  auto starts = [&](const RuntimePlayer& away) {
    errors = 0;
    HostedMatch match(ArgumentsWith(home, away));
    Play(match, 20);
    // A refused deck is reported exactly once in the 20 ticks, and such a match never counts as
    // started.
    EXPECT_EQ(errors, match.IsBroken() ? 1 : 0);
    EXPECT_NE(match.IsBroken(), match.CurrentFrame()->Globals().matchStarted);
    return !match.IsBroken();
  };

  for (const SDK::BotData& bot : ShippedData().bots.data) EXPECT_TRUE(starts(PlayerOf(bot, setup))) << bot.id;

  const std::string first = BotGame::Bot("tester1").botDeck->cards[0].cardName;
  const std::string second = BotGame::Bot("tester1").botDeck->cards[1].cardName;
  // Each name takes the first place of an otherwise lawful deck. The second one repeats a card
  // that the bot's deck already lists, and the last names no card.
  for (const std::string& card : {std::string("c900001_1"), second + "_2", first + "_4", std::string("nobody_1")}) {
    RuntimePlayer away = home;
    away.deck[0] = card;
    EXPECT_FALSE(starts(away)) << card;
  }
}

TEST_F(HostedMatches, GiveUpASnapshotOnWhichTheRulesFail) {
  const RuntimePlayer player = PlayerOf(BotGame::Bot("tester1"), BotGame::Setup());
  HostedMatch first(ArgumentsWith(player, player));
  Play(first, 300);
  // Emptied before the snapshot is taken, so that the resumed match starts without its parameters.
  first.CurrentFrame()->Globals().gameParams = {};

  MatchArguments arguments = ArgumentsWith(player, player);
  arguments.snapshot = first.TakeSnapshot();
  HostedMatch resumed(arguments);
  Play(resumed, 2000);
  EXPECT_TRUE(resumed.IsBroken());
  // Far fewer errors than the 2000 ticks show that the match stopped trying.
  EXPECT_LT(errors, 100);
}

TEST_F(HostedMatches, CanBeWonByForceWithTheSettingsThatAPlayerStartsWith) {
  const RuntimePlayer player = PlayerOf(BotGame::Bot("tester1"), BotGame::Setup());
  HostedMatch match(ArgumentsWith(player, player));
  Play(match, 300);
  match.ForceUserTeamWin(1);
  Play(match, 200);
  EXPECT_TRUE(match.IsOver());
  EXPECT_GT(match.CurrentFrame()->GetTeam(1).score, 0);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
