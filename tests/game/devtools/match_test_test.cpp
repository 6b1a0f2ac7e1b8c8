/*
 * Registers one match test of its own through the game's builders and runs it against a snapshot
 * taken from a live match. The snapshot has to be saved under the test's name before the run. It
 * is then tried while another match is on, from the menu, and with a damaged snapshot.
 */
#include <gmock/gmock.h>

#include "game/match/kalvon_game_builders.h"
#include "sdk/core/base_match_test.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_states.h"
#include "sim/host/recordings.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

struct ResumesLateInTheMatch : SDK::BaseMatchTest {
  using BaseMatchTest::BaseMatchTest;
  base::Task<> Run() override {
    // Passes only if the simulation is already past 9, which holds for a match resumed from the
    // snapshot but not for one begun anew. Without a match nothing is verified here.
    if (const SDK::MatchController* match = GetCore().MatchController()) Verify(match->GetSimulationTime() > 9, "late");
    co_return;
  }
};

struct BuildersWithMatchTest : KalvonGameBuilders {
  std::vector<SDK::MatchTestDefinition> GetMatchTestDefinitions() override {
    return {{"late",
             [](SDK::Core& core, std::string name) { return std::make_unique<ResumesLateInTheMatch>(core, name); }}};
  }
};

TEST(MatchTests, SucceedOnlyOnTheMatchOfTheirSnapshot) {
  StartedGame game({.builders = [] { return std::make_unique<BuildersWithMatchTest>(); }});
  game.Do("play");
  game.Run(10'000);
  const auto snapshot = std::static_pointer_cast<QuantumMatchSnapshot>(game->MatchController()->TakeSnapshot());
  // The end of the file name is the name in the test's definition, "late".
  const std::filesystem::path file = game->DataFolder() / "MatchTest/Snapshot_late";
  snapshot->SaveToFile(file);
  EXPECT_ANY_THROW(game.Await(game->RunMatchTest("late"))) << "another match is running";
  // The refused run must leave the match that was being played untouched.
  EXPECT_TRUE(game.InState<SDK::MatchGameState>());
  game.Do("leave");
  EXPECT_TRUE(game.Await(game->RunMatchTest("late")));

  snapshot->data.snapshot.frame.resize(100);
  // Comes between the change and the save, so that the encoded form follows the shortened frame.
  snapshot->EncodeData();
  snapshot->SaveToFile(file);
  EXPECT_FALSE(game.Await(game->RunMatchTest("late")));
  EXPECT_THAT(game.TakeErrors(), testing::Contains("[TEST-late] [FAIL] The match is being played"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
