#pragma once
// The app's states around a match, each with the commands that can be given in it.
// The menu comes back when the match has been left.

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

// The root while a match or a replay plays.
class MatchGameState : public CoreState {
 public:
  explicit MatchGameState(Core& core);

  bool AllowInstructionsUp() const override { return false; }
  void BackToMenu();

 protected:
  void OnEnterState() override;
};

// Entered at the final whistle; the backend's result comes later.
class MatchFinishedState : public CoreState {
 public:
  explicit MatchFinishedState(Core& core);

  bool ReceivedRewards() const { return m_receivedRewards; }

 protected:
  void OnEnterState() override;

 private:
  bool m_receivedRewards = false;
};

// The two devices have computed different matches.
class MatchAbortErrorState : public CoreState {
 public:
  explicit MatchAbortErrorState(Core& core);

 protected:
  void OnEnterState() override;
};

// From the start of a replay or a snapshot until it plays.
class ReplayState : public CoreState {
 public:
  explicit ReplayState(Core& core);

  bool AllowInstructionsUp() const override { return false; }

 protected:
  void OnEnterState() override;
};

}  // namespace Kalvon::SDK
