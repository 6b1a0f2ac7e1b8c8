#pragma once
// The root of the SDK. It owns every service, starts them, ticks them and ends them:
//
//   CreateInstance -> Initialize -> UpdateTick, once a frame -> Shutdown -> the app lets go of it
//
// A restart is a new core. Everything here belongs to the main thread, except EnqueueAction.

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/base/task.h"
#include "sdk/core/core_events.h"
#include "sdk/core/device_info.h"
#include "sdk/core/progress.h"

namespace services {
class Services;
}

namespace Kalvon::SDK {

class Achievements;
class AnalyticsDispatcher;
class BackendClient;
class BackendServicesMonitor;
class BaseMatchTest;
class CardDefinitions;
class ChatClientWrapper;
class Clock;
class ConnectionMonitor;
class CoreBuilders;
class CoreConfig;
class DailyChallenges;
class Events;
class Experiments;
class GameStateBuilder;
class GameStateManager;
class HealthMonitor;
class HomeBannerController;
class IBackendDispatcher;
class IGameLoader;
class IRoomUserData;
class LeaderboardClient;
class LeaderboardManagement;
class MatchController;
class MatchReplay;
class MatchSnapshot;
class MatchTracker;
class NewsController;
class NotificationTracker;
class OnlineBotController;
class PhotonOnlineSession;
class PlatformNotificationsManager;
class PlayfabMatchmakingService;
class SplunkClient;
class Store;
class StoreGameData;
class Toaster;
class TrainingCampController;
class TutorialManager;
class User;
class UserDonationsListener;
class VersionHandler;
class WWWRichTextProvider;
struct BotsMatchConfig;
struct GameData;

// Coroutines and subscriptions that are bound to the core end when its shutdown begins.
class Core : public base::Lifetime, public CoreEvents, public CoreProgress {
 public:
  // An invalid configuration is an exception. While there is an instance, that one is returned,
  // with an error in the log.
  static std::shared_ptr<Core> CreateInstance(std::unique_ptr<CoreBuilders> builders, CoreConfig config,
                                              PlatformSpecificConfig platformConfig, services::Services& services);
  static Core* Instance();  // null before CreateInstance and after Shutdown
  static base::Event<>& CoreInstanceCreated();
  Core(const Core&) = delete;
  ~Core();

  // Start-up. False for a banned account; a failure is logged, announced and thrown. Without a loader, which must
  // outlive the core, it is a DummyGameLoader.
  base::Task<bool> Initialize(DeviceInfo deviceInfo, std::string gameProductName, VersionHandler version,
                              IGameLoader* gameLoader = nullptr);
  base::Task<> Authenticate();  // signs the device in, or joins the attempt that is running
  bool AuthenticationInProgress() const { return m_authentication && !m_authentication->Done(); }
  base::Task<> InitNews(std::string languageCode);
  base::Task<> UpdateGameData();  // each new day brings it by itself
  void InitializeNotifications();
  bool CoreInitFinished() const { return m_coreInitFinished; }
  bool GameInitFinished() const;

  // Running.
  void UpdateTick(float deltaTime);
  base::Task<> UpdateTask() const { return m_nextTick.GetTask(); }  // ends at the next tick
  void EnqueueAction(std::function<void(Core&)> action);            // for the next tick
  void ExecuteAtMainMenu(std::function<void()> action);             // at once when the menu is there
  void ExecuteOnceAtMainMenu(std::function<void()> action);         // the next time it has loaded
  void ExecuteOnceWhenInitialized(std::function<void()> action);
  base::Event<>& InitFinishedEvent();  // the loader's two events; from the beginning of Initialize on
  base::Event<>& MainMenuLoaded();
  void ApplicationPause(bool pauseState);
  void ApplicationFocus(bool focusState);
  static void CollectMemory();

  // Ending. The requests only make the tick raise OnRestart or OnShutdown; the app answers with Shutdown.
  void RequestRestart();  // waits for the end of a match
  void RequestShutdown();
  bool RestartRequested() const { return m_restartRequested; }
  bool ShutdownRequested() const { return m_shutdownRequested; }
  void PrepareShutDown(bool active = true);  // no more requests to the backend
  bool PreparingShutdown() const { return m_preparingShutdown; }
  base::Task<bool> Shutdown();  // at any step of start-up too; the tick does nothing from here on

