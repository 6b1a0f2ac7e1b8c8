#pragma once
// The card of every screen outside the match. UpdateContent(card, false) shows one. Its layouts, in screens/cards/:
//
//   Face      the card alone, in any size of 3 : 4; it stays at the level that it is given, and lets touches through
//   Cell      with the bar of the player's copies, 235 x 370 or scaled; it follows his data, and takes taps
//   LostCell  grey, with the stadium in which the card is found

#include "client/screens/cards/card_content.h"
#include "client/screens/cards/card_list_item.h"
#include "client/ui/controls/selectable_item.h"

namespace Kalvon::ZarnVorda {

class CardBadge;
class CardsBarUI;

class ZarnSelectableItem : public SelectableItemBase {
  DECLARE_FIELDS();

 public:
  void UpdateContent(const SDK::CardTemplate* card, bool forceResetToDefaultState) override;
  void Highlight(bool highlight) override;
  void Hide(bool hide) override;
  void OnItemSelected() override;

  void SetBar(const ZarnCardTemplate& card);
  void HideCardBar();  // until the next card is shown
  void SetHideCardBarAfterUpdate(bool hide) { m_hideCardBarAfterUpdate = hide; }
  CardsBarUI* CardBar() const { return m_cardsBar.Get(); }
  ZarnCardContent& CardContent() { return m_cardContent; }

  // The looks for other screens than the deck's. None is ever taken back.
  void SetContentForRewardsUI() { m_onRewardsState.ActivateState(false); }
  void SetContentForChestRewardUI() { m_onChestRewardState.ActivateState(false); }
  void SetContentForStoreUI() { m_onStoreState.ActivateState(false); }
  void SetContentForProfileUI() { m_onProfileState.ActivateState(false); }

 protected:
  void WhitenArchetypes();

 private:
  void OnWake() override;
  void OnStart() override;
  void ResetInputState();

  Ref<Object> m_content, m_highlightPivot;
  StateUIObjects m_onRewardsState, m_onStoreState, m_onProfileState, m_onChestRewardState;
  ZarnCardContent m_cardContent;
  Ref<CardsBarUI> m_cardsBar;
  bool m_useShortName = false;
  Ref<CardBadge> m_cardBadge;
  Ref<ZarnInputStateUI> m_inputStateUI;
  bool m_isNotInCollectionVariant = false;
  bool m_followsPlayer = true;  // an owned card changes to his level when his data arrives

  engine::Tween m_highlight;
  const SDK::CardTemplate* m_lastTemplate = nullptr;
  bool m_hideCardBarAfterUpdate = false;
};

class ZarnSelectableItemNotInCollection : public ZarnSelectableItem {
  DECLARE_FIELDS();

 public:
  void UpdateContent(const SDK::CardTemplate* card, bool forceResetToDefaultState) override;
};

// Beside a cell, for lists that know their entries as plain items.
class ZarnCardUIItem : public CardBaseUIItem {
  DECLARE_FIELDS();

  void SetupUI() override;
  void ConfigureElementIcon() override {}
};

}  // namespace Kalvon::ZarnVorda
