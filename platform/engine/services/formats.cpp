/*
 * Turns numbers, times and message patterns into text for the player. Format fills the numbered
 * places of a pattern and sends numeric ones through FormatNumber; FormatTime follows the language
 * for its named patterns and otherwise spells a pattern out letter by letter. Digits are written
 * without regard to the locale, and the separators of CurrentLocale are put in afterwards.
 */
#include <fmt/format.h>
#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>

#include <charconv>
#include <chrono>
#include <cmath>

#include "platform/engine/services/current_locale.h"
#include "platform/engine/services/localization.h"

namespace engine {
namespace {

std::string Utf8(const icu::UnicodeString& text) {
  std::string utf8;
  text.toUTF8String(utf8);
  return utf8;
}

std::string Symbol(icu::DecimalFormatSymbols::ENumberFormatSymbol symbol) {
  UErrorCode status = U_ZERO_ERROR;
  return Utf8(icu::DecimalFormatSymbols(CurrentLocale(), status).getSymbol(symbol));
}

std::string Grouped(double value) {
  std::string separator = Symbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol);
  if (separator == "\u202f") separator = "\u00a0";  // the narrow blank is missing in many fonts
  // The sign is kept out so that only digits are counted: 1234567 gets separators before its 2 and
  // its 5. The sign is taken from the rounded value, so -0.4 becomes "0" and not "-0".
  std::string digits = fmt::format("{:.0f}", std::abs(std::round(value))), grouped;
  for (std::size_t i = 0; i < digits.size(); ++i) {
    if (i > 0 && (digits.size() - i) % 3 == 0) grouped += separator;
    grouped += digits[i];
  }
  return (std::round(value) < 0 ? "-" : "") + grouped;
}

std::string InLanguage(std::int64_t localMilliseconds, const char* skeleton) {
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::DateFormat> format(
      icu::DateFormat::createInstanceForSkeleton(skeleton, CurrentLocale(), status));
  if (U_FAILURE(status)) return {};
  // The milliseconds are local time already, and any other zone would shift them again. The format
  // takes ownership of the zone, hence the clone of the shared one.
  format->adoptTimeZone(icu::TimeZone::getGMT()->clone());
  icu::UnicodeString text;
  format->format(static_cast<UDate>(localMilliseconds), text);
  return Utf8(text.findAndReplace(icu::UnicodeString(u'\u202f'), icu::UnicodeString(u' ')));
}

}  // namespace

std::string FormatNumber(double value, std::string_view pattern) {
  if (!std::isfinite(value)) return fmt::format("{}", value);
  if (pattern == "n0") return Grouped(value);
  if (pattern.empty()) {
    // Fixed notation without an exponent, with as many digits as are needed to read the same value
    // back. The largest double has 309 digits and the smallest stay below 350 characters, so the
    // buffer holds them all.
    char buffer[400];
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr);
  }
  std::size_t point = std::min(pattern.find('.'), pattern.size());
  std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
  double scale = std::pow(10.0, static_cast<double>(decimals.size()));
  // Halves go away from zero: 0.125 with two decimals becomes 0.13, where formatting alone would
  // give 0.12.
  double rounded = std::round(std::abs(value) * scale) / scale;
  std::string text = fmt::format("{:.{}f}", rounded, decimals.size());
  // A '#' drops its digit when that is a zero, from the right, up to the first '0' in the pattern:
  // 2.5 in "0.0#" goes from "2.50" to "2.5".
  while (text.size() > point + 1 && !decimals.empty() && decimals.back() == '#' && text.back() == '0') {
    text.pop_back();
    decimals.remove_suffix(1);
  }
  if (text.back() == '.') text.pop_back();
  std::size_t whole = std::min(text.find('.'), text.size());
  // Comes after the trimming, which looks for a plain point; the symbol may be longer than one
  // byte.
  if (whole < text.size()) text.replace(whole, 1, Symbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
  // Fills up to the places before the point, so 7 in "000" becomes "007".
  if (whole < point) text.insert(0, point - whole, '0');
  // A value that rounds to zero loses its minus: -0.004 in "0.00" is "0.00".
  return (value < 0 && rounded != 0 ? "-" : "") + text;
}

std::string FormatTime(std::int64_t localMilliseconds, std::string_view pattern) {
  if (pattern == "date") return InLanguage(localMilliseconds, "yMd");
  if (pattern == "time") return InLanguage(localMilliseconds, "jm");
  if (pattern == "longtime") return InLanguage(localMilliseconds, "jms");
  using namespace std::chrono;
  sys_time<milliseconds> time{milliseconds(localMilliseconds)};
  // Rounds down also before 1970, so the clock is never negative: -1 ms is 23:59:59.999 on the
  // last day of 1969.
  year_month_day date(floor<days>(time));
  hh_mm_ss clock(time - floor<days>(time));
  const std::map<char, long long> parts{
      {'y', static_cast<int>(date.year())},     {'M', static_cast<unsigned>(date.month())},
      {'d', static_cast<unsigned>(date.day())}, {'H', clock.hours().count()},
      {'m', clock.minutes().count()},           {'s', clock.seconds().count()},
      {'f', clock.subseconds().count() * 10}};
  std::string text;
  while (!pattern.empty()) {
    // Takes a run of one letter at a time. Its length is the least width, so March is "3" for M
    // and "03" for MM; characters without a meaning are copied.
    std::size_t count = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
    auto part = parts.find(pattern[0]);
    text += part == parts.end() ? std::string(pattern.substr(0, count)) : fmt::format("{:0{}}", part->second, count);
    pattern.remove_prefix(count);
  }
  return text;
}

std::string Format(std::string_view pattern, const std::vector<std::string>& arguments) {
  std::string text;
  while (!pattern.empty()) {
    std::size_t open = std::min(pattern.find('{'), pattern.size());
    text += pattern.substr(0, open);
    pattern.remove_prefix(open);
    std::size_t close = pattern.find('}');
    std::size_t index = 0;
    const char* end = pattern.data() + std::min(close, pattern.size());
    auto [after, error] = pattern.empty() ? std::from_chars_result{end, std::errc::invalid_argument}
                                          : std::from_chars(pattern.data() + 1, end, index);
    bool isPlace =
        close != pattern.npos && error == std::errc{} && index < arguments.size() && (after == end || *after == ':');
    // A brace that opens no valid place, for want of a number, an argument or a closing brace, is
    // copied as it stands, and the search goes on right behind it.
    if (!isPlace) {
      text += pattern.substr(0, 1);
      pattern.remove_prefix(std::min<std::size_t>(1, pattern.size()));
      continue;
    }
    const std::string& argument = arguments[index];
    double number = 0;
    // On failure the number stays 0, so a text argument is left out by a wording such as {0: days}
    // and put in unchanged by a number format.
    bool isNumber = std::from_chars(argument.data(), argument.data() + argument.size(), number).ec == std::errc{};
    std::string_view format(after == end ? end : after + 1, end);
    if (!format.empty() && format.find_first_of("0#") == format.npos) {  // {0: days }, which is left out for none
      if (number != 0) text.append(argument).append(format);
    } else {
      text += format.empty() || !isNumber ? argument : FormatNumber(number, format);
    }
    // Goes on behind the place, so braces inside an argument are not read as places.
    pattern.remove_prefix(close + 1);
  }
  return text;
}

}  // namespace engine
