/*
 * Carries vectors and rotations between the simulation's fixed-point numbers and the scene's
 * floats. ToWorld and ToField swap the plane's y with the world's z, while the other vector
 * functions keep each component under the name they read it from. The way back takes each
 * component through FromFloatChecked.
 */
#include "client/match/stage/conversions.h"

namespace Kalvon::ZarnVorda {

Vec3 ToWorld(FPVector2 onField, float height) { return {ToFloat(onField.x), height, ToFloat(onField.y)}; }
Vec3 AsVector3(FPVector3 vector) { return {ToFloat(vector.x), ToFloat(vector.y), ToFloat(vector.z)}; }
Vec2 AsVector2(FPVector2 vector) { return {ToFloat(vector.x), ToFloat(vector.y)}; }
Vec2 AsVector2(FPVector3 vector) { return {ToFloat(vector.x), ToFloat(vector.y)}; }
Vec2 AsXZVector2(FPVector3 vector) { return {ToFloat(vector.x), ToFloat(vector.z)}; }

// AngleAxis takes degrees, and a positive turn about +y is clockwise on the field, hence the
// minus. A quarter turn, pi/2, becomes -90 degrees and carries world (1, 0, 0) to (0, 0, 1), which
// is the field's (0, 1).
engine::Quat ToRotation(FP counterClockwiseRadians) {
  return engine::AngleAxis(-ToFloat(counterClockwiseRadians * RadiansToDegrees), {0, 1, 0});
}

// Normalising makes the identity of a quaternion without length.
engine::Quat ToRotation(FPQuaternion rotation) {
  return glm::normalize(
      engine::Quat(ToFloat(rotation.w), ToFloat(rotation.x), ToFloat(rotation.y), ToFloat(rotation.z)));
}

FPVector2 ToField(Vec3 world) { return ToFPVector2({world.x, world.z}); }
FPVector2 ToFPVector2(Vec2 vector) { return {FromFloatChecked(vector.x), FromFloatChecked(vector.y)}; }
FPVector3 ToFPVector3(Vec3 vector) {
  return {FromFloatChecked(vector.x), FromFloatChecked(vector.y), FromFloatChecked(vector.z)};
}

}  // namespace Kalvon::ZarnVorda
