#pragma once
// Safeties play by where they line up: in front of the central linebacker's place, or in the backfield. They cover a
// man or a zone, or go for the ball carrier.

#include "sim/positions/defender.h"

namespace Kalvon::ZarnVorda {

class Safety : public FamilyOf<Safety, Defender, SFState> {
 public:
  void OnPreSnapStart(Frame& f, ZarnUnit& unit) const override;
  bool CanDeceiveAsBallRunner(Frame&) const override { return true; }
  bool CanInterceptAPass(Frame&) const override { return true; }

 protected:
  void OnInit(Frame& f, ZarnUnit& unit) const override;
  void OnPickAPlayPhase(Frame& f, ZarnUnit& unit) const override;

  virtual void InitUnit(Frame& f, ZarnUnit& unit) const;  // takes the placement
  virtual void OnBackfield(Frame& f, ZarnUnit& unit) const = 0;
  virtual void OnFront(Frame& f, ZarnUnit& unit) const = 0;

  void GoToTarget(Frame& f, ZarnUnit& unit) const;  // keeps the man he covers, else looks for one
  virtual const ZarnUnit* GetCoverTarget(Frame&, const ZarnUnit&) const { return nullptr; }
  virtual void OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const;  // tackles
  virtual void CoverZone(Frame& f, ZarnUnit& unit) const;
};

// In front he covers whoever comes near the spot where he stood at the snap.
class SafetyFreeSafety : public ArchetypeOf<SafetyFreeSafety, Safety, SFreeSafetyState> {
 protected:
  void InitUnit(Frame& f, ZarnUnit& unit) const override;
  void OnBackfield(Frame& f, ZarnUnit& unit) const override { CoverZone(f, unit); }
  void OnFront(Frame& f, ZarnUnit& unit) const override { GoToTarget(f, unit); }
  const ZarnUnit* GetCoverTarget(Frame& f, const ZarnUnit& unit) const override;
  void OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const override { CoverZone(f, unit); }
};

// Steps forward before the snap. In front he goes for the quarterback.
class SafetyPassRusher : public ArchetypeOf<SafetyPassRusher, Safety, SPassRusherState> {
 public:
  void OnPreSnapStart(Frame& f, ZarnUnit& unit) const override;

 protected:
  void OnBackfield(Frame& f, ZarnUnit& unit) const override { GoToTarget(f, unit); }
  void OnFront(Frame& f, ZarnUnit& unit) const override;
  const ZarnUnit* GetCoverTarget(Frame& f, const ZarnUnit& unit) const override;
  void OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const override { CoverZone(f, unit); }
};

// Covers running backs who come out to catch a pass.
class SafetyStrongSafety : public ArchetypeOf<SafetyStrongSafety, Safety, SStrongSafetyState> {
 public:
  void OnPreSnapStart(Frame& f, ZarnUnit& unit) const override;

 protected:
  void OnBackfield(Frame& f, ZarnUnit& unit) const override { GoToTarget(f, unit); }
  void OnFront(Frame& f, ZarnUnit& unit) const override { GoToTarget(f, unit); }
  const ZarnUnit* GetCoverTarget(Frame& f, const ZarnUnit& unit) const override;
  void OnCoverTargetNotFound(Frame& f, ZarnUnit& unit) const override;
};

// The last man: stays deep while there is room behind him, and never lets a runner pass.
class SafetyFreeUnit : public ArchetypeOf<SafetyFreeUnit, Safety, SFreeUnitState> {
 protected:
  void OnInit(Frame& f, ZarnUnit& unit) const override;
  void OnBallFlyingPhase(Frame& f, ZarnUnit& unit) const override { PickOffense(f, unit); }
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override { PickOffense(f, unit); }
  void OnBackfield(Frame& f, ZarnUnit& unit) const override { PickOffense(f, unit); }
  void OnFront(Frame& f, ZarnUnit& unit) const override { PickOffense(f, unit); }

 private:
  void PickOffense(Frame& f, ZarnUnit& unit) const;
};

// Covers a wide and deep zone, and keeps his depth in front of a runner until he is near.
class SafetyPrevent : public ArchetypeOf<SafetyPrevent, Safety, SPreventState> {
 public:
  // What a skill of the default safety is worth: less when his goal line is near, but never below 0.
  static FP ApplyStatsDebuff(Frame& f, FP statValue);

 protected:
  void InitUnit(Frame& f, ZarnUnit& unit) const override;
  void OnPlayResolutionPhase(Frame& f, ZarnUnit& unit) const override;
  void OnBackfield(Frame& f, ZarnUnit& unit) const override { CoverZone(f, unit); }
  void OnFront(Frame& f, ZarnUnit& unit) const override { CoverZone(f, unit); }
  void CoverZone(Frame& f, ZarnUnit& unit) const override;
};

}  // namespace Kalvon::ZarnVorda
