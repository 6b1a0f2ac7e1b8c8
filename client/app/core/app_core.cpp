/*
 * Runs the client from waking up to a complete restart. OnSingletonAwake prepares what needs no
 * SDK, InitUnityCore starts the start-up road, and OnFrame then drives the SDK core once m_initOk
 * is set. ResetGame tears all of this down and loads the first scene again. What must outlast
 * that, such as the tick count and the resetting flag, lives in ClientProgram.
 */
#include "client/app/core/app_core.h"

#include "client/app/content/asset_loader.h"
#include "client/app/content/init_assets_loader.h"
#include "client/app/core/client_program.h"
#include "client/app/core/log_listener.h"
#include "client/app/core/startup_road.h"
#include "client/app/scenes/match_scene_flow.h"
#include "client/app/scenes/scene_loader.h"
#include "client/app/screens/loading_ui.h"
#include "client/app/screens/maintenance_ui.h"
#include "client/app/services/outside_links.h"
#include "client/match/start/waiting_screen_base.h"
#include "game/analytics/analytics_senders.h"
#include "game/start/app_end.h"
#include "platform/base/main_queue.h"
#include "platform/engine/core/module.h"
#include "platform/engine/input/input.h"
#include "sdk/core/core.h"
#include "sdk/core/health_monitor.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

// Evaluated for its side effect: the class is registered under its name during static
// initialisation.
[[maybe_unused]] static const bool s_appCoreIsKnown = engine::AddType<UnityCore>("UnityCore");

UnityCore::UnityCore() : m_initAssetLoader(std::make_unique<InitAssetsLoader>()) {}
// The lifetime ends here while the members still exist, before their own destructors run.
UnityCore::~UnityCore() { EndLifetime(); }

void UnityCore::Describe(engine::Fields& fields) {
// Turns the same arguments into both the text of names and the list of members, so the two can't
// get out of step.
#define LIST(...) fields.OfClass(typeid(UnityCore))(#__VA_ARGS__, __VA_ARGS__)
  LIST(m_configTagOverride, m_deviceIdOverride, m_offlineMode, m_backendFileLog, m_skipTutorials,
       m_autoRegisterPushNotifications, m_autoBadging, m_operatingMode, m_targetFrameRate, m_targetMenuFrameRate,
       m_isCloseToBeginMaintenanceMode, m_isCloseToBeginMaintenanceModeGeneral, m_profanityFilteringMessage,
       m_resetGameSceneName, &UnityCore::ShowIsCloseToBeginMaintenanceMode);
  LIST(m_mainMenuSceneAddress, m_unloadBridgeSceneAddress, m_matchScenes, m_matchSceneLoadDelay,
       m_mainMenuSceneAssetsLoader, m_matchSceneAssetsLoader, m_matchIngameUIPrefab, m_matchReplayUIPrefab);
  LIST(m_invalidConfigPrefab, m_coreInitFailedPrefab, m_backendEndpointIssueUI, m_bannedBaseUIAddress,
       m_loadingUIAddress, m_maintenanceBaseUIAddress, m_waitingOpponentUIAddress, m_startingMatchUIAddress,
       m_connectionMonitorAddress, m_rateAppUIAddress);
  LIST(m_cardAssetsCollectionRef, m_spritesCollectionRef, m_profileAvatarCollectionRef, m_clanAvatarCollectionRef,
       m_unitAssetsCollectionRef, m_emotesCollectionRef, m_quantumAssetsCollectionRef, m_quantumNonCardPrefabsRef,
       m_uiAssetsCollectionRef, m_tagCollectionRef, m_favoriteTeamAvatarCollectionRef, m_defaultClanAvatar,
       m_defaultProfileAvatar, m_defaultStatusOnlineSprite, m_defaultStatusOfflineSprite);
#undef LIST
}

// ---- Beginning and end

void UnityCore::OnSingletonAwake() {
  GetCardLabelFunc = [](std::string_view key) { return GetCardLabelLocalized(key); };
  // Binds the address of m_matchScenes, so the function mustn't be called once this object is
  // gone.
  GetMatchScene = std::bind_front(&MatchScenesCollection::GetScene, &m_matchScenes);
  // Remembered here so that OnSingletonDestroy can put it back.
  m_sleepTimeout = engine::Screen::SleepTimeout();
  engine::SetTargetFrameRate(m_targetFrameRate);
  m_matchFlow = std::make_unique<MatchSceneFlow>(*this);
  m_deepLinkController = std::make_shared<ZarnVorda::DeepLinkController>();
  engine::KeepAcrossScenes(GetObject());
}

