#pragma once
// Sound events with their banks, and plain sources on the same mixer.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

class AudioClip {
 public:
  std::string name;
  float Length() const;
};
class AudioMixer : public DataAsset {
 public:
  void SetFloat(std::string_view parameter, float decibels);
  float GetFloat(std::string_view) const;
  bool HasGroup(std::string_view) const;
};
struct MixerGroup {
  Asset<AudioMixer> mixer;
  std::string name;
};
class AudioSource : public Component {
 public:
  Asset<AudioClip> clip;
  float volume = 1, spatialBlend = 0;
  bool loop = false, playOnWake = false;
  MixerGroup output;
  void Play();
  void Stop();
  bool Playing() const;
};
class SoundBank;   // data asset
namespace Sound {  // events, states, switches, banks
void LoadBank(Asset<SoundBank>);
void UnloadBank(Asset<SoundBank>);
std::uint32_t Post(std::string_view event, Object&);  // playing id; 0 when nothing plays
void SetState(std::string_view group, std::string_view state);
void SetSwitch(std::string_view group, std::string_view state, Object&);
void SetParameter(std::string_view name, float);
float GetParameter(std::string_view name);  // 0 to 100
std::uint32_t IdOf(std::string_view name);
int PlayingIds(Object&, std::span<std::uint32_t>);
std::uint32_t EventOf(std::uint32_t playingId);
std::vector<std::string> TakeLog();  // tests: what was posted and set since the last call
}  // namespace Sound

}  // namespace engine
