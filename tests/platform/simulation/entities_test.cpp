/*
 * Builds a small game of three entity types and two systems, and tests the frame that holds it.
 * Entities live in pools with a fixed number of slots; a reference carries slot, version and type,
 * so one to a destroyed entity finds nothing even when its slot is used again. Destroying takes
 * effect for lookups at once, while the slot, the fields and the systems' last call wait for the
 * tick.
 */
#include <gtest/gtest.h>

#include <vector>

#include "platform/simulation/frame.h"

namespace simulation {
namespace {

class PoolFrame;

// 1 is the type's number in references, 4 the most entities the pool holds at once.
struct Team : EntityOf<Team, 1, 4> {
  std::int32_t score;
  using Fields = FieldList<&Team::score>;
};
struct Ball : EntityOf<Ball, 2, 1> {
  Transform3D transform;
  using Fields = FieldList<&Ball::transform>;
};
struct Unit : EntityOf<Unit, 3, 4> {
  std::int32_t number;
  Transform3D transform;
  using Fields = FieldList<&Unit::number, &Unit::transform>;
};
struct PoolGlobals {
  FP deltaTime;
  std::uint32_t systems;
  RandomGenerator rng;
  using Fields = FieldList<&PoolGlobals::deltaTime, &PoolGlobals::systems, &PoolGlobals::rng>;
};
struct NoInput {
  using Fields = FieldList<>;
};

class PoolSystem : public SystemOf<PoolFrame> {
 public:
  using SystemOf::SystemOf;
  virtual void OnWhistle(PoolFrame&, std::vector<int>&) {}
};

class Referee : public PoolSystem {
 public:
  using PoolSystem::PoolSystem;
  void Update(PoolFrame&) override {
    if (fails) throw SimulationError("no whistle");
  }
  void OnWhistle(PoolFrame&, std::vector<int>& heard) override { heard.push_back(1); }
  void OnEntityDestroy(PoolFrame&, Entity& entity) override {
    if (entity.Ref().type == Team::Type) lastScore = static_cast<Team&>(entity).score;
  }
  // Static, because the schema creates the systems and the tests hold no pointer to them.
  static inline bool fails = false;
  static inline int lastScore = 0;
};
class Linesman : public PoolSystem {
 public:
  // Starts disabled, until a test calls SystemEnable.
  Linesman() : PoolSystem(false) {}
  void Update(PoolFrame&) override { ++updates; }
  void OnWhistle(PoolFrame&, std::vector<int>& heard) override { heard.push_back(2); }
  static inline int updates = 0;
};

struct PoolSchema {
  using Entities = TypeList<Team, Ball, Unit>;
  using Globals = PoolGlobals;
  using Input = NoInput;
  using Command = CommandList<NoInput>;
  using System = PoolSystem;
  static constexpr std::int32_t MaxPlayers = 1;
  static std::vector<std::unique_ptr<PoolSystem>> CreateSystems() {
    std::vector<std::unique_ptr<PoolSystem>> systems;
    systems.push_back(std::make_unique<Referee>());
    systems.push_back(std::make_unique<Linesman>());
    return systems;
  }
};
class PoolFrame : public FrameOf<PoolFrame, PoolSchema> {};

class EntitiesTest : public testing::Test {
 protected:
  EntitiesTest() {
    SimulationLog().error = SimulationLog().exception = [this](std::string_view line) { lines.emplace_back(line); };
    f.Start(1, 16, 1);
  }
  // The sinks capture this fixture, so they must not outlive it.
  ~EntitiesTest() override { SimulationLog() = {}; }
  void Tick() { f.Simulate({f.Number() + 1, {}}); }
  std::vector<int> Slots() {
    std::vector<int> slots;
    for (Team& team : f.All<Team>()) slots.push_back(team.Index());
    return slots;
  }

