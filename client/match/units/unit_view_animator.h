#pragma once
// The match decides which animation a unit plays. This writes it, and his speed, into the parameters of his model's
// graph; what they look like, and how a state ends, is the graph's business.

#include "client/engine.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class Frame;
struct ZarnUnit;

class UnitViewAnimator : public Component {
  DECLARE_FIELDS();

 public:
  static std::string_view ParameterOf(UnitAnimationTrigger anim);  // empty for None

  void Init(engine::Asset<engine::AnimatorGraph> animController, float scale);  // null keeps the model's graph
  void UpdateAnimator(const Frame& frame, const ZarnUnit& unit);

  // The same one twice in a row starts nothing.
  void PlayAnimation(UnitAnimationTrigger anim, float variantTrigger, float direction, bool success, int variantIndex);
  void Tackled(float angle);
  void SetStance(UnitAnimationStance stance);
  void SetParams(float direction, bool success, bool instant);
  void SetTranslation(Vec3 translation) { m_moveDirection = translation; }  // per second

 private:
  void OnFrame() override;
  void Set(engine::Animator::Id parameter, float value);

  Ref<engine::Animator> m_animator;
  UnitAnimationStance m_stance = UnitAnimationStance::Offball;
  UnitAnimationTrigger m_lastAnim = UnitAnimationTrigger::None;
  Vec3 m_moveDirection{0};
  float m_forward = 0, m_strafing = 0, m_direction = 0, m_scale = 1;
  bool m_success = false;
};

// Graphs for those who move in a way of their own.
class ZarnArchetypeAnimator : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  struct ArchetypeAnimator {
    RECORD(archetypeId, animator);
    std::string archetypeId;
    engine::Asset<engine::AnimatorGraph> animator;
  };
  struct PositionAnimator {
    RECORD(positionId, archetypeAnimator);
    ZarnPosition positionId{};
    std::vector<ArchetypeAnimator> archetypeAnimator;
  };

  engine::Asset<engine::AnimatorGraph> GetArchetypeAnimator(ZarnPosition position, std::string_view archetype) const;

 private:
  std::vector<PositionAnimator> m_animators;
};

// Draws a variant when its state is entered, unless the playing graph is one of those listed.
class AnimationRandomSubStateEntry : public engine::StateBehaviour {
  DECLARE_FIELDS();

 public:
  struct AnimationVariation {
    RECORD(controller, totalVariants);
    engine::Asset<engine::AnimatorGraph> controller;
    int totalVariants = 0;
  };

  void OnStateEnter(engine::Animator& animator) override;

 private:
  std::string m_randomParameter = "VariantIndex";
  std::vector<AnimationVariation> m_variations;
  int m_maxVariants = 0;
};

// One layer of the graph of a quarterback's underlay, and the object that it shows.
struct QBAnimationLayer {
  RECORD(root, layerIdx, trigger);
  Ref<Object> root;
  int layerIdx = 0;
  std::string trigger;

  void ResetLayer(engine::Animator& animator) const;
};

}  // namespace Kalvon::ZarnVorda
