/*
 * Plays out clans, clan chat and friendships between several clients of one server. The ClanTest
 * fixture founds the clan Owls with a leader, two members and an outsider, and its helpers enter
 * the chat, speak and collect what a client was sent. Requests change the state, while the effects
 * on others are read from their badges, mails and chat notices. The friends tests need no clan and
 * build their own world.
 */
#include <gmock/gmock.h>

#include "served.h"

namespace server {
namespace {

using testing::ElementsAre;

// Ann leads, Bob and Cat are members, Eve stands outside.
class ClanTest : public testing::Test {
 protected:
  // The players and the clan are already set up by the member initialisers below, so only the
  // joining is left. Bob joins before Cat, which the counts of join messages rely on.
  ClanTest() {
    for (const Client& member : {bob, cat}) member.Ask("JoinClan", About(member));
  }

  Value About(const Client& player) const { return Value::Map({{"id", clan}, {"playerId", player.Id()}}); }

  // The assertion only leaves this helper, not the test that called it. The result of EnterChannel
  // is not checked, so the helper can also be called for Eve, who is connected by it but not let
  // into the channel.
  void EnterChat(const Client& who) {
    ASSERT_TRUE(who.Chat(op::chat::Connect, who.Id(), Text(who.Payload("GetChatAccessToken")["token"])).Ok());
    who.Chat(op::chat::EnterChannel, clan);
  }
  // Gives 0 when the message was accepted, otherwise the error code.
  int Say(const Client& who, const char* text, const char* type = "Simple") {
    return ErrorOf(who.Chat(op::chat::SendUserMessage, clan, text, "", type));
  }
  // Since the last call; of the service's messages their number.
  std::vector<std::string> Heard(const Client& who) {
    std::vector<std::string> texts;
    // The exchange leaves an empty list behind, so the next call starts from here.
    for (const Value& notice : std::exchange(world.notices[who.link], {})) {
      const Value& message = notice["message"];
      // An empty sender marks a message of the service. Its text is JSON itself and is parsed once
      // more; a Type of 104 is returned as "104".
      std::string text =
          Text(message["senderId"]).empty() ? Written(Parsed(message["text"])["Type"]) : Text(message["text"]);
      texts.push_back(IsTrue(message["senderBlocked"]) ? "blocked " + text : text);
    }
    return texts;
  }

