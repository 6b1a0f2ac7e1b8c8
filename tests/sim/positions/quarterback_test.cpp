// What the quarterbacks decide once they hold the ball.

#include "sim/positions/quarterback/quarterback.h"

#include "quarterback_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::string_view PocketPasser = "QuarterbackPocketPasser", EscapeArtist = "QuarterbackEscapeArtist",
                           Runner = "QuarterbackRunner", FreeUnit = "QuarterbackFreeUnit";
constexpr std::string_view StaysInPocket = "QuarterbackInPocketBehaviour", RollsOut = "QuarterbackRollOutBehaviour";

// Three rushers are upon the quarterback and every receiver is covered by two men.
class LostPocket : public QuarterbackScene {
 public:
  // The receiver and his cover stand before the snap, because Snap already makes the quarterback
  // take one decision. The back and the rushers come only after it, so that first decision cannot
  // see them.
  LostPocket(std::string_view archetype, bool hasBack) {
    AddUnit(0, "WideReceiverAllPurpose", {-4, 6});
    for (FP x : {FP(-4), FP(-3)}) {
      AddUnit(1, "CornerbackBallHawk", {x, 6}).ChangeBehaviour(f, CoverZoneBehaviour::Class);
    }
    quarterback = &Snap(archetype);
    if (hasBack) AddUnit(0, "RunningBackPowerRunner", {0, -3});
    // The quarterback stands at {0, -1}, so the middle rusher is 0.5 away from him and the outer
    // two about 0.71.
    for (FP x : {FP_0_50, FP(0), -FP_0_50}) AddRusher({x, -FP_0_50});
  }
  ZarnUnit* quarterback;
};

TEST(Quarterbacks, LeaveALostPocketEachInHisOwnWay) {
  const struct {
    std::string_view archetype;
    bool hasBack;
    std::string_view decision;
  } cases[] = {
      {PocketPasser, false, StaysInPocket},
      {PocketPasser, true, "hands off"},  // in the pocket
      {EscapeArtist, false, "throws away"},
      {EscapeArtist, true, "hands off"},  //
      {Runner, false, "runs"},
      {Runner, true, "hands off"},  //
      {FreeUnit, false, "throws away"},
      {FreeUnit, true, "hands off"},
  };
  for (const auto& [archetype, hasBack, decision] : cases) {
    LostPocket scene(archetype, hasBack);
    // DecidesWithin stops as soon as a lock behaviour state is set and returns the last decision,
    // so the 2 seconds are an upper limit and not a fixed waiting time.
    EXPECT_EQ(scene.DecidesWithin(*scene.quarterback, 2), decision) << archetype << hasBack;
    // The play state is checked apart from the decision, since "hands off" does not tell where he
    // did it: the pocket passer does so from the pocket, the others once they are rolling out.
    const bool leavesPocket = archetype != PocketPasser;
    EXPECT_EQ(StateOf<QBState>(scene, *scene.quarterback).playState == QuarterbackPassingPlayState::RollOut,
              leavesPocket);
  }
}

TEST(Quarterbacks, LookForReceiversBeforeTheyThinkOfTheBack) {
  // This is the scene in which he hands off within 2 seconds. After 0.5 he must still be waiting,
  // although the back is there from the beginning.
  LostPocket scene(PocketPasser, true);
  EXPECT_EQ(scene.DecidesWithin(*scene.quarterback, FP_0_50), StaysInPocket);
}

TEST(Quarterbacks, RunFromARollOutWhenTheWayIsFree) {
  for (bool isFree : {true, false}) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(FreeUnit, {-3, -1});  // outside the pocket
    // The linebacker stands one unit further outside and three units ahead of him, which is enough
    // to keep him from running.
    if (!isFree) scene.AddUnit(1, "LinebackerZoneDefender", {-4, 2});
    EXPECT_EQ(scene.Decides(quarterback), RollsOut);
    EXPECT_EQ(scene.DecidesWithin(quarterback, 2), isFree ? "runs" : RollsOut);
  }
}

