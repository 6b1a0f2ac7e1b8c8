/*
 * Puts one unit with one learned ability among a near teammate, a far teammate and an opponent.
 * The first four tests build the ability from a JSON row, run the unit's manager and then read the
 * ability's state and the buffs on the units around. Between the updates they set phase, time and
 * events by hand. The remaining tests skip that path and ask the target sets, the conditions, the
 * event system and the row reader directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sim/units/ability_condition.h"
#include "sim/units/special_ability.h"
#include "sim/units/special_ability_system.h"
#include "support/log_lines.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

// One yard is 0.2 field units.
FP Yards(int yards) { return FP(yards) / 5; }

// A radius in a row is in hundredths of a yard, so 500 means 5 yards. That takes in near at 4
// yards and leaves out far at 20. The opponent is also only 4 yards off, so nothing but the team
// filter keeps the buff from it.
class SpecialAbilities : public testing::Test {
 protected:
  // An ability of the unit that speeds others up, until they are told otherwise.
  SpecialAbilityState& Learn(const char* type, const char* targets, const char* conditions = "{}",
                             const char* duration = R"({"type": "Default"})") {
    const std::string row = fmt::format(
        R"({{"specialAbilities": [{{"id": "test", "type": {}, "targets": {}, "activateConditions": {}, "duration": {},
            "buff": {{"name": "speed", "buffMagnitude": 100, "buffEndCondition": {{"type": "BuffNoneCondition"}}}}}}]}})",
        type, targets, conditions, duration);
    // Add inits the asset database again with this row in it, so that the id on the next line has
    // something to refer to.
    scene.assets.Add(CreateSpecialAbilities(*base::ParseJson(row)));
    unit.specialAbilityManager.AddSpecialAbility(f, "test");
    return unit.specialAbilityManager.specialAbilities[0];
  }

  // Runs this unit's manager alone. The system that forgets events is not run, so a test that sets
  // onSnap must reset it itself.
  void Update() { unit.specialAbilityManager.Update(f, unit); }
  bool IsFaster(const ZarnUnit& who) { return who.buffManager.GetBuffCount() > 0; }

  // Stays first: members are initialised in the order of declaration, and f and the units are made
  // from the scene.
  MatchScene scene;
  Frame& f = scene.f;
  ZarnUnit& unit = scene.AddUnit(0, "QuarterbackPocketPasser", {0, 0});
  ZarnUnit& near = scene.AddUnit(0, "WideReceiverAllPurpose", {Yards(4), 0});
  ZarnUnit& far = scene.AddUnit(0, "RunningBackAllPurpose", {Yards(20), 0});
  ZarnUnit& opponent = scene.AddUnit(1, "CornerbackVersatile", {0, Yards(4)});
};

TEST_F(SpecialAbilities, BeginWithTheUnitsLandingAndEndWithThePlay) {
  SpecialAbilityState& ability =
      Learn(R"({"name": "Default"})", R"({"a": "Team"})",
            R"({"a": {"type": "OnSnap"}, "b": {"type": "NumberOfActivations", "args": {"a": 2}}})");
  auto snap = [&] { f.Globals().specialAbilitySystemState.onSnap = true; };
  Update();
  EXPECT_FALSE(ability.conditionsMet);

  unit.deployed = false;
  snap();
  Update();
  // The snap is forgotten before the unit lands. conditionsMet has to carry it over, since OnSnap
  // itself would not hold at the next Update.
  f.Globals().specialAbilitySystemState = {};
  EXPECT_TRUE(ability.conditionsMet);
  EXPECT_FALSE(ability.activated);
  unit.deployed = true;
  Update();
  EXPECT_TRUE(ability.activated);
  EXPECT_TRUE(IsFaster(unit) && IsFaster(near) && IsFaster(far) && !IsFaster(opponent));

  scene.SetPhase(GamePhase::DeadBall);
  Update();
  // The second Update finds the ability already ended and must not raise the event again, hence
  // the single event below.
  Update();
  EXPECT_FALSE(ability.activated);
  EXPECT_TRUE(IsFaster(near));
  EXPECT_EQ(scene.Events<EventDeactivateSpecialAbility>().size(), 1u);

  // Once more with the same buffs anew, and then never again.
  scene.SetPhase(GamePhase::Snap);
  snap();
  Update();
  EXPECT_EQ(ability.numberOfActivations, 2);
  // near still had the buff of the first play, so a count of 1 shows that the second activation
  // does not stack another on it.
  EXPECT_EQ(near.buffManager.GetBuffCount(), 1);
  scene.SetPhase(GamePhase::DeadBall);
  Update();
  scene.SetPhase(GamePhase::Snap);
  Update();
  // The test has left onSnap set since the second snap, so it is the limit of 2 activations that
  // holds the ability back.
  EXPECT_FALSE(ability.activated);
}

TEST_F(SpecialAbilities, LastAsLongAsTheirDuration) {
  SpecialAbilityState& ability = Learn(R"({"name": "Burst", "args": {"radius": 500}})", R"({"a": "Team"})",
                                       R"({"a": {"type": "NumberOfActivations", "args": {"a": 1}}})",
                                       R"({"type": "Time", "args": {"seconds": 3}})");
  Update();
  EXPECT_TRUE(IsFaster(unit) && IsFaster(near) && !IsFaster(far) && !IsFaster(opponent));
  f.Globals().simulationTime += 2;
  Update();
  EXPECT_TRUE(ability.activated);
  // 2 + 1 reaches the 3 seconds exactly, and that already ends the ability.
  f.Globals().simulationTime += 1;
  Update();
  EXPECT_FALSE(ability.activated);
  EXPECT_TRUE(IsFaster(near));  // until the buff ends by itself
}

TEST_F(SpecialAbilities, FollowWhoeverStandsInAnAura) {
  SpecialAbilityState& ability =
      Learn(R"({"name": "Aura", "args": {"radius": 500, "duration": 200}})", R"({"a": "Team"})",
            R"({"a": {"type": "NumberOfActivations", "args": {"a": 1}}})");
  Update();
  EXPECT_TRUE(IsFaster(near) && !IsFaster(far) && !IsFaster(opponent));

  auto standAt = [&](FP x) {
    near.transform.position.x = x;
    Update();
    return IsFaster(near);
  };
  // The order of these four calls matters. 5 yards and 0.10 are 1.10 field units, just outside the
  // radius of 1: a unit already in the aura keeps the buff there, but one that has lost it at 7
  // yards does not get it back until it is well inside.
  EXPECT_TRUE(standAt(Yards(5) + FP_0_10));  // still at the edge
  EXPECT_FALSE(standAt(Yards(7)));
  EXPECT_FALSE(standAt(Yards(5) + FP_0_10));
  EXPECT_TRUE(standAt(Yards(4)));

  f.Globals().simulationTime += 2;
  Update();
  EXPECT_FALSE(ability.activated);
  // The aura's duration of 200 is 2 seconds. Unlike the burst above, it takes its buffs along when
  // it ends.
  EXPECT_FALSE(IsFaster(near) || IsFaster(unit));
  Update();
  EXPECT_EQ(scene.Events<EventDeactivateSpecialAbility>().size(), 1u);
}

// An ability remembers thirty units at a time, but not those that have left the match.
TEST_F(SpecialAbilities, WorkUntilTheEndOfALongMatch) {
  SpecialAbilityState& ability = Learn(R"({"name": "Default"})", R"({"a": "Self"})");
  for (int i = 0; i < ability.buffedEntities.Size(); ++i) {
    ZarnUnit& passing = *f.Create<ZarnUnit>();
    // The ref is taken before the unit is destroyed, so every slot ends up naming a unit that is
    // gone. If such slots counted as taken, there would be no room left for the unit itself.
    ability.buffedEntities[i].entity = passing.Ref();
    f.Destroy(&passing);
  }
  Update();
  EXPECT_TRUE(IsFaster(unit));
}

TEST_F(SpecialAbilities, FindTheirTargets) {
  struct Case {
    std::vector<const char*> names;
    // The order counts too: the unit added last comes first, except that Self with Team puts the
    // unit itself in front.
    std::vector<const ZarnUnit*> found;
  };
  // Names of one kind widen the set and different kinds narrow it: WRs with QBs finds both units,
  // Team with Defense finds none, as the only defender is an opponent. A side named beside Self
  // replaces it in either order, so Self with OpponentTeam finds just the opponent.
  const Case cases[] = {
      {{"All"}, {&opponent, &far, &near, &unit}},
      {{"Self"}, {&unit}},
      {{"Self", "BallCarrier"}, {&unit}},
      {{"Coverage"}, {}},
      {{"Self", "Team"}, {&unit, &far, &near}},
      {{"Self", "OpponentTeam"}, {&opponent}},
      {{"OpponentTeam", "Self"}, {&opponent}},
      {{"NonDefaultTeam"}, {&far, &near, &unit}},
      {{"WRs", "QBs"}, {&near, &unit}},
      {{"Team", "Defense"}, {}},
      {{"Defense"}, {&opponent}},
      {{"CornerbackVersatile", "RunningBackAllPurpose"}, {&opponent, &far}},
      {{"CornerbackVersatile", "Team"}, {}},
  };
  for (const Case& targets : cases) {
    SCOPED_TRACE(testing::PrintToString(targets.names));
    SpecialAbilityTargets set;
    for (const char* name : targets.names) EXPECT_TRUE(set.AddTarget(name));
    std::vector<const ZarnUnit*> found;
    for (EntityRefOf<ZarnUnit> target : set.GetTargets(f, unit)) found.push_back(f.Get(target));
    EXPECT_EQ(found, targets.found);
  }
}

TEST_F(SpecialAbilities, AskForTheSituation) {
  const SpecialAbilityState ability{};
  GameState& state = scene.Game().currentState;
  auto holds = [&](const char* type, const char* args = "[]") {
    return MakeAbilityCondition(type, base::ParseJson(args)->Items())(f, unit, ability);
  };

  EXPECT_TRUE(holds("None"));
  // 45 yards up the field leave 5 to the opponents' goal, so 500 just holds and 499 does not. His
  // own goal is more than 90 yards behind.
  unit.transform.position.z = Yards(45);
  EXPECT_TRUE(holds("CloseToOpponentGoal", "[500]"));
  EXPECT_FALSE(holds("CloseToOpponentGoal", "[499]"));
  EXPECT_FALSE(holds("CloseToOwnGoal", "[9000]"));
  EXPECT_TRUE(holds("CloseToLoS", "[4500]"));
  EXPECT_FALSE(holds("CloseToLoS", "[4400]"));
  unit.transform.position.z = 0;

  f.GetDebugConfig()->fields.matchTimeOverride = 240;
  // The clock runs down from 240, so with 150 left half time, at 120, is 30 seconds away: 3000 in
  // hundredths. The end of the match is still 150 away.
  f.GetTimer()->value = 150;
  state.halfTimeActivated = false;
  EXPECT_TRUE(holds("HalfTimeRemaining", "[3000]"));
  EXPECT_FALSE(holds("TimeRemaining", "[3000]"));
  state.halfTimeActivated = true;
  EXPECT_FALSE(holds("HalfTimeRemaining", "[3000]"));

  EXPECT_TRUE(holds("LosingBy", "[0]"));
  f.GetTeam(1).score = 7;
  EXPECT_TRUE(holds("LosingBy", "[7]"));
  EXPECT_FALSE(holds("WinningBy", "[0]"));

  unit.playedOnDown = 2;
  state.downs = 3;
  EXPECT_TRUE(holds("OnDownAfterPlay", "[1]"));
  EXPECT_FALSE(holds("OnDownAfterPlay", "[2]"));

  EXPECT_TRUE(holds("NumberOfUnits", R"(["Team", 3, "OpponentTeam", 1])"));
  EXPECT_FALSE(holds("NumberOfUnits", R"(["Team", 3, "OpponentTeam", 2])"));
  // The opponent is 400 away. One hundredth either side leaves room for the rounding of 0.8 in
  // fixed point.
  EXPECT_TRUE(holds("UnitProximity", R"(["OpponentTeam", 401])"));
  EXPECT_FALSE(holds("UnitProximity", R"(["OpponentTeam", 399])"));
  EXPECT_FALSE(holds("UnitProximity", R"([1, 399])"));

  EXPECT_FALSE(holds("OnCatch") || holds("OnHandoff") || holds("OnBreakTackle") || holds("OnPlayCard"));
  f.Signal(&MatchSystem::OnTransferComplete, &unit, TransferType::PassLob, &near);
  EXPECT_FALSE(holds("OnCatch"));  // an interception
}

// What happened is known to the abilities once, and then forgotten.
TEST_F(SpecialAbilities, HearOfEventsOnce) {
  const SpecialAbilityState ability{};
  auto holds = [&](const char* type) { return MakeAbilityCondition(type, {})(f, unit, ability); };
  SpecialAbilitySystem system;
  system.StartPlay(f, GamePhase::Snap);
  system.OnPassThrown(f, unit, near);
  system.OnTransferComplete(f, &unit, TransferType::PassBullet, nullptr);
  system.OnTransferComplete(f, &unit, TransferType::HandOff, nullptr);
  system.OnBrokenTackle(f, nullptr, unit);
  for (int i = 0; i < 20; ++i) system.OnUnitDeploy(f, unit);

  const char* conditions[] = {"OnSnap", "OnPassThrown", "OnCatch", "OnHandoff", "OnBreakTackle", "OnPlayCard"};
  for (const char* condition : conditions) EXPECT_TRUE(holds(condition)) << condition;
  // Each condition is made anew for each question, so the memory lies in the frame, and this call
  // clears it.
  system.Update(f);
  for (const char* condition : conditions) EXPECT_FALSE(holds(condition)) << condition;
}

TEST(AbilitySheet, LeavesOutUnusableRows) {
  const base::Value good = MatchAssets::GameData()["specialAbilities"].Items()[0];
  const std::pair<const char*, const char*> broken[] = {
      {"id", "null"},
      {"type", R"({"name": "Unheard"})"},
      {"buff", "7"},
      {"targets", "null"},
      {"duration", "null"},
      {"duration", R"({"type": "Unheard"})"},
      {"id", R"("aNameSoLongThatTheFrameWouldCutItAndNeverFindTheAbilityAgain")"},
  };
  for (const auto& [key, value] : broken) {
    SCOPED_TRACE(std::string(key) + value);
    base::Value row = good.Clone(), data = base::Value::Map();
    row.Set(key, *base::ParseJson(value));
    // The broken row stands first, so the good one is found only if reading goes on after a bad
    // row.
    data.Set("specialAbilities", base::Value::List({row, good}));
    LogLines log;
    EXPECT_EQ(CreateSpecialAbilities(data).size(), 1u);
    EXPECT_EQ(log.Take().size(), 1u);
  }

  SpecialAbilityTargets targets;
  LogLines log;
  EXPECT_FALSE(targets.AddTarget("Tag_speedster"));
  EXPECT_THAT(log.Take(), ElementsAre("Error: Can't create target Tag_speedster"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
