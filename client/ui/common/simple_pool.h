#pragma once
// A pool of plain objects, and a shuffle for what is only shown.

#include <algorithm>
#include <deque>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ISimplePoolObject {
 public:
  virtual ~ISimplePoolObject() = default;
  virtual void OnRequest() = 0;
  virtual void OnReturn() = 0;
};

// It owns its objects, also while they are handed out.
template <std::derived_from<ISimplePoolObject> T>
class SimplePool {
 public:
  explicit SimplePool(std::size_t initialCapacity = 0) : m_all(initialCapacity) {
    for (T& object : m_all) m_free.push_back(&object);
  }
  SimplePool(const SimplePool&) = delete;

  T& Pull() {
    if (m_free.empty()) m_free.push_back(&m_all.emplace_back());
    T& object = *m_free.back();
    m_free.pop_back();
    object.OnRequest();
    return object;
  }

  void Push(T& object) {
    if (std::ranges::count(m_free, &object) > 0) return;
    m_free.push_back(&object);
    object.OnReturn();
  }

 private:
  std::deque<T> m_all;
  std::vector<T*> m_free;
};

namespace IListExt {

template <class T>
void Shuffle(std::vector<T>& list) {
  for (int count = static_cast<int>(list.size()); count > 1; --count) {
    std::swap(list[engine::RandomInt(0, count)], list[count - 1]);
  }
}

}  // namespace IListExt
}  // namespace Kalvon::ZarnVorda
