#pragma once
// An article of the content store: a piece of news, a home banner or a legal text.

#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct News {
  std::string newsId;
  std::string title;
  base::DateTime timestamp;
  base::Value body;  // for NewsBodyDeserializer, like its type
  std::string bodyType;

  News() = default;
  explicit News(const base::Value& article) { LoadFromDeserializedObject(article); }
  static News CreateNewsEntry(std::string_view serializedData);

  void LoadFromDeserializedObject(const base::Value& article);  // none changes nothing
  std::string ToHumanReadableString() const;
};

}  // namespace Kalvon::SDK
