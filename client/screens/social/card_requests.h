/*
 * Lets the player choose a card to ask his clan for, in a singleton screen that also serves as
 * popup content. The base leaves two hooks to its variants, a filter by card id and index and a
 * refresh of the main view. One variant changes nothing but the title, while the other shows the
 * cards in pages by answering the filter from its page state.
 */
#pragma once
// The player picks one of his cards, and asks his clan for copies of it.

#include "client/app/core/singleton.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/ui_items.h"
#include "client/ui/controls/selectable_item.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::ZarnVorda {

class CardDonationUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const std::string& cardId, std::function<void(const std::string& cardId)> onDonateCb);

 private:
  Ref<SelectableItemBase> m_cardUIItem;
};

class ClanDonationRequestBaseUI : public MonoSingleton<ClanDonationRequestBaseUI>, public IPopupContent {
  DECLARE_FIELDS();

 public:
  void Show();
  void Hide();
  // Reads the root without a null test, so m_visualRoot has to be assigned before this is asked.
  bool IsBeingShown() const { return m_visualRoot->IsBeingShown(); }

  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override;
  void OnHideContent() override;
  std::string GetTitle() override { return "Donations"; }
  bool IsPopupContent() override { return m_isPopup; }

 protected:
  virtual void UpdateMainUI() {}
  // The base accepts every card. An override may judge by the card or merely by its place in the
  // list.
  virtual bool FilterItem(const std::string& /*cardId*/, int /*index*/) const { return true; }
  void InstantiateCardsToDonate();  // in place of the former ones

 private:
  Task<> HandleOnDonateCb(std::string cardId);

  Ref<UIItemBase> m_visualRoot;
  Ref<Object> listContainer;
  Ref<CardDonationUIItem> m_itemTemplate;
  bool m_isPopup = true;
};

class ClanDonationRequestUI : public ClanDonationRequestBaseUI {
  DECLARE_FIELDS();

 public:
  std::string GetTitle() override { return "Select card to request"; }
};

// In pages; it opens on the one that was seen last.
class ZarnClanDonationRequestUI : public ClanDonationRequestBaseUI {
  DECLARE_FIELDS();

 public:
  // Up moves one page forward and down one page back.
  void PageUpBtnListener() { TurnPage(1); }
  void PageDownBtnListener() { TurnPage(-1); }
  std::string GetTitle() override;

 private:
  void OnSingletonAwake() override;
  void UpdateMainUI() override;
  // The card id is ignored: the index alone decides whether the current page holds the card.
  bool FilterItem(const std::string&, int index) const override { return m_pages.Shows(index); }
  void TurnPage(int by);

  Ref<Button> m_pageDownBtn, m_pageUpBtn;
  Ref<Text> m_pagesLabel;
  SocialTools::Pages m_pages{.itemsPerPage = 12};
};

}  // namespace Kalvon::ZarnVorda
