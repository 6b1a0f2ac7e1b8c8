// What the field shows of a dragged card, in a running training match.

#include "client/match/effects/field_markers.h"
#include "client/match/hud/status_bar.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/underlays/deployment_badge.h"
#include "client/match/underlays/relocation_band.h"
#include "client/match/underlays/underlay.h"
#include "client/match/underlays/unit_ghost.h"
#include "client/started_client.h"
#include "game/match/kalvon_game_match.h"
#include "platform/engine/draw/camera.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// Each test gets a fresh training match that stands before the snap with cards playable and mana
// at 10, so a drag can begin at once. The helpers are static so that lambdas without captures,
// such as those given to WaitUntil, can call them.
class DropPreview : public testing::Test {
 protected:
  DropPreview() {
    game.StartTraining();
    // EXPECT, because the fatal ASSERT macros return from their function and cannot be used in a
    // constructor. On a timeout the failure is recorded, but the test body still runs.
    EXPECT_TRUE(game.WaitUntil([] { return Match().OnSnap() && Match().CanPlayCards() && BeforeSnap(); }, 60));
    QuantumHelper::GetLocalQuantumUser()->manaBar.value = 10;
    game.Wait(0.6);
  }

  static ZarnGameData& Match() { return *QuantumHelper::GameData(); }
  static bool BeforeSnap() { return Match().currentState.gamePhase == GamePhase::PreSnap; }
  static std::vector<UnitGhost*> Ghosts() { return engine::FindAll<UnitGhost>(); }
  static bool ShowsStrip() { return engine::FindByName("Strip") != nullptr; }
  // Gives where the card is drawn at this moment. A test that means to put the card back asks for
  // the point before it presses, and returns to that stored point.
  Vec2 InHand(int place) {
    return game.PixelsOf(ZarnMatchStatusUI::Instance()->CardSelectorUI()->CardAt(place)->GetObject());
  }
  void MoveTo(Vec2 point) {
    game.Move(point);
    game.Wait(0.1);
  }
  // On the player's own side of the line.
  void HoldOverField(int place) {
    // The finger stays down at the end, so the caller decides whether to release here or go back
    // to the hand. The step lets the press take effect before the card is moved.
    game.Press(InHand(place));
    game.Step();
    const float line = ToFloat(Match().GetLineOfScrimmage(*QuantumHelper::CurrentFrame())->Z());
    // Two units behind the line of scrimmage, but never further back than -10: a line at 0 gives
    // -2, while a line at -9 would give -11 and is held at -10. The x of 3 is what the ghost's
    // position is compared with later.
    MoveTo(Vec2(engine::MainCamera()->WorldToScreen({3, 0, std::max(line - 2, -10.0f)})));
  }

  StartedClient game;
};

TEST_F(DropPreview, AGhostFollowsTheFingerAndStaysUntilItsUnitComes) {
  QuantumHelper::CurrentFrame()->GetDebugConfig()->fields.hideOnFieldGameplayEffects = true;  // no formation ghosts
  EXPECT_TRUE(engine::FindFirst<RelocateIndicatorUI>()->IsEnabled());
  EXPECT_FALSE(ShowsStrip());
  const Vec2 hand = InHand(0);
  HoldOverField(0);
  // Exactly one is expected only because the formation ghosts were switched off above; with them
  // on, the count is at least two.
  ASSERT_EQ(Ghosts().size(), 1u);
  EXPECT_NEAR(Ghosts()[0]->GetObject().Position().x, 3, 0.6);
  EXPECT_TRUE(ShowsStrip());

  // Back over the hand the preview must go while the finger is still down. Releasing there plays
  // nothing, so the same card can be dragged again below.
  MoveTo(hand);
  EXPECT_TRUE(Ghosts().empty());
  game.Release();
  game.Wait(0.3);

  HoldOverField(0);
  game.Release();
  game.Step();
  ASSERT_EQ(Ghosts().size(), 1u);
  // Once released, the ghost is tied to the order of the played card, and -1 would mean that it
  // has none. The strip goes at once, but the ghost stays until the unit replaces it.
  EXPECT_NE(Ghosts()[0]->CardOrder(), -1);
  EXPECT_FALSE(ShowsStrip());
  EXPECT_TRUE(game.WaitUntil([] { return Ghosts().empty(); }, 3));
  game.Wait(0.3);
  EXPECT_NE(engine::FindFirst<DeploymentArchetypeIcon>(), nullptr);

  ASSERT_TRUE(game.WaitUntil([] { return !BeforeSnap(); }, 30));
  game.Wait(0.1);
  EXPECT_FALSE(engine::FindFirst<RelocateIndicatorUI>()->IsEnabled());
}

