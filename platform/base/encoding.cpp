#include "platform/base/encoding.h"

#include <zlib.h>

#include <array>
#include <stdexcept>

namespace base {
namespace {

constexpr int GzipFormat = 15 + 16;  // the largest window; 16 asks for gzip's header
constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

z_stream StreamOver(std::string_view input) {
  if (input.size() > UINT32_MAX) throw std::length_error("More than 4 GB to pack or unpack");
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
  stream.avail_in = static_cast<uInt>(input.size());
  return stream;
}

// Gives the stream room at the end of the text, runs it once and returns its answer.
template <class F>
int Run(z_stream& stream, std::string& output, std::size_t room, F step) {
  std::size_t size = output.size();
  output.resize(size + room);
  stream.next_out = reinterpret_cast<Bytef*>(output.data() + size);
  stream.avail_out = static_cast<uInt>(room);
  int answer = step(&stream);
  output.resize(static_cast<std::size_t>(reinterpret_cast<char*>(stream.next_out) - output.data()));
  return answer;
}

}  // namespace

std::string Compress(std::string_view bytes) {
  z_stream stream = StreamOver(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  std::string packed;
  Run(stream, packed, deflateBound(&stream, stream.avail_in), [](z_stream* s) { return deflate(s, Z_FINISH); });
  deflateEnd(&stream);
  return packed;
}

std::optional<std::string> Decompress(std::string_view gzip, std::size_t mostBytes) {
  z_stream stream = StreamOver(gzip);
  if (inflateInit2(&stream, GzipFormat) != Z_OK) throw std::bad_alloc();
  std::string bytes;
  int answer = Z_OK;
  // One byte beyond the limit tells a text that just fits from one that is too long.
  while (answer == Z_OK && bytes.size() <= mostBytes) {
    std::size_t room = std::min(mostBytes + 1 - bytes.size(), std::max<std::size_t>(bytes.size(), 64 * 1024));
    answer = Run(stream, bytes, room, [](z_stream* s) { return inflate(s, Z_NO_FLUSH); });
  }
  bool good = answer == Z_STREAM_END && stream.avail_in == 0 && bytes.size() <= mostBytes;
  inflateEnd(&stream);
  return good ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (; !bytes.empty(); bytes.remove_prefix(std::min<std::size_t>(bytes.size(), 3))) {
    std::uint32_t group = 0;
    for (std::size_t i = 0; i < 3; ++i) {
      group = group << 8 | (i < bytes.size() ? static_cast<unsigned char>(bytes[i]) : 0u);
    }
    for (std::size_t i = 0; i < 4; ++i) text += i <= bytes.size() ? Alphabet[group >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  static constexpr auto values = [] {
    std::array<std::int8_t, 256> table;
    table.fill(-1);
    for (std::size_t i = 0; i < Alphabet.size(); ++i) {
      table[static_cast<unsigned char>(Alphabet[i])] = static_cast<std::int8_t>(i);
    }
    return table;
  }();
  if (text.size() % 4 != 0) return std::nullopt;
  std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  text.remove_suffix(padding);
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3 + 2);
  std::uint32_t group = 0;
  int bits = 0;
  for (char c : text) {
    int value = values[static_cast<unsigned char>(c)];
    if (value < 0) return std::nullopt;
    group = group << 6 | static_cast<std::uint32_t>(value);
    bits += 6;
    if (bits >= 8) bytes += static_cast<char>(group >> (bits -= 8));
  }
  if (group & ((1u << bits) - 1)) return std::nullopt;  // bits that belong to no byte
  return bytes;
}

}  // namespace base
