/*
 * Checks the logger's line format, its counters, its memory of recent entries and its delivery to
 * listeners, and then the profiler's timers. Both work through static functions whose state
 * outlives a test, so the fixture restarts the profiler before each test and stops the logger and
 * resets its level afterwards. A manual clock makes the times in the lines exact.
 */
#include "platform/base/logger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "platform/base/clock.h"
#include "platform/base/profiler.h"

namespace base {
namespace {

using testing::ElementsAre;
using Level = Logger::LogLevel;

enum class ErrorCodesCore { BootFailedToAuthenticate = 5 };

class LoggerTest : public testing::Test {
 protected:
  // Members are built before this body runs, so Init already sees the manual clock and the times
  // in the lines count from zero.
  LoggerTest() { Profiler::Init(); }
  ~LoggerTest() override {
    Logger::Shutdown();
    Logger::SetLogLevel(Level::All);
  }

  ManualClock clock;
  std::vector<std::string> lines;
  // Declared after lines and therefore destroyed before it, so no entry can reach a vector that is
  // gone.
  LogListener listener{[this](const Logger::LogDescriptor& entry) { lines.push_back(entry.ToString()); }};
};

// The clock moves 1234 ms and then 10766 ms, which gives 1.234 and 12.000. An object as context is
// written as its type and a text as it stands; the error code 5 is padded to three digits.
TEST_F(LoggerTest, WritesItsLines) {
  clock.Advance(1234);
  Logger::Log("hello");
  clock.Advance(10766);
  Logger::LogError(ErrorCodesCore::BootFailedToAuthenticate, "login failed");
  Value payload;
  payload.Set("id", 3);
  Logger::LogWarning({.context = this, .payload = payload, .requestId = "r1"}, "slow {}", 7);
  Logger::LogError({.context = "Shop", .exception = std::make_exception_ptr(std::runtime_error("broken"))}, "reading");
  Logger::Assert(true, "never");
  EXPECT_THAT(
      lines,
      ElementsAre("[1.234][Info] hello", "[12.000][Error] [CORE_005]login failed",
                  "[12.000][Warning] slow 7\nContext:LoggerTest_WritesItsLines_Test\nPayload: {\"id\":3}\nRequestId:r1",
                  "[12.000][Error] reading\nException:broken\nStack Trace:\nContext:Shop"));
}

// The counters go up for entries below the level too. An unknown level name is refused and
// reported as an error.
TEST_F(LoggerTest, CountsWhatItDrops) {
  int infos = Logger::GetLogCount(Level::Info), all = Logger::GetLogCount(Level::All);
  EXPECT_TRUE(Logger::SetLogLevel("WARNING"));
  Logger::Log("dropped");
  EXPECT_EQ(Logger::GetLogCount(Level::Info), infos + 1);
  EXPECT_EQ(Logger::GetLogCount(Level::All), all + 1);
  EXPECT_FALSE(Logger::SetLogLevel("verbose"));
  EXPECT_THAT(lines, ElementsAre("[0.000][Error] Unknown loglevel: verbose"));
}

// Errors are kept in a list of their own: the 51 warnings push them out of the tail of 50, yet the
// last ten, 1 to 10, can still be read.
TEST_F(LoggerTest, RemembersTheLastEntriesAndErrors) {
  for (int i = 0; i < 11; ++i) Logger::LogError("{}", i);
  for (int i = 0; i < 51; ++i) Logger::LogWarning("{}", i);
  std::vector<Logger::LogDescriptor> tail = Logger::GetLogsTail(), errors = Logger::GetLastErrors();
  ASSERT_EQ(tail.size(), 50u);
  EXPECT_EQ(tail.front().message, "1");
  ASSERT_EQ(errors.size(), 10u);
  EXPECT_EQ(errors.front().message, "1");
  EXPECT_EQ(errors.back().message, "10");
}

// While "go" is delivered, the second listener ends the first, logs "inner", ends itself and
// throws. The nested entry is delivered at once, which puts after:inner before after:go, and
// neither the throw nor the missing listeners keep "go" from the last one.
TEST_F(LoggerTest, ListenersMayFailLogAndEndEachOther) {
  std::string heard;
  auto last = std::make_unique<LogListener>([&](const Logger::LogDescriptor&) { heard += "last "; });
  std::unique_ptr<LogListener> first;
  first = std::make_unique<LogListener>([&](const Logger::LogDescriptor& entry) {
    heard += entry.message + " ";
    if (entry.message != "go") return;
    last.reset();
    Logger::Log("inner");
    first.reset();
    throw std::runtime_error("broken");
  });
  LogListener after([&](const Logger::LogDescriptor& entry) { heard += "after:" + entry.message + " "; });
  Logger::Log("go");
  Logger::Log("end");
  EXPECT_EQ(heard, "last go inner after:inner after:go after:end ");
}

// Nothing is lost or out of order, whoever logs, flushes and stops at the same time.
TEST_F(LoggerTest, DeliversEverythingFromItsThread) {
  for (int round = 0; round < 20; ++round) {
    lines.clear();
    Logger::Init(true);
    std::vector<std::thread> writers;
    for (int writer = 0; writer < 4; ++writer) {
      writers.emplace_back([] {
        for (int i = 0; i < 50; ++i) Logger::Log("x");
      });
    }
    Logger::Flush();
    // The writers may still be logging here, so their lines fall before, during and after the
    // stop.
    Logger::Shutdown();
    for (std::thread& writer : writers) writer.join();
    Logger::Flush();
    // Four writers with 50 lines make 200; the other three lines of a round do not come from the
    // writers.
    ASSERT_EQ(lines.size(), 1 + 1 + 200 + 1u);
  }
}

// Only a timer begun with true raises the start and end events, but the dump lists both. 1500 ms
// on the clock show as 1.5, and 1250 ms more as 2.75.
TEST(Profiler, ReportsAndDumpsTimers) {
  ManualClock clock;
  Profiler::Init();
  std::string calls, line;
  Subscription start = Profiler::OnStartTimerTrackingCall().Add([&](const std::string& name) { calls += "+" + name; });
  Subscription end = Profiler::OnEndTimerTrackingCall().Add([&](const std::string& name) { calls += "-" + name; });
  LogListener listener([&](const Logger::LogDescriptor& entry) { line = entry.message; });
  clock.Advance(1500);
  auto tracked = Profiler::BeginTimer("load", true);
  auto silent = Profiler::BeginTimer("quiet");
  clock.Advance(1250);
  Profiler::EndTimer(tracked);
  Profiler::EndTimer(silent);
  Profiler::DumpTimers();
  EXPECT_EQ(calls, "+load-load");
  EXPECT_EQ(line, "Profile results:\nload 1.5 -> 2.75 (1250 ms)\nquiet 1.5 -> 2.75 (1250 ms)");
  Profiler::ClearTimers();
  Profiler::DumpTimers();
  EXPECT_EQ(line, "Profile results:");
}

}  // namespace
}  // namespace base
