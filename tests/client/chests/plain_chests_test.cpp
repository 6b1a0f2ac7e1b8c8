// The classes around chests that the game's layouts do not use. Each takes the place of the game's own.

#include "client/furnish.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_box.h"
#include "client/screens/chests/chest_container.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/screens/chests/chest_item.h"
#include "client/screens/chests/chest_requests.h"
#include "client/screens/chests/chest_rewards_base.h"
#include "client/screens/chests/free_chest_badge.h"
#include "client/screens/chests/reward_items.h"
#include "client/screens/chests/score_chest.h"
#include "client/screens/store/content_rows.h"
#include "client/started_client.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Offers small stand-alone pieces for the classes that need no full screen. Other tests furnish a
// whole popup or screen in place of the game's.
class PlainChests : public testing::Test {
 protected:
  // The pieces are inactive, so none of them runs until Place turns it on. A dot as the value of a
  // field points to the object that carries the component, as with the button of the box.
  static constexpr char kLayout[] = R"(<object anchor="fill">
    <object name="Free" active="false">
      <FreeChestUI/>
      <ZarnBadgeChestUI m_chestUIItem="@screens/chests/FreeChest" m_slots="." m_chestImageStateArray="One; Two"
          m_imageOn="" m_imageOff="" m_timer="" m_badgeContainer="" m_badgeNumber=""/>
      <object name="One"> <GameChestState m_enabled="OneLit" m_disabled=""/> <object name="OneLit"/> </object>
      <object name="Two"> <GameChestState m_enabled="TwoLit" m_disabled=""/> <object name="TwoLit"/> </object>
    </object>
    <object name="Pulsing" active="false"> <ZarnChestUnlockedAnimation m_targetScale="2 2 2" m_shineAnimation=""/> </object>
    <object name="Box" anchor="fill" active="false">
      <Button/> <LootBoxUI m_mainBtn="."/> <object name="m_lootboxRoot"/>
      <object name="m_rewardRoot"> <object name="m_reward" template="screens/chests/RewardItem"/> </object>
    </object>
  </object>)";

  // Opens the layout and activates one piece. The short wait lets its components start before a
  // test looks at them.
  Object& Place(std::string_view name) {
    Object& piece = *game.OpenObject("test").Child(name);
    piece.SetActive(true);
    game.Wait(0.1);
    return piece;
  }

  StartedClient game{{.layout = kLayout}};
};

TEST_F(PlainChests, TheRewardsScreenShowsOneRewardForEachTap) {
  Object& screen = FurnishInPlaceOf<ChestRewardsUI>("ChestRewardsUI");
  // The card appears twice, with 1 and 2 copies. Both entries make one reward, so two rewards are
  // shown and not three.
  const std::vector<SDK::Item> rewards{{"card", "c910009", 1}, {"currency", "CM", 5}, {"card", "c910009", 2}};
  ChestRewardsUI::Instance()->Show(SDK::ItemCollection(rewards), nullptr);
  // Counts the reward now on view: the card and the currency. The first tap moves on to the
  // currency and the second closes the screen.
  EXPECT_EQ(FurnishedText(screen, "m_remainingLabel"), "2");
  // More copies than the next level needs are shown as they are, not cut off at 4.
  EXPECT_EQ(FurnishedText(screen, "m_mainLabel") + " of " + FurnishedText(screen, "m_maxLabel"), "6 of 4");
  // A corner of the screen is enough, since no particular button has to be hit.
  game.TapAt({5, 5});
  EXPECT_FALSE(screen.Child("m_cardContainer")->ActiveSelf());
  EXPECT_EQ(FurnishedText(screen, "_label"), "500");
  game.TapAt({5, 5});
  EXPECT_FALSE(ChestRewardsUI::Instance()->IsBeingShown());
}

