/*
 * Checks how the body of an article becomes a list of built elements, and then the screens that
 * show such lists: the news hub, the home banner and the legal documents. The parser keeps an
 * entry for an element it can't build and leaves its content empty, so the tests compare results
 * by position. Articles are written as JSON in the tests and reach the screens directly or through
 * files that the banner controller loads. Expected errors are taken from the client and matched in
 * part, which also keeps one step's errors out of the next check.
 */
#include <gmock/gmock.h>
#include "client/app/core/device_settings.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/furnish.h"
#include "client/screens/news/legal_files.h"
#include "client/screens/news/news_controller.h"
#include "client/screens/news/news_view.h"

#include "client/engine.h"
#include "client/started_client.h"
#include "platform/base/file.h"
#include "sdk/core/clock.h"
#include "sdk/liveops/content/home_banners.h"
#include "sdk/liveops/content/rich_text_provider.h"
#include "sdk/store/core_store.h"
#include "sdk/user/user.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

// Names under .invalid never resolve, so the picture can't come from the real network.
constexpr char kCoinPicture[] = "https://content.invalid/sprites/currencyCM.svg";

// The last argument of the parser maps the short name "coin" to the picture's address, so a body
// may use either of them.
BodyElements Built(StartedClient& game, const base::Value& body, bool downloads = true) {
  return game.Await(BodyDeserializer::ParseBodyElements(body, downloads, {{"coin", kCoinPicture}})).value();
}

// One flag for each element in the order of the body, so an expectation shows which of them
// failed.
std::vector<bool> HasContent(const BodyElements& elements) {
  std::vector<bool> built;
  for (const SDK::ContentBodyElement& element : elements) built.push_back(element.bodyObject.has_value());
  return built;
}

// The body is put in without quotes and so has to be valid JSON itself. Doubled braces are how fmt
// writes a single one.
SDK::News Article(std::string_view body) {
  return SDK::News(Json(fmt::format(R"({{"id": "test", "Title": "Test", "Date": "2024-01-02T09:00:00Z", "Type": "JSON",
                                        "Body": {}}})",
                                    body)));
}

TEST(RichBody, ReadsRecordsFromMapsAndFromMarkupAlike) {
  StartedClient game;
  const BodyElements list = Built(game, Json(R"([
      {"type": "ButtonUri", "content": {"ButtonName": "Go", "ButtonUri": "https://a.example"}},
      {"type": "ButtonUri", "content": {"ButtonName": "No address"}},
      {"type": "Currency", "content": {"Title": "T", "Currencies": [{"CurrencyId": "CM", "Quantity": 1},
                                                                     {"CurrencyId": "CM", "Quantity": 3}]}},
      {"type": "Start", "content": "1"}, {"type": "Hologram", "content": "?"}])"));
  // The full link and the currencies are built. The link without an address, the Start element and
  // the unknown type keep their places without content.
  EXPECT_THAT(HasContent(list), ElementsAre(true, false, true, false, false));
  // CM is listed with 1 and then with 3. The last entry counts, so the result is 3 and not 4.
  EXPECT_EQ(std::any_cast<CurrencyTagData>(list[2].bodyObject).QuantityOf("CM"), 3);
  const std::vector<std::string> errors = game.TakeErrors();
  EXPECT_THAT(errors, Contains(HasSubstr("Unable to deserialize URI data")));
  EXPECT_THAT(errors, Contains(HasSubstr("Skipping unknown element type")));

  // The same kind of record, now inside tags in one string. This button has no address either, yet
  // it is built.
  const BodyElements markup = Built(game, R"(<type>ButtonUri</type><content>{"ButtonName": "Close"}</content>)");
  EXPECT_EQ(std::any_cast<ButtonData>(markup.at(0).bodyObject).buttonName, "Close");
}

TEST(RichBody, FindsAnOfferInTheStoreThatWasNamedLast) {
  StartedClient game;
  const BodyElements list = Built(game, Json(R"([
      {"type": "OfferStoreItemId", "content": "coinsPouch"},
      {"type": "OfferStoreId", "content": "coinStore"}, {"type": "OfferStoreItemId", "content": "coinsPouch"},
      {"type": "OfferStoreId", "content": "gemStore"}, {"type": "OfferStoreItemId", "content": "coinsPouch"},
      {"type": "OfferStoreId", "content": "noStore"}, {"type": "OfferStoreItemId", "content": "gemsPouch"}])"));
  // An item is looked up only in the store named last before it. The first has no store yet, the
  // second is found in coinStore, and the third fails because gemStore has replaced it. An unknown
  // store fails itself and leaves nothing for the item behind it, rather than falling back to
  // gemStore.
  EXPECT_THAT(HasContent(list), ElementsAre(false, true, true, true, false, false, false));

  // Asks the controller about a whole article that names the coin store and one item, so a single
  // offer that can't be bought makes the article invalid.
  const auto isValid = [&](std::string_view item) {
    const std::string body = fmt::format(
        R"([{{"type": "OfferStoreId", "content": "coinStore"}}, {{"type": "OfferStoreItemId", "content": "{}"}}])",
        item);
    return game.Await(TitleNewsController::Instance()->ValidateNews(std::make_shared<SDK::News>(Article(body))));
  };
  EXPECT_TRUE(isValid("coinsPouch"));
  EXPECT_FALSE(isValid("soldOut"));
}

