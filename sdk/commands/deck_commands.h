#pragma once
// What the deck builder does. The other commands of its table print cards and chests, and exist as text only.

#include "platform/base/event.h"
#include "sdk/core/command.h"

namespace Kalvon::SDK {

class CommandSetDeck : public CommandDef {
 public:
  void Execute(std::int32_t deckIndex);  // one of the player's, from 0
  base::Event<> ExecutedEvent;           // before the current deck changes
};

class CommandSetDeckSlot : public CommandDef {
 public:
  bool Execute(std::int32_t slot, const std::string& card);  // of the current deck, from 0
  base::Event<> CommandRequestedEvent;
  base::Event<bool> CommandExecutedEvent;
};

}  // namespace Kalvon::SDK
