/*
 * Turns the camera off at start and lets the banner manager's visibility event switch it; without
 * a manager at that moment it stays off.
 */
#include "client/ui/effects/banner_camera.h"

#include "client/match/hud/banner_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameBannerVFXCamera, Component, m_camera);

void GameBannerVFXCamera::OnStart() {
  m_camera->SetEnabled(false);
  if (ZarnBannersVFXManager* banners = ZarnBannersVFXManager::Instance()) {
    banners->OnBannersVisibilityStateChange.Add(*this, [this](bool visible) { m_camera->SetEnabled(visible); });
  }
}

}  // namespace Kalvon::ZarnVorda
