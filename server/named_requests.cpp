#include "server/named_requests.h"

#include "server/accounts.h"
#include "server/cards.h"
#include "server/challenges.h"
#include "server/chat.h"
#include "server/chests.h"
#include "server/claims.h"
#include "server/clans.h"
#include "server/commerce.h"
#include "server/divisions.h"
#include "server/donations.h"
#include "server/events.h"
#include "server/friends.h"
#include "server/mail.h"
#include "server/matches.h"
#include "server/profile.h"
#include "server/sessions.h"

namespace server {
namespace {

Reply RunHandler(Call& call, NamedRequest::Handler handler, const Value& argument) {
  Reply reply;
  call.Transact([&] {
    call.Me();  // every request brings him up to date, also one that only reads tables
    reply = handler(call, Arguments(argument));
  });
  return reply;
}

Reply RunRequest(Call& call, const NamedRequest& request, const Value& argument) {
  try {
    if (!argument.IsMap()) RefuseArgument("argument");
    return RunHandler(call, request.handler, argument);
  } catch (const Refusal& refusal) {
    bool hasPayload = request.refused && refusal.code != Code::INTERNAL_ERROR;
    return {hasPayload ? RunHandler(call, request.refused, argument).payload : Value::Map(), refusal.code,
            refusal.message};
  }
}

services::Execution Execute(Call& call, NamedRequest::Kind kind, const std::string& name, Value argument) {
  auto request = std::ranges::find(AllNamedRequests(), name, &NamedRequest::name);
  if (request == AllNamedRequests().end() || request->kind != kind) {
    return {"", services::ScriptError{"UnknownRequest", "There is no request of this name", ""}};
  }
  if (argument.IsNone()) argument = Value::Map();
  if (kind == NamedRequest::Script) argument.Erase("sdkBuild");
  try {
    Reply reply = RunRequest(call, *request, argument);
    Value envelope =
        Value::Map({{"code", static_cast<int>(reply.code)}, {"message", reply.message}, {"payload", reply.payload}});
    return {base::WriteJson(envelope), std::nullopt};
  } catch (const std::exception&) {
    base::Logger::LogException(std::current_exception(), "The request {} has failed", request->name);
    return {"", services::ScriptError{"InternalError", "The request could not be carried out", ""}};
  }
}

services::Outcome<Value> ExecuteScript(Call& call, const Value& arguments) {
  return op::ExecuteScript.Serve(arguments, [&](const std::string& name, const Value& argument, bool) {
    return Execute(call, NamedRequest::Script, name, argument);
  });
}

services::Outcome<Value> ExecuteFunction(Call& call, const Value& arguments) {
  return op::ExecuteFunction.Serve(
      arguments, [&](const services::EntityKey& entity, const std::string& name, const Value& argument, bool) {
        FailUnlessOwn(call, entity);
        return Execute(call, NamedRequest::Function, name, argument);
      });
}

}  // namespace

const NamedRequests& AllNamedRequests() {
  static const NamedRequests all = [] {
    NamedRequests requests;
    for (const NamedRequests& group :
         {ProfileRequests(), AccountRequests(), CardRequests(), ChestRequests(), CommerceRequests(), ClaimRequests(),
          MatchRequests(), FriendRequests(), ClanRequests(), DonationRequests(), Chat::Requests(), MailRequests(),
          ChallengeRequests(), EventRequests(), DivisionRequests()}) {
      requests.insert(requests.end(), group.begin(), group.end());
    }
    return requests;
  }();
  return all;
}

Routes ExecutionRoutes() {
  return {{op::ExecuteScript.name, op::ExecuteScript.proof, ExecuteScript},
          {op::ExecuteFunction.name, op::ExecuteFunction.proof, ExecuteFunction}};
}

}  // namespace server
