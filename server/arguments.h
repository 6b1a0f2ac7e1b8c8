#pragma once
// The arguments of a request, which come from another program. One that is missing,
// of another kind or too large is refused with 400.

#include <optional>

#include "server/values.h"

namespace server {

inline constexpr std::size_t ShortText = 256;  // bytes of an id or a name
inline constexpr std::size_t LongText = 4096;  // of a message
inline constexpr std::size_t LargeDocument = 256 * 1024;

// For what arrives apart from a map.
void CheckText(std::string_view key, std::string_view text, std::size_t mostBytes = ShortText);
// A map that can be stored as JSON, and read again from inside a profile.
void CheckDocument(std::string_view key, const Value& map, std::size_t mostBytes);

// The number of characters of a name that others will read; none when it holds a control character, "<" or ">".
std::optional<std::size_t> LengthOfName(std::string_view name);

class Arguments {
 public:
  explicit Arguments(Value map) : m_map(std::move(map)) {}

  const Value& All() const { return m_map; }
  bool Has(std::string_view key) const { return !m_map[key].IsNone(); }

  std::string Text(std::string_view key, std::size_t mostBytes = ShortText) const;
  std::string TextOrEmpty(std::string_view key, std::size_t mostBytes = ShortText) const;  // may be missing
  std::int64_t Integer(std::string_view key) const;
  bool Flag(std::string_view key) const;
  Value Document(std::string_view key, std::size_t mostBytes) const;
  const std::vector<Value>& List(std::string_view key) const;  // of 1000 at most
  std::vector<std::string> Texts(std::string_view key) const;

 private:
  Value m_map;
};

}  // namespace server
