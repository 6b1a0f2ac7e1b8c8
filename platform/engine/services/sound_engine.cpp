/*
 * Starts, changes and ends what the sound events play. Post adds an entry to the playing list, and
 * Run moves its voices on at each Present step and drops the entry once it has nothing left to
 * play. A new state or switch makes looping entries choose their clip again, while volumes are
 * pulled by the voices through BusLevel. The functions in Sound forward to the one engine behind
 * g_sound, so they throw before it is constructed and after it is gone.
 */
#include "platform/engine/services/sound_engine.h"

#include <fmt/format.h>

#include <algorithm>

namespace engine {
namespace {

// Seconds in which a looping event passes from one clip to another after a state or switch has
// changed.
constexpr float kStateFade = 0.5f;
constexpr std::size_t kLongestLog = 1000;

SoundEngine* g_sound = nullptr;
const bool s_soundEngineAdded = AddModule(
    100, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<SoundEngine>(options); });

}  // namespace

SoundEngine::SoundEngine(const Options& options) : m_isHeard(options.sound) {
  g_sound = this;
  if (m_isHeard) Loudspeakers::Open();
}

SoundEngine::~SoundEngine() {
  // The voices free their chunks here, while the mixer that plays them is still open.
  playing.clear();
  Loudspeakers::Close();
  g_sound = nullptr;
}

SoundEngine& SoundEngine::Get() {
  if (!g_sound) throw std::logic_error("Sound needs a running engine");
  return *g_sound;
}

void SoundEngine::Run(FrameStep step) {
  if (step != FrameStep::Present) return;
  float passed = Time().realStep;
  // Glides come before the voices, whose volume functions then read this frame's levels.
  for (const auto& bank : banks) {
    for (const auto& parameter : bank->parameters) Glide(parameter, passed);
  }
  // The sources own their voices and this list just watches them, so a voice that its owner has
  // dropped leaves the list here.
  std::erase_if(m_sources, [&](const std::weak_ptr<Voice>& source) {
    auto voice = source.lock();
    if (voice) voice->Advance(passed);
    return !voice || voice->HasEnded();
  });
  for (Playing& each : playing) {
    for (auto& voice : each.voices) voice->Advance(passed);
    std::erase_if(each.voices, [](const auto& voice) { return voice->HasEnded(); });
  }
  // A loop with cases stays even when silent, because a later state may give it a clip. Once it is
  // stopping, it goes with its last voice.
  std::erase_if(playing, [](const Playing& each) {
    bool waitsForState = each.event->loop && !each.event->cases.empty() && !each.isStopping;
    return each.voices.empty() && !waitsForState;
  });
}

void SoundEngine::Note(std::string entry) {
  if (m_isHeard) return;
  if (log.size() == kLongestLog) log.erase(log.begin());  // nobody reads it
  log.push_back(std::move(entry));
}

void SoundEngine::WarnOnce(std::string_view name) {
  if (m_warned.emplace(name).second) Log(LogKind::Warning, fmt::format("No sound bank knows {}", name));
}

// The game sets volumes and states before it loads the first bank.
template <class F>
void SoundEngine::WarnUnlessKnown(std::string_view name, F&& knows) {
  if (!banks.empty() && std::ranges::none_of(banks, [&](const auto& bank) { return knows(*bank); })) WarnOnce(name);
}

// Loaded banks come first, in the order of loading, then those that playing events keep. So an
// event that stops music is still found after its bank was unloaded, as long as something of that
// bank plays.
std::pair<Asset<SoundBank>, const SoundBank::Event*> SoundEngine::FindEvent(std::string_view name) const {
  for (const auto& bank : banks) {
    if (const auto* event = bank->FindEvent(name)) return {bank, event};
  }
  for (const Playing& each : playing) {
    if (const auto* event = each.bank->FindEvent(name)) return {each.bank, event};
  }
  return {};
}

