/*
 * Converts between UTF-8 bytes and character codes. Decode does the checking for all the readers:
 * a length of 0 tells them that the bytes are broken, and they decide how to go on. Surrogates and
 * codes from 0x110000 up count as no characters in both directions.
 */
#include "platform/base/utf8.h"

namespace base {
namespace {

constexpr std::uint32_t Replacement = 0xFFFD;

bool IsCharacter(std::uint32_t code) { return code < 0xD800 || (code >= 0xE000 && code < 0x110000); }

std::uint32_t Decode(std::string_view text, std::size_t& length) {
  auto byte = [&](std::size_t i) { return static_cast<std::uint32_t>(static_cast<unsigned char>(text[i])); };
  length = 0;
  if (text.empty()) return Replacement;
  std::uint32_t first = byte(0);
  if (first < 0x80) return length = 1, first;
  std::size_t size = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  if (first < 0xC0 || first >= 0xF8 || text.size() < size) return Replacement;
  // Keeps the bits of the first byte that belong to the code. E2 82 AC has size 3: 0xE2 & 0x0F is
  // 2, and with 6 bits from each of the next two bytes it becomes 0x20AC.
  std::uint32_t code = first & (0x7F >> size);
  for (std::size_t i = 1; i < size; ++i) {
    if ((byte(i) & 0xC0) != 0x80) return Replacement;
    code = code << 6 | (byte(i) & 0x3F);
  }
  // The smallest code for each size. A longer form than needed is refused: C0 80 would give 0,
  // which is below 0x80.
  constexpr std::uint32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  if (code < smallest[size] || !IsCharacter(code)) return Replacement;
  length = size;
  return code;
}

}  // namespace

std::size_t Utf8Length(std::string_view text) {
  std::size_t length = 0;
  Decode(text, length);
  return length;
}

std::uint32_t TakeUtf8(std::string_view& text) {
  std::size_t length = 0;
  std::uint32_t code = Decode(text, length);
  // A broken byte is dropped alone, so a loop over the text moves on and finds the next good
  // character.
  text.remove_prefix(length ? length : 1);
  return code;
}

void AppendUtf8(std::string& text, std::uint32_t character) {
  std::uint32_t code = IsCharacter(character) ? character : Replacement;
  auto add = [&](std::uint32_t byte) { text += static_cast<char>(byte); };
  if (code < 0x80) return add(code);
  if (code < 0x800) {
    add(0xC0 | code >> 6);
  } else {
    if (code < 0x10000) {
      add(0xE0 | code >> 12);
    } else {
      add(0xF0 | code >> 18);
      add(0x80 | (code >> 12 & 0x3F));
    }
    add(0x80 | (code >> 6 & 0x3F));
  }
  add(0x80 | (code & 0x3F));
}

int Utf16Units(std::string_view text) {
  // Codes above 0xFFFF take a surrogate pair in UTF-16; a broken byte counts as one unit, like the
  // U+FFFD it gives.
  int units = 0;
  while (!text.empty()) units += TakeUtf8(text) > 0xFFFF ? 2 : 1;
  return units;
}

}  // namespace base
