// Ships the core's log, with what the collector has to know of player and device.

#include <thread>

#include "platform/services/services.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/health_monitor.h"
#include "sdk/core/splunk_client.h"
#include "sdk/core/version_handler.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_bot.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// With requests of its own: a collector that is down says nothing about the backend's connection.
class CollectorPost final : public HttpCommsComponent {
 public:
  explicit CollectorPost(services::IHttpClient& client) : m_requests(client) {}

  void HttpPostAction(std::string url, HttpHeaders header, std::string body,
                      std::function<void(bool)> resultCallback) override {
    m_post.HttpPostAction(std::move(url), std::move(header), std::move(body), std::move(resultCallback));
  }

 private:
  // Must stay declared before m_post, which is built with a reference to it.
  HttpRequests m_requests;
  BackendClientHttpPost m_post{m_requests};
};

// Collects what is known at this moment. A part of the core that does not exist yet, or no longer,
// leaves its keys out, so an entry can be written at any stage of startup or shutdown.
std::vector<Value::Entry> ReadCoreFacts(const Core& core) {
  std::vector<Value::Entry> facts = {{"Platform", base::NameOf(core.PlatformConfig().runtimePlatform)}};
  if (const HealthMonitor* health = core.HealthMonitor()) {
    // A memory size of zero is left out as unknown, whereas rate and round trip are left out only
    // when negative: a round trip of 0 is sent, one of -1 is not.
    if (health->TotalMemory() > 0) facts.emplace_back("TotalMemory", health->TotalMemory());
    if (health->TicksPerSecond() >= 0) facts.emplace_back("Fps", health->TicksPerSecond());
    facts.emplace_back("Scene", health->CurrentScene());
  }
  if (const ConnectionMonitor* connection = core.ConnectionMonitor()) {
    facts.emplace_back("ConnectionMode", base::NameOf(connection->ConnectionMonitorMode()));
    facts.emplace_back("ConnectionStatus", base::NameOf(connection->Status()));
    if (connection->RoundtripTime() >= 0) facts.emplace_back("RoundTripTime", connection->RoundtripTime());
  }
  if (const VersionHandler* version = core.Version()) {
    facts.emplace_back("BuildVersion", version->buildVersion);
    facts.emplace_back("BuildNumber", version->buildNumber);
    facts.emplace_back("DataDeployVersion", version->GameDataDeployVersion());
    facts.emplace_back("GameDataVersion", version->GameDataVersion());
  }
  facts.emplace_back("DeviceModel", core.Device().model);
  facts.emplace_back("InstallMode", core.Device().installMode);
  facts.emplace_back("InstallerName", core.Device().installerName);
  if (core.User()) facts.emplace_back("PlayFabId", core.User()->PlayFabId());
  facts.emplace_back("IsBot", core.OnlineBotController().RegisterAsBot());
  if (core.MatchController()) facts.emplace_back("MatchId", core.MatchController()->MatchID());
  if (const Tutorial* tutorial = core.TutorialManager() ? core.TutorialManager()->CurrentTutorial() : nullptr) {
    facts.emplace_back("TutorialId", tutorial->Id());
    facts.emplace_back("TutorialStep", tutorial->CurrentIndex());
  }
  return facts;
}

// Only the main thread may look at the core. An entry that comes on another one gets the facts of the last tick.
class CoreFacts {
 public:
  // Has to be built on the main thread, as m_mainThread takes the id of the thread that constructs
  // it. The Refresh in the body gives entries that come before the first tick something to send.
  explicit CoreFacts(Core& core)
      : m_core(core),
        m_host(ShortDeviceId(core.Device().id)),
        m_ticks(core.OnUpdateTickEvent.Add([this] { Refresh(); })) {
    Refresh();
  }

  void Fill(SplunkData& event) {
    // On the main thread the facts are read anew for the entry. Refresh locks the mutex itself, so
    // it has to be finished before the lock below is taken; std::mutex cannot be locked twice by
    // one thread.
    if (std::this_thread::get_id() == m_mainThread) Refresh();
    std::lock_guard lock(m_mutex);
    event.SetBodyData("host", m_host);
    for (const auto& [key, value] : m_facts) event.SetEventData(key, value);
  }

 private:
  void Refresh() {
    // Read before locking, so other threads wait for the swap alone. The old facts are freed after
    // the lock is released, because facts is declared before lock.
    std::vector<Value::Entry> facts = ReadCoreFacts(m_core);
    std::lock_guard lock(m_mutex);
    m_facts.swap(facts);
  }

  const Core& m_core;
  const std::string m_host;
  const std::thread::id m_mainThread = std::this_thread::get_id();
  std::mutex m_mutex;
  std::vector<Value::Entry> m_facts;
  // Last on purpose: the subscription is made when mutex and facts exist, and is destroyed before
  // them.
  base::Subscription m_ticks;
};

}  // namespace

std::unique_ptr<SplunkClient> CreateCoreSplunkClient(Core& core) {
  // The shared pointer keeps the lambda copyable, which CoreFacts with its mutex is not. Its
  // copies share one set of facts, which lives as long as the last of them; the core has to
  // outlive them all.
  auto fill = [facts = std::make_shared<CoreFacts>(core)](SplunkData& event) { facts->Fill(event); };
  return std::make_unique<SplunkClient>(std::make_unique<CollectorPost>(core.Services().Http()), "SDKClient",
                                        core.Config().splunkToken, core.Config().splunkUrl, fill);
}

}  // namespace Kalvon::SDK
