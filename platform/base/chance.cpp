#include "platform/base/chance.h"

#include <mutex>
#include <random>

namespace base {
namespace {

struct SharedChance {
  std::mutex mutex;
  std::mt19937 generator{std::random_device{}()};
};

SharedChance& TheChance() {
  static SharedChance chance;
  return chance;
}

}  // namespace

Chance::result_type Chance::operator()() const {
  std::lock_guard lock(TheChance().mutex);
  return static_cast<result_type>(TheChance().generator());
}

void Chance::Seed(result_type seed) {
  std::lock_guard lock(TheChance().mutex);
  TheChance().generator.seed(seed);
}

}  // namespace base
