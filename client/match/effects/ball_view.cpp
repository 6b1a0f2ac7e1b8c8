/*
 * Turns the match's events into a follow state, and once a frame places the model by that state:
 * at the simulated ball, in a hand or on an arc. Event handlers fill m_flight or the two unit
 * references and change the state; OnLateFrame reads them. In Stay and OnGround it leaves the
 * model alone, because routines have charge of it then. A jump from one place to another is
 * smoothed by SetSmoothTransition, which notes where the model is now, and by
 * UpdateSmoothTransition, which blends from there to a target that may itself be moving.
 */
#include "client/match/effects/ball_view.h"

#include "client/match/effects/ball_render.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/units/animation_events.h"
#include "client/match/units/unit.h"
#include "client/ui/common/timed_routines.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kGravity = 9.8f;
constexpr float kCatchHeight = 1;
constexpr float kHandOffGap = 0.75f;  // short of the receiver
constexpr float kHandOverSeconds = 0.15f, kBallFadeSeconds = 0.33f;
constexpr float kRollSpeed = 2.5f;

// Null when the unit has no view; the callers then drop the event or leave the ball where it is.
Object* BallPivotOf(EntityRefOf<ZarnUnit> unit) {
  const Unit* view = Unit::Of(unit);
  return view ? view->BallPivot() : nullptr;
}

}  // namespace

DEFINE_FIELDS(BallView, Component, m_ballRenderPrefab, m_trailOffset, m_trailPassOffset, m_beforeKickYOffset);

// A throw that lands at the height it left from, under gravity g and after t seconds, peaks at g *
// t * t / 8. Two seconds give 4.9; a Hail Mary of the same length is kept flatter, at 2.94.
float BallView::GetBallHeightOnPass(float time, TransferType transferType) {
  return time * time * (transferType == TransferType::PassHailMary ? 0.735f : kGravity / 8);
}

float BallView::GetBallHeightOnFieldGoal(Vec3 start, Vec3 end) {
  const float distance = glm::distance(start, end);
  return engine::Lerp(0.8f, 2.2f, distance > 4 ? 1 : distance / 8);
}

void BallView::OnWake() {
  m_ballRender = Copy(*m_ballRenderPrefab->root).Get<BallRender>();
  AnimationEventsDispatcher::Instance().floatActions.AddAction(AnimationEventsDispatcher::kFadeBall, *this,
                                                               [this](float alpha) { FadeBall(alpha); });
  // The handlers use GameData() without asking whether it is there, so each is registered through
  // this check.
  const auto inMatch = [](auto handler) {
    return [handler](const auto& event) {
      if (QuantumHelper::GameData()) handler(event);
    };
  };
  EventTransferBallToUnit::OnRaised.Add(*this, inMatch([this](const auto& event) { TransferBallToUnit(event); }));
  EventKickBall::OnRaised.Add(*this, inMatch([this](const auto& event) { KickBall(event); }));
  EventFumble::OnRaised.Add(*this, inMatch([this](const auto& event) { Fumble(event); }));
  EventUnitWillCatchBall::OnRaised.Add(*this, inMatch([this](const auto& event) { UnitWillCatchBall(event); }));
  EventGiveBallToUnit::OnRaised.Add(*this, inMatch([this](const auto&) { GiveBallToUnit(); }));
  EventPhaseChange::OnRaised.Add(*this, inMatch([this](const auto& event) { PhaseChange(event.phase); }));
  if (QuantumHelper::GameData()) GiveBallToUnit();  // a player who rejoins has missed that
}

void BallView::OnDestroy() {
  if (m_ballRender) Destroy(Model());
}

Object& BallView::Model() const { return m_ballRender->GetObject(); }

void BallView::FadeBall(float alpha, float time, float delay) {
  // The trail already drawn is left to run out; only new pieces stop.
  if (std::abs(alpha) < 0.01f) m_ballRender->StopTrail(false);
  m_ballRender->ChangeAlphaOverTime(time, alpha, delay);
}

// ---- Placing the model

void BallView::OnLateFrame() {
  // Following the simulated ball needs no current frame, so it comes before that check.
  if (m_followState == FollowState::Quantum) return FollowSimulatedBall();
  if (!QuantumHelper::CurrentFrame()) return;
  if (m_followState == FollowState::Unit) FollowHolder();
  if (m_followState == FollowState::Pass) Fly();
}

