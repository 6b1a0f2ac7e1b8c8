#include "platform/engine/core/fields.h"

#include <algorithm>
#include <map>
#include <typeindex>

#include "platform/engine/core/frame.h"

namespace engine {
namespace {

std::map<std::string, MakeComponent, std::less<>>& ComponentClasses() {
  static std::map<std::string, MakeComponent, std::less<>> classes;
  return classes;
}

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
  return text;
}

}  // namespace

// "&Box::Reset" is known as "Reset".
std::string_view Fields::NextName(std::string_view& names) {
  std::size_t comma = names.find(',');
  std::string_view name = Trimmed(names.substr(0, comma));
  names.remove_prefix(comma == names.npos ? names.size() : comma + 1);
  return name.substr(name.rfind(':') + 1);
}

const Field* Fields::Find(std::string_view name) const {
  auto found = std::ranges::find(m_fields, name, &Field::name);
  return found == m_fields.end() ? nullptr : &*found;
}

const Operation* Fields::FindOperation(std::string_view name) const {
  auto found = std::ranges::find(m_operations, name, &Operation::name);
  return found == m_operations.end() ? nullptr : &*found;
}

const Fields& Fields::Of(const Component& component) {
  const ClassInfo& info = component.Class();
  if (!info.fields) {
    auto fields = std::make_shared<Fields>(&component);
    const_cast<Component&>(component).Describe(*fields);
    info.fields = std::move(fields);
  }
  return *info.fields;
}

void AddComponentClass(std::string name, MakeComponent info) { ComponentClasses().emplace(std::move(name), info); }

const ClassInfo* FindComponentClass(std::string_view name) {
  auto found = ComponentClasses().find(name);
  return found == ComponentClasses().end() ? nullptr : &found->second();
}

void Call::Run() const {
  Object* object = target.Get();
  if (!object) {
    Log(LogKind::Error, "The target of the layout's call " + operation + " is gone");
    return;
  }
  for (const auto& component : object->Components()) {
    if (const Operation* found = Fields::Of(*component).FindOperation(operation)) {
      found->run(*component, argument);
      return;
    }
  }
  Log(LogKind::Error, "No component of " + object->name + " has an operation " + operation, object);
}

}  // namespace engine
