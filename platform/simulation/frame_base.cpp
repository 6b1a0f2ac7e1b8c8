/*
 * Keeps a tick's events as a list linked through their tails, releases them on reset or
 * destruction, and logs why bytes were refused.
 */
#include "platform/simulation/frame_base.h"

#include <fmt/core.h>

#include "platform/simulation/events.h"

namespace simulation {

FrameBase::~FrameBase() { Reset(); }

void FrameBase::AddEvent(EventBase& event) {
  event.tail = m_newestEvent;
  m_newestEvent = &event;
}

void FrameBase::Reset() {
  while (EventBase* event = m_newestEvent) {
    // The list moves on before the release, so an event whose release throws is not met again.
    m_newestEvent = event->tail;
    event->tail = nullptr;
    try {
      event->Release();
    } catch (...) {
      LogException(SimulationLog(), "release of an event");
    }
  }
}

bool FrameBase::Deserialize(std::span<const std::uint8_t> bytes) {
  const char* refusal = TryRead(bytes);
  if (refusal) SimulationLog().Error(fmt::format("Frame refused: {}", refusal));
  return !refusal;
}

}  // namespace simulation