void UnityCore::OnStart() {
  if (ClientProgram::Get().initOnStart) InitUnityCore();
}

void UnityCore::InitUnityCore() {
  // The road doubles as the mark that the start has begun; a second call changes nothing.
  if (m_road) return;
  m_sceneLoader =
      std::make_unique<ZarnVorda::SceneLoader>(m_mainMenuSceneAddress.address, m_unloadBridgeSceneAddress.address);
  // Stored before the start runs, so LaunchSettings can already reach the road meanwhile.
  m_road = std::make_unique<StartUpRoad>(*this);
  base::Detach(m_road->InitCoreAsync());
}

void UnityCore::OnSingletonDestroy() {
  m_deepLinkController.reset();
  m_pushNotifications.reset();
  m_road.reset();
  m_matchFlow.reset();
  m_sceneLoader.reset();
  engine::Screen::SetSleepTimeout(m_sleepTimeout);
  if (SDK::Core* core = SDK::Core::Instance()) {
    if (!ClientProgram::Get().resetting) LeaveOnlineMatch(*core);
    // Not waited for, since this method can't suspend. During a reset, ResetClient watches for the
    // core's instance to disappear.
    base::Detach(core->Shutdown());
  }
  m_analytics.reset();
  if (AssetLoader* loader = AssetLoader::Instance()) loader->Shutdown();
  ReleaseAssets();
  m_logger.reset();
}

// It belongs to the program: everything else ends on its way.
static Task<> ResetClient(ClientProgram& program, std::string sceneMeanwhile) {
  constexpr std::int64_t kLongestWaitMs = 10'000;
  // Clears the flag however this coroutine ends, by an exception too; otherwise ResetGame would
  // refuse later calls.
  base::OnExit done([&program] { program.resetting = false; });

  // Gives up after 100 rounds of 100 ms, so a scene that hangs can't hold up the reset for good.
  for (int waited = 0; UnityCore::IsLoadingScene() && waited < kLongestWaitMs; waited += 100) {
    co_await base::MainQueue::Delay(100);
  }
  if (!sceneMeanwhile.empty()) engine::Scenes::LoadByName(sceneMeanwhile);
  // Whatever is kept across scenes goes too, and the app core first: its end still needs the others.
  Object& holder = engine::CreateObject("GameSystems-Bye-Bye");
  if (UnityCore* app = UnityCore::Instance()) app->GetObject().SetParent(holder);
  for (Object* object : engine::TopLevelObjects()) {
    // The holder is itself a top-level object and mustn't become its own parent.
    if (object != &holder) object->SetParent(holder);
  }
  engine::Destroy(holder);

  // Lets at least one frame pass, then waits without a limit until the app core is gone. The wait
  // for the SDK core below is limited.
  do {
    co_await base::MainQueue::NextFrame();
  } while (UnityCore::HasInstance());
  for (int waited = 0; SDK::Core::Instance() && waited < kLongestWaitMs; waited += 100) {
    co_await base::MainQueue::Delay(100);
  }
  // Given up only after those waits, because the shutdown started by OnSingletonDestroy may still
  // be running until then.
  program.core.reset();
  engine::Scenes::LoadByIndex(0);
}

Task<> UnityCore::ResetGame() {
  ClientProgram& program = ClientProgram::Get();
  if (program.resetting || !HasInstance()) co_return;
  // Set before the event is raised, so a listener that calls ResetGame again returns at once.
  program.resetting = true;
  Logger::Log("[UnityCore] Start reset game!");
  engine::Guarded(nullptr, [] { Instance()->BeforeResetGame.Raise(); });
  // The scene name is handed over as a copy, because the object that holds it is destroyed while
  // ResetClient is still running.
  co_await ResetClient(program, Instance()->m_resetGameSceneName);
}

// ---- Frames

