// Core from the end of its start-up on: the frame, the app's pauses, and the end.

#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/core/owned_services.h"
#include "sdk/social/clan.h"
#include "sdk/social/division.h"
#include "sdk/user/other_account.h"

namespace Kalvon::SDK {

static base::Task<bool> HasUpdatedGameData(Core& core) {
  try {
    co_await core.UpdateGameData();
    co_return true;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "The new day's game data has not come");
    co_return false;
  }
}

void Core::UpdateTick(float deltaTime) {
  if (m_shutdown) return;
  m_droppedMatchControllers.clear();
  RunPendingActions();
  OnUpdateTickEvent.Raise();
  if (m_connectionMonitor) m_connectionMonitor->Tick();
  if (m_healthMonitor) m_healthMonitor->Tick();
  std::exchange(m_nextTick, {}).Set();

  if (m_user) m_user->Update();
  if (m_matchController) m_matchController->UpdateMatch(deltaTime);
  if (m_onlineMatchSession) m_onlineMatchSession->Tick(deltaTime);
  if (m_gameStateManager) m_gameStateManager->UpdateTick(deltaTime);
  if (m_tutorialManager) m_tutorialManager->Update();

  if (m_shutdownRequested) {
    Logger::LogWarning("SHUTDOWN NOW!!");
    return OnShutdown.Raise();
  }
  if (m_restartRequested && !m_matchController) {
    Logger::LogWarning("RESTART NOW!!");
    return OnRestart.Raise();
  }
  if (!m_matchController) RunChecksOutsideMatch(deltaTime);
  m_config->CheckRemoteConfig(*this);
}

void Core::EnqueueAction(std::function<void(Core&)> action) {
  std::lock_guard lock(m_pendingActionsMutex);
  m_pendingActions.push_back(std::move(action));
}

// Those that they queue run in this tick too.
void Core::RunPendingActions() {
  std::unique_lock lock(m_pendingActionsMutex);
  while (!m_pendingActions.empty()) {
    std::function<void(Core&)> action = std::move(m_pendingActions.front());
    m_pendingActions.pop_front();
    lock.unlock();
    action(*this);
    lock.lock();
  }
}

// Each keeps its own pace.
void Core::RunChecksOutsideMatch(float deltaTime) {
  if (!m_coreInitFinished || LooksIntoOtherAccount(*m_user)) return m_config->maintenanceConfig->CheckInMaintenance();
  if (FollowDay()) m_store->CheckCurrentStores();
  m_notificationTracker->CheckNotifications();
  Events()->Update();
  m_platformNotifications->UpdateTick(deltaTime);
  m_config->maintenanceConfig->CheckInMaintenance();
  m_dailyChallenges->CheckCompletedDailyChallenges();
  m_userDonationsListener->CheckDonations();
}

// Game data and profile hold the dates of the day on which they were made. False until they are today's.
bool Core::FollowDay() {
  if (m_newDay && !m_newDay->Done()) return false;
  const std::int64_t today = m_clock->Time().Day();
  if (std::exchange(m_day, today) == today) return true;
  m_newDay = BeginDay();
  base::Detach(*m_newDay);
  return false;
}

base::Task<> Core::BeginDay() {
  constexpr std::int64_t PauseMs = 10'000;
  Logger::Log("A new day has begun");
  co_await m_clock->SyncronizeClockAsync();  // if ours was ahead, the day begins once more
  bool isUpdated = co_await HasUpdatedGameData(*this);
  while (!isUpdated) {
    co_await base::MainQueue::Delay(PauseMs);
    isUpdated = co_await HasUpdatedGameData(*this);
  }
  co_await m_user->RefreshProfileAsync();
  co_await m_user->Division().Init();
  while (m_matchController) co_await base::MainQueue::NextFrame();
  OnNewDay.Raise();
}

void Core::ApplicationPause(bool pauseState) {
  OnApplicationPause.Raise(pauseState);
  if (m_onlineMatchSession) m_onlineMatchSession->ApplicationPaused(pauseState);
  if (m_splunkClient) m_splunkClient->SendLogs(false);
}

