/*
 * Plays small matches through a Session, and exercises the callbacks, input store and listeners
 * around it. LocalMatch connects a game to handlers that derive inputs, player data and commands
 * from the tick, so two matches with the same configuration must have the same checksum at the
 * same tick. The tests of step size, replay and snapshot rest on that comparison. The sessions run
 * sixteen ticks a second, so an update of 0.0625 is one tick. A test that sets a log handler
 * resets it to null at its end, since the handler may refer to the test's locals.
 */
#include "platform/simulation/session.h"

#include <gtest/gtest.h>

#include <limits>

#include "platform/simulation/listeners.h"
#include "platform/simulation/log.h"
#include "platform/simulation/test_match.h"

namespace simulation::test {
namespace {

// A local match whose players act on their own: what they do follows from the tick.
struct LocalMatch : base::Lifetime {
  // The handlers are added before the session is made, so that its first tick already finds them.
  explicit LocalMatch(SessionArguments arguments = {}) {
    callbacks->OnPollInput.Add(*this, [](Game& game, std::int32_t player, PolledInput& input) {
      std::int32_t tick = game.CurrentFrameBase()->Number();
      // At frame number 15, 15 % 7 is 1, so player 1 runs in direction 465 % 360 = 105 while
      // player 0 does not run.
      input.data = EncodeRecord(Input{tick % 7 == player, tick * 31 % 360});
    });
    callbacks->OnGameStart.Add(*this, [](Game& game) {
      // PlayerSystem turns each byte into a unit, so a player begins with units at (2, 1), (4, 3)
      // and (player, 0).
      for (std::int32_t player : {0, 1}) game.SendPlayerData(player, {0x12, 0x34, static_cast<std::uint8_t>(player)});
    });
    callbacks->OnSimulateFinished.Add(*this, [this](Game&, FrameBase& frame) {
      checksums[frame.Number()] = frame.Checksum();
      // The tick has ended by now, so a later one takes the command: what is sent after tick 300
      // places a unit at (3, 3).
      if (frame.Number() % 100 == 0) game->SendCommand(1, PlayCommand{1, {frame.Number() / 100, 3}});
    });
    arguments.game = game;
    arguments.config.playerCount = 2;
    if (arguments.runtimeConfig.empty()) arguments.runtimeConfig = RuntimeConfig();
    // Copied here because the arguments are moved into the session before Join needs the tick.
    std::int32_t tick = arguments.initialTick;
    session = std::make_unique<Session>(std::move(arguments));
    session->Join("player", 2, tick);
  }
  // A step longer than a tick may pass the target. Steps of 0.5 run eight ticks each and stop
  // exactly at 2000 because 2000 is a multiple of eight. The loop ends only if the session can
  // still advance.
  void RunTo(std::int32_t tick, float step = 0.0625f) {
    while (session->FrameNumber() < tick) session->Update(step);
  }
  Frame& CurrentFrame() const { return *game->CurrentFrame(); }

