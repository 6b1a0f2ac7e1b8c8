/*
 * Computes a 64-bit hash of a text under a 128-bit key, with two rounds for each 8-byte word and
 * four at the end, as in SipHash-2-4. The same text and key are needed to get the same result
 * again.
 */
#include "platform/base/keyed_hash.h"

#include <bit>
#include <cstring>
#include <random>

namespace base {
namespace {

struct SipState {
  explicit SipState(const HashKey& key)
      : a(key.first ^ 0x736f6d6570736575),
        b(key.second ^ 0x646f72616e646f6d),
        c(key.first ^ 0x6c7967656e657261),
        d(key.second ^ 0x7465646279746573) {}

  void Mix(int rounds) {
    for (int round = 0; round < rounds; ++round) {
      a += b, b = std::rotl(b, 13) ^ a, a = std::rotl(a, 32);
      c += d, d = std::rotl(d, 16) ^ c;
      a += d, d = std::rotl(d, 21) ^ a;
      c += b, b = std::rotl(b, 17) ^ c, c = std::rotl(c, 32);
    }
  }

  void Take(std::uint64_t word) {
    d ^= word;
    Mix(2);
    a ^= word;
  }

  std::uint64_t a, b, c, d;
};

}  // namespace

// The key is drawn once, at the first call, and differs between runs, so hashes made with it must
// not be stored for a later one.
const HashKey& HashKey::OfThisRun() {
  static const HashKey key = [] {
    std::random_device random;
    auto word = [&] { return std::uint64_t{random()} << 32 | random(); };
    return HashKey{word(), word()};
  }();
  return key;
}

std::uint64_t KeyedHashOf(std::string_view text, const HashKey& key) {
  SipState state(key);
  // Taken before the loop shortens the text. The top byte holds the length modulo 256, the rest
  // has room for up to 7 left-over bytes: "abc" gives 0x0300000000636261.
  std::uint64_t last = text.size() << 56;
  for (; text.size() >= sizeof last; text.remove_prefix(sizeof last)) {
    std::uint64_t word;
    // The text may start at any address, so the word is copied and not read through a cast
    // pointer.
    std::memcpy(&word, text.data(), sizeof word);
    state.Take(word);
  }
  for (std::size_t i = 0; i < text.size(); ++i) last |= std::uint64_t{static_cast<unsigned char>(text[i])} << 8 * i;
  state.Take(last);
  state.c ^= 0xff;
  state.Mix(4);
  return state.a ^ state.b ^ state.c ^ state.d;
}

}  // namespace base