  PoolFrame f;
  std::vector<std::string> lines;
};

TEST_F(EntitiesTest, SlotsAreUsedAgainWithNewVersions) {
  std::vector<EntityRefOf<Team>> teams;
  for (int i = 0; i < 4; ++i) {
    teams.push_back(f.Create<Team>()->Ref());
    EXPECT_EQ(teams.back(), (EntityRefOf<Team>{i, 2}));
  }
  EXPECT_EQ(f.Create<Team>(), nullptr);

  f.Get(teams[1])->score = 21;
  f.Destroy(teams[1]);
  f.Destroy(teams[2]);
  f.Destroy(teams[2]);
  EXPECT_EQ(f.Get(teams[1]), nullptr);
  EXPECT_EQ(f.Get(EntityRef(teams[2])), nullptr);
  EXPECT_EQ(f.Create<Team>(), nullptr) << "the slots are free after the tick only";
  // Visits go from the newest entity to the oldest and skip destroyed ones.
  EXPECT_EQ(Slots(), (std::vector{3, 0}));

  Tick();
  // Both destroyed teams were shown to the systems in the order of their destruction, so slot 2's
  // score of 0 came after the 21.
  EXPECT_EQ(Referee::lastScore, 0);
  // The slot freed last is used first, so 2 comes before 1, and a slot's next entity has a version
  // higher by 2.
  EXPECT_EQ(f.Create<Team>()->Ref(), (EntityRefOf<Team>{2, 4}));
  Team* reused = f.Create<Team>();
  EXPECT_EQ(reused->Ref(), (EntityRefOf<Team>{1, 4}));
  EXPECT_EQ(reused->score, 0);
  EXPECT_EQ(Slots(), (std::vector{1, 2, 3, 0}));
  EXPECT_EQ(f.Get(teams[1]), nullptr);
}

TEST_F(EntitiesTest, SystemsSeeADestroyedEntityForTheLastTime) {
  Team* team = f.Create<Team>();
  team->score = 7;
  f.Destroy(team);
  Tick();
  EXPECT_EQ(Referee::lastScore, 7);
  // The object stays in its pool, so the pointer is still good, but its fields are cleared after
  // the call.
  EXPECT_EQ(team->score, 0);
}

TEST_F(EntitiesTest, VisitsMayCreateAndDestroy) {
  for (int i = 0; i < 3; ++i) f.Create<Unit>()->number = i;
  std::vector<int> seen;
  for (Unit& unit : f.All<Unit>()) {
    seen.push_back(unit.number);
    // Units start in slots 0 to 2. The first visit destroys unit 2 and puts a new one in slot 3;
    // then the pool is full until the tick and Create returns null. The new unit goes in front of
    // the walk, so no 9 is seen.
    f.Destroy(&unit);
    if (Unit* more = f.Create<Unit>()) more->number = 9;
  }
  EXPECT_EQ(seen, (std::vector{2, 1, 0}));
}

TEST_F(EntitiesTest, ComponentsAreFoundOnEveryTypeThatCarriesThem) {
  Unit* unit = f.Create<Unit>();
  Ball* ball = f.Create<Ball>();
  Team* team = f.Create<Team>();
  std::vector<Entity*> carriers, all;
  f.Each<Transform3D>([&](Entity& entity, Transform3D&) { carriers.push_back(&entity); });
  f.Each<>([&](Entity& entity) { all.push_back(&entity); });
  // Types are visited by their numbers, not by creation: the ball comes before the older unit.
  EXPECT_EQ(carriers, (std::vector<Entity*>{ball, unit}));
  EXPECT_EQ(all, (std::vector<Entity*>{team, ball, unit}));
  EXPECT_EQ(f.Find<Transform3D>(unit), &unit->transform);
  EXPECT_EQ(f.Find<Transform3D>(team), nullptr);
}

TEST_F(EntitiesTest, ReferencesAreChecked) {
  Team* team = f.Create<Team>();
  EXPECT_EQ(f.Get(EntityRefOf<Team>{}), nullptr);
  EXPECT_EQ(f.Get(EntityRef{0, 2, 4}), nullptr);
  EXPECT_EQ(f.Get(EntityRef{0, 2, 1}), team);
  EXPECT_THROW(f.Get(EntityRefOf<Team>{4, 2}), SimulationError);
  EXPECT_THROW(f.Get(EntityRef{-1, 2, 1}), SimulationError);
  EXPECT_EQ(f.Get<Ball>(EntityRef{}), nullptr);
  try {
    f.Get<Ball>(EntityRef(team->Ref()));
    FAIL();
  } catch (const SimulationError& error) {
    EXPECT_STREQ(error.what(), "entity_ref can't be converted to EntityRefBall, it has type Team");
  }
  EXPECT_EQ(EntityTypeNumber("Unit"), 3);
  EXPECT_EQ(EntityTypeNumber("Referee"), 0);

  // The team has version 2, not 8, so nothing is destroyed and nothing logged; an empty reference
  // is reported.
  f.Destroy(EntityRefOf<Team>{0, 8});
  EXPECT_TRUE(lines.empty());
  f.DestroyEntity(EntityRef{});
  EXPECT_EQ(lines, std::vector<std::string>{"can't destroy null pointer"});
}

TEST_F(EntitiesTest, SystemsAreCalledWhileEnabled) {
  auto heard = [&] {
    std::vector<int> systems;
    f.Signal(&PoolSystem::OnWhistle, systems);
    return systems;
  };
  EXPECT_EQ(heard(), std::vector{1});
  f.SystemEnable<Linesman>();
  EXPECT_EQ(heard(), (std::vector{1, 2}));

  Referee::fails = true;
  Linesman::updates = 0;
  Tick();
  // The flag is shared by all tests in the process, so it is put back at once.
  Referee::fails = false;
  EXPECT_EQ(Linesman::updates, 1) << "a failing system must not end the tick";
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_NE(lines[0].find("Referee: no whistle"), std::string::npos) << lines[0];
}

}  // namespace
}  // namespace simulation
