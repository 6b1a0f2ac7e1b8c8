/*
 * Feeds profile documents to the signed-in player and checks what he holds afterwards. Many tests
 * fetch the server's document, replace some keys with DocumentWith and hand it over, either
 * through UpdateData, which says at once whether it was taken, or through SetNewUserDataReceived,
 * which is awaited like a request. Taking the errors also empties their list, so each check sees
 * those since the last one. The later tests cover card searches, upgrades, the rating under a
 * streak and withdrawn cards.
 */
#include "player_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/deprecated_cards.h"
#include "sdk/user/persistent_data.h"

namespace {

TEST(Profile, ADamagedDocumentChangesNothingAndStillEndsItsRequest) {
  StartedGame game(Established);
  User& user = game.User();
  Raised updates(user.UserDataReceivedEvent), wallet(user.Currency().ResourcesChangedEvent);
  // Among the damage are values of the wrong kind, an owned card without its amount, a chest slot
  // that is not a number and two chests that share one ItemInstanceId.
  for (const char* damage : {
           R"({"cards": null})",
           R"({"cards": [{"card": "c910001", "level": 1}]})",
           R"({"cards": [7]})",
           R"({"decks": "none"})",
           R"({"decks": [{"cards": []}]})",
           R"({"decks": [{"id": 1, "cards": 3}]})",
           R"({"currentDeck": "first"})",
           R"({"currencies": null})",
           R"({"currencies": {"CM": "much"}})",
           R"({"titleInfo": null})",
           R"({"titleInfo": {"Created": "once"}})",
           R"({"purchases": {"dailyFree": 2.5}})",
           R"({"sessionCount": null})",
           R"({"chestSlots": {"timedChest": {"size": 1, "chests": {"a": {}}}}})",
           R"({"chestSlots": {"statChest": {"size": 1, "chests": {"1": {"ItemId": "score"}}}}})",
           R"({"chestSlots": {"timedChest": {"size": 2, "chests": {"1": {"ItemInstanceId": "x"},
                                                                    "2": {"ItemInstanceId": "x"}}}}})",
       }) {
    SCOPED_TRACE(damage);
    // The rest of the document is valid and differs from what the player has. Had any of it been
    // applied before the damage was found, the rating would be 999 or the coins 1, instead of 130
    // and 500.
    Value document = DocumentWith(game, R"({"skillRating": 999, "currencies": {"CM": 1}})");
    game.Await(user.SetNewUserDataReceived(base::MergeDictionary(document, Json(damage))));
    EXPECT_THAT(game.TakeErrors(), Contains("Failed to update profile data!").Times(1));
    EXPECT_EQ(user.SkillRating(), 130);
    EXPECT_EQ(Coins(game), 500);
    EXPECT_EQ(user.ChestCollection().TimedChests().Count(), 2u);
    EXPECT_EQ(user.CardCollection().CollectedCards().Count(), 24u);
  }
  // Neither count can be negative, so a sum of 0 means that neither event was raised.
  EXPECT_EQ(updates.Take() + wallet.Take(), 0);
}

// Whatever stands under one key, the document is taken whole or not at all.
TEST(Profile, SurvivesAnyKeyOfTheWrongKind) {
  StartedGame game(Established);
  Value good = FetchDocument(game);
  for (const auto& [key, ignored] : good.Entries()) {
    for (const char* wrong : {"null", "\"text\"", "-1e300", "[null, {}]", R"({"1": null, "chests": [3]})"}) {
      // Back to the good document each time, as one that was taken leaves other values behind.
      ASSERT_TRUE(game.User().UpdateData(UserProfileState(good.Clone())));
      Value document = good.Clone();
      document.Set(key, Json(wrong));
      // A mark in a healthy field: experience goes from 460 to 461 if the document is taken. When
      // experience is itself the broken key, the mark goes to an unused one, so as not to
      // overwrite the wrong value.
      document.Set(key == "experience" ? "unused" : "experience", 461);
      bool taken = game.User().UpdateData(UserProfileState(document));
      // Both ways are checked: a refused document must leave 460, and a taken one must have
      // changed it.
      EXPECT_EQ(game.User().Experience() != 460, taken) << key << ": " << wrong;
    }
  }
  game.User().UpdateData(UserProfileState(good));
  game.TakeErrors();
}

