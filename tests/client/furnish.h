#pragma once
// A component whose class has no layout, with a child for each of its references, named like the field.
//
//   Object& screen = Furnish("EventsUI", {{"m_listView", "EventsUIListView"}});  // the classes of abstract fields

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

using FieldClasses = std::map<std::string_view, std::string_view>;  // an empty name leaves the field empty

inline void FurnishFields(Component& component, const FieldClasses& classes) {
  for (const engine::Field& field : engine::Fields::Of(component).All()) {
    const auto chosen = classes.find(field.name);
    const std::string_view type = chosen == classes.end() ? field.kind->type : chosen->second;
    if (!field.kind->bind || type.empty()) continue;
    Object& child = engine::CreateObject(std::string(field.name), component.GetObject());
    if (type == "Button") child.Add<Image>();
    if (type != "Object") FurnishFields(*Ref(child.Add(type)), classes);
    field.kind->bind(field.In(&component), child, false);
  }
}

inline Object& Furnish(std::string_view type, const FieldClasses& classes = {}) {
  Object& root = engine::CreateObject(std::string(type));
  root.SetActive(false);
  root.Add<Rect>();
  FurnishFields(*Ref(root.Add(type)), classes);
  root.SetActive(true);
  return root;
}

// The same in place of the game's own, which holds the single instance.
template <class Singleton>
Object& FurnishInPlaceOf(std::string_view type, const FieldClasses& classes = {}) {
  engine::DestroyNow(Singleton::Instance()->GetObject());
  return Furnish(type, classes);
}

// The component of the first object of that name that is switched on.
template <class T>
T& Furnished(const Object& root, std::string_view field) {
  for (T* part : root.GetAllBelow<T>()) {
    if (part->GetObject().name == field) return *part;
  }
  throw std::runtime_error(fmt::format("{} is not shown", field));
}

inline std::string FurnishedText(const Object& root, std::string_view field) {
  return Furnished<Text>(root, field).text;
}

}  // namespace Kalvon::ZarnVorda
