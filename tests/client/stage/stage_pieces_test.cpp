/*
 * Tries single pieces of the match's picture, mostly without a match: conversions, uniforms,
 * animation, markers, fading labels and the grid of the field. Most tests build an object in a
 * bare harness or copy one from the shipped content, let time pass and compare places, angles or
 * opacity with numbers worked out by hand. The last one needs real units, so it plays a training
 * match until two of them have names, then halts the simulation and arranges them itself.
 */
#include <gmock/gmock.h>

#include "client/match/effects/curved_line.h"
#include "client/match/effects/field_markers.h"
#include "client/match/looks/textures_factory.h"
#include "client/match/stage/conversions.h"
#include "client/match/stage/playfield.h"
#include "client/match/units/alpha_animation.h"
#include "client/match/units/animation_data_asset.h"
#include "client/match/units/followers.h"
#include "client/match/units/look_controller.h"
#include "client/match/units/unit_view_animator.h"
#include "client/stage/watched_match.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/test/harness.h"

namespace Kalvon::ZarnVorda {
namespace {

// Loading takes frames, so the harness is stepped until the template is there. The caller gets a
// copy and may change it without touching the template.
Object& CopyOfContent(engine::Harness& game, const std::string& address) {
  const auto load = engine::Content::Get<engine::Template>(address);
  game.WaitUntil([&] { return load.Done(); });
  return Copy(*load.Result()->root);
}

MATCHER_P(IsAbout, expected, "") { return glm::distance(arg, expected) < 0.01f; }

TEST(Conversions, TheMatchsPlaneIsTheGroundAndItsAnglesTurnTheOtherWay) {
  EXPECT_EQ(ToWorld({1, 2}), Vec3(1, 0, 2));
  // The height of 5 is dropped, and the world's z becomes the field's y.
  EXPECT_EQ(ToField({1, 5, 2}), (FPVector2{1, 2}));
  // Fixed-point numbers have 16 fraction bits: 102944 / 65536 is about 1.5708, a quarter turn. It
  // takes forward to negative x.
  EXPECT_THAT(ToRotation(FP::FromRaw(102944)) * Vec3(0, 0, 1), IsAbout(Vec3(-1, 0, 0)));
  // A quaternion of zeros is no rotation at all, so it is read as the identity.
  EXPECT_EQ(ToRotation(FPQuaternion{0, 0, 0, 0}), engine::Quat(1, 0, 0, 0));
}

TEST(Uniforms, AreSharedWithinASideAndSurviveUnknownCardsAndTeams) {
  engine::Harness game;
  TexturesFactory& factory = *CopyOfContent(game, "match/looks/Loader").Get<TexturesFactory>();
  // The second side has a card, a style and a team that cannot be found. They must not spoil its
  // own loading or that of the first side.
  const Task<> loading = factory.LoadUniformResources(
      {{TeamCategory::Local, {"c910001", "c910002"}, "team07"}, {TeamCategory::Visitor, {"c910001", "../x"}, "../y"}},
      "Default");
  ASSERT_TRUE(game.WaitUntil([&] { return loading.Done(); }));
  Task<TeamTexturesList> making = factory.CreateTexturesFromUniformResources();
  ASSERT_TRUE(game.WaitUntil([&] { return making.Done(); }));
  TeamTexturesList teams = making.Result();

  // Four bytes of one pixel are enough to tell which cloth was used.
  const auto shirt = [](const UniformTexturesSet& worn) {
    const std::uint8_t* pixel = worn.uniformTexture->Pixels().At(30, 60);
    return std::vector<int>(pixel, pixel + 4);
  };
  EXPECT_THAT(shirt(teams[0]["c910001"]), testing::ElementsAre(0xC7, 0x37, 0x2F, 255));
  // Compares the textures themselves, not their pixels: two cards of one side and style share one.
  EXPECT_EQ(teams[0]["c910001"].uniformTexture, teams[0]["c910002"].uniformTexture);
  EXPECT_THAT(shirt(teams[1]["../x"]), testing::Each(255)) << "the default style, without a team's cloth";
  EXPECT_THAT(game.TakeErrors(), testing::IsSupersetOf({testing::HasSubstr("Style not found for ../x"),
                                                        testing::HasSubstr("Addressable failed in operation idx 2")}));

  Task<engine::Asset<engine::Texture>> single =
      factory.CreateTexture("unknown", "Default", "Body", TeamCategory::Local, "team07");
  ASSERT_TRUE(game.WaitUntil([&] { return single.Done(); }));
  // This texture was made separately, so its pixels are compared. An unknown card falls back to
  // the default style and, with the same team and side, looks like a known one.
  EXPECT_EQ(single.Result()->Pixels().rgba, teams[0]["c910001"].uniformTexture->Pixels().rgba);
  game.TakeErrors();
  game.TakeWarnings();
}

TEST(UnitViewAnimator, EveryAnimationOfTheMatchIsInTheGraphAndARepeatedOneStartsNothing) {
  engine::Harness game;
  Object& model = CopyOfContent(game, "match/Unit");
  engine::Animator& graph = *model.Get<engine::Animator>();
  auto& animator = model.Add<UnitViewAnimator>();
  animator.Init(nullptr, 1);
  // Starts at 1 because value 0 is not tried, and relies on PancakeStun being the last trigger:
  // one added after it would go unchecked.
  for (int i = 1; i <= static_cast<int>(UnitAnimationTrigger::PancakeStun); ++i) {
    const std::string_view parameter = UnitViewAnimator::ParameterOf(UnitAnimationTrigger{i});
    EXPECT_TRUE(graph.graph->FindParameter(engine::IdOfName(parameter))) << i;
  }

  // The state is read after 0.2 seconds, while the arms are busy. The further 2 seconds let the
  // movement end, so that a state seen next time comes from the next call.
  const auto play = [&](UnitAnimationTrigger trigger) {
    animator.PlayAnimation(trigger, 0, 0, false, 0);
    game.Wait(0.2);
    const std::string state = graph.CurrentState(1);  // of the arms
    game.Wait(2);
    return state;
  };
  EXPECT_EQ(play(UnitAnimationTrigger::Pass), "Throw");
  // The first throw is over, so "Nothing" means that the repeated trigger was ignored. A different
  // trigger that leads to the same state does start it again.
  EXPECT_EQ(play(UnitAnimationTrigger::Pass), "Nothing");
  EXPECT_EQ(play(UnitAnimationTrigger::PassHandoff), "Throw");
}

TEST(UnitLookController, TurnsUpToItsLimitAndNoFurtherAsFramesPass) {
  engine::Harness game;
  Object& unit = engine::CreateObject("unit");
  auto& look = unit.Add<UnitLookController>();
  look.spine = engine::CreateObject("spine", unit);
  look.spine1 = engine::CreateObject("spine1", look.spine);
  look.head = engine::CreateObject("head", look.spine1);
  // The place is behind the unit, about 169 degrees from straight ahead (180 less the 11 whose
  // tangent is 1/5). That is beyond both limits, so the angles below show the limit and not the
  // target: 120 as a rule and 165 for a QB.
  look.SetPosition({1, 0, -5}, false);
  game.Wait(4);
  EXPECT_NEAR(look.head->Euler().y, 120, 1);
  look.SetQB(true);
  game.Wait(4);
  EXPECT_NEAR(look.head->Euler().y, 165, 1);
}

TEST(UIArrow, PointsAtItsTargetAndEndsAfterItsShow) {
  engine::Harness game;
  const Ref<UIArrow> arrow = CopyOfContent(game, "match/effects/Arrow").Get<UIArrow>();
  arrow->InitializeArrow({1, 1}, {5, 1}, {.showCircleOutline = true}, UIArrow::Show{});
  game.Wait(0.25);
  const Object& head = arrow->arrowHead->GetObject();
  // The arrow lies in the x-y plane here. Its head is half a unit short of the target at x = 5,
  // and its up points along the arrow.
  EXPECT_THAT(head.Position(), IsAbout(Vec3(4.5f, 1, 0)));
  EXPECT_THAT(head.Up(), IsAbout(Vec3(1, 0, 0)));
  EXPECT_THAT(arrow->arrowBody->GetObject().LocalScale(), IsAbout(Vec3(0.2f, 2.5f, 1)));
  EXPECT_EQ(arrow->animatedColor.a, 1);
  game.Wait(0.3);
  // The reference turns false once the arrow has removed itself, here within 0.55 seconds of its
  // start.
  EXPECT_FALSE(arrow);
}

TEST(CurvedLine, ShowsItsShareOfThePointsAndNeverMore) {
  engine::Harness game;
  Object& object = engine::CreateObject("arc");
  const auto& line = object.Add<engine::LineRenderer>();
  auto& curve = object.Add<CurvedLine>();
  // The line has ten points and the share is rounded up: 0.51 of them is 5.1, which shows 6. A
  // share of 3 is held at 10.
  for (const auto& [percent, points] : {std::pair{0.0f, 0}, {0.5f, 5}, {0.51f, 6}, {3.0f, 10}}) {
    curve.UpdateLine(percent);
    EXPECT_EQ(line.PointCount(), points) << percent;
  }
}

TEST(AlphaAnimation, ShowsWaitsAndHidesOnceAlsoWithoutTime) {
  engine::Harness game;
  Object& object = engine::CreateObject("label");
  auto& fader = object.Add<AlphaAnimation>();
  fader.m_targets = {object.Add<Image>()};
  fader.m_configurations.loop = false;
  fader.m_configurations.maxToMinDelay = 1;
  for (const float time : {0.25f, 0.0f}) {
    fader.m_configurations.timeToMaxAlpha = time;
    fader.StartTransition(true, true);
    // Both rounds are fully visible at 0.9: with a rise of 0.25 the wait of 1 lasts until 1.25,
    // and without a rise until 1. Two seconds later neither may have started again.
    game.Wait(0.9);
    EXPECT_EQ(fader.GetAlpha(), 1);
    game.Wait(2);
    EXPECT_EQ(fader.GetAlpha(), 0);
  }
}

TEST(UnityPlayfield, FindsTheCellOfAPlaceAndKeepsItOnTheField) {
  engine::Harness game;
  Object& object = engine::CreateObject("field");
  object.SetLocalScale({8, 4, 1});
  auto& field = object.Add<UnityPlayfield>();
  // A field of 8 by 4 in 4 by 4 cells has cells 2 wide and 1 high.
  field.SetGrid(4, 4);
  // The nearest float to this y is 3, so the place is in the third column and the fourth row,
  // whose corner is (4, 3).
  EXPECT_EQ(field.FieldToCellPosition({5, 2.9999999f}, false, false), Vec3(4, 3, 0));
  // A place outside goes to the nearest cell, here the first column and the last row. The last
  // argument asks for the middle of the cell instead of its corner: (1, 3.5).
  EXPECT_EQ(field.FieldToCellPosition({-3, 9}, false, true), Vec3(1, 3.5f, 0));
}

TEST(AnimationDataAsset, ExportsWhatTheMatchReads) {
  AnimationDataAsset asset;
  asset.AddAnimation(UnitAnimationType::Juke);
  asset.jukeAnimations[0].trigger = "Juke";
  // Motions are given in frames at 30 a second and read back in seconds. Frame 6 is 0.2, or 13107
  // as a raw number, and the 15 frames up to 21 are 0.5, or 32768.
  asset.jukeAnimations[0].motion = {{6, 21, {1, 0}}, {21, 30, {0, 2}}};
  ZarnAnimationData read;
  read.Init(asset.ExportAnimations()[AnimationDataAsset::ExportKey]);

  ASSERT_EQ(read.GetJukeAnimations(JukeType::Default).size(), 1u);
  const JukeAnimationData& juke = read.GetJukeAnimations(JukeType::Default)[0];
  EXPECT_EQ(juke.motion[0].startTime.raw, 13107);
  EXPECT_EQ(juke.motion[0].duration.raw, 32768);
  // The total adds up both stretches: (1, 0) and (0, 2).
  EXPECT_EQ(juke.TotalMotion(), (FPVector2{1, 2}));
}

TEST(UnitNames, OneThatWouldCoverAnotherWaitsUnlessItsUnitHasTheBall) {
  StartedClient game;
  game.Do("playmatch localTraining");
  std::vector<const ZarnUnit*> named;
  // Allows 150 seconds of game time. The list is made anew at each step, so it holds units of the
  // current frame only.
  for (int i = 0; i < 1500 && named.size() < 2; ++i) {  // the opponent plays his cards
    game.Step(0.1);
    named.clear();
    if (!engine::FindFirst<Unit>()) continue;
    for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
      const Unit* view = Unit::Of(unit.Ref());
      if (view && view->StaminaBar() && !unit.IsFreeUnit()) named.push_back(&unit);
    }
  }
  ASSERT_GE(named.size(), 2u);
  // With no systems running, the simulation does not overwrite the phase, the holder and the
  // places that are set by hand below.
  QuantumHelper::CurrentFrame()->Globals().systems = 0;
  GameState& state = QuantumHelper::GameData()->currentState;
  state.gamePhase = GamePhase::PreSnap;  // when every name is wanted
  state.touchdownUnit = {};
  game.Wait(2);

