#pragma once
// The match's systems: what runs each tick, in which order, and the signals by which the rules call one another.

#include <memory>
#include <vector>

#include "platform/simulation/systems.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// A signal reaches every enabled system at once, in system order:
//   f.Signal(&MatchSystem::OnStopPlay, StopPlayType::Tackle);
// A unit that may be missing is a pointer.
class MatchSystem : public SystemOf<Frame> {
 public:
  using SystemOf<Frame>::SystemOf;

  virtual void OnMatchStarted(Frame&) {}
  virtual void OnPlayTypeSelected(Frame&, EntityRefOf<Team>, PlayType) {}
  virtual void OnChangeMainPhase(Frame&, [[maybe_unused]] GamePhase current, [[maybe_unused]] GamePhase next,
                                 [[maybe_unused]] bool turnOver) {}
  virtual void StartPlay(Frame&, GamePhase) {}
  virtual void OnUnitDeploy(Frame&, ZarnUnit&) {}

  virtual void OnThrowBall(Frame&, [[maybe_unused]] FPVector2 position, [[maybe_unused]] ZarnUnit* target) {}
  virtual void OnPassThrown(Frame&, [[maybe_unused]] ZarnUnit& quarterback, [[maybe_unused]] ZarnUnit& target) {}
  virtual void OnTransferComplete(Frame&, [[maybe_unused]] ZarnUnit* unit, TransferType,
                                  [[maybe_unused]] ZarnUnit* interceptedUnit) {}
  virtual void OnBallKicked(Frame&) {}

  virtual void OnBrokenTackle(Frame&, [[maybe_unused]] ZarnUnit* tackler, [[maybe_unused]] ZarnUnit& tackled) {}
  virtual void OnFumble(Frame&) {}
  virtual void Score(Frame&, StopPlayType, EntityRefOf<Team>, ZarnUnit*) {}
  virtual void OnStopPlay(Frame&, StopPlayType) {}
  virtual void GameDataCurrentStateChange(Frame&) {}  // ball carrier, ball runner or snapper changed
};

// Their order is the order of the tick, of the signals and of the bits in the globals' systems.
std::vector<std::unique_ptr<MatchSystem>> CreateSystems();

}  // namespace Kalvon::ZarnVorda
