// Tweens and sequences: when they begin, what they write, who wins, what ends them.

#include "platform/engine/motion/tween.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <string>

#include "platform/engine/core/frame.h"
#include "platform/engine/core/routine.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Runs tweens and sequences on an engine without drawing or sound and checks the values they write
// and when their callbacks come. A test sets up its tweens, lets Wait step the engine and then
// reads the log. Notes makes callbacks that add a name and the current time to that log, and
// TakeLog hands it over and empties it, so each check sees only what happened since the one
// before.
class Motion : public testing::Test {
 protected:
  // Frames of one hundredth of a second.
  void Wait(double seconds) {
    // Rounding keeps the number of frames exact: 0.07 * 100 comes out slightly above 7 and would
    // otherwise run an eighth frame.
    for (int i = 0; i < std::lround(seconds * 100); ++i) m_engine.Step(0.01);
  }
  auto Notes(std::string text) {
    // The text is copied into the callback, which outlives this call; the time is read when the
    // callback runs.
    return [this, text] { m_log += fmt::format("{}@{:.2f} ", text, Time().time); };
  }
  std::string TakeLog() { return std::exchange(m_log, {}); }

  std::string m_log;
  Engine m_engine{{.drawing = Drawing::None, .sound = false}};
  // Declared after the engine because members are initialised in order and the object is created
  // in it.
  Object& m_object = CreateObject("moved");
};

TEST(Ease, HasTheFamiliarCurves) {
  EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutExpo, 0.5f), 0.96875f);
  // Above 1 on purpose: this curve overshoots its target and then returns to it.
  EXPECT_FLOAT_EQ(Eased(Ease::OutBack, 0.5f), 1.0876975f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 0.5f), 0.765625f);
  // Goes through the values up to InOutBounce, so a curve added behind it would not be covered.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
    EXPECT_NEAR(Eased(static_cast<Ease>(i), 0), 0, 1e-6) << i;
    EXPECT_NEAR(Eased(static_cast<Ease>(i), 1), 1, 1e-6) << i;
  }
}

