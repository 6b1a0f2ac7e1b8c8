#pragma once
// Everything that a screen or a stage is made of: objects in a tree,
// and the components that give them looks and behaviour.

#include <concepts>
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/engine/core/maths.h"

namespace engine {

class Component;
class Fields;
class Object;
class Rect;
class Routine;
struct ClassInfo;
struct SceneObjects;

// Thrown by the use of a reference whose target no longer exists. It ends the hook that used it, and nothing else.
class AbsentReference : public std::exception {
 public:
  explicit AbsentReference(const std::type_info& type);
  const char* what() const noexcept override { return m_text.c_str(); }

 private:
  std::string m_text;
};

namespace detail {

// What references may point to. They share a small record that outlives the target and tells whether it still exists.
class Anchored {
 public:
  struct Anchor {
    int holders;
    Anchored* target;
  };

  Anchored() = default;
  Anchored(const Anchored&) = delete;
  Anchor& GetAnchor() const;

  // Where Copy() has put the copy of this one; valid while the stamp is the running copy's.
  mutable Anchored* copied = nullptr;
  mutable std::uint32_t copyStamp = 0;

 protected:
  ~Anchored() { EndReferences(); }
  void EndReferences();

 private:
  mutable Anchor* m_anchor = nullptr;
};

class AnchorHandle {
 public:
  AnchorHandle() = default;
  explicit AnchorHandle(const Anchored& target) : m_anchor(&target.GetAnchor()) { ++m_anchor->holders; }
  AnchorHandle(const AnchorHandle& other) : m_anchor(other.m_anchor) {
    if (m_anchor) ++m_anchor->holders;
  }
  AnchorHandle(AnchorHandle&& other) noexcept : m_anchor(std::exchange(other.m_anchor, nullptr)) {}
  AnchorHandle& operator=(AnchorHandle other) noexcept {
    std::swap(m_anchor, other.m_anchor);
    return *this;
  }
  ~AnchorHandle() {
    if (m_anchor && --m_anchor->holders == 0) delete m_anchor;
  }
  Anchored* Target() const { return m_anchor ? m_anchor->target : nullptr; }

 private:
  Anchored::Anchor* m_anchor = nullptr;
};

template <class T>
const Anchored& AnchoredOf(const T& target);

}  // namespace detail

// The only way to keep an object or a component over more than one call. T may be an interface of a component.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : m_target(target) {
    if (target) m_anchor = detail::AnchorHandle(detail::AnchoredOf(*target));
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return m_anchor.Target() ? m_target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T& operator*() const {
    T* target = Get();
    if (!target) throw AbsentReference(typeid(T));
    return *target;
  }
  T* operator->() const { return &**this; }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

  // The same place in a copied tree, or the same target when that was not copied.
  Ref In(std::uint32_t copyStamp) const {
    detail::Anchored* source = m_anchor.Target();
    if (!source || source->copyStamp != copyStamp) return *this;
    auto distance = reinterpret_cast<const char*>(m_target) - reinterpret_cast<const char*>(source);
    Ref copy;
    copy.m_target = reinterpret_cast<T*>(reinterpret_cast<char*>(source->copied) + distance);
    copy.m_anchor = detail::AnchorHandle(*source->copied);
    return copy;
  }

 private:
  T* m_target = nullptr;
  detail::AnchorHandle m_anchor;
};

enum class Keep { World, Local };  // what a new parent leaves unchanged

// A component that decides where its object is: the rectangle.
class IPlacement {
 public:
  virtual ~IPlacement() = default;
  virtual Rect* AsRect() = 0;
  virtual Vec3 LocalPosition() const = 0;
  virtual void SetLocalPosition(Vec3 position) = 0;
};

class Object final : public Lifetime, public detail::Anchored {
 public:
  // Outside every scene: a template, or a part of one. CreateObject makes objects that live.
  explicit Object(std::string name = {});
  ~Object();

  std::string name, tag;
  int layer = 0;
  std::shared_ptr<const void> uses;  // the templates that its file refers to; copies share them

  bool ActiveSelf() const { return m_active; }
  bool ActiveInScene() const { return m_activeInScene; }
  void SetActive(bool active);
  bool InScene() const { return m_inScene; }  // false for a template

