/*
 * Splits instruction text into words and builds two decisions on the result: how much of an
 * instruction a log may show, and whether its command may come from outside. Both go by the first
 * word, in any letter case.
 */
#include "sdk/core/instruction_text.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

// By the word alone: the command may be unknown in the state in which it is typed.
constexpr std::pair<std::string_view, std::size_t> FirstSecretArgument[] = {
    {"loginemail", 2}, {"le", 2},     {"loginprocess", 2}, {"lp", 2},          {"registeremail", 3},
    {"re", 3},         {"addpwd", 3}, {"addre", 3},        {"linkfacebook", 1}};

}  // namespace

std::optional<std::vector<std::string>> ParseText(std::string_view text) {
  std::vector<std::string> words;
  std::string word;
  bool quoting = false;
  for (const char& c : text) {
    if (c == '"') {
      // A closing quote ends the word even when it is empty, so a "b c" "" gives three words. An
      // opening quote ends nothing: a"b c" is the single word ab c.
      if (quoting) words.push_back(std::exchange(word, {}));
      quoting = !quoting;
    } else if (quoting || !base::IsBlank({&c, 1})) {
      word += c;
    } else if (!word.empty()) {
      words.push_back(std::exchange(word, {}));
    }
  }
  if (text.empty() || quoting) return std::nullopt;
  if (!word.empty()) words.push_back(word);
  return words;
}

std::string MaskInstruction(std::string_view text) {
  std::optional<std::vector<std::string>> words = ParseText(text);
  bool split = words.has_value();
  // An open quote is closed for a second try, only to find the command. With split false all
  // arguments are hidden: le me "pw becomes le ***.
  if (!split) words = ParseText(std::string(text) + '"');
  if (!words || words->empty()) return std::string(text);

  // A misplaced quote may have made one word of several.
  std::string_view command = base::Trim(words->front());
  if (std::size_t blank = command.find_first_of(" \t"); blank != command.npos) {
    command = command.substr(0, blank);
    split = false;
  }
  auto secret =
      std::ranges::find(FirstSecretArgument, base::ToLower(command), [](const auto& row) { return row.first; });
  if (secret == std::end(FirstSecretArgument) || (split && words->size() == 1)) return std::string(text);
  if (!split) return fmt::format("{} ***", command);

  // When an argument was forgotten, the last one is probably the secret.
  std::size_t shown = std::min(secret->second, words->size() - 1);
  // The number in the table is the count of words shown, command included. For le me pw it is
  // min(2, 2), which gives le me ***; for le pw it is min(2, 1), which gives le ***.
  return fmt::format("{} ***", fmt::join(words->begin(), words->begin() + shown, " "));
}

bool ExternalCommandAllowList::IsAllowed(std::string_view text) {
  constexpr std::string_view Allowed[] = {"friendrequest", "joinclan", "rr"};
  std::optional<std::vector<std::string>> words = ParseText(text);
  return words && !words->empty() && std::ranges::count(Allowed, base::ToLower(words->front()));
}

}  // namespace Kalvon::SDK
