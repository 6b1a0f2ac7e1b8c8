/*
 * Works out what a bundle, chest or store item can give, split into sure and possible drops. A
 * lookup goes to the cache first, then finds the lines of the bundle and builds the content
 * through Remember, AddLine and AddDropTable. Lines that name other bundles lead back into the
 * lookup, so building is recursive and guarded against circles. Content that depends on the
 * player's current stadium is rebuilt at each request instead of being cached.
 */
#include "client/screens/store/bundle_contents.h"

#include "client/screens/store/per_game_data.h"
#include "client/screens/store/store_items.h"
#include "game/match/kalvon_game_builders.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// In percent of a table's whole weight. A weight of 1 in 200000 is 0.0005 percent and is passed
// over; 1 in 50000 is 0.002 and stays.
constexpr float kMinDropTableWeightPercent = 0.001f;

// The key of a bundle or chest in one stadium: "starter" and 1 give "starter1". LinesOf takes such
// ids apart again.
std::string WithStadium(std::string_view id, int stadium) { return fmt::format("{}{}", id, stadium); }

// Null for an unknown id, which callers have to check.
const SDK::CardTemplate* BundledCard(const std::string& id) {
  const SDK::CardTemplate* card = SDK::RunningCore().CardDef()->GetCardTemplate(id);
  if (!card) Logger::LogError("A bundle names the unknown card {}", id);
  return card;
}

const std::string& RarityIdOf(const SDK::CardTemplate& card) { return card.Data().rarity->id; }

}  // namespace

DropInfo ZarnBundleContent::AllCardsRarityDropInfo() const {
  DropInfo sum;
  for (const auto& [rarity, drop] : cardRarity) sum = {sum.min + drop.min, sum.maybe + drop.maybe};
  return sum;
}

// Counts the sure part alone; cards that merely may drop are left out.
int ZarnBundleContent::GuaranteedCards() const {
  int sum = 0;
  for (const auto& [card, drop] : cards) sum += drop.min;
  return sum;
}

BundleUtils& BundleUtils::Instance() { return PerGameData<BundleUtils>(); }

// Chests take two passes, because building a chest's content asks m_chestOfBundle about inner
// bundles, and these may belong to chests later in the list. The second pass adds the keys with a
// stadium without replacing a plain id that looks the same, and builds every chest for every
// stadium in advance.
BundleUtils::BundleUtils(const SDK::GameData& data)
    : m_data(data), m_stadiumCount(static_cast<int>(data.stadium.Stadiums().size())) {
  for (int stadium = 0; stadium < m_stadiumCount; ++stadium) {
    for (const SDK::BundleDefinition& bundle : data.bundleContentData.bundleContents) {
      m_stadiumBundleList.try_emplace(WithStadium(bundle.id, stadium), bundle.GetGroupByTypeStadium(stadium));
    }
  }

  const std::vector<SDK::ChestDefinition>& chests = data.chestGameData.Chests();
  // If two chests share a bundle, the later one wins.
  for (const SDK::ChestDefinition& chest : chests) m_chestOfBundle[chest.bundle] = chest.id;
  for (int stadium = 0; stadium < m_stadiumCount; ++stadium) {
    for (const SDK::ChestDefinition& chest : chests) {
      m_chestOfBundle.try_emplace(WithStadium(chest.bundle, stadium), m_chestOfBundle[chest.bundle]);
      GetChestBundleContent(chest.id, stadium);
    }
  }
}

// ---- Looking up

BundleContentPtr BundleUtils::GetBundleContent(const std::string& id) {
  if (auto known = m_cacheBundles.find(id); known != m_cacheBundles.end()) return known->second;
  if (const std::optional<SDK::BundleContents> lines = LinesOf(id)) return Remember(id, *lines);
  Logger::LogError("bundle {} not found", id);
  return nullptr;
}

// The id as it stands goes first, so a bundle whose own name ends in a digit is not taken for a
// stadium's variant. Otherwise the ending is tried as a stadium: "starter1" becomes "starter" in
// stadium 1. With 13 stadiums "starter12" is first tried as "starter1" in stadium 2, and as
// "starter" in stadium 12 if there is no such bundle.
std::optional<SDK::BundleContents> BundleUtils::LinesOf(const std::string& id) const {
  const SDK::BundleContentData& bundles = m_data.bundleContentData;
  if (const SDK::BundleDefinition* bundle = bundles.GetById(id)) return bundle->bundleContent;
  for (int stadium = 0; stadium < m_stadiumCount; ++stadium) {
    const std::string suffix = std::to_string(stadium);
    if (!id.ends_with(suffix)) continue;
    // Only a bundle of exactly that id: the game data would read "starter10" as stadium 1 of "starter" too.
    const std::string shortened = id.substr(0, id.size() - suffix.size());
    if (bundles.GetById(shortened)) return bundles.GetContentById(shortened, stadium);
  }
  return std::nullopt;
}

