/*
 * Plays scripted matches and checks what the rules make of each play: the next phase, possession,
 * line, score, clock and the events told to the outside. A test brings the match to a phase with
 * RunTo, signals what ball and units do, and runs on to see the consequences. The signals act at
 * once, while line-ups, banners of the next play and clock changes need ticks. TakeEvents empties
 * the record, so a comparison covers what was raised since the last call.
 */
#include "sim/rules/scripted_match.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

// The downs count on whatever the gain: the second play goes from -4 to 3, seven rows or 35 yards,
// and a third down still follows. Possession changes after the fourth.
TEST(Plays, FollowOneAnotherFromKickOffToTurnoverOnDowns) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(-5);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("CleanField", "Banner Kickoff"));
  EXPECT_EQ(match.Offense(), 0);

  match.PlayDownTo(-4);
  match.PlayDownTo(3);
  // The tackle leaves the count alone; it moves on with the way to the next play.
  EXPECT_EQ(match.State().downs, 2);
  match.PlayDownTo(2);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("Result Kickoff Snap", "CleanField", "Banner Down1", "Decide Punt",
                                              "Result Snap Snap", "Banner Down2", "Decide Kick", "Result Snap Snap",
                                              "Banner Down3", "ShowVFXOnFourthDown", "Decide Kick"));
  // The third play ended at 2, but the line stays at 3, where that play began, until the next one
  // is lined up.
  EXPECT_EQ(match.Line(), 3);

  match.PlayDownTo(4);
  EXPECT_EQ(match.State().downs, 4);
  match.RunTo(GamePhase::PreSnap);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("Result Snap Snap", "Banner Down4", "Result Snap Snap turnover",
                                              "OnTurnoverOnDowns", "CleanField", "Banner TurnOver"));
  EXPECT_EQ(match.Offense(), 1);
  EXPECT_EQ(match.Line(), 4);
  EXPECT_EQ(match.State().downs, 1);
}

// What a play's end means for the next one. The play starts at 0 with team 0 in possession.
TEST(Plays, EndWithTheRightNextPlay) {
  struct Case {
    const char* what;
    std::function<void(ScriptedMatch&)> play;
    // The main phase expected once the next play has reached its pre-snap.
    GamePhase next;
    // The team in possession at that moment. Before a kick-off this is the receiving team, so
    // after a touchdown it is the scorer's opponent.
    int offense;
    FP line;
    int score0, score1;
  };
  // 35 yards are seven rows: -10 + 7 = -3 and 10 - 7 = 3.
  const FP kickRow0 = -3, kickRow1 = 3;  // of team 0 and team 1: their own 35-yard lines
  // After a safety team 1 has two points and also receives, while team 0 kicks from -6, its own
  // 20-yard line. A tackle on the goal line is drawn back by half a row, from 10 to 9.5.
  const Case cases[] = {
      {"pass",
       [](ScriptedMatch& match) {
         match.Throw(match.Receiver());
         // The row where the pass fell, 6, has no effect: the next line is 0 again.
         match.StopAt(StopPlayType::PassIncomplete, 6);
       },
       GamePhase::Snap, 0, 0, 0, 0},
      {"sack", [](ScriptedMatch& match) { match.StopAt(StopPlayType::Tackle, -2); }, GamePhase::Snap, 0, -2, 0, 0},
      {"tackle on the goal line", [](ScriptedMatch& match) { match.StopAt(StopPlayType::Tackle, 10); }, GamePhase::Snap,
       0, 9 + FP_0_50, 0, 0},
      {"touchdown", [](ScriptedMatch& match) { match.Scores(StopPlayType::Touchdown, 0); }, GamePhase::Kickoff, 1,
       kickRow0, 7, 0},
      {"safety", [](ScriptedMatch& match) { match.Scores(StopPlayType::Safety, 1); }, GamePhase::Kickoff, 1, -6, 0, 2},
      {"interception",
       [](ScriptedMatch& match) {
         match.Throw(match.Receiver());
         match.Complete(match.Defender(), TransferType::PassLob, &match.Receiver());
         match.StopAt(StopPlayType::Tackle, 4);
       },
       GamePhase::Snap, 1, 4, 0, 0},
      {"interception run back",
       [](ScriptedMatch& match) {
         match.Complete(match.Defender(), TransferType::PassLob);
         match.Scores(StopPlayType::Touchdown, 1, &match.Defender());
       },
       GamePhase::Kickoff, 0, kickRow1, 0, 7},
      {"interception in the own end zone",
       [](ScriptedMatch& match) {
         match.Move(match.Defender(), 10);
         // No stop is signalled here. The catch on the goal line ends the play by itself, and team
         // 1 starts at 10 - 5 = 5, its own 25-yard line.
         match.Complete(match.Defender(), TransferType::PassLob);
       },
       GamePhase::Snap, 1, 5, 0, 0},
  };
  for (const Case& play : cases) {
    SCOPED_TRACE(play.what);
    ScriptedMatch match;
    match.KickOffAndReturnTo(0);
    match.RunTo(GamePhase::Snap);
    match.Snap();
    // A failure here ends the whole test, so the remaining cases are not run.
    ASSERT_EQ(match.State().gamePhase, GamePhase::PickAPlay);
    play.play(match);
    // No tick has passed since the snap: the signals alone must have ended the play.
    EXPECT_EQ(match.State().gamePhase, GamePhase::DeadBall);
    match.RunTo(GamePhase::PreSnap);
    EXPECT_EQ(match.State().mainPhase, play.next);
    EXPECT_EQ(match.Offense(), play.offense);
    EXPECT_EQ(match.Line(), play.line);
    EXPECT_EQ(match.Score(0), play.score0);
    EXPECT_EQ(match.Score(1), play.score1);
  }
}

