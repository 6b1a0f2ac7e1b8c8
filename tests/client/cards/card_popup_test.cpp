/*
 * Exercises the card popup from the deck page by upgrading, comparing, replacing and buying cards,
 * then checks stat texts and cell snapshots. The tests on the page mix scripted taps with direct
 * calls, and look at the popup, the deck and the coins afterwards. Where the server matters,
 * game.intercept sees the requests first: nullopt lets one pass, while an outcome is the answer in
 * its place. The last two tests set up their own client, as one edits the game data before the
 * start and the other needs pictures.
 */
#include "client/cards/deck_page.h"
#include "client/screens/cards/card_compare.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/render_object.h"
#include "client/ui/popups/please_wait_popup.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

using CardPopup = DeckPage;

TEST_F(CardPopup, AnUpgradeIsPaidOnceAndBringsWhatItPromised) {
  int requests = 0;
  game.intercept = [&](const services::Request& request) {
    requests += IsRequest(request, "UpgradeCard");
    return std::nullopt;
  };
  TapCard(kFinch);
  game.Play("tap \"Upgrade\"\nuntil \"121 +12\"");
  // The press sends the request. The second Upgrade and the Hide come right after it, and must
  // neither send another nor close the popup.
  game.Find("m_upgradeButton").Get<Button>()->Press();
  ZarnCardInfoPopUp::Instance()->Upgrade();
  ZarnCardInfoPopUp::Instance()->Hide();
  EXPECT_TRUE(ZarnCardInfoPopUp::Instance()->IsActive());

  // With a limit of 0 a condition has to hold at once: the new level is there, and Speed is not,
  // as soon as the close button is seen.
  game.Play(R"(until m_cardcontentUpgrade
               wait 0.6
               tap m_upgradeAnimationSkipButton
               until m_closeUpgradeButton 0.8
               until "Level 3" 0
               gone "Speed" 0
               tap m_closeUpgradeButton
               until "30 / 250")");
  EXPECT_EQ(requests, 1);
  // The player begins with 500 and the upgrade costs 50; paid twice, it would leave 400.
  EXPECT_EQ(game.Coins(), 450);
  TapCard(kFinch);
  // The "121 +12" promised before the upgrade has become 133.
  game.Play("tap \"Info\"\nuntil \"133\"");
}

TEST_F(CardPopup, ARefusedUpgradeSaysSoAndOneWhoseAnswerIsLostIsCelebrated) {
  bool reachesServer = false;
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    if (!IsRequest(request, "UpgradeCard")) return std::nullopt;
    // The client gets the same error in both cases. Here the server has carried out the upgrade
    // first, so only its answer is lost.
    if (reachesServer) server->Serve(request);
    return services::MakeError(1000, "scripted");
  };
  TapCard(kFinch);
  game.Play("tap m_infoButton\ntap m_upgradeButton\nuntil \"The card was not upgraded.\" 60\ntap \"OK\"");
  EXPECT_FALSE(ZarnCardInfoPopUp::Instance()->IsActive());
  EXPECT_FALSE(PleaseWaitPopup::Instance()->IsVisible());
  EXPECT_EQ(LevelOf(kFinch), 2);

  reachesServer = true;
  game.Play("tap m_infoButton\ntap m_upgradeButton\nuntil m_closeUpgradeButton 60");
  EXPECT_EQ(LevelOf(kFinch), 3);
  EXPECT_EQ(game.Coins(), 450);
  game.TakeErrors();
}

TEST_F(CardPopup, OffersOnlyWhatCanBeDoneWithTheCard) {
  // Parts that a case does not list must be absent. Ashdown is at his highest level, so he has no
  // upgrade; Swiftwater is outside the deck and can be used; Thrace is not found yet and offers
  // neither; Cragmoor is in the deck already, so he has no use button.
  const struct {
    const char* card;
    bool otherView;
    std::vector<std::string> seen;
  } kCases[] = {
      {kAshdown, false, {"m_maxLevelCardMessage", "m_cardLevelValue"}},
      {kSwiftwater, false, {"m_useButton", "m_upgradeButton", "m_cardLevelValue"}},
      {kThrace, true, {"m_stadiumLevelValue", "AbilityPage"}},
      {kCragmoor, false, {"m_upgradeButton", "m_cardLevelValue"}},
  };
  for (const auto& each : kCases) {
    ZarnCardInfoPopUp::Inspect(CardsUtils::GetOwnedOrLowest(each.card), each.otherView, false);
    game.Wait(0.3);
    for (const char* part : {"m_useButton", "m_upgradeButton", "m_maxLevelCardMessage", "m_cardLevelValue",
                             "m_stadiumLevelValue", "AbilityPage"}) {
      EXPECT_EQ(game.Sees(part), std::ranges::count(each.seen, part) > 0) << each.card << " " << part;
    }
    game.Tap("CloseButton");
  }
  EXPECT_EQ(game.TakeWarnings(), std::vector<std::string>{});
}

