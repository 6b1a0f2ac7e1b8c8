#pragma once
// The root while the player is in the main menu. It holds nearly all commands; each return to the menu makes a new one.

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

class MenuState : public CoreState {
 public:
  explicit MenuState(Core& core);

  virtual std::string DefaultMatchType() const { return {}; }  // what "play" requests; the game knows

 protected:
  void OnEnterState() override;
  virtual void OnJoinClan(bool success, const std::string& message);

 private:
  void StartingReplay(bool success);
};

}  // namespace Kalvon::SDK
