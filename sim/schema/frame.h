#pragma once
// The frame: the whole state of a match at one tick, and what all rules ask of it.

#include "platform/simulation/frame.h"
#include "sim/schema/entity_types.h"
#include "sim/schema/events.h"
#include "sim/schema/globals.h"
#include "sim/schema/input.h"
#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

struct MatchSchema {
  using Entities = EntityTypes;
  using Globals = ZarnVorda::Globals;
  using Input = ZarnVorda::Input;
  using Command = ZarnVorda::Command;
  using System = MatchSystem;
  static constexpr int MaxPlayers = 2;
  static std::vector<std::unique_ptr<MatchSystem>> CreateSystems() { return ZarnVorda::CreateSystems(); }
};

class Frame : public FrameOf<Frame, MatchSchema> {
 public:
  using FrameOf::FrameOf;

  // ---- The match's singletons; none before the match has made them

  ZarnGameData* GetGameDataInstance();
  ZarnGameData& GetGameData();  // for rules that only run in a match: throws when there is none
  ZarnMatchState* GetMatchState();
  Timer* GetTimer();  // the match clock
  DebugConfig* GetDebugConfig();
  AssetRef<ZarnAnimationData> AnimationData();

  // ---- By number; a missing one is logged and thrown

  Team& GetTeam(std::int32_t teamIdx);
  User& GetUser(std::int32_t userIdx);

  // ---- The length between the goal lines is 100 yards

  FP YardsToFieldUnits(FP yards);
  FP FieldUnitsToYards(FP units);

  // ---- Players

  void CancelCardDragForAllUsers();
  void CancelCardDragForTeam(std::int32_t teamIdx);
  void PauseAllManaBars();
  void ResumeAllManaBars();

  bool CanUpdateSystems();  // the match is being played: after its opening, before its end

  // ---- Pause; stops the clock, not the energy bars

  bool PauseMatch();  // true when this call paused it
  void ResumeMatch();
  bool IsMatchPaused();
  void SetMatchCanBePaused(bool canBePaused);

 protected:
  bool IsComplete() override;  // what a match that has started never lacks
};

}  // namespace Kalvon::ZarnVorda

// Compiled once, in frame.cpp: the list of entity types is expensive.
extern template class simulation::FrameOf<Kalvon::ZarnVorda::Frame, Kalvon::ZarnVorda::MatchSchema>;
