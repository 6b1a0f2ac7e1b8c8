#pragma once
// Counts what a started client asks of the server, and answers some of it in the server's place. A name is that of a
// named request ("UnlockChest") or of any other operation ("LinkCustomId").

#include <map>

#include "client/started_client.h"
#include "platform/services/records.h"

class WatchedRequests {
 public:
  explicit WatchedRequests(StartedClient& game) : m_game(game) {
    game.intercept = [this](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
      const bool isNamed = request.operation.starts_with("Execute");
      const std::string name = isNamed ? *request.arguments["name"].As<std::string>() : request.operation;
      ++m_counts[name];
      const auto found = m_answers.find(name);
      return found == m_answers.end() ? std::nullopt : std::optional(found->second);
    };
  }
  ~WatchedRequests() { m_game.intercept = nullptr; }

  int Count(const std::string& name) { return m_counts[name]; }

  // Each holds until the next for that name.
  void Answer(const std::string& name, std::string envelope) {
    m_answers.insert_or_assign(name, services::ToValue(services::Execution{std::move(envelope), {}}));
  }
  void Refuse(const std::string& name, int code) {
    Answer(name, fmt::format(R"({{"code": {}, "message": "Not today"}})", code));
  }
  void Fail(const std::string& name, int errorCode = services::ErrorCode::ConnectionError) {
    m_answers.insert_or_assign(name, services::MakeError(errorCode, "Not today"));
  }
  void Pass(const std::string& name) { m_answers.erase(name); }

 private:
  StartedClient& m_game;
  std::map<std::string, int> m_counts;
  std::map<std::string, services::Outcome<base::Value>> m_answers;
};
