// The words and elements that the shipped tutorials do not use, on the real screens.

#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "client/tutorial/play_card_zone.h"
#include "client/tutorial/tutorial_hand.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "client/ui/popups/tutorial_popups.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_match.h"
#include "sim/schema/frame.h"
#include "support/tutorial_rows.h"

namespace Kalvon::ZarnVorda {
namespace {

// The identifiers here are the names that the steps below use, so a renamed element has to be
// renamed in the steps as well. The object names matter too, since the tests tap and look for
// them.
constexpr char kTutorialElements[] = R"xml(
  <object template="ui/Stack" anchor="centre top" size="800 1900">
    <Canvas overrideSorting="true" sortingOrder="800"/>
    <object name="Clicker" template="ui/Button">
      <CanvasGroup/> <ZarnTutorialButtonClicker m_elementIdentifier="clicker"/> <Button clicked="Clicked:SetActive(true)"/>
      <object name="Clicked" size="40" active="false"> <Image sprite="ui/disc"/> </object>
    </object>
    <object name="Heard" template="ui/Button">
      <UIElement m_elementIdentifier="heard"/> <ButtonExtensions m_visuals="." m_mainText=""/> <ZarnTutorialButtonListener m_button=""/>
    </object>
    <object name="Forcer" size="0 132">
      <ZarnTutorialForcedDeactivationElement m_elementID="forced" m_targetObjects="Forced" m_isObjectVisibility="true" m_isButton="true"/>
      <object name="Forced" template="ui/Button"/>
    </object>
    <object name="Switched" template="ui/Button"> <TutorialEnable m_elementIdentifier="switched"/> </object>
    <object name="Replay" template="ui/Button"> <PlayTutorialButton m_tutorialName=" BotsMatches " m_button="."/> </object>
    <object name="Helped" size="0 100">
      <TutorialMenuHighlightElement m_elementIdentifier="helped" helperCardUI="Helper"/>
      <object name="Helper" anchor="fill" active="false"> <Text/> </object>
    </object>
    <object name="Bonus"> <ZarnTutorialOpenTimedLoginBonus m_elementIdentifier="bonus"/> </object>
    <object name="Progress" size="0 400">
      <Canvas/> <ZarnTutorialProgressWindow m_elementIdentifier="progress" m_canvas="." m_completedVFX="Full"/>
      <object name="m_root" template="ui/Stack" anchor="fill" active="false">
        <CanvasGroup alpha="0"/>
        <object name="m_title"> <Text/> </object> <object name="m_subTitle"> <Text/> </object>
        <object name="m_rewardIcon" size="80"> <Image/> </object>
        <object name="m_slider" template="ui/EnergyBar">
          <ZarnSliderBar m_canvasGroup="." m_container="" m_image="Unseen" m_mainLabel="Label" m_maxLabel="" m_fillBar="Track"
                         m_autoSetupLabel="false" m_sectionsHolder="" m_sectionPrefab="" m_fullEnergyVFX="" m_highlightsHolder=""
                         m_highlightPrefab=""/>
          <object name="Unseen"> <Image/> </object>
        </object>
      </object>
    </object>
    <object name="Reward" size="0 300">
      <ZarnTutorialMatchPopup m_fadeUIElement="" m_objectToMove="" m_buttonText="" m_title=""
                              m_closeResponsePopupButton="" m_touchInputArea="" m_backgroundArea=""/>
      <object name="m_visualRoot" template="ui/Stack" anchor="fill" active="false">
        <object name="m_messageText"> <Text/> </object> <object name="m_rewardTitle"> <Text/> </object>
        <object name="m_rewardName"> <Text/> </object> <object name="m_rewardIcon" size="80"> <Image/> </object>
      </object>
    </object>
  </object>)xml";

// Runs rows of steps as a tutorial of its own, beside the ones the client brings along. Steps
// plays them to the end; BeginSteps returns at once, so that a test can act while a step is
// waiting.
struct StepWordsClient : StartedClient {
  using StartedClient::StartedClient;

  // They go on while the test waits; a script takes the place of the one before.
  void BeginSteps(std::string_view steps) {
    // Replaces the script before, and the new subscription replaces the old one in the same way.
    // The steps are added before the script starts.
    script.emplace(*CurrentTutorialManager(), "Script", "", "", 1);
    for (const base::Value& row : TutorialRows(steps)) script->AddStep(row);
    // The client's own tick drives the script, so it moves on only while the test lets the game
    // run.
    ticks = GetCore().OnUpdateTickEvent.Add([this] { script->Update(); });
    script->StartTutorial(true);
  }
  bool StepsEnd(double seconds = 30) {
    return WaitUntil([this] { return script->Completed(); }, seconds);
  }
  // The half second at the end leaves time for what the last step set in motion. A failed ASSERT
  // ends this helper and not the test.
  void Steps(std::string_view steps) {
    BeginSteps(steps);
    ASSERT_TRUE(StepsEnd()) << steps;
    Wait(0.5);
  }