  // Matches, one at a time. A refusal is false and an error in the log.
  bool RequestNewMatch(const std::string& eventId);
  base::Task<> TriggerRematch(const EventDefinition* eventDefinition);  // once the old match and its room are left
  void ReJoinMatch(const std::string& matchId);
  bool ReplayMatch(std::shared_ptr<MatchReplay> matchReplay);
  bool LoadMatchSnapshot(std::shared_ptr<MatchSnapshot> matchSnapshot);
  bool StartBotsMatch(const BotsMatchConfig& config);
  bool CancelMatchRequest();
  void ExitCurrentMatch();
  void CleanupMatch();  // the controller is deleted later: it may be the caller
  void MatchTrackerAddMatch();
  bool CanPlayEvent(const std::string& eventId) const;
  void InvokeOnMatchFound();
  void InvokeOnMatchAttributes(const base::Value& data);
  base::Task<bool> RunMatchTest(std::string testName, std::function<void(bool)> onTestFinished = {});
  base::Task<bool> RunAllMatchTests(std::function<void(bool)> onTestsFinished = {});

  // Of the match that was left last; null when there is none.
  const ItemCollection* LastMatchRewards() const { return m_lastMatchRewards.get(); }
  const std::shared_ptr<MatchReplay>& LastMatchReplay() const { return m_lastMatchReplay; }
  bool LastMathRewardsSeen() const { return m_lastMathRewardsSeen; }
  void SetLastMathRewardsSeen(bool seen) { m_lastMathRewardsSeen = seen; }

  // Where the player's requests go: to the backend, or to its simulator.
  IBackendDispatcher* Dispatcher() const;
  void SetBackendDispatcher(std::unique_ptr<IBackendDispatcher> dispatcher);
  void SetSimulatorDispatcher(bool simulated);
  bool IsSimulatorDispatcher() const;
  void EnableOfflineTutorial();
  void DisableOfflineTutorialMode();

  // What the app fills in.
  std::function<base::Task<std::string>(std::string path)> LocalFileLoader;  // by default from the data folder
  std::function<bool()> CanRejoinMatch;                                      // may be empty, like the next
  std::function<bool()> IsPlayerReadyToRematch;
  std::function<std::unique_ptr<IRoomUserData>()> RoomUserCustomDataBuilder;  // by default it gives null

  // There from the beginning.
  services::Services& Services() const { return m_services; }
  const std::filesystem::path& DataFolder() const;     // relative paths are read from here
  const std::filesystem::path& ProfileFolder() const;  // and written here
  CoreBuilders& Builders() const { return *m_builders; }
  CoreConfig& Config() const { return *m_config; }
  const PlatformSpecificConfig& PlatformConfig() const { return m_platformConfig; }
  SDK::AnalyticsDispatcher& AnalyticsDispatcher() const { return *m_analytics; }
  SDK::OnlineBotController& OnlineBotController() const { return *m_onlineBotController; }