TEST_F(PlainChests, TheInfoPopupGroupsTheContentsAndKeepsASlotChestApartFromTheScoreChest) {
  Object& popup = FurnishInPlaceOf<ChestInfoPopup>("ChestInfoPopup", {{"m_prefabItem", "ItemText"}});
  auto isOn = [&](std::string_view part) { return popup.Child(part)->ActiveSelf(); };
  game.Tap("Slot0/Chest");
  ASSERT_EQ(popup.Child("m_items")->ChildCount(), 3);  // coins, two rarities, a card
  int rows = 0;
  // Three groups hold four rows: one for the coins, two for the rarities and one for the card.
  for (const ItemGroup* group : popup.Child("m_items")->GetAllBelow<ItemGroup>()) {
    rows += group->GetObject().Child("m_items")->ChildCount();
  }
  EXPECT_EQ(rows, 4);
  Furnished<Button>(popup, "m_unlockBtn").Press();
  game.Play("until Slot0/Timer\n wait 0.5\n tap Slot0/Chest\n wait 0.5");
  EXPECT_TRUE(isOn("m_unlockingContainer") && isOn("m_speedUpContainer"));

  // The score chest uses the same popup, which was last filled for a slot chest that is counting
  // down. Nothing of that chest may remain.
  Object& score = Furnish("ScoreChestUIController");
  game.Step();
  score.Get<ScoreChestUIController>()->HandleOnClick();
  // Pressed although its container should be hidden. If the popup still held the slot chest, this
  // would pay for it, and the 100 gems at the end rule that out.
  Furnished<Button>(popup, "m_speedUpBtn").Press();
  game.Wait(1);
  EXPECT_TRUE(isOn("m_root"));
  EXPECT_FALSE(isOn("m_unlockingContainer") || isOn("m_speedUpContainer"));
  EXPECT_EQ(game.Gems(), 100);
}

TEST_F(PlainChests, TheFreeChestLightsItsPicturesAndShowsItsDetailsWhileItCountsDown) {
  // The game's own free chest has to go first, so that the placed one is the only one to answer.
  engine::DestroyNow(FreeChestUI::Instance()->GetObject());
  Object& free = Place("Free");
  // The first picture is lit while the chest is ready. After it has been opened, the same picture
  // must be dark.
  EXPECT_TRUE(free.FindBelow("OneLit")->ActiveSelf());
  EXPECT_FALSE(free.FindBelow("TwoLit")->ActiveSelf());

  // The same tap has two outcomes: a ready chest is opened and shows its rewards, while one that
  // counts down shows its details.
  auto tap = [&] {
    free.Get<BaseChestUI>()->Items().at(0)->OnChestTapped();
    game.Wait(1);
  };
  tap();
  ASSERT_TRUE(ChestRewardsUI::Instance()->IsBeingShown());
  ChestRewardsUI::Instance()->Close();
  game.Wait(1);
  EXPECT_FALSE(free.FindBelow("OneLit")->ActiveSelf());
  tap();
  EXPECT_TRUE(ChestInfoPopup::Instance()->IsActive());
}

TEST_F(PlainChests, AReadyChestHasItsOwnPictureAndAnUnknownOneTheDefault) {
  ZarnChestUIController chest(nullptr);
  EXPECT_EQ(chest.GetSprite("gold"), CardsUtils::GetSprite("chest_gold"));
  chest.SetState(ChestUIController::EState::Unlocked);
  // There is no picture for this name, so the default for the current state is used and one error
  // is logged.
  const engine::Asset<Sprite> standIn = chest.GetSprite("paper");
  // Tested for being present first, because two missing sprites would also be equal.
  EXPECT_TRUE(standIn && standIn == CardsUtils::GetSprite("chest_default_unlocked"));
  EXPECT_EQ(game.TakeErrors().size(), 1u);
}

TEST_F(PlainChests, AReadyChestPulsesAgainAndAgain) {
  const Object& chest = Place("Pulsing");
  // Two rounds, since a single growing and shrinking would not show that the animation repeats.
  // The limits stay a little inside 2 and 1, because a frame need not fall exactly on the turning
  // point.
  for (int pulse = 0; pulse < 2; ++pulse) {
    EXPECT_TRUE(game.WaitUntil([&] { return chest.LocalScale().x > 1.9f; }, 2));
    EXPECT_TRUE(game.WaitUntil([&] { return chest.LocalScale().x < 1.01f; }, 2));
  }
}

TEST_F(PlainChests, ABoxKeepsItsRewardUntilItIsTapped) {
  Object& box = Place("Box");
  // The reward is handed over now but must not be visible yet. The press on the box brings it out.
  box.Get<LootBoxUI>()->Initialize({"currency", "LG", 77});
  EXPECT_FALSE(game.Sees("Box/GemReward"));
  box.Get<Button>()->Press();
  // The last wait is 0, so the amount has to be on view as soon as the reward is.
  game.Play("until Box/GemReward 1\n until \"77\" 0");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
