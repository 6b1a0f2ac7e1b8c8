// News, home banners and documents of the content store.

#include "live_game.h"
#include "sdk/liveops/config/experiments.h"
#include "sdk/liveops/content/home_banners.h"
#include "sdk/liveops/content/news_controller.h"
#include "sdk/liveops/content/rich_text_provider.h"

namespace {

// Asking is not free of effects: a banner handed out counts as offered, so a second call may give
// another one or none. Empty text means that no banner is due.
std::string NextBannerId(LiveGame& game) {
  const HomeBannerPtr banner = game.Await(game->HomeBannerController()->GetNextVisibleHomeBanner());
  return banner ? banner->newsId : "";
}

// Nobody is offered the shipped banner in these tests.
void Announce(LiveGame& game, const std::string& id, const std::string& members) {
  if (HomeBannerPtr shipped = game->HomeBannerController()->GetBannerNews("welcomebanner")) {
    game->HomeBannerController()->BannerSeen(shipped);
  }
  // With empty members no article is published, which leaves a badge without its banner.
  if (!members.empty()) game.Publish("home-banners/en/" + id + ".json", R"({"id": ")" + id + R"(", )" + members + "}");
  game.ListBadges(fmt::format(R"([{{"_id": "{0}", "type": "HOME_BANNER", "payload": {{"id": "{0}"}}}}])", id));
  // Takes the badge off the backend's list again, so later polls cannot renew it. Badges of
  // banners stay in the tracker nevertheless, until they are offered or removed.
  game.ListBadges("[]");
  game.Run(500);
}

TEST(News, LoseOnlyWhatIsDamaged) {
  LiveGame game;
  // Joins the titles in their order, so that one comparison checks both number and sequence.
  auto titles = [&] {
    std::string all;
    for (const News& article : game->NewsController()->News()) all += article.title;
    return all;
  };
  // An unreadable date costs an article nothing but the date, and a missing one is no fault; the 5
  // is dropped. One error is logged for all of it.
  game.Publish("news/en/titlenews.json", R"([{"Title": "A", "Date": "never"}, 5, {"Title": "B"}])");
  game.Do("news en");
  EXPECT_EQ(titles(), "AB");
  EXPECT_THAT(game.TakeErrors(), SizeIs(1));

  game.Publish("news/en/titlenews.json", R"([{"Title": "C"}])");
  game.Publish("news/fr/titlenews.json", "<html>");
  game.Do("news fr");
  EXPECT_EQ(titles(), "C") << "the default language stands in";
  EXPECT_THAT(game.TakeErrors(), SizeIs(1));

  // The closing bracket is missing, and no further language can stand in for the default one. The
  // articles loaded before must stay.
  game.Publish("news/en/titlenews.json", R"([{"Title": "D")");
  game.Do("news en");
  EXPECT_EQ(titles(), "C");
  EXPECT_THAT(game.TakeErrors(), SizeIs(1));
}

TEST(Documents, AreLoadedOnceAndAskedForAgainAfterAFailure) {
  LiveGame game;
  // The six documents known from the start have all arrived; Optional(_) would reject one that has
  // no content yet.
  EXPECT_THAT(game->WWWTextProvider()->TextContent(), AllOf(SizeIs(6), Each(Pair(_, Optional(_)))));
  EXPECT_THAT(game.Do("logtextcontent https://content.invalid/support/legalInfo.json"), Not(HasSubstr("Loading")));

  const std::string ask = "logtextcontent https://content.invalid/support/late.json";
  // This address is new to the provider and nothing is published there, so the first request
  // fails.
  EXPECT_THAT(game.Do(ask), HasSubstr("No content was predefined"));
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("Couldn't get content from url")));
  game.Publish("support/late.json", R"({"id": "late", "Title": "At last"})");
  // The failure must not be kept as the answer: the same address is loaded once more, and since
  // the first request it counts as known.
  EXPECT_THAT(game.Do(ask), AllOf(HasSubstr("late\nAt last"), Not(HasSubstr("predefined"))));
}

