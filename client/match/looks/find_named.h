#pragma once
// Look-ups in the short lists that are written by hand.

#include <algorithm>
#include <string_view>
#include <vector>

namespace Kalvon::ZarnVorda {

template <class T, class NameOf>
const T* FindNamed(const std::vector<T>& list, std::string_view name, NameOf nameOf) {
  auto found = std::ranges::find(list, name, nameOf);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace Kalvon::ZarnVorda
