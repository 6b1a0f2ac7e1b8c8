/*
 * Brings the matched players into one room, starts the match and watches over it until it is
 * played. Tick sends the join, the room's answer leads to the controller's synchronization, and
 * after that CheckForGameStart hands over to OnlineSessionEnterMatch. A failed join goes through
 * FailedJoinRoom back to Start until the timeout runs out. Beside this a task asks the backend
 * whether the opponent is still there, and GiveUp is the common way out to Idle.
 */
#include "sdk/match/session_create_match.h"

#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_session.h"
#include "sdk/match/recorded_match.h"
#include "sdk/match/room_protocol.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int64_t JoinRetryMs = 1000;
// The pause between two looks at the players; half of it is the difference in their last
// connections that is still tolerated.
constexpr std::int64_t PresenceCheckMs = 800;

}  // namespace

OnlineSessionCreateMatch::OnlineSessionCreateMatch(PhotonOnlineSession& session, std::string matchId,
                                                   const MatchSetup& matchSetup, std::vector<std::string> userIds,
                                                   std::string ticketId)
    : OnlineSessionState(session),
      m_matchId(std::move(matchId)),
      m_matchSetup(matchSetup),
      m_userIds(std::move(userIds)),
      m_ticketId(std::move(ticketId)) {}

std::string OnlineSessionCreateMatch::UpdateDebugStatus() const {
  const services::IRoom* room = m_session.Room();
  return fmt::format("Create Match{}\nState: {}\nPlayers in Room: {}", m_matchId, base::NameOf(m_state),
                     room ? std::to_string(room->PlayerCount()) : "");
}

void OnlineSessionCreateMatch::ChangeState(EState state) {
  m_state = state;
  Logger::Log("[CreateMatch] Switched state to {}", base::NameOf(state));
}

void OnlineSessionCreateMatch::OnActivate() {
  const User& user = *m_core.User();
  // Set before the first join, because GetMatchTeams later reads alias and stadium from the
  // players' properties.
  m_session.Client().SetLocalProperties(Value::Map({{RoomProtocol::UserPlayFabId, user.PlayFabId()},
                                                    {RoomProtocol::UserAlias, user.Alias()},
                                                    {RoomProtocol::UserStadiumId, user.CurrentStadium()->id}}));
  ChangeState(EState::Start);
  ResetTimeout();
  base::Detach(WatchForTheGone());
}

void OnlineSessionCreateMatch::ResetTimeout() {
  // The game data holds milliseconds, Tick counts in seconds: 15000 becomes 15.
  m_timeout = static_cast<float>(m_core.GameData()->general.createMatchTimeout) / 1000;
}

void OnlineSessionCreateMatch::Tick(float timeDelta) {
  // The clock stands still here, since the controller's wait decides how the synchronization ends.
  if (m_state == EState::WaitingToSync) return;
  // Tested before the subtraction, so a timeout that falls below zero in this tick still lets it
  // act and ends the attempt in the next.
  if (m_timeout <= 0) {
    Logger::Log("TIMEOUT!");
    return GiveUp();
  }
  m_timeout -= timeDelta;

  // JoiningRoom has no branch: it waits for a call-back of the room client, or for the timeout.
  if (m_state == EState::Start) {
    JoinRoom();
  } else if (m_state == EState::WaitingToStart) {
    CheckForGameStart();
  } else if (m_state == EState::FailedJoinRoom && base::Profiler::TimeMs() >= m_failedJoinTimeoutMs) {
    ChangeState(EState::Start);
  }
}

// The session is idle before the controller hears of it, so whatever the controller does in
// response no longer meets this state. The controller must exist.
void OnlineSessionCreateMatch::GiveUp() {
  m_session.ResetRematchData();
  m_session.SetIdleState();
  m_core.MatchController()->MatchRequestCancelled();
}

