// The store's classes that the game's layouts do not use, and the roads that its data leaves out.

#include "client/furnish.h"
#include "client/screens/progress/level_up_window.h"
#include "client/screens/store/content_rows.h"
#include "client/screens/store/item_panels.h"
#include "client/screens/store/news_offer_cell.h"
#include "client/screens/store/offer_panels.h"
#include "client/screens/store/plain_store_cells.h"
#include "client/screens/store/rewarded_ads.h"
#include "client/screens/store/store_buy_popup.h"
#include "client/store/store_game.h"
#include "sdk/gamedata/bundles.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/persistent_data_tools.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The fixture hands its own layout to the client. A test reaches it with OpenObject("test") and
// picks a panel out of it by its child name, so Template, Small, Chest and NewCard must keep the
// names the tests look up.
class PlainStore : public StoreGame {
 protected:
  // The panels differ in what they ask for, and the expected words depend on it. In Template,
  // m_coins and the Rare item have useProbabilityDrop and so show a range, while the Common item
  // lacks it and shows one number. In Small, m_hideCurrencyOfInternalBundles leaves the coins of
  // nested bundles out of the sum.
  static constexpr char kLayout[] = R"(<object anchor="fill">
    <object name="Template">
      <ZarnSpecialOfferTemplate m_remainingTime="" m_descriptionLabel="" m_cardRarityContent="Rarities">
        <m_secureCards fill="true" byRarity="true" common="" rare="Sure" epic="" any=""/>
        <m_maybeCards fill="true" common="" rare="" epic="" any="Maybe"/>
        <m_coins label="Coins" prefix="x" suffixKey="CM" useProbabilityDrop="true"/> <m_gems label="Gems"/>
      </ZarnSpecialOfferTemplate>
      <object name="Sure" template="screens/cards/Face"/> <object name="Maybe" template="screens/cards/Face"/>
      <object name="Coins"> <Text/> </object> <object name="Gems"> <Text/> </object>
      <object name="Rarities">
        <ZarnCardRarityContent m_color="screens/cards/palette">
          <m_cardRarityPrefabList>
            <item rarity="Rare" prefab="@popups/store/Slot" parent="." useProbabilityDrop="true"/>
            <item rarity="Common" prefab="@popups/store/Slot" parent="."/>
          </m_cardRarityPrefabList>
        </ZarnCardRarityContent>
      </object>
    </object>
    <object name="Small">
      <ZarnItemShopContentSpecialOfferSmall m_remainingTime="" m_descriptionLabel="" m_coinCurrencyList="Own"
          m_gemCurrencyList="" m_hideCurrencyOfInternalBundles="true"/>
      <object name="Own" template="screens/store/Pack"/>
    </object>
    <object name="Chest">
      <ZarnChestContent/> <object name="m_chestUI" template="screens/store/ImagePanel"/>
      <object name="m_chestTitle"> <Text/> </object> <object name="m_stadiumLabel"> <Text/> </object>
    </object>
    <object name="NewCard">
      <ZarnItemShopContentNewCardUI m_keyPrefix="Store/" m_keySuffix="_description" m_bundleImage=""/>
      <object name="m_description"> <Text/> </object> <object name="m_cardContent" template="screens/store/CardPanel"/>
    </object>
  </object>)";

  PlainStore() : StoreGame(kLayout) {}

  // std::tie assigns the three fields at once from a tuple in the same order: type, id, quantity.
  // Whatever else the definition holds keeps its default.
  static SDK::BundleContentDefinition Line(const char* type, const char* id, int quantity) {
    SDK::BundleContentDefinition line;
    std::tie(line.itemType, line.itemId, line.quantity) = std::tuple(type, id, quantity);
    return line;
  }
};

// Builds the plain page by hand, step by step: the page and its bar, then a list whose section
// prefab is furnished here, then one sale through a cell of that list.
TEST_F(PlainStore, ItsPageListsEveryStoreAndSellsWithoutAsking) {
  game.Start();
  game.Wait(2);  // until the menu has no more business with the game's page
  Object& page = FurnishInPlaceOf<StoreUI>("StoreUI");
  StoreUI::Instance()->Hide();
  Object& bar = Furnish("ResourcesUI");
  game.Step();
  Furnished<Button>(bar, "m_purchaseGoldButton").Press();
  ASSERT_TRUE(game.WaitUntil([] { return StoreUI::Instance()->IsActive(); }));

  Object& list = engine::CreateObject("Sections", page);
  Object& section =
      Furnish("SectionStorePanel", {{"m_gridLayoutGroup", "GridLayout"}, {"m_storeItemPrefab", "StoreItemUI"}});
  // The list sleeps while the component is added and its m_sectionPrefab is bound, so the prefab
  // is in place when the object wakes. Adding the component to an active list could let it
  // populate with no prefab.
  list.SetActive(false);
  PopulateStoreUI& populator = list.Add<PopulateStoreUI>();
  const engine::Field& prefab = *engine::Fields::Of(populator).Find("m_sectionPrefab");
  prefab.kind->bind(prefab.In(&populator), section, false);
  list.SetActive(true);
  game.Step();
  // Read after a step, since the sections are expected once the list has been active for a frame.
  const std::vector<SectionStorePanel*> sections = populator.Sections();
  ASSERT_EQ(sections.size(), 5u);
  EXPECT_THAT(Furnished<Text>(sections[0]->GetObject(), "m_countdownValue").text, HasSubstr("11"));
  EXPECT_FALSE(sections[3]->GetObject().Child("m_countdowmContainer")->ActiveSelf());

  // An empty popup leaves nobody to ask, so the press on the cell below must carry out the sale by
  // itself.
  StoreUI::SetPopup({});
  Furnished<Button>(sections[3]->Cells().at(0)->GetObject(), "m_storeItemButton").Press();
  game.Wait(1);
  // The first two numbers are the coins and the gems: 500 + 1000 = 1500 and 100 - 10 = 90. The
  // wait before it gives the purchase time to reach the bar.
  EXPECT_EQ(WordsOn(bar), "1500|90|460|130");
  Furnished<Button>(page, "m_storeHeaderCloseButton").Press();
  EXPECT_FALSE(StoreUI::Instance()->IsActive());
}

