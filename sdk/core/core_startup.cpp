// Core's start-up. The order of the steps, the names of their timers and the stages are known outside: logs, loading
// screens and analytics follow them.

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/base/profiler.h"
#include "platform/services/services.h"
#include "sdk/core/owned_services.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/social/division.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t StartUpPauseMs = 500;  // between two attempts to sign in, and before each one for the profile
// UpdateGameData throws after this many answers without data. With GameDataPauseMs between two
// attempts that makes 99 pauses, so at least 99 seconds pass before it gives up.
constexpr int GameDataAttempts = 100;
constexpr std::int64_t GameDataPauseMs = 1000;

// Measures one step after the other. Only a step that has been completed reports its end.
class StartUpTimer {
 public:
  explicit StartUpTimer(const char* name) : m_timer(base::Profiler::BeginTimer(name, true)) {}

  void End() { base::Profiler::EndTimer(m_timer); }
  // For a step that still runs. After End() the callers assign a new StartUpTimer instead, since
  // Next would end the same timer a second time.
  void Next(const char* name) {
    End();
    *this = StartUpTimer(name);
  }

 private:
  std::shared_ptr<base::Profiler::Timer> m_timer;
};

// The list is emptied first: after an action that fails, the earlier ones must not run again.
void RunOnce(std::vector<std::function<void()>>& actions) {
  // The list taken out lives until the loop ends, so an action may add new ones to the member:
  // they wait for the next call. If an action throws, those behind it are dropped with the list.
  for (const std::function<void()>& action : std::exchange(actions, {})) action();
}

// After a search the menu still stands, and is not loaded again. If a match had been joined already, its load has begun
// by the end of the pause.
base::Task<> ResumeAtMainMenu(Core& core, std::vector<std::function<void()>> waiting) {
  constexpr std::int64_t PauseMs = 500;
  co_await base::MainQueue::Delay(PauseMs);
  for (std::function<void()>& action : waiting) core.ExecuteAtMainMenu(std::move(action));
}

base::Task<Value> ReadOfflineFile(Core& core, std::string file) {
  HttpResult result = co_await core.BackendClient()->GetOfflineResponse(std::move(file));
  co_return base::DeserializeDictionary(result.response);
}

}  // namespace

// Gives true when the core is ready and false when the account is banned; a failure comes as an
// exception. The device is stored before StartUp, because the sign-in reads its id.
base::Task<bool> Core::Initialize(DeviceInfo deviceInfo, std::string gameProductName, VersionHandler version,
                                  IGameLoader* gameLoader) {
  StartUpTimer whole("initialize_core_start");
  // Runs on each way out: success, ban and exception. The whole timer ends before the dump, so
  // that its end is in it. As this object is declared after the timer, it is destroyed first and
  // still finds it.
  base::OnExit report([&] {
    whole.End();
    base::Profiler::DumpTimers();
    base::Profiler::ClearTimers();
  });
  m_device = std::move(deviceInfo);
  m_gameProductName = std::move(gameProductName);
  m_version = std::make_unique<VersionHandler>(std::move(version));
  try {
    // Awaited here rather than handed on as a task, so that an exception from StartUp arrives
    // inside this try.
    co_return co_await StartUp(gameLoader);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to complete core initialization");
    OnCoreInitializationFailed.Raise();
    throw;
  }
}

