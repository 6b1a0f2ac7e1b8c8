#pragma once
// The rules of a match come as systems: each runs once a tick, in a fixed order.

#include <cstdint>

#include "platform/simulation/entity.h"

namespace simulation {

// A game derives one class from this that adds a virtual function with an empty body per signal; its systems derive
// from that class. They keep no state of the match, only scratch that each tick fills anew.
template <class Frame>
class SystemOf {
 public:
  explicit SystemOf(bool startEnabled = true) : m_startEnabled(startEnabled) {}
  SystemOf(const SystemOf&) = delete;
  SystemOf& operator=(const SystemOf&) = delete;
  virtual ~SystemOf() = default;

  virtual void OnInit(Frame&) {}  // of disabled systems too
  virtual void Update(Frame&) {}
  virtual void OnPlayerData(Frame&, [[maybe_unused]] std::int32_t player) {}  // arrived in this tick
  virtual void OnEntityCreated(Frame&, Entity&) {}
  virtual void OnEntityDestroy(Frame&, Entity&) {}  // still sees the entity's data

  bool StartsEnabled() const { return m_startEnabled; }

 private:
  bool m_startEnabled;
};

}  // namespace simulation
