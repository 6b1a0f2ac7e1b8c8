/*
 * Keeps two switches in the engine's stored settings and raises one shared event after each write,
 * even if the value stayed the same. A key not yet stored reads as on, because the default is 1.
 */
#include "client/ui/sound/sound_settings.h"

#include "platform/engine/services/device.h"

namespace Kalvon::ZarnVorda::AudioSettings {
namespace {

constexpr char kMusicKey[] = "AudioSettings.MusicEnabled";
constexpr char kSfxKey[] = "AudioSettings.SfxEnabled";

bool IsOn(const char* key) { return engine::Settings::GetInt(key, 1) == 1; }

void Switch(const char* key, bool on) {
  engine::Settings::SetInt(key, on ? 1 : 0);
  Changed().Raise();
}

}  // namespace

bool MusicEnabled() { return IsOn(kMusicKey); }
void SetMusicEnabled(bool enabled) { Switch(kMusicKey, enabled); }
bool SfxEnabled() { return IsOn(kSfxKey); }
void SetSfxEnabled(bool enabled) { Switch(kSfxKey, enabled); }

// Created on the first call, so it is ready however early someone subscribes.
base::Event<>& Changed() {
  static base::Event<> event;
  return event;
}

}  // namespace Kalvon::ZarnVorda::AudioSettings
