/*
 * Runs the client's start as one coroutine, InitCoreAsync, whose steps build what the next ones
 * read: logs and crash reports, the version, the remote configuration, the core, and at last the
 * menu or a match. The configuration waits in m_program.config until CreateCore moves it into the
 * core, so earlier steps read it there and later ones ask the core. Slow asset work is begun early
 * and awaited by a later step, so that it overlaps the waits for the backend. Event handlers are
 * added with the road as their owner.
 */
#include "client/app/core/startup_road.h"

#include "client/app/content/asset_loader.h"
#include "client/app/content/init_assets_loader.h"
#include "client/app/core/app_core.h"
#include "client/app/core/build_manifest.h"
#include "client/app/core/checkpoint.h"
#include "client/app/core/client_program.h"
#include "client/app/core/device_settings.h"
#include "client/app/core/log_listener.h"
#include "client/app/core/state_views.h"
#include "client/app/scenes/match_scene_flow.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/invalid_config_ui.h"
#include "client/app/screens/loading_ui.h"
#include "client/app/services/customer_support.h"
#include "client/app/services/outside_links.h"
#include "client/app/services/push_notifications.h"
#include "client/app/services/service_dialog.h"
#include "client/screens/account/provider_connectors.h"
#include "client/screens/news/device_notices.h"
#include "client/screens/store/store_updater.h"
#include "game/analytics/analytics_senders.h"
#include "game/start/app_start.h"
#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"
#include "platform/services/device.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/remote_config.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/liveops/content/home_banners.h"
#include "sdk/liveops/device/platform_notifications_manager.h"
#include "sdk/match/match_controller.h"
#include "sdk/store/core_store.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::MainQueue;
using SDK::ErrorCodesCore;
using SDK::ProgressStage;

// AwaitScreens has one such limit for both of its screens together, not one for each.
constexpr std::int64_t kLongestScreenWaitMs = 30'000;
constexpr std::int64_t kAttributionAnswerMs = 2000;

// Stands beside a request that is repeated until it is answered: after a while the loading screen says why it stays.
class SilenceNotice : public base::Lifetime {
 public:
  // The loading screen is looked up when the five seconds are over, not when the notice is made:
  // GetRemoteConfig puts up a notice before MayStart has waited for that screen, so it may not
  // exist yet.
  explicit SilenceNotice(UnityCore& app) {
    constexpr float kPatienceSeconds = 5;
    engine::After(*this, kPatienceSeconds, [this, &app] {
      m_screen = app.LoadingUI();
      if (m_screen) m_screen->SetStatusText(UnityCore::GetTranslationOrDefault("Start/noAnswer"));
    }).RealTime();
  }
  // m_screen is null if the answer came before the text was set, and then there is nothing to
  // clear.
  ~SilenceNotice() {
    if (m_screen) m_screen->SetStatusText("");
  }

 private:
  Ref<LoadingUI> m_screen;
};

}  // namespace

// With no override, the setting "qa", the version's tag "live" and the prefix "dev-", the result
// is "dev-qa"; with an empty setting it is "dev-live". The prefix is put before an override too.
std::string ChooseConfigTag(const base::Value& manifest, const std::string& setting, const std::string& ofVersion) {
  // A value that does not read as a string counts as empty, and empty means not set.
  std::string tag = manifest["CONFIG_TAG_OVERRIDE"].As<std::string>().value_or("");
  if (tag.empty()) tag = setting.empty() ? ofVersion : setting;
  const std::string prefix = manifest["CONFIG_TAG_PREFIX"].As<std::string>().value_or("");
  if (!prefix.empty()) Logger::Log("Setting Config Tag Prefix to: {0} -- final tag: {0}{1}", prefix, tag);
  return prefix + tag;
}

