/*
 * Gathers the player's state for the analytics client: SetDiveHeaders writes the values that
 * accompany events, and LaunchParameters builds the map for the launch report. The helpers each
 * turn one source into a Value and answer with none, an empty list or a partial map when that
 * source is missing, so a gap does not stop the report. Nothing is cached here; each call reads
 * the user, core and game data again.
 */
#include "game/analytics/player_reports.h"

#include "platform/base/dictionary_tools.h"
#include "platform/base/json_tools.h"
#include "sdk/analytics/analytics_bodies.h"
#include "sdk/analytics/analytics_sources.h"
#include "sdk/core/connection_monitor.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/config/experiments.h"
#include "sdk/social/division.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
namespace Analytics = SDK::Analytics;

// An empty badge becomes none, so the header holds either a real version or nothing, not an empty
// text.
Value BundleVersion(const SDK::CoreConfig& config) {
  const Value& source = config.assetBundles.SourceData();
  if (source.IsNone()) return {};
  const std::string badge = base::GetValueOrDefault<std::string>(source["android"], "badge");
  return badge.empty() ? Value() : Value(badge);
}

// Without a monitor both keys stay, with none as value; a 0 would read as a measured time.
Value PingTimes(const SDK::ConnectionMonitor* monitor) {
  return Value::Map({{"photon", monitor ? Value(monitor->OnlineSessionRTT()) : Value()},
                     {"kalvon", monitor ? Value(monitor->BackendRTT()) : Value()}});
}

Value ExperimentList(const SDK::Experiments* experiments) {
  Value list = Value::List();
  const SDK::ExperimentData* variants = experiments ? experiments->ExperimentVariants() : nullptr;
  if (!variants) return list;
  for (const auto& [name, variant] : variants->experimentInfo) {
    list.Add(Value::Map({{"id", name.empty() ? Value() : Value(name)},
                         {"group", variant.empty() ? "unassigned" : variant},
                         {"provider", "playfab"}}));
  }
  return list;
}

// An empty map means that the division is not initialised. After that group_id, season_id and
// running are always set, while the name needs a matching definition.
Value CurrentDivision(const SDK::User& user, const SDK::GameData& data) {
  Value map = Value::Map();
  SDK::Division& division = user.Division();
  if (!division.Initialized()) return map;
  if (const SDK::DivisionDefinition* definition = data.divisions.definitions.Find(division.DivisionId())) {
    map.Set("name", definition->name);
  }
  const Value active = division.DivisionActiveDataToDictionary(false);
  for (const char* key : {"group_id", "season_id"}) {
    // The ids are turned into text whatever type they arrive in; a missing one is sent as none.
    map.Set(key, active[key].IsNone() ? Value() : Value(base::TextOf(active[key])));
  }
  const SDK::Division::Ranking& ranking = division.DivisionPlayers();
  // A player who is not in the ranking gets neither rank nor trophy count, so he cannot be
  // mistaken for one with zero.
  if (auto own = std::ranges::find(ranking, user.PlayFabId(), &SDK::DivisionGroupRank::playerId);
      own != ranking.end()) {
    map.Set("rank", own->rank);
    map.Set("weekly_trophy_count", own->skillRating);
  }
  map.Set("running", division.IsLoadedDivisionSeasonActive() ? 1 : 0);
  return map;
}

Value GetPlayerUnassignedCards(const SDK::User& user) {
  SDK::CardTemplates cards;
  for (const SDK::CardStatus& card : user.CardCollection().CollectedCards()) {
    // Slot 0 is a valid place in a deck and a negative answer means that the card is not there,
    // hence >= 0.
    auto holds = [&](const SDK::Deck& deck) { return deck.GetCardSlot(card.name) >= 0; };
    if (std::ranges::any_of(user.Decks(), holds)) continue;
    if (const SDK::CardTemplate* owned = user.CardCollection().GetCurrentlyOwnedCardTemplate(card.name)) {
      cards.push_back(owned);
    }
  }
  return Value::Map({{"deck_type", "unassigned"}, {"cards", Analytics::FormatCardTemplateList(cards)}});
}

Value GetPlayerDecks(const SDK::User& user) {
  Value decks = Value::List();
  for (const SDK::Deck& deck : user.Decks()) Analytics::AddDeckToDictDive(decks, deck);
  // Cards that are in no deck follow as a last entry of their own, which is added even when its
  // list is empty.
  decks.Add(GetPlayerUnassignedCards(user));
  return decks;
}

Value TimedChestList(const SDK::User& user) {
  Value list = Value::List();
  for (const std::shared_ptr<SDK::IUnlockable>& chest : user.ChestCollection().GetTimedChests()) {
    // A chest that is not being unlocked yet reports its full duration. The division below drops
    // the remainder: 5999 is sent as 5.
    const std::int64_t time = chest->Unlocking() ? chest->RemainingTime() : chest->ProcessTotalTime();
    list.Add(
        Value::Map({{"id", chest->Type()}, {"remaining_time", time / 1000}, {"origin_stadium_id", chest->Stadium()}}));
  }
  return list;
}

}  // namespace

void SetDiveHeaders(services::IAnalyticsClient& client) {
  const SDK::Core& core = SDK::RunningCore();
  const SDK::User& user = SDK::SignedInUser();
  const SDK::GameData& data = SDK::LoadedGameData();
  client.SetPlayerLevel(user.ExperienceLevel());
  client.SetPlayerExperience(user.Experience());
  // The version must exist, so it goes through Require before its build number is read. The
  // monitor and the experiments may be null; their helpers deal with that.
  client.SetHeaderParameter("build_number", Analytics::Require(core.Version(), "version").buildNumber);
  client.SetHeaderParameter("version_deploy_number", data.versionDeployNumber);
  if (!core.Config().offlineMode) client.SetHeaderParameter("bundle_ver", BundleVersion(core.Config()));
  client.SetHeaderParameter("ping_time", PingTimes(core.ConnectionMonitor()));
  client.SetHeaderParameter("stadium", user.CurrentStadiumIndex());
  client.SetHeaderParameter("experiment", ExperimentList(core.Experiments()));
  client.SetHeaderParameter("current_division", CurrentDivision(user, data));
}

Value LaunchParameters(const AppFacts& facts, const std::optional<services::Attribution>& attribution) {
  const SDK::User& user = SDK::SignedInUser();
  const Value launch = facts.appLaunchSettings();
  // The callbacks in AppFacts have defaults, so they are called without a test. A response time
  // that is missing or is no integer is sent as 0, and without an attribution a fixed text stands
  // in for the device id.
  return Value::Map(
      {{"is_notification_on", facts.areNotificationsEnabled() ? 1 : 0},
       {"adid", attribution ? attribution->deviceId : "Not available in Editor mode."},
       {"all_decks", GetPlayerDecks(user)},
       {"chests", TimedChestList(user)},
       {"currency", user.Currency().SortedResourcesValue()},
       {"login_type", user.GetLoginType()},
       {"remote_config_endpoint_name", launch["remote_config_endpoint_name"]},
       {"remote_config_response_time", launch["remote_config_response_time"].As<std::int32_t>().value_or(0)},
       {"query_string_params", facts.deepLinkQuery()}});
}

}  // namespace Kalvon::ZarnVorda
