/*
 * Opens a menu of buttons and a card copy on a tapped cell by making itself a child of that cell.
 * Activating fills in the card and the buttons; the owner then listens to the three tap events,
 * may write costs slot by slot, and either switches to the floating card or deactivates.
 * Initialize must run before that, since it records the canvas order that closing restores. If the
 * tutorial is highlighting the cell, the menu's canvas is raised above it.
 */
#include "client/screens/cards/replace_menu.h"

#include "client/screens/cards/card_cell.h"
#include "client/tutorial/highlight_element.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/buttons.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ReplaceDeckCardItem, Component, m_item, m_buttonsContainer, m_infoButton, m_useButton, m_compareButton,
              m_infoButtonImage, m_infoLocalize, m_upgradeButtonColour, m_infoButtonColour, m_requiredCurrencyValue,
              m_requiredCurrencyIcon, m_canvasOverride);

void ReplaceDeckCardItem::Initialize(ScrollView& page) {
  m_usualLayer = m_canvasOverride->sortingLayer;
  m_usualOrder = m_canvasOverride->sortingOrder;
  m_item->SetHideCardBarAfterUpdate(true);
  for (const Ref<Button>& button : {m_infoButton, m_useButton}) {
    auto* element = button->GetObject().Get<TutorialMenuHighlightElement>();
    if (!element) continue;
    element->HighlightOn.Add(page, [&page] { page.SetEnabled(false); });
    element->HighlightOff.Add(page, [&page] { page.SetEnabled(true); });
  }
  OnTap(m_infoButton, *this, [this] { InfoTapped.Raise(); });
  OnTap(m_useButton, *this, [this] { UseTapped.Raise(); });
  OnTap(m_compareButton, *this, [this] {
    // A tutorial that waits for Use goes on after Compare too.
    if (auto* listener = m_useButton->GetObject().Get<BaseButtonListener>()) listener->onClick.Raise();
    CompareTapped.Raise();
  });
}

void ReplaceDeckCardItem::Activate(SelectableItemBase& item, bool showUse) {
  m_currentItem = item;
  GetObject().SetParent(item.GetObject(), engine::Keep::Local);
  GetRect()->SetAnchoredPosition(Vec2(0));
  m_item->ChangeCard(item.CurrentCard());
  m_item->Hide(true);
  m_useButton->SetActive(showUse);
  // Costs of the former cell go first; the caller writes the new ones with SetupCost after this.
  CleanCurrencyInfo();
  SetUpButton();
  RiseAbove(item.GetObject());
  m_buttonsContainer->SetActive(true);
  SetActive(true);
}

void ReplaceDeckCardItem::SetUpButton() {
  const bool canUpgrade = m_currentItem->CanUpgrade();
  if (m_infoLocalize) m_infoLocalize->SetTerm(canUpgrade ? "Common/upgrade" : "Common/info");
  if (m_infoButtonImage) m_infoButtonImage->colour = canUpgrade ? m_upgradeButtonColour : m_infoButtonColour;
}

void ReplaceDeckCardItem::CleanCurrencyInfo() {
  SetShown(m_requiredCurrencyValue, false);
  SetShown(m_requiredCurrencyIcon, false);
}

void ReplaceDeckCardItem::SetupCost(std::size_t& index, int requiredAmount) {
  // The index moves on even when there is no slot left or the amount is zero, so from index 0 the
  // costs 100, 0, 5 fill slots 0 and 2 and leave slot 1 hidden.
  const std::size_t slot = index++;
  if (slot >= m_requiredCurrencyValue.size()) return;
  m_requiredCurrencyValue[slot]->text = std::to_string(requiredAmount);
  m_requiredCurrencyValue[slot]->SetActive(requiredAmount > 0);
  // at() throws when fewer icons than value texts are configured, so each value slot needs its
  // icon.
  m_requiredCurrencyIcon.at(slot)->SetActive(requiredAmount > 0);
}

void ReplaceDeckCardItem::RiseAbove(const Object& cell) {
  auto* element = cell.Get<TutorialMenuHighlightElement>();
  if (!element || !element->IsHighlightOn()) return;
  m_canvasOverride->sortingLayer = element->SortingLayer();
  // One above the highlighted cell, so that the buttons are not covered by it: a cell at 10 puts
  // the menu at 11.
  m_canvasOverride->sortingOrder = element->SortingOrder() + 1;
  m_cellHighlightEnds = element->HighlightOff.Add([this] { SinkBack(); });
}

void ReplaceDeckCardItem::SinkBack() {
  m_canvasOverride->sortingLayer = m_usualLayer;
  m_canvasOverride->sortingOrder = m_usualOrder;
  m_cellHighlightEnds.End();
}

void ReplaceDeckCardItem::EnableSwitchCardUI() {
  m_buttonsContainer->SetActive(false);
  m_item->Hide(false);
  m_item->HideCardBar();
}

void ReplaceDeckCardItem::Deactivate() {
  SinkBack();
  // m_currentItem is kept, so CurrentItem() still names the last cell after closing.
  if (m_currentItem) m_currentItem->Hide(false);
  SetActive(false);
}

const SDK::CardTemplate* ReplaceDeckCardItem::GetCurrentTemplate() const {
  return m_currentItem ? m_currentItem->CurrentCard() : nullptr;
}

}  // namespace Kalvon::ZarnVorda