// The sign is written apart from the digits, because -30 / 60 is 0 and would lose it. So -330
// gives '-', 330 / 60 = 5 and 330 % 60 = 30, and -30 gives "-00:30". Zero counts as positive:
// "+00:00".
std::string UtcOffsetText(int minutes) {
  return fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}

// Sends nothing while there is no user, so it is called late on the road, after the core has been
// initialized.
void GetDeviceProfileInfo() {
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  user->SendDeviceProfileInfo(UnityCore::GetCurrentLanguageCode(), UtcOffsetText(engine::Time().standardZoneMinutes));
}

// Either the app's own setting or the program's choice is enough to go offline. The answer is
// fixed for the whole road, and GetRemoteConfig picks its branch by it.
StartUpRoad::StartUpRoad(UnityCore& app)
    : m_app(app), m_program(ClientProgram::Get()), m_offline(app.m_offlineMode || m_program.choices.offline) {}

// Called here and not left to the base class, whose destructor runs only after m_version,
// m_configLoader and the other members are gone, while handlers bound to this lifetime still refer
// to them.
StartUpRoad::~StartUpRoad() { EndLifetime(); }

// Null until GetRemoteConfig has made the loader.
SDK::AppLaunchSettings* StartUpRoad::LaunchSettings() const {
  return m_configLoader ? &m_configLoader->LaunchSettings() : nullptr;
}

// The order is fixed by what each step reads. LoadVersion fills m_version, which GetRemoteConfig
// dereferences unchecked; MayStart reads the configuration that GetRemoteConfig stored; CreateCore
// takes that configuration away, so nothing after it may look for it in m_program.
Task<> StartUpRoad::InitCoreAsync() {
  bool goesOn = co_await StartLogs();
  if (!goesOn) co_return;
  SDK::Core::SetProgressStatus(ProgressStage::Boot_Startup);
  {
    Checkpoint timer("initialize_device_settings");
    DeviceSettings::Init();  // the screens that may end the road speak the player's language
  }
  RequestScreens();
  if (!LoadVersion()) co_return;
  goesOn = co_await GetRemoteConfig();
  if (!goesOn) co_return;

  // Begins once the remote configuration is there, so the wait for it is not counted. The time a
  // player spends at the soft upgrade prompt in MayStart is.
  auto totalTime = base::Profiler::BeginTimer("total_loading_time", true);
  goesOn = co_await MayStart();
  if (!goesOn) co_return;
  co_await TellOfUnreadableGame();
  SDK::Core& core = CreateCore();
  // The order matters here too: StartTicking reads the user that InitializeCore has signed in, and
  // StartDeviceServices polls m_collections, which InitializeCore fills.
  for (auto step : {&StartUpRoad::InitializeCore, &StartUpRoad::StartTicking, &StartUpRoad::StartDeviceServices}) {
    goesOn = co_await (this->*step)(core);
    if (!goesOn) co_return;
  }
  const bool isPlaying = co_await RejoinsMatch(core);
  // A match that goes on needs no menu, so what follows runs only on the way to the menu.
  if (isPlaying) co_return;
  co_await LoadMainMenu();

  GetDeviceProfileInfo();
  base::Profiler::EndTimer(totalTime);
  SDK::Core::SetProgressStatus(ProgressStage::Boot_Completed);
  base::Profiler::DumpTimers();
  base::Profiler::ClearTimers();

  co_await MainQueue::Delay(kAttributionAnswerMs);  // the menu may be there sooner
  m_app.m_analytics->SetAdjustID();
}

// ---- Before there is a core

Task<bool> StartUpRoad::StartLogs() {
  base::Profiler::Init();
  m_app.m_logger = std::make_unique<UnityLoggerListener>();
  Logger::Init(!engine::Device::BatchMode());  // whoever drives the game reads its log line by line
  Logger::Log("Initializing the SDK");
  const bool isReporting = co_await m_app.m_logger->StartCrashReports(m_program.Services().CrashReports());
  if (!isReporting) co_return Fail(ErrorCodesCore::FireBaseInitError, "Could not initialize Firebase dependencies!!");
  engine::LowMemory().Add(*this, [] { Logger::LogError("Critical memory warning from device OS!!"); });
  co_return true;
}

