#pragma once
// Where the SDK's states get their screens.

#include "game/match/game_states.h"
#include "sdk/commands/account_commands.h"

namespace Kalvon::SDK {
class CoreBuilders;
}

namespace Kalvon::ZarnVorda {

class ZarnMainMenuState : public ZarnMenuState {
 public:
  using ZarnMenuState::ZarnMenuState;

  void ExecuteEnterLoginCommand() { EnterLoginCommand.Execute(*this); }

  SDK::EnterLoginState EnterLoginCommand;
};

std::unique_ptr<SDK::CoreBuilders> MakeClientBuilders();  // the game's, with this menu

}  // namespace Kalvon::ZarnVorda
