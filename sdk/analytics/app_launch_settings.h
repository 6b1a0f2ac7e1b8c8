#pragma once
// What the launch event reports of the time before there is a core. Whoever starts the app keeps it.

#include <string_view>

#include "platform/base/profiler.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

class AppLaunchSettings {
 public:
  enum class RemoteConfigEndpointName { Settings, Azure };

  void SetAppLaunchSettings(std::string key, base::Value value);
  void SetAppLaunchSettings(std::string_view url);  // of the remote configuration: which endpoint it names, if any
  void SetAppLaunchSettingsRemoteConfig(const base::Profiler::Timer& timer);
  void SetAppLaunchSettingsBundleDownload(const base::Profiler::Timer& timer);

  const base::Value& DictAppLaunch() const { return m_dictAppLaunch; }

 private:
  base::Value m_dictAppLaunch = base::Value::Map();
};

}  // namespace Kalvon::SDK
