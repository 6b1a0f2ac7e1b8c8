/*
 * Fills a prize card from a template: the rarity decides which highlight is lit and how the title
 * reads and is coloured, then the name and the face follow. A template that gives no card is
 * logged and changes nothing.
 */
#include "client/screens/progress/simple_card_view.h"

#include "client/screens/cards/card_cell.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/card_data.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnSimpleCardView, Component, m_cardName, m_cardTitle, m_cardTitleCommmonColor, m_cardTitleRareColor,
              m_cardTitleEpicColor, m_zarnSelectableItem, m_CardHighlightCommon, m_CardHighlightEpic,
              m_CardHighlightRare);

void ZarnSimpleCardView::UpdateCardView(const SDK::CardTemplate* cardTemplate) {
  const ZarnCardTemplate* card = ZarnCardTemplate::Of(cardTemplate);
  if (!card) return Logger::LogError("Failed to update card view!");
  UpdateCardHighlight(card->Data().rarityId);
  UpdateCardTitle(card->Data().rarityId);
  m_cardName->text = card->FullName();
  // Goes before UpdateContent, the update that this setting speaks of.
  m_zarnSelectableItem->SetHideCardBarAfterUpdate(true);
  m_zarnSelectableItem->UpdateContent(card, false);
}

void ZarnSimpleCardView::UpdateCardHighlight(std::string_view rarityName) {
  // The three lights are handled together: if one is not set, none is touched. Otherwise at most
  // one is lit, and a rarity outside the three puts them all out.
  if (!m_CardHighlightCommon || !m_CardHighlightRare || !m_CardHighlightEpic) return;
  m_CardHighlightCommon->SetActive(rarityName == "Common");
  m_CardHighlightRare->SetActive(rarityName == "Rare");
  m_CardHighlightEpic->SetActive(rarityName == "Epic");
}

void ZarnSimpleCardView::UpdateCardTitle(std::string_view rarityName) {
  if (!m_cardTitle) return;
  m_cardTitle->text = ZarnLoc::Format("TimedLogin/cardRarityTitle", {ZarnLoc::GetRarity(rarityName)});
  // A rarity that is none of the three gets plain white. The match is exact, so "common" would be
  // white too.
  m_cardTitle->colour = rarityName == "Common" ? m_cardTitleCommmonColor
                        : rarityName == "Rare" ? m_cardTitleRareColor
                        : rarityName == "Epic" ? m_cardTitleEpicColor
                                               : Colour{1, 1, 1, 1};
}

}  // namespace Kalvon::ZarnVorda
