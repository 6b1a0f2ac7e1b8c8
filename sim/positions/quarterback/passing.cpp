// The quarterback's ways of getting rid of the ball, and for whom he does it.

#include "sim/behaviours/archetypes_data.h"
#include "sim/positions/quarterback/quarterback.h"
#include "sim/positions/quarterback/quarterback_log.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/geometry.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"
#include "sim/units/unit_search.h"

namespace Kalvon::ZarnVorda {

namespace {

// The comparison is strict, so a score of exactly 80 still gives a steady throw. One rusher with
// canPressurePass at half the pocket radius scores 75 and changes nothing; at 0.4 of the radius he
// scores 84 and the ball wobbles.
constexpr FP PressuredPass = 80;  // above this pressure the throw wobbles

// Units on the centre line count with the right side.
struct ReceiversBySide {
  OpenReceivers left, right;

  // The right side is appended to a copy of the left, so both lists stay as they are.
  OpenReceivers InOrder() const {
    OpenReceivers all = left;
    for (const OpenReceiverResult& receiver : right) all.Add(receiver);
    return all;
  }
  // An x of 0 looks right first, as the receivers on the centre line are sorted there too. The
  // result refers to a list inside this object and is empty when both sides are, so the caller has
  // to check it.
  const OpenReceivers& Nearest(FP x) const {  // the other side only when this one is empty
    const OpenReceivers& same = x < 0 ? left : right;
    return !same.IsEmpty() ? same : x < 0 ? right : left;
  }
};

// Here an x of 0 belongs to the left, unlike the sides of the receivers above.
FP SidelineX(Frame& f, FP x) {
  const auto [left, right] = f.Globals().playField->GetSidelinesX(f);
  return x <= 0 ? left : right;
}
FP LineOfScrimmageZ(Frame& f) { return f.GetGameData().GetLineOfScrimmage(f)->Z(); }

// Out of the pocket a ball that is thrown away has to look like a pass: it goes over the side line ahead of somebody.
std::optional<FPVector2> PastTheNearestReceiver(Frame& f, const ZarnUnit& quarterback) {
  const ListOfUnits receivers = GetCurrentReceivers(f, quarterback.team, false, false);
  QuarterbackLogging(f, "[QB AI] : CheckForThrowBallAway -- Number of Receivers: {}", receivers.Count());
  const ZarnUnit* receiver = ClosestOf(f, receivers, quarterback.GetXZPosition());
  // Without a receiver there is no line to aim along, and CheckForThrowBallAway passes the empty
  // result on to its caller.
  if (!receiver) return std::nullopt;
  QuarterbackLogging(f, "\t\t[QB AI] : CheckForThrowBallAway -- Found receiver!");
  const FPVector2 from = receiver->GetXZPosition(), edge = f.Globals().playField->GetClosestEdgeWithoutBorder(f, from);
  const FPVector2 ahead = f.GetGameData().GetDirectionToOpponentEndZone(f, quarterback);
  // The aim runs halfway between the way to the edge and the way downfield, and is cut with a line
  // along z through the edge point. For a receiver at (10, 0), an edge at (25, 0) and ahead (0,
  // 1), the direction is 45 degrees and the lines cross at (25, 15).
  return LineLineIntersection(from, from + Normalize(Normalize(edge - from) + ahead), edge, edge + FPVector2{0, 1});
}

bool CheckForTuckAndRunInPocket(Frame& f, const ZarnUnit& unit, const QBState& state) {
  // UpdateTimers puts this time back to 0 as soon as there is a receiver, so a single update
  // without one is enough in the pocket. On a roll-out the longer limit in CheckForTuckAndRun has
  // to run out first.
  if (state.timeWithoutReceivers > 0) {
    QuarterbackLogging(
        f,
        "\t[QB AI] : CheckForTuckAndRun : No valid receivers for a QB Runner, no need to wait, just go ahead and run!");
    return true;
  }
  const FP radius = f.Globals().constants->qbTuckAndRunInPocketRadius;
  // An immobilized opponent cannot stop the run, so he does not count however near he is.
  const ListOfUnits defenders = FindOpponents(f, unit, [&](const ZarnUnit& opponent) {
    return !opponent.IsImmobilized() && IsWithin(opponent.GetXZPosition(), unit.GetXZPosition(), radius);
  });
  QuarterbackLogging(f, "\t[QB AI] : CheckForTuckAndRun : InPocket: Number of Defenders: {}", defenders.Count());
  return defenders.IsEmpty();
}

// The rushers who are made for it spoil the pass and the quarterback's reactions until the play ends.
void SetPressurePassSkills(Frame& f, ZarnUnit& quarterback) {
  const FP radius = f.Globals().constants->pocketIntegrityDistance;
  // The list is empty when the radius is 0 or less, which keeps the division by the radius below
  // from ever seeing a zero.
  const ListOfUnits rushers = Quarterback::GetTacklersNearPocket(f, quarterback);
  FP pressure = 0;
  for (int i = rushers.Count() - 1; i >= 0; --i) {
    const ZarnUnit& rusher = *rushers.GetUnit(f, i);
    if (!rusher.GetArchetypeData(f).canPressurePass) continue;
    // The share falls in a straight line with distance: agility 60 at a quarter of the radius adds
    // 60 * 0.75 = 45, and at the full radius nothing. This differs from the curve used for the
    // pass pressure score.
    pressure += rusher.GetMutableAttributeValue(UnitAttributeEnum::AgilitySkill) *
                (1 - quarterback.DistanceFromUnit(rusher) / radius);
  }
  // The throw can be under pressure from rushers without canPressurePass alone; then the sum stays
  // 0 and no buff is added.
  if (pressure <= 0) return;
  for (std::string_view buff : {"pressurePass", "pressureReaction"}) {
    quarterback.buffManager.AddBuff(f, buff, pressure, quarterback.Ref(), quarterback, BuffSourceTypes::Unit,
                                    "BuffEndOfPlayCondition");
  }
}

}  // namespace

// ---- Passes

// One open receiver who needs more time holds the quarterback back from all of them.
Quarterback::OpenReceiver Quarterback::CheckForOpenReceiver(Frame& f, ZarnUnit& unit, const QBState& state,
                                                            bool prioritizeSameSide) {
  const ConstantsData& constants = *f.Globals().constants;
  // Both timers are added, so leaving the pocket does not restart the wait for a receiver.
  const FP elapsed = state.inPocketTimeElapsed + state.rollOutTimeElapsed;
  ReceiversBySide wideOpen, open;
  for (const OpenReceiverResult& result : GetReceiversCoverageScore(f, unit)) {
    const ZarnUnit* receiver = f.Get(result.receiver);
    // A lower score means more open. Taking the larger of the two limits keeps the filter right
    // whichever is larger. With limits of 10 and 30, a score of 8 is wide open, 20 is open and 35
    // is dropped.
    if (!receiver || result.score > std::max(constants.opennessWideOpenScore, constants.opennessOpenScore)) continue;
    // This comes after the score filter, so a covered receiver with a long minimum time holds
    // nobody back. Returning here also discards the receivers already sorted, and both results are
    // empty.
    if (elapsed < receiver->GetReceiverArchetypeData(f).minTimeToReceivePass) return {};
    // A wide open receiver goes into the first group alone, so the open group holds just those who
    // missed the stricter limit.
    ReceiversBySide& receivers = result.score <= constants.opennessWideOpenScore ? wideOpen : open;
    (receiver->GetXZPosition().x < 0 ? receivers.left : receivers.right).Add(result);
  }

  // Narrows one group to a single receiver: first by side, then to the lowest scores, and among
  // those to the deepest. Depth therefore decides only between receivers whom the score leaves
  // level.
  auto choose = [&](const ReceiversBySide& receivers) -> std::optional<OpenReceiverResult> {
    const OpenReceivers candidates =
        prioritizeSameSide ? receivers.Nearest(unit.GetXZPosition().x) : receivers.InOrder();
    // An empty group has to stop here, before anyone is picked from it.
    if (candidates.IsEmpty()) return {};
    return GetDeepestReceiver(f, GetLowestScoreReceivers(candidates));
  };
  return {choose(wideOpen), choose(open)};
}

// Returns true once there is a receiver to throw to, which tells the caller to try nothing else in
// this update.
bool Quarterback::TryPass(Frame& f, ZarnUnit& unit, const QBState& state,
                          const std::optional<OpenReceiverResult>& receiver, std::string_view reason) const {
  if (!receiver) return false;
  QuarterbackLogging(f, "[QB AI] : {} -- SUCCESS", reason);
  PassToReceiver(f, unit, state, *receiver);
  return true;
}

void Quarterback::PassToReceiver(Frame& f, ZarnUnit& unit, const QBState& state,
                                 const OpenReceiverResult& target) const {
  // The receiver must still exist, as the reference is taken without a check. CheckForOpenReceiver
  // meets this by skipping receivers that f.Get no longer finds.
  ZarnUnit& receiver = *f.Get(target.receiver);
  QuarterbackLogging(f, "[QB AI] : PASS BALL TO: {}", receiver.GetCard()->fullName);
  f.Raise<EventOnPassThrown>(unit.Ref(), receiver.Ref(), state.playState, target.score);
  f.Signal(&MatchSystem::OnPassThrown, unit, receiver);

  QuarterbackLogging(f, "[QB AI] : IsPassUnderPressure Pass Pressure Score : {}", state.passPressureScore);
  // The score is the one UpdateSafetyLevel stored earlier in the same update, so it fits the
  // rushers of this moment.
  const bool underPressure = state.passPressureScore > PressuredPass;
  if (underPressure) {
    SetPressurePassSkills(f, unit);
    f.Raise<EventMatchNotification>(unit.GetXZPosition(), MatchNotificationType::QBPressuredPass, false);
  }
  SetTransferBallBehaviour(f, unit, &receiver, target.passType, {}, underPressure);
}

// ---- Hand-offs

bool Quarterback::TryHandoff(Frame& f, ZarnUnit& unit, std::string_view reason) const {
  // With no valid target nothing is raised or changed, and the roll-out goes on to its next
  // choice.
  const ZarnUnit* runningBack = GetAValidHandoffTarget(f, unit);
  if (!runningBack) return false;
  QuarterbackLogging(f, "[QB AI] : {} -- SUCCESS", reason);
  HandoffBallToUnit(f, unit, *runningBack);
  return true;
}

void Quarterback::HandoffBallToUnit(Frame& f, ZarnUnit& unit, const ZarnUnit& target) const {
  QuarterbackLogging(f, "[QB AI] : Handing off to closest target");
  f.GetGameData().currentState.lastQBEvent = QBEventType::Handoff;
  f.Raise<EventOnHandoff>(unit.Ref(), target.Ref());
  SetTransferBallBehaviour(f, unit, &target, TransferType::HandOff);
}

// ---- Running himself

// Rolling out he looks at the place where he would cross the line of scrimmage.
bool Quarterback::CheckForTuckAndRun(Frame& f, const ZarnUnit& unit, const QBState& state) const {
  const ConstantsData& constants = *f.Globals().constants;
  // This limit comes before the split by play state, so it ends the wait on a roll-out even while
  // the delay below still runs.
  if (state.timeWithoutReceivers >= constants.qbTimeWithoutReceiverBeforeTuckAndRun) {
    QuarterbackLogging(f, "\t[QB AI] : CheckForTuckAndRun : No valid receivers for {} seconds, just go ahead and run!",
                       constants.qbTimeWithoutReceiverBeforeTuckAndRun);
    return true;
  }
  if (state.playState == QuarterbackPassingPlayState::InPocket) return CheckForTuckAndRunInPocket(f, unit, state);
  // Early in a roll-out the answer is no, however free the way is, which leaves time for a pass or
  // a hand-off to come up.
  if (state.rollOutTimeElapsed < constants.rollOutTimeBeforeTuckAndRunCheck) {
    QuarterbackLogging(f, "\t[QB AI] : CheckForTuckAndRun : delay checking for tuck and run for {} more seconds",
                       constants.rollOutTimeBeforeTuckAndRunCheck - state.rollOutTimeElapsed);
    return false;
  }
  const FPVector2 position = unit.GetXZPosition();
  // He is taken to drift a quarter of the way to his sideline before he crosses. From x = 8 with
  // the sideline at 24 the point lies at 8 + 16 * 0.25 = 12, on the line of scrimmage.
  const FPVector2 crossing{position.x + (SidelineX(f, position.x) - position.x) * FP_0_25, LineOfScrimmageZ(f)};
  QuarterbackLogging(f, "[QB AI] : CheckForTuckAndRun :: RollOut : Position {} -- Check Position: {}", position,
                     crossing);
  // Defenders are counted around the crossing point and not around him, so a rusher at his back
  // does not stop the run.
  const ListOfUnits defenders = FindOpponents(f, unit, [&](const ZarnUnit& opponent) {
    return !opponent.IsImmobilized() && IsWithin(opponent.GetXZPosition(), crossing, constants.qbTuckAndRunRadius);
  });
  QuarterbackLogging(f, "\t[QB AI] : CheckForTuckAndRun : RollOut : Number of Defenders: {}", defenders.Count());
  return defenders.IsEmpty();
}

bool Quarterback::TryTuckAndRun(Frame& f, ZarnUnit& unit, const QBState& state, std::string_view reason) const {
  if (!CheckForTuckAndRun(f, unit, state)) return false;
  QuarterbackLogging(f, "[QB AI] : {} -- SUCCESS", reason);
  StartTuckAndRun(f, unit, state);
  return true;
}

// He hands the ball to himself, which makes a runner of him.
void Quarterback::StartTuckAndRun(Frame& f, ZarnUnit& unit, const QBState& state) const {
  QuarterbackLogging(f, "[QB AI] : StartTuckAndRun");
  f.Raise<EventOnQuarterback>(unit.Ref(), QBEventType::TuckAndRun, static_cast<std::int16_t>(state.safeLevel));
  f.Raise<EventMatchNotification>(unit.GetXZPosition(), MatchNotificationType::QBTuckAndRun, false);
  f.GetGameData().currentState.lastQBEvent = QBEventType::TuckAndRun;
  // The transfer type is the same as for a real hand-off; what tells the two apart is the target,
  // here himself, and the event stored above.
  SetTransferBallBehaviour(f, unit, &unit, TransferType::HandOff);
}

// ---- Throwing the ball away: better an incomplete pass than a sack

// A last chance is never thrown away, except when the sack would be a safety.
bool Quarterback::MayThrowBallAway(Frame& f, const ZarnUnit& unit) {
  ZarnGameData& game = f.GetGameData();
  // The switch also governs the end of the longest wait: with it off, OnUpdatePassPlay makes him
  // run instead of throwing.
  if (!f.GetDebugConfig()->fields.allowQBThrowBallAway) return false;
  QuarterbackLogging(f, "[QB AI] : CheckForThrowBallAway");
  if (game.IsSecondLastDown() && !game.IsPlayerOverEndZone(f, unit)) {
    QuarterbackLogging(f, "\t[QB AI] : CheckForThrowBallAway - 4th down and we're not in our endzone");
    return false;
  }
  return true;
}

// Gives a point on the line of scrimmage at the sideline of his own half. It needs no receiver, so
// unlike PastTheNearestReceiver it has a result in every case.
FPVector2 Quarterback::NearestSideline(Frame& f, const ZarnUnit& unit) {
  return {SidelineX(f, unit.GetXZPosition().x), LineOfScrimmageZ(f)};
}

std::optional<FPVector2> Quarterback::CheckForThrowBallAway(Frame& f, const ZarnUnit& unit, const QBState& state) {
  if (!MayThrowBallAway(f, unit)) return std::nullopt;
  const bool inPocket = state.playState == QuarterbackPassingPlayState::InPocket;
  QuarterbackLogging(f, "\t[QB AI] : CheckForThrowBallAway -- {} -- SafeLevel: {}", inPocket ? "InPocket" : "Rollout",
                     state.safeLevel);
  // A merely threatened quarterback keeps the ball; the throw-away is left for the worst level.
  if (state.safeLevel != SafeLevel::Panic) return std::nullopt;
  const std::optional<FPVector2> position = inPocket ? PastTheNearestReceiver(f, unit) : NearestSideline(f, unit);
  if (position) QuarterbackLogging(f, "\t\t[QB AI] : CheckForThrowBallAway -- Found valid sideline throw position!");
  return position;
}

void Quarterback::ThrowBallAway(Frame& f, ZarnUnit& unit, const QBState& state, FPVector2 throwPosition) const {
  QuarterbackLogging(f, "[QB AI] : Update throw: Throw ball away. ");
  f.Raise<EventOnQuarterback>(unit.Ref(), QBEventType::ThrowAway, static_cast<std::int16_t>(state.safeLevel));
  f.GetGameData().currentState.lastQBEvent = QBEventType::ThrowAway;
  // There is no receiver, so the target is null and the position alone carries the aim.
  SetTransferBallBehaviour(f, unit, nullptr, TransferType::PassOutOfBounds, throwPosition);
}

// ---- Every way takes its time, in which he does nothing else

void Quarterback::SetTransferBallBehaviour(Frame& f, ZarnUnit& unit, const ZarnUnit* target, TransferType type,
                                           FPVector2 position, bool wobblyThrow) const {
  // A transfer that is already under way keeps its target and type; a second call must not
  // overwrite them.
  if (unit.GetCurrentBehaviourType() == &QuarterbackTransferBallBehaviour::Class) return;
  auto* transfer = LockInto<QuarterbackTransferBallState>(f, unit, "QuarterbackPassState");
  // When the lock is not granted there is no state to fill, and he stays in his present behaviour.
  if (!transfer) return;
  transfer->target = RefTo(target);
  transfer->position = position;
  transfer->transferType = type;
  // Passing on the move needs all three: a real pass, leave from CanPassMove, and that he is
  // moving at this very moment. The answer is stored and not asked again here.
  transfer->transferMove = type != TransferType::HandOff && CanPassMove(f) && unit.movement.IsMoving();
  transfer->wobblyThrow = wobblyThrow;
  // The fields have to be filled before this call, as it works on the lock behaviour they belong
  // to.
  UpdateLockBehaviour(f, unit);
}

}  // namespace Kalvon::ZarnVorda