  Object* Parent() const { return m_parent; }
  void SetParent(Ref<Object> parent, Keep keep = Keep::World);  // becomes the last child; without parent: top level
  void DetachChildren();
  int ChildCount() const { return static_cast<int>(m_children.size()); }
  Object* Child(int index) const;
  Object* Child(std::string_view nameOrPath) const;
  Object* FindBelow(std::string_view name) const;  // depth first, itself and inactive ones included
  bool IsWithin(const Object& whole) const;        // it is that object, or lies below it
  std::string Path() const;                        // the names from the top level down, for people
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetFirst() { SetSiblingIndex(0); }
  void SetLast();

  Vec3 Position() const;
  Vec3 LocalPosition() const;
  Vec3 LocalScale() const { return m_scale; }
  Vec3 WorldScale() const;
  Vec3 Euler() const;
  Vec3 LocalEuler() const;
  Quat Rotation() const;
  Quat LocalRotation() const { return m_rotation; }
  void SetPosition(Vec3 position);
  void SetLocalPosition(Vec3 position);
  void SetLocalScale(Vec3 scale);
  void SetEuler(Vec3 degrees);
  void SetLocalEuler(Vec3 degrees);
  void SetRotation(Quat rotation);
  void SetLocalRotation(Quat rotation);
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }
  Vec3 PointToWorld(Vec3 point) const;
  Vec3 PointToLocal(Vec3 point) const;
  Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
  Vec3 DirectionToLocal(Vec3 direction) const;
  const Mat4& WorldMatrix() const;
  void PlacementChanged();  // its rectangle tells that place or size are new

  Rect* GetRect() const { return m_placement ? m_placement->AsRect() : nullptr; }  // null for an object without one

  template <class T>
  T* Get() const {  // also by base class or interface; the first in order
    for (auto& component : m_components) {
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
  }
  // What hangs below a rectangle is drawn with its canvas.
  bool IsOnCanvas() const { return GetRect() || (Parent() && Parent()->IsOnCanvas()); }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }
  template <class T>
  T* GetBelow(bool inactive = false) const {  // itself included, depth first
    if (!inactive && !m_active) return nullptr;
    if (T* found = Get<T>()) return found;
    for (auto& child : m_children) {
      if (T* found = child->template GetBelow<T>(inactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllBelow(bool inactive = false) const {
    std::vector<T*> found;
    CollectBelow(found, inactive);
    return found;
  }
  template <class T>
  T* GetAbove() const {  // itself included, upwards
    for (const Object* object = this; object; object = object->m_parent) {
      if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return m_components; }
  std::uint32_t ComponentsStamp() const { return m_componentsStamp; }  // another one after every change of that list

  template <class T>
  T& Add();                               // OnWake and OnEnable run inside; an object keeps the rectangle that it has
  Component* Add(std::string_view type);  // null, and an error in the log, when no such class is known

 private:
  friend class Component;
  friend class Copier;
  friend class World;
  friend struct SceneObjects;

  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (auto& component : m_components) {
      if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
  }
  template <class T>
  void CollectBelow(std::vector<T*>& found, bool inactive) const {
    if (!inactive && !m_active) return;
    Collect(found);
    for (auto& child : m_children) child->CollectBelow(found, inactive);
  }

  Component& Attach(std::unique_ptr<Component> component, const ClassInfo& info);
  std::vector<std::unique_ptr<Object>>& Siblings() const;
  std::unique_ptr<Object> Release();  // out of its parent or scene
  void Join(std::unique_ptr<Object> self, Object* parent, SceneObjects* scene);
  void SetInScene(bool inScene);
  void UpdateActive();
  void TellChildrenChanged();
  Quat ParentRotation() const;

  Object* m_parent = nullptr;
  SceneObjects* m_scene = nullptr;  // of an object at the top level
  std::vector<std::unique_ptr<Object>> m_children;
  std::vector<std::unique_ptr<Component>> m_components;
  std::uint32_t m_componentsStamp = 0;
  IPlacement* m_placement = nullptr;
  Vec3 m_position{0}, m_scale{1}, m_euler{0};
  Quat m_rotation{1, 0, 0, 0};
  mutable Mat4 m_world{1};
  mutable bool m_worldStale = true;
  bool m_eulerKnown = true;  // the angles as they were set; otherwise they follow from the rotation
  bool m_active = true, m_activeInScene = false, m_inScene = false;
  bool m_marked = false;  // for destruction
  bool m_ended = false;   // its last hook has run
};

// A wait of a routine that has been started; empty once that has ended.
class RoutineHandle {
 public:
  bool Running() const { return !m_life.expired(); }
  explicit operator bool() const { return Running(); }

 private:
  friend class Routines;
  std::weak_ptr<const void> m_life;
};

class Component : public Lifetime, public detail::Anchored {
 public:
  Component() = default;
  virtual ~Component();
  virtual void Describe(Fields&) {}  // written by FIELDS, see fields.h

  virtual void OnWake() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnChildrenChanged() {}
  virtual void OnAppFocus(bool /*gained*/) {}
  virtual void OnAppPause(bool /*paused*/) {}

  Object& GetObject() const { return *m_object; }
  const ClassInfo& Class() const { return *m_class; }
  Rect* GetRect() const { return m_object->GetRect(); }
  void SetActive(bool active) { m_object->SetActive(active); }  // shows or hides the object
  bool Enabled() const { return m_enabled; }
  void SetEnabled(bool enabled);
  bool ActiveAndEnabled() const { return m_enabled && m_object && m_object->m_activeInScene; }

  RoutineHandle Run(Routine routine);
  void Stop(RoutineHandle& handle);
  void StopAll();

 private:
  friend class Copier;
  friend class Object;
  friend class World;

  void UpdateLive();

  Object* m_object = nullptr;
  const ClassInfo* m_class = nullptr;
  bool m_enabled = true;
  bool m_woken = false, m_live = false, m_started = false;  // live: between OnEnable and OnDisable
  bool m_marked = false, m_ended = false;
};

// Without parent at the top level of the active scene. Below a rectangle it has one too.
Object& CreateObject(std::string name = {}, Ref<Object> parent = nullptr);
Object& Copy(const Object& source, Ref<Object> parent = nullptr);                                // local placement kept
Object& Copy(const Object& source, Vec3 position, Quat rotation, Ref<Object> parent = nullptr);  // placed in the world
template <class T>
requires std::derived_from<T, Component> T& Copy(
    const T& component, Ref<Object> parent = nullptr);  // copies its object, returns the copy's T
void Destroy(Object& object, float afterSeconds = 0);   // scaled seconds
void Destroy(Component& component);
void DestroyChildren(Object& object, const Object* spared = nullptr);  // detaches them, so the object is empty at once
void DestroyNow(Object& object);  // at once; only where no hook of the object can be running
void KeepAcrossScenes(Object& object);

// Active objects of the open scenes, in scene order.
Object* FindByName(std::string_view name);
std::vector<Object*> FindByTag(std::string_view tag);
std::vector<Object*> TopLevelObjects();
template <class T>
T* FindFirst(bool inactive = false) {
  for (Object* object : TopLevelObjects()) {
    if (T* found = object->GetBelow<T>(inactive)) return found;
  }
  return nullptr;
}
template <class T>
std::vector<T*> FindAll(bool inactive = false) {
  std::vector<T*> all;
  for (Object* object : TopLevelObjects()) {
    std::vector<T*> found = object->GetAllBelow<T>(inactive);
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

// What the engine knows of a class: how to make one. One record per class, made on first use.
struct ClassInfo {
  std::unique_ptr<Component> (*make)();
  IPlacement* (*placement)(Component&);          // null for a class that places nothing
  bool (*includes)(const Component&);            // whether that is one of this class or of a derived one
  mutable std::shared_ptr<const Fields> fields;  // listed when first asked for
};

namespace detail {

// Not make_unique: a pointer type of its own for each of hundreds of classes is dear to compile.
template <class T>
std::unique_ptr<Component> NewComponent() {
  return std::unique_ptr<Component>(static_cast<Component*>(new T()));
}

}  // namespace detail

template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo info{
      [] { return detail::NewComponent<T>(); },
      std::derived_from<T, IPlacement> ? +[](Component& component) { return dynamic_cast<IPlacement*>(&component); }
                                       : nullptr,
      [](const Component& component) { return dynamic_cast<const T*>(&component) != nullptr; }, nullptr};
  return info;
}

template <class T>
T& Object::Add() {
  return static_cast<T&>(Attach(detail::NewComponent<T>(), ClassOf<T>()));
}

template <class T>
requires std::derived_from<T, Component> T& Copy(const T& component, Ref<Object> parent) {
  const auto& components = component.GetObject().Components();
  std::size_t index = 0;
  while (components[index].get() != &component) ++index;
  return dynamic_cast<T&>(*Copy(component.GetObject(), parent).Components()[index]);
}

template <class T>
const detail::Anchored& detail::AnchoredOf(const T& target) {
  if constexpr (std::derived_from<T, Anchored>) {
    return target;
  } else {
    return dynamic_cast<const Component&>(target);
  }
}

}  // namespace engine
