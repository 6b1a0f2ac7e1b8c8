#pragma once
// A set of just-in-time hints: each watches the match for one situation, and only one at a time has the player's
// attention. The tables "jits" and "jitStates" say which belong to a set.
//
//   watching --triggers--> the others wait --completes--> gone; or, if it can repeat, cooling down and watching again

#include <memory>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

class JustInTimeBase;

class JustInTimeManager {
 public:
  explicit JustInTimeManager(std::string jitId);  // an unknown one has no hints, and ends with its first tick
  ~JustInTimeManager();

  void UpdateState();  // in every frame; the hints count the match's ticks
  bool AllJitCompleted() const { return m_listState.empty(); }
  void JustInTimeIsComplete();

  base::Event<> Completed;                         // may come more than once
  base::Event<const JustInTimeBase&> OnStopState;  // it has left for good

 private:
  void BuildManager();
  void BuildStates(const std::string& ids);
  bool UpdateOne(JustInTimeBase& state);  // false when the lists have changed
  void StopState(JustInTimeBase& state);
  void PauseAllStates();
  void UnPauseAllStates();
  void SendLogs(std::string_view text) const;

  std::string m_id;
  std::vector<std::unique_ptr<JustInTimeBase>> m_listState;  // in the order of the table
  std::vector<JustInTimeBase*> m_listStateTriggered;
  std::int32_t m_tick = 0;
  bool m_isStopped = false, m_canShowLogs = false, m_forceCompletionOnEndOfMatch = true;
};

}  // namespace Kalvon::ZarnVorda
