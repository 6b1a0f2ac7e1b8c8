#pragma once
// Cornerbacks tackle a run and cover a pass. The coach gives two of the three a man to cover.

#include "sim/positions/defender.h"

namespace Kalvon::ZarnVorda {

class Cornerback : public AssetOf<Cornerback, Defender> {
 public:
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }
  bool CanInterceptAPass(Frame&) const override { return true; }

 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override { ReadPlay(f, unit); }
};

// Plays off his man, ready to jump the pass. Without a man he covers a zone for a while, then hunts the quarterback for
// the rest of the play.
class CornerbackBallHawk : public PositionOf<CornerbackBallHawk, Cornerback, CBBallHawkState> {
 public:
  void OnPreSnapStart(Frame& f, ZarnUnit& unit) const override;

 protected:
  void OnInit(Frame& f, ZarnUnit& unit) const override;
  void OnPassPlay(Frame& f, ZarnUnit& unit) const override;
};

// Stays with his man.
class CornerbackNextToMenExpert : public PositionOf<CornerbackNextToMenExpert, Cornerback, CBManToManExpertState> {
 protected:
  void OnPassPlay(Frame& f, ZarnUnit& unit) const override;
};

// Covers a zone.
class CornerbackVersatile : public PositionOf<CornerbackVersatile, Cornerback, CBVersatileState> {};

}  // namespace Kalvon::ZarnVorda
