/*
 * Gives buffs to a unit in a small scene and watches its attributes, its slots and the log. A buff
 * sheet in JSON is turned into assets first; the manager then puts each buff in a slot, changes
 * the attributes and takes the change back when the buff is removed or its condition is met. The
 * last tests feed the sheet reader with rows it cannot use.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/simulation/log.h"
#include "sim/units/buff_asset.h"
#include "support/log_lines.h"
#include "support/match_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

using enum UnitAttributeEnum;

// Buffs of this test besides those of the game.
std::vector<std::shared_ptr<Asset>> TestBuffs() {
  // Amounts are in hundredths: 500 adds 5, and 2000 as a percentage is 20. Attribute 0 is read
  // below as Speed and 9 as StrengthSkill. The empty attribute "b" must not keep "a" from working.
  return CreateBuffs(*base::ParseJson(R"({"buffs": [
    {"id": "faster", "class": "UnitBuff", "stackable": true, "attributes": {
      "a": {"id": 0, "amount": 500, "operator": "sum", "amountModifier": "NoModifier"}, "b": {}}},
    {"id": "trained", "class": "UnitBuffPermanent", "stackable": true, "attributes": {
      "a": {"id": 0, "amount": 500, "operator": "sum", "amountModifier": "NoModifier"}}},
    {"id": "stronger", "class": "UnitBuff", "stackable": true, "attributes": {
      "a": {"id": 9, "amount": 2000, "operator": "percentage", "amountModifier": "MagnitudeModifier"}}}
  ]})"));
}

class Buffs : public testing::Test {
 protected:
  // The buffs come into the scene after the members below are set up, and none is given until a
  // test does so.
  Buffs() { scene.assets.Add(TestBuffs()); }

  // Gives the buff with magnitude 2 in the name of the source unit, and returns its slot, or -1
  // when it is refused.
  int Give(std::string_view buff, std::string_view condition = "BuffNoneCondition", const char* args = "[]") {
    return buffs.AddBuff(scene.f, buff, 2, source.Ref(), unit, BuffSourceTypes::Unit, condition,
                         base::ParseJson(args)->Items());
  }
  FP Value(UnitAttributeEnum attribute) { return unit.GetMutableAttributeValue(attribute); }

  MatchScene scene;
  ZarnUnit& source = scene.AddUnit(0, "QuarterbackRunner", {0, 0});
  ZarnUnit& unit = scene.AddUnit(0, "WideReceiverAllPurpose", {1, 1});
  BuffManager& buffs = unit.buffManager;
  // The order of the members matters: the units need the scene, and this value needs the unit. It
  // is the speed before any buff, which the tests count from.
  const FP speed = Value(Speed);
};

TEST_F(Buffs, ChangeAttributesUntilTheyAreTakenBack) {
  EXPECT_EQ(Give("faster"), 0);
  EXPECT_EQ(Give("faster"), 1);
  // Two stacked buffs of 5 each.
  EXPECT_EQ(Value(Speed), speed + 10);
  EXPECT_FALSE(buffs.RemoveBuff(scene.f, unit, 0, unit.Ref()));  // somebody else gave it
  EXPECT_FALSE(buffs.RemoveBuff(scene.f, unit, -1, source.Ref()));
  EXPECT_TRUE(buffs.RemoveBuff(scene.f, unit, 0, source.Ref()));
  // The slot is empty by now, so there is nothing to take back.
  EXPECT_FALSE(buffs.RemoveBuff(scene.f, unit, 0, source.Ref()));
  EXPECT_EQ(Value(Speed), speed + 5);

  // The buff goes into slot 0, which was just freed, while the second "faster" still sits in slot
  // 1.
  EXPECT_EQ(Give("trained"), 0);
  buffs.RemoveAllBuffs(scene.f, unit);
  // Both buffs were worth 5. Only the one from "faster" is taken back, so the speed stays 5 above
  // the start although no buff is left.
  EXPECT_EQ(Value(Speed), speed + 5);  // training stays
  EXPECT_EQ(buffs.GetBuffCount(), 0);

  const FP strength = Value(StrengthSkill);
  Give("stronger");
  // 20 percent times the magnitude of 2 makes 40 percent of the strength.
  EXPECT_EQ(Value(StrengthSkill), strength + FP(40) * strength * FP_0_01);
  buffs.RemoveAllBuffs(scene.f, unit);
  EXPECT_EQ(Value(StrengthSkill), strength);
}

TEST_F(Buffs, AreRefusedWithoutRoomAndWhenHeldAlready) {
  std::string error;
  scene.f.GetDebugConfig()->fields.enableLogging = true;
  SimulationLog().error = [&](std::string_view line) { error = line; };
  EXPECT_EQ(Give("speed"), 0);
  // This buff cannot be stacked, so a second one is refused although there is room.
  EXPECT_EQ(Give("speed"), -1);
  // The handler refers to a local string and is taken away before the refusals below, so the
  // string keeps the line about "speed".
  SimulationLog().error = nullptr;
  EXPECT_EQ(error, "Can't add the buff speed");
  // Slot 0 is taken by "speed", so the loop fills slots 1 to 9.
  for (int i = 1; i < buffs.buffs.Size(); ++i) EXPECT_EQ(Give("faster"), i);
  EXPECT_EQ(Give("faster"), -1);
  EXPECT_EQ(Give("unheard"), -1);
  EXPECT_EQ(Give("faster", "UnheardCondition"), -1);
  // "speed" gives 2 and the nine others 5 each, 47 in all; the refused ones have added nothing.
  EXPECT_EQ(Value(Speed), speed + 2 + 9 * 5);

  scene.f.Destroy(&unit);
  scene.Tick();
  // A destroyed unit gives notice for each of its ten buffs.
  EXPECT_EQ(scene.Events<EventBuffDeactivated>().size(), 10u);
}

TEST_F(Buffs, EndWhenTheirConditionIsMet) {
  // A case first brings about a state in which the buff must stay, then one in which it must end.
  struct Case {
    const char* condition;
    const char* args;
    std::function<void()> notYet, now;
  };
  GameState& state = scene.Game().currentState;
  // Each helper returns the step to be run later. The argument is copied into it, because it is
  // gone by then; the rest lives as long as the test.
  auto wait = [&](FP seconds) { return [&, seconds] { scene.f.Globals().simulationTime += seconds; }; };
  auto down = [&](std::uint8_t number) { return [&, number] { state.downs = number; }; };
  auto stamina = [&](FP value) { return [&, value] { UnitStamina::SetCurrentStamina(unit, value); }; };
  auto phase = [&](GamePhase value) { return [&, value] { scene.SetPhase(value); }; };
  auto place = [&](FP z) { return [&, z] { unit.transform.position.z = z; }; };
  // Numbers in the arguments are in hundredths as well, except for the downs: 150 is 1.5 seconds,
  // reached by 1.25 and then 0.25, and 1000 is a stamina of 10. Two downs from the first last
  // through the second and end at the third. Both spellings of "or equal" must work.
  const Case cases[] = {
      {"BuffDurationCondition", "[150]", wait(FP(1) + FP_0_25), wait(FP_0_25)},
      {"BuffEndOfPlayCondition", "[]", phase(GamePhase::PlayResolution), phase(GamePhase::DeadBall)},
      {"BuffNumberOfDownsCondition", "[2]", down(2), down(3)},
      {"BuffReachLoSCondition", "[]", place(-5), place(5)},
      {"BuffStaminaCondition", R"(["Lower", 1000])", stamina(10), stamina(9)},
      {"BuffStaminaCondition", R"(["GraterOrEqual", 1000])", stamina(9), stamina(10)},
      {"BuffStaminaCondition", R"(["GreaterOrEqual", 1000])", stamina(9), stamina(10)},
  };
  for (const Case& end : cases) {
    SCOPED_TRACE(std::string(end.condition) + end.args);
    // All cases share one scene, and the one about downs counts from the down in which the buff is
    // given, so every case begins at 1.
    state.downs = 1;
    Give("faster", end.condition, end.args);
    end.notYet();
    buffs.Update(scene.f, unit);
    EXPECT_EQ(buffs.GetBuffCount(), 1);
    end.now();
    // Conditions are looked at in Update, so the change alone does not end the buff.
    buffs.Update(scene.f, unit);
    EXPECT_EQ(buffs.GetBuffCount(), 0);
  }
}

TEST(BuffSheet, LeavesOutWhatCannotBeUsed) {
  // An empty sheet still yields some assets. Their number is taken as the base, so that only what
  // a row adds is counted.
  const std::size_t conditions = CreateBuffs(*base::ParseJson(R"({"buffs": []})")).size();
  const struct {
    const char* row;
    std::size_t buffs;  // without its unusable attributes a buff is still one
  } cases[] = {
      {"null", 0},
      {R"({"id": "a", "class": "Unheard", "stackable": true, "attributes": {}})", 0},
      {R"({"id": "a", "class": "UnitBuff", "stackable": true, "attributes": {
          "a": {"id": 19, "amount": 1, "operator": "sum", "amountModifier": "NoModifier"}}})",
       1},
      {R"({"id": "a", "class": "UnitBuff", "stackable": true, "attributes": {
          "a": {"id": 1, "amount": 1, "operator": "sum", "amountModifier": "Unheard"}}})",
       1},
      {R"({"id": "a", "class": "UnitBuff", "stackable": true, "attributes": {
          "a": {"id": 1, "amount": 1, "operator": "power", "amountModifier": "NoModifier"}}})",
       1},
  };
  // A bad class or an empty row loses the buff, a bad attribute only itself. Each must leave
  // exactly one line in the log.
  for (const auto& [row, buffs] : cases) {
    SCOPED_TRACE(row);
    base::Value data = base::Value::Map();
    data.Set("buffs", base::Value::List({*base::ParseJson(row)}));
    LogLines log;
    EXPECT_EQ(CreateBuffs(data).size(), conditions + buffs);
    EXPECT_EQ(log.Take().size(), 1u);
  }
}

// The attribute's id and its amount are both given as text. As the test above shows, an attribute
// that could not be read would leave a line, so an empty log means that both were understood.
TEST(BuffSheet, TakesNumbersThatAreWrittenAsText) {
  LogLines log;
  CreateBuffs(*base::ParseJson(R"({"buffs": [{"id": "a", "class": "UnitBuff", "stackable": true, "attributes": {
      "a": {"id": "1", "amount": "100", "operator": "sum", "amountModifier": "NoModifier"}}}]})"));
  EXPECT_EQ(log.Take(), std::vector<std::string>{});  // a dropped attribute would be told
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
