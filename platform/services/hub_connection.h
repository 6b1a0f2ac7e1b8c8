#pragma once
// The link that backend and chat share: it pairs answers with their requests, and looks for a hub whenever it has none.

#include <map>

#include "platform/services/hub_finder.h"
#include "platform/services/operations.h"

namespace services {

class HubConnection {
 public:
  // Called exactly once. Errors may come after the connection has gone, results do not.
  template <class R>
  using Handler = std::function<void(Outcome<R>)>;

  explicit HubConnection(HubFinder& finder) : m_finder(finder) {}

  template <class R, class... A>
  void Send(Service service, const Operation<R(A...)>& operation, std::type_identity_t<Handler<R>> handler,
            const std::type_identity_t<A>&... arguments) {
    Send(service, operation.name, operation.Pack(arguments...), operation.proof, [handler](Outcome<Value> answer) {
      if (!answer.Ok()) return handler(answer.Error());
      if (R result{}; FromValue(answer.Result(), result)) return handler(std::move(result));
      handler(MakeError(ErrorCode::InternalError, "The answer cannot be read"));
    });
  }

  // The same as a task. A result is shown to onResult first.
  template <class R, class... A>
  Answer<R> CallThen(Service service, const Operation<R(A...)>& operation,
                     std::type_identity_t<std::function<void(const R&)>> onResult,
                     const std::type_identity_t<A>&... arguments) {
    base::TaskSource<Outcome<R>> source;
    auto finish = [source, onResult](Outcome<R> answer) mutable {
      if (onResult && answer.Ok()) onResult(answer.Result());
      source.Set(std::move(answer));
    };
    Send(service, operation, finish, arguments...);
    return source.GetTask();
  }

  void Poll();   // once a frame
  void Close();  // fails the open requests

  AuthenticationContext context;
  base::Event<> linked;  // what is sent from here comes first on the new link
  base::Event<const Frame&> noticeReceived;

 private:
  void Send(Service service, std::string_view operation, Value arguments, Proof proof, Handler<Value> handler);
  void LinkIfNeeded();

  HubFinder& m_finder;
  Link m_link;
  std::map<std::uint32_t, Handler<Value>> m_open;
  std::uint32_t m_lastId = 0;
};

}  // namespace services
