/*
 * Turns a text instruction into the run of one of a state's commands, and keeps the list that
 * these come from. ProcessInput hands the text to DispatchInstruction, which splits it, finds the
 * command by its first word, checks source and arguments, and awaits the run. Changes to the chain
 * of states are passed on to the GameStateManager. Commands are searched from the back of the
 * list, so the order of the AddCommands calls decides which of two with the same word answers.
 */
#include "sdk/core/core_state.h"

#include <cxxabi.h>

#include "platform/base/logger.h"
#include "platform/base/text.h"
#include "sdk/commands/catalogue.h"
#include "sdk/core/built_in_commands.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;

// No member of the state, whose coroutines end when it exits: an instruction may outlast the state that it came to.
base::Task<bool> DispatchInstruction(CoreState* state, std::string input, EInstructionSource source) {
  if (input.empty()) {
    Logger::LogError("Null input command");
    co_return true;
  }
  Logger::Log("[INPUT] {}", MaskInstruction(input));
  std::optional<std::vector<std::string>> words = ParseText(input);
  if (!words || words->empty()) throw std::invalid_argument("The instruction has an open quote or no word");

  std::string word = base::ToLower(words->front());
  CommandDef* command = state->FindCommand(word);
  if (!command) {
    Logger::LogError("Unknown command '{}' in state {}", MaskInstruction(word), state->Name());
    co_return false;
  }
  if (source == EInstructionSource::External && command->Info().allowExternal == AllowExternal::No) {
    Logger::LogError("Command '{}' is not allowed from outside the app", word);
    // True, although nothing ran: the refusal is final, and the instruction does not count as one
    // for another state.
    co_return true;
  }
  Arguments args(std::move(*words), *state);
  // Unfit arguments count as "not for this state", unlike an exception from the command itself.
  if (!command->CheckArgs(args)) co_return false;
  // Nothing after this await touches the state or the command, since the run may have made the
  // state exit.
  co_await command->Run(std::move(args));
  co_return true;
}

}  // namespace

std::string FullNameOf(const std::type_info& type) {
  // __cxa_demangle allocates with malloc, hence std::free. It gives null when it fails, and the
  // raw name is used instead.
  std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                   std::free);
  return name ? name.get() : type.name();
}

CoreState::CoreState(Core& core) : m_core(core) { AddCommands(BuiltInCommands()); }
// For a state that goes without having exited; otherwise TriggerStateExitActions has ended the
// lifetime before.
CoreState::~CoreState() { EndLifetime(); }

GameStateManager& CoreState::GameStateManager() const { return *m_core.GameStateManager(); }
std::string CoreState::FullName() const { return FullNameOf(typeid(*this)); }

std::string CoreState::Name() const {
  std::string name = FullName();
  // "Kalvon::SDK::CoreState" has its last colon at 12, so the name starts at 13. Without a colon,
  // npos + 1 wraps to 0 and the whole name stays.
  return name.substr(name.rfind(':') + 1);
}

void CoreState::InitNewChildState(std::unique_ptr<CoreState> childState) {
  GameStateManager().InitAsChildState(*this, std::move(childState));
}

void CoreState::ChangeStateKeepParent(std::unique_ptr<CoreState> newState) {
  GameStateManager().ChangeStateKeepParent(*this, std::move(newState));
}

void CoreState::Replace(CoreState* state, const std::type_info& type, std::unique_ptr<CoreState> newState) {
  // Null means that Nearest found no such state. The chain stays as it is, and the new state is
  // destroyed on return.
  if (!state) return Logger::LogError("Couldn't find in the hierarchy a state of type {}", FullNameOf(type));
  state->ChangeStateKeepParent(std::move(newState));
}

void CoreState::Exit() { GameStateManager().Exit(*this); }

void CoreState::Back() {
  if (!m_parent) return Logger::Log("Can't go back if there is no parent state");
  Exit();
}

void CoreState::AddCommands(CommandTable table) {
  auto place = m_commands.begin();
  // insert invalidates the iterators, so the place is taken from its result. With A and B held,
  // adding C and D gives C, D, A, B.
  for (const CommandInfo& info : table) place = m_commands.insert(place, CommandDef::Create(info, m_core)) + 1;
}

void CoreState::AddCommands(std::string_view names) {
  auto place = m_commands.begin();
  for (std::string_view name : base::Split(names, ' ')) {
    const CommandInfo* info = FindInCatalogue(name);
    if (!info) throw std::logic_error(fmt::format("There is no command {}", name));
    place = m_commands.insert(place, CommandDef::Create(*info, m_core)) + 1;
  }
}

CommandDef* CoreState::FindCommand(std::string_view word) const {
  auto answers = [&](std::string_view own) { return base::ToLower(own) == word; };
  // From the back: in C, D, A, B the order is B, A, D, C, so the commands added first win.
  for (auto command = m_commands.rbegin(); command != m_commands.rend(); ++command) {
    if (std::ranges::any_of((*command)->Info().Words(), answers)) return command->get();
  }
  return nullptr;
}

CommandDef& CoreState::CommandOfClass(const std::type_info& type) const {
  for (auto command = m_commands.rbegin(); command != m_commands.rend(); ++command) {
    CommandDef& held = **command;
    // The exact class, not a derived one, which makes the static_cast in Command<T>() valid.
    if (typeid(held) == type) return held;
  }
  throw std::logic_error(Name() + " has no command of the class " + FullNameOf(type));
}

base::Task<bool> CoreState::ProcessInput(const std::string& input, EInstructionSource source) {
  return DispatchInstruction(this, input, source);
}

void CoreState::TriggerStateEnterActions() {
  Logger::Log("CoreState: OnEnter:{}", FullName());
  OnEnterState();
  EventOnEnterState.Raise();
}

void CoreState::TriggerStateExitActions() {
  Logger::Log("CoreState OnExit:{}", FullName());
  OnExitState();
  EventOnExitState.Raise();
  // Last, so that OnExitState and the listeners still find the state's subscriptions and
  // coroutines alive.
  EndLifetime();
}

}  // namespace Kalvon::SDK
