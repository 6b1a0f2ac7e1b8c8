/*
 * Holds the connection to the room server and runs online play as a chain of states, of which one
 * is current at a time. Ticks, room call-backs and the game's match signals go to the current
 * state, and ChangeSessionState is where one state gives way to the next. Connecting runs beside
 * this as a coroutine that waits, asks for a token and tries again. The constructor sets the idle
 * state, but nothing is heard from the server until Init adds the listener and begins to connect.
 */
#include "sdk/match/online_session.h"

#include <fmt/ranges.h>

#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/events/events.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/room_protocol.h"
#include "sdk/match/session_create_match.h"
#include "sdk/match/session_match.h"
#include "sdk/match/session_matchmaking.h"
#include "sdk/match/session_rejoin.h"
#include "sdk/user/other_account.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Photon keeps the rooms of its regions apart, so devices have to be in the same region to meet.
constexpr const char* RoomRegion = "us";
constexpr std::int64_t TokenRetryMs = 500;
constexpr std::uint8_t LastLoggedEventCode = 19;  // the simulation's codes lie above

// What the other device sends may be anything, and must not end the rest of the tick.
template <class F>
void Guard(const OnlineSessionState& state, std::string_view doing, F action) {
  // The state's name is read after the action has failed, so the caller must keep the state alive
  // even if the action replaces it. Exceptions not derived from std::exception pass through.
  try {
    action();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while {} state {}", doing, state.Name());
  }
}

// Takes the shared pointer by value: a call-back may change the session's state, and this copy
// keeps the old one alive until the call returns. The method is named through the listener
// interface, and the state's own override runs.
template <class... Parameters, class... Arguments>
void Forward(std::shared_ptr<OnlineSessionState> state, void (services::IRoomListener::*callback)(Parameters...),
             Arguments&&... arguments) {
  Guard(*state, "handling a room call-back in", [&] { (*state.*callback)(arguments...); });
}

}  // namespace

std::string RematchData::ToString() const {
  return fmt::format("Rematch data:\n RoomId: {}\n UserIDs: {}", roomId, fmt::join(userIds, ","));
}

// The idle state is set in the body, when the client already exists. From then on there is a
// current state, which is why the other methods use m_sessionState without a check.
PhotonOnlineSession::PhotonOnlineSession(Core& core) : m_core(core), m_client(core.Services().CreateRoomClient()) {
  SetIdleState();
}

PhotonOnlineSession::~PhotonOnlineSession() { Cleanup(); }

void PhotonOnlineSession::Init() {
  // The listener comes before the connection, so that the first call-backs are not missed.
  m_client->AddListener(this);
  base::Detach(ConnectToPhoton(0));
}

void PhotonOnlineSession::Cleanup() {
  EndLifetime();
  m_sessionState->EndLifetime();
  // Removed before disconnecting, so that the disconnection made here is not reported to a session
  // that is being taken down.
  m_client->RemoveListener(this);
  m_client->Disconnect();
}

void PhotonOnlineSession::Tick(float timeDelta) {
  // Runs before the state is picked, so that a change of state made by a room call-back already
  // counts in this tick.
  m_client->Service();
  // Every other state serves a match controller, and may count on one.
  if (!m_core.MatchController() && !m_sessionState->IsIdle()) SetIdleState();
  // This copy keeps the state alive while it ticks, even if its own tick moves the session on to
  // another state.
  std::shared_ptr<OnlineSessionState> state = m_sessionState;
  Guard(*state, "ticking", [&] { state->Tick(timeDelta); });
}

void PhotonOnlineSession::ApplicationPaused(bool paused) { m_sessionState->ApplicationPaused(paused); }

// ---- States