TEST_F(Motion, ReadsItsStartAfterTheDelayAndEndsExactly) {
  Tween tween = MoveLocalTo(m_object, {1, 2, 3}, 0.1f).Delay(0.1f).SetEase(Ease::Linear).OnBegin(Notes("begin"));
  tween.OnEnd(Notes("end"));
  // Moved after the tween was made but before its delay is over. Half way from -1 to 1 is 0; a
  // start read too early would give 0.5.
  m_object.SetLocalPosition({-1, 0, 0});
  Wait(0.15);
  EXPECT_NEAR(m_object.LocalPosition().x, 0, 1e-4);
  EXPECT_TRUE(tween.Running());
  Wait(0.05);
  EXPECT_EQ(m_object.LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(TakeLog(), "begin@0.10 end@0.20 ");
  EXPECT_FALSE(tween.Exists());
  // The tween ended without Keep and is gone, so this does nothing.
  tween.Restart();
  Wait(0.3);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Motion, JoinsWhereTheLastElementBeginsToMove) {
  auto move = [&](std::string name, float delay) {
    return NumberTo(m_object, 0, 1, 1, [](float) {}).Delay(delay).OnBegin(Notes(name));
  };
  Sequence sequence(m_object);
  sequence.Append(move("a", 0.5f));
  // Joins at 0.5, where "a" starts to move after its delay, and adds its own 0.2.
  sequence.Join(move("b", 0.2f));
  sequence.InsertCall(1.08f, Notes("call"));
  // The inserted call counts as the last element, so "c" begins at 1.08 and lasts until 2.08.
  sequence.Join(move("c", 0));
  sequence.AppendInterval(0.5f);
  // The interval begins at 2.08, and "d" starts along with it rather than after it. It ends at
  // 3.08, later than the interval, and so ends the sequence.
  sequence.Join(move("d", 0));
  sequence.OnEnd(Notes("end"));
  Wait(4);
  EXPECT_EQ(TakeLog(), "a@0.50 b@0.70 call@1.08 c@1.08 d@2.08 end@3.08 ");
}

TEST_F(Motion, ALongFramePassesEverythingInOrder) {
  std::vector<float> values;
  float value = 0;
  Sequence sequence(m_object);
  sequence.Append(ScaleTo(m_object, Vec3(3), 0.2f));
  // Although one frame covers the whole sequence, the call must see the scale between its two
  // neighbours, at 3.
  sequence.AppendCall([&] { values.push_back(m_object.LocalScale().x); });
  // Relative adds to the value found at its start: 3 + 1 = 4.
  sequence.Append(ScaleTo(m_object, Vec3(1), 0.2f).Relative());
  sequence.Join(NumberTo(m_object, 5, 6, 0.1f, [&](float now) { value = now; }));
  m_engine.Step(1);
  EXPECT_EQ(values, std::vector<float>{3});
  EXPECT_EQ(m_object.LocalScale(), Vec3(4));
  EXPECT_EQ(value, 6);
}

TEST_F(Motion, TheLastToBeginWritesAndTheOtherStillEnds) {
  ScaleTo(m_object, Vec3(2), 1).OnEnd(Notes("long"));
  // Takes over x from 0.5 on. The longer tween does not get x back when this one ends at 0.7, but
  // goes on with y and z and still reports its end.
  ScaleXTo(m_object, 0, 0.2f).Delay(0.5f).OnEnd(Notes("short"));
  Wait(0.7);
  EXPECT_EQ(m_object.LocalScale().x, 0);
  Wait(0.5);
  EXPECT_EQ(m_object.LocalScale(), Vec3(0, 2, 2));
  EXPECT_EQ(TakeLog(), "short@0.70 long@1.00 ");
}

TEST_F(Motion, MovesAndFadesTheUserInterface) {
  auto& rect = m_object.Add<Rect>();
  auto& group = m_object.Add<CanvasGroup>();
  auto& image = m_object.Add<Image>();
  group.alpha = 0;
  FadeTo(group, 1, 1).OnEnd(Notes("in"));
  // Begins later than the fade in and so wins: alpha is 0 at 0.7 and stays there when the other
  // one ends at 1.0.
  FadeTo(group, 0, 0.2f).Delay(0.5f).OnEnd(Notes("out"));
  FadeTo(image, 0, 0.1f);
  ColourTo(image, {0, 0, 0, 0.5f}, 0.2f).Delay(0.1f);
  AnchorXTo(rect, 5, 0.1f);
  AnchorYTo(rect, 7, 0.1f);
  SizeTo(rect, {30, 40}, 0.1f);
  Wait(0.7);
  EXPECT_EQ(group.alpha, 0);
  EXPECT_EQ(image.colour, (Colour{0, 0, 0, 0.5f}));
  EXPECT_EQ(rect.AnchoredPosition(), Vec2(5, 7));
  EXPECT_EQ(rect.SizeDelta(), Vec2(30, 40));
  Wait(0.4);
  EXPECT_EQ(group.alpha, 0);
  EXPECT_EQ(TakeLog(), "out@0.70 in@1.00 ");

  AnchorTo(rect, {0, 0}, 1);
  // An object and its components count as one target: this stops the tween of the rect, and naming
  // the rect below stops the one of the object.
  KillTweens(m_object);
  ScaleTo(m_object, Vec3(2), 1);
  KillTweens(rect);
  Wait(1);
  EXPECT_EQ(rect.AnchoredPosition(), Vec2(5, 7));
  EXPECT_EQ(m_object.LocalScale(), Vec3(1));
}

TEST_F(Motion, EndsSilentlyWithItsTarget) {
  Object& doomed = CreateObject("doomed");
  MoveTo(doomed, {1, 1, 1}, 1).OnEnd(Notes("end"));
  After(doomed, 0.7f, Notes("call"));
  // Both are still pending here, the call until 0.7 and the move until 1.0.
  Wait(0.5);
  Destroy(doomed);
  Wait(1);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Motion, LoopsAndRestartsFromWhereItBegan) {
  Sequence pulse(m_object);
  pulse.Append(ScaleTo(m_object, Vec3(2), 0.1f));
  pulse.AppendCall(Notes("top"));
  pulse.Append(ScaleTo(m_object, Vec3(0), 0.1f));
  // Keep lets the sequence outlast its end, which the Restart below relies on.
  pulse.Loops(2).Keep();
  Wait(0.2);
  EXPECT_EQ(m_object.LocalScale(), Vec3(0));
  // The second round sets out from the original scale 1 again, not from the 0 that the first one
  // left.
  Wait(0.01);
  EXPECT_GT(m_object.LocalScale().x, 1);
  Wait(0.19);
  EXPECT_EQ(TakeLog(), "top@0.10 top@0.30 ");
  EXPECT_TRUE(pulse.Exists());
  EXPECT_FALSE(pulse.Running());
  pulse.Restart();
  // Restart puts the starting value back at once, before another frame runs.
  EXPECT_EQ(m_object.LocalScale(), Vec3(1));
  Wait(0.1);
  EXPECT_EQ(TakeLog(), "top@0.50 ");

  Tween swing = MoveLocalTo(m_object, {1, 0, 0}, 0.1f).Loops(-1, Loop::PingPong).OnEnd(Notes("end"));
  Wait(0.2);
  EXPECT_NEAR(m_object.LocalPosition().x, 0, 1e-3);
  // Drops the note that the restarted pulse leaves at 0.70, the top of its second round.
  TakeLog();
  // Endless loops have no end of their own, yet Finish ends them and calls OnEnd.
  swing.Finish();
  EXPECT_EQ(TakeLog(), "end@0.70 ");
}

TEST_F(Motion, FinishesOrKillsWhatActsOnATarget) {
  Object& other = CreateObject("other");
  Sequence sequence(other);
  sequence.Append(MoveLocalTo(m_object, {1, 0, 0}, 1).OnEnd(Notes("move")));
  sequence.AppendCall(Notes("call"));
  ScaleTo(m_object, Vec3(5), 1).Delay(1).OnEnd(Notes("scale"));
  Wait(0.1);
  // Reaches the move inside a sequence that belongs to another object, and the scale that is still
  // waiting for its delay. The sequence itself goes on, so its call has not come yet.
  FinishTweens(m_object);
  EXPECT_EQ(TakeLog(), "move@0.10 scale@0.10 ");
  EXPECT_EQ(m_object.LocalPosition(), Vec3(1, 0, 0));
  EXPECT_EQ(m_object.LocalScale(), Vec3(5));
  // Ends the sequence before it gets to its call.
  KillTweens(other);
  Wait(2);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Motion, StoppedTimeHoldsScaledTweensOnly) {
  Time().scale = 0;
  After(m_object, 0.1f, Notes("scaled"));
  // Logs no time, since the scaled clock stands still.
  After(m_object, 0.1f, [&] { m_log += "real "; }).RealTime();
  Wait(0.2);
  EXPECT_EQ(TakeLog(), "real ");
}

TEST_F(Motion, PunchesTurnsAndPathsEndWhereTheyShould) {
  PunchScale(m_object, Vec3(0.5f), 0.2f);
  m_object.SetLocalEuler({0, 0, 350});
  // Takes the short way through 360: a quarter of the 20 degrees gives 355.
  TurnTo(m_object, {0, 0, 10}, 0.2f).SetEase(Ease::Linear);
  // Points come in threes: the end of a curve, then its two control points. After 0.05 seconds the
  // first curve is half done, at height 0.75, and after 0.1 it ends at (1, 0, 0).
  AlongPath(m_object, {{1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {2, 0, 0}, {1, -1, 0}, {2, -1, 0}}, 0.2f).SetEase(Ease::Linear);
  Wait(0.05);
  EXPECT_NE(m_object.LocalScale(), Vec3(1));
  EXPECT_NEAR(m_object.LocalEuler().z, 355, 0.01);
  EXPECT_NEAR(m_object.Position().y, 0.75f, 1e-4);
  Wait(0.05);
  EXPECT_NEAR(glm::distance(m_object.Position(), Vec3(1, 0, 0)), 0, 1e-4);
  Wait(0.1);
  EXPECT_EQ(m_object.LocalScale(), Vec3(1));
  EXPECT_EQ(m_object.LocalEuler(), Vec3(0, 0, 10));
  EXPECT_EQ(m_object.Position(), Vec3(2, 0, 0));
}

class Waiter : public Component {
 public:
  // The log is held by reference across the wait, so it must outlive the routine.
  Routine Show(Tween tween, std::string& log) {
    co_await tween;
    log += "over ";
  }
};

TEST_F(Motion, ARoutineWaitsForATweenAlsoWhenThatIsKilled) {
  auto& waiter = m_object.Add<Waiter>();
  Tween ends = ScaleTo(m_object, Vec3(2), 0.1f), killed = MoveTo(m_object, Vec3(2), 1);
  waiter.Run(waiter.Show(ends, m_log));
  waiter.Run(waiter.Show(killed, m_log));
  Wait(0.1);
  // The tween is over, but the routine only goes on in the following frame.
  EXPECT_EQ(TakeLog(), "");
  Wait(0.01);
  EXPECT_EQ(TakeLog(), "over ");
  killed.Kill();
  Wait(0.01);
  EXPECT_EQ(TakeLog(), "over ");
}

}  // namespace
}  // namespace engine
