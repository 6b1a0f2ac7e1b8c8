/*
 * Follows a clan through its life in the app: reading its record, founding, joining, loading the
 * members, leaving, and the notifications about it. Local checks come before the server's answer,
 * so the tests look at both the clan's message and the logged errors. Several tests leave a member
 * load running while something else changes the clan, and then check that its end fits the new
 * state. The last one has no server at all.
 */
#include "clan_scene.h"
#include "sdk/backend/backend_client.h"
#include "sdk/user/public_user.h"
#include "support/scripted_answers.h"

namespace Kalvon::SDK {

using Clans = ClanScene;

TEST_F(Clans, ARecordIsReadLeniently) {
  // Each oddity has its expected reading: "_id" wins over "id", metadata that is no object counts
  // as empty, the number 12 becomes the id "12", and the role is compared without regard to case.
  // The member without an id still counts, which makes three with the one added below.
  Value record = Json(R"({"id": "old", "_id": "new", "name": "Owls", "metadata": 5, "trophyJoinRequirement": 7,
                          "members": [{"playerId": 12, "role": "ADMIN"}, {"role": "admin"}]})");
  record.Find("members")->Add(Value::Map({{"playerId", Me()}, {"role", "admin"}}));
  auto clan = std::make_shared<Clan>(record);
  EXPECT_EQ(clan->ToString(),
            " Clan Id new\n Name: Owls\n Description: \n TrophyJoinRequirement: 7\n IsPublic False\n Metadata: \n"
            " ClanMembersCount: 3\n IsAdmin: False\n\n");
  EXPECT_TRUE(clan->GetMember("12")->IsAdmin());
  EXPECT_FALSE(clan->ExistsMember("12")) << "his profile is not loaded";
  EXPECT_TRUE(clan->ExistsMember(Me()));
}

TEST_F(Clans, FoundingIsCheckedFirstAndThenByTheServer) {
  // A name of one space is as good as none. Both complaints come in one message, and no request is
  // needed for them.
  auto blank = std::make_shared<Clan>(" ", "", Value(), true, 0);
  EXPECT_FALSE(game.Await(blank->CreateAsync("en")));
  EXPECT_EQ(blank->Message(), " Name field is required. Description field is required.");

  FoundedBy(Sam(), "Owls");
  // Differs from Sam's clan only in case, which the server takes as the same name.
  auto clan = std::make_shared<Clan>("owls", "Again", Value(), true, 0);
  std::vector<ResponseCode> codes;
  auto listening = clan->OnCreated.Add([&](ResponseCode code, bool, const std::string&) { codes.push_back(code); });
  EXPECT_FALSE(game.Await(clan->CreateAsync("en")));
  // Exactly one error: the blank clan above was turned down before it could cause any.
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("CONFLICT")));
  EXPECT_FALSE(game.User().HasClan());

  clan->SetName("Larks");
  EXPECT_TRUE(game.Await(clan->CreateAsync("en")));
  // The listener hears of the failure and of the success, each once.
  EXPECT_THAT(codes, ElementsAre(ResponseCode::CONFLICT, ResponseCode::SUCCESS));
  EXPECT_TRUE(OwnClan().CanKickPlayer());
  EXPECT_TRUE(OwnClan().MembersIsLoad());
}

TEST_F(Clans, JoiningIsRefusedForTrophiesRoomAndAnotherClan) {
  std::vector<bool> announced;
  auto listening = game->OnJoinClanRequest.Add([&](bool joined, const std::string&) { announced.push_back(joined); });
  auto clan = game.Await(OwnClan().GetClansByIdAsync(FoundedBy(Sam(), "Owls")));
  auto join = [&] {
    game.Await(game.User().JoinClan(clan));
    return clan->Message();
  };

  // Each limit is tested on both sides: one point above the player's rating refuses him and an
  // equal one does not; 50 members are full and 49 leave a place. The invented members exist only
  // in this record, not on the server.
  clan->SetTrophyJoinRequirement(game.User().SkillRating() + 1);
  EXPECT_EQ(join(), "Player doesnt meet trophy join requirement!");
  clan->SetTrophyJoinRequirement(game.User().SkillRating());
  clan->SetClanMembers(Clan::Members(50, ClanMember("somebody")));
  EXPECT_EQ(join(), "Clan is full!");
  clan->SetClanMembers(Clan::Members(49, ClanMember("somebody")));
  EXPECT_EQ(join(), "Successfully joined clan Owls!");
  EXPECT_EQ(join(), "Impossible to join, player is already a member of a clan! Owls");
  // One announcement per attempt, refused ones included.
  EXPECT_THAT(announced, ElementsAre(false, false, true, false));

  EXPECT_EQ(OwnClan().ClanMembers().at(0).memberId, Me()) << "the player comes first, though he joined last";
  EXPECT_FALSE(OwnClan().CanKickPlayer());
  // A plain member may try, but the server forbids it, and the list keeps both members.
  game.Await(game.User().KickOutMemberClan(Sam().Id()));
  EXPECT_FALSE(OwnClan().ActionIsOk());
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("FORBIDDEN")));
  EXPECT_EQ(OwnClan().ClanMembersCount(), 2);

  // The app has not heard of this kick, so it still tries to leave and gets NOT_FOUND. The outcome
  // is what the player wanted, hence the success message.
  Sam().Request("KickOutMemberClan", Value::Map({{"id", OwnClan().Id()}, {"playerId", Me()}}));
  game.Await(game.User().LeaveClan());
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("NOT_FOUND")));
  EXPECT_EQ(OwnClan().Message(), "Successfully leave clan Owls!") << "he is out, whoever has done it";
  EXPECT_FALSE(game.User().HasClan());
}

