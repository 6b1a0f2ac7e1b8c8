#include "player_tools.h"

namespace {

using testing::AllOf;
using testing::StartsWith;

TEST(Chests, ATimedChestIsStartedAndBoughtOpenForWhatTimeIsLeft) {
  StartedGame game(Established);
  User& user = game.User();
  Reports reports(game);
  Raised itemChanges(user.UserItemsChangedEvent);

  EXPECT_EQ(game.Await(user.UnlockTimedChestBySlot(1))->Result(), ChestOutcome::ChestOpened);
  EXPECT_THAT(reports.Take(), ElementsAre(StartsWith("Reward_open")));
  std::optional<ChestUnlockResult> started =
      game.Await(user.UnlockChest(*user.ChestCollection().GetTimedChestByIndex(0)));
  EXPECT_EQ(started->Result(), ChestOutcome::UnlockProcessStarted);
  EXPECT_TRUE(started->chest->UnlockData()->Unlocking());
  EXPECT_EQ(game.Await(user.UnlockTimedChestBySlot(0))->Result(), ChestOutcome::UnlockAlreadyInProgress);
  EXPECT_EQ(itemChanges.Take(), 1);

  game.Jump(base::HourMs + base::HourMs / 2);
  game.Await(user.RefreshProfileAsync());
  reports.Take();
  std::int32_t gems = Gems(game);
  std::shared_ptr<IUnlockable> process = user.ChestCollection().GetTimedChests().at(0);
  std::optional<ChestUnlockResult> opened =
      game.Await(user.UnlockTimedChest(process->InstanceId(), process->RemainingUnlockDataToDictionary()));
  EXPECT_THAT(opened->rewards.Items(), Contains(Item{"currency", "CM", 40}));
  EXPECT_THAT(reports.Take(), ElementsAre(StartsWith("Reward_open"), AllOf(StartsWith("Prize_acceleration"),
                                                                           HasSubstr(R"("currency_spent":{"LG":1})"))));
  game.Await(user.SetNewUserDataReceivedFromBackend(opened->status));
  EXPECT_EQ(Gems(game), gems - 1);
  EXPECT_THAT(user.ChestCollection().GetTimedChests(), ElementsAre());
  EXPECT_EQ(process->Name(), "Bronze Chest");  // a screen may still be showing it
}

TEST(Chests, OneThatIsNotThereGivesNothing) {
  StartedGame game(Established);
  Raised itemChanges(game.User().UserItemsChangedEvent);
  EXPECT_FALSE(game.Await(game.User().UnlockTimedChest("lost")));
  EXPECT_EQ(game.Await(game.User().UnlockTimedChestBySlot(3))->Result(), ChestOutcome::ChestNotFound);
  EXPECT_THAT(game.TakeErrors(),
              testing::IsSupersetOf({"Couldn't find chest with ID: lost", "Couldn't find chest with slot: 3"}));
  EXPECT_EQ(itemChanges.Take(), 0);
}

TEST(Chests, FreeAndScoreChestBringTheProfileAlong) {
  StartedGame game({.established = true, .start = false});
  game.EditData("profiles/established_player.json", [](Value& profile) {
    Value(profile["chestSlots"]["statChest"]["chests"]["1"]["CustomData"]).Set("points", 3);
  });
  game.Start();
  const ChestCollection& chests = game.User().ChestCollection();

  game.Do("unlockfreechest");
  std::int32_t coins = Coins(game);
  EXPECT_GT(coins, 500);
  EXPECT_GT(chests.GetFreeChests().at(0)->RemainingTime(), 3 * base::HourMs);

  EXPECT_EQ(chests.GetStatChest()->CurrentState(), StatChest::State::ReadyToClaim);
  EXPECT_FALSE(chests.GetStatChest()->GetChestContent().value().empty());
  EXPECT_THAT(game.Do("openstatchest"), HasSubstr("Result: ChestOpened"));
  EXPECT_GT(Coins(game), coins);
  EXPECT_EQ(chests.GetStatChest()->CurrentState(), StatChest::State::Waiting);
  EXPECT_THAT(game.Do("openstatchest"), HasSubstr("Victory chest can't be claimed yet!"));
  game.JumpDays(2);
  chests.GetStatChest()->CalculateCurrentState();
  EXPECT_EQ(chests.GetStatChest()->CurrentState(), StatChest::State::Active);
}

TEST(Chests, AnAnswerMayNestItsRewardsAndLackItsChest) {
  ChestUnlockResult opened(Json(R"({"code": 200, "payload": {"status": {}, "unlockResult": [
    {"type": "currency", "id": "CM", "amount": 5},
    [{"type": "card", "id": "a", "amount": 1}, {"type": "card", "id": "b", "amount": 2}]]}})"));
  EXPECT_EQ(opened.rewards.Count(), 3u);
  EXPECT_FALSE(ChestUnlockResult(Json(R"({"code": 201})"), 2).chest);
  EXPECT_THROW(ChestUnlockResult(Json(R"({"code": 200})")), std::runtime_error);
}

}  // namespace
