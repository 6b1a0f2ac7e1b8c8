/*
 * Checks how settings given as JSON become configuration objects, and how a running game reacts
 * when they change. The plain tests build a config, a maintenance window or a version straight
 * from text. The RemoteUpdate tests start a whole game, swap its settings, move the clock on and
 * watch the change event and the number of cores. The last test lets the remote loader ask a fake
 * HTTP client with two addresses. Taking the captured log also empties it, so tests take it
 * between steps to look at one step alone.
 */
#include <gmock/gmock.h>

#include "game/console/headless_app.h"
#include "platform/base/file.h"
#include "platform/base/text.h"
#include "platform/services/http.h"
#include "sdk/core/core_config.h"
#include "sdk/core/remote_config.h"
#include "sdk/core/version_handler.h"
#include "support/json_text.h"
#include "support/log_lines.h"
#include "support/run_until.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using base::Value;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

Value ShippedSettings() { return Json(base::ReadFile(DATA_FOLDER "/backend/settings.json").value()); }

// Lays the given entries over the full default dictionary, so that a test names only the keys it
// is about.
CoreConfig ConfigWith(std::string_view json) {
  Value settings = CoreConfig::GetDefaultDict(), more = Json(json);
  for (const auto& [key, value] : more.Entries()) settings.Set(key, value);
  return CoreConfig::LoadFromDictionary(settings);
}

TEST(Config, IsValidOfflineOrWithAllSixIdentifiers) {
  LogLines log;
  EXPECT_TRUE(ConfigWith(R"({"offlinemode": true})").IsValid());
  EXPECT_THAT(log.Take(), testing::Each(testing::StartsWith("Info")));
  EXPECT_TRUE(CoreConfig::LoadFromDictionary(ShippedSettings()).IsValid());

  // An offlinemode of 2 does not count as true, so the identifiers are still demanded. The retry
  // count comes as text under a key in mixed case and still ends up as the number 7.
  CoreConfig online = ConfigWith(R"({"offlinemode": 2, "TimeoutRetries": "7"})");
  EXPECT_EQ(online.commRetries, 7);
  // Drops what loading has logged, so that the six lines counted below come from IsValid alone.
  log.Take();
  EXPECT_FALSE(online.IsValid());
  EXPECT_EQ(log.Take().size(), 6u);
  EXPECT_THROW(ConfigWith(R"({"EnvName": "twice"})"), std::exception);
}

