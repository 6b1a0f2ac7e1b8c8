/*
 * Plays scripted tutorials in a started game, from single steps to saved progress, a match and the
 * offline section. Script writes the steps into the game data, starts the game and registers a
 * Screen, whose records show what the steps asked of the user interface. The manager runs steps
 * until one has to wait, and the tests then tap, close a popup or let time pass. Restart drops the
 * running game but not the server, so it shows what was really saved.
 */
#include <gmock/gmock.h>

#include "sdk/analytics/analytics_dispatcher.h"
#include "sdk/core/core_config.h"
#include "sdk/match/match_controller.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/tutorial/tutorial_step.h"
#include "sdk/user/persistent_data.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"
#include "support/started_game.h"
#include "support/tutorial_rows.h"

namespace Kalvon::SDK {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Takes the place of the user interface: popups and highlights go into one list in the order they
// came, and waiting steps ask it what is open.
struct Screen : base::Lifetime, IShowPopUp, IHighlight, IWaitButton, IWaitClosePopUpHandler {
  void ShowPopUp(const std::string& id, const std::string& title, const std::string& message) override {
    // Lets a test see what becomes of a step whose handler throws.
    if (id == "broken") throw std::runtime_error("No such popup");
    shown.push_back(id + title + message);
  }
  void ShowSimplePopUp(const std::string& id, const std::string&, const std::string&) override { open = id; }
  void Highlight(const std::string& id, bool enabled) override { shown.push_back((enabled ? "+" : "-") + id); }
  // Keeps the callbacks of earlier waits as well, so that a test can tap a button that belongs to
  // a past run.
  void WaitButtonTap(const std::string&, std::function<void()> callback) override { taps.push_back(callback); }
  bool IsPopUpOpen(const std::string& id) const override { return open == id; }
  bool IsLastTutorialPopupOpen() const override { return !open.empty(); }

  std::vector<std::string> shown;
  std::string open;
  std::vector<std::function<void()>> taps;
};

struct Tutorials : testing::Test {
  // The steps of "Intro", each as [command, argument...].
  void Script(std::string_view steps) {
    // The game reads its data when it starts, so the tables are edited first; this is why the
    // fixture holds the start back and each test begins with Script.
    game.EditData("gamedata/tutorials.json", [&](Value& tables) {
      Value rows = Value::List();
      for (const Value& row : TutorialRows(steps, "Intro")) rows.Add(row);
      tables.Set("tutorialSteps", rows);
      tables.Set("tutorials", Json(R"([{"id": "Intro", "name": "Intro"}, {"id": "FTUE", "name": "Empty"},
                                       {"id": "BotsMatches", "name": "Empty"}])"));
    });
    game.Start();
    ShowScreens();
  }

  // A restarted game has a new manager without handlers, so this has to follow each start. It also
  // replaces the old Screen, and with it what was recorded.
  void ShowScreens() {
    screen = std::make_unique<Screen>();
    Manager().RegisterHandler<IShowPopUp>(*screen);
    Manager().RegisterHandler<IHighlight>(*screen);
    Manager().RegisterHandler<IWaitButton>(*screen);
    Manager().RegisterHandler<IWaitClosePopUpHandler>(*screen);
    Manager().CanExecuteTutorialTick = [] { return true; };
  }

  void Restart() {
    // Without this wait the restart could overtake a save still on its way.
    game.Await(Manager().WaitForSave());
    game.Restart();
    ShowScreens();
  }

  void Tap() {
    ASSERT_FALSE(screen->taps.empty());
    // Answers the latest wait. The callback stays in the list, so a second call without a new wait
    // would tap the same button again.
    screen->taps.back()();
    game.Run(500);
  }

  TutorialManager& Manager() { return *game->TutorialManager(); }
  Tutorial& Intro() { return *Manager().GetTutorial("intro"); }

  StartedGame game{
      {.established = true, .start = false, .prepare = [](Core& core) { core.Config().skipTutorials = false; }}};
  std::unique_ptr<Screen> screen;
};

TEST_F(Tutorials, StepsRunInOneTickUntilOneWaits) {
  Script(R"([["showpopup", "a", 7, "!"], ["HIGHLIGHT", "b", 1], ["showsimplepopup", "tip"], ["waitclosepopup", "other"],
             ["waitcloselastpopup"], ["delay", "500"], ["WaitButton", "ok"], ["highlight", "b"]])");
  Manager().CanExecuteTutorialTick = [] { return false; };
  Manager().StartTutorial("INTRO");
  game.Run(200);
  EXPECT_THAT(screen->shown, ElementsAre("a!")) << "the first step needs no tick";

