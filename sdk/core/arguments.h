#pragma once
// The words of an instruction as a command reads them; argument 1 is the one after the command's word.
//
// A reader that finds no value of its kind logs why and ends the command with BadArguments, so read all arguments
// before anything is changed. After a complaint the player also gets the usage text; an error stands alone.

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

class CoreState;

struct BadArguments : std::exception {
  const char* what() const noexcept override { return "Bad arguments"; }
};

class Arguments {
 public:
  Arguments(std::vector<std::string> words, CoreState& state) : m_words(std::move(words)), m_state(&state) {}

  CoreState& State() const { return *m_state; }  // the one that holds the command
  int Count() const { return static_cast<int>(m_words.size()) - 1; }
  bool Has(int number) const { return number <= Count(); }

  // These never complain. An argument that was not given is the empty text.
  std::string Text(int number) const;  // as typed
  std::string Trimmed(int number) const;
  std::optional<std::int32_t> TryInt(int number) const;
  std::optional<float> TryFloat(int number) const;
  std::optional<bool> TryBool(int number) const;  // "true" or "false" in any case

  // These complain: in the given words, or else with an error such as "Couldn't parse abc to int".
  std::string Required(int number, std::string_view complaint);  // trimmed, and not empty
  std::int32_t Int(int number, std::string_view complaint = {});
  float Float(int number, std::string_view complaint = {});
  bool Bool(int number, std::string_view complaint = {});
  base::Value Pairs(int number, std::string_view what);  // "key:value,key:value" as a map; the last of a key holds

  // For rules of the command's own.
  void Complain(std::string_view complaint);  // a plain line; none for the empty text
  void Fail(std::string_view error);          // an error

  // Between these two, complaints are only logged and readers give 0 or nothing,
  // so that the player learns of all at once.
  void CollectComplaints() { m_collecting = true; }
  void Check();

 private:
  void Refuse();

  std::vector<std::string> m_words;
  CoreState* m_state;
  bool m_collecting = false;
  bool m_refused = false;
};

}  // namespace Kalvon::SDK