// Two tasks are held aside while the steps go on: the clock's, awaited just before the day is
// worked out, and the stores', which is handed to FinishStartUp and does not delay the result. The
// other steps build on each other: LoadPlayer, for one, needs the game data that ProcessGameData
// has loaded.
base::Task<bool> Core::StartUp(IGameLoader* gameLoader) {
  StartUpTimer step("initialize_instantiate_base_systems");
  StartLogShipping();
  CreateBaseSystems(gameLoader);

  step.Next("initialize_user_authentication");
  co_await Authenticate();
  step.End();
  // A ban is a regular end, not a failure: OnCoreInitializationFailed is not raised, and
  // m_coreInitFinished stays false.
  if (m_user->AccountIsBanned()) {
    Logger::Log("User account is banned, Core initialization aborted");
    co_return false;
  }

  m_matchmakingService = std::make_unique<PlayfabMatchmakingService>(*this);
  step = StartUpTimer("initialize_experiments");
  SetProgressStatus(ProgressStage::Boot_InitExperiments);
  m_experiments->Initialize();
  m_clock = std::make_unique<SDK::Clock>(*this);
  base::Task<> clock = m_clock->SyncronizeClockAsync();

  step.Next("initialize_player");
  SetProgressStatus(ProgressStage::Boot_InitPlayer);
  // Steady time, because the clock's synchronisation may still be under way. It is taken before
  // the first attempt, so after retries it is too early rather than too late: FollowDay may then
  // load the data once more, but does not take old data for today's.
  const std::int64_t requestTime = base::SteadyNow();
  base::Detach(m_user->RefreshSegments());  // beside the player: a far server answers both at once
  Value player = co_await InitPlayerAsync();

  step.Next("initialize_photon_checkpoint");
  InitPhoton();

  step.Next("initialize_process_game_data");
  co_await ProcessGameData(player["titleData"]);
  step.End();
  m_backendServicesMonitor = std::make_unique<SDK::BackendServicesMonitor>(*this, *m_backendClient);

  step = StartUpTimer("initialize_load_support_links");
  StartMonitors();

  step.Next("initialize_tutorial_manager");
  base::Task<> stores = base::WithoutResult(m_store->GetCoreStoresAsync(false));
  LoadPlayer(player["profile"]);

  step.Next("initialize_check_for_deprecated_cards");
  co_await ReplaceDeprecatedCards();

  step.Next("initialize_load_tutorial_status");
  SetProgressStatus(ProgressStage::Boot_LoadTutorialStatus);
  // Read after ReplaceDeprecatedCards, which may have put a newer profile in the place of the
  // first.
  m_tutorialManager->LoadTutorialStatus(m_user->CurrentPersistentData()->tutorials);

  step.Next("initialize_wait_clock_and_clan");
  SetProgressStatus(ProgressStage::Boot_WaitClockAndClan);
  co_await clock;
  // If the request began at a steady time of 5 s, and it is now 12 s with the clock at 00:00:03,
  // the sum goes back 7 s to 23:59:56. m_day is then yesterday, and FollowDay begins the new day
  // and fetches its data.
  m_day = (m_clock->Time() + (requestTime - base::SteadyNow())).Day();  // the game data's: midnight may have come since
  step.End();

  co_await StartPlayerServices();

  step = StartUpTimer("initialize_call_menu_loaded_and_init_gsm");
  StartStateFlow();
  step.End();
  // Once this is set, RunChecksOutsideMatch uses the notification tracker, the daily challenges
  // and the donations listener without null checks, and compares m_day. So it must stay behind all
  // of them; DropServices clears it before it drops the services.
  m_coreInitFinished = true;

  step = StartUpTimer("initialize_platform_notifications");
  FinishStartUp(stores);
  step.End();
  co_return true;
}

void Core::StartLogShipping() {
  // Offline or without settings m_splunkClient stays null, which is why its later users test it
  // first.
  if (m_config->offlineMode) return;
  if (m_config->splunkToken.empty() || m_config->splunkUrl.empty()) {
    return Logger::LogWarning("Splunk settings not set, not initializing Splunk");
  }
  m_splunkClient = CreateCoreSplunkClient(*this);
  m_splunkClient->StartSendLogsRoutine();
}

