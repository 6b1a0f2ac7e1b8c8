/*
 * Fills a card cell from a template: costs and level, picture and rarity, and a name with the
 * number of copies. UpdateContent drives it and also handles the empty cell, while the card itself
 * and its count are read from members that must be set before the call.
 */
#include "client/ui/controls/plain_card_cell.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SelectableItem, SelectableItemBase, m_content, m_card, m_animator, m_highlightAnimatorFlag,
              m_categoryBanner, m_hideWhenEmpty, m_displayedName, m_rarityImage);

void SelectableItem::OnStart() {
  SelectableItemBase::OnStart();
  m_card->SetLabel("");
  Highlight(false);
}

void SelectableItem::UpdateContent(const SDK::CardTemplate* cardTemplate, bool) {
  SetShown(m_hideWhenEmpty, cardTemplate != nullptr);
  // Uses m_currentCard and not the argument, as UpdateImage does; the two must agree when a
  // template is given.
  UpdateItemName();
  if (!cardTemplate) return;
  m_card->SetManaCost(cardTemplate->ManaCost());
  m_card->SetCardLevel(cardTemplate->Level());
  UpdateImage();
}

void SelectableItem::UpdateItemName() {
  GetObject().name = "SelectableItem_" + (m_currentCard ? m_currentCard->CardName() : "Empty");
  // An empty cell gets a new object name, but its displayed text is left as it was.
  if (!m_currentCard) return;
  m_displayedName->text =
      fmt::format("{}\nx{}", UnityCore::GetCardLabelLocalized(*m_currentCard), std::max(m_cardRepetitions, 0));
}

void SelectableItem::UpdateImage() {
  const UnityCore* app = UnityCore::Instance();
  const SDK::CardGameData& card = m_currentCard->Data();
  const auto assets = app && app->CardAssets() ? app->CardAssets()->GetAsset(card.visualAssetId) : nullptr;
  // Either both pictures are replaced or neither: if anything is lacking, the cell keeps those it
  // had.
  if (!assets || !assets->uiImage || !app->SpriteCollection()) {
    return Logger::LogWarning("Couldn't set visual assets for: {}", card.visualAssetId);
  }
  m_card->SetImage(assets->uiImage);
  m_rarityImage->sprite = app->SpriteCollection()->GetAsset(card.rarity->name);
}

void SelectableItem::Highlight(bool highlight) {
  m_highlighted = highlight;
  m_animator->SetBool(m_highlightAnimatorFlag, highlight);
}

int SelectableItem::GetCardNumber(std::string_view card) {
  const SDK::CardTemplates& all = SDK::RunningCore().CardDef()->All();
  auto found = std::ranges::find(all, card, &SDK::CardTemplate::CardName);
  // The result is a position in the full list, so 0 is a valid answer and only -1 means not found.
  return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

}  // namespace Kalvon::ZarnVorda
