// Which play a quarterback calls before the snap. The line of scrimmage lies at 0.

#include "quarterback_scene.h"
#include "sim/behaviours/movement.h"
#include "sim/rules/coach.h"
#include "sim/units/unit_view.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::string_view Receiver = "WideReceiverAllPurpose", PowerBack = "RunningBackPowerRunner",
                           Lineman = "DefensiveLineRunStopper", Cornerback = "CornerbackBallHawk";

struct Player {
  std::string_view archetype;
  FPVector2 position;
};

TEST(QuarterbackPlayCall, FollowsFromBothLines) {
  // Half a unit to either side of the line at 0: receivers stand at -0.5, defenders at 0.5.
  const FP beforeLine = -FP_0_50, behindLine = FP_0_50;
  // toBack says whether the call must name the running back as its unit; a run with toBack left
  // false must name nobody. A row that needs downs has to write toBack out too, as the last-down
  // row does. The three rows with both sides alike differ only in the quarterback.
  const struct {
    std::string_view name, quarterback;
    std::vector<Player> players;
    PlayType playType;
    bool toBack = false;
    int downs = 1;
  } cases[] = {
      {"a receiver without a defender", "QuarterbackRunner", {{Receiver, {-4, beforeLine}}}, PlayType::Pass},
      {"a defender for each receiver, but one side is weak",
       "QuarterbackRunner",
       {{Receiver, {-4, beforeLine}}, {Cornerback, {-4, behindLine}}, {Lineman, {2, behindLine}}, {PowerBack, {0, -3}}},
       PlayType::Run,
       true},
      {"both sides strong, last down far from the goal",
       "QuarterbackRunner",
       {{Lineman, {-2, behindLine}}, {Lineman, {2, behindLine}}, {PowerBack, {0, -3}}},
       PlayType::Pass,
       false,
       4},
      {"both sides alike", "QuarterbackRunner", {{PowerBack, {0, -3}}}, PlayType::Run},
      {"both sides alike, without a card", "QuarterbackFreeUnit", {{PowerBack, {0, -3}}}, PlayType::Pass},
      {"both sides alike, a passer", "QuarterbackPocketPasser", {{PowerBack, {0, -3}}}, PlayType::Pass},
      {"both receivers covered twice",
       "QuarterbackPocketPasser",
       {{Cornerback, {-4, behindLine}}, {Cornerback, {4, behindLine}}, {PowerBack, {0, -3}}},
       PlayType::Run,
       true},
      {"the same without a back",
       "QuarterbackEscapeArtist",
       {{Cornerback, {-4, behindLine}}, {Cornerback, {4, behindLine}}},
       PlayType::Pass},
  };
  for (const auto& [name, archetype, players, playType, toBack, downs] : cases) {
    // Each case gets its own scene, since the call follows from the units on the field.
    MatchScene scene;
    scene.Game().currentState.downs = static_cast<std::uint8_t>(downs);
    const ZarnUnit& quarterback = scene.AddUnit(0, archetype, {0, -2});
    EntityRefOf<ZarnUnit> back;
    for (const Player& player : players) {
      // The archetype decides the team: the receiver and the power back go to 0, every other
      // player in the table to 1.
      const bool offense = player.archetype == Receiver || player.archetype == PowerBack;
      const ZarnUnit& unit = scene.AddUnit(offense ? 0 : 1, player.archetype, player.position);
      if (player.archetype == PowerBack) back = unit.Ref();
    }
    // The position is asked directly, without a snap and with no dropped cards, so the answer
    // rests on the archetype, the units on the field and the down.
    const PlayCall call =
        quarterback.positionController.position->GetPlayType(scene.f, UnitView(quarterback.Ref()), {});
    EXPECT_EQ(call.playType, playType) << name;
    EXPECT_EQ(call.unit, toBack ? back : EntityRefOf<ZarnUnit>{}) << name;
  }
}

TEST(QuarterbackPlayCall, HeedsTheCardThatIsDropped) {
  MatchScene scene;
  const ZarnUnit& quarterback = scene.AddUnit(0, "QuarterbackRunner", {0, -2});
  Coach& coach = *quarterback.GetCoach(scene.f);
  coach.forcedPlay = PlayType::Run;
  ZarnTempUnit card(&MatchAssets::CardOf(Receiver));
  const IUnit* cards[] = {&card};
  auto call = [&](std::span<const IUnit* const> dropped) {
    return quarterback.positionController.position->GetPlayType(scene.f, UnitView(quarterback.Ref()), dropped);
  };
  // With no card the forced run is called. A dropped receiver card outweighs it: the call becomes
  // a pass and points to that very card.
  EXPECT_EQ(call({}).playType, PlayType::Run);
  EXPECT_EQ(call(cards).playType, PlayType::Pass);
  EXPECT_EQ(call(cards).card, &card);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
