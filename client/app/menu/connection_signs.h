#pragma once
// What tells the player that his connection is slow or gone.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class ZarnConnectionMonitorUI : public MonoSingleton<ZarnConnectionMonitorUI> {
  DECLARE_FIELDS();

  void OnSingletonAwake() override;
  void OnFrame() override;
  void OnDisable() override { UpdateImages(false); }
  void UpdateImages(bool show);
  void UpdateRoundTripTime(std::int64_t milliseconds, bool isLagged);

  Ref<Object> m_laggedImage, m_errorImage, m_pingContainer;
  std::int64_t m_healthyConnectionThreshold = 600;  // milliseconds
  bool m_waitForMatchController = false;            // nothing shows outside a match
  float m_placeOnResult = 0;                        // whose banner takes the usual place
  Ref<Text> m_roundTripTimeText;
  std::string m_prefixTerm = "MainMenu/round_trip_time_prefix", m_suffixTerm = "MainMenu/round_trip_time_suffix";
  bool m_hadRoundTrip = false;
  Vec2 m_usualPlace{};
};

// The plain form, which blinks.
class ConnectionMonitorUI : public Component {
  DECLARE_FIELDS();

  void OnStart() override { engine::KeepAcrossScenes(GetObject()); }
  void OnFrame() override;

  Ref<Text> m_statusText;
  Ref<Object> m_laggedImage, m_errorImage;
};

}  // namespace Kalvon::ZarnVorda
