/*
 * Opens player profiles in the running client, the player's own and Sam's, and checks what they
 * show, change and store. Some tests tap through the screen by script, while others call the
 * profile object directly, to bring two events closer together than taps could. Values are read
 * back from the user after a reset or restart where storage matters. Logged errors are taken out
 * after the steps meant to cause them, and two tests demand that no warning is left.
 */
#include "client/app/core/app_core.h"
#include "client/furnish.h"
#include "client/screens/social/profile_rows.h"
#include "client/screens/social/profile_screen.h"
#include "client/social/social_scene.h"
#include "client/ui/controls/selectable_item.h"
#include "sdk/social/social_notifications.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

struct PlayerProfile : SocialScene {
  // Returns the categories of the cards in view, slot by slot. Unused slots stay below the profile
  // with an alpha of 0, so they are left out here and not counted as cards.
  std::vector<ZarnCardCategory> ShownCards() {
    std::vector<ZarnCardCategory> categories;
    for (SelectableItemBase* slot : game.Find("Profile").GetAllBelow<SelectableItemBase>()) {
      if (slot->GetObject().Get<CanvasGroup>()->alpha == 0) continue;
      categories.push_back(ZarnCardTemplate::Of(slot->CurrentCard())->Category());
    }
    return categories;
  }
};

TEST_F(PlayerProfile, HisOwnChangesAvatarAndTeamAndLeadsToTheInbox) {
  game.Play("tap Who\ntap m_defenseButton\nwait 1");
  // The round brackets make this eight copies of one category, so the check covers both the number
  // of cards and their kind.
  EXPECT_EQ(ShownCards(), std::vector(8, ZarnCardCategory::Defense));
  // Going to the avatar picker and back brings the offense cards up again.
  game.Play("tap m_avatarProfileBtn\ntap m_backButton\nwait 1");
  EXPECT_EQ(ShownCards(), std::vector(8, ZarnCardCategory::Offense));

  // The second tap follows while the first pick is being handled, and must not replace it: avatar5
  // stays.
  game.Play("tap m_avatarProfileBtn\ntap m_avatar#5\ntap m_avatar#6\nuntil InboxTab\nwait 1");
  EXPECT_EQ(game.User().Avatar(), "avatar5");

  std::vector<std::string> picked;
  // The subscription is kept in a variable for the whole test. The list it writes to is declared
  // before it and therefore outlives it.
  const auto hearing = ZarnProfileInspectUI::Instance()->OnSetFavoriteTeam.Add([&](auto& id) { picked.push_back(id); });
  // This number counts the changes of team. If it starts at 3, the two picks below must make it 4
  // and then 5.
  const int changes = game.User().GetCustomData("favteamNum").As<int>().value();
  for (int pick : {0, 1}) {
    game.Play(fmt::format("tap m_favoriteTeamBtn\ntap m_avatar#{}\nuntil InboxTab\nwait 1", pick + 2));
    EXPECT_EQ(game.User().GetCustomData("favteamNum").As<int>(), changes + pick + 1);
    EXPECT_EQ(game.User().GetCustomData("favTeam").As<std::string>(), picked.at(pick));
  }

  game.Play(R"(tap InboxTab
               until m_inboxRoot
               gone Sheet
               key Escape
               gone m_inboxRoot
               tap TopBar/Level
               until Sheet
               key Escape
               tap tab_button_store)");
  EXPECT_THAT(game.TakeWarnings(), ElementsAre());

  // The reset is not awaited here but runs while the script waits. What is read afterwards must
  // have survived it.
  base::Detach(UnityCore::ResetGame());
  game.Play("wait 1\nmenu");
  EXPECT_EQ(game.User().Avatar(), "avatar5");
  EXPECT_EQ(game.User().GetCustomData("favTeam").As<std::string>(), picked.back());
}

TEST_F(PlayerProfile, ALateAnswerDoesNotReplaceWhoWasOpenedSince) {
  ProfileInspectBaseUI& screen = *ProfileInspectBaseUI::Instance();
  screen.Show(Sam().Id());
  // No frame passes between the two calls. Sam has to be loaded by id first, so his data arrives
  // when the player's own profile is already open and must be dropped.
  screen.Show(game.User());
  game.Wait(1);
  EXPECT_THAT(Labels(screen.GetObject(), "m_profileAliasTxt"), ElementsAre(game.User().Alias()));

  screen.Show(Sam().Id());
  game.Play("until \"Sam\"\nwait 1");
  EXPECT_FALSE(game.Sees("InboxTab") || game.Sees("m_avatarEdit") || game.Sees("m_backButton"));
}

