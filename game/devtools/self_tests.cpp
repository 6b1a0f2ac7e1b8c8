/*
 * Plays scenarios against a live core and throws a TestFailure when something does not come in
 * time or is not as expected. WaitUntil polls a condition, Expect turns a missed deadline into a
 * failure, and WaitInitMainMenu joins these into a full start up to the menu. The clan scenarios
 * share a clan name and two player ids and build on what earlier ones left on the account: one
 * creates the clan, another joins it, and later ones count the members, quit and look for the clan
 * again.
 */
#include "game/devtools/self_tests.h"

#include <random>

#include "game/devtools/bots_match_config_container.h"
#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "sdk/commands/clan_query_commands.h"
#include "sdk/commands/profile_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Tests {
namespace {

using base::MainQueue;

// Checks neither the core nor the user, so call it only after the start has been awaited.
User& Player() { return *Core::Instance()->User(); }
MatchController* RunningMatch() { return Core::Instance()->MatchController(); }

// The conditions are plain functions because WaitUntil takes a function pointer. They ask the core
// anew at each poll and rely on one being there.
bool HasMenu() { return Core::Instance()->GameStateManager()->GetState<MenuState>() != nullptr; }
bool HasMatch() { return RunningMatch() != nullptr; }
bool HasNoMatch() { return !HasMatch(); }
bool IsPlaying() { return HasMatch() && RunningMatch()->State() == MatchController::EState::Playing; }

bool HasClock() {
  // Logged at each poll that finds no clock: at 100 ms over 20 seconds that can be some 200
  // warnings.
  if (!Core::Instance()->Clock()) Logger::LogWarning("Waiting for CoreClock. it should be ready ...");
  return Core::Instance()->Clock() != nullptr;
}

}  // namespace

// ---- What every scenario stands on

Task<> CoreTestBase::InitCore(InitArgs) {
  // Without co_await or co_return this is an ordinary function, so the exception comes out of the
  // call itself and not out of an awaited task.
  throw TestFailure("This CoreTestBase.InitCore() method should never be called");
}

Task<> CoreTestBase::RunLogout() { co_await MainQueue::Delay(100); }

Core& CoreTestBase::GetCore() {
  // Turns a missing core into a failed test instead of a null dereference.
  Check(Core::Instance() != nullptr, "There is no core");
  return *Core::Instance();
}

GameStateManager& CoreTestBase::GameStateManager() { return *GetCore().GameStateManager(); }

void CoreTestBase::Check(bool condition, const std::string& message) {
  if (!condition) throw TestFailure(message);
}

Task<bool> CoreTestBase::WaitUntil(bool (*condition)(), std::int64_t seconds, std::int64_t pollMs) {
  const std::int64_t deadline = base::SteadyNow() + seconds * 1000;
  // The order matters: the condition is called only once the core and its state manager exist,
  // which lets the conditions use them unchecked.
  while (!Core::Instance() || !Core::Instance()->GameStateManager() || !condition()) {
    // Looked at only after the condition has failed, so a condition that comes true during the
    // last delay still counts, and the wait can overrun by about one poll.
    if (base::SteadyNow() > deadline) co_return false;
    co_await MainQueue::Delay(pollMs);
  }
  co_return true;
}

// The message is held as a pointer during the wait, so its text must outlive the wait, as a
// literal does.
Task<> CoreTestBase::Expect(bool (*condition)(), std::int64_t seconds, const char* message, std::int64_t pollMs) {
  const bool inTime = co_await WaitUntil(condition, seconds, pollMs);
  Check(inTime, message);
}

Task<MenuState*> CoreTestBase::WaitForMenu(std::int64_t seconds) {
  co_await Expect(HasMenu, seconds, "Menustate was not initialized", 50);
  co_return GameStateManager().GetState<MenuState>();
}

Task<MenuState*> CoreTestBase::WaitInitMainMenu(InitArgs initArgs) {
  const Task<> start = InitCore(std::move(initArgs));
  co_await start;
  co_await WaitForMenu(20);
  co_await GetCore().UpdateTask();
  co_await Expect(HasClock, 20, "The core has no clock", 100);
  // Asked for again, because the core may have changed its state during the waits since
  // WaitForMenu.
  co_return GameStateManager().GetState<MenuState>();
}

// The id goes in as a separate argument after its switch. Each start replaces m_mainMenu, which
// the clan scenarios use for their commands, so they have to come through here first.
Task<> CoreTestBase::InitWithCustomDeviceId(std::string deviceId) {
  const Task<MenuState*> start = WaitInitMainMenu({"-deviceId", deviceId});
  m_mainMenu = co_await start;
}

