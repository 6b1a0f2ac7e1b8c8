/*
 * The constructor puts Serve in the path of backend requests and starts the game only after that,
 * so even the requests of the start are recorded. Serve files a request's arguments in sent and
 * then looks in answers: a text found there goes back as the reply, otherwise the request is
 * passed on. ReportMatch sends a made-up result to the backend and then refreshes the profile, so
 * a test can read what the match changed as soon as the call returns. The event handlers that
 * Watch adds fill itemSources and measured while the game runs.
 */
#pragma once
// A started game whose test sees what is asked of the backend, may answer in its place,
// and reports matches without playing them.

#include <gmock/gmock.h>

#include <map>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/services/hub.h"
#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/backend/backend_client.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/match/match_stats.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/started_game.h"

using namespace Kalvon::SDK;
using testing::_, testing::AllOf, testing::AnyOf, testing::Contains, testing::Each, testing::ElementsAre, testing::Ge,
    testing::HasSubstr, testing::IsEmpty, testing::Key, testing::Le, testing::Not, testing::Optional, testing::Pair,
    testing::SizeIs, testing::StartsWith, testing::Test;

// Being a base::Lifetime lets a LiveGame be named as the owner of event handlers, by Watch with
// *this and by tests with the game itself.
class LiveGame : public StartedGame, public base::Lifetime {
 public:
  // The base is told not to start, because its constructor runs before the maps and lists of this
  // class exist and before intercept is set. A start from there would send requests past Serve and
  // let handlers write into members that are not yet built.
  explicit LiveGame(bool start = true) : StartedGame({.start = false, .prepare = [this](Core& core) { Watch(core); }}) {
    intercept = [this](const services::Request& request) { return Serve(request.arguments); };
    if (start) Start();
  }
  // Stops the game while the members below still exist. They are destroyed before the base's
  // destructor runs, and the handlers and intercept write into them through this.
  ~LiveGame() { Stop(); }

  // By the request's name: the envelopes that stand in for the server's, and the arguments of all that were sent.
  std::map<std::string, std::string> answers;
  // Looking up a name that was never sent adds an empty list, so sent["EnterEvent"] can be tested
  // for emptiness without a check for the key.
  std::map<std::string, std::vector<Value>> sent;

  std::vector<std::string> itemSources;         // of every OnItemsReceived
  std::map<Analytics::EventTag, int> measured;  // analytics events

  // Takes the JSON text of a list. The answer stays in place, so later requests for GetBadges get
  // the same list until a test changes answers.
  void ListBadges(const std::string& badges) {
    answers["GetBadges"] = R"({"code": 200, "message": "", "payload": {"badges": )" + badges + "}}";
    Await(GetCore().NotificationTracker()->UpdateNotifications());
  }
  NotificationPtr Badge(const std::string& id) const { return GetCore().NotificationTracker()->TryGetNotification(id); }
  std::vector<std::string> BadgeIds(const std::string& type) const {
    std::vector<std::string> ids;
    for (const NotificationPtr& badge : GetCore().NotificationTracker()->Notifications()) {
      if (badge->Type() == type) ids.push_back(badge->ID());
    }
    return ids;
  }

  int Coins() const { return User().Currency().GetCurrencyValue("CM"); }
  int Gems() const { return User().Currency().GetCurrencyValue("LG"); }
  void RefreshProfile() { Await(User().RefreshProfileAsync()); }

  // The counts are what the player's team did: {"touchdown": 3}.
  void ReportMatch(const std::string& event, bool isWon, std::string_view counts = "{}") {
    MatchStats stats;
    // Counting up first gives match1, match2 and so on, so no two reports of one game share an id.
    stats.matchId = "match" + std::to_string(++m_matches);
    stats.event = stats.matchType = event;
    stats.playerId = User().PlayFabId();
    stats.startedAt = stats.finishedAt = base::DateTime::Now();
    stats.teams = {{{{stats.playerId, "", {}}}}, {{{"opponent", "", {}}}}};
    // The player is on team 0, so a win is 21 to 7 and a loss 0 to 7; a draw cannot be reported.
    stats.teamResults = {isWon ? 21 : 0, 7};
    stats.teamStatChestPoints = {0, 0};
    // The counts sit under team, player and "other": {"touchdown": 3} becomes {"teams": {"0":
    // {"<player id>": {"other": {"touchdown": 3}}}}}.
    const Value team = Value::Map({{stats.playerId, Value::Map({{"other", Json(counts)}})}});
    stats.statistics = Value::Map({{"teams", Value::Map({{"0", team}})}});
    EXPECT_TRUE(Await(GetCore().BackendClient()->MatchEnd(stats, Transaction())).success);
    RefreshProfile();
  }

  // Into this test's own content store, which begins with the shipped articles.
  void Publish(const std::string& path, std::string_view text) {
    namespace fs = std::filesystem;
    const fs::path store = Folder() / "data/content";
    // The store begins as a link to the shipped articles, and writing through it would change
    // those. The first call replaces the link by a directory with copies; later calls find a
    // directory and go straight to the write. The target has to be read before the link is
    // removed.
    if (fs::is_symlink(store)) {
      const fs::path shipped = fs::read_symlink(store);
      fs::remove(store);
      fs::create_directory(store);
      for (auto part : {"news", "home-banners", "support"}) {
        fs::copy(shipped / part, store / part, fs::copy_options::recursive);
      }
    }
    base::WriteFile(store / path, text);
  }

 private:
  void Watch(Core& core) {
    core.OnItemsReceivedEvent.Add(*this, [this](const auto&, const auto& source) { itemSources.push_back(source); });
    // The handler has to return a bool. The count is at least 1 after the increment, so the
    // comparison gives true.
    core.AnalyticsDispatcher().OnSendEvent.Add(
        *this, [this](Analytics::EventTag tag, const auto&, const auto&) { return ++measured[tag] > 0; });
  }

  // An empty optional leaves the request to the usual handling. A request without a name is filed
  // under the empty name instead of failing.
  std::optional<services::Outcome<Value>> Serve(const Value& request) {
    const std::string name = request["name"].As<std::string>().value_or("");
    // Recorded before answers is consulted, so answered requests are seen too. The clone keeps the
    // record apart from later changes to the request's own data.
    sent[name].push_back(request["argument"].Clone());
    if (!answers.contains(name)) return std::nullopt;
    return Value::Map({{"returnText", answers[name]}});
  }

  int m_matches = 0;
};

// The code is inside the envelope, so the request itself succeeds and only its content refuses:
// Refusal(409) gives {"code": 409, "message": "No", "payload": {"rewards": []}}.
inline std::string Refusal(int code) {
  return fmt::format(R"({{"code": {}, "message": "No", "payload": {{"rewards": []}}}})", code);
}
