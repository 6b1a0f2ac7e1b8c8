/*
 * Translates the simulation's animation state into parameters of the model's animator graph.
 * UpdateAnimator brings stance, speed and direction from the simulation frame, PlayAnimation sets
 * a trigger with its variant, and OnFrame eases the speed into forward and sideways shares. Init
 * has to come first, since writes are dropped while there is no animator. The last trigger, stance
 * and success are remembered so that repeats are not written again. The rest of the code chooses
 * which graph or variant a unit gets.
 */
#include "client/match/units/unit_view_animator.h"

#include "client/match/stage/conversions.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kParameterRate = 7.5f;  // per second

// Closes a share of the gap per frame: at a step of 0.02 s the share is 0.15, so going from 0 to 1
// gives 0.15, then 0.2775.
float Eased(float value, float target) { return engine::Lerp(value, target, engine::Time().step * kParameterRate); }

}  // namespace

DEFINE_FIELDS(UnitViewAnimator, Component);

std::string_view UnitViewAnimator::ParameterOf(UnitAnimationTrigger anim) {
  using enum UnitAnimationTrigger;
  // These are keys into the graph, so their uneven spelling has to match the graph's own. Two
  // triggers may share a key, as Pass and PassHandoff do.
  static constexpr std::pair<UnitAnimationTrigger, std::string_view> kParameters[] = {
      {Idle, "idle"},
      {Kick, "Kick"},
      {Juke, "Juke"},
      {Pass, "Pass"},
      {PassHandoff, "Pass"},
      {PassMove, "Pass_Move"},
      {ReceptionStand, "Reception_Stand"},
      {ReceptionJump, "Reception_Jump"},
      {ReceptionMove, "Reception_Move"},
      {ReceptionMoveJump, "Reception_MoveJump"},
      {ReceptionFumble, "Reception_Fumble"},
      {ReceptionQB, "Reception_QB"},
      {Stun, "Stun"},
      {IdlePreKickOff, "IdlePreKickOff"},
      {Tackle, "tackle"},
      {Tackled, "Tackled"},
      {Block, "block"},
      {Snap, "snap"},
      {Victory1, "victory_1"},
      {Defeat, "defeat"},
      {Tired1, "tired_1"},
      {Tired2, "tired_2"},
      {Tired3, "tired_3"},
      {Tired4, "tired_4"},
      {TiredIdle, "tired_idle"},
      {Mark, "mark"},
      {DeployFall, "deploy_fall"},
      {DeployLanding, "deploy_landing"},
      {Touchdown1, "touchdown_1"},
      {Touchdown2, "touchdown_2"},
      {Touchdown3Start, "touchdown_3_start"},
      {Touchdown3End, "touchdown_3_end"},
      {VictoryStatic1, "victory_static_1"},
      {VictoryStatic2, "victory_static_2"},
      {VictoryStatic3, "victory_static_3"},
      {Victory2, "victory_2"},
      {VictoryQB1, "victory_qb_1"},
      {VictoryCB1, "victory_cb_1"},
      {BlockOffense, "block_offense"},
      {BlockDefense, "block_defense"},
      {Hold, "hold"},
      {TackleFailedStart, "tackle_failed_start"},
      {TackleFailedEnd, "tackle_failed_end"},
      {SackOffense, "sack_offense"},
      {SackDefense, "sack_defense"},
      {OffenseDelay, "offense_delay"},
      {DefenseDelay, "defense_delay"},
      {EndStruggling, "end_struggling"},
      {SnapIdle, "snap_idle"},
      {SnapIdleOffense, "snap_idle_offense"},
      {RunArmWave, "run_armwave"},
      {Touchdown4, "touchdown_4"},
      {SnapIdleTired, "snap_idle_tired"},
      {KickerIdle, "kicker_idle"},
      {BallHolder, "ball_holder"},
      {SackCelebration, "sack_celebration"},
      {PocketProtection, "pocket_protection"},
      {BreakBlocking, "break_blocking"},
      {TipPasses, "tip_passes"},
      {PancakeBlock, "pancake_block"},
      {PancakeStun, "pancake_stun"},
  };
  for (const auto& [trigger, parameter] : kParameters) {
    if (trigger == anim) return parameter;
  }
  return {};
}

void UnitViewAnimator::Init(engine::Asset<engine::AnimatorGraph> animController, float scale) {
  m_animator = GetObject().GetBelow<engine::Animator>(true);
  // OnFrame divides by it, so it must not be 0.
  m_scale = scale;
  if (!m_animator) {
    Logger::LogError("{} lacks the Animator that shows the simulation's animation states", GetObject().name);
    // Disabling stops the frame updates; other callers may still come in, which is why Set checks
    // for the animator.
    return SetEnabled(false);
  }
  if (animController) m_animator->graph = std::move(animController);
}