// The backend saw everybody just now who has a link. One look is not enough: a link may be about to come back.
base::Task<> OnlineSessionCreateMatch::WatchForTheGone() {
  // Ends after two bad looks in a row, thus after 1600 ms at the earliest, or at once when the
  // match is called off. Leaving the loop always means giving up; if the state is replaced first,
  // the task ends with it.
  for (int absences = 0; absences < 2;) {
    co_await base::MainQueue::Delay(PresenceCheckMs);
    const bool isCalledOff = co_await IsCalledOff();
    if (isCalledOff) break;
    std::optional<std::vector<UserStatusOnline>> players = co_await m_core.User()->GetUserStatusOnline(m_userIds);
    // No answer says nothing about the opponent, so the count stays as it is.
    if (!players || players->empty()) continue;
    const auto [first, last] = std::ranges::minmax_element(*players, {}, &UserStatusOnline::lastConnection);
    // Last connections at 1000 and 1500 differ by 500, more than 400, and count as an absence.
    // 1000 and 1300 set the count back to 0. A single entry differs from itself by 0 and never
    // counts.
    absences = last->lastConnection - first->lastConnection > PresenceCheckMs / 2 ? absences + 1 : 0;
  }
  Logger::Log("The opponent will not come.");
  GiveUp();
}

// The other player has given his search up before he heard of this match.
base::Task<bool> OnlineSessionCreateMatch::IsCalledOff() {
  // Without a ticket there is nothing to ask. A failed request counts as "not called off", so
  // trouble with the backend alone does not end the match.
  if (m_ticketId.empty()) co_return false;
  auto answer = co_await m_core.Services().Matchmaking().GetTicket(m_ticketId, m_matchSetup.id);
  co_return answer.Ok() && answer.Result().status == "Canceled";
}

// ---- Into the room

void OnlineSessionCreateMatch::JoinRoom() {
  Logger::Log("Creating new room players={} matchId={}", m_matchSetup.totalPlayers, m_matchId);
  // The match id serves as the room's name, so the players meet whoever comes first. A request
  // that was not sent gets no call-back, hence the change to FailedJoinRoom right here.
  bool isSent = m_session.Client().JoinOrCreateRoom(m_matchId, m_matchSetup.totalPlayers, m_userIds);
  ChangeState(isSent ? EState::JoiningRoom : EState::FailedJoinRoom);
}

// A join that is under way, or has been answered already, is not sent again.
void OnlineSessionCreateMatch::OnConnectedToMaster() {
  // Gives the full time again, which lifts the short limit set by OnDisconnected.
  ResetTimeout();
  if (m_state == EState::FailedJoinRoom) ChangeState(EState::Start);
}

void OnlineSessionCreateMatch::OnDisconnected(services::DisconnectCause cause) {
  OnlineSessionState::OnDisconnected(cause);
  // Only ever shortens the wait: 15 seconds left become 1.3, while 0.5 stay 0.5.
  m_timeout = std::min(m_timeout, RoomProtocol::LongestAbsenceMs / 1000.0f);
  ChangeState(EState::FailedJoinRoom);
}

// Between both being ready and the kick-off nobody comes back.
void OnlineSessionCreateMatch::OnPlayerLeftRoom(const services::RoomPlayer&) {
  if (m_state == EState::WaitingToStart) return GiveUp();
  ChangeState(EState::FailedJoinRoom);
}

void OnlineSessionCreateMatch::OnJoinRoomFailed(std::int16_t, const std::string&) {
  m_failedJoinTimeoutMs = base::Profiler::TimeMs() + JoinRetryMs;
  ChangeState(EState::FailedJoinRoom);
}

void OnlineSessionCreateMatch::OnJoinedRoom() {
  MatchController* match = m_core.MatchController();
  if (!match) return;
  ChangeState(EState::WaitingToSync);
  // Announces this player as ready before waiting for the same from the others.
  match->UpdatePlayerSynchronizationKeyState(true);
  m_core.InvokeOnMatchJoinedRoom();

  // The wait belongs to the controller, which may outlive this state.
  auto whileCurrent = [life = Token()](std::function<void()> action) {
    return [life, action] {
      if (!life.expired()) action();
    };
  };
  base::Detach(match->WaitSynchronizationAsync(
      whileCurrent([this] { ChangeState(EState::WaitingToStart); }),
      [match] { match->SetState(MatchController::EState::CancelMatchDuringWarmUp); },
      whileCurrent([this, match] { match->SetMatchTeams(GetMatchTeams()); })));
}

