/*
 * Refills a user's energy each update and switches his active sub-deck. User::Update passes the
 * bar to its behaviour asset, which leaves a paused bar alone.
 */
#include "sim/units/user.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/rules/game_params.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

void ManaBar::Start(Frame& f) {
  value = f.Globals().gameParams->startGameMana;
  isRunning = true;
}

void ManaBehavior::UpdateMana(ManaBar& bar, Frame& f) const {
  if (!bar.isRunning) return;
  const FP maximum = f.Globals().gameParams->maxMana;
  if (bar.value < maximum) {
    FP gain = f.DeltaTime() * f.Globals().manaRegeneration;
    if (f.Globals().unlimitedEnergy) gain += 9999;
    // A regeneration of 5 thus adds 0.5 per second. TimeToReach uses the same tenth: from 3 to 5
    // takes 4 seconds.
    bar.value += gain / 10;
  }
  bar.value = Min(bar.value, maximum);
}

FP ManaBehavior::TimeToReach(Frame& f, const ManaBar& bar, FP mana) const {
  // Negative once the bar holds more than asked.
  return (mana - bar.value) / (f.Globals().manaRegeneration / 10);
}

void User::Update(Frame& f) {
  manaBar.behavior->UpdateMana(manaBar, f);
  if (Timer* timer = f.Get(queuedCardTimer)) timer->Update(f);
}

void User::SetActiveSubDeck(Frame& f, int subDeckIdx) {
  cardsHand = subDecks[subDeckIdx];
  SimulationLog().Info(fmt::format("SetActiveSubDeck user={} subDeckIdx={}", Index(), subDeckIdx));
  if (const CardsHand* hand = f.Get(cardsHand)) hand->Dump();
}

}  // namespace Kalvon::ZarnVorda