TEST_F(Clans, ALongMemberListComesInOrderAndGoesWithItsClan) {
  ClanList all = game.Await(OwnClan().GetClansByNameAsync("e")).value();
  std::shared_ptr<Clan> clan = std::ranges::max(all, {}, &Clan::ClanMembersCount);
  ASSERT_GT(clan->ClanMembersCount(), 25);
  // A copy, because the load below rewrites the list it is compared with.
  const Clan::Members listed = clan->ClanMembers();

  game.Await(clan->ListMembersAsync());
  EXPECT_TRUE(clan->MembersIsLoad());
  EXPECT_TRUE(std::ranges::equal(clan->ClanMembers(), listed, {}, &ClanMember::memberId, &ClanMember::memberId));
  // Held weakly, to see at the end whether the profile goes away. It refers to its clan, whose
  // members refer to profiles, so a circle of owners would keep both alive.
  std::weak_ptr<PublicUser> profile = clan->ClanMembers().back().member;
  EXPECT_EQ(profile.lock()->Clan()->ClanMembersCount(), std::ssize(listed));

  // Lets go of each remaining holder: the own record's members, the last search result, the list
  // and the clan.
  OwnClan().SetClanMembers({});
  game.Await(OwnClan().GetClansByNameAsync("no such clan"));
  EXPECT_EQ(OwnClan().Message(), "Search did not yield results");
  all.clear();
  clan.reset();
  EXPECT_TRUE(profile.expired());
}

TEST_F(Clans, AMemberLoadNeitherTakesRightsAwayNorOutlastsTheMembership) {
  FoundClanWithSam();
  base::Task<> load = OwnClan().ListMembersAsync();
  // A second load ends at once instead of running beside the first.
  EXPECT_TRUE(OwnClan().ListMembersAsync().Done()) << "one is running";
  // Rights are read in the middle of the load, when the list may be incomplete.
  EXPECT_TRUE(OwnClan().IsAdmin());
  game.Await(load);
  EXPECT_TRUE(OwnClan().MembersIsLoad());

  // The player leaves while this load runs. Its late result must not put members back into the
  // emptied record.
  load = OwnClan().ListMembersAsync();
  game.Await(game.User().LeaveClan());
  game.Await(load);
  EXPECT_THAT(OwnClan().ClanMembers(), IsEmpty());
  EXPECT_FALSE(OwnClan().IsRunningSearchMembers());
}

TEST_F(Clans, AMemberLoadEndsWithWhatThePlayerHasDoneMeanwhile) {
  const std::string owls = FoundClanWithSam(), crew = FoundedBy(game.Other("joe"), "Joe's Crew");
  ScriptedAnswers requests(game);
  auto membersAfter = [&](const std::function<void()>& deed) {
    // While this request fails, the load cannot finish. The run brings it to that point, the deed
    // then changes the clan, and once the request passes the load ends with the list the test
    // looks at.
    requests.Fail("GetPlayer");
    const base::Task<> load = OwnClan().ListMembersAsync();
    game.Run(300);
    deed();
    requests.Pass("GetPlayer");
    game.Await(load);
    EXPECT_TRUE(OwnClan().MembersIsLoad());
    std::vector<std::string> ids;
    for (const ClanMember& member : OwnClan().ClanMembers()) ids.push_back(member.memberId);
    return ids;
  };
  auto changeTo = [&](const std::string& clan) {
    game.Await(game.User().LeaveClan());
    game.Do("joinclan " + clan);
  };
  // Three deeds during a load: a kick, which removes Sam from the result; leaving and rejoining
  // the same clan, which costs the player his admin role; and moving to another clan, whose
  // members must then be listed instead. The player stands first each time.
  EXPECT_THAT(membersAfter([&] { game.Await(game.User().KickOutMemberClan(Sam().Id())); }), ElementsAre(Me()));
  Sam().Request("JoinClan", Value::Map({{"id", owls}}));
  // Sam has joined again by a request of his own, so the app needs the reload before the next
  // round.
  ObeyNotifications();
  EXPECT_THAT(membersAfter([&] { changeTo(owls); }), ElementsAre(Me(), Sam().Id()));
  EXPECT_FALSE(OwnClan().IsAdmin());
  EXPECT_THAT(membersAfter([&] { changeTo(crew); }), ElementsAre(Me(), game.Other("joe").Id()));
  game.TakeErrors();
}