void BallView::FollowSimulatedBall() {
  Vec3 position = GetObject().Position();
  // Blended before the tee offset is added, so the offset counts in full from the first frame.
  UpdateSmoothTransition(position);
  if (const ZarnGameData* game = QuantumHelper::GameData()) {
    const GameState& state = game->currentState;
    const bool isTeedUp = state.firstKickoff || (!game->OnSnap() && state.gamePhase < state.mainPhase);
    if (isTeedUp) position.y += m_beforeKickYOffset;
  }
  Model().SetPosition(position);
  Model().SetRotation(GetObject().Rotation());
  m_ballRender->SetTrailOffset(m_trailOffset);
}

void BallView::FollowHolder() {
  // The holder comes first, if the match still has him. While a pass is about to be caught there
  // may be none yet, and the expected catcher's hand is used.
  const Object* hand =
      BallPivotOf(QuantumHelper::FindUnit(m_currentUnitHasBall) ? m_currentUnitHasBall : m_unitWillCatchBall);
  if (!hand) return;
  Vec3 position = hand->Position();
  // During the transition the ball keeps its rotation, and takes that of the hand once it has
  // arrived.
  if (!UpdateSmoothTransition(position)) Model().SetRotation(hand->Rotation());
  Model().SetPosition(position);
}

void BallView::Fly() {
  m_flight.time += engine::Time().step;
  // A flight without duration is over at once, and nothing is divided by zero.
  const float share = m_flight.time < m_flight.duration ? m_flight.time / m_flight.duration : 1;
  // Slightly before the end, so that the fall takes over from a ball still moving. Fall sets
  // OnGround, which ends the calls to Fly.
  if (share >= 0.98f && m_flight.endsInFall) return StartFall(StopPlayType::PassIncomplete);

  // The aim slides from the fixed end to the hand as the flight goes on, so the ball is exactly in
  // the hand at share 1, however far that has moved.
  const Vec3 end = m_flight.endsIn ? engine::Lerp(m_flight.end, m_flight.endsIn->Position(), share) : m_flight.end;
  Vec3 position = engine::Lerp(m_flight.start, end, share);
  // A parabola: nothing at both ends and the full height in the middle. With a height of 4.9, a
  // quarter of the way adds 3.675.
  position.y += m_flight.height * 4 * share * (1 - share);
  // Level direction of the simulated ball from the start of the flight. Bounce rolls the ball on
  // along it after the flight is over.
  m_lastPassDirection = engine::Normalised((GetObject().Position() - m_flight.start) * Vec3(1, 0, 1));

  // The nose points along this frame's step, so it has to be worked out before the model is moved.
  // A step of zero has no direction.
  if (position != Model().Position()) Model().SetRotation(engine::LookRotation(position - Model().Position()));
  Model().SetPosition(position);
  m_ballRender->SetTrailOffset(m_trailPassOffset);
}

// Stopping first matters, because StartTrail ignores a trail that is emitting. Pass reads the game
// and its current frame, so both must exist.
void BallView::ChangeFollowState(FollowState state) {
  m_followState = state;
  m_ballRender->StopTrail(true);
  if (state != FollowState::Pass) return;
  const Ball& ball = *QuantumHelper::GameData()->GetBall(*QuantumHelper::CurrentFrame());
  m_ballRender->StartTrail(ball.transferType, ball.wobblyThrow);
}

void BallView::StartFlight(const Flight& flight) {
  // The copy also sets the flight's clock back to zero.
  m_flight = flight;
  ChangeFollowState(FollowState::Pass);
}

// A time of 0 cancels a transition, and the model jumps to its target in the next frame.
void BallView::SetSmoothTransition(float time) {
  m_smoothPos = Model().Position();
  m_smoothTime = m_smoothTimeMax = time;
}

// Takes the target and gives back the blended place. With 0.15 seconds and steps of 0.05, the
// first call returns a third of the way. False means that position is untouched.
bool BallView::UpdateSmoothTransition(Vec3& position) {
  if (m_smoothTime <= 0) return false;
  m_smoothTime -= engine::Time().step;
  position = engine::Lerp(m_smoothPos, position, 1 - m_smoothTime / m_smoothTimeMax);
  return true;
}

// ---- What the match says. Two events of one tick may come in either order.

