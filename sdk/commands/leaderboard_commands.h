#pragma once
// The commands that drive the core's leaderboard client. None waits: pages arrive through its LoadedLeaderboard.

#include "platform/base/event.h"
#include "sdk/core/command.h"
#include "sdk/social/leaderboard_data.h"

namespace Kalvon::SDK {

class CommandRequestLeaderboard : public CommandDef {
 public:
  void Execute(std::string_view gameName, std::int32_t startPosition, std::int32_t maxResultsCount);
};

// The page around the signed-in player: of the chosen leaderboard, or of another.
class CommandRequestPlayerLeaderboardData : public CommandDef {
 public:
  void Execute();
  void Execute(std::string leaderboardName, std::int32_t requestQuantity);
};

class CommandShowLeaderboard : public CommandDef {
 public:
  void Execute();
  base::Event<const LeaderboardPage&, bool> OnGetLeaderboardResult;
};

}  // namespace Kalvon::SDK
