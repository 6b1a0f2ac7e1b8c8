// The plain screens, in place of the game's.

#include "client/furnish.h"
#include "client/screens/account/avatar_picker.h"
#include "client/screens/social/card_requests.h"
#include "client/screens/social/clan_cards.h"
#include "client/screens/social/clan_forms.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/friend_list.h"
#include "client/screens/social/friend_notices.h"
#include "client/screens/social/friend_rows.h"
#include "client/screens/social/profile_base.h"
#include "client/social/social_scene.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/services/device.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/user/public_user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Each ${Kind: a b} stands for objects of that kind with these names.
constexpr std::string_view kPlainScreens = R"xml(<object anchor="fill">
  <Canvas overrideSorting="true" sortingOrder="50"/>
  <object name="Hub" anchor="0 0 0.5 1">
    <ClanHubUI container="." tabsHandler="Tabs" clansEditTabButton="" loadingTabButton=""/> <UIItemGeneric container="."/> <VerticalLayout expandHeight="false"/>
    ${Toggle: clansFindTabButton clansCreateTabButton clansChatTabButton clanMembersTabButton}
    <object name="Tabs" size="*">
      <TabSwitchUIHandler tabs="Tabs/*"/>
      <object name="Finder" template="ui/Stack" active="false">
        <UIItemGeneric container="." onShow="Search:Show"/>
        <object name="Search"> <ClanFinderUI m_visualRoot=".." m_clanContent="Found" m_itemTemplate="Finder/Row" m_clanNameInputField="Finder/Words" m_searchBtn="Finder/Go"/>
          <object name="Found" template="ui/Stack" at="0 -400"/> </object>
        ${Input: Words} ${Button: Go}
        <object name="Row" template="ui/Stack" active="false"> <ClanItem/> ${Text: m_nameItemTxt m_clanItemTxt} ${Button: m_itemBtn} ${Image: m_clanIcon} </object>
      </object>
      <object name="Create" anchor="fill" active="false">
        <UIItemGeneric container="." onShow="Form:Show"/>
        <object name="Form" template="ui/Stack">
          <CreateClanUI m_visualRoot=".."/> ${Button: m_saveBtn m_browseAvatarBtn} ${Image: m_avatarImage}
          ${Input: m_nameInputField m_descriptionInputField}
          <object name="m_trophyInputField" template="ui/TextInput"> <TextInput changed="Form:ValidateTrophyField"/> </object>
          <object name="m_countryDropdown" template="ui/Dropdown"/> <object name="m_typeDropdown" template="ui/Dropdown"/>
        </object>
      </object>
      <object name="Chat" anchor="fill" active="false">
        <UIItemGeneric container="." onShow="m_clanChatController:Show"/>
        <object name="m_clanChatController" template="ui/Stack">
          <ClanChatUIController messagesContainer="Content" scrollView="Messages" m_ownTextTemplate="Line" m_othersTextTemplate="Line" m_systemTemplate="News"
              m_emojiTemplate="" m_donationTemplate="" m_pinnedMessage="" m_noConnection="" m_SendMessageUI="" m_ChatTextInput="" m_ChatSendMessageButton=""
              m_chatAdminTextInput="" m_chatAdminSendMessageButton=""/>
          <object name="m_clanInfoUI" template="ui/Stack">
            <ClanInfoUI/> ${Image: m_clanIcon} ${Text: m_clanNameText m_leaguesMemberCount m_trophyJoinRequirement m_clanCountryText m_clanDescriptionText}
          </object>
          <object name="Messages" template="ui/List"/> <object name="m_emojiButtonRoot" active="false"/>
          <object name="Line" template="ui/Stack" active="false"> <ClanChatMessageUIElement/> ${Text: txtName txtRole txtDate txtMessage} </object>
          <object name="News" template="ui/Stack" active="false">
            <ClanSystemMessageUIElement txtName="" txtRole="" txtDate="" txtMessage=""/>
            ${Text: m_playerName} ${Image: m_groupUpdate m_groupNewAdmin m_groupPlayerJoin m_groupPlayerKicked m_groupPlayerLeave}
          </object>
        </object>
      </object>
    </object>
  </object>
  <object anchor="0.5 0 1 1">
    <ClanInspectUI m_isPopup="false" m_clanMembersController="m_visualRoot"/>
    <object name="m_visualRoot" template="ui/Stack" active="false">
      <ClanMembersUIController m_itemTemplate="Member"/> ${Button: m_quitBtn m_joinBtn m_inviteBtn}
      <object name="m_clanInfoUI"> <ClanInfoUI m_clanIcon="" m_clanNameText="" m_leaguesMemberCount="" m_trophyJoinRequirement="" m_clanCountryText="" m_clanDescriptionText=""/> </object>
      <object name="m_clanMemberContent" template="ui/Stack"/>
      <object name="Member" template="ui/Stack" active="false">
        <ClanMemberItem m_statusOnline="" m_avatar=""/> ${Text: m_nameItemTxt m_roleItemTxt m_ratingItemTxt} ${Button: m_memberItemBtn}
      </object>
    </object>
  </object>
  <object name="Cards" anchor="fill">
    <ClanDonationRequestUI m_isPopup="false" listContainer="Grid" m_itemTemplate="Cell"/>
    <object name="m_visualRoot" anchor="fill" active="false">
      <UIItemGeneric container="."/> <object name="Grid" anchor="fill"> <GridLayout cellSize="150 240" columns="6"/> </object>
    </object>
    <object name="Cell" template="screens/cards/Cell" active="false"> <CardDonationUIItem m_cardUIItem="."/> </object>
  </object>
  <object name="Profile" anchor="0.5 0 1 1">
    <ProfileInspectUI m_isPopup="false" m_content="" m_customDataTags="motto" m_customDataPrefabs="Entry" m_statisticsTags="matches.won; unheard" m_statisticsPrefabs="Entry; Entry"/>
    <object name="m_visualRoot" template="ui/Stack" active="false">
      <VerticalLayout spacing="0"/>
      ${Text: m_profileAliasTxt m_profileSkillRatingTxt m_profileMaxSkillRatingTxt m_profileExperienceTxt m_userIdTxt m_profileStadiumTxt m_profileStadiumMaxTxt m_profileClanNameTxt m_profileClanRoleTxt}
      ${Image: m_clanAvatar m_profileAvatar} ${Button: m_avatarProfileBtn m_clanKickBtn}
      ${Stack: m_profileInfoUIContainer m_customDataContainer m_statisticsContainer m_collectionContainer}
    </object>
    <object name="Entry" template="ui/Stack" active="false"> <ProfileItemUI/> ${Text: m_profileText m_profileValue} ${Input: m_profileInputValue} </object>
    <object name="m_cardPrefab" active="false"> <CardBaseUIItem m_elementName="" m_elementIcon="" m_level=""/> </object>
    <object name="m_buttonSave" template="ui/Button" active="false"> <ButtonSave m_button="."/> </object>
    <object name="m_buttonBlock" template="ui/Button" active="false"> <ButtonBlock m_button="."/> </object>
  </object>
