/*
 * Connects a second room client under another player's identity and walks it through an online
 * match step by step. Meet gets a room name from the queue, Enter joins the room, Introduce and
 * BeReady write the room properties, and Play does it all in that order. The client moves on only
 * while the game runs, because Serve takes its turns on the main queue; hence the waits here run
 * the game. Events from the room collect in received.
 */
#pragma once
// The other player of an online match, played by the test: it speaks to the real queue and the real room, and may send
// what no honest program would.

#include "plain_game.h"
#include "platform/base/main_queue.h"
#include "platform/services/services.h"
#include "sdk/core/version_handler.h"
#include "sdk/match/room_protocol.h"

namespace Kalvon::SDK {

class Rival : public base::Lifetime, private services::IRoomListener {
 public:
  using EventCode = RoomProtocol::EventCode;
  static constexpr const char* Queue = "ladderOnline";

  explicit Rival(PlainGame& game)
      : m_game(game), m_player(game.Other("rival")), client(m_player.Services().CreateRoomClient()) {
    std::string token = game.Await(m_player.Services().Players().GetRealtimeToken("")).Result();
    client->SetIdentity({"", game.Session().MatchmakingVersion(), Id(), Id(), token});
    client->SetLocalProperties(Value::Map({{RoomProtocol::UserAlias, "Zoë"}}));
    client->AddListener(this);
    client->ConnectToRegion("us");
    // The loop must be running before the wait below, since it is what services the client while
    // it connects.
    base::Detach(Serve());
    game.RunUntil([&] { return client->ConnectedAndReady(); });
  }
  // Serve has no exit of its own and uses the client, so the lifetime ends before the members are
  // destroyed.
  ~Rival() { EndLifetime(); }

  const std::string& Id() const { return m_player.Id(); }

  // Both ask for a match. Whoever enters its room first gets the first team.
  std::string Meet() {
    services::Services& services = m_player.Services();
    services::EntityKey entity{m_game.Await(services.Accounts().GetAccountInfo()).Result().titlePlayerId,
                               "title_player_account"};
    // Joins both versions into one text: "5" and "12" would give "5_data_12".
    std::string version = m_game.Session().MatchmakingVersion() + "_data_" + m_game->Version()->GameDataVersion();
    Value attributes = Value::Map({{"Version", version}, {"Id", Id()}, {"Skill", 400}, {"Bot", 0}});
    std::string ticket = m_game.Await(services.Matchmaking().CreateTicket(entity, attributes, 60, Queue)).Result();
    // A test may have asked for the match already; a second request would be one too many.
    if (!m_game->MatchController()) m_game->RequestNewMatch(Queue);
    std::string matchId;
    m_game.RunUntil([&] {
      // The ticket is polled until it names a match. Play uses that id as the room name.
      matchId = m_game.Await(services.Matchmaking().GetTicket(ticket, Queue)).Result().matchId;
      return !matchId.empty();
    });
    return matchId;
  }

  void Enter(const std::string& room) {
    client->JoinOrCreateRoom(room, 2, {});
    m_game.RunUntil([&] { return client->InRoom(); });
  }
  void EnterSecond(const std::string& room) {
    // Waiting for the game to be inside first is what leaves the second team to the rival.
    m_game.RunUntil([&] { return m_game.Session().InRoom(); });
    Enter(room);
  }
  void Leave() {
    client->LeaveRoom();
    m_game.RunUntil([&] { return !client->InRoom(); });
  }

  static Value Record() {
    RoomUserData data;
    data.baseData.skillRating = 400;
    data.baseData.deck = {{"c910021", 3}};
    return data.Serialize();
  }
  void Set(const std::string& key, Value value) { client->Room()->SetProperties(Value::Map({{key, value}})); }
  void Introduce(Value record = Record()) { Set(RoomUserData::GetSyncedDataKeyForUser(Id()), record); }
  // The key contains the actor number, so he must have entered the room before.
  void BeReady() { Set(RoomProtocol::SynchronizationKey(client->LocalPlayer().actor), true); }

  // All of the above, until the match is played. He has the second team.
  std::string Play(std::optional<std::string> room = {}) {
    // Given a room, he skips the queue, as for a match whose room is already known.
    if (!room) room = Meet();
    EnterSecond(*room);
    Introduce();
    BeReady();
    m_game.WaitFor(EState::Playing);
    return *room;
  }

  void Send(EventCode code, std::string_view content) {
    RoomProtocol::Send(*client, code, content, RoomProtocol::AllActors(*client->Room()));
    // Gives the game time to receive the event and act on it before the test looks.
    m_game.Run(500);
  }
  void AskForRematch(const std::string& room) {
    Send(EventCode::RematchRequest, base::WriteJson(Value::Map({{"UserId", Id()}, {"RoomId", room}})));
  }

 private:
  base::Task<> Serve() {
    while (true) {
      client->Service();
      co_await base::MainQueue::NextFrame();
    }
  }
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t) override {
    // The code is cast without a check, so unknown codes are kept as well.
    received.emplace_back(static_cast<EventCode>(code), RoomProtocol::TextOf(content));
  }

  PlainGame& m_game;
  OtherPlayer& m_player;

 public:
  // Stands after m_player because members are initialized in this order and the client comes from
  // that player's services.
  std::unique_ptr<services::IRoomClient> client;
  std::vector<std::pair<EventCode, std::string>> received;
};

}  // namespace Kalvon::SDK