void Core::CreateBaseSystems(IGameLoader* gameLoader) {
  if (!gameLoader) m_dummyGameLoader = std::make_unique<DummyGameLoader>(*this);
  // This pointer owns nothing: a loader that was passed in stays the caller's and has to outlive
  // its use here.
  m_gameLoader = gameLoader ? gameLoader : m_dummyGameLoader.get();

  SetProgressStatus(ProgressStage::Boot_InitAnalytics);
  m_analytics->Init();

  SetProgressStatus(ProgressStage::Boot_CreateObjects);
  // DropServices resets the services made from here on in the reverse order. One that is added
  // here needs the mirrored place in that list.
  m_user = std::make_unique<SDK::User>(*this);
  m_backendClient = std::make_unique<SDK::BackendClient>(*this);
  SetBackendDispatcher(std::make_unique<BackendClientDispatcher>(*this));
  m_chatClient = std::make_unique<ChatClientWrapper>(*this, m_config->chatAppId);
  m_services.Accounts().SetTitleId(m_config->playFabTitleId);
  m_notificationTracker = std::make_unique<SDK::NotificationTracker>(*this);
  m_tutorialManager = std::make_unique<SDK::TutorialManager>(*this);
  m_platformNotifications = std::make_unique<PlatformNotificationsManager>(*this);
  m_newsController = std::make_unique<SDK::NewsController>(*this);
  m_trainingCampController = std::make_unique<SDK::TrainingCampController>();
  m_homeBannerController = std::make_unique<SDK::HomeBannerController>(*this);
  m_matchTracker = std::make_unique<SDK::MatchTracker>(*this);
  m_achievements = std::make_unique<SDK::Achievements>(*this);
  m_experiments = std::make_unique<SDK::Experiments>(*this);
  m_wwwTextProvider = std::make_unique<WWWRichTextProvider>(*this);
  m_dailyChallenges = std::make_unique<SDK::DailyChallenges>(*this);
  m_toaster = std::make_unique<SDK::Toaster>();
  m_store = std::make_unique<SDK::Store>(*this);
  m_gameStateBuilder = std::make_unique<SDK::GameStateBuilder>(*this);
  // The manager gets a reference to the builder, so the builder is made first, and DropServices
  // resets the manager before it.
  m_gameStateManager = std::make_unique<SDK::GameStateManager>(*this, *m_gameStateBuilder);
  m_builders->InternalSetupGameStateBuilder(*m_gameStateBuilder);

  SetProgressStatus(ProgressStage::Boot_Authenticate);
  // Subscribed before StartUp goes on to Authenticate, so that a ban found by the first sign-in
  // reaches the listeners of the core's own event.
  m_user->OnBanned.Add(*this, [this](const BanDetails& details) { OnBanned.Raise(details); });
}

base::Task<> Core::Authenticate() {
  // Whoever asks while a sign-in runs gets the same task, so two retry loops do not run side by
  // side.
  if (!AuthenticationInProgress()) m_authentication = AuthenticateProcess();
  return *m_authentication;
}

// There is no limit to the attempts: the loop ends with a sign-in, a ban or a shutdown. The task
// has no result, so StartUp asks AccountIsBanned() afterwards.
base::Task<> Core::AuthenticateProcess() {
  while (!m_shutdown) {
    bool signedIn = false;
    try {
      signedIn = co_await m_user->Authenticate(m_device.id);
    } catch (const std::exception&) {
      // It is logged, and one more try without success.
    }
    if (signedIn || m_user->AccountIsBanned()) co_return;
    // The pause stands outside the handler, because C++ allows no co_await in a catch block.
    co_await base::MainQueue::Delay(StartUpPauseMs);
  }
}

// Gives {"profile", "titleData"}, however long that takes.
base::Task<Value> Core::InitPlayerAsync() {
  StartUpTimer timer("initialize_get_user_profile");
  Value player;
  // A refusal and an exception both leave the value None and lead to another round. Two refusals
  // before a success make three pauses, so at least 1,500 ms.
  while (player.IsNone()) {
    co_await base::MainQueue::Delay(StartUpPauseMs);
    try {
      player = co_await InitPlayer();
    } catch (const std::exception& failure) {
      Logger::LogWarning("Failed to get user profile... retrying...\n{}", failure.what());
    }
  }
  timer.End();
  co_return player;
}

// None when the backend has refused.
base::Task<Value> Core::InitPlayer() {
  // The two files are put into a map of the same shape as the backend's answer, so StartUp reads
  // both alike. The profile gets its missing keys before it goes in.
  if (m_config->offlineMode) {
    Value profile = co_await ReadOfflineFile(*this, "userdata.txt");
    UserProfileData::AddMissingKeysToOfflineProfile(profile);
    Value titleData = co_await ReadOfflineFile(*this, "gamedata.txt");
    co_return Value::Map({{"profile", profile}, {"titleData", titleData}});
  }
  CloudScriptResult result = co_await m_user->InitPlayer();
  // A success without a map becomes an empty map, because InitPlayerAsync would take None for a
  // refusal and ask again.
  if (IsSuccess(result.code)) co_return result.payload.IsMap() ? result.payload : Value::Map();
  Logger::LogWarning("Failed to init user profile... retrying...");
  co_return Value();
}

void Core::InitPhoton() {
  if (m_config->offlineMode) return;
  m_onlineMatchSession = m_builders->CreateOnlineMatchSession(*this);
  // Having no session is a valid state, offline or when the builders give none: UpdateTick and
  // ApplicationPause test the pointer.
  if (!m_onlineMatchSession) return;
  Logger::Log("Init OnlineMatchSession");
  m_onlineMatchSession->Init();
}

