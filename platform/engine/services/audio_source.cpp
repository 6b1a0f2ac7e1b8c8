/*
 * Plays a clip through a voice that it shares with the sound engine, at a loudness made of the
 * source's own volume and the level of its mixer group. Play replaces the voice held so far, Stop
 * lets go of it, and Playing asks it whether it has ended.
 */
#include <algorithm>
#include <cmath>

#include "platform/engine/services/sound.h"
#include "platform/engine/services/sound_engine.h"

namespace engine {

const bool AudioMixer::s_known = AddType<AudioMixer>("AudioMixer");

void AudioMixer::SetFloat(std::string_view parameter, float decibels) {
  m_decibels.insert_or_assign(std::string(parameter), decibels);
}
float AudioMixer::GetFloat(std::string_view parameter) const {
  auto found = m_decibels.find(parameter);
  return found == m_decibels.end() ? 0 : found->second;
}
bool AudioMixer::HasGroup(std::string_view name) const {
  return std::ranges::find(groups, name, &Group::name) != groups.end();
}
float AudioMixer::Level(std::string_view group) const {
  auto found = std::ranges::find(groups, group, &Group::name);
  // An unknown group or an unset parameter counts as 0 decibels, which is factor 1. -20 gives 0.1,
  // and from -80 down it is full silence.
  float decibels = found == groups.end() ? 0 : GetFloat(found->parameter);
  return decibels <= -80 ? 0 : std::pow(10.0f, decibels / 20);
}

DEFINE_FIELDS(AudioSource, Component, clip, volume, spatialBlend, loop, playOnWake, output, &AudioSource::Play,
              &AudioSource::Stop);

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::OnEnable() {
  if (playOnWake) Play();
}

void AudioSource::Play() {
  if (!clip || !ActiveAndEnabled()) return Stop();
  // Passed as a function, so each call reads the volume and the mixer as they are then.
  m_voice = std::make_shared<Voice>(clip, loop,
                                    [this] { return volume * (output.mixer ? output.mixer->Level(output.name) : 1); });
  SoundEngine::Get().Add(m_voice);
}

void AudioSource::Stop() { m_voice.reset(); }
bool AudioSource::Playing() const { return m_voice && !m_voice->HasEnded(); }

}  // namespace engine
