#pragma once
// A flat sign under a unit, or under the ghost of a dragged card, that tells what he will do in the coming play. Its
// object lies flat: x and y are the field's. A pool hands it out, Init or InitGhost binds it, SetState shows it, and
// TurnOff gives it back; under a unit it does that itself when its time is up.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class FieldArea;
class UnitAttributes;

class UnderlayBase : public Component {
  DECLARE_FIELDS();

 public:
  enum class FlipTexture { DontFlip, RightSideOfField, LeftSideOfField };

  bool On() const { return m_on; }  // handed out
  bool IsGhost() const { return m_ghostAttributes != nullptr; }
  EntityRefOf<ZarnUnit> UnitRef() const { return m_unitRef; }

  void TurnOn(Colour tint);
  void Init(EntityRefOf<ZarnUnit> unit, EntityRefOf<Team> team);
  void InitGhost(const UnitAttributes& attributes, EntityRefOf<Team> team);
  void SetGhostPosition(Vec3 position);
  void SetState(bool state);
  virtual void TurnOff();

 protected:
  virtual void Step(Frame& f);
  virtual void Paint(Colour colour);
  void StartFade(const Object& part);  // once for each part and showing
  FPVector2 Place() const;
  static void PutOnField(Object& mark, FPVector2 place);

  Ref<Object> unitTex;
  EntityRefOf<ZarnUnit> m_unitRef{};
  EntityRefOf<Team> m_team{};
  const UnitAttributes* m_ghostAttributes = nullptr;

 private:
  void OnFrame() final;
  void Bind(EntityRefOf<Team> team, float alpha);
  void FlipTextureOnField();
  float GetTimeToFade() const;
  Routine FadeDestroy(Ref<engine::Animator> animator);

  float timeToDestroy = 0.66f, timeToFade = 1.5f;
  FlipTexture m_flipTextureOn = FlipTexture::DontFlip;
  float m_ghostAlpha = 0.4f;
  bool m_lastsAllPhase = false;  // whatever the configuration says

  bool m_on = false;
  Colour m_tint;
  std::vector<Ref<engine::Animator>> m_animatorsInFade;
};

// With a second mark somewhere on the field, and a line that grows towards it.
class UnderlayLineRendererBase : public UnderlayBase {
  DECLARE_FIELDS();

 public:
  void TurnOff() override;

 protected:
  virtual std::optional<FPVector2> Aim(Frame&, ZarnPosition /*role*/) { return {}; }  // where the second mark goes
  const FieldArea* GetClosestCoverageArea(Frame& f, ZarnPosition role) const;

  Ref<Object> targetTex;

 private:
  void Step(Frame& f) override;
  void Paint(Colour colour) override;

  Ref<engine::LineRenderer> line;
  float m_grown = 0;
};

// The copies of one template. None is ever destroyed.
class UnderlayBasePool {
 public:
  explicit UnderlayBasePool(engine::Asset<engine::Template> prefab) : m_prefab(std::move(prefab)) {}
  UnderlayBase& GetElement(Object& parent, Colour tint);  // not yet shown
  void ResetPool();

 private:
  engine::Asset<engine::Template> m_prefab;
  std::vector<Ref<UnderlayBase>> m_elements;
};

}  // namespace Kalvon::ZarnVorda
