/*
 * Gives bots their identity, deck and level, and makes the moves of the random one. A bot is built
 * from a BotData and answers as a user of the match from it, or from the signed-in player in
 * online bot mode. Tick drives the random bot: a countdown runs out, and the bot either picks a
 * card or drops the one it holds. Both moves go to the match controller under UserId().
 */
#include "sdk/match/match_bot.h"

#include "platform/base/chance.h"
#include "platform/base/random_id.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/bots.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/online_bot.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// The data is kept by reference and must outlive the bot.
BaseMatchBot::BaseMatchBot(Core& core, const BotData& data)
    : m_core(core), m_data(data), m_userId(data.id + "_" + base::NewRandomId()) {}

std::string BaseMatchBot::UserId() const {
  return m_core.OnlineBotController().IsEnabled() ? m_core.User()->UserID() : m_userId;
}

std::string BaseMatchBot::UserName() const {
  return m_core.OnlineBotController().IsEnabled() ? m_core.User()->Alias() : m_data.name;
}

// No deck in the data gives nullopt, while a deck whose cards are all unknown gives an empty list.
std::optional<BaseMatchUserController::Cards> BaseMatchBot::DeckCards() const {
  if (!m_data.botDeck) return std::nullopt;
  Cards cards = m_data.botDeck->GetCardTemplates(*m_core.CardDef());
  std::erase(cards, nullptr);
  return cards;
}

std::int32_t BaseMatchBot::ExperienceLevel() const { return m_data.experienceLevel; }

// ---- The random bot

const BotData& RandomBot::GetDefaultBotData() {
  // Lives until the program ends, so the reference that a bot keeps stays valid.
  static const BotData data(Value::Map({{"id", "DefaultBot"},
                                        {"name", "Default Random Bot"},
                                        {"botClass", "RandomBot"},
                                        {"botDeck", ""},
                                        {"skillRating", 0},
                                        {"experienceLevel", 0}}));
  return data;
}

RandomBot::RandomBot(Core& core, const BotData& data)
    : BaseMatchBot(core, data), m_match(core.MatchController()), m_random(base::Chance{}()) {}

void RandomBot::Tick(float deltaTime) {
  m_timeToNextMove -= deltaTime;
  if (m_timeToNextMove > 0) return;
  // Starts afresh without carrying over the excess, so a long frame makes one move, not several.
  m_timeToNextMove = MoveWaitTime;
  // A negative index means that no card is selected.
  if (TeamMember()->SelectedCardIdx() < 0) {
    SelectRandomCard();
  } else {
    PlayCardAtRandomPos();
  }
}

void RandomBot::SelectRandomCard() {
  // Both ends are inclusive: a hand of 4 gives 0 to 3. The max keeps the range valid for a hand of
  // 0.
  std::uniform_int_distribution<std::int32_t> slot(0, std::max(m_match->Setup()->handLength - 1, 0));
  m_match->SelectCard(UserId(), slot(m_random));
}

// A drop that is refused leaves the card selected, and the next move tries another place.
void RandomBot::PlayCardAtRandomPos() {
  const PlayFieldSetup& field = m_match->Setup()->playFieldSetup;
  std::uniform_real_distribution<double> share(-0.5, 0.5);
  // Positions count from the centre, so 10 columns give an x from -5 to 5.
  WorldPosition position{static_cast<float>(share(m_random) * field.columns),
                         static_cast<float>(share(m_random) * field.rows)};
  m_match->PlaySelectedCard(UserId(), position, TeamMember()->SelectedCardIdx());
}

}  // namespace Kalvon::SDK
