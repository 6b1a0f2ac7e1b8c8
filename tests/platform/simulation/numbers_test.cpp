/*
 * Pins the arithmetic of the simulation to exact raw numbers: fixed point, decimals, sines,
 * vectors, random draws and the way from and to float. Devices that simulate the same match must
 * agree to the last bit, so most results are compared as raws, of which 65536 make 1. Where a
 * number is rounded, the expected value shows in which direction. Extreme operands are tried as
 * well, since they must give some result instead of trapping.
 */
#include <gtest/gtest.h>

#include <vector>

#include "platform/simulation/float_conversion.h"
#include "platform/simulation/log.h"
#include "platform/simulation/random.h"
#include "platform/simulation/vectors.h"

namespace simulation {
namespace {

FP Raw(std::int64_t raw) { return FP::FromRaw(raw); }

TEST(FixedPoint, RoundsEachOperationItsOwnWay) {
  // Products round down: -3 * 0.5 is -1.5 raws and becomes -2. Quotients drop the fraction: -65536
  // / 3 is -21845.33 and becomes -21845.
  EXPECT_EQ((Raw(-3) * FP_0_50).raw, -2);
  EXPECT_EQ((FP(-1) / FP(3)).raw, -21845);
  EXPECT_EQ((FP(1) / FP(0)).raw, 2147483647);
  EXPECT_EQ((FP(-1) / FP(0)).raw, -2147483647);
  EXPECT_EQ((FP(0) / FP(0)).raw, 0);
  // -98304 is -1.5. Round takes the half upwards to -1, Floor goes down to -2, and Whole cuts the
  // fraction off.
  EXPECT_EQ(Round(Raw(-98304)), -1);
  EXPECT_EQ(Floor(Raw(-98304)), -2);
  EXPECT_EQ(Whole(Raw(-98304)), -1);
  EXPECT_EQ(Whole(FPMax), 2147483647);
  EXPECT_EQ(Sqrt(2).raw, 92681);
  EXPECT_EQ(Sqrt(-1).raw, 0);

  std::vector<std::int64_t> blend;
  // 0.34 is raw 22282, so the first step gives 6 * 22282 = 133692. Each value feeds the next, so a
  // rounding error would grow.
  for (FP value = 0; blend.size() < 4;) blend.push_back((value = Lerp(value, 6, 0.34_fp)).raw);
  EXPECT_EQ(blend, (std::vector<std::int64_t>{133692, 221929, 280165, 318601}));
}

// A peer may send any number, so none may trap.
TEST(FixedPoint, NeverTraps) {
  EXPECT_EQ((FPMax + Raw(1)).raw, FPMin.raw);
  EXPECT_EQ((-FPMin).raw, FPMin.raw);
  // Shifted by 16 bits for the division, 2^47 becomes 2^63 and wraps to the lowest number, which a
  // plain 64-bit division by -1 cannot negate.
  EXPECT_EQ((Raw(std::int64_t{1} << 47) / Raw(-1)).raw, FPMin.raw);
  for (FP x : {FPMin, FPMax, FP(0), FP(1), Raw(-1)}) {
    for (FP y : {FPMin, FPMax, FP(0), Raw(1)}) {
      FPVector2 v{x, y};
      Angle(v, {y, x});
      Normalize(v);
      ClampLength(v, 1);
      ClampLength(v, -1);
      MoveTowards(v, v, -1);
      MoveTowards(v, {y, x}, 1);
      RotateTowards(LookRotation(v), {y, x}, x);
      // Should a length come out below zero, it must not count as within.
      EXPECT_EQ(IsWithin(v, {}, FPMax), Length(v) >= 0);
      ToString(v);
    }
  }
}

TEST(FixedPoint, ReadsAndWritesDecimals) {
  struct Case {
    std::string_view text;
    std::int64_t raw;
    std::string written;
  };
  // Reading and writing both cut off: 0.34 * 65536 is 22282.24, kept as 22282, which is 0.339996
  // and is written with five places. Text that is not wholly a number, or is too large, gives 0.
  for (const Case& c : {Case{"0.34", 22282, "0.33999"},
                        {"0.35", 22937, "0.34999"},
                        {"0.99", 64880, "0.98999"},
                        {"-12.5", -819200, "-12.5"},
                        {"+3", 196608, "3"},
                        {"", 0, "0"},
                        {"1.", 0, "0"},
                        {".5", 0, "0"},
                        {"1e3", 0, "0"},
                        {"1 ", 0, "0"},
                        {"999999999999999999999", 0, "0"},
                        {"0.0000152587890625000000000001", 1, "0.00001"}}) {
    EXPECT_EQ(FP::Parse(c.text).raw, c.raw) << c.text;
    EXPECT_EQ(ToString(FP::Parse(c.text)), c.written) << c.text;
  }
}

TEST(FixedPoint, TurnsWithTables) {
  EXPECT_EQ(SinDegrees(30).raw, 32768);
  EXPECT_EQ(SinDegrees(45).raw, 46341);
  EXPECT_EQ(SinDegrees(60).raw, 56756);
  EXPECT_EQ(SinDegrees(-30).raw, -32768);
  EXPECT_EQ(SinDegrees(750).raw, 32768);
  EXPECT_EQ(CosDegrees(180).raw, -65536);
  EXPECT_EQ(CosDegrees(-60).raw, 32768);
  std::int64_t sum = 0;
  // 5760 raws are 90/1024 of a degree, so the sum runs through a quarter turn in 1024 steps and
  // shifts if a single sine changes.
  for (int i = 0; i <= 1024; ++i) sum += SinDegrees(Raw(std::int64_t{i} * 5760)).raw;
  EXPECT_EQ(sum, 42755593);
}

TEST(Vectors, GiveTheSameRawsOnEveryDevice) {
  EXPECT_EQ(Length({1, 1}).raw, 92681);
  EXPECT_EQ(Normalize({3, -4}), (FPVector2{Raw(39321), Raw(-52428)}));
  EXPECT_EQ(Angle({3, 4}, {0, 1}).raw, 2416306);
  EXPECT_EQ(Angle({0, 0}, {0, 1}), FP(90));
  EXPECT_EQ(Angle({0, 1}, {0, -1}), FP(180));
  EXPECT_EQ(RotateDegrees({0, 1}, 90), (FPVector2{-1, 0}));
  // x is 32768 - 2 * 56756 = -80744 and y is 56756 + 2 * 32768 = 122292, with the sine and cosine
  // of 60 degrees from above.
  EXPECT_EQ(RotateDegrees({1, 2}, 60), (FPVector2{Raw(-80744), Raw(122292)}));
  EXPECT_EQ(TurnAlong({1, 0}, {1, 0}), (FPVector2{0, -1}));
  EXPECT_EQ(LookRotation({1, 0}), (FPQuaternion{0, Raw(46340), 0, Raw(46340)}));
  EXPECT_EQ(LookRotation({0, 0}), (FPQuaternion{0, 0, 0, 1}));
  EXPECT_EQ(ClampLength({3, 4}, 1), (FPVector2{Raw(39321), Raw(52428)}));
  EXPECT_EQ(MoveTowards({0, 0}, {0, 3}, 2), (FPVector2{0, 2}));
  EXPECT_EQ(MoveTowards({0, 2}, {0, 3}, 2), (FPVector2{0, 3}));
}

TEST(Vectors, TurnTheShorterWay) {
  FPQuaternion ahead = LookRotation({0, 1});
  EXPECT_GT(ForwardOf(RotateTowards(ahead, {1, 0}, 30)).x, FP(0));
  EXPECT_LT(ForwardOf(RotateTowards(ahead, {-1, 0}, 30)).x, FP(0));
  // The limit of 91 degrees exceeds the 90 to go, and the turn ends exactly on the target.
  EXPECT_EQ(RotateTowards(ahead, {1, 0}, 91), LookRotation({1, 0}));
}

TEST(Vectors, WithinMeansDistanceAtMost) {
  RandomGenerator rng{7};
  for (int i = 0; i < 100000; ++i) {
    // Small distances, where rounding decides, and distances beyond 32 bits.
    FP reach = Raw(std::int64_t{1} << (i % 40 + 2));
    FPVector2 a{rng.NextFP(-reach, reach), rng.NextFP(-reach, reach)};
    FPVector2 b{rng.NextFP(-reach, reach), rng.NextFP(-reach, reach)};
    // Two rounds in three sit on the border: one raw below the distance, which must fail, or
    // exactly the distance, which must pass.
    FP radius = i % 3 ? Distance(a, b) + Raw(i % 3 - 2) : rng.NextFP(0, reach);
    ASSERT_EQ(IsWithin(a, b, radius), Distance(a, b) <= radius) << ToString(a) << ToString(b) << radius.raw;
  }
}

TEST(Random, DrawsTheAgreedNumbers) {
  RandomGenerator rng{683};
  for (std::int64_t raw : {57916, 8225, 3158, 24564}) EXPECT_EQ(rng.Next().raw, raw);
  EXPECT_EQ(rng.state, 8709371129873691391u);

  rng = {683};
  // The draws map onto the range: -65536 + 2 * 57916 = 50296. Bounds in the wrong order are
  // swapped, so the next draw gives 65536 + 8225 = 73761.
  EXPECT_EQ(rng.NextFP(-1, 1).raw, 50296);
  EXPECT_EQ(rng.NextFP(2, 1).raw, 73761);

  rng = {683};
  // The first draw gives 57916 * 10 / 65536 = 8.8, cut to 8.
  for (int number : {8, 1, 0, 3, 9, 8, 5, 2}) EXPECT_EQ(rng.NextInt(0, 10), number);
  std::uint64_t state = rng.state;
  // An empty range takes no draw. One draw more on a single device would shift the numbers that
  // follow.
  EXPECT_EQ(rng.NextInt(5, 5), 5);
  EXPECT_EQ(rng.state, state);
}

TEST(FloatConversion, SaturatesOrThrows) {
  EXPECT_EQ(FromFloat(-1.5f).raw, -98304);
  EXPECT_EQ(FromFloat(1e30f), FPMax);
  EXPECT_EQ(FromFloat(-1e30f), FPMin);
  // Zero divided by zero is not a number and must become 0.
  EXPECT_EQ(FromFloat(0.0f / 0.0f * 0), FP(0));
  EXPECT_THROW(FromFloatChecked(1e30f), SimulationError);
  EXPECT_EQ(ToFloat(FP_0_50), 0.5f);
}

}  // namespace
}  // namespace simulation
