/*
 * Converts decks between the profile document and lists of card names, and changes or describes a
 * single deck. A deck stores names only; levels are looked up in the signed-in player's collection
 * at each call. A player's change passes the checks of PlayerSetCard, then SetCard, and only then
 * reaches the dispatcher.
 */
#include "sdk/user/deck.h"

#include "sdk/backend/backend_dispatcher.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

DecksData DecksData::LoadDecks(const Value& document) {
  DecksData data;
  LogAndRethrow("Failed to load decks", [&] {
    Value rows = ReadList(document, "decks", EOnNotFound::LogError);
    if (!rows.IsList()) throw std::runtime_error("The profile has no list of decks");
    Logger::Log("Loading decks");
    for (const Value& row : rows.Items()) {
      std::int32_t id = 0;  // must be there, though a deck is known by its place in the list
      Read(row, "id", id);
      Value slots = ReadList(row, "cards");
      DeckCards& deck = data.decks.emplace_back();
      // A slot that holds no text becomes an empty one instead of being skipped, so the cards
      // after it keep their places.
      for (const Value& slot : slots.Items()) deck.push_back(slot.As<std::string>().value_or(""));
    }
  });
  return data;
}

// A deck of "a", "", "c" gives the cards as they are and the card indexes 1, 2, 3: empty slots are
// numbered too.
Value DecksData::ToDictionary() const {
  Value list = Value::List();
  for (const DeckCards& deck : decks) {
    Value slotNumbers = Value::List();
    for (std::int32_t slot = 1; slot <= std::ssize(deck); ++slot) slotNumbers.Add(slot);
    list.Add(Value::Map({{"cards", Value::List({deck.begin(), deck.end()})}, {"cardIndex", slotNumbers}}));
  }
  return list;
}

std::int32_t Deck::GetCardSlot(std::string_view cardName) const {
  auto found = std::ranges::find(m_cardNames, cardName);
  // Empty slots are stored as "", so a search for an empty name could find one; it has to give -1.
  // In "a", "", "b" the slot of "b" is 2.
  return cardName.empty() || found == m_cardNames.end() ? -1 : static_cast<std::int32_t>(found - m_cardNames.begin());
}

bool Deck::SetCard(std::int32_t cardIndex, std::string cardName) {
  if (cardIndex < 0 || cardIndex >= CardsCount()) {
    Logger::LogError("Trying to set an invalid card index: {}", cardIndex);
    return false;
  }
  m_cardNames[static_cast<std::size_t>(cardIndex)] = std::move(cardName);
  return true;
}

// The card must be owned and not yet in this deck, so moving it to another slot means emptying its
// old slot first. The dispatcher hears of it only after the local change has succeeded.
bool Deck::PlayerSetCard(std::int32_t cardIndex, const std::string& cardName) {
  if (!SignedInUser().CardCollection().HasCard(cardName)) {
    Logger::LogError("Can't set card {} card not found", cardName);
    return false;
  }
  if (GetCardSlot(cardName) >= 0) {
    Logger::LogError("Card is already assigned to this deck");
    return false;
  }
  if (!SetCard(cardIndex, cardName)) return false;
  RunningCore().Dispatcher()->SetCardDeck(cardName, m_index, cardIndex);
  return true;
}

// Gives one entry for each slot, nulls included, so positions match those of the names.
CardTemplates Deck::GetCardTemplates() const {
  const CardCollection& owned = SignedInUser().CardCollection();
  CardTemplates cards;
  for (const std::string& name : m_cardNames) cards.push_back(owned.GetCurrentlyOwnedCardTemplate(name));
  return cards;
}

std::int32_t Deck::GetAverageCardsLevel() const {
  std::int32_t sum = 0;
  for (const CardTemplate* card : GetCardTemplates()) sum += card ? card->Level() : 0;
  // Empty slots count in the divisor: levels 3, 4, 2 and an empty slot give 9 / 4 = 2. The test
  // for no slots avoids a division by zero.
  return m_cardNames.empty() ? 0 : sum / CardsCount();
}

std::string Deck::ToString() const {
  std::vector<std::string> slots;
  for (const CardTemplate* card : GetCardTemplates()) {
    // An empty slot leaves an empty text between its commas, as in "a[1],,b[2]", so places can
    // still be counted.
    slots.push_back(card ? fmt::format("{}[{}]", card->CardName(), card->Level()) : "");
  }
  return fmt::format("{}", fmt::join(slots, ","));
}

DeckModifications::DeckModifications(const Value& row) {
  Read(row, "deckId", deckId);
  Read(row, "originalCard", originalCard);
  Read(row, "replacementCard", replacementCard);
}

}  // namespace Kalvon::SDK