  // The order of these members matters: the players are made by the world and point to it, and the
  // clan is founded by Ann.
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), cat = world.NewPlayer(), eve = world.NewPlayer();
  std::string clan =
      Text(ann.Payload("CreateClan", R"({"name": "Owls", "public": true, "trophyJoinRequirement": 0})")["clan"]["_id"]);
};

TEST_F(ClanTest, APrivateClanTakesInOnlyWhomItsMembersHaveToldItsId) {
  ann.Ask("UpdateClan", Value::Map({{"id", clan}, {"name", "Owls"}, {"public", false}, {"trophyJoinRequirement", 0}}));
  // An outsider is given another id than the members. It works for looking at the clan, but
  // joining with it is refused as private; only the id that Bob sees for his own clan lets Eve in.
  const std::string found = Text(eve.Payload("GetClan", R"({"name": "Owls"})")["clan"].Items().at(0)["_id"]);
  EXPECT_EQ(Text(eve.Payload("GetClan", Value::Map({{"playerId", bob.Id()}}))["clan"]["_id"]), found);
  EXPECT_EQ(eve.Payload("GetClanMembers", Value::Map({{"id", found}}))["members"].Items().size(), 3u);
  EXPECT_EQ(Text(eve.Ask("JoinClan", Value::Map({{"id", found}}))["message"]), "Clan is private");

  EXPECT_EQ(Text(bob.Payload("GetClan", Value::Map({{"playerId", bob.Id()}}))["clan"]["_id"]), clan);
  EXPECT_EQ(eve.Code("JoinClan", Value::Map({{"id", clan}})), 200);
}

TEST_F(ClanTest, JoiningAndFoundingAreRefusedInWordsThatTheClientKnows) {
  // Searches by name and tries to join the first clan found, so the names below must lead to the
  // intended house clan. The messages are compared word for word.
  auto join = [](const Client& who, const char* name) {
    Value found = who.Payload("GetClan", Value::Map({{"name", name}}))["clan"].Items().at(0);
    return Text(who.Ask("JoinClan", Value::Map({{"id", found["_id"]}}))["message"]);
  };
  EXPECT_EQ(join(bob, "amber"), "Player is already a member of a clan");
  EXPECT_EQ(join(eve, "Brass Otters"), "Player doesnt meet trophy join requirement!");
  EXPECT_EQ(join(eve, "Dusk Runners"), "Clan is full!");
  EXPECT_EQ(join(eve, "Copper Kites"), "Clan is private");
  // A percent sign is searched for as a plain character and not as a wildcard. A search by name
  // answers with a list, one by player with a single object, hence [] here and {} below.
  EXPECT_EQ(Written(eve.Payload("GetClan", R"({"name": "%"})")["clan"]), "[]");
  EXPECT_EQ(Written(eve.Payload("GetClan", Value::Map({{"playerId", eve.Id()}}))["clan"]), "{}");

  // The order matters. OWLS collides with Owls despite the capitals, and the name with the quote
  // is accepted as ordinary text. That makes Eve the leader of a clan, so Larks is refused with
  // 406 because she already has one.
  for (auto [name, code] :
       {std::pair{"OWLS", 409}, {"Ow", 422}, {"Jerks", 422}, {"'); DROP TABLE clans; --", 200}, {"Larks", 406}}) {
    EXPECT_EQ(eve.Code("CreateClan", Value::Map({{"name", name}, {"public", true}, {"trophyJoinRequirement", 0}})),
              code)
        << name;
  }
  EXPECT_EQ(ann.Mails("CLANS_PLAYER_JOINED").size(), 2u);
  // Cat joined last, so nobody came after her, and she gets no news of her own joining.
  EXPECT_EQ(cat.Badges("GROUP_PLAYER_JOINED").size(), 0u);
}

TEST_F(ClanTest, OnlyTheLeaderLeadsWhateverARequestClaims) {
  // One argument serves all three requests, so it carries the fields of each. It also claims admin
  // rights and names Ann as playfabId, yet the answer must depend on who sends it.
  Value claim =
      Json(fmt::format(R"({{"id": "{0}", "clanId": "{0}", "playerId": "{1}", "playfabId": "{2}", "isAdmin": true,
      "message": "Hello", "name": "Larks", "public": false, "trophyJoinRequirement": 5}})",
                       clan, cat.Id(), ann.Id()));
  for (const char* request : {"UpdateClan", "CreateClanInboxMessages", "KickOutMemberClan"}) {
    // Bob and Eve try before Ann, because her call takes effect: the clan is renamed to Larks and
    // Cat is out after the last request.
    EXPECT_EQ(bob.Code(request, claim), 403) << request;
    EXPECT_EQ(eve.Code(request, claim), 403) << request;
    EXPECT_EQ(ann.Code(request, claim), 200) << request;
  }
  claim.Set("message", "Title<br>[/message disabled]");
  ann.Ask("CreateClanInboxMessages", claim);
  // Ann has sent two messages, the second with the disabled mark, but only one mail is there.
  EXPECT_EQ(bob.Mails("CLANS_LEADER_MESSAGE").size(), 1u);
  EXPECT_EQ(Text(bob.Badges("GROUP_UPDATED").at(0)["groupName"]), "Larks");
  EXPECT_EQ(Text(bob.Badges("GROUP_PLAYER_KICKED_OUT").at(0)["playfabId"]), cat.Id());
  EXPECT_EQ(cat.Badges("KICKED_FROM_CLAN").size(), 1u);
  EXPECT_EQ(ann.Code("KickOutMemberClan", About(ann)), 406);
  EXPECT_EQ(ann.Code("KickOutMemberClan", About(eve)), 404);

  ann.Ask("LeaveClan", About(ann));
  // Cat was kicked out and Ann has left, so Bob is the only member and has become the leader. When
  // he leaves too, the clan itself is gone, and asking for its members gives 404.
  EXPECT_EQ(Text(eve.Payload("GetClanMembers", About(eve))["members"].Items().at(0)["role"]), "ADMIN");
  bob.Ask("LeaveClan", About(bob));
  EXPECT_EQ(eve.Code("GetClanMembers", About(eve)), 404);
}