TEST(Quarterbacks, StandStillWhenTheirRollOutIsStopped) {
  QuarterbackScene scene;
  ZarnUnit& quarterback = scene.Snap(FreeUnit, {-3, -1});
  // This updates the behaviour controller directly instead of going through Decides, so that the
  // movement of the roll-out is seen by itself. A zero intendedDirection means that he stands.
  auto runs = [&] {
    quarterback.behaviourController.UpdateDecisionPhase(scene.f, quarterback);
    return quarterback.intendedDirection != FPVector2{};
  };
  Quarterback::StopRollOutBehaviourRunning(scene.f, quarterback);  // too early: there is none yet
  ASSERT_EQ(scene.Decides(quarterback), RollsOut);
  EXPECT_TRUE(runs());
  Quarterback::StopRollOutBehaviourRunning(scene.f, quarterback);
  EXPECT_FALSE(runs());
}

TEST(Quarterbacks, StayInASafePocketUntilTheirTimeIsUpAndLookOnceMoreThen) {
  for (std::string_view archetype : {PocketPasser, EscapeArtist, FreeUnit}) {
    QuarterbackScene alone;
    ZarnUnit& quarterback = alone.Snap(archetype);
    EXPECT_EQ(alone.DecidesWithin(quarterback, 5), "QuarterbackInPocketBehaviour") << archetype;
    EXPECT_EQ(alone.DecidesWithin(quarterback, 2), "throws away") << archetype;

    QuarterbackScene late;
    ZarnUnit& waiting = late.Snap(archetype);
    // One tick of the wait is left open. If the longest wait were 10 ticks, the loop would decide
    // at ticks 0 to 8, and the decision after it, the first to see the receiver, would be the
    // tenth.
    late.DecidesWithin(waiting, late.f.Globals().constants->qbLongestWait - late.f.DeltaTime());
    late.AddUnit(0, "WideReceiverAllPurpose", {-4, 3});
    EXPECT_EQ(late.Decides(waiting), "passes") << archetype;
  }
}

TEST(Quarterbacks, DecideAtTheEdgeOfTheField) {
  const struct {
    std::string_view archetype;
    FP rusher;  // distance across the field
    int downs;
    bool receiver;
    std::string_view decision;
  } cases[] = {
      {FreeUnit, 5, 1, true, "runs"},        //
      {Runner, 5, 1, true, "runs"},          //
      {EscapeArtist, 5, 1, true, "passes"},  //
      {EscapeArtist, 5, 1, false, "IdleBehaviour"},
      {EscapeArtist, FP_0_25, 1, false, "throws away"},
      {EscapeArtist, FP_0_25, 4, false, RollsOut},  // the last chance
  };
  for (const auto& [archetype, rusher, downs, receiver, decision] : cases) {
    QuarterbackScene scene;
    scene.Game().currentState.downs = static_cast<std::uint8_t>(downs);
    ZarnUnit& quarterback = scene.Snap(archetype, {5 + FP_0_50 + FP_0_25, -1});
    // Behind the line of scrimmage he is no target, so z = -1 means "no open receiver" while the
    // number of units stays the same.
    scene.AddUnit(0, "WideReceiverAllPurpose", {4, receiver ? 5 : -1});
    // The distance counts only across the field: 5 puts both rushers at x = 0.75, and 0.25 puts
    // them at 5.5. Since they are also 0.5 ahead of him, the near ones are really about 0.56 away.
    for (int i = 0; i < 2; ++i) scene.AddRusher({5 + FP_0_50 + FP_0_25 - rusher, -FP_0_50});
    scene.AddUnit(1, "LinebackerZoneDefender", {6, 1});
    QBState& state = StateOf<QBState>(scene, quarterback);
    // The roll-out is written into the state instead of being played, so that the single decision
    // below finds him at the edge. The check time of 0 lets that decision measure the rushers at
    // once, and the direction points to the near side line.
    state.playState = QuarterbackPassingPlayState::RollOut;
    state.rollOutTimeElapsed = 2;
    state.timeRemainingBeforePocketIntegrityCheck = 0;
    quarterback.intendedDirection = {1, 0};
    EXPECT_EQ(scene.Decides(quarterback), decision) << archetype << " " << ToString(rusher) << " " << downs;
    // His own state and the match state must both show the edge, whatever he decides, even on the
    // fourth down when he goes on rolling out.
    EXPECT_EQ(state.playState, QuarterbackPassingPlayState::ReachedEdge);
    EXPECT_EQ(scene.Game().currentState.qbPlayState, QuarterbackPassingPlayState::ReachedEdge);
    if (decision == "throws away") {
      EXPECT_EQ(scene.PlayToTheWhistle(), StopPlayType::PassIncomplete);
    }
  }
}