// Only starts the loading, so that it goes on while the configuration is fetched. MayStart waits
// for the loading and maintenance screens, StartTicking for the two match screens. The road does
// not wait for the connection monitor or for the rating prefab, which is loaded but not
// instantiated.
void StartUpRoad::RequestScreens() {
  InitAssetsLoader& loader = *m_app.m_initAssetLoader;
  for (const auto* screen :
       {&m_app.m_loadingUIAddress, &m_app.m_waitingOpponentUIAddress, &m_app.m_startingMatchUIAddress,
        &m_app.m_maintenanceBaseUIAddress, &m_app.m_connectionMonitorAddress}) {
    loader.InstantiatePrefabAsync(screen->address, m_app.GetObject());
  }
  loader.LoadPrefabAsync(m_app.m_rateAppUIAddress.address);
}

// Opens the failure screen and answers false if the version cannot be read. The crash keys are set
// after that, so a report of an earlier failure does not carry them.
bool StartUpRoad::LoadVersion() {
  try {
    m_version = ReadVersion(m_program.Services());
  } catch (const std::exception&) {  // it has been logged
    m_app.OnCoreInitializationFailed();
    return false;
  }
  Logger::Log("{}", m_version->ToString());
  SetCrashKey("sdkVersion", std::string(SDK::VersionHandler::SdkVersion));
  SetCrashKey("gameCodeVersion", m_version->gameCodeVersion);
  SetCrashKey("buildVersion", m_version->buildVersion);
  SetCrashKey("buildNumber", std::to_string(m_version->buildNumber));
  return true;
}

// Later steps dereference m_program.config unchecked, so a path that answers true must have filled
// it.
Task<bool> StartUpRoad::GetRemoteConfig() {
  Checkpoint timer("initialize_get_remote_config", false);
  // Emptied first, so that a failed request does not leave the configuration of an earlier start
  // behind.
  m_program.config.reset();
  // The program's choice beats the app's override, and the device's own id serves only when both
  // are empty. The result is written back, so the override is filled from here on.
  if (!m_program.choices.deviceId.empty()) m_app.m_deviceIdOverride = m_program.choices.deviceId;
  if (m_app.m_deviceIdOverride.empty()) m_app.m_deviceIdOverride = engine::Device::Id();
  const SDK::QualitySettings quality = AssetLoader::GetQuality();
  // A copy, because the tag changes below for the request alone; m_version keeps the tag of the
  // version file and goes to the core later.
  SDK::VersionHandler asking = *m_version;
  if (!m_offline) {
    const std::string& chosen = m_program.choices.configTag;
    // The program's tag stands in for the app's override if there is one. The app and the request
    // both get the final tag, with its prefix.
    asking.configTag = m_app.m_remoteConfigTag = ChooseConfigTag(
        LoadCloudBuildManifest(), chosen.empty() ? m_app.m_configTagOverride : chosen, asking.configTag);
    SetCrashKey("configTag", asking.configTag);
    SetCrashKey("quality", std::string(base::NameOf(quality)));
  }
  m_configLoader = MakeConfigLoader(m_program.Services(), asking, m_app.DeviceId(), SDK::Platform::Android, quality);
  // Added before the settings are requested, so that the first ones are not missed;
  // ZarnConfigInitializer makes the debug configuration from them.
  m_configLoader->OnInitialized.Add(*this, [this](const base::Value& data) { m_app.OnRemoteSettings.Raise(data); });

  if (m_offline) {
    // Stored before the file is read, so a failure there is only logged and the start goes on with
    // this configuration.
    m_program.config = OfflineConfig(m_app.DeviceId());
    try {  // only the debug configuration reads these
      const auto file = m_program.Services().Options().dataFolder / "backend/settings.json";
      co_await m_configLoader->RequestSettingsAsyncOfflineMode(file);
    } catch (const std::exception& failure) {
      Logger::LogError("Failed to load offlinemode remote config data {}", failure.what());
    }
  } else {
    // Lives to the end of this branch and is destroyed on the early co_return as well, so its text
    // does not outlast the request.
    SilenceNotice notice(m_app);
    base::Value settings = co_await m_configLoader->RequestSettingsAsync();
    if (settings.IsNone()) co_return Fail(ErrorCodesCore::BootRemoteConfigInvalidConfig, "Invalid config!");
    // Has to be set before LoadFromRemoteConfig, which builds the configuration from these
    // settings.
    if (m_app.m_backendFileLog) settings.Set("backendfilelog", true);
    m_program.config = SDK::CoreConfig::LoadFromRemoteConfig(settings, m_configLoader);
  }
  SetCrashKey("envName", m_program.config->envName);
  co_return true;
}