// Bundles go by their id, and a card becomes a content with just itself, which is empty for an
// unknown card. Anything else tries its id with the current stadium, then the bundle of the chest
// with that id, and takes the first that is not empty. The plain id comes last.
BundleContentPtr BundleUtils::GetBundleContent(const SDK::CoreStoreItem& item) {
  const std::string& id = item.ItemId();
  if (item.CatalogItem().itemClass == StoreUtilities::kBundleClass) return GetBundleContent(id);
  if (item.CatalogItem().itemClass == StoreUtilities::kCardClass) {
    auto content = std::make_shared<ZarnBundleContent>();
    content->bundleId = id;
    if (const SDK::CardTemplate* card = BundledCard(id)) content->cards.ParseDrop(card, 1, false);
    return content;
  }
  for (const std::string& key :
       {WithStadium(id, SDK::SignedInUser().CurrentStadiumIndex()), GetBundleIdFromChestId(id)}) {
    // The key is empty when the item is no chest.
    BundleContentPtr content = key.empty() ? nullptr : GetBundleContent(key);
    if (content && !content->IsEmpty()) return content;
  }
  return GetBundleContent(id);
}

// Null, without a log entry, when the chest has no lines for this stadium. The key holds the
// stadium, so the contents of one chest in two stadiums do not replace each other.
BundleContentPtr BundleUtils::GetChestBundleContent(const std::string& chestId, int stadium) {
  const std::string key = WithStadium(chestId, stadium);
  if (auto known = m_cacheBundles.find(key); known != m_cacheBundles.end()) return known->second;
  const std::optional<SDK::BundleContents> lines = m_data.chestGameData.GetBundleContentDefinition(chestId, stadium);
  return lines ? Remember(key, *lines) : nullptr;
}

// An id that is itself a chest wins over the chest that a bundle of this id belongs to.
BundleContentPtr BundleUtils::GetChestOrBundleContent(const std::string& itemId) {
  std::optional<std::string> chestId = TryConvertBundleIdToChestId(itemId);
  if (m_data.chestGameData.GetById(itemId)) chestId = itemId;
  return chestId ? GetChestBundleContent(*chestId, SDK::SignedInUser().CurrentStadiumIndex())
                 : GetBundleContent(itemId);
}

std::optional<std::string> BundleUtils::TryConvertBundleIdToChestId(std::string_view bundleId) const {
  auto found = m_chestOfBundle.find(bundleId);
  return found == m_chestOfBundle.end() ? std::nullopt : std::optional(found->second);
}

std::string BundleUtils::GetBundleIdFromChestId(std::string_view chestId) const {
  const SDK::ChestDefinition* chest = m_data.chestGameData.GetById(chestId);
  return chest ? chest->bundle : "";
}

const SDK::BundleContents* BundleUtils::GetBundleFromDictionary(const std::string& key) const {
  auto found = m_stadiumBundleList.find(key);
  return found == m_stadiumBundleList.end() ? nullptr : &found->second;
}

// Each rarity once, in the order of its first card: cards of the rarities x, y, x give x, y. No
// card may be null.
std::vector<std::string> BundleUtils::GroupByRarity(const std::vector<const SDK::CardTemplate*>& cards) {
  std::vector<std::string> rarities;
  for (const SDK::CardTemplate* card : cards) {
    if (!std::ranges::count(rarities, RarityIdOf(*card))) rarities.push_back(RarityIdOf(*card));
  }
  return rarities;
}

// ---- Building

BundleContentPtr BundleUtils::Remember(const std::string& key, const SDK::BundleContents& lines) {
  // A key that is already in the set is being built further up the call chain. Returning null ends
  // the circle, and the outer bundle goes on without that part.
  if (!m_underConstruction.insert(key).second) {
    Logger::LogError("bundle {} contains itself", key);
    return nullptr;
  }
  // Takes the key out on every way out of the function, also by an exception; a key left behind
  // would make later requests look like a circle.
  base::OnExit built([&] { m_underConstruction.erase(key); });
  BundleContentPtr content = GetBundleContent(key, lines);
  // The content was built for the stadium the player is in now and would be wrong after he moves
  // on.
  if (!content->followsStadium) m_cacheBundles[key] = content;
  return content;
}

