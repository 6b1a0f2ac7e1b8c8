/*
 * Polls the online status of a set of players from a call made once a frame. Watch replaces the
 * set and clears the deadline; Tick moves the deadline on and starts Ask, whose flag holds back a
 * second request while one is running.
 */
#include "client/screens/social/online_poll.h"

#include "client/app/core/app_core.h"
#include "platform/base/profiler.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

void OnlineStatusPoll::Watch(std::vector<std::string> playerIds) {
  RenewLifetime();  // an answer about the former ones is of no use
  m_playerIds = std::move(playerIds);
  m_nextCheck = 0;
}

void OnlineStatusPoll::Tick(OnStatus onStatus) {
  const double now = base::Profiler::TimeSeconds();
  const SDK::Core* core = SDK::Core::Instance();
  if (m_nextCheck > now || m_playerIds.empty() || !core || !core->User()) return;
  // The deadline moves even while a request is running, so a slow answer skips a turn.
  m_nextCheck = now + static_cast<double>(core->GameData()->general.onlineStatusTimeCheck / 1000);
  if (!m_isCheck) base::Detach(Ask(std::move(onStatus)));
}

Task<> OnlineStatusPoll::Ask(OnStatus onStatus) {
  m_isCheck = true;
  // Clears the flag on an exception too; otherwise no later tick could ask.
  base::OnExit done([this] { m_isCheck = false; });
  co_await UnityCore::GetUserStatusOnlineAsync(*this, m_playerIds, onStatus);
}

}  // namespace Kalvon::ZarnVorda