  Manager().CanExecuteTutorialTick = [] { return true; };
  game.Frame();
  // A single frame passes the highlight, the simple popup and the wait for "other", which is not
  // open. It stops at index 4, because "tip" is still open.
  EXPECT_THAT(screen->shown, ElementsAre("a!", "+b"));
  game.Run(1000);
  EXPECT_EQ(Intro().CurrentIndex(), 4);
  screen->open.clear();
  // The delay of 500 has not run out after 400, but has after 200 more.
  game.Run(400);
  EXPECT_THAT(screen->taps, IsEmpty());
  game.Run(200);
  Tap();
  EXPECT_EQ(screen->shown.back(), "-b");
  EXPECT_FALSE(Manager().IsTutorialRunning());

  Restart();
  EXPECT_TRUE(Manager().IsTutorialCompleted("Intro"));
  // A completed tutorial is refused unless the second argument is true, as other tests pass it.
  Manager().StartTutorial("Intro");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("already been completed")));
}

TEST_F(Tutorials, EveryMoveIsReported) {
  Script(R"([["showpopup", "a"], ["WaitButton", "ok"], ["showpopup", "b"]])");
  Intro().TutorialSteps()[1]->SetTag("tap");
  std::vector<std::string> reports;
  game->AnalyticsDispatcher().OnSendEvent.Add(
      *screen, [&](Analytics::EventTag event, const std::string&, const Value& record) {
        reports.push_back(fmt::format("{} {}", base::NameOf(event), base::TextOf(record["kalvon_data"]["ftue_tag"])));
        return true;
      });
  Manager().StartTutorial("Intro");
  game.Frame();
  Intro().SkipTutorialForced();
  // A step without a tag reports its index, here 0. The third step never starts, so the forced
  // skip completes the tutorial under the tag of the waiting one.
  EXPECT_THAT(reports, ElementsAre("Ftue_startFirstTime ", "Ftue_start 0", "Ftue_step_completed 0", "Ftue_start tap",
                                   "Ftue_complete tap"));
}

TEST_F(Tutorials, ARestartGoesOnAfterTheLastCheckpoint) {
  Script(R"([["showpopup", "a"], ["checkpoint", "half"], ["showpopup", "b"], ["WaitButton", "ok"]])");
  Manager().StartTutorial("Intro", true);
  game.Run(200);
  Restart();
  game.Run(200);
  // The new Screen has seen only "b": the step before the checkpoint is not played again.
  EXPECT_THAT(screen->shown, ElementsAre("b"));
  EXPECT_TRUE(Manager().IsTutorialInProgress("Intro"));

  // Loads a handwritten save into tutorials set up afresh. The checkpoint is inserted as raw JSON,
  // so texts bring their own quotes and null has none.
  auto resume = [&](std::string_view checkpoint) {
    Manager().InitializeFromGameData();
    Manager().LoadTutorialStatus(Json(fmt::format(
        R"({{"current": "Intro", "tutorials": {{"Intro": {{"completed": false, "checkpoint": {}}}}}}})", checkpoint)));
    screen->shown.clear();
    game.Run(200);
    return screen->shown;
  };
  EXPECT_THAT(resume("null"), ElementsAre("a", "b"));
  // A checkpoint that no step has, be it empty or in other letter case, completes the tutorial
  // instead of playing it from the start. Only null means that none was reached.
  for (std::string_view unknown : {R"("")", R"("HALF")"}) {
    EXPECT_THAT(resume(unknown), IsEmpty());
    EXPECT_TRUE(Intro().Completed());
  }

  Manager().InitializeFromGameData();
  Manager().LoadTutorialStatus(Json(R"({"current": "Intro", "tutorials": {}})"));
  game.Run(200);
  EXPECT_THAT(screen->shown, ElementsAre("a", "b")) << "current, but without saved progress";
}