void Core::ApplicationFocus(bool focusState) {
  OnApplicationFocus.Raise(focusState);
  if (m_platformNotifications) m_platformNotifications->OnApplicationFocus(focusState);
  if (m_clock) base::Detach(m_clock->SyncronizeClockAsync(focusState));
}

void Core::RequestRestart() {
  Logger::LogWarning("RESTART requested!");
  m_restartRequested = true;
}

void Core::RequestShutdown() {
  Logger::LogWarning("SHUTDOWN requested!");
  m_shutdownRequested = true;
}

void Core::PrepareShutDown(bool active) {
  m_preparingShutdown = active;
  if (m_backendClient) m_backendClient->Disable(active);
}

base::Task<bool> Core::Shutdown() {
  bool hasFailed = m_shutdown && m_shutdown->Done() && !m_shutdown->Result();
  if (!m_shutdown || hasFailed) {
    EndLifetime();
    m_shutdown = TearDown();
  }
  return *m_shutdown;
}

base::Task<bool> Core::TearDown() {
  constexpr std::int64_t PollMs = 100, LongestSearchMs = 10'000;
  auto searchesMembers = [this] { return m_user && m_user->HasClan() && m_user->Clan()->IsRunningSearchMembers(); };

  SetProgressStatus(ProgressStage::Shutdown_Start);
  Logger::Log("Shutdown Core!");
  co_await base::MainQueue::NextFrame();  // the caller may be one of the services that are about to go
  try {
    for (std::int64_t waited = 0; waited < LongestSearchMs && searchesMembers(); waited += PollMs) {
      co_await base::MainQueue::Delay(PollMs);
    }
    co_await ShutdownMatch();
    m_gameProductName.clear();
    if (m_user) m_user->Logout();
    if (m_backendClient) m_backendClient->Disable(true);
    if (m_userDonationsListener) m_userDonationsListener->Stop();
    if (m_chatClient) co_await m_chatClient->Close();
    m_services.Accounts().SetTitleId("");
    if (m_platformNotifications) m_platformNotifications->Terminate();
    DropServices();
    // From here on no co_await: this task has ended with the core's lifetime, and would not go on.

    SetProgressStatus(ProgressStage::Shutdown_End);
    TearDownFinishedEvent.Raise();
    m_analytics->Terminate();
    if (m_splunkClient) m_splunkClient->StopLogsRoutine();
    m_splunkClient.reset();
    ForgetInstance();
    co_return true;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to TearDown Core");
    co_return false;
  }
}

// All in one go, so that no task of a service wakes up to find another one gone; and the newest first, so that each
// destructor still finds what its constructor found. Only the clock and the cards stay to the end: all others ask them.
void Core::DropServices() {
  EndLifetime();
  m_coreInitFinished = false;
  m_onlineBotController = std::make_unique<SDK::OnlineBotController>(*this);
  m_matchTest.reset();
  DropMatchController();
  if (m_onlineMatchSession) m_onlineMatchSession->Cleanup();
  m_gameStateManager.reset();
  m_droppedMatchControllers.clear();
  m_storesReady = false;

  auto drop = [](auto&... services) { (services.reset(), ...); };
  drop(m_leaderboardClient, m_leaderboardManagement, m_userDonationsListener, m_healthMonitor, m_connectionMonitor,
       m_backendServicesMonitor, m_onlineMatchSession, m_matchmakingService, m_gameStateBuilder, m_store, m_toaster,
       m_dailyChallenges, m_wwwTextProvider, m_experiments, m_achievements, m_matchTracker, m_homeBannerController,
       m_trainingCampController, m_newsController, m_platformNotifications, m_tutorialManager, m_notificationTracker,
       m_chatClient, m_backendClient, m_user, m_clock, m_cardDef);
  m_dispatchers.clear();
  if (GameData()) base::SetDefaultTimeZone(nullptr);
  m_gameData.clear();
}

}  // namespace Kalvon::SDK