// One team for each player, by actor number, which both devices see alike.
MatchTeams OnlineSessionCreateMatch::GetMatchTeams() const {
  const services::IRoom& room = *m_session.Room();
  // Teams for an incomplete room would differ between the devices, so a wrong number of players is
  // an exception.
  if (std::ssize(room.Players()) != m_matchSetup.totalPlayers) {
    throw std::runtime_error(fmt::format("The room has {} players", room.Players().size()));
  }
  MatchTeams teams;
  for (const services::RoomPlayer& player : room.Players()) {
    std::string alias = player.properties[RoomProtocol::UserAlias].As<std::string>().value_or("");
    Logger::Log("Actor {}: {} {}{}", player.actor, player.userId, alias,
                player.actor == room.MasterActor() ? " master" : "");
    // The index is the place in the list, not the actor number: actors 1 and 3 become teams 0 and
    // 1.
    teams.push_back(std::make_unique<MatchTeam>(static_cast<std::int32_t>(teams.size())));
    teams.back()->AddMember(CreateOnlineUserController(m_core, player.userId, alias),
                            player.properties[RoomProtocol::UserStadiumId].As<std::string>());
  }
  return teams;
}

// ---- The start: each player waits until the simulation of the one before him runs

void OnlineSessionCreateMatch::CheckForGameStart() try {
  const services::IRoom* room = m_session.Room();
  MatchController& match = *m_core.MatchController();
  if (!room) return;
  std::int32_t actor = m_session.Client().LocalPlayer().actor;
  auto self = std::ranges::find(room->Players(), actor, &services::RoomPlayer::actor);
  // The first in the list waits for nobody. The others look up the actual neighbour's number, as
  // numbers may have gaps: with actors 1 and 3, actor 3 waits for "START1", not "START2".
  if (self != room->Players().begin()) {
    std::int32_t previous = std::prev(self)->actor;
    std::optional<bool> hasStarted = room->Properties()[RoomProtocol::StartKey(previous)].As<bool>();
    if (!hasStarted) Logger::Log("START signal of actor [{}] not ready waiting for it!", previous);
    // A missing property and a false one both mean waiting; Tick asks again next time.
    if (hasStarted != true) return;
  }
  Logger::Log("Entering match! actor number [{}]", actor);
  Logger::Log("Room id:{}", m_matchId);
  // The state changes first, so that what StartOnlineMatch sets off already reaches the new one.
  // This object is deleted later, which is why m_matchId can still be read below.
  m_session.ChangeSessionState(std::make_unique<OnlineSessionEnterMatch>(m_session));
  m_session.ResetRematchData();
  match.StartOnlineMatch(m_matchId);
} catch (const std::exception&) {
  // If the error came before the change of state, the next tick tries again until the timeout.
  Logger::LogException(std::current_exception(), "Error while checking match startup");
}

// ---- Until it is played

void OnlineSessionEnterMatch::ResetTimeout() {
  m_timeout = static_cast<float>(m_core.GameData()->general.enterMatchTimeout) / 1000;
}

void OnlineSessionEnterMatch::Tick(float timeDelta) {
  // With company in the room the clock is wound up again, so only time spent alone or without a
  // room counts.
  if (m_session.Room() && m_session.Room()->PlayerCount() > 1) return ResetTimeout();
  if (m_timeout <= 0) {
    Logger::LogError("Enter Match time out. Invalidating match.");
    m_session.SetIdleState();
  }
  m_timeout -= timeDelta;
}

// The new connection will not lead back into the room.
void OnlineSessionEnterMatch::OnDisconnected(services::DisconnectCause cause) {
  OnlineSessionState::OnDisconnected(cause);
  m_session.SetIdleState();
}

// Unlike while the match is being created, there is no second attempt: one departure ends it.
void OnlineSessionEnterMatch::OnPlayerLeftRoom(const services::RoomPlayer&) {
  Logger::LogError("Player left the room. Invalidating match.");
  m_session.SetIdleState();
}

}  // namespace Kalvon::SDK
