#pragma once
// The game's music and sounds: it loads the banks, posts events by name, and makes the match heard. The names of the
// enumerators here are those of the sound content.

#include <map>

#include "client/app/core/singleton.h"
#include "client/ui/sound/music_rotator.h"
#include "platform/engine/services/sound_bank.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

struct EventAddCrowdVolume;
struct EventPlayCard;

class WWiseManager : public MonoSingleton<WWiseManager> {
  DECLARE_FIELDS();

 public:
  enum class Songs { BestOfBest = 1, BestOfBestQuiet, ClassicBattle, MenOfMettle, Rampage, Roundup, None };
  enum class GameplaySongs { Rampage = 1, Roundup, ClassicBattle };
  enum class UiSounds {
    UINavButton,
    ScreenTransitionStartMatch,
    UICancel,
    UICardNumberButton,
    UICardSelect,
    UIDefenseButton,
    UIOffenseButton,
    UIPurchaseItem,
    UINEnoughEnergy,
    UIPlayButton,
    EnergyBarFull,
    None,
  };
  enum class SoundsChestSequence {
    PlayChestCoinReward,
    PlayChestDrop,
    PlayChestGemsReward,
    PlayChestOpen,
    PlayChestPlayerReward,
    PlayChestRatlleLoop,
    PlayChestShakeAndOpenRewardOneShot,
    StopChestRatlleLloop,
  };
  enum class SoundsPlayerLevelUp {
    PlayPlayerLevelUpFirstChord,
    PlayPlayerLevelUpGreenCardAppear,
    PlayPlayerLevelUpGreenCardAppearFinal,
    PlayPlayerLevelUpLastChord,
    PlayPlayerLevelUpMainSting,
  };
  enum class SoundsProfileLevelUp {
    PlayProfileLevelUpGreenCardAppear,
    PlayProfileLevelUpGreenCardAppearFinal,
    PlayProfileLevelUpMainSting,
  };

  // For whoever does not care whether there is a manager: an event's name, a UI sound, a stinger, a voice-over, or a
  // value of one of the three lists above.
  template <class Sound>
  static void Play(Sound sound) {
    WWiseManager* manager = Instance();
    if (!manager) return;
    if constexpr (std::is_same_v<Sound, UiSounds>) {
      manager->PlayUiSound(sound);
    } else if constexpr (std::is_same_v<Sound, Stingers>) {
      manager->PlayStinger(sound);
    } else if constexpr (std::is_same_v<Sound, VOContainers>) {
      manager->PlayVo(sound);
    } else if constexpr (std::is_enum_v<Sound>) {
      manager->PlaySound(base::NameOf(sound));
    } else {
      manager->PlaySound(sound);
    }
  }

  void PlaySound(std::string_view sound);
  void PlayUiSound(UiSounds sound);
  void PlayStinger(Stingers stinger);
  void PlayVo(VOContainers container);
  bool IsEventPlayingOnGameObject(std::string_view eventName) const;  // without its "Play"
  static bool IsEventPlayingOnGameObject(std::string_view eventName, Object& object);

  void LoadMenuBank();
  void LoadGameplayBank();

  bool MusicEnabled() const;
  void SetMusicEnabled(bool enabled);
  bool SfxEnabled() const;
  void SetSfxEnabled(bool enabled);
  void UpdateWithCurrentValues();

  // States: "Loading", "Menu", "Matching", "Gameplay", "RewardsBigWin", "RewardsWin", "RewardsLoose".
  void PlayMusic(std::string_view sound, std::string_view state);
  void SetState(std::string_view state);
  void StopMusicRotator() { m_musicRotator->StopTimer(); }
  const std::string& CurrentMusic() const { return m_currentMusic; }
  static std::vector<std::string> MusicName();  // the menu's songs and "None", for a developer to pick from
  static std::string RandomSong();
  static std::string RandomGameplaySong();

  // The match is heard from the start of its scene until it is left.
  void OnMatchSceneInitialized();
  void OnMatchExited() { m_matchSounds.clear(); }
  void PlayCheerWithCurrentStadium(CheerSystem cheerSize);  // nothing without a stadium
  void CleanDictionary() { m_VOVs.clear(); }                // every archetype is announced again

  void SetDefaultCrowdVolume();
  float GetCrowdVolume() const;  // 0 to 100
  static float GetCrowdValue(CrowdEvents event);
  int CrowdModifier() const { return m_crowdModifier; }
  void SetCrowdModifier(int modifier) { m_crowdModifier = modifier; }
  float LastNumberAdded() const { return m_lastNumberAdded; }
  const std::string& LastEventTriggered() const { return m_lastEventTriggered; }
  bool showDebugCrowd = false;

 private:
  void OnStart() override;
  void OnSingletonDestroy() override;
  Routine FollowAppCore();
  void OnAudioManagerMusicEvent();
  void OnPlayCard(const EventPlayCard& event);
  void AnnounceArchetype(const std::string& archetype);
  void AddCrowdVolume(const EventAddCrowdVolume& event);

  engine::Asset<engine::SoundBank> m_loadOnStartBank, m_mainMenuBank, m_gameplayBank, m_musicBank;
  std::string m_musicVolume = "MusicVolume", m_sfxVolume = "SfxVolume", m_crowdVolume = "CrowdVolume",
              m_vOVolume = "VoVolume", m_ambVolume = "AmbienceVolume";
  int m_crowdModifier = 1, m_defaultCrowdVolume = 25;
  float m_defaultVOVChanceIncrease = 20;
  Ref<ZarnMusicRotator> m_musicRotator;

  std::map<std::string, float> m_VOVs;  // by archetype: the chance in percent that it is announced again
  bool m_firstSongPLayed = false;
  std::string m_currentMusic, m_lastEventTriggered;
  float m_lastNumberAdded = 0;
  std::vector<base::Subscription> m_matchSounds;
};

// In the stadium that is on the screen.
class WWiseStadiumObject : public MonoSingleton<WWiseStadiumObject> {
  DECLARE_FIELDS();

 public:
  CheerSystem stadiumCheerSize = CheerSystem::Large;
};

}  // namespace Kalvon::ZarnVorda
