#pragma once
// A text command is one row of a table: its words, its help, how many arguments it needs and allows beyond, what it
// does.
//
//   {"showstats", "Show stats", "showstats <gameName>", 0, 1, ShowStats},      // void ShowStats(Core&, Arguments)
//
// A command that screens call or listen to is also a class, with a typed Execute and its events; its row only turns the
// words into that call, and the state that holds it hands it out: menu.Command<CommandSetDeck>().Execute(2).
//
//   {"setdeck", "Changes the active deck", "setdeck <DeckIndex>", 1, 0,
//    [](CommandSetDeck& command, Arguments args) { return command.Execute(args.Int(1)); }},
//
// The next instruction waits for a task that it returns. A state offers what it lists; the menu: MenuCommandNames.

#include <span>
#include <string_view>

#include "platform/base/task.h"
#include "sdk/core/arguments.h"

namespace Kalvon::SDK {

class Core;
struct CommandInfo;

// A command in a state. Its coroutines end with it, which is never while its instruction runs.
class CommandDef : public base::Lifetime {
 public:
  virtual ~CommandDef() = default;
  static std::unique_ptr<CommandDef> Create(const CommandInfo& info, Core& core);

  const CommandInfo& Info() const { return *m_info; }
  Core& GetCore() const { return *m_core; }  // not yet in the constructor

  bool CheckArgs(const Arguments& args) const;  // their count; false with an error and the detailed help
  base::Task<> Run(Arguments args);             // BadArguments ends it
  void ShowQuickHelp() const;
  void ShowDetailedHelp() const;

 private:
  const CommandInfo* m_info = nullptr;
  Core* m_core = nullptr;
};

// A function, or a lambda without captures, of (Core&) or (a command class&), and of Arguments if it reads any.
class CommandAction {
 public:
  template <class Function>
  CommandAction(Function function) {
    Take(+function);
  }

 private:
  friend class CommandDef;

  template <class Result, class Subject, class... Args>
  void Take(Result (*function)(Subject&, Args...)) {
    constexpr bool isPlain = std::same_as<Subject, Core>;
    m_create = []() -> std::unique_ptr<CommandDef> {
      return std::make_unique<std::conditional_t<isPlain, CommandDef, Subject>>();
    };
    m_run = [function](CommandDef& command, [[maybe_unused]] Arguments& args) -> std::optional<base::Task<>> {
      auto call = [&] {
        if constexpr (isPlain) {
          return function(command.GetCore(), Args(args)...);
        } else {
          return function(static_cast<Subject&>(command), Args(args)...);
        }
      };
      if constexpr (requires(Result task) { task.Done(); }) {
        return base::WithoutResult(call());
      } else {
        call();
        return std::nullopt;
      }
    };
  }

  std::unique_ptr<CommandDef> (*m_create)();
  std::function<std::optional<base::Task<>>(CommandDef&, Arguments&)> m_run;
};

enum class AllowExternal { No, Yes };  // whether a link or a notification may run it

struct CommandInfo {
  std::string_view cmd;  // its words with blanks between them, the main name first; they match in any case
  std::string_view description;
  std::string_view sampleUsage;
  int minArgsCount;
  int optArgsCount;
  CommandAction action;
  AllowExternal allowExternal = AllowExternal::No;

  std::string_view Name() const { return cmd.substr(0, cmd.find(' ')); }
  std::vector<std::string_view> Words() const;
};

using CommandTable = std::span<const CommandInfo>;

}  // namespace Kalvon::SDK
