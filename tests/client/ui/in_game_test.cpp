// The pieces that need the player's data, the menu or a match around them.

#include <gmock/gmock.h>

#include "client/app/menu/navigation.h"
#include "client/app/menu/ui_manager.h"
#include "client/devtools/debug_config.h"
#include "client/furnish.h"
#include "client/match/hud/banner_manager.h"
#include "client/started_client.h"
#include "client/ui/controls/badge.h"
#include "client/ui/controls/buttons.h"
#include "client/ui/controls/plain_card_cell.h"
#include "client/ui/controls/tags.h"
#include "client/ui/effects/reward_flights.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// m_content, m_card and m_hideWhenEmpty name the child Face, so its sprite and active flag tell
// what the cell does with its card. The steps build on one another: the cell must hold a card
// before it can be upgraded or flown, and it is emptied last because that hides Face.
TEST(InGame, APlainCellFollowsItsCardAndCopiesOfItFly) {
  StartedClient game({.layout = R"(
    <object anchor="fill">
      <object name="Cell" size="200">
        <SelectableItem m_content="Face" m_card="Face" m_animator="." m_categoryBanner="" m_hideWhenEmpty="Face"/> <Animator/>
        <object name="Face">
          <Image/> <CardUI m_image="." m_label="" m_higlightVisual=""/> <object name="m_manaCost"> <Text/> </object>
        </object>
        <object name="m_displayedName"> <Text/> </object> <object name="m_rarityImage"> <Image/> </object>
      </object>
      <SpawnAndDirectVFXCardAfterPurchase m_canvasOverride="" m_prefab="" m_targetTextToIncrease="" m_targetSliderToIncrease=""
          m_targetHolder="" m_startDelay="0" m_duration="0.5" m_doValueIncreaseOnReach="true"/>
      <object name="m_spawnPivot"/> <object name="m_target" at="0 800"/>
    </object>)"});
  Object& root = game.OpenObject("test");
  auto& cell = *root.GetBelow<SelectableItem>();
  cell.SetAsCollectionCard(game.User().CardCollection().GetCurrentlyOwnedCardTemplate("c910009"));
  EXPECT_TRUE(cell.CanUpgrade());
  EXPECT_TRUE(root.FindBelow("Face")->Get<Image>()->sprite);
  // The displayed name carries the number of owned copies on a second line, six for this card; the
  // upgrade below spends some of them, hence fewer than 6 afterwards.
  EXPECT_THAT(Furnished<Text>(root, "m_displayedName").text, testing::EndsWith("\nx6"));

  // The level is read before the upgrade and the cell is not given the card again, so both checks
  // hold only if the cell follows the change in the collection.
  const int level = cell.CurrentCard()->Level();
  game.Await(game.User().CardCollection().UpgradeCardAsync("c910009"));
  EXPECT_EQ(cell.CurrentCard()->Level(), level + 1);
  EXPECT_LT(cell.CardRepetitions(), 6);

  auto& flight = *root.Get<SpawnAndDirectVFXCardAfterPurchase>();
  bool arrived = false;
  flight.SetDesiredTargetAsPrefab(cell);
  flight.SetupAndRun(3, [&] { arrived = true; });
  // With no start delay and a duration of 0.5 seconds, the three copies are still on their way
  // after 0.2; counted later, they could have left the pivot.
  game.Wait(0.2);
  EXPECT_EQ(root.FindBelow("m_spawnPivot")->ChildCount(), 4);  // and the unseen original
  EXPECT_TRUE(game.WaitUntil([&] { return arrived; }));

  // Deck place 99 yields no card, which takes the cell down its empty path: its object is renamed
  // and Face is switched off.
  cell.SetAsDeckCard(99);
  EXPECT_EQ(cell.GetObject().name, "SelectableItem_Empty");
  EXPECT_FALSE(cell.GetObject().FindBelow("Face")->ActiveSelf());
}

TEST(InGame, TheTutorialReachesTheButtonsOfACell) {
  StartedClient game({.start = false});
  Object& root =
      Furnish("SelectableItemUIElement", {{"m_cardButton", "ButtonUIElement"}, {"m_infoButton", "ButtonUIElement"}});
  Button& card = root.FindBelow("m_cardButton")->Add<Button>();
  Button& info = root.FindBelow("m_infoButton")->Add<Button>();
  UIElement& cell = *root.Get<UIElement>();
  // The call without a key reaches both buttons, so it has to come before the one that gives info
  // back; in the other order info would end switched off.
  cell.Enable(false);
  cell.Enable("info", true);
  cell.Highlight("card", false);
  EXPECT_FALSE(card.interactable || card.GetObject().Child(0)->ActiveSelf());
  EXPECT_TRUE(info.interactable && info.GetObject().Child(0)->ActiveSelf());
  // A key that matches neither button leads to one logged error and nothing worse, and TakeErrors
  // has to collect exactly that one.
  cell.Enable("other", true);
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre("Couldn't get component"));
}

