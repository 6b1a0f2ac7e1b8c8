#pragma once
// What a bundle or a drop table gives, by item: how many for sure, and how many more it may.

#include <algorithm>
#include <utility>
#include <vector>

namespace Kalvon::ZarnVorda {

struct DropInfo {
  int min = 0, maybe = 0;

  int MaxAmount() const { return min + maybe; }
  bool operator==(const DropInfo&) const = default;
};

// In the order in which the keys came.
template <class T>
class GameItemDictionary {
 public:
  using Entry = std::pair<T, DropInfo>;

  void ParseDrop(const T& key, int quantity, bool isDropTable) {
    DropInfo& drop = DropOf(key);
    (isDropTable ? drop.maybe : drop.min) += quantity;
  }

  void SumItemFromBundle(const GameItemDictionary& bundle, int quantity) {
    for (const auto& [key, drop] : bundle) {
      ParseDrop(key, drop.min * quantity, false);
      ParseDrop(key, drop.maybe * quantity, true);
    }
  }

  // Nothing of a drop table is sure.
  void SumItemFromDropTable(const GameItemDictionary& table, int quantity) {
    for (const auto& [key, drop] : table) ParseDrop(key, drop.MaxAmount() * quantity, true);
  }

  const DropInfo* Find(const T& key) const {
    auto found = std::ranges::find(m_entries, key, &Entry::first);
    return found == m_entries.end() ? nullptr : &found->second;
  }
  std::size_t Count() const { return m_entries.size(); }
  auto begin() const { return m_entries.begin(); }
  auto end() const { return m_entries.end(); }

 private:
  DropInfo& DropOf(const T& key) {
    auto found = std::ranges::find(m_entries, key, &Entry::first);
    return found == m_entries.end() ? m_entries.emplace_back(key, DropInfo{}).second : found->second;
  }

  std::vector<Entry> m_entries;
};

}  // namespace Kalvon::ZarnVorda
