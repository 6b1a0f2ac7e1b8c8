#pragma once
// The session while a match is played and its result is shown: it brings a player who re-enters up to date, and hears
// of the wish to play again.

#include <memory>

#include "sdk/match/match_stats.h"
#include "sdk/match/session_rematch.h"

namespace Kalvon::SDK {

class MatchReplay;
class MatchSnapshot;

// What the other player has sent to one who comes back after a restart.
struct RejoinData {
  std::shared_ptr<MatchReplay> replay;
  std::shared_ptr<MatchSnapshot> snapshot;
  MatchStats stats;
};

class OnlineSessionMatch : public OnlineSessionInRoom {
 public:
  explicit OnlineSessionMatch(PhotonOnlineSession& session, std::optional<RejoinData> rejoin = {});

  const std::optional<RejoinData>& Rejoin() const { return m_rejoin; }

  std::string_view Name() const override { return "OnlineSessionMatch"; }
  std::string UpdateDebugStatus() const override { return "Match"; }

  void OnMatchResult() override;

  void OnPlayerEnteredRoom(const services::RoomPlayer& player) override;
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;

 private:
  void BeginRematch();

  std::optional<RejoinData> m_rejoin;
  std::optional<RoomRematchRequest> m_rematchRequest;  // it waits while there is no result
};

}  // namespace Kalvon::SDK
