#pragma once
// Energy, hand and length of a match, from the match's setup.

#include "platform/simulation/assets.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class GameParams : public AssetOf<GameParams> {
 public:
  std::uint8_t startGameMana = 0;
  std::uint8_t maxMana = 0;
  std::uint8_t handLength = 0;
  std::uint8_t subDecksInDeck = 0;
  std::int32_t manaRegeneration = 0;  // tenths per second
  std::int32_t duration = 0;          // seconds
  bool shuffleCards = false;
  AssetLink<PlayField> playField{};
  FP unitGhostTime = 0;  // seconds between dropping a card and playing it
};

}  // namespace Kalvon::ZarnVorda
