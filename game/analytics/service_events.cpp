/*
 * Turns the body of an SDK record into the named events and payloads of the analytics client.
 * RecordServiceEvents wraps the body in a RecordBody, prepares the entries that several events
 * share, and then switches on the tag; the builders above it compose the larger payloads. Some
 * values are not in the record: unlock times, card levels and stadium indices come from the loaded
 * game data and the signed-in user, a store's remaining time and translated names by way of
 * AppFacts. Those events therefore have to be recorded while that data is there. Nothing is kept
 * here between calls.
 */
#include "game/analytics/service_events.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/json_tools.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
using Payload = std::vector<Value::Entry>;

// The service knows the kind of every value, so one of another kind counts as missing.
class RecordBody {
 public:
  // Keeps a reference and no copy, so the body has to outlive this object.
  explicit RecordBody(const Value& body) : m_body(body) {}

  // A missing text, map or list comes back as none, but a missing number as 0, so the service
  // cannot tell an absent number from a real zero.
  Value Text(std::string_view key) const { return Of(key, Value::Kind::Text, {}); }
  // The two widths do not stand in for each other: Int gives 0 for a number stored with 64 bits,
  // and Long gives 0 for one with 32.
  Value Int(std::string_view key) const { return Of(key, Value::Kind::Int32, 0); }
  Value Long(std::string_view key) const { return Of(key, Value::Kind::Int64, std::int64_t{0}); }
  Value Map(std::string_view key) const { return Of(key, Value::Kind::Map, {}); }
  Value List(std::string_view key) const { return Of(key, Value::Kind::List, {}); }
  // For comparing and looking up: a missing text becomes an empty string, so callers need no check
  // of their own.
  std::string Words(std::string_view key) const { return Text(key).As<std::string>().value_or(""); }

 private:
  Value Of(std::string_view key, Value::Kind kind, Value otherwise) const {
    // The kind has to match exactly and nothing is converted: the text "5" read with Int gives 0,
    // not 5.
    return m_body[key].GetKind() == kind ? m_body[key].Clone() : otherwise;
  }
  const Value& m_body;
};

// Appends without looking for keys that both have, so the joined parts must keep their keys apart.
Payload operator+(Payload first, const Payload& more) {
  first.insert(first.end(), more.begin(), more.end());
  return first;
}

// ---- Items

std::int64_t UnlockSeconds(const RecordBody& chest) {
  // This is the whole unlock time of the definition, not the rest of a running one. It is turned
  // from milliseconds into seconds, so 10,800,000 becomes 10,800; a chest unknown to the game data
  // gives 0.
  const SDK::ChestDefinition* definition = SDK::LoadedGameData().chestGameData.GetById(chest.Words("id"));
  return definition ? base::MillisecondsToSeconds(definition->unlockTime) : 0;
}

// Looks in the player's collection as it is when the event is made, so the level reported is the
// one of that moment. The result may be null, which CardEntry allows for.
const SDK::CardStatus* OwnedCard(const RecordBody& item) {
  return SDK::SignedInUser().CardCollection().GetCardStatus(item.Words("id"));
}

// Without an owned card the level is none rather than 0. The shards are the amount in this item,
// not what the player holds.
Value CardEntry(const RecordBody& item, const SDK::CardStatus* owned) {
  return Value::Map(
      {{"id", item.Text("id")}, {"level", owned ? Value(owned->level) : Value()}, {"shards", item.Int("amount")}});
}

// What describe makes of each item; none when it makes nothing.
template <class Describe>
Value Described(const Value& items, Describe describe) {
  Value list = Value::List();
  for (const Value& item : items.Items()) {
    // describe returns none for an item of a type that it does not report, and such items are left
    // out.
    if (Value entry = describe(RecordBody(item)); !entry.IsNone()) list.Add(entry);
  }
  // A list in which nothing was described becomes none, so items without a single chest look the
  // same to the service as no items.
  return list.Items().empty() ? Value() : list;
}

// ---- Payloads

Payload TutorialOf(const RecordBody& b) { return {{"id", b.Text("ftue_id")}, {"tag", b.Text("ftue_tag")}}; }

// The step's name is expected to be a number written as text, such as "7"; the result is empty
// when it is not.
std::optional<std::int32_t> StepOf(const RecordBody& b) { return base::IntOf(b.Words("ftue_step_name")); }

Payload TutorialStepOf(const RecordBody& b) {
  Payload payload = TutorialOf(b);
  // A step that is no number leaves the key out altogether, whereas tutorialCompleted sends 0 for
  // it.
  if (const std::optional<std::int32_t> step = StepOf(b)) payload.emplace_back("step_id", *step);
  return payload + Payload{{"microstep_id", b.Text("microstep_id")}, {"microstep_tag", b.Text("microstep_tag")}};
}

