#pragma once
// What a file can set on a component, and what a copy carries over, listed once per class:
//
//   class CounterUI : public Component {
//     FIELDS(CounterUI, Component, m_label, m_limit, &CounterUI::Reset);
//     ...
//   };

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

class Fields;

// What can be done with the value of a field, whatever its type.
struct FieldKind {
  void (*copy)(void* to, const void* from, std::uint32_t copyStamp);
};

struct Field {
  std::string_view name;
  std::ptrdiff_t offset;  // from the Component, or from the record that lists it
  const FieldKind* kind;
};

// An operation that layouts and clips call by its name.
struct Operation {
  std::string_view name;
  std::function<void(Component&, const std::string& argument)> run;
};

namespace detail {

template <class T>
concept Record = requires(T& record, Fields& fields) {
  record.Describe(fields);
}
&&!std::derived_from<T, Component>;

template <class T>
void CopyField(T& to, const T& from, std::uint32_t copyStamp);

template <class T>
inline constexpr FieldKind kKind{
    [](void* to, const void* from, std::uint32_t copyStamp) {
      CopyField(*static_cast<T*>(to), *static_cast<const T*>(from), copyStamp);
    },
};

}  // namespace detail

class Fields {
 public:
  explicit Fields(const void* owner) : m_owner(static_cast<const std::byte*>(owner)) {}

  // The names as the source writes them, separated by commas, then the things: fields, and operations with no or one
  // argument.
  template <class... T>
  Fields& operator()(std::string_view names, T&&... things) {
    (AddThing(NextName(names), things), ...);
    return *this;
  }

  const std::vector<Field>& All() const { return m_fields; }
  const Field* Find(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;

  static const Fields& Of(const Component& component);
  template <class R>
  static const Fields& OfRecord() {
    static const Fields fields = [] {
      R record{};
      Fields list(&record);
      record.Describe(list);
      return list;
    }();
    return fields;
  }

 private:
  static std::string_view NextName(std::string_view& names);

  template <class T>
  void AddThing(std::string_view name, T& thing) {
    if constexpr (std::is_member_function_pointer_v<T>) {
      AddOperation(name, thing);
    } else {
      m_fields.push_back({name, reinterpret_cast<const std::byte*>(&thing) - m_owner, &detail::kKind<T>});
    }
  }
  template <class C, class R>
  void AddOperation(std::string_view name, R (C::*operation)()) {
    m_operations.push_back(
        {name, [=](Component& component, const std::string&) { (void)(dynamic_cast<C&>(component).*operation)(); }});
  }
  template <class C, class R, class A>
  void AddOperation(std::string_view name, R (C::*operation)(A)) {
    m_operations.push_back({name, [=](Component& component, const std::string& argument) {
                              (void)(dynamic_cast<C&>(component).*
                                     operation)(ArgumentOf<std::remove_cvref_t<A>>(argument));
                            }});
  }
  template <class A>
  static A ArgumentOf(const std::string& text) {
    if constexpr (std::is_same_v<A, bool>) {
      return text == "true";
    } else if constexpr (std::is_arithmetic_v<A>) {
      return static_cast<A>(std::strtod(text.c_str(), nullptr));
    } else {
      return A(text);
    }
  }

  const std::byte* m_owner;
  std::vector<Field> m_fields;
  std::vector<Operation> m_operations;
};

using MakeComponent = const ClassInfo& (*)();
void AddComponentClass(std::string name, MakeComponent info);
const ClassInfo* FindComponentClass(std::string_view name);

// Makes a class known by its name; abstract classes are passed over.
template <class T>
bool AddType(std::string name) {
  if constexpr (std::derived_from<T, Component> && !std::is_abstract_v<T>)
    AddComponentClass(std::move(name), &ClassOf<T>);
  return true;
}

// First line of a class that a file can name: a component, a data asset or a state behaviour.
#define FIELDS(Self, Base, ...)                      \
 public:                                             \
  void Describe(::engine::Fields& fields) override { \
    Base::Describe(fields);                          \
    __VA_OPT__(fields(#__VA_ARGS__, __VA_ARGS__);)   \
  }                                                  \
                                                     \
 private:                                            \
  static inline const bool s_known = ::engine::AddType<Self>(#Self)

// The same for a plain record inside such a class.
#define RECORD(...) \
  void Describe(::engine::Fields& fields) { fields(#__VA_ARGS__, __VA_ARGS__); }

// An operation of a component that a layout names.
struct Call {
  Ref<Object> target;
  std::string operation, argument;
  void Run() const;  // on the first component that has the operation
};

// An event whose first handlers stand in a layout. Clear() leaves those alone.
template <class... A>
class LayoutEvent : public Event<A...> {
 public:
  LayoutEvent() = default;
  LayoutEvent(const LayoutEvent& other) : Event<A...>(), calls(other.calls) {}
  LayoutEvent& operator=(const LayoutEvent& other) {
    calls = other.calls;
    return *this;
  }
  std::vector<Call> calls;
  void Raise(A... arguments) const {
    for (const Call& call : calls) call.Run();
    Event<A...>::Raise(arguments...);
  }
};

// References inside what was copied point into the copy; everything else is assigned as it is.
namespace detail {

template <class T>
struct FieldCopy {
  static void Copy(T& to, const T& from, std::uint32_t copyStamp) {
    if constexpr (Record<T>) {
      for (const Field& field : Fields::OfRecord<T>().All()) {
        field.kind->copy(reinterpret_cast<std::byte*>(&to) + field.offset,
                         reinterpret_cast<const std::byte*>(&from) + field.offset, copyStamp);
      }
    } else {
      to = from;
    }
  }
};
template <class T>
struct FieldCopy<Ref<T>> {
  static void Copy(Ref<T>& to, const Ref<T>& from, std::uint32_t copyStamp) { to = from.In(copyStamp); }
};
template <class T>
struct FieldCopy<std::vector<T>> {
  static void Copy(std::vector<T>& to, const std::vector<T>& from, std::uint32_t copyStamp) {
    to.assign(from.size(), T{});
    for (std::size_t i = 0; i < from.size(); ++i) {
      if constexpr (std::is_same_v<T, bool>) {
        to[i] = from[i];
      } else {
        FieldCopy<T>::Copy(to[i], from[i], copyStamp);
      }
    }
  }
};
template <class K, class T, class L>
struct FieldCopy<std::map<K, T, L>> {
  static void Copy(std::map<K, T, L>& to, const std::map<K, T, L>& from, std::uint32_t copyStamp) {
    to.clear();
    for (const auto& [key, value] : from) FieldCopy<T>::Copy(to[key], value, copyStamp);
  }
};
template <class... A>
struct FieldCopy<LayoutEvent<A...>> {
  static void Copy(LayoutEvent<A...>& to, const LayoutEvent<A...>& from, std::uint32_t copyStamp) {
    to.calls = from.calls;
    for (Call& call : to.calls) call.target = call.target.In(copyStamp);
  }
};

template <class T>
void CopyField(T& to, const T& from, std::uint32_t copyStamp) {
  FieldCopy<T>::Copy(to, from, copyStamp);
}

}  // namespace detail
}  // namespace engine
