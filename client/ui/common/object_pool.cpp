#include "client/ui/common/object_pool.h"

namespace Kalvon::ZarnVorda {
namespace {

// It goes with its scene, and the next pool that needs it makes another.
Object& PoolContainer() {
  static Ref<Object> container;
  if (!container) container = engine::CreateObject("_PoolContainer");
  return *container;
}

// A rectangle keeps its own scale, which would otherwise take in that of every canvas it visits.
void Reparent(Object& object, Object& parent) {
  const Vec3 scale = object.LocalScale();
  object.SetParent(parent);
  if (object.GetRect()) object.SetLocalScale(scale);
}

}  // namespace

ZarnObjectPool::ZarnObjectPool(Ref<Object> prefab, int preInstantiateAmount, int maxPoolSize)
    : m_prefab(std::move(prefab)) {
  PreInstantiate(preInstantiateAmount);
  m_maxPoolSize = maxPoolSize;
}

Object& ZarnObjectPool::HandOut(Vec3 position, engine::Quat rotation, Ref<Object> parent, bool inWorldSpace) {
  ForgetDestroyed();
  Object& object = m_disable.empty() ? engine::Copy(*m_prefab, parent) : *m_disable.Pop();
  m_active.Push(object);
  if (parent && object.Parent() != parent.Get()) Reparent(object, *parent);
  inWorldSpace ? object.SetPosition(position) : object.SetLocalPosition(position);
  object.SetRotation(rotation);
  object.SetActive(true);
  // A layout that holds the same pieces as before would not run, and leave them all where this has put them.
  if (Rect* rect = object.GetRect()) engine::MarkLayoutDirty(*rect);
  return object;
}

void ZarnObjectPool::Recycle(Object& element) {
  ForgetDestroyed();
  if (std::ranges::count(m_disable, Ref<Object>(element)) > 0) return;
  element.SetActive(false);
  if (std::ssize(m_disable) >= m_maxPoolSize) return engine::Destroy(element);
  Reparent(element, PoolContainer());
  m_disable.Push(element);
}

void ZarnObjectPool::Destroy(Object& element) {
  m_active.Pop(element);
  Recycle(element);
}

void ZarnObjectPool::RecycleAll() {
  while (!m_active.empty()) {
    if (Ref<Object> element = m_active.Pop()) Recycle(*element);
  }
}

void ZarnObjectPool::CleanPool() {
  while (!m_active.empty()) {
    if (Ref<Object> element = m_active.Pop()) engine::Destroy(*element);
  }
}

void ZarnObjectPool::PreInstantiate(int amount) {
  ForgetDestroyed();
  for (auto waiting = std::ssize(m_disable); waiting < amount; ++waiting) Recycle(engine::Copy(*m_prefab));
}

void ZarnObjectPool::IterateAllElements(const std::function<void(Object&)>& onElement) const {
  std::vector<Ref<Object>> all = m_active;
  all.insert(all.end(), m_disable.begin(), m_disable.end());
  for (const Ref<Object>& element : all) {
    if (element) onElement(*element);
  }
}

void ZarnObjectPool::ForgetDestroyed() {
  for (std::vector<Ref<Object>>* stack : {&m_active, &m_disable}) std::erase(*stack, Ref<Object>());
}

}  // namespace Kalvon::ZarnVorda
