/*
 * Plays a match tick by tick, keeping a checksum of every fiftieth tick and one snapshot of the
 * frame. A second match object then replays the same ticks, from the start and again from the
 * snapshot, and must reach the same checksums.
 */
#include "sim/rules/played_match.h"
#include "support/lost_states.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(WholeMatch, EndsWithAResultAndIsTheSameEveryTimeAndFromASnapshot) {
  constexpr int Snapshot = 3000;
  Frame snapshot, restored;
  std::vector<std::uint64_t> checksums;
  {
    PlayedMatch match;
    int mostUnits = 0;
    for (int tick = 0; tick < 16 * 900 && !match.IsOver(); ++tick) {
      if (tick == Snapshot) snapshot.CopyFrom(match.f);
      match.Go(tick);
      ASSERT_EQ(LostStates(match.f), 0) << "tick " << tick;
      // One entry per tick, with 0 where none was taken, so a tick is its own index and the size
      // is the length of the match.
      checksums.push_back(tick % 50 == 0 ? match.f.Checksum() : 0);
      if (tick % 50 == 0) {
        ASSERT_TRUE(restored.Deserialize(match.f.Serialize())) << "tick " << tick;
      }
      mostUnits = std::max(mostUnits, match.Data().teamsData[0].GetUnitsCount());
    }
    EXPECT_TRUE(match.IsOver());
    EXPECT_GT(match.Score(0) + match.Score(1), 0);
    EXPECT_GT(mostUnits, 4);
    for (const char* event : {"OnHalftime", "OnTouchdown", "OnEndOfGame"}) EXPECT_TRUE(match.Saw(event)) << event;
  }

  PlayedMatch again;
  for (int start : {0, Snapshot}) {
    // The snapshot was copied before its tick ran, so the replay begins with tick 3000 itself.
    if (start > 0) again.f.CopyFrom(snapshot);
    for (int tick = start; tick < static_cast<int>(checksums.size()); ++tick) {
      again.Go(tick);
      const std::uint64_t expected = checksums[static_cast<std::size_t>(tick)];
      if (expected != 0) {
        ASSERT_EQ(again.f.Checksum(), expected) << "tick " << tick;
      }
    }
    EXPECT_TRUE(again.IsOver());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
