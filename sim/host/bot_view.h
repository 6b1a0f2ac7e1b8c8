#pragma once
// The field as a bot sees it in one tick: three bands along it, who stands where, and its own half.

#include <span>

#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {

enum class SideOfField { None, Left, Right, Middle };

class BotView {
 public:
  using Roles = std::span<const ZarnPosition>;

  BotView(Frame& frame, EntityRefOf<Team> team);

  Frame& f;
  const ZarnGameData& data;
  const EntityRefOf<Team> team, opponent;
  FP xMin, xMax, centerX;
  FP line, ownGoal;  // z
  FPVector2 ball;

  struct Band {
    FP from, to;
  };
  Band BandOf(SideOfField side) const;
  SideOfField SideAt(FP fieldX) const;  // None beside all bands

  FPVector2 ClampToOwnHalf(FPVector2 position) const;  // between own goal and line of scrimmage
  bool BallOnMySide() const;
  bool IsKickLike() const;  // a kick-off or punt that has not been kicked yet

  int Count(EntityRefOf<Team> of, SideOfField side, Roles roles) const;
  bool IsAnybodyAt(EntityRefOf<Team> of, SideOfField side, Roles roles) const { return Count(of, side, roles) > 0; }
  bool DoesAnybody(const AssetClass& behaviour) const;  // of the own team

 private:
  FP Mirrored(FP x) const;
  template <class Fits>
  int CountUnits(EntityRefOf<Team> of, Fits fits) const;
};

}  // namespace Kalvon::ZarnVorda