TEST_F(PlayerProfile, APickThatIsNotStoredCanBeMadeAgain) {
  game.Play("tap Who");
  for (const char* picker : {"m_avatarProfileBtn", "m_favoriteTeamBtn"}) {
    // Both requests are refused in both rounds, so the loop need not know which picker sends
    // which. The first pick fails, and the second must go through in the same session.
    for (const char* request : {"UpdateAvatar", "SetPlayerCustomData"}) requests.Refuse(request, 500);
    game.Play(fmt::format("tap {}\ntap m_avatar#3\nuntil InboxTab\nwait 1", picker));
    for (const char* request : {"UpdateAvatar", "SetPlayerCustomData"}) requests.Pass(request);
    game.Play(fmt::format("tap {}\ntap m_avatar#4\nuntil InboxTab\nwait 1", picker));
  }
  game.TakeErrors();
  game.Restart();
  EXPECT_EQ(game.User().Avatar(), "avatar4");
}

TEST_F(PlayerProfile, FollowsNewerDataAndNotificationsOfTheShownPlayerOnly) {
  using enum SDK::ClanNotification::TypeNotification;
  JoinSamsClan();
  ProfileInspectBaseUI& screen = *ProfileInspectBaseUI::Instance();
  screen.Show(Sam().Id());
  game.Wait(1);
  // The rows build on each other. Someone else's leaving changes nothing, Sam's removal clears the
  // clan, his joining brings it back, and a deleted clan clears it without naming a player.
  const std::tuple<SDK::ClanNotification::TypeNotification, std::string, const char*> kNews[] = {
      {GROUP_PLAYER_LEFT, "another", "Sam's Crew"},
      {GROUP_PLAYER_KICKED_OUT, Sam().Id(), "--"},
      {GROUP_PLAYER_JOINED, Sam().Id(), "Sam's Crew"},
      {GROUP_DELETED, "", "--"}};
  for (const auto& [kind, player, shown] : kNews) {
    SDK::ClanNotification notification(Value::Map(), kind);
    notification.groupId = ClanId();
    notification.playfabId = player;
    // The notification goes straight to the screen, so Sam's membership on the server stays as it
    // was.
    screen.UpdatedView(notification);
    game.Wait(0.5);
    EXPECT_THAT(Labels(screen.GetObject(), "m_clanName"), ElementsAre(shown)) << base::NameOf(kind);
  }
  game.TakeErrors();  // of the blank notifications

  Sam().Request("SetAlias", Json(R"({"DisplayName": "Samuel", "language": "en"})"));
  screen.UpdateData(*LoadedSam());
  // Data of a player who is not shown must be ignored, so the newer name from the call before
  // stays.
  screen.UpdateData(game.User());
  EXPECT_THAT(Labels(screen.GetObject(), "m_profileAliasTxt"), ElementsAre("Samuel"));
}

TEST_F(PlayerProfile, AStatisticShowsItsWholeNumberAndNamesItsTooltip) {
  Object& row = Furnish("ZarnProfileGameStat");
  // A fraction is cut off, not rounded, so 7.9 gives 7. Text, null and a number too large for an
  // integer all give 0. One row serves all cases, so an old value must not linger.
  for (auto [stored, shown] : {std::pair{"7.9", "7"}, {"\"many\"", "0"}, {"1e300", "0"}, {"null", "0"}}) {
    row.Get<ZarnProfileGameStat>()->Initialized(Json(fmt::format(R"({{"matches.won": {}}})", stored)), "matches.won",
                                                false, "0");
    EXPECT_THAT(Labels(row, "m_profileValue"), ElementsAre(shown)) << stored;
  }
  EXPECT_THAT(Labels(row, "m_title"), ElementsAre("Wins"));
}

TEST_F(PlayerProfile, AnInvitationMakesAFriendWithWhomHeCompares) {
  OpenClanPage();
  game.Play("tap FriendsButton\nuntil \"No friends yet\"\ntap m_addFriendButton");
  EXPECT_EQ(engine::Clipboard(), "https://play.example?command=/friendrequest/" + game.User().PlayFabId());
  // Sam answers with the player's id, the same one that ends the copied link.
  Sam().Request("AddFriend", Value::Map({{"FriendPlayFabId", game.User().PlayFabId()}}));
  game.Play(R"(until "is now your friend"
               tap "OK"
               until "Online 1"
               until "You are 1st of 2"
               until "No clan"
               tap FriendsPanel/Alias
               tap m_viewCompareStatBtn
               until Comparison/Other)");
  EXPECT_THAT(Labels(game.Find("Comparison"), "Alias"), ElementsAre(game.User().Alias(), "Sam"));
  EXPECT_THAT(Labels(game.Find("Comparison"), "m_text"), testing::AllOf(testing::SizeIs(7), testing::Contains("Wins")));
  // The three Escapes at the end close one layer each, down to the page where the main tab can be
  // tapped.
  game.Play("key Escape\ntap m_viewProfileBtn\nuntil Sheet\nkey Escape\nkey Escape\nkey Escape\ntap tab_button_main");
  EXPECT_THAT(game.TakeWarnings(), ElementsAre());

  game.Do("friendrequest " + Sam().Id());
  game.Play("until \"You are friends already\"");
  game.TakeErrors();
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
