#pragma once
// The countries that a clan can choose.

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

struct CountryDefinitionData {
  std::string countryName;
  bool isCountryEnabled = false;

  explicit CountryDefinitionData(const Value& row) {
    Read(row, "country", countryName);
    base::TryGetValueFromDic(row, "enabled", isCountryEnabled, EOnNotFound::ThrowException);  // no text, no number
  }
};

using CountriesData = ListedValuesDictionary<std::string, CountryDefinitionData>;  // by name

}  // namespace Kalvon::SDK
