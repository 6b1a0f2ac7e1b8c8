/*
 * Plays animations on one figure and moves it about. OnWake makes the figure and its animator, on
 * which the bindings of OnStart rely. An animation starts from the list of graph parameters or,
 * once a type is chosen, from the animation data; both paths end in SwitchOn, which turns the last
 * parameter off and the new one on. m_moveState then decides what OnFrame does: carry the figure
 * to the goal, walk it to a tapped point, play the motion of the data or leave it alone.
 * OnLateFrame puts the ball on the figure's bone.
 */
#include "client/devtools/animation_viewer.h"

#include "client/devtools/option_widgets.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float PARAM_SPEED_MIN = 0, PARAM_SPEED_MAX = 4;
constexpr char PARAM_FORWARD[] = "Forward", PARAM_STRAFING[] = "Strafing", PARAM_STANCE[] = "Stance",
               PARAM_VARIANT_TRIGGER[] = "VariantTrigger", PARAM_VARIANT_INDEX[] = "VariantIndex",
               PARAM_DIRECTION[] = "Direction", PARAM_SUCCESS[] = "SuccessState";

constexpr float kGoalZ = -11, kWalkSmoothing = 7.5f, kPlaybackStep = 0.5f;
// An index into the array of ChangeCamera, so the order there must match.
constexpr std::size_t kPlayerCamera = 2, kCameras = 3;
const Vec3 kFacingTheViewer{0, 180, 0};

// What is no number leaves the last good one.
float NumberIn(const engine::TextInput& input, float lastGood) {
  double number = 0;
  return engine::FromText(input.GetText(), number) ? static_cast<float>(number) : lastGood;
}

// Set without notice, so that filling a list does not start an animation.
void ShowOptions(engine::Dropdown& dropdown, std::vector<std::string> options, int index = 0) {
  dropdown.options = std::move(options);
  dropdown.SetWithoutNotify(index);
}

}  // namespace

// ---- The scene

DEFINE_FIELDS(AnimationViewer, Component, m_animationList, m_resumePauseButton, m_addSpeed, m_reduceSpeed,
              m_adjustCamera, m_changeStadiumButton, m_resetButton, m_replayButton, m_speedText, m_stadium,
              m_dropdownAnimType, m_sliderSpeed, m_textSpeed, m_moveToggle, m_sliderRotation, m_buttonField,
              m_parameters, m_parametersButton, m_parametersButtonClose, m_stanceList, m_textVariantTrigger,
              m_textVariantIndex, m_sliderDirectionText, m_sliderDirection, m_toggleSuccess, m_inGameCamera,
              m_inGameZoomCamera, m_playerCamera, m_characterContainer, m_models, m_ball, m_model, m_archetype,
              m_modelScale, m_animData, m_dropdownAnimData, m_animators);

void AnimationViewer::OnWake() {
  ChangeModel();
  ChangeCamera(0);
}

// Throws when m_models has no entry for m_model. The scale is multiplied onto the prefab's own,
// and without a graph for the archetype the animator keeps the one it came with.
void AnimationViewer::ChangeModel() {
  const auto model = std::ranges::find(m_models, m_model, &Model::type);
  if (model == m_models.end()) throw std::runtime_error(fmt::format("No model for {}", base::NameOf(m_model)));
  Object& figure = engine::Copy(*model->prefab->root, m_characterContainer);
  figure.SetLocalEuler(kFacingTheViewer);
  figure.SetLocalScale(figure.LocalScale() * m_modelScale);
  m_currentModelBallBone = figure.FindBelow("Base_Aux_BallRotation");
  m_currentAnimator = figure.GetBelow<engine::Animator>(true);
  if (auto graph = m_animators ? m_animators->GetArchetypeAnimator(m_model, m_archetype) : nullptr) {
    m_currentAnimator->graph = graph;
  }
}

void AnimationViewer::OnStart() {
  engine::Log(engine::LogKind::Log, "- START ANIMATION VIEWER -");
  BindPlayback();
  BindMovement();
  BindParameters();
}

