#pragma once
// Keeps banners from covering each other: one at each place on the screen. A newcomer waits for its turn if it may,
// else it replaces one of no higher priority, else it is dropped.

#include <deque>

#include "client/app/core/singleton.h"
#include "client/match/hud/banner.h"
#include "client/ui/effects/fades.h"

namespace Kalvon::ZarnVorda {

class ZarnBannersVFXManager : public MonoSingleton<ZarnBannersVFXManager> {
  DECLARE_FIELDS();

 public:
  // When its turn has come, showNotification calls one of the banner's Show. An absent banner is passed over.
  void ShowBanner(Ref<ZarnInGameNotification> banner, std::function<void()> showNotification);

  Event<bool> OnBannersVisibilityStateChange;  // true with every banner, false after the last

 private:
  struct Request {
    Ref<ZarnInGameNotification> banner;
    std::function<void()> show;
  };
  struct Place {
    Ref<ZarnInGameNotification> shown;
    base::Subscription onHide;
    std::deque<Request> waiting;
  };

  void OnFrame() override;
  void Show(Place& place, const Request& request);
  void Clear(Place& place);

  Ref<FadeImage> m_fadeImage;
  float m_fadeInTime = 0.5f, m_fadeOutTime = 0.25f;
  std::map<BannerScreenPosition, Place> m_places;
};

}  // namespace Kalvon::ZarnVorda