TEST_F(Clans, BrokenMembersCostOneLoadOrOneEntry) {
  FoundClanWithSam();
  // An entry that is no object spoils the whole answer, so this load throws.
  AnswerInsteadOfServer("GetClanMembers", R"({"code": 200, "payload": {"members": [7]}})");
  EXPECT_ANY_THROW(game.Await(OwnClan().ListMembersAsync()));

  // Replaces the handler above, so the member list is the real one again. Now only a profile is
  // unreadable: Sam's entry is lost, while the player's own stays.
  AnswerInsteadOfServer("GetPlayer", R"({"code": 200, "payload": {"profile": {"cards": 7}}})");
  game.Await(OwnClan().ListMembersAsync());
  EXPECT_THAT(OwnClan().ClanMembers(), ElementsAre(testing::Field(&ClanMember::memberId, Me())));
  game.TakeErrors();
}

TEST_F(Clans, AnOperationOutlivesItsRecordsHolderButNotTheCore) {
  FoundClanWithSam();
  base::Task<> load = OwnClan().ListMembersAsync();
  // Drops the user's hold on the record in the middle of the load, which must still run to its
  // end.
  game.User().ResetClan();
  game.Await(load);

  std::shared_ptr<Clan> search = std::make_shared<Clan>();
  auto searching = search->GetClansByNameAsync("owls");
  // Stopping the game ends the search too, though its record is still held here.
  game.Stop();
  EXPECT_TRUE(searching.Done());
}

TEST_F(Clans, NotificationsSayWhatToDoAboutTheOwnClan) {
  using enum ClanNotification::TypeNotification;
  const std::string own = JoinSamsClan();
  struct Case {
    ClanNotification::TypeNotification kind;
    std::string clan, player;
    bool reload, reset, popup;
  };
  // Each row gives kind, clan and player, then the expected reload, reset and popup. Leaving
  // resets the clan only if the player himself has left his own clan, and news of another clan
  // asks for nothing. KICKED_FROM_CLAN resets the own clan whoever is named as the player.
  for (const Case& c : std::vector<Case>{{GROUP_PLAYER_JOINED, own, "other", true, false, false},
                                         {GROUP_PLAYER_LEFT, own, "other", true, false, false},
                                         {GROUP_PLAYER_LEFT, own, Me(), true, true, false},
                                         {GROUP_PLAYER_LEFT, "another", Me(), false, false, false},
                                         {GROUP_PLAYER_KICKED_OUT, own, Me(), true, true, true},
                                         {GROUP_DELETED, own, "", true, true, true},
                                         {GROUP_DONATION_REQUEST, own, "other", false, false, true},
                                         {KICKED_FROM_CLAN, own, "other", false, true, true},
                                         {KICKED_FROM_CLAN, "another", "other", false, false, false}}) {
    Value payload = Value::Map({{"groupId", c.clan}, {"groupName", "Name"}, {"playfabId", c.player}});
    ClanNotification made(Value::Map({{"_id", "1"}, {"payload", payload}}), c.kind);
    // Compares the three flags at once; the ID tells which row failed.
    EXPECT_EQ(std::tie(made.reloadClan, made.resetClan, made.showMessagePopup), std::tie(c.reload, c.reset, c.popup))
        << made.ID();
  }
  // Here the payload is the clan itself, so its id comes from the inner "_id" and not from the
  // notification's "1".
  EXPECT_EQ(ClanNotification(Json(R"({"_id": "1", "payload": {"_id": "c7", "name": "Owls"}})"), GROUP_UPDATED).ID(),
            "GROUP_UPDATED-c7-");
}

TEST(OfflineClans, NothingIsJoinedWithoutAServer) {
  StartedGame game({.offline = true});
  auto clan = std::make_shared<Clan>("Owls", "c7");
  game.Await(game.User().JoinClan(clan));
  EXPECT_FALSE(clan->ActionIsOk());
  EXPECT_FALSE(game.User().HasClan());
  EXPECT_FALSE(game.Await(game->ChatClient()->Initialize()).Ok());
  // Joining and connecting both fail, but together they log a single error.
  EXPECT_EQ(game.TakeErrors().size(), 1u);
}

}  // namespace Kalvon::SDK
