#pragma once
// Values by key that are walked through in the order in which they were added. Their addresses stay.

#include <fmt/format.h>

#include <list>
#include <map>
#include <stdexcept>
#include <utility>

namespace base {

// Less decides which keys are the same: LessIgnoringCase for ids that match in any case.
template <class K, class V, class Less = std::less<>>
class ListedValuesDictionary {
 public:
  ListedValuesDictionary() = default;
  ListedValuesDictionary(ListedValuesDictionary&&) = default;
  ListedValuesDictionary& operator=(ListedValuesDictionary&&) = default;

  // A key that is already there is an exception. The value comes by reference, so that the key may be a member of it.
  V& Add(K key, V&& value) {
    if (m_byKey.contains(key)) throw std::runtime_error(fmt::format("The key [{}] has already been added", key));
    m_values.push_back(std::move(value));
    m_byKey.emplace(std::move(key), std::prev(m_values.end()));
    return m_values.back();
  }

  void Remove(const K& key) {
    auto found = m_byKey.find(key);
    if (found == m_byKey.end()) throw std::out_of_range(fmt::format("There is no key [{}]", key));
    m_values.erase(found->second);
    m_byKey.erase(found);
  }

  void Clear() {
    m_byKey.clear();
    m_values.clear();
  }

  // Null for an unknown key.
  template <class Key>
  const V* Find(const Key& key) const {
    auto found = m_byKey.find(key);
    return found == m_byKey.end() ? nullptr : &*found->second;
  }
  template <class Key>
  V* Find(const Key& key) {
    return const_cast<V*>(std::as_const(*this).Find(key));
  }

  // An unknown key is an exception.
  template <class Key>
  const V& GetValue(const Key& key) const {
    const V* found = Find(key);
    if (!found) throw std::out_of_range(fmt::format("There is no key [{}]", key));
    return *found;
  }

  bool ContainsKey(const K& key) const { return m_byKey.contains(key); }
  std::size_t Count() const { return m_values.size(); }
  auto begin() const { return m_values.begin(); }
  auto end() const { return m_values.end(); }
  auto begin() { return m_values.begin(); }
  auto end() { return m_values.end(); }

 private:
  std::list<V> m_values;
  std::map<K, typename std::list<V>::iterator, Less> m_byKey;
};

}  // namespace base