  // Made by the first step of start-up. All services are null after the shutdown.
  const DeviceInfo& Device() const { return m_device; }
  const std::string& GameProductName() const { return m_gameProductName; }
  const VersionHandler* Version() const { return m_version.get(); }
  IGameLoader* GameLoader() const { return m_gameLoader; }
  SDK::SplunkClient* SplunkClient() const { return m_splunkClient.get(); }  // only when logs are shipped
  SDK::User* User() const { return m_user.get(); }
  SDK::Events* Events() const;
  SDK::BackendClient* BackendClient() const { return m_backendClient.get(); }
  ChatClientWrapper* ChatClient() const { return m_chatClient.get(); }
  SDK::NotificationTracker* NotificationTracker() const { return m_notificationTracker.get(); }
  SDK::TutorialManager* TutorialManager() const { return m_tutorialManager.get(); }
  PlatformNotificationsManager* PlatformNotifications() const { return m_platformNotifications.get(); }
  SDK::NewsController* NewsController() const { return m_newsController.get(); }
  SDK::TrainingCampController* TrainingCampController() const { return m_trainingCampController.get(); }
  SDK::HomeBannerController* HomeBannerController() const { return m_homeBannerController.get(); }
  SDK::MatchTracker* MatchTracker() const { return m_matchTracker.get(); }
  SDK::Achievements* Achievements() const { return m_achievements.get(); }
  SDK::Experiments* Experiments() const { return m_experiments.get(); }
  WWWRichTextProvider* WWWTextProvider() const { return m_wwwTextProvider.get(); }
  SDK::DailyChallenges* DailyChallenges() const { return m_dailyChallenges.get(); }
  SDK::Toaster* Toaster() const { return m_toaster.get(); }
  SDK::Store* Store() const { return m_store.get(); }
  SDK::GameStateManager* GameStateManager() const { return m_gameStateManager.get(); }
  SDK::GameStateBuilder* GameStateBuilder() const { return m_gameStateBuilder.get(); }

  // Made by later steps, in this order.
  PlayfabMatchmakingService* MatchmakingService() const { return m_matchmakingService.get(); }
  SDK::Clock* Clock() const { return m_clock.get(); }
  PhotonOnlineSession* OnlineMatchSession() const { return m_onlineMatchSession.get(); }  // never in offline mode
  const SDK::GameData* GameData() const;  // its rows stay valid as long as the core, also after an update
  SDK::StoreGameData* StoreGameData() const;
  SDK::BackendServicesMonitor* BackendServicesMonitor() const { return m_backendServicesMonitor.get(); }
  SDK::ConnectionMonitor* ConnectionMonitor() const { return m_connectionMonitor.get(); }
  SDK::HealthMonitor* HealthMonitor() const { return m_healthMonitor.get(); }
  const CardDefinitions* CardDef() const { return m_cardDef.get(); }
  SDK::UserDonationsListener* UserDonationsListener() const { return m_userDonationsListener.get(); }
  SDK::LeaderboardManagement* LeaderboardManagement() const { return m_leaderboardManagement.get(); }
  SDK::LeaderboardClient* LeaderboardClient() const { return m_leaderboardClient.get(); }

  // Only while there is one.
  SDK::MatchController* MatchController() const { return m_matchController.get(); }
  BaseMatchTest* MatchTest() const { return m_matchTest.get(); }

 private:
  using Actions = std::vector<std::function<void()>>;

  Core(std::unique_ptr<CoreBuilders> builders, CoreConfig config, PlatformSpecificConfig platformConfig,
       services::Services& services);

  // core_startup.cpp
  base::Task<bool> StartUp(IGameLoader* gameLoader);
  void StartLogShipping();
  void CreateBaseSystems(IGameLoader* gameLoader);
  base::Task<> AuthenticateProcess();
  base::Task<base::Value> InitPlayerAsync();
  base::Task<base::Value> InitPlayer();
  void InitPhoton();
  base::Task<> ProcessGameData(base::Value titleData);
  void LoadGameData(const base::Value& titleData);
  void StartMonitors();
  void LoadPlayer(base::Value profile);
  base::Task<> ReplaceDeprecatedCards();
  base::Task<> StartPlayerServices();
  void StartStateFlow();
  void FinishStartUp(base::Task<> stores);
  base::Task<> StartNotificationsAfter(base::Task<> stores);

  // core_tick.cpp
  void RunPendingActions();
  void RunChecksOutsideMatch(float deltaTime);
  bool FollowDay();
  base::Task<> BeginDay();
  base::Task<bool> TearDown();
  void DropServices();
  void ForgetInstance();

  // core_matches.cpp
  bool StartMatch(const std::function<bool(SDK::MatchController&)>& start);
  void WatchSession(bool logChanges);
  void DropMatchController();
  base::Task<> ShutdownMatch();