TEST_F(ClanTest, DonatedCopiesMoveAtOnceWithinTheLimitsOfTheirRarity) {
  for (const Client& player : {ann, bob, cat, eve}) {
    // The patch replaces the whole list of cards, so each player holds just these two and nobody
    // has c910009.
    world.Edit(
        player,
        R"({"cards": [{"card": "c910002", "level": 1, "amount": 3}, {"card": "c910004", "level": 1, "amount": 0}]})");
  }
  auto ask = [&](const Client& who, const char* card) {
    return who.Ask("RequestClanDonation", Value::Map({{"ClanId", clan}, {"Card", card}}));
  };
  auto open = [&] {
    return cat.Payload("GetClanDonationRequests", Value::Map({{"ClanId", clan}}))["donations"].Items().size();
  };
  EXPECT_EQ(Number(ask(eve, "c910002")["code"]), 403);
  for (const char* card : {"c910004", "c910009"}) EXPECT_EQ(Text(ask(ann, card)["message"]), "Invalid card");
  Value id = ask(ann, "c910002")["payload"]["_id"];
  EXPECT_EQ(Text(ask(ann, "c910002")["message"]), "The donation already exists");

  // The gifts run in order against one request. Bob holds 3 copies, so 4 is too many for him.
  // After giving 1 he may give only 1 more, so 2 is refused and 1 accepted. Cat's 2 then bring the
  // total to 4 and complete the request, and her further copy finds it closed.
  struct {
    const Client& giver;
    int amount;
    const char* answer;
  } gifts[] = {{bob, -1, "Amount is required"},
               {ann, 1, "You cannot donate to yourself"},
               {eve, 1, "The donation does not exist or was completed"},
               {bob, 4, "Trying to donate more than the user has: 3"},
               {bob, 1, ""},
               {bob, 2, "Trying to donate more than it is allowed: 1"},
               {bob, 1, ""},
               {cat, 2, ""},
               {cat, 1, "The donation does not exist or was completed"}};
  for (const auto& [giver, amount, answer] : gifts) {
    EXPECT_EQ(Text(giver.Ask("DonateCardToClan", Value::Map({{"DonationId", id}, {"Amount", amount}}))["message"]),
              answer);
  }
  // Ann had 3 copies and received 4; Bob had 3 and gave 2. Nobody had to collect anything in
  // between.
  EXPECT_EQ(Number(ann.Profile()["cards"].Items()[0]["amount"]), 7);
  EXPECT_EQ(Number(bob.Profile()["cards"].Items()[0]["amount"]), 1);
  EXPECT_EQ(std::pair(bob.Coins(), Number(bob.Profile()["experience"])), std::pair(590L, 20L));
  EXPECT_EQ(ann.Badges("GROUP_DONATION_FINISH").size(), 1u);

  // With the first request completed, Ann may ask for the same card again. Exactly one day later
  // the new request no longer counts as open.
  ask(ann, "c910002");
  EXPECT_EQ(open(), 1u);
  world.clock.Advance(base::DayMs);
  EXPECT_EQ(open(), 0u);
}

TEST_F(ClanTest, TheChannelIsForMembersAndNobodyForgesTheServiceOrTheLeader) {
  EXPECT_EQ(Say(ann, "Hello"), ErrorCode::NotAuthenticated);
  // The token is Eve's but the id is Ann's, so the two do not fit together.
  EXPECT_EQ(ErrorOf(eve.Chat(op::chat::Connect, ann.Id(), Text(eve.Payload("GetChatAccessToken")["token"]))),
            ErrorCode::InvalidCredentials);
  for (const Client& player : {ann, bob, cat, eve}) EnterChat(player);
  // Eve went through EnterChat as well, but only the three members are counted.
  EXPECT_EQ(ann.Chat(op::chat::ListParticipants, clan).Result().size(), 3u);
  EXPECT_TRUE(eve.Chat(op::chat::ListOpenChannels, clan).Result().empty());
  EXPECT_EQ(ErrorOf(eve.Chat(op::chat::LoadPreviousMessages, clan, 10, true)), ErrorCode::WrongState);
  EXPECT_EQ(Say(eve, "Hello"), ErrorCode::WrongState);
  // Other capitals, a number or a leading space must not get Bob a type that he may not use.
  for (const char* type : {"System", "system", "5", "Admin", " Admin"}) EXPECT_NE(Say(bob, "Obey", type), 0) << type;
  EXPECT_THAT(bob.Chat(op::chat::SendUserMessage, clan, "You jerk", "", "Simple").Error().message,
              testing::HasSubstr("profanity filter"));

  // Cat has blocked Bob, yet his message still reaches her, marked as blocked.
  cat.Chat(op::chat::BlockUser, bob.Id());
  Say(bob, "One");
  ann.Ask("KickOutMemberClan", About(bob));
  EXPECT_EQ(Say(bob, "Unfair"), ErrorCode::WrongState);
  bob.Ask("JoinClan", About(bob));
  Say(ann, "Two", "Admin");
  ann.Ask("LeaveClan", About(ann));
  // Ann does not hear her own "Two", nor anything after she has left. Between "One" and "Two" lie
  // Bob's removal and return, 104 and 102; her leaving gives Cat both 103 and 105.
  EXPECT_THAT(Heard(ann), ElementsAre("One", "104", "102"));
  EXPECT_THAT(Heard(cat), ElementsAre("blocked One", "104", "102", "Two", "103", "105"));
  EXPECT_THAT(Heard(bob), ElementsAre()) << "back in the clan, he has not entered again";
  EXPECT_THAT(Heard(eve), ElementsAre());

  // The three latest entries are "Two", 103 and 105. The flag turns their order round, so "Two"
  // moves from index 0 to index 2.
  EXPECT_EQ(cat.Chat(op::chat::LoadPreviousMessages, clan, 3, false).Result().at(0).text, "Two");
  EXPECT_EQ(cat.Chat(op::chat::LoadPreviousMessages, clan, 3, true).Result().at(2).text, "Two");
}

