#pragma once
// Vectors on the field plane and in space, and rotations about the vertical axis.

#include "platform/simulation/field_list.h"
#include "platform/simulation/fixed_point.h"

namespace simulation {

// The field plane: x across, y along the field (a transform's z).
struct FPVector2 {
  FP x, y;
  using Fields = FieldList<&FPVector2::x, &FPVector2::y>;
  friend constexpr bool operator==(FPVector2, FPVector2) = default;
};

// y is the height.
struct FPVector3 {
  FP x, y, z;
  using Fields = FieldList<&FPVector3::x, &FPVector3::y, &FPVector3::z>;
  friend constexpr bool operator==(FPVector3, FPVector3) = default;
};

struct FPQuaternion {
  FP x, y, z, w;
  using Fields = FieldList<&FPQuaternion::x, &FPQuaternion::y, &FPQuaternion::z, &FPQuaternion::w>;
  friend constexpr bool operator==(FPQuaternion, FPQuaternion) = default;
};

constexpr FPVector2 operator-(FPVector2 v) { return {-v.x, -v.y}; }
constexpr FPVector2 operator+(FPVector2 a, FPVector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr FPVector2 operator-(FPVector2 a, FPVector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr FPVector2 operator*(FPVector2 v, FP factor) { return {v.x * factor, v.y * factor}; }
constexpr FPVector2 operator/(FPVector2 v, FP divisor) { return {v.x / divisor, v.y / divisor}; }
constexpr FPVector2& operator+=(FPVector2& a, FPVector2 b) { return a = a + b; }
constexpr FPVector2& operator-=(FPVector2& a, FPVector2 b) { return a = a - b; }

constexpr FPVector3 operator-(FPVector3 v) { return {-v.x, -v.y, -v.z}; }
constexpr FPVector3 operator+(FPVector3 a, FPVector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr FPVector3 operator-(FPVector3 a, FPVector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr FPVector3 operator*(FPVector3 v, FP factor) { return {v.x * factor, v.y * factor, v.z * factor}; }
constexpr FPVector3 operator/(FPVector3 v, FP divisor) { return {v.x / divisor, v.y / divisor, v.z / divisor}; }
constexpr FPVector3& operator+=(FPVector3& a, FPVector3 b) { return a = a + b; }
constexpr FPVector3& operator-=(FPVector3& a, FPVector3 b) { return a = a - b; }

// The place on the field plane below a point in space.
constexpr FPVector2 Ground(FPVector3 v) { return {v.x, v.z}; }

constexpr FP Dot(FPVector2 a, FPVector2 b) { return a.x * b.x + a.y * b.y; }
constexpr FP Cross(FPVector2 a, FPVector2 b) { return a.x * b.y - a.y * b.x; }
constexpr FP SqrLength(FPVector2 v) { return Dot(v, v); }
FP Length(FPVector2 v);
inline FP Distance(FPVector2 a, FPVector2 b) { return Length(a - b); }
bool IsWithin(FPVector2 a, FPVector2 b, FP radius);  // exactly Distance(a, b) <= radius, but without a root

FPVector2 Normalize(FPVector2 v);    // the zero vector stays zero
FP Angle(FPVector2 a, FPVector2 b);  // degrees, 0 to 180; 90 with a zero vector
constexpr FPVector2 Lerp(FPVector2 a, FPVector2 b, FP t) { return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t)}; }
FPVector2 ClampLength(FPVector2 v, FP maximum);
FPVector2 MoveTowards(FPVector2 from, FPVector2 to, FP step);
FPVector2 RotateDegrees(FPVector2 v, FP degrees);  // counter-clockwise seen from above

// The rotation that looks along `forward`, applied to v: (1, 0) gives the right-hand side of `forward`.
constexpr FPVector2 TurnAlong(FPVector2 v, FPVector2 forward) {
  return {v.x * forward.y + v.y * forward.x, v.y * forward.y - v.x * forward.x};
}

FPQuaternion LookRotation(FPVector2 forward);
FPVector2 ForwardOf(FPQuaternion rotation);
FPQuaternion RotateTowards(FPQuaternion from, FPVector2 forward, FP maximumDegrees);

std::string ToString(FPVector2 v);  // "(x, y)"
std::string ToString(FPVector3 v);  // "(x, y, z)"

}  // namespace simulation