void BallView::TransferBallToUnit(const EventTransferBallToUnit& event) {
  const Object* from = BallPivotOf(event.startUnit);
  if (!from) return;
  Flight flight{
      .start = from->Position(), .end = ToWorld(event.endPoint, kCatchHeight), .duration = ToFloat(event.time)};
  // These two go straight, without an arc, and follow the receiver's hand. Their fixed end is
  // drawn back 0.75 along the way.
  if (event.startUnit == QuantumHelper::GameData()->currentState.ballSnapper ||
      event.transferType == TransferType::HandOff) {
    flight.endsIn = BallPivotOf(event.endUnit);
    if (!flight.endsIn) return;
    flight.end -= engine::Normalised(ToWorld(event.endPoint - event.startPoint)) * kHandOffGap;
  } else if (event.transferType != TransferType::Snap) {
    flight.height = GetBallHeightOnPass(flight.duration, event.transferType);
    // Other passes stay at their end until an event takes the ball from there.
    flight.endsInFall = event.transferType == TransferType::PassOutOfBounds;
  }
  SetSmoothTransition(kHandOverSeconds);
  StartFlight(flight);
}

void BallView::KickBall(const EventKickBall& event) {
  Flight flight{.start = ToWorld(event.startPoint), .end = ToWorld(event.endPoint), .duration = ToFloat(event.time)};
  flight.height = GetBallHeightOnPass(flight.duration, TransferType::Kick);
  if (event.kickType == KickType::FieldGoal) {
    flight.endsInFall = true;
    // Comes before start.y is replaced, so the distance is between the two points of the event and
    // not from the height of the model.
    flight.height = GetBallHeightOnFieldGoal(flight.start, flight.end);
    flight.start.y = Model().Position().y;
  }
  StartFlight(flight);
}

void BallView::Fumble(const EventFumble& event) {
  const Object* from = BallPivotOf(event.startUnit);
  if (!from) return;
  SetSmoothTransition(kHandOverSeconds);
  // A straight line with no arc. Since endsInFall is unset, the ball waits at the end for the next
  // event.
  StartFlight({.start = from->Position(), .end = ToWorld(event.endPoint), .duration = ToFloat(event.time)});
}

void BallView::UnitWillCatchBall(const EventUnitWillCatchBall& event) {
  // The flight of a hand-off already ends in the receiver's hand.
  if (event.transfer == TransferType::HandOff) return;
  m_unitWillCatchBall = event.unit;
  m_currentUnitHasBall = QuantumHelper::GameData()->currentState.unitHasBall;  // not the thrower any more
  ChangeFollowState(FollowState::Unit);
  // Carries the ball from its place on the arc into the hand within the time the match gives.
  SetSmoothTransition(ToFloat(event.transitionTime));
}

void BallView::GiveBallToUnit() {
  // A ball that is bouncing finishes that first; Stay asks for the holder afterwards.
  if (m_followState == FollowState::OnGround) return;
  const GameState& state = QuantumHelper::GameData()->currentState;
  const EntityRefOf<ZarnUnit> holder = state.unitHasBall;
  const EntityRefOf<ZarnUnit> former = std::exchange(m_currentUnitHasBall, holder);
  // Between two plays the ball still is where the last one ended.
  const bool isLive = state.gamePhase != GamePhase::Setup && state.gamePhase != GamePhase::PreSnap;
  const float seconds = isLive ? kHandOverSeconds : 0;
  if (holder.IsNone()) {
    // With no holder, a ball in flight goes on flying. Only one that was in a hand returns to the
    // simulated ball.
    if (m_followState != FollowState::Unit) return;
    ChangeFollowState(FollowState::Quantum);
    return SetSmoothTransition(seconds);
  }
  // For the expected catcher UnitWillCatchBall has already begun a transition, and starting anew
  // would lengthen it.
  if (holder != former && holder != m_unitWillCatchBall) SetSmoothTransition(seconds);
  ChangeFollowState(FollowState::Unit);
  m_unitWillCatchBall = {};
}

void BallView::PhaseChange(GamePhase phase) {
  const ZarnGameData& game = *QuantumHelper::GameData();
  const Ball& ball = *game.GetBall(*QuantumHelper::CurrentFrame());
  const StopPlayType stopType = game.currentState.stopType;
  switch (phase) {
    case GamePhase::Setup:
      // Ends a fall that is still going, with its spin and bounces, before Stay takes over.
      StopAll();
      Run(Stay(0.25f));
      break;
    case GamePhase::PreSnap:
      // It comes up on the tee or in the hand of the snapper, and has to get there first.
      m_ballRender->SetAlpha(0);
      FadeBall(1, Unit::kTeleportFadeSeconds, Unit::kTeleportFadeSeconds);
      break;
    case GamePhase::DeadBall:
      // After these the ball goes on with what it was doing.
      if (stopType == StopPlayType::Touchdown || stopType == StopPlayType::Touchback ||
          stopType == StopPlayType::FieldGoal) {
        break;
      }
      m_ballRender->StopTrail(true);
      if (stopType == StopPlayType::KnockDown) m_ballRender->EnableKnockDown(true);
      StartFall(stopType);
      break;
    default:
      m_ballRender->SetAlpha(1);
      // Does nothing if the event of the throw came first and the trail is running.
      m_ballRender->StartTrail(ball.transferType, ball.wobblyThrow);
      m_ballRender->EnableKnockDown(false);
  }
}

