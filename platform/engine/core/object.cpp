/*
 * Keeps the tree of objects, wakes and switches components, works out placement, and copies trees.
 * An object is owned by its parent's child list or by its scene's list, and Release and Join move
 * that ownership. Activity flows downwards: UpdateActive settles an object's state, has each
 * component's UpdateLive run the hooks that are due, and goes on to the children. World matrices
 * are cached, marked stale downwards and rebuilt when read. New and copied trees are assembled
 * outside any scene, where no hook runs, and are then handed to World, which also takes the
 * requests for destruction.
 */
#include "platform/engine/core/object.h"

#include <cxxabi.h>

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/engine/core/fields.h"
#include "platform/engine/core/world.h"

namespace engine {

std::string ReadableName(const std::type_info& type) {
  int status = 0;
  // __cxa_demangle allocates its result with malloc, so std::free has to release it. It returns
  // null on failure, and then the raw name serves.
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  return name ? name.get() : type.name();
}

AbsentReference::AbsentReference(const std::type_info& type)
    : m_text("A reference to " + ReadableName(type) + " was used, but there is none") {}

namespace detail {

// Made when the first reference is taken. The count starts at 1 for the target itself, so the
// record outlasts whichever goes first, the target or its last handle.
Anchored::Anchor& Anchored::GetAnchor() const {
  if (!m_anchor) m_anchor = new Anchor{1, const_cast<Anchored*>(this)};
  return *m_anchor;
}

// Clears the target before giving up its own share, so handles that remain read null. A second
// call finds no anchor and does nothing, which matters because the destructors of derived classes
// call this before ~Anchored does.
void Anchored::EndReferences() {
  if (!m_anchor) return;
  m_anchor->target = nullptr;
  if (--m_anchor->holders == 0) delete m_anchor;
  m_anchor = nullptr;
}

}  // namespace detail

// --- tree

Object::Object(std::string name) : name(std::move(name)) {}

Object::~Object() {
  // The body runs before the members are destroyed, so references to this object already read as
  // null while its components and children go.
  EndLifetime();
  EndReferences();
}

Object* Object::Child(int index) const {
  return index >= 0 && index < ChildCount() ? m_children[static_cast<std::size_t>(index)].get() : nullptr;
}

// Each part of the path takes the first child of that name and does not go back: with two children
// "A", "A/B" looks only below the first.
Object* Object::Child(std::string_view path) const {
  const Object* at = this;
  while (true) {
    std::size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    auto found = std::ranges::find_if(at->m_children, [&](const auto& child) { return child->name == first; });
    if (found == at->m_children.end()) return nullptr;
    if (slash == path.npos) return found->get();
    at = found->get();
    path.remove_prefix(slash + 1);
  }
}

Object* Object::FindBelow(std::string_view wanted) const {
  if (name == wanted) return const_cast<Object*>(this);
  for (const auto& child : m_children) {
    if (Object* found = child->FindBelow(wanted)) return found;
  }
  return nullptr;
}

// The list that owns this object. The root of a template is in none and gets the shared empty
// list, which has to stay empty; Join therefore needs a parent or a scene before it pushes.
std::vector<std::unique_ptr<Object>>& Object::Siblings() const {
  static std::vector<std::unique_ptr<Object>> none;
  return m_parent ? m_parent->m_children : m_scene ? m_scene->objects : none;
}

int Object::SiblingIndex() const {
  const auto& siblings = Siblings();
  auto self = std::ranges::find_if(siblings, [&](const auto& sibling) { return sibling.get() == this; });
  return self == siblings.end() ? 0 : static_cast<int>(self - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  if (siblings.empty()) return;
  int from = SiblingIndex(), to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (from == to) return;
  auto begin = siblings.begin();
  if (from < to) {
    // Only the span between the two places shifts, and the others keep their order: moving a from
    // 0 to 2 in a b c d gives b c a d.
    std::rotate(begin + from, begin + from + 1, begin + to + 1);
  } else {
    std::rotate(begin + to, begin + from, begin + from + 1);
  }
  if (m_parent) m_parent->TellChildrenChanged();
}

void Object::SetLast() { SetSiblingIndex(static_cast<int>(Siblings().size()) - 1); }

std::unique_ptr<Object> Object::Release() {
  auto& siblings = Siblings();
  auto self = std::ranges::find_if(siblings, [&](const auto& sibling) { return sibling.get() == this; });
  if (self == siblings.end()) return nullptr;
  // Moved out before the erase, which would otherwise destroy the object. The list also has to be
  // fetched before m_parent is cleared, since Siblings() chooses by it.
  std::unique_ptr<Object> released = std::move(*self);
  siblings.erase(self);
  Object* former = std::exchange(m_parent, nullptr);
  m_scene = nullptr;
  if (former) former->TellChildrenChanged();
  return released;
}

// self must own this very object. The parent and scene are set first because Siblings() depends on
// them, and SetInScene comes before UpdateActive, which reads its flag. The parent is told last,
// when the child is in place.
void Object::Join(std::unique_ptr<Object> self, Object* parent, SceneObjects* scene) {
  m_parent = parent;
  m_scene = parent ? nullptr : scene;
  auto& siblings = Siblings();
  siblings.push_back(std::move(self));
  PlacementChanged();
  SetInScene(parent ? parent->m_inScene : scene != nullptr);
  UpdateActive();
  if (parent) parent->TellChildrenChanged();
}

void Object::SetParent(Ref<Object> newParent, Keep keep) {
  Object* parent = newParent.Get();
  // Nothing to do when the parent stays the same. A template's root without a parent has no scene
  // either, so it passes on to the error below.
  if (parent == m_parent && (parent || m_scene)) return;
  for (Object* above = parent; above; above = above->m_parent) {
    if (above == this) {
      Log(LogKind::Error, "An object cannot be placed below itself: " + name, this);
      return;
    }
  }
  // Read while the old parent is still linked; after Release the same calls would return local
  // values.
  Vec3 position = Position(), scale = WorldScale();
  Quat rotation = Rotation();
  SceneObjects* scene = parent ? nullptr : &World::Get().ActiveScene();
  std::unique_ptr<Object> self = Release();
  if (!self) {
    Log(LogKind::Error, "The root of a template cannot be moved: " + name, this);
    return;
  }
  Join(std::move(self), parent, scene);
  if (keep == Keep::World) {
    Vec3 above = parent ? parent->WorldScale() : Vec3(1);
    // World scales multiply axis by axis, so dividing undoes the new parent: a world scale of 2
    // below a parent of 4 becomes 0.5. An axis that the parent scales to 0 cannot be undone and
    // takes the world value. SetRotation then marks the matrix stale.
    for (int axis = 0; axis < 3; ++axis) m_scale[axis] = above[axis] == 0 ? scale[axis] : scale[axis] / above[axis];
    SetRotation(rotation);
    SetPosition(position);
  }
}

void Object::DetachChildren() {
  while (!m_children.empty()) m_children.front()->SetParent(nullptr);
}

void Object::TellChildrenChanged() {
  // Counts by index and reads the size anew, because a hook may add components and so move the
  // vector's storage.
  for (std::size_t i = 0; i < m_components.size(); ++i) {
    Component& component = *m_components[i];
    if (component.m_woken) Guarded(component, [&] { component.OnChildrenChanged(); });
  }
}

// --- life

void Object::SetActive(bool active) {
  if (m_active == active) return;
  m_active = active;
  UpdateActive();
}

void Object::SetInScene(bool inScene) {
  // May stop early because a whole subtree shares one value: copies are built with it false
  // throughout, and Join passes it down.
  if (m_inScene == inScene) return;
  m_inScene = inScene;
  for (auto& child : m_children) child->SetInScene(inScene);
}

// Component by component, then child by child. Every hook may change the tree and this object's own state.
void Object::UpdateActive() {
  bool active = m_inScene && m_active && (!m_parent || m_parent->m_activeInScene);
  if (active == m_activeInScene) return;
  m_activeInScene = active;
  // A hook may switch this object back. The nested UpdateActive has then made its own pass, and
  // this outer one stops instead of applying an outdated state to the rest.
  for (std::size_t i = 0; i < m_components.size() && m_activeInScene == active; ++i) {
    if (!active) m_components[i]->StopAll();
    m_components[i]->UpdateLive();
  }
  for (std::size_t i = 0; i < m_children.size() && m_activeInScene == active; ++i) m_children[i]->UpdateActive();
}

bool Object::IsWithin(const Object& whole) const { return this == &whole || (m_parent && m_parent->IsWithin(whole)); }

std::string Object::Path() const { return m_parent ? m_parent->Path() + "/" + name : name; }

// An object has at most one placement: for a second one the existing component is returned and the
// new one is discarded. Otherwise the object and class are filled in before UpdateLive, since
// hooks rely on them. On an object that is not active in a scene no hook runs yet.
Component& Object::Attach(std::unique_ptr<Component> owned, const ClassInfo& info) {
  if (info.placement && m_placement) return dynamic_cast<Component&>(*m_placement);
  Component& component = *owned;
  component.m_object = this;
  component.m_class = &info;
  m_components.push_back(std::move(owned));
  ++m_componentsStamp;
  if (info.placement) m_placement = info.placement(component);
  component.UpdateLive();
  return component;
}

Component* Object::Add(std::string_view type) {
  const ClassInfo* info = FindComponentClass(type);
  if (!info) {
    Log(LogKind::Error, "There is no component class " + std::string(type), this);
    return nullptr;
  }
  return &Attach(info->make(), *info);
}

Component::~Component() {
  EndLifetime();
  EndReferences();
}

void Component::SetEnabled(bool enabled) {
  m_enabled = enabled;
  if (m_object) UpdateLive();
}

// Brings the hooks in line with what the component is now. A disabled component wakes too.
void Component::UpdateLive() {
  if (m_object->m_activeInScene && !m_woken) {
    // Set before the hook, so that OnWake can call SetEnabled, which comes back here, without
    // waking twice. An exception in OnWake disables the component, so OnEnable does not follow.
    m_woken = true;
    World::Get().Woken(*this);
    if (!Guarded(*this, [&] { OnWake(); })) m_enabled = false;
  }
  bool live = ActiveAndEnabled();
  if (live == m_live) return;
  // Also set before the hook. If OnEnable disables its own component, the nested call sees it as
  // live and runs OnDisable; the two hooks stay paired.
  m_live = live;
  Guarded(*this, [&] { live ? OnEnable() : OnDisable(); });
}

// --- space

Quat Object::ParentRotation() const { return m_parent ? m_parent->Rotation() : Quat(1, 0, 0, 0); }

Vec3 Object::LocalPosition() const { return m_placement ? m_placement->LocalPosition() : m_position; }

// A point is scaled, then turned, then moved, then put through the parent's matrix. Reading
// refreshes the stale ancestors first, so a fresh object never lies below a stale one.
// PlacementChanged needs that rule to stop early.
const Mat4& Object::WorldMatrix() const {
  if (m_worldStale) {
    Mat4 local = glm::scale(glm::translate(Mat4(1), LocalPosition()) * glm::mat4_cast(m_rotation), m_scale);
    m_world = m_parent ? m_parent->WorldMatrix() * local : local;
    m_worldStale = false;
  }
  return m_world;
}

// Below a stale object everything is stale.
void Object::PlacementChanged() {
  if (m_worldStale) return;
  m_worldStale = true;
  for (auto& child : m_children) child->PlacementChanged();
}

Vec3 Object::Position() const { return Vec3(WorldMatrix()[3]); }
Quat Object::Rotation() const { return m_parent ? m_parent->Rotation() * m_rotation : m_rotation; }
Vec3 Object::WorldScale() const { return m_parent ? m_parent->WorldScale() * m_scale : m_scale; }

void Object::SetLocalPosition(Vec3 position) {
  if (m_placement) {
    m_placement->SetLocalPosition(position);
  } else {
    m_position = position;
  }
  PlacementChanged();
}

void Object::SetPosition(Vec3 position) { SetLocalPosition(m_parent ? m_parent->PointToLocal(position) : position); }

void Object::SetLocalScale(Vec3 scale) {
  m_scale = scale;
  PlacementChanged();
}

void Object::SetLocalRotation(Quat rotation) {
  m_rotation = rotation;
  m_eulerKnown = false;
  PlacementChanged();
}

// For a unit quaternion the conjugate is the inverse, so the parent's rotation times the stored
// one gives the wanted world rotation.
void Object::SetRotation(Quat rotation) { SetLocalRotation(glm::conjugate(ParentRotation()) * rotation); }

// Keeps the angles as given, brought into 0 to 360, because the rotation alone would return
// others: x = 100 reads back as (80, 180, 180). They are stored after SetLocalRotation, which
// clears m_eulerKnown.
void Object::SetLocalEuler(Vec3 degrees) {
  SetLocalRotation(FromEuler(degrees));
  m_euler = glm::mod(degrees, Vec3(360));
  m_eulerKnown = true;
}

void Object::SetEuler(Vec3 degrees) {
  // Below an unturned parent, world and local angles are the same, so the given ones can be kept
  // for reading back.
  if (ParentRotation() == Quat(1, 0, 0, 0)) {
    SetLocalEuler(degrees);
  } else {
    SetRotation(FromEuler(degrees));
  }
}

Vec3 Object::LocalEuler() const { return m_eulerKnown ? m_euler : ToEuler(m_rotation); }
Vec3 Object::Euler() const { return ParentRotation() == Quat(1, 0, 0, 0) ? LocalEuler() : ToEuler(Rotation()); }

Vec3 Object::PointToWorld(Vec3 point) const { return Vec3(WorldMatrix() * Vec4(point, 1)); }
Vec3 Object::PointToLocal(Vec3 point) const { return Vec3(glm::inverse(WorldMatrix()) * Vec4(point, 1)); }
// Turned but not scaled, unlike PointToLocal, so a direction keeps its length.
Vec3 Object::DirectionToLocal(Vec3 direction) const { return glm::conjugate(Rotation()) * direction; }

// --- making, copying, destroying

Object& CreateObject(std::string name, Ref<Object> parent) {
  auto object = std::make_unique<Object>(std::move(name));
  Object& made = *object;
  // Attached while the object is still outside every scene, so the rectangle is there before any
  // hook runs.
  if (parent && parent->GetRect()) made.Add("Rect");
  World::Adopt(std::move(object), parent.Get());
  return made;
}

// Makes the whole tree first, so that references find their new targets, then carries over the fields.
class Copier {
 public:
  static std::unique_ptr<Object> Copy(const Object& source) {
    static std::uint32_t stamp = 0;
    // A new number for each copy makes the copied pointers left by earlier runs count as void. The
    // first is 1, since 0 means never copied.
    ++stamp;
    std::unique_ptr<Object> copy = CopyTree(source, stamp);
    CopyFields(source, *copy, stamp);
    return copy;
  }

 private:
  static std::unique_ptr<Object> CopyTree(const Object& source, std::uint32_t stamp) {
    auto copy = std::make_unique<Object>(source.name);
    source.copied = copy.get();
    source.copyStamp = stamp;
    copy->tag = source.tag;
    copy->layer = source.layer;
    copy->uses = source.uses;
    copy->m_active = source.m_active;
    copy->m_position = source.m_position;
    copy->m_scale = source.m_scale;
    copy->m_euler = source.m_euler;
    copy->m_eulerKnown = source.m_eulerKnown;
    copy->m_rotation = source.m_rotation;
    copy->m_components.reserve(source.m_components.size());
    for (const auto& component : source.m_components) {
      // The copy is in no scene, so Attach runs no hook. Components and children are added in the
      // source's order, because CopyFields pairs them by index.
      Component& made = copy->Attach(component->m_class->make(), *component->m_class);
      made.m_enabled = component->m_enabled;
      component->copied = &made;
      component->copyStamp = stamp;
    }
    copy->m_children.reserve(source.m_children.size());
    for (const auto& child : source.m_children) {
      copy->m_children.push_back(CopyTree(*child, stamp));
      copy->m_children.back()->m_parent = copy.get();
    }
    return copy;
  }

  static void CopyFields(const Object& source, Object& copy, std::uint32_t stamp) {
    for (std::size_t i = 0; i < source.m_components.size(); ++i) {
      const Component& from = *source.m_components[i];
      Component& to = *copy.m_components[i];
      // Both components come from the same class record, so one offset fits both. The stamp lets a
      // reference be redirected by Ref::In when its target was copied in this run.
      for (const Field& field : Fields::Of(from).All()) {
        field.kind->copy(reinterpret_cast<std::byte*>(&to) + field.offset,
                         reinterpret_cast<const std::byte*>(&from) + field.offset, stamp);
      }
    }
    for (std::size_t i = 0; i < source.m_children.size(); ++i) {
      CopyFields(*source.m_children[i], *copy.m_children[i], stamp);
    }
  }
};

Object& Copy(const Object& source, Ref<Object> parent) {
  std::unique_ptr<Object> copy = Copier::Copy(source);
  Object& made = *copy;
  World::Adopt(std::move(copy), parent.Get());
  return made;
}

Object& Copy(const Object& source, Vec3 position, Quat rotation, Ref<Object> parent) {
  std::unique_ptr<Object> copy = Copier::Copy(source);
  Object& made = *copy;
  // Placed before it wakes: hooks see where the object is.
  if (Object* above = parent.Get()) {
    // Converted by hand, because the copy has no parent until Adopt and SetPosition would take the
    // point as local.
    made.SetLocalPosition(above->PointToLocal(position));
    made.SetLocalRotation(glm::conjugate(above->Rotation()) * rotation);
  } else {
    made.SetLocalPosition(position);
    made.SetLocalRotation(rotation);
  }
  World::Adopt(std::move(copy), parent.Get());
  return made;
}

void Destroy(Object& object, float afterSeconds) {
  if (afterSeconds > 0) {
    World::Get().MarkLater(object, afterSeconds);
  } else {
    World::Get().Mark(object);
  }
}

void Destroy(Component& component) { World::Get().Mark(component); }

// Switched off first: a child of a hidden list must not wake at the top level only to be destroyed there.
void DestroyChildren(Object& object, const Object* spared) {
  // The index moves only past the spared child, since SetParent takes the others out of the list.
  // With A, S, B and S spared, A goes at 0, S is passed, and B goes at 1.
  for (int i = 0; i < object.ChildCount();) {
    Object& child = *object.Child(i);
    if (&child == spared) {
      ++i;
      continue;
    }
    child.SetActive(false);
    child.SetParent(nullptr, Keep::Local);
    Destroy(child);
  }
}

void DestroyNow(Object& object) {
  World::Get().Mark(object);
  World::Get().Destruction();
}

void KeepAcrossScenes(Object& object) { World::Get().Keep(object); }

std::vector<Object*> TopLevelObjects() {
  std::vector<Object*> objects;
  for (const auto& scene : World::Get().Scenes()) {
    for (const auto& object : scene->objects) objects.push_back(object.get());
  }
  return objects;
}

// Depth first, parents before children. An inactive object ends its branch, as nothing below it
// can be active. A visitor that returns true ends the whole walk.
template <class Visit>
static bool VisitActive(Object& object, Visit&& visit) {
  if (!object.ActiveInScene()) return false;
  if (visit(object)) return true;
  for (int i = 0; i < object.ChildCount(); ++i) {
    if (VisitActive(*object.Child(i), visit)) return true;
  }
  return false;
}

Object* FindByName(std::string_view name) {
  Object* found = nullptr;
  for (Object* object : TopLevelObjects()) {
    // The assignment inside the condition yields a non-null pointer, so the first match both
    // records itself and stops the search.
    if (VisitActive(*object, [&](Object& each) { return each.name == name && (found = &each); })) break;
  }
  return found;
}

std::vector<Object*> FindByTag(std::string_view tag) {
  std::vector<Object*> found;
  for (Object* object : TopLevelObjects()) {
    VisitActive(*object, [&](Object& each) {
      if (each.tag == tag) found.push_back(&each);
      return false;
    });
  }
  return found;
}

}  // namespace engine
