/*
 * Reads tunes written as text and renders them to 16-bit stereo samples. FromText turns words into
 * notes with pitches in hertz, and MakeClip wraps the tunes in a clip whose length is known at
 * once, while the samples wait for the first GetSamples. Render then lets Play add each tune to
 * one buffer, with a fresh Oscillator for each pitch of a note, and bends the sum into range.
 */
#include "platform/engine/services/audio_clip.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kAttack = 0.004f;  // seconds; without it every note would begin with a crack

// "A4" is 440, "C#5" and "Eb3" are read too.
std::optional<float> PitchOf(std::string_view name) {
  // A letter's index is its number of semitones above C, so A is 9. "Eb3" gives step 3, and 440 *
  // 2^(-6/12 - 1) is about 155.6. The blanks keep the gaps and would be found as well, hence the
  // test for ' '.
  constexpr std::string_view letters = "C D EF G A B";
  std::size_t tone = name.empty() ? letters.npos : letters.find(name[0]);
  if (tone == letters.npos || name[0] == ' ') return std::nullopt;
  int step = static_cast<int>(tone);
  name.remove_prefix(1);
  if (name.starts_with('#')) ++step;
  if (name.starts_with('b')) --step;
  if (name.starts_with('#') || name.starts_with('b')) name.remove_prefix(1);
  double octave = 0;
  if (!FromText(name, octave)) return std::nullopt;
  return 440 * std::exp2((static_cast<float>(step - 9) / 12) + static_cast<float>(octave) - 4);
}

// What a jump would add above the hearing's range is rounded off around it.
float SmoothedJump(float phase, float step) {
  // Changes just the sample on either side of a jump. With a step of 0.01, phase 0.005 gives -0.25
  // and phase 0.995 gives 0.25.
  if (phase < step) return -(1 - phase / step) * (1 - phase / step);
  if (phase > 1 - step) return (1 - (1 - phase) / step) * (1 - (1 - phase) / step);
  return 0;
}

class Oscillator {
 public:
  Oscillator(Tune::Wave wave, float pitch) : m_wave(wave), m_step(pitch / AudioClip::kRate) {}

  float Next() {
    m_phase += m_step;
    // One subtraction is enough while the pitch is below the sampling rate.
    if (m_phase >= 1) m_phase -= 1;
    switch (m_wave) {
      case Tune::Wave::sine:
        return std::sin(2 * std::numbers::pi_v<float> * m_phase);
      case Tune::Wave::triangle:
        return 4 * std::abs(m_phase - 0.5f) - 1;
      case Tune::Wave::saw:
        return 2 * m_phase - 1 - SmoothedJump(m_phase, m_step);
      case Tune::Wave::square: {
        // A square jumps up at phase 0 and down at 0.5. Shifting the phase by half brings the
        // second edge to 0, where it is smoothed with the opposite sign.
        float half = m_phase < 0.5f ? m_phase + 0.5f : m_phase - 0.5f;
        return (m_phase < 0.5f ? 1.0f : -1.0f) + SmoothedJump(m_phase, m_step) - SmoothedJump(half, m_step);
      }
      default: {  // darker the lower the pitch
        // The unsigned product is meant to wrap. The start value is fixed, so the same tune gives
        // the same noise each time.
        m_random = m_random * 1664525 + 1013904223;
        float white = static_cast<float>(m_random >> 8) / (1 << 23) - 1;
        // A low-pass: at 441 per second the step is 0.01 and each sample moves 8 % towards the new
        // random value. Dividing by the root of the share makes up for the loudness this takes
        // away.
        float share = std::min(1.0f, 8 * m_step);
        m_noise += (white - m_noise) * share;
        return 0.5f * m_noise / std::sqrt(share);
      }
    }
  }

 private:
  Tune::Wave m_wave;
  float m_step, m_phase = 0, m_noise = 0;
  std::uint32_t m_random = 1;
};

