/*
 * Stores badges and inbox messages as rows with a JSON payload, and gives them to the client with
 * the payload parsed. A new message is announced by a badge that carries its id, and both are
 * dropped for a recipient who does not read mail. Reading, claiming and deleting ask for the
 * player beside the id, so the id of somebody else's message finds nothing.
 */
#include "server/mail.h"

#include "platform/base/clock.h"

namespace server {
namespace {

// An unknown player has no row and so counts as one who does not read mail.
bool ReadsMail(World& world, const std::string& player) {
  return world.db.Has("SELECT 1 FROM players WHERE id = ? AND kind != ?",
                      {player, static_cast<int>(PlayerKind::House)});
}

Reply GetBadges(Call& call, const Arguments&) {
  std::vector<Value> badges = call.db.Rows(
      "SELECT CAST(id AS TEXT) AS _id, type, payload FROM badges WHERE player = ? ORDER BY id", {call.playerId});
  for (Value& badge : badges) badge.Set("payload", Parsed(badge["payload"]));
  return ReplyWith({{"badges", Value::List(std::move(badges))}, {"profileMark", call.Me().Mark()}});
}

Reply RemoveBadges(Call& call, const Arguments& arguments) {
  for (const Value& badge : arguments.List("badges")) {
    // A badge that is gone already is passed over, so the same request can be sent twice.
    call.db.Run("DELETE FROM badges WHERE id = ? AND player = ?", {Arguments(badge).Text("id"), call.playerId});
  }
  return {};
}

Reply GetInboxMessages(Call& call, const Arguments&) {
  Value messages = Value::List();
  for (const Value& row : call.db.Rows("SELECT * FROM inbox WHERE player = ? ORDER BY id DESC", {call.playerId})) {
    Value payload = Parsed(row["payload"]);
    // The claim is kept in a column of the row, while the stored payload stays as it was sent.
    // Only rewards that carry the field get its present state.
    for (Value reward : payload["rewards"].Items()) {
      if (reward.Find("claimed")) reward.Set("claimed", Number(row["claimed"]) != 0);
    }
    messages.Add(Value::Map({{"_id", std::to_string(Number(row["id"]))},
                             {"type", row["type"]},
                             {"createdAt", IsoTime(Number(row["created"]))},
                             {"payload", payload}}));
  }
  return ReplyWith({{"inboxMessages", messages}});
}

}  // namespace

void Badge(World& world, const std::string& player, const std::string& type, const Value& payload) {
  if (!ReadsMail(world, player)) return;
  world.db.Run("INSERT OR IGNORE INTO badges (player, type, payload, created) VALUES (?, ?, ?, ?)",
               {player, type, payload, base::UtcNow()});
}

// Gives an empty id when nothing was stored.
std::string Mail(World& world, const std::string& player, const std::string& type, const Value& payload) {
  if (!ReadsMail(world, player)) return "";
  std::string id =
      std::to_string(world.db.Insert("INSERT INTO inbox (player, type, payload, created) VALUES (?, ?, ?, ?)",
                                     {player, type, payload, base::UtcNow()}));
  const std::vector<Value>& rewards = payload["rewards"].Items();
  // The id of the message makes each payload different, so two equal messages still get a badge
  // each, although equal badges are ignored. The claim event is that of the first reward, or empty
  // without rewards.
  Badge(world, player, "INBOX_NEW_MESSAGE",
        Value::Map({{"inboxId", id},
                    {"type", type},
                    {"autoClaim", IsTrue(payload["autoClaim"])},
                    {"claimEvent", rewards.empty() ? "" : Text(rewards.front()["claimEvent"])}}));
  return id;
}

Value FindMail(Player& player, const std::string& id) {
  // As text, because SQLite would take "07" for 7, and the profile records a claim under the id as it was sent.
  Value row = player.world.db.Row("SELECT * FROM inbox WHERE player = ? AND CAST(id AS TEXT) = ?", {player.id, id});
  if (row.IsNone()) return row;
  return Value::Map(
      {{"type", row["type"]}, {"payload", Parsed(row["payload"])}, {"claimed", Number(row["claimed"]) != 0}});
}

void MarkMailClaimed(Player& player, const std::string& id) {
  player.world.db.Run("UPDATE inbox SET claimed = 1 WHERE id = ? AND player = ?", {id, player.id});
}

void DeleteMail(Player& player, const std::string& id) {
  player.world.db.Run("DELETE FROM inbox WHERE id = ? AND player = ?", {id, player.id});
}

NamedRequests MailRequests() {
  return {{"GetBadges", NamedRequest::Function, GetBadges},
          {"RemoveBadges", NamedRequest::Function, RemoveBadges},
          {"GetInboxMessages", NamedRequest::Function, GetInboxMessages}};
}

}  // namespace server
