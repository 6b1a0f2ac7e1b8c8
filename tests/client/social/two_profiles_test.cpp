// Two whole games on one server play two_profiles.txt: Ann's is this one, Ben's has a process of its own.

#include "client/social/social_scene.h"
#include "platform/base/file.h"
#include "support/console_process.h"

namespace Kalvon::ZarnVorda {
namespace {

// Plays a second player's game in a process of its own beside the test's game, with one folder for
// both. One test deals out a written story, whose headings say which player the following lines
// belong to; the other moves one game between two accounts and back. Ben's lines go to his process
// one at a time, and whatever it prints in return fails the test. The process is a member of the
// derived fixture because the base's game must exist first to name the folder.
struct TwoProfiles : SocialScene {
  void BenPlays(std::string_view line) {
    // The command and the acknowledgement travel as one message, and the text returned must be
    // empty, so a complaint is pinned to the line that caused it.
    const std::string printed = ben.Send(fmt::format("{}\nsay {}", line, HouseOpponents::kAcknowledgement));
    EXPECT_EQ(printed, "") << "in Ben's log, at " << line;
  }
  // What the game makes of the link that Ann has copied.
  static std::string Invitation() {
    // The part after the first "=/" is kept and its slashes become spaces: a link ending in
    // "=/a/b" gives "a b".
    const std::string link = engine::Clipboard();
    return base::Replace(link.substr(link.find("=/") + 2), "/", " ");
  }

  ConsoleProcess ben{game.Folder(),
                     {"--profile", "ben", "--script", "-"},
                     [] { base::MainQueue::Run(0); },  // the queue's clock is the engine's to move
                     std::filesystem::path(CONSOLE_PROGRAM).replace_filename("game")};
};

TEST_F(TwoProfiles, FoundJoinChatDonateBefriendAndCompare) {
  const int spare = game.Copies(kCard);
  const std::string story = base::ReadFile(DATA_FOLDER "/../tests/client/social/two_profiles.txt").value();
  bool isBensTurn = false;
  for (std::string_view line : base::Split(story, '\n')) {
    // Lines before the first heading belong to Ann, and so do those under a heading that does not
    // begin with Ben's name.
    if (line.starts_with("# == ")) {
      isBensTurn = line.starts_with("# == Ben");
    } else if (isBensTurn) {
      // The placeholder is filled in when its turn comes, because the link is on the clipboard
      // only after Ann has copied it.
      BenPlays(line == "do INVITATION" ? "do " + Invitation() : std::string(line));
    } else {
      game.Play(line);
    }
  }
  EXPECT_EQ(game.Copies(kCard), spare - 1);
  EXPECT_THAT(Labels(game.Find("Comparison"), "Alias"), ElementsAre("Ann", "Ben"));
  EXPECT_THAT(game.TakeWarnings(), ElementsAre());
}

TEST_F(TwoProfiles, AnAccountIsTakenToTheOtherProfileAndNeitherPlayerIsLost) {
  const auto inSettings = [&](const std::string& script) {
    game.Play("tap MenuButton\ntap m_settingsButton\n" + script);
  };
  const auto switchTo = [&](const std::string& alias) {
    game.Play(fmt::format("until OtherSide\nuntil \"{}\"\ntap m_conflictYesButton\nwait 2\nmenu", alias));
    // Taken here so that the expected conflict does not stay among the errors of the game.
    game.TakeErrors();  // a conflict is logged as one
    EXPECT_EQ(game.User().Alias(), alias);
  };
  const std::string signInAsAnn = "tap m_facebookToggle\nuntil ServiceDialog/m_input\ntype ann\nkey Return\n";

  for (const char* line : {"popups off", "menu", "do setalias Ben en", "tap MenuButton", "tap m_settingsButton",
                           "tap m_kalvonToggle", "tap m_showRegisterScreenButton", "type ben@example.org", "key Tab",
                           "type ben", "key Return", "until m_verificationCodeInputField 60", "wait 0.5"}) {
    BenPlays(line);
  }
  // Ben asked for this code, but it is picked up through Ann's game and then typed in his.
  BenPlays("type " + game.TakeMailedCode() + "\nkey Return\ngone m_verificationCodeInputField 60");

  game.Do("setalias Ann en");
  // The alias could be the same on a new account, so the id is kept to prove at the end that the
  // old one came back.
  const std::string annsId = game.User().PlayFabId();
  // Ann's account is tied to a sign-in first. Without it there would be no way back to her after
  // the switch to Ben.
  inSettings(signInAsAnn + R"(until m_facebookToggle/m_highlight
                              tap m_kalvonToggle
                              tap m_showLoginScreenButton
                              type ben@example.org
                              key Return
                              until m_verificationCodeInputField
                              wait 0.5)");
  game.Play("type " + game.TakeMailedCode() + "\nkey Return");
  switchTo("Ben");

  inSettings(signInAsAnn);
  switchTo("Ann");
  EXPECT_EQ(game.User().PlayFabId(), annsId);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
