#pragma once
// A quarterback with the ball in his hands. The line of scrimmage lies at 0, he attacks towards growing Z.

#include "positions_scene.h"

namespace Kalvon::ZarnVorda {

class QuarterbackScene : public MatchScene {
 public:
  // He catches the snap in this moment, and has not decided anything yet.
  ZarnUnit& Snap(std::string_view archetype, FPVector2 position = {0, -1}, PlayType playType = PlayType::Pass) {
    ZarnUnit& quarterback = AddUnit(0, archetype, position);
    quarterback.GetCoach(f)->playType = playType;
    Game().SetBallCarrier(f, &quarterback);
    SetPhase(GamePhase::Snap);
    Decides(quarterback);
    quarterback.ChangeBehaviour(f, IdleBehaviour::Class);
    Game().GiveBallToUnit(f, quarterback.Ref(), true);
    SetPhase(GamePhase::PickAPlay);
    return quarterback;
  }

  // A free tackler on his way to the ball.
  ZarnUnit& AddRusher(FPVector2 position, std::string_view archetype = "DefensiveLinePassRusher") {
    ZarnUnit& rusher = AddUnit(1, archetype, position);
    rusher.ChangeBehaviour(f, TackleUnitBehaviour::Class);
    return rusher;
  }

  // What he gets rid of the ball by in his next decision; without that, the behaviour that he runs.
  std::string_view Decides(ZarnUnit& quarterback) {
    f.Reset();
    Decide(*this, quarterback);
    if (!Events<EventOnPassThrown>().empty()) return "passes";
    if (!Events<EventOnHandoff>().empty()) return "hands off";
    for (const EventOnQuarterback* event : Events<EventOnQuarterback>()) {
      if (event->eventType == QBEventType::TuckAndRun) return "runs";
      if (event->eventType == QBEventType::ThrowAway) return "throws away";
    }
    return Runs(quarterback);
  }

  // Decides again and again while everybody stands still.
  std::string_view DecidesWithin(ZarnUnit& quarterback, FP seconds) {
    std::string_view decision;
    for (FP time = 0; time < seconds && quarterback.lockBehaviourState.IsNone(); time += f.DeltaTime()) {
      decision = Decides(quarterback);
    }
    return decision;
  }
};

}  // namespace Kalvon::ZarnVorda
