#pragma once
// The least server that a hub can run, for what does not depend on accounts: a script is answered by the text that it
// is given, or by as many letters as it asks for, and a user's realtime token is "token-" and his id.

#include <stdexcept>

#include "platform/services/hub.h"
#include "platform/services/operations.h"

namespace services {

class PlainBackend : public IBackend {
 public:
  static std::unique_ptr<IBackend> Open(const ServiceOptions&, IHubLinks&) { return std::make_unique<PlainBackend>(); }

  Outcome<Value> Serve(const Request& request) override {
    if (request.operation == op::GetTime.name) return Value(std::int64_t{42});
    if (request.operation == op::WriteTelemetry.name) return ToValue(Nothing{});
    return op::ExecuteScript.Serve(request.arguments, [](std::string name, Value argument, bool) {
      if (name == "Throw") throw std::runtime_error("broken");
      return Execution{argument.As<std::string>().value_or(std::string(argument.As<std::size_t>().value_or(0), 'x')),
                       {}};
    });
  }
  void LinkClosed(LinkId) override {}
  std::optional<std::int64_t> DoDueWork() override { return std::nullopt; }
  std::optional<std::string> OwnerOfRealtimeToken(const std::string& token) override {
    return token.starts_with("token-") ? std::optional(token.substr(6)) : std::nullopt;
  }
  std::vector<LinkId> LinksOf(const std::string&) override { return {}; }
};

}  // namespace services
