#pragma once
// Watches what a started game asks of the server, and answers some of it in the server's place. A name is that of a
// named request ("UpgradeCard") or of any other operation ("GetStoreItems").

#include <map>

#include "platform/base/clock.h"
#include "platform/services/hub.h"
#include "platform/services/records.h"
#include "support/started_game.h"

class ScriptedAnswers {
 public:
  struct Call {
    std::int64_t time;
    base::Value argument;
  };

  explicit ScriptedAnswers(StartedGame& game) : m_game(game) {
    game.intercept = [this](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
      bool named = request.operation.starts_with("Execute");
      std::string name = named ? *request.arguments["name"].As<std::string>() : request.operation;
      m_calls[name].push_back({base::SteadyNow(), (named ? request.arguments["argument"] : request.arguments).Clone()});
      auto found = m_answers.find(name);
      return found == m_answers.end() ? std::nullopt : std::optional(found->second);
    };
  }
  ~ScriptedAnswers() { m_game.intercept = nullptr; }

  // Each holds until the next for that name, and starts the list of its calls anew.
  template <class Result>
  void Answer(const std::string& name, const Result& result) {
    Pass(name);
    m_answers.emplace(name, services::ToValue(result));
  }
  void Envelope(const std::string& name, std::string text) { Answer(name, services::Execution{std::move(text), {}}); }
  void Fail(const std::string& name, int code, services::ErrorDetails details = {}) {
    Pass(name);
    m_answers.emplace(name, services::MakeError(code, "scripted", std::move(details)));
  }
  void Pass(const std::string& name) {
    m_answers.erase(name);
    m_calls.erase(name);
  }

  const std::vector<Call>& Calls(const std::string& name) { return m_calls[name]; }

 private:
  StartedGame& m_game;
  std::map<std::string, services::Outcome<base::Value>> m_answers;
  std::map<std::string, std::vector<Call>> m_calls;
};