</object>)xml";

// Expands the shorthand of the layout above into full objects and copies the rest unchanged. A
// marker with two names, such as ${Text: txtName txtRole}, becomes two objects in that order, each
// holding a Text.
std::string PlainScreensLayout() {
  // Each value continues an opening tag that already has its name: further attributes if there are
  // some, then the closing bracket, then the components. The end tag is added by the loop, so a
  // new kind must bring its own bracket but no end tag.
  const std::map<std::string_view, std::string_view> kinds = {
      {"Text", "><Text/>"},
      {"Image", R"( size="20"><Image sprite="ui/plain"/>)"},
      {"Button", R"( template="ui/Button">)"},
      {"Input", R"( template="ui/TextInput">)"},
      {"Stack", R"( template="ui/Stack">)"},
      {"Toggle", R"( size="60"><Image sprite="ui/plain"/><Toggle/>)"}};
  std::string layout;
  std::string_view rest = kPlainScreens;
  // Each round handles the first marker left in rest, then drops everything through its closing
  // brace. That brace is searched from the start of rest, so the layout must not contain a closing
  // brace outside a marker, or the cut would come too early.
  for (std::size_t begin; (begin = rest.find("${")) != rest.npos; rest.remove_prefix(rest.find('}') + 1)) {
    // For a rest that starts with ${Input: Words} begin is 0, the colon is at 7 and the brace at
    // 14. The kind is the 5 characters from 2, "Input", and the names are the 5 characters from 9,
    // "Words". The 2 added to the colon skips it and exactly one space.
    const std::size_t colon = rest.find(':', begin);
    layout += rest.substr(0, begin);
    for (std::string_view name : base::Split(rest.substr(colon + 2, rest.find('}') - colon - 2), ' ')) {
      // at() throws for a kind that is not in the table, so a misspelt one stops the fixture while
      // it is built and does not quietly drop an object.
      layout +=
          fmt::format(R"(<object name="{}"{}</object>)", name, kinds.at(rest.substr(begin + 2, colon - begin - 2)));
    }
  }
  // The text after the last marker has not been copied by the loop.
  return layout + std::string(rest);
}

