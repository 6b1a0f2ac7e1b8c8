// Life of objects and components: hooks and their order, references, copies, destruction, routines.

#include <gtest/gtest.h>

#include <string>

#include "platform/base/main_queue.h"
#include "platform/engine/core/fields.h"
#include "platform/engine/core/frame.h"
#include "platform/engine/core/routine.h"

namespace engine {
namespace {

std::string g_log;

// Returns the log and leaves it empty, so each check covers only what happened since the last one.
std::string TakeLog() { return std::exchange(g_log, {}); }

class Life : public testing::Test {
 protected:
  // The log is global and outlives a test, so every test begins by emptying it.
  Life() { TakeLog(); }
  void Step(double seconds = 0.1) { m_engine.Step(seconds); }
  Engine m_engine{{.drawing = Drawing::None, .sound = false}};
};

// Writes each of its hooks into the log under its own text, and lets a test put code into waking
// and into the frame.
class Teller : public Component {
  FIELDS(Teller, Component, m_friend, m_list, text, &Teller::Say);

 public:
  void Say(std::string word) { g_log += text + ":" + word + " "; }

  std::string text;
  std::function<void()> onWake, onFrame;
  Ref<Object> m_friend;
  std::vector<Ref<Teller>> m_list;

 private:
  void OnWake() override {
    Say("wake");
    // Called after the entry, so the log shows the waking even if the callback destroys the
    // object.
    if (onWake) onWake();
  }
  void OnEnable() override { Say("enable"); }
  void OnStart() override { Say("start"); }
  void OnFrame() override {
    // Called before the entry, so a callback that throws leaves no "frame" behind. The test of the
    // absent reference relies on this.
    if (onFrame) onFrame();
    Say("frame");
  }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }
};

// The object is switched off before the component is added. Otherwise it would wake at once and
// log its first hooks before its text is set.
Teller& Sleeping(std::string name, Ref<Object> parent = nullptr) {
  Object& object = CreateObject(name, parent);
  object.SetActive(false);
  auto& teller = object.Add<Teller>();
  teller.text = name;
  return teller;
}

TEST_F(Life, WhatDestroysItselfWhileWakingNeverStarts) {
  Object& root = CreateObject("root");
  root.SetActive(false);
  Teller &a = Sleeping("A", root), &b = Sleeping("B", root);
  // The parent is still off, so these two lines wake nobody. Switching on the root then wakes both
  // in one pass, in the order of the children.
  a.SetActive(true);
  b.SetActive(true);
  a.onWake = [&] { Destroy(a.GetObject()); };
  root.SetActive(true);
  EXPECT_EQ(TakeLog(), "A:wake A:enable B:wake B:enable ");
  // Started together with B: it is marked, and goes at the end of the frame.
  Step();
  EXPECT_EQ(TakeLog(), "B:start B:frame A:disable A:destroy ");
}

TEST_F(Life, DestructionTakesWhatLiesBelowAtItsTime) {
  Object &doomed = CreateObject("doomed"), &x = CreateObject("x"), &y = CreateObject("y", doomed);
  Ref<Object> refX = x, refY = y, refDoomed = doomed;
  auto& teller = CreateObject("teller").Add<Teller>();
  teller.onFrame = [&] {
    // This only marks the object. The tree counts as it stands at the end of the frame: x, moved
    // in afterwards, goes with it, and y, moved out, stays.
    Destroy(*refDoomed);
    x.SetParent(doomed);
    y.SetParent(nullptr);
    EXPECT_EQ(doomed.ChildCount(), 1);
    teller.onFrame = nullptr;
  };
  Step();
  EXPECT_FALSE(refDoomed);
  EXPECT_FALSE(refX);
  EXPECT_TRUE(refY);
}

TEST_F(Life, StartsOnceAndOnlyWhileEnabled) {
  auto& teller = Sleeping("T");
  // An active object wakes its component even if that is disabled, but enabling, starting and
  // frames have to wait until it is enabled.
  teller.SetEnabled(false);
  teller.SetActive(true);
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_EQ(TakeLog(), "T:wake ");
  teller.SetEnabled(true);
  Step();
  EXPECT_EQ(TakeLog(), "T:enable T:start T:frame ");
  // Switching off and on again repeats the enable hook and not the start.
  teller.SetEnabled(false);
  teller.SetEnabled(true);
  Step();
  EXPECT_EQ(TakeLog(), "T:disable T:enable T:frame ");
}

TEST_F(Life, AnAbsentReferenceEndsOneHookAndIsLogged) {
  std::vector<std::string> errors;
  auto subscription =
      Logged().Add([&](const std::string& text, const std::string&, LogKind) { errors.push_back(text); });
  auto &first = CreateObject("first").Add<Teller>(), &second = CreateObject("second").Add<Teller>();
  first.text = "1";
  second.text = "2";
  // The reference was not set, so using it throws. That ends this hook alone: "1:frame" is
  // missing, while the second component runs its frame as usual.
  first.onFrame = [&] { first.m_friend->SetActive(false); };
  // Drops the waking and enabling that were logged when the components were added, before they had
  // a text.
  TakeLog();
  Step();
  EXPECT_EQ(TakeLog(), "1:start 2:start 2:frame ");
  ASSERT_EQ(errors.size(), 1u);
  EXPECT_NE(errors[0].find("engine::Object"), std::string::npos);
}

TEST_F(Life, ACopyRefersToItselfWhereItsSourceDid) {
  Object &outside = CreateObject("outside"), &source = CreateObject("source");
  auto &child = CreateObject("child", source).Add<Teller>(), &root = source.Add<Teller>();
  root.text = "r";
  root.m_friend = outside;
  child.m_friend = source;
  // References within the copied tree have to lead to the copy's own parts, in lists and from
  // child to parent alike. Those that lead out of the tree, like the one to outside, stay as they
  // are.
  root.m_list = {child};
  Object& copy = Copy(source);
  EXPECT_EQ(copy.Get<Teller>()->m_friend.Get(), &outside);
  EXPECT_EQ(copy.Get<Teller>()->text, "r");
  EXPECT_EQ(copy.Child("child")->Get<Teller>()->m_friend.Get(), &copy);
  EXPECT_EQ(copy.Get<Teller>()->m_list.at(0).Get(), copy.Child(0)->Get<Teller>());
}

TEST_F(Life, LayoutsCallOperationsByName) {
  auto& teller = CreateObject("T").Add<Teller>();
  LayoutEvent<int> event;
  event.calls = {{teller.GetObject(), "Say", "hello"}};
  // Clearing leaves the calls that a layout has given, as the following Raise shows.
  event.Clear();
  TakeLog();
  // The call has an argument of its own, so Say receives "hello" and not the 1.
  event.Raise(1);
  EXPECT_EQ(TakeLog(), ":hello ");
}

class Runner : public Component {
 public:
  // The name is taken by value because the coroutine outlives the call; a reference could point to
  // a string that is gone. The numbers count the steps through the inner routine and back.
  Routine Steps(std::string name) {
    g_log += name + "1 ";
    co_await NextFrame{};
    g_log += name + "2 ";
    co_await Inner(name);
    g_log += name + "5 ";
  }
  Routine Inner(std::string name) {
    g_log += name + "3 ";
    // The 4 in the log is the value that the task returned, which proves that a routine can wait
    // for a task and receive its result.
    int value = co_await Answer();
    g_log += name + std::to_string(value) + " ";
  }
  static Task<int> Answer() {
    co_await base::MainQueue::NextFrame();
    co_return 4;
  }
  Routine Wait(Seconds time) {
    co_await time;
    g_log += "scaled ";
  }
  // The condition switches off its own object, which ends the routine from within the check.
  // Although it returns true, nothing after the wait may run.
  Routine EndInCheck() {
    co_await Until{[this] {
      SetActive(false);
      return true;
    }};
    g_log += "went on ";
  }
  Routine Wait(RealSeconds time) {
    co_await time;
    g_log += "real ";
  }
  Routine LeaveFollowers(bool stopsItself) {
    // Runs when the coroutine is torn down, hence in the middle of stopping. The twenty new
    // routines belong to nobody, so the stopping of this component does not take them along.
    base::OnExit start([this] {
      for (int count = 0; count < 20; ++count) RunsOnNobody::Run(Follow());
    });
    if (stopsItself) StopAll();
    co_await Seconds{100};
  }
  Routine Follow() {
    co_await NextFrame{};
    ++followers;
  }
  int followers = 0;
  Task<> Request(Task<> answer) {
    // Reads the object's name while the coroutine is being torn down. This works only if the
    // component and its object still exist at that moment, which is what the test is about.
    base::OnExit guard([this] { g_log += "guard:" + GetObject().name + " "; });
    co_await answer;
    g_log += "answered ";
  }
};

TEST_F(Life, RoutinesRunOverFramesAndEndWithTheirObjectsActivity) {
  auto& runner = CreateObject("runner").Add<Runner>();
  RoutineHandle handle = runner.Run(runner.Steps("a"));
  // Run goes up to the first wait at once, before any frame.
  EXPECT_EQ(TakeLog(), "a1 ");
  for (int i = 0; i < 4; ++i) Step();
  EXPECT_EQ(TakeLog(), "a2 a3 a4 a5 ");
  EXPECT_FALSE(handle.Running());
  handle = runner.Run(runner.Steps("b"));
  runner.SetActive(false);
  EXPECT_FALSE(handle.Running());
  Step();
  EXPECT_EQ(TakeLog(), "b1 ");
  // An object that is off takes no routine: the handle is empty and the body does not even begin,
  // since "c1" does not appear later.
  EXPECT_FALSE(runner.Run(runner.Steps("c")));
  runner.SetActive(true);
  handle = runner.Run(runner.EndInCheck());
  Step();
  EXPECT_FALSE(handle.Running());
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Life, ARoutineThatEndsMayStartOthers) {
  auto& runner = CreateObject("runner").Add<Runner>();
  // Three routines leave twenty followers each, 60 in all. The third stops everything, itself
  // included, before it ever waits.
  for (bool stopsItself : {false, false, true}) runner.Run(runner.LeaveFollowers(stopsItself));
  runner.StopAll();
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_EQ(runner.followers, 60);
}

TEST_F(Life, StoppedTimeHoldsScaledWaitsOnly) {
  auto& runner = CreateObject("runner").Add<Runner>();
  Time().scale = 0;
  runner.Run(runner.Wait(Seconds{1}));
  runner.Run(runner.Wait(RealSeconds{1}));
  Task<> delay = base::MainQueue::Delay(1000);
  // Twenty steps of 0.1 make two seconds. That is enough for the real wait of one second and for
  // the delay, while the scaled wait and the fixed steps stand still.
  for (int i = 0; i < 20; ++i) {
    Step();
    EXPECT_EQ(Time().fixedSteps, 0);
  }
  EXPECT_EQ(TakeLog(), "real ");
  EXPECT_TRUE(delay.Done());
}

TEST_F(Life, ATaskEndsWithItsComponentWhileThatExists) {
  auto& runner = CreateObject("runner").Add<Runner>();
  base::TaskSource<> answer;
  // Nobody holds the task any more, so only the component's end can clear it away.
  Detach(runner.Request(answer.GetTask()));
  Destroy(runner.GetObject());
  EXPECT_EQ(TakeLog(), "");
  // Destruction happens in this frame, and the waiting task is torn down with it. The answer given
  // afterwards finds nobody to resume, so "answered" does not appear.
  Step();
  EXPECT_EQ(TakeLog(), "guard:runner ");
  answer.Set();
  Step();
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Life, AnglesAreReadBackAsSetAndPlacesSurviveANewParent) {
  Object &parent = CreateObject("parent"), &child = CreateObject("child");
  child.SetEuler({90, 370, 20});
  // 370 comes back as 10, the same angle within one turn. At 90 degrees around x the other two
  // could not be told apart from the rotation alone, yet they are returned as set.
  EXPECT_EQ(child.Euler(), Vec3(90, 10, 20));
  parent.SetEuler({0, 90, 0});
  EXPECT_NEAR(parent.Forward().x, 1, 1e-5);
  parent.SetLocalScale({2, 2, 2});
  child.SetPosition({1, 2, 3});
  child.SetParent(parent);
  EXPECT_NEAR(glm::distance(child.Position(), Vec3(1, 2, 3)), 0, 1e-5);
  // The parent is twice as large, so the child halves its own scale and keeps its size in the
  // world.
  EXPECT_NEAR(child.LocalScale().x, 0.5f, 1e-5);
  float speed = 0;
  // One step of damped motion from 0 towards 5, with a step as long as the smoothing time: a
  // little over half the way is covered.
  EXPECT_NEAR(SmoothDamp(0, 5, speed, 0.1f, 0.1f), 2.7941f, 1e-4);
}

}  // namespace
}  // namespace engine
