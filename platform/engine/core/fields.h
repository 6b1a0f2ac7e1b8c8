#pragma once
// What a file can set on a component, and what a copy carries over, listed once per class:
//
//   class CounterUI : public Component {                                          in the header
//     DECLARE_FIELDS();
//     ...
//   };
//
//   DEFINE_FIELDS(CounterUI, Component, m_label, m_limit, &CounterUI::Reset);     in the source
//
// A file gives plain values as attributes. Records, lists and maps are child elements named like the field: one with an
// <item> for each entry, or one for each entry. Elements of any class derived from Base fill a field of type
// std::vector<std::shared_ptr<Base>>. A class whose file uses other words than its code lists them by hand:
//
//   void Graph::Describe(Fields& fields) { fields("state, go", m_states, m_transitions); }

#include <array>
#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/enum_names.h"
#include "platform/base/text.h"
#include "platform/engine/core/data_asset.h"
#include "platform/engine/core/object.h"

namespace engine {

class Fields;
struct Call;

// What the text of a field can name besides plain values. The reader of a file provides it,
// and reports what it does not find.
class FieldSource {
 public:
  virtual std::optional<Colour> FindColour(std::string_view text) = 0;
  virtual std::shared_ptr<void> LoadAsset(const AssetType& type, std::string_view address) = 0;
  virtual void CheckAddress(std::string_view address) = 0;

 protected:
  ~FieldSource() = default;
};

// What can be done with the value of a field, whatever its type. Null is what a type does not offer.
struct FieldKind {
  std::string_view type;  // for people; of a reference or an asset that of its target
  void (*copy)(void* to, const void* from, std::uint32_t copyStamp) = nullptr;
  bool (*read)(void* value, std::string_view text, FieldSource& source) = nullptr;  // false: no such value
  bool (*isEmpty)(const void* value) = nullptr;                                     // of a reference or an asset
  bool (*bind)(void* reference, Object& target, bool below) = nullptr;  // to the first component of its type
  const Fields& (*record)() = nullptr;                                  // the fields inside
  const FieldKind* entry = nullptr;                                     // of a list or map
  void (*resize)(void* list, std::size_t count) = nullptr;
  void* (*at)(void* list, std::size_t index) = nullptr;
  void* (*addKey)(void* map, std::string_view key) = nullptr;                    // null: no such key
  bool (*addPart)(void* list, const std::shared_ptr<Authored>& part) = nullptr;  // a list of elements of any class
  std::vector<Call>& (*calls)(void* event) = nullptr;
};

struct Field {
  std::string_view name;
  std::ptrdiff_t offset;  // from the Component, the Authored or the record that lists it
  const FieldKind* kind;
  bool isNeeded;  // a reference that no file binds is a fault
  void* In(void* owner) const { return static_cast<std::byte*>(owner) + offset; }
  const void* In(const void* owner) const { return static_cast<const std::byte*>(owner) + offset; }
};

// An operation that layouts and clips call by its name.
struct Operation {
  std::string_view name;
  std::function<void(Component&, const std::string& argument)> run;
  bool (*takes)(std::string_view argument);
};

// Values as files write them. A type of your own becomes readable by a function of this name beside it.
bool FromText(std::string_view text, bool& value);
bool FromText(std::string_view text, std::string& value);
bool FromText(std::string_view text, double& value);
bool FromText(std::string_view text, long long& value);
bool FromText(std::string_view text, Vec2& value);  // a single number fills all parts
bool FromText(std::string_view text, Vec3& value);
bool FromText(std::string_view text, Vec4& value);
bool FromText(std::string_view text, Curve& value);  // time:value or time:value:in:out, separated by blanks
std::optional<std::vector<float>> ReadNumbers(std::string_view text);

namespace detail {

template <class T>
concept Record = requires(T& record, Fields& fields) {
  record.Describe(fields);
}
&&!std::derived_from<T, Component>;

template <class T>
void CopyField(T& to, const T& from, std::uint32_t copyStamp);
template <class T>
constexpr FieldKind MakeKind();
template <class T>
inline constexpr FieldKind kKind = MakeKind<T>();

}  // namespace detail

bool IsOfTheEngine(const std::type_info& type);

class Fields {
 public:
  explicit Fields(const void* owner) : m_owner(static_cast<const std::byte*>(owner)) {}

  // The names as the source writes them, separated by commas, then the things: fields,
  // and operations with no or one argument.
  template <class... T>
  Fields& operator()(std::string_view names, T&&... things) {
    (AddThing(NextName(names), things), ...);
    return *this;
  }

  // What a class of the game lists, it relies on. The engine's classes merely offer, unless a name begins with "m_".
  Fields& OfClass(const std::type_info& type) {
    m_areNeeded = !IsOfTheEngine(type);
    return *this;
  }