  // The order of these members matters: the game is built from the callbacks, and the session is
  // destroyed before both.
  std::shared_ptr<GameCallbacks> callbacks = std::make_shared<GameCallbacks>();
  std::shared_ptr<TestGame> game = std::make_shared<TestGame>(callbacks);
  std::unique_ptr<Session> session;
  std::map<std::int32_t, std::uint64_t> checksums;  // by tick
};

// A step of 0.01 needs more than six updates for one tick, and a step of 0.5 runs eight ticks in
// one update. Comparing each tick, not just the last, shows where two runs part.
TEST(Session, RunsTheSameMatchWhateverTheSizeOfItsSteps) {
  LocalMatch fine, coarse;
  fine.RunTo(2000, 0.01f);
  coarse.RunTo(2000, 0.5f);
  for (std::int32_t tick = 1; tick <= 2000; ++tick) ASSERT_EQ(fine.checksums[tick], coarse.checksums[tick]) << tick;
  // Without this, a checksum that never changed would satisfy the loop above.
  EXPECT_NE(fine.checksums[1999], fine.checksums[2000]);

  // The seed differs by one from the default 683 while the inputs follow the same rule, so the
  // seed alone has to change the frames.
  LocalMatch other({.runtimeConfig = RuntimeConfig(684)});
  other.RunTo(2000);
  EXPECT_NE(other.checksums[2000], fine.checksums[2000]);
}

TEST(Session, OneUpdateRunsAllItsTicksAndShowsTheLast) {
  LocalMatch match;
  int views = 0, nested = 0;
  std::vector<std::string> errors;
  SessionLog().error = [&](std::string_view text) { errors.emplace_back(text); };
  // An update called from inside an update must be refused with an error. If it ran, the count of
  // 16 ticks below would be higher.
  match.callbacks->OnUpdateView.Add(match, [&](Game&) {
    ++views;
    match.session->Update(1);
  });
  match.callbacks->OnSimulateFinished.Add(match, [&](Game&, FrameBase&) { ++nested; });
  EXPECT_EQ(match.session->FrameVerified(), nullptr);
  match.session->Update(1);
  EXPECT_EQ(match.session->FrameNumber(), 16);
  EXPECT_EQ(views, 1);
  EXPECT_EQ(nested, 16);
  EXPECT_EQ(match.game->PreviousFrame()->Number(), 15);
  EXPECT_EQ(match.game->PreviousFrame()->Checksum(), match.checksums[15]);

  // Half of a 0.0625 tick: no new tick is due, and the view stands halfway between the previous
  // and the current frame.
  match.session->Update(0.03125f);
  EXPECT_EQ(match.game->InterpolationFactor(), 0.5f);
  // A step that is not a number or is negative adds no time, so the factor stays at 0.5. The view
  // is still updated, which makes four views for four updates.
  match.session->Update(std::numeric_limits<float>::quiet_NaN());
  match.session->Update(-1);
  EXPECT_EQ(match.game->InterpolationFactor(), 0.5f);
  EXPECT_EQ(views, 4);
  EXPECT_EQ(errors.size(), 4u);  // one for each update inside an update
  SessionLog().error = nullptr;
}

// The next tick must build on the current frame as the test left it. While paused is set,
// PlayerSystem and UnitSystem return at once, so the ball keeps its place for the remaining
// hundred ticks.
TEST(Session, GoesOnFromWhatIsWrittenBetweenUpdates) {
  LocalMatch match;
  match.RunTo(50);
  match.CurrentFrame().Globals().paused = true;
  FPVector2 ball = match.CurrentFrame().All<Ball>().begin()->position;
  match.RunTo(150);
  EXPECT_TRUE(match.CurrentFrame().Globals().paused);
  EXPECT_EQ(match.CurrentFrame().All<Ball>().begin()->position, ball);
}

// An update of 0.25 runs ticks 11 to 14. The first two take the valid commands in turn, and the
// other two show that none of the three bad ones reaches player 0's slot.
TEST(Session, EachTickTakesOneCommandOfAPlayerInSendingOrder) {
  LocalMatch match;
  match.RunTo(10);
  int errors = 0;
  SessionLog().error = [&](std::string_view) { ++errors; };
  std::vector<std::string> taken;
  match.callbacks->OnSimulateFinished.Add(match, [&](Game&, FrameBase& frame) {
    const Frame::Command* command = static_cast<Frame&>(frame).PlayerCommand(0);
    taken.push_back(!command ? "-" : std::holds_alternative<SelectCommand>(*command) ? "select" : "play");
  });
  match.game->SendCommand(0, SelectCommand{3});
  match.game->SendCommand(0, PlayCommand{3, {1, -2}});
  match.game->SendCommandBytes(0, {9, 1, 2, 3});            // no such command: dropped by the tick
  match.game->SendCommandBytes(0, Bytes(MaxRpcBytes + 1));  // never sent
  match.game->SendCommand(5, SelectCommand{3});             // nobody's
  match.session->Update(0.25f);
  EXPECT_EQ(taken, (std::vector<std::string>{"select", "play", "-", "-"}));
  EXPECT_EQ(errors, 1);
  SessionLog().error = nullptr;
}

// A fresh session fed with the recorded inputs and the recorded configuration, which carries the
// seed, must give the same checksums for the same set of ticks.
TEST(Session, ReplaysItsRecord) {
  LocalMatch match;
  match.RunTo(600);
  std::optional<RecordedReplay> replay = match.game->GetRecordedReplay();
  ASSERT_TRUE(replay);
  EXPECT_EQ(replay->length, 600);
  EXPECT_EQ(replay->inputHistory.size(), 600u);

  auto inputs = std::make_shared<InputStore>(2);
  inputs->ImportFromList(replay->inputHistory);
  LocalMatch again({.mode = SessionMode::Replay, .runtimeConfig = replay->runtimeConfig, .replayInputs = inputs});
  // Time enough for 1600 ticks, but a replay stops where its inputs end.
  again.session->Update(100);
  EXPECT_EQ(again.session->FrameNumber(), 600);  // the recording's end
  EXPECT_TRUE(inputs->Finished());
  EXPECT_EQ(again.checksums, match.checksums);

  LocalMatch silent({.runtimeConfig = RuntimeConfig(1, RecordNone)});
  silent.RunTo(10);
  EXPECT_FALSE(silent.game->GetRecordedReplay());
  EXPECT_EQ(silent.game->GetRecordedChecksums(), nullptr);
  // With default recording the checksum record exists but holds no entries, unlike the null above.
  EXPECT_TRUE(match.game->GetRecordedChecksums()->checksums.empty());
}

// Tick 350 lies between the commands sent after ticks 300 and 400, so no command is waiting that
// the snapshot would lack. From there both matches derive the same inputs from the frame number.
TEST(Session, GoesOnFromASnapshot) {
  LocalMatch match;
  match.RunTo(350);
  Bytes snapshot = match.CurrentFrame().Serialize();
  LocalMatch later({.initialTick = 350, .initialFrame = snapshot});
  EXPECT_EQ(later.session->FrameNumber(), 350);
  std::vector<std::int32_t> started;
  // Added after the session was made and still called, so the start is announced by an update, not
  // by the constructor.
  later.callbacks->OnGameStartFromSnapshot.Add(later, [&](Game&, std::int32_t tick) { started.push_back(tick); });
  later.callbacks->OnGameStart.Clear();  // its players have sent their data before the snapshot
  match.RunTo(500);
  later.RunTo(500);
  EXPECT_EQ(started, std::vector<std::int32_t>{350});
  EXPECT_EQ(later.checksums[500], match.checksums[500]);
}

TEST(Session, RefusesWhatCannotRun) {
  LocalMatch match;
  match.RunTo(20);
  Bytes snapshot = match.CurrentFrame().Serialize();
  // Eight bytes short, so the frame cannot be read to its end.
  Bytes cut(snapshot.begin(), snapshot.end() - 8);
  auto inputs = std::make_shared<InputStore>(1);
  inputs->ImportFromList({{1, {TickInput{}}}});

  // Starts from arguments that work and applies one change. The first call changes nothing and
  // must not throw, which ties each later exception to its change.
  auto make = [&](auto change) {
    SessionArguments arguments{.runtimeConfig = RuntimeConfig(),
                               .config = {.playerCount = 2},
                               .game = std::make_shared<TestGame>(std::make_shared<GameCallbacks>())};
    change(arguments);
    Session session(std::move(arguments));
  };
  SimulationLog().error = [](std::string_view) {};
  EXPECT_NO_THROW(make([](auto&) {}));
  EXPECT_THROW(make([](auto& a) { a.game = nullptr; }), SimulationError);
  EXPECT_THROW(make([](auto& a) { a.config.updateFPS = 0; }), SimulationError);
  EXPECT_THROW(make([](auto& a) { a.config.playerCount = 3; }), SimulationError);
  EXPECT_THROW(make([](auto& a) { a.runtimeConfig.pop_back(); }), SimulationError);
  EXPECT_THROW(make([](auto& a) { a.mode = SessionMode::Multiplayer; }), SimulationError);
  EXPECT_THROW(make([](auto& a) { a.mode = SessionMode::Replay; }), SimulationError);
  // The store was made for one player, while the configuration has two.
  EXPECT_THROW(make([&](auto& a) { a.mode = SessionMode::Replay, a.replayInputs = inputs; }), SimulationError);
  EXPECT_THROW(make([&](auto& a) { a.initialTick = 20, a.initialFrame = cut; }), SimulationError);
  // The snapshot was taken at tick 20, and its number must agree with the initial tick.
  EXPECT_THROW(make([&](auto& a) { a.initialTick = 21, a.initialFrame = snapshot; }), SimulationError);
  EXPECT_THROW(make([&](auto& a) { a.initialTick = 20; }), SimulationError);
  // Tick 1 is already in the store, and importing it a second time is refused.
  EXPECT_THROW(inputs->ImportFromList({{1, {TickInput{}}}}), SimulationError);
  SimulationLog().error = nullptr;
}

// Destroy is called after both ticks of the update and once more afterwards. The update still
// finishes its ticks and its view, then the game is destroyed and its objects are disposed, each
// just once.
TEST(Session, EndsAfterTheUpdateInWhichItIsDestroyed) {
  struct Scene : Disposable {
    explicit Scene(std::string& log) : log(log) {}
    void Dispose() override { log += "disposed "; }
    std::string& log;
  };
  // Declared before the match, because the scene and the handlers the match holds write to it by
  // reference.
  std::string log;
  LocalMatch match;
  match.callbacks->AddDisposableObject(std::make_shared<Scene>(log));
  match.callbacks->OnSimulateFinished.Add(match, [&](Game&, FrameBase&) { match.session->Destroy(); });
  match.callbacks->OnUpdateView.Add(match, [&](Game&) { log += "view "; });
  match.callbacks->OnGameDestroyed.Add(match, [&](Game&) { log += "destroyed "; });
  match.session->Update(0.125f);
  match.session->Destroy();
  EXPECT_EQ(log, "view destroyed disposed ");
  EXPECT_EQ(match.session->FrameNumber(), 2);
}

TEST(InputStore, ExportsWhatIsCompleteAndConfirmed) {
  InputStore store(2);
  EXPECT_TRUE(store.Finished());
  for (std::int32_t tick = 1; tick <= 60; ++tick) {
    for (std::int32_t player : {0, 1}) {
      // Player 1's input for tick 50 is left out, so an export up to 50 gives 49 ticks, and one up
      // to 48 is not affected.
      if (tick != 50 || player == 0) store.OnInputConfirmed(tick, player, std::nullopt, std::nullopt, 0);
    }
  }
  EXPECT_EQ(store.ExportToList(48).size(), 48u);
  EXPECT_EQ(store.ExportToList(50).size(), 49u);
  EXPECT_FALSE(store.HasAllInputForFrame(50, 2));
  // The store counts as finished once the last tick it holds, 60, is done. An empty store is
  // finished from the start.
  store.FrameIsDone(59);
  EXPECT_FALSE(store.Finished());
  store.FrameIsDone(60);
  EXPECT_TRUE(store.Finished());
  EXPECT_THROW(store.GetInputForFrame(61, 0), SimulationError);
  // Players count from 0, so a store for two has no player 2.
  EXPECT_THROW(store.OnInputConfirmed(1, 2, std::nullopt, std::nullopt, 0), SimulationError);
}

TEST(Callbacks, AFailureEndsItsListAndNothingElse) {
  std::vector<std::string> failures;
  SimulationLog().exception = [&](std::string_view text) { failures.emplace_back(text); };
  auto callbacks = std::make_shared<GameCallbacks>();
  TestGame game(callbacks);
  base::Subscription first = callbacks->OnPollInput.Add([](Game&, std::int32_t, PolledInput& input) { input = {{1}}; });
  EXPECT_EQ(callbacks->Poll(game, 0).data, Bytes{1});
  base::Subscription second =
      callbacks->OnPollInput.Add([](Game&, std::int32_t, PolledInput&) { throw std::runtime_error("broken"); });
  // The exception is logged instead of reaching the caller, and Poll returns empty data, not the 1
  // that the first handler supplies.
  EXPECT_EQ(callbacks->Poll(game, 0).data, Bytes{});
  ASSERT_EQ(failures.size(), 1u);
  EXPECT_NE(failures[0].find("broken"), std::string::npos);
  SimulationLog().exception = nullptr;
}

// The order is c, b, a. While c runs it disables b, which is then skipped, and c's exception does
// not keep a from its turn, so the log reads "ca".
TEST(Listeners, AreCalledNewestFirstAndMayLeaveMeanwhile) {
  struct Listener : SimulationListener {
    Listener(std::string& log, std::string name) : log(log), name(std::move(name)) { Enable(); }
    void OnUpdateView(Game&) override {
      log += name;
      if (leaves) leaves->Disable();
      if (fails) throw std::runtime_error("broken");
    }
    std::string& log;
    std::string name;
    SimulationListener* leaves = nullptr;
    bool fails = false;
  };
  SimulationLog().exception = [](std::string_view) {};
  std::string log;
  auto callbacks = std::make_shared<GameCallbacks>();
  callbacks->AddDisposableObject(std::make_shared<ListenerDispatcher>(*callbacks));
  TestGame game(callbacks);
  Listener a(log, "a"), b(log, "b"), c(log, "c");
  c.leaves = &b;
  c.fails = true;
  callbacks->Invoke(callbacks->OnUpdateView, game);
  EXPECT_EQ(log, "ca");
  // Disposing the callbacks also disposes the dispatcher they hold, so the listeners hear nothing
  // more although they are still enabled.
  callbacks->Dispose();
  callbacks->Invoke(callbacks->OnUpdateView, game);
  EXPECT_EQ(log, "ca");
  SimulationLog().exception = nullptr;
}

}  // namespace
}  // namespace simulation::test
