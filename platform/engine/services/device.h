#pragma once
// Settings stored on the device, and facts about it.

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// Written at once, so that a crash of a later frame loses nothing. A value of the other kind reads as the fallback.
struct Settings {
  static int GetInt(std::string_view key, int fallback = 0);
  static void SetInt(std::string_view key, int value);
  static std::string GetText(std::string_view key, std::string_view fallback = {});
  static void SetText(std::string_view key, std::string_view value);
  static bool Has(std::string_view key);
  static void Remove(std::string_view key);
};

struct Device {
  static std::string Id();  // made once per profile folder. It signs in: show and log at most its first 8 characters
  static std::string Model();
  static std::string Name();
  static std::string OperatingSystem();
  static std::string InstallerName();
  static std::string InstallMode();
  static std::string ProductName();
  static std::string PackageId();
  static std::string CloudProjectId();
  static bool BatchMode();  // without a window

  enum class Platform { Android, IPhone, Other };
  static Platform GetPlatform();
  enum class Network { None, Carrier, Local };
  static Network GetNetwork();

  static std::filesystem::path DataFolder();
  static std::filesystem::path StreamingAssets();
  static std::filesystem::path PersistentFolder();  // also for screenshots and recordings
  static bool NotificationsAllowed();
};

}  // namespace engine