// A save that the link has lost is repeated after the next one, or after a long while.
TEST_F(Tutorials, WhatWasFinishedLastIsKeptHoweverTheLinkFails) {
  Script(R"([["checkpoint", "half"], ["WaitButton", "ok"]])");
  ScriptedAnswers answers(game);
  // In the first round all saves fail until a minute after the tap, so the last one must be
  // repeated on its own. In the second only the checkpoint's save is lost; when it is repeated
  // after the later one, it must not undo the completion.
  for (const bool losesOlder : {false, true}) {
    answers.Fail("SaveTutorialSteps");
    Manager().StartTutorial("Intro", true);
    game.Run(200);
    if (losesOlder) answers.Pass("SaveTutorialSteps");
    Tap();
    game.Run(losesOlder ? 1000 : base::MinuteMs);
    answers.Pass("SaveTutorialSteps");
    game.Run(losesOlder ? 0 : 20'000);
    game.TakeErrors();
    Restart();
    EXPECT_TRUE(Intro().Completed()) << losesOlder;
  }
}

TEST_F(Tutorials, ASecondRunWaitsAgainAndHearsNothingOfTheFirst) {
  Script(R"([["WaitButton", "ok"], ["claimitem", "unknown", "starter"]])");
  int finished = 0;
  auto listening = Manager().OnTutorialFinished.Add([&](const std::string&) {
    ++finished;
    throw std::runtime_error("A careless listener");
  });
  Manager().StartTutorial("Intro");
  Tap();
  game.Run(1000);
  Intro().SkipTutorialForced();
  // The claim fails at once and again on its retry within the time given, hence two errors. The
  // listener's exception is caught and logged and does not keep the tutorial from finishing.
  EXPECT_THAT(game.TakeErrors(), testing::AllOf(testing::Contains("Failed to claim item unknown. Will retry!").Times(2),
                                                testing::Contains("Exception in callback!")));

  Manager().StartTutorial("Intro", true);
  // Taps the button of the first run, which must not move the second: it stays at index 0. The
  // three seconds would also bring out a claim that was still being retried.
  screen->taps.front()();
  game.Run(3000);
  EXPECT_EQ(Intro().CurrentIndex(), 0);
  EXPECT_EQ(finished, 1);
  EXPECT_THAT(game.TakeErrors(), IsEmpty()) << "the claim has ended with its step";
}

TEST_F(Tutorials, AStepThatCannotActSaysSoOnceAndStays) {
  Script(R"([["showpopup", "broken"], ["waitcloselastpopup"]])");
  Manager().StartTutorial("Intro");
  game.Run(200);
  EXPECT_THAT(game.TakeErrors(), ElementsAre("A tutorial step failed"));

  // The handlers go with the Screen. The step reports this once, although it is tried again at
  // each tick, and finishes as soon as a new Screen is there.
  screen.reset();
  Intro().NextStep();
  game.Run(200);
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Couldn't get handler for type Kalvon::SDK::IWaitClosePopUpHandler"));
  ShowScreens();
  game.Frame();
  EXPECT_TRUE(Intro().Completed());

  Manager().StartTutorial("FTUE", true);
  EXPECT_FALSE(Manager().IsTutorialRunning()) << "it has no steps";
}

TEST_F(Tutorials, ARowIsDroppedForItsWordAndFailsForItsArguments) {
  Script("[]");
  // An unknown command, or a tip name in the wrong case, adds no step and does not throw.
  for (const char* row : {R"({"command": "dance"})", R"({"command": "offlineftuehint", "arg0": "OpenChest"})"}) {
    Intro().AddStep(Json(row));
  }
  for (const char* row : {"{}", R"({"command": "Enable", "arg1": "maybe"})",
                          R"({"command": "offlineftuehint", "arg0": "openChest", "arg2": "first"})"}) {
    EXPECT_ANY_THROW(Intro().AddStep(Json(row))) << row;
  }
  EXPECT_THAT(Intro().TutorialSteps(), IsEmpty());

  // Commands ignore case, so DELAY is already taken: the new builder is turned down, and the row
  // below still gets a real step in spite of its unreadable number.
  Manager().RegisterStepBuilder({{"DELAY", [](const StepRow&) { return nullptr; }}});
  Intro().AddStep(Json(R"({"command": "delay", "arg0": "abc", "ftue_tag": "pause"})"));
  EXPECT_EQ(Intro().TutorialSteps().at(0)->Tag(), "pause");
  EXPECT_THAT(game.TakeErrors(), testing::IsSupersetOf({"Error couldn't parse OfflienTip: OpenChest",
                                                        "Error while registering step builder with command: DELAY",
                                                        "Couldn't parse delay"}));

  StepRow row(Json(R"({"arg0": 2.5, "arg1": 3.5, "arg2": " -4 "})"));
  // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4. Text is read without its spaces, and a
  // missing argument is 0.
  EXPECT_THAT((std::array{row.Integer(0), row.Integer(1), row.Integer(2), row.Integer(3)}), ElementsAre(2, 4, -4, 0));
}

TEST_F(Tutorials, TheOfflineSectionTakesBackWhatItWillPresent) {
  Script(R"([["checkpoint", "start"], ["offlineFTUE", true], ["WaitButton", "go"],
             ["claimitem", "gift", "silver"],
             ["offlineftuehint", "skillRatingChange", 30],
             ["checkpoint", "half"], ["WaitButton", "go"],
             ["offlineftuehint", "upgradeCard", "c910009", 2],
             ["offlineftuehint", "setCardInDeckSlot", "c910011", "c910009", 0, 11],
             ["offlineFTUE", false], ["checkpoint", "end"], ["WaitButton", "go"],
             ["offlineftuehint", "addTimedChest", "bronze", 0]])");
  auto profile = [&] {
    User& user = game.User();
    return fmt::format("{}, {} trophies, {} chests, level {}, {}", game->IsSimulatorDispatcher() ? "offline" : "online",
                       user.SkillRating(), user.ChestCollection().GetTimedChests().size(),
                       user.CardCollection().GetCardStatus("c910009")->level, user.GetDeck(0)->CardNames()[11]);
  };
  const std::string onServer = "online, 130 trophies, 2 chests, level 2, c910009";
  ASSERT_EQ(profile(), onServer);

  Manager().StartTutorial("Intro");
  game.Run(200);
  // On entering the section the later gifts are taken back from a local copy: 130 - 30 trophies,
  // both chests, one card level and the card in slot 11. The steps then give them again one by
  // one.
  EXPECT_EQ(profile(), "offline, 100 trophies, 0 chests, level 1, c910011");
  Tap();
  EXPECT_EQ(profile(), "offline, 130 trophies, 1 chests, level 1, c910011");

  Restart();
  game.Run(200);
  // The run resumes at "half", inside the section, so the trophies and the silver chest already
  // presented stay.
  EXPECT_EQ(profile(), "offline, 130 trophies, 1 chests, level 1, c910011") << "only what is still to come";
  Tap();
  EXPECT_FALSE(game->IsSimulatorDispatcher());

  Restart();
  game.Run(200);
  // The server's profile never saw the changes made offline, so it is the same as before the
  // tutorial.
  EXPECT_EQ(profile(), onServer);
}

