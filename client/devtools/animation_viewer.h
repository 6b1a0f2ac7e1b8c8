/*
 * Holds what the viewer's handlers share: the scene's widgets, the figure's animator and the state
 * of playback and movement. The handlers write this state and the frame methods act on it, so a
 * new way to move the figure needs a MoveState, the fields it reads and a branch in OnFrame. The
 * figure is made on waking, before anything else may touch it.
 */
#pragma once
// One player on an empty field, to try his animations by hand. It drives the same graph as the match does, and needs
// neither a match nor the backend.

#include "client/devtools/motion_player.h"
#include "client/match/units/unit_view_animator.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

class AnimationViewer : public Component {
  DECLARE_FIELDS();

 public:
  struct Model {
    RECORD(type, prefab);
    ZarnPosition type{};
    engine::Asset<engine::Template> prefab;
  };

  void AttemptMoveUnit(Vec3 target);

 private:
  enum class MoveState { None, Default, Input, Anim };  // the second walks to the goal, the third to a tapped point

  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

  // The animator's object is what gets moved and turned, so ChangeModel must have set
  // m_currentAnimator before.
  Object& Figure() const { return m_currentAnimator->GetObject(); }
  void ChangeModel();
  void BindPlayback();
  void BindMovement();
  void BindParameters();

  void ChangeAnimation() { ChangeAnimation(m_animationList->Selected()); }
  void ChangeAnimation(const std::string& name);
  void SwitchOn(std::string_view parameter);
  void PlayMovement(std::string_view name);
  void OnInput_AnimType(int index);
  void OnInput_AnimData(int index);
  void ResetAnimator();
  void ReplayAnimator();

  void SetPlayback(bool play, float speedChange = 0);
  void ChangeCamera(std::size_t camera);
  void SwitchStadium();
  void OnInput_Speed(float share);
  void OnButton_Field();
  void OnButton_ParametersClose();
  void Walk(float step);
  void SetWalk(float forward, float strafing);

  Ref<engine::Dropdown> m_animationList, m_dropdownAnimType, m_dropdownAnimData, m_stanceList;
  Ref<Button> m_resumePauseButton, m_addSpeed, m_reduceSpeed, m_adjustCamera, m_changeStadiumButton, m_resetButton,
      m_replayButton, m_buttonField, m_parametersButton, m_parametersButtonClose;
  Ref<engine::TextInput> m_speedText, m_textVariantTrigger, m_textVariantIndex;
  Ref<engine::Slider> m_sliderSpeed, m_sliderRotation, m_sliderDirection;
  Ref<Text> m_textSpeed, m_sliderDirectionText;
  Ref<engine::Toggle> m_moveToggle, m_toggleSuccess;
  Ref<Object> m_stadium, m_parameters, m_characterContainer, m_ball;
  Ref<engine::BlendListCamera> m_inGameCamera, m_inGameZoomCamera, m_playerCamera;
  std::vector<Model> m_models;
  // Selects the entry of m_models to show; together with m_archetype it also selects the graph.
  ZarnPosition m_model = ZarnPosition::DLine;
  std::string m_archetype = "CornerbackVersatile";
  float m_modelScale = 1.15f;
  engine::Asset<AnimationDataAsset> m_animData;
  engine::Asset<ZarnArchetypeAnimator> m_animators;

  // Both are found in the copied figure. The bone may be missing, and then the ball is left where
  // it is.
  Ref<engine::Animator> m_currentAnimator;
  Ref<Object> m_currentModelBallBone;
  // The parameter to switch off before the next goes on; empty until the first.
  std::string m_lastAnim;
  UnitAnimationType m_animType = UnitAnimationType::None;
  MoveState m_moveState = MoveState::None;
  MotionPlayer m_motion;
  std::size_t m_camera = 0;
  bool m_play = true;
  // m_playbackSpeed drives the animator and m_speed the figure's movement; m_moveDistance is what
  // is left of the way to a tapped point.
  float m_playbackSpeed = 1, m_speed = 0.15f, m_moveDistance = 0;
  Vec3 m_direction{0};
};

}  // namespace Kalvon::ZarnVorda
