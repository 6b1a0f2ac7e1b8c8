#pragma once
// One offer: an item of the catalog as one store sells it. A plain value; it may be kept as long as its core lives.

#include "platform/services/backend.h"
#include "sdk/gamedata/items.h"
#include "sdk/gamedata/stores.h"

namespace Kalvon::SDK {

using base::Task;

class Store;

class CoreStoreItem {
 public:
  struct TransactionResult {
    enum class EStatus {
      Success,
      FailedPurchasingUnavailable,
      FailedExistingPurchasePending,
      FailedProductUnavailable,
      FailedSignatureInvalid,
      FailedUserCancelled,
      FailedPaymentDeclined,
      FailedDuplicateTransaction,
      FailedValidation,
      FailedInsufficientFunds,
      FailedUnknownReason,
      FailedExcededPurchaseLimit,
    };

    EStatus status = EStatus::FailedUnknownReason;
    ItemCollection items = {};  // what the player has got

    bool IsSuccess() const { return status == EStatus::Success; }
  };

  // Custom data that is no JSON object is an exception.
  CoreStoreItem(Store& service, std::string storeId, const services::StoreItem& storeItem,
                services::CatalogItem catalogItem);

  const std::string& StoreId() const { return m_storeId; }
  const std::string& ItemId() const { return m_catalogItem.id; }
  const services::CatalogItem& CatalogItem() const { return m_catalogItem; }
  std::optional<std::uint32_t> DisplayPosition() const { return m_displayPosition; }

  // Nothing is sold for money.
  const services::Prices& VirtualCurrencyPrices() const { return m_prices; }
  services::Prices::value_type FirstPrice() const;  // the one that a purchase pays; may be none, and may be 0
  bool IsFreeItem() const;
  bool IsVirtualItem() const { return !IsFreeItem(); }

  // The custom data, and what the SDK reads of it.
  const Value& CustomData() const { return m_customData; }
  const std::optional<SDK::PurchaseLimit>& PurchaseLimit() const { return m_purchaseLimit; }
  std::int64_t OfferSpanTime() const { return m_offerSpanTime; }
  std::int32_t Index() const { return m_index; }
  const std::string& Segment() const { return m_segment; }
  bool AlwaysVisible() const { return m_alwaysVisible; }  // also to players outside its segment
  const std::string& ExperimentVariant() const { return m_experimentVariant; }
  const std::string& ExperimentStoreitemToBeHidden() const { return m_experimentStoreitemToBeHidden; }
  bool IsExperimentStoreItem() const { return !m_experimentVariant.empty(); }
  bool HidesExperimentStoreItem() const { return !m_experimentStoreitemToBeHidden.empty(); }

  bool IsLock() const;       // the player is not of its segment
  bool CanPurchase() const;  // not locked, and below its limit

  // Starts, pays, confirms and redeems an order; a step that is refused ends it. The profile changes with the last one.
  Task<TransactionResult> Purchase(std::int32_t quantity) const;

 private:
  Store* m_service;
  std::string m_storeId;
  services::CatalogItem m_catalogItem;
  std::optional<std::uint32_t> m_displayPosition;
  services::Prices m_prices;
  Value m_customData;
  std::optional<SDK::PurchaseLimit> m_purchaseLimit;
  std::int64_t m_offerSpanTime = 0;
  std::int32_t m_index = 0;
  std::string m_segment;
  bool m_alwaysVisible = false;
  std::string m_experimentVariant;
  std::string m_experimentStoreitemToBeHidden;
};

}  // namespace Kalvon::SDK
