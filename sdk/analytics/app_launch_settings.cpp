/*
 * Gathers what is known before there is a core as key and value pairs in one map. Each setter ends
 * in the generic one, so a second call for the same key replaces the earlier value.
 */
#include "sdk/analytics/app_launch_settings.h"

#include "sdk/analytics/analytics_sources.h"
#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {

void AppLaunchSettings::SetAppLaunchSettings(std::string key, Value value) {
  m_dictAppLaunch.Set(std::move(key), std::move(value));
}

void AppLaunchSettings::SetAppLaunchSettings(std::string_view url) {
  // The lower-cased endpoint name may stand anywhere in the url, and Settings is tried first: a
  // url with both words is recorded as settings. With neither word, the map stays as it was.
  for (RemoteConfigEndpointName endpoint : {RemoteConfigEndpointName::Settings, RemoteConfigEndpointName::Azure}) {
    std::string name = Analytics::LowerName(endpoint);
    if (base::ToLower(url).find(name) != std::string::npos) {
      return SetAppLaunchSettings("remote_config_endpoint_name", name);
    }
  }
}

void AppLaunchSettings::SetAppLaunchSettingsRemoteConfig(const base::Profiler::Timer& timer) {
  SetAppLaunchSettings("remote_config_response_time", Saturate(timer.ElapsedTimeMs()));
}

void AppLaunchSettings::SetAppLaunchSettingsBundleDownload(const base::Profiler::Timer& timer) {
  SetAppLaunchSettings("bundle_download_time", Saturate(timer.ElapsedTimeMs()));
}

}  // namespace Kalvon::SDK
