/*
 * Checks how PackedReplay thins out a history of inputs, merges two records of one match, expands
 * the result again and passes through JSON. The helpers build histories for two players: History
 * fills a range of ticks with idle sets except where an act is given, and Ticks reduces sets to
 * their numbers for comparison.
 */
#include "sim/host/packed_replay.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/json.h"

namespace Kalvon::ZarnVorda {
namespace {

using simulation::Bytes;
using simulation::InputSet;
using simulation::TickInput;
using testing::ElementsAre;

// What two players do in one tick: the first one this, the second one nothing.
InputSet Set(std::int32_t tick, TickInput input = {}) {
  input.tick = tick;
  TickInput nothing;
  nothing.tick = tick;
  nothing.playerIndex = 1;
  return {tick, {input, nothing}};
}

// The length is given apart from the bytes, so a test can have bytes that do not count.
TickInput Data(Bytes bytes, std::int32_t length) {
  TickInput input;
  input.dataArray = std::move(bytes);
  input.dataLength = length;
  return input;
}

TickInput Command() {
  TickInput input;
  // The data are all zero, so it is the command alone that makes this tick worth keeping.
  input.rpc = Bytes{7};
  input.dataArray = Bytes{0, 0};
  input.dataLength = 2;
  return input;
}

std::vector<InputSet> History(std::int32_t from, std::int32_t to, const std::map<std::int32_t, TickInput>& acts = {}) {
  std::vector<InputSet> history;
  for (std::int32_t tick = from; tick <= to; ++tick) {
    auto act = acts.find(tick);
    history.push_back(Set(tick, act == acts.end() ? TickInput{} : act->second));
  }
  return history;
}

std::vector<std::int32_t> Ticks(const std::vector<InputSet>& sets) {
  std::vector<std::int32_t> ticks;
  for (const InputSet& set : sets) ticks.push_back(set.tick);
  return ticks;
}

TEST(PackedReplay, KeepsTheFirstTickAndThoseInWhichSomethingHappens) {
  // Ticks 5 and 9 are dropped, as the first has a length of 0 and the second only zero bytes. Tick
  // 37 has a non-zero byte within its length, and tick 80 a command.
  const auto history =
      History(1, 100, {{5, Data({1}, 0)}, {9, Data({0, 0}, 2)}, {37, Data({0, 1}, 2)}, {80, Command()}});
  PackedReplay replay;
  replay.length = 100;
  replay.packedInputs = PackedReplay::PackAndMergeInputs({}, history);
  EXPECT_THAT(Ticks(replay.packedInputs), ElementsAre(1, 37, 80));

  const auto unpacked = replay.InputHistory();
  ASSERT_EQ(unpacked.size(), 100u);
  EXPECT_EQ(unpacked[36], history[36]);
  EXPECT_EQ(unpacked[79], history[79]);
  // Tick 51 was not packed, so it is filled in again with an idle input for each of the two
  // players.
  EXPECT_EQ(unpacked[50].tick, 51);
  ASSERT_EQ(unpacked[50].inputs.size(), 2u);
  EXPECT_EQ(unpacked[50].inputs[1]->playerIndex, 1);
  EXPECT_FALSE(unpacked[50].inputs[1]->dataArray);
}

// A match that was re-entered: what the other device had recorded counts, also where nothing happened.
TEST(PackedReplay, PrefersTheEarlierRecord) {
  // Both records cover ticks 40 to 50, and there the earlier one decides: 45 stays and the own
  // command at 42 is lost. Tick 60 is only in the own record and is kept.
  const auto before = History(1, 50, {{45, Command()}}), own = History(40, 90, {{42, Command()}, {60, Command()}});
  EXPECT_THAT(Ticks(PackedReplay::PackAndMergeInputs(before, own)), ElementsAre(1, 45, 60));
}

TEST(PackedReplay, RefusesALengthThatNoMatchReaches) {
  PackedReplay replay;
  EXPECT_TRUE(replay.InputHistory().empty());
  replay.packedInputs = {Set(10)};
  // The length ends before the first packed tick, so there is nothing to expand.
  replay.length = 9;
  EXPECT_TRUE(replay.InputHistory().empty());
  replay.length = INT32_MAX;
  EXPECT_THROW(replay.InputHistory(), std::exception);
  // It is the span that is limited and not the tick number: the last two possible ticks expand to
  // two sets, without the counter running over.
  replay.packedInputs = {Set(INT32_MAX - 1)};
  EXPECT_EQ(replay.InputHistory().size(), 2u);
}

TEST(PackedReplay, TravelsAsJson) {
  PackedReplay replay;
  replay.length = 12;
  // Values are set on purpose, so that a field lost on the way cannot pass for a default.
  replay.sessionConfig.playerCount = 2;
  replay.sessionConfig.inputDelayMax = 61;
  replay.sessionConfig.aggressiveSendMode = true;
  replay.packedInputs = {Set(1, Command()), Set(7, Data({1, 2}, 2))};
  const PackedReplay read = PackedReplay::FromJson(*base::ParseJson(base::WriteJson(replay.ToJson())));
  EXPECT_EQ(read.length, 12);
  EXPECT_EQ(read.runtimeConfig, replay.runtimeConfig);
  EXPECT_EQ(read.sessionConfig, replay.sessionConfig);
  EXPECT_EQ(read.packedInputs, replay.packedInputs);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
