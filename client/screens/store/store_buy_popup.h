#pragma once
// Shows what a store item holds and offers to buy one, or all that its limit leaves. The cell that has opened it buys,
// and tells it how that goes.

#include "client/app/content/addressable_asset.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/popups/popup_ui.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
class CoreStore;
class CoreStoreItem;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class CelebrationBannerVFX;
class LoadingBall;
class ShopContent;
class ZarnBuyMultipleButton;
class ZarnCardInfoBuyTrigger;
class ZarnItemShopUI;
class ZarnLimitedPurchaseItemUI;

class ZarnShopBuyPopup : public PopupUI {
  DECLARE_FIELDS();

 public:
  using Buy = std::function<void(int amount)>;

  void Show(const SDK::CoreStoreItem& item, Buy buy, ZarnItemShopUI& cell, bool shouldHideOnBuyBtnClick,
            const SDK::CoreStore* coreStore);
  void Show(const SDK::BundleContentDefinition& bundleItem, std::string_view title);  // to look at: it has only OK
  Event<const SDK::CoreStoreItem&, const Buy&, ZarnItemShopUI&> OnShowBuyPopup;       // after the first form
  void SetOnHideAction(std::function<void()> action) { m_onHideAction = std::move(action); }  // runs once

  static bool AllowBuyMultipleItems(const SDK::CoreStore* store, const SDK::CoreStoreItem& item);
  static int GetCardsCountInsideBundle(const SDK::CoreStoreItem& item);

  // ---- The course of a purchase
  void OnShopStart();
  void ActivateLoading();
  void DeactivateLoading();
  void FadeOutBuyButton();
  void FadeInBuyButton();                                    // they can be pressed again only after the next Show
  void UpdateLimitPurchase(const SDK::CoreStoreItem& item);  // the count, and what the buttons buy
  // Only while the popup still shows that item.
  void ShowInnerCelebrationVFX(std::string_view titleKey, std::string_view itemID,
                               std::function<void()> onHideComplete);
  void HideInnerCelebrationVFX();
  bool IsShowing(std::string_view itemID) const;

 private:
  void OnInitialize() override;
  void OnHide() override;
  void OnFrame() override;
  ShopContent* ShowPanel(StoreItemType type);
  void ShowHeader(const SDK::CoreStoreItem& item);
  void Open(bool withOk);
  void SetupButton(ZarnBuyMultipleButton& button, const SDK::CoreStoreItem& item, int amount, bool showLabel);
  void EnableBuyButtons(bool enable);
  void FadeButtonsTo(float alpha);

  std::map<StoreItemType, Ref<ShopContent>> m_itemContentByType;
  std::map<StoreItemType, engine::Asset<Sprite>> m_headerIconByType;
  Ref<Image> m_headerIcon;
  Ref<ZarnBuyMultipleButton> m_buyButtonSingle, m_buyMultipleButton;
  Ref<Button> m_okButton;
  Ref<CanvasGroup> m_buyButtonCanvasGroup;
  float m_buyButtonFadeDuration = 0.25f;
  Colour m_enabledColor{}, m_disabledColor{};  // of a price that the player can pay, and cannot
  Ref<CelebrationBannerVFX> m_innerCelebrationVfx;
  Ref<LoadingBall> m_loadingBall;
  StateUIObjects m_beforeShow;
  Ref<ZarnLimitedPurchaseItemUI> m_limitedPurchaseState;
  Ref<ZarnCardInfoBuyTrigger> m_cardInfoTrigger;  // over the card; it takes no taps while it is not enabled

  std::string m_itemId;  // empty while no store item is shown
  Ref<ZarnItemShopUI> m_lastItemShopSelected;
  Buy m_buy;
  bool m_allowMultiple = false;
  AddressableAsset<Sprite> m_headerLoader;
  std::function<void()> m_onHideAction, m_onCelebrated;
};

}  // namespace Kalvon::ZarnVorda
