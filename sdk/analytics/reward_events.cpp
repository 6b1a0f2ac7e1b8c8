// Currencies, rewards and purchases.

#include "platform/base/dictionary_tools.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/chest.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::Analytics {
namespace {

// For a goal that gives a bundle: an achievement or a daily challenge.
Value WithGoal(Value body, const std::string& id, const std::string& bundle) {
  // A daily challenge also puts its id under achievement_name. The wallet is read while the body
  // is built, so currency_before is right only if the bundle has not been credited yet.
  return base::MergeDictionary(body, Value::Map({{"bundle_id", bundle},
                                                 {"achievement_name", id},
                                                 {"currency_before", CurrencyMap()},
                                                 {"obtained_currency", GetCurrenciesFromBundleId(bundle)}}));
}

// The occasion's arguments choose the overload of CreateReward: an event id with a step index, an
// achievement, a challenge or a match. Without rewards the result is false before Attempt is
// entered, so nothing is sent and no failure is logged.
template <class... Occasion>
bool SendReward(std::string_view operation, RewardSource source, const std::vector<Item>& rewards,
                const Occasion&... occasion) {
  return !rewards.empty() && Attempt(operation, [&] {
    return SendEconomyEvent(EventTag::Game_reward,
                            CreateReward(source, SignedInUser().CurrentStadiumIndex(), rewards, occasion...));
  });
}

Value CurrencyGainedSince(const Value& before) {
  // The wallet of now less the earlier one: 100 gold before and 150 now give 50. The gain must
  // therefore be in the wallet already, and before must have the form that CurrencyMap gives.
  return ToDictionary(SignedInUser().Currency().SubtractResourcesResult(CurrencyData(before).CurrencyById()));
}

// A card that is missing from the collection is still reported, at level 1 and with a warning in
// the log. The shards are the amount just received, not what the collection holds.
Value ClaimedCard(const Item& card) {
  const CardStatus* owned = SignedInUser().CardCollection().GetCardStatus(card.id);
  if (!owned) Logger::LogWarning("User received card through TimedLoginBonus but card is not found in collection");
  return Value::Map({{"id", card.id}, {"level", owned ? owned->level : 1}, {"shards", card.amount}});
}

}  // namespace

Value CurrencyMap() { return SignedInUser().Currency().SortedResourcesValue(); }

Value CreateCurrenciesBody() {
  CurrencyData::Amounts wallet = SignedInUser().Currency().SortedResources();
  // Currencies at 0 or below are left out: 5 gold and 0 gems give gold alone.
  std::erase_if(wallet, [](const auto& amount) { return amount.second < 1; });
  return ToDictionary(wallet);
}

Value GetCurrenciesFromBundleId(std::string_view bundleId) {
  Value currencies = Value::Map();
  // What a bundle holds depends on the stadium, and the user's current one is taken, not the one
  // where the bundle was won. A bundle without contents gives an empty map and no error.
  auto contents = LoadedGameData().bundleContentData.GetContentById(bundleId, SignedInUser().CurrentStadiumIndex());
  for (const BundleContentDefinition& entry : contents.value_or(BundleContents())) {
    if (entry.itemType != "currency") continue;
    // Entries of one currency add up: 50 gold and 25 gold give 75. The first entry finds no number
    // in the map yet, hence the 0 to start from.
    currencies.Set(entry.itemId, currencies[entry.itemId].As<std::int64_t>().value_or(0) + entry.quantity);
  }
  return currencies;
}

Value CreateCurrencySpend(const InstantUnlockCost& cost) {
  return Value::Map({{cost.currency, Saturate(cost.amount)}});
}

