// What a scene may hold although the shipped ones do not.

#include <gmock/gmock.h>

#include <csignal>

#include "client/devtools/debug_config.h"
#include "client/match/effects/buff_effects.h"
#include "client/match/effects/effect_manager.h"
#include "client/match/looks/field_logos.h"
#include "client/match/looks/unit_styles.h"
#include "client/match/stage/match_cameras.h"
#include "client/match/stage/match_debug_tools.h"
#include "client/match/stage/playfield.h"
#include "client/match/stage/prop_animator.h"
#include "client/match/stage/unity_db.h"
#include "client/match/stage/view_updater.h"
#include "client/match/units/animation_events.h"
#include "client/match/units/followers.h"
#include "client/match/units/unit.h"
#include "client/screens/social/profile_screen.h"
#include "client/stage/watched_match.h"
#include "platform/engine/content/content_folder.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/window.h"
#include "sim/units/kalvon_animator.h"

namespace Kalvon::ZarnVorda {
namespace {

// The button in the corner finds its menu by name, and the two buttons inside call methods on the
// object "Tools". That object starts inactive, so seeing "Lose" proves that the menu was opened.
// The text "Name" receives the name of the current texture, which the script waits for.
constexpr char kDebugCornerLayout[] = R"(<object anchor="fill">
  <Canvas overrideSorting="true" sortingOrder="900"/>
  <object name="Corner" at="0 300" size="200"> <Image sprite="ui/plain"/> <DebugInGameButton m_menu="Tools"/> </object>
  <object name="Tools" size="600 400" active="false">
    <DebugUI root="."/> <MatchDebugUI/>
    <DebugInGame m_fieldTextures="match/grass; match/crowd" m_fieldMaterial="match/ground" m_currentTexture="Name"/>
    <object name="Name" at="0 150" size="400 60"> <Text/> </object>
    <object name="Next" template="ui/Button" at="0 50"> <Button clicked="Tools:ChangeTexture"/> </object>
    <object name="Lose" template="ui/Button" at="0 -120"> <Button clicked="Tools:ForceOpponentWin"/> </object>
  </object>
</object>)";

TEST(MatchDebugTools, ASceneThatIsOpenedByItselfAsksForATrainingMatch) {
  StartedClient game({.layout = R"(<object anchor="fill"> <DebugMatchScene m_loadLocalMatch="true"/> </object>)"});
  game.OpenObject("test");
  // Nothing in the test asks for a match; units can appear only because the component in the
  // layout has started one.
  ASSERT_TRUE(game.WaitUntil([] { return engine::FindFirst<Unit>() != nullptr; }, 30));
  Object& view = engine::FindFirst<Unit>()->GetObject();
  // A debug component added to a view later must find the unit of that view by itself.
  EXPECT_EQ(view.Add<DebugBehavioursComponent>().Unit()->Ref(), view.Get<EntityPrefabRoot>()->UnitRef());
}

TEST(MatchDebugTools, FourQuickTapsOpenThemForWhoeverMayForceAMatch) {
  StartedClient game({.tag = "dev", .layout = kDebugCornerLayout});
  game.StartTraining();
  game.OpenObject("test");
  const auto opensAfter = [&](int taps) {
    // The pause separates this series of taps from the one before, so that left-over taps are not
    // counted.
    game.Wait(0.6);
    for (int i = 0; i < taps; ++i) game.Tap("Corner");
    return game.Sees("Lose");
  };
  EXPECT_FALSE(opensAfter(3));
  // Together with the three before, this is the fourth tap, but it comes after the pause and
  // counts as the first.
  EXPECT_FALSE(opensAfter(1)) << "after a pause the count begins anew";
  // Four taps are enough otherwise, so this shows that the permission is looked up as the taps are
  // made and not once at the start.
  ZarnConfig::Config()->canForceWinMatch = false;
  EXPECT_FALSE(opensAfter(4));
  ZarnConfig::Config()->canForceWinMatch = true;
  ASSERT_TRUE(opensAfter(4));

  // There are two textures, so the second step leads from the last back to the first. The forced
  // loss comes last because it ends the match.
  game.Play(R"(until "grass"
               tap Next
               until "crowd"
               tap Next
               until "grass"
               tap Lose
               until "Defeat")");
}

TEST(MatchDebugToolsDeathTest, TheCrashButtonEndsTheProgramAndLeavesAReport) {
  StartedClient game({.layout = R"(<object anchor="fill"> <DebugUI root="."/> </object>)"});
  DebugUI& tools = game.Open<DebugUI>("test");
  // The crash happens in a child process, so the test goes on afterwards. The report is read from
  // the folder that both processes use.
  EXPECT_EXIT(tools.CrashAppFatalError(), testing::KilledBySignal(SIGABRT), "");
  EXPECT_THAT(base::ReadFile(game.Folder() / "profile/crash.log").value_or(""), testing::HasSubstr("Test Exception!"));
}

TEST(Unit, ASnappedFallEndsWithTheModelAtItsViewAndNoLongerFollowingIt) {
  StartedClient game;
  Unit& unit = *Unit::Of(StandStill(game).Ref());
  game.Wait(3);  // he has landed
  Object& view = unit.GetObject();
  Object& model = unit.TransformManager()->GetObject();
  // A reference, so the checks below see the value change while the fall is running.
  const float& smoothing = view.Get<EntityPrefabRoot>()->interpolatePositionSpeed;
  unit.TransformManager()->onFall = true;
  // Two units above the view, so that the model has a distance to cover and the check for more
  // than 1 means something.
  model.SetPosition(view.Position() + Vec3(0, 2, 0));

  unit.Run(unit.FallAnimationSnap());
  // The fall takes about a second. At 0.9 the following is switched off and the model is still
  // away from its view; at 1.1 it has arrived, and following and free movement are restored.
  game.Wait(0.9);
  EXPECT_EQ(smoothing, 0);
  EXPECT_GT(glm::distance(model.Position(), view.Position()), 1);
  game.Wait(0.2);
  EXPECT_GT(smoothing, 0);
  EXPECT_LT(glm::distance(model.Position(), view.Position()), 0.01f);
  EXPECT_FALSE(unit.TransformManager()->forcePosition);
}

TEST(BuffVfxDoober, FollowsItsUnitUntilTheBuffEndsAndThenStays) {
  StartedClient game({.layout = R"(<object place="0 0 0"> <BuffVfxDoober m_followOffset="0 2 0"/> </object>)"});
  const EntityRef target = StandStill(game).Ref();
  game.Wait(3);  // he has landed
  // The place is taken once, after the landing. It stays valid because the unit stands still.
  const Vec3 above = Unit::Of(target)->TransformManager()->ModelRoot()->Position() + Vec3(0, 2, 0);
  const Ref<BuffVfxDoober> doober = game.Open<BuffVfxDoober>("test");
  // The effect is pushed far away and given one frame. If it follows, it is back within 0.2 of its
  // place above the unit; if not, it stays at (50, 50, 50).
  const auto comesBack = [&] {
    doober->GetObject().SetPosition(Vec3(50));
    game.Step();
    return glm::distance(doober->GetObject().Position(), above) < 0.2f;
  };
  doober->Activate({.target = target});
  EXPECT_TRUE(comesBack());
  doober->Deactivate();
  game.Wait(2);
  // The end of the buff must not destroy the object, or the next check would have nothing to move.
  ASSERT_TRUE(doober);
  EXPECT_FALSE(comesBack());
}

TEST(UnitActivateOnEvent, ShowsItsObjectsOnTheUnitsOfOneSideOnly) {
  StartedClient game({.layout = R"(<object place="0 0 0">
    <EntityPrefabRoot/>
    <UnitActivateOnEvent m_matchTypeId="localTraining" m_objects="Mark" m_userType="Opponent"/>
    <object name="Mark" place="0 0 0" active="false"/>
  </object>)"});
  StandStill(game);
  // Loaded once and copied for each unit, so the views of both sides come from the same template.
  const auto load = engine::Content::Get<engine::Template>("test");
  game.WaitUntil([&] { return load.Done(); });
  for (const ZarnUnit& unit : QuantumHelper::CurrentFrame()->All<ZarnUnit>()) {
    Object& view = Copy(*load.Result()->root);
    // The copy does not know its unit yet. It is told before the first frame passes, so that the
    // component can look up the side.
    view.Get<EntityPrefabRoot>()->entityRef = unit.Ref();
    game.Wait(0.05);
    // Runs over the units of both sides, so a mark shown everywhere or nowhere would fail as well.
    EXPECT_EQ(view.Child("Mark")->ActiveSelf(), !QuantumHelper::IsLocalTeam(unit.team));
  }
}

TEST(GameplayFavoriteTeamVfx, TakesTheColourOfTheTeamThatIsNamedAndHidesWithoutOne) {
  // The particles start out black, so the white expected later can only have come from the team.
  StartedClient game({.layout = R"(<object place="0 0 0">
    <Particles sprite="ui/glow" colour="#000000"/> <GameplayFavoriteTeamVfx m_particleSystemArray="."/>
  </object>)"});
  Object& sparks = game.OpenObject("test");
  game.Wait(0.2);
  EXPECT_TRUE(sparks.ActiveSelf()) << "the player's own";
  // Raised as the profile screen would do it, without opening that screen.
  ZarnProfileInspectUI::Instance()->OnSetFavoriteTeam.Raise("team07");
  game.Wait(0.2);
  EXPECT_EQ(sparks.Get<engine::Particles>()->colour, (Colour{1, 1, 1, 1}));
  ZarnProfileInspectUI::Instance()->OnSetFavoriteTeam.Raise("");
  game.Wait(0.2);
  EXPECT_FALSE(sparks.ActiveSelf());
}

TEST(EffectManager, KeepsOnePreviewArrowWhileAPassArrowEndsItself) {
  StartedClient game;
  StandStill(game);
  EffectManager& effects = *EffectManager::Instance();
  effects.DisplayPreviewArrow(PreviewArrowPositions::Right);
  effects.DisplayPreviewArrow(PreviewArrowPositions::Left);
  // The second call moves or replaces the first arrow, and the place below shows that the later
  // call wins.
  ASSERT_EQ(engine::FindAll<UIArrow>().size(), 1u);
  EXPECT_LT(glm::distance(engine::FindFirst<UIArrow>()->arrowHead->GetObject().Position(), Vec3(-3, 0, 4.5f)), 0.1f);
  // Removed first, so that the count below is of the pass arrow alone.
  effects.HidePreviewArrow();

  effects.DisplayPassArrow({0, 0}, {2, 6});
  game.Wait(0.5);
  EXPECT_EQ(engine::FindAll<UIArrow>().size(), 1u);
  // Nobody hides this one: it is there after half a second and gone by itself after one.
  game.Wait(0.5);
  EXPECT_TRUE(engine::FindAll<UIArrow>().empty());
}

TEST(UnityDB, FindsTheSameAssetsUnderNewNumbersAfterARemap) {
  StartedClient game;
  StandStill(game);
  auto* ball = UnityDB::FindAsset<EntityPrefabAsset>("ball");
  ASSERT_TRUE(ball);
  // The position in the list becomes the number of the asset. The empty entry takes 0, the ball
  // gets 1, and 2 is past the end and finds nothing.
  UnityDB::RemapDatabase({nullptr, ball->settings});
  EXPECT_EQ(UnityDB::FindAsset(1), ball);
  EXPECT_EQ(UnityDB::FindAsset(2), nullptr);
  // Builds the list afresh, after which the ball is looked up by its settings, since its number
  // may be another one now.
  UnityDB::Init(true);
  EXPECT_EQ(UnityDB::FindAsset(ball->settings.get()), ball);
}

// ---- Without a match

class StageContent : public engine::ContentFolder {
 protected:
  StageContent() {
    // This graph has a state and nothing else, for tests that need a second graph to tell from the
    // first.
    Write("plain.xml", R"(<AnimatorGraph> <layer> <state name="Empty"/> </layer> </AnimatorGraph>)");
    // The string has a delimiter of its own because the call in the clip contains a bracket
    // followed by a quote, which would end a plain raw string. "wave" leads to a state with a
    // clip, while "spin" is a mere parameter without a transition.
    Write("prop.xml", R"xml(<AnimatorGraph>
      <parameter name="wave" kind="bool"/> <parameter name="spin" kind="bool"/>
      <parameter name="variant_id"/> <parameter name="VariantIndex"/>
      <layer>
        <state name="Empty"/>
        <state name="Waving" clip="wave">
          <AnimationRandomSubStateEntry m_maxVariants="1"/>
        </state>
        <go from="Empty" to="Waving" when="wave"/>
      </layer>
      <clip name="wave" length="1"> <event at="0.2" call="OnAnimatorResponse(flag)"/> </clip>
    </AnimatorGraph>)xml");
  }
  // A test in this group that expects errors must take them before it ends, or it fails here.
  ~StageContent() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }
};

TEST_F(StageContent, APropPlaysWhatItsEntityNamesAndItsClipIsAnswered) {
  Object& prop = Made(R"(<object place="0 0 0">
    <Animator graph="prop"/> <KalvonAnimatorUpdater/> <AnimatorEventsBaseHandler animator="."/>
  </object>)");
  engine::Animator& animator = *prop.Get<engine::Animator>();
  int answers = 0;
  const auto answer = [&] { ++answers; };
  // Two of the three answers have the name that the clip calls, so one pass of the clip must give
  // 2: both are called and "other" is not.
  prop.Get<AnimatorEventsBaseHandler>()->animatorResponses = {{"flag", answer}, {"other", answer}, {"flag", answer}};
  const auto names = std::make_shared<KalvonAnimatorData>();
  names->animations = {"wave", "spin"};
  // Five steps are half a second: past the call at 0.2 and short of the clip's end at 1, so the
  // clip answers once.
  const auto shown = [&](std::uint8_t index) {
    prop.Get<KalvonAnimatorUpdater>()->Show(*names, index, 2);
    Step(5);
    return std::pair(animator.GetBool("wave"), animator.GetBool("spin"));
  };

  // A value that could not be drawn. With one variant the draw must give 0, so a 7 left standing
  // would show that none took place.
  animator.SetInteger("VariantIndex", 7);
  EXPECT_EQ(shown(0), std::pair(true, false));
  EXPECT_EQ(animator.GetInteger("variant_id"), 2);
  EXPECT_EQ(animator.GetInteger("VariantIndex"), 0) << "drawn as the state was entered";
  EXPECT_EQ(answers, 2);
  // Naming another animation also switches off the one before, and the invalid index switches off
  // both.
  EXPECT_EQ(shown(1), std::pair(false, true));
  EXPECT_EQ(shown(KalvonAnimatorData::InvalidAnimIdx), std::pair(false, false));

  // The graph has no transition out of "Waving", so it is the reset that brings back "Empty". It
  // also hides the object of the layer.
  QBAnimationLayer{.root = engine::CreateObject("Pocket", prop), .trigger = {}}.ResetLayer(animator);
  EXPECT_EQ(animator.CurrentState(), "Empty");
  EXPECT_FALSE(prop.Child("Pocket")->ActiveSelf());
}

TEST_F(StageContent, AnArchetypeHasTheFirstGraphThatIsListedForItsRole) {
  // Of the three entries the first has the right archetype but another role, and the second has
  // the role but no graph. The search must pass over both and take the third.
  Write("graphs.xml", R"(<ZarnArchetypeAnimator>
    <m_animators positionId="OLine"> <archetypeAnimator archetypeId="Runner" animator="plain"/> </m_animators>
    <m_animators positionId="OQuarterback"> <archetypeAnimator archetypeId="Runner"/> </m_animators>
    <m_animators positionId="OQuarterback"> <archetypeAnimator archetypeId="Runner" animator="prop"/> </m_animators>
  </ZarnArchetypeAnimator>)");
  const auto graphs = Loaded<ZarnArchetypeAnimator>("graphs");
  EXPECT_EQ(graphs->GetArchetypeAnimator(ZarnPosition::OQuarterback, "Runner"), Loaded<engine::AnimatorGraph>("prop"));
  // Archetype ids are compared with their case.
  EXPECT_EQ(graphs->GetArchetypeAnimator(ZarnPosition::OQuarterback, "runner"), nullptr);
}

TEST_F(StageContent, ThePackedListOfViewsKnowsOnlyTemplatesThatAreViews) {
  // The list and its templates are written before the start, so that they are there when the list
  // is first asked for.
  Write("../resources/view.xml", R"(<object name="Ball" place="0 0 0"> <EntityPrefabRoot/> </object>)");
  Write("../resources/bare.xml", R"(<object place="0 0 0"/>)");
  Write("../resources/EntityPrefabsList.xml", R"(<EntityPrefabsListAsset>
    <prefabs> <item key="ball" value="view"/> <item key="bare" value="bare"/> <item key="empty" value=""/> </prefabs>
  </EntityPrefabsListAsset>)");
  Start();
  const auto list = EntityPrefabsListAsset::Instance();
  ASSERT_TRUE(list);
  EXPECT_TRUE(list->FindPrefab("ball"));
  // These fail for different reasons: one template has no view component, one key has no template,
  // and one key is not in the list.
  for (const char* other : {"bare", "empty", "unknown"}) EXPECT_FALSE(list->FindPrefab(other)) << other;
}

TEST_F(StageContent, AUniformSetIsFoundByItsIdWithBothStyles) {
  Write("home.xml", "<ZarnTeamStyle/>");
  Write("away.xml", "<ZarnTeamStyle/>");
  // The first set has the two styles the other way round, so neither taking the first entry nor
  // mixing up the sides would pass.
  Write("sets.xml", R"(<ZarnUniformSetList>
    <m_uniformSets id="swapped" localStyle="away" visitorStyle="home"/>
    <m_uniformSets id="classic" localStyle="home" visitorStyle="away"/>
  </ZarnUniformSetList>)");
  const auto sets = Loaded<ZarnUniformSetList>("sets");
  const auto* classic = sets->FindUniformSet("classic");
  ASSERT_TRUE(classic);
  // Asking for the same name again gives the same asset, so the two can be compared directly.
  EXPECT_EQ(classic->localStyle, Loaded<ZarnTeamStyle>("home"));
  EXPECT_EQ(classic->visitorStyle, Loaded<ZarnTeamStyle>("away"));
  EXPECT_FALSE(sets->FindUniformSet("unknown"));
}

TEST_F(StageContent, ALayoutNamesWhatACoachViewerShows) {
  Object& viewer = Made(R"(<object place="0 0 0"> <CoachViewer m_displayMode="Formation"/> </object>)");
  EXPECT_EQ(viewer.Get<CoachViewer>()->DisplayMode(), CoachDisplayMode::Formation);
}

TEST_F(StageContent, CamerasGoBackWhenTheScreenChangesAndACartRollsAtItsSpeed) {
  Object& rigs = Made(R"(<object place="0 0 0">
    <CameraSizeScaler m_gamePosition="0 30 -20" m_gameCamerasRefs="Second"/>
    <object name="Second" place="0 0 0"/>
    <object name="Cart" place="0 0 0"> <DollyCart path="0 0 0; 10 0 0"/> <DollyCartController/> </object>
  </object>)");
  Object& second = *rigs.Child("Second");
  // The scaler gives the listed camera the same place as its own object.
  EXPECT_EQ(second.LocalPosition(), Vec3(0, 30, -20));
  // Moved by hand to tell when the scaler acts: ten ordinary steps must leave the camera alone,
  // and a change of size must put it back.
  second.SetLocalPosition(Vec3(1));
  rigs.GetBelow<DollyCartController>()->SetSpeed(2);
  Step(10);
  EXPECT_EQ(second.LocalPosition(), Vec3(1));
  // Ten steps are one second, so at speed 2 the cart has gone 2 units. The tolerance of 0.25
  // allows for one step of 0.2 more or less.
  EXPECT_NEAR(rigs.Child("Cart")->Position().x, 2, 0.25);

  // The event is merely queued here and takes effect in the next step.
  engine::Window::Post({.kind = engine::WindowEvent::Kind::Resize, .position = {600, 800}});
  Step();
  EXPECT_EQ(second.LocalPosition(), Vec3(0, 30, -20));
  EXPECT_EQ(rigs.LocalPosition(), Vec3(0, 30, -20));
}

TEST_F(StageContent, OnlyAValidAreaOfAPlayfieldTakesATouch) {
  // The field covers -4 to 4 both ways, and the camera looks at it from 10 units in front.
  UnityPlayfield& field = *Made(R"(<object place="0 0 0">
    <object name="Eye" tag="MainCamera" place="0 0 -10"> <Camera/> </object>
    <object name="Field" place="-4 -4 0" scale="8 8 1">
      <UnityPlayfield bounds="."/>
      <object name="Areas" place="0 0 0">
        <object name="Area" place="0 0 0"> <SpriteRenderer/> <AreaCollider/> <UnityDeploymentArea/> </object>
      </object>
    </object>
  </object>)")
                               .GetBelow<UnityPlayfield>();
  // The place goes through the camera to the screen and back again, as a touch would, so the
  // conversion is tested along with the area.
  const auto takes = [&](Vec3 place) {
    Object* hit = nullptr;
    return field.InputOverValidDeploymentArea(engine::MainCamera()->WorldToScreen(place), hit);
  };
  // The area has its middle at (1, 1) and is 2 wide and high, so it reaches from 0 to 2: 0.2 and
  // 1.8 are inside, -0.2 is not.
  field.SetupDeploymentArea(0, {1, 1}, {2, 2}, true);
  EXPECT_TRUE(takes({0.2f, 1.8f, 0}));
  EXPECT_FALSE(takes({-0.2f, 1, 0}));
  field.SetupDeploymentArea(0, {1, 1}, {2, 2}, false);
  // The middle of the same area is refused now, so it is the flag that decides and not the place.
  EXPECT_FALSE(takes({1, 1, 0}));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
