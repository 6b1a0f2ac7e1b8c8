// A longer run, and one that prints every action (with SHOW_LOG the game's log too):
//
//   MONKEY_SEED=7 MONKEY_ACTIONS=10000 build/debug/test_client --gtest_filter='Monkey.*'
//   MONKEY_SEED=7 SHOW_MONKEY=1 ...

#include "client/monkey/monkey.h"

#include <gtest/gtest.h>

namespace Kalvon::ZarnVorda {
namespace {

TEST(Monkey, BreaksNothingAndAlwaysFindsHome) {
  const char *seed = std::getenv("MONKEY_SEED"), *actions = std::getenv("MONKEY_ACTIONS");
  for (const int each : seed ? std::vector{std::stoi(seed)} : std::vector{4, 1}) {
    Monkey monkey(each);
    EXPECT_NO_THROW(monkey.Play(actions ? std::stoi(actions) : 300));
    EXPECT_GE(monkey.Screens().size(), 5u);
    if (seed) fmt::print("{}", monkey.Report());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
