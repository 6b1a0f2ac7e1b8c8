#pragma once
// A hash whose result nobody can foresee without its key, for tables whose keys come from outside: with any other one
// somebody can send texts that all fall into one place.

#include <cstdint>
#include <string_view>

namespace base {

struct HashKey {
  std::uint64_t first, second;
  static const HashKey& OfThisRun();  // drawn when it is first asked for
};

std::uint64_t KeyedHashOf(std::string_view text, const HashKey& key = HashKey::OfThisRun());  // SipHash-2-4

}  // namespace base