std::uint32_t SoundEngine::Post(std::string_view name, Object& object) {
  Note(std::string(name));
  auto [bank, event] = FindEvent(name);
  if (!event) {
    WarnOnce(name);
    return 0;
  }
  for (Playing& each : playing) {
    // Events are compared by name, so this also reaches one that came from another bank. Stopping
    // comes before starting, so an event that names itself here begins anew.
    if (event->stop.empty() || each.event->name != event->stop) continue;
    each.isStopping = true;
    for (auto& voice : each.voices) voice->FadeOut(event->fade);
  }
  if (event->play.empty() && event->cases.empty()) return 0;
  // The id is a proposal until the entry is stored at the end, so a post that plays nothing uses
  // none up. The first id is 1, which leaves 0 to mean nothing.
  Playing started{m_lastId + 1, bank, event, object, Time().frame, {}};
  // Equal sounds that begin together, such as those of a level's rewards, would be one bang.
  auto twin = std::ranges::find_if(playing, [&](const Playing& each) {
    return each.event == event && each.object == started.object && each.frame == started.frame && !each.isStopping &&
           each.sound == Choose(started);
  });
  if (twin != playing.end()) return twin->id;
  // No fade: the voice starts at its full level. A loop is stored even without a clip, and Run
  // drops it again unless it has cases.
  Change(started, 0);
  if (started.voices.empty() && !event->loop) return 0;
  playing.push_back(std::move(started));
  return ++m_lastId;
}

const SoundBank::Sound* SoundEngine::Choose(const Playing& each) const {
  // The first case that holds wins. A switch on the object hides the state of the same group even
  // when it does not match: with the state Menu and the switch Match, a case for Menu fails. The
  // result is null when the chosen name belongs to no clip, and that means silence.
  for (const auto& option : each.event->cases) {
    auto set = std::ranges::find_if(m_switches, [&](const Switch& set) {
      return set.group == option.group && set.object && set.object == each.object;
    });
    auto state = m_states.find(option.group);
    bool holds =
        set != m_switches.end() ? set->state == option.is : state != m_states.end() && state->second == option.is;
    if (holds) return each.bank->FindSound(option.play);
  }
  return each.bank->FindSound(each.event->play);
}

void SoundEngine::Change(Playing& each, float seconds) {
  const SoundBank::Sound* sound = Choose(each);
  // Two states that lead to the same clip let it play on without a break.
  if (sound == each.sound) return;
  each.sound = sound;
  // Voices that already fade keep their own pace, so a quick change back starts a new voice and
  // does not revive the old one.
  for (auto& voice : each.voices) voice->FadeOut(seconds);
  if (!sound) return;
  // The copy of the bank keeps the sound and the event valid for as long as the voice may ask.
  // Since it asks in each frame, a changed parameter is heard without touching the voice.
  auto volume = [this, sound, bank = each.bank, event = each.event] {
    return sound->volume * BusLevel(*bank, event->bus);
  };
  // A song takes megabytes, so it is made for its voice and goes with that.
  const bool isSong = each.event->loop && !sound->file && sound->tune.notes.notes.empty();
  Asset<AudioClip> clip = isSong ? MakeClip(sound->name, sound->tunes) : sound->clip;
  each.voices.push_back(std::make_unique<Voice>(std::move(clip), each.event->loop, volume, seconds));
}

void SoundEngine::SetState(std::string_view group, std::string_view state) {
  WarnUnlessKnown(group, [&](const SoundBank& bank) { return bank.HasCaseOf(group); });
  // Stored before ChangeAll, because Choose reads the state from here.
  m_states.insert_or_assign(std::string(group), state);
  ChangeAll(group, state);
}

void SoundEngine::SetSwitch(std::string_view group, std::string_view state, Object& object) {
  WarnUnlessKnown(group, [&](const SoundBank& bank) { return bank.HasCaseOf(group); });
  // This leaves at most one entry for an object and group, and also clears those whose object is
  // gone.
  std::erase_if(m_switches,
                [&](const Switch& set) { return !set.object || (set.group == group && set.object.Get() == &object); });
  m_switches.push_back({object, std::string(group), std::string(state)});
  ChangeAll(group, state);
}

// What plays once keeps the clip with which it began.
void SoundEngine::ChangeAll(std::string_view group, std::string_view state) {
  Note(fmt::format("{}={}", group, state));
  for (Playing& each : playing) {
    // Groups are not compared here: for an event that does not depend on this one, Choose gives
    // the same clip and Change does nothing.
    if (each.event->loop && !each.isStopping) Change(each, kStateFade);
  }
}

