#pragma once
// Base of classes whose objects must all be found every frame: keeps them in a list, in the order of their making.

#include <algorithm>
#include <vector>

namespace engine {

template <class T>
class Listed {
 public:
  Listed(const Listed&) = delete;
  static int Count() { return static_cast<int>(List().size()); }
  static T& At(int index) { return static_cast<T&>(*List()[static_cast<std::size_t>(index)]); }

 protected:
  Listed() { List().push_back(this); }
  ~Listed() { List().erase(std::ranges::find(List(), this)); }

 private:
  static std::vector<Listed*>& List() {
    static std::vector<Listed*> list;
    return list;
  }
};

// Those that are enabled and active.
template <class T>
std::vector<T*> AllLive() {
  std::vector<T*> live;
  for (int i = 0; i < Listed<T>::Count(); ++i) {
    if (Listed<T>::At(i).ActiveAndEnabled()) live.push_back(&Listed<T>::At(i));
  }
  return live;
}

}  // namespace engine
