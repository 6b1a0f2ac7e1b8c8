#pragma once
// Plays plain clips: music with cross-fades, effects and ambience. In the game the sound manager takes the music
// requests over, through OnPlayMusicEvent.

#include "client/app/core/singleton.h"
#include "client/ui/sound/audio_pool.h"

namespace Kalvon::ZarnVorda {

class AudioManager : public MonoSingleton<AudioManager> {
  DECLARE_FIELDS();

 public:
  void PlayMusicEvent(const std::string& eventName, float fadeTime = -1);  // -1: the default time
  void StopMusic(float fadeOutTime);
  bool IsDoingMusicCrossFade() const { return m_musicFade.Running(); }
  void StopAllCrossFadeOperations();  // what was on its way out stops at once

  void PlayUIEvent(const std::string& eventName) { PlaySfx(eventName, uiSfxGroup); }
  void PlayGameplayEvent(const std::string& eventName) { PlaySfx(eventName, gameplaySfxGroup); }
  void PlaySfx(const std::string& eventName, const std::string& mixerGroup);

  void PlayAmbienceEvent(const std::string& eventName) { PlayAmbience(eventName, ambienceGroup); }
  void PlayAmbience(const std::string& eventName, const std::string& mixerGroup);  // in place of the former one
  void StopAmbienceEvent() { m_ambiencePool.ReturnAllBut(nullptr); }

  bool IsMusicEnabled() const;
  void SetIsMusicEnabled(bool enabled);
  bool IsSfxEnabled() const;
  void SetIsSfxEnabled(bool enabled);

  Event<const std::string&> OnPlayMusicEvent, OnPlayAmbienceEvent;  // whoever listens plays instead

  engine::Asset<engine::AudioMixer> mainAudioMixer;
  std::string musicGroup = "Music", uiSfxGroup = "Interface", gameplaySfxGroup = "Gameplay", ambienceGroup = "Ambience";
  engine::Asset<AudioEventsCollection> musicCollection, sfxsCollection, ambienceCollection;
  float defaultMusicCrossfadeTime = 0.1f;
  Ref<Object> musicContainer, sfxsContainer, ambienceContainer;

 private:
  void OnSingletonAwake() override;
  void ApplySettings();
  Routine CrossFade(Ref<engine::AudioSource> from, Ref<engine::AudioSource> to, float fadeTime);

  std::string m_sfxVolumeParam = "SfxVolume", m_ambienceVolumeParam = "AmbienceVolume",
              m_musicVolumeParam = "MusicVolume";
  AudioPoolManager m_musicPool, m_sfxsPool, m_ambiencePool;
  Ref<engine::AudioSource> m_currentMusic;  // none as soon as it is being stopped
  engine::RoutineHandle m_musicFade;
};

class MusicEventPlayer : public Component {
  DECLARE_FIELDS();

 public:
  void Play();

  std::string eventName;
  bool isAmbiance = false, playOnStart = false;

 private:
  void OnStart() override;
};

// Names that begin with "sfx_ui" are sounds of the interface.
class SfxEventPlayer : public Component {
  DECLARE_FIELDS();

 public:
  void Play();

  std::string eventName;
  bool playOnStart = false;

 private:
  void OnStart() override;
};

}  // namespace Kalvon::ZarnVorda
