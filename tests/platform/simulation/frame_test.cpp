/*
 * Plays a match of 200 ticks in a fixture and checks what must hold for its frame: it can be
 * copied, written to bytes and read back, compared and hashed without changing how the match goes
 * on. Bytes that are cut short or altered must be refused or give a frame that still runs. Errors
 * logged on the way are collected, and some tests count them.
 */
#include <gtest/gtest.h>

#include <vector>

#include "platform/simulation/log.h"
#include "platform/simulation/test_match.h"

namespace simulation::test {
namespace {

// Players who run about, play cards, and send their data in the first ticks.
InputSet InputsOf(std::int32_t tick) {
  // Depends on nothing but the tick, so frames that are played separately get equal inputs. The
  // fixed checksum below rests on these inputs too.
  InputSet set{tick, {}};
  for (std::int32_t player = 0; player < 2; ++player) {
    TickInput input;
    input.tick = tick;
    input.playerIndex = player;
    input.dataArray = EncodeRecord(Input{tick % 3 == player, tick * 37 % 360});
    if (tick == player + 1) input.rpc = Bytes{17, 98, 200};
    // Player 0 sends a command in ticks 10, 60, 110 and so on, player 1 one tick later, clear of
    // the data sent in ticks 1 and 2.
    if (tick % 50 == 10 + player) {
      input.rpc = EncodeCommand<Frame::Command>(PlayCommand{1, {tick % 7, player}});
      input.flags = CommandInput;
    }
    set.inputs.push_back(input);
  }
  return set;
}

void Play(Frame& f, int ticks) {
  for (int i = 0; i < ticks; ++i) f.Simulate(InputsOf(f.Number() + 1));
}

class FrameTest : public testing::Test {
 protected:
  FrameTest() {
    SimulationLog().error = [this](std::string_view line) { errors.emplace_back(line); };
    SimulationLog().exception = SimulationLog().warning = [](std::string_view) {};
    f.Start(683, 16, 2);
    Play(f, 200);
  }
  ~FrameTest() override { SimulationLog() = {}; }

  Frame f;
  std::vector<std::string> errors;
};

TEST_F(FrameTest, GoesOnAlikeFromACopyAndFromItsBytes) {
  Frame restored, copy;
  ASSERT_TRUE(restored.Deserialize(f.Serialize()));
  copy.CopyFrom(f);
  EXPECT_EQ(restored.Number(), 200);
  EXPECT_EQ(restored.PlayerData(1).size(), 3u);
  // Checksums are compared before each step, which covers ticks 200 to 499. The dumps compare tick
  // 500.
  for (int i = 0; i < 300; ++i) {
    std::uint64_t checksum = f.Checksum();
    ASSERT_EQ(restored.Checksum(), checksum) << f.Number();
    ASSERT_EQ(copy.Checksum(), checksum) << f.Number();
    Play(f, 1);
    Play(restored, 1);
    Play(copy, 1);
  }
  EXPECT_EQ(restored.Dump(), f.Dump());
}

// The same number in every build, with every compiler.
TEST_F(FrameTest, HasTheSameChecksumEverywhere) { EXPECT_EQ(f.Checksum(), 5160306285085593370u); }

TEST_F(FrameTest, NamesTheFirstDifferences) {
  Frame other;
  other.CopyFrom(f);
  EXPECT_TRUE(f.DifferencesTo(other).empty());
  Unit& unit = *other.All<Unit>().begin();
  unit.position.x += 1;
  other.Globals().paused = true;
  std::vector<Difference> differences = f.DifferencesTo(other);
  ASSERT_EQ(differences.size(), 2u);
  EXPECT_EQ(differences[0].path, "Globals.paused");
  EXPECT_EQ(differences[1].path, "Unit[" + std::to_string(unit.Index()) + "].position.x");
}

TEST_F(FrameTest, RefusesBytesThatAreCutShort) {
  Bytes bytes = f.Serialize();
  std::uint64_t checksum = f.Checksum();
  for (std::size_t length = 0; length < bytes.size(); ++length) {
    // Reads into the frame that wrote the bytes. Each refusal must log exactly one error and, as
    // the checksum shows at the end, leave the frame as it was.
    ASSERT_FALSE(f.Deserialize(std::span(bytes).first(length))) << length;
    ASSERT_EQ(errors.size(), length + 1);
  }
  bytes.push_back(0);
  EXPECT_FALSE(f.Deserialize(bytes));
  EXPECT_EQ(f.Checksum(), checksum);
  EXPECT_TRUE(errors.back().starts_with("Frame refused: ")) << errors.back();
}

// What another device sends may hold any numbers. They must not lead outside the frame, nor into an endless loop.
TEST_F(FrameTest, SurvivesEveryChangedByte) {
  Bytes bytes = f.Serialize();
  Frame changed;
  int accepted = 0;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    // Flips the lowest bit, the highest bit and then the whole byte.
    for (int flip : {1, 128, 255}) {
      Bytes mutated = bytes;
      mutated[i] ^= static_cast<std::uint8_t>(flip);
      if (!changed.Deserialize(mutated)) continue;
      ++accepted;
      Play(changed, 20);
      // The result does not matter; hashing reads the state that the changed bytes led to.
      changed.Checksum();
    }
  }
  // Both ways must have been taken often, or the loop would have shown little.
  EXPECT_GT(accepted, 100);
  EXPECT_GT(errors.size(), 100u);
}

}  // namespace
}  // namespace simulation::test
