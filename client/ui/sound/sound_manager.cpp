/*
 * Turns game happenings into calls to the sound engine: it loads banks, posts events by name on
 * the manager's own object and sets music states, volume parameters and switches. At start it
 * applies the player's settings and begins the music, while a coroutine waits for the app core to
 * hook its reset and match signals. During a match the subscriptions in m_matchSounds route
 * simulation events to cheers, stingers, voice-overs and crowd volume. Enumerator names become
 * event or state names, so renaming one changes which sound is asked for.
 */
#include "client/ui/sound/sound_manager.h"

#include "client/app/core/app_core.h"
#include "client/ui/sound/audio_manager.h"
#include "client/ui/sound/sound_settings.h"
#include "game/match/quantum_match_controller.h"
#include "sdk/core/core.h"
#include "sim/host/card_template.h"
#include "sim/schema/match_flow_events.h"
#include "sim/schema/sound_events.h"

namespace Kalvon::ZarnVorda {
namespace {

// In the order of CrowdEvents.
constexpr float kCrowdValues[] = {0.5f, 10, 10, 10, 25, 2, 2, 5, 25, 10, 5, 25, 10, 10, 10};

// Without a core, or with a match controller of another type, the listener counts as team 0.
bool IsTeamOfListener(int teamIdx) {
  SDK::Core* core = SDK::Core::Instance();
  auto* match = core ? dynamic_cast<QuantumMatchController*>(core->MatchController()) : nullptr;
  return teamIdx == (match ? match->LocalPlayerIndex() : 0);
}

// Needs an enum that runs from 1 to last without gaps. For Songs::Roundup the arguments are 1 and
// 7, and 7 is None, so the pick relies on RandomInt leaving out its upper bound.
template <class Song>
std::string RandomSongUpTo(Song last) {
  return std::string(base::NameOf(static_cast<Song>(engine::RandomInt(1, static_cast<int>(last) + 1))));
}

}  // namespace

DEFINE_FIELDS(WWiseManager, MonoSingleton, m_loadOnStartBank, m_mainMenuBank, m_gameplayBank, m_musicBank,
              m_musicVolume, m_sfxVolume, m_crowdVolume, m_vOVolume, m_ambVolume, m_crowdModifier, m_defaultCrowdVolume,
              m_defaultVOVChanceIncrease, m_musicRotator);

void WWiseManager::OnStart() {
  if (AudioManager* audio = AudioManager::Instance()) {
    audio->OnPlayMusicEvent.Add(*this, [this](const std::string&) { OnAudioManagerMusicEvent(); });
  }
  engine::Sound::LoadBank(m_loadOnStartBank);
  engine::Sound::LoadBank(m_musicBank);
  UpdateWithCurrentValues();  // before the first sound
  // Later changes of either switch come in here; the call above covers the values already stored.
  AudioSettings::Changed().Add(*this, [this] { UpdateWithCurrentValues(); });
  // From here on the name is filled, which OnSingletonDestroy takes as the sign that there is
  // music to stop.
  m_currentMusic = RandomSong();
  SetState("Loading");
  PlaySound("PlayKalvonZarnSoundLogo");
  PlaySound("PlayMusic");
  // The app core may not exist yet, so hooking up to it can't be done directly here.
  Run(FollowAppCore());
}

// Looks once a frame until the core exists; the calls after the loop depend on that and need no
// null check.
Routine WWiseManager::FollowAppCore() {
  while (!UnityCore::HasInstance()) co_await engine::NextFrame{};
  UnityCore::Instance()->BeforeResetGame.Add(*this, [this] { engine::Destroy(GetObject()); });
  UnityCore::Instance()->OnMatchSceneInitialized.Add(*this, [this] { OnMatchSceneInitialized(); });
}

void WWiseManager::OnSingletonDestroy() {
  // While its bank is still there. A reset in a match would leave the crowd murmuring in the menu.
  if (!m_currentMusic.empty()) PlaySound("StopMusic");
  // The check takes the name without its "Play", while the event to post is written in full.
  if (IsEventPlayingOnGameObject("CrowdAmbient")) PlaySound("StopCrowdAmbient");
  for (const auto& bank : {m_musicBank, m_mainMenuBank, m_gameplayBank, m_loadOnStartBank}) {
    engine::Sound::UnloadBank(bank);
  }
}

// The startup bank goes last, after the banks that follow it have been asked for.
void WWiseManager::LoadMenuBank() {
  for (const auto& bank : {m_musicBank, m_mainMenuBank, m_gameplayBank}) engine::Sound::LoadBank(bank);
  engine::Sound::UnloadBank(m_loadOnStartBank);
}

// Puts the gameplay bank first in the loading order; LoadMenuBank then goes through the whole set
// and drops the startup bank.
void WWiseManager::LoadGameplayBank() {
  engine::Sound::LoadBank(m_gameplayBank);
  LoadMenuBank();
}

void WWiseManager::PlaySound(std::string_view sound) { engine::Sound::Post(sound, GetObject()); }

// UICancel posts "PlayUICancel"; None is a valid value that stays silent.
void WWiseManager::PlayUiSound(UiSounds sound) {
  if (sound != UiSounds::None) PlaySound(fmt::format("Play{}", base::NameOf(sound)));
}

void WWiseManager::PlayStinger(Stingers stinger) { PlaySound(fmt::format("Play{}Sting", base::NameOf(stinger))); }
// Voice-overs have an underscore after "Play", unlike UI sounds and stingers.
void WWiseManager::PlayVo(VOContainers container) { PlaySound(fmt::format("Play_{}", base::NameOf(container))); }

bool WWiseManager::IsEventPlayingOnGameObject(std::string_view eventName) const {
  return IsEventPlayingOnGameObject(fmt::format("Play{}", eventName), GetObject());
}

// Takes the full event name. The engine fills the buffer with ids of playing instances, at most
// 50, and first() trims it to the filled part; each instance is then traced back to its event for
// the comparison.
bool WWiseManager::IsEventPlayingOnGameObject(std::string_view eventName, Object& object) {
  std::array<std::uint32_t, 50> ids;
  const auto playing = std::span(ids).first(engine::Sound::PlayingIds(object, ids));
  return std::ranges::count(playing, engine::Sound::IdOf(eventName), engine::Sound::EventOf) > 0;
}

bool WWiseManager::MusicEnabled() const { return AudioSettings::MusicEnabled(); }
void WWiseManager::SetMusicEnabled(bool enabled) { AudioSettings::SetMusicEnabled(enabled); }
bool WWiseManager::SfxEnabled() const { return AudioSettings::SfxEnabled(); }
void WWiseManager::SetSfxEnabled(bool enabled) { AudioSettings::SetSfxEnabled(enabled); }

// Each switch becomes 100 or 0, with nothing between. The effects switch governs ambience as well.
void WWiseManager::UpdateWithCurrentValues() {
  engine::Sound::SetParameter(m_sfxVolume, SfxEnabled() ? 100 : 0);
  engine::Sound::SetParameter(m_ambVolume, SfxEnabled() ? 100 : 0);
  engine::Sound::SetParameter(m_vOVolume, 0);
  engine::Sound::SetParameter(m_musicVolume, MusicEnabled() ? 100 : 0);
}

// Posts no event: it steers the music begun in OnStart through two states. The name is copied into
// m_currentMusic, so a temporary may be passed.
void WWiseManager::PlayMusic(std::string_view sound, std::string_view state) {
  SetState(state);
  engine::Sound::SetState("MusicTrackName", sound);
  m_currentMusic = sound;
}

void WWiseManager::SetState(std::string_view state) { engine::Sound::SetState("MusicState", state); }

void WWiseManager::OnAudioManagerMusicEvent() {
  // std::exchange returns the old flag, so the first call plays ClassicBattle and later ones a
  // random song.
  PlayMusic(std::exchange(m_firstSongPLayed, true) ? RandomSong() : "ClassicBattle", "Menu");
  m_musicRotator->StartTimer();
}

std::vector<std::string> WWiseManager::MusicName() {
  return {"BestOfBest", "BestOfBestQuiet", "ClassicBattle", "MenOfMettle", "None", "Rampage", "Roundup"};
}

std::string WWiseManager::RandomSong() { return RandomSongUpTo(Songs::Roundup); }
std::string WWiseManager::RandomGameplaySong() { return RandomSongUpTo(GameplaySongs::ClassicBattle); }

void WWiseManager::OnMatchSceneInitialized() {
  // Assigning the list replaces the subscriptions of an earlier match, so a scene that follows
  // without an exit doesn't sound everything twice.
  m_matchSounds = {
      EventPlayCheer::OnRaised.Add([this](const EventPlayCheer& event) {
        if (IsTeamOfListener(event.teamIdx)) PlayCheerWithCurrentStadium(event.cheerSize);
      }),
      EventPlayStinger::OnRaised.Add([this](const EventPlayStinger& event) { PlayStinger(event.stinger); }),
      EventPlayCard::OnRaised.Add([this](const EventPlayCard& event) { OnPlayCard(event); }),
      EventPlaySfx::OnRaised.Add([this](const EventPlaySfx& event) { PlaySound(base::NameOf(event.clip)); }),
      EventChangeGamePhase::OnRaised.Add([this](const EventChangeGamePhase& event) {
        const bool refereeBlows = event.gamePhase == GamePhase::Kickoff || event.gamePhase == GamePhase::DeadBall;
        if (refereeBlows) PlaySound(base::NameOf(Sfxs::PlayMatchStartWhistle));
      }),
      EventAddCrowdVolume::OnRaised.Add([this](const EventAddCrowdVolume& event) { AddCrowdVolume(event); }),
      EventPlayVO::OnRaised.Add([this](const EventPlayVO& event) { PlayVo(event.vo); }),
      EventResetCrowdVolume::OnRaised.Add([this](const EventResetCrowdVolume&) { SetDefaultCrowdVolume(); }),
  };
  if (SDK::Core* core = SDK::Core::Instance()) {
    // Stored in the same list, so leaving the match ends this subscription along with the others.
    m_matchSounds.push_back(core->OnMatchExited.Add([this] { OnMatchExited(); }));
  }
}

void WWiseManager::PlayCheerWithCurrentStadium(CheerSystem cheerSize) {
  const WWiseStadiumObject* stadium = WWiseStadiumObject::Instance();
  if (!stadium) return;
  // Both switches are set on the object that posts the cheer, and before it, because they select
  // which cheer is heard.
  engine::Sound::SetSwitch("StadiumSize", base::NameOf(stadium->stadiumCheerSize), GetObject());
  engine::Sound::SetSwitch("CheerSize", base::NameOf(cheerSize), GetObject());
  PlaySound("PlayCrowdCheer");
}

void WWiseManager::OnPlayCard(const EventPlayCard& event) {
  // Only the other team's cards are announced.
  if (event.type == PlayCardType::Invalid || IsTeamOfListener(event.teamIdx)) return;
  const ZarnCardTemplate* card = ZarnCardTemplate::Of(event.card.Get());
  if (card && card->GetUnitAttributes()) AnnounceArchetype(card->GetUnitAttributes()->Archetype());
}

// The first time for sure; after that ever more likely the longer it has been held back.
void WWiseManager::AnnounceArchetype(const std::string& archetype) {
  // try_emplace leaves an existing chance alone and tells whether the archetype is new.
  const auto [known, isFirst] = m_VOVs.try_emplace(archetype, 0);
  float& chance = known->second;
  const bool speaks = isFirst || engine::RandomInt(0, 100) < chance;
  if (speaks) PlaySound("Play_VO" + archetype);
  // With an increase of 20, the second card of an archetype has chance 0 and raises it to 20, the
  // third speaks at 20 or raises it to 40. Speaking brings it back to 20, not to 0.
  if (!isFirst) chance = (speaks ? 0 : chance) + m_defaultVOVChanceIncrease;
}

void WWiseManager::SetDefaultCrowdVolume() { engine::Sound::SetParameter(m_crowdVolume, m_defaultCrowdVolume); }
float WWiseManager::GetCrowdVolume() const { return engine::Sound::GetParameter(m_crowdVolume); }

// An event beyond the table is worth 0; a negative value becomes a huge index and ends there too.
float WWiseManager::GetCrowdValue(CrowdEvents event) {
  const auto index = static_cast<std::size_t>(event);
  return index < std::size(kCrowdValues) ? kCrowdValues[index] : 0;
}

void WWiseManager::AddCrowdVolume(const EventAddCrowdVolume& event) {
  const float amount = GetCrowdValue(event.event);
  // The modifier scales the whole sum. At volume 25, amount 10 and modifier 1, the listener's team
  // gives 35 and the other 15; with modifier 2 they give 70 and 30.
  const float volume = (GetCrowdVolume() + (IsTeamOfListener(event.teamIdx) ? amount : -amount)) * m_crowdModifier;
  // Results of 1 or less become silence, and 100 is the ceiling.
  engine::Sound::SetParameter(m_crowdVolume, volume <= 1 ? 0 : std::min(volume, 100.0f));
  // Kept without its sign, even when it was subtracted.
  m_lastNumberAdded = amount;
  m_lastEventTriggered = base::NameOf(event.event);
}

DEFINE_FIELDS(WWiseStadiumObject, MonoSingleton, stadiumCheerSize);

}  // namespace Kalvon::ZarnVorda
