/*
 * Holds the steps around a scripted match test: loading its snapshot, waiting until play begins,
 * and leaving the match with a verdict. Checks go through Verify, which counts failures without
 * throwing, and Finish reads that count at the end.
 */
#include "sdk/core/base_match_test.h"

#include "platform/base/main_queue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_builders.h"
#include "sdk/match/match_controller.h"
#include "sdk/recording/match_recording.h"

namespace Kalvon::SDK {

bool BaseMatchTest::Init() {
  TestLog("Initializing");
  std::shared_ptr<MatchSnapshot> snapshot = m_core.Builders().CreateMatchSnapshot();
  if (!snapshot->LoadFromFile(m_core.DataFolder() / ("MatchTest/Snapshot_" + m_testName))) return false;
  // Must come before the snapshot is moved away below. The cast throws if the record is not
  // SnapshotData.
  TestLog("Description: " + dynamic_cast<const SnapshotData&>(snapshot->GetRecordData()).description.value_or(""));
  return m_core.LoadMatchSnapshot(std::move(snapshot));
}

base::Task<> BaseMatchTest::WaitForStartTestCondition() {
  using enum MatchController::EState;
  // A missing controller counts as Exited. The wait compares states by their order in the enum, so
  // reordering them changes when it ends.
  auto state = [this] { return m_core.MatchController() ? m_core.MatchController()->State() : Exited; };
  while (state() < Playing) co_await base::MainQueue::Delay(50);
  if (state() != Playing) Verify(false, "The match is being played");
}

void BaseMatchTest::Finish() {
  if (m_core.MatchController()) m_core.ExitCurrentMatch();
  TestLog(Success() ? "SUCCESS" : fmt::format("FAILED {} verifications!", m_errorsCount));
}

void BaseMatchTest::Verify(bool condition, std::string_view description) {
  if (condition) return TestLog(fmt::format("[OK] {}", description));
  TestLogError(fmt::format("[FAIL] {}", description));
  ++m_errorsCount;
}

void BaseMatchTest::TestLog(std::string_view message) const { Logger::Log("[TEST-{}] {}", m_testName, message); }

void BaseMatchTest::TestLogError(std::string_view message) const {
  Logger::LogError("[TEST-{}] {}", m_testName, message);
}

}  // namespace Kalvon::SDK