void Play(const Tune& tune, std::vector<float>& sound) {
  double begin = 0;
  for (const Notes::Note& note : tune.notes.notes) {
    // Taken from the running total in seconds, so the rounding to whole samples does not add up
    // from note to note.
    auto first = static_cast<std::size_t>(begin * AudioClip::kRate);
    begin += static_cast<double>(note.seconds);
    // The buffer's length comes from a sum in float, which can fall short of this one in double.
    std::size_t last = std::min(sound.size(), static_cast<std::size_t>(begin * AudioClip::kRate));
    float release = std::clamp(tune.release, 0.001f, note.seconds);
    // Four pitches get half the volume each. A rest has none, and the 1 keeps the divisor from
    // being zero.
    float loudness = tune.volume / std::sqrt(static_cast<float>(std::max<std::size_t>(1, note.pitches.size())));
    for (float pitch : note.pitches) {
      Oscillator oscillator(tune.wave, pitch);
      for (std::size_t i = first; i < last; ++i) {
        float at = static_cast<float>(i - first) / AudioClip::kRate;
        // The smallest of the three wins: a rise from 0, the full level, then a fall to 0 at the
        // note's end.
        float envelope = std::min({1.0f, at / kAttack, (note.seconds - at) / release});
        sound[i] += oscillator.Next() * loudness * envelope;
      }
    }
  }
}

AudioClip::Samples Render(const std::vector<Tune>& tunes, float length) {
  std::vector<float> sound(static_cast<std::size_t>(length * AudioClip::kRate));
  for (const Tune& tune : tunes) Play(tune, sound);
  AudioClip::Samples samples;
  samples.reserve(sound.size() * 2);
  // The bend stays within 1 either way, so the cast cannot overflow; a lone value of 1 becomes
  // about 14800.
  for (float value : sound) {
    // Half of the range is free for sounds that meet; what goes beyond is bent, not cut.
    auto sample = static_cast<std::int16_t>(32000 * std::tanh(value * 0.5f));
    samples.insert(samples.end(), 2, sample);
  }
  return samples;
}

}  // namespace

const AudioClip::Samples& AudioClip::GetSamples() const {
  // Threads that come during the rendering wait for it here. Moving the maker out frees its tunes
  // once it has run.
  std::call_once(m_once, [this] {
    m_samples = std::exchange(m_make, nullptr)();
    m_isMade = true;
  });
  return m_samples;
}

float Notes::Length() const {
  float length = 0;
  for (const Note& note : notes) length += note.seconds;
  return length;
}

void Notes::Stretch(float factor) {
  for (Note& note : notes) note.seconds *= factor;
}

// Brackets are words of their own, set off by blanks. On failure the notes read so far stay in the
// result.
bool FromText(std::string_view text, Notes& notes) {
  notes.notes.clear();
  std::vector<std::size_t> groups;  // where each open one begins
  for (std::string_view word : base::Split(text, ' ')) {
    if (word.empty()) continue;
    if (word == "(") {
      groups.push_back(notes.notes.size());
      continue;
    }
    if (word.starts_with(")x")) {
      long long times = 0;
      if (groups.empty() || !FromText(word.substr(2), times) || times < 1) return false;
      // A copy, because inserting may move the vector's storage. The first round is already in
      // place, so "( A4 B4 )x3" adds two more for six notes. Groups can nest, as the innermost
      // open one closes first.
      const std::vector<Notes::Note> group(notes.notes.begin() + static_cast<std::ptrdiff_t>(groups.back()),
                                           notes.notes.end());
      groups.pop_back();
      while (--times > 0) notes.notes.insert(notes.notes.end(), group.begin(), group.end());
      continue;
    }
    std::size_t colon = word.find(':');
    double seconds = 1;
    if (colon != word.npos && (!FromText(word.substr(colon + 1), seconds) || seconds <= 0)) return false;
    Notes::Note note{{}, static_cast<float>(seconds)};
    for (std::string_view name : base::Split(word.substr(0, colon), '+')) {
      if (name == "-") continue;
      auto pitch = PitchOf(name);
      if (!pitch) return false;
      note.pitches.push_back(*pitch);
    }
    notes.notes.push_back(std::move(note));
  }
  return groups.empty();
}

// The longest tune sets the length; shorter ones leave silence behind them.
Asset<AudioClip> MakeClip(std::string name, std::vector<Tune> tunes) {
  float length = 0;
  for (const Tune& tune : tunes) length = std::max(length, tune.notes.Length());
  return std::make_shared<AudioClip>(std::move(name), length,
                                     [tunes = std::move(tunes), length] { return Render(tunes, length); });
}

}  // namespace engine