void PhotonOnlineSession::ChangeSessionState(std::unique_ptr<OnlineSessionState> newState) {
  std::shared_ptr<OnlineSessionState> state = std::move(newState);
  Logger::Log("Switching session state {} to {} ...", m_sessionState ? m_sessionState->Name() : "None", state->Name());
  if (std::shared_ptr<OnlineSessionState> old = m_sessionState) {
    // The old state is deactivated while it is still the current one. An exception here is logged
    // and does not stop the change.
    Guard(*old, "deactivating", [&] { old->OnDeactivate(); });
    old->EndLifetime();
    base::MainQueue::Post([old] {});  // it may be the one that has asked for the change
  }
  // Set before the activation, so that a state which moves on at once is itself found as the old
  // one and deactivated. If A activates and leads to B, the inner call reports B, and the outer
  // call, seeing that A is no longer current, reports nothing.
  m_sessionState = state;
  Guard(*state, "activating", [&] { state->OnActivate(); });
  // The call-back may clear itself, and the activation may have led on to yet another state.
  if (ChangeCallback callback = m_onChangeState; callback && state == m_sessionState) callback(*state);
}

void PhotonOnlineSession::SetIdleState() { ChangeSessionState(std::make_unique<OnlineSessionIdle>(*this)); }

void PhotonOnlineSession::FindMatch(const EventDefinition& event, Value displayData) {
  // Started before the change of state, so that the time spent activating matchmaking is counted.
  // SendMatchmakingAnalytics takes this timer and ends it.
  m_matchmakingTimer = base::Profiler::BeginTimer("matchmaking_start", true);
  ChangeSessionState(std::make_unique<OnlineSessionMatchmaking>(*this, event, std::move(displayData)));
}

void PhotonOnlineSession::CancelMatchRequest() {
  Logger::Log("[PhotonOnlineSession] Cancel match request!");
  // The rematch is forgotten before the state hears of the cancellation; what follows from that is
  // up to the state.
  ResetRematchData();
  m_sessionState->OnCancelMatchRequest();
}

void PhotonOnlineSession::SetRematchData(std::vector<std::string> userIds, std::string roomId) {
  // The event comes from the current match controller, so this must be called while there is one.
  m_rematchData = RematchData{std::move(roomId), std::move(userIds), m_core.MatchController()->Event()};
  Logger::Log("{}", m_rematchData->ToString());
}

void PhotonOnlineSession::SetupRematch() {
  // Throws when no rematch has been set; SetRematchData has to come first.
  const RematchData& rematch = m_rematchData.value();
  ChangeSessionState(
      std::make_unique<OnlineSessionCreateMatch>(*this, rematch.roomId, *rematch.event->matchSetup, rematch.userIds));
}

// If the client turns the request down, the state stays as it was. Otherwise the rejoin state is
// in place to hear whether the room was joined. As that state is not idle, Tick falls back to idle
// unless there is a match controller by then.
bool PhotonOnlineSession::ReJoinMatch(const std::string& matchId) {
  Logger::Log("ReJoin match {}", matchId);
  m_client->SetLocalProperties(Value::Map({{RoomProtocol::UserAlias, m_core.User()->Alias()}}));
  if (!m_client->RejoinRoom(matchId)) return false;
  ChangeSessionState(std::make_unique<OnlineSessionRejoin>(*this, matchId));
  return true;
}

void PhotonOnlineSession::SignalSimulationStarted() {
  if (!Room()) return;
  std::int32_t actor = m_client->LocalPlayer().actor;
  Logger::Log("Setting START signal of actor [{}]", actor);
  // The key contains the actor's number, so each device sets its own flag and does not overwrite
  // another's.
  Room()->SetProperties(Value::Map({{RoomProtocol::StartKey(actor), true}}));
}

void PhotonOnlineSession::MatchStarted() {
  Logger::Log("[PhotonOnlineSession] match started!");
  ChangeSessionState(std::make_unique<OnlineSessionMatch>(*this));
}

void PhotonOnlineSession::MatchFinish() {
  Logger::Log("[PhotonOnlineSession] match finish!");
  // Unlike MatchStarted, this changes no state itself; the current state decides what the end of
  // the match means.
  m_sessionState->OnMatchFinish();
}

