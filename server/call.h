#pragma once
// One request on its way through the server, and the two tables in which it finds its handler.

#include <functional>

#include "platform/services/operations.h"
#include "server/arguments.h"
#include "server/player.h"
#include "server/refusal.h"

namespace server {

namespace op = services::op;
using services::Nothing;

class Call {
 public:
  Call(World& owner, services::LinkId from) : world(owner), db(owner.db), link(from) {}

  World& world;
  Database& db;
  const services::LinkId link;
  std::string playerId;  // the owner of the ticket or token. Nothing else says who calls
  std::string session;   // the hash of that ticket or token

  // The caller, with everything settled that time has brought since his last request.
  Player& Me();

  // Does the work and saves the caller, or, when anything is thrown, neither.
  void Transact(const std::function<void()>& work);

 private:
  std::optional<Player> m_me;
};

// An operation of the service: signing in, paying, searching a match, chatting.
struct Route {
  std::string_view name;
  services::Proof proof;
  std::function<services::Outcome<Value>(Call&, const Value& arguments)> serve;
};
using Routes = std::vector<Route>;

// The handler takes the call and the operation's arguments, and runs in one transaction.
template <class Operation, class Handler>
Route Handle(const Operation& operation, Handler handler) {
  return {operation.name, operation.proof, [&operation, handler](Call& call, const Value& arguments) {
            std::optional<services::Outcome<Value>> outcome;
            call.Transact([&] { outcome = operation.Serve(arguments, std::bind_front(handler, std::ref(call))); });
            return *outcome;
          }};
}

// What a named request has done, which stays done whatever the code.
struct Reply {
  Value payload = Value::Map();
  Code code = Code::SUCCESS;
  std::string message = {};
  std::string profileKey = {};  // where the payload holds the caller's profile
};

Reply ReplyWith(std::vector<Value::Entry> payload);
Reply ReplyWithProfile(Player& me, std::vector<Value::Entry> payload = {}, const std::string& key = "profile");

// A request of the game, which the client sends as a script or as a function.
struct NamedRequest {
  enum Kind { Script, Function };
  using Handler = Reply (*)(Call&, const Arguments&);

  std::string_view name;
  Kind kind;
  Handler handler;
  Handler refused = nullptr;  // the payload that the client reads even from a refusal
};
using NamedRequests = std::vector<NamedRequest>;

Reply ProfileOnly(Call& call, const Arguments&);
Reply NoRewards(Call&, const Arguments&);

}  // namespace server
