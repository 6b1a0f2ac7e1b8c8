/*
 * Prints the loaded game data, the player's segments and statistics, starts match tests and sends
 * test analytics, all from typed commands. DeveloperCommands pairs command words with handlers,
 * and a handler gets the core, or its command object, and the typed arguments if it asks for them.
 * Handlers that wait for an answer are coroutines started with Detach, so the command can return
 * before their result is logged. Such a task holds the core by reference, so the core has to
 * outlive it.
 */
#include "sdk/commands/developer_commands.h"

#include "sdk/analytics/analytics.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

void ShowStatDefinitions(Core& core, Arguments args) {
  std::string text = fmt::format("Stats: {} \n", args.Trimmed(1));
  for (const StatDefinition& stat : core.GameData()->statsData.statsData) {
    // A blank argument lists every stat. Otherwise a stat is listed when its gameName equals the
    // argument exactly, and with no match only the heading is logged.
    if (!args.Trimmed(1).empty() && stat.gameName != args.Text(1)) continue;
    text += fmt::format(" GameName: {} PlayFabName: {} \n", stat.gameName, stat.playFabName);
  }
  // The text goes in as an argument, not as the format string, so a brace in a stat name can't be
  // read as a placeholder.
  Logger::Log("{}", text);
}

// The id is taken by value because the coroutine can go on after the handler's arguments are gone.
base::Task<> CompareStatsWith(Core& core, std::string playFabId) {
  PublicUser other(core, std::move(playFabId));
  bool loaded = co_await other.TryGetUserDataFromPlayFab(true);
  // A failed load ends here without a line of its own, since there is nothing to compare.
  if (!loaded) co_return;
  std::string text;
  // Gives one line per stat as id;own value;other player's value, so own 12 against 9 for a stat
  // "wins" reads "wins;12;9".
  for (const auto& [id, own, his] : core.User()->CompareStats(other)) text += fmt::format("\n{};{};{}", id, own, his);
  Logger::Log("{}", text);
}

void DisplayAnalytics(Core& core) {
  const AnalyticsGameData& definitions = core.GameData()->analyticsData;
  Logger::Log("Analytics count: {}", definitions.Count());
  std::string text = "Analytics available: \n";
  for (const AnalyticDefinitionData& event : definitions) {
    text += fmt::format("Name: {} AdjustToken: {}\n", event.name, event.adjustToken);
  }
  Logger::Log("{}", text);
}

void DisplayCountries(Core& core) {
  const CountriesData& countries = core.GameData()->countriesData;
  // The count includes disabled countries while the list below leaves them out, so it can be
  // higher than the number of names printed.
  Logger::Log("Countries count: {}", countries.Count());
  std::string text = "Countries available: \n";
  for (const CountryDefinitionData& country : countries) {
    if (country.isCountryEnabled) text += country.countryName + " ";
  }
  Logger::Log("{}", text);
}

void LogPlayerSegments(Core& core) {
  std::string lines;
  // Segments are optional. When there are none to read, an empty list stands in, and the log shows
  // the same "no segments" line as for a player whose list is empty.
  for (const std::string& segment : core.User()->Segments().value_or(User::SegmentNames())) {
    lines += "- " + segment + "\n";
  }
  Logger::Log("Segments:\n\n{}", lines.empty() ? "- The user has no segments\n" : lines);
}

base::Task<> RequestPlayerSegments(Core& core) {
  // Logging has to wait for this call, or it would print the segments as they were before the
  // request. The command log.player.segments skips the request and prints what the user object
  // holds.
  co_await core.User()->GetSegmentsAsync();
  LogPlayerSegments(core);
}

void LogPlayerStatistics(Core& core) {
  std::string text;
  for (const auto& [name, value] : core.User()->Statistics().Entries()) text += "\n" + name + ";" + base::TextOf(value);
  Logger::Log("{}", text);
}

// The label is kept as a view, so its text must live until the test run reports back. The string
// literals passed by the table do; a temporary string would not. "Tests" with true logs "Tests
// result: SUCCESS".
std::function<void(bool)> TestResultLogger(std::string_view label) {
  return [label](bool success) { Logger::Log("{} result: {}", label, success ? "SUCCESS" : "FAIL"); };
}

// Sends a fixed amount of 1.99 USD, with no purchase behind it. The unused core parameter gives
// the function the shape of the other handlers.
void SendTestPurchaseAmount(Core&) {
  Analytics::SendAdjustEvent(Analytics::EventTag::Purchase_amount,
                             Value::Map({{"iap_Value", 1.99}, {"iap_Currency", "USD"}}));
}

}  // namespace

CommandTable DeveloperCommands() {
  // Static, so the rows are built once, on the first call. The two numbers follow the usage text:
  // 1, 0 stands beside one needed argument, and 0, 1 beside one that may be left out, as in
  // showstats.
  static const CommandInfo rows[] = {
      {"settings", "Changes to the settings state", "", 0, 0, [](CommandSettingsDef& command) { command.Execute(); }},
      {"showstats", "Show stats", "showstats / showstats <gameName>", 0, 1, ShowStatDefinitions},
      {"compare.stats", "compare stats", "compare.stats <playfabId>", 1, 0,
       [](Core& core, Arguments args) {
         // Required is evaluated before the coroutine is created, so the argument is dealt with
         // before anything is requested from PlayFab.
         base::Detach(CompareStatsWith(core, args.Required(1, " - playfabId is required. ")));
       }},
      {"alltests at", "Runs all registered match tests", "", 0, 0,
       [](Core& core) { base::Detach(core.RunAllMatchTests(TestResultLogger("Tests"))); }},
      {"matchtest mt", "Runs a specific match test", "matchtest <TestName>", 1, 0,
       [](Core& core, Arguments args) { base::Detach(core.RunMatchTest(args.Text(1), TestResultLogger("Test"))); }},
      {"displayanalytics dispan", "Display available Analytics", "displayanalytics", 0, 0, DisplayAnalytics},
      {"displaycountries dispco", "Display available countries", "displaycountries", 0, 0, DisplayCountries},
      {"request.player.segments", "request player segments", "request.player.segments", 0, 0,
       [](Core& core) { base::Detach(RequestPlayerSegments(core)); }},
      {"log.player.segments", "log player segments", "log.player.segments", 0, 0, LogPlayerSegments},
      {"statistics", "Logs the user statistics", "statistics", 0, 0, LogPlayerStatistics},
      {"remotefailrate", "Set the debug fail rate of remote functions", "", 1, 0,
       [](Core& core, Arguments args) { core.Config().remoteFunctionFailRate = args.Int(1); }},
      {"test.user.set.device.profile.info", "DEBUG COMMAND: Force set device time offset and selected device language",
       "", 0, 0, [](Core& core) { core.User()->SendDeviceProfileInfo("pt", "-03:00"); }},
      {"test.analytic.first_purchase_event", "DEBUG COMMAND: Force first_purchase_event analytic", "", 0, 0,
       [](Core&) { Analytics::SendAdjustEvent(Analytics::EventTag::First_purchase_event); }},
      {"test.analytic.purchase_amount", "DEBUG COMMAND: Force purchase_amount analytic", "", 0, 0,
       SendTestPurchaseAmount},
  };
  return rows;
}

}  // namespace Kalvon::SDK
