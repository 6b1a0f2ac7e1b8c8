/*
 * Turns what a user sent for a tick into changes of the match. Buttons are read from the input and
 * lead to the forced ending or to a play choice, while a command is a variant whose type picks the
 * Execute overload. Play choices and card commands are checked against the state of the frame
 * before they take effect, and raised events report the outcome.
 */
#include "sim/rules/player_input.h"

#include <fmt/format.h>

#include "platform/simulation/log.h"
#include "sim/rules/match_type.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "sim/units/card_asset.h"

namespace Kalvon::ZarnVorda {
namespace {

// A developer's way to the result screen. It is up to each player's own switch, and does nothing against other people.
void ForceEnd(Frame& f, const User& user, EntityRefOf<Team> winner) {
  const MatchTypeData& matchType = *f.Globals().matchTypeData;
  if (matchType.online) return;
  std::optional<RuntimePlayer> player = RuntimePlayer::FromByteArray(f.PlayerData(user.Index()));
  // The switch comes from the data of the user who pressed, even when the other team is to win.
  // Without readable player data nothing happens.
  if (!player || !player->debug.enableForceWinLose) return;
  f.Get(winner)->score += matchType.pointsForForceWin;
  f.GetMatchState()->matchState = MatchState::Finish;
  f.GetMatchState()->time = 0;
}

// Bots press the button in every tick, so an unchanged choice is none.
void SelectPlay(Frame& f, const User& user, PlayType playType) {
  ZarnGameData& data = f.GetGameData();
  Coach& coach = *data.GetCoach(f, user.team);
  if (!data.IsOffenseTeam(&user) || data.IsLive() || playType == coach.forcedPlay) return;
  // A clock at 0 and a pending half time both count as time being up. That rules out only the
  // kick; other plays can still be chosen.
  const bool timeIsUp = f.GetTimer()->value <= 0 || data.currentState.halfTimePending;
  if (playType == PlayType::Kick && timeIsUp) return;  // the half would wait for it
  coach.OnUserSelectPlayType(f, playType);
  f.Raise<EventHighlightSetPlayButton>(TeamNumber(user.team), playType);
  f.Signal(&MatchSystem::OnPlayTypeSelected, user.team, playType);
}

// ---- Commands

void Execute(Frame&, User&, std::monostate) {}

void Execute(Frame& f, User& user, const SelectCardCommand& command) {
  CardsHand* hand = f.Get(user.cardsHand);
  if (!hand) return;
  bool isCard = hand->GetCardAtIndex(command.selectedCardIndex) != nullptr;
  // An index without a card clears the selection instead of keeping the old one.
  hand->selectedCardIndex = isCard ? command.selectedCardIndex : CardsHand::NoSelection;
}

void Execute(Frame& f, User& user, const PlayCardCommand& command) {
  CardsHand* hand = f.Get(user.cardsHand);
  // The card is found by the index in the command, not by the hand's current selection.
  const CardData* card = hand ? hand->GetCardAtIndex(command.playedCardIndex) : nullptr;
  if (!card) {
    SimulationLog().Info(fmt::format("Player {} can't play a card before selecting", user.Index()));
    return;
  }
  if (!card->CanQueue(f, user)) {
    // A refused card is still reported, with Invalid as its type, but nothing is queued.
    f.Raise<EventPlayCard>(command.playedCardIndex, TeamNumber(user.team), user.teamMemberIdx, PlayCardType::Invalid,
                           RefToAsset(card));
    return;
  }
  // The client sends a point inside the area; a changed one does not get around it.
  FPVector2 position = f.Get(user.deploymentArea)->GetClosestDeployPosition(f, command.playCardPosition);
  card->QueuePlayAction(f, user.team, user, position, command.playedCardIndex, true);
}

void Execute(Frame& f, User& user, const EmojiCommand& command) {
  f.Raise<EventEmojiTriggered>(TeamNumber(user.team), user.teamMemberIdx, command.emojiIndex);
}

void Execute(Frame& f, User& user, const DummyBtnCommand& command) {
  SimulationLog().Info(fmt::format("Dummy btn detected for: {} user: {}", user.team.index, user.teamMemberIdx));
  f.Raise<EventDummyBtn>(command.id);
}

}  // namespace

void ProcessPlayerInput(Frame& f, User& user) {
  const Input& input = f.PlayerInput(user.Index());
  if (input.forceUserTeamWin) ForceEnd(f, user, user.team);
  if (input.forceOpponentTeamWin) ForceEnd(f, user, f.GetGameData().GetOpponentTeam(user.team));
  if (input.selectPlayType.button) SelectPlay(f, user, SelectedPlayType(input));
}

void ExecutePlayerCommand(Frame& f, User& user) {
  const Command* command = f.PlayerCommand(user.Index());
  // The lambda is compiled for each alternative of Command, so a new command type needs its own
  // Execute overload. An empty command ends in the monostate one.
  if (command) std::visit([&](const auto& which) { Execute(f, user, which); }, *command);
}

}  // namespace Kalvon::ZarnVorda
