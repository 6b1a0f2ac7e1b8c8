/*
 * Typed commands and direct calls from the program meet in the Execute methods here. A row of the
 * table ties words and help text to a function that reads the arguments, refuses bad ones and
 * passes typed values on. Execute then looks the match controller up afresh on each call and acts
 * for the signed-in user, so no command keeps a pointer to a match that may have ended.
 */
#include "sdk/match/play_commands.h"

#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Accepts 0 to 255; -1, 256 or a word goes to Fail. Fail must not return, since the line after it
// reads the optional and narrows it.
std::uint8_t ReadIndex(Arguments& args, std::string_view error) {
  std::optional<std::int32_t> index = args.TryInt(1);
  if (!index || !std::in_range<std::uint8_t>(*index)) args.Fail(error);
  return static_cast<std::uint8_t>(*index);
}

void RunSelectCard(CommandSelectCardInput& command, Arguments args) {
  std::uint8_t index = ReadIndex(args, "argument is not a card index");
  Logger::Log("Request SelectCard {}", index);
  command.Execute(index);
}

void RunDropCard(CommandDropCardInput& command, Arguments args) {
  // The three reads below run from left to right, so the first bad argument is the one reported,
  // with its own text.
  auto read = [&](int number) {
    if (!args.TryInt(number)) args.Fail(args.Text(number) + " - argument is not a valid position");
    return *args.TryInt(number);
  };
  std::int32_t x = read(1), y = read(2), handIdx = read(3);
  Logger::Log("Request DropCard {} {}", x, y);
  command.Execute({static_cast<float>(x), static_cast<float>(y)}, handIdx);
}

void RunReplaySpeed(CommandReplaySpeedInput& command, Arguments args) {
  std::optional<float> speed = args.TryFloat(1);
  // Written as a positive range so that NaN, for which both comparisons are false, is refused too.
  // 0 and 1000 pass, -1 and 1001 do not.
  if (!speed || !(*speed >= 0 && *speed <= CommandReplaySpeedInput::MaxSpeed)) {
    args.Fail(args.Text(1) + " - argument is not a valid speed factor");
  }
  command.Execute(*speed);
}

void RunSendEmoji(CommandSendEmojiInput& command, Arguments args) {
  std::uint8_t index = ReadIndex(args, "argument is not an emoji index");
  Logger::Log("Request SendEmoji {}", index);
  command.Execute(index);
}

}  // namespace

void CommandQuitMatch::Execute() {
  // The exit comes first, so listeners of the event run after ExitCurrentMatch has returned.
  GetCore().ExitCurrentMatch();
  MatchQuitEvent.Raise();
}

void CommandSelectCardInput::Execute(std::uint8_t cardIndex) {
  if (MatchController* match = GetCore().MatchController()) match->SelectCard(GetCore().User()->UserID(), cardIndex);
}

// False without a match, otherwise the controller's own answer. The typed command ignores it.
bool CommandDropCardInput::Execute(WorldPosition position, std::int32_t handIdx) {
  MatchController* match = GetCore().MatchController();
  return match && match->PlaySelectedCard(GetCore().User()->UserID(), position, handIdx);
}

// Online, whoever runs faster sets the pace for the other player too.
void CommandReplaySpeedInput::Execute(float speed) {
  MatchController* match = GetCore().MatchController();
  if (!match) return;
  if (match->Mode() == MatchMode::Online) return Logger::LogError("The speed of an online match cannot be changed");
  match->SetSimulationSpeed(speed);
}

void CommandSendEmojiInput::Execute(std::uint8_t emojiIndex) {
  if (MatchController* match = GetCore().MatchController()) match->SendEmoji(GetCore().User()->UserID(), emojiIndex);
}

CommandTable PlayCommands() {
  static const CommandInfo rows[] = {
      {"quit leave q exit", "Quits the current match", "", 0, 0, [](CommandQuitMatch& command) { command.Execute(); }},
      {"replayspeed rs", "Changes the speed of the current replay", "replayspeed <ReplaySpeedFactor>", 1, 0,
       RunReplaySpeed},
      {"selectcard s sc select", "Selects a card in the current hand", "selectcard <CardIndex>", 1, 0, RunSelectCard},
      {"dropcard d dc drop", "Drops the selected card at the given field position", "dropcard <PosX> <PosY> <HandIdx>",
       3, 0, RunDropCard},
      {"emoji e", "Sends an emoji", "emoji <EmojiIndex>", 1, 0, RunSendEmoji},
  };
  return rows;
}

// Relies on the order of the rows above: quit and replayspeed must stay the first two.
CommandTable WatchCommands() { return PlayCommands().first(2); }

}  // namespace Kalvon::SDK
