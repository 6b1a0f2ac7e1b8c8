#pragma once
// What a player can tell the match: his input of every tick, and now and then a command.

#include <cstdint>

#include "platform/simulation/input.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct SelectPlayType {
  bool button;
  PlayType playType;
  using Fields = FieldList<&SelectPlayType::button, &SelectPlayType::playType>;
};

// The empty input is all zero. The play type comes from a peer and may hold any number: see SelectedPlayType.
struct Input {
  bool forceUserTeamWin, forceOpponentTeamWin;
  SelectPlayType selectPlayType;
  using Fields = FieldList<&Input::forceUserTeamWin, &Input::forceOpponentTeamWin, &Input::selectPlayType>;
};

// None for a number that is no play type.
constexpr PlayType SelectedPlayType(const Input& input) {
  PlayType selected = input.selectPlayType.playType;
  return selected >= PlayType::None && selected <= PlayType::Kick ? selected : PlayType::None;
}

struct SelectCardCommand {
  std::uint8_t selectedCardIndex;
  using Fields = FieldList<&SelectCardCommand::selectedCardIndex>;
};

struct PlayCardCommand {
  std::uint8_t playedCardIndex;
  FPVector2 playCardPosition;
  using Fields = FieldList<&PlayCardCommand::playedCardIndex, &PlayCardCommand::playCardPosition>;
};

struct EmojiCommand {
  std::int32_t emojiIndex;
  using Fields = FieldList<&EmojiCommand::emojiIndex>;
};

struct DummyBtnCommand {
  std::uint8_t id;
  using Fields = FieldList<&DummyBtnCommand::id>;
};

// A command's place in the list travels with it: new ones go to the end.
using Command = CommandList<SelectCardCommand, PlayCardCommand, EmojiCommand, DummyBtnCommand>;

}  // namespace Kalvon::ZarnVorda
