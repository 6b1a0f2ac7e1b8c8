/*
 * Keeps items in an array inside the object itself: the first m_count slots are the list, and what
 * lies behind them is left over and out of reach of the index checks. ListOfUnits adds a test for
 * duplicates in front of Add, which loading relies on too.
 */
#pragma once
// Lists that live on the stack, because nothing may allocate inside a tick.

#include <span>
#include <stdexcept>

#include "platform/simulation/entity.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

template <class T, int Capacity>
class FixedList {
 public:
  int Count() const { return m_count; }
  bool IsEmpty() const { return m_count == 0; }
  const T& operator[](int index) const { return m_items[Checked(index)]; }
  T& operator[](int index) { return m_items[Checked(index)]; }
  const T* begin() const { return m_items; }
  const T* end() const { return m_items + m_count; }
  T* begin() { return m_items; }
  T* end() { return m_items + m_count; }
  std::span<const T> Items() const { return {m_items, static_cast<std::size_t>(m_count)}; }
  std::span<T> Items() { return {m_items, static_cast<std::size_t>(m_count)}; }

  bool Contains(const T& item) const {
    for (const T& other : *this) {
      if (other == item) return true;
    }
    return false;
  }
  void Add(const T& item) {
    if (m_count == Capacity) throw std::length_error("list is full");
    m_items[m_count++] = item;
  }
  template <class Test>
  void RemoveIf(Test test) {
    // Moves the kept items forward in their old order: dropping the even ones from 1, 2, 3, 4
    // leaves 1, 3 and a count of 2.
    int kept = 0;
    for (int i = 0; i < m_count; ++i) {
      if (!test(m_items[i])) m_items[kept++] = m_items[i];
    }
    m_count = kept;
  }
  void Clear() { m_count = 0; }

 private:
  int Checked(int index) const {
    if (index < 0 || index >= m_count) throw std::out_of_range("list index out of range");
    return index;
  }

  T m_items[Capacity] = {};
  int m_count = 0;
};

// Units of the match, each at most once.
class ListOfUnits : public FixedList<EntityRefOf<ZarnUnit>, 40> {
 public:
  ListOfUnits() = default;
  explicit ListOfUnits(Frame& f) { LoadWithAllUnits(f); }

  // Hides the base's Add, which is not virtual: through a FixedList reference the test for
  // duplicates would not run. A known unit is ignored even when the list is full; a 41st different
  // one throws.
  void Add(EntityRefOf<ZarnUnit> unit) {
    if (!Contains(unit)) FixedList::Add(unit);
  }
  void LoadWithAllUnits(Frame& f);               // newest first
  ZarnUnit* GetUnit(Frame& f, int index) const;  // none when it has left the match meanwhile
};

}  // namespace Kalvon::ZarnVorda
