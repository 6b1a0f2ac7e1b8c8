/*
 * Prepares what an app needs on its way to a core: the services with their folders and version,
 * the loader of remote settings, and the configuration and files of offline mode.
 * ServicesOfProfile fills the options that OpenServicesOrThrow takes over, and the opened services
 * then serve ReadVersion and MakeConfigLoader.
 */
#include "game/start/app_start.h"

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/json.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/services/services.h"
#include "platform/services/title_data.h"
#include "sdk/core/core.h"
#include "sdk/core/remote_config.h"
#include "sdk/recording/rules_version.h"

namespace Kalvon::ZarnVorda {

services::ServiceOptions ServicesOfProfile(const std::string& profile, const std::filesystem::path& dataFolder) {
  services::ServiceOptions options;
  options.stateFolder = base::UserDataFolder() / "services";
  options.profileFolder = base::ProfileFolder(profile);
  options.dataFolder = dataFolder;
  const base::Value tables = services::ReadTitleData(dataFolder / "gamedata", 0);
  // Joins the text of version.json, the rules version and the content hash of the tables, so a
  // change in one of them gives another version. A file that cannot be read counts as empty text.
  options.version = fmt::format("{} {} {}", base::ReadFile(dataFolder / "StreamingAssets/version.json").value_or(""),
                                SDK::RulesVersion, base::TextOf(tables["contentHash"]));
  return options;
}

std::unique_ptr<services::Services> OpenServicesOrThrow(services::ServiceOptions options) {
  auto opened = services::OpenServices(std::move(options));
  if (opened.Ok()) return std::move(opened.Result());
  // This case has a type of its own so that a caller can tell it from other failures. It derives
  // from std::runtime_error, so its catch clause must come before one for the base.
  if (opened.Error().code == services::ErrorCode::WrongState) throw OtherVersionRuns(opened.Error().message);
  throw std::runtime_error(opened.Error().message);
}

SDK::VersionHandler ReadVersion(const services::Services& services) {
  std::optional<std::string> text = base::ReadFile(services.Options().dataFolder / "StreamingAssets/version.json");
  if (!text) base::Logger::LogError("Cannot find file! version.json");
  SDK::VersionHandler version(text.value_or(""));
  // A game code version of 1.2 and a rules version of 7 would give 1.2.7.
  version.gameCodeVersion.append(".").append(SDK::RulesVersion);
  return version;
}

std::shared_ptr<SDK::RemoteConfigLoader> MakeConfigLoader(services::Services& services,
                                                          const SDK::VersionHandler& version, std::string deviceId,
                                                          SDK::Platform platform, SDK::QualitySettings quality) {
  // Designated initializers must keep the order in which the struct declares its fields.
  SDK::RemoteConfigRequest request{.configTag = version.configTag,
                                   .deviceId = std::move(deviceId),
                                   .platform = platform,
                                   .quality = quality,
                                   .projectId = kCloudProjectId,
                                   .appName = kProductName,
                                   .appVersion = version.buildVersion};
  return std::make_shared<SDK::RemoteConfigLoader>(services.Http(), std::move(request));
}

SDK::CoreConfig OfflineConfig(const std::string& deviceId) {
  base::Value settings = SDK::CoreConfig::GetDefaultDict();
  settings.Set("offlinemode", true);
  settings.Set("forcedeviceid", deviceId);
  settings.Set("ftue", "");  // no choice of the first tutorial: the game data has the usual one
  return SDK::CoreConfig::LoadFromDictionary(settings);
}

// The folder is taken by value because a coroutine may still run when the caller's argument is
// gone.
static base::Task<std::string> TitleDataText(std::filesystem::path dataFolder) {
  co_return base::WriteJson(services::ReadTitleData(dataFolder / "gamedata", base::UtcNow()));
}

void AnswerOfflineFiles(SDK::Core& core) {
  // The present loader is copied into the capture before the new one replaces it, so falling back
  // on readFile does not call this lambda again.
  core.LocalFileLoader = [&core, readFile = core.LocalFileLoader](std::string_view path) {
    if (path == "offlinemode/gamedata.txt") return TitleDataText(core.DataFolder());
    // Only the user data is redirected, to the profile of the established player; other paths
    // reach the former loader unchanged.
    return readFile(std::string(path == "offlinemode/userdata.txt" ? "profiles/established_player.json" : path));
  };
}

}  // namespace Kalvon::ZarnVorda
