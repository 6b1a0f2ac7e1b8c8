/*
 * Plays through the store's offers, the news banners that lead to them, the rewarded clips and the
 * prompts before a purchase. An offer is set up before the game starts in the store, while a
 * banner is opened directly by ShowBanner. The tests press real buttons, let the clock run, and
 * then compare the words on the screen with the requests that reached the server. Many of the sums
 * rest on the 500 coins that the player starts with.
 */
#include "client/furnish.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/news_view.h"
#include "client/screens/store/buy_prompts.h"
#include "client/screens/store/plain_store_cells.h"
#include "client/screens/store/rewarded_ads.h"
#include "client/screens/store/starter_pack.h"
#include "client/store/store_game.h"
#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class StoreOffers : public StoreGame {
 protected:
  // Coins and cards are sure while the table is a draw, so a cell that tells the two apart has
  // something to show for both.
  static constexpr char kMixedContent[] = R"([{"itemType": "currency", "itemId": "CM", "quantity": 300},
    {"itemType": "card", "itemId": "c910011", "quantity": 2}, {"itemType": "table", "itemId": "starCards", "quantity": 1}])";

  TitleNewsUIElement& ShowBanner(std::string_view body) {
    const auto elements = BodyDeserializer::ParseBodyElements(Json(body), false);
    // Parsing is a task that needs frames to end, so the result may be read only after this wait.
    game.WaitUntil([&] { return elements.Done(); });
    auto& banner = game.Open<TitleNewsUIElement>("popups/news/Banner");
    banner.Setup("test", nullptr, "Gift", base::DateTime::Now(), elements.Result().value(), nullptr, true);
    banner.ExpandedView(true);
    // Closing only switches the banner off. It stays alive, and a test can press its close button
    // a second time.
    banner.EventCloseButtonPressed.Add(banner, [](TitleNewsUIElement& closed) { closed.SetActive(false); });
    game.Wait(1);
    return banner;
  }

  // A class that has no layout: each of its references gets a child of that name with what it asks for.
  static Object& Rigged(std::string_view type, Object& parent) {
    // Calls itself for each reference of the component, so parts that have references of their own
    // get theirs too. A type that is no component class becomes a bare object, which ends the
    // recursion.
    Object& object = engine::CreateObject(std::string(type), parent);
    // Off while it is being built, so that the component does not become active before its
    // references are bound. The inner objects are switched on earlier, but stay inactive below
    // this one.
    object.SetActive(false);
    Component* component = engine::FindComponentClass(type) ? object.Add(type) : nullptr;
    for (const engine::Field& field : component ? engine::Fields::Of(*component).All() : std::vector<engine::Field>()) {
      if (!field.kind->bind) continue;
      // Only the part after the last colon names the class: "engine::Button" gives "Button".
      // Without a colon rfind returns npos, and npos + 1 is 0, which keeps the whole name.
      Object& part = Rigged(field.kind->type.substr(field.kind->type.rfind(':') + 1), object);
      // Renamed from its type to the field, so that a test finds it with
      // Child("m_counterItemText").
      part.name = field.name;
      field.kind->bind(field.In(component), part, false);
    }
    object.SetActive(true);
    return object;
  }
};

TEST_F(StoreOffers, TheStarterPackRunsFromTheClosingOfItsBanner) {
  // The time is in milliseconds: 3600000 is one hour, counted from the closing of the banner.
  Offer("pack", kMixedContent,
        R"({"asset": "StarterPackCell.x", "locKey": "offerStore", "starterPackDisableTime": "3600000"})");
  StartInStore();
  EXPECT_FALSE(Cell("pack"));

  TitleNewsUIElement& banner = ShowBanner(R"([{"type": "StarterPack", "content": {"PrefabID": null, "Price": 0,
    "ItemID": "pack", "Title": "", "Description": "Come and see", "Ribbon": "", "Bundle": "pack", "StoreID": ""}}])");
  EXPECT_THAT(WordsOn(banner.GetObject()), AllOf(HasSubstr("x2"), HasSubstr("300"), HasSubstr("Come and see")));
  banner.CloseButton()->Press();
  game.Play("until StarterPackCell");
  // Half of the hour is skipped, and the moments that pass besides bring the rest just below 30
  // minutes, hence "29m".
  game.Skip(30 * 60);
  game.Wait(0.1);
  EXPECT_THAT(WordsOn(Cell("pack")->GetObject()), HasSubstr("Ends in 29m"));

  const int writes = requests.Count("SetPlayerCustomData");
  banner.CloseButton()->Press();  // as for a later banner in the same view
  // The second half hour ends the offer. Had the second closing started the hour anew, the section
  // would still be there, and a write would have been counted.
  game.Skip(30 * 60);
  game.Wait(1);
  EXPECT_EQ(requests.Count("SetPlayerCustomData"), writes);
  EXPECT_THAT(Sections(), Not(testing::Contains("offerStore")));
}

