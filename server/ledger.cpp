/*
 * Changes currencies, card copies, experience and rating, and expands bundles, chests, rarities
 * and drop tables into such gains. The expansion is recursive: it follows the rows of the game's
 * tables down to currencies, cards and chests in slots, and collects these as the items that the
 * caller gets back. An amount out of range throws, whereas a player who lacks what he must pay is
 * refused.
 */
#include "server/ledger.h"

#include "server/chests.h"
#include "server/mail.h"
#include "server/refusal.h"

namespace server {
namespace {

constexpr int DeepestBundle = 8;

void CheckQuantity(std::int64_t quantity) {
  if (quantity < 0 || quantity > MostAmount) throw std::out_of_range(fmt::format("A quantity of {}", quantity));
}

// The first copy of a new card goes into owning it, so 5 copies leave an amount of 4. At least one
// copy is needed here; Give returns before this when the quantity is 0.
void AddCopies(Player& player, const std::string& name, std::int64_t copies) {
  if (Value owned = player.Card(name); !owned.IsNone()) return Increase(owned, "amount", copies);
  std::int32_t level = player.tables.cardData.Data().GetValue(name).MinDefinedLevel();
  player.List("cards").Add(Value::Map({{"card", name}, {"level", level}, {"amount", copies - 1}}));
  Badge(player.world, player.id, "ADD_CARD", Value::Map({{"card", name}}));
}

// Gives 0 to sides - 1. There must be at least one side, which both callers ensure by throwing
// when there is nothing to choose from.
std::int64_t Roll(Player& player, std::int64_t sides) {
  return std::uniform_int_distribution<std::int64_t>(0, sides - 1)(player.world.dice);
}

// Where the player's stadium has no card of a rarity that a bundle promises, those of the first that has one serve.
std::vector<const SDK::CardGameData*> CardsWithinReach(const Player& player, std::string_view rarity) {
  std::vector<const SDK::CardGameData*> cards;
  for (const SDK::CardGameData& card : player.tables.cardData.Data()) {
    if (card.rarityId == rarity && !card.deprecated) cards.push_back(&card);
  }
  // Must come before the search for the lowest stadium, which needs at least one card.
  if (cards.empty()) throw std::runtime_error(fmt::format("There is no card of the rarity {}", rarity));
  // The reach is the player's stadium or the lowest one with such a card, whichever is higher. If
  // the rarity starts at stadium 4, a player in 2 draws from the cards of 4, and one in 5 from
  // those of 4 and 5.
  std::int32_t reach =
      std::max(player.Stadium().index, std::ranges::min(cards, {}, &SDK::CardGameData::stadium)->stadium);
  std::erase_if(cards, [&](const SDK::CardGameData* card) { return card->stadium > reach; });
  return cards;
}

// Draws a row in proportion to its weight by subtracting weights until the number falls within a
// row. With weights 5, 3 and 2 a roll of 6 passes the first row, leaves 1 and takes the second. An
// unknown table throws just as an empty one does.
const auto& DrawFromTable(Player& player, std::string_view id) {
  const auto* table = player.tables.dropTables.GetDropTable(id);
  std::int64_t weights = 0;
  if (table) {
    for (const auto& row : *table) weights += row.weight;
  }
  if (weights <= 0) throw std::runtime_error(fmt::format("There is nothing to draw from the table {}", id));
  auto row = table->begin();
  for (std::int64_t drawn = Roll(player, weights); drawn >= row->weight; ++row) drawn -= row->weight;
  return *row;
}

// Gives whatever a row of a bundle may name, and notes what comes of it.
class Giving {
 public:
  explicit Giving(Player& player) : m_player(player) {}

  void Give(std::string_view type, const std::string& id, std::int64_t quantity, std::int32_t stadium, int depth) {
    CheckQuantity(quantity);
    if (quantity == 0) return;
    if (type == "currency") {
      Increase(m_player.Section("currencies"), id, quantity);
      Note(type, id, quantity);
    } else if (type == "card") {
      AddCopies(m_player, id, quantity);
      Note(type, id, quantity);
    } else {
      // Such things are given one by one, because each may draw anew or find the last free slot
      // taken.
      for (std::int64_t i = 0; i < quantity; ++i) GiveOne(type, id, stadium, depth);
    }
  }

  // A chest holds only the rows that are made for its stadium, as its picture tells.
  void OpenChest(const std::string& id, std::int32_t stadium, int depth) {
    const SDK::ChestDefinition& chest = DefinitionOfChest(m_player, id);
    for (const auto& row : Bundle(chest.bundle, depth).GetByStadium(stadium)) {
      Give(row.itemType, row.itemId, row.quantity, stadium, depth + 1);
    }
  }

  Items items;