TEST(RichBody, FetchesAPictureOnceAndOnlyFromWhereItMay) {
  StartedClient game;
  // The same picture is asked for three times: by its short name, by its address and by a file
  // address on this disk.
  const base::Value body =
      Json(fmt::format(R"([{{"type": "Image", "content": "coin"}}, {{"type": "Image", "content": "{}"}},
      {{"type": "Image", "content": "file://{}/content/sprites/currencyCM.svg"}}])",
                       kCoinPicture, DATA_FOLDER));
  // With downloads off no picture is built, and that isn't an error. The log is checked before the
  // next build adds to it.
  EXPECT_THAT(HasContent(Built(game, body, false)), ElementsAre(false, false, false));
  EXPECT_TRUE(game.TakeErrors().empty());

  const BodyElements list = Built(game, body);
  ASSERT_THAT(HasContent(list), ElementsAre(true, true, false));
  using Picture = engine::Asset<engine::Texture>;
  // Equal assets show that the name and the address lead to one shared texture instead of two
  // downloads.
  EXPECT_EQ(std::any_cast<Picture>(list[0].bodyObject), std::any_cast<Picture>(list[1].bodyObject));
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("Couldn't retrieve Texture data from URI: file:")));

  const std::string folder = DATA_FOLDER "/content/sprites";
  EXPECT_TRUE(BodyDeserializer::GetTexture("currencyCM.svg", folder));
  // The file was found by its bare name, but a path that climbs out of the folder, a full path to
  // that very file and a missing file all give nothing.
  for (std::string name : {std::string("../ui/ring.svg"), folder + "/currencyCM.svg", std::string("none.png")}) {
    EXPECT_FALSE(BodyDeserializer::GetTexture(name, folder)) << name;
  }
}

TEST(News, OpensAnArticleAndFollowsItsLinkIntoTheMenu) {
  StartedClient game;
  // "Welcome, Coach!" belongs to the list, so it has to vanish while the article is open and
  // return with the back button. The article is opened a second time to show that going back left
  // it usable, and its button then closes the hub.
  game.Play(R"(tap Safe/News
               tap "The Week Cup is open"
               until "fourth step"
               gone "Welcome, Coach!"
               tap m_communityHubRoot/BackButton
               until "Welcome, Coach!"
               gone "fourth step"
               tap "The Week Cup is open"
               tap m_elementsRoot/Button
               gone m_communityHubRoot
               wait 1)");
  EXPECT_TRUE(UIManager::Instance()->NavigationBar()->GetActiveTab("tab_button_events"));
  // Each also holds for an empty list, so the warning may be absent, but no other one may appear.
  EXPECT_THAT(game.TakeWarnings(), Each("Unhandled type in ContentBodyElement: ImageHeaderAddressable"));
}

TEST(News, ThePlainViewDatesAnArticleInItsLargestUnit) {
  StartedClient game;
  const auto& view = *Furnish("TitleNewsUIElement", {{"m_storeItemUIPrefab", ""}}).Get<TitleNewsUIElement>();
  // Read once, so that all three ages are measured from the same moment.
  const std::int64_t now = game.GetCore().Clock()->Time().milliseconds;
  // 59 seconds stay seconds. 47 hours are cut down to one full day and not rounded to two. A date
  // 5 seconds ahead fits no unit, so only the ending is left.
  for (auto [seconds, text] : {std::pair{59, "59 seconds ago"}, {47 * 3600, "1 day ago"}, {-5, " ago"}}) {
    EXPECT_EQ(view.GetDateString(base::DateTime::Clamped(now - seconds * 1000)), text);
  }
}

