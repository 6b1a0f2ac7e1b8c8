#pragma once
// Two players who drop a card whenever they can pay one, in a match that otherwise plays itself.

#include "sim/rules/scripted_match.h"

namespace Kalvon::ZarnVorda {

class PlayedMatch : public ScriptedMatch {
 public:
  PlayedMatch() : ScriptedMatch({}, {}, "localTraining", Units::Think) {
    f.RNG().state = 2;  // a match in which somebody scores
  }

  bool IsOver() { return f.Globals().matchFinished; }

  void Go(int tick) {
    const int player = tick / 24 % 2;
    const auto slot = static_cast<std::uint8_t>(tick / 48 % 4);
    User& user = f.GetUser(player);
    const CardsHand* hand = f.Get(user.cardsHand);
    const CardData* card = hand ? hand->GetCardAtIndex(slot) : nullptr;
    bool drops = tick % 24 == 0 && card && user.manaBar.value >= card->manaCost && Data().CanPlayCards();
    if (!drops) return Tick();
    FP ownSide = player == 0 ? -1 : 1;
    Send(player, PlayCardCommand{slot, {tick * 7 % 9 - 4, Line() + ownSide * (1 + tick % 4)}});
  }
};

}  // namespace Kalvon::ZarnVorda
