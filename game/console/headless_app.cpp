/*
 * Runs the game's core without a window, as a small state machine that Frame advances. Starting
 * launches the coroutine Start, which loads the config, creates the core and initializes it;
 * Running ticks the core; Stopping waits for its shutdown and then leads to Ended, or back to
 * Starting when no ending was set. End and Restart both go through ShutDownCore, and only m_ending
 * tells them apart.
 */
#include "game/console/headless_app.h"

#include "game/devtools/bots_match_controller.h"
#include "game/match/kalvon_game_builders.h"
#include "game/start/app_end.h"
#include "game/start/app_start.h"
#include "platform/base/clock.h"
#include "platform/base/folders.h"
#include "platform/base/logger.h"
#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/remote_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/error_codes.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Logger;
using base::Value;

// Each reason gets its own line with its first end date, or "Indefinite" without one. Empty
// details leave just the first sentence, as when Initialize fails.
std::string BanText(const SDK::BanDetails& details) {
  std::string text = "This account is banned.";
  for (const auto& [reason, ends] : details) {
    text += fmt::format("\n{} (until: {})", reason, ends.empty() ? "Indefinite" : ends.front());
  }
  return text;
}

std::string MaintenanceText(const SDK::MaintenanceConfig& maintenance) {
  return fmt::format("The game is closed for maintenance until {} {} UTC.", base::ShortDateText(maintenance.endTime),
                     base::LongTimeText(maintenance.endTime));
}

}  // namespace

HeadlessApp::HeadlessApp(services::ServiceOptions options, bool offline)
    : m_services(OpenServicesOrThrow(std::move(options))),
      m_offline(offline),
      m_deviceId(base::DeviceId(m_services->Options().profileFolder)) {}

HeadlessApp::~HeadlessApp() {
  // Subscriptions go first, then a start that may still be using the core, then the core, all
  // while the services it was given still exist.
  EndLifetime();
  m_attempt.reset();
  m_core.reset();
}

void HeadlessApp::Frame(float deltaTime) {
  // The queue runs in every phase, also when there is no core to tick.
  base::MainQueue::Run(base::SteadyNow());
  switch (m_phase) {
    case Phase::Starting:
      // The attempt stays set until ShutDownCore clears it, so a start is launched once and not
      // every frame.
      if (m_attempt) break;
      m_attempt = std::make_unique<Attempt>();
      base::Detach(Start(*m_attempt, *this));
      break;
    case Phase::Running:
      try {
        m_core->UpdateTick(deltaTime);
      } catch (const std::exception&) {
        Logger::LogException(std::current_exception(), "Exception in the core's tick");
      }
      break;
    case Phase::Stopping:
      // The core must stay alive until its own shutdown task is done.
      if (m_shutdown && !m_shutdown->Done()) break;
      m_shutdown.reset();
      m_core.reset();
      m_phase = m_ending == Ending::None ? Phase::Starting : Phase::Ended;
      break;
    case Phase::Ended:
      break;
  }
}

void HeadlessApp::Stop() {
  // Only a running core can have a match to leave. A stop during start-up goes straight to End.
  if (m_core && m_phase == Phase::Running) LeaveOnlineMatch(*m_core);
  End(Ending::Shutdown);
}

void HeadlessApp::Restart() {
  // With no ending set, the shutdown leads back to Starting by itself. An app that has already
  // ended has no core left, so its ending is cleared and it starts afresh.
  if (m_phase != Phase::Ended) return ShutDownCore();
  m_ending = Ending::None;
  m_endingText.clear();
  m_phase = Phase::Starting;
}

// The first reason counts.
void HeadlessApp::End(Ending ending, std::string text) {
  if (m_ending != Ending::None) return;
  m_ending = ending;
  m_endingText = std::move(text);
  ShutDownCore();
}

void HeadlessApp::ShutDownCore() {
  m_phase = Phase::Stopping;
  m_attempt.reset();
  OnStopping.Raise();
  // A second call while a shutdown is under way does not begin another.
  if (m_core && !m_shutdown) m_shutdown = m_core->Shutdown();
}

