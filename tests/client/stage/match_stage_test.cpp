/*
 * Checks what the client draws and plays during a match against the state of the simulation. The
 * first test watches a whole match tick by tick from the second player's side and then looks for
 * leftovers. The others start a client, bring it to a standstill and raise simulation events by
 * hand, so that one effect can be watched alone. Since an event is answered over several frames,
 * they let game time pass before they look.
 */
#include <gmock/gmock.h>

#include "client/match/effects/ball_render.h"
#include "client/match/effects/ball_view.h"
#include "client/match/effects/buff_effects.h"
#include "client/match/effects/effect_manager.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/game_object_manager.h"
#include "client/match/stage/unity_db.h"
#include "client/match/units/unit.h"
#include "client/stage/watched_match.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/services/sound.h"
#include "sim/units/buff_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// Every unit has one model, near where he is and with the ring of his side.
void ExpectUnitsShown(Frame& frame, int ownTeam) {
  int units = 0;
  for (const ZarnUnit& unit : frame.All<ZarnUnit>()) {
    ++units;
    const Unit* view = Unit::Of(unit.Ref());
    ASSERT_TRUE(view);
    // Units without a team and frames that are not live still need a view and still count below;
    // just the place and the ring are left unchecked.
    if (!unit.HasATeam() || !frame.GetGameData().IsLive()) continue;
    // Multiplying by (1, 0, 1) drops the height, so a model in the air is measured by the ground
    // beneath it.
    EXPECT_LT(glm::distance(ToWorld(unit.GetXZPosition()), view->Model()->Position() * Vec3(1, 0, 1)), 2);
    EXPECT_EQ(view->SearchChild("Ring")->Get<engine::SpriteRenderer>()->colour,
              engine::ThemeColour(unit.team.index == ownTeam ? "own" : "rival"));
  }
  // The container must hold at least two objects per unit: 10 units need 20 children. More are
  // allowed.
  EXPECT_LE(2 * units, ZarnGameObjectManager::Instance()->UnitsContainer()->ChildCount());
}

TEST(MatchStage, ShowsTheSecondPlayerHisMatchFromHisOwnEndAndLeavesNothingBehind) {
  WatchedMatch game;
  game.Watch(1);
  float highest = 0, heldFor = 0;
  // Also keeps the loop below going: after 16 * 60 = 960 ticks it continues only while this is 0
  // and the match is still being played.
  int framesInHand = 0;
  std::set<std::string> heard;
  EntityRefOf<ZarnUnit> lastHolder{};
  // A minute may pass with nothing but touchbacks and dropped passes.
  for (int tick = 0; game.IsPlaying() && (tick < 16 * 60 || framesInHand == 0); ++tick) {
    game.Step(WatchedMatch::kTick);
    Frame& frame = *QuantumHelper::CurrentFrame();
    ExpectUnitsShown(frame, 1);
    // The log is emptied at every tick into a set, so neither the order of the sounds nor their
    // repetition matters later.
    for (const std::string& sound : engine::Sound::TakeLog()) heard.insert(sound);

    const ZarnGameData& data = frame.GetGameData();
    const BallView* ball = ZarnGameObjectManager::ViewOf(data.ball)->Get<BallView>();
    const Vec3 seen = ball->Render().GetObject().Position();
    if (ball->State() == BallView::FollowState::Pass) {
      EXPECT_GE(seen.y, 0);
      highest = std::max(highest, seen.y);
    }
    const EntityRefOf<ZarnUnit> holder = data.currentState.unitHasBall;
    // The exchange stores the new holder and returns the former one. A change sets the time to 0,
    // so a new holder's first tick does not count. Time without a holder adds up too, which is why
    // the next condition asks for one.
    heldFor = std::exchange(lastHolder, holder) == holder ? heldFor + WatchedMatch::kTick : 0;
    // The ball may still be on its way to a new holder's hand, so it is compared with the pivot
    // only after more than half a second with him.
    if (!holder.IsNone() && heldFor > 0.5f && data.currentState.gamePhase == GamePhase::PlayResolution) {
      EXPECT_LT(glm::distance(seen, Unit::Of(holder)->BallPivot()->Position()), 1);
      EXPECT_EQ(ball->Render().Alpha(), 1);
      ++framesInHand;
    }
    // A failed assertion in the helper merely leaves the helper. This ends the test at the first
    // bad tick instead of repeating the failure for the rest of the match.
    ASSERT_FALSE(HasFailure()) << "at tick " << frame.Number();
  }
  EXPECT_GT(highest, 2) << "the kick-off flies";
  EXPECT_GT(framesInHand, 0);
  EXPECT_THAT(heard, testing::IsSupersetOf({"PlayCrowdAmbient", "PlayKick", "PlayMatchStartWhistle"}));

  Frame& frame = *QuantumHelper::CurrentFrame();
  const int attack = frame.GetGameData().GetTeamGameData(frame.GetTeam(1).Ref()).Direction();
  // The product is positive when the camera looks the way the team attacks: for a team going
  // towards negative z, a forward z of -0.5 times -1 gives 0.5.
  EXPECT_GT(engine::MainCamera()->GetObject().Forward().z * static_cast<float>(attack), 0);

  // The frame taken above must not be used after this, since the checks below expect that there is
  // no current frame any more.
  game.Leave();
  EXPECT_EQ(QuantumHelper::CurrentFrame(), nullptr);
  EXPECT_EQ(QuantumRunner::Default(), nullptr);
  EXPECT_THAT(UnityDB::All(), testing::IsEmpty());
  // Particles on a canvas belong to the interface and may outlive the match; one left in the world
  // fails.
  EXPECT_THAT(engine::FindAll<engine::Particles>(true),
              testing::Each(testing::Truly([](auto* particles) { return particles->GetObject().IsOnCanvas(); })));
}

