/*
 * Plays series of matches between bots and checks what they leave behind: the summary, the report,
 * the table of figures and the replays. The matches run at high speed through HurryMatches. One
 * test spoils single matches to show that a series carries on, and the last one feeds the table by
 * hand without any game.
 */
#include <gmock/gmock.h>

#include "game/devtools/bots_match_config_container.h"
#include "game/devtools/bots_match_controller.h"
#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/base/text.h"
#include "sdk/match/match_controller.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

using base::Value;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// The handler holds a reference to the game, so the caller keeps the returned subscription no
// longer than the game itself.
base::Subscription HurryMatches(StartedGame& game) {
  return game->OnMatchPlaying.Add([&game] { game->MatchController()->SetSimulationSpeed(200); });
}

TEST(BotsMatches, SmokeWritesReportFiguresAndReplays) {
  StartedGame game;
  const base::Subscription hurry = HurryMatches(game);
  EXPECT_THAT(game.Do("testbots smoke out"), HasSubstr("smoke: 2 OK, 0 Failed\narchetypes: 4 OK, 0 Failed"));

  const std::filesystem::path folder = game->ProfileFolder() / "out";
  const Value report = base::DeserializeList(base::ReadFile(folder / "report_smoke.json").value());
  // The second item belongs to the archetypes series, whose 4 OK the summary above shows.
  EXPECT_EQ(report.Items()[1]["succeeded"].As<int>(), 4);
  const std::string table = base::ReadFile(folder / "Stats_smoke.csv").value();
  EXPECT_THAT(table, StartsWith("Match Count\trookie1 Score\tregular1 Score\t0.rookie1.c9"));
  // Three line ends are the header and one row for each of the two smoke matches.
  EXPECT_EQ(std::ranges::count(table, '\n'), 3);
  game.Do("loadreplay out/smoke/replay_1");
  game.RunUntil([&] { return game->MatchController()->MatchEndProcessed(); });
}

TEST(BotsMatches, GoOnAfterAMatchThatFails) {
  StartedGame game({.offline = true});
  const base::Subscription hurry = HurryMatches(game);
  // Each of the first three matches is spoilt in another way: an exception in the log, a
  // simulation that stops, and leaving without a result. The fourth is left alone and gives the
  // single success expected below. The speed of 0 has to be set after the 200 of HurryMatches,
  // which subscribed earlier.
  int matches = 0;
  const base::Subscription spoil = game->OnMatchPlaying.Add([&] {
    if (++matches == 1) base::Logger::LogException(std::make_exception_ptr(std::runtime_error("bug")));
    if (matches == 2) game->MatchController()->SetSimulationSpeed(0);
    if (matches == 3) game->MatchController()->SetState(MatchController::EState::LeaveCurrentMatchOnError);
  });
  BotsMatchConfig config = BotsMatchConfigContainer::LoadFromFile(game.GetCore(), "smoke")->elements[0];
  // A name with a path in it must not lead out of the output folder: the slash becomes an
  // underscore, and the replays land in out/.._series.
  config.name = "../series";
  config.count = 4;
  BotsMatchController series(game.GetCore(), config, game.Folder() / "out");
  const base::Task<bool> run = series.Run();
  game.RunUntil([&] { return run.Done(); }, 200'000);

  EXPECT_FALSE(run.Result());
  EXPECT_EQ(series.GetSuccessfulMatchCount(), 1);
  std::vector<std::string> errors;
  const Value report = series.Report();
  for (const Value& failure : report["failedList"].Items()) errors.push_back(base::TextOf(failure["error"]));
  EXPECT_THAT(errors, ElementsAre("Health check FAILED! exceptions: 1", HasSubstr("stands still"),
                                  HasSubstr("without a result")));
  EXPECT_TRUE(std::filesystem::exists(game.Folder() / "out/.._series/replay_0"));

  // A member that does not exist makes the whole series fail, and no match may stay behind in the
  // core.
  config.teams[1].members = {"nobody"};
  EXPECT_FALSE(game.Await(BotsMatchController(game.GetCore(), config, game.Folder() / "out").Run()));
  EXPECT_EQ(game->MatchController(), nullptr);
  // An object where a list belongs, an entry with nothing but a name, and a team given as plain
  // text are all rejected.
  for (const char* json : {"{}", R"([{"name": "a"}])", R"([{"name": "a", "count": 1, "event": "", "teams": ["b"]}])"}) {
    EXPECT_FALSE(BotsMatchConfigContainer::LoadFromJson(game.GetCore(), json)) << json;
  }
  game.TakeErrors();
}

TEST(BotsMatches, GetAColumnForEachStatisticAsItAppears) {
  BotsMatchStatsTable table({.name = "", .teams = {{{"a", "b"}}, {}}});
  // The 5 under b_7 opens the column t.b.k., without the number of the member's key; the text "x"
  // opens none. The second row opens t.b.k.v with its 4, and "no" adds nothing. A row has 0 in a
  // column it gave no value for, even if that column appeared only later, so the first row ends in
  // 5 and 0 and the second in 0 and 4. The empty team still gets its score column, with an empty
  // title.
  table.AddRow(0, std::array{7, 3}, base::DeserializeObject(R"({"t": {"b_7": {"other": {"k": 5, "odd": "x"}}}})"));
  table.AddRow(2, std::array{0, 6}, base::DeserializeObject(R"({"t": {"b_8": {"units": {"k": {"v": 4}}, "no": 1}}})"));
  EXPECT_EQ(table.ToText(), "Match Count\ta Score-b Score\t\tt.b.k.\tt.b.k.v\n0\t7\t3\t5\t0\n2\t0\t6\t0\t4\n");
}

}  // namespace
}  // namespace Kalvon::SDK