void PhotonOnlineSession::MatchResult() {
  Logger::Log("[PhotonOnlineSession] match result!");
  m_sessionState->OnMatchResult();
}

// The idle state leaves the room.
void PhotonOnlineSession::ExitCurrentMatch() {
  Logger::Log("PhotonOnlineSession Exit current match!");
  SetIdleState();
  Logger::Log("Leaving room");
}

// ---- The connection

bool PhotonOnlineSession::IsConnectionReady() const {
  // The recorded state alone is not enough: OnDisconnected leaves it as it is, so the client is
  // asked as well.
  return m_connectionState == EConnectionState::Connected && m_client->ConnectedAndReady();
}

std::int64_t PhotonOnlineSession::RoundtripTime() const { return m_client->RoundTripTimeMs(); }
std::string PhotonOnlineSession::MatchmakingVersion() const { return m_core.Version()->MatchmakingVersion(); }

void PhotonOnlineSession::ChangeConnectionState(EConnectionState state) {
  m_connectionState = state;
  Logger::Log("Switched connection state to {}", base::NameOf(state));
}

void PhotonOnlineSession::Reconnect() {
  // A connection may be lost before the game data is there; the delay then comes from a
  // default-made GeneralGameData.
  const GameData* data = m_core.GameData();
  base::Detach(ConnectToPhoton((data ? data->general : GeneralGameData()).photonReconnectDelay));
}

base::Task<> PhotonOnlineSession::ConnectToPhoton(std::int64_t delayMs) {
  // One attempt at a time: a call made while another is waiting or asking for a token returns at
  // once, and its delay is ignored.
  if (std::exchange(m_isAboutToConnect, true)) co_return;
  // Clears the flag on each way out, an exception included; otherwise later attempts would all be
  // turned away.
  base::OnExit done([this] { m_isAboutToConnect = false; });
  if (delayMs > 0) co_await base::MainQueue::Delay(delayMs);

  const std::string address = m_core.Config().photonServerAddress;
  // A configured address takes precedence over the region. A failure there is logged and not tried
  // again by this coroutine.
  if (!address.empty()) co_return ConnectToServerByAddress(address);
  while (true) {
    // False means that no token was had or that another account is being looked into, and both are
    // tried again after 500 ms. True means that connecting has begun or was done already; the
    // outcome arrives through the call-backs.
    bool hadToken = co_await ConnectToRegionServer();
    if (hadToken) co_return;
    co_await base::MainQueue::Delay(TokenRetryMs);
  }
}

// A developer's own server, which asks for no token.
void PhotonOnlineSession::ConnectToServerByAddress(const std::string& address) {
  const std::string& userId = m_core.User()->PlayFabId();
  m_client->SetIdentity({"Master", MatchmakingVersion(), userId, userId, {}});
  if (!m_client->ConnectToAddress(address)) Logger::LogError("Cannot connect to the room server at {}", address);
}

base::Task<bool> PhotonOnlineSession::ConnectToRegionServer() {
  if (m_client->Connected()) co_return true;
  if (LooksIntoOtherAccount(*m_core.User())) co_return false;  // the rooms would take him for the other player
  // Stays at Connecting when the token fails, while ConnectToPhoton waits for its next try.
  ChangeConnectionState(EConnectionState::Connecting);
  const std::string applicationId = m_core.Config().photonAppId;
  services::Outcome<std::string> token = co_await m_core.Services().Players().GetRealtimeToken(applicationId);
  if (!token.Ok()) {
    Logger::LogError(ErrorCodesCore::BootFailedToInitPhoton, "{}", token.Error().message);
    co_return false;
  }
  // Taken after the wait for the token, so that no reference to the user's data is held across it.
  const std::string& userId = m_core.User()->PlayFabId();
  Logger::Log("Connecting to region {} with version {}", RoomRegion, MatchmakingVersion());
  m_client->SetIdentity({applicationId, MatchmakingVersion(), userId, userId, token.Result()});
  m_client->ConnectToRegion(RoomRegion);
  co_return true;
}

