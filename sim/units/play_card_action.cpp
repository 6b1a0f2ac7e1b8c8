/*
 * Counts down the delay of a dropped card and then cancels it, plays it or lets it wait. A card
 * that can be played but lacks mana stays and is tested again at the next update, so it can still
 * be cancelled while it waits. Both other outcomes raise an event and destroy the action.
 */
#include "sim/units/play_card_action.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

void Tell(Frame& f, const PlayCardAction& action, const User& user, PlayCardType type) {
  f.Raise<EventPlayCard>(action.handIndex, TeamNumber(action.team), user.teamMemberIdx, type, action.card);
}

}  // namespace

void PlayCardAction::Update(Frame& f) {
  delay -= f.DeltaTime();
  if (delay > 0) return;

  const User& owner = *f.Get(user);
  // The same place of the hand can be dropped twice before the first card is played.
  const CardsHand* hand = f.Get(owner.cardsHand);
  // Once the slot has been refilled with a different card, a second action for it fails here and
  // is cancelled.
  const bool isInHand = handIndex == CardsHand::NoSelection || (hand && hand->GetCardAtIndex(handIndex) == card.Get());
  if (!isInHand || !card->CanPlay(f, owner)) {
    Tell(f, *this, owner, PlayCardType::Canceled);
    f.Destroy(this);
  } else if (!consumeMana || owner.manaBar.value >= card->manaCost) {
    PlayCard(f);
    // Also reached when PlayCard refused the position: such a drop is not tried again.
    f.Destroy(this);
  }
}

void PlayCardAction::PlayCard(Frame& f) {
  User& owner = *f.Get(user);
  // Tested before hand and mana are touched, so a refused drop costs nothing. The mana itself is
  // only checked in Update.
  if (!f.Get(owner.deploymentArea)->IsPositionValid(f, position)) {
    SimulationLog().Info(fmt::format("Player {} Cannot drop card, no valid position", owner.Index()));
    Tell(f, *this, owner, PlayCardType::Canceled);
    return;
  }

  SimulationLog().Info(fmt::format("Player {} play card at snapped position {}", owner.Index(),
                                   ToString(f.Globals().playField->FieldToCellCenterPosition(position))));
  if (handIndex != CardsHand::NoSelection) f.Get(owner.cardsHand)->PlayCardAtIndex(handIndex);
  card->Play(f, team, owner, position);
  if (consumeMana) owner.manaBar.value -= card->manaCost;
  Tell(f, *this, owner, PlayCardType::Play);
}

}  // namespace Kalvon::ZarnVorda
