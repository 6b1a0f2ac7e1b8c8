/*
 * Answers requests to raise a card by a level, to put a card into a deck slot and to choose the
 * current deck. Handlers look up what the request names through OwnedCard or DeckOf, which refuse
 * if it is missing, then change the player's document and reply with his profile. A deck is one
 * list of card names where the position decides the half, and CheckHalf holds a card to the half
 * of its category.
 */
#include "server/cards.h"

#include "server/ledger.h"

namespace server {
namespace {

enum class CardCategory { Defence, Offence, Both };
constexpr std::size_t DefenceSlots = 8;  // the first of a deck; the others are the offence's

// A card that the tables don't know and one that the player lacks get the same answer.
const SDK::CardGameData& OwnedCard(const Player& me, std::string_view name) {
  const SDK::CardGameData* card = me.tables.cardData.Data().Find(name);
  if (!card || me.Card(name).IsNone()) Refuse(Code::NOT_FOUND, "You do not own this card");
  return *card;
}

// The Value returned still belongs to the document: SetDeckSlotCard changes the deck by calling
// Set on it.
Value DeckOf(const Player& me, std::int64_t id) {
  for (const Value& deck : me.document["decks"].Items()) {
    if (Number(deck["id"]) == id) return deck;
  }
  Refuse(Code::NOT_FOUND, "There is no such deck");
}

// Slots count from 0 here, so 0 to 7 take Defence and 8 onwards Offence, while Both fits anywhere.
void CheckHalf(const SDK::CardGameData& card, std::size_t slot) {
  auto category = static_cast<CardCategory>(Number(card.sourceData["category"]));
  if (category != CardCategory::Both && (category == CardCategory::Defence) != (slot < DefenceSlots)) {
    Refuse(Code::NOT_ACCEPTABLE, "The card belongs to the other half of the deck");
  }
}

Reply UpgradeCard(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  const SDK::CardGameData& card = OwnedCard(me, arguments.Text("name"));
  Value owned = me.Card(card.name);
  auto level = static_cast<std::int32_t>(Number(owned["level"]));
  // Costs are filed under the level to be reached: a card of level 3 looks up 4. Without a cost
  // the request ends here, before copies or currency are taken.
  const auto* cost = level < card.MaxDefinedLevel() ? card.rarity->upgrade.GetUpgradeCost(level + 1) : nullptr;
  if (!cost) Refuse(Code::FORBIDDEN, "The card has its highest level");

  TakeCopies(me, card.name, cost->cardCount);
  for (const auto& [currency, amount] : cost->resourceCost.CurrencyById()) Pay(me, currency, amount);
  owned.Set("level", level + 1);
  AddExperience(me, cost->experience);
  Value result = Value::Map({{"card", card.name}, {"fromLevel", level}, {"toLevel", level + 1}});
  return ReplyWithProfile(me, {{"upgradeResult", result}});
}

Reply SetDeckSlotCard(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::int64_t deckId = arguments.Integer("deckId"), slotId = arguments.Integer("slotId");
  const SDK::CardGameData& card = OwnedCard(me, arguments.Text("cardId"));
  Value deck = DeckOf(me, deckId);
  std::vector<Value> cards = deck["cards"].Items();
  if (slotId < 1 || slotId > std::ssize(cards)) Refuse(Code::NOT_FOUND, "The deck has no such slot");
  auto slot = static_cast<std::size_t>(slotId - 1);
  CheckHalf(card, slot);

  // A card already in the deck changes places with the one in the wanted slot, so that it never
  // stands there twice. Moving it from slot 2 to 5 sends the card of 5 to 2, which must therefore
  // fit that half too.
  if (auto present = std::ranges::find(cards, card.name, Text); present != cards.end()) {
    const std::string other = Text(cards[slot]);  // none in an empty slot
    if (!other.empty()) CheckHalf(OwnedCard(me, other), static_cast<std::size_t>(present - cards.begin()));
    *present = cards[slot];
  }
  cards[slot] = card.name;
  deck.Set("cards", Value::List(std::move(cards)));
  return ReplyWithProfile(me);
}

Reply SetCurrentDeck(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  me.document.Set("currentDeck", DeckOf(me, arguments.Integer("currentDeck"))["id"]);
  return ReplyWithProfile(me);
}

}  // namespace

NamedRequests CardRequests() {
  return {{"UpgradeCard", NamedRequest::Script, UpgradeCard},
          {"SetDeckSlotCard", NamedRequest::Script, SetDeckSlotCard},
          {"SetCurrentDeck", NamedRequest::Script, SetCurrentDeck}};
}

}  // namespace server
