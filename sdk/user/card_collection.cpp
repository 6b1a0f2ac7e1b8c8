/*
 * Turns the card rows of a profile document into a table keyed by card name, and answers what is
 * owned by matching that table with the card definitions of the game data. The table is a shared
 * snapshot that a new profile replaces as a whole, and the look-ups read whichever one is current.
 * An upgrade checks the owned card first, sends the request and reports a success to analytics,
 * but does not touch the snapshot itself.
 */
#include "sdk/user/card_collection.h"

#include "sdk/analytics/analytics_bodies.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"

namespace Kalvon::SDK {
namespace {

// The error is logged here, where the row is still at hand, and then thrown on, so that one bad
// row stops the loading of the whole list.
CardStatus ReadCardStatus(const Value& row) {
  try {
    CardStatus card;
    base::TryGetValueFromDic<std::string>(row, "card", card.name, EOnNotFound::LogError, "NotFound");
    Read(row, "level", card.level);
    Read(row, "amount", card.repetitions);
    return card;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "{}",
                         row.IsMap() ? "Error while processing card: \n" + base::WriteJson(row)
                                     : "Error while processing userprofile collection card");
    throw;
  }
}

}  // namespace

// An empty list is valid and gives an empty collection, while a value that is not a list throws.
// As the throw leaves no object behind, a half-read table cannot get into a CardCollection.
CardCollectionData::CardCollectionData(const Value& document) {
  LogAndRethrow("Failed to load card collection", [&] {
    Value rows = ReadList(document, "cards", EOnNotFound::LogError);
    if (!rows.IsList()) throw std::runtime_error("The profile has no list of cards");
    Logger::Log("Loading user card collection from userData");
    for (const Value& row : rows.Items()) {
      CardStatus card = ReadCardStatus(row);
      // The first row of a name wins. With a card listed at level 3 and again at level 5, level 3
      // stays and the second row just leaves an error in the log.
      if (collectedCards.ContainsKey(card.name)) {
        Logger::LogError("Duplicated definition of [{}] in owned cards data", card.name);
      } else {
        collectedCards.Add(card.name, std::move(card));
      }
    }
  });
}

// Keyed by card name, with other field names than the rows that the constructor reads, so the
// result cannot be fed back to it.
Value CardCollectionData::ToDictionary() const {
  Value cards = Value::Map();
  for (const CardStatus& card : collectedCards) {
    cards.Set(card.name, Value::Map({{"m_level", card.level}, {"m_repetitions", card.repetitions}}));
  }
  return cards;
}

std::vector<std::string> CardCollection::OwnedCardsList() const {
  std::vector<std::string> names;
  for (const CardStatus& card : CollectedCards()) names.push_back(card.name);
  return names;
}

// Also null while the game data has no card definitions, even for a card that is owned.
const CardTemplate* CardCollection::GetCurrentlyOwnedCardTemplate(std::string_view cardName) const {
  const CardStatus* card = GetCardStatus(cardName);
  return card && m_core.CardDef() ? m_core.CardDef()->GetCardTemplate(cardName, card->level) : nullptr;
}

// Walks the definitions, not the owned cards, which is what gives the order of the card table. The
// table has an entry per level: of a card with entries for levels 1, 2 and 3 that is owned at
// level 2, just the second passes.
CardTemplates CardCollection::GetOwnedCardTemplate() const {
  CardTemplates owned;
  if (!m_core.CardDef()) return owned;
  std::ranges::copy_if(m_core.CardDef()->All(), std::back_inserter(owned), [&](const CardTemplate* card) {
    const CardStatus* status = GetCardStatus(card->CardName());
    return status && status->level == card->Level();
  });
  return owned;
}

CardTemplates CardCollection::GetOwnedCardTemplateByTag(const TagIds& tags) const {
  return OwnedByTag(tags, INT32_MIN, INT32_MAX);
}

CardTemplates CardCollection::GetOwnedCardTemplateByTagLevel(const TagIds& tags, std::int32_t level) const {
  return OwnedByTag(tags, level, level);
}

CardTemplates CardCollection::GetOwnedCardTemplateByTagMinLevel(const TagIds& tags, std::int32_t minLevel) const {
  return OwnedByTag(tags, minLevel, INT32_MAX);
}

CardTemplates CardCollection::GetOwnedCardTemplateByTagMaxLevel(const TagIds& tags, std::int32_t maxLevel) const {
  return OwnedByTag(tags, INT32_MIN, maxLevel);
}

// Both bounds are inclusive, so 3 and 3 select exactly level 3, and the INT32 limits switch a
// bound off. An empty list of tags gives no cards, since none_of is then true for every card and
// all are erased.
CardTemplates CardCollection::OwnedByTag(const TagIds& tags, std::int32_t minLevel, std::int32_t maxLevel) const {
  CardTemplates cards = GetOwnedCardTemplate();
  std::erase_if(cards, [&](const CardTemplate* card) {
    return card->Level() < minLevel || card->Level() > maxLevel ||
           std::ranges::none_of(tags, [&](const std::string& tag) { return card->Data().HasTag(tag); });
  });
  return cards;
}

// The name is taken by value because the coroutine goes on after the wait, when a string of the
// caller might be gone.
Task<UpgradeCardResult> CardCollection::UpgradeCardAsync(std::string card) {
  using enum UpgradeCardResult::UpgradeRequestResult;
  const CardTemplate* owned = GetCurrentlyOwnedCardTemplate(card);
  if (!owned) co_return UpgradeCardResult::CreateFailResult(NotFound);
  if (!owned->NextUpgradeCost()) co_return UpgradeCardResult::CreateFailResult(Forbidden);

  // Has to be built before the wait: the answer brings a new profile, after which the card would
  // be looked up at its new level.
  Value report = Analytics::CreateUpgradeCard(*owned);  // it tells what the player had before
  UpgradeCardResult result = co_await m_core.Dispatcher()->UpgradeCard(card, Transaction("CardCollection_UpgradeCard"));
  // The levels come from the answer, not from the collection. A failed upgrade, or a report that
  // is no map, sends no event, but the result is returned in any case.
  if (result.success && report.IsMap()) {
    report.Set("level_before", result.fromLevel);
    report.Set("level_after", result.toLevel);
    Analytics::SendEconomyEvent(Analytics::EventTag::Card_upgrade, report);
  }
  co_return result;
}

// Pointers from GetCardStatus point into the old snapshot and end with it unless somebody else
// shares it. The data must not be null, because CollectedCards() dereferences it unchecked.
void CardCollection::ProcessBackendData_CardCollection(std::shared_ptr<const CardCollectionData> data) {
  Logger::Log("Loading card collection");
  m_data = std::move(data);
}

}  // namespace Kalvon::SDK
