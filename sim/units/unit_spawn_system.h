#pragma once
// Free units that some match types send onto the field: every few seconds of play, on every turnover, or both.

#include <string>
#include <vector>

#include "sim/rules/match_type.h"
#include "sim/schema/systems.h"

namespace Kalvon::ZarnVorda {

// A kind of free units and when it comes. An entry without seconds only comes on turnovers.
struct SpawnUnit {
  std::string category;
  FP seconds = 0;
  bool onTurnover = false;
};

// All entries that the game data give to one rule.
class SpawnUnitsRule : public MatchTypesRule {
 public:
  void Load(std::span<const base::Value> args) final { Add(args); }
  void Add(std::span<const base::Value> args) final { units.push_back(Read(args)); }
  std::vector<SpawnUnit> units;

 private:
  virtual SpawnUnit Read(std::span<const base::Value> args) const = 0;
};

class SpawnUnitsBySecondsRule : public SpawnUnitsRule {
  SpawnUnit Read(std::span<const base::Value> args) const override;
};
class SpawnUnitsOnTurnOverRule : public SpawnUnitsRule {
  SpawnUnit Read(std::span<const base::Value> args) const override;
};
class SpawnUnitBySecondsOrOnTurnOverRule : public SpawnUnitsRule {
  SpawnUnit Read(std::span<const base::Value> args) const override;
};

class UnitSpawnSystem : public MatchSystem {
 public:
  UnitSpawnSystem() : MatchSystem(false) {}
  static void ActivateSystem(Frame& f);  // when the match type has one of the rules

  void Update(Frame& f) override;
  void OnChangeMainPhase(Frame& f, GamePhase current, GamePhase next, bool turnOver) override;
};

}  // namespace Kalvon::ZarnVorda
