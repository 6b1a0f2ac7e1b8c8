#pragma once
// What every cell of a store does: it holds an item and buys it.
//
//   OnShopStart -> the purchase -> OnShopComplete or OnShopFailed -> OnShopCompleteDetails

#include "client/engine.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::SDK {
class CoreStore;
}

namespace Kalvon::ZarnVorda {

using PurchaseStatus = SDK::CoreStoreItem::TransactionResult::EStatus;

class StoreItemUIBase : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialize(const SDK::CoreStoreItem& item, std::shared_ptr<SDK::CoreStore> store);
  const SDK::CoreStoreItem* CoreStoreItem() const { return m_coreStoreItem ? &*m_coreStoreItem : nullptr; }
  const std::shared_ptr<SDK::CoreStore>& CoreStore() const { return m_coreStore; }

  void ShopAsync(int quantity = 1);  // nothing while this cell is buying
  bool IsBuying() const { return m_quantityInFlight.has_value(); }

 protected:
  static std::string ResultText(PurchaseStatus status);
  static void ShowFailure(PurchaseStatus status);  // as an error, also when the player has closed the waiting message
  const SDK::CoreStoreItem& Item() const { return m_coreStoreItem.value(); }
  int QuantityInFlight() const { return m_quantityInFlight.value_or(0); }
  bool OpensAsChest() const;  // a chest, or a mixed bundle

  virtual void FillData() = 0;
  virtual void OnShopStart() = 0;
  virtual void OnShopComplete(const SDK::ItemCollection& items) = 0;
  virtual void OnShopFailed(PurchaseStatus status) = 0;
  virtual void OnShopCompleteDetails(const SDK::CoreStoreItem&, PurchaseStatus) {}

 private:
  Task<> Shop(int quantity);

  std::optional<SDK::CoreStoreItem> m_coreStoreItem;
  std::shared_ptr<SDK::CoreStore> m_coreStore;
  std::optional<int> m_quantityInFlight;
};

// A row that shows one item of a purchase.
class UIBaseConfirmShopItem : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialize(const SDK::Item& item) = 0;
};

}  // namespace Kalvon::ZarnVorda