TEST(Quarterbacks, PassToTheOpenReceiverWhoIsNearestToTheGoal) {
  const struct {
    std::string_view name;
    std::vector<FPVector2> receivers;
    // Both are indices into receivers. Without covered everybody is open, and without target no
    // ball may be thrown.
    std::optional<std::size_t> covered, target;
  } cases[] = {
      {"the deepest", {{-4, 3}, {4, 6}, {-2, 5}}, {}, 1},
      {"the left one of equals", {{4, 5}, {-4, 5}}, {}, 1},
      {"nobody who is covered", {{-4, 6}, {4, 3}}, 0, 1},
      {"nobody behind the line", {{-4, -1}}, {}, {}},
  };
  // Depth decides first: of z = 3, 6 and 5 the second receiver wins. At equal depth the smaller x
  // wins, although that receiver was added last. A covered man at 6 loses to an open one at 3.
  for (const auto& [name, positions, covered, target] : cases) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(PocketPasser);
    std::vector<ZarnUnit*> receivers;
    for (FPVector2 position : positions) receivers.push_back(&scene.AddUnit(0, "WideReceiverAllPurpose", position));
    if (covered) {
      scene.AddUnit(1, "CornerbackBallHawk", positions[*covered]).ChangeBehaviour(scene.f, CoverZoneBehaviour::Class);
    }
    scene.DecidesWithin(quarterback, 2);
    auto* transfer = scene.f.Get<QuarterbackTransferBallState>(quarterback.lockBehaviourState);
    EXPECT_EQ(transfer ? scene.f.Get(transfer->target) : nullptr, target ? receivers[*target] : nullptr) << name;
  }
}

// The second one is open as well, but the quarterback sees the first one of the list, and waits for him.
TEST(Quarterbacks, WaitForAnOpenReceiverWhoIsStillTooEarly) {
  QuarterbackScene scene;
  ZarnUnit& quarterback = scene.Snap(PocketPasser);
  scene.AddUnit(0, "WideReceiverPossessionReceiver", {-4, 3});
  scene.AddUnit(0, "WideReceiverDeepReceiver", {4, 3});
  // The second call goes on from the state that the first one left, so together they show that the
  // throw comes between 1.5 and 2 seconds.
  EXPECT_EQ(scene.DecidesWithin(quarterback, 1 + FP_0_50), StaysInPocket);
  EXPECT_EQ(scene.DecidesWithin(quarterback, FP_0_50), "passes");
}