// The screens are awaited before the configuration is judged, because MaintenanceModeShow does
// nothing when there is no maintenance screen to fill.
Task<bool> StartUpRoad::MayStart() {
  {
    Checkpoint timer("initialize_wait_asset_loader");
    co_await AwaitScreens(m_app.m_loadingUIAddress.address, m_app.m_maintenanceBaseUIAddress.address);
  }
  {
    Checkpoint timer("initialize_build_platform_specific_config");
    // AwaitScreens gives up without telling its caller, so each screen has to be tested for here.
    if (!m_app.LoadingUI()) co_return Fail(ErrorCodesCore::BootLoadingUINotFound, "Loading UI not Found!!");
    if (!m_app.MaintenanceUI()) co_return Fail(ErrorCodesCore::BootMaintenanceUINotFound, "Maintenance UI not Found!!");
    if (m_program.config->InMaintenanceMode()) {
      m_app.MaintenanceModeShow();
      co_return false;
    }
  }
  co_return co_await CheckConfig();
}

// An invalid configuration or a hard upgrade ends the road. A soft upgrade only holds it until the
// player continues. Both cases open the same prefab.
Task<bool> StartUpRoad::CheckConfig() {
  Checkpoint timer("initialize_check_for_valid_config");
  const SDK::CoreConfig& config = *m_program.config;
  if (!config.IsValid() || config.ShowHardUpgradePrompt()) {
    Logger::LogError("Failed to get a valid CONFIG!!");
    co_await m_app.OpenScreen(m_app.m_invalidConfigPrefab);
    co_return false;
  }
  if (config.ShowSoftUpgradePrompt()) {
    Logger::Log("Received SoftPrompt from CONFIG");
    Ref<Object> screen = co_await m_app.OpenScreen(m_app.m_invalidConfigPrefab);
    Ref<InvalidConfigUI> prompt = screen ? screen->Get<InvalidConfigUI>() : nullptr;
    // Without the prompt the loop below is skipped, and the start goes on as if the player had
    // continued.
    if (!prompt) Logger::LogError("Exception while handling SoftPrompt: there is no screen");
    while (prompt && !prompt->Continued()) co_await MainQueue::Delay(100);
  }
  co_return true;
}

// Before a new one begins.
Task<> StartUpRoad::TellOfUnreadableGame() {
  // Takes the name and leaves the field empty, so the player is told once.
  const std::string file = std::exchange(m_program.unreadableGame, "");
  if (file.empty()) co_return;
  const std::string title = "Saved game";
  const std::string text = "The saved game could not be read, so all players begin anew. It is kept as\n" + file;
  co_await TellInDialog(title, text);
}

// ---- The core