TEST_F(StoreOffers, AnEventsOfferSetsOffWhatTheLuckyGet) {
  Offer("cup", kMixedContent, R"({"asset": "EventOfferCell.x", "locKey": "offerStore"})");
  StartInStore();
  // The sure part and the draw stand in different places: coins and rare cards among the
  // resources, the table's card as a mere chance in the main place.
  EXPECT_EQ(WordsOn(game.Find("m_resourcesContentParent")), "300|Coins|2|Rare cards");
  EXPECT_EQ(WordsOn(game.Find("m_mainCardDropContent")), "1|Chance of|Legendary card");
}

TEST_F(StoreOffers, TheFullOfferShowsItsCardAndEveryRarity) {
  Offer("big", kMixedContent, R"({"asset": "FullOfferCell.x", "locKey": "offerStore"})");
  StartInStore();
  // The bars around 300 keep a longer number from matching. Here the draw is told as a range, from
  // none to one.
  EXPECT_THAT(WordsOn(Cell("big")->GetObject()),
              AllOf(HasSubstr("Milo Swiftwater"), HasSubstr("|300|"), HasSubstr("2|Rare cards|x0-1|Legendary card")));
}

TEST_F(StoreOffers, AnOfferInABannerIsBoughtAtOnceAndClosesIt) {
  game.Start();
  TitleNewsUIElement& banner = ShowBanner(R"([{"type": "OfferStoreId", "content": "offerStore"},
    {"type": "OfferStoreItemId", "content": "starterPack"},
    {"type": "Currency", "content": {"Title": "Yours", "Currencies": [{"CurrencyId": "CM", "Quantity": 100},
      {"CurrencyId": "CM", "Quantity": 300}, {"CurrencyId": "LG", "Quantity": 0}]}}])");
  // Of two entries for one currency the later one stands, x300 and not 400, and a quantity of 0 is
  // not shown.
  EXPECT_EQ(WordsOn(banner.GetObject()), "Gift|Buy|60|Yours|x300");
  Button& buy = *banner.GetObject().FindBelow("NewsOffer")->Get<Button>();
  // Two presses with no frame between them, as from a hasty double tap, may start only one
  // purchase.
  buy.Press();
  buy.Press();
  game.Wait(1);
  EXPECT_EQ(requests.Count("StartPurchase"), 1);
  EXPECT_FALSE(banner.GetObject().ActiveSelf());
  EXPECT_TRUE(ZarnChestRewardsUI::Instance()->IsBeingShown());
  EXPECT_EQ(game.User().GetCustomData("canShowStarterPack").As<bool>(), true);
}

TEST_F(StoreOffers, ALinkInATextOpensWhereItIsTapped) {
  game.Start();
  TitleNewsUIElement& banner =
      ShowBanner(R"([{"type": "Text", "content": "<link=\"https://news.example/a\">Read on</link>"},
    {"type": "Text", "content": "No link"}])");
  // The text without a link is tapped too, and the exact list below shows that it opened nothing.
  for (const char* words : {"No link", "Read on"}) game.Tap(game.FindText(words));
  EXPECT_THAT(game.TakeLinks(), testing::ElementsAre("https://news.example/a"));
  EXPECT_TRUE(banner.GetObject().ActiveSelf());
}

TEST_F(StoreOffers, ABannerThatOnlyLeadsToTheStoreGoesWithItsCloseButton) {
  game.Start();
  Object &view = Furnish("DefaultGoToStoreTemplate"), &close = Furnish("Button");
  view.Get<GameHomeBannerPrefab>()->Setup({}, close.Get<Button>());
  close.Get<Button>()->Press();
  EXPECT_FALSE(view.ActiveSelf());
  EXPECT_FALSE(StarterPackOffer::CanShow());
}

