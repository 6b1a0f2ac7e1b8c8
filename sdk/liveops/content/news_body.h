#pragma once
// The rich body of an article, as a flat list of elements. It comes in one of two forms:
//
//   [{"type": "text", "content": "Hi"}, {"type": "horizontal"}, {"type": "image", "content": "a.png"}]
//   <type>text</type><content>Hi</content><horizontal><type>image</type><content>a.png</content></horizontal>

#include <any>
#include <functional>
#include <vector>

#include "platform/base/task.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

enum class TitleNewsBodyElementType {
  Text,
  Image,
  ButtonUri,
  ImageHeader,
  NotFound,  // the type's text matched nothing
  PrefabId,
  NewsIcon,
  Currency,
  StarterPack,
  ImageHeaderAddressable,
  ImageAddressable,
  TextLocalized,
  OfferStoreId,
  OfferStoreItemId,
  RateApp,
  Expiration,  // these three tell a banner's life span
  Start,
  Reload,
};

struct ContentBodyElement {
  TitleNewsBodyElementType type = TitleNewsBodyElementType::NotFound;
  std::any bodyObject;  // what a content solver has made of it
  std::string rawType;  // without underscores
  base::Value rawContent;
  bool isHorizontal = false;  // side by side with its neighbours of that kind
};

namespace NewsBodyDeserializer {

using Elements = std::vector<ContentBodyElement>;
using ContentSolver = std::function<base::Task<std::any>(ContentBodyElement)>;

// The type is "JSON" or "Tags"; with any other the body tells. None for a body that cannot be read.
std::optional<Elements> ParseBodyElements(const base::Value& data, std::string_view type);

// The same with every content resolved, one after the other.
base::Task<std::optional<Elements>> ParseBodyElements(base::Value data, ContentSolver contentSolver, std::string type);

std::optional<Elements> ParseJsonBodyElements(const base::Value& data);
Elements ParseTagBodyElements(std::string_view data);
Elements ParseTagElements(std::string_view data, bool isHorizontal);
ContentBodyElement BuildElement(std::string_view rawType, base::Value rawContent, bool isHorizontal);

}  // namespace NewsBodyDeserializer
}  // namespace Kalvon::SDK
