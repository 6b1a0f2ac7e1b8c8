#include "sim/rules/coach.h"

#include "sim/rules/receivers.h"
#include "sim/rules/scripted_match.h"

namespace Kalvon::ZarnVorda {
namespace {

// Team 0 has the ball at 0 and drops cards before the snap.
struct CoachOfTheOffense : testing::Test {
  // The members are bound before this body runs, in the order in which they are declared, so match
  // has to come before f and coach. The coach is thus the offense's at the very start, and the
  // reference stays with him when the ball changes hands.
  CoachOfTheOffense() { match.KickOffAndReturnTo(0), match.RunTo(GamePhase::Snap, GamePhase::PreSnap); }
  ScriptedMatch match{[](DebugConfigFields& config) { config.presnapDuration = 20; }};
  Frame& f = match.f;
  Coach& coach = *match.Data().GetOffenseCoach(f);

  // The number picks both the user and the team, so player n has to belong to team n. The unit may
  // end up elsewhere than at the position given, as the coach moves it into the formation.
  ZarnUnit& Drop(ZarnPosition role, FPVector2 position, int player = 0) {
    Play(f, MatchAssets::CardOf(role), player, position);
    return *f.Get(f.GetGameData().GetCoach(f, f.GetTeam(player).Ref())->lastPlayedUnit);
  }
  static void Play(Frame& f, const ZarnCardAsset& card, int player, FPVector2 position) {
    User& user = f.GetUser(player);
    card.Play(f, user.team, user, position);
  }
  int FreeQuarterbacks() {
    int count = 0;
    for (ZarnUnit& unit : f.All<ZarnUnit>()) count += unit.IsDefaultQB();
    return count;
  }
};

TEST_F(CoachOfTheOffense, PutsCardsIntoTheFormation) {
  EXPECT_EQ(FreeQuarterbacks(), 1);
  // Only the rough spot of the drop matters. The first card goes from {4, -3} to x = 5, half a
  // unit behind the line, and the second, dropped on the same spot, gets the place beside it.
  ZarnUnit& wide = Drop(ZarnPosition::OWideReceiver, {4, -3});
  ZarnUnit& other = Drop(ZarnPosition::OWideReceiver, {4, -3});
  EXPECT_EQ(wide.GetXZPosition(), (FPVector2{5, -FP_0_50}));
  EXPECT_EQ(other.GetXZPosition(), (FPVector2{4, -FP_0_50}));

  // A real quarterback takes the stand-in's part, whoever has it.
  ZarnUnit& quarterback = Drop(ZarnPosition::OQuarterback, {-3, -8});
  EXPECT_EQ(match.Data().GetBallCarrier(f), &quarterback);
  EXPECT_EQ(quarterback.GetXZPosition(), coach.GetBallCarrierFormationPosition(f));
  EXPECT_EQ(FreeQuarterbacks(), 0);

  ZarnUnit& line = Drop(ZarnPosition::OLine, {0, -1});
  EXPECT_NE(match.Data().GetBallSnapper(f), &line);  // his role is no better than the present snapper's
}

TEST_F(CoachOfTheOffense, TellsBeforehandWhereCardsWouldGo) {
  const PositionRole cards[] = {{{4, -3}, ZarnPosition::OWideReceiver, {}}, {{0, -8}, ZarnPosition::OQuarterback, {}}};
  FPVector2 places[2];
  ListOfRelocations moves;
  coach.GetAreaPositionsForPlayers(f, cards, places, moves);
  EXPECT_EQ(places[0], (FPVector2{5, -FP_0_50}));
  EXPECT_EQ(places[1], coach.GetBallCarrierFormationPosition(f));
  EXPECT_TRUE(moves.IsEmpty());
  EXPECT_EQ(FreeQuarterbacks(), 1);
}

TEST_F(CoachOfTheOffense, MirrorsTheFormationForTheOtherTeam) {
  match.RunTo(GamePhase::Snap);
  match.Complete(match.Defender(), TransferType::PassLob);
  match.StopAt(StopPlayType::Tackle, 2);
  match.RunTo(GamePhase::Snap, GamePhase::PreSnap);
  // The other team attacks towards falling Z, so its ball carrier waits at a larger Z than the
  // stop at 2, namely 1.5 behind it.
  EXPECT_EQ(match.Data().GetBallCarrier(f)->GetXZPosition(), (FPVector2{0, 3 + FP_0_50}));
}

TEST_F(CoachOfTheOffense, CallsThePlayOfTheCardDroppedLast) {
  ZarnUnit& back = Drop(ZarnPosition::ORunningBack, {0, -4});
  EXPECT_EQ(coach.forcedPlay, PlayType::Run);
  EXPECT_EQ(f.Get(coach.playTargetUnit), &back);
  EXPECT_TRUE(IsHandoffValidTarget(f, UnitView(back.Ref())));
  EXPECT_EQ(GetAValidHandoffTarget(f, *match.Data().GetBallCarrier(f)), &back);

  ZarnUnit& wide = Drop(ZarnPosition::OWideReceiver, {4, -3});
  EXPECT_EQ(coach.forcedPlay, PlayType::Pass);
  EXPECT_EQ(f.Get(coach.playTargetUnit), &wide);
  EXPECT_EQ(GetCurrentReceivers(f, coach.team, false, false).Count(), 2);
  EXPECT_EQ(GetReceiverFieldState(f, wide.GetXZPosition(), coach.team), WRFieldState::Lone);

  match.Select(0, PlayType::Punt);
  // The same kind of card turned the call into a pass a moment ago. After a choice by hand it must
  // leave the Punt alone.
  Drop(ZarnPosition::OWideReceiver, {4, -3});
  EXPECT_EQ(coach.forcedPlay, PlayType::Punt);  // the player has decided
}

TEST_F(CoachOfTheOffense, StandInsReturnForTheNextDown) {
  auto count = [&] { return match.Data().teamsData[0].GetUnitsCount(); };
  const int full = count();
  match.RunTo(GamePhase::Snap);
  match.Snap();
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.team == coach.team && unit.GetAttributes()->Role() == ZarnPosition::OLine) {
      // The unit is taken out of play while it still exists, and destroyed last. The loop has to
      // end right after that, since the reference is dead and only one lineman is to be missing.
      unit.SetInactive(f);
      unit.OnDestroy(f);
      f.Destroy(&unit);
      break;
    }
  }
  EXPECT_EQ(count(), full - 1);
  match.StopAt(StopPlayType::Tackle, 1);
  match.RunTo(GamePhase::PreSnap);
  EXPECT_EQ(count(), full);
  EXPECT_EQ(match.State().downs, 2);
}

