/*
 * Turns event names into clips and plays them on sources from three pools, for music, effects and
 * ambience. One routine fades the old music out while it fades the new in; effects go back to
 * their pool when they fall silent; ambience loops until it is replaced or stopped. The on and off
 * settings change volumes in the mixer and stop no source. Two small components play an event by
 * name, at the start or on request.
 */
#include "client/ui/sound/audio_manager.h"

#include "client/ui/sound/sound_settings.h"

namespace Kalvon::ZarnVorda {
namespace {

// A missing collection is logged as an error, a missing clip as a warning, and both give null. The
// last two arguments only word the log.
engine::Asset<engine::AudioClip> ClipToPlay(const engine::Asset<AudioEventsCollection>& collection,
                                            const std::string& name, std::string_view withoutCollection,
                                            std::string_view withoutClip) {
  if (!collection) {
    Logger::LogError("Unable to {} [{}]: events collection asset is null", withoutCollection, name);
    return nullptr;
  }
  auto clip = collection->TryGetClip(name);
  if (!clip) {
    Logger::LogWarning("Unable to play {} Event [{}]. Event not found in event's collection [{}]", withoutClip, name,
                       collection->name);
  }
  return clip;
}

}  // namespace

DEFINE_FIELDS(AudioManager, MonoSingleton, m_sfxVolumeParam, m_ambienceVolumeParam, m_musicVolumeParam, mainAudioMixer,
              musicGroup, uiSfxGroup, gameplaySfxGroup, ambienceGroup, musicCollection, sfxsCollection,
              ambienceCollection, defaultMusicCrossfadeTime, musicContainer, sfxsContainer, ambienceContainer);

void AudioManager::OnSingletonAwake() {
  ApplySettings();
  AudioSettings::Changed().Add(*this, [this] { ApplySettings(); });
  // Each pool needs a container of its own, since ReturnAllBut stops every source on that object
  // except the spared one.
  m_musicPool.Initialize(musicContainer, 1, {mainAudioMixer, musicGroup}, true);
  // No default group here: PlaySfx sets one for each sound.
  m_sfxsPool.Initialize(sfxsContainer, 1, {}, true);
  m_ambiencePool.Initialize(ambienceContainer, 1, {mainAudioMixer, ambienceGroup}, true);
}

void AudioManager::ApplySettings() {
  if (!mainAudioMixer) return;
  constexpr float kSilent = -80;
  mainAudioMixer->SetFloat(m_sfxVolumeParam, IsSfxEnabled() ? 0 : kSilent);
  // Ambience has no switch of its own and follows that of the effects.
  mainAudioMixer->SetFloat(m_ambienceVolumeParam, IsSfxEnabled() ? 0 : kSilent);
  mainAudioMixer->SetFloat(m_musicVolumeParam, IsMusicEnabled() ? 0 : kSilent);
}

bool AudioManager::IsMusicEnabled() const { return AudioSettings::MusicEnabled(); }
bool AudioManager::IsSfxEnabled() const { return AudioSettings::SfxEnabled(); }

void AudioManager::SetIsMusicEnabled(bool enabled) {
  // Writes only the setting; the mixer is set in ApplySettings, which listens for changes. Without
  // a mixer the setting stays as it was.
  if (mainAudioMixer) AudioSettings::SetMusicEnabled(enabled);
}

void AudioManager::SetIsSfxEnabled(bool enabled) {
  if (mainAudioMixer) AudioSettings::SetSfxEnabled(enabled);
}

void AudioManager::PlayMusicEvent(const std::string& eventName, float fadeTime) {
  // A listener takes the request over whole: no clip is looked up here, and the fade time is not
  // passed on.
  if (!OnPlayMusicEvent.Empty()) return OnPlayMusicEvent.Raise(eventName);
  // An empty name asks for silence, and leaving here avoids the warning about an unknown clip. An
  // unknown name stops the music as well, but with that warning.
  if (musicCollection && eventName.empty()) return StopMusic(fadeTime);
  const auto clip = ClipToPlay(musicCollection, eventName, "play music event", "music");
  if (!clip) return StopMusic(fadeTime);
  // During a fade-out there is no current music, so the same clip can be started again.
  if (m_currentMusic && m_currentMusic->clip->name == clip->name) {
    return Logger::Log("Trying to play same music clip doesnt have any effect.");
  }
  if (IsDoingMusicCrossFade()) {
    Logger::LogWarning("AudioManager is already doing a crossfade. Aborting");
    // The current source is spared and fades out from the volume it has reached. This comes before
    // GetNextFree, so a source freed here can be used again.
    StopAllCrossFadeOperations();
  }
  engine::AudioSource& source = m_musicPool.GetNextFree();
  source.clip = clip;
  source.volume = 0;
  source.loop = true;
  source.Play();
  // The exchange makes the new source current and hands the old one to the fade. A time of -1
  // means the default, and 0 switches in one step.
  m_musicFade = Run(
      CrossFade(std::exchange(m_currentMusic, source), source, fadeTime == -1 ? defaultMusicCrossfadeTime : fadeTime));
}

void AudioManager::StopMusic(float fadeOutTime) {
  // Has to come before the exchange, while m_currentMusic still names the source to spare;
  // otherwise the music would be cut off instead of faded. A second call during the fade finds no
  // current music and does cut it off.
  StopAllCrossFadeOperations();
  // Zero or less becomes 0.1, and so does the -1 that PlayMusicEvent passes on.
  m_musicFade = Run(CrossFade(std::exchange(m_currentMusic, nullptr), nullptr, fadeOutTime > 0 ? fadeOutTime : 0.1f));
}

void AudioManager::StopAllCrossFadeOperations() {
  // The routine stops first, or it would go on changing the volume of sources already back in the
  // pool.
  Stop(m_musicFade);
  m_musicPool.ReturnAllBut(m_currentMusic.Get());
}

// The time is that of the whole range: from half the volume it takes half as long.
Routine AudioManager::CrossFade(Ref<engine::AudioSource> from, Ref<engine::AudioSource> to, float fadeTime) {
  if (from && from->volume == 0) Logger::LogWarning("Unable to execute VolumeFade. AudioSource volume is already at");
  while (true) {
    // With a frame of 0.02 and a fade time of 0.1 the volume moves by 0.2, so a full fade takes
    // about five frames.
    const float change = fadeTime > 0 ? engine::Time().step / fadeTime : 1;
    // Each side is set to null when it is done, so the other can go on alone. The pool puts the
    // volume of the returned source back to 1.
    if (from && (from->volume -= change) <= 0) m_musicPool.ReturnToQueue(*std::exchange(from, nullptr));
    if (to && (to->volume += change) >= 1) std::exchange(to, nullptr)->volume = 1;
    if (!from && !to) co_return;
    co_await engine::NextFrame{};
  }
}

void AudioManager::PlaySfx(const std::string& eventName, const std::string& mixerGroup) {
  const auto clip = ClipToPlay(sfxsCollection, eventName, "play ui event", "UI");
  if (!clip) return;
  engine::AudioSource& source = m_sfxsPool.GetNextFree();
  // Set at each play, because the pool puts its default group back on return.
  source.output = {mainAudioMixer, mixerGroup};
  source.clip = clip;
  source.Play();
  m_sfxsPool.WaitAndReturnToQueue(*this, source);
}

void AudioManager::PlayAmbience(const std::string& eventName, const std::string& mixerGroup) {
  if (!OnPlayAmbienceEvent.Empty()) return OnPlayAmbienceEvent.Raise(eventName);
  const auto clip = ClipToPlay(ambienceCollection, eventName, "Ambience Event", "Ambience");
  if (!clip) return;
  // Only after the clip is found, so an unknown name leaves the old ambience playing.
  StopAmbienceEvent();
  engine::AudioSource& source = m_ambiencePool.GetNextFree();
  source.output = {mainAudioMixer, mixerGroup};
  source.clip = clip;
  source.loop = true;
  source.Play();
}

DEFINE_FIELDS(MusicEventPlayer, Component, eventName, isAmbiance, playOnStart, &MusicEventPlayer::Play);

void MusicEventPlayer::OnStart() {
  if (playOnStart) Play();
}

void MusicEventPlayer::Play() {
  if (AudioManager* audio = AudioManager::Instance()) {
    isAmbiance ? audio->PlayAmbienceEvent(eventName) : audio->PlayMusicEvent(eventName);
  }
}

DEFINE_FIELDS(SfxEventPlayer, Component, eventName, playOnStart, &SfxEventPlayer::Play);

void SfxEventPlayer::OnStart() {
  if (playOnStart) Play();
}

void SfxEventPlayer::Play() {
  AudioManager* audio = AudioManager::Instance();
  // A blank name is dropped here without a log entry.
  if (!audio || base::IsBlank(eventName)) return;
  // The case counts: "sfx_ui_tap" goes to the interface group, "SFX_UI_tap" to the gameplay one.
  eventName.starts_with("sfx_ui") ? audio->PlayUIEvent(eventName) : audio->PlayGameplayEvent(eventName);
}

}  // namespace Kalvon::ZarnVorda
