// The match controller's side of playing again, and of coming back into a match that is still running.

#include "platform/base/random_id.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/rematch_communication_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_session.h"
#include "sdk/match/room_protocol.h"
#include "sdk/match/session_match.h"
#include "sdk/recording/match_recording.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// ---- Rematch

bool MatchController::CanRematch() const {
  // Asked before the Results test, because a pending request has left that state and would
  // otherwise be reported as an unfinished match.
  if (m_state == EState::RematchRequest) {
    Logger::LogWarning("Rematch has already been requested!");
    return false;
  }
  auto refuse = [](const std::string& reason) {
    Logger::LogError("{}", reason);
    return false;
  };
  if (m_state != EState::Results) return refuse("Can't request a new match if the match hasn't finished yet!");

  const User& user = *m_core.User();
  if (!user.EventsState().CanEventBePlayed(m_event->id) || !user.EventsState().IsRematchAvailable(m_event->id)) {
    return refuse("Event " + m_event->id + " can't be played again!");
  }
  // The opponent lookup below rests on this: with two players the first member of the other team
  // is the one to ask about.
  if (Setup()->totalPlayers != 2) return refuse("Unhandled matches with more than 2 players!");
  if (m_mode != MatchMode::Online) return refuse("The rematch feature is only available in Online Mode!");

  const MatchTeam& opponents = *m_teams[m_teams[0]->HasMember(user.UserID()) ? 1 : 0];
  if (!m_core.MatchTracker()->CanRematchEvent(*m_event, opponents.Members()[0]->UserId())) {
    return refuse("Event " + m_event->id + " has reached max rematch limit!");
  }
  return true;
}

// The state changes once the request has gone out, so a failed broadcast leaves the match in
// Results and the player can ask again.
bool MatchController::RematchRequest() {
  if (!CanRematch()) return false;
  Logger::Log("Rematch Request: {}", m_event->id);
  if (!BroadCastRematchRequest()) return false;
  SetState(EState::RematchRequest);
  m_core.InvokeOnRematchRequested(*Setup());
  return true;
}

// The request goes to its sender too: both players then see all requests in one order, and pick the same room.
bool MatchController::BroadCastRematchRequest() {
  const PhotonOnlineSession& session = *m_core.OnlineMatchSession();
  if (!session.Room() || session.Room()->PlayerCount() < 2) {
    Logger::LogError("Opponent player left the room!");
    return false;
  }
  RematchCommunicationData request(m_core.User()->UserID(), base::NewRandomId());
  RoomProtocol::Send(session.Client(), RoomProtocol::EventCode::RematchRequest, base::WriteJson(request.ToJson()),
                     RoomProtocol::AllActors(*session.Room()));
  return true;
}

// Counts rematches used, from the cap and what the tracker has left: a cap of 3 with 1 left gives
// 2. Without an event it is 0.
std::int32_t MatchController::GetLastPlayerRematchAmount() const {
  return m_event ? m_event->rematchCap - m_core.MatchTracker()->RematchesLeftLastPlayer(*m_event) : 0;
}

// For a session that has already turned into a rematch. On any other, the call does not just
// refuse but ends the match through CleanupMatch.
void MatchController::StartRematch(const EventDefinition& event) {
  PhotonOnlineSession* session = m_core.OnlineMatchSession();
  if (!session || !session->IsRematch()) {
    Logger::LogError("Please use RematchRequest() instead!");
    m_core.CleanupMatch();
    return;
  }
  Request(event);
  m_matchmakingStartDate = base::DateTime::Now();
  SetState(EState::Matchmaking);
  session->SetupRematch();
}

// ---- Rejoin

bool MatchController::ReJoinMatch(std::string matchId) {
  if (matchId.empty()) {
    Logger::LogError("Cannot ReJoin to match with an empty id");
    return false;
  }
  // Nothing is contacted yet: the id waits here until StartReJoinMatch hands it to the session.
  m_rejoinMatchId = std::move(matchId);
  // The setting is in milliseconds and the field in seconds. The cast comes before the division,
  // so 2500 becomes 2.5 and not 2.
  m_rejoinTimeOut = static_cast<float>(m_core.GameData()->general.rejoinMatchTimeout) / 1000;
  SetState(EState::ReJoinRequest);
  return true;
}

void MatchController::StartReJoinMatch() {
  PhotonOnlineSession* session = m_core.OnlineMatchSession();
  if (!session || !session->ReJoinMatch(m_rejoinMatchId)) {
    m_core.CleanupMatch();
    return;
  }
  // OnSessionStateWhileRejoined tells a failed rejoin from an ended match by this state, so it is
  // set before the callback is hooked up.
  SetState(EState::ReJoining);
  session->SetOnChangeState([this](OnlineSessionState& state) { OnSessionStateWhileRejoined(state); });
}

// Valid in ReJoining alone; a request that StartReJoinMatch has not taken up yet is refused.
bool MatchController::CancelReJoinRequest() {
  if (m_state != EState::ReJoining) {
    Logger::LogError("Cannot cancel ReJoin request!");
    return false;
  }
  SetState(EState::Setup);
  return true;
}

void MatchController::OnSessionStateWhileRejoined(OnlineSessionState& state) {
  // Busy states that are no match are steps on the way and change nothing. Once ResumeMatch has
  // set WarmUp, a further match state does not resume a second time.
  if (!state.IsIdle()) {
    auto* match = dynamic_cast<OnlineSessionMatch*>(&state);
    if (match && m_state == EState::ReJoining) ResumeMatch(*match);
  } else if (m_state == EState::ReJoining) {
    // Idle while still ReJoining means the rejoin has failed. FinishLastMatchInfo runs on without
    // being waited for, and the cancel comes before the cleanup because it needs the state
    // ReJoining.
    base::Detach(m_core.User()->FinishLastMatchInfo());
    CancelReJoinRequest();
    m_core.CleanupMatch();
  } else {
    OnSessionIdle();
  }
}

// A failure goes to the session, which then falls idle. The backend knows of this match already.
void MatchController::ResumeMatch(const OnlineSessionMatch& state) {
  const RejoinData& received = state.Rejoin().value();
  m_matchId = received.snapshot->GetRecordData().id;
  m_mode = MatchMode::Online;
  m_snapshot = received.snapshot;
  m_rejoinReplay = received.replay;
  // Teams, setup and event must be in the controller by the time m_lastMatchStats is built, since
  // its constructor reads them from there.
  Adopt(m_snapshot->GetRecordData(), &received.stats);
  // The opponent has made the record, and may play for another event.
  const EventDefinition* own = m_core.GameData()->events.definitions.Find(m_core.User()->LastMatchInfo().event);
  if (own) m_event = own;

  m_lastMatchStats.emplace(*this);
  // The constructor has stamped the present moment as the start; the real dates come from the data
  // received.
  m_lastMatchStats->startedAt = received.stats.startedAt;
  m_lastMatchStats->finishedAt = received.stats.finishedAt;
  m_timeLeft = static_cast<float>(Setup()->duration);

  StartSimulation();
  m_core.InvokeOnMatchReconnect();
  SetState(EState::WarmUp);
  m_core.InvokeOnMatchWarmUp();
}

}  // namespace Kalvon::SDK
