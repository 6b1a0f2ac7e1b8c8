/*
 * Plays the first hours of a new player through console commands and direct calls, against a
 * backend that keeps its data in the game's folder. The long test is one story: each balance it
 * expects builds on the purchases before it, so its steps can't be reordered or dropped alone. It
 * ends by comparing a text of the player's belongings after a restart and after recovering the
 * account on a second device. The short test starts offline, where the profile is there but
 * actions that need the server come back refused or empty.
 */
#include <regex>

#include "platform/base/file.h"
#include "player_tools.h"

namespace {

// Finds a six-digit code in the mails under the game's folder. Each mail it looks at is deleted,
// also one without a code, so the second call in the story can't pick up the first code again. The
// code is returned as a number, so 012345 would come back as 12345. Throws when no mail holds a
// code.
std::int32_t MailedCode(const StartedGame& game) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(game.Folder())) {
    if (file.path().parent_path().filename() != "outbox") continue;
    std::string mail = base::ReadFile(file.path()).value_or("");
    std::filesystem::remove(file.path());
    if (std::smatch code; std::regex_search(mail, code, std::regex("\\b[0-9]{6}\\b"))) return std::stoi(code.str());
  }
  throw std::runtime_error("No code has been mailed");
}

// All that the story changes.
std::string Belongings(StartedGame& game) {
  User& user = game.User();
  return fmt::format("{} {} xp {} {} deck {} {} chests {}", user.PlayFabId(), user.Alias(), user.Experience(),
                     user.Currency().SerializedSortedResources(), user.CurrentDeckIndex(),
                     user.CurrentDeck().ToString(), user.ChestCollection().TimedChests().Count());
}

TEST(NewPlayer, KeepsWhatHeHasDoneOverARestartAndOnASecondDevice) {
  // The game is held back so that the catalog can be changed before anything reads it: silver has
  // to be of the class chest-timed for the bought chest to land in a timed slot.
  StartedGame game({.start = false});
  game.EditData("backend/catalog.json", [](Value& catalog) {
    for (Value item : catalog["items"].Items()) {
      if (item["id"].As<std::string>() == "silver") item.Set("class", "chest-timed");
    }
  });
  game.Start();
  // Used up to the restart; from there on the player is asked of the game anew.
  User* user = &game.User();
  EXPECT_EQ(user->GetLoginType(), "guest");
  EXPECT_EQ(user->Currency().SerializedSortedResources(), R"({"CM":550,"LG":100})");

  game.Do("setalias Robin en");
  EXPECT_EQ(user->Alias(), "Robin");

  game.Do("purchase.store.item dailyStore_3 dailydeals_cSwiftwater");
  // The purchase goes on after the command has returned, so the card is waited for before the
  // coins are counted: 550 - 150 = 400.
  game.RunUntil([&] { return user->CardCollection().HasCard("c910011"); });
  EXPECT_EQ(Coins(game), 400);

  game.Do("setdeck 1");
  game.Do("setdeckslot 8 c910011");
  game.Do("upgradecard c910009");
  EXPECT_THAT(game.Do("printdeck"), HasSubstr("c910037[1],c910011[1],c910005[1],c910006[1],c910009[2]"));
  // The upgrade to level 2 has cost 20 of the 400 coins.
  EXPECT_EQ(Coins(game), 380);

  game.Do("purchase.store.item chestStore silver");
  game.RunUntil([&] { return user->ChestCollection().GetTimedChestByIndex(0) != nullptr; });
  EXPECT_EQ(Gems(game), 85);
  // The same call does two things: on a locked chest it starts the unlocking, and once the eight
  // hours have passed it opens the chest.
  EXPECT_EQ(game.Await(user->UnlockTimedChestBySlot(0))->Result(), ChestOutcome::UnlockProcessStarted);
  game.Jump(8 * base::HourMs);
  EXPECT_EQ(game.Await(user->UnlockTimedChestBySlot(0))->Result(), ChestOutcome::ChestOpened);
  game.Await(user->RefreshProfileAsync());
  // The contents of a chest are drawn, so no exact sum can be expected.
  EXPECT_GT(Coins(game), 380);
  EXPECT_FALSE(user->ChestCollection().GetTimedChestByIndex(0));

  EXPECT_TRUE(game.Await(user->SendRegisterValidationCode("robin@example.com")).Succeeded());
  CloudScriptResult verified = game.Await(user->VerifyValidationCode(MailedCode(game)));
  // The verified code yields a secret, which serves as the password below. The command that takes
  // it must not repeat it in its output.
  std::string secret = verified.response["payload"]["secret"].As<std::string>().value();
  EXPECT_THAT(game.Do("addpwd robin robin@example.com " + secret), Not(HasSubstr(secret)));
  EXPECT_TRUE(game.Await(user->HasSecuredAccount()));

  std::string belongings = Belongings(game);
  game.Restart();
  EXPECT_EQ(Belongings(game), belongings);
  EXPECT_EQ(game.User().GetLoginType(), " kalvon-account ");

  game.SwitchTo("second");
  // The second device starts as a player of its own, so a match after the login can't come from
  // local data.
  EXPECT_NE(game.User().Alias(), "Robin");
  EXPECT_TRUE(game.Await(game.User().SendRecoverValidationCode("robin@example.com")).Succeeded());
  verified = game.Await(game.User().VerifyValidationCode(MailedCode(game)));
  game.Do("settings");
  game.Do("login");
  // This shows the account that was found; the answer yes and a restart follow before the
  // belongings are compared.
  EXPECT_THAT(game.Do("loginprocess robin@example.com " + base::TextOf(verified.response["payload"]["secret"])),
              HasSubstr("[Alias] = Robin"));
  game.Do("yes");
  game.Restart();
  EXPECT_EQ(Belongings(game), belongings);
}

TEST(NewPlayer, StartsOfflineFromTheShippedProfileAndAsksNobody) {
  StartedGame game({.offline = true});
  User& user = game.User();
  EXPECT_EQ(user.Alias(), "Rookie Coach");
  EXPECT_EQ(user.CurrentPlayFabUsername(), "OfflinePlayer");
  EXPECT_EQ(user.PlayFabId().size(), 36u);
  EXPECT_EQ(user.CurrentDeck().CardsCount(), 16);
  EXPECT_EQ(user.ChestCollection().GetFreeChests().size(), 1u);
  EXPECT_TRUE(user.HasSegment("anything"));

  // These calls must come to an end without a server, with false or an empty result, as Await
  // would otherwise have nothing to return.
  EXPECT_FALSE(game.Await(user.LoginWithEmailAsync("robin@example.com", "hunter22")));
  EXPECT_FALSE(game.Await(user.LinkGoogleAccount("local-robin")));
  EXPECT_FALSE(game.Await(user.HasSecuredAccount()));
  EXPECT_FALSE(game.Await(user.UnlockTimedChestBySlot(1)));
  EXPECT_FALSE(game.Await(user.UnlockFreeChest()));
  EXPECT_TRUE(game.Await(user.GetFriendList()).empty());
}

}  // namespace
