/*
 * Keeps the player's choices as named entries in the engine's settings and hands the language on
 * to the localization as well. Nothing is cached here, so each getter reads the stored entry
 * again.
 */
#include "client/app/core/device_settings.h"

#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {
namespace {

// A renamed key no longer finds what a device has stored under the old one.
constexpr std::string_view kLocaleKey = "Localization.CurrentLocale";
constexpr std::string_view kMuteEmojisKey = "EmojiSettings.MuteEmojis";
constexpr std::string_view kSkipWelcomeKey = "CanSkipWelcomeLogin";
constexpr std::string_view kChangedLanguageKey = "PlayerChangeLanguage";

// Only the word "True", in upper or lower case, counts as set; a stored "1" reads as false.
bool StoredFlag(std::string_view key) { return base::EqualsIgnoringCase(engine::Settings::GetText(key), "True"); }
void StoreFlag(std::string_view key, bool value) { engine::Settings::SetText(key, value ? "True" : "False"); }

}  // namespace

// Not a mere read: with nothing stored, the localization's present code is written down and
// becomes the player's choice from then on.
void DeviceSettings::Init() { SetCurrentLocale(CurrentLocale()); }

std::string DeviceSettings::CurrentLocale() {
  return engine::Settings::GetText(kLocaleKey, engine::Localization::Code());
}

void DeviceSettings::SetCurrentLocale(const std::string& code) {
  engine::Settings::SetText(kLocaleKey, code);
  engine::Localization::SetCode(code);
}

bool DeviceSettings::MuteEmojis() { return engine::Settings::GetInt(kMuteEmojisKey) != 0; }
void DeviceSettings::SetMuteEmojis(bool mute) { engine::Settings::SetInt(kMuteEmojisKey, mute); }

bool ZarnPlayerPrefs::CanSkipWelcomeLogin() { return StoredFlag(kSkipWelcomeKey); }
void ZarnPlayerPrefs::SetCanSkipWelcomeLogin(bool can) { StoreFlag(kSkipWelcomeKey, can); }
bool ZarnPlayerPrefs::PlayerChangeLanguage() { return StoredFlag(kChangedLanguageKey); }
void ZarnPlayerPrefs::SetPlayerChangeLanguage(bool changed) { StoreFlag(kChangedLanguageKey, changed); }

}  // namespace Kalvon::ZarnVorda
