#pragma once
// An offer inside an article or a banner. Its button buys one at once; then the article closes.

#include "client/screens/common/currency_text.h"
#include "client/screens/store/store_cell_base.h"
#include "client/ui/effects/spawn_and_direct_vfx.h"

namespace Kalvon::ZarnVorda {

class ZarnStoreItemUI : public StoreItemUIBase {
  DECLARE_FIELDS();

 public:
  // Opens the address, and the link inside it once the stores are there.
  Task<> GoToStoreOnButtonClickAsync(std::string storeLink, std::string storeAddress);

 private:
  void OnWake() override;
  void OnDestroy() override;
  void FillData() override;
  void LockPurchase() { m_storeItemButton->interactable = Item().CanPurchase(); }
  void EndWaiting();

  void OnShopStart() override;
  void OnShopComplete(const SDK::ItemCollection& items) override;
  void OnShopFailed(PurchaseStatus status) override;

  Ref<Button> m_storeItemButton;
  Ref<CurrencyText> m_priceItemText;
  Ref<SpawnAndDirectVFX> m_spawnAndDirectVFX;
};

}  // namespace Kalvon::ZarnVorda
