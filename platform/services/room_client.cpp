/*
 * Drives one player's connection, room membership and local copy of the room as a state machine
 * over a link to the hub. Calls such as joining, leaving and raising events hand requests to the
 * link and change the state. Service sends the gathered property writes, exchanges frames with the
 * link and turns what arrived into listener calls, one step at a time. Answers are matched to
 * requests by id, while notices update the mirrored room before the listener hears of them. A
 * connection has to be accepted before a join, and a join before room writes or events.
 */
#include "platform/services/room_client.h"

#include "platform/base/clock.h"
#include "platform/services/hub_finder.h"
#include "platform/services/listeners.h"
#include "platform/services/room_operations.h"

namespace services {
namespace {

// Holds back the report of a failed attempt, not the attempt itself. One begun at 10000 that fails
// at 10020 is reported by the first Service from 10500 on, so a caller that retries from
// OnDisconnected does not spin.
constexpr std::int64_t kLeastAttemptMs = 500;  // the match tries again at once after a failure
constexpr std::int64_t kStatisticsIntervalMs = 1000;

// The client's picture of its room.
class MirroredRoom final : public IRoom {
 public:
  const std::string& Name() const override { return name; }
  std::int32_t MaxPlayers() const override { return state.maxPlayers; }
  // Inactive players stay in the list, so this can be less than Players().size().
  std::int32_t PlayerCount() const override {
    return static_cast<std::int32_t>(std::ranges::count(state.players, false, &RoomPlayer::inactive));
  }
  const std::vector<RoomPlayer>& Players() const override { return state.players; }
  std::int32_t MasterActor() const override { return state.master; }
  const Value& Properties() const override { return state.properties; }
  // The change goes into unsent alone: Properties() shows the old value until the hub's
  // RoomProperties notice comes back, which the writer receives too. Outside the Joined state
  // nothing is stored and the result is false.
  bool SetProperties(Value changed) override {
    if (writable) MergeProperties(unsent, changed);
    return writable;
  }

  RoomPlayer* Player(std::int32_t actor) {
    auto found = std::ranges::find(state.players, actor, &RoomPlayer::actor);
    return found != state.players.end() ? &*found : nullptr;
  }
  void Remove(std::int32_t actor) {
    std::erase_if(state.players, [&](const RoomPlayer& player) { return player.actor == actor; });
  }
  // Keeps the list sorted by actor with one entry each. The old entry goes first, because a player
  // who returns to his seat enters again under the same actor number. Adding 2 to 1 and 3 finds 3
  // as the lower bound and inserts before it.
  void Add(const RoomPlayer& player) {
    Remove(player.actor);
    state.players.insert(std::ranges::lower_bound(state.players, player.actor, {}, &RoomPlayer::actor), player);
  }

  std::string name;  // outlasts the room, for ReconnectAndRejoin
  JoinedRoom state;
  bool writable = false;
  Value unsent;
};

// Only Service calls listeners, and a listener may destroy the client: nothing follows a call unless Tell allows it.
class RoomClient final : public IRoomClient, public base::Lifetime {
 public:
  explicit RoomClient(std::shared_ptr<HubFinder> finder) : m_finder(std::move(finder)) {
    // The state is left alone here, so the next Service finds the link ended and reports it like
    // any other loss.
    m_finder->closing.Add(*this, [this] { m_link.Close(); });
  }

  void AddListener(IRoomListener* listener) override { m_listeners.Add(listener); }
  void RemoveListener(IRoomListener* listener) override { m_listeners.Remove(listener); }

  // The hub learns of these from the connect request, so a change made while connected reaches it
  // with the next connection.
  void SetIdentity(RoomIdentity identity) override {
    m_identity = std::move(identity);
    m_self.userId = m_identity.userId;
    m_self.nickname = m_identity.nickname;
  }

  bool ConnectToRegion(std::string) override { return Connect(/*rejoin=*/false); }
  bool ConnectToAddress(std::string) override { return false; }
  bool ReconnectAndRejoin() override { return !m_room.name.empty() && Connect(/*rejoin=*/true); }

  void Disconnect() override {
    if (m_state == State::Disconnected) return;
    // Must come before the state changes, since SendWrites does nothing outside Joined.
    SendWrites();
    m_link.Close();
    SetState(State::Disconnected);
    // The listener hears of it from the next Service. A count rather than a flag, so that
    // disconnecting, connecting and disconnecting again in between gives two reports.
    ++m_unreportedDisconnections;
  }

  bool JoinOrCreateRoom(std::string name, std::int32_t maxPlayers, std::vector<std::string> expectedUserIds) override {
    return Join(op::room::JoinOrCreateRoom, name, maxPlayers, expectedUserIds);
  }
  bool RejoinRoom(std::string name) override { return Join(op::room::RejoinRoom, name); }

