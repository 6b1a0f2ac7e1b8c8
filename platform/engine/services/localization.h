#pragma once
// Texts in the player's language, and numbers and times written in its way.

#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

class LanguageSource : public DataAsset {
 public:
  std::string code, language;
  std::map<std::string, std::string> terms;
};
struct Localization {
  static std::string Code(), Language();
  static bool SetCode(std::string_view);  // false, and no notice, when current already or not enabled
  static std::vector<std::string> Codes(bool withRegions = true), Names();  // one order
  static std::string DeviceCode();
  static std::optional<std::string> Find(std::string_view term);
  static std::string Fill(std::string text, const std::map<std::string, std::string>& parameters);
  static void AddSource(Asset<LanguageSource>);
  static void RenewLabels();
  static Event<>& Changed();
  static int Compare(std::string_view, std::string_view);
  static std::string LowerCase(std::string_view);  // of the current language
};
std::string Format(std::string_view pattern,
                   std::initializer_list<std::string> arguments);  // {0}, {1}; a stray brace stays
std::string FormatNumber(double, std::string_view pattern);
std::string FormatTime(std::int64_t localMilliseconds, std::string_view pattern);

}  // namespace engine