void AnimationViewer::BindPlayback() {
  using Kind = engine::Animator::Kind;
  std::vector<std::string> animations;
  for (const auto& parameter : m_currentAnimator->Parameters()) {
    // SwitchOn sets its parameter as a bool, so the numeric ones are left out of the list.
    if (parameter.kind == Kind::Trigger || parameter.kind == Kind::Bool) animations.push_back(parameter.name);
  }
  ShowOptions(*m_animationList, animations);
  ShowOptions(*m_dropdownAnimType, NamesOf<UnitAnimationType>());
  m_dropdownAnimData->SetActive(false);
  m_speedText->SetText("1");

  m_animationList->changed.Add(*this, [this](int) {
    engine::Log(engine::LogKind::Log, fmt::format("CHANGED TO {} ANIMATION", m_animationList->Selected()));
    ChangeAnimation();
  });
  m_dropdownAnimType->changed.Add(*this, [this](int index) { OnInput_AnimType(index); });
  m_dropdownAnimData->changed.Add(*this, [this](int index) { OnInput_AnimData(index); });
  OnTap(m_resumePauseButton, *this, [this] { SetPlayback(!m_play); });
  OnTap(m_addSpeed, *this, [this] { SetPlayback(m_play, kPlaybackStep); });
  OnTap(m_reduceSpeed, *this, [this] { SetPlayback(m_play, -kPlaybackStep); });
  OnTap(m_resetButton, *this, [this] { ResetAnimator(); });
  OnTap(m_replayButton, *this, [this] { ReplayAnimator(); });
  OnTap(m_adjustCamera, *this, [this] { ChangeCamera((m_camera + 1) % kCameras); });
  OnTap(m_changeStadiumButton, *this, [this] { SwitchStadium(); });
}

// The handlers are attached before the sliders get their values, so that the start values pass
// through them: half of the speed slider is a speed of 2, and half of the rotation slider adds no
// turn.
void AnimationViewer::BindMovement() {
  m_sliderSpeed->changed.Add(*this, [this](float share) { OnInput_Speed(share); });
  m_sliderRotation->changed.Add(
      *this, [this](float share) { Figure().SetLocalEuler(kFacingTheViewer + Vec3(0, (share - 0.5f) * 360, 0)); });
  OnTap(m_buttonField, *this, [this] { OnButton_Field(); });
  m_sliderRotation->SetValue(0.5f);
  m_sliderSpeed->SetValue(0.5f);
  m_moveToggle->SetWithoutNotify(false);
}

void AnimationViewer::BindParameters() {
  OnTap(m_parametersButton, *this, [this] { m_parameters->SetActive(true); });
  OnTap(m_parametersButtonClose, *this, [this] { OnButton_ParametersClose(); });
  m_sliderDirection->changed.Add(*this, [this](float direction) {
    m_sliderDirectionText->text = fmt::format("Direction ({})", engine::FormatNumber(direction, "0.##"));
  });

  const engine::Animator& animator = *m_currentAnimator;
  ShowOptions(*m_stanceList, NamesOf<UnitAnimationStance>(), animator.GetInteger(PARAM_STANCE));
  m_textVariantTrigger->SetText(fmt::to_string(animator.GetFloat(PARAM_VARIANT_TRIGGER)));
  m_textVariantIndex->SetText(fmt::to_string(animator.GetFloat(PARAM_VARIANT_INDEX)));
  m_sliderDirection->SetValue(animator.GetFloat(PARAM_DIRECTION));
  // Zero and above show as success; closing the panel writes 1 or -1.
  m_toggleSuccess->SetOn(animator.GetFloat(PARAM_SUCCESS) >= 0);
}

// ---- Animations

void AnimationViewer::ChangeAnimation(const std::string& name) {
  PlayMovement(name);
  SwitchOn(name);
}

// The old parameter goes off before the new one goes on; in the other order, replaying the same
// one would leave it off.
void AnimationViewer::SwitchOn(std::string_view parameter) {
  if (!m_lastAnim.empty()) m_currentAnimator->SetBool(m_lastAnim, false);
  m_lastAnim = parameter;
  m_currentAnimator->SetBool(parameter, true);
}

// Sorts the animation by how the figure moves with it. Names in kToTheGoal take their course from
// where the figure stands now. Those in kOnTheMove leave state and direction as they are, so a
// walk under way goes on. Any other name ends the movement.
void AnimationViewer::PlayMovement(std::string_view name) {
  constexpr std::string_view kToTheGoal[] = {"victory_1", "victory_2", "touchdown_3_start"};
  constexpr std::string_view kOnTheMove[] = {"idle", "Juke", "Pass_Move", "Reception_Move"};
  if (std::ranges::count(kToTheGoal, name)) {
    m_moveState = MoveState::Default;
    m_direction = Vec3(0, 0, kGoalZ) - Figure().Position();
  } else if (!std::ranges::count(kOnTheMove, name)) {
    m_moveState = MoveState::None;
    SetWalk(0, 0);
  }
}

