#include "sim/rules/scripted_match.h"
#include "support/lost_states.h"

namespace Kalvon::ZarnVorda {
namespace {

// Two players who drop a card whenever they can pay one, in a match that otherwise plays itself.
class PlayedMatch : public ScriptedMatch {
 public:
  PlayedMatch() : ScriptedMatch({}, {}, "localTraining", Units::Think) {
    f.RNG().state = 2;  // a match in which somebody scores
  }

  bool IsOver() { return f.Globals().matchFinished; }

  void Go(int tick) {
    const int player = tick / 24 % 2;
    const auto slot = static_cast<std::uint8_t>(tick / 48 % 4);
    User& user = f.GetUser(player);
    const CardsHand* hand = f.Get(user.cardsHand);
    const CardData* card = hand ? hand->GetCardAtIndex(slot) : nullptr;
    bool drops = tick % 24 == 0 && card && user.manaBar.value >= card->manaCost && Data().CanPlayCards();
    if (!drops) return Tick();
    FP ownSide = player == 0 ? -1 : 1;
    Send(player, PlayCardCommand{slot, {tick * 7 % 9 - 4, Line() + ownSide * (1 + tick % 4)}});
  }
};

TEST(WholeMatch, EndsWithAResultAndIsTheSameEveryTimeAndFromASnapshot) {
  constexpr int Snapshot = 3000;
  Frame snapshot;
  std::vector<std::uint64_t> checksums;
  {
    PlayedMatch match;
    int mostUnits = 0;
    for (int tick = 0; tick < 16 * 900 && !match.IsOver(); ++tick) {
      if (tick == Snapshot) snapshot.CopyFrom(match.f);
      match.Go(tick);
      ASSERT_EQ(LostStates(match.f), 0) << "tick " << tick;
      checksums.push_back(tick % 50 == 0 ? match.f.Checksum() : 0);
      mostUnits = std::max(mostUnits, match.Data().teamsData[0].GetUnitsCount());
    }
    EXPECT_TRUE(match.IsOver());
    EXPECT_GT(match.Score(0) + match.Score(1), 0);
    EXPECT_GT(mostUnits, 4);
    for (const char* event : {"OnHalftime", "OnTouchdown", "OnEndOfGame"}) EXPECT_TRUE(match.Saw(event)) << event;
  }

  PlayedMatch again;
  for (int start : {0, Snapshot}) {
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
