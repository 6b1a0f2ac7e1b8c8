/*
 * Answers the ClaimItem request, which yields items in one of three ways: for a watched clip, for
 * a step of the login bonus, or for a message of the inbox. Each way checks its own state in the
 * player's document, refuses when nothing is due, and notes what was taken. ClaimItem puts the
 * collected items into the reply. The login bonus relies on JoinLoginCycle having put the player
 * on a step beforehand.
 */
#include "server/claims.h"

#include "platform/base/text.h"
#include "sdk/gamedata/conditions.h"
#include "server/ledger.h"
#include "server/mail.h"
#include "server/statistics.h"

namespace server {
namespace {

using LoginBonus = SDK::TimedLoginData;

Items ClaimClip(Player& me, const std::string& placement) {
  const SDK::WatchToEarnGameData& clips = me.tables.watchToEarnData;
  const SDK::WatchToEarnGameData::SegmentRule* rule = clips.CalculateBestReward(placement, {"all"});
  if (!rule) Refuse(Code::NOT_FOUND, "There is no reward for a clip here");

  Value window = MapIn(me.Section("watchToEarn"), placement);
  // A window opens with a claim and is replaced once its end has passed; the count is not refilled
  // in between. With maxAds 3 and a cooldown of 60 minutes, three claims succeed and a fourth is
  // refused, until a claim more than 3,600,000 ms after the opening starts again with 3.
  if (!window.Find("finishAt") || me.Now() > Number(window["finishAt"])) {
    window.Set("startedAt", me.Now());
    window.Set("remainingAds", rule->maxAds);
    window.Set("finishAt", me.Now() + rule->cooldownTimeInMinutes * base::MinuteMs);
  }
  if (Number(window["remainingAds"]) <= 0) Refuse(Code::CONFLICT, "No clip is left for now");
  Increase(window, "remainingAds", -1);

  Items items;
  SDK::ItemCollection rewards = clips.FindRewards(placement, rule->rewardId);
  for (const SDK::Item& reward : rewards.Items()) Append(items, Give(me, reward.type, reward.id, reward.amount));
  return items;
}

const LoginBonus::TimedLoginCycle* EnabledLoginCycle(const Tables& tables) {
  // The order of the source rows decides when several cycles qualify. One without steps is passed
  // over, since ClaimLoginStep indexes the steps and divides by their number.
  for (const Value& row : tables.sourceData["timedLogin"].Items()) {
    const LoginBonus::TimedLoginCycle* cycle = tables.timedLogin.GetCycle(Text(row["id"]));
    if (cycle && !cycle->steps.empty()) return cycle;
  }
  return nullptr;
}

bool MeetsLoginCondition(const Player& me, const std::string& id) {
  const LoginBonus::TimedLoginCondition* condition = me.tables.timedLogin.GetCondition(id);
  // An id for which the tables hold no condition counts as met.
  if (!condition) return true;
  auto count = static_cast<float>(Count(me.document["timedLoginStatistics"], condition->field));
  return SDK::Holds(count, condition->op, condition->value);
}

Items ClaimLoginStep(Player& me) {
  const LoginBonus::TimedLoginCycle* cycle = EnabledLoginCycle(me.tables);
  if (!cycle) Refuse(Code::NOT_FOUND, "There is no login bonus");
  Value current = MapIn(me.Section("timedLogin"), "current");
  if (me.Now() < Number(current["lastClaimTimestamp"]) + cycle->rewardTimer.count() * base::MinuteMs) {
    Refuse(Code::NOT_ACCEPTABLE, "The next reward is not ready yet");
  }

  Items items;
  // Steps count from 1, hence the index step - 1. at() throws for a step outside the cycle, and
  // JoinLoginCycle puts such a player back on the first one.
  std::int64_t step = Number(current["currentStep"]);
  for (const LoginBonus::TimedLoginReward& reward : cycle->steps.at(static_cast<std::size_t>(step - 1)).rewards) {
    if (!MeetsLoginCondition(me, reward.conditionId)) Refuse(Code::NOT_ACCEPTABLE, "The reward's task is not done yet");
    Append(items, Give(me, base::ToLower(base::NameOf(reward.type)), reward.item, reward.quantity));
  }
  // Goes round: of 7 steps, step 3 leads to 3 % 7 + 1 = 4, and step 7 to 7 % 7 + 1 = 1.
  current.Set("currentStep", step % std::ssize(cycle->steps) + 1);
  current.Set("lastClaimTimestamp", me.Now());
  // The counts behind the conditions last for one round and start anew after its final step.
  if (step == std::ssize(cycle->steps)) me.document.Set("timedLoginStatistics", Value::Map());
  return items;
}

Items OpenMailedReward(Player& me, const std::string& id) {
  return me.tables.chestGameData.GetById(id) ? OpenChest(me, id, me.Stadium().index) : OpenBundle(me, id);
}

Items ClaimMail(Player& me, const std::string& claimEvent, const Arguments& arguments) {
  std::string id = arguments.TextOrEmpty("inboxMessageId");
  bool deleteMessage = arguments.Has("deleteMessage") && arguments.Flag("deleteMessage");

  // The record outlives the message, and a client that claims by itself stops trying only at 409.
  Value records = ListIn(me.Section("rewards"), "inboxRewards");
  if (!FindBy(records, "inboxMessageId", id).IsNone()) Refuse(Code::CONFLICT, "The reward has been claimed");
  Value mail = FindMail(me, id), rewards = mail["payload"]["rewards"];
  // The event has to match just one reward, but the loop below hands out all rewards of the
  // message. One record per message is therefore enough to refuse a second claim.
  if (FindBy(rewards, "claimEvent", claimEvent).IsNone()) Refuse(Code::NOT_FOUND, "There is no such reward");

  Items items;
  Value record = Value::Map({{"inboxMessageId", id}, {"inboxType", mail["type"]}, {"claimed", true}, {"rewardId", ""}});
  Value currencies = ListIn(record, "currency");
  for (const Value& reward : rewards.Items()) {
    if (std::string rewardId = Text(reward["rewardId"]); !rewardId.empty()) {
      Append(items, OpenMailedReward(me, rewardId));
      if (Text(record["rewardId"]).empty()) record.Set("rewardId", rewardId);
    }
    for (const Value& currency : reward["currency"].Items()) {
      Append(items, Give(me, "currency", Text(currency["itemId"]), Number(currency["quantity"])));
      currencies.Add(currency);
    }
  }
  records.Add(record);

  // The screen of a completionist reward never shows it as claimed.
  if (deleteMessage || Text(mail["type"]) == "COMPLETIONIST_REWARD") {
    DeleteMail(me, id);
  } else {
    MarkMailClaimed(me, id);
  }
  return items;
}

Reply ClaimItem(Call& call, const Arguments& arguments) {
  Player& me = call.Me();
  std::string event = arguments.Text("claimEvent");
  // An event other than the two named here is looked for in the message.
  Items items = event == "watchToEarnClaim" ? ClaimClip(me, arguments.Text("watchToEarnId"))
                : event == "timedLoginStep" ? ClaimLoginStep(me)
                                            : ClaimMail(me, event, arguments);
  return ReplyWithProfile(me, {{"claimResult", ToList(items)}});
}

}  // namespace

void JoinLoginCycle(Player& player) {
  const LoginBonus::TimedLoginCycle* cycle = EnabledLoginCycle(player.tables);
  if (!cycle) return player.Section("timedLogin").Erase("current");
  Value current = MapIn(player.Section("timedLogin"), "current");
  std::int64_t step = Number(current["currentStep"]);
  // A player on a valid step keeps his place. He starts over when another cycle is enabled or his
  // step no longer exists, for example step 6 of a cycle cut to 5.
  if (Text(current["id"]) == cycle->id && step >= 1 && step <= std::ssize(cycle->steps)) return;
  current.Set("id", cycle->id);
  current.Set("currentStep", 1);
  // The time of the last claim is kept, so a change of cycle does not skip the wait.
  current.Set("lastClaimTimestamp", Number(current["lastClaimTimestamp"]));
}

NamedRequests ClaimRequests() { return {{"ClaimItem", NamedRequest::Script, ClaimItem}}; }

}  // namespace server