// Without a type the graph's parameters are offered, with one the animations of m_animData, in the
// order by which OnInput_AnimData finds them again. The reset drops what the former choice was
// playing.
void AnimationViewer::OnInput_AnimType(int index) {
  m_animType = static_cast<UnitAnimationType>(index);
  m_dropdownAnimData->SetActive(m_animType != UnitAnimationType::None);
  m_animationList->SetActive(m_animType == UnitAnimationType::None);
  std::vector<std::string> names;
  for (int i = 0; m_animData && i < m_animData->GetAnimationCount(m_animType); ++i) {
    names.push_back(m_animData->GetAnimation(m_animType, i)->name);
  }
  ShowOptions(*m_dropdownAnimData, names);
  ResetAnimator();
}

void AnimationViewer::OnInput_AnimData(int index) {
  const BaseAnimationDataAsset* animation = m_animData ? m_animData->GetAnimation(m_animType, index) : nullptr;
  if (!animation) return;
  const auto* moving = dynamic_cast<const BaseMotionAnimationDataAsset*>(animation);
  // An animation without motion of its own gets an empty list. The figure's present rotation is
  // handed over as the start.
  m_motion = MotionPlayer(moving ? moving->motion : std::vector<MotionAnimationData>{}, Figure().Rotation());
  m_moveState = MoveState::Anim;
  SwitchOn(UnitViewAnimator::ParameterOf(base::EnumOf<UnitAnimationTrigger>(animation->trigger).value()));
}

// The selected animation may be one that leaves m_moveState alone; a state left over then finds no
// distance, direction or motion to act on. ChangeAnimation comes last, as it may measure the way
// to the goal from the position just set.
void AnimationViewer::ResetAnimator() {
  Figure().SetPosition(Vec3(0));
  Figure().SetEuler(kFacingTheViewer);
  m_sliderRotation->SetWithoutNotify(0.5f);
  // Without notice, since the handler would start the animation a second time.
  m_animationList->SetWithoutNotify(0);
  SetWalk(0, 0);
  m_moveDistance = 0;
  m_direction = Vec3(0);
  m_motion = {};
  ChangeAnimation();
}

void AnimationViewer::ReplayAnimator() {
  m_animType == UnitAnimationType::None ? ChangeAnimation() : OnInput_AnimData(m_dropdownAnimData->Index());
}

// ---- Controls

void AnimationViewer::SetPlayback(bool play, float speedChange) {
  m_play = play;
  m_playbackSpeed = NumberIn(*m_speedText, m_playbackSpeed);
  if (speedChange > 0 || m_playbackSpeed > 0) m_playbackSpeed += speedChange;
  m_speedText->SetText(fmt::to_string(m_playbackSpeed));
  m_resumePauseButton->GetLabel()->text = play ? "STOP" : "PLAY";
  m_currentAnimator->speed = play ? m_playbackSpeed : 0;
}

// One camera is on at a time. The button goes through 0, 1, 2 and back to 0.
void AnimationViewer::ChangeCamera(std::size_t camera) {
  m_camera = camera;
  const Ref<engine::BlendListCamera> cameras[kCameras] = {m_inGameCamera, m_inGameZoomCamera, m_playerCamera};
  for (std::size_t i = 0; i < kCameras; ++i) cameras[i]->SetEnabled(i == camera);
}

void AnimationViewer::SwitchStadium() {
  m_stadium->SetActive(!m_stadium->ActiveSelf());
  m_changeStadiumButton->GetLabel()->text = m_stadium->ActiveSelf() ? "Stadium: ON" : "Stadium: OFF";
}

void AnimationViewer::OnInput_Speed(float share) {
  m_speed = engine::Lerp(PARAM_SPEED_MIN, PARAM_SPEED_MAX, share);
  m_textSpeed->text = "Speed: " + engine::FormatNumber(m_speed, "0.00");
}