TEST_F(Tutorials, TipsAreUndoneFromTheLastToTheFirst) {
  Script(R"([["offlineFTUE", true], ["WaitButton", "go"],
             ["offlineftuehint", "addTimedChest", "starter", 2], ["offlineftuehint", "openChest", "starter", 2],
             ["offlineftuehint", "setCardInDeckSlot", "c910011", "c910009", 7, 0], ["offlineFTUE", false]])");
  const std::string before = game.User().CurrentPersistentData()->GenerateProfileString();
  Manager().StartTutorial("Intro");
  game.Run(200);
  // Undoing openChest puts the chest back, and undoing addTimedChest then removes it; the other
  // way round it would remain. The failed revert of deck 7 comes first and does not stop these
  // two.
  EXPECT_FALSE(game.User().ChestCollection().GetTimedChestByIndex(2)) << "put back, and then taken away";
  EXPECT_NE(game.User().CurrentPersistentData()->GenerateProfileString(), before) << "without the chest's rewards";
  EXPECT_THAT(game.TakeErrors(), testing::Contains("Offline FTUE: a revert failed")) << "there is no such deck";
}

TEST_F(Tutorials, AMatchIsStartedAndThePlayersCardAwaited) {
  Script(R"([["StartMatch", "localTraining"], ["botcommand", "enable"], ["WaitButton", "go"], ["WaitPlayCard", "1"]])");
  Manager().StartTutorial("Intro");
  ASSERT_TRUE(game.RunUntil([&] { return !screen->taps.empty(); }));
  MatchController& match = *game->MatchController();
  EXPECT_EQ(match.State(), MatchController::EState::Playing);
  MatchTeamMember& player = *match.GetTeamMember(game.User().UserID());
  game.RunUntil([&] { return !player.CardsInHand().empty() && player.CardsInHand()[1]; });
  Tap();

  // A copy, because the hand itself may change while the match runs.
  const MatchTeamMember::Cards hand = player.CardsInHand();
  // The events are raised directly. Neither the rival playing the awaited card nor the player
  // playing another one counts; only the player with the card at index 1 ends the wait.
  match.OnCardPlayedEvent.Raise(*match.Teams()[1 - player.Team().TeamIdx()]->Members()[0], *hand[1]);
  match.OnCardPlayedEvent.Raise(player, *hand[0]);
  game.Frame();
  EXPECT_FALSE(Intro().Completed());
  match.OnCardPlayedEvent.Raise(player, *hand[1]);
  game.Frame();
  EXPECT_TRUE(Intro().Completed());
}

}  // namespace
}  // namespace Kalvon::SDK
