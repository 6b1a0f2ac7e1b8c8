/*
 * Reads from an item's or a store's free-form data which templates, pictures, texts and links it
 * names. The asset getters take the text under a key, split it at the dots, and turn the picture
 * part into an address. GetAssetExtraData and GetContent parse JSON that is itself stored as text,
 * and answer none when its shape is not the expected one.
 */
#include "client/screens/store/store_assets.h"

#include "platform/base/json.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/base/text.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda::AssetsUtils {
namespace {

std::string TextUnder(const SDK::CoreStoreItem& item, std::string_view key) { return TextOf(item.CustomData()[key]); }

}  // namespace

std::string GetAssetInfo(std::size_t index, std::string_view asset) {
  // For "Offer.gems", index 0 gives "Offer", index 1 gives "gems" and index 2 the empty text.
  // Parts past the second are ignored by the getters here.
  const std::vector<std::string_view> parts = base::Split(asset, '.');
  return std::string(index < parts.size() ? parts[index] : "");
}

std::string GetItemSpriteAddress(std::string_view name) {
  // An empty name stays empty instead of becoming "Items/.png", so callers can test the address to
  // learn whether a picture is named.
  return name.empty() ? "" : fmt::format("Items/{}.png", name);
}

base::Value ParseOrNone(std::string_view json) {
  // Unreadable JSON becomes an empty value, which then fails the IsMap and IsList tests of the
  // callers.
  return ParseJson(json, base::JsonRules::Lenient).value_or(base::Value());
}

bool HasAsset(const SDK::CoreStoreItem& item) { return item.CustomData().Find("asset"); }
std::string GetPrefab(const SDK::CoreStoreItem& item) { return GetAssetInfo(0, TextUnder(item, "asset")); }
std::string GetSpriteName(const SDK::CoreStoreItem& item) { return GetAssetInfo(1, TextUnder(item, "asset")); }
std::string GetSpriteAddress(const SDK::CoreStoreItem& item) { return GetItemSpriteAddress(GetSpriteName(item)); }

std::string GetPopupPrefab(const SDK::CoreStoreItem& item) {
  // The fallback depends on the key, not on its text: an item with an empty "popupAsset" yields
  // the empty text, not "Default".
  return item.CustomData().Find("popupAsset") ? GetAssetInfo(0, TextUnder(item, "popupAsset")) : "Default";
}

std::string GetPopupSpriteName(const SDK::CoreStoreItem& item) {
  return GetAssetInfo(1, TextUnder(item, "popupAsset"));
}

std::string GetPopupSpriteAddress(const SDK::CoreStoreItem& item) {
  return GetItemSpriteAddress(GetPopupSpriteName(item));
}

bool HasAssetExtra(const SDK::CoreStoreItem& item) { return item.CustomData().Find("assetExtra"); }

std::optional<StoreItemExtraData> GetAssetExtraData(const SDK::CoreStoreItem& item) {
  const base::Value extra = ParseOrNone(TextUnder(item, "assetExtra"));
  if (!extra.IsMap()) return std::nullopt;
  return StoreItemExtraData{TextOf(extra["card"]), TextOf(extra["chest"]), TextOf(extra["background"])};
}

std::string GetLocKey(const SDK::CoreStoreItem& item) { return TextUnder(item, "locKey"); }
std::string GetDeepLink(const SDK::CoreStoreItem& item) { return TextUnder(item, "deeplink"); }

std::optional<std::vector<StoreItemEntry>> GetContent(const SDK::CoreStoreItem& item) {
  const base::Value list = ParseOrNone(item.CatalogItem().customData)["Content"];
  if (!list.IsList()) return std::nullopt;
  std::vector<StoreItemEntry> content;
  for (const base::Value& row : list.Items()) {
    // One row without a type or an id voids the whole list, so callers never get a silently
    // shortened one. A missing quantity is let through here and judged in GetQty.
    if (!row.Find("itemType") || !row.Find("itemId")) return std::nullopt;
    const base::Value* quantity = row.Find("quantity");
    content.push_back({TextOf(row["itemType"]), TextOf(row["itemId"]), quantity ? IntOf(*quantity) : std::nullopt});
  }
  return content;
}

int GetQty(const SDK::CoreStoreItem& item) {
  const auto content = GetContent(item);
  // Every quantity must be readable, though only the last is returned: 5 and 20 give 20, while an
  // unreadable one before the 20 gives 0 and a log entry. An empty list passes all_of, hence the
  // test before back(), and gives 0 without a log.
  if (content && std::ranges::all_of(*content, [](const auto& entry) { return entry.quantity.has_value(); })) {
    return content->empty() ? 0 : *content->back().quantity;
  }
  base::Logger::LogException(nullptr, "Failed to parse quantity for item {}", item.ItemId());
  return 0;
}

std::string GetPrefabName(const SDK::CoreStore& store) {
  return TextOf(store.StoreDefinitionData().sourceData["asset"]);
}

}  // namespace Kalvon::ZarnVorda::AssetsUtils
