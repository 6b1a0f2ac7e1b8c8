#include "server/arguments.h"

#include <algorithm>

#include "platform/base/json.h"
#include "platform/base/utf8.h"
#include "server/refusal.h"

namespace server {
namespace {

constexpr std::size_t MostListItems = 1000;
constexpr int MostDocumentLevels = 24;  // the reader of JSON stops at 64, counted from the envelope

bool FitsLevels(const Value& value, int levels) {
  if (levels == 0) return !value.IsList() && !value.IsMap();
  auto fits = [&](const Value& inner) { return FitsLevels(inner, levels - 1); };
  return std::ranges::all_of(value.Items(), fits) && std::ranges::all_of(value.Entries(), fits, &Value::Entry::second);
}

}  // namespace

void CheckText(std::string_view key, std::string_view text, std::size_t mostBytes) {
  if (text.size() > mostBytes) RefuseArgument(key);
  while (!text.empty()) {
    std::size_t length = base::Utf8Length(text);
    if (length == 0 || text.front() == '\0') RefuseArgument(key);
    text.remove_prefix(length);
  }
}

void CheckDocument(std::string_view key, const Value& map, std::size_t mostBytes) {
  if (!map.IsMap() || !FitsLevels(map, MostDocumentLevels) || base::WriteJson(map).size() > mostBytes) {
    RefuseArgument(key);
  }
}

std::optional<std::size_t> LengthOfName(std::string_view name) {
  std::size_t length = 0;
  for (; !name.empty(); ++length) {
    std::uint32_t character = base::TakeUtf8(name);
    bool isControl = character < 0x20 || (character >= 0x7f && character < 0xa0);
    if (isControl || character == '<' || character == '>') return std::nullopt;
  }
  return length;
}

std::string Arguments::Text(std::string_view key, std::size_t mostBytes) const {
  std::optional<std::string_view> text = m_map[key].As<std::string_view>();
  if (!text) RefuseArgument(key);
  CheckText(key, *text, mostBytes);
  return std::string(*text);
}

std::string Arguments::TextOrEmpty(std::string_view key, std::size_t mostBytes) const {
  return Has(key) ? Text(key, mostBytes) : "";
}

std::int64_t Arguments::Integer(std::string_view key) const {
  std::optional<std::int64_t> number = m_map[key].As<std::int64_t>();
  if (!number) RefuseArgument(key);
  return *number;
}

bool Arguments::Flag(std::string_view key) const {
  std::optional<bool> flag = m_map[key].As<bool>();
  if (!flag) RefuseArgument(key);
  return *flag;
}

Value Arguments::Document(std::string_view key, std::size_t mostBytes) const {
  CheckDocument(key, m_map[key], mostBytes);
  return m_map[key];
}

const std::vector<Value>& Arguments::List(std::string_view key) const {
  const Value& list = m_map[key];
  if (!list.IsList() || list.Items().size() > MostListItems) RefuseArgument(key);
  return list.Items();
}

std::vector<std::string> Arguments::Texts(std::string_view key) const {
  std::vector<std::string> texts;
  for (const Value& item : List(key)) {
    std::optional<std::string_view> text = item.As<std::string_view>();
    if (!text) RefuseArgument(key);
    CheckText(key, *text);
    texts.emplace_back(*text);
  }
  return texts;
}

}  // namespace server