// Some match types send helpers every few seconds of play.
TEST(FreeUnits, ComeWhileThePlayRuns) {
  ScriptedMatch match({}, {}, "blitzRun");
  match.KickOffAndReturnTo(0);
  match.RunTo(GamePhase::Snap);
  match.Snap();
  auto count = [&](int side) { return match.Data().teamsData[side].GetUnitsCount(); };
  const int before = count(0);
  match.Seconds(12);
  EXPECT_EQ(count(0), before + 1);
  match.Seconds(12);
  EXPECT_EQ(count(0), before + 2);
  EXPECT_EQ(match.f.Get(match.Data().GetDefenseCoach(match.f)->lastPlayedUnit)->GetAttributes()->Role(),
            ZarnPosition::DLine);
}

// ---- Opponents, among units that play by themselves

struct Opponents : testing::Test {
  Opponents() { match.RunTo(GamePhase::Snap, GamePhase::PreSnap, 60); }
  ScriptedMatch match{[](DebugConfigFields& config) { config.presnapDuration = 6; }, {}, "localTraining", Units::Think};
  Frame& f = match.f;

  // x is given relative to the line and seen from the coach's side, so one call serves offense and
  // defense alike.
  ZarnUnit& Drop(Coach& coach, std::string_view archetype, FP x) {
    User& user = *f.Get(f.Get(coach.team)->members[0]);
    MatchAssets::CardOf(archetype).Play(f, coach.team, user, coach.LineRelativeToFieldPosition(f, {x, -3}));
    return *f.Get(coach.lastPlayedUnit);
  }
  template <class State>
  State& PositionOf(const ZarnUnit& unit) {
    return *f.Get<State>(unit.positionController.positionState);
  }
};

TEST_F(Opponents, AreGivenToDefendersBeforeTheSnap) {
  Coach& offense = *match.Data().GetOffenseCoach(f);
  Coach& defense = *match.Data().GetDefenseCoach(f);
  ZarnUnit& expert = Drop(defense, "CornerbackNextToMenExpert", 4);
  ZarnUnit& hawk = Drop(defense, "CornerbackBallHawk", -4);
  ZarnUnit& stopper = Drop(defense, "LinebackerRunStopper", 0);
  ZarnUnit& wide = Drop(offense, "WideReceiverDeepReceiver", 4);
  ZarnUnit& back = Drop(offense, "RunningBackPowerRunner", 0);
  match.Tick();

  // One man each, although the wide receiver may be the closer one for both.
  EntityRefOf<ZarnUnit> targets[] = {PositionOf<CBManToManExpertState>(expert).targetUnit,
                                     PositionOf<CBBallHawkState>(hawk).targetUnit};
  EXPECT_THAT(targets, testing::UnorderedElementsAre(wide.Ref(), back.Ref()));
  // The back may be marked by a cornerback as well: the linebacker's target does not take him away
  // from the others.
  EXPECT_EQ(PositionOf<LBRunStopperState>(stopper).target, back.Ref());
}

TEST_F(Opponents, AreSharedAmongBlockers) {
  match.RunTo(GamePhase::PickAPlay);
  for (int i = 0; i < 3; ++i) match.Tick();  // first they begin to block, then they are given somebody
  const ZarnUnit* quarterback = match.Data().GetBallCarrier(f);
  ListOfUnits targets;
  int blockers = 0;
  for (ZarnUnit& unit : f.All<ZarnUnit>()) {
    if (unit.GetCurrentBehaviourType() != &BlockUnitBehaviour::Class) continue;
    const BlockUnitState& state = *f.Get<BlockUnitState>(unit.behaviourController.behaviourState);
    EXPECT_EQ(f.Get(state.protectTarget), quarterback);
    // A blocker may still be without a target, and such a one adds nothing to the list. The equal
    // counts at the end therefore show that neither blocker was left out.
    if (const ZarnUnit* target = f.Get(state.target)) {
      EXPECT_NE(target->team, unit.team);
      targets.Add(target->Ref());
    }
    ++blockers;
  }
  EXPECT_EQ(blockers, 2);
  EXPECT_EQ(targets.Count(), 2);  // two stand-ins on each line
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
