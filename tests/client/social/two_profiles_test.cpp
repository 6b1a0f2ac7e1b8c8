// Two whole games on one server, both worked through their screens: this one, and Ben's in a process of its own.

#include "client/social/social_scene.h"
#include "support/console_process.h"

namespace Kalvon::ZarnVorda {
namespace {

struct TwoProfiles : SocialScene {
  // The answers of the server reach him in real time while his own clock races, so his scripts are patient.
  void BenPlays(std::string_view script) {
    const std::string printed = ben.Send(fmt::format("{}\nsay {}", script, ConsoleOptions::Acknowledgement));
    EXPECT_EQ(printed, "") << "in Ben's log";
  }
  int SpareCopies() { return game.User().CardCollection().GetCardStatus(kCard)->repetitions; }

  ConsoleProcess ben{
      game.Folder(),
      {"--profile", "ben", "--new-player", DATA_FOLDER "/profiles/established_player.json", "--script", "-"},
      [] { base::MainQueue::Run(0); },  // the queue's clock is the engine's to move
      std::filesystem::path(CONSOLE_PROGRAM).replace_filename("game")};
};

TEST_F(TwoProfiles, FoundJoinChatDonateBefriendAndCompare) {
  BenPlays("popups off\nmenu\ndo setalias Ben en");
  game.Do("setalias Ann en");
  game.Play(R"(tap tab_button_social
               tap CreateTab
               tap m_browseAvatarBtn
               tap m_avatar#4
               gone "Icons"
               tap m_nameInputField
               type Night Owls
               key Tab
               type We play late.
               tap m_saveBtn
               until ChatInput
               wait 1)");
  BenPlays(R"(tap tab_button_social
              tap m_clanNameInputField
              type night o
              key Return
              until "Night Owls" 60
              wait 1
              tap "Night Owls"
              until m_joinBtn 60
              until "We play late."
              tap m_joinBtn
              until "has joined" 60)");
  HearNews();

  game.Play("until \"2/50\"\ntap ChatInput\ntype Welcome, Ben\nkey Return\nwait 0.5");
  BenPlays("until \"Welcome, Ben\" 60\ntap ChatInput\ntype Hi Ann\nkey Return\nuntil Messages/txtMessage#2 60");
  game.Play("until \"Hi Ann\"");
  EXPECT_THAT(ChatLines(), ElementsAre("Welcome, Ben", "Hi Ann"));

  BenPlays("tap AskButton\ntap \"Deverell Finch\"\nuntil DonateButton 60\nwait 6");
  const int spare = SpareCopies();
  game.Play("until DonateButton\ntap DonateButton\nuntil \"x1\"");
  EXPECT_EQ(SpareCopies(), spare - 1);
  BenPlays("until \"Your clan has sent you\" 60");

  game.Play("tap FriendsButton\ntap m_addFriendButton");
  const std::string link = engine::Clipboard();
  BenPlays("do " + base::Replace(link.substr(link.find("=/") + 2), "/", " "));
  BenPlays(R"(tap FriendsButton
              until FriendsPanel/Alias 60
              wait 1
              tap FriendsPanel/Alias
              tap m_viewCompareStatBtn
              until Comparison/Other 60)");
  game.Play(R"(until "has accepted your invitation"
               tap "OK"
               until "Online 1"
               tap FriendsPanel/Alias
               tap m_viewCompareStatBtn
               until Comparison/Other)");
  EXPECT_THAT(Labels(game.Find("Comparison"), "Alias"), ElementsAre("Ann", "Ben"));
  EXPECT_THAT(game.TakeWarnings(), ElementsAre());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
