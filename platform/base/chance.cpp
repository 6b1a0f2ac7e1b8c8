/*
 * Draws its numbers from one generator for the whole program, under a mutex so that any thread may
 * ask. A repeatable run reseeds this same generator and raises a flag that others can query.
 */
#include "platform/base/chance.h"

#include <atomic>
#include <mutex>
#include <random>

namespace base {
namespace {

std::atomic<bool> g_isRepeatable = false;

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

RepeatableRun::RepeatableRun(std::uint32_t seed) {
  std::lock_guard lock(TheChance().mutex);
  TheChance().generator.seed(seed);
  g_isRepeatable = true;
}

// Only the flag falls back; the generator goes on from where the seeded sequence stood.
RepeatableRun::~RepeatableRun() { g_isRepeatable = false; }
bool RepeatableRun::Exists() { return g_isRepeatable; }

}  // namespace base