SDK::Core& StartUpRoad::CreateCore() {
  Checkpoint timer("initialize_core_sdk_from_unity");
  // Has to come before the exchange below, which leaves m_program.config empty.
  m_program.config->maintenanceConfig->MaintenanceModeStartEvent.Add(
      *this, std::bind_front(&UnityCore::MaintenanceModeStartEvent, &m_app));
  // Or-ed, so the app's setting can switch the skipping on but cannot undo it when the
  // configuration asks for it.
  m_program.config->skipTutorials |= m_app.m_skipTutorials;
  // The configuration is moved out and m_program.config is reset in one step. From here on it is
  // read through core.Config().
  m_program.core = SDK::Core::CreateInstance(MakeClientBuilders(), *std::exchange(m_program.config, std::nullopt),
                                             {SDK::Platform::Android}, m_program.Services());
  SDK::Core& core = *m_program.core;
  Logger::Log("Initializing Core");

  // The facts are functions and not values, so each is worked out when it is asked for and not
  // fixed at this early point.
  AppFacts facts;
  facts.translate = [](const std::string& term) { return UnityCore::GetTranslationOrDefault(term); };
  // Held weakly, so that the analytics do not keep the deep link controller alive. Once it is gone
  // the answer is an empty value.
  facts.deepLinkQuery = [links = std::weak_ptr(m_app.m_deepLinkController)] {
    return links.expired() ? base::Value() : base::Value(links.lock()->DeepLinkQuery());
  };
  facts.areNotificationsEnabled = engine::Device::NotificationsAllowed;
  // Shares ownership of the loader, so the function does not depend on the road still being there.
  facts.appLaunchSettings = [loader = m_configLoader] { return loader->LaunchSettings().DictAppLaunch(); };
  // No value means that there is no store updater yet, which is so until InitializeCore adds it.
  // An empty list means that there is one without stores.
  facts.shownStores = []() -> std::optional<std::vector<std::string>> {
    if (!StoreUpdater::HasInstance()) return std::nullopt;
    std::vector<std::string> ids;
    for (const auto& store : StoreUpdater::Instance()->Stores()) ids.push_back(store->StoreId());
    return ids;
  };
  {
    Checkpoint attribution("initialize_adjust_sdk");
    m_app.m_analytics = std::make_unique<AnalyticsSenders>(core, m_version->buildVersion, std::move(facts));
  }
  base::Detach(FacebookConnect::InitAsync());

  AnswerOfflineFiles(core);
  // Stays at no until RejoinsMatch replaces it, when the assets are loaded and the match flow
  // follows the core.
  core.CanRejoinMatch = [] { return false; };
  core.CoreInitializationFinished.Add(*this, [this, &core] {  // before the first banners come
    const auto followLanguage = [&core] {
      core.HomeBannerController()->SetLanguageCode(UnityCore::GetCurrentLanguageCode());
    };
    // This tells of later changes only, so the present language is set once by hand below.
    engine::Localization::Changed().Add(*this, followLanguage);
    followLanguage();
  });
  core.OnCoreInitializationFailed.Add(*this, [this] { m_app.OnCoreInitializationFailed(); });
  core.OnEndpointFailedEvent.Add(*this, std::bind_front(&UnityCore::OnCoreEndpointFailed, &m_app));
  core.OnBanned.Add(*this, std::bind_front(&UnityCore::AccountBanned, &m_app));
  core.OnUnableToFindRematchOpponent.Add(*this, [&core] {
    // With no handler for pop-ups the message is dropped.
    if (auto* popups = core.TutorialManager()->FindHandler<SDK::IShowPopUp>()) {
      popups->ShowSimplePopUp("SimplePopUp", "Start/rematchCancelled", "");
    }
  });
  // Hands the builder on to the app's own event, where ZarnInitializer has added the views of each
  // state.
  core.Builders().SetupGameStateBuilderEvent.Add(
      *this, [this](SDK::GameStateBuilder& builder) { m_app.SetupGameStateBuilder.Raise(builder); });
  SetCrashKey("deviceId", SDK::ShortDeviceId(m_app.DeviceId()));
  // Raised when the handlers above are in place and before InitializeCore starts the core.
  m_app.OnCoreInitializationStarting.Raise(core.Config());
  return core;
}

