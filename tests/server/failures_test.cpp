// What happens to the server: broken files, a full disk, and a sudden end. KILLS=200 makes the last a long run.

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "served.h"
#include "server/storage.h"
#include "support/log_lines.h"

namespace server {
namespace {

TEST(Failures, ADatabaseThatCannotBeUsedIsSetAsideForANewOne) {
  Served world;
  std::filesystem::path file = world.StateFolder() / "state.sqlite";
  // In turn: a file that is no database, a database overwritten in its middle, one whose version
  // is 0, and a folder without server.key. The second needs at least 40,000 bytes in the file, as
  // replace throws when it starts beyond the end.
  std::function<void()> accidents[] = {
      [&] { base::WriteFile(file, std::string(5000, 'x')); },
      [&] { base::WriteFile(file, base::ReadFile(file)->replace(40'000, 40'000, 40'000, '\xff')); },
      [&] { Database(file).RunScript("PRAGMA user_version = 0"); },
      [&] { std::filesystem::remove(world.StateFolder() / "server.key"); }};
  for (const auto& accident : accidents) {
    LogLines log;
    std::string before = world.SignIn("device").Id();
    world.backend.reset();
    accident();
    // The file set aside carries the time in its name. Without this step the one from the round
    // before could satisfy the check below.
    world.clock.Advance(1);
    world.Restart();
    EXPECT_NE(world.SignIn("device").Id(), before);
    EXPECT_TRUE(std::filesystem::exists(world.StateFolder() / fmt::format("state.broken-{}.sqlite", base::UtcNow())));
    EXPECT_THAT(log.Take(), testing::Contains(testing::StartsWith("Error: The database cannot be used")));
  }
}

TEST(Failures, ANewerProgramsDatabaseIsLeftAsItIs) {
  Served world;
  const std::string ann = world.SignIn("device").Id();
  world.backend.reset();
  const std::filesystem::path file = world.StateFolder() / "state.sqlite";
  const std::int64_t version = Number(Database(file).Cell("PRAGMA user_version"));
  Database(file).SetVersion(99);
  // The failed start must not set the file aside: once the old number is back, the same device
  // finds its old id.
  EXPECT_THROW(world.Restart(), DatabaseError);
  Database(file).SetVersion(version);
  world.Restart();
  EXPECT_EQ(world.SignIn("device").Id(), ann);
}

TEST(Failures, AnOlderDatabaseIsBroughtUpToDateStepByStep) {
  Served world;
  Database db(world.StateFolder() / "state.sqlite");
  const std::int64_t version = Number(db.Cell("PRAGMA user_version"));
  // A list of n steps belongs to a program of version n + 1, and steps the database has behind it
  // are skipped. So these two lead from 1 to 3.
  db.SetVersion(1);
  BringUpToDate(db, {"ALTER TABLE clans ADD motto TEXT", "UPDATE clans SET motto = name"});
  EXPECT_TRUE(db.Has("SELECT 1 FROM clans WHERE motto = 'Iron Moths'"));
  EXPECT_THROW(BringUpToDate(db, {"ALTER TABLE clans DROP motto"}), DatabaseError) << "it is a newer program's";
  // Three steps mean version 4, so only the third applies. It deletes the clans before it fails,
  // and the deletion must be undone with it.
  EXPECT_THROW(BringUpToDate(db, {"", "", "DELETE FROM clans; broken"}), DatabaseError);
  EXPECT_TRUE(db.Has("SELECT 1 FROM clans")) << "a step that fails has not happened";
  EXPECT_EQ(Number(db.Cell("PRAGMA user_version")), 3);
  EXPECT_EQ(version, 3) << "a change of the tables needs its step, and a test of what it does to a player";
}

TEST(Failures, AfterAnUpdateAMatchThatHeHasLeftIsStillLostAndEarlierPointsAreCounted) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(R"({"statistics": {"touchdown": 18, "fieldgoal": 5}})");
  ann.Ask("EnterEvent", R"({"eventId": "weekCup"})");
  ann.Play("localTraining", 7, 0);
  Value report = bob.Report("weekCup", 0, 7, "{}", ann.Id());
  ann.Ask("MatchStart", report);
  report.Set("event", "harvestCup");
  bob.Ask("MatchStart", report);
  ann.Ask("FinishLastMatchInfo");

  world.backend.reset();
  {
    Database db(world.StateFolder() / "state.sqlite");
    // Undoes the update by hand. The first UPDATE picks its rows by the empty "finished", which
    // the second fills for a match that was left, so they cannot change places; both read columns
    // that are dropped after them.
    db.RunScript(R"(UPDATE match_reports SET stats = json_object('event', event) WHERE finished IS NULL;
                    UPDATE match_reports SET finished = -lost_from WHERE finished IS NULL;
                    ALTER TABLE match_reports DROP event;
                    ALTER TABLE match_reports DROP lost_from)");
    db.SetVersion(1);
  }
  world.Restart();
  // The old profile has no score, so it is worked out: 18 × 7 + 5 × 3 = 141.
  EXPECT_EQ(Number(bob.Profile()["statistics"]["score"]), 141);
  EXPECT_EQ(ann.Payload("GetMatches")["docs"].Items().size(), 1u);
  bob.Ask("MatchEnd", report);
  const Value profile = ann.Profile();
  EXPECT_EQ(Written(profile["streak"]), R"({"win":0,"lose":1})");
  EXPECT_EQ(Number(profile["events"].Items().at(0)["tries"]), 1) << "of the cup for which she had started it";
  EXPECT_EQ(ann.Payload("GetMatches")["docs"].Items().size(), 2u);
}

TEST(Failures, ABrokenProfileStaysAsItIsAndHarmsNobodyElse) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  Database db(world.StateFolder() / "state.sqlite");
  db.Run("UPDATE players SET document = '{\"cards\": [' WHERE id = ?", {ann.Id()});
  // Even the deletion fails: a document that cannot be read is neither replaced nor removed.
  for (const char* request : {"GetPlayer", "MatchEnd", "DeleteCurrentPlayer"}) EXPECT_EQ(ann.Code(request), 500);
  EXPECT_EQ(Text(db.Cell("SELECT document FROM players WHERE id = ?", {ann.Id()})), "{\"cards\": [");
  EXPECT_EQ(bob.Coins(), 550);
  EXPECT_TRUE(bob.Do(op::GetLeaderboardAround, "SkillRating", ann.Id(), 10).Ok());
}

TEST(Failures, BrokenDataIsNamedOnceAndTheStartSucceedsWhenItIsMended) {
  Served world;
  LogLines log;
  world.UseData("gamedata/version.json", "{");
  Client ann = world.SignIn("device");
  for (int twice = 0; twice < 2; ++twice) EXPECT_EQ(ann.Code("InitPlayer", R"({"alias": "Ann"})"), 500);
  EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("version.json")));
  // Written straight into the data folder without a restart, so the next request has to read the
  // file again.
  base::WriteFile(world.options.dataFolder / "gamedata/version.json", R"({"version": "7"})");
  EXPECT_EQ(Number(ann.Payload("InitPlayer", R"({"alias": "Ann"})")["profile"]["gameDataVersion"]), 7);

