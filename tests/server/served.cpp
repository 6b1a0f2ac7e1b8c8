/*
 * Carries the calls of test clients to a backend that runs inside the test process. Client methods
 * end in Send, which adds the link and the session tickets to the request; Ask builds on it for
 * named requests, and Badges, Mails and Order build on those. Served owns the options, the
 * temporary folder and the backend, and can close and reopen the backend while its clients stay
 * usable, since they look it up through Served on each call.
 */
#include "served.h"

#include "platform/base/random_id.h"

namespace server {

services::Outcome<Value> Client::Send(services::Service service, std::string_view operation,
                                      const Value& arguments) const {
  return served->backend->Serve(
      {link, service, std::string(operation), arguments.Clone(), {session.sessionTicket, session.entityToken}});
}

Value Client::Ask(std::string_view name, const Value& argument) const {
  // A name missing from the table goes to ExecuteScript, like one of another kind than Function.
  auto request = std::ranges::find(AllNamedRequests(), name, &NamedRequest::name);
  services::Outcome<services::Execution> outcome =
      request != AllNamedRequests().end() && request->kind == NamedRequest::Function
          ? Do(op::ExecuteFunction, session.entity, std::string(name), argument, false)
          : Do(op::ExecuteScript, std::string(name), argument, false);
  // Only a failed service or script throws. A refusal by the game, such as 403, comes back as the
  // code in the envelope.
  if (!outcome.Ok()) throw std::runtime_error(outcome.Error().Report());
  if (outcome.Result().error) throw std::runtime_error(outcome.Result().error->error);
  return Json(outcome.Result().returnText);
}

std::vector<Value> Client::Badges(std::string_view type) const {
  std::vector<Value> payloads;
  Value badges = Payload("GetBadges")["badges"];
  for (const Value& badge : badges.Items()) {
    if (Text(badge["type"]) == type) payloads.push_back(badge["payload"]);
  }
  return payloads;
}

std::vector<Value> Client::Mails(std::string_view type) const {
  std::vector<Value> mails = Payload("GetInboxMessages")["inboxMessages"].Items();
  std::erase_if(mails, [&](const Value& mail) { return Text(mail["type"]) != type; });
  return mails;
}

Value Client::Order(const std::string& store, const std::string& item, const std::string& currency,
                    std::uint32_t quantity) const {
  std::string order = Do(op::StartPurchase, store, item, quantity).Result().orderId;
  Do(op::PayForPurchase, order, currency, "Wallet").Result();
  return Value::Map({{"PurchaseResult", Do(op::ConfirmPurchase, order).Result()}});
}

Value Client::Report(const std::string& type, int own, int other, std::string_view counts,
                     const std::string& opponent) const {
  // Doubled braces stand for single ones in the JSON. The counts go in as they are, so they must
  // be a JSON object. Each report gets a new match id; own 7 and other 0 give teamResults [7, 0].
  return Json(fmt::format(R"({{"matchId": "{0}", "event": "{1}", "matchType": "{1}",
      "teams": [{{"members": [{{"id": "{2}"}}]}}, {{"members": [{{"id": "{3}"}}]}}],
      "teamResults": [{4}, {5}], "teamStatChestPoints": [2, 1],
      "statistics": {{"teams": {{"0": {{"{2}": {{"units": {{"c910001": {6}}}}}}}}}}}}})",
                          base::NewRandomId(), type, Id(), opponent, own, other, counts));
}

Served::Served() {
  options.stateFolder = folder.Path();
  options.dataFolder = DATA_FOLDER;
  options.newPlayerFile = DATA_FOLDER "/profiles/new_player.json";
  options.manual = true;
  // The hook keeps this, and clients keep the same address, so a Served must not move.
  options.startHouseBot = [this](const std::string&, const Value& bot) {
    return houseBots.push_back(Text(bot["id"])), true;
  };
  Restart();
}

void Served::Restart() {
  // Closed first, because the assignment alone would open the new backend while the old one still
  // held the state folder.
  backend.reset();
  backend = OpenBackend(options, *this);
}

void Served::UseData(const std::string& file, std::string_view content) {
  using std::filesystem::copy_options;
  options.dataFolder = folder.Path() / "data";
  base::MakeFolders(options.dataFolder);
  for (const char* part : {"gamedata", "backend"}) {
    std::filesystem::copy(std::filesystem::path(DATA_FOLDER) / part, options.dataFolder / part,
                          copy_options::recursive | copy_options::overwrite_existing);
  }
  // Written after the copy, which would otherwise put the original back over it. For the same
  // reason a second call undoes the file replaced by the first.
  base::WriteFile(options.dataFolder / file, content);
  Restart();
}

Client Served::SignIn(const std::string& device) {
  Client client = Visitor();
  client.session = client.Do(op::SignInWithCustomId, device, true).Result();
  return client;
}

Client Served::NewPlayer(std::string_view changes) {
  Client client = SignIn(base::NewRandomId());
  // After the sign-in, because the UPDATE needs an existing row, and before InitPlayer, so that
  // the first start already sees the changes.
  Edit(client, changes);
  client.Do(op::ExecuteScript, "InitPlayer", Json(R"({"alias": "Player 12345"})"), false).Result();
  return client;
}

void Served::Edit(const Client& player, std::string_view changes) {
  // json_patch merges objects, replaces arrays whole and removes keys set to null; "{}" changes
  // nothing.
  Database(StateFolder() / "state.sqlite")
      .Run("UPDATE players SET document = json_patch(document, ?) WHERE id = ?", {changes, player.Id()});
}

}  // namespace server
