#pragma once
// Decks: rows of card slots. Decks and slots count from 0 here; the backend counts from 1.

#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::SDK {

// The "decks" of a profile document.
struct DecksData {
  using DeckCards = std::vector<std::string>;  // a name for each slot; empty: no card

  std::vector<DeckCards> decks;

  static DecksData LoadDecks(const Value& document);  // a broken deck fails it as a whole
  Value ToDictionary() const;
};

class Deck {
 public:
  Deck(std::int32_t index, std::vector<std::string> cardNames) : m_cardNames(std::move(cardNames)), m_index(index) {}

  std::int32_t DeckIndex() const { return m_index; }
  const std::vector<std::string>& CardNames() const { return m_cardNames; }  // empty: no card in that slot
  std::int32_t CardsCount() const { return static_cast<std::int32_t>(m_cardNames.size()); }
  std::int32_t GetCardSlot(std::string_view cardName) const;  // -1 when it is not in the deck

  // False, with an error in the log, for a slot that the deck does not have.
  bool SetCard(std::int32_t cardIndex, std::string cardName);
  bool SetEmptySlot(std::int32_t cardIndex) { return SetCard(cardIndex, {}); }

  // Puts a card of the signed-in player's into the slot and tells the backend, without waiting for its answer.
  bool PlayerSetCard(std::int32_t cardIndex, const std::string& cardName);

  // At the signed-in player's levels. An empty slot, or a card that he does not own, is null and counts as level 0.
  CardTemplates GetCardTemplates() const;
  std::int32_t GetAverageCardsLevel() const;  // without the fraction
  std::string ToString() const;               // "c910021[1],c910022[3]"

 private:
  std::vector<std::string> m_cardNames;
  std::int32_t m_index;
};

// A card that the backend has replaced in a deck.
struct DeckModifications {
  std::int32_t deckId = 0;
  std::string originalCard;
  std::string replacementCard;

  explicit DeckModifications(const Value& row);
};

}  // namespace Kalvon::SDK
