#pragma once
// A player of the match with energy, hand and the place where he may drop cards.

#include <cstdint>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct ManaBar {
  FP value;
  bool isRunning;
  AssetRef<ManaBehavior> behavior;
  using Fields = FieldList<&ManaBar::value, &ManaBar::isRunning, &ManaBar::behavior>;

  void Start(Frame& f);
  void Pause() { isRunning = false; }
  void Resume() { isRunning = true; }
};

// How a bar refills.
class ManaBehavior : public AssetOf<ManaBehavior> {
 public:
  void UpdateMana(ManaBar& bar, Frame& f) const;
  FP TimeToReach(Frame& f, const ManaBar& bar, FP mana) const;  // seconds, were the bar running
};

struct User : EntityOf<User, 6, 6> {
  ManaBar manaBar;
  std::uint8_t teamMemberIdx;
  EntityRefOf<Team> team;
  std::uint8_t experienceLevel;
  EntityRefOf<CardsHand> cardsHand;  // the active one of the sub-decks
  FixedArray<EntityRefOf<CardsHand>, 2> subDecks;
  EntityRefOf<BaseDeploymentArea> deploymentArea;
  EntityRefOf<Timer> queuedCardTimer;  // never set in a match, like the position
  FPVector2 queuedCardPosition;
  using Fields = FieldList<&User::manaBar, &User::teamMemberIdx, &User::team, &User::experienceLevel, &User::cardsHand,
                           &User::subDecks, &User::deploymentArea, &User::queuedCardTimer, &User::queuedCardPosition>;

  void Update(Frame& f);
  void SetActiveSubDeck(Frame& f, int subDeckIdx);
};

}  // namespace Kalvon::ZarnVorda
