#pragma once
// Scenarios that drive the real core as the app does. A fixture derives from them and says how a core is started; each
// scenario asks for a new one. A check that fails ends the scenario's task with a TestFailure, and nothing is undone.

#include <stdexcept>
#include <string>
#include <vector>

#include "platform/base/random_id.h"
#include "platform/base/task.h"

namespace Kalvon::SDK {
class Clan;
class Core;
class GameStateManager;
class MenuState;
class User;
}  // namespace Kalvon::SDK

namespace Kalvon::SDK::Tests {

struct TestFailure : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class CoreTestBase : public base::Lifetime {
 public:
  using InitArgs = std::vector<std::string>;  // none, "-offlinemode", or "-deviceId" and an id

  virtual ~CoreTestBase() = default;

  virtual base::Task<> InitCore(InitArgs initArgs);  // ends when start-up has; every fixture overrides it
  virtual base::Task<> RunLogout();

  base::Task<MenuState*> WaitInitMainMenu(InitArgs initArgs = {});
  base::Task<> InitWithCustomDeviceId(std::string deviceId);

 protected:
  static Core& GetCore();
  static SDK::GameStateManager& GameStateManager();
  static void Check(bool condition, const std::string& message);

  // Looks every `pollMs`. False when the seconds have passed in vain.
  base::Task<bool> WaitUntil(bool (*condition)(), std::int64_t seconds, std::int64_t pollMs = 1000);
  base::Task<> Expect(bool (*condition)(), std::int64_t seconds, const char* message, std::int64_t pollMs = 1000);
  base::Task<MenuState*> WaitForMenu(std::int64_t seconds);

  MenuState* m_mainMenu = nullptr;
};

class TestsLogic : public CoreTestBase {
 public:
  base::Task<> TestInitCoreLogic();
  base::Task<> TestInitGameStateLogic();
  base::Task<> TestOfflineModeNotSetLogic();
  base::Task<> InitOfflineCore();
  base::Task<> TestOfflineModeSetLogic();
  base::Task<> TestOfflineInitCoreLogic();
  base::Task<> TestStartLocalMatchLogic();
  base::Task<> TestExitLocalMatchLogic();
  base::Task<> TestStartBotVsBotMatchLogic();
  base::Task<> TestSetAliasLogic();

  // The life of one clan: in this order, and on one object.
  base::Task<> CreateClanLogic();
  base::Task<> SecondUserSearchAndJoinClanLogic();
  base::Task<> GetClanMembersLogic();
  base::Task<> FirstPlayerQuitClanLogic() { return QuitClan(m_player1Id); }
  base::Task<> SecondPlayerQuitClanLogic() { return QuitClan(m_player2Id); }
  base::Task<> SearchEmptyClanLogic();

 private:
  struct ClanSearch {
    std::shared_ptr<Clan> clan;  // null: not found
    std::string names;           // of all that were found
  };

  base::Task<> RequestLocalMatch();
  base::Task<ClanSearch> SearchClan();
  base::Task<> QuitClan(std::string playerId);

  std::string m_player1Id = base::NewRandomId();
  std::string m_player2Id = base::NewRandomId();
  std::string m_clanName = base::NewRandomId();
};

struct ReleaseModeTests {
  static void TestReleaseModeLogic();  // fails in the checked build
};

}  // namespace Kalvon::SDK::Tests
