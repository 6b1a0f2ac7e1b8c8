#pragma once
// Gives each unit its stamina bar, and a clock while it waits to enter play.

#include "client/match/hud/stamina_bar.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Follows one unit and ends with it. Its name shows while it is new, matters to the play, or stands in a crowd.
class Stamina : public Component {
  DECLARE_FIELDS();

 public:
  void Init(Frame& f, const ZarnUnit& unit, Vec3 offset, const ZarnBarStyle& teamStyle);
  static bool CanShowLabel(Frame& f, const ZarnUnit& unit);

 private:
  void OnLateFrame() override;
  void UpdateBarVisuals(Frame& f, const ZarnUnit& unit);
  void UpdateValueAndPosition(const ZarnUnit& unit);

  float m_labelShowTime = 2;  // counts down
  Ref<StaminaBar> m_barUI;
  Vec3 m_offset{0};
  EntityRefOf<ZarnUnit> m_unitRef{};
};

class ZarnUnitUIManager : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  Routine ShowBarsOfResumedMatch();
  void OnShowStaminaBar(EntityRefOf<ZarnUnit> unitRef);

  Ref<Object> m_deploymentClockPrefab, m_staminaBarPrefab, m_staminaBarOpponentPrefab;
  Vec3 m_deployClockOffset{0}, m_staminaBarOffset{0}, m_staminaOpponentBarOffset{0};
  engine::Asset<ZarnBarStyle> blueBarStyle, redBarStyle;
  std::vector<EntityRefOf<ZarnUnit>> m_resumedUnits;  // have their bars already
};

}  // namespace Kalvon::ZarnVorda