// ---- Call-backs of the room client

void PhotonOnlineSession::OnConnectedToMaster() {
  Logger::Log("OnConnectedToMaster");
  m_lastOperationFailed = false;
  // The session's own fields are updated before the state is told, so a state that asks
  // IsConnectionReady in its call-back sees the new value.
  ChangeConnectionState(EConnectionState::Connected);
  Forward(m_sessionState, &IRoomListener::OnConnectedToMaster);
}

void PhotonOnlineSession::OnDisconnected(services::DisconnectCause cause) {
  Logger::LogError("OnDisconnected {}", base::NameOf(cause));
  m_lastOperationFailed = true;
  // Any other cause clears the flag, as does joining a room. No reconnection starts here; the
  // state is told and can react.
  m_wasReplaced = cause == services::DisconnectCause::Replaced;
  Forward(m_sessionState, &IRoomListener::OnDisconnected, cause);
}

void PhotonOnlineSession::OnCreatedRoom() {
  Logger::Log("OnCreatedRoom");
  Forward(m_sessionState, &IRoomListener::OnCreatedRoom);
}

void PhotonOnlineSession::OnJoinedRoom() {
  if (!Room()) return;  // left again by the state that heard of its creation
  const std::string& userId = m_core.User()->UserID();
  Logger::Log("OnJoinedRoom {} as {}", Room()->Name(), userId);
  m_lastOperationFailed = false;
  m_wasReplaced = false;
  if (const MatchController* match = m_core.MatchController()) {
    // Publishes this user's own record under a key made from the user id, before the state hears
    // of the join. Without a match controller there is nothing to publish.
    Room()->SetProperties(
        Value::Map({{RoomUserData::GetSyncedDataKeyForUser(userId), match->MatchmakingSyncedData()}}));
  }
  Forward(m_sessionState, &IRoomListener::OnJoinedRoom);
}

void PhotonOnlineSession::OnJoinRoomFailed(std::int16_t returnCode, const std::string& message) {
  Logger::LogError("OnJoinRoomFailed {} {}", returnCode, message);
  Forward(m_sessionState, &IRoomListener::OnJoinRoomFailed, returnCode, message);
  m_lastOperationFailed = false;
}

void PhotonOnlineSession::OnLeftRoom() {
  Logger::Log("OnLeftRoom");
  m_lastOperationFailed = false;
  Forward(m_sessionState, &IRoomListener::OnLeftRoom);
}

void PhotonOnlineSession::OnPlayerEnteredRoom(const services::RoomPlayer& player) {
  Logger::Log("OnPlayerEnteredRoom {}", player.nickname);
  // The session keeps no count of the players here; what an arrival means depends on the state.
  Forward(m_sessionState, &IRoomListener::OnPlayerEnteredRoom, player);
}

void PhotonOnlineSession::OnPlayerLeftRoom(const services::RoomPlayer& player) {
  Logger::Log("OnPlayerLeftRoom {}", player.nickname);
  Forward(m_sessionState, &IRoomListener::OnPlayerLeftRoom, player);
}

void PhotonOnlineSession::OnPlayerPropertiesUpdate(const services::RoomPlayer& player, const Value& changed) {
  Logger::Log("OnPlayerPropertiesUpdate {}", player.nickname);
  Forward(m_sessionState, &IRoomListener::OnPlayerPropertiesUpdate, player, changed);
}

void PhotonOnlineSession::OnMasterClientSwitched(const services::RoomPlayer& player) {
  Logger::Log("OnMasterClientSwitched {}", player.nickname);
  Forward(m_sessionState, &IRoomListener::OnMasterClientSwitched, player);
}

