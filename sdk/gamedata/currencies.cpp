/*
 * Holds amounts by currency code and computes balances after a cost or a gain. Amounts are a plain
 * list searched from the front, in the order in which they were added. SubtractResourcesResult and
 * AddResourcesResult work on a fresh list from GetSortedResources, so the owner's amounts change
 * only through ModifyCurrency.
 */
#include "sdk/gamedata/currencies.h"

#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {
namespace {

std::int32_t* AmountOf(CurrencyData::Amounts& amounts, std::string_view code) {
  auto found = std::ranges::find(amounts, code, &CurrencyData::Amounts::value_type::first);
  return found == amounts.end() ? nullptr : &found->second;
}

CurrencyData::Amounts Changed(CurrencyData::Amounts amounts, const CurrencyData::Amounts& change, std::int64_t sign) {
  for (const auto& [code, amount] : change) {
    // The 64-bit sign makes the whole sum 64 bits wide, so 2147483647 + 1 does not overflow before
    // Saturate. Codes that are not in the list are ignored.
    if (std::int32_t* owned = AmountOf(amounts, code)) *owned = Saturate(*owned + sign * amount);
  }
  return amounts;
}

}  // namespace

CurrencyDefinitionData::CurrencyDefinitionData(const Value& row) {
  Read(row, "CurrencyCode", currencyCode);
  Read(row, "DisplayName", displayName);
}

CurrencyData::CurrencyData(const Value& amounts) {
  if (!amounts.IsMap()) throw std::runtime_error("Trying to get resources from an empty dictionary");
  for (const auto& [code, value] : amounts.Entries()) {
    // Adds the code with 0 first and lets Read write straight into that new element.
    LogAndRethrow("Error while getting value of currency: " + code,
                  [&, &code = code] { Read(amounts, code, m_currencyById.emplace_back(code, 0).second); });
  }
}

std::int32_t CurrencyData::GetCurrencyValue(std::string_view code) const {
  auto found = std::ranges::find(m_currencyById, code, &Amounts::value_type::first);
  return found == m_currencyById.end() ? 0 : found->second;
}

void CurrencyData::ModifyCurrency(std::string_view code, std::int32_t amount) {
  std::int32_t* owned = AmountOf(m_currencyById, code);
  // Unlike in Changed, an unknown code is added, starting from 0.
  if (!owned) owned = &m_currencyById.emplace_back(code, 0).second;
  *owned = Saturate(std::int64_t{*owned} + amount);
}

CurrencyData::Amounts CurrencyData::GetSortedResources(const CurrencyGameData& currencies) const {
  Amounts amounts;
  for (const CurrencyDefinitionData& currency : currencies) {
    // With 100 "CM" owned and a table of "LG", "CM", the result is "LG" 0, "CM" 100.
    amounts.emplace_back(currency.currencyCode, GetCurrencyValue(currency.currencyCode));
  }
  return amounts;
}

CurrencyData::Amounts CurrencyData::SubtractResourcesResult(const CurrencyGameData& currencies,
                                                            const Amounts& cost) const {
  // Nothing stops at 0: 100 less a cost of 150 gives -50, from which a caller can see that the
  // amount is too small.
  return Changed(GetSortedResources(currencies), cost, -1);
}

CurrencyData::Amounts CurrencyData::AddResourcesResult(const CurrencyGameData& currencies, const Amounts& gain) const {
  return Changed(GetSortedResources(currencies), gain, 1);
}

}  // namespace Kalvon::SDK