// One offer is poured into several panels. It mixes a direct currency line, a nested bundle, a
// card, a rarity and a drop table, so that sure and possible contents appear side by side.
TEST_F(PlainStore, OfferPanelsShowWhatTheirLayoutAsksFor) {
  // The three rows share the id that the offer's table line names. A draw of one gives either a
  // card or the small coin bundle, which is what makes the upper ends of the ranges below.
  AddRows("gamedata/bundles.json", "DropTables", R"([
    {"id": "luck", "itemType": "card", "itemId": "c910012", "weight": 1},
    {"id": "luck", "itemType": "card", "itemId": "c910005", "weight": 1},
    {"id": "luck", "itemType": "bundle", "itemId": "coinsSmall", "weight": 1}])");
  Offer("offerStore", R"([{"itemType": "currency", "itemId": "CM", "quantity": 300},
    {"itemType": "bundle", "itemId": "coinsSmall", "quantity": 2}, {"itemType": "card", "itemId": "c910011", "quantity": 2},
    {"itemType": "rarity", "itemId": "Common", "quantity": 3}, {"itemType": "table", "itemId": "luck", "quantity": 1}])",
        R"({"asset": "OfferCell.x", "locKey": "offerStore"})");
  // The rows and the offer are edits of the data files, so they have to be made before this start.
  StartInStore();
  const Object& panels = game.OpenObject("test");
  // Takes the item from the real cell in the open store and shows it on a panel of the test
  // layout. The store must be open and hold the offer, for Cell returns null otherwise and the
  // result is dereferenced.
  auto fill = [&](std::string_view name) {
    panels.Child(name)->Get<ShopContent>()->SetContent(*Cell("offerStore")->CoreStoreItem());
    return WordsOn(*panels.Child(name));
  };

  // The panel is filled twice and the words are checked after the second time, so anything left
  // behind by the first filling would show up in them.
  fill("Template");
  // The coins are 300 directly and 2 x 50 from the nested bundle, 400 for sure, and 450 if the
  // table draws that bundle once more. The rare cards are the 2 that are certain, or 3 with one
  // from the table.
  EXPECT_THAT(fill("Template"), testing::AllOf(HasSubstr("Milo Swiftwater"), HasSubstr("Ansel Brightwell"),
                                               testing::EndsWith("|x400 - 450 Coins|x2-3|Rare cards|3|Common cards")));
  // Two errors are due by now, after two fillings. They are taken before the other panels are
  // filled, so the count does not cover those.
  EXPECT_THAT(game.TakeErrors(), testing::AllOf(testing::SizeIs(2), testing::Each(HasSubstr("Missing selectable"))));
  // The same offer gives 300 and not 400 here, because this panel hides the currency that comes
  // from nested bundles.
  EXPECT_EQ(fill("Small"), "300");
  EXPECT_THAT(fill("NewCard"),
              testing::AllOf(testing::StartsWith("For new coaches."), HasSubstr("Swiftwater"), HasSubstr("x2")));

  // This panel takes the chest's names instead of a store item, so it does not go through fill.
  panels.Child("Chest")->Get<ZarnChestContent>()->SetContent("gold", "gold");
  EXPECT_EQ(WordsOn(*panels.Child("Chest")), "Gold Chest|Stadium 2");
}

// Each call of Initialized adds one row to m_items, and the words come out in the order of the
// calls: a quantity of 0 reads as free, a card shows its count, and a chest shows its count and
// its id.
TEST_F(PlainStore, RowsShowEachKindOfLine) {
  game.Start();
  Object& group = Furnish("ItemGroup", {{"m_prefabItem", "ItemText"}});
  for (const auto& line : {Line("currency", "CM", 0), Line("card", "c910009", 2), Line("chest", "chest_gold", 3)}) {
    group.Get<ItemGroup>()->Initialized(line);
  }
  EXPECT_EQ(WordsOn(*group.Child("m_items")), "FREE!|2|3 x chest_gold");
  // Child 1 is the second row, the card, whose picture has to be set as well as its number.
  EXPECT_TRUE(Furnished<Image>(*group.Child("m_items")->Child(1), "_icon").sprite);

  Object& ours = Furnish("ZarnItemGroup");
  // The component is asked for as ItemGroup, the type used for the plain group above, and this one
  // writes its amount with a thousands separator.
  ours.Get<ItemGroup>()->Initialized(Line("currency", "LG", 1200));
  EXPECT_EQ(WordsOn(*ours.Child("m_items")), "1,200");
}

