#pragma once
// What a bundle, a chest or a store item holds, as screens show it: how many of each thing for sure, and how many more
// perhaps. It is a preview; the server decides what is given.

#include <map>
#include <memory>
#include <set>

#include "client/app/menu/drop_tally.h"
#include "sdk/gamedata/bundles.h"

namespace Kalvon::SDK {
class CardTemplate;
class CoreStoreItem;
struct GameData;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

struct ZarnBundleContent;
using BundleContentPtr = std::shared_ptr<const ZarnBundleContent>;

struct ZarnBundleContent {
  std::string bundleId;  // of a chest: its id and the stadium's index, "gold3"
  GameItemDictionary<std::string> cardRarity, currency;
  GameItemDictionary<const SDK::CardTemplate*> cards;
  GameItemDictionary<std::string> internalBundlesDrop;
  std::map<std::string, BundleContentPtr> internalBundles;  // those that are sure; the tallies above include them
  SDK::BundleContents bundleContentDefinitions;             // what it was built from
  bool followsStadium = false;                              // it holds a chest, whose content is the player's stadium's

  DropInfo AllCardsRarityDropInfo() const;
  int GuaranteedCards() const;  // those that are named, not those of a rarity
  bool IsEmpty() const { return cards.Count() + currency.Count() + cardRarity.Count() == 0; }
};

// A content is null, with an error in the log, for what the game data does not know.
class BundleUtils {
 public:
  static BundleUtils& Instance();  // an exception without game data
  explicit BundleUtils(const SDK::GameData& data);

  BundleContentPtr GetBundleContent(const std::string& id);  // a stadium's index may follow a bundle's or chest's id
  BundleContentPtr GetBundleContent(const SDK::CoreStoreItem& item);
  BundleContentPtr GetBundleContent(const std::string& bundleId, const SDK::BundleContents& lines);  // built anew
  BundleContentPtr GetChestBundleContent(const std::string& chestId, int stadium);
  BundleContentPtr GetChestOrBundleContent(const std::string& itemId);  // a chest's in the player's stadium

  // Also with a stadium's index behind it.
  std::optional<std::string> TryConvertBundleIdToChestId(std::string_view bundleId) const;
  std::string GetBundleIdFromChestId(std::string_view chestId) const;  // empty for an unknown chest
  // The key is a bundle's id and a stadium's index; only the lines made for that stadium, equal ones summed.
  const SDK::BundleContents* GetBundleFromDictionary(const std::string& key) const;
  static std::vector<std::string> GroupByRarity(const std::vector<const SDK::CardTemplate*>& cards);

 private:
  BundleContentPtr Remember(const std::string& key, const SDK::BundleContents& lines);
  std::optional<SDK::BundleContents> LinesOf(const std::string& id) const;
  void AddLine(ZarnBundleContent& content, const SDK::BundleContentDefinition& line);
  void AddDropTable(ZarnBundleContent& content, const std::string& tableId, int quantity);

  const SDK::GameData& m_data;
  int m_stadiumCount;
  std::map<std::string, SDK::BundleContents> m_stadiumBundleList;
  std::map<std::string, std::string, std::less<>> m_chestOfBundle;
  std::map<std::string, BundleContentPtr> m_cacheBundles;  // bundles and chests alike
  std::set<std::string> m_underConstruction;
};

}  // namespace Kalvon::ZarnVorda