Value CreateRewardList(const std::vector<Item>& rewards) {
  Value list = Value::List();
  for (const Item& item : rewards) {
    // Numbers start at 1 and are part of the keys, so the second item has reward_type_2,
    // reward_name_2 and reward_amt_2 in a map of its own.
    std::string number = std::to_string(list.Items().size() + 1);
    list.Add(Value::Map({{"reward_type_" + number, item.type},
                         {"reward_name_" + number, item.id},
                         {"reward_amt_" + number, item.amount}}));
  }
  return list;
}

Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards) {
  // The last four keys are there as none from the start, so a reward has them whatever its
  // occasion. The other overloads begin with this body and fill in those that they know.
  return Value::Map({{"reward_source", LowerName(source)},
                     {"stadium", stadium},
                     {"rewards", CreateRewardList(rewards)},
                     {"items", ItemsAsValue(rewards)},
                     {"match_type", Value()},
                     {"bundle_id", Value()},
                     {"event_tier", Value()},
                     {"achievement_name", Value()}});
}

Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   std::string_view eventId, std::int32_t stepIndex) {
  Value body = CreateReward(source, stadium, rewards);
  // An event that is not in the game data is no error: match_type and bundle_id stay none, while
  // event_id and event_tier are still set below.
  const EventDefinition* event = LoadedGameData().events.definitions.Find(eventId);
  if (event) body.Set("match_type", event->matchTypeId);
  if (event && event->stepsDefinition) {
    // A step is found by its index field and not by its place in the list. The loop does not stop
    // at a match, so that a second step with the same index is noticed.
    for (const EventStepDefinition& step : event->stepsDefinition->steps) {
      if (step.index != stepIndex) continue;
      // A bundle_id that is no longer none shows that an earlier step had this index, since the
      // body begins with none.
      if (!body["bundle_id"].IsNone()) throw std::runtime_error("Two steps of the event have one index");
      body.Set("bundle_id", step.eventReward);
    }
  }
  body.Set("event_id", eventId);
  body.Set("event_tier", stepIndex);
  return body;
}

Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const AchievementDefinition& achievement) {
  return WithGoal(CreateReward(source, stadium, rewards), achievement.id, achievement.bundle);
}

Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const DailyChallengesDefinition& challenge) {
  // Adds the goal's keys first, then the two that only a challenge has: the value to reach and the
  // field in which progress is counted.
  Value body = WithGoal(CreateReward(source, stadium, rewards), challenge.id, challenge.bundle);
  body.Set("progress_required", challenge.value);
  body.Set("progress_type", challenge.field);
  return body;
}

Value CreateReward(RewardSource source, std::int32_t stadium, const std::vector<Item>& rewards,
                   const MatchController& match) {
  Value body = CreateReward(source, stadium, rewards);
  // Only the first chest among the rewards gives the bundle_id. The end of the list is checked
  // before the item is used, and without a chest, or with one that the game data does not know,
  // the key stays none.
  auto item = std::ranges::find(rewards, "chest", &Item::type);
  const ChestDefinition* chest = item == rewards.end() ? nullptr : LoadedGameData().chestGameData.GetById(item->id);
  if (chest) body.Set("bundle_id", chest->bundle);
  if (match.Setup()) body.Set("match_type", match.Setup()->id);
  return body;
}

Value CreateOpenReward(const ChestUnlockResult& opened, RewardSource source, std::int32_t stadium) {
  // The chest must be there, as its id names the record; without it this throws. currency_before
  // is the wallet while the body is built, so it is the balance before opening only if the rewards
  // have not been credited yet.
  return base::MergeDictionary(
      Value::Map({{"id", Require(opened.chest.get(), "chest").ItemId()}, {"currency_before", CurrencyMap()}}),
      CreateReward(source, stadium, opened.rewards.Items()));
}

Value CreateWatchToEarnRewardData(std::string_view rewardId) {
  // An empty id goes out as none, so that a record can tell "no reward" from a reward with a name.
  return Value::Map(
      {{"id", rewardId.empty() ? Value() : Value(rewardId)}, {"remaining_time", 0}, {"origin_stadium_id", 0}});
}

bool SendGameReward(const MatchController& match) {
  // Checks for rewards before they are used, so a match without any gives false and no event.
  // SendMatchFinish calls this itself; a further call for the same match would send the reward
  // twice.
  return match.Rewards() && SendReward("SendRewardMatchFinish", RewardSource::Chest, match.Rewards()->Items(), match);
}