TEST(InGame, ButtonsAskTheCoachLiftHisBlockAndKeepABadge) {
  StartedClient game({.layout = R"(
    <object anchor="fill">
      <Canvas overrideSorting="true" sortingOrder="900"/>
      <object name="Ask" template="ui/Button"> <OpenPopUp popupID="ZarnMainMenuPopUp" popupTitle="Common/ok" popupMessage="Errors/default_msg"/> </object>
      <object name="Lift" template="ui/Button" at="0 300"> <DisableInputBlocker m_clicksToActivate="1"/> </object>
      <object name="Dot"> <ZarnCustomBadge m_customBadgeEnableKey="dot"/> </object>
    </object>)"});
  Object& root = game.OpenObject("test");
  Navigation& pages = *engine::FindFirst<Navigation>();
  pages.AddNavigationBlocker(Navigation::KTutorialBlockerID);
  // The pass with false has to come first: the blocker is added once, before the loop, and the
  // allowed pass takes it away. One tap suffices because m_clicksToActivate is 1, so the config
  // flag alone decides the outcome.
  for (const bool allowed : {false, true}) {
    ZarnConfig::Config()->canRemoveLockFromTutorial = allowed;
    game.Tap("Lift");
    EXPECT_EQ(pages.IsEnabled(), allowed);
  }

  auto& badge = *root.GetBelow<ZarnCustomBadge>(true);
  EXPECT_FALSE(badge.GetObject().ActiveSelf());
  badge.SetBadgeEnableValue(true);
  game.Play("tap Ask\n until \"Please try again.\"\n wait 1");
  EXPECT_TRUE(game.OpenObject("test").FindBelow("Dot")->ActiveSelf());
}

TEST(InGame, LooksOfAMatchTypeWaitForTheirMatch) {
  StartedClient game({.layout = R"(
    <object>
      <object name="Own"> <ActivateOnEvent m_matchTypeId="localTraining" m_objects="OwnFlags"/> </object>
      <object name="Other"> <ActivateOnEvent m_matchTypeId="weekCup" m_objects="OtherFlags"/> </object>
      <object name="OwnFlags" active="false"/> <object name="OtherFlags" active="false"/>
      <object name="Goal" place="0 0 0">
        <MeshRenderer/> <ChangeMaterialOnEvent m_matchTypeId="localTraining" m_meshRenderer="." m_material="match/pole"/>
      </object>
      <object name="Lens" place="0 0 0"> <Camera/> <GameBannerVFXCamera m_camera="."/> </object>
      <object name="Exit"> <ExitButtonController/> </object>
    </object>)"});
  // Without a match neither type applies yet, so even the flags of localTraining stay off.
  EXPECT_FALSE(game.OpenObject("test").FindBelow("OwnFlags")->ActiveSelf());

  game.StartTraining();
  // The layout is opened again once the match runs, and one step lets its components react before
  // the flags are read.
  Object& root = game.OpenObject("test");
  game.Step();
  EXPECT_TRUE(root.FindBelow("OwnFlags")->ActiveSelf());
  EXPECT_FALSE(root.FindBelow("OtherFlags")->ActiveSelf());
  EXPECT_EQ(root.GetBelow<engine::MeshRenderer>()->materials.size(), 1u);
  EXPECT_TRUE(root.FindBelow("Exit")->ActiveSelf());
  for (const bool bannerShows : {true, false}) {
    ZarnBannersVFXManager::Instance()->OnBannersVisibilityStateChange.Raise(bannerShows);
    EXPECT_EQ(root.GetBelow<engine::Camera>(true)->Enabled(), bannerShows);
  }
}

TEST(InGame, ATagExplainsItselfOnceAndUntilItIsTapped) {
  StartedClient game;
  game.Play(R"(tap tab_button_deck
               tap SelectableItem_c910011
               tap m_infoButton
               tap TypeTab
               wait 0.5)");
  auto& chip = *Ref(engine::FindFirst<ZarnTagItem>());
  // Both clicks arrive with no frame between them, so the second one must notice the overlay that
  // the first has just made; otherwise two would lie on top of each other.
  for (int tap = 0; tap < 2; ++tap) chip.OnPointerClick({});
  EXPECT_EQ(engine::FindAll<ZarnTagItemOverlay>().size(), 1u);
  game.Play("wait 1\n tap m_tapToGoBack\n wait 1");
  EXPECT_FALSE(engine::FindFirst<ZarnTagItemOverlay>());
  EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
