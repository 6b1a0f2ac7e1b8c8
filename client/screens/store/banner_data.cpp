/*
 * Reads the currency list and the starter pack of a news body out of their parsed data, field by
 * field, into plain structs.
 */
#include "client/screens/store/banner_data.h"

#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda {

CurrencyTagData::CurrencyTagData(const base::Value& data) {
  base::Value list;
  TryGetString(data, "Title", title);
  TryGetList(data, "Currencies", list);
  for (const base::Value& row : list.Items()) {
    // The entry is added first and filled in place; the reference is good until the next one is
    // added.
    CurrencyData& entry = currencies.emplace_back();
    TryGetString(row, "CurrencyId", entry.currencyId);
    TryGetInt(row, "Quantity", entry.quantity);
  }
}

int CurrencyTagData::QuantityOf(std::string_view currencyId) const {
  int quantity = 0;
  for (const CurrencyData& entry : currencies) {
    // Does not stop at a match: entries of 5 and then 8 for one id give 8, not 13.
    if (entry.currencyId == currencyId) quantity = entry.quantity;
  }
  return quantity;
}

StarterPackData::StarterPackData(const base::Value& data) {
  // Only this key states its handling of a missing value and names a template.
  TryGetString(data, "PrefabID", prefabID, base::EOnNotFound::ThrowException, "StarterPack/StarterPackTemplate.prefab");
  TryGetFloat(data, "Price", price);
  TryGetString(data, "ItemID", itemID);
  TryGetString(data, "Title", title);
  TryGetString(data, "Description", description);
  TryGetString(data, "Ribbon", ribbon);
  TryGetString(data, "Bundle", bundle);
  TryGetString(data, "StoreID", storeID);
}

}  // namespace Kalvon::ZarnVorda
