#pragma once
// Calls into the program's own code, which may fail and may change whatever called it.

#include <algorithm>
#include <memory>
#include <vector>

#include "platform/base/logger.h"

namespace services {

template <class Call>
void CallAndLogFailure(const Call& call) {
  try {
    call();
  } catch (...) {
    base::Logger::LogException(std::current_exception(), "A listener of a service failed");
  }
}

template <class Listener>
class Listeners {
 public:
  void Add(Listener* listener) {
    if (listener && std::ranges::count(*m_list, listener) == 0) m_list->push_back(listener);
  }
  void Remove(Listener* listener) { std::erase(*m_list, listener); }

  // Calls those who were there at the beginning and still are. False: one of them has destroyed this list, and so its
  // owner; the arguments must not be the owner's own for that reason.
  template <class Method, class... A>
  bool Tell(Method method, const A&... arguments) {
    std::weak_ptr<List> present = m_list;
    for (Listener* listener : List(*m_list)) {
      if (std::ranges::count(*m_list, listener) > 0) CallAndLogFailure([&] { (listener->*method)(arguments...); });
      if (present.expired()) return false;
    }
    return true;
  }

 private:
  using List = std::vector<Listener*>;
  std::shared_ptr<List> m_list = std::make_shared<List>();
};

}  // namespace services
