/*
 * Keeps track of the one running core and answers small questions about its state. CreateInstance
 * hands the caller the owning pointer and keeps just a weak and a raw one here, which
 * ForgetInstance clears together. Several accessors give null until start-up has filled the member
 * they read. Main menu actions run at once or wait in a queue, and the last dispatcher in the
 * vector is in force.
 */
#include "sdk/core/core.h"

#include <malloc.h>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/services/services.h"
#include "sdk/core/owned_services.h"

namespace Kalvon::SDK {
namespace {

std::weak_ptr<Core> g_sharedCore;
Core* g_core = nullptr;  // also while its destructor ends the services

// Taking the path by value keeps it in the coroutine's frame, independent of the caller's
// temporary.
base::Task<std::string> ReadLocalFile(std::filesystem::path path) {
  std::optional<std::string> text = base::ReadFile(path);
  if (!text) throw std::runtime_error("Could not read " + path.string());
  co_return std::move(*text);
}

}  // namespace

std::shared_ptr<Core> Core::CreateInstance(std::unique_ptr<CoreBuilders> builders, CoreConfig config,
                                           PlatformSpecificConfig platformConfig, services::Services& services) {
  if (!config.IsValid()) {
    SetProgressStatusSilently(ProgressStage::Boot_InvalidConfig);
    throw std::invalid_argument("Boot_InvalidConfig");
  }
  if (g_core) {
    Logger::LogError("Core instance already created, returning current instance");
    // While the destructor runs, g_core is still set but the weak pointer has expired, so a call
    // from an ending service gets null.
    return g_sharedCore.lock();
  }
  Logger::Log("Building CoreConfig: \n{}", config.ToString());
  std::shared_ptr<Core> core(new Core(std::move(builders), std::move(config), platformConfig, services));
  g_sharedCore = core;
  g_core = core.get();
  CoreInstanceCreated().Raise();
  return core;
}

Core* Core::Instance() { return g_core; }

// A new core may exist while somebody still holds the old one; the comparison keeps the old one's
// destructor from clearing the new one's pointers.
void Core::ForgetInstance() {
  if (g_core != this) return;
  g_core = nullptr;
  g_sharedCore.reset();
}

base::Event<>& Core::CoreInstanceCreated() {
  static base::Event<> event;
  return event;
}

// The services are held by reference and must outlive the core. The last two members receive a
// core that has its services, builders and configuration, but no user or game loader yet.
Core::Core(std::unique_ptr<CoreBuilders> builders, CoreConfig config, PlatformSpecificConfig platformConfig,
           services::Services& services)
    : LocalFileLoader([this](std::string path) { return ReadLocalFile(DataFolder() / path); }),
      RoomUserCustomDataBuilder([] { return nullptr; }),
      m_services(services),
      m_builders(std::move(builders)),
      m_config(std::make_unique<CoreConfig>(std::move(config))),
      m_platformConfig(platformConfig),
      m_analytics(std::make_unique<SDK::AnalyticsDispatcher>(*this)),
      m_onlineBotController(std::make_unique<SDK::OnlineBotController>(*this)) {}

Core::~Core() {
  m_splunkClient.reset();
  DropServices();
  // This comes last so that services still find the core through Instance() while they end.
  ForgetInstance();
}

const std::filesystem::path& Core::DataFolder() const { return m_services.Options().dataFolder; }
const std::filesystem::path& Core::ProfileFolder() const { return m_services.Options().profileFolder; }

const GameData* Core::GameData() const { return m_gameData.empty() ? nullptr : m_gameData.back().get(); }
StoreGameData* Core::StoreGameData() const { return m_storesReady ? &m_store->Availability() : nullptr; }
Events* Core::Events() const { return m_user ? &m_user->EventsState() : nullptr; }

bool Core::GameInitFinished() const { return m_gameLoader && m_gameLoader->GameInitFinished(); }
base::Event<>& Core::InitFinishedEvent() { return m_gameLoader->GameInitializedEvent; }
base::Event<>& Core::MainMenuLoaded() { return m_gameLoader->MainMenuLoadedEvent; }

void Core::ExecuteAtMainMenu(std::function<void()> action) {
  // The order matters: GameInitFinished is false without a loader, which keeps the next call from
  // using a null one. An existing match controller counts as being away from the menu.
  if (!GameInitFinished() || m_gameLoader->LoadingMainMenu() || m_matchController) {
    ExecuteOnceAtMainMenu(std::move(action));
  } else if (action) {
    action();
  }
}

void Core::ExecuteOnceAtMainMenu(std::function<void()> action) {
  if (action) m_onceAtMainMenu.push_back(std::move(action));
}

void Core::ExecuteOnceWhenInitialized(std::function<void()> action) {
  if (action) m_onceWhenInitialized.push_back(std::move(action));
}

IBackendDispatcher* Core::Dispatcher() const { return m_dispatchers.empty() ? nullptr : m_dispatchers.back().get(); }
bool Core::IsSimulatorDispatcher() const { return dynamic_cast<BackendSimulator*>(Dispatcher()) != nullptr; }

void Core::SetBackendDispatcher(std::unique_ptr<IBackendDispatcher> dispatcher) {
  m_dispatchers.push_back(std::move(dispatcher));
}

void Core::SetSimulatorDispatcher(bool simulated) {
  if (simulated) {
    EnableOfflineTutorial();
    Logger::Log("Switched to backend simulator dispatcher. some data may not be synced");
  } else {
    DisableOfflineTutorialMode();
    Logger::Log("Switched to synced backend dispatcher");
  }
}

// Needs the match tracker that start-up makes. Switching back does not restore the cleared
// history.
void Core::EnableOfflineTutorial() {
  m_matchTracker->ClearHistory();
  SetBackendDispatcher(std::make_unique<BackendSimulator>(*this));
}

void Core::DisableOfflineTutorialMode() { SetBackendDispatcher(std::make_unique<BackendClientDispatcher>(*this)); }

void Core::CollectMemory() {
  std::int64_t start = base::SteadyNow();
  malloc_trim(0);
  Logger::Log("GC.Collect timeMs={} totalMemory={}", base::SteadyNow() - start, MemoryInUse());
}

}  // namespace Kalvon::SDK
