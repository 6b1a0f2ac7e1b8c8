/*
 * Fills the panel that explains a card's position and archetype. The texts and the pictures are
 * set by two separate calls, so a caller that wants the whole panel to match one card needs both.
 */
#include "client/screens/cards/archetype_panel.h"

#include "client/screens/cards/card_utils.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnArchetypePopUpInfo, Component, m_archetypeTitle, m_archetypeDescription, m_archetypeBackground,
              m_archetypeIcon, m_positionBackground, m_positionText, m_separator);

void ZarnArchetypePopUpInfo::SetArchetypeInfo(ZarnPosition position, std::string_view archetype) {
  m_archetypeTitle->text = ZarnLoc::GetRole(position) + m_separator + ZarnLoc::GetArchetype(archetype);
  // The first call gives the term of the description, which the second one translates.
  m_archetypeDescription->text = ZarnLoc::GetTranslationOrDefault(ZarnLoc::GetArchetypeDescription(archetype));
}

void ZarnArchetypePopUpInfo::BuildTabsTypeInfo(const ZarnCardTemplate& card) {
  CardsUtils::ShowSprite(m_archetypeIcon, CardsUtils::GetArchetypeIcon(&card));
  CardsUtils::ShowSprite(m_archetypeBackground, CardsUtils::GetArchetypeBackground(&card));
  CardsUtils::ShowSprite(m_positionBackground, CardsUtils::GetPositionBackground(&card));
  // A card without unit attributes has no role, so the text is emptied rather than left from the
  // card before.
  m_positionText->text = card.GetUnitAttributes() ? ZarnLoc::GetRole(card.GetUnitAttributes()->Role()) : "";
}

}  // namespace Kalvon::ZarnVorda
