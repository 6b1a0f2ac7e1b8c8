/*
 * Plays whole matches between two devices in one process, joined by a test room that delays
 * messages and lets players drop out and return. Each device runs a real session and notes the
 * checksum of the frames it simulates; after delays, hangs and drops, both must hold the same
 * checksum for the same tick. Time is simulated in steps of a sixtieth of a second, and random
 * numbers have fixed seeds. The later tests feed altered messages and recordings of real matches
 * to the receiving code, which must stay within its limits and keep running or refuse them.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/simulation/log.h"
#include "platform/simulation/online_messages.h"
#include "platform/simulation/session.h"
#include "platform/simulation/shared_ticks.h"
#include "platform/simulation/test_match.h"
#include "platform/simulation/test_room.h"

namespace simulation::test {
namespace {

constexpr double Frame60 = 1.0 / 60;

// One device: its session, and what it does when the connection breaks.
struct Device : base::Lifetime {
  Device(TestRoom& room, std::int32_t player) : room(room), player(player), random(player) {
    callbacks->OnPollInput.Add(*this, [this](Game&, std::int32_t, PolledInput& input) {
      // Three polls in four give the empty input, the fourth runs in a random direction. The pace
      // test counts on this share.
      input.data = EncodeRecord(random() % 4 ? Input{} : Input{true, static_cast<std::int32_t>(random() % 360)});
    });
    callbacks->OnGameStart.Add(*this, [this](Game& game) { game.SendPlayerData(this->player, {0x12, 0x34}); });
    callbacks->OnSimulateFinished.Add(
        *this, [this](Game&, FrameBase& frame) { checksums[frame.Number()] = frame.Checksum(); });
    callbacks->OnChecksumError.Add(*this, [this](Game&, ChecksumError error, std::span<FrameBase* const> frames) {
      differing.push_back(error.tick);
      EXPECT_EQ(frames.size(), 1u);
    });
  }

  void Start() {
    // Taken from the old session before that is replaced. On a first start there is none, and the
    // match begins at tick 0 without a frame; otherwise the new session goes on from the last
    // verified frame.
    std::shared_ptr<FrameBase> frame = session ? session->FrameVerified() : nullptr;
    auto next = std::make_shared<TestGame>(callbacks);
    // Hands over what the old game has recorded; the replay in DropsMayCross needs it to reach
    // back to the first tick.
    if (game) next->ContinueFrom(*game);
    game = next;
    std::int32_t tick = frame ? frame->Number() : 0;
    session = std::make_unique<Session>(SessionArguments{.mode = SessionMode::Multiplayer,
                                                         .runtimeConfig = RuntimeConfig(),
                                                         .config = {.playerCount = 2, .checksumInterval = 50},
                                                         .game = game,
                                                         .communicator = room.Connection(player),
                                                         .initialTick = tick,
                                                         .initialFrame = frame ? frame->Serialize() : Bytes{}});
    session->Join("player", 1, tick);
  }
  // The session object stays, but Run no longer updates it while its player is away.
  void Drop() { room.Drop(player); }
  void Return() {
    room.Return(player);
    Start();
  }
  std::int32_t Tick() const { return session ? session->FrameNumber() : 0; }

  TestRoom& room;
  std::int32_t player;
  std::mt19937 random;
  std::shared_ptr<GameCallbacks> callbacks = std::make_shared<GameCallbacks>();
  std::shared_ptr<TestGame> game;
  std::unique_ptr<Session> session;
  std::map<std::int32_t, std::uint64_t> checksums;  // by tick
  std::vector<std::int32_t> differing;
  bool hangs = false;  // its updates stand still
};

struct OnlineMatch {
  // Lets the given time pass: first the room moves on, then a and b are updated in turn.
  // Run(Frame60) is exactly one step, as the loop ends on the same sum it was given.
  void Run(double seconds) {
    for (double until = now + seconds; now < until; now += Frame60) {
      room.Pass(Frame60);
      for (Device* device : {&a, &b}) {
        // Skipped before a random number is drawn, so a device that stands still keeps its place
        // in its own sequence.
        if (!device->session || device->hangs || !room.IsHere(device->player)) continue;
        // A little more than one command a second, at 60 updates.
        if (device->random() % 50 == 0) {
          device->game->SendCommand(device->player,
                                    PlayCommand{1, {static_cast<std::int32_t>(device->random() % 9), 2}});
        }
        device->session->Update(static_cast<float>(Frame60));
      }
    }
  }
  void RunTo(std::int32_t tick) {
    // Gives up after 10,000 steps, about 167 seconds of match, so a match that is stuck fails the
    // check below instead of running for ever.
    for (int i = 0; i < 10'000 && std::min(a.Tick(), b.Tick()) < tick; ++i) Run(Frame60);
    EXPECT_GE(std::min(a.Tick(), b.Tick()), tick);
  }
  // Both have run the same ticks with the same result.
  void ExpectSame(std::int32_t upTo) {
    for (std::int32_t tick = 1; tick <= upTo; ++tick) {
      // A tick that one device has not simulated fails as well. A late or returning player must
      // therefore have run the ticks he missed himself.
      ASSERT_TRUE(a.checksums.contains(tick) && b.checksums.contains(tick)) << tick;
      ASSERT_EQ(a.checksums[tick], b.checksums[tick]) << tick;
    }
    EXPECT_TRUE(a.differing.empty() && b.differing.empty());
  }

  // Declared before the devices, which keep a reference to it.
  TestRoom room;
  Device a{room, 0}, b{room, 1};
  double now = 0;
};

TEST(Online, TheFirstPlayerStartsAloneAndTheSecondCatchesUp) {
  OnlineMatch match;
  match.a.Start();
  match.Run(3.5);
  EXPECT_GE(match.a.Tick(), 50);
  match.b.Start();
  match.RunTo(200);
  // Includes the ticks that a ran before b was there.
  match.ExpectSame(200);
  EXPECT_EQ(match.a.game->CurrentFrame()->Globals().playersWithData, 2);
}

// Also for two devices side by side, and for an unequal pair.
TEST(Online, KeepsThePaceAndTakesEverybodysInput) {
  for (auto [delayA, delayB] : {std::pair(0.0, 0.0), std::pair(0.03, 0.03), std::pair(0.005, 0.15)}) {
    OnlineMatch match;
    match.room.SetDelay(0, delayA);
    match.room.SetDelay(1, delayB);
    std::array<int, 2> inputs = {};
    match.a.callbacks->OnInputConfirmed.Add(
        match.a, [&](Game&, std::int32_t, std::int32_t player, const auto&, const auto& data, std::uint8_t) {
          // An empty input arrives without data and is not counted.
          inputs[player] += data.has_value();
        });
    match.a.Start();
    match.b.Start();
    match.Run(100);
    // 16 ticks a second make 1600 in 100 seconds; at most 20 may be lost on the way.
    EXPECT_LE(match.a.Tick(), 1600);
    EXPECT_GE(match.a.Tick(), 1580);
    EXPECT_NEAR(match.a.Tick(), match.b.Tick(), 6);
    // A quarter of 1580 ticks is 395, so 350 leaves room for chance but not for inputs that
    // regularly arrive too late.
    for (int count : inputs) EXPECT_GT(count, 350);  // he does something in a quarter of his ticks
    match.ExpectSame(1580);
  }
}

TEST(Online, APlayerWhoHangsHoldsNobodyUp) {
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(100);
  match.a.hangs = true;
  std::int32_t tick = match.b.Tick();
  match.Run(5);
  // 5 seconds at 16 ticks each: b has kept the full pace while a stood still.
  EXPECT_NEAR(match.b.Tick(), tick + 80, 2);
  match.a.hangs = false;
  // One second must be enough for a to make up those 80 ticks.
  match.Run(1);
  EXPECT_NEAR(match.a.Tick(), match.b.Tick(), 4);
  // b may be up to 4 ticks behind a, as just checked, and has no checksums beyond its own tick.
  match.ExpectSame(match.a.Tick() - 4);
}

TEST(Online, DropsMayCross) {
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(300);
  match.a.Drop();
  match.Run(1);
  match.a.Return();
  match.Run(Frame60);  // his question is on its way
  // b leaves right after the question was sent, before a can count on an answer.
  match.b.Drop();
  match.Run(3);
  match.b.Return();
  match.RunTo(400);
  match.ExpectSame(400);

  // The recording has no gap where the connection broke.
  for (Device* device : {&match.a, &match.b}) {
    RecordedReplay replay = *device->game->GetRecordedReplay();
    auto inputs = std::make_shared<InputStore>(2);
    inputs->ImportFromList(replay.inputHistory);
    auto game = std::make_shared<TestGame>(std::make_shared<GameCallbacks>());
    Session session({.mode = SessionMode::Replay,
                     .runtimeConfig = replay.runtimeConfig,
                     .config = replay.sessionConfig,
                     .game = game,
                     .replayInputs = inputs});
    session.Join("viewer", 2, 0);
    // A single update of 100 seconds, far more than the recording lasts, plays it to its end.
    session.Update(100);
    EXPECT_EQ(session.FrameNumber(), device->Tick());
    EXPECT_EQ(game->CurrentFrame()->Checksum(), device->checksums[device->Tick()]);
  }
}

TEST(Online, GoesOnAloneAndAnswersAfterTheEnd) {
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(100);
  match.b.Drop();
  // 20 seconds alone are 320 ticks, so a gets from 100 to about 420.
  match.Run(20);
  match.a.hangs = true;  // he has seen the end and updates no more
  std::int32_t end = match.a.Tick();
  EXPECT_GT(end, 400);
  // a is not updated any more, so its answer has to come from the handling of the message itself.
  // With it b reaches a's last tick, with a's results.
  match.b.Return();
  match.Run(2);
  EXPECT_GE(match.b.Tick(), end);
  match.ExpectSame(end);

  // Whoever returns into an empty room goes on with what he has.
  match.a.Drop();
  match.b.Drop();
  match.b.Return();
  std::int32_t tick = match.b.Tick();
  match.Run(9);
  // He first waits for the other: nothing moves for 9 seconds, and within the 5 after that he
  // plays on alone.
  EXPECT_EQ(match.b.Tick(), tick);
  match.Run(5);
  EXPECT_GT(match.b.Tick(), tick + 40);
}

TEST(Online, DifferentFramesEndInOneChecksumError) {
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(60);
  // Changes the state of one device behind the simulation's back.
  match.a.game->CurrentFrame()->Globals().playersWithData = 7;
  match.RunTo(300);
  // Checksums are compared at every 50th tick, so a difference made after 60 shows at 100. The
  // frames still differ at 150 and later, but neither device reports it again.
  EXPECT_EQ(match.a.differing, std::vector<std::int32_t>{100});
  EXPECT_EQ(match.b.differing, std::vector<std::int32_t>{100});
  EXPECT_EQ(match.a.game->GetRecordedChecksums()->checksums.size(), 64u);
}

// He comes back, hears the other's next checksum, and loses him before he has been told what led to it.
TEST(Online, TheChecksumOfTicksThatWereLostWithAPlayerIsForgotten) {
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(30);
  match.a.Drop();
  match.a.Return();
  match.a.hangs = true;
  // b goes on alone for about 32 ticks, past tick 50, and its checksum reaches a, whose session
  // still stands near tick 30.
  match.Run(2);
  match.b.Drop();
  match.a.hangs = false;
  // Long enough for a to stop waiting for b and to pass tick 50 alone.
  match.Run(15);
  // Makes sure that the two really went different ways; otherwise the missing error would prove
  // nothing.
  ASSERT_NE(match.a.checksums.at(50), match.b.checksums.at(50));
  EXPECT_TRUE(match.a.differing.empty());
}

// Any mixture of delays, hanging devices and lost connections.
TEST(Online, PlayersNeverSeeDifferentMatches) {
  for (int seed = 0; seed < 20; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    // Asked once per step, so the odds are a sixtieth of the rate: chance(2) holds for 2000 of
    // 60,000 numbers, on average twice a second.
    auto chance = [&](double perSecond) { return random() % 60'000 < perSecond * 1000; };
    OnlineMatch match;
    match.a.Start();
    match.Run(random() % 3);
    match.b.Start();
    std::array<double, 2> until = {};
    for (int frame = 0; frame < 60 * 60; ++frame) {
      for (Device* device : {&match.a, &match.b}) {
        // The time until which the device stays as it is, hanging or away. Once it has passed, the
        // device is brought back before new trouble is drawn.
        double& busy = until[device->player];
        if (match.now < busy) continue;
        if (device->hangs) device->hangs = false;
        if (!match.room.IsHere(device->player)) device->Return();
        if (chance(2)) match.room.SetDelay(device->player, 0.007 + random() % 143 / 1000.0);
        if (chance(0.1)) device->hangs = true, busy = match.now + random() % 1500 / 1000.0;
        // If a hang was drawn in the same step, the drop sets the time anew, and both end
        // together.
        if (chance(0.05)) device->Drop(), busy = match.now + 0.3 + random() % 8700 / 1000.0;
      }
      match.Run(Frame60);
    }
    for (Device* device : {&match.a, &match.b}) {
      device->hangs = false;
      if (!match.room.IsHere(device->player)) device->Return();
    }
    // Without further trouble, 5 seconds must be enough for both to draw level.
    match.Run(5);
    EXPECT_NEAR(match.a.Tick(), match.b.Tick(), 8);
    EXPECT_GT(match.a.Tick(), 400);
    match.ExpectSame(std::min(match.a.Tick(), match.b.Tick()));
  }
}

// ---- Messages of a changed client

struct Message {
  std::uint8_t code;
  Bytes content;
};

std::vector<Message> MessagesOfAMatch() {
  std::vector<Message> messages;
  OnlineMatch match;
  match.room.onMessage = [&](std::uint8_t code, std::int32_t, std::span<const std::uint8_t> content) {
    // Copied, because the messages are used long after the match that sent them is gone.
    messages.push_back({code, {content.begin(), content.end()}});
  };
  match.a.Start();
  // b starts a second late, so it has ticks to make up.
  match.Run(1);
  match.b.Start();
  match.Run(10);
  return messages;
}

// Makes one to three changes. An empty or, one time in 16, any other message gets a new length
// below 40; else a bit is flipped or a byte replaced. The test for empty comes first, since the
// other two divide by the size.
void Mutate(Bytes& bytes, std::mt19937& random) {
  for (int changes = 1 + random() % 3; changes > 0; --changes) {
    if (bytes.empty() || random() % 16 == 0) {
      bytes.resize(random() % 40, static_cast<std::uint8_t>(random()));
    } else if (random() % 2) {
      bytes[random() % bytes.size()] ^= 1 << random() % 8;
    } else {
      bytes[random() % bytes.size()] = static_cast<std::uint8_t>(random());
    }
  }
}

// Keeps the expected flood of warnings and errors quiet while it lives, and clears the handlers
// when the test ends, also by a failed ASSERT.
struct SilentLog {
  SilentLog() {
    SessionLog().warning = SimulationLog().warning = SimulationLog().error = [](std::string_view) {};
  }
  ~SilentLog() { SessionLog().warning = SimulationLog().warning = SimulationLog().error = nullptr; }
};

TEST(Online, AnyBytesAreReadWithinTheirLimits) {
  struct NoRoom : Communicator {
    std::int32_t LocalPlayerId() const override { return 2; }
    std::int32_t OtherPlayerId() const override { return 1; }
    bool OtherIsHere() const override { return true; }
    void RaiseEvent(std::uint8_t code, std::span<const std::uint8_t> message, bool,
                    std::span<const std::int32_t>) override {
      // Keeps the latest question, so that the test can return it and copy its number.
      if (code == 101) question.assign(message.begin(), message.end());
    }
    void AddEventListener(Handler) override {}
    void RemoveEventListener() override {}
    void Destroy() override {}
    Bytes question;
  };
  SilentLog silent;
  NoRoom room;
  std::mt19937 random(1);
  const std::vector<Message> messages = MessagesOfAMatch();
  auto record = std::make_shared<InputStore>(2);
  for (int round = 0; round < 2'000; ++round) {
    SharedTicks ticks(room, record, 0, 5);
    ticks.GetInStep(0);
    // The question comes back to the one who asked, under his own number 2.
    ticks.Receive(101, 2, room.question);
    std::int32_t ran = 0;
    for (int i = 0; i < 300; ++i) {
      Message message = messages[random() % messages.size()];
      // An answer counts only with the number of the question.
      if (message.code == 102) std::copy_n(room.question.begin(), 4, message.content.begin());
      Mutate(message.content, random);
      ticks.Receive(message.code, 1, message.content);
      // The same bytes once more, under a random code and sender, neither of which need fit the
      // content.
      ticks.Receive(static_cast<std::uint8_t>(100 + random() % 5), 1 + random() % 3, message.content);
      // The limit of 1000 bounds the work, however many ticks a changed message closes. A tick is
      // read before it is forgotten.
      for (; ran < ticks.Closed() && ran < 1000; ++ran) {
        for (std::int32_t player : {0, 1}) {
          ASSERT_LE(ticks.InputOf(ran, player).rpc.value_or(Bytes{}).size(), MaxRpcBytes);
        }
        ticks.Forget(ran);
      }
    }
  }
}

TEST(Online, AChangedClientEndsItsMatchAtWorst) {
  SilentLog silent;
  std::mt19937 random(2);
  const std::vector<Message> messages = MessagesOfAMatch();
  for (int round = 0; round < 20; ++round) {
    OnlineMatch match;
    match.a.Start();
    match.b.Start();
    for (int i = 0; i < 1000; ++i) {
      Message message = messages[random() % messages.size()];
      Mutate(message.content, random);
      std::array<std::int32_t, 2> actors = {1, 2};
      // Sent over b's connection to both players, so b also hears its own changed messages.
      match.room.Connection(1)->RaiseEvent(message.code, message.content, true, actors);
      // 100 steps in all, about 1.7 seconds. With the 2 seconds below there is time for 58 ticks,
      // of which a must run more than 40.
      if (i % 10 == 0) match.Run(Frame60);
    }
    match.Run(2);
    EXPECT_GT(match.a.Tick(), 40);
  }
}

TEST(Online, AChangedReplayRunsOrIsRefused) {
  SilentLog silent;
  OnlineMatch match;
  match.a.Start();
  match.b.Start();
  match.RunTo(60);
  const RecordedReplay replay = *match.a.game->GetRecordedReplay();
  std::mt19937 random(3);
  int ran = 0;
  for (int round = 0; round < 2'000; ++round) {
    std::vector<InputSet> sets = replay.inputHistory;
    // One to eight changes, as the loop includes 0.
    for (int changes = random() % 8; changes >= 0; --changes) {
      InputSet& set = sets[random() % sets.size()];
      std::optional<TickInput>& input = set.inputs[random() % 2];
      if (!input) continue;
      switch (random() % 40) {
        case 0:
          set.tick = static_cast<std::int32_t>(random());
          break;
        case 1:
          // Two or three places, never fewer: the choice of an input above needs the first two.
          set.inputs.resize(2 + random() % 2);
          break;
        case 2:
          input.reset();
          break;
        case 3:
          input->playerIndex = input->tick = input->dataLength = static_cast<std::int32_t>(random());
          break;
        case 4:
          // Up to 9,999 bytes of value 1.
          input->rpc = Bytes(random() % 10'000, 1);
          break;
        default:
          input->flags = static_cast<std::uint8_t>(random());
          // Starts from a valid command, so that a small change can get past the decoding and into
          // the game.
          if (!input->rpc) input->rpc = EncodeCommand<Frame::Command>(PlayCommand{1, {2, 3}});
          Mutate(random() % 2 ? *input->rpc : *input->dataArray, random);
      }
    }
    try {
      auto inputs = std::make_shared<InputStore>(2);
      inputs->ImportFromList(sets);
      Session session({.mode = SessionMode::Replay,
                       .runtimeConfig = replay.runtimeConfig,
                       .config = replay.sessionConfig,
                       .game = std::make_shared<TestGame>(std::make_shared<GameCallbacks>()),
                       .replayInputs = inputs});
      session.Join("player", 2, 0);
      session.Update(10);
      // Counts the replays that reached their full length. More than 500 must do so, or the test
      // would mostly see refusals.
      ran += session.FrameNumber() == replay.length;
    } catch (const SimulationError&) {
    }
  }
  EXPECT_GT(ran, 500);
}

}  // namespace
}  // namespace simulation::test