void ReleaseModeTests::TestReleaseModeLogic() {
#ifdef CHECKED_BUILD
  // Compiled in only with CHECKED_BUILD; in other builds the body is empty and the test passes.
  throw TestFailure("Build is in debug mode!");
#endif
}

// ---- The start

Task<> TestsLogic::TestInitCoreLogic() {
  co_await WaitInitMainMenu();
  Check(GetCore().CoreInitFinished(), "Core init flag was not set!");
}

Task<> TestsLogic::TestInitGameStateLogic() {
  co_await WaitInitMainMenu();
  Check(GetCore().GameStateManager() != nullptr, "There is no game state manager");
}

Task<> TestsLogic::TestOfflineModeNotSetLogic() {
  co_await WaitInitMainMenu();
  Check(!GetCore().Config().offlineMode, "Offline mode is not disabled");
}

// Passes on the task of InitCore and does not wait for the menu, so the offline tests look at the
// core as soon as that task is done.
Task<> TestsLogic::InitOfflineCore() { return InitCore({"-offlinemode"}); }

Task<> TestsLogic::TestOfflineModeSetLogic() {
  co_await InitOfflineCore();
  Check(GetCore().Config().offlineMode, "Offline mode is not enabled");
}

Task<> TestsLogic::TestOfflineInitCoreLogic() {
  co_await InitOfflineCore();
  Check(GetCore().CoreInitFinished(), "Core init flag was not set!");
}

// ---- Matches

Task<> TestsLogic::RequestLocalMatch() {
  co_await WaitInitMainMenu();
  co_await MainQueue::Delay(1000);
  // The call only queues the instruction, hence the polling for a match afterwards.
  GameStateManager().EnqueueInstruction("play");
  co_await Expect(HasMatch, 10, "MatchController is null!");
}

Task<> TestsLogic::TestStartLocalMatchLogic() {
  co_await RequestLocalMatch();
  // WaitUntil instead of Expect, so that the failure can name the state the match got stuck in.
  const bool playing = co_await WaitUntil(IsPlaying, 10);
  // Must come before the next check, whose message reads the state of the match even when the
  // check holds, as arguments are evaluated before the call.
  Check(HasMatch(), "MatchController is null!");
  Check(playing, fmt::format("Match State is not Playing! State: {}", base::NameOf(RunningMatch()->State())));
}

Task<> TestsLogic::TestExitLocalMatchLogic() {
  co_await RequestLocalMatch();
  // Having no match is also the state before one starts. Waiting for play first makes its absence
  // afterwards a result of the exit.
  co_await Expect(IsPlaying, 10, "Match State is not Playing!");
  GameStateManager().EnqueueInstruction("exit");
  co_await Expect(HasNoMatch, 20, "MatchController is not null!");
}

Task<> TestsLogic::TestStartBotVsBotMatchLogic() {
  co_await WaitInitMainMenu();
  co_await MainQueue::Delay(1000);
  const auto& types = GetCore().GameData()->matches.GetAllTypes();
  const auto& bots = GetCore().GameData()->bots.data;
  // The first type and the first bot are used below, so empty game data has to fail here.
  Check(types.begin() != types.end(), "No matches are defined!");
  Check(bots.begin() != bots.end(), "No bots are defined!");
  // One bot makes up the team and the team is entered twice, which gives the two teams of one
  // member checked at the end.
  const Value team = Value::List({bots.begin()->id});
  const Value config = Value::Map(
      {{"name", "SoccerBotsTest"}, {"count", 5}, {"event", types.begin()->id}, {"teams", Value::List({team, team})}});
  // The loader expects a list of series, so the single map is put in brackets.
  const auto container = BotsMatchConfigContainer::LoadFromJson(GetCore(), "[" + base::WriteJson(config) + "]");
  Check(container.has_value(), "Failed to load bots Config!");

  // Starts one match. The count of 5 matters to BotsMatchController, which repeats this call, and
  // not to this test.
  GetCore().StartBotsMatch(container->elements.front());
  co_await Expect(HasMatch, 10, "MatchController is null!");
  co_await Expect(IsPlaying, 10, "Match State is not Playing!");
  Check(RunningMatch()->Teams().size() == 2, "Incorrect amount of teams!");
  for (const auto& side : RunningMatch()->Teams()) {
    Check(side->Members().size() == 1, "Incorrect amount of members in team!");
    Check(side->Members().front()->Controller().IsBot(), "member in team is not a bot!");
  }
}

// ---- The alias

