#pragma once
// For what stands on the field and is meant to be read.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Leans it back towards the main camera as that is seen from the field's centre, the right way round for either team.
void FaceCamera(Object& label);

// Where a label must stand to be seen at that place, and not be hidden by the grass or by a player.
Vec3 InFrontOfUnits(Vec3 place);

// An offset as the player sees it: for the second team, right and forward are the other way.
Vec3 OffsetAsSeen(Vec3 offset);

// Puts a copy among the scene's other labels.
Object& CreateFieldLabel(const Object& prefab);

}  // namespace Kalvon::ZarnVorda
