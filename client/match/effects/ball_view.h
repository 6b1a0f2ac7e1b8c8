#pragma once
// Decides where the ball is seen. The match's ball slides over the ground; this one lies in a hand, flies its own arc
// for as long as the match says, and bounces when nobody catches it.
//
//   Quantum <--> Unit --> Pass --> Unit (caught)
//      ^          ^         '----> OnGround (dropped)
//      '-- Stay --'  between two plays

#include "client/engine.h"
#include "client/match/effects/ball_render.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct EventFumble;
struct EventKickBall;
struct EventTransferBallToUnit;
struct EventUnitWillCatchBall;

class BallView : public Component {
  DECLARE_FIELDS();

 public:
  enum class FollowState { Quantum, Unit, Pass, Stay, OnGround };

  // Of the arc, above the straight line.
  static float GetBallHeightOnPass(float time, TransferType transferType);
  static float GetBallHeightOnFieldGoal(Vec3 start, Vec3 end);

  FollowState State() const { return m_followState; }
  BallRender& Render() const { return *m_ballRender; }
  void FadeBall(float alpha, float time = 0.5f, float delay = 0);

 private:
  struct Flight {
    Vec3 start{0}, end{0};
    float duration = 0, height = 0;
    Ref<Object> endsIn{};     // a hand that moves meanwhile
    bool endsInFall = false;  // no event ends it
    float time = 0;
  };

  void OnWake() override;
  void OnDestroy() override;
  void OnLateFrame() override;
  Object& Model() const;

  void FollowSimulatedBall();
  void FollowHolder();
  void Fly();
  void ChangeFollowState(FollowState state);
  void StartFlight(const Flight& flight);
  void SetSmoothTransition(float time);
  bool UpdateSmoothTransition(Vec3& position);

  void TransferBallToUnit(const EventTransferBallToUnit& event);
  void KickBall(const EventKickBall& event);
  void Fumble(const EventFumble& event);
  void UnitWillCatchBall(const EventUnitWillCatchBall& event);
  void GiveBallToUnit();
  void PhaseChange(GamePhase phase);

  Routine Stay(float duration);
  void StartFall(StopPlayType stopType);
  Routine Fall(bool knockedDown);
  Routine Bounce(float from, float to, float seconds, float speed);

  engine::Asset<engine::Template> m_ballRenderPrefab;
  float m_trailOffset = 0, m_trailPassOffset = 1, m_beforeKickYOffset = 0.1f;

  Ref<BallRender> m_ballRender;
  FollowState m_followState = FollowState::Quantum;
  EntityRefOf<ZarnUnit> m_unitWillCatchBall{}, m_currentUnitHasBall{};
  Flight m_flight;
  Vec3 m_lastPassDirection{0};
  Vec3 m_smoothPos{0};
  float m_smoothTime = 0, m_smoothTimeMax = 0;
  engine::RoutineHandle m_fall;
};

}  // namespace Kalvon::ZarnVorda