// ---- Between the plays

// It asks who has the ball, because the event that told may have come while the ball still lay on the ground.
Routine BallView::Stay(float duration) {
  ChangeFollowState(FollowState::Stay);
  // Otherwise an old endsInFall would make the next fall skip its drop.
  m_flight = {};
  m_ballRender->EnableKnockDown(false);
  co_await engine::Seconds{duration};
  const ZarnGameData* game = QuantumHelper::GameData();
  // An event may have put the ball elsewhere during the wait, and that one wins.
  if (!game || m_followState != FollowState::Stay) co_return;
  m_currentUnitHasBall = game->currentState.unitHasBall;
  ChangeFollowState(m_currentUnitHasBall.IsNone() ? FollowState::Quantum : FollowState::Unit);
  SetSmoothTransition(0);
}

void BallView::StartFall(StopPlayType stopType) {
  // Both Fly and the dead ball phase can ask for the same fall; the second request is ignored.
  if (m_fall) return;
  // After other endings the ball does not bounce, but fades where it is after a second.
  if (stopType != StopPlayType::PassIncomplete && stopType != StopPlayType::KnockDown) {
    return FadeBall(0, kBallFadeSeconds, 1);
  }
  if (m_followState != FollowState::OnGround) m_fall = Run(Fall(stopType == StopPlayType::KnockDown));
}

Routine BallView::Fall(bool knockedDown) {
  // Set directly, because ChangeFollowState would wipe the trail.
  m_followState = FollowState::OnGround;
  // A flight that ends in a fall is already down, so its bounces are measured from 1 instead.
  const float height = m_flight.endsInFall ? 1 : Model().Position().y;
  const Vec3 ground = GetObject().Position();
  Model().SetPosition({ground.x, Model().Position().y, ground.z});
  Model().SetRotation(GetObject().Rotation());
  // Runs beside the bounces. Those of a dropped pass last 0.2 + 0.35 + 0.35 + 0.25 + 0.25 = 1.4
  // seconds too.
  Run(CoroutinesUtils::DuringTimeLambda(1.4f, [this] {
    Model().SetRotation(Model().Rotation() * engine::AngleAxis(100, {1, 0, 0}));
  }));

  // From a height of 2 a dropped pass goes down to 0, up to 1.5, down, up to 1 and down. One
  // knocked down first rises to 4.
  if (!m_flight.endsInFall) {
    const float batted = knockedDown ? 2 * height : 0;
    co_await Bounce(height, batted, knockedDown ? 0.5f : 0.2f, kRollSpeed);
    if (knockedDown) co_await Bounce(batted, 0, 0.5f, kRollSpeed);
  }
  const float firstBounce = knockedDown ? 0.5f : 0.35f;
  co_await Bounce(0, 0.75f * height, firstBounce, kRollSpeed);
  co_await Bounce(0.75f * height, 0, firstBounce, kRollSpeed);
  co_await Bounce(0, 0.5f * height, knockedDown ? 0.45f : 0.25f, 0.75f * kRollSpeed);
  // Not waited for, so the ball fades during its last drop.
  FadeBall(0, kBallFadeSeconds);
  co_await Bounce(0.5f * height, 0, 0.25f, 0.75f * kRollSpeed);
}

Routine BallView::Bounce(float from, float to, float seconds, float speed) {
  return CoroutinesUtils::Lerp(seconds, 0, 1, [this, from, to, speed](float share) {
    // The roll is added to the present place step by step, while the height depends on the share
    // alone. At 2.5 a bounce of 0.2 seconds rolls about 0.5.
    const Vec3 rolled = Model().Position() + m_lastPassDirection * speed * engine::Time().step;
    Model().SetPosition({rolled.x, engine::SmoothStep(from, to, share), rolled.z});
  });
}

}  // namespace Kalvon::ZarnVorda