// Clears away the game's own social screens and opens the plain ones in their place. The order
// matters: the tests reach the screens through Instance(), which must lead to the plain ones.
struct PlainScreens : SocialScene {
  PlainScreens() : SocialScene({.layout = PlainScreensLayout()}) {
    // These two objects stay and lose just their children. The hub and the friend notices are
    // removed by separate calls below.
    for (const char* name : {"SocialPage", "SocialPopups"}) engine::DestroyChildren(*engine::FindByName(name));
    engine::Destroy(*ClanHubUI::Instance());
    engine::Destroy(*engine::FindFirst<FriendListNotificationManager>());
    // One frame passes between the removal and the opening, so that the old screens do not meet
    // the new ones.
    game.Step();
    game.OpenObject("test");
  }
};

TEST_F(PlainScreens, FindJoinChatAndLeave) {
  // The chat is asked for, yet the script goes on with the finder's button: without a clan the hub
  // has to fall back to the search.
  ClanHubUI::Instance()->Show(ClanHubUI::TabTypes::Chat);
  // An empty search is refused before a name is typed. Joining makes the clan's three members
  // four, hence "Members 4/50". The news line in the chat must show the picture for a join and not
  // the one for a leave.
  game.Play(R"(tap Go
               until "Name field is required."
               tap "OK"
               tap Words
               type Amber
               tap Go
               tap m_itemBtn
               until "ADMIN"
               tap m_joinBtn
               until "Clan joined successfully!"
               tap "OK"
               until "Members 4/50"
               until m_groupPlayerJoin
               gone m_groupPlayerLeave 0)");
  // The layout gives this root no children and keeps it inactive, so the ten found here were added
  // by the chat controller.
  const Object& emojis = *game.Find("m_clanChatController").FindBelow("m_emojiButtonRoot");
  EXPECT_EQ(emojis.ChildCount(), 10);
  // The plain clan info has pictures and texts but no button to tap, so its handler is called
  // directly. It opens the inspection, where the quit button is.
  game.Find("m_clanInfoUI").Get<ClanInfoUI>()->OnClanClicked();
  game.Play("tap m_quitBtn\nuntil Words");
  EXPECT_FALSE(game.User().HasClan());
}

TEST_F(PlainScreens, TheFormChecksItsFields) {
  ClanHubUI::Instance()->Show(ClanHubUI::TabTypes::Create);
  // One gap is filled at a time, and the next save must name what is still missing. The layout
  // ties each change of the trophy field to ValidateTrophyField, which drops the letters: "1a2b"
  // becomes 12. The country comes from a dropdown that is left untouched.
  game.Play(R"(tap m_saveBtn
               until "- Description missing"
               tap "OK"
               tap m_descriptionInputField
               type Up late
               tap m_saveBtn
               until "- Name missing"
               tap "OK"
               tap m_nameInputField
               type Night Owls
               tap m_trophyInputField
               type 1a2b
               tap m_saveBtn
               until "Trophy join requirement 12"
               until "Norvale")");
  // The type was not chosen either, and such a clan is not public.
  EXPECT_FALSE(game.User().Clan()->IsPublic());
}

