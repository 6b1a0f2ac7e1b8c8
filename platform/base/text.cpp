/*
 * Helpers that work byte by byte and change or match only the letters A to Z, so the bytes of
 * other UTF-8 characters pass through as they are. Trim and Split return views into the text they
 * were given, which must outlive them.
 */
#include "platform/base/text.h"

#include <algorithm>

namespace base {
namespace {

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

std::string Changed(std::string_view text, char (*change)(char)) {
  std::string result(text);
  std::ranges::transform(result, result.begin(), change);
  return result;
}

}  // namespace

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  std::size_t begin = text.find_first_not_of(blanks);
  // For " ab " begin is 1 and the last letter is at 2, which gives 2 characters; a text of blanks
  // alone gives an empty view.
  return begin == text.npos ? std::string_view{} : text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);
}

std::string ToLower(std::string_view text) { return Changed(text, Lower); }
std::string ToUpper(std::string_view text) { return Changed(text, Upper); }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

bool LessIgnoringCase::operator()(std::string_view a, std::string_view b) const {
  return std::ranges::lexicographical_compare(a, b, {}, Lower, Lower);
}

std::uint32_t HashOf(std::string_view text) {
  std::uint32_t hash = 2166136261u;
  // 32-bit FNV-1a. Without the cast a byte from 0x80 up could be negative and change the upper
  // bits, depending on the platform's char.
  for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  return hash;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    parts.push_back(text.substr(0, end));
  }
  // The rest is a part too: "a;;b" gives "a", "" and "b", and an empty text gives one empty part.
  parts.push_back(text);
  return parts;
}

std::string Replace(std::string_view text, std::string_view part, std::string_view by) {
  std::string result;
  // An empty part would be found at 0 for ever, so it leaves the text as it is. What was put in is
  // not searched again: "aaa" with "aa" replaced by "b" gives "ba".
  for (std::size_t at; !part.empty() && (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size())) {
    result.append(text.substr(0, at)).append(by);
  }
  return result.append(text);
}

}  // namespace base
