#pragma once
// The app without a screen: it opens the services, fetches the settings, starts a core and gives it its frames.
//
//   Starting --> Running --> Stopping --> Ended
//      ^                        |
//      '------- restart --------'

#include <memory>

#include "platform/base/event.h"
#include "platform/services/service_options.h"

namespace services {
class Services;
}

namespace Kalvon::SDK {
class Core;
class CoreBuilders;
class CoreConfig;
class VersionHandler;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class HeadlessApp : public base::Lifetime {
 public:
  enum class Phase { Starting, Running, Stopping, Ended };
  enum class Ending { None, Shutdown, Banned, Maintenance, UpgradeNeeded, InvalidConfig, Failed };

  HeadlessApp(services::ServiceOptions options, bool offline);  // services that cannot be opened are an exception
  ~HeadlessApp();

  void Frame(float deltaTime);  // the first one begins the start-up
  void Stop();                  // in any phase, like the next; the frames do the rest
  void Restart();

  Phase GetPhase() const { return m_phase; }
  Ending GetEnding() const { return m_ending; }
  const std::string& EndingText() const { return m_endingText; }  // why the player could not get in
  SDK::Core* GetCore() const { return m_core.get(); }
  services::Services& Services() const { return *m_services; }

  base::Event<SDK::Core&> OnCoreCreated;                               // before it is initialised
  base::Event<> OnStopping;                                            // also for a restart
  std::function<std::unique_ptr<SDK::CoreBuilders>()> CreateBuilders;  // empty: the game's

 private:
  struct Attempt : base::Lifetime {};  // of a start; it ends when the app stops

  static base::Task<> Start(Attempt& attempt, HeadlessApp& app);
  static base::Task<std::optional<SDK::CoreConfig>> LoadConfig(Attempt& attempt, HeadlessApp& app,
                                                               SDK::VersionHandler version);
  bool MayStart(const std::optional<SDK::CoreConfig>& config);
  void CreateCore(SDK::CoreConfig config);
  void End(Ending ending, std::string text = {});
  void ShutDownCore();

  std::unique_ptr<services::Services> m_services;
  bool m_offline;
  std::string m_deviceId;
  std::shared_ptr<SDK::Core> m_core;
  std::unique_ptr<Attempt> m_attempt;
  std::optional<base::Task<bool>> m_shutdown;
  Phase m_phase = Phase::Starting;
  Ending m_ending = Ending::None;
  std::string m_endingText;
};

}  // namespace Kalvon::ZarnVorda
