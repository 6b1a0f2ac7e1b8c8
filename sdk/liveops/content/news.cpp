/*
 * Fills an article from a deserialized value and formats it as text.
 */
#include "sdk/liveops/content/news.h"

#include <fmt/core.h>

#include "platform/base/json_tools.h"

namespace Kalvon::SDK {

News News::CreateNewsEntry(std::string_view serializedData) { return News(base::DeserializeObject(serializedData)); }

void News::LoadFromDeserializedObject(const base::Value& article) {
  if (article.IsNone()) return;
  newsId = base::TextOf(article["id"]);
  title = base::TextOf(article["Title"]);
  // A date that cannot be read keeps the timestamp already there, while id, title, body and type
  // are overwritten regardless.
  timestamp = base::ToDatimeOrNull(base::TextOf(article["Date"]), true).value_or(timestamp);
  body = article["Body"];
  bodyType = base::TextOf(article["Type"]);
}

std::string News::ToHumanReadableString() const {
  return fmt::format("{}\n{}\n{}\n{}", newsId, title, base::LongTimeText(timestamp), base::TextOf(body));
}

}  // namespace Kalvon::SDK
