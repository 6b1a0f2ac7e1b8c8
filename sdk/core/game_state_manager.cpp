/*
 * Runs the chain of game states and feeds it queued text instructions. Core events replace the
 * root, and every replacement goes through Exit for the old state before the new one gets its
 * enter actions. A tick deletes exited states if no instruction is running, ticks the chain from
 * the root down and then starts the oldest instruction, whose outcome completes the task that its
 * sender may await.
 */
#include "sdk/core/game_state_manager.h"

#include "platform/base/logger.h"
#include "sdk/core/core.h"
#include "sdk/core/menu_state.h"
#include "sdk/core/waiting_opponent_state.h"
#include "sdk/match/match_states.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;

std::vector<std::string> g_bootInstructions;  // they are given before there is a core to keep them

}  // namespace

GameStateManager::GameStateManager(Core& core, GameStateBuilder& builder) : m_core(core), m_builder(builder) {
  // The exchange empties the list, so a later manager does not run the same instructions again.
  for (std::string& instruction : std::exchange(g_bootInstructions, {})) EnqueueInstruction(std::move(instruction));
}

// No state is exited here. Lifetimes end first, the manager's and then each state's from the root
// down, and whoever still awaits a queued instruction gets false instead of waiting forever.
GameStateManager::~GameStateManager() {
  EndLifetime();
  for (CoreState* state = m_root.get(); state; state = state->ChildState()) state->EndLifetime();
  for (PendingInput& pending : m_pendingInputs) pending.completion.Set(false);
}

void GameStateManager::InitializeStateFlow() {
  m_core.MainMenuLoaded().Add(*this, [this] { SetRootState<MenuState>(); });
  m_core.OnMatchRequested.Add(*this, [this] { SetRootState<WaitingOpponentState>(); });
  m_core.OnMatchPlaying.Add(*this, [this] { SetRootState<MatchGameState>(); });
  m_core.OnMatchRequestCancelled.Add(*this, [this] { SetRootState<MenuState>(); });
}

void GameStateManager::UpdateTick(float deltaTime) {
  // An instruction may be suspended inside a state that has already exited, so nothing is deleted
  // while one runs. Clearing before the loop also keeps a state that exits during its own tick
  // alive until the loop has moved past it.
  if (m_runningInstructions == 0) m_exited.clear();
  for (CoreState* state = m_root.get(); state; state = state->ChildState()) {
    state->OnTick(deltaTime);
    state->EventTick.Raise(deltaTime);
  }
  if (!m_root || m_runningInstructions > 0) return;
  if (std::optional<PendingInput> pending = TakeInput()) {
    base::Detach(InstructionExecutionAsync(std::move(*pending)), [](std::exception_ptr failure) {
      Logger::LogException(failure, "Failed to execute command, game flow might be altered");
    });
  }
}

void GameStateManager::EnqueueInstruction(std::string input, EInstructionSource source) {
  base::Detach(Enqueue({std::move(input), source}));
}

base::Task<bool> GameStateManager::EnqueueInstructionAwaitExecution(std::string input) {
  return Enqueue({std::move(input), EInstructionSource::Internal});
}

// Both tests count: the list knows words, and a word may mean another command in the state that it finally meets.
bool GameStateManager::EnqueueExternalInstruction(std::string input, std::string_view origin) {
  if (ExternalCommandAllowList::IsAllowed(input)) {
    EnqueueInstruction(std::move(input), EInstructionSource::External);
    return true;
  }
  std::optional<std::vector<std::string>> words = ParseText(input);
  // Only the first word is logged, without the arguments. Text that does not parse gives an empty
  // name.
  Logger::LogWarning("Refused the command '{}' from a {}", words && !words->empty() ? words->front() : "", origin);
  return false;
}

void GameStateManager::QueueBootInstruction(std::string instruction) {
  g_bootInstructions.push_back(std::move(instruction));
}

base::Task<bool> GameStateManager::Enqueue(PendingInput input) {
  std::lock_guard lock(m_inputsMutex);
  // The task is fetched under the lock, because afterwards a tick may take the entry out of the
  // queue.
  return m_pendingInputs.emplace_back(std::move(input)).completion.GetTask();
}

std::optional<GameStateManager::PendingInput> GameStateManager::TakeInput() {
  std::lock_guard lock(m_inputsMutex);
  if (m_pendingInputs.empty()) return std::nullopt;
  PendingInput oldest = std::move(m_pendingInputs.front());
  m_pendingInputs.pop_front();
  return oldest;
}

bool GameStateManager::AllInstructionsDone() const {
  std::lock_guard lock(m_inputsMutex);
  return m_runningInstructions == 0 && m_pendingInputs.empty();
}

