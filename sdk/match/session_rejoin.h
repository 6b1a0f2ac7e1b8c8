#pragma once
// Back in the room of a match that went on without this program: it waits until the other player has sent all that is
// needed to resume, and checks it.

#include <memory>
#include <optional>

#include "sdk/match/match_stats.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_session_state.h"

namespace Kalvon::SDK {

class MatchReplay;
class MatchSnapshot;
struct RecordData;

class OnlineSessionRejoin : public OnlineSessionState {
 public:
  OnlineSessionRejoin(PhotonOnlineSession& session, std::string matchId);

  std::string_view Name() const override { return "OnlineSessionRejoin"; }
  std::string UpdateDebugStatus() const override { return "rejoin"; }

  void OnActivate() override;
  void Tick(float timeDelta) override;

  void OnConnectedToMaster() override;
  void OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) override;
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) override;

 private:
  void ReceiveHistory(const base::Value& list);
  void ResumeMatch();
  void CheckBelongsToThisMatch(const RecordData& record) const;
  void RestoreRematchData();

  std::string m_matchId;
  std::shared_ptr<MatchReplay> m_replay;
  std::shared_ptr<MatchSnapshot> m_snapshot;
  std::optional<MatchStats> m_stats;
  std::optional<std::vector<MatchPlayed>> m_rematchHistory;  // oldest first
  float m_timeout = 0;                                       // seconds left
};

}  // namespace Kalvon::SDK
