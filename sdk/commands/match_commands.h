#pragma once
// The ways into a match, and on from its result. The table's other commands are for developers, and exist as text only.

#include "platform/base/event.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

// These two answer true also when the core refuses: that shows in the log, and in the core's events that do not come.
class CommandPlayMatch : public CommandDef {
 public:
  bool Execute(std::string eventId);

  base::Event<const std::string&> OnRequestNewMatchRequest;
  base::Event<bool> OnRequestNewMatchResult;
};

class CommandPlayDefaultMatch : public CommandDef {
 public:
  bool Execute(std::string matchType);  // false for an empty one

  base::Event<const std::string&> Requested;
  base::Event<bool> MatchRequestedResult;
};

class CommandReJoinMatch : public CommandDef {
 public:
  bool Execute();
};

class CommandRequestRematch : public CommandDef {
 public:
  void Execute();

  base::Event<> RequestRematchEvent;  // also for one that has failed
};

class CommandExitCurrentMatch : public CommandDef {
 public:
  void Execute();

  base::Event<> ExitCurrentMatchEvent;
};

// Only once the rewards have come.
class CommandExitCurrentMatchAfterResults : public CommandDef {
 public:
  void Execute();

  base::Event<> ExitCurrentMatchEvent;
};

}  // namespace Kalvon::SDK
