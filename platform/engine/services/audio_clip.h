#pragma once
// A sound, decoded from a file or made from notes when it is first heard.

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/fields.h"

namespace engine {

class AudioClip {
 public:
  static constexpr int kRate = 44100;
  using Samples = std::vector<std::int16_t>;  // left and right in turn

  AudioClip(std::string name, float length, std::function<Samples()> make)
      : name(std::move(name)), m_length(length), m_make(std::move(make)) {}

  std::string name;
  float Length() const { return m_length; }
  const Samples& GetSamples() const;  // any thread
  bool IsMade() const { return m_isMade; }

 private:
  float m_length;
  mutable std::function<Samples()> m_make;
  mutable std::once_flag m_once;
  mutable std::atomic<bool> m_isMade = false;
  mutable Samples m_samples;
};

// "A5:0.03 C4+E4+G4:0.5 -:0.1": names that sound together, and how long, 1 when it is not said; "-" rests. What stands
// in "( … )x4" sounds four times.
struct Notes {
  struct Note {
    std::vector<float> pitches;  // per second
    float seconds = 0;
  };
  std::vector<Note> notes;
  float Length() const;
  void Stretch(float factor);
};
bool FromText(std::string_view text, Notes& notes);

// One voice of a made sound.
struct Tune {
  enum class Wave { sine, triangle, square, saw, noise };  // as files write them
  Wave wave = Wave::sine;
  Notes notes;
  float release = 0.01f;  // seconds at the end of each note in which it fades
  float volume = 1;
  RECORD(wave, notes, release, volume)
};
Asset<AudioClip> MakeClip(std::string name, std::vector<Tune> tunes);

}  // namespace engine
