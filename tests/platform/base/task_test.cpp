/*
 * Checks coroutine tasks, the main queue that resumes them, the helpers built on both, and events.
 * Step stands for a frame: it moves the shared time on and runs the queue, and a waiting task goes
 * on there rather than inside the call that set its result. Many tests turn on Lifetime, whose end
 * also ends the tasks and subscriptions of its object. What happened is mostly collected in a
 * text, so the order is checked as well.
 */
#include "platform/base/task.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

#include "platform/base/enum_names.h"
#include "platform/base/event.h"
#include "platform/base/main_queue.h"
#include "platform/base/task_tools.h"
#include "support/log_lines.h"

namespace base {
namespace {

// The time is carried from test to test, so delays can only be checked relative to it.
std::int64_t g_now = 0;
void Step(std::int64_t milliseconds = 16) { MainQueue::Run(g_now += milliseconds); }

struct Screen : Lifetime {
  explicit Screen(std::string& log) : log(log) {}
  // The lifetime is ended here because the base class's destructor would run after title and log
  // are gone, and the OnExit in Ask still reads both.
  ~Screen() { EndLifetime(); }

  Task<int> Ask(Task<int> answer) {
    // Runs when the coroutine's frame goes, whether it returned or was ended halfway.
    OnExit done([this] { log += title; });
    int value = co_await answer;
    log += "answered ";
    co_return value + 1;
  }

