#pragma once
// Copies of one template, kept for reuse by the screen or effect that owns the pool.

#include <algorithm>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A list whose top is its last element. What it does not hold is popped as an empty T.
template <class T>
class PoolStack : public std::vector<T> {
 public:
  void Push(T item) { this->push_back(std::move(item)); }
  T Pop() { return this->empty() ? T{} : Take(this->end() - 1); }
  T Pop(const T& element) {
    auto found = std::ranges::find(*this, element);
    return found == this->end() ? T{} : Take(found);
  }

 private:
  T Take(typename std::vector<T>::iterator place) {
    T item = std::move(*place);
    this->erase(place);
    return item;
  }
};

// Objects that were given back wait inactive under one container that all pools share. Those destroyed behind the
// pool's back are forgotten.
class ZarnObjectPool {
 public:
  explicit ZarnObjectPool(Ref<Object> prefab) : m_prefab(std::move(prefab)) {}
  ZarnObjectPool(Ref<Object> prefab, int preInstantiateAmount, int maxPoolSize);

  // Instantiate() hands out the object, Instantiate<Row>() its component.
  template <class T = Object>
  T& Instantiate(Vec3 position = Vec3(0), engine::Quat rotation = kUnturned, Ref<Object> parent = nullptr,
                 bool instantiateInWorldSpace = true) {
    Object& object = HandOut(position, rotation, parent, instantiateInWorldSpace);
    if constexpr (std::is_same_v<T, Object>) {
      return object;
    } else {
      return *Ref<T>(object.Get<T>());
    }
  }
  template <class T = Object>
  T& Instantiate(engine::Quat rotation) {
    return Instantiate<T>(Vec3(0), rotation);
  }
  template <class T = Object>
  T& Instantiate(Ref<Object> parent, bool instantiateInWorldSpace = false) {
    return Instantiate<T>(Vec3(0), kUnturned, std::move(parent), instantiateInWorldSpace);
  }

  void Destroy(Object& element);  // gives back what was handed out
  void Destroy(Component& element) { Destroy(element.GetObject()); }
  void RecycleAll();
  void CleanPool();               // destroys what was handed out; waiting objects stay
  void Recycle(Object& element);  // takes one that is not counted as handed out; beyond the maximum it is destroyed

  void PreInstantiate(int amount);
  void SetMaxPoolSize(int size) { m_maxPoolSize = size; }
  void IterateAllElements(const std::function<void(Object&)>& onElement) const;  // handed out first, then waiting

 private:
  static constexpr engine::Quat kUnturned{1, 0, 0, 0};

  Object& HandOut(Vec3 position, engine::Quat rotation, Ref<Object> parent, bool inWorldSpace);
  void ForgetDestroyed();

  PoolStack<Ref<Object>> m_active, m_disable;
  Ref<Object> m_prefab;
  int m_maxPoolSize = 25;
};

}  // namespace Kalvon::ZarnVorda
