#pragma once
// The running match as steps and hints see it. They read and write its frame between two ticks.

#include <optional>

#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda::TutorialMatch {

// Null while no match runs.
Frame* CurrentFrame();
ZarnGameData* GameData();

bool IsOver();  // or there is none
// Only a match on this device alone may be changed: online the two simulations would part.
bool CanBeChanged();

std::optional<FPVector2> BallCarrierPosition();
FPVector2 BallTargetPosition();

// The rectangle in which the first team's cards land, in place of the one of the play. It holds at once.
void OverridePlayCardsZone(Frame& f, FPVector2 origin, FPVector2 size);
void ReleasePlayCardsZone(Frame& f);

}  // namespace Kalvon::ZarnVorda::TutorialMatch