base::Task<> Core::ProcessGameData(Value titleData) {
  // The refresh that StartUp detached may have brought the segments already. If not, they are
  // awaited here, before the game data is loaded.
  if (!m_user->Segments()) co_await m_user->GetSegmentsAsync();
  SetProgressStatus(ProgressStage::Boot_GetTitleData);
  LoadGameData(titleData);
  // Just the listeners are guarded. An exception from LoadGameData above ends the start-up.
  try {
    OnGameDataLoaded.Raise();
  } catch (const std::exception&) {
    Logger::LogError({.exception = std::current_exception()}, "Exception on OnGameDataLoaded callback");
  }
}

void Core::LoadGameData(const Value& titleData) {
  // Added behind the earlier sets, which live until DropServices clears the list. References into
  // an older set therefore stay valid after a new day's update.
  m_gameData.push_back(std::make_unique<SDK::GameData>(titleData));
  const GeneralGameData& general = GameData()->general;
  m_backendClient->SetParameters(general.backendParameters);
  // Stays without a value when no zone is named. The lambda holds a copy, so it does not depend on
  // the life of the game data.
  std::optional<std::int64_t> offset;
  if (!general.defaultTimeZone.empty()) offset = general.intervalDefaultTimeZone.count();
  base::SetDefaultTimeZone([offset] { return offset; });
}

// An answer without data is tried again, but an exception from the request is not caught here and
// ends the attempts at once. HasUpdatedGameData turns either end into false, and BeginDay asks
// again after 10 seconds.
base::Task<> Core::UpdateGameData() {
  StartUpTimer timer("initialize_get_game_data");
  for (int attempt = 1;; ++attempt) {
    base::Task<RequestResult<>> request = m_backendClient->GetGameData(Transaction("UpdateGamedata"));
    RequestResult<> result = co_await request;
    if (result.success && result.data) {
      LoadGameData(*result.data);
      // Once StartMonitors has run, the store has been set up with earlier data and must be
      // initialised again. Before that, its first Initialize is still to come.
      if (m_storesReady) m_store->Initialize();
      timer.End();
      co_return;
    }
    if (attempt == GameDataAttempts) throw std::runtime_error("Max tries reached for getting gamedata");
    co_await base::MainQueue::Delay(GameDataPauseMs);
  }
}

void Core::StartMonitors() {
  if (m_splunkClient) m_splunkClient->SetCycleTime(GameData()->general.splunkCycleMs);
  SetProgressStatus(ProgressStage::Boot_LoadSupportLinks);
  base::Detach(m_wwwTextProvider->LoadSupportLinks());

  SetProgressStatus(ProgressStage::Boot_ConnectionMonitor);
  m_connectionMonitor = std::make_unique<SDK::ConnectionMonitor>(*this);
  m_healthMonitor = std::make_unique<SDK::HealthMonitor>();

  SetProgressStatus(ProgressStage::Boot_StoreData);
  m_store->Initialize();
  m_storesReady = true;
}

void Core::LoadPlayer(Value profile) {
  SetProgressStatus(ProgressStage::Boot_CardDefinitions);
  m_cardDef = std::make_unique<CardDefinitions>(GameData()->cardData, [this](const CardGameData& card, int level) {
    return m_builders->CreateCardTemplate(card, level);
  });

  SetProgressStatus(ProgressStage::Boot_TutorialManager);
  m_tutorialManager->RegisterStepBuilder(m_builders->TutorialStepBuilders());
  m_tutorialManager->InitializeFromGameData();

  SetProgressStatus(ProgressStage::Boot_InitClan);
  // Neither of these is awaited. The later stage Boot_WaitClockAndClan waits for the clock alone.
  base::Detach(m_user->ProcessBackendData_ClanAsync());
  base::Detach(m_user->GetTotalValueToDateInUSD());

  SetProgressStatus(ProgressStage::Boot_UserUpdateData);
  // Without a readable profile there is no start: the exception passes through StartUp to the
  // handler in Initialize.
  if (!m_user->UpdateData(UserProfileState(std::move(profile)))) {
    throw std::runtime_error("The player's profile cannot be read");
  }
}

