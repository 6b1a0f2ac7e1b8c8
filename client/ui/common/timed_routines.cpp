/*
 * Routines that wait for time, for a frame's end or for a check, and then run what they were
 * given. Most are only built here and start when the caller runs them, while the WaitUntil pair
 * hands its routine to the app core. Parameters are taken by value because a coroutine keeps its
 * own copies across its waits, whereas a reference could dangle by the next frame.
 */
#include "client/ui/common/timed_routines.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {
namespace {

Routine AtEndOfFrame(std::function<void()> action) {
  co_await engine::EndOfFrame{};
  action();
}

Routine UntilCheckPasses(std::function<bool()> check, bool atEndsOfFrames) {
  if (atEndsOfFrames) {
    while (!check()) co_await engine::EndOfFrame{};
  } else {
    engine::Until passed{check};
    co_await passed;
  }
}

void RunOnAppCore(Routine routine) {
  // Without an app core the routine is dropped here.
  if (UnityCore* app = UnityCore::Instance()) app->Run(std::move(routine));
}

}  // namespace

namespace CoroutinesUtils {

// The current frame's step is taken off before the first wait: 0.05 with steps of 0.02 leaves
// 0.03, 0.01 and -0.01, so it waits twice.
Routine Delay(float delay) {
  while ((delay -= engine::Time().step) >= 0) co_await engine::NextFrame{};
}

Routine DelayLambda(float delay, std::function<void()> lambda) {
  co_await Delay(delay);
  lambda();
}

Routine DuringTimeLambda(float time, std::function<void()> lambda, std::function<void()> onFinish) {
  // The call comes before the test, so the lambda runs at least once, even for a time of 0.
  while (true) {
    time -= engine::Time().step;
    lambda();
    if (time < 0) break;
    co_await engine::NextFrame{};
  }
  RunIfSet(onFinish);
}

Routine Lerp(float time, float initialValue, float finalValue, std::function<void(float)> onChangeValue,
             std::function<void()> onFinish) {
  const float speed = 1 / (time > 0 ? time : 0.0001f);
  // With a time of 1 and steps of 0.4, progress is 0.4 and 0.8; 1.2 ends the loop and the final
  // value is set below.
  for (float progress = 0; (progress += engine::Time().step * speed) < 1;) {
    onChangeValue(engine::Lerp(initialValue, finalValue, progress));
    co_await engine::NextFrame{};
  }
  onChangeValue(finalValue);
  RunIfSet(onFinish);
}

Routine WaitCheckAndExecuteAction(std::function<bool()> theCheck, std::function<void()> toExecute,
                                  bool useLessFrequentButCheaperChecks) {
  co_await UntilCheckPasses(theCheck, useLessFrequentButCheaperChecks);
  RunIfSet(toExecute);
}

Routine WaitCheckAndExecuteCoroutine(std::function<bool()> theCheck, Routine toExecute,
                                     bool useLessFrequentButCheaperChecks) {
  co_await UntilCheckPasses(theCheck, useLessFrequentButCheaperChecks);
  RunOnAppCore(std::move(toExecute));
}

void WaitUntilAndExecuteIfValid(std::function<bool()> onCheck, std::function<void()> toExecute) {
  RunOnAppCore(WaitCheckAndExecuteAction(std::move(onCheck), std::move(toExecute)));
}

void WaitUntilAndExecuteIfValid(std::function<bool()> onCheck, Routine toExecute) {
  RunOnAppCore(WaitCheckAndExecuteCoroutine(std::move(onCheck), std::move(toExecute)));
}

}  // namespace CoroutinesUtils

void StartUniqueCoroutine(Ref<Component> host, engine::RoutineHandle& handle, Routine routine) {
  if (!host || !host->GetObject().ActiveInScene()) return;
  // Stop needs the old handle, so it comes before the handle is overwritten.
  host->Stop(handle);
  handle = host->Run(std::move(routine));
}

void ActionAfterFrame(Component& host, std::function<void()> action) {
  if (action) host.Run(AtEndOfFrame(std::move(action)));
}

DEFINE_FIELDS(DieAfterDelay, Component, delay);

Routine DieAfterDelay::DestroyAfter(float seconds) {
  co_await engine::Seconds{seconds};
  engine::Destroy(GetObject());
}

}  // namespace Kalvon::ZarnVorda
