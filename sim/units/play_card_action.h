#pragma once
// A card that has been dropped and comes to play when its delay is over and the energy is there.

#include <cstdint>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct PlayCardAction : EntityOf<PlayCardAction, 9, 10> {
  FP delay;
  FPVector2 position;
  std::uint8_t handIndex;  // 255: not from the hand
  bool consumeMana;
  EntityRefOf<Team> team;
  EntityRefOf<User> user;
  AssetRef<CardData> card;
  using Fields =
      FieldList<&PlayCardAction::delay, &PlayCardAction::position, &PlayCardAction::handIndex,
                &PlayCardAction::consumeMana, &PlayCardAction::team, &PlayCardAction::user, &PlayCardAction::card>;

  void Update(Frame& f);
  void PlayCard(Frame& f);
};

}  // namespace Kalvon::ZarnVorda
