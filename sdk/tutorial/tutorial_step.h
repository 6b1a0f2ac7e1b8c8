#pragma once
// One instruction of a tutorial. It reads its arguments when it is made, acts in Execute, is polled by Update, and says
// itself when it is done:
//
//   class WaitButtonStep : public TutorialStep {
//    public:
//     explicit WaitButtonStep(const StepRow& row) : m_address(row.GetStringArg(0)) {}
//     void Execute() override {
//       if (auto* buttons = Handler<IWaitButton>()) buttons->WaitButtonTap(m_address, Completion());
//     }
//
// Its lifetime is one visit: the tasks, subscriptions and completions of a step end when the tutorial leaves it, so
// nothing of a skipped or earlier run can act later.

#include <functional>
#include <string>
#include <string_view>

#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::SDK {

class TutorialStep : public base::Lifetime {
 public:
  virtual ~TutorialStep() = default;

  virtual bool Completed() const { return m_completed; }
  void Complete() { m_completed = true; }

  const std::string& Tag() const { return m_tag; }  // for analytics; may be empty
  void SetTag(std::string tag) { m_tag = std::move(tag); }
  TutorialManager& Manager() const { return *m_manager; }

 protected:
  virtual void Execute() {}
  virtual void Update() {}

  Core& GetCore() const { return m_manager->GetCore(); }
  std::function<void()> Completion();  // for a handler that calls back

  // A missing handler is logged once in a visit, however often the step asks.
  template <class Interface>
  Interface* Handler() {
    Interface* handler = m_missedHandler ? m_manager->FindHandler<Interface>() : m_manager->GetHandler<Interface>();
    m_missedHandler |= !handler;
    return handler;
  }

  // All that most steps do. Without the handler the step stays open.
  template <class Interface, class... Parameters, class... Arguments>
  void CallAndComplete(void (Interface::*operation)(Parameters...), const Arguments&... arguments) {
    if (Interface* handler = Handler<Interface>()) {
      (handler->*operation)(arguments...);
      Complete();
    }
  }

 private:
  friend class Tutorial;
  void Enter();
  void Poll();
  void Leave();
  void Guarded(void (TutorialStep::*operation)());

  TutorialManager* m_manager = nullptr;
  std::string m_tag;
  bool m_completed = false;
  bool m_missedHandler = false;
  bool m_failed = false;
};

}  // namespace Kalvon::SDK
