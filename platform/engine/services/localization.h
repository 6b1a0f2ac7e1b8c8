#pragma once
// Texts in the player's language, and numbers and times written in its way.
//
// The game's texts stand in the files of languages/CODE/ and are there from the start, English beneath the chosen
// language; sources that are added later win over them.

#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/fields.h"

namespace engine {

// <LanguageSource code="en" language="English"> <term key="Common/ok">OK</term> … </LanguageSource>
// A text that depends on a count has the terms "key#one", "key#few", "key#many" and "key#other".
class LanguageSource : public DataAsset {
 public:
  void Describe(Fields& fields) override { fields("code, language, term", code, language, terms); }

  std::string code, language;
  std::map<std::string, std::string, std::less<>> terms;

 private:
  static const bool s_known;
};

struct Localization {
  static std::string Code();
  static std::string Language();
  static bool SetCode(std::string_view code);  // false, and no notice, when it is current already or not enabled
  static std::vector<std::string> Codes(bool withRegions = true);
  static std::vector<std::string> Names();  // in the order of the codes
  static std::string DeviceCode();

  // A term is "category/term" or a bare word. Nothing when English lacks it too. A text with plural forms has
  // to go through Fill.
  static std::optional<std::string> Find(std::string_view term);

  // As a label shows it: without parameters, and the term itself, with a warning, when there is no translation.
  static std::string Show(const std::string& term);

  // Replaces {[NAME]} by the parameter, translated when that is a term itself. "PLURAL" chooses the form of the text.
  static std::string Fill(std::string text, const std::map<std::string, std::string>& parameters);

  static void AddSource(Asset<LanguageSource> source);
  static void RenewLabels();  // rewrites every Text that shows its term
  static Event<>& Changed();

  static int Compare(std::string_view a, std::string_view b);  // for people: without regard to case and accents
  static std::string LowerCase(std::string_view text);         // of the current language
};

// Replaces {0}, {1} and {0:00} by the arguments; every other brace stays.
std::string Format(std::string_view pattern, const std::vector<std::string>& arguments);

// "0", "00" whole with at least so many digits; "0.00" fixed, "0.##" at most so many decimals; "n0" with the separators
// of the language; "" the shortest form. Halves are rounded away from zero.
std::string FormatNumber(double value, std::string_view pattern);

// "date", "time", "longtime" in the language's form, or yyyy, MM, dd, HH, mm, ss and ffff in any mix.
std::string FormatTime(std::int64_t localMilliseconds, std::string_view pattern);

}  // namespace engine