TEST(HomeBanner, ComesOnceAndABrokenOneHoldsNothingUp) {
  StartedClient game;
  TemporaryFolder folder;
  TitleNewsController& news = *TitleNewsController::Instance();
  // Writes an article to a file named after its id and loads it. The text in front is fine, so the
  // element passed in decides how the banner fares. A failed assertion leaves only this lambda and
  // not the test.
  const auto announce = [&](std::string id, std::string_view element) {
    base::WriteFile(folder.Path() / id, fmt::format(R"({{"id": "{}", "Title": "Broken", "Date": "2024-01-02T09:00:00Z",
        "Type": "JSON", "Body": [{{"type": "Text", "content": "Hi"}}, {}]}})",
                                                    id, element));
    ASSERT_TRUE(game.GetCore().HomeBannerController()->LoadFromFile(folder.Path() / id));
  };
  game.Wait(1);
  ASSERT_TRUE(game.Await(news.TryShowHomebanner()));
  // The banner has been taken by the first call, so asking again finds nothing new.
  EXPECT_FALSE(game.Await(news.TryShowHomebanner()));
  announce("next", R"({"type": "Text", "content": "Right behind"})");
  {  // the menu asks for the next one while the first is still closing
    // The subscription ends with this block, so closing the second banner doesn't ask for another.
    const base::Subscription asks =
        engine::FindByName("homeBanner")
            ->Get<TitleNewsUIElement>()
            ->EventCloseButtonPressed.Add([&](TitleNewsUIElement&) { base::Detach(news.TryShowHomebanner()); });
    game.Play("until \"good start\"\nkey Escape\ngone \"good start\"\nuntil \"Right behind\"");
  }
  game.Play("wait 0.5\nkey Escape\ngone \"Right behind\"");

  announce("rate", R"({"type": "RateApp", "content": {}})");
  announce("soon", R"({"type": "Expiration", "content": "soon"})");
  announce("over", R"({"type": "Expiration", "content": "1704186000"})");  // its own date
  // Each of the three is used up by its own call, which still returns true, so a broken banner
  // can't block those behind it. The fourth call finds none.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(game.Await(news.TryShowHomebanner()));
  EXPECT_FALSE(game.Await(news.TryShowHomebanner()));
  // Neither state may remain set, although none of the three was closed by the player.
  EXPECT_FALSE(news.HomeBannerIsActive() || news.IsFetchingData());
  game.TakeErrors();

  // With all its flags given, the same element opens a question to the player. Once that is
  // declined, the news can be opened as usual.
  announce("stars", R"({"type": "RateApp",
      "content": {"ShowRateUIAndroid": true, "ShowRateUIiOS": true, "ShowRateUIDefault": true}})");
  EXPECT_TRUE(game.Await(news.TryShowHomebanner()));
  game.Play("tap \"Not now\"\ntap Safe/News\nuntil \"The Week Cup is open\"");
}

TEST(LegalFiles, LaysOutRowsLeavesGapsAndOpensOnlyWebLinks) {
  StartedClient game;
  LegalFilesUIBase& legal = *LegalFilesUIBase::Instance();
  legal.Show(Article(R"([{"type": "Text", "content": "Above"}, {"type": "ImageAddressable", "content": "lost"},
      {"type": "horizontal"}, {"type": "ButtonUri", "content": {"ButtonName": "Web", "ButtonUri": "https://a.example"}},
      {"type": "ButtonUri", "content": {"ButtonName": "Disk", "ButtonUri": "file:///etc/passwd"}}])"));
  // Comes while the first document is still being laid out and is ignored, as the missing "Too
  // soon" shows below.
  legal.Show(Article(R"([{"type": "Text", "content": "Too soon"}])"));
  game.Play("tap \"Web\"\ntap \"Disk\"\nuntil \"Above\"\ngone \"Too soon\" 0");
  // Both buttons were tapped, but only the web address was passed on to be opened.
  EXPECT_THAT(game.TakeLinks(), ElementsAre("https://a.example"));
  // Equal heights show that the element of type "horizontal" put the buttons behind it into one
  // row.
  EXPECT_EQ(game.PixelsOf(game.FindText("Web")).y, game.PixelsOf(game.FindText("Disk")).y);
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("from KEY: lost")));

  // Without a document the screen stays open, replaces the old text with a notice and logs exactly
  // one error. The back key still closes it.
  legal.Show(std::nullopt);
  game.Play("until \"could not be loaded\"\ngone \"Above\"\nkey Escape\ngone mVisualRoot");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Error while loading LegalFiles:")));
}

TEST(LegalFiles, EveryShippedDocumentReadsInBothLanguages) {
  StartedClient game;
  LegalFilesUIBase& legal = *LegalFilesUIBase::Instance();
  // Goes through whatever documents the client holds, so a new one is covered without a change
  // here.
  for (const auto& [link, document] : game.GetCore().WWWTextProvider()->TextContent()) {
    std::set<std::string> different;
    std::size_t labels = 0;
    for (const char* language : {"en", "de"}) {
      DeviceSettings::SetCurrentLocale(language);
      legal.Show(document);
      // Gives the document time to be laid out before its labels are read. The next Show also
      // relies on it, since one that comes too early is ignored.
      game.Wait(0.2);
      for (const Text* label : legal.GetObject().GetAllBelow<Text>()) different.insert(label->text), ++labels;
    }
    EXPECT_GE(labels, 4u) << link;
    // The set drops repeated texts. Two labels in each language make 4, and if one of them were
    // the same in both, the set would hold only 3. A text repeated within one document fails in
    // the same way.
    EXPECT_EQ(different.size(), labels) << link;
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
