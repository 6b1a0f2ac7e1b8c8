#pragma once
// What the sound events have started, and the states that decide what they play. For the engine's own use.

#include <map>
#include <set>

#include "platform/engine/core/module.h"
#include "platform/engine/services/sound.h"
#include "platform/engine/services/voices.h"

namespace engine {

class SoundEngine : public Module {
 public:
  explicit SoundEngine(const Options& options);
  ~SoundEngine() override;
  static SoundEngine& Get();

  void Run(FrameStep step) override;
  void Add(const std::shared_ptr<Voice>& voice) { m_sources.push_back(voice); }

  std::uint32_t Post(std::string_view name, Object& object);
  void SetState(std::string_view group, std::string_view state);
  void SetSwitch(std::string_view group, std::string_view state, Object& object);
  void SetParameter(std::string_view name, float value);
  float GetParameter(std::string_view name) const;
  void Note(std::string entry);

  struct Playing {
    std::uint32_t id;
    Asset<SoundBank> bank;  // stays while it plays
    const SoundBank::Event* event;
    Ref<Object> object;
    std::uint64_t frame;                         // in which it began
    std::vector<std::unique_ptr<Voice>> voices;  // the last one is heard, those before it fade out
    const SoundBank::Sound* sound = nullptr;
    bool isStopping = false;
  };

  std::vector<Asset<SoundBank>> banks;
  std::vector<Playing> playing;
  std::vector<std::string> log;

 private:
  struct Switch {
    Ref<Object> object;
    std::string group, state;
  };

  std::pair<Asset<SoundBank>, const SoundBank::Event*> FindEvent(std::string_view name) const;
  const SoundBank::Sound* Choose(const Playing& each) const;
  void Change(Playing& each, float seconds);  // to what it should play now
  void ChangeAll(std::string_view group, std::string_view state);
  void Glide(const SoundBank::Parameter& parameter, float seconds);
  float BusLevel(const SoundBank& playing, std::string_view bus) const;
  void WarnOnce(std::string_view name);
  template <class F>
  void WarnUnlessKnown(std::string_view name, F&& knows);

  std::map<std::string, std::string, std::less<>> m_states;
  std::vector<Switch> m_switches;  // of one object; they win over the state
  std::map<std::string, float, std::less<>> m_parameters;
  std::map<std::string, float, std::less<>> m_gliding;  // what is heard of those that glide
  std::vector<std::weak_ptr<Voice>> m_sources;
  std::set<std::string> m_warned;
  std::uint32_t m_lastId = 0;
  bool m_isHeard;
};

}  // namespace engine
