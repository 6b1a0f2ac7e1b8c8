#pragma once
// Small operations on texts. Letters are compared and changed in ASCII only, the same in every language.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace base {

std::string_view Trim(std::string_view text);  // without the white space at both ends
inline bool IsBlank(std::string_view text) { return Trim(text).empty(); }

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// For maps whose keys match in any case.
struct LessIgnoringCase {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const;
};

std::uint32_t HashOf(std::string_view text);  // the same in every run

// The parts between the separators, empty ones included.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Replace(std::string_view text, std::string_view part, std::string_view by);

}  // namespace base