TEST_F(PlainScreens, TheProfileSavesCustomDataAndBlocksAClanMate) {
  ProfileInspectBaseUI& profile = *ProfileInspectBaseUI::Instance();
  profile.Show(game.User());
  // The layout lists "motto" as the custom data to show, so the one input in the profile edits
  // that entry, and the saved text is read back under the same key.
  game.Play("wait 1\ntap m_profileInputValue\ntype Go long\ntap m_buttonSave\ntap \"OK\"");
  EXPECT_EQ(game.User().GetCustomData("motto").As<std::string>(), "Go long");
  // The statistics come after the custom data, and the last of them is "unheard", for which
  // nothing is stored. It has to show 0 and not stay blank.
  EXPECT_EQ(Labels(profile.GetObject(), "m_profileValue").back(), "0");

  game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:Estmark");
  // Sam joins on the server without the scene's usual round of news, because the profile opened by
  // id next loads him anew.
  Sam().Request("JoinClan", Value::Map({{"id", ClanId()}}));
  profile.Show(Sam().Id());
  // Another player's profile offers no save button. Blocking needs the chat client, so this first
  // try fails: the button still says "Block" and exactly one error is logged. After Initialize the
  // same tap works, and the chat client itself confirms it.
  game.Play("until \"MEMBER\"\ngone m_buttonSave 0\ntap \"Block\"\nwait 0.5\nuntil \"Block\"");  // no chat yet
  EXPECT_EQ(game.TakeErrors().size(), 1u);
  game.Await(game.GetCore().ChatClient()->Initialize());
  game.Play("tap \"Block\"\nwait 0.5\nuntil \"Unblock\"");
  EXPECT_TRUE(game.GetCore().ChatClient()->IsUserIdBlockedByMe(Sam().Id()));
}

TEST_F(PlainScreens, TheEditFormShowsTheClanAndSavesAllButItsName) {
  game.Do("createclan \"Night Owls\" \"Up late\" true 100 country:Estmark");
  Object& picker = Furnish("AvatarPopupUI");
  // The visual root gets a UIItemGeneric of its own.
  Object& form = Furnish("EditClanUI", {{"m_visualRoot", "UIItemGeneric"}});
  auto& type = Furnished<engine::Dropdown>(form, "m_typeDropdown");
  // The options have to be there before Show, which selects one of them: the clan was created
  // public, so "Open" must be the choice.
  type.options = {"Closed", "Open"};
  form.Get<EditClanUI>()->Show();
  EXPECT_EQ(Furnished<Text>(form, "m_clanName").text, "Night Owls");
  EXPECT_EQ(Furnished<engine::Dropdown>(form, "m_countryDropdown").Selected(), "Estmark");
  EXPECT_EQ(type.Selected(), "Open");

  Furnished<Button>(form, "m_browseAvatarBtn").Press();
  // Child counts from 0, so 2 is the third picture, stored as "clan3" when the form is saved.
  // Picking it also closes the picker.
  Furnished<Button>(*picker.Get<AvatarPopupUI>()->Content().Child(2), "m_button").Press();
  EXPECT_FALSE(picker.FindBelow("m_visualRoot")->ActiveSelf());
  // The new name is put in the field on purpose. The save below must leave "Night Owls" as it is,
  // while the country and the requirement of 100 are kept although nobody touched them.
  Furnished<engine::TextInput>(form, "m_nameInputField").SetText("Larks");
  // The blank description goes first: a single space counts as missing and nothing may be saved.
  // The second round continues in the same form, with the picked avatar still waiting.
  for (auto [description, answer] : {std::pair{" ", "- Description missing"}, {"Up early", "Saved"}}) {
    Furnished<engine::TextInput>(form, "m_descriptionInputField").SetText(description);
    Furnished<Button>(form, "m_saveBtn").Press();
    game.Play(fmt::format("until \"{}\"\ntap \"OK\"", answer));
  }
  const SDK::Clan& clan = *game.User().Clan();
  EXPECT_EQ(clan.Name() + ": " + clan.Description(), "Night Owls: Up early");
  EXPECT_EQ(base::WriteJson(clan.Metadata()), R"({"country":"Estmark","avatar":"clan3"})");
  EXPECT_EQ(clan.TrophyJoinRequirement(), 100);
}