  // ticks is declared after it and so is destroyed first, while the script that its handler uses
  // is still there.
  std::optional<SDK::Tutorial> script;
  base::Subscription ticks;
};

// Each group of steps changes an element and the lines after it look at the result on screen. The
// groups build on one another: an element stays as the last steps left it.
TEST(StepWords, PressLockForceAndSwitchElements) {
  StepWordsClient game({.layout = kTutorialElements});
  game.OpenObject("test");
  // The step presses the button, which shows Clicked, and then locks it, so a tap by the player
  // must fail.
  game.Steps(R"([["ZarnButtonClick", "clicker"], ["ZarnButtonSetInteractive", "clicker", false]])");
  EXPECT_TRUE(game.Sees("Clicked"));
  EXPECT_ANY_THROW(game.Tap("Clicker"));

  // A part of an element is addressed with a dot after its identifier. The last row for "forced"
  // decides, so Forced must be hidden afterwards.
  game.Steps(R"([["Enable", "clicker.Clicked", false], ["Enable", "clicker.9", true], ["Enable", "switched", false],
                 ["ZarnForceDeactivation", "forced", true], ["ZarnForceDeactivation", "forced", false],
                 ["ZarnShowHelperCardUI", "helped", true, "ftue/welcome_msg"]])");
  EXPECT_FALSE(game.Sees("Clicked") || game.Sees("Switched") || game.Sees("Forced"));
  EXPECT_TRUE(game.Shows("Welcome to the team!"));
  // Brings back what the rows above had hidden, and the tap shows that it works again.
  game.Steps(R"([["ZarnForceActivation", "forced", true]])");
  EXPECT_NO_THROW(game.Tap("Forced"));

  game.BeginSteps(R"([["WaitButton", "heard"]])");
  // Must be false, as nobody has pressed the button yet. The tap then has to end the step within
  // half a second.
  EXPECT_FALSE(game.StepsEnd(0.5));
  game.Tap("Heard");
  EXPECT_TRUE(game.StepsEnd(0.5));

  // The name in the layout has blanks around it, yet the tutorial must be found by its bare name.
  game.Tap("Replay");
  EXPECT_TRUE(CurrentTutorialManager()->IsTutorialInProgress("BotsMatches"));
}

TEST(StepWords, FillTheProgressWindowAndWaitUntilItHasGone) {
  StepWordsClient game({.layout = kTutorialElements});
  game.OpenObject("test");
  // The first row fills the window with its title, words, label and reward, and the second shows
  // it. The delay gives the bar time to fill up, since Full is expected to be seen.
  game.Steps(R"([["ZarnStepProgress", "progress", "ftue/welcome_msg", "ftue/chest_title", 10, "3 of 3", "starter"],
                 ["highlight", "progress", true], ["delay", 500]])");
  EXPECT_TRUE(game.Shows("Your first chest") && game.Shows("3 of 3") && game.Sees("Progress/Full"));
  EXPECT_TRUE(game.Find("Progress/m_rewardIcon").Get<Image>()->sprite);

  game.BeginSteps(
      R"([["ZarnStepProgress", "progress", "DISABLE", "1500"], ["waitevent", "tutorialprogresscompleted"]])");
  // The window is told to go after 1500 milliseconds and the script waits for its closing event.
  // It must still be waiting at 1.8 seconds and be done by 2.3, so the event follows the end of
  // the fading and not the end of the delay.
  EXPECT_FALSE(game.StepsEnd(1.8));
  EXPECT_TRUE(game.StepsEnd(0.5));
  EXPECT_FALSE(game.Shows("Your first chest"));
  EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty());
}

TEST(StepWords, OpenTheLoginBonusDuringTheFirstRunAndWaitUntilItIsClosed) {
  StepWordsClient game({.start = false, .layout = kTutorialElements});
  // All tutorial steps are replaced, so the first run consists of these three rows. The last waits
  // for an event that nobody sends, which keeps it from ending and gives the test something to
  // recognise.
  game.EditData("gamedata/tutorials.json", [](base::Value& tables) {
    base::Value rows = base::Value::List();
    for (const base::Value& row : TutorialRows(
             R"([["Enable", "bonus", true], ["waitevent", "timed_login_bonus_close"], ["waitevent", "never"]])",
             "FTUE")) {
      rows.Add(row);
    }
    tables.Set("tutorialSteps", rows);
  });
  game.Start();
  // The layout is opened before the tutorial starts, because the first row addresses the element
  // in it.
  Object& elements = game.OpenObject("test");
  CurrentTutorialManager()->StartTutorial("FTUE", true);
  elements.SetActive(false);
  // The awaited event tells which row the tutorial has reached.
  const auto awaited = [] { return ZarnTutorialUIManager::Instance()->GetWaitedEvent(); };
  game.Wait(2);
  EXPECT_EQ(awaited(), "timed_login_bonus_close");
  // Closing may take more than one press, so there are up to 20, a second apart, and they stop as
  // soon as the next row is waiting.
  for (int press = 0; press < 20 && awaited() != "never"; ++press) game.Play("key Escape\n wait 1");
  EXPECT_EQ(awaited(), "never");
}

