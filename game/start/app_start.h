#pragma once
// What every app does on its way to a core, whether or not it has a screen.

#include <memory>
#include <stdexcept>
#include <string>

#include "platform/services/service_options.h"
#include "sdk/core/core_config.h"
#include "sdk/core/device_info.h"
#include "sdk/core/version_handler.h"

namespace services {
class Services;
}

namespace Kalvon::ZarnVorda {

inline constexpr const char* kProductName = "Zarn Vorda";
inline constexpr const char* kCloudProjectId = "zarn-vorda";

// The folders of a player of this machine; the first one has no name. The caller adds the server.
services::ServiceOptions ServicesOfProfile(const std::string& profile, const std::filesystem::path& dataFolder);

struct OtherVersionRuns : std::runtime_error {
  using std::runtime_error::runtime_error;
};
std::unique_ptr<services::Services> OpenServicesOrThrow(services::ServiceOptions options);

SDK::VersionHandler ReadVersion(const services::Services& services);  // a broken file is logged and thrown

// Asks for the settings of version.configTag.
std::shared_ptr<SDK::RemoteConfigLoader> MakeConfigLoader(services::Services& services,
                                                          const SDK::VersionHandler& version, std::string deviceId,
                                                          SDK::Platform platform = SDK::Platform::Console,
                                                          SDK::QualitySettings quality = SDK::QualitySettings::None);
SDK::CoreConfig OfflineConfig(const std::string& deviceId);

// Offline mode reads the same tables as the server, and plays as the established player.
void AnswerOfflineFiles(SDK::Core& core);

}  // namespace Kalvon::ZarnVorda
