#pragma once
// The room as an online session sees it. The session rests on one promise: reliable messages to both players, the
// sender included, reach both in one order.

#include <cstdint>
#include <functional>
#include <span>

namespace simulation {

class Communicator {
 public:
  using Handler = std::function<void(std::uint8_t code, std::int32_t sender, std::span<const std::uint8_t> content)>;

  virtual ~Communicator() = default;
  virtual std::int32_t LocalPlayerId() const = 0;
  virtual std::int32_t OtherPlayerId() const = 0;  // known also while the other is out of the room
  virtual bool OtherIsHere() const = 0;
  virtual void RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> message, bool reliable,
                          std::span<const std::int32_t> toPlayers) = 0;
  virtual void AddEventListener(Handler handler) = 0;  // replaces the one before
  virtual void RemoveEventListener() = 0;
  virtual void Destroy() = 0;  // leaves the room
};

}  // namespace simulation
