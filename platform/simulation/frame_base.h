#pragma once
// A frame as session, events and listeners see it: the whole state of one tick,
// without knowing what the match is about.

#include <cstdint>
#include <span>
#include <string>

#include "platform/simulation/bit_stream.h"

namespace simulation {

class EventBase;
struct InputSet;

class FrameBase {
 public:
  FrameBase() = default;
  FrameBase(const FrameBase&) = delete;
  FrameBase& operator=(const FrameBase&) = delete;
  virtual ~FrameBase();

  std::int32_t Number() const { return m_number; }  // the tick
  bool IsVerified() const { return m_verified; }
  void Mark(std::int32_t number, bool verified) {
    m_number = number;
    m_verified = verified;
  }

  void AddEvent(EventBase& event);
  EventBase* NewestEvent() const { return m_newestEvent; }
  void Reset();  // releases the events

  virtual void Start(std::int32_t seed, std::int32_t updateFPS, std::int32_t playerCount) = 0;  // makes frame 0
  virtual void Simulate(const InputSet& inputs) = 0;
  virtual void CopyFrom(const FrameBase& other) = 0;  // number, flags and state; not the events
  virtual Bytes Serialize() const = 0;
  virtual const char* TryRead(std::span<const std::uint8_t> bytes) = 0;  // null, or why nothing has changed
  bool Deserialize(std::span<const std::uint8_t> bytes);                 // the same, with the reason in the log
  virtual std::uint64_t Checksum() const = 0;
  virtual std::string Dump() const = 0;
  virtual std::int32_t PlayerCount() const = 0;
  virtual std::uint8_t PlayerInputFlags(std::int32_t player) const = 0;

 private:
  std::int32_t m_number = 0;
  bool m_verified = false;
  EventBase* m_newestEvent = nullptr;
};

}  // namespace simulation