Task<> TestsLogic::TestSetAliasLogic() {
  co_await WaitInitMainMenu();
  // A new number for each run, from 0 to 2147483646, so an alias left by an earlier run is
  // unlikely to satisfy the comparison at the end.
  const std::string alias = fmt::format("testAlias{}", std::random_device{}() % INT32_MAX);
  MenuState* menu = co_await WaitForMenu(5);
  CommandSetAliasDef& command = menu->Command<CommandSetAliasDef>();
  std::string refusal;
  // Kept in a variable so that the handler stays subscribed while the command runs. It writes to
  // refusal by reference, which is declared earlier and so destroyed later.
  const base::Subscription result =
      command.OnSetAliasResult.Add([&](ResponseCode code, const std::string&, bool accepted, const std::string& why) {
        if (accepted) return;
        // The fixed words keep the text from being empty even if no reason is given, so an empty
        // refusal means that none was reported.
        refusal = fmt::format("Alias change was rejected or failed reason: {} responseCode {}", why, NameOf(code));
      });

  Logger::Log("Test: setting alias: {}", alias);
  const Task<> change = command.Execute(alias, "en");
  co_await change;
  Check(refusal.empty(), refusal);
  // Refreshed first, so the comparison does not rest on what the command alone left in the user.
  co_await Player().RefreshProfileAsync();
  Check(Player().Alias() == alias,
        fmt::format("Alias was not set properly, expected Alias to be: [{}], but it is [{}]", alias, Player().Alias()));
}

// ---- A clan

Task<> TestsLogic::CreateClanLogic() {
  co_await InitWithCustomDeviceId(m_player1Id);
  // A clan left over from a broken run stops the scenario here, before a second one is created.
  Check(!Player().HasClan(), "User " + m_player1Id + " shouldn't have a clan");
  const std::string instruction = fmt::format("createclan {} testDescription True 0", m_clanName);
  // Waits for the execution, unlike the queued "play", so the clan can be checked without polling.
  co_await GameStateManager().EnqueueInstructionAwaitExecution(instruction);
  Check(Player().HasClan(), "User couldn't create clan");
}

Task<TestsLogic::ClanSearch> TestsLogic::SearchClan() {
  co_await m_mainMenu->Command<CommandRequestListClans>().Execute(m_clanName);
  ClanSearch search;
  // Clan() is used here for players without a clan too, so HasClan() is what tells membership.
  for (const std::shared_ptr<Clan>& clan : Player().Clan()->ShowClanList()) {
    // The search may return other clans, so the full name decides. The shared pointer keeps the
    // found one alive after the list is gone.
    if (clan->Name() == m_clanName) search.clan = clan;
    search.names += (search.names.empty() ? "" : ";") + clan->Name();
  }
  co_return search;
}

Task<> TestsLogic::SecondUserSearchAndJoinClanLogic() {
  co_await InitWithCustomDeviceId(m_player2Id);
  Check(!Player().HasClan(), "User " + m_player2Id + " shouldn't have a clan " + m_player1Id);
  const ClanSearch search = co_await SearchClan();
  Check(search.clan != nullptr,
        fmt::format("User couldn't find clan created in CreateClan test [{}] list: [{}]", m_clanName, search.names));
  // Joins by the id from the search, since the second player starts out knowing only the name.
  co_await m_mainMenu->Command<CommandJoinClan>().Execute(search.clan->Id());
  Check(Player().HasClan(), "User couldn't join clan");
}

Task<> TestsLogic::GetClanMembersLogic() {
  co_await InitWithCustomDeviceId(m_player1Id);
  co_await Player().GetClanAsync();
  Check(Player().HasClan(), "User should have a clan");
  // The clan is fetched before its members, and the members are listed before they are counted.
  // The two expected are the creator and the one who joined.
  co_await Player().Clan()->ListMembersAsync();
  const std::size_t members = Player().Clan()->ClanMembers().size();
  Check(members == 2, fmt::format("Clan doesn't have 2 members clan: [{}] member count: [{}]", m_clanName, members));
}

// The player is a parameter, so the same steps can serve the creator and the one who joined.
Task<> TestsLogic::QuitClan(std::string playerId) {
  co_await InitWithCustomDeviceId(playerId);
  co_await Player().GetClanAsync();
  Check(Player().HasClan(), "User must have a clan");
  co_await m_mainMenu->Command<CommandQuitClan>().Execute();
  Check(!Player().HasClan(), "User couldn't quit clan");
}

Task<> TestsLogic::SearchEmptyClanLogic() {
  co_await InitWithCustomDeviceId(m_player1Id);
  Check(!Player().HasClan(), "User shouldnt have a clan");
  const ClanSearch search = co_await SearchClan();
  // Finding nothing is the success. The members of a clan that is still there are loaded only to
  // put their number in the failure message.
  if (!search.clan) co_return;
  co_await search.clan->ListMembersAsync();
  throw TestFailure(fmt::format("Clan wasn't deleted! [{}] list: [{}] members: member count: [{}]", m_clanName,
                                search.names, search.clan->ClanMembers().size()));
}

}  // namespace Kalvon::SDK::Tests