  world.UseData("backend/catalog.json", "no");
  EXPECT_TRUE(ann.Do(op::GetCatalogItems).Result().empty());
  EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("catalog.json")));
}

TEST(Failures, AFullDiskUndoesTheRequestAndTheServerGoesOn) {
  Served world;
  Client ann = world.NewPlayer();
  LogLines log;
  rlimit normal{};
  getrlimit(RLIMIT_FSIZE, &normal);
  // Only the soft limit falls to 0. A process without privileges can raise it again no further
  // than the hard one, which therefore stays.
  rlimit full{0, normal.rlim_max};
  // A write beyond the limit raises SIGXFSZ, which ends the process by default. When it is
  // ignored, the write fails with EFBIG instead, and the server has an error to handle.
  auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  auto outcome = ann.Do(op::ExecuteScript, "UpgradeCard", Json(R"({"name": "c910009"})"), false);
  // Put back before the checks, because the limit holds for whatever file the process writes, a
  // test report included.
  setrlimit(RLIMIT_FSIZE, &normal);
  std::signal(SIGXFSZ, handler);

  EXPECT_EQ(outcome.Result().error.value().error, "InternalError");
  EXPECT_EQ(ann.Coins(), 550);
  EXPECT_EQ(ann.Code("UpgradeCard", R"({"name": "c910009"})"), 200);
}

// Wins, opens, upgrades and buys, one request a step. Nothing in it is drawn, so each step has one right outcome.
class Shopper {
 public:
  static constexpr int Steps = 35;

  explicit Shopper(Client client) : m_client(std::move(client)) {}

  // The last four steps of a round are one purchase: 3 starts it and keeps its id in m_order, 4
  // pays, 5 confirms and 6 redeems. Steps must therefore be taken from 0 upwards without a gap.
  void Step(int number) {
    switch (number % 7) {
      case 0:
        m_client.Play("tutorialOffense", 7, 0);
        break;
      case 1:
        m_client.Ask("UnlockChest", R"({"chestSlotId": 1, "unlockPay": {}})");
        break;
      case 2:
        m_client.Ask("UpgradeCard", R"({"name": "c910009"})");
        break;
      case 3:
        m_order = m_client.Do(op::StartPurchase, "coinStore", "coinsPouch", 1).Result().orderId;
        break;
      case 4:
        m_client.Do(op::PayForPurchase, m_order, "LG", "Wallet");
        break;
      case 5:
        m_client.Do(op::ConfirmPurchase, m_order);
        break;
      default:
        m_client.Ask("RedeemPurchase", fmt::format(R"({{"PurchaseResult": {{"OrderId": "{}"}}}})", m_order));
    }
  }

