#pragma once
// Ready-made routines. Each takes its first step at once and counts scaled time:
//
//   Run(CoroutinesUtils::Lerp(0.3f, 0, 1, [this](float alpha) { m_group->alpha = alpha; }));

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

namespace CoroutinesUtils {

Routine Delay(float delay);  // ends when the time left is below 0, not at 0
Routine DelayLambda(float delay, std::function<void()> lambda);
Routine DuringTimeLambda(float time, std::function<void()> lambda, std::function<void()> onFinish = {});
// The first value is past the initial one already, the last one is exactly the final one.
Routine Lerp(float time, float initialValue, float finalValue, std::function<void(float)> onChangeValue,
             std::function<void()> onFinish = {});

// The check is first made in the next frame; the cheaper form makes it at once and then at the end of each frame.
Routine WaitCheckAndExecuteAction(std::function<bool()> theCheck, std::function<void()> toExecute,
                                  bool useLessFrequentButCheaperChecks = false);
Routine WaitCheckAndExecuteCoroutine(std::function<bool()> theCheck, Routine toExecute,
                                     bool useLessFrequentButCheaperChecks = false);

// These run on the app core and outlive the caller: what they capture must be a Ref.
void WaitUntilAndExecuteIfValid(std::function<bool()> onCheck, std::function<void()> toExecute);
void WaitUntilAndExecuteIfValid(std::function<bool()> onCheck, Routine toExecute);

}  // namespace CoroutinesUtils

// In place of the routine in the handle. On an inactive host nothing stops and nothing starts.
void StartUniqueCoroutine(Ref<Component> host, engine::RoutineHandle& handle, Routine routine);
void ActionAfterFrame(Component& host, std::function<void()> action);

template <class T>
T* GetComponentInTopMostParent(const Object& startObject) {
  T* highest = nullptr;
  for (const Object* object = &startObject; object; object = object->Parent()) {
    if (T* found = object->Get<T>()) highest = found;
  }
  return highest;
}

class DieAfterDelay : public Component {
  DECLARE_FIELDS();

 public:
  float delay = 1;

 private:
  void OnStart() override { Run(DestroyAfter(delay)); }
  Routine DestroyAfter(float seconds);
};

}  // namespace Kalvon::ZarnVorda