// Otherwise the ball stays in sight where its last holder stood, and not on the tee.
TEST(Plays, TellThatTheScorerHoldsTheBallNoMore) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  match.RunTo(GamePhase::Snap);
  match.Snap();
  match.Scores(StopPlayType::Touchdown, 0);
  // Makes sure that the loop below is entered; without a holder the test would look at no event.
  ASSERT_FALSE(match.State().unitHasBall.IsNone());
  bool isTold = false;
  while (!match.State().unitHasBall.IsNone()) {
    match.Tick();
    // Walked by hand because ScriptedMatch has no text for this event and leaves it out of
    // TakeEvents. The look comes after the tick, so that the tick which clears the holder is
    // included.
    for (const EventBase* event = match.f.NewestEvent(); event; event = event->tail) {
      isTold |= event->Id() == EventGiveBallToUnit::TypeId;
    }
  }
  EXPECT_TRUE(isTold);
}

// ---- Kicks

struct Kicks : testing::Test {
  ScriptedMatch match;

  void ChooseInPreSnap(PlayType playType, FP line) {
    match.KickOffAndReturnTo(line);
    // Both phases are named because kicks have a pre-snap too. The choice is then made by team 0,
    // which caught the kick-off.
    match.RunTo(GamePhase::Snap, GamePhase::PreSnap);
    match.Select(0, playType);
  }
  // Where the ball comes down, in rows from the line.
  FP KickedRows() { return match.State().ballTargetPosition.y - match.Line(); }
};

TEST_F(Kicks, PuntGoesToTheOtherTeam) {
  ChooseInPreSnap(PlayType::Punt, -6);
  match.TakeEvents();
  match.RunTo(GamePhase::Punt, GamePhase::Punt);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("Result Snap Punt turnover", "CleanField", "Banner Punt"));
  // Possession passes with the line-up for the punt, before the ball is kicked. Receiver() below
  // is therefore a unit of team 1.
  EXPECT_EQ(match.Offense(), 1);
  EXPECT_EQ(match.Line(), -6);
  // The target is known before the kick: 12 to 14 rows from -6 are rows 6 to 8, short of the goal
  // line at 10.
  EXPECT_GE(KickedRows(), 12);
  EXPECT_LE(KickedRows(), 14);

  match.Kick();
  match.Complete(match.Receiver(), TransferType::Kick);
  match.StopAt(StopPlayType::Tackle, 5);
  match.RunTo(GamePhase::Snap);
  EXPECT_EQ(match.Offense(), 1);
  EXPECT_EQ(match.Line(), 5);
  EXPECT_EQ(match.State().downs, 1);
}

