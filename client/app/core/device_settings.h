#pragma once
// The player's choices that stay on this device.

#include <string>

namespace Kalvon::ZarnVorda {

struct DeviceSettings {
  static void Init();  // switches to the stored language

  static std::string CurrentLocale();
  static void SetCurrentLocale(const std::string& code);
  static bool MuteEmojis();
  static void SetMuteEmojis(bool mute);
};

struct ZarnPlayerPrefs {
  static bool CanSkipWelcomeLogin();
  static void SetCanSkipWelcomeLogin(bool can);
  static bool PlayerChangeLanguage();
  static void SetPlayerChangeLanguage(bool changed);
};

}  // namespace Kalvon::ZarnVorda
