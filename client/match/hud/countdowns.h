#pragma once
// Two small countdowns.

#include "client/engine.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Floats over a unit that is about to enter play. Its hand winds back one turn, and then it removes itself.
class DeployClock : public Component {
  DECLARE_FIELDS();

 public:
  void Init(EntityRefOf<ZarnDeployTimer> timerEntity, Vec3 offset);

 private:
  void OnLateFrame() override;
  void UpdatePosition(Frame& f);

  Ref<Object> m_indicator;
  EntityRefOf<ZarnDeployTimer> m_entity{};
  Vec3 m_offset{0};
  float m_totalTime = 0, m_time = 0;
};

// Seconds and a caption. With an animator it comes and goes by the states "SnapTimer_Show" and "SnapTimer_Hide".
class HUDUITimer : public Component {
  DECLARE_FIELDS();

 public:
  void SetTime(float seconds);
  void SetLabel(std::string_view label) { m_label->text = label; }
  void Show(std::string_view label, bool animated);
  void Hide(bool animated);
  bool IsActive() const { return m_active; }
  void Deactivate() { SetActive(false); }  // for the end of the animation

 private:
  bool Play(std::string_view state);

  Ref<Text> m_count, m_label;
  bool m_active = false;
};

}  // namespace Kalvon::ZarnVorda
