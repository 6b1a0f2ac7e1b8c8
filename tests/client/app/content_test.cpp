/*
 * Checks how content is fetched and let go, from a single slot to the whole shipped set. The small
 * tests run on a bare engine: they ask for assets, let a moment pass and count which callbacks
 * came, since most answers arrive in a later frame. The last two use a started client, one to see
 * which sources are tried again after a failure, the other to ask the loader for each row of the
 * game data tables.
 */
#include <gmock/gmock.h>

#include <set>

#include "client/app/content/addressable_loader.h"
#include "client/app/content/asset_loader.h"
#include "client/app/core/app_core.h"
#include "client/started_client.h"

#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

struct AssetHolder : base::Lifetime {};

// A new Load replaces the one still open, so "ball" is never reported, and "lock" is dropped with
// its slot, a temporary that dies at once. The empty address and the missing one leave a single
// "nothing" between them.
TEST(AddressableAsset, CallsBackOnlyForWhatIsStillWanted) {
  engine::Harness game;
  std::vector<std::string> arrived;
  auto note = [&](engine::Asset<Sprite> sprite) { arrived.push_back(sprite ? sprite->name : "nothing"); };
  AddressableAsset<Sprite> slot;
  slot.Load("ui/icons/ball", note);
  slot.Load("ui/icons/star", note);
  std::make_unique<AddressableAsset<Sprite>>()->Load("ui/icons/lock", note);
  game.Wait(0.1);
  slot.Load("ui/icons/star", note);  // at once
  slot.Load("", note);
  slot.Load("ui/icons/none", note);
  game.Wait(0.1);
  EXPECT_THAT(arrived, testing::ElementsAre("star", "star", "nothing"));
  EXPECT_FALSE(slot.IsValid());
}

TEST(AssetsSet, KeepsAnItemUntilItsLastHolderLetsGo) {
  engine::Harness game;
  AssetsSet set;
  AssetHolder holder;
  int calls = 0;
  auto ask = [&](const base::Lifetime& owner) {
    return set.LoadAsset<Sprite>(owner, {"ui/icons/ball"}, [&](auto) { ++calls; });
  };
  auto loader = ask(holder);
  ask(holder);
  // This owner is gone at the end of the statement, before the sprite arrives. Its callback must
  // not run, hence two calls for three requests.
  ask(AssetHolder());
  game.Wait(0.1);
  EXPECT_EQ(calls, 2);
  // Two requests by the living holder take two Unloads: the first leaves the result in place, the
  // second frees it.
  loader->Unload();
  EXPECT_TRUE(loader->GetResult());
  loader->Unload();
  EXPECT_FALSE(loader->GetResult());
}

TEST(AddressableAssetList, CompletesOnceThoughAnItemFails) {
  engine::Harness game;
  int calls = 0;
  AddressableAssetList<Sprite> list([&] { ++calls; });
  for (const char* name : {"ball", "none", "ball"}) list.AddAssetToLoad(name, "ui/icons/", ".png");
  list.StartLoad();
  // Update goes on after the list is complete, to show that completion is reported once and not in
  // every frame.
  for (int i = 0; i < 10; ++i, game.Step()) list.Update();
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(list.TryGetAsset("ball"));
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre("[Addressable Asset List] Failed to load asset none"));
}

TEST(IdAddressableCollection, HoldsWhatWasAskedForOnce) {
  engine::Harness game;
  auto load = engine::Content::Get<SpriteAddressableCollection>("collections/profileAvatar");
  game.Wait(0.1);
  SpriteAddressableCollection& avatars = *load.Result();
  base::Detach(avatars.LoadEntries({"avatar2", "clan1", "avatar2"}));
  // Index -1 and 99 lie outside the collection and are passed over. With the repeated "avatar2"
  // counted once, two assets are held. Releasing "avatar3", which was not asked for by name, adds
  // nothing to the count.
  base::Detach(avatars.LoadEntriesByIdx({-1, 0, 1, 99}));
  game.Wait(0.1);
  EXPECT_EQ(avatars.LoadedAssetsCount(), 2);
  EXPECT_EQ(avatars.ReleaseEntries({"avatar2", "avatar3"}), 1);
  EXPECT_FALSE(avatars.GetAsset("avatar2"));
  EXPECT_EQ(avatars.GetAsset(0), avatars.GetAsset("avatar1"));
}

TEST(AssetLoader, RepeatsALanguageSourceThatFailsButNoPreload) {
  for (const bool isThere : {true, false}) {
    SCOPED_TRACE(isThere);
    // A team's set is neither a picture nor a template.
    StartedClient game({.layout = fmt::format(R"(<object> <AssetLoader m_minimalBundlesLabel="minimal"
        m_optionalBundlesLabel="optional" m_languageSources="languages/en/{}" m_preloadBundlesLabel="teams"/> </object>)",
                                              isThere ? "start" : "none")});
    // The client brought a loader of its own, which has to go before the one from the test layout
    // is opened.
    Destroy(*AssetLoader::Instance());
    game.Step();
    const Task<> steps = game.Open<AssetLoader>("test").InitAssetsAsync();
    game.Wait(0.8);
    // A missing language source is still being repeated at this point, so the steps stay open. The
    // preload label, which fits no loadable kind, holds nothing up.
    EXPECT_EQ(steps.Done(), isThere);
    EXPECT_EQ(game.TakeErrors().size(), isThere ? 0 : 3);  // the layout, and two attempts
  }
}

TEST(ShippedContent, AnswersForEveryCardChestStadiumAndTeam) {
  StartedClient game;
  UnityCore& app = *UnityCore::Instance();
  ZarnAddressableLoader& loader = *ZarnAddressableLoader::Instance();
  const base::Value& data = game.GetCore().GameData()->sourceData;
  // A multiset, as several rows may name the same asset. Each callback erases exactly its own
  // entry through the iterator, which other inserts and erasures leave valid.
  std::multiset<std::string> unanswered;
  auto each = [&](const char* table, const char* key, auto ask) {
    ASSERT_FALSE(data[table].Items().empty()) << table;
    for (const base::Value& row : data[table].Items()) {
      // The entry is inserted while the callback is built, before the request is made, so an
      // answer given at once also finds it.
      const std::string id = base::TextOf(row[key]);
      (loader.*ask)(app, id, [&unanswered, open = unanswered.insert(id)](auto) { unanswered.erase(open); });
    }
  };
  each("cards", "VisualAssetID", &ZarnAddressableLoader::GetCardSprite);
  each("chests", "id", &ZarnAddressableLoader::GetChestAssets);
  each("stadiums", "id", &ZarnAddressableLoader::GetStadiumAssets);
  each("favoriteTeams", "id_team", &ZarnAddressableLoader::GetFavoriteTeamAssets);
  game.Wait(0.2);
  EXPECT_THAT(unanswered, testing::IsEmpty());

  for (const base::Value& card : data["cards"].Items()) {
    EXPECT_TRUE(app.CardAssets()->GetAsset(base::TextOf(card["VisualAssetID"])));
  }
  // Empties the list first, so that warnings found below can only come from the match scenes.
  game.TakeWarnings();
  for (const base::Value& type : data["matchTypes"].Items()) app.GetMatchScene(base::TextOf(type["id"]), "Stadium0");
  EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
