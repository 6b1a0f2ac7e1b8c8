#pragma once
// How the screen reaches the running match. Null always means that there is nothing to show yet, never an error.

#include "client/app/core/singleton.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace simulation {
class Session;
}

namespace Kalvon::ZarnVorda {

class MatchGame;
struct DebugConfigFields;

namespace QuantumHelper {

MatchGame* Game();
Frame* CurrentFrame();  // once the match has started
int GetLocalPlayerIndex();
User* GetLocalQuantumUser();
Team* GetLocalQuantumTeam();

// Of the current frame.
ZarnUnit* FindUnit(EntityRefOf<ZarnUnit> unit);
ZarnGameData* GameData();
const DebugConfigFields* Config();
bool IsLocalTeam(EntityRefOf<Team> team);

}  // namespace QuantumHelper

// On the app core's object from the moment a match plays until it is left.
class QuantumRunner : public MonoSingleton<QuantumRunner> {
 public:
  static QuantumRunner* Default() { return Instance(); }
  static simulation::Session* Session();
  static MatchGame* Game() { return QuantumHelper::Game(); }
};

}  // namespace Kalvon::ZarnVorda
