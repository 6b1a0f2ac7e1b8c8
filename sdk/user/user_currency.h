#pragma once
// The signed-in player's wallet.

#include <memory>

#include "platform/base/event.h"
#include "sdk/gamedata/currencies.h"

namespace Kalvon::SDK {

class Core;

// Before the first profile it holds nothing of any currency.
class UserCurrency {
 public:
  explicit UserCurrency(Core& core) : m_core(core) {}
  static UserCurrency* GetInstance();  // null without a signed-in player

  std::int32_t GetCurrencyValue(std::string_view code) const { return m_owned->GetCurrencyValue(code); }

  // One amount for each currency of the game data, in its order.
  CurrencyData::Amounts SortedResources() const;
  Value SortedResourcesValue() const;  // as a map: {"CM": 550, "LG": 100}
  std::string SerializedSortedResources() const;
  // The same after a cost or a gain. Nothing is changed here.
  CurrencyData::Amounts SubtractResourcesResult(const CurrencyData::Amounts& cost) const;
  CurrencyData::Amounts AddResourcesResult(const CurrencyData::Amounts& gain) const;

  // Takes the document's own table, so that local edits show at once, and tells the listeners.
  void ProcessBackendData_Resources(std::shared_ptr<const CurrencyData> owned);

  base::Event<> ResourcesChangedEvent;

 private:
  Core& m_core;
  std::shared_ptr<const CurrencyData> m_owned = std::make_shared<CurrencyData>();
};

Value ToDictionary(const CurrencyData::Amounts& amounts);

}  // namespace Kalvon::SDK