// A wait, or another down's line-up in between, would look as if the call did not count.
TEST_F(Kicks, CalledAfterThePlayLineUpAtOnce) {
  for (auto [call, kick] : {std::pair{PlayType::Punt, "Punt"}, std::pair{PlayType::Kick, "Kick"}}) {
    // Hides the fixture's match, since each call needs a fresh one.
    ScriptedMatch match;
    match.KickOffAndReturnTo(3);
    match.PlayDownTo(4);
    match.TakeEvents();
    match.Select(0, call);
    match.Tick();
    EXPECT_EQ(match.State().gamePhase, GamePhase::Setup);
    match.RunTo(GamePhase::PreSnap);
    // Exactly three events may come, so a banner of the second down in between would fail the
    // test.
    EXPECT_THAT(match.TakeEvents(),
                ElementsAre(testing::StartsWith("Result Snap"), "CleanField", std::string("Banner ") + kick));
    EXPECT_EQ(match.Line(), 4);
  }
}

TEST_F(Kicks, FieldGoalCountsOrGivesTheBallAway) {
  ChooseInPreSnap(PlayType::Kick, 4);
  match.RunTo(GamePhase::SnapFieldGoal);
  ASSERT_TRUE(match.Data().GetBallSnapper(match.f));
  ASSERT_TRUE(match.Data().GetBallCarrier(match.f)->IsHolder());
  match.Snap();
  EXPECT_EQ(match.State().gamePhase, GamePhase::FieldGoalAttempt);
  // Called directly because no tick has run since the snap.
  match.Data().SetKickPassPosition(match.f);
  EXPECT_TRUE(match.Data().IsFieldGoal(match.f, match.State().ballTargetPosition));  // 8 rows: always good

  ZarnUnit& defender = match.Defender();
  match.Complete(defender, TransferType::Kick);  // comes down on somebody
  // The target was good, yet the try counts as missed once a unit gets the ball. The other team
  // takes over at the old line.
  EXPECT_EQ(match.State().stopType, StopPlayType::MissedFieldGoal);
  match.RunTo(GamePhase::Snap);
  EXPECT_EQ(match.Offense(), 1);
  EXPECT_EQ(match.Line(), 4);

  // Team 1 is already past its pre-snap, so it plays one down on the spot to reach the next one
  // and call its kick there.
  match.Snap();
  match.StopAt(StopPlayType::Tackle, 4);
  match.RunTo(GamePhase::Snap, GamePhase::PreSnap);
  match.Select(1, PlayType::Kick);
  match.RunTo(GamePhase::SnapFieldGoal);
  match.Snap();
  match.TakeEvents();
  match.Scores(StopPlayType::FieldGoal, 1);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("Score 3 team 1", "Banner FieldGoal"));
  match.RunTo(GamePhase::Kickoff);
  EXPECT_EQ(match.Offense(), 0);
  EXPECT_EQ(match.Score(1), 3);
}

TEST_F(Kicks, FieldGoalCalledInTheLastSecondIsKicked) {
  ChooseInPreSnap(PlayType::Kick, 4);
  // Puts the match into its second half by hand; otherwise a clock this low would bring half-time.
  match.State().halfTimeActivated = true;
  match.f.GetTimer()->value = 1;
  match.RunTo(GamePhase::SnapFieldGoal);
  EXPECT_LE(match.Clock(), 0);
  match.Snap();
  match.Scores(StopPlayType::FieldGoal, 0);
  // The field goal makes it 3 to 0, so no overtime keeps the match from ending.
  match.Seconds(20);
  EXPECT_TRUE(match.f.Globals().matchFinished);
  EXPECT_EQ(match.Score(0), 3);
}

// The choice is offered at the whistle, and the clock runs on through the dead ball.
TEST(Clock, WaitsForAFieldGoalCalledInTheDeadBallUnlessTimeWasUp) {
  for (bool inTime : {true, false}) {
    ScriptedMatch match;
    match.KickOffAndReturnTo(4);
    match.RunTo(GamePhase::Snap);
    match.Snap();
    match.StopAt(StopPlayType::Tackle, 4);
    ASSERT_EQ(match.State().gamePhase, GamePhase::DeadBall);
    // With team 1 in the lead, running out of time ends the match instead of leading to overtime.
    match.f.GetTeam(1).score = 2;
    match.State().halfTimeActivated = true;
    // Half a second is eight ticks, far less than the ten seconds that follow; sending the choice
    // takes one of them.
    match.f.GetTimer()->value = inTime ? FP_0_50 : FP(0);
    match.Select(0, PlayType::Kick);
    match.Seconds(10);
    EXPECT_EQ(match.Data().OnFieldGoal(), inTime);
    EXPECT_EQ(match.f.GetMatchState()->matchState, inTime ? MatchState::Normal : MatchState::Finish);
  }
}

