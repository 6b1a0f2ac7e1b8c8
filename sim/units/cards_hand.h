#pragma once
// The cards that a player holds, and the queue that refills them.

#include <cstdint>
#include <span>
#include <string>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct CardsHand : EntityOf<CardsHand, 7, 12> {
  static constexpr std::uint8_t NoSelection = 255;

  FixedArray<AssetRef<CardData>, 4> cards;
  FixedArray<AssetRef<CardData>, 8> nextCards;  // front first
  std::uint8_t selectedCardIndex;
  std::uint8_t cardsCount;
  std::uint8_t nextCardsCount;
  using Fields = FieldList<&CardsHand::cards, &CardsHand::nextCards, &CardsHand::selectedCardIndex,
                           &CardsHand::cardsCount, &CardsHand::nextCardsCount>;

  void Init(Frame& f, std::span<const AssetRef<CardData>> sourceDeck, int subDeckOffset, int subDeckSize,
            int handLength, bool shuffle);

  bool IsValidSelectedCard() const { return selectedCardIndex != NoSelection; }
  CardData* GetSelectedCard() const;
  CardData* GetCardAtIndex(int index) const;  // none for an index that names no card in hand

  void PlaySelectedCard();
  void PlayCardAtIndex(int index);  // the card goes to the back of the queue, its slot takes the front
  AssetRef<CardData> PopNextCard();

  std::string ToHumanReadableString() const;
  void Dump() const;
};

}  // namespace Kalvon::ZarnVorda
