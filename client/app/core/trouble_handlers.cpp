// What stops the game from outside, and the screen that each of them gets.

#include "client/app/core/app_core.h"
#include "client/app/screens/banned_ui.h"
#include "client/app/screens/failure_screens.h"
#include "client/app/screens/maintenance_ui.h"
#include "client/app/services/customer_support.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"

namespace Kalvon::ZarnVorda {

// Waits for the screen and runs the action on its T. If the screen did not open or has no T, the
// action is dropped. The parameters come by value because callers detach this coroutine, and their
// own locals are gone when the screen opens.
template <class T>
static Task<> WhenOpened(Task<Ref<Object>> opening, std::function<void(T&)> action) {
  Ref<Object> screen = co_await opening;
  if (T* view = screen ? screen->Get<T>() : nullptr) action(*view);
}

void UnityCore::OnCoreInitializationFailed() { base::Detach(OpenScreen(m_coreInitFailedPrefab)); }

void UnityCore::OnCoreEndpointFailed(const std::string& service, const std::string& endpoint) {
  SDK::Core* core = SDK::Core::Instance();
  // A shutdown already under way has its screen, so further failures open no second one. After
  // IgnoreCoreEndpointFailure they are passed over altogether.
  if (m_ignoreEndpointFailed || !core || core->PreparingShutdown()) return;
  Logger::Log("UnityCore: endpoint failed, preparing shutdown");
  core->PrepareShutDown();
  base::Detach(WhenOpened<BackendEndpointIssueUI>(OpenScreen(m_backendEndpointIssueUI),
                                                  [this, service, endpoint](BackendEndpointIssueUI& screen) {
                                                    // Remembered so that IgnoreCoreEndpointFailure can
                                                    // hide the screen again.
                                                    m_backendEndpointIssueUIObject = screen.GetObject();
                                                    screen.Initialize(service, endpoint);
                                                  }));
}

void UnityCore::IgnoreCoreEndpointFailure() {
  SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->PreparingShutdown()) return;
  // Set before the shutdown is called off, so that a failure coming after that does not begin
  // another.
  m_ignoreEndpointFailed = true;
  Logger::Log("UnityCore: endpoint failed, preparing shutdown ignored");
  core->PrepareShutDown(false);
  if (m_backendEndpointIssueUIObject) m_backendEndpointIssueUIObject->SetActive(false);
}

void UnityCore::AccountBanned(const BanDetails& details) {
  Logger::Log("Show banned popup!");
  HelpshiftScript* support = HelpshiftScript::Instance();
  // A ban can come while the core is being initialized, before StartTicking has started the
  // support script, so it is started here if need be.
  if (support && !support->IsInstalled()) support->Init();
  base::Detach(WhenOpened<BannedBaseUI>(OpenScreen(m_bannedBaseUIAddress),
                                        [details](BannedBaseUI& screen) { screen.Initialized(details); }));
}

// Reached in two ways: from the configuration's own event, to which CreateCore adds it, and from
// MaintenanceModeShow. Without a maintenance screen it does nothing.
void UnityCore::MaintenanceModeStartEvent(const SDK::MaintenanceConfig& maintenanceConfig) {
  if (MaintenanceBaseUI* screen = MaintenanceUI()) screen->Initialized(maintenanceConfig);
}

// The flag picks one of two limits for how near counts as close. With no configuration the answer
// is false.
bool UnityCore::IsCloseToBeginMaintenanceMode(bool isGeneral) const {
  const SDK::CoreConfig* config = SelectedCoreConfig();
  return config && config->maintenanceConfig->IsCloseToBegin(isGeneral ? m_isCloseToBeginMaintenanceModeGeneral
                                                                       : m_isCloseToBeginMaintenanceMode);
}

void UnityCore::MaintenanceModeShow() {
  if (const SDK::CoreConfig* config = SelectedCoreConfig()) MaintenanceModeStartEvent(*config->maintenanceConfig);
}

void UnityCore::ShowIsCloseToBeginMaintenanceMode() {
  if (IsCloseToBeginMaintenanceMode(true)) MaintenanceModeShow();
}

}  // namespace Kalvon::ZarnVorda