  const auto put = [&](const ZarnUnit& unit, Vec3 place) {
    ZarnUnitTransformManager& model = *Unit::Of(unit.Ref())->TransformManager();
    // Otherwise the model would be drawn back to its unit and would not stay where the test puts
    // it.
    model.forcePosition = false;
    model.GetObject().SetPosition(place);
  };
  // Labels fade, so they get 0.6 seconds, and more than half visible counts as shown.
  const auto shown = [&] {
    game.Wait(0.6);
    const auto has = [](const ZarnUnit* unit) {
      return Unit::Of(unit->Ref())->StaminaBar()->GetObject().FindBelow("m_label")->Get<CanvasGroup>()->alpha > 0.5f;
    };
    return std::pair(has(named[0]), has(named[1]));
  };
  state.unitHasBall = named[0]->Ref();
  put(*named[0], {40, 0, 0});
  // The first unit has the ball and keeps his name throughout. The other's needs room: 0.3 to the
  // side is too near, while 6 to the side or 4 in depth is enough. The last case puts both on one
  // spot, where the checks after the loop need them.
  for (const auto& [place, hasRoom] :
       {std::pair{Vec3(40.3f, 0, 0), false}, {Vec3(46, 0, 0), true}, {Vec3(40, 0, 4), true}, {Vec3(40, 0, 0), false}}) {
    put(*named[1], place);
    EXPECT_EQ(shown(), std::pair(true, hasRoom)) << place.x << " " << place.z;
  }
  state.unitHasBall = {};
  // With no holder the name already showing wins, so two names on one spot do not take turns. This
  // depends on the loop having left the first one visible.
  EXPECT_EQ(shown(), std::pair(true, false)) << "the one that is there stays";
  state.unitHasBall = named[1]->Ref();
  EXPECT_EQ(shown(), std::pair(false, true));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
