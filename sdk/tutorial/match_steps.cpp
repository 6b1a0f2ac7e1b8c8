/*
 * Tutorial steps that start a match, wait for a card and command the bots, with a bot that stands
 * still until told otherwise. A BotCommandStep carrying "enable" is what sets a DisabledAtStartBot
 * going.
 */
#include "sdk/tutorial/match_steps.h"

#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void StartMatchStep::Execute() {
  MenuState* menu = GetCore().GameStateManager()->GetState<MenuState>();
  CommandDef* playMatch = menu ? menu->FindCommand("playmatch") : nullptr;
  if (!playMatch) throw std::runtime_error("A match can be started from the main menu only");
  // Not awaited: Update completes the step once the match is being played.
  base::Detach(playMatch->Run(Arguments({"playmatch", m_matchType}, *menu)));
}

void StartMatchStep::Update() {
  const MatchController* match = GetCore().MatchController();
  if (match && match->State() == MatchController::EState::Playing) Complete();
}

void WaitPlayCard::Execute() {
  // Reset so that a repeated step listens again; the Update that follows catches a match already
  // there.
  m_listening = false;
  Update();
}

// Entered before there is a match, the step waits for one.
void WaitPlayCard::Update() {
  MatchController* match = GetCore().MatchController();
  if (m_listening || !match) return;
  m_listening = true;
  // The awaited card is fixed when listening begins, so an index means the hand of that moment,
  // however it changes later. A blank name accepts any card of the player's own.
  match->OnCardPlayedEvent.Add(
      *this, [this, awaited = AwaitedCard(*match)](MatchTeamMember& member, const CardTemplate& card) {
        if (member.UserId() != GetCore().User()->UserID()) return;
        if (base::IsBlank(awaited) || base::EqualsIgnoringCase(awaited, card.CardName())) Complete();
      });
}

// Text that is no number is taken as the card's name. A number counts from 0: in a hand of four, 2
// is the third card, while 4 is logged and gives a blank name.
std::string WaitPlayCard::AwaitedCard(const MatchController& match) const {
  std::optional<std::int32_t> index = base::IntOf(m_address);
  if (!index) return m_address;

  const MatchTeamMember* player = match.GetTeamMember(GetCore().User()->UserID());
  if (!player || player->CardsInHand().empty()) {
    Logger::LogError("Matchcontroller hand cards are not initialized");
    return {};
  }
  const MatchTeamMember::Cards& hand = player->CardsInHand();
  if (*index < 0 || *index >= std::ssize(hand)) {
    Logger::LogError("Index {} out of range, hand has {} cards", *index, hand.size());
    return {};
  }
  return hand[*index] ? hand[*index]->CardName() : std::string();
}

void BotCommandStep::Execute() {
  const MatchController* match = GetCore().MatchController();
  if (!match || match->Teams().empty()) {
    Logger::LogError("Teams not initialized");
    return;
  }
  for (const auto& team : match->Teams()) {
    for (const auto& member : team->Members()) {
      // The cast gives null for controllers that are not bots, which are passed over.
      if (auto* bot = dynamic_cast<BaseMatchBot*>(&member->Controller())) bot->Command(m_command);
    }
  }
  Complete();
}

// RandomBot gets no ticks until Command has received "enable", in any case of letters.
void DisabledAtStartBot::Tick(float deltaTime) {
  if (m_enabled) RandomBot::Tick(deltaTime);
}

void DisabledAtStartBot::Command(std::string_view command) {
  if (base::EqualsIgnoringCase(command, "enable")) {
    m_enabled = true;
  } else {
    Logger::LogError("Coommand couldn't be executed: {}", command);
  }
}

}  // namespace Kalvon::SDK