base::Task<> GameStateManager::InstructionExecutionAsync(PendingInput pending) {
  bool ran = false;
  // This runs on every way out, so the waiting side is answered after an exception too, with false
  // because ran was not set.
  base::OnExit complete([&] { pending.completion.Set(ran); });
  try {
    ECommandHandlingResult result = co_await ExecuteSingleInstruction(pending.instruction, pending.source);
    ran = result != ECommandHandlingResult::Busy;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error during command input handling: {}",
                         MaskInstruction(pending.instruction));
  }
}

base::Task<ECommandHandlingResult> GameStateManager::ExecuteSingleInstruction(std::string instruction,
                                                                              EInstructionSource source) {
  ++m_runningInstructions;
  base::OnExit release([this] { --m_runningInstructions; });
  for (CoreState* state = GetDeepestState(); state; state = state->ParentState()) {
    if (!state->CanProcessInstructions()) co_return ECommandHandlingResult::Busy;
    bool taken = co_await state->ProcessInput(instruction, source);
    // A state that lets nothing further up ends the walk as Handled even if it did not take the
    // instruction. Unhandled means that the walk went past the last parent.
    if (taken || !state->AllowInstructionsUp()) co_return ECommandHandlingResult::Handled;
  }
  co_return ECommandHandlingResult::Unhandled;
}

bool GameStateManager::IsInMainMenu() const { return IsRootState<MenuState>(); }

bool GameStateManager::IsRootExactly(const std::type_info& type) const {
  const CoreState* root = m_root.get();
  return root && typeid(*root) == type;
}

// Exit clears m_parent, so a pointer there means that the state is still linked. The root has no
// parent and is compared by address.
bool GameStateManager::IsActive(const CoreState& state) const { return state.m_parent || &state == m_root.get(); }

CoreState* GameStateManager::GetDeepestState() const {
  CoreState* state = m_root.get();
  while (state && state->ChildState()) state = state->ChildState();
  return state;
}

std::string GameStateManager::GetCurrentPath() const {
  std::string path;
  for (CoreState* state = m_root.get(); state; state = state->ChildState()) {
    path += (path.empty() ? "" : "\n") + state->FullName();
  }
  return path;
}

void GameStateManager::SetRoot(std::unique_ptr<CoreState> state) {
  m_root ? ChangeStateKeepParent(*m_root, std::move(state)) : StartSM(std::move(state));
}

void GameStateManager::StartSM(std::unique_ptr<CoreState> startState) {
  if (m_root) return Logger::LogError("Cant initialize game state manager. Root state already set");
  Logger::Log("Initializing game state machine with state: {}", startState->FullName());
  m_root = std::move(startState);
  m_root->TriggerStateEnterActions();
}

// A state that has exited may still be running code of its own. It has no say in the chain any more.
void GameStateManager::ChangeStateKeepParent(CoreState& currentState, std::unique_ptr<CoreState> newState) {
  if (!IsActive(currentState)) return;
  Logger::Log("Changing state {} to {}", currentState.FullName(), newState->FullName());
  // This must be read before Exit, which clears it.
  CoreState* parent = currentState.m_parent;
  Exit(currentState);
  if (parent) {
    InitAsChildState(*parent, std::move(newState));
    parent->EventChildChanged.Raise(parent->ChildState());
  } else {
    if (m_root) Exit(*m_root);  // one that a subscriber of the exit has started
    m_root = std::move(newState);
    m_root->TriggerStateEnterActions();
  }
}

void GameStateManager::InitAsChildState(CoreState& parent, std::unique_ptr<CoreState> newState) {
  if (!IsActive(parent)) return;
  Logger::Log("Initializing {} as child of {}", newState->FullName(), parent.FullName());
  if (parent.m_child) Exit(*parent.m_child);
  // A subscriber of the exit may have filled the place meanwhile. That child stays, and newState
  // is dropped without being entered.
  if (parent.m_child) return Logger::LogError("There is already a childstate assigned");
  // The state is linked before its enter actions run, so that they find it active and can already
  // give it a child.
  newState->m_parent = &parent;
  parent.m_child = std::move(newState);
  parent.m_child->TriggerStateEnterActions();
  parent.EventChildChanged.Raise(parent.ChildState());
}

void GameStateManager::Exit(CoreState& state) {
  if (!IsActive(state)) return;
  if (state.m_child) Exit(*state.m_child);
  // m_exiting keeps the exit actions from running twice when they call Exit again. That inner call
  // then removes the state, and the outer one stops at the next test.
  if (!std::exchange(state.m_exiting, true)) state.TriggerStateExitActions();
  if (!IsActive(state)) return;  // its exit actions have led here once more

  CoreState* parent = std::exchange(state.m_parent, nullptr);
  // The state is kept rather than deleted, since its own code may still be on the call stack. Its
  // place is empty before subscribers hear of it.
  m_exited.push_back(std::move(parent ? parent->m_child : m_root));
  if (parent) parent->EventChildChanged.Raise(nullptr);
}

}  // namespace Kalvon::SDK
