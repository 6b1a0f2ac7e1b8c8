#pragma once
// Somebody else on the same server, who has signed in and has a profile but runs no core: he speaks to the backend
// directly. For a second player with the whole app there is StartedGame::SwitchTo.

#include "platform/base/value.h"

namespace services {
class Services;
}

class OtherPlayer {
 public:
  virtual ~OtherPlayer() = default;
  virtual const std::string& Id() const = 0;
  virtual services::Services& Services() = 0;
  virtual base::Value Request(const std::string& name, base::Value argument = base::Value::Map()) = 0;  // the envelope
};
