#pragma once
// A scripted test inside the app: it resumes a stored match, checks it while it goes on, and leaves it.

#include <string>

#include "platform/base/task.h"

namespace Kalvon::SDK {

class Core;

class BaseMatchTest : public base::Lifetime {
 public:
  BaseMatchTest(Core& core, std::string testName) : m_core(core), m_testName(std::move(testName)) {}
  virtual ~BaseMatchTest() = default;

  // The core calls these four in their order.
  virtual bool Init();  // loads "MatchTest/Snapshot_" + its name
  virtual base::Task<> WaitForStartTestCondition();
  virtual base::Task<> Run() = 0;
  virtual void Finish();

  const std::string& TestName() const { return m_testName; }
  int ErrorsCount() const { return m_errorsCount; }
  bool Success() const { return m_errorsCount == 0; }

 protected:
  Core& GetCore() const { return m_core; }
  void Verify(bool condition, std::string_view description);  // a failure is counted, and the test goes on
  void TestLog(std::string_view message) const;
  void TestLogError(std::string_view message) const;

 private:
  Core& m_core;
  std::string m_testName;
  int m_errorsCount = 0;
};

}  // namespace Kalvon::SDK