bool SendGameReward(std::string_view eventId, std::int32_t stepIndex, const std::vector<Item>& rewards) {
  return SendReward("SendGameReward (Event) ", RewardSource::Event, rewards, eventId, stepIndex);
}

bool SendGameReward(const AchievementDefinition& achievement, const std::vector<Item>& rewards) {
  return SendReward("SendGameReward (Achievement) ", RewardSource::Achievement, rewards, achievement);
}

bool SendGameReward(const DailyChallengesDefinition& challenge, const std::vector<Item>& rewards) {
  return SendReward("SendGameReward (Daily_challenge) ", RewardSource::Daily_challenge, rewards, challenge);
}

bool SendStorePurchase(std::string_view currencyName, std::int32_t currencyAmount, std::string_view spendTarget,
                       const std::vector<Item>& rewards, std::string_view storeId) {
  return Attempt("SendStorePurchase", [&] {
    // obtained takes in the currencies among the rewards only, while types gets one entry for each
    // item, repeats included: two cards and some gold give card, card, currency.
    CurrencyData obtained, spent;
    Value types = Value::List();
    for (const Item& item : rewards) {
      if (item.type == "currency") obtained.ModifyCurrency(item.id, item.amount);
      types.Add(item.type);
    }
    if (!currencyName.empty()) spent.ModifyCurrency(currencyName, currencyAmount);  // a gift may have no price at all
    // rewards and details hold the same items, once as numbered maps and once in the form that
    // ItemCollection reads. currency_before is the wallet at this moment, so the call has to come
    // before the purchase changes it.
    return SendEconomyEvent(EventTag::Currency_spent,
                            Value::Map({{"currency_name", currencyName},
                                        {"currency_amt", currencyAmount},
                                        {"spend_target", spendTarget},
                                        {"rewards", CreateRewardList(rewards)},
                                        {"currency_before", CurrencyMap()},
                                        {"details", ItemsAsValue(rewards)},
                                        {"items_left", static_cast<std::int32_t>(rewards.size())},
                                        {"obtained_currency", ToDictionary(obtained.CurrencyById())},
                                        {"storeId", storeId},
                                        {"currency_spent", ToDictionary(spent.CurrencyById())},
                                        {"type", types}}));
  });
}

// The caller's eventData must bring a currency_before from before the claim, and the bonus must be
// in the wallet by now, since the gain is the difference of the two. Its other keys go out as they
// came.
bool SendEventTimedLoginClaimed(const ItemCollectionResult& result, Value eventData) {
  return RecordEvent("TimedBonusClaimed", [&] {
    Value cards = Value::List();
    for (const Item& item : result.collection.Items()) {
      // Only cards are listed one by one; what the bonus gave in currency shows in
      // obtained_currency.
      if (item.type == "card") cards.Add(ClaimedCard(item));
    }
    eventData.Set("obtained_currency", CurrencyGainedSince(eventData["currency_before"]));
    eventData.Set("cards", cards);
    return eventData;
  });
}

bool SendWatchToEarnAdStarted(std::string_view placementId) {
  // Logged ahead of the sending, so the line shows that the call was made even if the event then
  // fails.
  Logger::Log("adStarted Ad event called.");
  return RecordEvent("adStarted", "Failed to send Ad Started analytics event.", [&] {
    return Value::Map({{"id", placementId}});
  });
}

bool SendWatchToEarnAdFinished(std::string_view placementId, const Value& rewardData, const Value& currencyBefore) {
  Logger::Log("adFinished Ad event called.");
  return RecordEvent("adFinished", "Failed to send Ad Finished analytics event.", [&] {
    // The gain is measured against currencyBefore, which must be taken before the ad's reward is
    // credited, and this call must come after it. Called too early, it reports no gain from the
    // ad.
    return Value::Map({{"id", placementId},
                       {"chest", rewardData},
                       {"currency_before", currencyBefore},
                       {"obtained_currency", CurrencyGainedSince(currencyBefore)}});
  });
}

}  // namespace Kalvon::SDK::Analytics
