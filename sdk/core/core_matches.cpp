// Core's ways into a match and out of it.

#include "platform/base/main_queue.h"
#include "sdk/core/owned_services.h"
#include "sdk/core/waiting_opponent_state.h"
#include "sdk/recording/match_recording.h"

namespace Kalvon::SDK {
namespace {

// The pause between two looks at a waiting rematch, and between two attempts to cancel tickets at
// shutdown.
constexpr std::int64_t MatchPollMs = 100;
constexpr int TicketCancelAttempts = 20;
constexpr std::int64_t HouseReportMs = 3000;

// The result is always false, so a caller can log the reason and refuse in one statement.
bool RefuseMatch(std::string_view reason) {
  Logger::LogError("{}", reason);
  return false;
}

// The members of a team are joined with a comma, the teams with nothing.
std::string OpponentIdIn(const MatchController& match, const std::string& ownId) {
  std::string opponents;
  for (const auto& team : match.Teams()) {
    // A team that contains the player is skipped whole, so team mates do not count as opponents.
    // With the teams "me,x", "a,b" and "c" the result is "a,bc".
    if (!team || team->HasMember(ownId)) continue;
    std::vector<std::string> ids;
    for (const auto& member : team->Members()) ids.push_back(member->UserId());
    opponents += fmt::to_string(fmt::join(ids, ","));
  }
  return opponents;
}

// The other player's report settles the match for him who has left it too. A house opponent's comes at once, and Home
// shall show it.
base::Task<> GiveUpLastMatch(Core& core) {
  core.MatchTracker()->SetGivingUp(true);
  // Clears the flag on an exception too; otherwise the tracker would go on treating the match as
  // being given up.
  base::OnExit end([&core] { core.MatchTracker()->SetGivingUp(false); });
  co_await core.User()->FinishLastMatchInfo();
  co_await base::MainQueue::Delay(HouseReportMs);
  co_await core.User()->RefreshProfileAsync();
}

}  // namespace

bool Core::CanPlayEvent(const std::string& eventId) const { return Events()->CanEventBePlayed(eventId); }

// Refuses, with a line in the log, while another match exists, when the event is not playable or
// its steps have not been started, and for an online event in offline mode. These checks come
// before StartMatch, so a refusal creates no controller and raises no event.
bool Core::RequestNewMatch(const std::string& eventId) {
  if (m_matchController) return RefuseMatch("Cannot request new match before exiting previous match!");
  if (!CanPlayEvent(eventId)) return RefuseMatch("Event " + eventId + " can't be played!");
  const EventDefinition& event = *Events()->GetEventDefinition(eventId);
  // An event with steps needs progress, which exists once it has been started. A player registered
  // as a bot is let through without it.
  if (!m_onlineBotController->RegisterAsBot() && event.hasSteps && !Events()->GetEventProgress(eventId)) {
    return RefuseMatch("You must request to start the event before playing it");
  }
  MatchMode mode = event.matchSetup->mode;
  if (mode == MatchMode::Online && m_config->offlineMode) {
    return RefuseMatch("Event " + eventId + " can't be played in OFFLINE mode");
  }

  Logger::Log("Request New Match: {}", eventId);
  Logger::Log("Match Mode: {}", base::NameOf(mode));
  return StartMatch([&](SDK::MatchController& match) {
    // StartMatch has created the controller by now, so a subscriber to OnMatchInit finds it. The
    // session is watched before the request goes out, so that no change during the request is
    // missed.
    InvokeOnMatchInit();
    if (mode == MatchMode::Online) WatchSession(true);
    match.RequestNewMatch(event);
    return true;
  });
}

// Whoever plays another match meanwhile no longer wants this one.
base::Task<> Core::TriggerRematch(const EventDefinition* eventDefinition) {
  // Ready means that the previous match has been left, the session is connected but in no room,
  // and the app agrees. An app that has set no IsPlayerReadyToRematch counts as agreeing.
  auto ready = [this] {
    return !m_matchController && m_onlineMatchSession->IsConnectionReady() && !m_onlineMatchSession->InRoom() &&
           (!IsPlayerReadyToRematch || IsPlayerReadyToRematch());
  };
  // Compares the number of matches created and not the controller, since a match played and left
  // meanwhile leaves the controller null again. If the count is 4 at the call and another match
  // makes it 5, the wait ends without a rematch.
  for (int matches = m_matchesCreated;;) {
    co_await base::MainQueue::Delay(MatchPollMs);
    // Has to come before ready(), which uses the session without a check; ShutdownMatch may have
    // reset it during the delay. eventDefinition must stay valid for the whole wait.
    if (!m_onlineMatchSession || matches != m_matchesCreated) co_return;
    if (ready()) break;
  }
  StartMatch([&](SDK::MatchController& match) {
    match.FlagAsRematch();
    InvokeOnMatchInit();
    if (eventDefinition->matchSetup->mode == MatchMode::Online) WatchSession(false);
    match.StartRematch(*eventDefinition);
    return true;
  });
}

// Takes the setup from the user's last match and returns silently if its type is unknown or not
// online. Unlike the other starts it raises no OnMatchInit; the controller is put into the Setup
// state instead.
void Core::ReJoinMatch(const std::string& matchId) {
  if (m_matchController) return Logger::LogError("Cannot rejoin to a match before exiting previous match!");
  const MatchSetup* setup = GameData()->matches.GetMatchSetup(m_user->LastMatchInfo().matchType);
  if (!setup || setup->mode != MatchMode::Online) return;
  StartMatch([&](SDK::MatchController& match) {
    match.SetState(MatchController::EState::Setup);
    return match.ReJoinMatch(matchId);
  });
}

bool Core::ReplayMatch(std::shared_ptr<MatchReplay> matchReplay) {
  if (m_matchController) return RefuseMatch("Cannot replay match before exiting previous match!");
  const RecordData& data = matchReplay->GetRecordData();
  if (!data.CheckValidVersion(m_version->Running())) return false;

  Logger::Log("Replay Match {}", data.id);
  // Stored before the start, so the replay stays the last one even if starting it fails.
  m_lastMatchReplay = matchReplay;
  try {
    return StartMatch([&](SDK::MatchController& match) {
      InvokeOnMatchInit();
      match.ReplayMatch(matchReplay);
      return true;
    });
  } catch (const std::exception& failure) {
    return RefuseMatch(fmt::format("ReplayMatch {} {}", data.id, failure.what()));
  }
}

bool Core::LoadMatchSnapshot(std::shared_ptr<MatchSnapshot> matchSnapshot) {
  if (m_matchController) return RefuseMatch("Cannot replay match before exiting previous match!");
  if (!matchSnapshot->GetRecordData().CheckValidVersion(m_version->Running())) return false;

  Logger::Log("Load Match Snapshot{}", matchSnapshot->GetRecordData().id);
  return StartMatch([&](SDK::MatchController& match) {
    InvokeOnMatchInit();
    match.LoadSnapshot(matchSnapshot);
    return true;
  });
}

bool Core::StartBotsMatch(const BotsMatchConfig& config) {
  if (m_matchController) return RefuseMatch("Cannot start a bots match before exiting previous match!");
  return StartMatch([&](SDK::MatchController& match) {
    InvokeOnMatchInit();
    return match.StartBotVsBotMatch(config);
  });
}

// A controller whose start has failed could not be left, and would stand in the way of every later match.
bool Core::StartMatch(const std::function<bool(SDK::MatchController&)>& start) {
  m_matchController = m_builders->CreateMatchController(*this);
  // Counted before the start, so even a start that fails ends a rematch that is still waiting in
  // TriggerRematch.
  ++m_matchesCreated;
  bool started = false;
  // Runs after the return expression has set started, and also when start throws, in which case
  // started is still false. A game waiting for its opponent is told of the cancellation after the
  // cleanup.
  base::OnExit cleanUp([&] {
    if (started) return;
    CleanupMatch();
    if (m_gameStateManager->IsRootState<WaitingOpponentState>()) InvokeOnMatchRequestCancelled();
  });
  return started = start(*m_matchController);
}

void Core::WatchSession(bool logChanges) {
  if (!m_onlineMatchSession) return;
  // Replaces the callback set for an earlier match. DropMatchController takes it away again.
  m_onlineMatchSession->SetOnChangeState([this, logChanges](OnlineSessionState& session) {
    if (!m_matchController) return;
    if (logChanges) {
      Logger::Log("OnlineMatchSession OnChangeState: MatchController.State is {}",
                  base::NameOf(m_matchController->State()));
    }
    if (session.IsIdle()) m_matchController->OnSessionIdle();
  });
}

void Core::InvokeOnMatchFound() {
  CoreEvents::InvokeOnMatchFound();
  // The controller is looked up after the subscribers have run, since one of them may have ended
  // the match.
  if (m_matchController) m_matchController->InvokeOnMatchFound();
}

void Core::InvokeOnMatchAttributes(const Value& data) {
  CoreEvents::InvokeOnMatchAttributes(data);
  if (m_matchController) m_matchController->InvokeOnMatchAttributes(data);
}

bool Core::CancelMatchRequest() {
  if (!m_matchController) return RefuseMatch("Cannot cancel if not matchcontroller!");
  Logger::Log("Cancel Match Request!");
  // An empty collection, not null, and it is set before the controller is asked, so it stays even
  // if the cancellation is refused.
  m_lastMatchRewards = std::make_unique<ItemCollection>();
  return m_matchController->CancelMatchRequest();
}

void Core::ExitCurrentMatch() {
  SDK::MatchController* match = m_matchController.get();
  if (!match) return Logger::LogError("Cannot exit if MatchController doesn't exist!");
  Logger::Log("Exit Current Match!");
  // Read before ExitMatch, which may change the state. Only an online match left while it is being
  // played counts as given up.
  const bool isGivenUp = match->Mode() == MatchMode::Online && match->State() == MatchController::EState::Playing;
  // If the controller refuses, session, replay and rewards stay as they are. After this line the
  // order matters: replay and rewards are taken over before CleanupMatch drops the controller.
  if (!match->ExitMatch()) return;
  if (isGivenUp) base::Detach(GiveUpLastMatch(*this));

  if (m_onlineMatchSession) m_onlineMatchSession->ExitCurrentMatch();
  m_lastMatchReplay = match->Replay();
  m_lastMatchRewards = match->Rewards() ? std::make_unique<ItemCollection>(*match->Rewards()) : nullptr;
  m_lastMathRewardsSeen = false;
  CleanupMatch();
}

void Core::CleanupMatch() {
  Logger::Log("[Core] Match cleanup");
  DropMatchController();
}

void Core::DropMatchController() {
  SDK::MatchController* match = m_matchController.get();
  if (!match) return;
  if (m_onlineMatchSession) m_onlineMatchSession->SetOnChangeState(nullptr);
  // The controller is moved to a list and not destroyed, so pointers to it, like the one in
  // ExitCurrentMatch, outlive this call. This happens even if CleanUp throws. The comparison
  // covers a nested drop during CleanUp: the inner call has then moved the controller, and the
  // outer one leaves any successor alone.
  base::OnExit drop([&] {
    if (m_matchController.get() == match) m_droppedMatchControllers.push_back(std::move(m_matchController));
  });
  match->CleanUp();
}

void Core::MatchTrackerAddMatch() {
  if (!m_matchController) return Logger::LogError("Can't add a match to the match tracker if MatchController is null!");
  const SDK::MatchController& match = *m_matchController;
  // A replay is not a match of the player's own and must not enter the record. A missing setup or
  // stadium is registered as an empty id.
  if (match.Mode() == MatchMode::Replay) return;
  const StadiumDataObject* stadium = m_user->CurrentStadium();
  m_matchTracker->RegisterNewMatch({.event = match.Event(),
                                    .matchType = match.Setup() ? match.Setup()->id : "",
                                    .matchId = match.MatchID(),
                                    .opponentId = OpponentIdIn(match, m_user->UserID()),
                                    .stadiumId = stadium ? stadium->id : "",
                                    .isRematch = match.IsRematch()});
}

// Throws if a test is running, the name is unknown or Init fails; onTestFinished is not called
// then. The arguments are taken by value because the coroutine needs them after its caller has
// gone on.
base::Task<bool> Core::RunMatchTest(std::string testName, std::function<void(bool)> onTestFinished) {
  if (m_matchTest) throw std::logic_error("A Match Test is already running!");
  std::vector<MatchTestDefinition> tests = m_builders->GetMatchTestDefinitions();
  auto test = std::ranges::find(tests, testName, &MatchTestDefinition::name);
  if (test == tests.end()) throw std::invalid_argument("Match Test not registered: " + testName);

  bool success = false;
  {
    m_matchTest = test->create(*this, testName);
    // The test is released at the end of this block, before onTestFinished, so the callback may
    // start the next one. That is why success is copied out first.
    base::OnExit end([this] { m_matchTest.reset(); });
    if (!m_matchTest->Init()) throw std::runtime_error("Failed to initialize Match Test");
    co_await m_matchTest->WaitForStartTestCondition();
    co_await m_matchTest->Run();
    m_matchTest->Finish();
    success = m_matchTest->Success();
  }
  if (onTestFinished) onTestFinished(success);
  co_return success;
}

base::Task<bool> Core::RunAllMatchTests(std::function<void(bool)> onTestsFinished) {
  int passed = 0, failed = 0;
  std::vector<MatchTestDefinition> tests = m_builders->GetMatchTestDefinitions();
  // One after the other, since RunMatchTest allows a single test at a time. An exception ends the
  // whole run without totals; with no tests registered the result is true.
  for (const MatchTestDefinition& test : tests) {
    base::Task<bool> run = RunMatchTest(test.name);
    bool success = co_await run;
    ++(success ? passed : failed);
  }
  Logger::Log("TOTAL TESTS OK: {}  FAILED: {}", passed, failed);
  if (onTestsFinished) onTestsFinished(failed == 0);
  co_return failed == 0;
}

base::Task<> Core::ShutdownMatch() {
  if (!m_matchController) co_return;
  const MatchSetup* setup = m_matchController->Setup();  // none while a rejoin is pending
  m_lastMatchRewards.reset();
  m_lastMatchReplay.reset();
  DropMatchController();
  if (m_onlineMatchSession) m_onlineMatchSession->Cleanup();
  m_onlineMatchSession.reset();
  // Without a setup there is no queue to name, and without an entity key no player, so there is
  // nothing to cancel.
  if (m_config->offlineMode || !setup || m_user->EntityKey().id.empty()) co_return;

  try {
    // An answer with an error is tried again after 100 ms, so 20 attempts wait 2 seconds at most,
    // besides the requests themselves. An exception ends the attempts at once, but is only logged
    // so that the shutdown can go on.
    for (int attempt = 0; attempt < TicketCancelAttempts; ++attempt) {
      auto request =
          m_matchmakingService->CancelAllMatchmakingTicketsForPlayerAsync(m_user->EntityKey(), setup->id, true);
      auto answer = co_await request;
      if (answer.errorType == PlayfabMatchmakingErrorType::None) co_return;
      co_await base::MainQueue::Delay(MatchPollMs);
    }
  } catch (const std::exception&) {
    Logger::LogWarning({.exception = std::current_exception()},
                       "Cancelling all tickets during shutdown failed with exception. A ticket may have leaked.");
  }
}

}  // namespace Kalvon::SDK