// Loads content beside the backend's work: the content task is made first, the core is
// initialized, and only then is the content awaited. If the core does not come up, the collections
// are not loaded.
Task<bool> StartUpRoad::InitializeCore(SDK::Core& core) {
  using engine::Device;
  std::optional<Task<>> content;
  if (AssetLoader* loader = AssetLoader::Instance()) content = loader->InitAssetsAsync();
  base::Detach(ReadMenuAhead(content));

  SDK::Core::SetProgressStatus(ProgressStage::Boot_StoreUpdater);
  m_app.GetObject().Add<StoreUpdater>();
  SDK::DeviceInfo device{m_app.DeviceId(), Device::Name(),        Device::OperatingSystem(),
                         Device::Model(),  Device::InstallMode(), Device::InstallerName()};
  // Stays false when Initialize throws, so an exception and a plain refusal end the road alike.
  // Fail is not called here, because the handlers added in CreateCore open the screen for a
  // failure or a ban.
  bool isInitialized = false;
  try {
    SilenceNotice notice(m_app);
    isInitialized = co_await core.Initialize(device, kProductName, *m_version, &m_program);
  } catch (const std::exception&) {  // the core has logged it and raised its event, as it does for a ban
  }
  if (!isInitialized) co_return false;

  SetCrashKey("playfabId", core.User()->PlayFabId());
  Checkpoint timer("initialize_load_assets");
  // Without an asset loader there is no task, and the collections are loaded at once.
  if (content) co_await *content;
  // Kept in a member so that loading goes on through the next step; StartDeviceServices waits for
  // its end.
  m_collections = m_app.LoadAssets();
  base::Detach(*m_collections);
  co_return true;
}

// While the core waits for the backend.
Task<> StartUpRoad::ReadMenuAhead(std::optional<Task<>> content) {
  // The task comes by value because this coroutine runs detached and may go on after
  // InitializeCore has returned, when a reference to its local would dangle.
  if (content) co_await *content;
  m_app.m_sceneLoader->ReadMainMenuAhead();
}

Task<bool> StartUpRoad::StartTicking(SDK::Core& core) {
  {
    Checkpoint timer("wait_asset_loader_and_register_events");
    m_program.Services().CrashReports().SetUserId(core.User()->PlayFabId());
    SetCrashKey("gameDataVersion", m_version->GameDataVersion());
    co_await AwaitScreens(m_app.m_waitingOpponentUIAddress.address, m_app.m_startingMatchUIAddress.address);
    // Only this screen is required. If the starting match screen is late, the start goes on
    // without it.
    if (!m_app.WaitingOpponentUI()) {
      co_return Fail(ErrorCodesCore::BootWaitingForOpponentUINotFound, "WaitingForOpponent UI not Found!!");
    }
    m_app.m_matchFlow->Follow(core);
    // Captures the program and not the road, so the check does not depend on the road's life.
    core.TutorialManager()->CanExecuteTutorialTick = [&program = m_program] { return program.GameInitFinished(); };
    core.OnRestart.Add(*this, [] { base::Detach(UnityCore::ResetGame()); });
    core.OnShutdown.Add(*this, [] { engine::Quit(); });
    co_await MainQueue::NextFrame();
  }
  Checkpoint timer("initialize_helpshift", false);
  if (HelpshiftScript* support = HelpshiftScript::Instance()) support->Init();
  if (m_app.TriggerInitFailure) {
    co_return Fail(ErrorCodesCore::TestError,
                   "This error has been triggered manually in order to test 'Error Codes' features!");
  }
  // The collections may still be loading at this point; StartDeviceServices judges them by
  // m_assetsLoaded.
  m_app.m_initOk = true;
  co_return true;
}

