#pragma once
// Turns the raw elements of a rich body (news, banners, mail, legal texts, lessons) into what views show.
//
//   type of the element                                  its bodyObject
//   Text, TextLocalized, PrefabId                        std::string
//   Image, ImageHeader, NewsIcon, the two …Addressable   engine::Asset<engine::Texture>
//   ButtonUri, Currency, StarterPack, RateApp            ButtonData, CurrencyTagData, StarterPackData, RateAppData
//   OfferStoreId, OfferStoreItemId                       std::shared_ptr<SDK::CoreStore>, SDK::CoreStoreItem
//
// It is empty for the other types, and for an element that could not be built.

#include <any>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/engine.h"
#include "sdk/liveops/content/news_body.h"

namespace Kalvon::SDK {
class CoreStore;
}

namespace Kalvon::ZarnVorda {

// The records of a body. From a map every key is required, and a missing one is an exception; from the JSON text of a
// markup body (`allRequired` off) what is missing stays empty.
struct ButtonData {
  explicit ButtonData(const base::Value& data, bool allRequired = true);

  std::string buttonName, buttonUri;
};

struct CurrencyTagData {
  struct CurrencyData {
    std::string currencyId;
    std::int32_t quantity = 0;
  };

  explicit CurrencyTagData(const base::Value& data, bool allRequired = true);

  int QuantityOf(std::string_view currencyId) const;  // of the last entry with that id; 0 without one

  std::string title;
  std::vector<CurrencyData> currencies;
};

struct StarterPackData {
  StarterPackData() = default;
  explicit StarterPackData(const base::Value& data, bool allRequired = true);

  std::string prefabID;  // the banner's template
  float price = 0;
  std::string itemID, title, description, ribbon, bundle, storeID;
};

using BodyElements = std::vector<SDK::ContentBodyElement>;

namespace BodyDeserializer {

using ImageUris = std::map<std::string, std::string>;  // by the names that a body uses

// What the elements of one body share.
struct BuildContext {
  std::shared_ptr<SDK::CoreStore> offerStore;
};

// One element after the other. None for a body that cannot be read. Without downloads it has no pictures.
Task<std::optional<BodyElements>> ParseBodyElements(base::Value body, bool allowDownloads, ImageUris imageUris = {});
Task<std::any> BuildElement(SDK::ContentBodyElement element, std::shared_ptr<BuildContext> context, bool allowDownloads,
                            ImageUris textureUris);

// Null after a failure. What is downloaded or loaded by key stays until the app ends or is reset.
Task<engine::Asset<engine::Texture>> GetTexture(std::string textureName, ImageUris textureUris);
engine::Asset<engine::Texture> GetTexture(const std::string& textureName, std::string_view path);  // from that folder
Task<engine::Asset<engine::Texture>> GetTextureAddressable(std::string key);

// While a folder is set, pictures come from there and not from the network.
void SetLocalFolderImages(std::string path);
bool HasLocalFolderImages();

}  // namespace BodyDeserializer
}  // namespace Kalvon::ZarnVorda