TEST_F(DropPreview, OnlyTheDefenceSeesItsZonesAndOnlyWhileItHoldsACard) {
  auto defends = [] { return !Match().IsOffenseTeam(QuantumHelper::GetLocalQuantumUser()->team); };
  auto showsZones = [] { return engine::FindByName("CoverageZone") != nullptr; };
  // Both values are worked out before the first round: the role the player has now, then the
  // opposite one. The second round therefore waits for the sides to change, which is why the limit
  // is as high as 200.
  for (bool defence : {defends(), !defends()}) {
    ASSERT_TRUE(game.WaitUntil([&] { return defends() == defence && Match().OnSnap() && BeforeSnap(); }, 200));
    QuantumHelper::GetLocalQuantumUser()->manaBar.value = 10;
    game.Wait(1);
    EXPECT_FALSE(showsZones());
    const Vec2 hand = InHand(0);
    HoldOverField(0);
    EXPECT_EQ(showsZones(), defence);
    // The card goes back to the hand, so the round ends without a unit played and only the end of
    // the drag can take the zones away.
    MoveTo(hand);
    game.Release();
    game.Step();
    EXPECT_FALSE(showsZones());
  }
}

TEST_F(DropPreview, ARefusedCardLeavesNoGhost) {
  // The fixture has filled the mana, so it is emptied here to have the card refused on release.
  QuantumHelper::GetLocalQuantumUser()->manaBar.value = 0;
  HoldOverField(0);
  game.Release();
  game.Wait(0.5);
  EXPECT_TRUE(engine::FindAll<UnitGhost>(true).empty());
}

TEST_F(DropPreview, TheGhostInTheFormationStandsWhereTheUnitLands) {
  HoldOverField(0);
  // The dragged card's own ghost and at least one in the formation.
  ASSERT_GE(Ghosts().size(), 2u);
  game.Release();
  game.Step();
  std::vector<Vec3> promised;
  // The places are copied after the release, while the ghosts still stand, because the ghosts
  // themselves are gone by the time the units can be measured.
  for (const UnitGhost* ghost : Ghosts()) promised.push_back(ghost->GetObject().Position());
  ASSERT_FALSE(promised.empty());
  ASSERT_TRUE(game.WaitUntil([] { return Ghosts().empty(); }, 3));
  game.Wait(0.5);
  for (const Vec3 place : promised) {
    // Starts far above the limit, so a field without units fails. The search runs from each
    // promised place to the nearest unit; units that had no ghost are not checked.
    float nearest = 100;
    for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
      nearest = std::min(nearest, glm::distance(place, ToWorld(unit.GetXZPosition())));
    }
    EXPECT_LT(nearest, 0.2f);
  }
}

// The constructors run from left to right, so the choice stands before the match starts.
struct OnOffence {
  OnOffence() { UnityDebugConfig::attributes.fields.possessionStart = PossessionStart::Offense; }
  // Bases are destroyed in reverse order, so the shipped settings come back only after the fixture
  // and its game are gone. Without this the choice would leak into later tests, since the
  // attributes are static.
  ~OnOffence() { UnityDebugConfig::attributes = UnityDebugConfig::Shipped(); }
};
class DropPreviewOnOffence : OnOffence, public DropPreview {};