using StoreRoads = StoreGame;

// StoreRoads is another name for StoreGame, so these tests run on the shipped layout. The popup is
// first shown for a bare line, which has an OK button and no price, and then for a store item. The
// second half proves that the buttons are switched back when the same popup is used again.
TEST_F(StoreRoads, ALineOfABundleIsShownWithOkAndTheNextItemWithItsPriceAgain) {
  StartInStore();
  SDK::BundleContentDefinition gems;
  std::tie(gems.itemType, gems.itemId, gems.quantity) = std::tuple("currency", "LG", 1234);
  ZarnStoreUI::Instance()->BuyPopup()->Show(gems, "A gift");
  game.Play(R"(until "A gift"
               until "1,234" 0
               gone m_buyButtonSingle 0
               tap Buy/m_okButton
               tap DailyCoinsCell
               until m_buyButtonSingle
               gone Buy/m_okButton 0)");
}

// A prompt for an unknown place must close without the service dialog and let the clip offer come
// back. The known place then goes through the dialog to the claim, which adds 50 to the 500 coins.
TEST_F(StoreRoads, AClipCanBeAskedForFirst) {
  game.Start();
  WatchToEarnAdsController& clips = *engine::FindFirst<WatchToEarnAdsController>();
  clips.Prompt("nowhere");
  game.Play("tap mActionButton\n wait 1\n gone mActionButton 0\n gone ServiceDialog/m_okButton 0\n until WatchClip");
  game.TakeErrors();  // of the unknown place
  clips.Prompt("rewardedVideo");
  game.Play("tap mActionButton\n tap ServiceDialog/m_okButton\n tap m_claimButton");
  EXPECT_EQ(game.Coins(), 550);
}

TEST_F(StoreRoads, AnOfferInTheNewsCanLeadIntoTheStore) {
  game.Start();
  auto& cell = game.Open<ZarnStoreItemUI>("screens/store/NewsOffer");
  // The call is left running while the script waits for the popup, since it ends in a screen that
  // appears over several frames.
  base::Detach(cell.GoToStoreOnButtonClickAsync("store/coinStore/coinsVault", "store"));
  game.Play("until Buy/Panel");
  EXPECT_TRUE(ZarnStoreUI::Instance()->BuyPopup()->IsShowing("coinsVault"));
}

// The level rises while the player is on another tab. The lock must then stay until he returns to
// the store, still be there as the page comes in, and fall soon after.
TEST_F(StoreRoads, ADealsLockFallsWhenThePlayerIsThereToSeeIt) {
  game.EditData("profiles/established_player.json", [](base::Value& profile) {
    profile.Set("experience", 0);
    profile.Set("experienceLevel", 1);
  });
  StartInStore();
  // The reference is taken while the store is open, because the lock is looked at again after the
  // tab has changed.
  const Ref lock = game.Find("DailyCardCell#3/m_blockOverlay");
  game.Play("tap tab_button_main\n wait 1");
  // The 300 points have to be enough for level 3, the level that the overlay names.
  base::Detach(game.User().ExecuteUserAction([](auto& data) { SDK::PersistentDataTools::AddExperience(data, 300); }));
  game.Wait(0.1);
  // Raised by hand in place of the level-up window's own animation, so the test need not play it.
  ZarnLevelUpNotificationWindow::OnAnimationComplete.Raise();
  game.Wait(3);
  EXPECT_TRUE(lock->ActiveSelf());
  game.Play("tap tab_button_store\n wait 0.6\n until \"Opens at level 3\" 0\n gone \"Opens at level 3\" 2");
}

TEST_F(StoreRoads, TheInfoButtonOfAChestFollowsItsLink) {
  game.EditData("backend/catalog.json", [](base::Value& catalog) {
    // The link is written to the first chest alone, and the edit counts on this Value sharing its
    // data with the catalog it was read from.
    base::Value(catalog["stores"]["chestStore"].Items()[0]["customData"])
        .Set("deeplink", "https://odds.example/silver");
  });
  StartInStore();
  // The gold chest is opened too, to show that it adds no link: its info button is tapped only if
  // it is seen. Escape closes the window before the next chest is pressed.
  for (const char* chest : {"silver", "gold"}) {
    Cell(chest)->BuyButton().Press();
    game.Wait(0.5);
    if (game.Sees("ChestBuy/m_infoButton")) game.Tap("ChestBuy/m_infoButton");
    game.PressKey(engine::Key::Escape);
  }
  EXPECT_THAT(game.TakeLinks(), ElementsAre("https://odds.example/silver"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
