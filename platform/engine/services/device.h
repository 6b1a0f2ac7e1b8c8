#pragma once
// Settings stored on the device, and facts about it.

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

struct Settings {  // stored on the device, written at once
  static int GetInt(std::string_view key, int fallback = 0);
  static void SetInt(std::string_view key, int);
  static std::string GetText(std::string_view key, std::string_view fallback = {});
  static void SetText(std::string_view key, std::string_view);
  static bool Has(std::string_view key);
  static void Remove(std::string_view key);
};
struct Device {
  static std::string Id(), Model(), Name(), OperatingSystem(), InstallerName(), InstallMode();
  static std::string ProductName(), PackageId(), CloudProjectId();
  static bool BatchMode();
  enum class Platform { Android, IPhone, Other };
  static Platform GetPlatform();
  enum class Network { None, Carrier, Local };
  static Network GetNetwork();
  static std::filesystem::path DataFolder(), StreamingAssets(), PersistentFolder();
  static bool NotificationsAllowed();
};

}  // namespace engine
