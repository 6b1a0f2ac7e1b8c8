#include "game/match/house_opponents.h"

#include "platform/base/logger.h"

namespace Kalvon::ZarnVorda {

// A console shuts down at the end of its input, which comes when this program has gone.
bool HouseOpponents::Start(const std::string& queue) {
  auto known = m_byQueue.find(queue);
  if (known != m_byQueue.end() && known->second.IsRunning()) return true;
  m_byQueue.erase(queue);
  try {
    const std::vector<std::string> arguments = {"--profile", "bot-" + queue};
    base::ChildProcess& child = m_byQueue.try_emplace(queue, m_console, arguments).first->second;
    child.Write(fmt::format("onlinebot TestBots/online.json {} 0 https://monitor.invalid/\n", queue));
    return true;
  } catch (const std::exception& failure) {
    base::Logger::LogError("No house opponent for {}: {}", queue, failure.what());
    return false;
  }
}

}  // namespace Kalvon::ZarnVorda
