/*
 * Gives a screen position its own shown banner and waiting queue. ShowBanner shows, queues or
 * drops a request; OnFrame starts the next waiting one when its place is empty. Show subscribes to
 * the banner's OnHide, whose event leads to Clear, and Clear frees the place for the next frame.
 */
#include "client/match/hud/banner_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBannersVFXManager, MonoSingleton, m_fadeImage, m_fadeInTime, m_fadeOutTime);

void ZarnBannersVFXManager::ShowBanner(Ref<ZarnInGameNotification> banner, std::function<void()> showNotification) {
  if (!banner) return;
  Place& place = m_places[banner->ScreenPosition()];
  Request request{banner, std::move(showNotification)};
  if (const Ref<ZarnInGameNotification> current = place.shown) {
    // Priority counts only for a banner that may not wait: 2 against a shown 3 is dropped, 3
    // against 3 replaces it.
    if (!banner->AllowEnqueue() && banner->Priority() < current->Priority()) return;
    current->FastForwardHide();
    if (banner->AllowEnqueue()) return place.waiting.push_back(std::move(request));
    current->FadeOutAndDisableAnimator();
    if (place.shown) Clear(place);  // one that cannot fade does not report
  }
  Show(place, request);
}

void ZarnBannersVFXManager::OnFrame() {
  for (auto& [position, place] : m_places) {
    if (place.shown || place.waiting.empty()) continue;
    Show(place, place.waiting.front());
    place.waiting.pop_front();
  }
}

void ZarnBannersVFXManager::Show(Place& place, const Request& request) {
  if (m_fadeImage && request.banner->UseFadeImage()) m_fadeImage->Activate(m_fadeInTime);
  request.show();
  place.shown = request.banner;
  // The callback may hold the address of place, because a std::map never moves its elements.
  place.onHide = request.banner->OnHide.Add([this, &place] { Clear(place); });
  OnBannersVisibilityStateChange.Raise(true);
}

void ZarnBannersVFXManager::Clear(Place& place) {
  const Ref<ZarnInGameNotification> banner = std::exchange(place.shown, nullptr);
  place.onHide.End();
  if (m_fadeImage && banner->UseFadeImage()) m_fadeImage->Deactivate(m_fadeOutTime);
  banner->SetActive(false);
  if (std::ranges::none_of(m_places, [](const auto& other) { return static_cast<bool>(other.second.shown); })) {
    OnBannersVisibilityStateChange.Raise(false);
  }
}

}  // namespace Kalvon::ZarnVorda
