#pragma once
// Steps that do nothing but call a handler. Where the row's arguments are the operation's, in its order, one line says
// it all:
//
//   Required("settab", &INavigation::SetIndex, Integer(0), Always(true))

#include <functional>

#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::ZarnVorda {

enum class HandlerNeed {
  Required,      // the step waits for the handler, and completes with the call
  IfRegistered,  // without the handler it completes all the same
  CallsBack,     // it completes when the handler says so
};

template <class Interface>
class HandlerStep : public SDK::TutorialStep {
 public:
  using Call = std::function<void(Interface& handler, std::function<void()> completion)>;

  HandlerStep(HandlerNeed need, Call call) : m_need(need), m_call(std::move(call)) {}

 private:
  void Execute() override {
    m_called = false;
    Update();
  }
  void Update() override {
    Interface* handler = m_called ? nullptr : Handler<Interface>();
    m_called |= handler != nullptr;
    if (handler) m_call(*handler, Completion());
    if (m_need == HandlerNeed::IfRegistered || (m_need == HandlerNeed::Required && m_called)) Complete();
  }

  HandlerNeed m_need;
  Call m_call;
  bool m_called = false;
};

// The same for a call that takes more: `read` turns the row into what is done with the handler.
template <class Interface, class Read>
SDK::DefaultStepBuilder Required(std::string word, Read read) {
  return {std::move(word), [read](const SDK::StepRow& row) {
            auto call = [act = read(row)](Interface& handler, auto) { act(handler); };
            return std::make_unique<HandlerStep<Interface>>(HandlerNeed::Required, call);
          }};
}

// Each reader turns the row into one argument. An operation that calls back takes the completion after them.
template <HandlerNeed Need, class Interface, class... Parameters, class... Readers>
SDK::DefaultStepBuilder HandlerStepBuilder(std::string word, void (Interface::*operation)(Parameters...),
                                           Readers... readers) {
  return {std::move(word), [=]([[maybe_unused]] const SDK::StepRow& row) {
            auto call = [operation, ... arguments = readers(row)](Interface& handler,
                                                                  [[maybe_unused]] auto completion) {
              if constexpr (Need == HandlerNeed::CallsBack) {
                (handler.*operation)(arguments..., completion);
              } else {
                (handler.*operation)(arguments...);
              }
            };
            return std::make_unique<HandlerStep<Interface>>(Need, call);
          }};
}

template <class Interface, class... Parameters, class... Readers>
SDK::DefaultStepBuilder Required(std::string word, void (Interface::*operation)(Parameters...), Readers... readers) {
  return HandlerStepBuilder<HandlerNeed::Required>(std::move(word), operation, readers...);
}

template <class Operation, class... Readers>
SDK::DefaultStepBuilder IfRegistered(std::string word, Operation operation, Readers... readers) {
  return HandlerStepBuilder<HandlerNeed::IfRegistered>(std::move(word), operation, readers...);
}

template <class Operation, class... Readers>
SDK::DefaultStepBuilder CallsBack(std::string word, Operation operation, Readers... readers) {
  return HandlerStepBuilder<HandlerNeed::CallsBack>(std::move(word), operation, readers...);
}

// The readers. What they cannot convert is an exception, which fails start-up.
namespace StepArgument {

template <class T>
using Reader = std::function<T(const SDK::StepRow&)>;

Reader<std::string> Text(int index);
Reader<std::string> LoggedText(int index);  // what is no text is an error in the log
Reader<std::int32_t> Integer(int index);
Reader<float> Real(int index);
Reader<float> StrictNumber(int index);  // it must be there, and be a number
Reader<bool> JsonBool(int index);
Reader<bool> StrictBool(int index);

template <class T>
Reader<T> Always(T value) {
  return [value](const SDK::StepRow&) { return value; };
}

}  // namespace StepArgument
}  // namespace Kalvon::ZarnVorda
