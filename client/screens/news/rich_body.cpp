/*
 * Builds the bodyObject of one body element after another, picking the builder by the element's
 * type. ParseBodyElements hands the SDK's parser a solver that calls BuildElement, and a
 * BuildContext shared by the whole body carries the offer store from one element to the later
 * ones. Pictures come from the local folder when one is set, otherwise through a cache of running
 * and finished tasks, so the screens share the downloads. Failures in building an element are
 * logged and end as an empty any, which lets the rest of the body go on.
 */
#include "client/screens/news/rich_body.h"

#include <filesystem>

#include "client/app/core/app_core.h"
#include "client/app/services/rating.h"
#include "client/screens/store/store_updater.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "platform/services/http.h"
#include "platform/services/services.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {
namespace {

base::EOnNotFound WhenKeyIsMissing(bool allRequired) {
  return allRequired ? base::EOnNotFound::ThrowException : base::EOnNotFound::Nothing;
}

}  // namespace

ButtonData::ButtonData(const base::Value& data, bool allRequired) {
  TryGetString(data, "ButtonName", buttonName, WhenKeyIsMissing(allRequired));
  TryGetString(data, "ButtonUri", buttonUri, WhenKeyIsMissing(allRequired));
}

CurrencyTagData::CurrencyTagData(const base::Value& data, bool allRequired) {
  const base::EOnNotFound policy = WhenKeyIsMissing(allRequired);
  base::Value list;
  TryGetString(data, "Title", title, policy);
  TryGetList(data, "Currencies", list, policy);
  for (const base::Value& entry : list.Items()) {
    CurrencyData& currency = currencies.emplace_back();
    TryGetString(entry, "CurrencyId", currency.currencyId, policy);
    TryGetInt(entry, "Quantity", currency.quantity, policy);
  }
}

// Searches from the back, so a repeated id counts once, with its last entry: "gold" 5 followed by
// "gold" 8 gives 8, not 13.
int CurrencyTagData::QuantityOf(std::string_view currencyId) const {
  const auto last = std::ranges::find(currencies.rbegin(), currencies.rend(), currencyId, &CurrencyData::currencyId);
  return last == currencies.rend() ? 0 : last->quantity;
}

StarterPackData::StarterPackData(const base::Value& data, bool allRequired) {
  const base::EOnNotFound policy = WhenKeyIsMissing(allRequired);
  TryGetString(data, "PrefabID", prefabID, policy, "StarterPack/StarterPackTemplate.prefab");
  TryGetFloat(data, "Price", price, policy);
  TryGetString(data, "ItemID", itemID, policy);
  TryGetString(data, "Title", title, policy);
  TryGetString(data, "Description", description, policy);
  TryGetString(data, "Ribbon", ribbon, policy);
  TryGetString(data, "Bundle", bundle, policy);
  TryGetString(data, "StoreID", storeID, policy);
}

namespace BodyDeserializer {
namespace {

using Picture = engine::Asset<engine::Texture>;
using Type = SDK::TitleNewsBodyElementType;

// A body is written by others: no picture or store may hold a screen for ever, or fill the memory.
constexpr int kLongestWaitMs = 15'000, kPollMs = 50;
// 16 << 20 is 16,777,216 bytes. DecodePicture compares the size before it decodes.
constexpr std::size_t kLargestFile = 16 << 20;
constexpr int kLargestSide = 4096;

// Shared by all bodies. Blank means that no folder is set, and BuildElement asks for that anew
// with each picture.
std::string g_localFolderImages;

// By address or key. Who asks while a picture is on its way waits for that one; a failure is tried again.
class PictureCache : public base::Lifetime {
 public:
  // `fetch` runs only when there is no usable entry. It needs a live UnityCore, since the instance
  // is dereferenced.
  static Task<Picture> Get(const std::string& key, Task<Picture> (*fetch)(UnityCore&, std::string)) {
    static PictureCache cache;
    if (const auto entry = cache.m_pictures.find(key); entry != cache.m_pictures.end()) {
      // A running task is handed out as it is, and so is a finished one with a picture. Only a
      // finished task with null falls through to a new fetch. Done has to be asked first, because
      // a running task has no result yet.
      if (!entry->second.Done() || entry->second.Result()) return entry->second;
    }
    // insert_or_assign and not insert: a failed entry still sits under this key and has to be
    // replaced. The task is stored while it may still be running, which is how the next caller
    // finds it.
    return cache.m_pictures.insert_or_assign(key, fetch(*UnityCore::Instance(), key)).first->second;
  }

