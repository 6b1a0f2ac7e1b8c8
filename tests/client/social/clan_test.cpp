/*
 * Plays the clan page of a running client through scripts of taps, keys and waits, then compares
 * what the screen shows with what the user's clan holds. ClanPage adds search and label helpers to
 * SocialScene, and the server's answers are bent through the scene's requests object. After a
 * provoked refusal the tests take the logged errors out again, so that an expected one is not left
 * in the log. LockedClanPage holds the start back, because its data must be changed before the
 * game runs.
 */
#include "client/app/core/device_settings.h"
#include "client/screens/social/clan_screen.h"
#include "client/social/social_scene.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {
namespace {

struct ClanPage : SocialScene {
  // The tap puts the focus in the field, and Return then submits it. SetText replaces the whole
  // content, where the script's type command adds to it, so a second search in one test does not
  // carry the words of the first.
  void Search(const std::string& name) {
    game.Play("tap m_clanNameInputField");
    game.Find("m_clanNameInputField").Get<engine::TextInput>()->SetText(name);
    game.Play("key Return\nwait 0.5");
  }
  std::vector<std::string> Found() { return Labels(game.Find("Finder"), "m_nameText"); }
  std::vector<std::string> Members() { return Labels(game.Find("MemberList"), "Alias"); }
  std::string Typed(const char* field) { return game.Find(field).Get<engine::TextInput>()->GetText(); }
};

TEST_F(ClanPage, APlayerFindsAClanJoinsItAndLeavesIt) {
  OpenClanPage();
  EXPECT_FALSE(game.Sees("ChatTab"));
  Search("amber");
  // The count and the button are both awaited before the rows are counted, since the three members
  // must agree with the 3 of "3/50".
  game.Play(R"(tap "Amber Lanterns"
               until "3/50"
               until m_joinBtn)");
  EXPECT_EQ(Members().size(), 3u);
  EXPECT_FALSE(game.Sees("m_quitBtn"));
  game.Play(R"(tap m_joinBtn
               until "has joined"
               until ClanCard 20
               tap ClanCard
               tap m_inviteBtn
               until "clipboard")");
  EXPECT_EQ(engine::Clipboard(), "Join me on the field! https://play.example?command=/joinclan/" + ClanId());
  EXPECT_FALSE(game.Sees("AdminTab") || game.Sees("m_messageBtn"));

  // The first attempt to leave is refused: the reason is shown, and closing it leads back to the
  // chat with the membership intact. The second attempt passes and ends at the finder. One refusal
  // must leave exactly one warning, which the last line checks.
  requests.Refuse("LeaveClan", 409);
  game.Play("tap m_quitBtn\ntap m_okButton\nuntil \"Not today\"\ntap \"OK\"\nuntil ChatInput");
  game.TakeErrors();
  requests.Pass("LeaveClan");
  game.Play("until ClanCard 20\ntap ClanCard\ntap m_quitBtn\ntap m_okButton\nuntil FindTab\ntap tab_button_main");
  EXPECT_FALSE(game.User().HasClan());
  EXPECT_THAT(game.TakeWarnings(), ElementsAre("LeaveClan failed Not today"));
}

TEST_F(ClanPage, ARefusedJoinSaysWhyAndLeadsBackToTheFinder) {
  OpenClanPage();
  for (auto [clan, reason] : {std::pair{"Brass Otters", "more trophies"}, {"Dusk Runners", "clan is full"}}) {
    Search(clan);
    // Waiting for the search button at the end of a round proves that the finder is back, which
    // the next search needs. The loading flag is static, so one left set would outlast this
    // inspection.
    game.Play(fmt::format("tap m_nameText\ntap m_joinBtn\nuntil \"{}\"\ntap \"OK\"\nuntil m_searchBtn", reason));
    EXPECT_FALSE(ZarnClanInspectUI::IsLoading);
  }
  // Blanks alone count as no name, so the page asks for one.
  Search("  ");
  EXPECT_TRUE(game.Shows("Enter a name"));
  game.Play("tap \"OK\"");
  // A clan that takes members by invitation can still be looked at: its join button is shown but
  // cannot be pressed.
  Search("Copper Kites");
  game.Play("tap m_nameText\nuntil \"Invite only\"\nuntil m_joinBtn");
  EXPECT_FALSE(game.Find("m_joinBtn").Get<Button>()->IsInteractable());
}

TEST_F(ClanPage, ALinkOpensTheChatAndTakesNobodyOutOfHisClan) {
  const std::string crew = FoundSamsClan();
  OpenClanPage();
  Search("Sam's Crew");
  game.Play("tap m_nameText\nuntil m_joinBtn");
  // The link arrives while the same clan lies open for inspection, so that view has to close
  // before the chat appears.
  game.Do("joinclan " + crew);
  game.Play("gone m_joinBtn\nuntil ChatInput");
  const std::string clanId = ClanId();
  // A second link, now that he is a member, must change neither his clan nor the screen: after a
  // second the id is the same and no response popup is up.
  game.Do("joinclan 0123456789ABCDEF");
  game.Wait(1);
  EXPECT_EQ(ClanId(), clanId);
  EXPECT_FALSE(game.Sees("m_closeResponsePopupButton"));
  game.TakeErrors();
}

TEST_F(ClanPage, ARefusalIsToldInThePlayersLanguageWhereThatHasItsWords) {
  game.Do("createclan \"Night Owls\" \"Up late\" false 0 country:Estmark");
  DeviceSettings::SetCurrentLocale("de");
  OpenClanPage();
  // The first reason has German words and is shown in them; the second has none and appears as the
  // server sent it. Each leave is refused, so he is still a member when the next round opens the
  // clan card again.
  for (auto [reason, shown] :
       {std::pair{"There is no such clan", "Diesen Clan gibt es nicht mehr"}, {"So what", "So what"}}) {
    requests.Envelope("LeaveClan", fmt::format(R"({{"code": 409, "message": "{}"}})", reason));
    game.Play(fmt::format(
        "until ClanCard 20\ntap ClanCard\nuntil m_inviteBtn\ntap m_quitBtn\ntap m_okButton\nuntil \"{}\"\ntap \"OK\"",
        shown));
  }
  game.TakeErrors();
}

TEST_F(ClanPage, RecommendationsHaveRoomAndComeBackWhenTheFieldIsEmptied) {
  OpenClanPage();
  Search("e");
  auto& input = *game.Find("m_clanNameInputField").Get<engine::TextInput>();
  EXPECT_THAT(Found(), testing::Contains("Ember Guild"));

  while (engine::Time().frame % 26 != 'E' - 'A') game.Step();
  // The emptying falls on a frame whose number leaves 4 when divided by 26, such as 30, however
  // many frames the search took. No frame passes between the three changes, so the last fill
  // starts while the first is still unfinished.
  input.SetText("");
  input.SetText("x");  // ends that fill, and must not leave the list empty for good
  input.SetText("");
  game.Wait(0.5);
  const std::vector<std::string> recommended = Found();
  EXPECT_GT(recommended.size(), 5u);
  // The order is checked first because adjacent_find compares neighbours: in a sorted list equal
  // names stand side by side, so together the two lines rule out any duplicate. The two clans
  // named below are full.
  EXPECT_TRUE(std::ranges::is_sorted(recommended));
  EXPECT_EQ(std::ranges::adjacent_find(recommended), recommended.end());
  EXPECT_THAT(recommended, testing::Not(testing::Contains(testing::AnyOf("Ember Guild", "Dusk Runners"))));
}

TEST_F(ClanPage, MembersComeByRatingInPagesOfFifty) {
  OpenClanPage();
  Search("Ember Guild");
  game.Play("tap m_nameText\nuntil m_joinBtn\nuntil \"50/50\"\nuntil \"1/2\"");
  std::vector<int> ratings;
  // The ratings are compared as numbers, since as text "95" would rank above "1200". Equal ratings
  // may follow each other.
  for (const std::string& rating : Labels(game.Find("MemberList"), "Count")) ratings.push_back(std::stoi(rating));
  EXPECT_EQ(ratings.size(), 50u);
  EXPECT_TRUE(std::ranges::is_sorted(ratings, std::greater()));
  game.Play("tap m_pageUpBtn");
  EXPECT_EQ(Members().size(), 1u);

  // The next clan is opened after the second page was showing. Its three members appear only if
  // the list starts again at the first page.
  game.Play("key Escape");
  Search("Amber Lanterns");
  game.Play("tap m_nameText\nuntil m_joinBtn");
  EXPECT_EQ(Members().size(), 3u);
}

TEST_F(ClanPage, TheFormsKeepWhatWasTypedUntilTheClanIsFoundedOrSaved) {
  OpenClanPage();
  // Three refusals follow one another here, for the badge, the description and the taken name, and
  // each leaves the form as it was. Return in the name field submits like the save button, and Tab
  // moves on to the description. Two taps on More and one on Fewer leave one step, the 100 checked
  // below.
  game.Play(R"(tap CreateTab
               tap m_saveBtn
               tap "OK"
               until "Choose a badge"
               tap m_browseAvatarBtn
               tap m_avatar#3
               gone "Icons"
               tap m_nameInputField
               type Amber Lanterns
               key Return
               tap "OK"
               until "Description is required"
               tap m_nameInputField
               key Tab
               type Up late
               tap More
               tap More
               tap Fewer
               tap m_privateType
               tap m_selectCountry
               gone "Old Fen" 0
               tap "South Harbor"
               tap m_saveBtn
               tap "OK"
               until "This name is taken")");
  game.TakeErrors();
  EXPECT_EQ(Typed("m_descriptionInputField"), "Up late");
  // The 2 is added to the name that was kept, which gives "Amber Lanterns2".
  game.Play("tap m_nameInputField\ntype 2\nkey Return\nuntil AdminTab\nwait 1");
  // This reference is read again after the last save, so saving must update the same clan object
  // and not put another in its place.
  const SDK::Clan& clan = *game.User().Clan();
  EXPECT_EQ(clan.Name(), "Amber Lanterns2");
  EXPECT_EQ(base::WriteJson(clan.Metadata()), R"({"country":"South Harbor","avatar":"clan3"})");
  EXPECT_EQ(std::pair(clan.IsPublic(), clan.TrophyJoinRequirement()), std::pair(false, 100));

  game.Play(
      "tap AdminTab\ntap m_descriptionInputField\ntype , jerk\ntap m_saveBtn\nuntil \"Choose other\"\ntap \"OK\"");
  game.TakeErrors();
  EXPECT_EQ(Typed("m_descriptionInputField"), "Up late, jerk");
  game.Find("m_descriptionInputField").Get<engine::TextInput>()->SetText("Up early");
  // A success code alone is not enough: without a clan in the answer the player is asked to try
  // again. The description set above must survive this and be stored by the next save.
  requests.Refuse("UpdateClan", 200);  // an answer without a clan
  game.Play("tap m_saveBtn\nuntil \"try again\"\ntap \"OK\"");
  game.TakeErrors();
  requests.Pass("UpdateClan");
  game.Play("tap m_publicType\ntap m_saveBtn\nuntil \"Saved\"");
  EXPECT_EQ(std::pair(clan.IsPublic(), clan.Description()), std::pair(true, std::string("Up early")));
}

TEST_F(ClanPage, TheLeaderSeesMembersComeAndRemovesOne) {
  game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:Estmark");
  OpenClanPage();
  game.Play("tap MembersTab");
  // Sam joins while the member list is open, and the second row must appear without another tap.
  SamJoins();
  EXPECT_EQ(Members().size(), 2u);
  game.Play(R"(tap ChatTab
               until ClanCard 20
               tap ClanCard
               tap Alias#2
               tap m_clanKickBtn
               until "Remove Sam from the clan?"
               tap m_okButton
               until "Sam was removed from the clan"
               tap "OK"
               gone m_clanKickBtn
               tap m_backButton
               until "1/50"
               wait 0.5)");
  EXPECT_THAT(Members(), ElementsAre(game.User().Alias()));
}

TEST_F(ClanPage, WhoOpensItAgainSeesTheMembersAsTheyAreNow) {
  FoundClanWithSam();
  game.Play("tap MembersTab\nuntil \"Sam\"\ntap ChatTab\nskip 10");
  // The new name is set while the list is hidden, so "Joe" can appear only if opening the tab
  // again refreshes the members.
  Sam().Request("SetAlias", Json(R"({"DisplayName": "Joe", "language": "en"})"));
  game.Play("tap MembersTab\nuntil \"Joe\"\nwait 1");
  requests.Fail("GetPlayer");
  game.Play("tap \"Joe\"\nwait 0.3");
  EXPECT_TRUE(game.IsWaiting()) << "his profile would come over whatever is opened meanwhile";
  requests.Pass("GetPlayer");
  game.Play("until m_clanKickBtn");
  game.TakeErrors();
  // He leaves while his profile is open, and the kick button must go with the news.
  Sam().Request("LeaveClan", Value::Map({{"id", ClanId()}}));
  HearNews();
  EXPECT_FALSE(game.Sees("m_clanKickBtn"));
}

TEST_F(ClanPage, WhoIsRemovedLosesTheChat) {
  JoinSamsClan();
  // The question about leaving is still open when Sam removes the player. It has to make way for
  // the notice, and the taps at the end show that nothing is left lying over the page.
  game.Play("until ClanCard 20\ntap ClanCard\ntap m_quitBtn\nuntil \"Do you want to leave\"");
  Sam().Request("KickOutMemberClan", Value::Map({{"id", ClanId()}, {"playerId", game.User().PlayFabId()}}));
  HearNews();
  EXPECT_FALSE(game.User().HasClan());
  EXPECT_FALSE(game.Sees("m_quitBtn") || game.Sees("ChatInput"));
  game.Play("until \"You were removed from the clan Sam's Crew.\"\ntap \"OK\"\ntap CreateTab\ntap tab_button_main");
}

struct LockedClanPage : SocialScene {
  // The test edits the game data first and then calls Start itself.
  LockedClanPage() : SocialScene({.start = false}) {}
};

TEST_F(LockedClanPage, ShowsItsLockInstead) {
  game.EditData("gamedata/progression.json", [](Value& tables) {
    for (Value row : tables["unlockThresholds"].Items()) {
      // Level 9 is out of the new player's reach, so the page keeps its title but shows no tabs.
      if (base::TextOf(row["feature"]) == "Leagues") row.Set("levelUnlock", 9);
    }
  });
  game.Start();
  OpenClanPage();
  EXPECT_TRUE(game.Shows("Clans"));
  EXPECT_FALSE(game.Sees("FindTab"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