// The kinds differ from those of a finished match: here is_bot_opponent is a text and
// opponent_stadium passes through as it is, there the flag is an Int and the stadium is looked up.
// Since RecordBody converts nothing, the wrong accessor would quietly send 0 or none.
Payload MatchmakingOf(const RecordBody& b) {
  return {{"trophies_before", b.Int("player_trophies")},
          {"waiting_time", b.Long("time_to_match")},
          {"event_tier", b.Int("event_tier")},
          {"id", b.Text("match_id")},
          {"opponent_player_id", b.Text("opponent_player_id")},
          {"opponent_level", b.Text("opponent_level")},
          {"opponent_xp", b.Text("opponent_xp")},
          {"opponent_stadium", b.Text("opponent_stadium")},
          {"stadium", b.Int("stadium")},
          {"type", b.Text("type")},
          {"result", b.Text("result")},
          {"is_bot_opponent", base::IntOf(b.Words("is_bot_opponent")).value_or(0)},  // a text, once one is found
          {"streak_skill_rating", b.Int("streak_skill_rating")}};
}

// The record names the stadium by its id, the service by its index.
std::int32_t IndexOfStadium(const std::string& id) {
  // An id that is not among the stadiums gives 0.
  const std::vector<SDK::StadiumDataObject>& stadiums = SDK::LoadedGameData().stadium.Stadiums();
  auto stadium = std::ranges::find(stadiums, id, &SDK::StadiumDataObject::id);
  return stadium == stadiums.end() ? 0 : stadium->index;
}

Payload FinishedMatchOf(const RecordBody& b) {
  // Only chests are reported from the items. Their origin is the stadium the player is in when the
  // event is made, since it is not read from the item.
  const Value chests = Described(b.List("items"), [](const RecordBody& item) {
    if (item.Words("type") != "chest") return Value();
    return Value::Map({{"id", item.Text("id")},
                       {"remaining_time", UnlockSeconds(item)},
                       {"origin_stadium_id", SDK::SignedInUser().CurrentStadiumIndex()}});
  });
  // On the left is the service's key, on the right the record's. They often differ: start_trophies
  // goes out as trophies_before, and match_result as result.
  return {{"id", b.Text("match_id")},
          {"opponent_player_id", b.Text("opponent_id")},
          {"event_tier", b.Int("event_tier")},
          {"type", b.Text("match_type")},
          {"event_id", b.Text("event_id")},
          {"result", b.Text("match_result")},
          {"trophies_obtained", b.Int("trophies_earned")},
          {"trophies_before", b.Int("start_trophies")},
          {"match_time", b.Int("match_time")},
          {"overtime_time", b.Int("overtime_time")},
          {"opponent_stadium", IndexOfStadium(b.Words("opponent_stadium"))},
          {"opponent_level", b.Text("opponent_level")},
          {"opponent_rank", b.Text("opponent_rank")},
          {"stats", b.Map("stats")},
          {"stats_sum", b.Map("stats_sum")},
          {"opponent_stats", b.Map("opponent_stats")},
          {"opponent_stats_sum", b.Map("opponent_stats_sum")},
          {"chest", chests},
          {"is_bot_opponent", b.Int("is_bot_opponent")}};
}

Payload OpenedChestOf(const RecordBody& b) {
  const Value items = b.List("items");
  // Without items both stay none. With items but no card or currency among them they go out empty,
  // unlike the lists from Described.
  Value cards = items.IsNone() ? Value() : Value::List(), currencies = items.IsNone() ? Value() : Value::Map();
  for (const Value& each : items.Items()) {
    const RecordBody item(each);
    if (item.Words("type") == "card") cards.Add(CardEntry(item, OwnedCard(item)));
    if (item.Words("type") != "currency") continue;
    // Amounts of one currency are added up: items with 50 and 30 of it give 80. The first one
    // finds no entry yet and starts from 0.
    const std::int32_t before = currencies[item.Words("id")].As<std::int32_t>().value_or(0);
    // Int has 0 for a missing amount, so there is a value to dereference.
    currencies.Set(item.Words("id"), before + *item.Int("amount").As<std::int32_t>());
  }
  return {{"id", b.Text("id")},
          {"origin_stadium_id", b.Int("stadium")},
          {"currency_before", b.Map("currency_before")},
          {"cards", cards},
          {"obtained_currency", currencies}};
}