 private:
  void GiveOne(std::string_view type, const std::string& id, std::int32_t stadium, int depth) {
    if (type == "chest") {
      // Without a free slot the contents are given instead, and the items then name these and not
      // the chest.
      if (!PutIntoFreeSlot(m_player, id)) return OpenChest(id, stadium, depth);
      Note(type, id, 1);
    } else if (type == "bundle") {
      for (const auto& row : Bundle(id, depth).bundleContent) {
        // A row without a stadium counts for whichever one the bundle is opened in.
        if (row.stadium.value_or(stadium) == stadium) Give(row.itemType, row.itemId, row.quantity, stadium, depth + 1);
      }
    } else if (type == "rarity") {
      std::vector<const SDK::CardGameData*> cards = CardsWithinReach(m_player, id);
      Give("card", cards[static_cast<std::size_t>(Roll(m_player, std::ssize(cards)))]->name, 1, stadium, depth);
    } else if (type == "table") {
      const auto& drawn = DrawFromTable(m_player, id);
      Give(drawn.itemType, drawn.itemId, 1, stadium, depth);
    } else {
      throw std::runtime_error(fmt::format("Nobody knows how to give a {}", type));
    }
  }

  const SDK::BundleDefinition& Bundle(const std::string& id, int depth) const {
    const SDK::BundleDefinition* bundle = m_player.tables.bundleContentData.GetById(id);
    if (!bundle) throw std::runtime_error(fmt::format("There is no bundle {}", id));
    // The depth grows with each row of a bundle or chest, starting at 0. This ends the recursion
    // when bundles contain each other: depth 8 still opens, 9 throws.
    if (depth > DeepestBundle) throw std::runtime_error(fmt::format("The bundle {} lies too deep", id));
    return *bundle;
  }

  void Note(std::string_view type, const std::string& id, std::int64_t quantity) {
    items.push_back({std::string(type), id, static_cast<std::int32_t>(quantity)});
  }

  Player& m_player;
};

void BadgeForRise(Player& player, const std::string& type, std::int64_t previous, std::int64_t current) {
  if (current <= previous) return;
  Badge(player.world, player.id, type, Value::Map({{"current", current}, {"previous", previous}}));
}

}  // namespace

std::int64_t Balance(const Player& player, std::string_view currency) {
  return Number(player.document["currencies"][currency]);
}

// A negative amount passes the comparison with the balance but throws in the check after it, so a
// payment cannot raise a balance.
void Pay(Player& player, std::string_view currency, std::int64_t amount) {
  if (Balance(player, currency) < amount) Refuse(Code::INSUFFICIENT_FUNDS, "Insufficient funds");
  CheckQuantity(amount);
  if (amount > 0) Increase(player.Section("currencies"), currency, -amount);
}

Items Give(Player& player, std::string_view type, const std::string& id, std::int64_t quantity) {
  Giving giving(player);
  giving.Give(type, id, quantity, player.Stadium().index, 0);
  return giving.items;
}

Items OpenBundle(Player& player, const std::string& bundle) { return Give(player, "bundle", bundle, 1); }

// Opens the chest for the given stadium, which need not be the one the player is in now.
Items OpenChest(Player& player, const std::string& chest, std::int32_t stadium) {
  Giving giving(player);
  giving.OpenChest(chest, stadium, 0);
  return giving.items;
}

// The amount leaves out the copy that makes him own the card, so taking the whole amount leaves
// him the card with 0 spare ones.
void TakeCopies(Player& player, std::string_view card, std::int64_t copies) {
  CheckQuantity(copies);
  Value owned = player.Card(card);
  if (owned.IsNone() || Number(owned["amount"]) < copies) Refuse(Code::NOT_ACCEPTABLE, "Not enough copies of the card");
  Increase(owned, "amount", -copies);
}

// The level follows from the total experience and never falls. A gain that passes several levels
// at once gives one badge, with the level before and the level reached.
void AddExperience(Player& player, std::int64_t amount) {
  CheckQuantity(amount);
  Increase(player.document, "experience", amount);
  std::int64_t previous = Number(player.document["experienceLevel"]);
  const auto* reached =
      player.tables.user.GetHighestLevel(static_cast<std::int32_t>(Number(player.document["experience"])));
  if (!reached || reached->level <= previous) return;
  player.document.Set("experienceLevel", reached->level);
  BadgeForRise(player, "PLAYER_LEVEL_UP", previous, reached->level);
}

// The badges come first, as they compare with the values that the last two lines replace. A
// stadium counts as unlocked against the best rating so far: with a best of 1000, going from 900
// to 950 gives a badge for the rise but none for a stadium.
void SetRating(Player& player, std::int64_t rating) {
  rating = std::clamp<std::int64_t>(rating, 0, MostAmount);
  std::int64_t best = Number(player.document["maxSkillRating"]);
  BadgeForRise(player, "INCREASE_SKILLRATING", player.Rating(), rating);
  BadgeForRise(player, "STADIUM_UNLOCK", player.StadiumAt(best).index, player.StadiumAt(rating).index);
  player.document.Set("skillRating", rating);
  player.document.Set("maxSkillRating", std::max(best, rating));
}

// An ignored insert changes no row, which tells that the key was there before. Asking uses the key
// up, so ask only when the reward follows.
bool Once(Player& player, const std::string& key) {
  return player.world.db.Run("INSERT OR IGNORE INTO grants (player, key) VALUES (?, ?)", {player.id, key}) > 0;
}

void Append(Items& items, const Items& more) { items.insert(items.end(), more.begin(), more.end()); }

Value ToList(const Items& items) {
  Value list = Value::List();
  for (const SDK::Item& item : SDK::ItemCollection(items).ItemsWithoutDuplicates()) {
    list.Add(Value::Map({{"type", item.type}, {"id", item.id}, {"amount", item.amount}}));
  }
  return list;
}

}  // namespace server
