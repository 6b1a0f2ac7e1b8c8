/*
 * Puts a running tutorial match into chosen situations and checks which hint speaks up, what it
 * asks of the screen and whether it holds the match. Watch starts a script of two steps, a match
 * and then the set of hints; the tests write energy, downs or limits straight into the match and
 * let time pass. Answers are read from the recording screen and from the match's pause flag.
 * Changes to the game data have to come before Watch, because it starts the game.
 */
#include "game/tutorial/hint_manager.h"
#include "game/tutorial/recording_screen.h"

namespace Kalvon::ZarnVorda {
namespace {

struct Hints : ScriptedTutorial {
  // Returns once step 1, the hints, is current, so a test may touch the match from then on.
  void Watch(std::string_view hints, std::string_view matchType = "tutorialOffense") {
    Run(fmt::format(R"([["StartMatch", "{}"], ["JustInTime", "hints"]])", matchType), hints);
    game.RunUntil([&] { return Manager().CurrentTutorial()->CurrentIndex() == 1; });
  }
  // A hint that shows a pop-up is expected to have paused the match by then, so the callers need
  // not check it.
  void AwaitPopup() {
    game.RunUntil([&] { return !screen.popup.empty(); });
    EXPECT_TRUE(Match().IsMatchPaused());
  }
  void AwaitPreSnap() {
    game.RunUntil([&] { return Match().GetGameData().currentState.gamePhase == GamePhase::PreSnap; });
  }
  // Refers to the live value of user 0 in the current frame, so that tests can assign to it.
  static FP& Energy() { return Match().GetUser(0).manaBar.value; }
};

TEST_F(Hints, OneAtATimeHoldsTheMatchUntilItsCardIsPlayedAndThenFreesThoseThatItBlocked) {
  Watch(R"([{"id": "a", "state": "JitDropRB", "priority": 1, "stateBlockers": "0"},
            {"id": "b", "state": "JitDropQB", "priority": 1}])");
  Energy() = 10;
  AwaitPopup();
  const FP time = Match().GetTimer()->value;
  game.Run(10'000);
  // The exact list also shows that ten seconds of holding did not make the hint ask again.
  EXPECT_THAT(screen.asked, testing::ElementsAre("ftue/thirdMatch2_msg_6", "carrier 0 2x2"));
  EXPECT_EQ(Match().GetTimer()->value, time);

  // The place that the hint's hand pointed at, so the test plays the very card it was asked for.
  PlayCard(screen.hand);
  game.RunUntil([&] { return screen.message == "ftue/thirdMatch2_msg_10"; });
  EXPECT_EQ(screen.lastHint, "JitDropQB");
  PlayCard(screen.hand);
  game.RunUntil([&] { return Ended(); });
  EXPECT_FALSE(Match().IsMatchPaused() || Match().GetGameData().overridePlayCardsZone);
  EXPECT_TRUE(Match().GetUser(0).manaBar.isRunning);
}

TEST_F(Hints, NoneHoldsBackTheEnergyThatADroppedCardWaitsFor) {
  game.EditData("gamedata/cards.json", [](base::Value& tables) {
    for (base::Value card : tables["cards"].Items()) {
      card.Set("manaCost", base::TextOf(card["name"]) == "c910001" ? 3 : 4);
    }
  });
  Watch(R"([{"id": "a", "state": "JitDropQB", "priority": 1}])");
  Energy() = 0;
  AwaitPreSnap();
  Energy() = FP(3) + FP_0_50;  // enough for the quarterback, and nearly for the card that is dropped
  PlayCard(1);
  // The dropped card costs 4: energy has to rise from 3.5 to 4 and then falls to about 0. Had the
  // hint stopped the energy, it would stay at 3.5 and this wait would fail.
  game.RunUntil([&] { return Energy() < 1; }, 5000);
}

TEST_F(Hints, FullEnergyComesAgainButNeverWhenNoCardCouldBePlayed) {
  Watch(R"([{"id": "a", "state": "JitEnergyFull", "priority": 1, "canRepeat": true, "repeatCooldown": 500,
             "custom": "{\"waitingSeconds\": 0.2}"}])");
  for (int round = 0; round < 2; ++round) {
    Energy() = 10;
    AwaitPopup();
    PlayCard(1);
    game.RunUntil([&] { return screen.popup.empty(); });
  }
  // With no unit allowed on the field no card can be played, so full energy must not hold the
  // match. The 3000 ms below far outlast the 0.2 seconds of waiting, so the silence is no mere
  // delay.
  Match().GetDebugConfig()->fields.maxUnitsPerTeam = 0;
  Energy() = 10;
  game.Run(3000);
  EXPECT_FALSE(Match().IsMatchPaused());
}