TEST(Profile, ReadsTheLooseFormsThatABackendMaySend) {
  StartedGame game(Established);
  User& user = game.User();
  ASSERT_TRUE(user.UpdateData(UserProfileState(DocumentWith(game, R"({
    "cards": [{"card": "c910001", "level": "2", "amount": 4}, {"card": "c910001", "level": 5, "amount": 0},
              {"card": "c910005", "level": 5, "amount": 0}],
    "decks": [{"id": 9, "cards": []}, {"id": 9, "cards": ["c910001", "", null, 7, "c910040", "c910005"]}],
    "currentDeck": "2", "experienceLevel": 0, "currencies": {"XX": 9, "LG": "12"}, "purchases": {"a": 3, "b": "4"},
    "aliasInfo": {"alias": {"DisplayName": " Sam "}, "changesCount": 1, "lastChange": 5},
    "lastMatchInfo": {"matchId": "m1", "finishedAt": 0}})"))));
  // The second entry for c910001 is reported and the first one stays, hence level 2 below. The
  // unknown c910040 is reported as well, while the empty name, the null and the 7 become empty
  // slots without an error.
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Duplicated definition of [c910001] in owned cards data",
                                             "Couldn't find card status of card [c910040]"));
  // currentDeck "2" counts from one and picks the second deck, although both decks have the id 9.
  // Unusable entries keep their place, so c910005 remains the sixth.
  EXPECT_EQ(user.CurrentDeck().ToString(), "c910001[2],,,,,c910005[5]");
  // Empty slots count in the average: levels 2 and 5 over six slots give 7 / 6, cut to 1. A deck
  // with no cards at all gives 0.
  EXPECT_EQ(user.CurrentDeck().GetAverageCardsLevel(), 1);
  EXPECT_EQ(user.CurrentDeck().GetCardSlot(""), -1);
  EXPECT_EQ(user.GetDeck(0)->GetAverageCardsLevel(), 0);
  EXPECT_EQ(user.ExperienceLevel(), 1);
  // The new currencies replace the old entry as a whole, so CM is no longer in the document and
  // reads 0. The unknown XX is dropped and the text "12" becomes a number.
  EXPECT_EQ(user.Currency().SerializedSortedResources(), R"({"CM":0,"LG":12})");
  // Three limits in one number: 3 * 10 for a, 4 for b read from a text, and 0 for c, which the
  // document doesn't have.
  EXPECT_EQ(user.GetPurchasesLimit("a") * 10 + user.GetPurchasesLimit("b") + user.GetPurchasesLimit("c"), 34);
  EXPECT_EQ(user.Alias(), "Sam");
  EXPECT_FALSE(user.InfoAlias().canChange);
  EXPECT_TRUE(user.LastMatchInfo().IsUnfinishedMatch());
  EXPECT_EQ(user.Statistics()["matches.won"].As<int>(), 7);
}

TEST(Profile, OfTheSnapshotsOfOneFrameOnlyTheNewestCounts) {
  StartedGame game(Established);
  User& user = game.User();
  Value document = FetchDocument(game);
  // The year stands in both the time stamp and the experience, so the experience tells which
  // snapshot was taken.
  auto offer = [&](std::int32_t year) {
    Value snapshot = document.Clone();
    snapshot.Set("generatedAt", fmt::format("{}-01-01T00:00:00Z", year));
    snapshot.Set("experience", year);
    return user.SetNewUserDataReceived(snapshot);
  };
  Raised updates(user.UserDataReceivedEvent);

  // All four are offered before the game runs on. 2030 and 2032 wait; 2031 and 2020 are older than
  // the newest one waiting, so they end at once.
  Task<> first = offer(2030), newest = offer(2032), between = offer(2031), stale = offer(2020);
  EXPECT_TRUE(between.Done() && stale.Done());
  EXPECT_FALSE(first.Done() || newest.Done());
  game.Await(first);
  // The waiting requests end together, with one update that carries 2032.
  EXPECT_TRUE(newest.Done());
  EXPECT_EQ(user.Experience(), 2032);
  EXPECT_EQ(updates.Take(), 1);

  game.Await(offer(2021));  // alone, also an old one is taken
  EXPECT_EQ(user.Experience(), 2021);

  game->TutorialManager()->SetOfflineFTUEMode(true);
  // In this mode an offered snapshot is turned away at once, without waiting for a frame.
  EXPECT_TRUE(offer(2040).Done());
  EXPECT_FALSE(user.CanUpdate());
}

