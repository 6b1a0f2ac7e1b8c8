#pragma once
// A record names its members once; everything that is done to all of them follows from that list (fields.h).
//
//   struct StatModifier {
//     FP value, time;
//     using Fields = FieldList<&StatModifier::value, &StatModifier::time>;
//   };

#include <string_view>

namespace simulation {

template <auto... Members>
struct FieldList {};

namespace detail {

// The compiler's text is "... [with T = ns::Name; ...]" or "... [T = ns::Name]".
constexpr std::string_view LastName(std::string_view text, std::string_view key) {
  text = text.substr(text.find(key) + key.size());
  text = text.substr(0, text.find_first_of(";]"));
  if (text.ends_with(')')) text.remove_suffix(1);
  if (text.ends_with('>')) text = text.substr(0, text.find('<'));
  std::size_t colon = text.rfind(':');
  return colon == text.npos ? text : text.substr(colon + 1);
}

}  // namespace detail

// "Ball" for ns::Ball. The type may be incomplete.
template <class T>
constexpr std::string_view TypeName() {
  return detail::LastName(__PRETTY_FUNCTION__, "T = ");
}

// "hasBall" for &ns::Unit::hasBall.
template <auto Member>
constexpr std::string_view MemberName() {
  return detail::LastName(__PRETTY_FUNCTION__, "Member = ");
}

}  // namespace simulation