  // From the document and from the tables beside it, which must agree.
  std::string Belongings() const {
    Value profile = m_client.Profile();
    Value orders =
        Database(m_client.served->StateFolder() / "state.sqlite")
            .Cell("SELECT group_concat(state) FROM (SELECT state FROM orders WHERE player = ? ORDER BY rowid)",
                  {m_client.Id()});
    // No id is in it, so the texts of two players can be compared. m_order does not matter here
    // either: after a fork the parent never learns what its child has stored there.
    return Written(
        Value::List({profile["currencies"], FindBy(profile["cards"], "card", "c910009"), profile["experience"],
                     profile["chestSlots"]["timedChest"]["chests"]["1"]["ItemId"], profile["statistics"], orders,
                     std::ssize(m_client.Payload("GetMatches")["docs"].Items())}));
  }

 private:
  Client m_client;
  std::string m_order;
};

// An undisturbed shopper first records what he owns: after[n] is the state after n steps, from 0
// to 35. Then, for each kill, a child process runs the server and takes the same steps with a new
// player. The parent kills it, restarts the server on the same files and compares.
TEST(Failures, AKilledServerHasDoneEveryAnsweredRequestAndNoneByHalves) {
  Served world;
  auto newShopper = [&] {
    return Shopper(world.NewPlayer(R"({"cards": [{"card": "c910009", "level": 1, "amount": 70}]})"));
  };
  Shopper undisturbed = newShopper();
  std::vector<std::string> after = {undisturbed.Belongings()};
  auto begun = std::chrono::steady_clock::now();
  for (int step = 0; step < Shopper::Steps; ++step) {
    undisturbed.Step(step);
    after.push_back(undisturbed.Belongings());
    // A step that changed nothing would make two neighbouring states equal, and the check after a
    // kill could not tell them apart.
    ASSERT_NE(after.back(), after[after.size() - 2]);
  }
  // A duration divided by a duration is a plain number: 70 ms for 35 steps give 70,000 / 35 =
  // 2000.
  auto microsecondsAStep = (std::chrono::steady_clock::now() - begun) / std::chrono::microseconds(Shopper::Steps);

  std::mt19937 dice(1);
  int doneButUnanswered = 0;
  for (int kill = 0; kill < CountFromEnvironment("KILLS", 4); ++kill) {
    Shopper shopper = newShopper();
    world.backend.reset();  // a connection to SQLite must not cross a fork
    int answers[2];
    ASSERT_EQ(pipe(answers), 0);
    pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
      // With noexcept an exception ends the child on the spot. Otherwise it would climb into the
      // test framework, and the child would go on with the tests as a second copy of the parent.
      [&]() noexcept {
        world.Restart();
        for (int step = 0; step < Shopper::Steps; ++step) {
          shopper.Step(step);
          if (write(answers[1], "+", 1) != 1) break;
        }
      }();
      // Unlike exit, this runs no exit handlers and flushes no buffers, which the child has
      // inherited from the parent.
      _exit(0);
    }
    // As long as the parent holds a writing end itself, read would wait forever after the child's
    // death instead of returning 0.
    close(answers[1]);
    std::size_t answered = 0;
    char mark = 0;
    for (std::size_t goal = 1 + dice() % 20; answered < goal && read(answers[0], &mark, 1) == 1;) ++answered;
    // A random part of a step's time, so that the kill falls into different places of a request.
    usleep(static_cast<useconds_t>(dice() % microsecondsAStep));
    ::kill(child, SIGKILL);
    // The child must be gone before the parent opens its database. Marks it had already written
    // are still in the pipe and are counted next.
    waitpid(child, nullptr, 0);
    while (read(answers[0], &mark, 1) == 1) ++answered;
    close(answers[0]);
    ASSERT_GT(answered, 0u);

    world.Restart();
    std::string found = shopper.Belongings();
    // One step more than was answered is allowed, since the kill may fall between the work and its
    // mark. After all 35 there is no next state, so min keeps the index at 35.
    ASSERT_THAT(found, testing::AnyOf(after[answered], after[std::min(answered + 1, after.size() - 1)])) << answered;
    doneButUnanswered += found != after[answered];
  }
  RecordProperty("doneButUnanswered", doneButUnanswered);
}

}  // namespace
}  // namespace server
