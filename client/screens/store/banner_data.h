#pragma once
// The two elements of a news body that show things of the store. A missing key is an exception.

#include <string>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

struct CurrencyTagData {
  struct CurrencyData {
    std::string currencyId;
    std::int32_t quantity = 0;
  };

  std::string title;
  std::vector<CurrencyData> currencies;

  explicit CurrencyTagData(const base::Value& data);
  int QuantityOf(std::string_view currencyId) const;  // of the last entry with that id; 0 without one
};

struct StarterPackData {
  std::string prefabID;  // the banner's template
  float price = 0;
  std::string itemID, title, description, ribbon, bundle, storeID;

  StarterPackData() = default;
  explicit StarterPackData(const base::Value& data);
};

}  // namespace Kalvon::ZarnVorda
