#pragma once
// The SDK's settings: who the outside services know us as, and a few switches. They come as one flat map, whose keys
// match in any case; a text that is missing is empty.

#include <filesystem>

#include "platform/base/task.h"
#include "sdk/core/asset_bundles_config.h"
#include "sdk/core/maintenance_config.h"
#include "sdk/core/upgrade_mode_config.h"

namespace Kalvon::SDK {

class Core;
class RemoteConfigLoader;

class CoreConfig {
 public:
  static constexpr int BackendDeckStartIndex = 1;
  static constexpr int BackendCardSlotStartIndex = 1;

  // What is no map, and two keys that differ in case only, are exceptions.
  static CoreConfig LoadFromDictionary(const base::Value& data);
  static CoreConfig LoadFromFile(const std::filesystem::path& filePath);
  // This one follows the remote settings while the app runs.
  static CoreConfig LoadFromRemoteConfig(const base::Value& data, std::shared_ptr<RemoteConfigLoader> loader);

  static base::Value GetDefaultDict();  // valid once "offlinemode" is set
  static base::Value CreateLowerKeyDataDictionary(const base::Value& dictionary);
  static base::Value LoadConfigDictionaryFromFile(const std::filesystem::path& filePath);  // none without the file

  std::string envName;
  bool offlineMode = false;
  std::int32_t gameDataVersion = 0;

  std::string playFabTitleId;
  std::string richTextStorage;
  std::string photonAppId, photonServerAddress;
  std::string chatAppId;
  std::string deepLinkUri;
  std::string adjustAppToken, adjustEnvironment;
  std::string diveServerUrl, diveHashKey, diveAppToken;
  std::string splunkToken, splunkUrl, splunkLogLevel;
  std::string helpShiftApiKeyAndroid, helpShiftApiKeyiOS;
  std::string helpShiftAppIdAndroid, helpShiftAppIdiOS, helpShiftDomainName;

  std::int32_t commRetries = 5;
  std::int32_t updateSettingsTime = 300;  // seconds between two looks at the remote settings
  bool sendCloudscriptEvents = false;
  bool alwaysUpdateStores = false;

  bool skipTutorials = false;
  bool showDebugOptions = false;
  bool logBackendClientToFile = false;
  bool debugFailSetupQuantumSession = false;
  std::int32_t remoteFunctionFailRate = 0;  // per cent

  std::unique_ptr<MaintenanceConfig> maintenanceConfig;  // never null
  AssetBundlesConfig assetBundles;
  UpgradeModeConfig upgradeModeConfig;
  base::Value data;  // all keys, in lower case: also those that only others know

  bool IsValid() const;  // it can start the SDK; each missing identifier is an error in the log
  bool InMaintenanceMode() const { return maintenanceConfig->InMaintenanceMode(); }
  bool ShowHardUpgradePrompt() const;
  bool ShowSoftUpgradePrompt() const { return upgradeModeConfig.softPrompt; }
  std::string ToString() const;  // with the secrets masked

  // Starts an update when it is due. A change of what identifies a service, or a maintenance that has begun, requests a
  // restart; lesser changes are taken over and announced by OnCoreConfigChanged.
  void CheckRemoteConfig(Core& core);

 private:
  explicit CoreConfig(base::Value lowerKeyData);
  static base::Task<> UpdateFromRemoteConfigAsync(Core& core);
  void Follow(const CoreConfig& remote, Core& core);

  std::shared_ptr<RemoteConfigLoader> m_loader;
  std::optional<base::Task<>> m_update;
  std::int64_t m_lastCheckMs = 0;
};

}  // namespace Kalvon::SDK