base::Task<> HeadlessApp::Start(Attempt& attempt, HeadlessApp& app) {
  try {
    SDK::Core::SetProgressStatus(SDK::ProgressStage::Boot_Startup);
    SDK::VersionHandler version = ReadVersion(*app.m_services);
    std::optional<SDK::CoreConfig> config = co_await LoadConfig(attempt, app, version);
    // Also false when the app was stopped while the config was loading.
    if (!app.MayStart(config)) co_return;
    app.CreateCore(std::move(*config));

    SDK::Core::SetProgressStatus(SDK::ProgressStage::Boot_StoreUpdater);
    SDK::DeviceInfo device{app.m_deviceId, "console", "Linux", "console", "DeveloperBuild", ""};
    bool started = co_await app.m_core->Initialize(device, kProductName, version);
    // The app may have been stopped during the wait, and must not be set to Running then.
    if (app.m_phase != Phase::Starting) co_return;
    if (!started) co_return app.End(Ending::Banned, BanText({}));
    SDK::Core::SetProgressStatus(SDK::ProgressStage::Boot_Completed);
    app.m_phase = Phase::Running;
  } catch (const std::exception& failure) {
    app.End(Ending::Failed, fmt::format("The game could not start: {}", failure.what()));
  }
}

base::Task<std::optional<SDK::CoreConfig>> HeadlessApp::LoadConfig(Attempt&, HeadlessApp& app,
                                                                   SDK::VersionHandler version) {
  if (app.m_offline) co_return OfflineConfig(app.m_deviceId);
  auto loader = MakeConfigLoader(*app.m_services, version, app.m_deviceId);
  Value settings = co_await loader->RequestSettingsAsync();
  // Missing settings become an empty config, which MayStart turns into the InvalidConfig ending.
  if (settings.IsNone()) co_return std::nullopt;
  co_return SDK::CoreConfig::LoadFromRemoteConfig(settings, loader);
}

bool HeadlessApp::MayStart(const std::optional<SDK::CoreConfig>& config) {
  // A config that is there but not valid is logged and does not by itself prevent the start.
  if (!config || !config->IsValid()) {
    Logger::LogError(SDK::ErrorCodesCore::BootRemoteConfigInvalidConfig, "Invalid config!");
  }
  if (!config) {
    End(Ending::InvalidConfig, "The game's settings could not be loaded.");
  } else if (config->ShowHardUpgradePrompt()) {
    End(Ending::UpgradeNeeded, "This version is too old: please install the newest one.");
  } else if (config->InMaintenanceMode()) {
    End(Ending::Maintenance, MaintenanceText(*config->maintenanceConfig));
  }
  // End changes the phase, so this covers the endings above as well as a stop from elsewhere.
  return m_phase == Phase::Starting;
}

void HeadlessApp::CreateCore(SDK::CoreConfig config) {
  config.skipTutorials = true;  // they need screens
  std::unique_ptr<SDK::CoreBuilders> builders =
      CreateBuilders ? CreateBuilders() : std::make_unique<KalvonGameBuilders>();
  builders->RunBotsMatch = SDK::BotsMatchController::RunBotsMatch;
  m_core = SDK::Core::CreateInstance(std::move(builders), std::move(config), {}, *m_services);
  AnswerOfflineFiles(*m_core);
  m_core->CanRejoinMatch = [this] { return m_phase == Phase::Running; };
  // These handlers only change the phase and begin the shutdown. Frame destroys the core
  // afterwards, not the core's own callback.
  m_core->OnShutdown.Add(*this, [this] { Stop(); });
  m_core->OnRestart.Add(*this, [this] { Restart(); });
  m_core->OnBanned.Add(*this, [this](const SDK::BanDetails& details) { End(Ending::Banned, BanText(details)); });
  m_core->Config().maintenanceConfig->MaintenanceModeStartEvent.Add(
      *this, [this](const SDK::MaintenanceConfig& window) { End(Ending::Maintenance, MaintenanceText(window)); });
  // Raised last, so listeners get a core whose handlers are in place but which is not yet
  // initialized.
  OnCoreCreated.Raise(*m_core);
}

}  // namespace Kalvon::ZarnVorda
