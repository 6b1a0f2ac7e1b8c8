#include "sdk/match/session_rejoin.h"

#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/match/session_match.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Null for a damaged one, which has logged its failure.
template <class Recording>
std::shared_ptr<Recording> Loaded(std::shared_ptr<Recording> recording, std::span<const std::uint8_t> content) {
  return recording->LoadFromEncodedData(std::string(RoomProtocol::TextOf(content))) ? recording : nullptr;
}

// Likewise.
std::optional<MatchStats> LoadedStats(const Value& json) try {
  return MatchStats(json);
} catch (const std::exception&) {
  return std::nullopt;
}

}  // namespace

OnlineSessionRejoin::OnlineSessionRejoin(PhotonOnlineSession& session, std::string matchId)
    : OnlineSessionState(session), m_matchId(std::move(matchId)) {}

void OnlineSessionRejoin::OnActivate() {
  m_timeout = static_cast<float>(m_core.GameData()->general.rejoinMatchTimeout) / 1000;
}

// The time runs outside the room too: a connection that is lost here may never come back.
void OnlineSessionRejoin::Tick(float timeDelta) {
  if (m_timeout <= 0) m_session.SetIdleState();
  m_timeout -= timeDelta;
}

// After a lost connection. The other player will send everything anew.
void OnlineSessionRejoin::OnConnectedToMaster() {
  m_replay.reset();
  m_snapshot.reset();
  m_stats.reset();
  m_rematchHistory.reset();
  m_session.Client().RejoinRoom(m_matchId);
}

void OnlineSessionRejoin::OnJoinRoomFailed(std::int16_t, const std::string&) { m_session.SetIdleState(); }

// They may come in any order. For a damaged one the wait goes on until its time is up.
void OnlineSessionRejoin::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t) {
  using RoomProtocol::EventCode;
  const auto event = static_cast<EventCode>(code);
  if (content.empty() && (event == EventCode::SendStats || event == EventCode::SendRematchHistory)) {
    return Logger::LogError("Received Data is null can't rejoin to match");
  }
  switch (event) {
    case EventCode::SendSnapshot:
      m_snapshot = Loaded<MatchSnapshot>(m_core.Builders().CreateMatchSnapshot(), content);
      break;
    case EventCode::SendReplay:
      m_replay = Loaded<MatchReplay>(m_core.Builders().CreateMatchReplay(), content);
      break;
    case EventCode::SendStats:
      m_stats = LoadedStats(RoomProtocol::JsonOf(content));
      break;
    case EventCode::SendRematchHistory:
      ReceiveHistory(RoomProtocol::JsonOf(content));
      break;
    default:
      return;
  }
  if (m_snapshot && m_replay && m_stats && m_rematchHistory) ResumeMatch();
}

void OnlineSessionRejoin::ReceiveHistory(const Value& list) {
  if (!list.IsList()) throw std::runtime_error("The rematch history is no list");
  std::vector<MatchPlayed> history;
  for (const Value& row : list.Items()) history.push_back(MatchPlayed::FromJson(row, m_core.GameData()->events));
  std::ranges::reverse(history);
  m_rematchHistory = std::move(history);
}

// The match controller resumes when it hears of the new state, and gives up when it hears of the idle one.
void OnlineSessionRejoin::ResumeMatch() {
  const RunningVersions versions = m_core.Version()->Running();
  if (!m_snapshot->GetRecordData().CheckValidVersion(versions) ||
      !m_replay->GetRecordData().CheckValidVersion(versions)) {
    return m_session.SetIdleState();
  }
  try {
    CheckBelongsToThisMatch(m_snapshot->GetRecordData());
    CheckBelongsToThisMatch(m_replay->GetRecordData());
    m_core.InvokeOnMatchInit();
    Logger::Log("Resume Match Room id: {}", m_matchId);
    m_session.ChangeSessionState(
        std::make_unique<OnlineSessionMatch>(m_session, RejoinData{m_replay, m_snapshot, *m_stats}));
    RestoreRematchData();
    m_core.InvokeOnMatchJoinedRoom();
  } catch (const std::exception&) {
    Logger::LogError({.exception = std::current_exception()}, "Error while trying to resume match");
    m_session.SetIdleState();
  }
}

// This player will report a result for whatever the record says that he plays.
void OnlineSessionRejoin::CheckBelongsToThisMatch(const RecordData& record) const {
  if (record.id != m_matchId) throw std::runtime_error("The recording is of another match");

  const EventDefinition* event = m_core.GameData()->events.definitions.Find(record.eventId);
  if (!event || event->matchTypeId != m_core.User()->LastMatchInfo().matchType) {
    throw std::runtime_error("The recording is of another kind of match");
  }
  auto isTeamOf = [](const std::optional<RecordData::Team>& team, const services::RoomPlayer& player) {
    return team && team->members.size() == 1 && team->members[0].userId == player.userId;
  };
  if (std::ssize(record.teams) != event->matchSetup->totalPlayers ||
      !std::ranges::equal(record.teams, m_session.Room()->Players(), isTeamOf)) {
    throw std::runtime_error("The recording is of other players");
  }
}

void OnlineSessionRejoin::RestoreRematchData() {
  for (const MatchPlayed& played : *m_rematchHistory) m_core.MatchTracker()->RegisterNewMatch(played);
  MatchController* match = m_core.MatchController();
  if (match && m_core.MatchTracker()->Any()) match->FlagAsRematch();
}

}  // namespace Kalvon::SDK
