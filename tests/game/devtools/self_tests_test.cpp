/*
 * Runs the scenarios of TestsLogic as tests. The fixture is the logic itself: a scenario calls
 * InitCore, which makes or switches the game, and Play then drives that game until the scenario
 * ends.
 */
#include "game/devtools/self_tests.h"

#include <gtest/gtest.h>

#include "support/started_game.h"

namespace Kalvon::SDK::Tests {
namespace {

// A device id is a profile of this machine.
class SelfTests : public testing::Test, public TestsLogic {
 protected:
  // Called here because m_game is still alive at this point; it is destroyed only after this body.
  ~SelfTests() override { EndLifetime(); }

  base::Task<> InitCore(InitArgs args) override {
    // The game is made by the first call, and later calls only switch the profile. Two arguments
    // name the profile in the second, anything else means "first".
    if (!m_game) m_game.emplace(GameOptions{.offline = args == InitArgs{"-offlinemode"}, .start = false});
    m_game->SwitchTo(args.size() == 2 ? args[1] : "first");
    co_return;
  }

  // The scenario has already begun when it arrives here, so it must have called InitCore by then,
  // or m_game is empty.
  void Play(const base::Task<>& scenario) { m_game->Await(scenario); }

 private:
  std::optional<StartedGame> m_game;
};

TEST_F(SelfTests, InitCore) { Play(TestInitCoreLogic()); }
TEST_F(SelfTests, InitGameState) { Play(TestInitGameStateLogic()); }
TEST_F(SelfTests, OfflineModeNotSet) { Play(TestOfflineModeNotSetLogic()); }
TEST_F(SelfTests, OfflineModeSet) { Play(TestOfflineModeSetLogic()); }
TEST_F(SelfTests, OfflineInitCore) { Play(TestOfflineInitCoreLogic()); }
TEST_F(SelfTests, StartLocalMatch) { Play(TestStartLocalMatchLogic()); }
TEST_F(SelfTests, ExitLocalMatch) { Play(TestExitLocalMatchLogic()); }
TEST_F(SelfTests, StartBotVsBotMatch) { Play(TestStartBotVsBotMatchLogic()); }
TEST_F(SelfTests, SetAlias) { Play(TestSetAliasLogic()); }

TEST_F(SelfTests, LifeOfAClan) {
  // The steps share one game and build on each other. The search for an empty clan therefore fails
  // after the first player quits and succeeds only after the second does.
  Play(CreateClanLogic());
  Play(SecondUserSearchAndJoinClanLogic());
  Play(GetClanMembersLogic());
  Play(FirstPlayerQuitClanLogic());
  EXPECT_THROW(Play(SearchEmptyClanLogic()), TestFailure) << "one member is left";
  Play(SecondPlayerQuitClanLogic());
  Play(SearchEmptyClanLogic());
}

}  // namespace
}  // namespace Kalvon::SDK::Tests
