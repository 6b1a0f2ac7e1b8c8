/*
 * Gives the kinds of quarterback their own answers where the base class lets them differ. Each
 * update works down a ladder of Try calls, best outcome first: one that answers true has already
 * acted on the ball, so the update returns at once, and only a tick in which nothing works sets a
 * movement behaviour. The receivers are read once at the top, so the wide open and the merely open
 * choice come from the same look at the field.
 */
#include "sim/positions/quarterback/quarterback_archetypes.h"

#include "sim/behaviours/archetypes_data.h"
#include "sim/positions/quarterback/quarterback_log.h"

namespace Kalvon::ZarnVorda {

namespace {

// Runs only when the defence has an answer to the pass on both sides and a back is there to run.
PlayCall RunWhenBothSidesAreCovered(int passLeftDiff, int passRightDiff, const IUnit* validRb) {
  // A 0 on either side is enough for a pass: 0 and -2 pass, -1 and -2 run if there is a back. The
  // null check has to stay ahead of the dereference below.
  if (passLeftDiff == 0 || passRightDiff == 0 || !validRb) return {PlayType::Pass};
  return PlayCall::For(PlayType::Run, *validRb);
}

}  // namespace

// ---- Escape artist

PlayCall QuarterbackEscapeArtist::GetFallBackOptionPlayType(Frame&, const IUnit&, int passLeftDiff, int passRightDiff,
                                                            const IUnit* validRb) const {
  return RunWhenBothSidesAreCovered(passLeftDiff, passRightDiff, validRb);
}

bool QuarterbackEscapeArtist::TryWithNobodyWideOpen(Frame& f, ZarnUnit& unit, const QBState& state,
                                                    const std::optional<OpenReceiverResult>& open) const {
  return TryPass(f, unit, state, open, "RollOut: CheckForDeepestOpenReceiver");
}

void QuarterbackEscapeArtist::UpdateRollOutReachedEdgeOfField(Frame& f, ZarnUnit& unit, QBState& state) const {
  QuarterbackLogging(f, "[QB AI] : UpdateRollOutReachedEdgeOfField: Safety Level (stop or tuck and run): {}",
                     state.safeLevel);
  const OpenReceiver receiver = CheckForOpenReceiver(f, unit, state, true);
  if (TryPass(f, unit, state, receiver.wideOpen, "RollOutReachedEdge: CheckForWideOpenReceiver")) return;
  if (TryPass(f, unit, state, receiver.open, "RollOutReachedEdge: CheckForDeepestOpenReceiver")) return;
  // Asked only after both passes have failed, since a run gives up the throw.
  if (TryTuckAndRun(f, unit, state, "RollOutReachedEdge: CheckForTuckAndRun")) return;
  // The check only names a spot; the ball leaves his hand in ThrowBallAway.
  if (auto away = CheckForThrowBallAway(f, unit, state)) return ThrowBallAway(f, unit, state, *away);
  SetRollOutBehaviour(f, unit, state, true);
}

// ---- Pocket passer

PlayCall QuarterbackPocketPasser::GetFallBackOptionPlayType(Frame&, const IUnit&, int passLeftDiff, int passRightDiff,
                                                            const IUnit* validRb) const {
  return RunWhenBothSidesAreCovered(passLeftDiff, passRightDiff, validRb);
}

// The back is his way out when nobody gets open. Before the receivers have had their time, that is not known yet.
bool QuarterbackPocketPasser::HaveReceiversHadTheirTime(Frame& f, const ZarnUnit& unit, const QBState& state) {
  // The slowest receiver decides: with minimum times of 2 and 4, an elapsed 3 answers false and 4
  // answers true. With no current receivers the answer is true.
  for (EntityRefOf<ZarnUnit> receiver : GetCurrentReceivers(f, unit.team, true, true)) {
    if (state.inPocketTimeElapsed < f.Get(receiver)->GetReceiverArchetypeData(f).minTimeToReceivePass) return false;
  }
  return true;
}

void QuarterbackPocketPasser::UpdateInPocket(Frame& f, ZarnUnit& unit, QBState& state) const {
  const OpenReceiver receiver = CheckForOpenReceiver(f, unit, state, false);
  if (TryPass(f, unit, state, receiver.wideOpen, "InPocket: CheckForWideOpenReceiver")) return;
  if (TryPass(f, unit, state, receiver.open, "InPocket: CheckForDeepestOpenReceiver")) return;
  // The time check must come first, because TryHandoff does not just ask but hands the ball over.
  if (HaveReceiversHadTheirTime(f, unit, state) && TryHandoff(f, unit, "InPocket: CheckForRBToHandoff")) return;
  SetInPocketBehaviour(f, unit);
}

// ---- Runner

bool QuarterbackRunner::CheckForTuckAndRun(Frame& f, const ZarnUnit&, const QBState&) const {
  QuarterbackLogging(f, "\t[QB AI] : CheckForTuckAndRun : No valid receivers, just go ahead and run!");
  return true;
}

}  // namespace Kalvon::ZarnVorda