Task<bool> StartUpRoad::StartDeviceServices(SDK::Core& core) {
  SDK::Core::SetProgressStatus(ProgressStage::Boot_GooglePlay);
  if (!core.Config().offlineMode) base::Detach(GooglePlayConnect::InitializeGooglePlayGames());
  {
    Checkpoint timer("initialize_instantiate_push_notifications_and_wait_for_assets");
    core.PlatformNotifications()->Register(std::make_unique<ZarnNotificationsHandler>(core),
                                           std::make_unique<MobileNotificationsConfig>());
    // The handler above is registered either way. With this setting off, the core's notifications
    // are not initialized here.
    if (m_app.m_autoRegisterPushNotifications) {
      m_app.m_pushNotifications = std::make_shared<PushNotifications>(m_program.Services());
      core.InitializeNotifications();
      Logger::Log("Push Notifications initialized.");
    }
  }
  SDK::Core::SetProgressStatus(ProgressStage::Boot_WaitLoadAssets);
  while (!m_collections->Done()) co_await MainQueue::NextFrame();
  // Done() says only that the loading has ended, and m_assetsLoaded says whether it went well.
  if (!m_app.m_assetsLoaded) m_app.OnCoreInitializationFailed();
  co_return m_app.m_assetsLoaded;
}

// Looks once a frame. Playing answers true; AbortError, Exited or no controller at all answers
// false, and any other state waits on. The controller is fetched anew on each pass, since it may
// be gone after a frame.
Task<bool> StartUpRoad::RejoinsMatch(SDK::Core& core) {
  using State = SDK::MatchController::EState;
  SDK::Core::SetProgressStatus(ProgressStage::Boot_WaitRejoinMatch);
  // Replaces the refusal set in CreateCore, and does so before the first look at the controller.
  core.CanRejoinMatch = [] { return true; };
  while (const SDK::MatchController* match = core.MatchController()) {
    if (match->State() == State::Playing) co_return true;
    if (match->State() == State::AbortError || match->State() == State::Exited) break;
    co_await MainQueue::NextFrame();
  }
  co_return false;
}

// The wait at the end serves every case: a load begun here, one already under way, and one begun
// by leaving a match.
Task<> StartUpRoad::LoadMainMenu() {
  SDK::Core::SetProgressStatus(ProgressStage::Boot_LoadMainMenu);
  Checkpoint timer("initialize_wait_for_mainmenu_load");
  // The end of a match that could not be rejoined loads it by itself.
  if (!m_app.MainMenuBeingLoaded() && !m_app.m_matchFlow->IsLeavingMatch()) co_await m_app.LoadMainMenuScene();
  while (!m_app.MainMenuLoadedOnce()) co_await MainQueue::NextFrame();
}

// ---- Helpers

Task<> StartUpRoad::AwaitScreens(std::string first, std::string second) {
  const InitAssetsLoader& loader = *m_app.m_initAssetLoader;
  // A deadline and not a count of frames: a wait begun at 12,000 ms ends at 42,000 ms at the
  // latest, however slow the frames are. Running out of time is not reported, so callers test for
  // the screens themselves.
  const std::int64_t end = base::SteadyNow() + kLongestScreenWaitMs;
  while (!(loader.AssetLoadIsDone(first) && loader.AssetLoadIsDone(second)) && base::SteadyNow() < end) {
    co_await MainQueue::NextFrame();
  }
}

// Answers false so that a step can log, open the failure screen and end the road in a single
// co_return.
bool StartUpRoad::Fail(ErrorCodesCore code, std::string_view message) {
  Logger::LogError(code, "{}", message);
  m_app.OnCoreInitializationFailed();
  return false;
}

void StartUpRoad::SetCrashKey(std::string key, std::string value) {
  m_program.Services().CrashReports().SetKey(std::move(key), std::move(value));
}

}  // namespace Kalvon::ZarnVorda