  // Nobody waits for the answer: the hub takes the requests of a link in order, so a join may follow at once.
  bool LeaveRoom() override {
    if (m_state != State::Joined) return false;
    // Writes go ahead of the request, because the hub refuses them once the player is outside the
    // room.
    SendWrites();
    Send(op::room::LeaveRoom, {});
    // Until Service moves on from Leaving, the room can still be read but no longer written.
    SetState(State::Leaving);
    return true;
  }

  bool RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> content,
                  std::vector<std::int32_t> targets) override {
    // Events do not wait for Service as property writes do: one raised after SetProperties in the
    // same frame is handed to the link before that write.
    std::string attachment(reinterpret_cast<const char*>(content.data()), content.size());
    return m_state == State::Joined && Send(op::room::RaiseEvent, std::move(attachment), code, targets);
  }

  // Kept twice: m_self gathers everything for the next join, and m_unsentOfSelf holds what the hub
  // has yet to hear in the current room.
  void SetLocalProperties(Value changed) override {
    MergeProperties(m_self.properties, changed);
    MergeProperties(m_unsentOfSelf, changed);
  }

  void Service() override {
    // Writes that listeners make further down wait for the next Service, unless the client leaves
    // or disconnects first.
    SendWrites();
    AskForStatistics();
    Flush();
    // The token tells whether a listener has destroyed the client; it is tested before
    // DispatchNext touches any member.
    for (auto life = Token(); !life.expired() && DispatchNext();) {
    }
  }

  void Flush() override {
    // Received frames stay in the link until Service takes them, so calling this alone changes
    // neither the room nor the state.
    m_link.Flush();
    m_link.Receive();
  }

  IRoom* Room() override { return InRoom() ? &m_room : nullptr; }

  const RoomPlayer& LocalPlayer() const override {
    // In a room this is the mirror's entry, whose properties are those the hub has confirmed; a
    // value just set locally shows there only after its notice.
    const std::vector<RoomPlayer>& players = m_room.Players();
    auto found = std::ranges::find(players, m_room.state.actor, &RoomPlayer::actor);
    return InRoom() && found != players.end() ? *found : m_self;
  }

  bool Connected() const override { return m_state != State::Disconnected && m_state != State::Connecting; }
  bool ConnectedAndReady() const override { return m_state == State::ConnectedToMaster || m_state == State::Joined; }
  bool InRoom() const override { return m_state == State::Joined || m_state == State::Leaving; }
  std::int32_t RoundTripTimeMs() const override { return m_roundTripMs; }
  std::int32_t RoomCount() const override { return m_statistics.rooms; }
  std::int32_t PlayersInRooms() const override { return m_statistics.playersInRooms; }
  std::string StateName() const override { return std::string(base::NameOf(m_state)); }

 private:
  enum class State { Disconnected, Connecting, ConnectedToMaster, Joining, Joined, Leaving };

  void SetState(State state) {
    m_state = state;
    // Tied to the state here so that MirroredRoom can refuse writes without knowing the client.
    m_room.writable = state == State::Joined;
  }

  // Requests.

  template <class R, class... A>
  bool Send(const Operation<R(A...)>& operation, std::string attachment, const std::type_identity_t<A>&... arguments) {
    // Ids start at 1, which leaves 0 free to mean no request. Callers read m_lastId right after
    // Send to learn the id their answer will bear.
    Frame request = RequestFrame(Service::Rooms, ++m_lastId, operation.name, operation.Pack(arguments...));
    request.attachment = std::move(attachment);
    return m_link.Send(request);
  }

  bool Connect(bool rejoin) {
    // An attempt still in the Connecting state does not count as connected, so a new call replaces
    // it.
    if (m_identity.token.empty() || Connected()) return false;
    m_link = m_finder->Connect(/*isForRooms=*/true);
    const RoomIdentity& who = m_identity;
    if (!Send(op::room::Connect, {}, who.applicationId, who.applicationVersion, who.userId, who.nickname, who.token)) {
      // Even then the result is true: the closed link lets DispatchNext report the failure in the
      // usual way.
      m_link.Close();
    }
    SetState(State::Connecting);
    m_awaitedId = m_lastId;
    m_rejoinWhenConnected = rejoin;
    m_endCause = DisconnectCause::ConnectionLost;
    m_earliestFailure = base::SteadyNow() + kLeastAttemptMs;
    // An answer still owed by the former link will not come, and a number left here would stop
    // AskForStatistics for good.
    m_statisticsId = 0;
    return true;
  }