TEST(Config, LeavesOutABrokenBucketOnly) {
  LogLines log;
  // The bucket table is JSON text inside a JSON value, hence the escaped quotes. Only a is
  // complete: b lacks its badge and catalog, and c is a number instead of an object.
  AssetBundlesConfig one(Json(R"({"assetbundles":
      "{\"a\": {\"id\": \"1\", \"badge\": \"b\", \"catalog\": \"c\"}, \"b\": {\"id\": \"2\"}, \"c\": 3}"})"));
  EXPECT_EQ(one.ToString(), "[a, Id:1 Badge:b Catalog:c]");
  EXPECT_THAT(log.Take(), Contains("Error: Incorrect bucket info for asset bundles key: b"));

  // Text that cannot be parsed leaves no buckets. Equals is not symmetric: the empty config
  // accepts the additional bucket a, but the config that has a does not accept its loss.
  AssetBundlesConfig none(Json(R"({"assetbundles": "[broken"})"));
  EXPECT_TRUE(none.Equals(one));  // buckets may be added without a restart
  EXPECT_FALSE(one.Equals(none));
}

TEST(Maintenance, OpensAndClosesOnceStrictlyBetweenItsTimes) {
  LogLines log;
  // The clock is not handed to the window, yet it sets the time the window reads.
  base::ManualClock clock(0);
  // The start carries an offset: 01:00:10 at +01:00 is 00:00:10 UTC, or 10'000 ms. The end is
  // 20'000 ms.
  MaintenanceConfig window(
      Json(R"({"maintenancestarttime": "1970-01-01T01:00:10+01:00", "maintenanceendtime": "1970-01-01T00:00:20Z"})"));
  std::string seen;
  auto start = window.MaintenanceModeStartEvent.Add([&](const MaintenanceConfig&) { seen += "("; });
  auto end = window.MaintenanceModeEndEvent.Add([&](const MaintenanceConfig&) { seen += ")"; });
  // The clock is at 0 and the start 10'000 ms away, so a margin of 10'000 just reaches it and
  // 9'999 does not.
  EXPECT_TRUE(window.IsCloseToBegin(10'000));
  EXPECT_FALSE(window.IsCloseToBegin(9'999));
  // Each round adds a dot after any event it caused. 10'000 gives a bare dot because the start
  // itself is still outside, 10'001 gives "(.", 19'999 a dot, 20'000 gives ")." and 30'000 a dot.
  for (std::int64_t now : {10'000, 10'001, 19'999, 20'000, 30'000}) {
    clock.SetUtc(now);
    window.CheckInMaintenance();
    seen += ".";
  }
  EXPECT_EQ(seen, ".(..)..");
  // A start that is no date keeps the window closed, although its end is far ahead of the clock.
  EXPECT_FALSE(MaintenanceConfig(Json(R"({"maintenancestarttime": "soon", "maintenanceendtime": "2100-01-01"})"))
                   .InMaintenanceMode());
}

TEST(Version, NeedsOnlyTheBuildNumber) {
  LogLines log;
  // The build number comes as a number and serves as text for both fields. Without it the
  // constructor throws, even when another version text is there.
  VersionHandler version(R"({"buildNumber": 123, "configTag": ""})");
  EXPECT_EQ(version.configTag, "123");
  EXPECT_EQ(version.gameCodeVersion, "123");
  EXPECT_THROW(VersionHandler(R"({"buildVersion": "1"})"), std::exception);
}

struct RemoteUpdate : testing::Test {
  // Moves the clock five minutes on, after which the game has noticed the new settings.
  void Change(std::string_view json) {
    game.ChangeSettings(Json(json));
    game.Jump(300'000);
  }

  // Both must be declared before game: its construction already runs prepare, which writes to
  // them. A second core means that the game has restarted.
  int cores = 0;
  std::vector<std::string> changes;
  StartedGame game{{.prepare = [this](Core& core) {
    ++cores;
    core.OnCoreConfigChanged.Add(core, [this](const Value& changed) { changes.push_back(base::WriteJson(changed)); });
  }}};
};

TEST_F(RemoteUpdate, TakesLesserChangesOverAndRestartsForCriticalOnes) {
  Change(R"({"envname": "unnoticed"})");
  // The change before this one caused no event, so the list has one entry. That entry uses the
  // config's own name CommRetries, passes the unknown foo through and shows the removed ftue as
  // null.
  Change(R"({"timeoutretries": 9, "foo": 1, "ftue": null})");
  EXPECT_THAT(changes, ElementsAre(R"({"CommRetries":9,"foo":1,"ftue":null})"));
  EXPECT_EQ(game->Config().commRetries, 9);
  EXPECT_EQ(cores, 1);

  // A restart takes the place of the event here: cores rises to 2 while the number of announced
  // changes stays 1.
  Change(R"({"adjustapptoken": "new-secret", "deeplinkuri": "other.example"})");
  game.Do("version");
  EXPECT_EQ(cores, 2);
  EXPECT_EQ(changes.size(), 1u);
}

TEST_F(RemoteUpdate, ShowsNoSecret) {
  Change(R"({"helpshiftapikeyios": "top-secret"})");
  std::string log = game.TakeLog();
  // Joins the log of the change and the output of the command, so that the secret is looked for in
  // both.
  log += game.Do("version");
  EXPECT_THAT(log, HasSubstr("key: HelpShiftApiKeyiOS oldValue:  newValue: ***"));
  EXPECT_THAT(log, Not(HasSubstr("top-secret")));
}

TEST_F(RemoteUpdate, AMaintenanceThatWasAnnouncedLaterStillClosesTheGame) {
  Change(R"({"maintenancestarttime": "2026-03-11T12:07:00Z", "maintenanceendtime": "2026-03-11T13:00:00Z"})");
  EXPECT_THAT(changes, ElementsAre(HasSubstr("MaintenanceConfig")));
  // The window was still ahead when it was announced; these two minutes bring the clock into it.
  // The running core picks up the new times without a restart.
  game.Jump(120'000);
  EXPECT_EQ(game.App().GetEnding(), ZarnVorda::HeadlessApp::Ending::Maintenance);
  EXPECT_EQ(cores, 1);
}

// Answers each address with its text.
struct SettingsService : services::IHttpClient {
  // Records the body before answering, so the size of bodies is the number of requests. Any
  // address but "first" gets the second text.
  base::Task<services::HttpAnswer> Send(services::HttpRequest request) override {
    bodies.push_back(request.body.value_or(""));
    services::HttpAnswer answer;
    answer.outcome = services::HttpOutcome::Answered;
    answer.status = 200;
    for (char c : request.address == "first" ? first : second) answer.body.push_back(std::byte(c));
    co_return answer;
  }

  Value Ask() {
    base::ManualClock clock;
    RunFrames();
    RemoteConfigLoader loader(*this, {"tag", "device-id-in-full", {}, {}, "project", "app", "1", {"first", "second"}});
    base::Task<Value> settings = loader.RequestSettingsAsync();
    // Moves the clock 100 ms with every poll, so that pauses between attempts cost no real time.
    RunUntil([&] { return clock.Advance(100), settings.Done(); });
    return settings.Result();
  }

  std::string first, second;
  std::vector<std::string> bodies;
};

TEST(RemoteSettings, ComeFromTheSecondAddressWhenTheFirstHasNoUsableOnes) {
  LogLines log;
  for (const char* answer : {"{}", R"({"settings": {}})"}) {
    SettingsService service;
    service.first = answer;
    service.second = base::WriteJson(Value::Map({{"settings", ShippedSettings()}}));
    EXPECT_TRUE(service.Ask().Find("playfabtitleid")) << answer;
    ASSERT_EQ(service.bodies.size(), 2u);
    EXPECT_EQ(std::ranges::count(service.bodies[0], '\n'), 5);
    EXPECT_EQ(Json(base::Split(service.bodies[0], '\n')[3])["msg"]["deviceId"].As<std::string>(), "device-id-in-full");

    // Now neither address helps, and the loader gives up with none after three rounds of two
    // requests: 2 + 6 = 8 bodies in all.
    service.second = answer;
    EXPECT_TRUE(service.Ask().IsNone());
    EXPECT_EQ(service.bodies.size(), 2u + 3 * 2);
  }
  EXPECT_THAT(log.Take(), Not(Contains(HasSubstr("device-id-in-full"))));

  // Nonsense is no other than none.
  SettingsService service;
  service.first = "<html>Sign in to this network</html>";
  service.second = base::WriteJson(Value::Map({{"settings", ShippedSettings()}}));
  EXPECT_TRUE(service.Ask().Find("playfabtitleid"));
  EXPECT_EQ(service.bodies.size(), 2u);
  // The Take above emptied the log, so this error belongs to the answer that was not JSON.
  EXPECT_THAT(log.Take(), Contains(HasSubstr("Error loading from remote config!")));
}

}  // namespace
}  // namespace Kalvon::SDK
