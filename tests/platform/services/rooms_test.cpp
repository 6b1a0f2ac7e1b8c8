/*
 * Drives room clients against a hub and compares the call backs they receive. Each guest writes
 * what it hears as short lines, which the tests match after Settle has run enough frames for
 * requests to reach the hub and their results to come back. One program runs the hub, a second one
 * holds the clients, and A and B are connected before a test begins.
 */
#include "platform/services/rooms.h"

#include <deque>

#include "machine.h"
#include "support/json_text.h"

namespace services {
namespace {

// A room client, and what it has heard since it was last asked.
struct Guest : IRoomListener {
  Guest(Services& services, const std::string& user, const std::string& version) : client(services.CreateRoomClient()) {
    client->AddListener(this);
    client->SetIdentity({"app", version, user, "nick " + user, "token-" + user});
  }

  IRoomClient* operator->() const { return client.get(); }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
  bool Say(std::uint8_t code, std::string_view text, std::vector<std::int32_t> targets = {}) {
    return client->RaiseEvent(code, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}, targets);
  }

  void Hear(std::string line) {
    // The line is kept before the reaction runs, so it counts as heard even if the reaction throws
    // or destroys the client.
    heard.push_back(line);
    if (reaction) reaction(line);
  }
  void OnConnectedToMaster() override { Hear("master"); }
  void OnDisconnected(DisconnectCause cause) override { Hear(std::string(base::NameOf(cause))); }
  void OnCreatedRoom() override { Hear("created"); }
  void OnJoinedRoom() override { Hear("joined"); }
  void OnJoinRoomFailed(std::int16_t code, const std::string&) override { Hear(fmt::format("failed {}", code)); }
  void OnLeftRoom() override { Hear("left"); }
  void OnPlayerEnteredRoom(const RoomPlayer& player) override { Hear(fmt::format("+{}", player.actor)); }
  void OnPlayerLeftRoom(const RoomPlayer& player) override {
    Hear(fmt::format("-{}{}", player.actor, player.inactive ? " inactive" : ""));
  }
  void OnPlayerPropertiesUpdate(const RoomPlayer& player, const Value& changed) override {
    Hear(player.userId + base::WriteJson(changed));
  }
  void OnRoomPropertiesUpdate(const Value& changed) override { Hear(base::WriteJson(changed)); }
  void OnMasterClientSwitched(const RoomPlayer& master) override { Hear(fmt::format("master {}", master.actor)); }
  void OnEvent(std::uint8_t code, std::span<const std::uint8_t> content, std::int32_t sender) override {
    Hear(fmt::format("{} from {}: {}", code, sender, std::string(content.begin(), content.end())));
  }

  std::unique_ptr<IRoomClient> client;
  std::vector<std::string> heard;
  std::function<void(const std::string&)> reaction;
};

class Rooms : public Machine {
 protected:
  // Runs frames and Service in turn, because a client calls its listeners from Service. A guest
  // may have destroyed its client, hence the check.
  void Settle() {
    for (int frame = 0; frame < 4; ++frame) {
      RunFrames();
      for (Guest& guest : guests) {
        if (guest.client) guest->Service();
      }
    }
  }

  Guest& Connected(const std::string& user, const std::string& version = "1") {
    // A deque keeps its elements in place when it grows at the end, so the references a and b stay
    // valid.
    Guest& guest = guests.emplace_back(*program, user, version);
    guest->ConnectToRegion("us");
    Settle();
    EXPECT_THAT(guest.Heard(), ElementsAre("master"));
    return guest;
  }

  std::vector<std::string> Join(Guest& guest, int places = 2, std::vector<std::string> expected = {}) {
    EXPECT_TRUE(guest->JoinOrCreateRoom("match", places, expected));
    Settle();
    return guest.Heard();
  }

