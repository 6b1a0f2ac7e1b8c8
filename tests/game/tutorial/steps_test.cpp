/*
 * Runs tutorial scripts, written as JSON rows, against a game and checks what they ask of the
 * screen, the match and the simulation. A row gives its command first and its arguments after it,
 * so ["settab", 1] passes 1 as arg0. The fixture's Run loads a script and starts it, while Load
 * leaves the start to the test, which can then register handlers or add steps first. After that
 * the tests let game time pass and compare the recorded screen, the errors taken from the game and
 * the index of the current step.
 */
#include "game/tutorial/game_steps.h"
#include "game/tutorial/recording_screen.h"
#include "game/tutorial/tutorial_starter.h"
#include "sdk/tutorial/tutorial_step.h"
#include "sim/rules/tutorial_rules.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using GameSteps = ScriptedTutorial;

// Each row breaks the argument list of one command, either by a wrong kind or by a missing
// argument. ShowTimedPopUp, for example, takes a number as arg3, so the text "3" fails and so does
// a row without arg3. The expected count of builders has to change together with the list of
// commands.
TEST(StepRows, AnArgumentOfTheWrongKindFailsTheBuild) {
  SDK::DefaultTutorialStepsBuilder words;
  for (SDK::DefaultStepBuilder& builder : GameTutorialStepBuilders()) words.RegisterStepBuilder(builder);
  EXPECT_EQ(GameTutorialStepBuilders().size(), 56);
  for (const char* row : {
           R"({"command": "ShowTimedPopUp", "arg0": "a", "arg3": "3"})",
           R"({"command": "ShowTimedPopUp", "arg0": "a"})",
           R"({"command": "enablenavigation", "arg0": "true"})",
           R"({"command": "HideMatchUIFeedback", "arg0": "a", "arg1": 1})",
           R"({"command": "ZarnStepProgress", "arg3": "half"})",
           R"({"command": "settab", "arg0": "deck"})",
           R"({"command": "SetupTutorialMatch", "arg0": "[]"})",
           R"({"command": "PlayCardFTUEBot"})",
       }) {
    // The throw comes from BuildStep itself, so a bad row is found before any step runs.
    EXPECT_ANY_THROW(words.BuildStep(Json(row))) << row;
  }
}

// The text "False" is read as a boolean, and an empty list given for canTackleRunner still leaves
// it true. In the filter "DLine,Kicker,7" the unknown name Kicker becomes DCornerback, and 7 is
// taken as the number of a role, which gives ORunningBack.
TEST(MatchSetupDocument, ForcesNoTackleUnlessToldAndTakesAnUnknownRoleForTheFirst) {
  using enum ZarnPosition;
  const TutorialMatchSetup setup(
      Json(R"({"canShowTDBanner": "False", "canTackleRunner": [], "zarnPositionsTackleFilter": "DLine,Kicker,7"})"));
  // A setup made without a document forces the tackle, whereas a document that leaves the key out
  // turns it off.
  EXPECT_TRUE(TutorialMatchSetup().forceTackle);
  EXPECT_FALSE(setup.forceTackle || setup.canShowTouchDownBanner);
  EXPECT_TRUE(setup.canTackleRunner);
  EXPECT_THAT(setup.tutorialTackleData.canTackleBRunnerList, ElementsAre(DLine, DCornerback, ORunningBack));
}

// The first popup gets a single coordinate, 5, and stays where it is; the second gets 5 and 6 and
// is moved. With no handlers registered, both ZarnAlterUI and settab report an error, but the
// script passes the first and stays at the second until an INavigation appears.
TEST_F(GameSteps, APopupMovesOnlyWithBothCoordinatesAndOnlyARequiredHandlerIsWaitedFor) {
  Run(R"([["ZarnShowPopUp", "a", "half", "", "", 5], ["ShowTimedPopUp", "a", "whole", "", 2.5, 5, 6],
          ["ZarnAlterUI"], ["settab", 1]])");
  EXPECT_THAT(screen.asked, ElementsAre("half", "whole 2.5", "move 5 6"));
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("IZarnAlterUI"), HasSubstr("INavigation")));
  EXPECT_FALSE(Ended());

  // The index starts at -1, so the 1 expected below can only have come through SetIndex.
  struct : base::Lifetime, INavigation {
    void SetIndex(int given, bool) override { index = given; }
    int index = -1;
  } pages;
  RegisterTutorialHandler<INavigation>(pages);
  game.Run(200);
  EXPECT_EQ(pages.index, 1);
  EXPECT_TRUE(Ended());
}

