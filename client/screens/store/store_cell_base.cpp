/*
 * Runs a purchase as a detached coroutine and reports its course to the cell through virtual
 * hooks. The optional quantity in flight is also the busy flag: ShopAsync refuses a second
 * purchase while it is set, and Shop clears it before the outcome hooks run.
 */
#include "client/screens/store/store_cell_base.h"

#include "client/screens/store/store_items.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

// A fault in a screen must neither turn a paid purchase into a failed one nor keep the next hook from running.
void RunShopHook(const std::function<void()>& hook) {
  try {
    hook();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "A store cell could not show its purchase");
  }
}

}  // namespace

DEFINE_FIELDS(StoreItemUIBase, Component);

void StoreItemUIBase::Initialize(const SDK::CoreStoreItem& item, std::shared_ptr<SDK::CoreStore> store) {
  m_coreStoreItem = item;
  m_coreStore = std::move(store);
  FillData();
}

std::string StoreItemUIBase::ResultText(PurchaseStatus status) {
  // The status name is part of the text key, as in ShopResult_FailedInsufficientFunds, so renaming
  // a status also changes the key.
  return ZarnLoc::GetStoreLoc(fmt::format("ShopResult_{}", base::NameOf(status)));
}

void StoreItemUIBase::ShowFailure(PurchaseStatus status) {
  const Ref response = ResponsePopup::Instance();
  response->Show(ResultText(status));
  response->SetMessageError(ResultText(status));
}

bool StoreItemUIBase::OpensAsChest() const {
  return StoreUtilities::IsChest(Item()) || StoreUtilities::IsBundle(Item());
}

void StoreItemUIBase::ShopAsync(int quantity) {
  if (m_coreStoreItem && !IsBuying()) base::Detach(Shop(quantity));
}

Task<> StoreItemUIBase::Shop(int quantity) {
  // A copy, because Initialize may give the cell another item while the purchase is awaited.
  const SDK::CoreStoreItem item = Item();
  SDK::CoreStoreItem::TransactionResult result;
  {
    m_quantityInFlight = quantity;
    // Leaving this block clears the quantity, also after an exception, so the cell can buy again.
    base::OnExit answered([this] { m_quantityInFlight.reset(); });
    RunShopHook([&] { OnShopStart(); });
    Logger::Log("Virtual Purchase :  {}", item.ItemId());
    // If Purchase throws, the result keeps its default value and the outcome hooks run all the
    // same.
    try {
      result = co_await item.Purchase(quantity);
    } catch (const std::exception& failure) {
      Logger::LogError("[StoreItemUIBase.ShopAsync] Failed with reason: {}", failure.what());
    }
  }
  Logger::Log("result.Items.Count : {}", result.items.Count());

  RunShopHook([&] { result.IsSuccess() ? OnShopComplete(result.items) : OnShopFailed(result.status); });
  RunShopHook([&] { OnShopCompleteDetails(item, result.status); });
}

DEFINE_FIELDS(UIBaseConfirmShopItem, Component);

}  // namespace Kalvon::ZarnVorda
