#pragma once
// Between the match's numbers and the scene's. The match's plane (x, y) is the ground (x, 0, z).

#include "client/engine.h"
#include "platform/simulation/float_conversion.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

Vec3 ToWorld(FPVector2 onField, float height = 0);
Vec3 AsVector3(FPVector3 vector);
Vec2 AsVector2(FPVector2 vector);
Vec2 AsVector2(FPVector3 vector);    // x and y
Vec2 AsXZVector2(FPVector3 vector);  // x and z
engine::Quat ToRotation(FP counterClockwiseRadians);
engine::Quat ToRotation(FPQuaternion rotation);

// These truncate; a number that is too large throws.
FPVector2 ToField(Vec3 world);
FPVector2 ToFPVector2(Vec2 vector);
FPVector3 ToFPVector3(Vec3 vector);

}  // namespace Kalvon::ZarnVorda
