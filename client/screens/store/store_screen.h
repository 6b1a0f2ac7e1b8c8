#pragma once
// The store page: one section for each open store, one below the other.

#include "client/app/core/singleton.h"
#include "client/ui/effects/top_bar_flights.h"

namespace Kalvon::SDK {
class ItemCollection;
}

namespace Kalvon::ZarnVorda {

class PopulateStoreUI;
class ScrollRectContent;
class ScrollRectHandlers;
class SectionStorePanel;
class ZarnInfoMsgAndButtonPopup;
class ZarnShopBuyCurrencyPopup;
class ZarnShopBuyPopup;
class ZarnUnlockThresholds;

// The plain form, which asks the player to wait for the stores.
class StoreUI : public MonoSingleton<StoreUI> {
  DECLARE_FIELDS();

 public:
  using Popup = std::function<void(const SDK::ItemCollection&)>;

  bool IsActive() const { return m_visualRoot->ActiveSelf(); }
  virtual void Show();
  virtual void Hide() { m_visualRoot->SetActive(false); }

  // How a plain cell shows what was bought.
  static void SetPopup(Popup popup) { s_popup = std::move(popup); }
  static void ShowPopup(const SDK::ItemCollection& items);

 protected:
  void OnStart() override;
  virtual Routine ShowRoutine();

  Ref<Object> m_visualRoot;
  Ref<Button> m_storeHeaderCloseButton;
  engine::RoutineHandle m_showRoutine;

 private:
  static inline Popup s_popup;
};

class ZarnStoreUI : public StoreUI {
  DECLARE_FIELDS();

 public:
  using ItemType = StoreItemType;  // store_items.h tells an item's

  static ZarnStoreUI* Instance() { return dynamic_cast<ZarnStoreUI*>(StoreUI::Instance()); }

  void Show() override;  // or the lock over it
  void OpenAtBottom();   // from any page, at the coins and gems
  void MoveToBottom();
  bool IsReady() const;  // shown, with all its cells

  const Ref<ZarnShopBuyPopup>& BuyPopup() const { return m_buyPopup; }
  const Ref<ZarnShopBuyCurrencyPopup>& BuyCurrencyPopup() const { return m_buyCurrencyPopup; }
  const Ref<ZarnInfoMsgAndButtonPopup>& InfoMsgAndButtonPopup() const { return m_infoMsgAndButtonPopup; }
  const Ref<ZarnVorda::PopulateStoreUI>& PopulateStoreUI() const { return m_populateStoreUI; }
  const Ref<ZarnVorda::ScrollRectHandlers>& ScrollRectHandlers() const { return m_scrollRectHandlers; }
  const SectionStorePanel* SectionAsset(const std::string& key) const;  // null for an unknown one
  void RebuildContent();                                                // after a section has changed its size
  void KeepPosition();                                                  // over the refill that begins

 private:
  void OnSingletonAwake() override;
  Routine ShowRoutine() override;
  Routine ReturnTo(float position);
  void ShowWhetherEmpty();

  Ref<Object> m_loadingRoot, m_emptyRoot;
  Ref<ZarnShopBuyPopup> m_buyPopup;
  Ref<ZarnShopBuyCurrencyPopup> m_buyCurrencyPopup;
  Ref<ZarnInfoMsgAndButtonPopup> m_infoMsgAndButtonPopup;
  std::map<std::string, Ref<SectionStorePanel>> m_sectionsAssets;
  Ref<ZarnUnlockThresholds> m_lockView;
  Ref<ZarnVorda::PopulateStoreUI> m_populateStoreUI;
  Ref<ZarnVorda::ScrollRectHandlers> m_scrollRectHandlers;
  Ref<ScrollRectContent> m_content;
  bool m_moveToBottomOnLoad = false;
};

}  // namespace Kalvon::ZarnVorda
