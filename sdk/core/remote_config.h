#pragma once
// Fetches the remote settings, of which the core's configuration is made. It works before there is a core.

#include <filesystem>

#include "platform/base/event.h"
#include "sdk/analytics/app_launch_settings.h"
#include "sdk/backend/http_requests.h"
#include "sdk/core/device_info.h"

namespace Kalvon::SDK {

// What the settings service is told about who asks, and where it is.
struct RemoteConfigRequest {
  std::string configTag;
  std::string deviceId;
  Platform platform = Platform::Console;
  QualitySettings quality = QualitySettings::None;
  std::string projectId, appName, appVersion;
  // The service itself, and the backend's function that forwards to it.
  std::vector<std::string> urls = {"https://settings.invalid/", "https://settings.invalid/api/RemoteConfigSendConfig"};
};

class RemoteConfigLoader : public base::Lifetime {
 public:
  RemoteConfigLoader(services::IHttpClient& http, RemoteConfigRequest request)
      : m_http(http), m_request(std::move(request)) {}
  ~RemoteConfigLoader() { EndLifetime(); }

  // Settings that can start the SDK or demand an upgrade. None after three attempts at all addresses.
  Task<base::Value> RequestSettingsAsync();
  // The file holds the map itself. None when it is empty; a missing or broken one is an exception.
  Task<base::Value> RequestSettingsAsyncOfflineMode(std::filesystem::path path);

  base::Event<const base::Value&> OnInitialized;  // whenever settings have been obtained

  AppLaunchSettings& LaunchSettings() { return m_launchSettings; }  // who has answered, and how fast

 private:
  Task<base::Value> LoadAsync(std::string userId);
  Task<base::Value> GetSettingsFromUrl(std::string url, std::string body);

  HttpRequests m_http;
  RemoteConfigRequest m_request;
  AppLaunchSettings m_launchSettings;
};

}  // namespace Kalvon::SDK
