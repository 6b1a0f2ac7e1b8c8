#pragma once
// Bytes as they are stored and sent. The decoders refuse whatever is not exactly the encoding.

#include <optional>
#include <string>
#include <string_view>

namespace base {

std::string Compress(std::string_view bytes);  // one gzip member

// None for a damaged or cut-off stream, for anything behind it, and for more than mostBytes, which are never allocated.
std::optional<std::string> Decompress(std::string_view gzip, std::size_t mostBytes);

std::string ToBase64(std::string_view bytes);  // the standard alphabet, padded
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace base
