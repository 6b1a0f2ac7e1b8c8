/*
 * Tests the frame's storage and its match helpers without any rules, since the list of systems is
 * empty here. Random entities of all types are created, filled and destroyed, and the frame must
 * then survive being written and read, and must either refuse altered bytes or remain usable. A
 * second group builds the few assets and entities a match needs and checks yards, pausing, dragged
 * cards and event hashes.
 */
#include "sim/schema/frame.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "sim/rules/game_params.h"
#include "sim/rules/match_data.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {

// Here the frame is looked at alone: no rules run.
std::vector<std::unique_ptr<MatchSystem>> CreateSystems() { return {}; }

namespace {

// A frame in which nothing has happened.
struct EmptyFrame : Frame {
  EmptyFrame() { Clear(2); }
  void EndTick() { Simulate({}); }
};

// Calls the visitor once per type, in the order of the list. The type goes in as a template
// argument, because there is no value to pass.
template <class... T, class Visit>
void ForEachType(TypeList<T...>, Visit visit) {
  (visit.template operator()<T>(), ...);
}

// Creates, fills and destroys entities of all types at random, as a match would in a very long time.
class Disorder {
 public:
  // All chance comes from this one generator, so an equal seed, or a copy of the object, repeats
  // the same draws.
  explicit Disorder(std::uint32_t seed) : m_random(seed) {}

  // A draw is made for each living entity, so the number of draws depends on what the frame holds.
  // Two frames that differ in their entities soon get different draws and drift further apart,
  // which makes a lost entity show up in the checksums.
  void Tick(Frame& f) {
    ForEachType(EntityTypes{}, [&]<class T>() {
      for (int i = 0; i < 3; ++i) {
        // Null stands both for a lost draw and for a Create that gives nothing.
        if (T* entity = Chance(2) ? f.Create<T>() : nullptr) Fill(*entity);
      }
      for (T& entity : f.All<T>()) {
        if (Chance(3)) f.Destroy(&entity);
      }
    });
    Fill(f.Globals());
    f.Simulate({});
  }

 private:
  bool Chance(std::uint32_t of) { return m_random() % of == 0; }

  template <class Record>
  void Fill(Record& record) {
    // Random bytes are read through the record's own serializer, so exactly the fields that are
    // written to a stream get values.
    Bytes bytes(sizeof(Record) + 8);
    for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(m_random());
    BitStream stream = BitStream::ForReading(bytes);
    SerializeFields(stream, record);
    // An enumeration has named values only.
    for (const auto& leaf : LayoutOf<Record>().enumerations) {
      // Enumerations are set back to zero as 32-bit numbers, since the random bytes would mostly
      // give values without a name.
      std::memset(reinterpret_cast<std::byte*>(&record) + leaf.offset, 0, sizeof(std::int32_t));
    }
  }

