#include "sdk/tutorial/tutorial_step.h"

#include "platform/base/logger.h"

namespace Kalvon::SDK {

std::function<void()> TutorialStep::Completion() {
  return [this, visit = Token()] {
    if (!visit.expired()) Complete();
  };
}

void TutorialStep::Enter() {
  m_completed = m_missedHandler = m_failed = false;
  Guarded(&TutorialStep::Execute);
}

void TutorialStep::Poll() { Guarded(&TutorialStep::Update); }
void TutorialStep::Leave() { RenewLifetime(); }

// A step that fails holds up its tutorial, but not the core's tick; and it says so once, not in every frame.
void TutorialStep::Guarded(void (TutorialStep::*operation)()) {
  try {
    (this->*operation)();
  } catch (const std::exception&) {
    if (!std::exchange(m_failed, true)) base::Logger::LogException(std::current_exception(), "A tutorial step failed");
  }
}

}  // namespace Kalvon::SDK
