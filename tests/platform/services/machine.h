/*
 * Lends each test a temporary folder, a clock moved by hand and a caught log, and opens services
 * on them. Profiles opened through the fixture share one state folder and differ in their profile
 * folder. CodeOf and ResultOf wait for an answer and unpack it.
 */
#pragma once
// One machine with its state folder, on which a test opens the services of several programs.

#include <gmock/gmock.h>

#include "plain_backend.h"
#include "platform/base/file.h"
#include "platform/services/services.h"
#include "support/log_lines.h"
#include "support/run_until.h"
#include "support/temporary_folder.h"

namespace services {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class Machine : public testing::Test {
 protected:
  Machine() {
    options.stateFolder = folder.Path() / "services";
    options.dataFolder = DATA_FOLDER;
    options.openBackend = PlainBackend::Open;
    options.manual = true;
    RunFrames();
  }
  // Fails a test that leaves a line beginning with Error or Exception in the log, so a test that
  // provokes one has to take it first.
  ~Machine() override { EXPECT_THAT(log.Take(), Not(testing::Contains(testing::ContainsRegex("^(Error|Exception)")))); }

  // The first one runs the hub, the others come over its socket.
  std::unique_ptr<Services> Open(const std::string& profile = "a") {
    options.profileFolder = folder.Path() / profile;
    return std::move(OpenServices(options).Result());
  }

  void Pass(std::int64_t milliseconds) {
    clock.Advance(milliseconds);
    RunFrames();
  }

  std::string FileText(const std::string& file) { return base::ReadFile(folder.Path() / file).value_or("missing"); }

  base::ManualClock clock{1'773'230'400'000};
  TemporaryFolder folder;
  LogLines log;
  ServiceOptions options;
};

template <class T>
int CodeOf(Answer<T> task) {
  Outcome<T> outcome = Await(task);
  return outcome.Ok() ? 0 : outcome.Error().code;
}

template <class T>
T ResultOf(Answer<T> task) {
  Outcome<T> outcome = Await(task);
  // An unexpected failure throws with its report, which ends the test here instead of going on
  // without a value.
  if (!outcome.Ok()) throw std::runtime_error(outcome.Error().Report());
  return outcome.Result();
}

}  // namespace services