TEST_F(DropPreviewOnOffence, ArrowsShowWhereASecondQuarterbackGoesAndWhereTheFirstMakesRoom) {
  const auto carrier = [] { return Match().GetBallCarrier(*QuantumHelper::CurrentFrame()); };
  // He is dropped as soon as he is in the hand: after all seven others the team would be full.
  const auto quarterbackOr = [](int other) {
    const CardsHand& hand = *QuantumHelper::CurrentFrame()->Get(QuantumHelper::GetLocalQuantumUser()->cardsHand);
    for (std::uint8_t place = 0; place < hand.cardsCount; ++place) {
      const auto* card = static_cast<const ZarnCardAsset*>(hand.GetCardAtIndex(place));
      if (card && card->GetUnitAttributes()->Role() == ZarnPosition::OQuarterback) return int{place};
    }
    return other;
  };
  // Keeps the phase open for the loop: eight drops that wait about 0.9 each need some 7.2.
  Match().phaseTimer.time = 30;
  // Stops as soon as the ball carrier is a dropped unit, or after eight tries. With no quarterback
  // in the hand, the places 0 to 3 are played in turn.
  for (int drop = 0; drop < 8 && carrier()->IsFreeUnit(); ++drop) {
    QuantumHelper::GetLocalQuantumUser()->manaBar.value = 10;
    HoldOverField(quarterbackOr(drop % 4));
    EXPECT_TRUE(engine::FindAll<UIArrow>().empty()) << "nobody has to move";
    game.Release();
    game.Wait(0.8);
  }
  ASSERT_FALSE(carrier()->IsFreeUnit());

  CardSelectorUI& hand = *ZarnMatchStatusUI::Instance()->CardSelectorUI();
  const FPVector2 taken = carrier()->GetXZPosition();
  // The preview is raised directly with the carrier's own card, so the test need not draw a second
  // quarterback. The place is 3 off in x and 1 in z from where the first one stands.
  hand.EventShowPreview.Raise(ZarnCardTemplate::Of(carrier()->GetCard()), ToWorld(taken) + Vec3(-3, 0, -1));
  const std::vector<UIArrow*> arrows = engine::FindAll<UIArrow>();
  ASSERT_EQ(arrows.size(), 2u);
  // The first arrow leads the standing quarterback away from his place, and the second leads the
  // new one into it. The checks rely on this order.
  EXPECT_NE(arrows[0]->endPoint, AsVector2(taken));
  EXPECT_EQ(arrows[1]->endPoint, AsVector2(taken));
  hand.EventHidePreview.Raise();
  EXPECT_TRUE(engine::FindAll<UIArrow>().empty());
}

TEST_F(DropPreview, OwnUnitsShowOneSignEachUntilTheSnap) {
  // Four rounds wait about 1.6 each, 6.4 together, so they fit before the snap.
  Match().phaseTimer.time = 8;
  for (int place = 0; place < 4; ++place) {
    QuantumHelper::GetLocalQuantumUser()->manaBar.value = 10;
    HoldOverField(place);
    game.Wait(0.3);
    game.Release();
    game.Wait(1.2);
    std::set<int> marked;
    for (const UnderlayBase* sign : engine::FindAll<UnderlayBase>()) {
      ASSERT_FALSE(sign->IsGhost());
      // The insertion fails when the unit is already in the set, so a second sign on one unit is
      // caught here.
      EXPECT_TRUE(marked.insert(sign->UnitRef().index).second);
      const ZarnUnit* unit = QuantumHelper::FindUnit(sign->UnitRef());
      EXPECT_TRUE(unit && QuantumHelper::IsLocalTeam(unit->team));
    }
    // Only the first drop must leave a sign. In later rounds the signs that exist are checked, but
    // none is demanded.
    if (place == 0) {
      EXPECT_FALSE(marked.empty());
    }
  }
  ASSERT_TRUE(game.WaitUntil([] { return !BeforeSnap(); }, 30));
  game.Wait(1.5);
  EXPECT_TRUE(engine::FindAll<UnderlayBase>().empty());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
