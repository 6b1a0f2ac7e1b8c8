/*
 * Readies a loaded bank and answers lookups by name. Loading scales the notes by each sound's beat
 * before clips are made from them, then reports events that name a clip the bank lacks. The
 * lookups take the first match and give pointers into the bank's own vectors, so these must not
 * change while a result is in use.
 */
#include "platform/engine/services/sound_bank.h"

#include <algorithm>

namespace engine {

const bool SoundBank::s_known = AddType<SoundBank>("SoundBank");

void SoundBank::OnLoaded() {
  for (Sound& sound : sounds) {
    sound.tune.notes.Stretch(sound.beat);
    for (Tune& tune : sound.tunes) tune.notes.Stretch(sound.beat);
    sound.clip = sound.file;
    if (sound.clip) continue;
    std::vector<Tune> tunes = sound.tunes;
    if (!sound.tune.notes.notes.empty()) tunes.push_back(sound.tune);
    sound.clip = MakeClip(sound.name, std::move(tunes));
  }
  auto check = [this](const std::string& event, const std::string& sound) {
    // An empty name is no mistake: an event may do nothing but stop another.
    if (sound.empty() || FindSound(sound)) return;
    Fault("event " + event + " plays the unknown clip " + sound);
  };
  for (const Event& event : events) {
    check(event.name, event.play);
    for (const Case& each : event.cases) check(event.name, each.play);
  }
}

const SoundBank::Event* SoundBank::FindEvent(std::string_view event) const {
  auto found = std::ranges::find(events, event, &Event::name);
  return found == events.end() ? nullptr : &*found;
}

bool SoundBank::HasCaseOf(std::string_view group) const {
  return std::ranges::any_of(events, [&](const Event& event) {
    return std::ranges::find(event.cases, group, &Case::group) != event.cases.end();
  });
}

const SoundBank::Sound* SoundBank::FindSound(std::string_view sound) const {
  auto found = std::ranges::find(sounds, sound, &Sound::name);
  return found == sounds.end() ? nullptr : &*found;
}

}  // namespace engine
