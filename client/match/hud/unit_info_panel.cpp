/*
 * Fills a panel with a unit's name, role and archetype art, all read from its card template; a
 * unit is first resolved to that template, and one without a card hides the panel.
 */
#include "client/match/hud/unit_info_panel.h"

#include "client/match/stage/quantum_helper.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sim/host/card_template.h"
#include "sim/units/unit.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(GameUnitInfoUI, Component, m_unitArchetypeBackground, m_unitArchetypeIcon, m_unitPositionBackground,
              m_positionText, m_unitName, m_useShortName);

const ZarnCardTemplate* GameUnitInfoUI::CardOf(EntityRefOf<ZarnUnit> unitRef) {
  const ZarnUnit* unit = QuantumHelper::FindUnit(unitRef);
  return unit && !unit->IsFreeUnit() ? ZarnCardTemplate::Of(unit->GetCard()) : nullptr;
}

void GameUnitInfoUI::SetCard(const ZarnCardTemplate* card) {
  // The whole object is switched on or off before anything else, so a null card hides the panel
  // and returns before the card is read. Each later call with a card shows it again.
  SetActive(card != nullptr);
  if (!card) return;
  SetText(m_unitName, m_useShortName ? card->Data().displayName : card->FullName());
  CardsUtils::ShowSprite(m_unitArchetypeBackground, CardsUtils::GetArchetypeBackground(card));
  CardsUtils::ShowSprite(m_unitArchetypeIcon, CardsUtils::GetArchetypeIcon(card));
  CardsUtils::ShowSprite(m_unitPositionBackground, CardsUtils::GetPositionBackground(card));
  if (const UnitAttributes* unit = card->GetUnitAttributes()) SetText(m_positionText, ZarnLoc::GetRole(unit->Role()));
}

}  // namespace Kalvon::ZarnVorda
