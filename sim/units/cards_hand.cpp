/*
 * Deals a slice of a deck into a hand and a waiting queue, and then keeps the cards going round
 * between the two. Init fills the hand first and gives the rest to the queue. Playing a card
 * trades it for the front of the queue and sends it to the back, so neither count changes and the
 * card returns once those ahead of it are drawn.
 */
#include "sim/units/cards_hand.h"

#include "platform/simulation/log.h"
#include "sim/rules/list_of_units.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// How often two cards change places for each card of a shuffled deck.
constexpr int SwapsPerCard = 5;

void AppendNames(std::string& text, std::span<const AssetRef<CardData>> cards) {
  for (AssetRef<CardData> card : cards) {
    text += ' ';
    if (const CardData* asset = card.Get()) text += asset->guid;
  }
}

}  // namespace

void CardsHand::Init(Frame& f, std::span<const AssetRef<CardData>> sourceDeck, int subDeckOffset, int subDeckSize,
                     int handLength, bool shuffle) {
  handLength = std::clamp(handLength, 0, cards.Size());
  const auto offset = std::min(static_cast<std::size_t>(std::max(subDeckOffset, 0)), sourceDeck.size());
  // Hand and queue together limit the slice: a hand of 4 and a queue of 8 take 12 cards, which is
  // all that deck has room for. Cards without an id still count here, so no later card replaces a
  // skipped one.
  const auto size = std::min({static_cast<std::size_t>(std::max(subDeckSize, 0)), sourceDeck.size() - offset,
                              static_cast<std::size_t>(handLength + nextCards.Size())});
  FixedList<AssetRef<CardData>, 12> deck;
  for (AssetRef<CardData> card : sourceDeck.subspan(offset, size)) {
    if (card.id != 0) deck.Add(card);  // one that does not exist could never be played, and would block its place
  }

  // A deck of 8 gets 40 swaps. Without shuffle nothing is drawn from the frame's random numbers.
  for (int i = 0; shuffle && i < deck.Count() * SwapsPerCard; ++i) {
    const int first = f.RNG().NextInt(0, deck.Count());
    const int second = f.RNG().NextInt(0, deck.Count());
    std::swap(deck[first], deck[second]);
  }

  selectedCardIndex = NoSelection;
  cardsCount = nextCardsCount = 0;
  for (AssetRef<CardData> card : deck) {
    if (cardsCount < handLength) {
      cards[cardsCount++] = card;
    } else {
      nextCards[nextCardsCount++] = card;
    }
  }
  Dump();
}

CardData* CardsHand::GetSelectedCard() const { return GetCardAtIndex(selectedCardIndex); }

CardData* CardsHand::GetCardAtIndex(int index) const {
  // NoSelection is 255 and so beyond any count, which is why GetSelectedCard needs no check of its
  // own.
  return index >= 0 && index < cardsCount ? cards[index].Get() : nullptr;
}

void CardsHand::PlaySelectedCard() {
  if (IsValidSelectedCard()) {
    PlayCardAtIndex(selectedCardIndex);
  } else {
    SimulationLog().Error("No valid selected card in hand to play");
  }
}

void CardsHand::PlayCardAtIndex(int index) {
  if (nextCardsCount == 0) return;  // nothing could take its place
  // The front leaves before the played card is added, since a full queue would have no place for
  // it. Hand A B C D with queue E F, index 1 played: A E C D and F B.
  AssetRef<CardData> next = PopNextCard();
  nextCards[nextCardsCount++] = std::exchange(cards[index], next);
}

AssetRef<CardData> CardsHand::PopNextCard() {
  if (nextCardsCount == 0) return {};
  AssetRef<CardData> next = nextCards[0];
  std::copy(nextCards.begin() + 1, nextCards.begin() + nextCardsCount, nextCards.begin());
  --nextCardsCount;
  return next;
}

std::string CardsHand::ToHumanReadableString() const {
  std::string text = "Hand:";
  AppendNames(text, {cards.begin(), cardsCount});
  text += "  Next:";
  AppendNames(text, {nextCards.begin(), nextCardsCount});
  return text;
}

void CardsHand::Dump() const { SimulationLog().Info(ToHumanReadableString()); }

}  // namespace Kalvon::ZarnVorda
