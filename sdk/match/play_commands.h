#pragma once
// What the signed-in player does in a running match, as commands: typed, or called by the screens.
// Without a match they do nothing.

#include "platform/base/event.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

struct WorldPosition;

class CommandQuitMatch : public CommandDef {
 public:
  void Execute();

  base::Event<> MatchQuitEvent;
};

class CommandSelectCardInput : public CommandDef {
 public:
  void Execute(std::uint8_t cardIndex);
};

class CommandDropCardInput : public CommandDef {
 public:
  bool Execute(WorldPosition position, std::int32_t handIdx);
};

class CommandReplaySpeedInput : public CommandDef {
 public:
  static constexpr float MaxSpeed = 1000;  // one frame must not have to simulate without end

  void Execute(float speed);
};

class CommandSendEmojiInput : public CommandDef {
 public:
  void Execute(std::uint8_t emojiIndex);
};

CommandTable PlayCommands();
CommandTable WatchCommands();  // of these, what a replay needs

}  // namespace Kalvon::SDK
