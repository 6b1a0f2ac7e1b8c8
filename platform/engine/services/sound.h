#pragma once
// Sound events with their banks, and plain sources on the same mixer.

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/services/sound_bank.h"

namespace engine {

class Voice;

// <AudioMixer> <group name="Music" parameter="MusicVolume"/> … </AudioMixer>
class AudioMixer : public DataAsset {
 public:
  struct Group {
    std::string name, parameter;
    RECORD(name, parameter)
  };
  void Describe(Fields& fields) override { fields("group", groups); }

  void SetFloat(std::string_view parameter, float decibels);  // 0 full, -80 silent
  float GetFloat(std::string_view parameter) const;
  bool HasGroup(std::string_view name) const;
  float Level(std::string_view group) const;  // 0 to 1, and above

  std::vector<Group> groups;

 private:
  std::map<std::string, float, std::less<>> m_decibels;
  static const bool s_known;
};

struct MixerGroup {
  Asset<AudioMixer> mixer;  // none: full volume
  std::string name;
  RECORD(mixer, name)
};

class AudioSource : public Component {
  DECLARE_FIELDS();

 public:
  AudioSource();
  ~AudioSource() override;

  Asset<AudioClip> clip;
  float volume = 1, spatialBlend = 0;  // the second is stored only
  bool loop = false, playOnWake = false;
  MixerGroup output;

  void Play();  // from the beginning
  void Stop();
  bool Playing() const;

 private:
  void OnEnable() override;
  void OnDisable() override { Stop(); }
  std::shared_ptr<Voice> m_voice;
};

// Unknown names are logged once and change nothing.
namespace Sound {

void LoadBank(Asset<SoundBank> bank);
void UnloadBank(Asset<SoundBank> bank);  // what of it plays goes on, and can still be stopped

std::uint32_t Post(std::string_view event, Object& object);  // playing id; 0 when nothing plays
void SetState(std::string_view group, std::string_view state);
void SetSwitch(std::string_view group, std::string_view state, Object& object);
void SetParameter(std::string_view name, float value);  // 0 to 100
float GetParameter(std::string_view name);

std::uint32_t IdOf(std::string_view name);
int PlayingIds(Object& object, std::span<std::uint32_t> ids);  // how many were written
std::uint32_t EventOf(std::uint32_t playingId);                // as IdOf(event)

// Without sound: "PlayMusic", "MusicState=Menu", "CrowdVolume=25" … since the last call.
std::vector<std::string> TakeLog();

}  // namespace Sound
}  // namespace engine