  template <class JoinOperation, class... A>
  bool Join(const JoinOperation& operation, const std::string& name, const A&... arguments) {
    // Sends all local properties, not just the recent ones, as the hub may know none of them.
    if (m_state != State::ConnectedToMaster || !Send(operation, {}, name, arguments..., m_self.properties)) {
      return false;
    }
    SetState(State::Joining);
    m_awaitedId = m_lastId;
    m_wantedRoom = name;
    // The join has just carried these. What is set from now until the answer gathers here again
    // and goes out once Joined.
    m_unsentOfSelf = {};
    return true;
  }

  // Not by Flush: the others must never see a value that is overwritten within the same frame.
  void SendWrites() {
    if (m_state != State::Joined) return;
    if (!m_room.unsent.IsNone()) Send(op::room::SetProperties, {}, std::exchange(m_room.unsent, {}));
    if (!m_unsentOfSelf.IsNone()) Send(op::room::SetLocalProperties, {}, std::exchange(m_unsentOfSelf, {}));
  }

  void AskForStatistics() {
    // One request at a time, and at least a second between them. Asked at 5000 and answered at
    // 5040, it gives a round trip of 40 and asks again from 6000 on.
    std::int64_t now = base::SteadyNow();
    if (!Connected() || m_statisticsId != 0 || now < m_statisticsAsked + kStatisticsIntervalMs) return;
    Send(op::room::Statistics, {});
    m_statisticsId = m_lastId;
    m_statisticsAsked = now;
  }

  // What the listeners hear.

  bool DispatchNext() {
    // Makes at most one step and says whether there was one. Own disconnections come first, so
    // that a client already connecting again hears of the old end before anything of the new link.
    if (m_unreportedDisconnections > 0) {
      --m_unreportedDisconnections;
      m_listeners.Tell(&IRoomListener::OnDisconnected, DisconnectCause::ClientLogic);
    } else if (m_state == State::Leaving) {
      // Precedes the taking of frames, so notices of the old room still queued find the state no
      // longer Joined and are dropped.
      SetState(State::ConnectedToMaster);
      if (m_listeners.Tell(&IRoomListener::OnLeftRoom) && Connected()) {
        m_listeners.Tell(&IRoomListener::OnConnectedToMaster);
      }
    } else if (std::optional<Frame> frame = m_link.Take()) {
      if (frame->kind == FrameKind::Answer) OnAnswer(frame->id, frame->Result());
      if (frame->kind == FrameKind::Notice) OnNotice(*frame);
    } else if (m_link.Ended() &&
               (Connected() || (m_state == State::Connecting && base::SteadyNow() >= m_earliestFailure))) {
      // Reached when no frame is left to take, so a Closed notice that came ahead of the end has
      // already set m_endCause. The cause is passed as a copy, because the listener may destroy
      // the client.
      SetState(State::Disconnected);
      m_listeners.Tell(&IRoomListener::OnDisconnected, DisconnectCause(m_endCause));
    } else {
      return false;
    }
    return true;
  }

  void OnAnswer(std::uint32_t id, const Outcome<Value>& answer) {
    if (id == m_statisticsId) {
      m_statisticsId = 0;
      // Includes the time the answer waited for Service to dispatch it.
      m_roundTripMs = static_cast<std::int32_t>(base::SteadyNow() - m_statisticsAsked);
      if (answer.Ok()) FromValue(answer.Result(), m_statistics);
    } else if (id == m_awaitedId && m_state == State::Connecting) {
      OnConnectAnswer(answer.Ok());
    } else if (id == m_awaitedId && m_state == State::Joining) {
      OnJoinAnswer(answer);
    }
  }

  void OnConnectAnswer(bool accepted) {
    if (!accepted) {
      // The state stays Connecting, so the refusal is reported once the link has ended and the
      // least attempt time is over.
      m_endCause = DisconnectCause::AuthenticationFailed;
      return m_link.Close();
    }
    SetState(State::ConnectedToMaster);
    // When rejoining, the listener is not told of the connection; it next hears the outcome of the
    // join.
    if (!m_rejoinWhenConnected) {
      m_listeners.Tell(&IRoomListener::OnConnectedToMaster);
    } else if (!RejoinRoom(m_room.name)) {
      m_link.Close();
    }
  }