TEST_F(StoreOffers, AClipEarnsItsRewardOnlyWhenWatchedAndAsOftenAsAllowed) {
  game.Start();
  game.Play(
      "tap WatchClip\n tap ServiceDialog/m_cancelButton\n until \"Watch to the end to get the reward\"\n tap \"OK\"");
  EXPECT_EQ(requests.Count("ClaimItem"), 0);

  // The calls are forgotten here, so that the single GetPlayer below is the one that follows the
  // refused claim.
  requests.Refuse("ClaimItem", 403);
  requests.ForgetCalls();
  game.Play("tap WatchClip\n tap ServiceDialog/m_okButton\n until \"The reward could not be claimed\"\n tap \"OK\"");
  EXPECT_EQ(requests.Count("GetPlayer"), 1) << "the server may have given it nevertheless";
  EXPECT_FALSE(PleaseWaitPopup::Instance()->IsVisible());
  // The refusal has been logged, and an error left in the log would fail the test.
  game.TakeErrors();

  requests.Pass("ClaimItem");
  // Each clip earns 50, so three of them bring 500 coins to 650. The cancelled and the refused
  // attempt have not used up any of the allowed three, and after the third the button goes.
  for (int clip = 0; clip < 3; ++clip) game.Play("tap WatchClip\n tap ServiceDialog/m_okButton\n tap m_claimButton");
  EXPECT_EQ(game.Coins(), 650);
  game.Wait(3);
  EXPECT_FALSE(game.Sees("WatchClip"));
}

TEST_F(StoreOffers, AClipThatFailsOrErrsSaysSoEarnsNothingAndCanBeTriedAgain) {
  game.Start();
  auto ads = std::make_unique<WatchToEarnAds>("test", true);
  // The reference is taken before the move, which leaves ads empty; the object itself lives on in
  // the controller. Only a C-style cast can reach a base that is private.
  auto& listener = (services::IRewardedAdsListener&)*ads;  // a private base: the local service never fails by itself
  engine::FindFirst<WatchToEarnAdsController>()->Initialize(std::move(ads));
  for (bool errs : {false, true}) {
    game.Play("tap WatchClip\n until ServiceDialog/m_okButton");
    // Ends the clip from the service's side while the dialog is still open, so the press on its
    // button comes too late to count.
    errs ? listener.OnAdError("no picture") : listener.OnAdFinished("rewardedVideo", 0);
    game.Play("tap ServiceDialog/m_okButton\n wait 1");  // "watched", after the end
    EXPECT_TRUE(game.Shows(errs ? "The clip could not be shown" : "No clip is ready"));
    const auto tellsWhy = testing::EndsWith(errs ? "no picture" : "Ad failed");
    EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(tellsWhy, tellsWhy));  // the service's, then the screen's
    game.Play("tap \"OK\"");
  }
  EXPECT_EQ(requests.Count("ClaimItem"), 0);
  // After both failures a clip can still be watched to its end, and it earns the usual 50: 500
  // becomes 550.
  game.Play("tap WatchClip\n tap ServiceDialog/m_okButton\n tap m_claimButton");
  EXPECT_EQ(game.Coins(), 550);
}

TEST_F(StoreOffers, ThePlainCellBuysAllThatIsLeftAndTheConfirmationAsksFirst) {
  StartInStore();
  const SDK::CoreStoreItem deal = *Cell("dailydeals_cVale")->CoreStoreItem();
  std::string given;
  // Stands in for the popup that shows what was bought and notes the first item's id.
  StoreUI::SetPopup([&](const SDK::ItemCollection& items) { given = items.Items().at(0).id; });
  Object& plain = Rigged("StoreItemUIMultiPurchase", game.OpenObject("ui/Tile"));
  plain.Get<StoreItemUI>()->Initialize(deal, Cell("dailydeals_cVale")->CoreStore());
  EXPECT_EQ(WordsOn(*plain.Child("m_counterItemText")), "3/3");
  plain.Child("m_storeItemButtonPurchaseAll")->Get<Button>()->Press();
  game.Wait(1);
  // All three go at once at 150 each: 500 - 450 leaves 50.
  EXPECT_EQ(game.Coins(), 50);
  EXPECT_EQ(given, "c910002");
  EXPECT_EQ(WordsOn(*plain.Child("m_counterItemText")), "0/3");
  EXPECT_FALSE(plain.Child("m_storeItemButtonPurchaseAll")->ActiveSelf());

  Object& question = Rigged("ZarnConfirmBuyPopupUI", *plain.Parent());
  bool bought = false;
  // The prompt shows the price of a single one, 150, and buys nothing by itself: its button calls
  // the given function and hides the prompt.
  question.Get<ZarnConfirmBuyPopupUI>()->Show([&] { bought = true; }, deal);
  EXPECT_EQ(WordsOn(*question.Child("m_buyButton")), "150");
  question.Child("m_buyButton/m_button")->Get<Button>()->Press();
  EXPECT_TRUE(bought);
  EXPECT_FALSE(question.Child("m_visualRoot")->ActiveSelf());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