  const std::vector<Field>& All() const { return m_fields; }
  const Field* Find(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;

  static const Fields& Of(const Component& component);
  static const Fields& Of(const Authored& authored);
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
  void AddField(std::string_view name, const void* value, const FieldKind& kind);

  template <class T>
  void AddThing(std::string_view name, T& thing) {
    if constexpr (std::is_member_function_pointer_v<T>) {
      AddOperation(name, thing);
    } else {
      AddField(name, &thing, detail::kKind<T>);
    }
  }
  template <class C, class R>
  void AddOperation(std::string_view name, R (C::*operation)()) {
    m_operations.push_back(
        {name, [=](Component& component, const std::string&) { (void)(dynamic_cast<C&>(component).*operation)(); },
         [](std::string_view argument) { return argument.empty(); }});
  }
  template <class C, class R, class A>
  void AddOperation(std::string_view name, R (C::*operation)(A)) {
    m_operations.push_back({name,
                            [=](Component& component, const std::string& argument) {
                              (void)(dynamic_cast<C&>(component).*
                                     operation)(ArgumentOf<std::remove_cvref_t<A>>(argument));
                            },
                            &IsArgument<std::remove_cvref_t<A>>});
  }
  template <class A>
  static bool IsArgument(std::string_view text) {
    if constexpr (std::is_arithmetic_v<A>) {
      std::conditional_t<std::is_same_v<A, bool>, bool, double> value{};
      return FromText(text, value);
    }
    return true;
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
  bool m_areNeeded = false;
};

using MakeComponent = const ClassInfo& (*)();
void AddComponentClass(std::string name, MakeComponent info);
const ClassInfo* FindComponentClass(std::string_view name);

using MakeAuthored = std::shared_ptr<Authored> (*)();
void AddAuthoredClass(std::string name, MakeAuthored make);
std::shared_ptr<Authored> MakeAuthoredNamed(std::string_view name);  // null when no such class is known

// Makes a class known by its name; abstract classes are passed over.
template <class T>
bool AddType(std::string name) {
  if constexpr (std::is_abstract_v<T>) {
  } else if constexpr (std::derived_from<T, Component>) {
    AddComponentClass(std::move(name), &ClassOf<T>);
  } else {
    AddAuthoredClass(std::move(name), []() -> std::shared_ptr<Authored> { return std::make_shared<T>(); });
  }
  return true;
}

// First line of a class that a file can name: a component, a data asset or a state behaviour. Its source file lists
// the fields, so that those who include the header compile none of this.
#define DECLARE_FIELDS()                            \
 public:                                            \
  void Describe(::engine::Fields& fields) override; \
                                                    \
 private:                                           \
  static const bool s_known

#define DEFINE_FIELDS(Self, Base, ...)                                   \
  void Self::Describe(::engine::Fields& fields) {                        \
    Base::Describe(fields);                                              \
    __VA_OPT__(fields.OfClass(typeid(Self))(#__VA_ARGS__, __VA_ARGS__);) \
  }                                                                      \
  const bool Self::s_known = ::engine::AddType<Self>(#Self)

// Both in one, for a class that has no header.
#define FIELDS(Self, Base, ...)                                          \
 public:                                                                 \
  void Describe(::engine::Fields& fields) override {                     \
    Base::Describe(fields);                                              \
    __VA_OPT__(fields.OfClass(typeid(Self))(#__VA_ARGS__, __VA_ARGS__);) \
  }                                                                      \
                                                                         \
 private:                                                                \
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
        field.kind->copy(field.In(&to), field.In(&from), copyStamp);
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

template <class T, template <class...> class Of>
inline constexpr bool kIs = false;
template <template <class...> class Of, class... A>
inline constexpr bool kIs<Of<A...>, Of> = true;
template <class T>
inline constexpr std::size_t kArraySize = 0;
template <class T, std::size_t N>
inline constexpr std::size_t kArraySize<std::array<T, N>> = N;

// Plain values, which need nothing but their text.
template <class T>
bool ReadPlain(std::string_view text, T& value) {
  if constexpr (std::is_enum_v<T>) {  // flags are joined by "|"
    auto bits = static_cast<long long>(0);
    for (std::string_view name : base::Split(text, '|')) {
      auto found = base::EnumOf<T>(base::Trim(name));
      if (!found) return false;
      bits |= static_cast<long long>(*found);
    }
    value = static_cast<T>(bits);
    return true;
  } else if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
    std::conditional_t<std::is_integral_v<T>, long long, double> number{};
    if (!FromText(text, number)) return false;
    value = static_cast<T>(number);
    return static_cast<decltype(number)>(value) == number || std::is_floating_point_v<T>;
  } else if constexpr (requires {
                         { FromText(text, value) } -> std::same_as<bool>;
                       }) {
    return FromText(text, value);
  } else {
    return false;
  }
}

template <class T>
bool ReadValue(std::string_view text, T& value, FieldSource& source) {
  if constexpr (std::is_same_v<T, Colour>) {
    auto colour = source.FindColour(text);
    if (colour) value = *colour;
    return colour.has_value();
  } else if constexpr (kIs<T, ContentRef>) {
    value.address = text;
    source.CheckAddress(text);
    return true;
  } else if constexpr (kIs<T, std::optional>) {
    return ReadValue(text, value.emplace(), source);
  } else if constexpr (kArraySize<T> > 0) {
    auto parts = base::Split(text, ';');
    if (parts.size() != kArraySize<T>) return false;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if (!ReadValue(base::Trim(parts[i]), value[i], source)) return false;
    }
    return true;
  } else if constexpr (kIs<T, std::shared_ptr>) {
    using Loaded = typename T::element_type;
    value = std::static_pointer_cast<Loaded>(source.LoadAsset(AssetTypeOf<Loaded>(), text));
    return true;
  } else {
    return ReadPlain(text, value);
  }
}

template <class T>
constexpr FieldKind MakeKind() {
  FieldKind kind;
  kind.type = base::TypeName<T>();
  kind.copy = [](void* to, const void* from, std::uint32_t copyStamp) {
    CopyField(*static_cast<T*>(to), *static_cast<const T*>(from), copyStamp);
  };
  if constexpr (kIs<T, Ref>) {
    kind.type = base::TypeName<std::remove_pointer_t<decltype(std::declval<T>().Get())>>();
    kind.isEmpty = [](const void* value) { return !*static_cast<const T*>(value); };
    kind.bind = [](void* reference, Object& target, bool below) {
      using Target = std::remove_pointer_t<decltype(std::declval<T>().Get())>;
      Target* found = nullptr;
      if constexpr (std::is_same_v<Target, Object>) {
        found = &target;
      } else {
        found = below ? target.GetBelow<Target>(true) : target.Get<Target>();
      }
      if (found) *static_cast<T*>(reference) = *found;
      return found != nullptr;
    };
  } else if constexpr (kIs<T, std::vector> && !std::is_same_v<T, std::vector<bool>>) {
    using Entry = typename T::value_type;
    if constexpr (kIs<Entry, std::shared_ptr>) {
      using Part = typename Entry::element_type;
      if constexpr (std::derived_from<Part, Authored> && !std::derived_from<Part, DataAsset>) {
        kind.addPart = [](void* list, const std::shared_ptr<Authored>& part) {
          auto fitting = std::dynamic_pointer_cast<Part>(part);
          if (fitting) static_cast<T*>(list)->push_back(fitting);
          return fitting != nullptr;
        };
        return kind;
      }
    }
    kind.entry = &kKind<Entry>;
    kind.resize = [](void* list, std::size_t count) { static_cast<T*>(list)->resize(count); };
    kind.at = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
  } else if constexpr (kIs<T, std::map>) {
    kind.entry = &kKind<typename T::mapped_type>;
    kind.addKey = [](void* map, std::string_view text) -> void* {
      typename T::key_type key{};
      return ReadPlain(text, key) ? &(*static_cast<T*>(map))[key] : nullptr;
    };
  } else if constexpr (Record<T>) {
    kind.record = []() -> const Fields& { return Fields::OfRecord<T>(); };
  } else if constexpr (requires(T & event) {
                         { event.calls } -> std::same_as<std::vector<Call>&>;
                       }) {
    kind.calls = [](void* event) -> std::vector<Call>& { return static_cast<T*>(event)->calls; };
  } else {
    kind.read = [](void* value, std::string_view text, FieldSource& source) {
      return ReadValue(text, *static_cast<T*>(value), source);
    };
    if constexpr (kIs<T, std::shared_ptr>) {
      kind.type = base::TypeName<typename T::element_type>();
      kind.isEmpty = [](const void* value) { return !*static_cast<const T*>(value); };
    }
  }
  return kind;
}

}  // namespace detail

// The same fields, fresh run-time state.
template <class T>
Asset<T> CopyAsset(const T& asset) {
  constexpr std::uint32_t kNothingCopied = ~0u;
  auto copy = std::make_shared<T>();
  copy->name = asset.name;
  Authored& to = *copy;
  const Authored& from = asset;
  for (const Field& field : Fields::Of(to).All()) field.kind->copy(field.In(&to), field.In(&from), kNothingCopied);
  return copy;
}

}  // namespace engine
