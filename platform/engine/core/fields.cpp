/*
 * Turns the words of files into values and class names into objects, and keeps the lists of fields
 * and operations that do the rest. Classes register themselves by name; when an instance is first
 * asked for its fields, its Describe fills a Fields list, which is then kept for the whole class.
 * Copying, reading and Call::Run go through these lists. The FromText functions return false for
 * text they cannot use, and leave reporting to their caller.
 */
#include "platform/engine/core/fields.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <typeindex>

#include "platform/engine/core/frame.h"

namespace engine {
namespace {

// The map lives inside the function because classes register from static initialisers in other
// source files, whose order is not fixed. The first caller builds it.
std::map<std::string, MakeComponent, std::less<>>& ComponentClasses() {
  static std::map<std::string, MakeComponent, std::less<>> classes;
  return classes;
}

std::map<std::string, MakeAuthored, std::less<>>& AuthoredClasses() {
  static std::map<std::string, MakeAuthored, std::less<>> classes;
  return classes;
}

template <class V>
bool ReadVector(std::string_view text, V& value) {
  auto numbers = ReadNumbers(text);
  if (!numbers) return false;
  if (numbers->size() == 1) {
    // One number fills every part: "2" read into a Vec3 gives 2, 2, 2.
    value = V((*numbers)[0]);
    return true;
  }
  if (numbers->size() != static_cast<std::size_t>(V::length())) return false;
  for (int i = 0; i < V::length(); ++i) value[i] = (*numbers)[static_cast<std::size_t>(i)];
  return true;
}

template <class T>
bool ReadNumber(std::string_view text, T& value) {
  text = base::Trim(text);
  // std::from_chars takes a minus sign but no plus sign.
  if (text.starts_with('+')) text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must use up the whole text, so "12px" is refused rather than read as 12.
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

// --- values as texts

bool FromText(std::string_view text, bool& value) {
  value = text == "true";
  return value || text == "false";
}

bool FromText(std::string_view text, std::string& value) {
  value = text;
  return true;
}

bool FromText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, long long& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, Vec2& value) { return ReadVector(text, value); }
bool FromText(std::string_view text, Vec3& value) { return ReadVector(text, value); }
bool FromText(std::string_view text, Vec4& value) { return ReadVector(text, value); }

std::optional<std::vector<float>> ReadNumbers(std::string_view text) {
  std::vector<float> numbers;
  for (std::string_view part : base::Split(text, ' ')) {
    if (base::IsBlank(part)) continue;
    if (!ReadNumber(part, numbers.emplace_back())) return std::nullopt;
  }
  if (numbers.empty()) return std::nullopt;
  return numbers;
}

// Without tangents the line between two keys is straight.
bool FromText(std::string_view text, Curve& value) {
  Curve curve;
  std::vector<bool> straight;
  for (std::string_view part : base::Split(text, ' ')) {
    if (base::IsBlank(part)) continue;
    auto numbers = base::Split(base::Trim(part), ':');
    Curve::Key& key = curve.keys.emplace_back();
    straight.push_back(numbers.size() == 2);
    if (numbers.size() != 2 && numbers.size() != 4) return false;
    float* parts[] = {&key.time, &key.value, &key.in, &key.out};
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      if (!ReadNumber(numbers[i], *parts[i])) return false;
    }
  }
  // Fills in the tangents of keys written without them. In "0:0 2:1 3:5:0:0" the first slope is
  // 0.5 and the second 4, so the middle key gets in 0.5 and out 4, while the last keeps its
  // written 0.
  for (std::size_t i = 0; i + 1 < curve.keys.size(); ++i) {
    Curve::Key &left = curve.keys[i], &right = curve.keys[i + 1];
    // Times must rise from key to key; two equal times would also divide by zero below.
    if (right.time <= left.time) return false;
    float slope = (right.value - left.value) / (right.time - left.time);
    if (straight[i]) left.out = slope;
    if (straight[i + 1]) right.in = slope;
  }
  value = std::move(curve);
  return !value.keys.empty();
}

// --- fields and classes

void Fields::AddField(std::string_view name, const void* value, const FieldKind& kind) {
  m_fields.push_back(
      {name, static_cast<const std::byte*>(value) - m_owner, &kind, m_areNeeded || name.starts_with("m_")});
}

// "&Box::Reset" is known as "Reset".
std::string_view Fields::NextName(std::string_view& names) {
  std::size_t comma = names.find(',');
  std::string_view name = base::Trim(names.substr(0, comma));
  names.remove_prefix(comma == names.npos ? names.size() : comma + 1);
  // Without a colon rfind gives npos, and npos + 1 wraps to 0, so a plain name stays whole.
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

// The first instance asked describes its class, and ClassInfo keeps the result. Describe must
// therefore list the same things whatever state the instance is in.
const Fields& Fields::Of(const Component& component) {
  const ClassInfo& info = component.Class();
  if (!info.fields) {
    auto fields = std::make_shared<Fields>(&component);
    const_cast<Component&>(component).Describe(*fields);
    info.fields = std::move(fields);
  }
  return *info.fields;
}

const Fields& Fields::Of(const Authored& authored) {
  static std::map<std::type_index, Fields> all;
  auto found = all.find(typeid(authored));
  if (found == all.end()) {
    Fields fields(&authored);
    const_cast<Authored&>(authored).Describe(fields);
    // Entries of a std::map stay where they are when others are added, so references handed out
    // earlier remain valid.
    found = all.emplace(typeid(authored), std::move(fields)).first;
  }
  return found->second;
}

// Relies on the Itanium ABI, used by GCC and Clang, where the type name of a class inside
// namespace engine starts this way.
bool IsOfTheEngine(const std::type_info& type) { return std::string_view(type.name()).starts_with("N6engine"); }

// With emplace the first class registered under a name stays, and a later one of that name is
// ignored.
void AddComponentClass(std::string name, MakeComponent info) { ComponentClasses().emplace(std::move(name), info); }

const ClassInfo* FindComponentClass(std::string_view name) {
  auto found = ComponentClasses().find(name);
  return found == ComponentClasses().end() ? nullptr : &found->second();
}

void AddAuthoredClass(std::string name, MakeAuthored make) { AuthoredClasses().emplace(std::move(name), make); }

std::shared_ptr<Authored> MakeAuthoredNamed(std::string_view name) {
  auto found = AuthoredClasses().find(name);
  return found == AuthoredClasses().end() ? nullptr : found->second();
}

void Call::Run() const {
  Object* object = target.Get();
  if (!object) {
    Log(LogKind::Error, "The target of the layout's call " + operation + " is gone");
    return;
  }
  // Handled before the components are searched, so a component's own operation of this name is not
  // reached from here. Any argument but "true" switches the object off.
  if (operation == "SetActive") return object->SetActive(argument == "true");
  for (const auto& component : object->Components()) {
    if (const Operation* found = Fields::Of(*component).FindOperation(operation)) {
      found->run(*component, argument);
      return;
    }
  }
  Log(LogKind::Error, "No component of " + object->name + " has an operation " + operation, object);
}

}  // namespace engine