TEST(Profile, AListenerThatFailsHoldsUpNeitherTheProfileNorTheRequest) {
  StartedGame game(Established);
  User& user = game.User();
  // Both listeners throw. The second error in the list proves that the failure of the first didn't
  // keep the next event from being raised.
  auto wallet = user.Currency().ResourcesChangedEvent.Add([] { throw std::runtime_error("a broken screen"); });
  auto screen = user.UserDataReceivedEvent.Add([] { throw std::runtime_error("another one"); });
  game.Await(user.SetNewUserDataReceived(DocumentWith(game, R"({"currentDeck": 3, "purchases": {"a": 1}})")));
  EXPECT_THAT(game.TakeErrors(),
              ElementsAre("Error while generating Resource objects", "Error while notifying user update"));
  // The document counts decks from one, the client from zero: 3 becomes index 2.
  EXPECT_EQ(user.CurrentDeckIndex(), 2);
  EXPECT_EQ(user.GetPurchasesLimit("a"), 1);
}

TEST(Profile, OneRequestForItRunsAtATime) {
  StartedGame game;
  Raised updates(game.User().UserDataReceivedEvent);
  auto running = game.User().RequestPlayerProfile(false);
  // The result is read without awaiting: while the first request is under way, a second one is
  // refused on the spot.
  EXPECT_FALSE(game.User().RequestPlayerProfile(true).Result());
  EXPECT_TRUE(game.Await(running));
  // Asked with false, the profile arrives without raising the event.
  EXPECT_EQ(updates.Take(), 0);
  // One request is lost, so this call fails, but the repeat within the next second gets through
  // and raises the event once.
  Lose(game, "ExecuteScript", 1);
  EXPECT_FALSE(game.Await(game.User().RequestPlayerProfile(true)));
  EXPECT_EQ(game.TakeErrors().size(), 1u);
  game.Run(1000);
  EXPECT_EQ(updates.Take(), 1) << "a lost one is asked for again";
}

TEST(Profile, FindsOwnedCardsByTagAndLevel) {
  StartedGame game(Established);
  const CardCollection& cards = game.User().CardCollection();
  auto names = [](const CardTemplates& found) {
    std::string text;
    for (const CardTemplate* card : found) text += card->ToString() + " ";
    return text;
  };
  EXPECT_EQ(cards.GetOwnedCardTemplate().size(), 24u);
  // One of the tags is enough: c910007 is found here at level 1 but is absent from the speedster
  // search for level 1 below. The number after the underscore is the level.
  EXPECT_EQ(names(cards.GetOwnedCardTemplateByTag({"twins", "speedster"})), "c910007_1 c910011_1 c910016_2 c910023_1 ");
  EXPECT_EQ(names(cards.GetOwnedCardTemplateByTagLevel({"speedster"}, 1)), "c910011_1 ");
  EXPECT_EQ(names(cards.GetOwnedCardTemplateByTagMinLevel({"speedster"}, 2)), "c910016_2 ");
  EXPECT_EQ(names(cards.GetOwnedCardTemplateByTagMaxLevel({"speedster"}, 1)), "c910011_1 ");
  EXPECT_EQ(names(cards.GetOwnedCardTemplateByTag({})), "");
}