TEST(MatchStage, ABuffIsShownForAsLongAsItsUnitHoldsIt) {
  StartedClient game;
  ZarnUnit& unit = StandStill(game);
  // The id of the buff is not fixed, so ids are tried from 1 upwards until one has the asset
  // wanted. Ids without an asset are passed over, and the limit of 10,000 turns a missing asset
  // into a failure instead of an endless loop.
  AssetRef<BuffAsset> buff{1};
  while (!buff || buff->asset != "buffUp") ASSERT_LT(++buff.id, 10'000);
  // Serves both event types, which have the same fields, so that start and end speak of the same
  // buff in the same slot.
  const auto raise = [&](auto event) {
    event.buff = buff;
    event.source = event.target = unit.Ref();
    event.sourceType = static_cast<std::uint8_t>(BuffSourceTypes::SpecialAbility);
    event.magnitude = 1;
    event.idx = 0;
    event.Raise(*QuantumHelper::Game());
  };
  // Both events come without a frame between them, so they alone do not tell whether the buff goes
  // on. The unit's own slot, written first, decides: a renewed buff is still in it, a very short
  // one is gone.
  const auto shownAfterBothEvents = [&](bool isHeld) {
    unit.buffManager.buffs[0].buffAsset = isHeld ? buff : AssetRef<BuffAsset>{};
    raise(EventBuffActivated());
    raise(EventBuffDeactivated());
    game.Wait(1.5);
    return engine::FindAll<BuffVfx>().size();
  };
  EXPECT_EQ(shownAfterBothEvents(true), 1u);
  // The effect of the first round is still there, so a count of 2 would mean that renewing had
  // added another.
  EXPECT_EQ(shownAfterBothEvents(true), 1u) << "renewed";
  EXPECT_EQ(shownAfterBothEvents(false), 0u) << "shorter than a frame";
}

// The rules hide the cone by default, so a whole match never shows it.
TEST(MatchStage, MarkersComeWithTheirEventsAndEndThemselves) {
  StartedClient game;
  const EntityRefOf<ZarnUnit> unit = StandStill(game).Ref();
  Frame& frame = *QuantumHelper::CurrentFrame();
  const auto toggleCone = [&](bool active) {
    EventTogglePassCone event;
    event.active = active;
    event.unit = unit;
    event.radius = 3;
    event.Raise(*QuantumHelper::Game());
    game.Wait(0.3);
    return engine::FindByName("Cone") != nullptr;
  };
  // The same event is raised with the option on and then off, so the missing cone is due to the
  // option and not to the event.
  frame.GetDebugConfig()->fields.hideOnFieldGameplayEffects = true;
  EXPECT_FALSE(toggleCone(true));
  frame.GetDebugConfig()->fields.hideOnFieldGameplayEffects = false;
  EXPECT_TRUE(toggleCone(true));
  EXPECT_FALSE(toggleCone(false));

  // A second kick while the first circle fades out.
  EffectManager::Instance()->DisplayCircleOutline({0, 0}, 0.1f);
  // By now the first circle, given 0.1, is fading. The second is given 1, so it must be there
  // after one second and gone after two, whatever the first one does when it ends.
  game.Wait(0.4);
  EffectManager::Instance()->DisplayCircleOutline({2, 5}, 1);
  game.Wait(1);
  ASSERT_EQ(engine::FindAll<UICircleOutline>().size(), 1u);
  // The field's (2, 5) is (2, 0, 5) in the world.
  EXPECT_LT(glm::distance(engine::FindFirst<UICircleOutline>()->GetObject().Position(), Vec3(2, 0, 5)), 0.1f);
  game.Wait(1);
  EXPECT_EQ(engine::FindFirst<UICircleOutline>(), nullptr);
}

TEST(MatchStage, ABallThatNobodyCatchesBouncesFadesAndIsBackForTheNextPlay) {
  StartedClient game;
  const EntityRefOf<ZarnUnit> thrower = StandStill(game).Ref();
  game.Wait(1);
  const BallView& ball = *engine::FindFirst<BallView>();
  const auto height = [&] { return ball.Render().GetObject().Position().y; };
  const auto enter = [](GamePhase phase) {
    EventPhaseChange event;
    event.phase = phase;
    event.Raise(*QuantumHelper::Game());
  };
  for (const StopPlayType stop : {StopPlayType::PassIncomplete, StopPlayType::KnockDown}) {
    EventTransferBallToUnit pass;
    pass.startUnit = thrower;
    // Without a receiver the ball flies to a point and stays free there.
    pass.endUnit = {};
    pass.startPoint = pass.endPoint = {};
    pass.time = 2;
    pass.transferType = TransferType::PassLob;
    pass.Raise(*QuantumHelper::Game());
    // Stops 0.1 short of the flight time of 2, so that the height is taken while the ball is still
    // in the air.
    game.Wait(1.9);
    const float atTheEnd = height();
    // Set before the event, so that it is in place for whoever looks it up when the phase changes.
    QuantumHelper::GameData()->currentState.stopType = stop;
    enter(GamePhase::DeadBall);
    float highest = 0;
    // The height is sampled at each check until the ball is invisible, which gives the top of the
    // bounce as well as the end of the fade.
    EXPECT_TRUE(game.WaitUntil([&] {
      highest = std::max(highest, height());
      return ball.Render().Alpha() == 0;
    }));
    // A ball knocked down first rises to twice its height at the stop, from 1.2 to 2.4 for
    // example; an incomplete pass goes no higher than it was.
    EXPECT_NEAR(highest, stop == StopPlayType::KnockDown ? 2 * atTheEnd : atTheEnd, 0.1);
    EXPECT_NEAR(height(), 0, 0.01);

    // The second round of the loop starts from this state too, so the ball must really be back and
    // visible before the next pass.
    enter(GamePhase::Setup);
    enter(GamePhase::PreSnap);
    game.Wait(0.5);
    EXPECT_NE(ball.State(), BallView::FollowState::OnGround);
    EXPECT_EQ(ball.Render().Alpha(), 1);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
