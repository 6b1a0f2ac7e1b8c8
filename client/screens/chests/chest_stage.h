#pragma once
// Where the chest stands while it is opened, and the light around it.

#include "client/app/content/asset_sets.h"
#include "client/screens/chests/chest_box.h"

namespace Kalvon::ZarnVorda {

class ChestStage : public Component {
  DECLARE_FIELDS();

 public:
  void InstantiateChest(const std::string& chestID);  // in place of the former one; it rattles until it may open
  void Open() { m_mayOpen = true; }
  Event<> OnOpened;  // also when there is no model to open

  Vec3 ChestCenter() const;  // in the world
  void PunchChestVfx(float seconds);
  void FadeLight(float alpha, float seconds);
  void ShrinkChest(float seconds);
  void RemoveChest();

 private:
  struct Request : base::Lifetime {};

  void OnDestroy() override { ReleaseModel(); }
  void LoadModel(const std::string& chestID);
  void ReleaseModel();
  Routine Present();

  Ref<Object> m_boxSlot;
  Ref<CanvasGroup> m_particleContainer, m_shineVfx;
  Ref<Object> m_lensFlareVfx, m_tapParticle;
  float m_chestSpawnLagCompensationDelay = 0.1f;
  bool m_usePunch = false;
  Vec3 m_chestPunchPosition{10, -5, 0}, m_chestPunchRotation{-2, -2, 0}, m_chestPunchScale{30, -4, 0};
  engine::Ease m_shrinkOutChestOnClose = engine::Ease::InExpo;

  std::optional<Request> m_request;  // a model that comes after its end is dropped
  AssetsSet::Loader<engine::Template> m_model;
  Ref<BoxController> m_boxController;
  bool m_mayOpen = false, m_chestPunchInit = false;
};

}  // namespace Kalvon::ZarnVorda
