#pragma once
// Asks who of some players is online: as often as the game data says, and never twice at a time.

#include "client/engine.h"

namespace Kalvon::SDK {
struct UserStatusOnline;
}

namespace Kalvon::ZarnVorda {

class OnlineStatusPoll : public base::Lifetime {
 public:
  using OnStatus = std::function<void(const std::string& playerId, const SDK::UserStatusOnline* status)>;

  ~OnlineStatusPoll() { EndLifetime(); }

  void Watch(std::vector<std::string> playerIds);  // new rows know nothing, so the next tick asks
  void Tick(OnStatus onStatus);                    // once a frame

 private:
  Task<> Ask(OnStatus onStatus);

  std::vector<std::string> m_playerIds;
  double m_nextCheck = 0;  // seconds on the profiler's clock
  bool m_isCheck = false;
};

}  // namespace Kalvon::ZarnVorda