// When the changed profile does not come, the old one stays.
base::Task<> Core::ReplaceDeprecatedCards() {
  SetProgressStatus(ProgressStage::Boot_CheckDeprecatedCards);
  bool replaced = co_await m_user->CheckForDeprecatedCards();
  if (!replaced) co_return;
  SetProgressStatus(ProgressStage::Boot_DeprecatedRequestPlayerProfile);
  std::optional<UserProfileState> profile = co_await m_user->RequestPlayerProfile(false);
  if (profile) m_user->UpdateData(std::move(*profile));
}

base::Task<> Core::StartPlayerServices() {
  StartUpTimer step("initialize_achievements");
  SetProgressStatus(ProgressStage::Boot_Achievements);
  m_achievements->Initialize();

  step.Next("initialize_daily_challenges");
  m_dailyChallenges->Initialize();
  SetProgressStatus(ProgressStage::Boot_DonationsListener);
  // Only created here. FinishStartUp starts it, after m_coreInitFinished has been set.
  m_userDonationsListener = std::make_unique<SDK::UserDonationsListener>(*this);
  SetProgressStatus(ProgressStage::Boot_LeaderboardManagement);
  m_leaderboardManagement = std::make_unique<SDK::LeaderboardManagement>(*this);
  SetProgressStatus(ProgressStage::Boot_LeaderboardClient);
  m_leaderboardClient = std::make_unique<SDK::LeaderboardClient>(*this);
  step.End();

  SetProgressStatus(ProgressStage::Boot_InitDivisions);
  co_await m_user->Division().Init();
  StoreGameData()->LoadStoreShowSpanTimeIds();
  base::Detach(m_user->AnalyzeProfileStatistics());
}

void Core::StartStateFlow() {
  SetProgressStatus(ProgressStage::Boot_InitFinishedEvent);
  // The subscriptions come before InitializeStateFlow, so that events raised while the flow starts
  // already find them.
  MainMenuLoaded().Add(*this, [this] { RunOnce(m_onceAtMainMenu); });
  OnMatchRequestCancelled.Add(*this,
                              [this] { base::Detach(ResumeAtMainMenu(*this, std::exchange(m_onceAtMainMenu, {}))); });
  InitFinishedEvent().Add(*this, [this] { RunOnce(m_onceWhenInitialized); });
  m_gameStateManager->InitializeStateFlow();
}

void Core::FinishStartUp(base::Task<> stores) {
  m_userDonationsListener->Start();
  try {
    CoreInitializationFinished.Raise();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(),
                         "Exception in CoreInitializationFinished event, trying to continue initialization");
  }
  SetProgressStatus(ProgressStage::Boot_CoreBuildersCustomization);
  m_builders->CoreInitializedCustomization(*this);

  SetProgressStatus(ProgressStage::Boot_RegisterHomeBannerEvents);
  m_homeBannerController->RegisterEvents();
  m_user->Inbox().RegisterEvents();

  SetProgressStatus(ProgressStage::Boot_CheckRejoinMatch);
  if (!m_config->offlineMode && m_user->LastMatchInfo().IsUnfinishedMatch()) {
    SetProgressStatus(ProgressStage::Boot_RejoinMatch);
    ReJoinMatch(m_user->LastMatchInfo().matchId);
  }

  SetProgressStatus(ProgressStage::Boot_NotificationTracker);
  // Detached, so that the start-up ends without waiting for the stores or the news.
  base::Detach(StartNotificationsAfter(std::move(stores)));
}

// The shop's badge needs the stores, but no badge is lost for their failure.
base::Task<> Core::StartNotificationsAfter(base::Task<> stores) {
  try {
    co_await stores;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to get the stores");
  }
  base::Detach(m_notificationTracker->Initialize());
  const std::string& chosen = m_homeBannerController->LanguageCode();  // the client may have been here first
  // The game data's language is the fallback: with no choice made and a default of "en", InitNews
  // gets "en". If both are empty, it logs a warning and loads nothing.
  co_await InitNews(chosen.empty() ? GameData()->general.defaultLanguageCode : chosen);
}

base::Task<> Core::InitNews(std::string languageCode) {
  if (languageCode.empty()) co_return Logger::LogWarning("Can not initialize news, no language code detected!");
  auto news = m_newsController->UpdateNewsFromBackend(languageCode);
  auto banners = m_homeBannerController->UpdateBannerNews(languageCode);
  co_await news;
  co_await banners;
}

// m_platformNotifications exists from CreateBaseSystems until DropServices, and this may be called
// only between the two.
void Core::InitializeNotifications() { m_platformNotifications->Initialize(); }

}  // namespace Kalvon::SDK