// A banner that an hour after its dismissal comes back.
void StartWithReturningBanner(LiveGame& game) {
  // Has to be published before Start, so callers create the game unstarted. The markers stand at
  // places 0 and 2 with a text between them, as markers count at even places only. Expiration is a
  // second far in the future, Reload a span of 3600 seconds.
  game.Publish("home-banners/en/welcomebanner.json", R"({"id": "welcomebanner", "Date": "2024-01-02T09:00:00Z",
      "Body": [{"type": "Expiration", "content": "4070908800"}, {"type": "Text", "content": "Again"},
               {"type": "Reload", "content": "3600"}]})");
  game.Start();
}

TEST(HomeBanners, StayAwayForTheirReloadTimeAlsoOverARestart) {
  LiveGame game(false);
  StartWithReturningBanner(game);
  // Offering the banner starts its reload time. The hour jumped below is exactly those 3600
  // seconds.
  EXPECT_THAT(game.Do("test.homebanner.getnext"), HasSubstr("id: welcomebanner"));
  EXPECT_EQ(NextBannerId(game), "");
  game.Restart();
  EXPECT_EQ(NextBannerId(game), "");
  game.Jump(base::HourMs);
  EXPECT_EQ(NextBannerId(game), "welcomebanner");
}

TEST(HomeBanners, AreNotOfferedBeforeTheirArticleHasCome) {
  LiveGame game(false);
  StartWithReturningBanner(game);
  game.Do("test.homebanner.getnext");
  game.Jump(base::HourMs);
  // The hour is over, so the banner is due, but after the restart its article cannot be read. The
  // search must then give null instead of a banner without content.
  game.Publish("home-banners/en/welcomebanner.json", "damaged");
  game.Restart();
  EXPECT_FALSE(game.Await(game->HomeBannerController()->GetNextVisibleHomeBanner()));
  EXPECT_THAT(game.TakeErrors(), Contains("Couldn't get banner for notification: welcomebanner"));
}

TEST(HomeBanners, ComeAgainInTheLanguageThatThePlayerChooses) {
  LiveGame game;
  game.Publish("home-banners/de/welcomebanner.json", R"({"id": "welcomebanner", "Title": "Hallo", "Body": []})");
  HomeBannerController& banners = *game->HomeBannerController();
  EXPECT_NE(banners.GetBannerNews("welcomebanner")->title, "Hallo");
  banners.SetLanguageCode("de");
  // Asked for directly after the change of language: the search has to wait for the German article
  // and not hand out the English one still at hand.
  EXPECT_EQ(game.Await(banners.GetNextVisibleHomeBanner())->title, "Hallo");
}

// The first download waits for the stores, and may come after the client has named the player's language.
TEST(HomeBanners, KeepALanguageThatWasChosenBeforeTheirFirstDownload) {
  LiveGame game(false);
  game.Publish("home-banners/de/welcomebanner.json", R"({"id": "welcomebanner", "Title": "Hallo", "Body": []})");
  game.Launch();
  // Stops as soon as the controller exists, early enough to subscribe before
  // CoreInitializationFinished is raised.
  game.RunUntil([] { return Core::Instance() && Core::Instance()->HomeBannerController(); });
  game->CoreInitializationFinished.Add(game, [&] { game->HomeBannerController()->SetLanguageCode("de"); });
  auto title = [&] {
    const HomeBannerPtr banner = game->HomeBannerController()->GetBannerNews("welcomebanner");
    return banner ? banner->title : "";
  };
  // Ends at the first title that shows up, so an English one loaded before the German one would
  // fail the test.
  game.RunUntil([&] { return !title().empty(); });
  EXPECT_EQ(title(), "Hallo");
}