  std::mt19937 m_random;
};

TEST(Frame, HasRoomForTheWholeMatch) {
  int slots = 0, types = 0;
  ForEachType(EntityTypes{}, [&]<class T>() {
    slots += T::MaxCount;
    ++types;
  });
  // Both totals are fixed on purpose: a new entity type or a changed MaxCount must be entered here
  // too.
  EXPECT_EQ(types, 87);
  EXPECT_EQ(slots, 2420);
}

TEST(Frame, GoesOnFromItsBytesAsIfNothingHadHappened) {
  EmptyFrame frame, restored;
  Disorder disorder(1);
  for (int tick = 0; tick < 40; ++tick) disorder.Tick(frame);

  ASSERT_TRUE(restored.Deserialize(frame.Serialize()));
  // The copy takes the generator in its present state, so both frames meet the same changes from
  // here on.
  Disorder same = disorder;
  for (int tick = 0; tick < 40; ++tick) {
    // Compared before the tick, so the first round checks the restored frame itself and a later
    // failure names the tick after which the two parted.
    ASSERT_EQ(restored.Checksum(), frame.Checksum()) << "tick " << tick;
    disorder.Tick(frame);
    same.Tick(restored);
  }
  EXPECT_EQ(restored.Serialize(), frame.Serialize());
}

// Frames come from other devices when a match is rejoined.
TEST(Frame, IsRefusedOrUsableWhateverAPeerHasChanged) {
  EmptyFrame frame, received;
  Disorder disorder(3);
  for (int tick = 0; tick < 10; ++tick) disorder.Tick(frame);
  frame.Globals().matchStarted = false;  // a match has its teams and more, which chance does not make
  const Bytes sent = frame.Serialize();

  // Broken frames may be reported in great number, so the log is silenced for the loop and given
  // back after it.
  SimulationLog().error = [](std::string_view) {};
  std::mt19937 random(4);
  int usable = 0;
  for (int i = 0; i < 1500; ++i) {
    Bytes changed = sent;
    // One to three bytes are overwritten. A place can be drawn twice or get its old value again,
    // so a few frames arrive unchanged.
    for (std::uint32_t changes = 1 + random() % 3; changes > 0; --changes) {
      changed[random() % changed.size()] = static_cast<std::uint8_t>(random());
    }
    // A refused frame must leave the receiver as it was, which the checksum before and after
    // shows.
    std::uint64_t before = received.Checksum();
    if (!received.Deserialize(changed)) {
      ASSERT_EQ(received.Checksum(), before);
      continue;
    }
    ++usable;
    // An accepted frame has to stand a tick of creating and destroying, and then calls that follow
    // its references. Only a SimulationError may come out of those. The same receiver goes on into
    // the next round.
    disorder.Tick(received);
    try {
      received.PauseMatch();
      received.CancelCardDragForAllUsers();
    } catch (const SimulationError&) {  // a reference to a place outside its pool
    }
  }
  SimulationLog().error = nullptr;
  // Without this the test would also pass if nearly every frame were refused and the part above
  // hardly ran.
  EXPECT_GT(usable, 100);
}

// The least a match needs for the helpers tested below: assets in the database, and game data,
// match state and timer that the globals refer to.
struct MatchFrame : EmptyFrame {
  MatchFrame() {
    auto params = std::make_shared<GameParams>();
    auto field = std::make_shared<PlayField>(26, 14, 1);
    auto data = std::make_shared<ZarnMatchData>();
    // The parameters name their field by guid, so both must carry the same one.
    field->guid = params->playField.guid = "field";
    AssetDatabase::Init({nullptr, params, field, data});

    // The globals and the game data hold bare pointers, so the assets have to outlive this
    // constructor; the database they were handed to is cleared only in the destructor.
    Globals().gameParams = params.get();
    ZarnGameData* gameData = Create<ZarnGameData>();
    gameData->matchData = data.get();
    Globals().gameData = gameData->Ref();
    Globals().matchState = Create<ZarnMatchState>()->Ref();
    Globals().timer = Create<Timer>()->Ref();
  }
  ~MatchFrame() override { AssetDatabase::Dispose(); }
};

TEST(Frame, TheGoalLinesAreAHundredYardsApart) {
  MatchFrame frame;  // 26 rows, of which 1 at each end is border and 2 are end zone: 20 between the goal lines
  // A hundred yards over 20 rows make five yards a row, so 10 yards are 2 rows.
  EXPECT_EQ(frame.YardsToFieldUnits(10), 2);
  EXPECT_EQ(frame.YardsToFieldUnits(100), 20);
  EXPECT_EQ(frame.FieldUnitsToYards(2), 10);
}

// Pausing stops the clock and resuming gives it back the state it had before, so a clock that
// already stood still stands afterwards. Both starting states are run.
TEST(Frame, PausesAMatchOnlyWhenItMayAndLeavesAStandingClockAlone) {
  for (bool clockStood : {false, true}) {
    MatchFrame frame;
    frame.GetTimer()->SetPause(clockStood);
    EXPECT_FALSE(frame.PauseMatch());
    EXPECT_EQ(frame.GetTimer()->paused, clockStood);

    frame.SetMatchCanBePaused(true);
    EXPECT_TRUE(frame.PauseMatch());
    // A second pause is refused; it must not take the clock it stopped itself for one that stood
    // before.
    EXPECT_FALSE(frame.PauseMatch());
    EXPECT_TRUE(frame.IsMatchPaused());
    EXPECT_TRUE(frame.GetTimer()->paused);

    frame.ResumeMatch();
    EXPECT_FALSE(frame.IsMatchPaused());
    EXPECT_EQ(frame.GetTimer()->paused, clockStood);
    // The clock is stopped by hand here, outside any pause, so a resume must not start it.
    frame.GetTimer()->SetPause(true);
    frame.ResumeMatch();  // not paused: nothing changes
    EXPECT_TRUE(frame.GetTimer()->paused);
  }

  EmptyFrame beforeTheMatch;
  EXPECT_FALSE(beforeTheMatch.PauseMatch());
  EXPECT_FALSE(beforeTheMatch.IsMatchPaused());
}

TEST(Frame, TakesDraggedCardsFromTheHands) {
  EmptyFrame frame;
  EntityRefOf<CardsHand> hands[3];
  for (int i = 0; i < 3; ++i) {
    Team* team = frame.Create<Team>();
    User* user = frame.Create<User>();
    user->team = team->Ref();
    team->members[team->membersCount++] = user->Ref();
    // The third user keeps an empty reference, which the call for all users has to pass over.
    if (i == 2) continue;  // has no hand yet
    hands[i] = frame.Create<CardsHand>()->Ref();
    user->cardsHand = hands[i];
    frame.Get(hands[i])->selectedCardIndex = 1;
  }

  frame.CancelCardDragForTeam(1);
  EXPECT_EQ(frame.Get(hands[0])->selectedCardIndex, 1);
  EXPECT_EQ(frame.Get(hands[1])->selectedCardIndex, CardsHand::NoSelection);
  frame.CancelCardDragForAllUsers();
  EXPECT_EQ(frame.Get(hands[0])->selectedCardIndex, CardsHand::NoSelection);
  // Three teams exist, 0 to 2, so 3 is the first number outside.
  EXPECT_THROW(frame.GetTeam(3), SimulationError);
}

TEST(Events, HaveAHashOfTheirOwn) {
  EXPECT_EQ(EventActivatePhaseTimer{}.GetHashCode(), 59);
  EXPECT_EQ(EventCleanField{}.GetHashCode(), 227);
  EXPECT_EQ(EventOnHalftime{}.GetHashCode(), 401);

  EventShowFumbleNotificationUI fumble{};
  fumble.time = FP::FromRaw(3);
  // The event's own number is multiplied by 31 and the raw value of the field added: 61 * 31 + 3 =
  // 1894.
  EXPECT_EQ(fumble.GetHashCode(), 61 * 31 + 3);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
