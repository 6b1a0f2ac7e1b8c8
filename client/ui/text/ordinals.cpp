/*
 * Joins a number's digits to a translated suffix: 22 takes "nd", 4 takes "th".
 */
#include "client/ui/text/ordinals.h"

#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda::NumberUtils {

std::string NumberToOrdinalPosition(int number) {
  if (number < 0) return std::to_string(number);
  constexpr std::string_view kSuffixes[] = {"th", "st", "nd", "rd"};
  // 113 % 100 / 10 is 1, so 113 takes "th" although it ends in 3.
  const bool isTeen = number % 100 / 10 == 1;
  return GetOrdinalTranslation(number, kSuffixes[isTeen || number % 10 > 3 ? 0 : number % 10]);
}

std::string GetOrdinalTranslation(int number, std::string_view ordinal) {
  return std::to_string(number) + ZarnLoc::GetTranslationOrDefault(kOrdinalKeyPrefix + std::string(ordinal));
}

}  // namespace Kalvon::ZarnVorda::NumberUtils