TEST(Clock, LetsNobodyPlayACardOnceItHasEndedTheMatch) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  match.RunTo(GamePhase::Snap, GamePhase::PreSnap);
  match.f.GetTeam(0).score = 7;
  match.State().halfTimeActivated = true;
  // Team 0 leads, so there is no overtime to wait for, and a single tick has to be enough to shut
  // the cards out.
  match.f.GetTimer()->value = 0;
  match.Tick();
  EXPECT_FALSE(match.Data().CanPlayCards());
}

TEST_F(Kicks, KickIntoTheEndZoneIsATouchback) {
  match.RunTo(GamePhase::Kickoff);
  match.Kick();
  // Exactly on team 0's goal line, which counts as in the end zone. The catch alone brings the
  // touchback, without a tackle.
  match.Move(match.Receiver(), -10);
  match.TakeEvents();
  match.Complete(match.Receiver(), TransferType::Kick);
  EXPECT_THAT(match.TakeEvents(), ElementsAre("OnTouchback", "Banner Touchback"));
  match.RunTo(GamePhase::Snap);
  EXPECT_EQ(match.Offense(), 0);
  EXPECT_EQ(match.Line(), -5);  // the own 25-yard line
}

TEST_F(Kicks, KickOffIsRecoveredByTheKickingTeam) {
  match.RunTo(GamePhase::Kickoff);
  match.Kick();
  // During a kick-off the receivers are the side in possession, so Defender() is a unit of the
  // kicking team.
  match.Complete(match.Defender(), TransferType::Kick);
  match.StopAt(StopPlayType::Tackle, 2);
  match.RunTo(GamePhase::Snap);
  EXPECT_EQ(match.Offense(), 1);
  EXPECT_TRUE(match.Saw("Banner Intercepted"));
}

// ---- Clock and periods

TEST(Clock, StandsFromAScoreToTheCaughtKickOff) {
  ScriptedMatch match;
  match.RunTo(GamePhase::Kickoff);
  match.Kick();
  EXPECT_EQ(match.Clock(), 240);
  match.Complete(match.Receiver(), TransferType::Kick);
  match.Seconds(2);
  EXPECT_EQ(match.Clock(), 238);
  match.StopAt(StopPlayType::Tackle, 0);
  match.RunTo(GamePhase::Snap);
  FP snapped = match.Clock();
  // The clock stood at 238 at the tackle, so more than eight seconds went by before the snap.
  EXPECT_LT(snapped, 230);  // it runs between the downs

  match.Snap();
  match.Scores(StopPlayType::Touchdown, 0);
  match.RunTo(GamePhase::Kickoff);
  match.Kick();
  match.Seconds(1);
  // The touchdown came without a tick after the snap. Any difference would be time lost in the
  // dead ball, the line-up or the flight of the kick.
  EXPECT_EQ(match.Clock(), snapped);
  match.Complete(match.Receiver(), TransferType::Kick);
  match.Seconds(1);
  EXPECT_EQ(match.Clock(), snapped - 1);
}

TEST(Clock, LetsTheLastPlayOfAHalfEnd) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  match.RunTo(GamePhase::Snap);
  // The first half ends at 120. Three seconds of play would bring the clock to 118, but it is held
  // at 120 until the play is over.
  match.f.GetTimer()->value = 121;
  match.Snap();
  match.Seconds(3);
  EXPECT_EQ(match.Clock(), 120);
  match.TakeEvents();
  match.Scores(StopPlayType::Touchdown, 0);
  match.RunTo(GamePhase::Kickoff);
  // The kick-off due after the touchdown gives way to the one that opens the second half: two
  // results are told, but one banner is shown.
  EXPECT_THAT(match.TakeEvents(),
              ElementsAre("Score 7 team 0", "OnTouchdown", "Banner Touchdown", "Result Snap Kickoff turnover",
                          "OnHalftime", "Result Kickoff Kickoff turnover", "CleanField", "Banner Kickoff"));
  EXPECT_EQ(match.Offense(), 1);  // team 0 received the first kick-off
  EXPECT_EQ(match.Clock(), 120);
  EXPECT_TRUE(match.State().halfTimeActivated);
}

