/*
 * Checks that replays and snapshots survive encoding and files, that damaged or unsuitable ones
 * are refused, and that a recorded match can be played again to the same end. SomeReplay supplies
 * a small replay with awkward content for the tests of the format. The last test records a real
 * bot match and runs it again from its start and from several snapshots, comparing checksums.
 */
#include "sim/host/recordings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "bot_game.h"
#include "platform/base/encoding.h"
#include "platform/base/file.h"
#include "sim/host/written_frames.h"
#include "support/log_lines.h"

namespace Kalvon::ZarnVorda {
namespace {

using Lines = std::vector<std::string>;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Matcher;

QuantumMatchReplay SomeReplay() {
  QuantumMatchReplay replay;
  QuantumReplayData& data = replay.data;
  data.gameDataVersion = "7";
  data.gameCodeVersion = "1.4";
  data.id = "match";
  data.eventId = "localTraining";
  data.customData = base::Value::Map({{"arena", 3}});
  data.teams.emplace_back(std::in_place)->members.push_back({"u1", "Äda", true, "Stadium2"});
  // A place without a team between two filled ones has to keep its position when read back.
  data.teams.emplace_back();
  data.teams.emplace_back(std::in_place)->members.push_back({"u2", "Bob", false});
  data.packedReplay.emplace();
  data.checksums.emplace().Add(200, 0xFFFF'FFFF'FFFF'FFF1);
  // Comes after the last field is set, so that the encoded form holds them all.
  replay.EncodeData();
  return replay;
}

TEST(Recordings, ComeBackAsTheyWere) {
  const std::string encoded = SomeReplay().GetEncodedData();
  QuantumMatchReplay read;
  ASSERT_TRUE(read.LoadFromEncodedData(encoded));
  const QuantumReplayData& data = read.data;
  EXPECT_EQ(data.id, "match");
  EXPECT_EQ(data.customData["arena"].As<int>(), 3);
  ASSERT_EQ(data.teams.size(), 3u);
  EXPECT_EQ(data.teams[0]->members[0].alias, "Äda");
  EXPECT_TRUE(data.teams[0]->members[0].isCoreUser);
  EXPECT_EQ(data.teams[0]->members[0].stadiumId, "Stadium2");
  EXPECT_FALSE(data.teams[1]);
  EXPECT_FALSE(data.teams[2]->members[0].stadiumId);
  ASSERT_EQ(data.checksums->checksums.size(), 64u);
  // The top bit is set, so the same 64 bits read as a signed number are -15. Only the first of the
  // 64 places was filled.
  EXPECT_EQ(data.checksums->checksums[0]->checksumAsLong, -15);
  EXPECT_FALSE(data.checksums->checksums[1]);
}

TEST(Recordings, AreRefusedWhenTheyAreDamaged) {
  const std::string good = SomeReplay().GetEncodedData();
  std::string cutOff = good.substr(0, good.size() / 2), tooLong = good;
  // The encoded form begins with a four-byte length, lowest byte first, so index 3 is its highest
  // byte.
  tooLong[3] = 0x7F;  // claims two gigabytes
  const std::string noReplay = "{}";
  // The length 2 is right for "{}", so this one passes as far as its content before it is refused.
  const std::string noContent = std::string{2, 0, 0, 0} + base::Compress(noReplay);  // it has no inputs to play
  for (const std::string& bad : {std::string("abc"), cutOff, tooLong, noContent}) {
    LogLines log;
    QuantumMatchReplay replay;
    EXPECT_FALSE(replay.LoadFromEncodedData(bad));
    EXPECT_THAT(log.Take(), Contains(HasSubstr("Failed to load QuantumMatchReplay")));
  }
}

TEST(Recordings, WithMorePlayersThanAMatchHasAreNotPlayed) {
  PackedReplay replay;
  replay.sessionConfig.playerCount = 2;
  replay.packedInputs.emplace_back().inputs.resize(2);
  EXPECT_NO_THROW(ReplayArguments(replay));
  replay.packedInputs.front().inputs.resize(3);
  EXPECT_THROW(ReplayArguments(replay), simulation::SimulationError);
  // Raising the player count to fit the three inputs does not help, because the count itself is
  // then too high.
  replay.sessionConfig.playerCount = 3;
  EXPECT_THROW(ReplayArguments(replay), simulation::SimulationError);
}

TEST(Recordings, OfOtherVersionsAreNotPlayed) {
  const struct {
    std::string code, data, error;
  } cases[] = {
      {" 1.4.0.0 ", "7.0", ""},
      {"1.40", "7", "saved code version: 1.4  running: 1.40"},
      {"1.5", "8", "saved code version: 1.4  running: 1.5"},
      {"1.4", "8", "saved game data version: 7  running: 8"},
  };
  const QuantumMatchReplay replay = SomeReplay();
  for (const auto& running : cases) {
    LogLines log;
    EXPECT_EQ(replay.data.CheckValidVersion({running.code, running.data}), running.error.empty());
    // The two matchers are of different types, so one is converted to Matcher<Lines> to give the
    // conditional a common type.
    EXPECT_THAT(log.Take(), running.error.empty() ? IsEmpty() : Matcher<Lines>(ElementsAre(HasSubstr(running.error))));
  }
}

TEST(Recordings, LieInFilesWithReadableJsonBesideThem) {
  const std::filesystem::path path = std::filesystem::path(testing::TempDir()) / "recordings_test" / "replay";
  SomeReplay().SaveToFile(path);
  QuantumMatchReplay read;
  EXPECT_TRUE(read.LoadFromFile(path));
  EXPECT_THAT(base::ReadFile(path.string() + ".json").value(), HasSubstr("\"EventId\""));
  // Removes the whole directory, which cleans up and also makes the load below meet a missing
  // file.
  std::filesystem::remove_all(path.parent_path());
  EXPECT_FALSE(read.LoadFromFile(path));
}

TEST(Recordings, LeaveTheirJsonAlsoWhenTheirOwnFileCannotBeWritten) {
  const std::filesystem::path path = std::filesystem::path(testing::TempDir()) / "blocked_recording" / "replay";
  // A directory that is not empty stands where the file should go, so writing there has to fail,
  // while the path with .json stays free.
  std::filesystem::create_directories(path / "in the way");
  LogLines log;
  EXPECT_FALSE(SomeReplay().SaveToFile(path));
  EXPECT_TRUE(base::ReadFile(path.string() + ".json"));
  std::filesystem::remove_all(path.parent_path());
}

TEST(Recordings, MayBeginWithAUtf8Mark) {
  QuantumMatchSnapshot snapshot, read;
  snapshot.data.id = "match";
  snapshot.data.snapshot = {3, {1, 2}};
  snapshot.EncodeData();
  ASSERT_TRUE(read.LoadFromEncodedData("\xEF\xBB\xBF" + snapshot.GetEncodedData()));
  EXPECT_EQ(read.data.id, "match");
  EXPECT_EQ(read.data.snapshot.frame, snapshot.data.snapshot.frame);
}

// The whole point: the same match again, from its start and from any moment, whatever a tutorial did to it.
TEST(Recordings, PlayTheSameMatchAgain) {
  const BotGame game;
  BotMatch match = BotGame::Match(5);
  // Has to be in place before the first tick, so that no change made to the frame from outside is
  // missed.
  RecordWrittenFrames(match.Match());
  std::vector<QuantumMatchSnapshot> snapshots;
  while (!match.Match().IsOver()) {
    // Snapshots fall on frames 1008, 2017, 3026 and so on. The pauses run from 500 to 550 of each
    // round, so between two snapshots there is a pause that a replay has to repeat.
    if (match.Match().GetSession().FrameNumber() % 1009 == 1008) {
      snapshots.emplace_back().CreateFromCurrentFrame(match.Match().Game());
    }
    // Pausing acts on the frame directly and not through a player's input, so the inputs alone
    // could not bring it back.
    if (match.Match().GetSession().FrameNumber() % 1009 == 500) match.Match().CurrentFrame()->PauseMatch();
    if (match.Match().GetSession().FrameNumber() % 1009 == 550) match.Match().CurrentFrame()->ResumeMatch();
    match.Tick();
  }
  const Frame& end = *match.Match().CurrentFrame();
  QuantumMatchReplay recorded, replay;
  recorded.CreateFromMatch(match.Match().Game());
  ASSERT_TRUE(replay.LoadFromEncodedData(recorded.GetEncodedData()));

  // Begins with one empty snapshot, which stands for playing from the start of the match.
  std::vector<MatchSnapshot> starts(1);
  for (const QuantumMatchSnapshot& snapshot : snapshots) {
    QuantumMatchSnapshot read;
    // Each snapshot goes through its encoded form first, so the format is tested along with the
    // replay.
    ASSERT_TRUE(read.LoadFromEncodedData(snapshot.GetEncodedData()));
    starts.push_back(read.data.snapshot);
  }
  EXPECT_GT(starts.size(), 4u);
  for (const MatchSnapshot& start : starts) {
    SCOPED_TRACE(start.tick);
    HostedMatch again(ReplayArguments(*replay.data.packedReplay, start));
    while (!again.IsOver() && again.GetSession().FrameNumber() < end.Number()) again.Tick();
    EXPECT_EQ(again.CurrentFrame()->Number(), end.Number());
    // Checksums can agree only at the same frame, which is why the loop stops at the recorded end
    // and the number is compared first.
    EXPECT_EQ(again.CurrentFrame()->Checksum(), end.Checksum());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
