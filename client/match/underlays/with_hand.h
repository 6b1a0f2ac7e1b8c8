#pragma once
// How the underlays reach the player's hand, which may be made after them.

#include "client/match/hud/status_bar.h"

namespace Kalvon::ZarnVorda {

// Hands over the player's row of cards, now or when the status bar comes. A replay has none.
template <class Subscribe>
void WithHand(Component& owner, Subscribe subscribe) {
  const auto take = [subscribe](MatchStatusUI& statusBar) {
    if (CardSelectorUI* hand = dynamic_cast<ZarnMatchStatusUI&>(statusBar).CardSelectorUI()) subscribe(*hand);
  };
  if (MatchStatusUI::HasInstance()) return take(*MatchStatusUI::Instance());
  MatchStatusUI::EventCreated.Add(owner, take);
}

}  // namespace Kalvon::ZarnVorda
