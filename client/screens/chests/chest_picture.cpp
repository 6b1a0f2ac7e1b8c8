/*
 * Loads a chest's picture in two steps, first its asset set and then the normal or disabled
 * template, and copies it below each anchor. Each new load begins with Clear, which cuts off older
 * callbacks, releases the loaded asset and removes the copies.
 */
#include "client/screens/chests/chest_picture.h"

#include "client/app/content/addressable_loader.h"

namespace Kalvon::ZarnVorda {

ChestPicture::~ChestPicture() {
  // Comes first, so that no late callback reaches a half-destroyed object.
  EndLifetime();
  if (m_arrived) m_loader->Unload();
}

void ChestPicture::Show(const std::string& chestId, std::vector<Ref<Object>> anchors,
                        std::function<void(Object&)> onPlaced) {
  Load(chestId, false, std::move(anchors), std::move(onPlaced));
}

void ChestPicture::ShowDisabled(const std::string& chestId, std::vector<Ref<Object>> anchors) {
  Load(chestId, true, std::move(anchors), {});
}

void ChestPicture::Load(const std::string& chestId, bool disabled, std::vector<Ref<Object>> anchors,
                        std::function<void(Object&)> onPlaced) {
  Clear();
  auto place = [this, anchors = std::move(anchors),
                onPlaced = std::move(onPlaced)](engine::Asset<engine::Template> picture) {
    if (!picture) return;
    // Set only for a real picture, since it decides whether Unload is owed.
    m_arrived = true;
    for (const Ref<Object>& anchor : anchors) {
      m_copies.push_back(Copy(*picture->root, anchor));
      if (onPlaced) onPlaced(*m_copies.back());
    }
  };
  if (ZarnAddressableLoader* loader = ZarnAddressableLoader::Instance()) {
    loader->GetChestAssets(*this, chestId, [this, disabled, place](engine::Asset<ChestAssetsSet> assets) {
      if (assets) m_loader = disabled ? assets->LoadDisabledSprite(*this, place) : assets->LoadSprite(*this, place);
    });
  }
}

void ChestPicture::Clear() {
  RenewLifetime();  // what is still on its way calls nobody
  // The exchange resets the flag, so a second Clear doesn't unload again.
  if (std::exchange(m_arrived, false)) m_loader->Unload();
  for (const Ref<Object>& copy : std::exchange(m_copies, {})) {
    // A copy may already have gone together with its anchor.
    if (copy) Destroy(*copy);
  }
}

}  // namespace Kalvon::ZarnVorda
