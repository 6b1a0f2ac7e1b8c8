/*
 * Turns an article's body into a flat list of elements, from either a JSON list or a text with
 * tags. ParseBodyElements chooses the form, and both paths end in BuildElement, which maps a
 * type's text to the enum. The tag path first cuts the text into pieces inside and outside
 * horizontal groups, then pairs the tag texts within each piece.
 */
#include "sdk/liveops/content/news_body.h"

#include "platform/base/text.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK::NewsBodyDeserializer {
namespace {

struct Tag {
  std::string_view open;
  std::string_view close;
};
constexpr Tag GroupTag{"<horizontal>", "</horizontal>"};
constexpr Tag ElementTags[] = {{"<type>", "</type>"}, {"<content>", "</content>"}};

// Short forms that writers of articles use.
constexpr std::pair<std::string_view, TitleNewsBodyElementType> TypeAliases[] = {
    {"button", TitleNewsBodyElementType::ButtonUri},
    {"imgheader", TitleNewsBodyElementType::ImageHeader},
    {"imgheaderaddressable", TitleNewsBodyElementType::ImageHeaderAddressable},
};

// What stands inside the type and content tags, in order. Tags inside a tag are part of its text.
std::vector<std::string_view> TagTexts(std::string_view data) {
  // The results are views into data, so its text must outlive them.
  std::vector<std::string_view> texts;
  std::vector<Tag> closable(std::begin(ElementTags), std::end(ElementTags));
  for (std::size_t at = data.find('<'); at != data.npos; at = data.find('<', at + 1)) {
    auto tag = std::ranges::find_if(closable, [&](const Tag& one) { return data.substr(at).starts_with(one.open); });
    if (tag == closable.end()) continue;
    const std::size_t begin = at + tag->open.size();
    const std::size_t end = data.find(tag->close, begin);
    if (end == data.npos) {
      closable.erase(tag);  // or a text of nothing but opening tags would be searched once for each
      continue;
    }
    texts.push_back(data.substr(begin, end - begin));
    // Continues behind the closing tag's bracket. In "<type>text</type>" the text runs from 6 to
    // 10, and the next search begins at 11.
    at = end;
  }
  return texts;
}

}  // namespace

std::optional<Elements> ParseBodyElements(const Value& data, std::string_view type) {
  const auto text = data.As<std::string_view>();
  // For a type other than these two, one complete tag in a string is enough to choose the tag
  // form. A string without any goes to the JSON path, which refuses it because it is no list.
  const bool hasTags = type == "Tags" || (type != "JSON" && text && !TagTexts(*text).empty());
  if (!hasTags) return ParseJsonBodyElements(data);
  if (text) return ParseTagBodyElements(*text);
  Logger::LogError("Cant parse tag body elements. body is not string");
  return std::nullopt;
}

// The parameters are taken by value, so they live in the coroutine while the solver waits, even if
// the caller's own are gone.
base::Task<std::optional<Elements>> ParseBodyElements(Value data, ContentSolver contentSolver, std::string type) {
  std::optional<Elements> elements = ParseBodyElements(data, type);
  if (!contentSolver) {
    Logger::LogWarning("no contentSolver provided, all element contents will remain null");
  } else if (elements) {
    for (ContentBodyElement& element : *elements) element.bodyObject = co_await contentSolver(element);
  }
  co_return elements;
}

std::optional<Elements> ParseJsonBodyElements(const Value& data) {
  if (!data.IsList()) {
    Logger::LogError("JSON body is null");
    return std::nullopt;
  }
  Elements elements;
  bool isHorizontal = false;
  for (const Value& entry : data.Items()) {
    const auto type = entry["type"].As<std::string_view>();
    if (!type) {
      Logger::LogWarning("Element in JSON body lacks type");
    } else if (*type == "horizontal") {
      // The marker is a switch and yields no element itself. Text, horizontal, image, image,
      // horizontal, text gives the flags false, true, true, false.
      isHorizontal = !isHorizontal;
    } else {
      elements.push_back(BuildElement(*type, entry["content"], isHorizontal));
    }
  }
  return elements;
}

Elements ParseTagBodyElements(std::string_view data) {
  Elements elements;
  auto take = [&](std::size_t length, bool isHorizontal) {
    std::ranges::move(ParseTagElements(data.substr(0, length), isHorizontal), std::back_inserter(elements));
    data.remove_prefix(length);
  };
  while (!data.empty()) {
    // Without another group, find returns npos and the minimum takes the whole rest. Data is then
    // empty, the search for a closing tag fails and the loop ends.
    take(std::min(data.find(GroupTag.open), data.size()), false);
    const std::size_t end = data.find(GroupTag.close);
    if (end == data.npos) break;  // a group that is never closed is dropped
    // The piece includes the group's own tags, which TagTexts passes over because it knows only
    // type and content.
    take(end + GroupTag.close.size(), true);
  }
  return elements;
}

Elements ParseTagElements(std::string_view data, bool isHorizontal) {
  const std::vector<std::string_view> texts = TagTexts(data);
  if (texts.size() % 2 != 0) Logger::LogError("regex matches are not properly paired for data: {}", data);
  Elements elements;
  // Texts are paired by position, not by tag name: the first is a type, the second its content. Of
  // three texts the last is left out.
  for (std::size_t i = 0; i + 1 < texts.size(); i += 2) {
    elements.push_back(BuildElement(texts[i], texts[i + 1], isHorizontal));
  }
  return elements;
}

ContentBodyElement BuildElement(std::string_view rawType, Value rawContent, bool isHorizontal) {
  ContentBodyElement element;
  element.rawType = base::Replace(rawType, "_", "");
  element.rawContent = std::move(rawContent);
  element.isHorizontal = isHorizontal;
  if (auto member = base::ParseEnum<TitleNewsBodyElementType>(element.rawType, true)) {
    element.type = *member;
    return element;
  }
  element.rawType = base::ToLower(element.rawType);
  // Aliases are compared in lower case and without underscores, so new ones must be written that
  // way. "Img_Header" becomes "imgheader" and gives ImageHeader; a type that matches nothing stays
  // NotFound.
  for (const auto& [alias, type] : TypeAliases) {
    if (alias == element.rawType) element.type = type;
  }
  return element;
}

}  // namespace Kalvon::SDK::NewsBodyDeserializer
