/*
 * Hooks the client's intercept: each request it sees is counted, then either let through or, if
 * its name is in refused, answered on the spot.
 */
#pragma once
// A started client whose named requests are counted, and can be refused.

#include <gmock/gmock.h>

#include "client/engine.h"
#include "client/started_client.h"
#include "sdk/user/user.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {

class WatchedClient : public StartedClient {
 public:
  explicit WatchedClient(ClientOptions options = {}) : StartedClient(std::move(options)) {
    intercept = [this](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
      const std::string name = request.arguments["name"].As<std::string>().value_or(request.operation);
      ++calls[name];
      if (!refused.contains(name)) return std::nullopt;
      // The refusal is an ordinary reply, not a transport error: a code of 5 gives the returnText
      // {"code": 5, "message": "No"}.
      return base::Value::Map({{"returnText", fmt::format(R"({{"code": {}, "message": "No"}})", refused[name])}});
    };
  }
  // The hook captures this, and the base outlives the maps, so it must go before they do.
  ~WatchedClient() { intercept = nullptr; }

  template <class T>
  T Await(Task<T> task) {
    if (!WaitUntil([&] { return task.Done(); })) throw std::runtime_error("The task has not ended");
    return task.Result();
  }
  int Balance(std::string_view currency) const { return User().Currency().GetCurrencyValue(currency); }

  std::map<std::string, int> calls, refused;  // how often, and with which code
};

}  // namespace Kalvon::ZarnVorda
