/*
 * Finds the request that the client names, runs its handler inside Transact and wraps the reply in
 * an envelope. Both routes lead to Execute, which looks the name up in one joined list. It calls
 * RunRequest, which takes the request id off the argument and turns refusals into replies, and
 * that calls RunHandler. The answer of a request that changes something and carries an id is
 * stored, so a repetition gets that answer and not a second effect.
 */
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

// It changes nothing, or its answer is too long or too secret to be kept.
bool MayBeDoneAgain(const NamedRequest& request) {
  // The prefix decides by itself: a request whose name begins with "Get" runs anew each time, so
  // its handler must bear repetition.
  return request.name.starts_with("Get") || request.name == "InitPlayer" || request.name == "verifyValidationCode";
}

// The profile is taken out and only its key is noted, since KeptAnswer puts the current one in its
// place.
void KeepAnswer(Player& me, const std::string& key, const Reply& reply) {
  Value payload = reply.payload.Clone();
  if (!reply.profileKey.empty()) payload.Erase(reply.profileKey);
  const Value answer = Value::Map({{"payload", payload},
                                   {"code", static_cast<int>(reply.code)},
                                   {"message", reply.message},
                                   {"profileKey", reply.profileKey}});
  // A plain INSERT is enough, because RunHandler comes here only after KeptAnswer has found
  // nothing for this key.
  me.world.db.Run("INSERT INTO answers (player, request, answer) VALUES (?, ?, ?)", {me.id, key, answer});
}

// With the profile as it stands now.
std::optional<Reply> KeptAnswer(Player& me, const std::string& key) {
  const Value kept =
      Parsed(me.world.db.Cell("SELECT answer FROM answers WHERE player = ? AND request = ?", {me.id, key}));
  if (kept.IsNone()) return std::nullopt;
  Reply reply{kept["payload"], static_cast<Code>(Number(kept["code"])), Text(kept["message"]),
              Text(kept["profileKey"])};
  // Profile() also raises the stamp, so the client does not drop this one as already seen.
  if (!reply.profileKey.empty()) reply.payload.Set(reply.profileKey, me.Profile());
  return reply;
}

// The key names this one request, however often it comes.
Reply RunHandler(Call& call, NamedRequest::Handler handler, const Value& argument, const std::string& key = {}) {
  Reply reply;
  call.Transact([&] {
    Player& me = call.Me();  // every request brings him up to date, also one that only reads tables
    std::optional<Reply> kept = key.empty() ? std::nullopt : KeptAnswer(me, key);
    reply = kept ? std::move(*kept) : handler(call, Arguments(argument));
    // Kept in the same Transact as the handler's changes, so that the two belong together. A
    // handler that throws a Refusal never gets here, so a refused request runs again when it is
    // repeated.
    if (!kept && !key.empty()) KeepAnswer(me, key, reply);
  });
  return reply;
}

Reply RunRequest(Call& call, const NamedRequest& request, Value argument) {
  try {
    if (!argument.IsMap()) RefuseArgument("argument");
    const std::string id = Arguments(argument).TextOrEmpty("requestId");
    argument.Erase("requestId");
    const bool once = !id.empty() && !MayBeDoneAgain(request);
    // A request "Buy" with the id "42" has the key "Buy 42", so one id under two names means two
    // requests. Without an id the key is empty and nothing is looked up or kept.
    return RunHandler(call, request.handler, argument, once ? fmt::format("{} {}", request.name, id) : "");
  } catch (const Refusal& refusal) {
    // The second handler runs in a Transact of its own and without a key, as the first was left by
    // the exception. Its payload goes out with the code and message of the refusal.
    bool hasPayload = request.refused && refusal.code != Code::INTERNAL_ERROR;
    return {hasPayload ? RunHandler(call, request.refused, argument).payload : Value::Map(), refusal.code,
            refusal.message};
  }
}

services::Execution Execute(Call& call, NamedRequest::Kind kind, const std::string& name, Value argument) {
  auto request = std::ranges::find(AllNamedRequests(), name, &NamedRequest::name);
  // A name that arrives by the wrong route is treated like an unknown one.
  if (request == AllNamedRequests().end() || request->kind != kind) {
    return {"", services::ScriptError{"UnknownRequest", "There is no request of this name", ""}};
  }
  // RunRequest refuses whatever is not a map, so a missing argument becomes an empty one.
  if (argument.IsNone()) argument = Value::Map();
  if (kind == NamedRequest::Script) argument.Erase("sdkBuild");
  try {
    Reply reply = RunRequest(call, *request, argument);
    Value envelope =
        Value::Map({{"code", static_cast<int>(reply.code)}, {"message", reply.message}, {"payload", reply.payload}});
    // A refusal travels in the envelope's code, without a ScriptError. That is left for unknown
    // names and for exceptions.
    return {base::WriteJson(envelope), std::nullopt};
  } catch (const std::exception&) {
    // The details go to the log only; the client gets a general message.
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
        // Stands outside the try block of Execute, so its failure is not turned into an
        // "InternalError" of the script.
        FailUnlessOwn(call, entity);
        return Execute(call, NamedRequest::Function, name, argument);
      });
}

}  // namespace

// Joined at the first call and then kept until the program ends, so iterators and references into
// it stay valid. Execute takes the first entry of a name, whatever its kind, so names must be
// unique across all groups.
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
