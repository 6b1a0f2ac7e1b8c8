#pragma once
// What is seen around a unit while a special ability makes him better or worse.

#include "client/engine.h"
#include "platform/engine/draw/renderers.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct Buff {
  const BuffAsset* buffAsset = nullptr;
  EntityRef source{}, target{};
  std::uint8_t sourceType = 0;
  bool useInverseAsset = false;  // it weakens
  std::uint8_t idx = 0;          // its slot at the target

  bool operator==(const Buff&) const = default;
  std::string GetAsset() const;  // the name of its effect; may be empty
};

class BuffVfx : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(const Buff& buff);
  void Deactivate();
  void FollowUnit();

 protected:
  virtual void OnActivate() = 0;
  virtual void OnDeactivate() = 0;
  virtual Object* GetFollowTransform();

 private:
  void OnLateFrame() override;

  Vec3 m_followOffset{0};
  EntityRef m_target{};
  Ref<Object> m_followTransform;
  bool m_active = false, m_hasTransform = false;
};

// It goes with its last particle.
class BuffVfxNormal : public BuffVfx {
  DECLARE_FIELDS();

 private:
  void OnActivate() override;
  void OnDeactivate() override;

  Ref<engine::Particles> m_particleSystem;
};

// Its template has to end it.
class BuffVfxDoober : public BuffVfx {
  DECLARE_FIELDS();

 private:
  void OnActivate() override {}
  void OnDeactivate() override {}
};

class BuffAssets : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  const BuffVfx* GetBuffVfx(const std::string& assetName) const;  // null is an error in the log

 private:
  std::map<std::string, engine::Asset<engine::Template>> m_assets;
};

// Collects a frame's events, and then ends effects before it starts any: a renewed buff ends and starts in one tick.
class BuffVfxManager : public Component {
  DECLARE_FIELDS();

 private:
  struct Shown {
    Buff buff;
    Ref<BuffVfx> effect;  // absent for a buff without one
  };

  void OnStart() override;
  void OnLateFrame() override;
  void ActivateBuff(const Buff& buff);
  void DeactivateBuff(const Buff& buff);

  engine::Asset<BuffAssets> m_buffAssets;
  std::vector<Buff> m_buffsToAdd, m_buffsToRemove;
  std::vector<Shown> m_shown;
};

}  // namespace Kalvon::ZarnVorda
