#include "platform/engine/services/voices.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>

#include "platform/base/main_queue.h"
#include "platform/engine/core/frame.h"

namespace engine {
namespace {

constexpr int kChannels = 64;
constexpr float kMadeAtOnce = 1;  // seconds; longer clips are heard as soon as a worker has made them
bool g_isHeard = false;

bool OpenMixer() {
  if (SDL_WasInit(SDL_INIT_AUDIO)) return true;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  if (Mix_OpenAudioDevice(AudioClip::kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0) return true;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return false;
}

}  // namespace

void Loudspeakers::Open() {
  g_isHeard = OpenMixer();
  if (g_isHeard) {
    Mix_AllocateChannels(kChannels);
  } else {
    Log(LogKind::Warning, std::string("There is no sound: ") + SDL_GetError());
  }
}

// The decoder needs an open device, also where nothing is to be heard.
void Loudspeakers::OpenForDecoding() {
  if (SDL_WasInit(SDL_INIT_AUDIO)) return;
  SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  OpenMixer();
  SDL_ResetHint(SDL_HINT_AUDIODRIVER);
}

void Loudspeakers::Close() {
  g_isHeard = false;
  if (!SDL_WasInit(SDL_INIT_AUDIO)) return;
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

Voice::Voice(Asset<AudioClip> clip, bool loop, std::function<float()> volume, float fadeIn)
    : m_clip(std::move(clip)),
      m_volume(std::move(volume)),
      m_loop(loop),
      m_fade(fadeIn > 0 ? 0.0f : 1.0f),
      m_fadeSpeed(fadeIn > 0 ? 1 / fadeIn : 0) {
  if (!g_isHeard) return;
  if (m_clip->Length() <= kMadeAtOnce) {
    m_clip->GetSamples();
  } else if (!m_clip->IsMade()) {
    Detach(base::MainQueue::Worker([made = m_clip] { (void)made->GetSamples(); }));
  }
  Advance(0);
}

void Voice::Start() {
  const AudioClip::Samples& samples = m_clip->GetSamples();
  auto* bytes = reinterpret_cast<Uint8*>(const_cast<std::int16_t*>(samples.data()));
  m_chunk = Mix_QuickLoad_RAW(bytes, static_cast<Uint32>(samples.size() * sizeof(std::int16_t)));
  Mix_VolumeChunk(m_chunk, 0);  // silent until the channel has its volume
  m_channel = Mix_PlayChannel(-1, m_chunk, m_loop ? -1 : 0);
}

bool Voice::IsOnItsChannel() const { return m_channel >= 0 && Mix_GetChunk(m_channel) == m_chunk; }

// The loudspeakers take their sound in blocks and are behind the game's clock, so they are asked for what they play.
bool Voice::HasPlayed() const {
  if (m_channel >= 0) return !IsOnItsChannel() || !Mix_Playing(m_channel);
  return m_played >= m_clip->Length();
}

// Ends what still plays of it, and nothing else: the channel may have another voice by now.
Voice::~Voice() {
  if (m_chunk) Mix_FreeChunk(m_chunk);
}

void Voice::FadeOut(float seconds) {
  if (m_isEnding) return;
  m_isEnding = true;
  if (seconds <= 0) m_fade = 0;
  m_fadeSpeed = seconds > 0 ? -1 / seconds : 0;
}

void Voice::Advance(float seconds) {
  m_fade = std::clamp(m_fade + m_fadeSpeed * seconds, 0.0f, 1.0f);
  if (g_isHeard && !m_chunk) {
    if (!m_clip->IsMade()) return;
    Start();
  }
  m_played += seconds;
  if (IsOnItsChannel()) {
    Mix_Volume(m_channel, static_cast<int>(std::clamp(Level(), 0.0f, 1.0f) * MIX_MAX_VOLUME + 0.5f));
    Mix_VolumeChunk(m_chunk, MIX_MAX_VOLUME);
  }
}

}  // namespace engine