// The low half of the milliseconds, which makes -1 of a store that never closes.
std::int32_t TimeLeftIn(const std::string& storeId, const AppFacts& facts) {
  // Without a list of shown stores the time is 0, and the store's id is not checked at all.
  const std::optional<std::vector<std::string>> shown = facts.shownStores();
  if (!shown) return 0;
  const SDK::StoreGameData& stores = SDK::Analytics::Require(SDK::RunningCore().StoreGameData(), "stores");
  auto store = std::ranges::find(stores.StoreData(), storeId, &SDK::StoreDefinition::storeId);
  // The store has to be both defined in the game data and shown now. Otherwise the exception
  // leaves PurchaseOf before anything is recorded, so the purchase sends no event.
  if (store == stores.StoreData().end() || !std::ranges::count(*shown, storeId)) {
    throw std::runtime_error(fmt::format("There is no store {}", storeId));
  }
  // The result stays in milliseconds, while the remaining_time of a chest in the same purchase is
  // in seconds. Times below 2^31 milliseconds, about 24.8 days, pass unchanged.
  return static_cast<std::int32_t>(stores.RemainingTime(*store));
}

Payload PurchaseOf(const RecordBody& b, const AppFacts& facts) {
  // Cards and chests are described, each in its own form, and items of other types are dropped.
  // The chests carry no origin stadium here, as they do after a match.
  const Value details = Described(b.List("details"), [](const RecordBody& item) {
    if (item.Words("type") == "card") return CardEntry(item, OwnedCard(item));
    if (item.Words("type") != "chest") return Value();
    return Value::Map({{"id", item.Text("id")}, {"remaining_time", UnlockSeconds(item)}});
  });
  return {{"currency_before", b.Map("currency_before")},
          {"details", details},
          {"id", b.Text("spend_target")},
          {"items_left", b.Int("items_left")},
          {"obtained_currency", b.Map("obtained_currency")},
          {"remaining_time", TimeLeftIn(b.Words("storeId"), facts)},
          {"currency_spent", b.Map("currency_spent")},
          {"type", b.List("type")}};
}

Payload ChallengeOf(const RecordBody& b, const AppFacts& facts) {
  // A term that comes back unchanged counts as untranslated, and the bare id is the name then: for
  // "win_3" the term is "DailyChallenges/win_3_name", and the service gets either its translation
  // or "win_3".
  const std::string id = b.Words("achievement_name"), term = fmt::format("DailyChallenges/{}_name", id);
  const std::string name = facts.translate(term);
  return {{"id", b.Text("achievement_name")}, {"name", name == term ? id : name}};
}

Payload ChallengeGoalOf(const RecordBody& b) {
  return {{"progress_required", b.Int("progress_required")},
          {"progress_type", b.Text("progress_type")},
          {"type", "dailyChallenge"}};
}

void LogDiveData(std::string_view eventName, const Payload& payload) {
  base::Logger::Log("Rozi Event name: {} Data:", eventName);
  for (const auto& [key, value] : payload) base::Logger::Log("{} : {}", key, base::TextOf(value));
}

}  // namespace