  void OnJoinAnswer(const Outcome<Value>& answer) {
    // Cleared whatever the outcome, so that a later ordinary join that fails does not announce the
    // connection a second time.
    bool unannounced = std::exchange(m_rejoinWhenConnected, false);
    if (!answer.Ok()) {
      SetState(State::ConnectedToMaster);
      const ServiceError& error = answer.Error();
      // Who came back for his room has not yet heard that he is connected, which is where he stays.
      if (m_listeners.Tell(&IRoomListener::OnJoinRoomFailed, static_cast<std::int16_t>(error.code), error.message) &&
          unannounced && Connected()) {
        m_listeners.Tell(&IRoomListener::OnConnectedToMaster);
      }
      return;
    }

    // Also resets writable, which is why SetState(Joined) has to follow.
    m_room = {};
    m_room.name = m_wantedRoom;
    if (!FromValue(answer.Result(), m_room.state)) return m_link.Close();
    SetState(State::Joined);
    if (m_room.state.created && !m_listeners.Tell(&IRoomListener::OnCreatedRoom)) return;
    // The listener may have left or disconnected in OnCreatedRoom.
    if (m_state == State::Joined) m_listeners.Tell(&IRoomListener::OnJoinedRoom);
  }

  void OnNotice(const Frame& notice) {
    // Runs the handler if the notice bears the operation's name and its arguments unpack;
    // otherwise nothing happens. Should a listener destroy the client, the calls that follow
    // compare names in the notice and touch no member.
    auto on = [&](const auto& operation, auto handler) {
      if (notice.Operation() != operation.name) return;
      if (auto arguments = operation.Unpack(notice.Arguments()); arguments.Ok()) {
        std::apply(handler, arguments.Result());
      }
    };
    on(op::room::Closed, [&](DisconnectCause cause) { m_endCause = cause; });
    if (m_state != State::Joined) return;  // of a room that has been left

    on(op::room::Event, [&](std::int32_t code, std::int32_t sender) {
      // Points into the notice, so a listener that needs the content after the call has to copy
      // it.
      std::span content(reinterpret_cast<const std::uint8_t*>(notice.attachment.data()), notice.attachment.size());
      m_listeners.Tell(&IRoomListener::OnEvent, static_cast<std::uint8_t>(code), content, sender);
    });
    on(op::room::RoomProperties, [&](const Value& changed) {
      MergeProperties(m_room.state.properties, changed);
      m_listeners.Tell(&IRoomListener::OnRoomPropertiesUpdate, changed);
    });
    on(op::room::PlayerEntered, [&](const RoomPlayer& player) {
      m_room.Add(player);
      m_listeners.Tell(&IRoomListener::OnPlayerEnteredRoom, player);
    });
    on(op::room::PlayerLeft, [&](std::int32_t actor, bool inactive) {
      RoomPlayer* player = m_room.Player(actor);
      if (!player) return;
      player->inactive = inactive;
      // Copied before Remove, which would leave the pointer dangling.
      RoomPlayer gone = *player;
      if (!inactive) m_room.Remove(actor);
      m_listeners.Tell(&IRoomListener::OnPlayerLeftRoom, gone);
    });
    on(op::room::PlayerProperties, [&](std::int32_t actor, const Value& changed) {
      RoomPlayer* player = m_room.Player(actor);
      if (!player) return;
      MergeProperties(player->properties, changed);
      m_listeners.Tell(&IRoomListener::OnPlayerPropertiesUpdate, RoomPlayer(*player), changed);
    });
    on(op::room::MasterSwitched, [&](std::int32_t actor) {
      m_room.state.master = actor;
      // The new master is recorded even if his actor is unknown here, but then the listener is not
      // told.
      if (RoomPlayer* master = m_room.Player(actor)) {
        m_listeners.Tell(&IRoomListener::OnMasterClientSwitched, RoomPlayer(*master));
      }
    });
  }

  std::shared_ptr<HubFinder> m_finder;
  Link m_link;
  Listeners<IRoomListener> m_listeners;
  RoomIdentity m_identity;
  RoomPlayer m_self;  // outside a room; has every property that was ever set
  Value m_unsentOfSelf;
  MirroredRoom m_room;

  State m_state = State::Disconnected;
  std::uint32_t m_lastId = 0;
  std::uint32_t m_awaitedId = 0;  // of the connect or join request
  std::string m_wantedRoom;
  bool m_rejoinWhenConnected = false;
  DisconnectCause m_endCause = DisconnectCause::ConnectionLost;
  std::int64_t m_earliestFailure = 0;
  int m_unreportedDisconnections = 0;

  std::uint32_t m_statisticsId = 0;  // 0: not asked
  std::int64_t m_statisticsAsked = -kStatisticsIntervalMs;
  RoomStatistics m_statistics;
  std::int32_t m_roundTripMs = 0;
};

}  // namespace

std::unique_ptr<IRoomClient> MakeRoomClient(std::shared_ptr<HubFinder> finder) {
  return std::make_unique<RoomClient>(std::move(finder));
}

}  // namespace services
