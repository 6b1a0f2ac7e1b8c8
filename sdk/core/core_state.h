#pragma once
// A situation of the app, such as the menu or a match. The active ones form a chain from the root to the deepest, and
// each holds the commands that can be given in it. A state is entered once; when it has exited, its subscriptions and
// coroutines have ended, and the object lasts until whatever made it exit has finished.

#include <typeinfo>

#include "platform/base/event.h"
#include "sdk/core/command.h"
#include "sdk/core/instruction_text.h"

namespace Kalvon::SDK {

class GameStateManager;

class CoreState : public base::Lifetime {
 public:
  explicit CoreState(Core& core);
  CoreState(const CoreState&) = delete;
  virtual ~CoreState();

  Core& GetCore() const { return m_core; }
  SDK::GameStateManager& GameStateManager() const;
  std::string FullName() const;  // of its class
  std::string Name() const;      // without the namespace

  // The chain.
  CoreState* ParentState() const { return m_parent; }
  CoreState* ChildState() const { return m_child.get(); }
  void InitNewChildState(std::unique_ptr<CoreState> childState);
  void ChangeStateKeepParent(std::unique_ptr<CoreState> newState);  // in place of this one
  void Exit();
  void Back();  // exits, unless it is the root

  // In place of the nearest T above this state; the second one also looks at this state itself.
  template <class T>
  void ChangeStateKeepParent(std::unique_ptr<CoreState> newState) {
    Replace(m_parent ? m_parent->Nearest<T>() : nullptr, typeid(T), std::move(newState));
  }
  template <class T>
  void ChangeStateReplace(std::unique_ptr<CoreState> newState) {
    Replace(Nearest<T>(), typeid(T), std::move(newState));
  }
  template <class T>
  T* Nearest() {  // this state or one above it
    if (T* self = dynamic_cast<T*>(this)) return self;
    return m_parent ? m_parent->Nearest<T>() : nullptr;
  }

  // Commands. Each call puts its own before those that the state has, and of two with one word the later one answers:
  // so a base class keeps its words, and the built-in commands keep theirs in every state.
  void AddCommands(CommandTable table);
  void AddCommands(std::string_view names);  // of the catalogue, by their main names with blanks between them
  const std::vector<std::unique_ptr<CommandDef>>& Commands() const { return m_commands; }
  CommandDef* FindCommand(std::string_view word) const;  // in lower case

  template <class T>
  T& Command() const {  // one that the state does not hold is an exception
    return static_cast<T&>(CommandOfClass(typeid(T)));
  }

  // False when the instruction is not for this state. A text without a word, and a command that fails, are exceptions.
  base::Task<bool> ProcessInput(const std::string& input, EInstructionSource source);
  virtual bool AllowInstructionsUp() const { return true; }  // then the parent is asked

  std::function<bool()> CanProcessInstructions = [] { return true; };  // else they are dropped
  std::function<bool()> CanGoBack = [] { return true; };

  // For its view.
  base::Event<> EventOnEnterState;
  base::Event<> EventOnExitState;
  base::Event<float> EventTick;
  base::Event<CoreState*> EventChildChanged;  // null when it has gone

 protected:
  virtual void OnEnterState() {}
  virtual void OnExitState() {}
  virtual void OnTick(float /*deltaTime*/) {}

 private:
  friend class SDK::GameStateManager;

  void TriggerStateEnterActions();
  void TriggerStateExitActions();
  void Replace(CoreState* state, const std::type_info& type, std::unique_ptr<CoreState> newState);
  CommandDef& CommandOfClass(const std::type_info& type) const;

  Core& m_core;
  bool m_exiting = false;
  CoreState* m_parent = nullptr;
  std::unique_ptr<CoreState> m_child;
  std::vector<std::unique_ptr<CommandDef>> m_commands;
};

std::string FullNameOf(const std::type_info& type);

}  // namespace Kalvon::SDK
