#pragma once
// The player's two sound switches, stored on the device. Both sound systems follow them at once.

#include "platform/base/event.h"

namespace Kalvon::ZarnVorda::AudioSettings {

bool MusicEnabled();
void SetMusicEnabled(bool enabled);
bool SfxEnabled();
void SetSfxEnabled(bool enabled);

base::Event<>& Changed();

}  // namespace Kalvon::ZarnVorda::AudioSettings