// The payload is complete before record is called, so an exception while it is built means that
// this event is not sent.
void RecordServiceEvents(services::IAnalyticsClient& client, SDK::Analytics::EventTag tag, const Value& body,
                         const AppFacts& facts) {
  const RecordBody b(body);
  using enum SDK::Analytics::EventTag;
  auto record = [&](const char* name, Payload payload) {
    // Logging comes first because the payload is moved away below. An aborted match is called
    // checksumError in the log, though the client gets errorCreated.
    if (LogDiveBodyData) LogDiveData(tag == Match_abortError ? "checksumError" : name, payload);
    client.RecordEvent(name, Value::Map(std::move(payload)));
  };
  // These are built for every tag, whether it uses them or not; a key that the body lacks merely
  // gives none.
  const Value::Entry before{"currency_before", b.Map("currency_before")},
      spent{"currency_spent", b.Map("currency_spent")}, obtained{"obtained_currency", b.Map("obtained_currency")},
      bundle{"chest", b.Text("bundle_id")};
  // The record of a claimed reward spells this key differently, but the service gets season_id in
  // either case.
  const Value season = b.Text(tag == Division_reward_claimed ? "seasonId" : "season_id");
  // The chest is a map with an id here, whereas the bundle above sends it as a plain text under
  // the same key.
  const Payload division{{"group_id", b.Text("group_id")}, {"name", b.Text("name")}, {"season_id", season}},
      prize{{"chest", Value::Map({{"id", b.Text("chest")}})}}, rank{{"rank", b.Int("rank")}};

  switch (tag) {
    // A screen view has its own call on the client and does not pass through record, so it does
    // its own logging.
    case Menu_nav: {
      const Payload payload{{"screen", b.Text("scene_to")}};
      if (LogDiveBodyData) LogDiveData("screenViewed", payload);
      return client.RecordScreenView(base::GetValueOrDefault<std::string>(Value::Map(payload), "screen"));
    }
    // Also bypasses record, so these errors do not show up in the payload log.
    case Error:
      return client.RecordError(b.Words("error_code"), b.Words("error_message"));
    case Ftue_startFirstTime:
      return record("tutorialStarted", TutorialOf(b));
    case Ftue_step_completed:
      return record("tutorialStepCompleted", TutorialStepOf(b));
    case Ftue_complete:
      // The key is sent even when the step is no number, with 0 in its place.
      return record("tutorialCompleted", TutorialOf(b) + Payload{{"step_id", StepOf(b).value_or(0)}});
    case Match_finish:
      return record("matchFinished", FinishedMatchOf(b));
    case Event_opt_in:
      return record("eventJoined",
                    {{"id", b.Text("event_name")}, {"total_tiers", b.Int("total_tiers")}, before, spent});
    // The record supplies only the three ids; the code and the description are fixed here.
    case Match_abortError:
      return record("errorCreated", {{"match_id", b.Text("matchId")},
                                     {"opponent_id", b.Text("opponent_id")},
                                     {"player_id", b.Text("player_id")},
                                     {"code", static_cast<std::int32_t>(SDK::ErrorCodesCore::ChecksumError)},
                                     {"description", "Checksum error happened!"}});
    // The one tag that makes two events; matchLoadingStarted goes first, with the same match id.
    case Matchmaking_complete:
      record("matchLoadingStarted", {{"id", b.Text("match_id")}});
      return record("matchMakingCompleted", MatchmakingOf(b));
    case Currency_spent:
      return record("itemPurchased", PurchaseOf(b, facts));
    case Prize_acceleration:
      return record("eventPrizeAccelerationPurchased",
                    {{"id", b.Text("id")}, {"time_left", b.Long("remaining_time")}, before, spent});
    case Card_upgrade:
      return record("cardUpgraded", {before,
                                     {"id", b.Text("card_id")},
                                     {"level_after", b.Int("level_after")},
                                     {"level_before", b.Int("level_before")},
                                     spent,
                                     {"type", b.Text("upgrade_type")},
                                     {"position", "unsupported"}});
    // Rewards from any other source record nothing.
    case Game_reward:
      if (b.Words("reward_source") == "achievement") {
        record("achievementCompleted", {bundle, {"id", b.Text("achievement_name")}, before, obtained});
      } else if (b.Words("reward_source") == "daily_challenge") {
        record("challengeRewardClaimed",
               Payload{bundle, before} + ChallengeOf(b, facts) + Payload{obtained} + ChallengeGoalOf(b));
      }
      return;
    case Reward_open:
      return record("chestOpened", OpenedChestOf(b));
    case Player_improve:
      if (b.Words("improve_type") != "levelup") return;
      // The client is given the level before the rise, ahead of the event: going from 4 to 5 sets
      // 4 here and sends 5 as level_after. Other improvements have returned by now and leave the
      // client's level alone.
      client.SetPlayerLevel(*b.Int("previous_player_level").As<std::int32_t>());
      return record("levelUp", {{"level_after", b.Int("new_player_level")}});
    case Stadium_unlock:
      return record("stadiumUnlocked", {{"stadium", b.Int("stadium")}});
    case Event_tier_completed:
      // The chest is a map in this record and passes through whole.
      return record("eventTierCompleted", {{"card", "Not supported until reward is claimed!"},
                                           {"chest", b.Map("chest")},
                                           before,
                                           {"is_last_tier", b.Int("is_last_tier")},
                                           {"event_tier", b.Int("event_tier")},
                                           {"id", b.Text("event_name")},
                                           obtained,
                                           {"total_tiers", b.Int("total_tiers")}});
    case Division_won:
      return record("divisionWon", division + prize);
    case Division_inbox_message_reward:
      return record("inboxMessageRewardReceived", division + prize + rank);
    case Division_reward_claimed:
      return record("divisionRewardClaimed", division + prize + rank);
    case Division_promoted:
      return record("divisionPlayerPromoted", division + rank);
    case Division_demoted:
      return record("divisionPlayerDemoted", division + rank);
    case Challenge_started:
      return record("challengeStarted", ChallengeOf(b, facts) + ChallengeGoalOf(b));
    case Challenge_completed:
      return record("challengeCompleted", ChallengeOf(b, facts) + ChallengeGoalOf(b));
    // Tags that the service has no event for are dropped without a word.
    default:
      return;
  }
}

}  // namespace Kalvon::ZarnVorda
