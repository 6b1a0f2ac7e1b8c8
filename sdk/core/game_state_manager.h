#pragma once
// The chain of active states, and the queue of text instructions that are offered to it from the deepest state up. One
// instruction runs at a time, and at most one begins in a frame.

#include <deque>

#include "sdk/core/game_state_builder.h"

namespace Kalvon::SDK {

enum class ECommandHandlingResult { Unhandled, Handled, Busy };

class GameStateManager : public base::Lifetime {
 public:
  GameStateManager(Core& core, GameStateBuilder& builder);
  ~GameStateManager();

  void InitializeStateFlow();  // from now on the root follows the core: menu, waiting for an opponent, match
  void UpdateTick(float deltaTime);

  // Instructions. The task ends when this one has run: with false when it failed or was dropped by a busy state.
  void EnqueueInstruction(std::string input, EInstructionSource source = EInstructionSource::Internal);  // any thread
  base::Task<bool> EnqueueInstructionAwaitExecution(std::string input);
  // From a "deep link" or a "notification". What is not on the allow-list is refused with a warning.
  bool EnqueueExternalInstruction(std::string input, std::string_view origin);
  static void QueueBootInstruction(std::string instruction);  // for the next manager that is made
  bool AllInstructionsDone() const;
  base::Task<ECommandHandlingResult> ExecuteSingleInstruction(std::string instruction, EInstructionSource source);

  // The chain.
  bool IsRunning() const { return m_root != nullptr; }
  bool IsInMainMenu() const;
  CoreState* GetDeepestState() const;
  std::string GetCurrentPath() const;  // one full name a line, the root first

  // The deepest state that is a T, or null; the second one passes over the deepest state.
  template <class T>
  T* GetState() const {
    return m_root ? GetDeepestState()->Nearest<T>() : nullptr;
  }
  template <class T>
  T* GetParentState() const {
    CoreState* parent = m_root ? GetDeepestState()->ParentState() : nullptr;
    return parent ? parent->Nearest<T>() : nullptr;
  }
  template <class T>
  bool IsRootState() const {
    return dynamic_cast<T*>(m_root.get()) != nullptr;
  }

  template <class T>
  std::unique_ptr<T> BuildGameState() {
    return m_builder.BuildGameState<T>();
  }
  template <class T>
  void SetRootState() {  // unless the root is of exactly this class
    if (!IsRootExactly(typeid(T))) SetRoot(BuildGameState<T>());
  }
  void StartSM(std::unique_ptr<CoreState> startState);
  void ChangeStateKeepParent(CoreState& currentState, std::unique_ptr<CoreState> newState);
  void InitAsChildState(CoreState& parent, std::unique_ptr<CoreState> newState);
  void Exit(CoreState& state);  // with those below it, the deepest first

 private:
  struct PendingInput {
    std::string instruction;
    EInstructionSource source;
    base::TaskSource<bool> completion = {};
  };

  base::Task<bool> Enqueue(PendingInput input);
  std::optional<PendingInput> TakeInput();
  base::Task<> InstructionExecutionAsync(PendingInput pending);
  bool IsRootExactly(const std::type_info& type) const;
  bool IsActive(const CoreState& state) const;
  void SetRoot(std::unique_ptr<CoreState> state);

  Core& m_core;
  GameStateBuilder& m_builder;
  std::unique_ptr<CoreState> m_root;
  std::vector<std::unique_ptr<CoreState>> m_exited;  // deleted by a tick in which no instruction runs
  int m_runningInstructions = 0;
  mutable std::mutex m_inputsMutex;
  std::deque<PendingInput> m_pendingInputs;
};

}  // namespace Kalvon::SDK
