/*
 * Keeps the requests for cards in one table and the gifts to them in another. No timer ends a
 * request: the handlers go through DonatingClan first, which deletes those of the clan that are a
 * day old, so what they read afterwards is current. The donated total is not stored but summed
 * from the gifts by DonationRecord, which also makes the form that is sent. DonateCardToClan
 * checks, moves the copies, rewards the donor and closes a request that is complete.
 */
#include "server/donations.h"

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "server/clans.h"
#include "server/ledger.h"

namespace server {
namespace {

constexpr std::size_t DonationIdBytes = 12;

// The caller's clan, rid of the requests that have run out.
std::string DonatingClan(Call& call) {
  std::string clan = ClanOf(call.world, call.playerId);
  call.db.Run("DELETE FROM donations WHERE clan = ? AND created <= ?", {clan, base::UtcNow() - base::DayMs});
  return clan;
}

std::string OwnClanNamed(Call& call, const Arguments& arguments) {
  std::string clan = DonatingClan(call);
  // The test for an empty clan stops a player without one who sends an empty ClanId.
  if (arguments.Text("ClanId") != clan || clan.empty()) Refuse(Code::FORBIDDEN, "You are not a member of this clan");
  return clan;
}

Value DonationRecord(Database& db, const Value& id) {
  Value row = db.Row("SELECT * FROM donations WHERE id = ?", {id});
  std::vector<Value> gifts =
      db.Rows("SELECT player AS UserId, amount AS Amount FROM donation_gifts WHERE donation = ? ORDER BY id", {id});
  std::int64_t donated = 0;
  for (const Value& gift : gifts) donated += Number(gift["Amount"]);
  return Value::Map({{"_id", id},
                     {"ClanId", row["clan"]},
                     {"Card", row["card"]},
                     {"UserId", row["player"]},
                     {"RequestedAmount", row["requested"]},
                     {"DonatedAmount", donated},
                     {"CreatedAt", IsoTime(Number(row["created"]))},
                     {"Donations", Value::List(std::move(gifts))}});
}

std::int64_t CopiesMissing(const Value& record) {
  return Number(record["RequestedAmount"]) - Number(record["DonatedAmount"]);
}

Reply GetClanDonationRequests(Call& call, const Arguments& arguments) {
  Value donations = Value::List();
  for (const Value& row : call.db.Rows("SELECT id FROM donations WHERE clan = ? ORDER BY created, rowid",
                                       {OwnClanNamed(call, arguments)})) {
    donations.Add(DonationRecord(call.db, row["id"]));
  }
  return ReplyWith({{"donations", donations}});
}

// Here and below the client tells the refusals apart by their texts.
Reply RequestClanDonation(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string clan = OwnClanNamed(call, arguments), name = arguments.Text("Card");
  // A player has one request at a time. One of his in this clan that has run out was deleted by
  // OwnClanNamed just above and does not count.
  if (call.db.Has("SELECT 1 FROM donations WHERE player = ?", {me.id})) {
    Refuse(Code::CONFLICT, "The donation already exists");
  }
  const SDK::CardGameData* card = me.tables.cardData.Data().Find(name);
  if (!card || me.Card(name).IsNone() || card->rarity->requestDonateQuantity <= 0) {
    Refuse(Code::NOT_ACCEPTABLE, "Invalid card");
  }
  std::string id = RandomHex(DonationIdBytes);
  call.db.Run("INSERT INTO donations (id, clan, player, card, requested, created) VALUES (?, ?, ?, ?, ?, ?)",
              {id, clan, me.id, name, card->rarity->requestDonateQuantity, base::UtcNow()});
  BadgeForClan(call.world, clan, "GROUP_DONATION_REQUEST", me.id, me.id);
  return {DonationRecord(call.db, id)};
}

Reply DonateCardToClan(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string id = Text(arguments.All()["DonationId"]);
  std::int64_t amount = Number(arguments.All()["Amount"]);
  if (amount < 1) Refuse(Code::NOT_ACCEPTABLE, "Amount is required");
  if (id.size() != DonationIdBytes * 2) Refuse(Code::NOT_ACCEPTABLE, "The donation id is invalid");
  std::string clan = DonatingClan(call);
  // A completed or outdated request is deleted, so it looks the same here as an id that never was.
  if (!call.db.Has("SELECT 1 FROM donations WHERE id = ? AND clan = ?", {id, clan})) {
    Refuse(Code::NOT_FOUND, "The donation does not exist or was completed");
  }
  Value record = DonationRecord(call.db, id);
  std::string asker = Text(record["UserId"]), card = Text(record["Card"]);
  if (asker == me.id) Refuse(Code::NOT_ACCEPTABLE, "You cannot donate to yourself");

  const SDK::Rarity& rarity = *me.tables.cardData.Data().GetValue(card).rarity;
  std::int64_t spare = Number(me.Card(card)["amount"]);
  std::int64_t given =
      Number(call.db.Cell("SELECT sum(amount) FROM donation_gifts WHERE donation = ? AND player = ?", {id, me.id}));
  // Say 10 copies are requested and 7 given, 2 of them by him, and a member may give 4. Then 3 are
  // missing and he has 4 - 2 = 2 left, so allowed is 2.
  std::int64_t allowed = std::min(CopiesMissing(record), rarity.maxUserDonate - given);
  if (amount > spare) Refuse(Code::NOT_ACCEPTABLE, fmt::format("Trying to donate more than the user has: {}", spare));
  if (amount > allowed) {
    Refuse(Code::NOT_ACCEPTABLE, fmt::format("Trying to donate more than it is allowed: {}", allowed));
  }

  // From here on things change hands, so the refusals of this function stand above.
  TakeCopies(me, card, amount);
  // The asker is loaded and saved here on his own. That he is not the donor was made sure above;
  // otherwise two objects would hold one player and one would overwrite the other.
  Player receiver(call.world, asker);
  Give(receiver, "card", card, amount);
  receiver.Save();
  // The awards count by the copy: with 5 in currency for each, three copies bring 15.
  AddExperience(me, rarity.awardExperience * amount);
  Give(me, "currency", rarity.awardCurrencyCode, rarity.awardCurrencyAmount * amount);

  call.db.Run("INSERT INTO donation_gifts (donation, player, amount) VALUES (?, ?, ?)", {id, me.id, amount});
  // Read again with the new gift in it. The reply shows this last state even when the request is
  // deleted next.
  record = DonationRecord(call.db, id);
  if (CopiesMissing(record) == 0) {
    call.db.Run("DELETE FROM donations WHERE id = ?", {id});
    BadgeForClan(call.world, clan, "GROUP_DONATION_FINISH", asker, me.id);
  }
  return ReplyWithProfile(me, {{"donation", record}}, "status");
}

}  // namespace

NamedRequests DonationRequests() {
  return {{"GetClanDonationRequests", NamedRequest::Function, GetClanDonationRequests},
          {"RequestClanDonation", NamedRequest::Function, RequestClanDonation},
          {"DonateCardToClan", NamedRequest::Function, DonateCardToClan}};
}

}  // namespace server
