#pragma once
// A profiler timer that runs as long as its block.

#include "platform/base/profiler.h"

namespace Kalvon::ZarnVorda {

class Checkpoint {
 public:
  explicit Checkpoint(std::string name, bool tracked = true)
      : m_timer(base::Profiler::BeginTimer(std::move(name), tracked)) {}
  Checkpoint(const Checkpoint&) = delete;
  ~Checkpoint() { base::Profiler::EndTimer(m_timer); }

 private:
  std::shared_ptr<base::Profiler::Timer> m_timer;
};

}  // namespace Kalvon::ZarnVorda
