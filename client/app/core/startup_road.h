#pragma once
// From the first frame to the main menu, or to a match that is still going on. A step that answers false has put up
// the screen that says why, and the road ends there for good.

#include <optional>

#include "client/engine.h"
#include "sdk/core/version_handler.h"

namespace Kalvon::SDK {
class AppLaunchSettings;
class Core;
enum class ErrorCodesCore;
class RemoteConfigLoader;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ClientProgram;
class UnityCore;

// The build's manifest wins over the setting, and that over the version file; its prefix stands before any of them.
std::string ChooseConfigTag(const base::Value& manifest, const std::string& setting, const std::string& ofVersion);
std::string UtcOffsetText(int minutes);  // "-05:30"
void GetDeviceProfileInfo();             // tells the backend the player's language and time zone

class StartUpRoad : public base::Lifetime {
 public:
  explicit StartUpRoad(UnityCore& app);
  ~StartUpRoad();

  Task<> InitCoreAsync();
  SDK::AppLaunchSettings* LaunchSettings() const;

 private:
  Task<bool> StartLogs();
  void RequestScreens();
  bool LoadVersion();
  Task<bool> GetRemoteConfig();
  Task<bool> MayStart();
  Task<bool> CheckConfig();
  Task<> TellOfUnreadableGame();
  SDK::Core& CreateCore();
  Task<bool> InitializeCore(SDK::Core& core);
  Task<> ReadMenuAhead(std::optional<Task<>> content);
  Task<bool> StartTicking(SDK::Core& core);
  Task<bool> StartDeviceServices(SDK::Core& core);
  Task<bool> RejoinsMatch(SDK::Core& core);
  Task<> LoadMainMenu();

  Task<> AwaitScreens(std::string first, std::string second);
  bool Fail(SDK::ErrorCodesCore code, std::string_view message);
  void SetCrashKey(std::string key, std::string value);

  UnityCore& m_app;
  ClientProgram& m_program;
  const bool m_offline;
  std::optional<SDK::VersionHandler> m_version;
  std::shared_ptr<SDK::RemoteConfigLoader> m_configLoader;
  std::optional<Task<>> m_collections;
};

}  // namespace Kalvon::ZarnVorda