TEST_F(Hints, FullEnergyLetsAKickGoThatIsCalledInsteadOfACard) {
  Watch(R"([{"id": "a", "state": "JitEnergyFull", "priority": 1, "canRepeat": true, "repeatCooldown": 500,
             "custom": "{\"waitingSeconds\": 0.2}"}])");
  AwaitPreSnap();
  Match().GetGameData().currentState.downs = 2;
  Energy() = 10;
  AwaitPopup();
  KalvonGameMatch::Current()->SetSelectedPlayType(game.User().UserID(), PlayType::Punt);
  game.RunUntil([&] { return Match().GetGameData().OnPunt(); }, 10'000);
  // Still only the first request: the hint did not speak up again while the kick was on its way.
  EXPECT_THAT(screen.asked, testing::SizeIs(1));
}

TEST_F(Hints, FullEnergyMayLastAWhileOfTheMatchsTimeAndAsLongAsACardIsDragged) {
  Watch(R"([{"id": "a", "state": "JitEnergyFull", "priority": 1, "custom": "{\"waitingSeconds\": 0.5}"}])");
  Energy() = 0;
  AwaitPreSnap();
  game.Run(100);
  Energy() = 10;
  game.Run(200);
  // Of the 500 ms that the hint waits, 200 have passed. Counting updates instead of match time
  // would use up the rest here.
  for (int frame = 0; frame < 100; ++frame) Manager().Update();  // all drawn within one tick
  EXPECT_FALSE(Match().IsMatchPaused());
  screen.isDragging = true;
  // Now 900 ms have passed with full energy, well over the 500, and only the drag keeps the match
  // going. Once it ends, 200 ms are enough for the pause.
  game.Run(700);
  EXPECT_FALSE(Match().IsMatchPaused());
  screen.isDragging = false;
  game.Run(200);
  EXPECT_TRUE(Match().IsMatchPaused());
}

TEST_F(Hints, TheLastDownPointsAtThePuntFarFromTheGoal) {
  Watch(R"([{"id": "a", "state": "JitLastDownOffenseFG", "priority": 1},
            {"id": "b", "state": "JitLastDownOffense", "priority": 1},
            {"id": "c", "state": "JitEnergyFull", "priority": 0}])");
  AwaitPreSnap();
  Match().GetGameData().currentState.downs = 4;
  Energy() = 10;  // which is no reason to ask for a card now
  AwaitPopup();
  // The exact set shows that the other two hints have lit nothing.
  EXPECT_THAT(screen.lit, testing::ElementsAre("match_ui_punt"));
  EXPECT_TRUE(screen.showsCalls);

  // Stands for the player closing the pop-up without playing a card.
  screen.popup.clear();
  game.Run(200);
  EXPECT_TRUE(screen.lit.empty());
  EXPECT_FALSE(Match().IsMatchPaused() || Ended());
  // Hints that never came up do not keep the tutorial open: their set is marked to complete with
  // the end of the match.
  game.Do("forcewin");
  game.RunUntil([&] { return Ended(); });
}

TEST_F(Hints, AKickOffAsksForADefenderOnceEveryCardCanBePaid) {
  game.EditData("gamedata/match_types.json", [](base::Value& tables) {
    for (base::Value row : tables["matchTypes"]["rows"].Items()) row.Set("team0InitialPossession", "Defense");
  });
  Watch(R"([{"id": "a", "state": "JitKickOffDefense", "priority": 1}])", "tutorialFinal");
  Energy() = 0;
  AwaitPreSnap();
  game.Run(200);
  // The kick-off alone is not enough for the hint; it stays silent while the energy is 0.
  EXPECT_TRUE(Match().GetGameData().OnKickoff() && screen.popup.empty());
  Energy() = 10;
  AwaitPopup();
  EXPECT_EQ(screen.message, "ftue/thirdMatch2_msg_8");
  PlayCard(0);
  game.RunUntil([&] { return Ended(); });
  EXPECT_FALSE(Match().IsMatchPaused());
}

TEST_F(Hints, TheAssistantDrawsAChosenCardsZonesOnceAndLeavesTheMatchAlone) {
  Watch(R"([{"id": "a", "state": "JitDropAreaAssistant", "priority": 0}, {"id": "b", "state": "Unknown"}])");
  AwaitPreSnap();
  screen.selected.Raise(1);  // a lineman
  game.Run(300);
  // Exactly two zones after 300 ms, one on either side, so they are not drawn anew with each
  // update.
  EXPECT_THAT(screen.asked, testing::ElementsAre(testing::StartsWith("zone -3 "), testing::StartsWith("zone 3 ")));
  EXPECT_FALSE(Match().IsMatchPaused() || Match().GetGameData().overridePlayCardsZone);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
