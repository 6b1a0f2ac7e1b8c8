#pragma once
// UTF-8, character by character.

#include <cstdint>
#include <string>
#include <string_view>

namespace base {

// Bytes of the text's first character; 0 when it is not UTF-8 or cut off.
std::size_t Utf8Length(std::string_view text);

// Takes the first character off a text that is not empty. Broken bytes and what is no character give U+FFFD.
std::uint32_t TakeUtf8(std::string_view& text);

void AppendUtf8(std::string& text, std::uint32_t character);

int Utf16Units(std::string_view text);  // its length as the services count it

}  // namespace base