// The panel's values reach the graph here, not while they are edited; text that is no number keeps
// the graph's value.
void AnimationViewer::OnButton_ParametersClose() {
  engine::Animator& animator = *m_currentAnimator;
  animator.SetInteger(PARAM_STANCE, m_stanceList->Index());
  animator.SetFloat(PARAM_VARIANT_TRIGGER, NumberIn(*m_textVariantTrigger, animator.GetFloat(PARAM_VARIANT_TRIGGER)));
  animator.SetFloat(PARAM_VARIANT_INDEX, NumberIn(*m_textVariantIndex, animator.GetFloat(PARAM_VARIANT_INDEX)));
  animator.SetFloat(PARAM_DIRECTION, m_sliderDirection->Value());
  animator.SetFloat(PARAM_SUCCESS, m_toggleSuccess->On() ? 1 : -1);
  m_parameters->SetActive(false);
  SetShown(m_ball, static_cast<UnitAnimationStance>(m_stanceList->Index()) != UnitAnimationStance::Offball);
}

// ---- Movement

void AnimationViewer::OnButton_Field() {
  if (m_camera == kPlayerCamera) return;
  const engine::Ray ray = engine::MainCamera()->ScreenRay(engine::PointerPosition());
  // A ray that does not meet the plane gives no distance, and the tap is ignored.
  if (const auto distance = engine::Plane{}.Meet(ray)) AttemptMoveUnit(ray.origin + ray.direction * *distance);
}

void AnimationViewer::AttemptMoveUnit(Vec3 target) {
  const Vec3 way = target - Figure().Position();
  m_moveDistance = glm::length(way);
  m_direction = engine::Normalised(way);
  OnInput_Speed(m_sliderSpeed->Value());
  ChangeAnimation("idle");
  // Set last, over whatever state the change of animation has left.
  m_moveState = MoveState::Input;
}

void AnimationViewer::OnFrame() {
  const float step = engine::Time().step;
  Object& figure = Figure();
  // Of the three branches this one alone waits during a pause; it ends once z is -11 or less.
  if (m_moveState == MoveState::Default && m_play && figure.Position().z > kGoalZ) {
    figure.SetPosition(figure.Position() + m_direction * m_speed * step);
    figure.SetEuler(kFacingTheViewer);
  } else if (m_moveState == MoveState::Input) {
    Walk(step);
  } else if (m_moveState == MoveState::Anim) {
    m_motion.Update(figure, step, m_currentAnimator->GetFloat(PARAM_DIRECTION) < 0);
  }
}

// The remaining distance caps the step: at speed 2 and a frame of 0.02 seconds the figure goes
// 0.04, or 0.01 if no more is left. At the target the length is 0, so the walk in the graph fades
// out by itself.
void AnimationViewer::Walk(float step) {
  Object& figure = Figure();
  const float length = std::min(m_speed * step, m_moveDistance);
  // With the toggle on, the figure walks on the spot, and as the distance is not used up it does
  // not arrive.
  if (!m_moveToggle->On()) {
    m_moveDistance -= length;
    figure.SetPosition(figure.Position() + m_direction * length);
  }
  // The division below needs a step above zero.
  if (step <= 0) return;
  // The velocity along the figure's own axes and in its own scale: z is forward, x sideways. A
  // frame of 0.02 seconds closes 0.15 of the gap to it.
  const Vec3 own = figure.DirectionToLocal(m_direction * length / step / figure.LocalScale().x);
  const float share = kWalkSmoothing * step;
  SetWalk(engine::Lerp(m_currentAnimator->GetFloat(PARAM_FORWARD), own.z, share),
          engine::Lerp(m_currentAnimator->GetFloat(PARAM_STRAFING), own.x, share));
}

void AnimationViewer::SetWalk(float forward, float strafing) {
  m_currentAnimator->SetFloat(PARAM_FORWARD, forward);
  m_currentAnimator->SetFloat(PARAM_STRAFING, strafing);
}

// Done late, after OnFrame has moved the figure, so that the ball does not trail behind it.
void AnimationViewer::OnLateFrame() {
  if (!m_ball || !m_currentModelBallBone) return;
  m_ball->SetPosition(m_currentModelBallBone->Position());
  m_ball->SetRotation(m_currentModelBallBone->Rotation());
}

}  // namespace Kalvon::ZarnVorda