// Goes through the steps that work on the real menu, with no layout of its own. The tabs, popups
// and highlight stay as one group leaves them, so the order of the groups matters.
TEST(StepWords, LeadThroughTheMenu) {
  StepWordsClient game;
  game.Steps(R"([["WaitForActiveScene", "MainMenu"], ["settab", 0], ["enablenavigation", true], ["ZarnAlterUI"],
                 ["ShowTimedPopUp", "ZarnPopUpTimed", "ftue/chest_msg", "", 2],
                 ["ChangePopUpPosition", "ZarnPopUpTimed", 0, -960]])");
  EXPECT_TRUE(FindTutorialHandler<INavigationBar>()->GetActiveTab("tab_button_store"));
  // The screen is 960 high, so the moved popup has to lie in the half with the smaller values.
  EXPECT_LT(game.PixelsOf(game.FindText("Chests hold coins")).y, 480);
  // No step closes this popup. It has to go by itself when its 2 seconds are over.
  game.Play(R"(gone "Chests hold coins" 2)");

  game.Steps(R"([["settab", 2], ["ZarnShowPopUp", "ZarnSimplePopUp", "ftue/chest_msg", "", "Common/ok"],
                 ["ClosePopUp", "ZarnSimplePopUp"], ["ZarnHighlight", "tab_button_deck", true, 0, 40]])");
  // The highlight lets its own tab through and covers the rest, so a tap on another button must
  // fail until the fade is taken away below.
  EXPECT_TRUE(game.Sees("m_tapLook") && !game.Shows("Chests hold coins"));
  EXPECT_ANY_THROW(game.Tap("MenuButton"));
  game.Steps(R"([["ZarnForceDeactivation", "TutorialFadeUI", true]])");
  EXPECT_NO_THROW(game.Tap("tab_button_events"));

  game.Steps(R"([["ShowRateApp"]])");
  EXPECT_ANY_THROW(game.Tap("tab_button_events"));  // the device's question lies over it
}

// First shows everything in a running match, then takes it back, and last ends the match for its
// result screen.
TEST(StepWords, ShowZonesHandsAndTheRewardInAMatch) {
  StepWordsClient game({.layout = kTutorialElements});
  // Counts the zones first and the hands second, in the whole scene.
  const auto zonesAndHands = [] {
    return std::pair(engine::FindAll<TutorialPlayCardZoneArea>().size(), engine::FindAll<TutorialHand>().size());
  };
  game.Steps(R"([["StartMatch", "tutorialFinal"], ["WaitForMatchScene", true],
                 ["ChangePlayCardZoneToKickOffDestiny", true, 40, 30, true, "InGame/inGame_run"],
                 ["ShowHandOnInGameCardToKickOffDestiny", 0, true], ["ShowHandOnInGameCard", 1, true, 0, 500],
                 ["ShowHandOnInGameCardToQBDestiny", 2, false], ["ShowZoneAreaRBDestiny", "ZarnTutorialShowZoneAreaRB"]])");
  // Two of the three hand rows say true and one says false, which leaves two hands.
  EXPECT_THAT(zonesAndHands(), testing::Pair(1, 2));
  EXPECT_TRUE(game.Shows("Pass"));
  // The zone's origin must follow the ball's target, so the two are compared in the match's own
  // data.
  const FPVector2 target = TutorialMatch::BallTargetPosition();
  EXPECT_EQ(TutorialMatch::GameData()->overridePlayCardsOrigin, target);

  // Undoes the hands and the zones, and runs the remaining match steps, which have to end without
  // holding up the script.
  game.Steps(R"([["ShowHandOnInGameCardToKickOffDestiny", 0, false], ["ShowHandOnInGameCard", 1, false],
                 ["HideZoneAreaRBDestiny", "ZarnTutorialShowZoneAreaRB"], ["ChangePlayCardZoneToQBDestiny", false],
                 ["HideMatchUIFeedback", "NoCardSelected", true], ["PauseQuantumSimulationOnAppPause", true],
                 ["ShowSetPlayButton", true], ["ShowForceSetPlayButton"], ["SendMatchAnalytics", "a", 5],
                 ["StopMatchAnalytics"]])");
  EXPECT_THAT(zonesAndHands(), testing::Pair(1, 0));  // one that pulses stays until a card is played
  EXPECT_FALSE(game.Shows("Pass") || TutorialMatch::GameData()->overridePlayCardsZone);
  EXPECT_TRUE(UnityCore::Instance()->UseDeltaTimeOnUpdate && ZarnTutorialUIManager::Instance()->CanShowButton());

  // Shown directly and not through a step, to check that the popup fills in the reward's name and
  // picture along with its message.
  game.Open<ZarnUIPopUp>("test").Show("ftue/chest_msg");
  game.Step();
  EXPECT_TRUE(game.Shows("Starter Chest") && game.Find("Reward/m_rewardIcon").Get<Image>()->sprite);

  // The match has to run again before it can be ended, and the trophies are set once its result is
  // complete. The number 27 must then appear on that screen.
  game.Steps(R"([["PauseMatch", false], ["ForceEndMatch"], ["waitevent", "MatchResultCompleted"],
                 ["ShowTrophiesMatchInResultUI", 27]])");
  game.Play(R"(until "27")");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
