#pragma once
// "1st", "22nd" and "113th" in the player's language.

#include <string>
#include <string_view>

namespace Kalvon::ZarnVorda::NumberUtils {

inline constexpr char kOrdinalKeyPrefix[] = "InGame/inGame_";

std::string NumberToOrdinalPosition(int number);  // a negative one stays plain
std::string GetOrdinalTranslation(int number, std::string_view ordinal);

}  // namespace Kalvon::ZarnVorda::NumberUtils
