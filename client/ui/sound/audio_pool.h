#pragma once
// Plain audio sources that are used again, and clips by name.

#include <deque>

#include "client/engine.h"
#include "platform/engine/services/sound.h"

namespace Kalvon::ZarnVorda {

class AudioEventsCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  engine::Asset<engine::AudioClip> TryGetClip(std::string_view eventName) const;  // of two with one name the later

  std::vector<engine::Asset<engine::AudioClip>> events;
};

// Its sources are components of one object.
class AudioPoolManager {
 public:
  void Initialize(Ref<Object> container, int initialSize, engine::MixerGroup defaultMixerGroup, bool is2D);
  engine::AudioSource& GetNextFree();
  void WaitAndReturnToQueue(Component& caller, engine::AudioSource& source);  // once it has stopped playing
  void ReturnToQueue(engine::AudioSource& source);                            // stops it; a second time is harmless
  void ReturnAllBut(const engine::AudioSource* spared);

 private:
  Routine ReturnWhenSilent(Ref<engine::AudioSource> source);

  Ref<Object> m_container;
  std::deque<Ref<engine::AudioSource>> m_sources;  // free ones
  engine::MixerGroup m_defaultMixerGroup;
  bool m_is2D = true;
};

}  // namespace Kalvon::ZarnVorda
