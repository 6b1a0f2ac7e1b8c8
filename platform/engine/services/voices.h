#pragma once
// Everything that sounds now, on the loudspeakers or, without sound, for its length only. For the engine's own use.

#include <functional>
#include <memory>

#include "platform/engine/services/audio_clip.h"

struct Mix_Chunk;

namespace engine {

class Voice {
 public:
  // The volume is asked in every frame.
  Voice(Asset<AudioClip> clip, bool loop, std::function<float()> volume, float fadeIn = 0);
  ~Voice();
  Voice(const Voice&) = delete;

  const Asset<AudioClip>& Clip() const { return m_clip; }
  float Level() const { return m_fade * m_volume(); }
  bool HasEnded() const { return m_isEnding ? m_fade <= 0 : !m_loop && HasPlayed(); }
  void FadeOut(float seconds);  // and end
  void Advance(float seconds);

 private:
  void Start();
  bool IsOnItsChannel() const;
  bool HasPlayed() const;

  Asset<AudioClip> m_clip;
  std::function<float()> m_volume;
  bool m_loop, m_isEnding = false;
  float m_played = 0, m_fade, m_fadeSpeed;
  Mix_Chunk* m_chunk = nullptr;
  int m_channel = -1;  // of the loudspeakers; none when it is not heard
};

namespace Loudspeakers {
void Open();
void OpenForDecoding();
void Close();
}  // namespace Loudspeakers

}  // namespace engine