void UnitViewAnimator::UpdateAnimator(const Frame& frame, const ZarnUnit& unit) {
  const UnitAnimator& playing = unit.unitAnimator;
  SetStance(playing.stance);
  // The simulation gives the distance of one step: 0.1 in a step of 0.05 s makes 2 per second.
  SetTranslation(ToWorld(unit.movement.translation / frame.DeltaTime()));
  SetParams(ToFloat(playing.animDirection), playing.animSuccess, false);

  // A view that came in the middle of an animation has missed its event.
  if (m_lastAnim != UnitAnimationTrigger::None) return;
  // Asked again in each update until something has played. While the simulation is at None too,
  // PlayAnimation returns on its first line.
  PlayAnimation(playing.animTrigger, ToFloat(playing.animVariantTrigger), ToFloat(playing.animDirection),
                playing.animSuccess, playing.animVariantIndex);
}

void UnitViewAnimator::PlayAnimation(UnitAnimationTrigger anim, float variantTrigger, float direction, bool success,
                                     int variantIndex) {
  // The trigger is remembered before its key is looked up, so one without a key logs its error
  // once and not at each repeat.
  if (std::exchange(m_lastAnim, anim) == anim) return;
  // Direction, success and variant are written before the trigger, so they are in place when it is
  // set.
  SetParams(direction, success, true);
  Set("VariantTrigger", variantTrigger);
  Set("VariantIndex", static_cast<float>(variantIndex));
  const std::string_view parameter = ParameterOf(anim);
  if (parameter.empty()) return Logger::LogError("No Animation key found: {}", base::NameOf(anim));
  // Nothing here sets it back to 0.
  Set(parameter, 1);
}

// Maps degrees to -1 to 1: -90 gives -0.5, and 270 is held at 1.
void UnitViewAnimator::Tackled(float angle) { Set("Tackled_Direction", std::clamp(angle / 180, -1.0f, 1.0f)); }

void UnitViewAnimator::SetStance(UnitAnimationStance stance) {
  // The graph gets the enumerator's number, so reordering the stances changes what it plays. The
  // first Offball is not written, as m_stance starts there.
  if (std::exchange(m_stance, stance) != stance) Set("Stance", static_cast<float>(stance));
}

void UnitViewAnimator::SetParams(float direction, bool success, bool instant) {
  static const engine::Animator::Id kDirection("Direction");
  if (m_direction != direction || instant) {
    m_direction = Eased(m_direction, direction);
    Set(kDirection, direction);
  }
  // Counted from false, so a first false leaves the graph's starting value alone.
  if (std::exchange(m_success, success) != success) Set("SuccessState", success ? 1 : 0);
}

void UnitViewAnimator::OnFrame() {
  static const engine::Animator::Id kForward("Forward"), kStrafing("Strafing");
  // Turned into the unit's own axes, z ahead and x sideways. A larger model covers more ground per
  // stride, so 6 per second at scale 1.5 plays as 4.
  const Vec3 speed = GetObject().DirectionToLocal(m_moveDirection / m_scale);
  Set(kForward, m_forward = Eased(m_forward, speed.z));
  Set(kStrafing, m_strafing = Eased(m_strafing, speed.x));
}

void UnitViewAnimator::Set(engine::Animator::Id parameter, float value) {
  if (m_animator) m_animator->SetFloat(parameter, value);
}

DEFINE_FIELDS(ZarnArchetypeAnimator, DataAsset, m_animators);

engine::Asset<engine::AnimatorGraph> ZarnArchetypeAnimator::GetArchetypeAnimator(ZarnPosition position,
                                                                                 std::string_view archetype) const {
  for (const PositionAnimator& role : m_animators) {
    if (role.positionId != position) continue;
    for (const ArchetypeAnimator& entry : role.archetypeAnimator) {
      // An entry without a graph is passed over and the search goes on. If nothing is found, the
      // null tells Init to keep the model's own graph.
      if (entry.archetypeId == archetype && entry.animator) return entry.animator;
    }
  }
  return nullptr;
}

DEFINE_FIELDS(AnimationRandomSubStateEntry, StateBehaviour, m_randomParameter, m_variations, m_maxVariants);

void AnimationRandomSubStateEntry::OnStateEnter(engine::Animator& animator) {
  if (std::ranges::count(m_variations, animator.graph, &AnimationVariation::controller) > 0) return;
  // A limit below 1 leaves no range to draw from, so the parameter becomes 0.
  animator.SetInteger(m_randomParameter, m_maxVariants < 1 ? 0 : engine::RandomInt(0, m_maxVariants));
}

void QBAnimationLayer::ResetLayer(engine::Animator& animator) const {
  // Addresses this layer alone; the graph's other layers play on.
  animator.Play("Empty", layerIdx);
  root->SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