TEST_F(CardPopup, TheComparisonListsThePositionAndLeadsToAReplacementInTheRightHalf) {
  // The page is turned to the other half first, so the replacement has to bring back the offense,
  // where Finch is.
  game.Tap("Defense");
  ZarnCardInfoPopUp::Inspect(CardsUtils::GetOwnedOrLowest(kSwiftwater), true, true);
  CardIds listed;
  for (const ZarnCardTemplate* card : ZarnCardCompareInfo::Instance()->CardsToCompare()) {
    listed.push_back(card->CardName());
  }
  EXPECT_EQ(listed, (CardIds{kFinch, kCragmoor, kBrightwell, kThrace, "c910014"}));

  // The list wraps around: one step back from Finch, the first, is c910014, the next is Thrace and
  // the third Brightwell, who is then used.
  game.Play(R"(tap CompareTab
               tap CompareList/SelectableItem_c910009
               until "In deck"
               tap m_previousCardBtn
               until "Unlocks in stadium"
               tap m_previousCardBtn
               tap m_previousCardBtn
               tap Second/m_useButton)");
  const int slot = SlotOf(kFinch);
  TapCard(kFinch);
  EXPECT_EQ(SlotOf(kBrightwell), slot);
}

TEST_F(CardPopup, AReplacementBegunOverAnotherScreenUncoversTheDeck) {
  const std::tuple<std::string, const char*, const char*> kCases[] = {
      {"tap StadiumButton\nwait 1.5\ntap m_offensiveHolder/SelectableItem_c910012", kSwiftwater, kFinch},
      {"tap Who\nwait 1\ntap Deck/SelectableItem_c910010", kBrightwell, kCragmoor},
  };
  for (const auto& [openCard, chosen, replaced] : kCases) {
    const int slot = SlotOf(replaced);
    // Starting from the main tab puts the popup over another screen than the deck. The second case
    // runs on the deck that the first has left.
    game.Play("tap tab_button_main\nwait 0.6\n" + openCard);
    game.Play(fmt::format("tap CompareTab\ntap CompareList/SelectableItem_{}\ntap Second/m_useButton\nwait 1", chosen));
    game.Play(fmt::format("tap m_deckContainer/SelectableItem_{}", replaced));
    EXPECT_EQ(SlotOf(chosen), slot) << openCard;
  }
}

TEST_F(CardPopup, BuysAnOfferedCardAndNeverKeepsThePlayerWaiting) {
  bool refused = true;
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    if (!refused || request.operation != "StartPurchase") return std::nullopt;
    return services::MakeError(1000, "scripted");
  };
  game.Play("tap tab_button_store\nwait 1");
  const std::string buy = "tap Cells/DailyCardCell\ntap Stage/CardPanel\ntap m_singleBuyButton\ngone m_infoPanel 30";
  game.Play(buy);
  // A refusal must take down the waiting popup too, and cost nothing.
  EXPECT_FALSE(PleaseWaitPopup::Instance()->IsVisible());
  EXPECT_EQ(game.Coins(), 500);
  game.TakeErrors();

  refused = false;
  game.PressKey(engine::Key::Escape);
  game.Play(buy);
  EXPECT_FALSE(PleaseWaitPopup::Instance()->IsVisible());
  EXPECT_LT(game.Coins(), 500);
}

TEST(CardStatValues, AreStandardizedByTheGameDataAndCutOff) {
  StartedClient game({.start = false});
  game.EditData("gamedata/card_screens.json", [](base::Value& data) {
    data.Set("attributeStandardization", base::DeserializeList(R"([{"attribute": "stamina", "value": 1.5},
        {"attribute": "power", "value": 2}, {"attribute": "skills", "value": 1.2}])"));
  });
  game.Start();
  using enum UnitAttributeEnum;
  // Results are cut off, not rounded: stamina 100 / 1.5 = 66.67 gives 66, and skill 63 * 1.2 =
  // 75.6 gives 75. Stamina is divided by its value, the others are multiplied. Speed becomes
  // words, yards without an entry stay as they are, and a stamina of 0 shows nothing.
  const std::tuple<UnitAttributeEnum, int, const char*> kCases[] = {
      {Speed, 12, "Very slow"},    {Speed, 18, "Average"}, {Speed, 25, "Very fast"},
      {Stamina, 100, "66"},        {Power, 21, "42"},      {StrengthSkill, 63, "75"},
      {LobPassMaxYards, 40, "40"}, {DashTime, 5, ""},      {Stamina, 0, ""},
  };
  for (const auto& [attribute, raw, shown] : kCases) {
    EXPECT_EQ(AttributeStandardization().Standardize(attribute, raw).text, shown) << base::NameOf(attribute);
  }
}

TEST(CardSnapshots, DrawTheCellAndPutItBack) {
  StartedClient game({.pictures = true});
  game.Play("tap tab_button_deck\nwait 0.6");
  Object& cell = game.Find("SelectableItem_c910009");
  const auto place = std::tuple(cell.Parent(), cell.SiblingIndex(), cell.LocalPosition(), cell.Child(0)->layer);
  const engine::Picture picture = RenderObject::MakeSnapshotCamera(7, "Camera").TakeObjectSnapshot(cell, 435, 510);
  // The fourth channel is alpha: the cell is opaque near the middle, and the corner of the picture
  // stays transparent.
  EXPECT_EQ(picture.At(217, 300)[3], 255);
  EXPECT_EQ(picture.At(10, 10)[3], 0);
  EXPECT_TRUE(place == std::tuple(cell.Parent(), cell.SiblingIndex(), cell.LocalPosition(), cell.Child(0)->layer));

  // Layers run from 0 to 31, so 32 is the first one beyond.
  EXPECT_THROW(RenderObject::MakeSnapshotCamera(32, "Camera"), std::out_of_range);
  // A run of slashes becomes one underscore, and dots are dropped at the end but kept at the
  // start.
  EXPECT_EQ(RenderObject::SanitizeFilename("../a//b/.."), ".._a_b_");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