TEST(Quarterbacks, MeasureTheirPocketByTheRushersBeforeThem) {
  const FP half = FP_0_50;
  // He stands at {0, -1}, so a rusher at {0, 0} is 1 away and the radius is 2. The rows agree with
  // a falloff of one minus the square of distance over radius: at half the radius 0.75 is left. A
  // pass rusher then takes 50 * 0.75 = 37.5 from the score of 100 and adds 100 * 0.75 = 75
  // pressure, a run stopper adds half that pressure. Three at distance 0 give 100 - 150 = -50, so
  // the score may fall below zero.
  const struct {
    std::string_view archetype;
    std::vector<FPVector2> rushers;
    FP score, pressure;
    SafeLevel level;
  } cases[] = {
      {"LinebackerPassRusher", {{0, 0}}, 62 + half, 75, SafeLevel::Safe},  // half the radius away
      {"LinebackerRunStopper", {{0, 0}}, 62 + half, 37 + half, SafeLevel::Safe},
      {"LinebackerPassRusher", {{0, 0}, {0, 0}}, 25, 150, SafeLevel::Threatened},
      {"LinebackerPassRusher", {{0, 1}}, 100, 0, SafeLevel::Safe},
      {"LinebackerPassRusher", {{0, -2}}, 100, 0, SafeLevel::Safe},  // behind him
      {"LinebackerPassRusher", {{0, -1}, {0, -1}, {0, -1}}, -50, 300, SafeLevel::Panic},
  };
  for (const auto& [archetype, rushers, score, pressure, level] : cases) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(Runner);
    for (FPVector2 position : rushers) scene.AddRusher(position, archetype);
    QBState& state = StateOf<QBState>(scene, quarterback);
    const FP delay = state.timeRemainingBeforePocketIntegrityCheck;
    EXPECT_GT(delay, 0);
    for (FP time = 0; time < delay; time += scene.f.DeltaTime()) {
      scene.Decides(quarterback);
      EXPECT_EQ(state.pocketIntegrityScore, 100) << "he does not look yet";
    }
    scene.Decides(quarterback);
    EXPECT_EQ(state.pocketIntegrityScore, score) << archetype;
    EXPECT_EQ(state.passPressureScore, pressure) << archetype;
    EXPECT_EQ(state.safeLevel, level) << archetype;
  }
}

TEST(Quarterbacks, ThrowBadlyUnderPressure) {
  for (bool pressed : {false, true}) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(PocketPasser);
    scene.AddUnit(0, "WideReceiverAllPurpose", {4, 5});
    scene.AddRusher({0, 0}, "LinebackerPassRusher");
    // These are the positions of the pocket test, where one such rusher still leaves the pocket
    // Safe and the second makes it Threatened.
    if (pressed) scene.AddRusher({0, 0}, "LinebackerPassRusher");
    QBState& state = StateOf<QBState>(scene, quarterback);
    // Both values skip waiting: he has been in the pocket long enough to throw, and the rushers
    // are measured in the very decision that throws.
    state.inPocketTimeElapsed = 2;
    state.timeRemainingBeforePocketIntegrityCheck = 0;
    const FP skill = quarterback.GetMutableAttributeValue(UnitAttributeEnum::PassSkill);

    EXPECT_EQ(scene.Decides(quarterback), "passes");
    EXPECT_EQ(scene.f.Get<QuarterbackTransferBallState>(quarterback.lockBehaviourState)->wobblyThrow, pressed);
    // The flag counts as 0 or 1 here, so pressure must give exactly one notification, and no
    // pressure none.
    EXPECT_EQ(scene.Events<EventMatchNotification>().size(), pressed);
    EXPECT_EQ(quarterback.GetMutableAttributeValue(UnitAttributeEnum::PassSkill) < skill, pressed);
    EXPECT_EQ(quarterback.buffManager.GetBuffCount(), pressed ? 2 : 0);
  }
}

TEST(Quarterbacks, MakeAPassPlayOfARunWithoutTheBack) {
  const struct {
    FPVector2 back;
    std::string_view decision;
    PlayType playType;
  } cases[] = {
      {{0, -3}, "hands off", PlayType::Run},
      {{0, 5}, StaysInPocket, PlayType::Pass},  // he has run out of the hand-off area
  };
  for (const auto& [position, decision, playType] : cases) {
    QuarterbackScene scene;
    ZarnUnit& quarterback = scene.Snap(Runner, {0, -1}, PlayType::Run);
    ZarnUnit& back = scene.AddUnit(0, "RunningBackPowerRunner", position);
    Coach& coach = *quarterback.GetCoach(scene.f);
    // The back is put on the field without a card, so the coach has to be told by hand whom the
    // run is meant for.
    coach.playTargetUnit = back.Ref();
    EXPECT_EQ(scene.Decides(quarterback), decision);
    EXPECT_EQ(coach.playType, playType);
  }
  // Here playTargetUnit stays unset. Unlike a back who has left the hand-off area, a missing one
  // does not keep him in the pocket: he runs himself.
  QuarterbackScene scene;
  EXPECT_EQ(scene.Decides(scene.Snap(Runner, {0, -1}, PlayType::Run)), "runs") << "nobody was called";
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