void SoundEngine::Glide(const SoundBank::Parameter& parameter, float seconds) {
  if (parameter.glide <= 0) return;
  const float value = GetParameter(parameter.name);
  float& heard = m_gliding.try_emplace(parameter.name, value).first->second;
  // With a glide of 1 and frames of 1/60 second, each frame closes 1/30 of the gap, about 87%
  // after one second. The limit of 1 keeps a long frame from overshooting. The first call starts
  // at the current value, so nothing glides in from zero.
  heard += (value - heard) * std::min(1.0f, 2 * seconds / parameter.glide);
}

// Of the bank that plays, and of all others: each parameter counts once.
float SoundEngine::BusLevel(const SoundBank& playing, std::string_view bus) const {
  float level = 1;
  std::vector<std::string_view> counted;
  auto count = [&](const SoundBank& bank) {
    for (const auto& parameter : bank.parameters) {
      if (parameter.bus != bus || std::ranges::count(counted, parameter.name)) continue;
      counted.push_back(parameter.name);
      auto gliding = m_gliding.find(parameter.name);
      level *= (gliding != m_gliding.end() ? gliding->second : GetParameter(parameter.name)) / 100;
    }
  };
  // The playing bank is counted by itself because it may have been unloaded. Parameters multiply:
  // 50 and 80 on one bus give 0.4, and a bus without any gives 1.
  count(playing);
  for (const auto& bank : banks) count(*bank);
  return level;
}

void SoundEngine::SetParameter(std::string_view name, float value) {
  WarnUnlessKnown(name, [&](const SoundBank& bank) {
    return std::ranges::find(bank.parameters, name, &SoundBank::Parameter::name) != bank.parameters.end();
  });
  // The log has the value as it was given: 150 is noted as 150 but stored as 100.
  Note(fmt::format("{}={}", name, value));
  m_parameters.insert_or_assign(std::string(name), std::clamp(value, 0.0f, 100.0f));
}

// A value that was set wins, then the default of the first loaded bank that has the name, then
// 100. Set values outlive their banks.
float SoundEngine::GetParameter(std::string_view name) const {
  auto set = m_parameters.find(name);
  if (set != m_parameters.end()) return set->second;
  for (const auto& bank : banks) {
    auto found = std::ranges::find(bank->parameters, name, &SoundBank::Parameter::name);
    if (found != bank->parameters.end()) return found->value;
  }
  return 100;
}

namespace Sound {

void LoadBank(Asset<SoundBank> bank) {
  auto& banks = SoundEngine::Get().banks;
  // A bank is held once however often it is loaded, so a single unload takes it out.
  if (bank && std::ranges::find(banks, bank) == banks.end()) banks.push_back(std::move(bank));
}
void UnloadBank(Asset<SoundBank> bank) { std::erase(SoundEngine::Get().banks, bank); }

std::uint32_t Post(std::string_view event, Object& object) { return SoundEngine::Get().Post(event, object); }
void SetState(std::string_view group, std::string_view state) { SoundEngine::Get().SetState(group, state); }
void SetSwitch(std::string_view group, std::string_view state, Object& object) {
  SoundEngine::Get().SetSwitch(group, state, object);
}
void SetParameter(std::string_view name, float value) { SoundEngine::Get().SetParameter(name, value); }
float GetParameter(std::string_view name) { return SoundEngine::Get().GetParameter(name); }

std::uint32_t IdOf(std::string_view name) { return base::HashOf(name); }

int PlayingIds(Object& object, std::span<std::uint32_t> ids) {
  std::size_t count = 0;
  for (const auto& each : SoundEngine::Get().playing) {
    // What is fading out after a stop is left out, and so are ids beyond the room given.
    if (each.object.Get() == &object && !each.isStopping && count < ids.size()) ids[count++] = each.id;
  }
  return static_cast<int>(count);
}

std::uint32_t EventOf(std::uint32_t playingId) {
  const auto& playing = SoundEngine::Get().playing;
  auto found = std::ranges::find(playing, playingId, &SoundEngine::Playing::id);
  // An event that is stopping still answers until its voices have faded; after that the result is
  // 0.
  return found == playing.end() ? 0 : IdOf(found->event->name);
}

std::vector<std::string> TakeLog() { return std::exchange(SoundEngine::Get().log, {}); }

}  // namespace Sound
}  // namespace engine
