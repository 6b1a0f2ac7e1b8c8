/*
 * Hears the links that activate the game and queues the command they carry as an external
 * instruction. It waits for the core first, checking every 500 ms, because a link may arrive
 * before there is one.
 */
#include "client/app/services/outside_links.h"

#include "platform/base/main_queue.h"
#include "platform/engine/services/links.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"

namespace Kalvon::ZarnVorda {

DeepLinkController::DeepLinkController() {
  engine::LinkActivated().Add(*this, [this](const std::string& query, const auto& values) {
    const auto command = values.find("command");
    base::Detach(LinkActivated(query, command == values.end() ? "" : command->second));
  });
}

Task<> DeepLinkController::LinkActivated(std::string query, std::string command) {
  m_deepLinkQuery = query;
  // Turns "rr/ID" into "rr ID". A link without a command ends here.
  const std::string instruction = base::Replace(base::Trim(command), "/", " ");
  if (base::IsBlank(instruction)) co_return;
  while (!SDK::Core::Instance()) co_await base::MainQueue::Delay(500);
  SDK::Core& core = *SDK::Core::Instance();
  // The instruction is captured by copy, since the action may run after this routine has finished.
  core.ExecuteAtMainMenu(
      [&core, instruction] { core.GameStateManager()->EnqueueExternalInstruction(instruction, "deep link"); });
}

}  // namespace Kalvon::ZarnVorda
