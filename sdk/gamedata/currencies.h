#pragma once
// The game's currencies, and amounts of them.

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct CurrencyDefinitionData {
  std::string currencyCode;  // "CM" coins, "LG" gems
  std::string displayName;

  explicit CurrencyDefinitionData(const Value& row);
};

// By code, in the order in which screens show them.
using CurrencyGameData = ListedValuesDictionary<std::string, CurrencyDefinitionData>;

// What somebody owns, or what something costs. Amounts may fall below 0.
class CurrencyData {
 public:
  using Amounts = std::vector<std::pair<std::string, std::int32_t>>;

  CurrencyData() = default;
  explicit CurrencyData(const Value& amounts);  // {"CM": 100, "LG": 5}

  const Amounts& CurrencyById() const { return m_currencyById; }
  std::int32_t GetCurrencyValue(std::string_view code) const;  // 0 for a code that is not there
  void ModifyCurrency(std::string_view code, std::int32_t amount);

  // One amount for each currency of the game, in its order; other codes are left out.
  Amounts GetSortedResources(const CurrencyGameData& currencies) const;
  // The same after a cost or a gain. Nothing is changed here.
  Amounts SubtractResourcesResult(const CurrencyGameData& currencies, const Amounts& cost) const;
  Amounts AddResourcesResult(const CurrencyGameData& currencies, const Amounts& gain) const;

 private:
  Amounts m_currencyById;
};

}  // namespace Kalvon::SDK