TEST(Profile, AnUpgradeIsReportedOnlyWhenItHappens) {
  using enum UpgradeCardResult::UpgradeRequestResult;
  StartedGame game(Established);
  // Attached to the running game, so events sent during its start are not in the list.
  Reports reports(game);
  auto upgrade = [&](const char* card) { return game.Await(game.User().CardCollection().UpgradeCardAsync(card)); };
  EXPECT_EQ(upgrade("c910040").responseDetails, NotFound);
  EXPECT_EQ(upgrade("c910015").responseDetails, Forbidden);  // at its highest level
  EXPECT_FALSE(upgrade("c910001").success);                  // too few copies
  game.TakeErrors();
  EXPECT_THAT(reports.Take(), ElementsAre());

  EXPECT_EQ(upgrade("c910009").toLevel, 3);
  // The copies spent on the upgrade are gone and 2 are left.
  EXPECT_EQ(game.User().CardCollection().GetCardStatus("c910009")->repetitions, 2);
  EXPECT_THAT(reports.Take(), ElementsAre(HasSubstr(R"("level_before":2,"level_after":3)")));
}

TEST(Profile, AStreakChangesTheRatingToBeMatchedBy) {
  StartedGame game(Established);
  // A copy, so that taking away its parameters below leaves the game data as they are.
  MatchSetup setup = *game->GameData()->matches.GetMatchSetup("ladderOnline");
  auto rating = [&](const char* streak) {
    // Built from the server's document each time, so the streaks of earlier calls don't add up.
    game.User().UpdateData(UserProfileState(DocumentWith(game, streak)));
    return game.User().CalculateStreakSkillRating(setup);
  };
  EXPECT_EQ(rating(R"({"streak": {}})"), 130);
  EXPECT_GT(rating(R"({"streak": {"win": 9}})"), 130);
  EXPECT_LT(rating(R"({"streak": {"lose": 9}})"), 130);
  setup.matchmakingParameters = nullptr;
  // Without matchmaking parameters the same losing streak leaves the rating at 130.
  EXPECT_EQ(rating(R"({"streak": {"lose": 9}})"), 130);
}

TEST(Profile, APlayerWithAWithdrawnCardGetsPastTheStart) {
  StartedGame game({.start = false});
  game.EditData("gamedata/cards.json", [](Value& tables) {
    // The table is either a list itself or an object that keeps its list under rows; both forms
    // are handled.
    const Value& cards = tables["cards"].IsList() ? tables["cards"] : tables["cards"]["rows"];
    Value(cards.Items().front()).Set("deprecated", true);
  });
  game.Launch();
  // The instance is tested first, so the core is not asked about its state before there is one.
  game.RunUntil([&] { return Core::Instance() && game->CoreInitFinished(); });
  EXPECT_THAT(game.TakeLog(), HasSubstr("Card found that needs to be deprecated: c910001"));
}

TEST(DeprecatedCardNotification, IsKnownByItsCardsAndNeedsAllThreeLists) {
  Value entry = Json(R"({"_id": "7", "payload": {
    "deprecatedCardsFound": [{"name": "a", "level": 2, "copies": 3}, {"name": "b", "level": 1, "copies": 0}],
    "rewardsGiven": [{"itemType": "currency", "itemId": "CM", "quantity": 40}],
    "deckModifications": [{"deckId": 1, "originalCard": "a", "replacementCard": "c"}]}})");
  DeprecatedCardNotification notice(entry);
  // The ID is made of the names of the withdrawn cards, a and b, and not of the entry's _id.
  EXPECT_EQ(notice.ID(), "ab");
  EXPECT_THAT(notice.Rewards(), ElementsAre(Item{"currency", "CM", 40}));
  EXPECT_EQ(notice.DeckModifications().at(0).replacementCard, "c");

  entry.Find("payload")->Erase("deckModifications");
  // The entry is the one that was accepted above, less one list, so the missing list alone causes
  // the throw. The braces matter: with round brackets the statement would declare a variable
  // called entry.
  EXPECT_THROW(DeprecatedCardNotification{entry}, std::runtime_error);
}

}  // namespace
