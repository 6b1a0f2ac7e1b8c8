#pragma once
// Names of enumerators and types, taken from the compiler: no tables to keep.

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace base {

// The values of an enumeration that are known by name. One with larger or negative values lists its own.
template <class E>
inline constexpr auto NamedValues = std::make_integer_sequence<int, 256>();

namespace detail {

// All names come out of one text, which costs the compiler far less than a text for each:
// "... [with auto ...Values = {ns::Color::Red, ns::Color::Green, (ns::Color)2, ...}]"
template <auto... Values>
constexpr const char* ValueTexts() {
  return __PRETTY_FUNCTION__;
}

template <class E, int... I>
constexpr auto EnumeratorNames(std::integer_sequence<int, I...>) {
  std::array<std::string_view, sizeof...(I)> names;
  const char* at = ValueTexts<static_cast<E>(I)...>();
  while (*at != '=') ++at;
  at += 3;
  for (std::string_view& name : names) {
    const char* begin = at;
    bool isNamed = true;
    for (; *at != ',' && *at != ']'; ++at) {
      if (*at == ':') begin = at + 1;
      if (*at == ':' || *at == ')') isNamed = *at == ':';
    }
    if (isNamed) name = {begin, static_cast<std::size_t>(at - begin)};
    at += 2;
  }
  if (!names.back().empty()) names.back().remove_suffix(1);  // the list's closing brace
  return names;
}

template <class E>
inline constexpr auto Names = EnumeratorNames<E>(NamedValues<E>);

template <int... I>
constexpr std::array<int, sizeof...(I)> Listed(std::integer_sequence<int, I...>) {
  return {I...};
}

template <class E>
inline constexpr auto Numbers = Listed(NamedValues<E>);

}  // namespace detail

// The short name of a class or enumeration, without the scopes around it.
template <class T>
constexpr std::string_view TypeName() {
  std::string_view text = __PRETTY_FUNCTION__;
  std::size_t begin = text.find("T = ") + 4;
  text = text.substr(begin, text.find_first_of(";]<", begin) - begin);
  return text.substr(text.rfind(':') + 1);
}

// Empty for a value without a name.
template <class E>
requires std::is_enum_v<E>
constexpr std::string_view NameOf(E value) {
  const auto& numbers = detail::Numbers<E>;
  auto found = std::ranges::find(numbers, static_cast<long long>(value));
  return found == numbers.end() ? std::string_view{}
                                : detail::Names<E>[static_cast<std::size_t>(found - numbers.begin())];
}

template <class E>
requires std::is_enum_v<E>
constexpr std::optional<E> EnumOf(std::string_view name, bool ignoreCase = false) {
  auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; };
  auto same = [&](char a, char b) { return a == b || (ignoreCase && lower(a) == lower(b)); };
  for (std::size_t i = 0; i < detail::Names<E>.size() && !name.empty(); ++i) {
    if (std::ranges::equal(detail::Names<E>[i], name, same)) return static_cast<E>(detail::Numbers<E>[i]);
  }
  return std::nullopt;
}

}  // namespace base