 private:
  PictureCache() {  // textures may not outlive the window
    // The cache is a function's static and would otherwise keep its textures until the process
    // exits.
    UnityCore::EventDestroyed.Add(*this, [this](UnityCore&) { m_pictures.clear(); });
  }

  std::map<std::string, Task<Picture>> m_pictures;
};

// The file's size is known beforehand, the sides only after decoding, hence the two tests. 4096 x
// 100 passes; 5000 x 100 gives null, as does a file that does not decode.
Picture DecodePicture(std::span<const std::byte> file, const std::string& name) {
  const Picture picture = file.size() <= kLargestFile ? engine::Texture::Decode(file, name) : nullptr;
  return picture && std::max(picture->Width(), picture->Height()) <= kLargestSide ? picture : nullptr;
}

// Both end with the app.
Task<Picture> DownloadPicture(UnityCore&, std::string uri) {
  services::HttpRequest request;
  request.address = uri;
  request.timeoutMs = kLongestWaitMs;
  const services::HttpAnswer answer = co_await UnityCore::Services().Http().Send(request);
  if (answer.outcome != services::HttpOutcome::Answered) {
    Logger::LogError("{}", answer.message);
  } else if (answer.status / 100 != 2) {
    // The integer division keeps the first digit: 200 and 204 pass as 2, while 304 gives 3 and 404
    // gives 4, and both end as null.
    Logger::LogError("HTTP/1.1 {} {}", answer.status, answer.reasonPhrase);
  } else {
    co_return DecodePicture(answer.body, uri);
  }
  co_return nullptr;
}

// A null result is passed on and not thrown, so that PictureCache sees the failure and loads again
// at the next request.
Task<Picture> LoadPictureByKey(UnityCore&, std::string key) {
  const engine::Load<engine::Texture> load = engine::Content::Get<engine::Texture>(key);
  co_await load.Wait();
  if (!load.Result()) Logger::LogError("Failed to get texture!");
  co_return load.Result();
}

// Content that is not a string gives "" too. DeserializeContent relies on that to tell a map from
// JSON text.
std::string ContentText(const SDK::ContentBodyElement& element) {
  return element.rawContent.As<std::string>().value_or("");
}

// Gives an empty any and not one that holds a null picture: the views cast the any to decide
// whether there is something to show, and a null picture would pass that cast.
std::any PictureOrComplaint(Picture picture, const SDK::ContentBodyElement& element, const char* source) {
  if (picture) return picture;
  Logger::LogError("Couldn't retrieve Texture data from {}: {}\nSkipping element type: {}", source,
                   TextOf(element.rawContent), base::NameOf(element.type));
  return {};
}

// Accepts both forms of a record: JSON text is parsed first, anything else goes to the record's
// constructor directly. An exception from either ends here, so a bad record costs its own element
// and not the body.
template <class T>
std::any DeserializeContent(const SDK::ContentBodyElement& element) {
  try {
    const std::string json = ContentText(element);
    if (json.empty()) return T(element.rawContent);
    Logger::Log("Deserializing element json {}", json);
    // With `false` a key that the JSON lacks does not throw; the map form above leaves the
    // parameter at its default.
    return T(base::DeserializeDictionary(json), false);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(),
                         "Invalid body element: {} Unable to deserialize URI data.\nSkipping element type: {}",
                         TextOf(element.rawContent), base::NameOf(element.type));
    return {};
  }
}

Task<std::shared_ptr<SDK::CoreStore>> FindOfferStore(std::string storeId) {
  // The wait ends after 15,000 ms, at 50 ms a poll about 300 rounds. The stores that are there by
  // then are searched all the same.
  const std::int64_t deadline = base::SteadyNow() + kLongestWaitMs;
  while (StoreUpdater::IsLoading() && base::SteadyNow() < deadline) co_await base::MainQueue::Delay(kPollMs);
  for (const auto& store : StoreUpdater::HasInstance() ? StoreUpdater::Instance()->Stores() : StoreList()) {
    if (store->StoreId() == storeId) co_return store;
  }
  Logger::LogWarning("Invalid offer store id");
  co_return nullptr;
}

// The any holds its own copy of the item, so it does not depend on the store's list afterwards.
std::any FindOfferItem(const SDK::CoreStore* store, const std::string& itemId) {
  if (!store) {
    Logger::LogWarning("Attempted displaying offer item without a set store");
    return {};
  }
  for (const SDK::CoreStoreItem& item : store->CoreStoreItems()) {
    if (item.ItemId() == itemId) return item;
  }
  Logger::LogWarning("Set offer store does not contain item id");
  return {};
}

}  // namespace