// Before the teams are known, the wait for the players reads their records and refuses a damaged one.
void PhotonOnlineSession::OnRoomPropertiesUpdate(const Value& changed) {
  Logger::Log("OnRoomPropertiesUpdate");
  // The state goes first, since its reaction may change the controller or its teams, which are
  // looked up afterwards.
  Forward(m_sessionState, &IRoomListener::OnRoomPropertiesUpdate, changed);
  MatchController* match = m_core.MatchController();
  auto isRecord = [](const Value::Entry& entry) { return RoomUserData::UserIdOfKey(entry.first).has_value(); };
  if (!match || match->Teams().empty() || std::ranges::none_of(changed.Entries(), isRecord)) return;
  // Reached only when the teams are known and at least one changed key is a player's record. It
  // has a guard of its own, so a failure in the state's call-back does not keep the match from
  // being told.
  Guard(*m_sessionState, "reading the players' data in", [&] { match->InvokePlayerMatchPropertiesUpdated(); });
}

void PhotonOnlineSession::OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t senderActor) {
  // Drops events that arrive when the connection or the room is already gone.
  if (!m_client->Connected() || !InRoom()) return;
  // Subscribers come before the state, and if one of them changes the state, the new one gets the
  // event below. The span does not own its bytes, so a receiver that wants to keep them must copy
  // them.
  Guard(*m_sessionState, "passing on a room event in", [&] { OnEventReceived.Raise(code, content, senderActor); });
  // Codes 0 to 19 are logged; 20 and above are passed on without a line in the log.
  if (code <= LastLoggedEventCode) Logger::Log("Event Received {}", code);
  Forward(m_sessionState, &IRoomListener::OnEvent, code, content, senderActor);
}

// ---- Analytics

void PhotonOnlineSession::SendMatchmakingAnalytics(const std::optional<std::string>& matchId, Value opponentData) {
  // Taking the timer away makes this report at most once per search. A second call, or one without
  // a search before it, finds no timer and sends nothing.
  std::shared_ptr<base::Profiler::Timer> timer = std::exchange(m_matchmakingTimer, nullptr);
  if (!timer) return;
  base::Profiler::EndTimer(timer);

  const User& user = *m_core.User();
  const MatchController* match = m_core.MatchController();
  // The match id decides between success and cancellation. With "r1", match_id is "r1" and
  // type_of_match is empty; without an id, match_id is empty and type_of_match is "canceled".
  Value data = Value::Map({{"time_to_match", timer->ElapsedTimeMs()},
                           {"type_of_match", matchId ? Value() : Value("canceled")},
                           {"player_trophies", user.SkillRating()},
                           {"match_id", matchId ? Value(*matchId) : Value()},
                           {"stadium", user.CurrentStadiumIndex()},
                           {"match_type", match ? match->Setup()->id : ""}});
  if (match) {
    if (opponentData.IsNone()) {
      // Fills in the same keys with blanks when no opponent is known, so that they are present in
      // the event in either case.
      opponentData = Value::Map({{"opponent_player_id", ""},
                                 {"opponent_level", ""},
                                 {"opponent_xp", ""},
                                 {"opponent_stadium", ""},
                                 {"opponent_trophies", ""},
                                 {"is_bot_opponent", 0}});
    }
    // The order settles clashes: an opponent's key replaces one set above, while the tier, type,
    // result and streak set below replace the opponent's.
    for (const auto& [key, value] : opponentData.Entries()) data.Set(key, value);
    const EventProgress* progress = user.EventsState().GetEventProgress(match->Event()->id);
    // A player without progress in this event counts as tier 0.
    data.Set("event_tier", progress ? progress->HighestCompletedStep() : 0);
    data.Set("type", match->Event()->id);
    data.Set("result", matchId ? "completed" : "canceled");
    // A missing streak rating, or one that is not an integer, is sent as 0.
    data.Set("streak_skill_rating", match->OpponentAttributes()["StreakSkillRating"].As<std::int32_t>().value_or(0));
  }
  Analytics::SendMatchmakingComplete(data, opponentData);
}

}  // namespace Kalvon::SDK