  void Meet(int places = 2) {
    EXPECT_THAT(Join(a, places), ElementsAre("created", "joined"));
    EXPECT_THAT(Join(b, places), ElementsAre("joined"));
    EXPECT_THAT(a.Heard(), ElementsAre("+2"));
  }

  void Cut(const std::string& user) {
    host->HostedHub()->CutLinks(user);
    Settle();
  }

  // The order of these members matters: the host opens first and so runs the hub, and the program
  // and the list of guests must exist when a and b connect.
  std::unique_ptr<Services> host = Open("host"), program = Open();
  std::deque<Guest> guests;
  Guest &a = Connected("A"), &b = Connected("B");
};

TEST_F(Rooms, EventsReachTheirTargetsInOneOrder) {
  Meet();
  b.Say(6, "b", {1, 2});
  // Target 2 is named twice yet hears the event once. Either event may be first, but both guests
  // must agree on which.
  a.Say(6, "a", {1, 2, 2});
  Settle();
  EXPECT_THAT(a.heard, testing::UnorderedElementsAre("6 from 1: a", "6 from 2: b"));
  EXPECT_EQ(a.Heard(), b.Heard());

  // 5 MiB followed by an empty event: the small one must not overtake the large one.
  const std::string snapshot(5 << 20, 's');
  a.Say(1, snapshot);
  a.Say(2, "");
  for (int frame = 0; frame < 200; ++frame) RunFrames(), a->Flush(), b->Flush();
  EXPECT_THAT(b.heard, IsEmpty());  // Flush takes in and calls nobody
  b->Service();
  EXPECT_TRUE(b.Heard() == (std::vector<std::string>{"1 from 1: " + snapshot, "2 from 1: "}));
  Settle();
  EXPECT_THAT(a.Heard(), IsEmpty());
}

TEST_F(Rooms, WritesOfAFrameAreMergedAndSeenOnlyWhenRelayed) {
  a->SetLocalProperties(Json(R"({"alias": "Ann"})"));
  Meet();
  EXPECT_EQ(base::WriteJson(b->Room()->Players()[0].properties), R"({"alias":"Ann"})");

  a->Room()->SetProperties(Value::Map({{"sync", true}, {"level", 3}}));
  a->Flush();
  // This write comes after a flush but before anything was relayed, and still joins the first one:
  // listeners hear once, with sync false and level 3. Until then the writer too sees the old
  // values.
  a->Room()->SetProperties(Value::Map({{"sync", false}}));
  a->SetLocalProperties(Json(R"({"alias": "Anna"})"));
  EXPECT_THAT(a->Room()->Properties().Entries(), IsEmpty());
  EXPECT_EQ(a->LocalPlayer().properties["alias"].As<std::string>(), "Ann");
  Settle();
  for (Guest* guest : {&a, &b}) {
    EXPECT_THAT(guest->Heard(), ElementsAre(R"({"sync":false,"level":3})", R"(A{"alias":"Anna"})"));
    EXPECT_EQ((*guest)->Room()->Properties()["level"].GetKind(), Value::Kind::Int32);
  }
}

TEST_F(Rooms, ARoomHoldsOnlySoMuch) {
  Meet();
  auto write = [&](Guest& guest, const std::string& key, std::size_t bytes) {
    guest->Room()->SetProperties(Value::Map({{key, std::string(bytes, 'x')}}));
    Settle();
  };
  // 1 MiB is refused outright. Of the ten parts five are kept, 250,000 characters, and a sixth
  // would make 300,000. A full room still takes a smaller value for a key it has.
  write(a, "huge", 1 << 20);
  for (int part = 0; part < 10; ++part) write(a, fmt::format("part{}", part), 50'000);
  EXPECT_EQ(b->Room()->Properties().Entries().size(), 5u);
  write(b, "part0", 1);
  b->SetLocalProperties(Value::Map({{"alias", std::string(20'000, 'x')}}));
  Settle();
  EXPECT_EQ(a->Room()->Properties()["part0"].As<std::string>(), "x");
  EXPECT_EQ(a->Room()->Players()[1].properties.Entries().size(), 1u);
}

TEST_F(Rooms, ALostLinkKeepsThePlaceAndLeavingGivesItUp) {
  Meet();
  a->Room()->SetProperties(Json(R"({"START1": true})"));
  Settle();
  a.Heard(), b.Heard();
  Cut("A");
  EXPECT_THAT(a.Heard(), ElementsAre("ConnectionLost"));
  EXPECT_EQ(a->Room(), nullptr);
  EXPECT_EQ(a->LocalPlayer().actor, -1);
  EXPECT_THAT(b.Heard(), ElementsAre("-1 inactive", "master 2"));
  // An inactive player no longer counts but stays listed, and his place stays taken: C is refused
  // although only one player is active.
  EXPECT_EQ(b->Room()->PlayerCount(), 1);
  EXPECT_EQ(b->Room()->Players().size(), 2u);
  EXPECT_THAT(host->HostedHub()->UsersInRooms(), ElementsAre("B"));
  Guest& c = Connected("C");
  EXPECT_THAT(Join(c), ElementsAre("failed 101"));

  // Events sent meanwhile are not kept for A, who hears only that he has joined. He is actor 1
  // again and becomes master again.
  b.Say(5, "missed");
  EXPECT_TRUE(a->ReconnectAndRejoin());
  Settle();
  EXPECT_THAT(a.Heard(), ElementsAre("joined"));
  EXPECT_EQ(a->LocalPlayer().actor, 1);
  EXPECT_EQ(a->Room()->Properties()["START1"].As<bool>(), true);
  EXPECT_THAT(b.Heard(), ElementsAre("+1", "master 1"));

  // Leaving removes the player altogether, so B can't rejoin, and the freed place goes to C with
  // the new number 3, not 2.
  b->LeaveRoom();
  Settle();
  EXPECT_THAT(b.Heard(), ElementsAre("left", "master"));
  EXPECT_THAT(a.Heard(), ElementsAre("-2"));
  EXPECT_EQ(a->Room()->Players().size(), 1u);
  b->RejoinRoom("match");
  Settle();
  EXPECT_THAT(b.Heard(), ElementsAre("failed 32758"));
  Join(c);
  EXPECT_EQ(c->LocalPlayer().actor, 3);
}

TEST_F(Rooms, TheRoomEndsWithItsLastActivePlayerOrItsHub) {
  Meet();
  // With A and B both cut no active player is left, and the room is gone although a single lost
  // link would have kept its place.
  Cut("A");
  Cut("B");
  a.Heard(), b.Heard();
  a->ReconnectAndRejoin();
  Settle();
  EXPECT_THAT(a.Heard(), ElementsAre("failed 32758", "master"));

  Join(a);
  // The hub goes down with the host. A reconnects from within the call back and finds a hub that
  // knows no such room.
  host.reset();
  a.reaction = [&](const std::string& line) { line == "ConnectionLost" && a->ReconnectAndRejoin(); };
  Settle();
  EXPECT_THAT(a.Heard(), ElementsAre("ConnectionLost", "failed 32758", "master"));
}

TEST_F(Rooms, ExpectedUsersHaveTheirPlacesAndVersionsNeverMeet) {
  // The place kept for B and A's own fill the room, so C is refused while B gets in. The 9 places
  // he asks for change nothing, as the creator's number holds.
  EXPECT_THAT(Join(a, 2, {"B", "B"}), ElementsAre("created", "joined"));
  EXPECT_THAT(Join(Connected("C"), 5), ElementsAre("failed 101"));
  EXPECT_THAT(Join(Connected("D", "2")), ElementsAre("created", "joined"));
  EXPECT_THAT(Join(b, 9), ElementsAre("joined"));
  EXPECT_EQ(b->Room()->MaxPlayers(), 2);

  Pass(1000);
  Settle();
  EXPECT_EQ(a->RoomCount(), 2);
  EXPECT_EQ(a->PlayersInRooms(), 3);
}

TEST_F(Rooms, ASecondLinkOfAUserReplacesTheFirst) {
  Meet();
  // The newer link takes over actor 2. The room sees him go inactive and come back, so the count
  // stays 2.
  Guest& again = Connected("B");
  EXPECT_THAT(Join(again), ElementsAre("joined"));
  EXPECT_EQ(again->LocalPlayer().actor, 2);
  EXPECT_THAT(b.Heard(), ElementsAre("Replaced"));
  EXPECT_THAT(a.Heard(), ElementsAre("-2 inactive", "+2"));
  EXPECT_EQ(a->Room()->PlayerCount(), 2);
}

TEST_F(Rooms, AJoinMayFollowALeaveAtOnceAndHearsNothingOfTheOldRoom) {
  Meet();
  a.Say(5, "old");
  // Only frames run here, not Service, so B has not heard the event when he leaves, and must not
  // hear it later.
  RunFrames();
  b.reaction = [&](const std::string& line) { line == "left" && b->JoinOrCreateRoom("rematch", 2, {}); };
  EXPECT_TRUE(b->LeaveRoom());
  EXPECT_FALSE(b->LeaveRoom());
  Settle();
  EXPECT_THAT(b.Heard(), ElementsAre("left", "master", "created", "joined"));
  EXPECT_EQ(b->Room()->Name(), "rematch");
}

TEST_F(Rooms, RequestsThatCannotBeSentAreRefusedWithoutCallBack) {
  EXPECT_FALSE(a->ConnectToRegion("us") || a->LeaveRoom() || a.Say(1, "") || a->ReconnectAndRejoin());
  Join(a);
  EXPECT_FALSE(a->JoinOrCreateRoom("other", 2, {}));
  a->Disconnect();
  a->Disconnect();
  EXPECT_FALSE(a->RejoinRoom("match"));
  a->SetIdentity({"app", "1", "A", "", ""});
  EXPECT_FALSE(a->ConnectToRegion("us"));
  Settle();
  EXPECT_THAT(a.Heard(), ElementsAre("ClientLogic"));
}

TEST_F(Rooms, AnotherUsersTokenIsRefusedAndReportedAfterHalfASecond) {
  Guest& thief = guests.emplace_back(*program, "A", "1");
  thief->SetIdentity({"app", "1", "A", "", "token-C"});
  EXPECT_TRUE(thief->ConnectToRegion("us"));
  // The refusal is held back for 500 milliseconds of the fixture's clock, so it may not show at
  // 499.
  Pass(499);
  Settle();
  EXPECT_THAT(thief.Heard(), IsEmpty());
  Pass(1);
  Settle();
  EXPECT_THAT(thief.Heard(), ElementsAre("AuthenticationFailed"));
}

TEST_F(Rooms, ListenersMayFailAndDestroyTheClient) {
  Meet();
  Guest second(*program, "unused", "1");
  b->AddListener(&second);
  // Event 1 throws: this is logged and the second listener still hears it. Event 2 destroys the
  // client, so the second listener misses it and nobody hears event 3.
  b.reaction = [&](const std::string& line) {
    if (line.starts_with("1")) throw std::runtime_error("listener");
    b.client.reset();
  };
  for (std::uint8_t code : {1, 2, 3}) a.Say(code, "");
  Settle();
  EXPECT_THAT(b.Heard(), ElementsAre("1 from 1: ", "2 from 1: "));
  EXPECT_THAT(second.Heard(), ElementsAre("1 from 1: "));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("listener")));

  a.Heard();
  program.reset();  // a client outlives its services
  Settle();
  EXPECT_THAT(a.Heard(), ElementsAre("ConnectionLost"));
}

}  // namespace
}  // namespace services