TEST(HomeBanners, FollowTheMarkersAtEvenPlacesOfTheirBody) {
  LiveGame game;
  const std::int64_t now = base::UtcNow() / 1000;
  // Writes the first content as a bare number and the second as text, since both forms have to be
  // read.
  auto body = [](std::string first, std::int64_t a, std::string second, std::int64_t b) {
    return fmt::format(R"("Body": [{{"type": "{}", "content": {}}}, {{"type": "{}", "content": "{}"}}])", first, a,
                       second, b);
  };
  Announce(game, "over", body("Expiration", now - 1, "Text", 0));
  // This many seconds cannot be turned into milliseconds within 64 bits. The banner must stay in
  // the future and not wrap round into the past.
  Announce(game, "never", body("Start", INT64_MAX, "Text", 0));
  Announce(game, "later", body("Start", now + 3600, "Text", 0));
  // Start stands at place 1, an odd one, and is therefore ignored: this banner is due at once.
  Announce(game, "once", body("Text", 0, "Start", now + 3600));
  Announce(game, "orphan", "");
  EXPECT_THAT(game.TakeErrors(), Contains("Removed orphan banner: orphan"));

  EXPECT_THAT(game.Do("test.homebanner.getnext"), HasSubstr("id: once"));
  // "over" and "orphan" have been removed, and "once" left with its offer because it has no
  // Reload. The two that have not started wait in the order of their arrival.
  EXPECT_THAT(game.BadgeIds("HOME_BANNER"), ElementsAre("never", "later"));
  EXPECT_EQ(NextBannerId(game), "");
  game.Jump(base::HourMs);
  EXPECT_EQ(NextBannerId(game), "later");
}

TEST(HomeBanners, MayComeAndGoWhileTheScreenLooksAtOne) {
  LiveGame game;
  for (auto id : {"a", "b", "c"}) Announce(game, id, R"("Body": [])");
  HomeBannerController& banners = *game->HomeBannerController();
  // Each look of the screen stays open until the test answers it, which holds the search at one
  // banner while the list changes.
  std::vector<base::TaskSource<bool>> looks;
  const auto search = banners.GetNextVisibleHomeBanner([&](HomeBannerPtr) { return looks.emplace_back().GetTask(); });

  banners.HideHomeBanner(banners.GetBannerNews("b"));
  // Four more banners grow the list under the waiting search, which therefore must not rely on its
  // old positions in it.
  for (auto id : {"d", "e", "f", "g"}) Announce(game, id, R"("Body": [])");
  looks.at(0).Set(false);
  game.Frame();
  // The second look is at "c", since "b" was hidden before its turn. If the search had not gone
  // on, at(1) would throw.
  looks.at(1).Set(true);
  EXPECT_EQ(game.Await(search)->newsId, "c");
}

TEST(HomeBanners, ShowTheVersionOfThePlayersExperiment) {
  LiveGame game(false);
  game.answers["ExperimentVariants"] = R"({"code": 200, "message": "", "payload": {"userExperiments": [
    {"Name": "look", "Variants": [{"Id": "B", "Variables": [{"Name": "store", "Value": "cheap"}]}]}]}})";
  // The server signs him in; the assignment is added to its answer.
  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& backend) { server = &backend; });
  // The capture keeps the earlier intercept before it is replaced, so other requests still reach
  // it and the new one does not call itself.
  game.intercept = [server, others = game.intercept](const services::Request& request) {
    if (!request.operation.starts_with("SignIn")) return others(request);
    std::optional<services::Outcome<Value>> answer = server->Serve(request);
    answer->Result().Set("treatment", Json(R"({"variants": ["B"], "variables": [["PrePrompt", "True"]]})"));
    return answer;
  };
  game.Start();
  EXPECT_EQ(game->Experiments()->GetVariable("PrePrompt"), "True");
  EXPECT_TRUE(game->Experiments()->CheckIfVariantsContainValue("cheap"));
  // Only the values of variables are searched: "cheap" is one, "store" is the name of a variable.
  EXPECT_FALSE(game->Experiments()->CheckIfVariantsContainValue("store"));

  const std::string variants =
      R"("Variants": [{"VariantId": "A", "Title": "Blue", "Body": []}, {"VariantId": "B", "Title": "Red", "Body": []}])";
  // The player has a variant in "look" but none in "price", so "other" is removed and "mine" takes
  // the title of variant B.
  Announce(game, "other", R"("ExperimentName": "price", )" + variants);
  Announce(game, "mine", R"("ExperimentName": "look", )" + variants);
  EXPECT_THAT(game.BadgeIds("HOME_BANNER"), ElementsAre("mine"));
  EXPECT_EQ(NextBannerId(game), "mine");
  EXPECT_EQ(game->HomeBannerController()->GetBannerNews("mine")->title, "Red");
}

}  // namespace
