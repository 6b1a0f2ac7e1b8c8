#pragma once
// Presents a unit on the field by its card. Each of its parts may be left out.

#include "client/engine.h"
#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;

class GameUnitInfoUI : public Component {
  DECLARE_FIELDS();

 public:
  static const ZarnCardTemplate* CardOf(EntityRefOf<ZarnUnit> unitRef);  // null for a free unit and one that is gone

  void SetUnit(EntityRefOf<ZarnUnit> unitRef) { SetCard(CardOf(unitRef)); }
  void SetCard(const ZarnCardTemplate* card);  // hidden without one

 private:
  Ref<Image> m_unitArchetypeBackground, m_unitArchetypeIcon, m_unitPositionBackground;
  Ref<Text> m_positionText, m_unitName;
  bool m_useShortName = false;
};

}  // namespace Kalvon::ZarnVorda