// The row's numbers arrive divided by ten: 0, -30, 40, 25 is drawn as "zone 0 -3 4x2.5". Read as a
// centre and a size, that reaches to -2 on x and -4.25 on y, while the nearest valid drop is
// expected about half a unit further in, at -1.5 and -3.75.
TEST_F(GameSteps, AZoneThatComesBeforeItsMatchWaitsForItAndIsDrawnLargerThanItCounts) {
  Run(R"([["ChangePlayCardZone", true, 0, -30, 40, 25, false, ""], ["WaitGamePhase", "PreSnap"], ["PauseMatch", true]])");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("frame null")));
  // The match starts only after the error was seen, which shows that the zone step had already
  // been tried without one.
  game.Do("playmatch tutorialOffense");
  game.RunUntil([&] { return Ended(); });
  EXPECT_THAT(screen.asked, ElementsAre("zone 0 -3 4x2.5"));
  EXPECT_TRUE(Match().IsMatchPaused());
  const auto drop = game->MatchController()->GetValidDropPosition(game.User().UserID(), {-6, -12});
  EXPECT_NEAR(drop->x, -1.5, 0.5);
  EXPECT_NEAR(drop->y, -3.75, 0.5);
}

// The last row waits for an event that does not come here, which keeps the tutorial running while
// its rules are read.
TEST_F(GameSteps, TheSimulationFollowsTheSetupOnlyWhileTheTutorialRuns) {
  Run(R"([["StartMatch", "tutorialOffense"], ["SetupTutorialMatch", "{\"zarnPositionsTackleFilter\": \"DLine\"}"],
          ["ForceTackle", true, false], ["ForceQBPlayType", 2], ["WaitForGameEvent", "Never"]])");
  // Current() may be null until the match has its rules, so it is tested before the play type.
  // ForceQBPlayType is the last row to change them, so the earlier rows have taken effect by then.
  game.RunUntil([&] { return TutorialRules::Current() && TutorialRules::Current()->forcedPlayType; });
  game.Run(200);
  EXPECT_EQ(TutorialRules::Current()->canTackleRunner, false);
  EXPECT_EQ(TutorialRules::Current()->forcedPlayType, PlayType::Run);
  EXPECT_THAT(TutorialRules::Current()->canTackleBRunnerList, ElementsAre(ZarnPosition::DLine));

  // Skipping ends the tutorial but leaves the rules object in place, as it is still read below.
  // Its fields fall back to no value and an empty list.
  Manager().CurrentTutorial()->SkipTutorialForced();
  game.Run(200);
  EXPECT_EQ(TutorialRules::Current()->canTackleRunner, std::nullopt);
  EXPECT_THAT(TutorialRules::Current()->canTackleBRunnerList, IsEmpty());
}

// The empty script creates the tutorial "Script" without steps. The extra builders are registered
// before the rows are added, because a row needs the builder of its command.
TEST_F(GameSteps, TheWordsThatNoScriptKnowsChangeTheSetupOnceTheyAreRegistered) {
  Load("[]");
  Manager().RegisterStepBuilder(UnregisteredStepBuilders());
  for (const base::Value& row : TutorialRows(
           R"([["log", "filters"], ["SetTacklersFilter", true, "DLine"], ["SetIgnoreTargetsFilter", "DSafety"]])")) {
    Manager().GetTutorial("Script")->AddStep(row);
  }
  Manager().StartTutorial("Script");
  game.RunUntil([&] { return Ended(); });
  EXPECT_THAT(screen.setup.ToString(), HasSubstr("forceTackle: True"));
  EXPECT_TRUE(screen.setup.ignoreFreeUnitsInTackle);
  EXPECT_EQ(screen.setup.tutorialTackleData.ToString(),
            "Roles that can tackle ball runner: DLine\nRoles to be ignored as target: DSafety");
}

// Steps count from 0, so StartMatch is 0 and the wait for InterceptedPass is 5. Reaching 5 also
// shows that the delay of 1500 runs out although the match was paused one step before.
TEST_F(GameSteps, EachWaitEndsWithItsOwnEventAndTheLastStepEndsTheMatch) {
  Run(R"([["StartMatch", "tutorialOffense"], ["WaitForQuantumSimulationStarted"], ["WaitForGameEvent", "Down1"],
          ["PauseMatch", true], ["InGameDelay", 1500], ["WaitForGameEvent", "InterceptedPass"],
          ["WaitForGameEvent", "Tackle"], ["WaitForGameEvent", "Touchdown"], ["PauseMatch", false], ["ForceEndMatch"]])");
  const auto step = [&] { return Manager().CurrentTutorial()->CurrentIndex(); };
  game.RunUntil([&] { return step() == 5; });
  // Raises the event through its static OnRaised, gives the script 100 ms to react and returns the
  // step it then stands at.
  const auto stepAfter = [&]<class E>(const E& event) {
    E::OnRaised.Raise(event);
    game.Run(100);
    return step();
  };
  // The value-initialised resolution type is no interception, so the first raise leaves the script
  // at step 5.
  EventOnPassResolution pass{};
  pass.unit = Match().GetGameData().GetBallCarrier(Match())->Ref();
  EXPECT_EQ(stepAfter(pass), 5);
  pass.resolutionType = PassResolutionType::Interception;
  EXPECT_EQ(stepAfter(pass), 6);
  // A touchdown during the wait for a tackle is neither accepted nor remembered: the tackle that
  // follows leads to step 7 and no further.
  EXPECT_EQ(stepAfter(EventOnTouchdown{}), 6);
  EXPECT_EQ(stepAfter(EventOnTackle{}), 7);
  EventOnTouchdown::OnRaised.Raise(EventOnTouchdown{});
  game.RunUntil([&] { return Ended() && TutorialMatch::IsOver(); });
}

