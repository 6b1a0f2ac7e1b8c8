#pragma once
// What the app tells the SDK about the device it runs on.

#include <string>

namespace Kalvon::SDK {

enum class Platform { Console, Android, iOS, Unknown };
enum class QualitySettings { HD, SD, None };

struct PlatformSpecificConfig {
  Platform runtimePlatform = Platform::Console;
};

struct DeviceInfo {
  std::string id;  // signs in by itself: logs and screens show ShortDeviceId
  std::string name, os, model, installMode, installerName;
};

inline std::string ShortDeviceId(const std::string& id) { return id.substr(0, 8); }

}  // namespace Kalvon::SDK
