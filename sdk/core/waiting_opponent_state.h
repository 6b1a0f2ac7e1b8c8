#pragma once
// The root from the request of a match until it plays or the request is cancelled.

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

class WaitingOpponentState : public CoreState {
 public:
  explicit WaitingOpponentState(Core& core) : CoreState(core) { AddCommands("cancel"); }
};

}  // namespace Kalvon::SDK