void UnityCore::OnFrame() {
  // Counted before the check below, so frames during the start count too.
  ++ClientProgram::Get().tickCount;
  SDK::Core* core = SDK::Core::Instance();
  if (!m_initOk || !core) return;
  OnUpdate.Raise();
  if (SDK::HealthMonitor* monitor = core->HealthMonitor()) monitor->SetCurrentScene(engine::Scenes::ActiveName());
  // A standard exception from the tick is logged and the next frame goes on. Listeners of OnUpdate
  // run outside this guard.
  try {
    core->UpdateTick(UseDeltaTimeOnUpdate ? engine::Time().step : engine::Time().realStep);
  } catch (const std::exception& failure) {
    Logger::LogException(std::current_exception(), "Core Update Exception: {}", failure.what());
  }
}

void UnityCore::OnAppFocus(bool gained) {
  if (SDK::Core* core = SDK::Core::Instance()) core->ApplicationFocus(gained);
}

void UnityCore::OnAppPause(bool paused) {
  if (SDK::Core* core = SDK::Core::Instance()) core->ApplicationPause(paused);
  CheckRestartFromBackground(paused);
}

// Notes the time on the way out and compares it on the way back. True means that a reset was
// started.
bool UnityCore::CheckRestartFromBackground(bool inBackground) {
  if (inBackground) {
    m_backgroundStartTime = engine::Time().realTime;
    Logger::Log("Go to  background: {:.2f}", m_backgroundStartTime);
    return false;
  }
  const SDK::Core* core = SDK::Core::Instance();
  if (m_backgroundStartTime <= 0 || !core || !core->GameData()) return false;
  // Minutes become seconds, widened first so the product can't overflow an int. A setting of 5
  // gives 300: 300 seconds away is still allowed, 301 restarts. A negative setting turns the
  // restart off, and 0 restarts after any measurable absence.
  const std::int64_t limit = std::int64_t{core->GameData()->general.backgroundRestartTime} * 60;
  if (limit < 0) return false;
  const double away = engine::Time().realTime - m_backgroundStartTime;
  Logger::Log("Back from background, total seconds: {:.2f}    max allowed bg time: {}", away, limit);
  if (away <= static_cast<double>(limit)) return false;
  base::Detach(ResetGame());
  return true;
}

// ---- What it holds

std::int64_t UnityCore::TickCount() { return ClientProgram::Get().tickCount; }
services::Services& UnityCore::Services() { return ClientProgram::Get().Services(); }

// The config of an existing core comes before the one kept in the program. Null when there is
// neither. Don't keep the pointer across a reset, which destroys the core.
SDK::CoreConfig* UnityCore::SelectedCoreConfig() {
  ClientProgram& program = ClientProgram::Get();
  if (program.core) return &program.core->Config();
  return program.config ? &*program.config : nullptr;
}

bool UnityCore::ShowDebugOptions() { return SelectedCoreConfig() && SelectedCoreConfig()->showDebugOptions; }
SDK::AppLaunchSettings* UnityCore::LaunchSettings() const { return m_road ? m_road->LaunchSettings() : nullptr; }

// Can be asked without an app core or before its start, and answers false then; ResetClient relies
// on this.
bool UnityCore::IsLoadingScene() {
  return HasInstance() && Instance()->m_sceneLoader && Instance()->m_sceneLoader->IsSceneBeingLoaded();
}

LoadingUI* UnityCore::LoadingUI() const {
  // The namespace is needed because the method's own name hides the class here. Null until the
  // screen is loaded, and after a failed load.
  return m_initAssetLoader->GetObject<ZarnVorda::LoadingUI>(m_loadingUIAddress.address);
}

MaintenanceBaseUI* UnityCore::MaintenanceUI() const {
  return m_initAssetLoader->GetObject<MaintenanceBaseUI>(m_maintenanceBaseUIAddress.address);
}

WaitingOpponentUI* UnityCore::WaitingOpponentUI() const {
  return m_initAssetLoader->GetObject<ZarnVorda::WaitingOpponentUI>(m_waitingOpponentUIAddress.address);
}

// Makes a new copy per call, unlike the start screens, which are made once per address. The copy
// hangs below the app core and so outlasts a scene change. Null if the load fails.
Task<Ref<Object>> UnityCore::OpenScreen(Screen screen) {
  engine::Load<engine::Template> load = engine::Content::Get(screen);
  co_await load.Wait();
  if (!load.Result()) co_return nullptr;
  co_return engine::Copy(*load.Result()->root, GetObject());
}

}  // namespace Kalvon::ZarnVorda
