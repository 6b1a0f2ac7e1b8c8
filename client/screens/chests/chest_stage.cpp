/*
 * Puts the chest on its stage, holds it there rattling and opens it when told to. InstantiateChest
 * clears the stage, asks for the model and starts Present, which waits first for the model and
 * then for m_mayOpen before it triggers the lid. Both ways through Present end in OnOpened, with a
 * model or without. Open has to come after InstantiateChest, because the clearing takes the
 * permission back.
 */
#include "client/screens/chests/chest_stage.h"

#include "client/app/content/addressable_loader.h"
#include "client/ui/common/views.h"
#include "client/ui/sound/sound_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ChestStage, Component, m_boxSlot, m_particleContainer, m_shineVfx, m_lensFlareVfx, m_tapParticle,
              m_chestSpawnLagCompensationDelay, m_usePunch, m_chestPunchPosition, m_chestPunchRotation,
              m_chestPunchScale, m_shrinkOutChestOnClose);

void ChestStage::InstantiateChest(const std::string& chestID) {
  RemoveChest();
  LoadModel(chestID);
  Run(Present());
}

void ChestStage::LoadModel(const std::string& chestID) {
  ZarnAddressableLoader* loader = ZarnAddressableLoader::Instance();
  if (!loader) return;
  const auto place = [this](engine::Asset<engine::Template> model) {
    if (!model) return;
    Object& chest = engine::Copy(*model->root, m_boxSlot);
    m_boxController = chest.GetBelow<BoxController>(true);
    if (!m_boxController) m_boxController = chest.Add<BoxController>();  // the shipped models name no class of the game
  };
  // The request lives in m_request and both loading steps are bound to it. Once it is reset, a
  // late answer can no longer put a chest into a slot that has moved on.
  loader->GetChestAssets(m_request.emplace(), chestID, [this, place](engine::Asset<ChestAssetsSet> assets) {
    if (assets) m_model = assets->LoadModel(*m_request, place);
  });
}

// The rewards do not wait for ever for a model that is not coming.
Routine ChestStage::Present() {
  constexpr double kLongestLoad = 1.5;
  // Counted in real time: a load that begins at 20.0 is given up at 21.5, and the opening goes on
  // without a model.
  const double givenUpAt = engine::Time().realTime + kLongestLoad;
  while (!m_boxController && engine::Time().realTime < givenUpAt) co_await engine::NextFrame{};
  m_request.reset();
  co_await engine::RealSeconds{m_chestSpawnLagCompensationDelay};

  // If Open was called while the model was still loading, the chest skips its idle and opens at
  // once.
  if (m_boxController && !m_mayOpen) m_boxController->SetIdle(true);
  while (!m_mayOpen) co_await engine::NextFrame{};
  if (!m_boxController) co_return OnOpened.Raise();

  m_shineVfx->GetObject().SetPosition(m_boxController->ShineVfxPivot().Position());
  // Both handlers are in place before TriggerOpen, so neither moment of the animation can be
  // missed.
  m_boxController->OnChestOpen = [this] { SetShown(m_lensFlareVfx, true); };
  m_boxController->OnChestOpenAnimationEnds = [this] { OnOpened.Raise(); };
  m_boxController->TriggerOpen();
}

void ChestStage::RemoveChest() {
  // Present is stopped first, or it could go on with a controller whose object is destroyed below.
  StopAll();
  if (m_boxController) WWiseManager::Play(WWiseManager::SoundsChestSequence::StopChestRatlleLloop);
  engine::FinishTweens(*m_boxSlot);
  engine::DestroyChildren(*m_boxSlot);
  // Must come before m_boxController is cleared, since ReleaseModel unloads just when there is a
  // controller.
  ReleaseModel();
  // ShrinkChest leaves the slot at scale 0, where the next chest would be invisible.
  m_boxSlot->SetLocalScale(Vec3(1));
  m_boxController = nullptr;
  m_mayOpen = false;
  for (const Ref<CanvasGroup>& light : {m_particleContainer, m_shineVfx}) {
    engine::KillTweens(*light);
    light->alpha = 0;
  }
  SetShown(m_lensFlareVfx, false);
  SetShown(m_tapParticle, false);
}

void ChestStage::ReleaseModel() {
  m_request.reset();
  if (m_model && m_boxController) m_model->Unload();
  m_model = nullptr;
}

Vec3 ChestStage::ChestCenter() const { return (m_boxController ? m_boxController->InnerPivot : m_boxSlot)->Position(); }

// The very first reward has the flash of the lid for itself.
void ChestStage::PunchChestVfx(float seconds) {
  SetShown(m_tapParticle, false);
  if (m_boxController) m_boxController->TriggerBump();
  if (!std::exchange(m_chestPunchInit, true)) return;
  SetShown(m_tapParticle, true);
  if (!m_usePunch) return;
  // A punch still under way is brought to its end first, so that quick taps do not start from a
  // displaced slot and add up.
  engine::FinishTweens(*m_boxSlot);
  engine::PunchPosition(*m_boxSlot, m_chestPunchPosition, seconds);
  engine::PunchTurn(*m_boxSlot, m_chestPunchRotation, seconds);
  engine::PunchScale(*m_boxSlot, m_chestPunchScale, seconds);
}

void ChestStage::FadeLight(float alpha, float seconds) {
  for (const Ref<CanvasGroup>& light : {m_particleContainer, m_shineVfx}) engine::FadeTo(*light, alpha, seconds);
}

void ChestStage::ShrinkChest(float seconds) {
  engine::ScaleTo(*m_boxSlot, Vec3(0), seconds).SetEase(m_shrinkOutChestOnClose);
}

}  // namespace Kalvon::ZarnVorda
