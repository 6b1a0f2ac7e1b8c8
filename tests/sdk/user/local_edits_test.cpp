#include "player_tools.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/persistent_data_tools.h"

namespace {

namespace Tools = PersistentDataTools;

void Edit(StartedGame& game, std::function<void(PersistentData&)> edit) {
  game.Await(game.User().ExecuteUserAction(std::move(edit)));
}

TEST(LocalEdits, RunInOrderBehindASnapshotAndPastOneThatFails) {
  StartedGame game(Established);
  User& user = game.User();
  Value snapshot = DocumentWith(game, R"({"currencies": {"CM": 10}})");
  Raised updates(user.UserDataReceivedEvent);

  Task<> gain = user.ExecuteUserAction([](PersistentData& data) { Tools::ModifyCurrency(data, "CM", 5); });
  Task<> broken = user.ExecuteUserAction([](PersistentData& data) { Tools::SetCardDeck(data, "c910002", 0, 16); });
  Task<int> seen = user.ExecuteUserAction<int>([&](PersistentData& data) {
    Tools::SetCurrentDeck(data, 2);
    return Coins(game);
  });
  Task<> offer = user.SetNewUserDataReceived(snapshot);

  EXPECT_EQ(game.Await(seen), 15);
  EXPECT_THROW(game.Await(broken), std::out_of_range);
  EXPECT_EQ(updates.Take(), 2);
  EXPECT_EQ(user.CurrentPersistentData()->userProfile.currentDeck, 3);
  EXPECT_EQ(user.CurrentDeckIndex(), 0);
}

TEST(LocalEdits, TheHighestRatingFollowsAPlayerWhoStandsAtIt) {
  struct Case {
    int rating, highest, amount;
    bool revert;
    int newRating, newHighest;
  };
  StartedGame game;
  for (Case c : {Case{100, 100, 30, true, 70, 70},
                 {50, 80, 40, false, 90, 90},
                 {50, 80, 10, false, 60, 80},
                 {50, 80, -60, false, 0, 80}}) {
    Edit(game, [&](PersistentData& data) {
      data.userProfile.skillRating = c.rating;
      data.userProfile.maxSkillRatingReached = c.highest;
      Tools::AddSKillRating(data, c.amount, c.revert);
    });
    EXPECT_EQ(game.User().SkillRating(), c.newRating);
    EXPECT_EQ(game.User().MaxSkillRatingReached(), c.newHighest);
  }
}

TEST(LocalEdits, CardsThatCannotBeChangedStayAsTheyAre) {
  StartedGame game(Established);
  std::string before = game.User().CurrentPersistentData()->GenerateProfileString();
  Edit(game, [](PersistentData& data) {
    EXPECT_FALSE(Tools::UpgradeCard(data, "c910015").success);  // at its highest level
    EXPECT_FALSE(Tools::UpgradeCard(data, "c910040").success);  // not owned
    EXPECT_FALSE(Tools::RevertUpgradeCard(data, "c910002"));    // at its lowest
    Tools::ModifyCardCount(data, "c910040", -1);
    Tools::ModifyCardCount(data, "unknown", 1);
    Tools::RemoveChest(data, 3);
  });
  EXPECT_EQ(game.TakeErrors().size(), 6u);
  EXPECT_EQ(game.User().CurrentPersistentData()->GenerateProfileString(), before);

  Edit(game, [](PersistentData& data) {
    Tools::ModifyCardCount(data, "c910009", -7);
    Tools::ModifyCardCount(data, "c910040", 3);
  });
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Substracting too many cards of c910009: trying to substract -7 from 6"));
  EXPECT_THAT(*game.User().CardCollection().GetCardStatus("c910009"), testing::FieldsAre("c910009", 2, 0));
  EXPECT_THAT(*game.User().CardCollection().GetCardStatus("c910040"), testing::FieldsAre("c910040", 1, 3));
}

TEST(Simulator, UpgradesOnThisDeviceOnlyAndCanBeReverted) {
  StartedGame game(Established);
  game->EnableOfflineTutorial();
  User& user = game.User();
  std::string before = user.CurrentPersistentData()->GenerateProfileString();

  EXPECT_EQ(game.Await(user.CardCollection().UpgradeCardAsync("c910009")).toLevel, 3);
  EXPECT_THAT(*user.CardCollection().GetCardStatus("c910009"), testing::FieldsAre("c910009", 3, 2));
  EXPECT_EQ(Coins(game), 450);
  EXPECT_EQ(user.Experience(), 480);
  EXPECT_EQ(FetchDocument(game)["currencies"]["CM"].As<int>(), 500);

  Edit(game, [](PersistentData& data) { Tools::RevertUpgradeCard(data, "c910009"); });
  EXPECT_EQ(user.CurrentPersistentData()->GenerateProfileString(), before);
}

TEST(Simulator, GivesAChestOfThePlayersStadiumThatOpensOnce) {
  StartedGame game(Established);
  game->EnableOfflineTutorial();
  User& user = game.User();
  Edit(game, [](PersistentData& data) { Tools::RemoveChest(data, 0); });

  EXPECT_TRUE(game.Await(game->Dispatcher()->ClaimItem("any", "bronze", Transaction()))->Succeeded());
  std::shared_ptr<Chest> chest = user.ChestCollection().GetTimedChestByIndex(0);
  ASSERT_TRUE(chest);
  EXPECT_EQ(chest->UnlockData()->Stadium(), 1);
  EXPECT_EQ(chest->UnlockData()->RemainingUnlockCost(), 3);

  auto opening = user.UnlockChest(*chest), doubleTap = user.UnlockChest(*chest);
  EXPECT_THAT(game.Await(opening)->rewards.Items(), Contains(Item{"currency", "CM", 40}));
  EXPECT_ANY_THROW(game.Await(doubleTap));
  EXPECT_EQ(Coins(game), 540);
  EXPECT_EQ(game.Await(user.UnlockTimedChestBySlot(0))->Result(), ChestOutcome::ChestNotFound);
  EXPECT_THAT(game.TakeErrors(), Contains("Couldn't get chest from user state"));

  Edit(game, [](PersistentData& data) { Tools::RevertOpenTimedChest(data, "bronze", 0); });
  EXPECT_EQ(Coins(game), 500);
  EXPECT_EQ(user.CardCollection().GetCardStatus("c910015")->repetitions, 0);
  EXPECT_EQ(user.ChestCollection().GetTimedChestByIndex(0)->ItemId(), "bronze");
}

TEST(Simulator, KeepsDeckChangesButSendsNameAndAvatar) {
  StartedGame game(Established);
  game->TutorialManager()->SetOfflineFTUEMode(true);
  game->EnableOfflineTutorial();
  game.Do("setdeck 1");
  game.Do("setdeckslot 8 c910002");
  game.Do("setalias Robin en");
  EXPECT_EQ(game.User().Alias(), "Robin");
  game->DisableOfflineTutorialMode();  // the profile of an answer is still thrown away
  game.Do("setavatar avatar2");
  EXPECT_EQ(game.User().Avatar(), "avatar2");

  EXPECT_EQ(game.User().CurrentPersistentData()->decks.decks[1][8], "c910002");
  Value stored = FetchDocument(game);
  EXPECT_EQ(stored["currentDeck"].As<int>(), 1);
  EXPECT_EQ(stored["aliasInfo"]["alias"].As<std::string>(), "Robin");
  EXPECT_EQ(stored["avatar"].As<std::string>(), "avatar2");
}

}  // namespace