BundleContentPtr BundleUtils::GetBundleContent(const std::string& bundleId, const SDK::BundleContents& lines) {
  auto content = std::make_shared<ZarnBundleContent>();
  content->bundleId = bundleId;
  content->bundleContentDefinitions = lines;
  for (const SDK::BundleContentDefinition& line : lines) AddLine(*content, line);
  return content;
}

// Adds one line to the content; a type not listed here is passed over. The last argument of
// ParseDrop parts a mere chance (true) from a sure drop (false), and all lines here are sure
// except what a table gives.
void BundleUtils::AddLine(ZarnBundleContent& content, const SDK::BundleContentDefinition& line) {
  const int quantity = SDK::Saturate(line.quantity);
  if (line.itemType == "currency") {
    content.currency.ParseDrop(line.itemId, quantity, false);
  } else if (line.itemType == "rarity") {
    content.cardRarity.ParseDrop(line.itemId, quantity, false);
  } else if (line.itemType == "table") {
    AddDropTable(content, line.itemId, quantity);
  } else if (line.itemType == "bundle") {
    // Counted before the lookup, so the inner bundle is listed even if its content cannot be
    // built.
    content.internalBundlesDrop.ParseDrop(line.itemId, quantity, false);
    const BundleContentPtr inner = GetChestOrBundleContent(line.itemId);  // not the sum of all stadiums
    if (!inner) return;
    // Dependence on the stadium spreads outwards: a bundle around such a bundle must not be cached
    // either. A chest's bundle depends on it by itself, as it was looked up for the current
    // stadium.
    content.followsStadium |= inner->followsStadium || TryConvertBundleIdToChestId(line.itemId);
    content.cardRarity.SumItemFromBundle(inner->cardRarity, quantity);
    content.cards.SumItemFromBundle(inner->cards, quantity);
    content.currency.SumItemFromBundle(inner->currency, quantity);
    content.internalBundles.try_emplace(line.itemId, inner);
  } else if (line.itemType == "card") {
    const SDK::CardTemplate* card = BundledCard(line.itemId);
    if (!card) return;
    content.cards.ParseDrop(card, quantity, false);
    // A card counts under its rarity too, so the totals by rarity include cards that are named
    // outright.
    content.cardRarity.ParseDrop(RarityIdOf(*card), quantity, false);
  }
}

// A table gives one of its entries, so nothing in it is sure but the rarity of a table whose cards all share one.
void BundleUtils::AddDropTable(ZarnBundleContent& content, const std::string& tableId, int quantity) {
  const auto* table = KalvonGameBuilders::Of(SDK::RunningCore()).CustomGameData().dropTables.GetDropTable(tableId);
  if (!table) return;
  float total = 0;
  // The sum takes in the unlikely entries as well, as it is what each share is measured against.
  for (const auto& entry : *table) total += static_cast<float>(entry.weight);

  std::vector<const SDK::CardTemplate*> allCards, likelyCards;
  for (const auto& entry : *table) {
    const SDK::CardTemplate* card = entry.itemType == "card" ? BundledCard(entry.itemId) : nullptr;
    // Collected before the cut for tiny weights, because even a very unlikely card of another
    // rarity means that the rarity is not sure.
    if (card) allCards.push_back(card);
    if (static_cast<float>(entry.weight) * 100 / total < kMinDropTableWeightPercent) continue;
    if (card) {
      likelyCards.push_back(card);
      content.cards.ParseDrop(card, quantity, true);
    } else if (entry.itemType == "bundle") {
      content.internalBundlesDrop.ParseDrop(entry.itemId, quantity, true);
      const BundleContentPtr inner = GetBundleContent(entry.itemId);
      if (!inner) continue;
      content.cardRarity.SumItemFromDropTable(inner->cardRarity, quantity);
      content.cards.SumItemFromDropTable(inner->cards, quantity);
      content.currency.SumItemFromDropTable(inner->currency, quantity);
    }
  }

  // Sure only if every entry is a known card and all share one rarity. Three cards of rarity x
  // give x for certain. Two of x and a hardly possible one of y give x as a chance and leave y
  // out. An empty table has no rarity and adds nothing.
  const bool isSecure = allCards.size() == table->size() && GroupByRarity(allCards).size() == 1;
  for (const std::string& rarity : GroupByRarity(isSecure ? allCards : likelyCards)) {
    content.cardRarity.ParseDrop(rarity, quantity, !isSecure);
  }
}

}  // namespace Kalvon::ZarnVorda
