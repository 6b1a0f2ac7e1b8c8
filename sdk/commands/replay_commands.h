#pragma once
// Past matches, and the ways to play a recording: the last one, a downloaded one, or a file. A result that is true
// means that it has started.

#include "platform/base/event.h"
#include "sdk/backend/request_types.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

class MatchSnapshot;

class CommandRequestMatches : public CommandDef {
 public:
  void Execute(std::optional<PaginateRequest> page = {});  // the user's UpdatedMatchesListEvent tells the answer
};

class CommandRequestReplay : public CommandDef {
 public:
  base::Task<bool> Execute(std::string matchId, bool play);  // without `play` true is the download

  base::Event<const std::string&> OnRequest;
  base::Event<bool, const std::optional<std::string>&, const std::string&> OnResponse;  // result, bytes, match id
};

class CommandPlayDownloadedReplay : public CommandDef {
 public:
  bool Execute();

  base::Event<> OnRequest;
  base::Event<bool> OnResponse;
};

class CommandPlayReplay : public CommandDef {
 public:
  bool Execute();

  base::Event<> OnPlayCurrentReplayRequest;
  base::Event<bool> OnPlayCurrentReplayResult;
};

// Here and for snapshots, a relative path is looked for in the player's folder, then in the data folder.
class CommandLoadReplay : public CommandDef {
 public:
  bool Execute(std::string file);

  base::Event<const std::string&> OnLoadReplayRequest;
  base::Event<bool> OnLoadReplayResult;
};

class CommandLoadSnapshot : public CommandDef {
 public:
  bool Execute(std::shared_ptr<MatchSnapshot> snapshot);

  base::Event<bool> OnLoadSnapshotResult;
};

}  // namespace Kalvon::SDK
