#include "game/match/house_opponents.h"

#include "platform/base/logger.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"

namespace Kalvon::ZarnVorda {

// A console shuts down at the end of its input, which comes when this program has gone.
bool HouseOpponents::Start(const std::string& queue) {
  auto known = m_byQueue.find(queue);
  if (known != m_byQueue.end() && known->second.IsRunning()) return true;
  m_byQueue.erase(queue);
  try {
    const std::vector<std::string> arguments = {"--profile", "bot-" + queue, "--house"};
    base::ChildProcess& child = m_byQueue.try_emplace(queue, m_console, arguments).first->second;
    child.Write(fmt::format("onlinebot TestBots/online.json {} 0 https://monitor.invalid/\n", queue));
    return true;
  } catch (const std::exception& failure) {
    base::Logger::LogError("No house opponent for {}: {}", queue, failure.what());
    return false;
  }
}

// Whoever has only lost his connection is still among the room's players, and may come back.
void HouseOpponents::LeaveDesertedMatches(SDK::Core& core) {
  auto leaveIfAlone = [](SDK::Core& own) {
    const SDK::MatchController* match = own.MatchController();
    const services::IRoom* room = own.OnlineMatchSession()->Room();
    if (!match || match->State() != SDK::MatchController::EState::Playing) return;
    if (room && room->Players().size() < 2) own.ExitCurrentMatch();
  };
  core.OnAllOpponentsDisconnected.Add(core, [&core, leaveIfAlone] { core.EnqueueAction(leaveIfAlone); });
}

}  // namespace Kalvon::ZarnVorda
