#pragma once
// What keeps a unit's model in step with its view: its place, its transparency and its shadow.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"

namespace Kalvon::ZarnVorda {

struct EventFadeOutZranUnit;

// A blob on the ground below an object. It goes when that has gone.
class ShadowFollower : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(Object& parent, Vec3 offset, Vec3 normalScale);  // the offset's y is the shadow's height
  Vec3 NormalScale() const { return m_normalScale; }
  void UpdatePosition();
  Routine ScaleAnimation(float duration, Vec3 finalScale);
  void SetAlpha(float alpha);
  void Deactivate() { m_destroy = true; }

 private:
  void OnLateFrame() override;

  Ref<engine::SpriteRenderer> m_spriteRenderer;
  Ref<Object> m_parent;
  Vec3 m_offset{0}, m_normalScale{1};
  bool m_destroy = false;
};

class ZarnUnitFade : public Component {
  DECLARE_FIELDS();

 public:
  void AddRenderer(engine::Renderer& render);
  void AddRenderers(const std::vector<Ref<engine::Renderer>>& renderers);
  void SetShadow(ShadowFollower* shadow) { m_shadow = shadow; }
  void SetAlpha(float alpha);
  void SetCastsShadow(bool casts);

  bool useEvent = true;  // fades out when the match says so

 private:
  void OnWake() override;
  void FadeOut(const EventFadeOutZranUnit& event);

  std::vector<Ref<engine::Renderer>> m_renders;
  Ref<ShadowFollower> m_shadow;
};

// On the model, which is no child of its view: so it can drop in while the view stands on the ground.
class ZarnUnitTransformManager : public Component {
  DECLARE_FIELDS();

 public:
  Object* ModelRoot() const { return m_modelRoot.Get(); }
  void GotoEntityPos();

  Ref<Object> quantumGameObject;  // the view; the model goes with it
  bool forceRotation = true, forcePosition = true;
  bool isGhost = true;  // a preview: neither moved nor removed
  bool onFall = false;

 private:
  void OnLateFrame() override;
  Ref<Object> m_modelRoot;
};

// Changes the alpha of a renderer's tint, and nothing else of how it is dressed.
void SetRendererAlpha(engine::Renderer& renderer, float alpha);

}  // namespace Kalvon::ZarnVorda
