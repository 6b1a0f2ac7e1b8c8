#pragma once
// A map that also keeps its values in the order in which they were added: the order of the game data's rows.
//
//   ListedValuesDictionary<std::string, std::unique_ptr<MatchSetup>> setups;
//   for (const auto& setup : setups) ...

#include <map>
#include <stdexcept>
#include <vector>

namespace base {

// Less decides which keys are the same: LessIgnoringCase for ids that match in any case.
template <class K, class V, class Less = std::less<>>
class ListedValuesDictionary {
 public:
  void Add(K key, V value) {
    if (!m_places.emplace(std::move(key), m_values.size()).second)
      throw std::invalid_argument("The key is there already");
    m_values.push_back(std::move(value));
  }

  template <class Key>
  void Remove(const Key& key) {
    auto found = Find(key);
    std::size_t place = found->second;
    m_places.erase(found);
    m_values.erase(m_values.begin() + static_cast<std::ptrdiff_t>(place));
    for (auto& [other, later] : m_places) later -= later > place;
  }

  void Clear() {
    m_places.clear();
    m_values.clear();
  }

  template <class Key>
  bool ContainsKey(const Key& key) const {
    return m_places.find(key) != m_places.end();
  }

  // None for a missing key.
  template <class Key>
  const V* TryGetValue(const Key& key) const {
    auto found = m_places.find(key);
    return found == m_places.end() ? nullptr : &m_values[found->second];
  }
  template <class Key>
  V* TryGetValue(const Key& key) {
    return const_cast<V*>(std::as_const(*this).TryGetValue(key));
  }

  // A missing key is an exception.
  template <class Key>
  const V& GetValue(const Key& key) const {
    return m_values[Find(key)->second];
  }
  template <class Key>
  V& GetValue(const Key& key) {
    return m_values[Find(key)->second];
  }

  std::size_t Count() const { return m_values.size(); }
  const std::vector<V>& List() const { return m_values; }
  auto begin() const { return m_values.begin(); }
  auto end() const { return m_values.end(); }

 private:
  template <class Key>
  auto Find(const Key& key) const {
    auto found = m_places.find(key);
    if (found == m_places.end()) throw std::out_of_range("The key is missing");
    return found;
  }

  std::map<K, std::size_t, Less> m_places;
  std::vector<V> m_values;
};

}  // namespace base
