#pragma once
// Watches what a started game or client asks of the server, and answers some of it in the server's place. A name is
// that of a named request ("UpgradeCard") or of any other operation ("GetStoreItems").

#include <fmt/format.h>

#include <map>

#include "platform/base/clock.h"
#include "platform/services/records.h"
#include "support/test_world.h"

class ScriptedAnswers {
 public:
  struct Call {
    std::int64_t time;
    base::Value argument;
  };

  template <class Game>
  explicit ScriptedAnswers(Game& game) : m_intercept(game.intercept) {
    m_intercept = [this](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
      const bool named = request.operation.starts_with("Execute");
      const std::string name = named ? *request.arguments["name"].As<std::string>() : request.operation;
      m_calls[name].push_back({base::SteadyNow(), (named ? request.arguments["argument"] : request.arguments).Clone()});
      const auto found = m_answers.find(name);
      return found == m_answers.end() ? std::nullopt : std::optional(found->second);
    };
  }
  ScriptedAnswers(const ScriptedAnswers&) = delete;
  ~ScriptedAnswers() { m_intercept = nullptr; }

  // Each holds until the next for that name.
  template <class Result>
  void Answer(const std::string& name, const Result& result) {
    m_answers.insert_or_assign(name, services::ToValue(result));
  }
  void Envelope(const std::string& name, std::string text) { Answer(name, services::Execution{std::move(text), {}}); }
  void Refuse(const std::string& name, int code) {  // a named request; any other can only fail
    Envelope(name, fmt::format(R"({{"code": {}, "message": "Not today"}})", code));
  }
  void Fail(const std::string& name, int code = services::ErrorCode::ConnectionError,
            services::ErrorDetails details = {}) {
    m_answers.insert_or_assign(name, services::MakeError(code, "Not today", std::move(details)));
  }
  void Pass(const std::string& name) { m_answers.erase(name); }

  // Since this began to watch, or was told to forget.
  const std::vector<Call>& Calls(const std::string& name) { return m_calls[name]; }
  int Count(const std::string& name) { return static_cast<int>(Calls(name).size()); }
  void ForgetCalls() { m_calls.clear(); }

 private:
  InterceptedBackend::Intercept& m_intercept;
  std::map<std::string, services::Outcome<base::Value>> m_answers;
  std::map<std::string, std::vector<Call>> m_calls;
};
