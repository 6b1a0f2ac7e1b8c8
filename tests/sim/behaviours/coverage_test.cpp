// Defenders cover receivers, and hand them over.

#include <gtest/gtest.h>

#include "sim/rules/field_areas.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

struct Coverage : ::testing::Test, MatchScene {
  // The passer keeps the ball throughout, so the defender has receivers to watch and no flying
  // ball to chase.
  Coverage() {
    Game().GiveBallToUnit(f, quarterback.Ref(), true);
    Game().SetBallCarrier(f, &quarterback);
    SetPhase(GamePhase::PickAPlay);
    defender.ChangeBehaviour(f, CoverZoneBehaviour::Class);
  }
  ~Coverage() override { EXPECT_EQ(LostStates(), 0); }

  ZarnUnit& quarterback = AddUnit(0, "QuarterbackPocketPasser", {0, -3});
  ZarnUnit& defender = AddUnit(1, "LinebackerZoneDefender", {0, 2});

  ZarnUnit& AddReceiver(FPVector2 position) { return AddUnit(0, "WideReceiverDeepReceiver", position); }

  // One behaviour alone, so that everybody else stands still.
  void Cover(int ticks = 1) {
    // The order is that of a turn: decide, act, then move by one time step. The scene itself does
    // not tick, which is why receivers stay where a test puts them.
    while (ticks-- > 0) {
      defender.UpdateDecisionPhase(f);
      defender.UpdateActionPhase(f);
      defender.movement.Update(f, defender, f.DeltaTime(), defender.transform);
    }
  }
  FieldArea::Placed Zone() { return defender.GetCoverZone(f)->GetFieldCenterAndSize(f, defender.team); }
};

// Marking depends on the number of receivers in the zone: one is marked, two are only watched. A
// mark is kept on both sides, so defender and receiver are both asked.
TEST_F(Coverage, AZoneDefenderMarksWhoIsAloneInHisZone) {
  const FPVector2 center = Zone().center;
  Cover(100);
  EXPECT_TRUE(defender.IsAtPosition(center));

  ZarnUnit& first = AddReceiver(center);
  Cover();
  EXPECT_TRUE(defender.unitMarkManager.ContainsMarkedUnit(first.Ref()));
  EXPECT_EQ(first.unitMarkManager.GetMarkerIndex(defender.Ref()), 0);

  // Another one comes: the defender keeps both in sight, and marks nobody.
  ZarnUnit& second = AddReceiver(center + FPVector2{FP_0_50, 0});
  Cover();
  EXPECT_FALSE(defender.IsMarking() || first.IsMarked() || second.IsMarked());

  // The first one leaves: the second one is taken over.
  first.transform.position.z += 6;
  Cover();
  EXPECT_FALSE(first.IsMarked());
  EXPECT_TRUE(defender.unitMarkManager.ContainsMarkedUnit(second.Ref()));
}

TEST_F(Coverage, AManDefenderStaysWithHisManUntilHeStops) {
  ZarnUnit& man = AddReceiver({2, 2});
  // The callback enters the man into the new state, since this behaviour needs a target.
  defender.ChangeBehaviour(f, CoverManBehaviour::Class, [&](Frame&, Entity& state) {
    static_cast<CoverManState&>(state).coverState.target = man.Ref();
  });
  Cover(60);
  EXPECT_TRUE(defender.unitMarkManager.ContainsMarkedUnit(man.Ref()));
  EXPECT_LT(defender.DistanceFromUnit(man), 1.5_fp);
  // Leaving the behaviour must clear the mark on both sides.
  defender.ChangeBehaviour(f, IdleBehaviour::Class);
  EXPECT_FALSE(man.IsMarked() || defender.IsMarking());
}

TEST_F(Coverage, AFourthMarkerFindsNoPlace) {
  ZarnUnit& man = AddReceiver({2, 2});
  for (int i = 0; i < 4; ++i) {
    ZarnUnit& marker = AddUnit(1, "CornerbackVersatile", {2, 2});
    marker.unitMarkManager.MarkUnit(f, marker, man);
    EXPECT_TRUE(marker.unitMarkManager.ContainsMarkedUnit(man.Ref()));
    // A man has places 0, 1 and 2 for his markers. The fourth gets -1 here, although he himself
    // still lists the man as marked.
    EXPECT_EQ(man.unitMarkManager.GetMarkerIndex(marker.Ref()), i < 3 ? i : -1);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