// The popup is open before the script starts, so the wait has to look at what is on screen and
// cannot rely on seeing it open. Until it closes the match stays paused; afterwards the match goes
// on and the calls are shown.
TEST_F(GameSteps, TheFourthDownWaitsForAPopupThatWasOpenAlready) {
  screen.popup = "lesson";
  Run(R"([["StartMatch", "tutorialOffense"], ["WaitGamePhase", "PreSnap"], ["WaitForGameEvent", "Down4", "lesson", "a"]])");
  game.RunUntil([&] { return Manager().CurrentTutorial()->CurrentIndex() == 2; });
  // The down is written straight into the game data, which spares playing three downs.
  Match().GetGameData().currentState.downs = 4;
  game.Run(1000);
  EXPECT_TRUE(Match().IsMatchPaused());

  screen.popup.clear();
  game.Run(200);
  EXPECT_TRUE(Ended() && screen.showsCalls);
  EXPECT_FALSE(Match().IsMatchPaused());
}

// The delay is ten minutes long and three seconds have passed when the match is left, so the
// script can only end through the leaving.
TEST_F(GameSteps, ADelayEndsWithItsMatch) {
  Run(R"([["StartMatch", "tutorialOffense"], ["InGameDelay", 600000]])");
  game.Run(3000);
  EXPECT_FALSE(Ended());
  game.Do("leave");
  game.RunUntil([&] { return Ended(); });
}

// What is lit follows the state of the chest: "chest_" and 2 give "chest_2" while it is locked,
// "open" while its popup is open, and "chest_2_timer" while it unlocks. Going back and forth twice
// checks that an old highlight is replaced and does not pile up.
TEST_F(GameSteps, AChestThatIsTappedAtOnceIsNotLitOverItsOpening) {
  // Completed() stays false throughout, so the end of the step below comes from the state alone.
  struct : base::Lifetime, IOpenChest, IZarnAlterUISetHighlightBGCookie {
    bool HasChest(int) override { return true; }
    ChestStates CurrentState() const override { return state; }
    void SetCurrentState(ChestStates given) override { state = given; }
    void GetChestState() override {}
    bool Completed() const override { return false; }
    void SetCompleted(bool) override {}
    void ZarnAlterUISetHighlightBGCookie(const std::string&) override {}
    ChestStates state = ChestStates::Locked;
  } chests;
  Load(R"([["OpenChest", "chest_", 2, "open"]])");
  RegisterTutorialHandler<IOpenChest, IZarnAlterUISetHighlightBGCookie>(chests);
  Manager().StartTutorial("Script");

  using enum ChestStates;
  for (const auto& [state, lit] : {std::pair{Locked, "chest_2"},
                                   {ChestPopUpOpen, "open"},
                                   {Locked, "chest_2"},
                                   {ChestPopUpOpen, "open"},
                                   {Unlocking, "chest_2_timer"}}) {
    chests.state = state;
    game.Run(300);
    EXPECT_THAT(screen.lit, ElementsAre(lit));
  }
  // Unlocked lasts a single frame before Opening, as with a quick tap. Nothing may be lit
  // afterwards, or the highlight would lie over the opening.
  chests.state = Unlocked;
  game.Frame();
  chests.state = Opening;
  game.Run(300);
  EXPECT_THAT(screen.lit, IsEmpty());
  chests.state = Completed;
  game.Run(200);
  EXPECT_TRUE(Ended());
}

// The setting "ftue" is itself a JSON text. A broken one, "{", falls back to the tutorial FTUE,
// and an established player gets none whatever it says.
TEST(FirstRunStarter, TakesTheConfigurationsChoiceOrTheDefaultAndOnlyForANewPlayer) {
  for (const auto& [ftue, established, expected] : {std::tuple{R"({"start": "BotsMatches"})", false, "BotsMatches"},
                                                    {"{", false, "FTUE"},
                                                    {R"({"start": "BotsMatches"})", true, ""}}) {
    StartedGame game({.established = established,
                      .settings = base::Value::Map({{"ftue", ftue}}),
                      .prepare = [](SDK::Core& core) { core.Config().skipTutorials = false; }});
    // Ids are appended, so a second start would show up as a longer text.
    std::string started;
    const auto listening =
        game->TutorialManager()->OnTutorialStarted.Add([&](const std::string& id) { started += id; });
    EXPECT_FALSE(game->TutorialManager()->IsTutorialRunning());
    // Nothing starts before this allows the tick, so the listener added above cannot have missed a
    // start.
    game->TutorialManager()->CanExecuteTutorialTick = [] { return true; };
    game.Run(200);
    EXPECT_EQ(started, expected);
    EXPECT_EQ(ZarnTutorialStarter::OnFtue(), started == "FTUE");
    game.TakeErrors();  // there are no screens
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
