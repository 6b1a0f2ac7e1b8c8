#pragma once
// Decorations of a stadium that belong to one type of match.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Online the scene starts before the match does, so it waits for the first frame; in a menu that never comes.
class MatchTypeLook : public Component {
  DECLARE_FIELDS();

 protected:
  virtual void OnMatchStart() {}  // of any type
  virtual void Apply(Frame& frame) = 0;

  std::string m_matchTypeId;

 private:
  void OnFrame() final;
};

class ActivateOnEvent : public MatchTypeLook {
  DECLARE_FIELDS();

 protected:
  virtual bool CanActivate(Frame&) { return true; }

  std::vector<Ref<Object>> m_objects;

 private:
  void Apply(Frame& frame) override;
};

class ChangeMaterialOnEvent : public MatchTypeLook {
  DECLARE_FIELDS();

  void Apply(Frame&) override;

  Ref<engine::MeshRenderer> m_meshRenderer;
  engine::Asset<engine::Material> m_material;
};

}  // namespace Kalvon::ZarnVorda
