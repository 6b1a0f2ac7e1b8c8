#pragma once
// The templates and pictures that the store's data names. "asset" and "popupAsset" of an item read TEMPLATE.PICTURE.
// What is not there is the empty text.

#include <optional>
#include <string>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {
class CoreStore;
class CoreStoreItem;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

// Further pictures of an offer.
struct StoreItemExtraData {
  std::string card, chest, background;
};

// One line of the "Content" of a catalogue item.
struct StoreItemEntry {
  std::string type, id;
  std::optional<int> quantity;  // none: missing, or no number
};

namespace AssetsUtils {

std::string GetAssetInfo(std::size_t index, std::string_view asset);  // that part of it
std::string GetItemSpriteAddress(std::string_view name);              // "Items/NAME.png"
base::Value ParseOrNone(std::string_view json);

bool HasAsset(const SDK::CoreStoreItem& item);
std::string GetPrefab(const SDK::CoreStoreItem& item);
std::string GetSpriteName(const SDK::CoreStoreItem& item);
std::string GetSpriteAddress(const SDK::CoreStoreItem& item);

std::string GetPopupPrefab(const SDK::CoreStoreItem& item);  // "Default" for an item that names none
std::string GetPopupSpriteName(const SDK::CoreStoreItem& item);
std::string GetPopupSpriteAddress(const SDK::CoreStoreItem& item);

bool HasAssetExtra(const SDK::CoreStoreItem& item);
std::optional<StoreItemExtraData> GetAssetExtraData(const SDK::CoreStoreItem& item);

std::string GetLocKey(const SDK::CoreStoreItem& item);
std::string GetDeepLink(const SDK::CoreStoreItem& item);

// None when there is no such list, or an entry does not say what it is.
std::optional<std::vector<StoreItemEntry>> GetContent(const SDK::CoreStoreItem& item);
int GetQty(const SDK::CoreStoreItem& item);  // of the last entry of its content; 0, and logged, when unreadable

std::string GetPrefabName(const SDK::CoreStore& store);  // the kind of its section

}  // namespace AssetsUtils
}  // namespace Kalvon::ZarnVorda
