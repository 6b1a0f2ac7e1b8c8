/*
 * Reads the words of an instruction as text, numbers, flags or pairs, and decides what happens
 * when one does not fit. The Try readers return nothing on bad input, and the strict readers build
 * on them and turn that into a complaint or an error. Complaints meet in Refuse, which either
 * remembers the refusal while collecting or shows the help and throws. Errors go through Fail,
 * which throws at once in both cases.
 */
#include "sdk/core/arguments.h"

#include <charconv>

#include "platform/base/logger.h"
#include "platform/base/text.h"
#include "sdk/core/core_state.h"

namespace Kalvon::SDK {
namespace {

template <class Number>
std::optional<Number> NumberOfWord(std::string_view word) {
  // from_chars accepts no leading plus, so one is dropped: "+5" gives 5. "+-5" keeps its plus and
  // is refused instead of being read as -5.
  if (word.starts_with('+') && !word.starts_with("+-")) word.remove_prefix(1);
  Number number{};
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  bool whole = error == std::errc() && end == word.data() + word.size();
  // The whole word must be used up, so "12abc" gives nothing, and so do "inf" and "nan" for a
  // float.
  return whole && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

template <class T>
T ValueOrComplaint(Arguments& args, std::optional<T> value, std::string_view complaint, std::string_view error) {
  if (value) return *value;
  complaint.empty() ? args.Fail(error) : args.Complain(complaint);
  // Reached only after a complaint while collecting; otherwise the line before has thrown.
  return {};
}

}  // namespace

std::string Arguments::Text(int number) const { return Has(number) ? m_words.at(number) : ""; }
std::string Arguments::Trimmed(int number) const { return std::string(base::Trim(Text(number))); }

std::optional<std::int32_t> Arguments::TryInt(int number) const { return NumberOfWord<std::int32_t>(Trimmed(number)); }
std::optional<float> Arguments::TryFloat(int number) const { return NumberOfWord<float>(Trimmed(number)); }

std::optional<bool> Arguments::TryBool(int number) const {
  std::string word = base::ToLower(Trimmed(number));
  return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
}

std::string Arguments::Required(int number, std::string_view complaint) {
  std::string text = Trimmed(number);
  if (text.empty()) Complain(complaint);
  return text;
}

std::int32_t Arguments::Int(int number, std::string_view complaint) {
  return ValueOrComplaint(*this, TryInt(number), complaint, "Couldn't parse " + Text(number) + " to int");
}

float Arguments::Float(int number, std::string_view complaint) {
  return ValueOrComplaint(*this, TryFloat(number), complaint, "Couldn't parse " + Text(number) + " to float");
}

bool Arguments::Bool(int number, std::string_view complaint) {
  return ValueOrComplaint(*this, TryBool(number), complaint, "argument [" + Text(number) + "] is not a boolean");
}

base::Value Arguments::Pairs(int number, std::string_view what) {
  std::string text = Text(number);
  base::Value pairs = base::Value::Map();
  bool broken = false;
  for (std::string_view pair : base::Split(text, ',')) {
    std::vector<std::string_view> parts = base::Split(pair, ':');
    if (parts.size() == 2) {
      pairs.Set(std::string(parts[0]), parts[1]);
    } else {
      // A broken pair does not stop the loop, so each one is logged before Refuse is called once.
      // "a:1,b,c:2:3" gives two lines.
      base::Logger::Log("{} - Argument is not a valid  {}: 'key:value,key:value'", text, what);
      broken = true;
    }
  }
  if (broken) Refuse();
  return pairs;
}

void Arguments::Complain(std::string_view complaint) {
  if (!complaint.empty()) base::Logger::Log("{}", complaint);
  Refuse();
}

void Arguments::Fail(std::string_view error) {
  base::Logger::LogError("{}", error);
  throw BadArguments();
}

void Arguments::Check() {
  // Collecting must end first, or Refuse would return here instead of throwing.
  m_collecting = false;
  if (m_refused) Refuse();
}

void Arguments::Refuse() {
  m_refused = true;
  if (m_collecting) return;
  // The first word is the command as typed, which may be an alias in any case.
  m_state->FindCommand(base::ToLower(m_words.front()))->ShowDetailedHelp();
  throw BadArguments();
}

}  // namespace Kalvon::SDK
