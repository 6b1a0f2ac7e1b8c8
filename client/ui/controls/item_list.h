#pragma once
// A number of views of one kind in a layout. Those that are not needed are hidden and kept.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

template <class T>
class ItemListUI : public Component {
 public:
  void Describe(engine::Fields& fields) override {
    fields("m_layout, m_resizeCellGrid, m_countRewardsForResizing", m_layout, m_resizeCellGrid,
           m_countRewardsForResizing);
  }

  void Clear() {
    for (const Ref<T>& instance : m_instances) instance->SetActive(false);
  }

  // A grid takes the other cell size once it has to hold more than a set number.
  void ResizeGrid(int countRewards) {
    auto* grid = m_layout->template Get<engine::GridLayout>();
    if (grid && m_countRewardsForResizing > 0 && countRewards > m_countRewardsForResizing) {
      grid->cellSize = m_resizeCellGrid;
    }
  }

  void Show(const T& itemTemplate, int count, const std::function<void(int)>& initialize = {}) {
    Clear();
    ResizeGrid(count);
    while (std::ssize(m_instances) < count) m_instances.push_back(engine::Copy(itemTemplate, m_layout));
    for (int i = 0; i < count; ++i) {
      m_instances[i]->SetActive(true);
      if (initialize) initialize(i);
    }
  }

  const std::vector<Ref<T>>& Instances() const { return m_instances; }

 protected:
  Ref<Object> m_layout;
  Vec2 m_resizeCellGrid{0};
  int m_countRewardsForResizing = 0;
  std::vector<Ref<T>> m_instances;
};

}  // namespace Kalvon::ZarnVorda