  std::string& log;
  std::string title = "done ";
};

// The name is taken by value, since the coroutine may outlive the caller's string; the log is a
// reference and has to outlive the task.
Task<> Collect(Task<int> task, std::string name, std::string& log) {
  try {
    int value = co_await task;
    log += name + std::to_string(value) + " ";
  } catch (const std::runtime_error& error) {
    log += name + error.what() + " ";
  }
}

// The second Set changes nothing, as both awaiters get 7. They go on in the next Step, in the
// order in which they began to wait.
TEST(Task, AwaitersGoOnInOrderAndEachGetsTheResult) {
  std::string log;
  TaskSource<int> source;
  Detach(Collect(source.GetTask(), "a", log));
  Detach(Collect(source.GetTask(), "b", log));
  source.Set(7);
  source.Set(8);
  EXPECT_EQ(log, "");
  Step();
  EXPECT_EQ(log, "a7 b7 ");
  Detach(Collect(source.GetTask(), "late", log));  // a finished task goes on at once
  EXPECT_EQ(log, "a7 b7 late7 ");
}

Task<std::string> Say(std::string text) { co_return text; }

TEST(Task, ItsResultCanBeReadTwice) {
  const Task<std::string> only = Say("hello");
  EXPECT_EQ(only.Result() + only.Result(), "hellohello");
}

// The handler runs inside Fail, without a Step. Letting go of the source and the kept task
// afterwards must not report the failure again.
TEST(Task, ADetachedOneReportsItsFailureAtOnceAndOnce) {
  LogLines lines;
  int handled = 0;
  {
    TaskSource<bool> source;
    const Task<bool> kept = source.GetTask();
    Detach(kept, [&](std::exception_ptr) { ++handled; });
    source.Fail(std::make_exception_ptr(std::runtime_error("broken")));
    EXPECT_EQ(lines.Take(), std::vector<std::string>{"Exception: Task execution failed"});
  }
  EXPECT_EQ(handled, 1);
  EXPECT_EQ(lines.Take(), std::vector<std::string>{});
}

// The function throws on a worker, and its awaiters get the exception in a Step after the workers
// are done.
TEST(Task, FailureReachesEveryAwaiter) {
  std::string log;
  Task<int> task = MainQueue::Worker([]() -> int { throw std::runtime_error("broken"); });
  Detach(Collect(task, "a:", log));
  Detach(Collect(task, "b:", log));
  MainQueue::WaitForWorkers();
  Step();
  EXPECT_EQ(log, "a:broken b:broken ");
}

// Ending the screen destroys the waiting Ask, so its guard writes "done " but "answered " is not
// reached. The result set later finds nobody waiting.
TEST(Task, EndsWithItsObjectWhileThatStillExists) {
  std::string log;
  TaskSource<int> source;
  auto screen = std::make_unique<Screen>(log);
  Detach(Collect(screen->Ask(source.GetTask()), "outer", log));
  screen.reset();
  EXPECT_EQ(log, "done ");
  source.Set(1);
  Step();
  EXPECT_EQ(log, "done ");  // the outer task ended silently as well
}

// The coroutine runs on after its object is gone, up to the next co_await, where it ends. After
// the reset it may touch only its parameters and nothing of the popup.
TEST(Task, MayEndItsOwnObject) {
  struct Popup : Lifetime {
    ~Popup() { EndLifetime(); }
    Task<> Close(std::unique_ptr<Popup>& self, int& reached) {
      co_await MainQueue::NextFrame();
      self.reset();
      reached = 1;
      co_await MainQueue::NextFrame();
      reached = 2;
    }
  };
  auto popup = std::make_unique<Popup>();
  int reached = 0;
  Detach(popup->Close(popup, reached));
  for (int i = 0; i < 4; ++i) Step();
  EXPECT_EQ(reached, 1);
}

TEST(Task, DelaysFollowTheGivenClock) {
  std::string log;
  auto wait = [](std::int64_t time, std::string name, std::string* log) -> Task<> {
    co_await MainQueue::Delay(time);
    *log += name;
  };
  // The longer wait starts first. Both are due in the second Step, at 49 + 51 = 100, and go on by
  // due time.
  Task<> long_ = wait(100, "long ", &log), short_ = wait(50, "short ", &log);
  Step(49);
  EXPECT_EQ(log, "");
  Step(51);
  EXPECT_EQ(log, "short long ");
}

// A first success needs no question, so wanted is still 2. The failing run asks after each pause
// of 100: the first answer, 1 > 0, allows a second try and the next one, 0, ends it, which makes
// three calls in all.
TEST(TaskTools, RetriesUntilSuccessOrUnwanted) {
  int calls = 0, wanted = 2;
  auto start = [&](int success) {
    return RetryWhile<int>([&]() -> Task<int> { co_return ++calls; },
                           [=](const int& result) { return result == success; }, [&] { return --wanted > 0; }, 100);
  };
  EXPECT_TRUE(start(1).Done());
  EXPECT_EQ(wanted, 2);
  Task<int> fails = start(99);
  Step(100);
  EXPECT_FALSE(fails.Done());
  Step(100);
  EXPECT_TRUE(fails.Done());
  EXPECT_EQ(calls, 3);
}

TEST(TaskTools, NeverRunsMoreThanAllowed) {
  std::vector<TaskSource<int>> sources(5);
  auto tasks = std::make_unique<ParallelTasks<int>>();
  std::size_t started = 0;
  // The pointers are parameters because a coroutine copies those into its frame, while captures
  // would stay behind in the lambda.
  auto all = [](ParallelTasks<int>* list, std::vector<TaskSource<int>>* answers, std::size_t* count) -> Task<> {
    std::function<Task<int>()> start = [=] { return (*answers)[(*count)++].GetTask(); };
    while (*count < 5) co_await AddParallel(*list, start, 2);
  };
  Detach(all(tasks.get(), &sources, &started));
  EXPECT_EQ(started, 2u);
  sources[0].Set(0);
  Step();
  EXPECT_EQ(started, 3u);
  Step();
  EXPECT_EQ(started, 3u);  // the finished one no longer counts
  // The loop is waiting for a free place when its list goes, so a result that arrives later must
  // not start another task.
  tasks.reset();
  sources[1].Set(0);
  Step();
  EXPECT_EQ(started, 3u);
}

// During the first raise the first handler removes the second, ends the owner of the third and
// adds a new one. The removed handler still runs and the ownerless one does not, which gives "12".
// The added one belongs to a temporary that is gone at once, so the second raise adds just "1".
TEST(Event, RaisesTheListAsItStoodButSkipsEndedOwners) {
  struct Owner : Lifetime {
    Owner() = default;
  };
  Event<int> event;
  std::string log;
  auto owner = std::make_unique<Owner>();
  HandlerId second = 0;
  Subscription first = event.Add([&](int) {
    log += "1";
    event.Remove(second);
    owner.reset();
    (void)event.Add(Owner{}, [&](int) { log += "never"; });
  });
  Owner stays;
  second = event.Add(stays, [&](int) { log += "2"; });
  event.Add(*owner, [&](int) { log += "3"; });
  event.Raise(0);
  EXPECT_EQ(log, "12");
  event.Raise(0);
  EXPECT_EQ(log, "121");
  first.End();
  EXPECT_TRUE(event.Empty());
}

// Tasks and subscriptions that end in every order: by result, by failure, with their owner,
// before or after their awaiter.
TEST(Task, HundredThousandEndInEveryOrder) {
  struct Owner : Lifetime {
    ~Owner() { EndLifetime(); }
    Task<int> Wait(Task<int> inner, int* guards) {
      OnExit guard([=] { ++*guards; });
      co_return co_await inner;
    }
  };
  constexpr int kCount = 100'000;
  // The fixed seed repeats the same order in every run.
  std::mt19937 random(1);
  int guards = 0, raised = 0;
  Event<> event;
  std::vector<std::unique_ptr<Owner>> owners;
  std::vector<TaskSource<int>> sources(kCount);
  std::vector<Task<int>> tasks;
  for (int i = 0; i < 1000; ++i) owners.push_back(std::make_unique<Owner>());
  for (int i = 0; i < kCount; ++i) {
    Owner& owner = *owners[random() % owners.size()];
    // About half of the tasks wait for an earlier task instead of a source, which builds chains of
    // differing length.
    Task<int> inner = random() % 2 || tasks.empty() ? sources[i].GetTask() : tasks[random() % tasks.size()];
    tasks.push_back(owner.Wait(inner, &guards));
    event.Add(owner, [&] { ++raised; });
  }
  // After shuffling, neither results nor dropped tasks follow the order of creation.
  std::shuffle(sources.begin(), sources.end(), random);
  std::shuffle(tasks.begin(), tasks.end(), random);
  for (int i = 0; i < kCount; ++i) {
    switch (random() % 4) {
      case 0:
        sources[i].Fail(std::make_exception_ptr(OwnerGone{}));
        break;
      case 1:
        tasks.pop_back();
        [[fallthrough]];
      default:
        sources[i].Set(i);
    }
    // This ends 500 of the 1000 owners during the loop while their tasks may still wait; the rest
    // go at once below.
    if (i % 200 == 0) owners.pop_back();
    if (i % 1000 == 0) {
      Step();
      event.Raise();
    }
  }
  owners.clear();
  Step();
  // Each Wait counts once when its frame ends, so a lost or doubled ending would change the sum.
  EXPECT_EQ(guards, kCount);
  EXPECT_GT(raised, 0);
  EXPECT_TRUE(event.Empty());
}

enum class Colour { Red, Green = 3 };

// A number without an enumerator gives an empty name, and names are matched with their case.
TEST(EnumNames, AreFoundBothWays) {
  EXPECT_EQ(NameOf(Colour::Green), "Green");
  EXPECT_EQ(NameOf(static_cast<Colour>(1)), "");
  EXPECT_EQ(EnumOf<Colour>("Red"), Colour::Red);
  EXPECT_EQ(EnumOf<Colour>("red"), std::nullopt);
}

}  // namespace
}  // namespace base
