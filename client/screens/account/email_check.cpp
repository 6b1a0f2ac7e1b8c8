/*
 * Judges the form of a mail address by scanning its characters. The text is trimmed, lowered and
 * decoded to one element per character, then split at its last @. The part before it must be
 * dotted or quoted and the part after it a domain with a dot inside, each judged on its own.
 */
#include "client/screens/account/email_check.h"

#include <algorithm>
#include <string>

#include "platform/base/text.h"
#include "platform/base/utf8.h"

namespace Kalvon::ZarnVorda {
namespace {

using Characters = std::u32string_view;

bool IsOneOf(char32_t character, Characters set) { return set.find(character) != set.npos; }

bool IsBeyondAscii(char32_t c) {
  // Leaves out surrogates, the private use area, U+FDD0 to U+FDEF and all above U+FFEF, so a
  // character beyond 16 bits fails on either side of the @.
  return (c >= 0xA0 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFDCF) || (c >= 0xFDF0 && c <= 0xFFEF);
}
bool IsMailLetter(char32_t c) { return (c >= 'a' && c <= 'z') || IsBeyondAscii(c); }
bool IsMailLetterOrDigit(char32_t c) { return IsMailLetter(c) || (c >= '0' && c <= '9'); }

// Runs of ordinary characters with single dots between them.
bool IsDotted(Characters local) {
  auto fits = [](char32_t c) { return IsMailLetterOrDigit(c) || IsOneOf(c, U".!#$%&'*+-/=?^_`{|}~"); };
  return !local.empty() && local.front() != '.' && local.back() != '.' && local.find(U"..") == local.npos &&
         std::ranges::all_of(local, fits);
}

// Blanks, with at most one line break that a blank follows.
bool IsFolding(Characters space) {
  const std::size_t lineBreak = space.find_first_of(U"\r\n");
  if (lineBreak == space.npos) return true;
  const Characters rest = space.substr(lineBreak);
  // More than 2 characters means that something follows the break, and as the caller passes only
  // blanks and breaks, that is a blank.
  return rest.size() > 2 && rest.starts_with(U"\r\n") && rest.find_first_of(U"\r\n", 2) == rest.npos;
}

bool IsQuoted(Characters local) {
  if (local.size() < 2 || local.front() != '"' || local.back() != '"') return false;
  auto isText = [](char32_t c) { return (c >= 1 && c <= 0x7F) || IsBeyondAscii(c); };
  for (Characters rest = local.substr(1, local.size() - 2); !rest.empty();) {
    std::size_t taken = std::min(rest.find_first_not_of(U" \t\r\n"), rest.size());
    if (taken > 0) {
      if (!IsFolding(rest.substr(0, taken))) return false;
    } else if (rest.front() == '\\') {
      // A backslash takes the next character with it, so a\"b between the quotes is read as a, \"
      // and b, while a bare quote or a final backslash fails.
      if (rest.size() < 2 || rest[1] == '\n' || !isText(rest[1])) return false;
      taken = 2;
    } else {
      if (rest.front() == '"' || !isText(rest.front())) return false;
      taken = 1;
    }
    rest.remove_prefix(taken);
  }
  return true;
}

// Labels may hold dots themselves, so it is enough that one dot parts a label from a last
// one that begins with a letter.
bool IsDomain(Characters domain) {
  if (domain.ends_with('.')) domain.remove_suffix(1);
  if (domain.empty() || !IsMailLetterOrDigit(domain.front()) || !IsMailLetter(domain.back())) return false;
  if (!std::ranges::all_of(domain, [](char32_t c) { return IsMailLetterOrDigit(c) || IsOneOf(c, U"-._~"); })) {
    return false;
  }
  // The bounds keep both neighbours in range. In ab.cd the dot at 2 lies between b and c, which is
  // enough; a.1b fails, as its only dot is followed by a digit.
  for (std::size_t i = 1; i + 1 < domain.size(); ++i) {
    if (domain[i] == '.' && IsMailLetterOrDigit(domain[i - 1]) && IsMailLetter(domain[i + 1])) return true;
  }
  return false;
}

}  // namespace

bool IsEmailAddress(std::string_view text) {
  // Lowered because the letter test knows only a to z.
  const std::string lowered = base::ToLower(base::Trim(text));
  std::u32string decoded;
  for (std::string_view rest = lowered; !rest.empty();) decoded += static_cast<char32_t>(base::TakeUtf8(rest));

  const Characters address = decoded;
  // The last one, since a quoted part may hold an @ itself; a dotted part with an @ in it is
  // refused.
  const std::size_t at = address.rfind('@');
  if (at == address.npos) return false;
  const Characters local = address.substr(0, at);
  return (IsDotted(local) || IsQuoted(local)) && IsDomain(address.substr(at + 1));
}

}  // namespace Kalvon::ZarnVorda