TEST_F(ClanTest, ThePinnedMessageStaysHoweverMuchIsSaid) {
  for (const Client& player : {ann, bob}) EnterChat(player);
  for (const char* pin : {"Old", "Training at six"}) Say(ann, pin, "Admin");
  // More lines than the channel keeps, so both pins fall out of the ordinary history.
  for (int line = 0; line < 1100; ++line) Say(bob, "Hello");
  auto history = bob.Chat(op::chat::LoadPreviousMessages, clan, 10, true).Result();
  // Ten messages and the pinned one, which comes last. Asking for 2000 gives 1001, the 1000 that
  // are kept and the pin; the older pin was replaced by the newer.
  ASSERT_EQ(history.size(), 11u);
  EXPECT_EQ(history.back().text, "Training at six");
  EXPECT_EQ(bob.Chat(op::chat::LoadPreviousMessages, clan, 2000, true).Result().size(), 1001u);
}

TEST_F(ClanTest, NamesAreFoundAndComparedInAnyLetters) {
  auto named = [](const char* name) {
    return Value::Map({{"name", name}, {"public", true}, {"trophyJoinRequirement", 0}});
  };
  EXPECT_EQ(eve.Code("CreateClan", named("Östliche Löwen")), 200);
  // The search needs only a part of the name, and ö has to match Ö, which comparing ASCII letters
  // alone would miss.
  EXPECT_EQ(Text(ann.Payload("GetClan", named("östliche L"))["clan"].Items().at(0)["name"]), "Östliche Löwen");
  EXPECT_EQ(world.NewPlayer().Code("CreateClan", named("ÖSTLICHE LÖWEN")), 409);
}

TEST(Friends, FriendshipBeginsAndEndsForBoth) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  auto with = [](const std::string& id) { return Value::Map({{"FriendPlayFabId", id}}); };
  EXPECT_EQ(ann.Code("AddFriend", with("nobody")), 404);
  EXPECT_EQ(ann.Code("AddFriend", with(ann.Id())), 406);
  EXPECT_EQ(ann.Code("AddFriend", with(bob.Id())), 200);
  EXPECT_EQ(bob.Code("AddFriend", with(ann.Id())), 409);
  // The direct operation answers a repeated friendship with false, where the named request above
  // gives 409.
  EXPECT_FALSE(bob.Do(op::AddFriend, ann.Id()).Result());
  EXPECT_EQ(bob.Do(op::GetFriends).Result().at(0).accountId, ann.Id());
  EXPECT_EQ(Text(bob.Badges("ADD_FRIEND").at(0)["id"]), ann.Id());
  EXPECT_EQ(bob.Code("RemoveFriend", with(ann.Id())), 200);
  EXPECT_EQ(ann.Code("RemoveFriend", with(bob.Id())), 404);
}

TEST(Friends, NobodyCanBuryAnotherPlayerInNewsOrFriends) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), eve = world.NewPlayer();
  const Value addAnn = Value::Map({{"FriendPlayFabId", ann.Id()}});
  // Eve ends each round by removing the friendship, so she can add Ann again and cause fresh news
  // every time.
  for (int round = 0; round < 300; ++round) {
    eve.Ask("AddFriend", addAnn);
    eve.Ask("RemoveFriend", addAnn);
  }
  // Of 300 rounds, 100 badges and 100 mails remain. The older mail with the gift is not pushed out
  // by them.
  EXPECT_EQ(ann.Badges("INBOX_NEW_MESSAGE").size(), 100u);
  EXPECT_EQ(ann.Mails("FRIENDS_NEW_FRIEND_ADDED").size(), 100u);
  EXPECT_EQ(ann.Mails("KALVON_ADMIN_MESSAGE").size(), 1u) << "its gift still waits";

  bob.Ask("AddFriend", addAnn);
  // Written straight into the table: with Bob these make 200 friends for Ann. Her full list is
  // enough to refuse Eve, who has no friends herself. Bob gets 409 and not 406, so an existing
  // friendship is noticed before the limit.
  Database(world.StateFolder() / "state.sqlite")
      .Run("INSERT INTO friends SELECT ?, id FROM players WHERE kind = 2 LIMIT 199", {ann.Id()});
  EXPECT_EQ(eve.Code("AddFriend", addAnn), 406);
  EXPECT_EQ(bob.Code("AddFriend", addAnn), 409) << "they are friends already";
}

}  // namespace
}  // namespace server
