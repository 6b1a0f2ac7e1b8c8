#pragma once
// A defender hunts the ball carrier, and a ball in the air when he may intercept it. A defensive lineman does nothing
// else; the other families refine it.

#include "sim/positions/base_position.h"

namespace Kalvon::ZarnVorda {

class Defender : public AssetOf<Defender, ZarnBasePosition> {
 protected:
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;

  // For a pick-a-play phase that looks at the offence's call: a run is tackled, a pass is covered,
  // anything else changes nothing.
  void ReadPlay(Frame& f, ZarnUnit& unit) const;
  virtual void OnPassPlay(Frame& f, ZarnUnit& unit) const;  // covers the nearest zone
};

}  // namespace Kalvon::ZarnVorda
