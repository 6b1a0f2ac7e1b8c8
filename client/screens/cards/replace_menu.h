#pragma once
// The buttons that open under a tapped cell of the deck page. It also carries a copy of the card, which is seen only
// while that floats in search of a slot.

#include "client/engine.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class SelectableItemBase;
class ZarnSelectableItem;

class ReplaceDeckCardItem : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(ScrollView& page);  // which stands still while the tutorial points at a button

  void Activate(SelectableItemBase& item, bool showUse);
  void EnableSwitchCardUI();
  void Deactivate();

  void CleanCurrencyInfo();
  void SetupCost(std::size_t& index, int requiredAmount);  // into that slot, and on to the next

  SelectableItemBase* CurrentItem() const { return m_currentItem.Get(); }
  const SDK::CardTemplate* GetCurrentTemplate() const;

  Event<> InfoTapped, CompareTapped, UseTapped;

 private:
  void SetUpButton();
  void RiseAbove(const Object& cell);
  void SinkBack();

  Ref<ZarnSelectableItem> m_item;
  Ref<Object> m_buttonsContainer;
  Ref<Button> m_infoButton, m_useButton, m_compareButton;
  Ref<Image> m_infoButtonImage;
  Ref<Text> m_infoLocalize;
  Colour m_upgradeButtonColour, m_infoButtonColour;
  std::vector<Ref<Text>> m_requiredCurrencyValue;
  std::vector<Ref<Image>> m_requiredCurrencyIcon;
  Ref<engine::Canvas> m_canvasOverride;  // it lies over the cells that follow its own

  Ref<SelectableItemBase> m_currentItem;
  std::string m_usualLayer;
  int m_usualOrder = 0;
  base::Subscription m_cellHighlightEnds;
};

}  // namespace Kalvon::ZarnVorda