TEST_F(PlainScreens, TheCardRequestOffersAllCardsAtOnce) {
  game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:Estmark");
  game.Await(game.GetCore().ChatClient()->Initialize());
  // The chat is joined before the request panel opens. The handler ignores its messages, as the
  // result is read from the clan's list of requests.
  game.Await(game.GetCore().ChatClient()->JoinClanChat([](const SDK::ChatMessage&) {}));
  ClanDonationRequestBaseUI::Instance()->Show();
  // A single frame must be enough to fill the grid with all owned cards.
  game.Step();
  const std::vector<std::string> owned = game.User().CardCollection().OwnedCardsList();
  // The test ends here if the numbers differ, because the lines below take cell 13 and owned[13]
  // for the same card. That needs at least 14 owned cards and a grid in the order of the list.
  ASSERT_EQ(game.Find("Cards/Grid").ChildCount(), std::ssize(owned));
  game.Tap(*game.Find("Cards/Grid").Child(13));
  game.Play("gone Cards/Grid");
  EXPECT_EQ(game.Await(game.User().Clan()->GetListOfRequestedDonationsAsync()).at(0).cardName, owned[13]);
}

TEST_F(PlainScreens, TheFriendsListAnnouncesAndListsANewFriend) {
  Object& list = Furnish("FriendListController");
  // The fixture removed the game's own notifier, so the test adds one. It is there before Sam's
  // request, so that the friendship counts as new and is announced.
  engine::CreateObject().Add<FriendListNotificationManager>();
  Sam().Request("AddFriend", Value::Map({{"FriendPlayFabId", game.User().PlayFabId()}}));
  game.Play("until \"Friend(s) Sam have accepted your friend invitation request.\"\ntap \"OK\"\nwait 1");
  // The list was already furnished when Sam was added, so the row must come without opening it
  // again.
  EXPECT_THAT(Labels(*list.FindBelow("m_friendsRoot"), "m_alias"), ElementsAre("Sam"));

  Furnished<Button>(list, "m_addFriendButton").Press();
  EXPECT_THAT(engine::Clipboard(), testing::EndsWith("/friendrequest/" + game.User().PlayFabId()));
  Furnished<Button>(list, "m_addFriendFBButton").Press();
  // The sign-in is confirmed in the service's own dialog, and the access token shows that it went
  // through.
  game.Play("tap ServiceDialog/m_okButton\nwait 1");
  EXPECT_TRUE(ClientProgram::Get().Services().SocialSignIn().AccessToken());

  // The failed call must still take the waiting popup down, or it would go on covering the screen.
  game.Await(list.Get<FriendListController>()->AddFriend());  // it has no id to send
  EXPECT_THAT(game.TakeErrors(), testing::Contains(HasSubstr("Can't add friend: ")));
  EXPECT_FALSE(PleaseWaitPopup::Instance()->IsVisible());

  Object& card = Furnish("FriendListProfileUIElement");
  // Closing has to work on a card that has not shown anyone yet. The same card is then filled with
  // Sam.
  Furnished<Button>(card, "m_closeButton").Press();
  EXPECT_FALSE(card.ActiveSelf());
  card.Get<FriendListProfileUIElement>()->Show(*LoadedSam());
  EXPECT_THAT(Labels(card, "m_skillRating"), ElementsAre("Skill Rating: 130"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