TEST(Clock, TakesAnOpenDecisionAwayWithTheHalf) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  for (int down = 1; down <= 3; ++down) match.PlayDownTo(0);
  match.RunTo(GamePhase::PreSnap);
  ASSERT_TRUE(match.Saw("Decide Kick") || match.Saw("Decide Punt"));
  // The half ends about a second later, in a pre-snap, where no play has to be finished first.
  match.f.GetTimer()->value = 121;
  // Stops at the very tick that ends the half, because the events read below are those of the
  // newest tick. The limit, a little over six seconds, lets a failure show up instead of hanging.
  for (int tick = 0; tick < 100 && !match.State().halfTimeActivated; ++tick) match.Tick();

  bool hidden = false;  // in the tick that ended the half
  for (const EventBase* event = match.f.NewestEvent(); event; event = event->tail) {
    hidden |= event->Id() == EventHidePlayDecisionUI::TypeId;
  }
  EXPECT_TRUE(match.State().halfTimeActivated);
  EXPECT_TRUE(hidden);
}

TEST(Clock, EndsADrawInOvertimeWithTheFirstScore) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  match.State().halfTimeActivated = true;
  match.RunTo(GamePhase::Snap);
  match.f.GetTimer()->value = 1;
  match.Snap();
  match.Seconds(2);
  match.TakeEvents();
  // Time ran out during this play at 0 to 0. Overtime starts after the tackle, with a kick-off and
  // 120 seconds of its own.
  match.StopAt(StopPlayType::Tackle, 1);
  match.RunTo(GamePhase::Kickoff);
  EXPECT_THAT(match.TakeEvents(),
              ElementsAre("Result Snap Snap", "ShowOvertimeUI", "OnOvertimeStart",
                          testing::StartsWith("Result Snap Kickoff"), "CleanField", "Banner Kickoff"));
  EXPECT_EQ(match.Clock(), 120);

  match.Kick();
  match.Complete(match.Receiver(), TransferType::Kick);
  // Whoever receives scores, so the test does not depend on which team that is.
  match.Scores(StopPlayType::Touchdown, match.Offense());
  match.Seconds(10);
  EXPECT_TRUE(match.f.Globals().matchFinished);
  EXPECT_TRUE(match.Saw("OnEndOfGame"));
  EXPECT_EQ(match.Clock(), -1);
}

// A device that joins late, or comes back, has nothing but the bytes of a frame.
TEST(Match, GoesOnFromASnapshotInTheMiddleOfAPlay) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(0);
  match.RunTo(GamePhase::Snap);
  match.Snap();
  match.Throw(match.Receiver());

  Frame restored;
  ASSERT_TRUE(restored.Deserialize(match.f.Serialize()));
  // 1500 ticks are about 94 seconds. Comparing after each tick names the first one at which the
  // two frames part.
  for (int tick = 0; tick < 1500; ++tick) {
    match.Tick();
    restored.Simulate({});
    ASSERT_EQ(restored.Checksum(), match.f.Checksum()) << "tick " << tick;
  }
  // Shows that the comparison went beyond the pass that was in the air at the snapshot.
  EXPECT_NE(match.State().gamePhase, GamePhase::BallFlying);
}

TEST(Match, RunsToItsEndEvenWhenNobodyMoves) {
  ScriptedMatch match;
  // A bound against a match that never ends, well above the 240 seconds of play and 120 of
  // overtime.
  for (int i = 0; i < 1000 && !match.f.Globals().matchFinished; ++i) match.Seconds(1);
  match.Tick();
  std::vector<std::string> events = match.TakeEvents();
  EXPECT_EQ(std::count(events.begin(), events.end(), "OnHalftime"), 1);
  EXPECT_EQ(std::count(events.begin(), events.end(), "OnOvertimeStart"), 1);
  // Keeps the unsigned size() - 2 below from wrapping around.
  ASSERT_GE(events.size(), 2u);
  EXPECT_EQ(events[events.size() - 2], "OnEndOfGame");
  EXPECT_EQ(events.back(), "ShowEndCinematic");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
