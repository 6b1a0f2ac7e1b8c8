/*
 * Holds the row readers that need no template. Maps and lists go through one helper, which treats
 * a null like a missing key, so callers need to test only for None.
 */
#include "sdk/gamedata/rows.h"

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

Value OfKind(const Value& root, std::string_view key, EOnNotFound policy,
             bool (*get)(const Value&, std::string_view, Value&, EOnNotFound, Value)) {
  Value value;
  // The reader takes null for a success; a table that must be there cannot be null.
  if (get(root, key, value, policy, {}) && value.IsNone()) base::NotFoundAction(policy, key);
  return value;
}

}  // namespace

// The text starts empty and serves as its own fallback, which is why a missing key gives an empty
// string.
std::string ReadText(const Value& row, std::string_view key, EOnNotFound policy) {
  std::string text;
  Read(row, key, text, policy);
  return text;
}

bool ReadTrimmed(const Value& row, std::string_view key, std::string& to, EOnNotFound policy) {
  bool found = Read(row, key, to, policy);
  // Trims even when the key is missing, so a default that the caller put in loses its outer blanks
  // too.
  to = std::string(base::Trim(to));
  return found;
}

Value ReadMap(const Value& root, std::string_view key, EOnNotFound policy) {
  return OfKind(root, key, policy, base::TryGetDictionary);
}

Value ReadList(const Value& root, std::string_view key, EOnNotFound policy) {
  return OfKind(root, key, policy, base::TryGetList);
}

}  // namespace Kalvon::SDK
