#pragma once
// The four kinds of quarterback.

#include "sim/positions/quarterback/quarterback.h"

namespace Kalvon::ZarnVorda {

// Throws on the run, and looks for a receiver until the edge of the field leaves him no way.
class QuarterbackEscapeArtist : public ArchetypeOf<QuarterbackEscapeArtist, Quarterback, QBEscapeArtistState> {
 public:
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }

 protected:
  bool TryWithNobodyWideOpen(Frame& f, ZarnUnit& unit, const QBState& state,
                             const std::optional<OpenReceiverResult>& open) const override;
  void UpdateRollOutReachedEdgeOfField(Frame& f, ZarnUnit& unit, QBState& state) const override;
  bool CanPassMove(Frame&) const override { return true; }
  PlayCall GetFallBackOptionPlayType(Frame& f, const IUnit& unit, int passLeftDiff, int passRightDiff,
                                     const IUnit* validRb) const override;
};

// Never rolls out, however bad the pocket looks.
class QuarterbackPocketPasser : public ArchetypeOf<QuarterbackPocketPasser, Quarterback, QBPocketPasserState> {
 protected:
  void UpdateInPocket(Frame& f, ZarnUnit& unit, QBState& state) const override;
  PlayCall GetFallBackOptionPlayType(Frame& f, const IUnit& unit, int passLeftDiff, int passRightDiff,
                                     const IUnit* validRb) const override;

 private:
  static bool HaveReceiversHadTheirTime(Frame& f, const ZarnUnit& unit, const QBState& state);
};

// Rolling out he runs with the ball as soon as nobody is wide open.
class QuarterbackRunner : public ArchetypeOf<QuarterbackRunner, Quarterback, QBRunnerState> {
 public:
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }

 protected:
  bool CheckForTuckAndRun(Frame& f, const ZarnUnit& unit, const QBState& state) const override;
};

// Comes on for a team without a quarterback's card.
class QuarterbackFreeUnit : public ArchetypeOf<QuarterbackFreeUnit, Quarterback, QBFreeUnitState> {
 public:
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }
};

}  // namespace Kalvon::ZarnVorda