Task<std::optional<BodyElements>> ParseBodyElements(base::Value body, bool allowDownloads, ImageUris imageUris) {
  // One context for the whole body, held by the solver through a shared_ptr. The captures are
  // copies, because the parser may call the solver after this function has returned.
  const auto solver = [context = std::make_shared<BuildContext>(), allowDownloads,
                       imageUris](SDK::ContentBodyElement element) {
    return BuildElement(std::move(element), context, allowDownloads, imageUris);
  };
  return SDK::NewsBodyDeserializer::ParseBodyElements(std::move(body), solver, "");
}

Task<std::any> BuildElement(SDK::ContentBodyElement element, std::shared_ptr<BuildContext> context, bool allowDownloads,
                            ImageUris textureUris) {
  const std::string text = ContentText(element);
  switch (element.type) {
    case Type::Text:
    case Type::PrefabId:
    case Type::TextLocalized:
      if (text.empty()) {
        Logger::LogError("Invalid body element.\nSkipping element type: {}", base::NameOf(element.type));
      }
      co_return text;
    case Type::Image:
    case Type::ImageHeader:
    case Type::NewsIcon: {
      // The folder is asked before allowDownloads, so its pictures appear with downloads off as
      // well. A name that is missing there is a failure; the network is not tried instead.
      if (HasLocalFolderImages()) {
        co_return PictureOrComplaint(GetTexture(text, g_localFolderImages), element, "local folder");
      }
      if (!allowDownloads) break;
      const Picture picture = co_await GetTexture(text, textureUris);
      co_return PictureOrComplaint(picture, element, "URI");
    }
    case Type::ImageHeaderAddressable:
    case Type::ImageAddressable: {
      // The local folder plays no part for pictures by key, but without downloads they are left
      // out as well.
      if (!allowDownloads) break;
      const Picture picture = co_await GetTextureAddressable(text);
      co_return PictureOrComplaint(picture, element, "KEY");
    }
    case Type::ButtonUri:
      co_return DeserializeContent<ButtonData>(element);
    case Type::Currency:
      co_return DeserializeContent<CurrencyTagData>(element);
    case Type::StarterPack:
      co_return DeserializeContent<StarterPackData>(element);
    case Type::RateApp:
      co_return DeserializeContent<RateAppData>(element);
    case Type::OfferStoreId:
      // Assigned even when the search fails: the items that follow then find no store, instead of
      // being looked up in that of an earlier element.
      context->offerStore = co_await FindOfferStore(text);
      if (context->offerStore) co_return context->offerStore;
      break;
    case Type::OfferStoreItemId:
      // Works only after an OfferStoreId element of the same body, so the order of the elements
      // matters.
      co_return FindOfferItem(context->offerStore.get(), text);
    case Type::Expiration:
    case Type::Start:
    case Type::Reload:
      break;
    case Type::NotFound:
      Logger::LogError("Invalid body element: {}\nSkipping unknown element type: {}", TextOf(element.rawContent),
                       base::NameOf(element.type));
  }
  co_return std::any();
}

Task<Picture> GetTexture(std::string textureName, ImageUris textureUris) {
  const auto mapped = textureUris.find(textureName);
  // A name without an entry in the map is taken as the address itself. The reference points into
  // this call's own parameters, and the download gets a copy.
  const std::string& uri = mapped == textureUris.end() ? textureName : mapped->second;
  Logger::Log("Getting texture from uri: {}", uri);
  return PictureCache::Get(uri, DownloadPicture);
}

Picture GetTexture(const std::string& textureName, std::string_view path) {
  const std::filesystem::path name = std::filesystem::path(textureName).lexically_normal();
  // Normalising is done on the text alone: "a/../b.png" becomes "b.png" and is accepted,
  // "a/../../b.png" becomes "../b.png" and is refused. The test for empty must stay first, since
  // an empty path has no first part to read.
  const bool leavesFolder = name.empty() || name.is_absolute() || *name.begin() == "..";
  if (base::IsBlank(path) || leavesFolder) return nullptr;
  // Read from the disk at each call; these pictures do not go through PictureCache.
  const std::optional<std::string> file = base::ReadFile(base::Trim(path) / name);
  return file ? DecodePicture(std::as_bytes(std::span(*file)), textureName) : nullptr;
}

Task<Picture> GetTextureAddressable(std::string key) { return PictureCache::Get(key, LoadPictureByKey); }

void SetLocalFolderImages(std::string path) { g_localFolderImages = std::move(path); }

bool HasLocalFolderImages() { return !base::IsBlank(g_localFolderImages); }

}  // namespace BodyDeserializer
}  // namespace Kalvon::ZarnVorda
