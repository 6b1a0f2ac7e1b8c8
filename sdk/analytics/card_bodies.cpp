// Cards and decks as records show them.

#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {
namespace {

// One part of a deck, with the name that goes out as its deck_type.
struct NamedSubDeck {
  std::string name;
  CardTemplates cards;
};

// Equal parts; cards that are left over belong to none.
std::vector<NamedSubDeck> SubDecksOf(const Deck& deck) {
  const CoreBuilders& builders = RunningCore().Builders();
  CardTemplates cards = deck.GetCardTemplates();
  std::vector<NamedSubDeck> parts;
  for (int count = builders.GetSubDecksInDeck(), part = 0; part < count; ++part) {
    // Whole-number division: 8 cards in 3 sub-decks give a size of 2, so the parts take cards 0-1,
    // 2-3 and 4-5, and cards 6 and 7 are dropped. A count of 0 skips the loop and so never
    // divides.
    std::ptrdiff_t size = std::ssize(cards) / count;
    parts.push_back({builders.GetSubDeckName(part), {cards.begin() + part * size, cards.begin() + (part + 1) * size}});
  }
  return parts;
}

// Throws for a null slot and for a card without a status in the user's collection. One such card
// therefore fails the whole body that is being built, instead of leaving a gap in it.
const CardStatus& StatusOfCard(const CardTemplate* card) {
  return Require(SignedInUser().CardCollection().GetCardStatus(Require(card, "card in a slot").CardName()),
                 "such card");
}

}  // namespace

Value CreateUpgradeCard(const CardTemplate& card) {
  // The cost is that of the level after the present one: a card at level 4 asks for level 5.
  // Without an entry for that level this throws.
  const UpgradeRequirement& next = Require(card.Data().rarity->upgrade.GetUpgradeCost(card.Level() + 1), "next level");
  CurrencyData::Amounts cost = next.resourceCost.GetSortedResources(LoadedGameData().currency);
  // A level that costs nothing gives none, and front() below needs at least one entry. Only the
  // first of the sorted costs becomes currency_name and currency_amt; currency_spent holds them
  // all.
  if (cost.empty()) return {};
  return Value::Map({{"upgrade_type", LowerName(UpgradeType::Level)},
                     {"card_id", card.CardName()},
                     {"character_level", card.Level()},
                     {"currency_name", cost.front().first},
                     {"currency_amt", cost.front().second},
                     {"currency_before", CurrencyMap()},
                     {"currency_spent", ToDictionary(cost)}});
}

Value CreateCardsBody() {
  // Without a user the result is none, while a user without cards gives an empty list.
  if (!User::GetInstance()) return {};
  Value list = Value::List();
  for (const CardStatus& card : SignedInUser().CardCollection().CollectedCards()) {
    // The list's size before the card is added gives the number, so the second card has the keys
    // card_id2, card_level2 and card_shards2 in a map of its own.
    std::string number = std::to_string(list.Items().size() + 1);
    list.Add(Value::Map({{"card_id" + number, card.name},
                         {"card_level" + number, card.level},
                         {"card_shards" + number, card.repetitions}}));
  }
  return list;
}

Value FormatCardTemplateList(const CardTemplates& cards) {
  Value list = Value::List();
  for (const CardTemplate* card : cards) {
    const CardStatus& status = StatusOfCard(card);
    // The check for a next cost stands first, so a card without a further upgrade counts as not
    // ready and its rarity is not asked. Readiness goes by the level in the collection, while the
    // level sent is that of the template.
    bool ready =
        card->NextUpgradeCost() && card->Data().rarity->upgrade.IsReadyToUpgrade(status.level, status.repetitions);
    list.Add(Value::Map({{"id", card->CardName()},
                         {"level", card->Level()},
                         {"shards", status.repetitions},
                         {"ready_to_upgrade", ready ? 1 : 0}}));
  }
  return list;
}

Value CreateMatchDeckBody() {
  Value decks = Value::Map();
  AddDeckToDict(decks, SignedInUser().CurrentDeck());
  return decks;
}

Value CreateAllDecksBody() {
  Value decks = Value::Map();
  for (const Deck& deck : SignedInUser().Decks()) AddDeckToDict(decks, deck);
  return decks;
}

// Numbers continue from the entries that the map already has, so several decks can share it: with
// three sub-decks each, the second deck begins at deck_4. The map must hold nothing but decks, or
// the numbers shift.
void AddDeckToDict(Value& decks, const Deck& deck) {
  for (const NamedSubDeck& part : SubDecksOf(deck)) {
    Value body = Value::Map();
    // Positions start again at 1 in each sub-deck; they are not positions in the whole deck.
    std::int32_t position = 0;
    for (const CardTemplate* card : part.cards) {
      const CardStatus& status = StatusOfCard(card);
      std::string number = std::to_string(++position);
      body.Set("card_" + number, card->CardName());
      body.Set("level_" + number, card->Level());
      body.Set("shards_" + number, status.repetitions);
      body.Set("deck_pos_" + number, position);
    }
    body.Set("deck_type", part.name);
    decks.Set(fmt::format("deck_{}", decks.Entries().size() + 1), body);
  }
}

void AddDeckToDictDive(Value& decks, const Deck& deck) {
  // Here decks must be a list, since the parts are appended without a number, whereas
  // AddDeckToDict needs a map.
  for (const NamedSubDeck& part : SubDecksOf(deck)) {
    decks.Add(Value::Map({{"deck_type", part.name}, {"cards", FormatCardTemplateList(part.cards)}}));
  }
}

}  // namespace Kalvon::SDK::Analytics