  services::Services& m_services;
  std::unique_ptr<CoreBuilders> m_builders;
  std::unique_ptr<CoreConfig> m_config;
  PlatformSpecificConfig m_platformConfig;
  DeviceInfo m_device;
  std::string m_gameProductName;
  std::unique_ptr<VersionHandler> m_version;
  std::unique_ptr<IGameLoader> m_dummyGameLoader;
  IGameLoader* m_gameLoader = nullptr;
  std::vector<std::unique_ptr<const SDK::GameData>> m_gameData;  // the last one holds

  bool m_storesReady = false;
  bool m_coreInitFinished = false;
  bool m_restartRequested = false;
  bool m_shutdownRequested = false;
  bool m_preparingShutdown = false;
  std::int64_t m_day = 0;
  std::optional<base::Task<>> m_newDay;
  std::optional<base::Task<>> m_authentication;
  std::optional<base::Task<bool>> m_shutdown;
  base::TaskSource<> m_nextTick;
  std::mutex m_pendingActionsMutex;
  std::deque<std::function<void(Core&)>> m_pendingActions;
  Actions m_onceAtMainMenu, m_onceWhenInitialized;

  std::unique_ptr<SDK::AnalyticsDispatcher> m_analytics;
  std::unique_ptr<SDK::OnlineBotController> m_onlineBotController;
  std::unique_ptr<SDK::SplunkClient> m_splunkClient;
  std::unique_ptr<SDK::User> m_user;
  std::unique_ptr<SDK::BackendClient> m_backendClient;
  std::vector<std::unique_ptr<IBackendDispatcher>> m_dispatchers;  // the last one holds; others may have open requests
  std::unique_ptr<ChatClientWrapper> m_chatClient;
  std::unique_ptr<SDK::NotificationTracker> m_notificationTracker;
  std::unique_ptr<SDK::TutorialManager> m_tutorialManager;
  std::unique_ptr<PlatformNotificationsManager> m_platformNotifications;
  std::unique_ptr<SDK::NewsController> m_newsController;
  std::unique_ptr<SDK::TrainingCampController> m_trainingCampController;
  std::unique_ptr<SDK::HomeBannerController> m_homeBannerController;
  std::unique_ptr<SDK::MatchTracker> m_matchTracker;
  std::unique_ptr<SDK::Achievements> m_achievements;
  std::unique_ptr<SDK::Experiments> m_experiments;
  std::unique_ptr<WWWRichTextProvider> m_wwwTextProvider;
  std::unique_ptr<SDK::DailyChallenges> m_dailyChallenges;
  std::unique_ptr<SDK::Toaster> m_toaster;
  std::unique_ptr<SDK::Store> m_store;
  std::unique_ptr<SDK::GameStateManager> m_gameStateManager;
  std::unique_ptr<SDK::GameStateBuilder> m_gameStateBuilder;
  std::unique_ptr<PlayfabMatchmakingService> m_matchmakingService;
  std::unique_ptr<SDK::Clock> m_clock;
  std::unique_ptr<PhotonOnlineSession> m_onlineMatchSession;
  std::unique_ptr<SDK::BackendServicesMonitor> m_backendServicesMonitor;
  std::unique_ptr<SDK::ConnectionMonitor> m_connectionMonitor;
  std::unique_ptr<SDK::HealthMonitor> m_healthMonitor;
  std::unique_ptr<CardDefinitions> m_cardDef;
  std::unique_ptr<SDK::UserDonationsListener> m_userDonationsListener;
  std::unique_ptr<SDK::LeaderboardManagement> m_leaderboardManagement;
  std::unique_ptr<SDK::LeaderboardClient> m_leaderboardClient;

  std::unique_ptr<SDK::MatchController> m_matchController;
  std::vector<std::unique_ptr<SDK::MatchController>> m_droppedMatchControllers;
  int m_matchesCreated = 0;
  std::unique_ptr<BaseMatchTest> m_matchTest;
  std::unique_ptr<ItemCollection> m_lastMatchRewards;
  std::shared_ptr<MatchReplay> m_lastMatchReplay;
  bool m_lastMathRewardsSeen = true;
};

}  // namespace Kalvon::SDK
