/*
 * Lends out audio sources that live on one object, and finds clips by name in a collection. A
 * source leaves the queue of free ones through GetNextFree and comes back through ReturnToQueue,
 * which is called directly, for all sources but one, or by a routine that waits for silence.
 * Whoever takes a source has to see that it comes back, as an empty queue adds another to the
 * object.
 */
#include "client/ui/sound/audio_pool.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(AudioEventsCollection, DataAsset, events);

engine::Asset<engine::AudioClip> AudioEventsCollection::TryGetClip(std::string_view eventName) const {
  auto found =
      std::find_if(events.rbegin(), events.rend(), [&](auto& clip) { return clip && clip->name == eventName; });
  return found == events.rend() ? nullptr : *found;
}

void AudioPoolManager::Initialize(Ref<Object> container, int initialSize, engine::MixerGroup defaultMixerGroup,
                                  bool is2D) {
  m_container = std::move(container);
  m_defaultMixerGroup = std::move(defaultMixerGroup);
  m_is2D = is2D;
  m_sources.clear();
  for (int i = 0; i < initialSize; ++i) ReturnToQueue(m_container->Add<engine::AudioSource>());
}

engine::AudioSource& AudioPoolManager::GetNextFree() {
  // A new source takes the way through ReturnToQueue to get the same settings as a used one.
  if (m_sources.empty()) ReturnToQueue(m_container->Add<engine::AudioSource>());
  engine::AudioSource& source = *m_sources.front();
  m_sources.pop_front();
  return source;
}

void AudioPoolManager::WaitAndReturnToQueue(Component& caller, engine::AudioSource& source) {
  // Runs on the caller, as the pool is no component itself.
  caller.Run(ReturnWhenSilent(source));
}

Routine AudioPoolManager::ReturnWhenSilent(Ref<engine::AudioSource> source) {
  while (source->Playing()) co_await engine::NextFrame{};
  ReturnToQueue(*source);
}

void AudioPoolManager::ReturnToQueue(engine::AudioSource& source) {
  source.Stop();
  source.playOnWake = source.loop = false;
  source.volume = 1;
  source.spatialBlend = m_is2D ? 0 : 1;
  source.output = m_defaultMixerGroup;
  // A source can come back twice, from ReturnAllBut and from the waiting routine. Two entries
  // would lend it to two users at once.
  if (std::ranges::count(m_sources, Ref(source)) == 0) m_sources.push_back(source);
}

void AudioPoolManager::ReturnAllBut(const engine::AudioSource* spared) {
  // Goes through the container, because sources in use are not in the queue.
  for (engine::AudioSource* source : m_container->GetAll<engine::AudioSource>()) {
    if (source != spared) ReturnToQueue(*source);
  }
}

}  // namespace Kalvon::ZarnVorda
