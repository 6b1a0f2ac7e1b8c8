/*
 * Checks WWiseManager and AudioManager, which live on one sound object and have to agree.
 * WWiseManager passes events and volumes to engine::Sound, whose log and parameters the tests
 * read; AudioManager plays clips through audio sources in its containers. A song asked of
 * AudioManager also sets the current music of WWiseManager, and a switch thrown on one reaches the
 * other. StartSound comes first in a test, since it opens the object that carries the managers.
 */
#include <gmock/gmock.h>

#include "client/ui/sound/audio_manager.h"
#include "client/ui/sound/sound_manager.h"
#include "sim/schema/sound_events.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kSound[] = R"(<object name="Go" template="ui/Button"/>)";

WWiseManager& StartSound(ToolkitScene& scene) {
  scene.OpenObject("sounds/Sound");
  WWiseManager::Instance()->LoadMenuBank();
  return *WWiseManager::Instance();
}

TEST(Sound, MusicPlaysFromTheStartAndTheMenuBeginsWithItsOwnSong) {
  ToolkitScene scene(kSound);
  WWiseManager& sound = StartSound(scene);
  EXPECT_TRUE(sound.IsEventPlayingOnGameObject("Music"));
  AudioManager::Instance()->PlayMusicEvent("menu");
  EXPECT_EQ(sound.CurrentMusic(), "ClassicBattle");
  // Empties the log, so that the next reading holds the sound of the tap and nothing from the
  // music before it.
  engine::Sound::TakeLog();
  scene.Tap("Go");
  EXPECT_THAT(engine::Sound::TakeLog(), testing::ElementsAre("PlayUINavButton"));
  EXPECT_THAT(scene.TakeWarnings(), testing::IsEmpty());
}

TEST(Sound, ASwitchOfEitherManagerSilencesBoth) {
  ToolkitScene scene;
  WWiseManager& sound = StartSound(scene);
  AudioManager& audio = *AudioManager::Instance();
  sound.SetSfxEnabled(false);
  EXPECT_EQ(engine::Sound::GetParameter("SfxVolume"), 0);
  EXPECT_EQ(engine::Sound::GetParameter("MusicVolume"), 100);
  // The two scales differ: silence is 0 for engine::Sound and -80 for the mixer.
  EXPECT_EQ(audio.mainAudioMixer->GetFloat("SfxVolume"), -80);
  audio.SetIsMusicEnabled(false);
  EXPECT_EQ(engine::Sound::GetParameter("MusicVolume"), 0);
}

TEST(Sound, TheCrowdTakesSidesUntilTheMatchIsLeft) {
  ToolkitScene scene;
  WWiseManager& sound = StartSound(scene);
  auto volumeAfter = [&](CrowdEvents what, int team) {
    EventAddCrowdVolume event;
    event.event = what;
    event.teamIdx = team;
    sound.SetDefaultCrowdVolume();
    EventAddCrowdVolume::OnRaised.Raise(event);
    return sound.GetCrowdVolume();
  };
  sound.OnMatchSceneInitialized();
  // A second start without an exit must not listen twice. The volume begins at 25 and a touchdown
  // of team 0 adds 25, which gives 50; heard twice, it would give 75.
  sound.OnMatchSceneInitialized();  // a rematch
  EXPECT_EQ(volumeAfter(CrowdEvents::Touchdown, 0), 50);
  EXPECT_EQ(volumeAfter(CrowdEvents::Touchdown, 1), 0);
  sound.SetCrowdModifier(2);
  EXPECT_EQ(volumeAfter(CrowdEvents::Tackle, 0), 60);
  sound.OnMatchExited();
  EXPECT_EQ(volumeAfter(CrowdEvents::Touchdown, 0), 25);
}

TEST(Sound, InterruptedFadesLeaveOneSongAndSourcesAreUsedAgain) {
  ToolkitScene scene;
  AudioManager& audio = *StartSound(scene).GetObject().Get<AudioManager>();
  audio.OnPlayMusicEvent.Clear();
  audio.musicCollection = std::make_shared<AudioEventsCollection>();
  for (const char* name : {"A", "B", "C"}) {
    audio.musicCollection->events.push_back(std::make_shared<engine::AudioClip>(name, 1, nullptr));
  }
  auto heardAfter = [&](double seconds) {
    scene.Wait(seconds);
    std::string heard;
    for (auto* source : audio.musicContainer->GetAll<engine::AudioSource>()) {
      if (source->Playing()) heard += source->clip->name;
    }
    return heard;
  };
  // A fade takes 1 second and the next song comes after 0.5, so B and C interrupt a fade that is
  // still running.
  for (const char* name : {"A", "B", "C"}) {
    audio.PlayMusicEvent(name, 1);
    scene.Wait(0.5);
  }
  EXPECT_EQ(heardAfter(1), "C");
  audio.StopMusic(2);
  scene.Wait(1);
  // The stop would end 2 seconds after its call, and this song begins halfway. The check falls
  // later than that end, so a stop that still ran would have silenced C.
  audio.PlayMusicEvent("C");
  EXPECT_EQ(heardAfter(2), "C");
  EXPECT_EQ(audio.musicContainer->GetAll<engine::AudioSource>().size(), 2u);
}

TEST(Sound, EffectsGoToTheGroupOfTheirNameAndOneAmbienceReplacesAnother) {
  ToolkitScene scene;
  AudioManager& audio = *StartSound(scene).GetObject().Get<AudioManager>();
  audio.sfxsCollection = audio.ambienceCollection = std::make_shared<AudioEventsCollection>();
  // The names differ in case alone: the lower one goes to Interface, the upper one to Gameplay,
  // and the clip found must match the case too.
  for (const char* name : {"sfx_ui_tap", "SFX_UI_TAP"}) {
    audio.sfxsCollection->events.push_back(std::make_shared<engine::AudioClip>(name, 1, nullptr));
  }
  auto& player = scene.root.Add<SfxEventPlayer>();
  for (const auto& [name, group] : {std::pair("sfx_ui_tap", "Interface"), {"SFX_UI_TAP", "Gameplay"}}) {
    player.eventName = name;
    player.Play();
    audio.PlayAmbienceEvent(name);
    EXPECT_EQ(audio.sfxsContainer->Get<engine::AudioSource>()->output.name, group);
    scene.Wait(1.5);
    ASSERT_EQ(audio.ambienceContainer->GetAll<engine::AudioSource>().size(), 1u);
    EXPECT_TRUE(audio.ambienceContainer->Get<engine::AudioSource>()->Playing());
    EXPECT_EQ(audio.ambienceContainer->Get<engine::AudioSource>()->clip->name, name);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
