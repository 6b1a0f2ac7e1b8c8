// Whole matches between two players who drop every card that they can pay.

#include "sim/rules/scripted_match.h"
#include "support/lost_states.h"

namespace Kalvon::ZarnVorda {
namespace {

// The parameter is the seed of the match, set before the first Tick.
struct WholeMatch : testing::TestWithParam<std::uint64_t> {
  WholeMatch() { match.f.RNG().state = GetParam(); }

  ScriptedMatch match{{}, {}, "localTraining", Units::Think};
  Frame& f = match.f;

  bool IsOver() { return f.Globals().matchFinished; }

  // What the players do follows from the time alone.
  void Tick() {
    // The turn is worked out from the frame's own time and not from a counter here. When the test
    // copies an earlier frame back, the same cards are played again at the same moments.
    const int turn = Whole(f.Globals().simulationTime / f.DeltaTime());
    if (turn % 20 != 0) return match.Tick();
    // On turn 140, for example, the slot is 140 / 20 % 4 = 3 and the player 140 / 60 % 2 = 0.
    const auto slot = static_cast<std::uint8_t>(turn / 20 % 4);
    match.Send(turn / 60 % 2, PlayCardCommand{slot, {turn * 7 % 12 - 6, turn * 11 % 20 - 10}});
  }
};

TEST_P(WholeMatch, LosesNoStateAndGoesOnAlikeFromAnyTick) {
  Frame halfway;
  int plays = 0;
  for (bool live = false; !IsOver() && f.Globals().simulationTime < 900; live = match.Data().IsLive()) {
    Tick();
    ASSERT_EQ(LostStates(f), 0);
    // A play is counted when the match turns live, and the eighth start is kept. More than 12
    // plays therefore also proves that halfway was filled.
    if (match.Data().IsLive() && !live && ++plays == 8) halfway.CopyFrom(f);
  }
  ASSERT_TRUE(IsOver());
  EXPECT_GT(plays, 12);

  const std::uint64_t end = f.Checksum();
  f.CopyFrom(halfway);
  while (!IsOver()) Tick();
  EXPECT_EQ(f.Checksum(), end);
}

INSTANTIATE_TEST_SUITE_P(Seeds, WholeMatch, testing::Values(1, 2, 3));

}  // namespace
}  // namespace Kalvon::ZarnVorda
