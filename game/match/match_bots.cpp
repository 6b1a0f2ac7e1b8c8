/*
 * Gives a bot member of the current match a mind and lets the simulation's callbacks drive it. The
 * frame-bound Tick only waits until the match is hosted and then wakes the bot once; from there
 * OnSimulateFinished moves the mind and OnGameDestroyed ends the subscriptions. Derived classes
 * choose the mind in CreateMind. The tutorial's bot also plays single cards on request, through
 * the match's SelectCard and PlaySelectedCard.
 */
#include "game/match/match_bots.h"

#include "game/match/kalvon_game_match.h"
#include "platform/base/chance.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/core/core.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sim/host/basic_bot.h"
#include "sim/host/bot_emojis.h"
#include "sim/host/card_template.h"
#include "sim/rules/match_log.h"

namespace Kalvon::ZarnVorda {
namespace {

// Called from the initializer list, so that m_match can be a reference. Without a current match
// the constructor fails here, before there is a bot.
KalvonGameMatch& MatchOfNewBot() {
  KalvonGameMatch* match = KalvonGameMatch::Current();
  if (!match) throw std::logic_error("A bot needs a match");
  return *match;
}

// Starts from false, so a row that lacks the key counts as switched off.
bool IsSwitchedOn(const base::Value& row, std::string_view key) {
  bool on = false;
  base::TryGetBool(row, key, on, base::EOnNotFound::Nothing);
  return on;
}

}  // namespace

ZarnMatchBot::ZarnMatchBot(SDK::Core& core, const SDK::BotData& data)
    : BaseMatchBot(core, data), m_match(MatchOfNewBot()) {}

// The callbacks capture this and use m_mind and m_emojis, so they have to end before those members
// are destroyed.
ZarnMatchBot::~ZarnMatchBot() { EndLifetime(); }

void ZarnMatchBot::Tick(float) {
  // m_mind is also the mark that the bot is awake. It stays set when the game is destroyed, so the
  // bot neither subscribes twice nor wakes up again.
  if (!m_mind && m_match.Hosted()) WakeUp(*m_match.Hosted());
}

void ZarnMatchBot::WakeUp(HostedMatch& match) {
  const std::int32_t player = m_match.GetPlayerIndexFromUserId(UserId());
  base::Chance seeds;
  m_mind = CreateMind(match, player, seeds());
  // The bot's own data and the setup of the match must both allow emojis; otherwise m_emojis stays
  // null.
  if (IsSwitchedOn(Data().sourceData, "sendEmojis") && IsSwitchedOn(m_match.Setup()->sourceData, "botSendEmojis")) {
    m_emojis = std::make_unique<BotEmojis>(match, player, Data().sourceData, seeds());
  }
  // An online match that catches up runs many ticks in which nothing is sent. Moves made in them would pile up.
  match.Callbacks().OnSimulateFinished.Add(*this, [this, &match, player](simulation::Game& game, FrameBase&) {
    if (!game.HasSendings(player)) m_mind->Tick(match.TickLength());
  });
  match.Callbacks().OnGameDestroyed.Add(*this, [this](simulation::Game&) {
    m_emojis.reset();
    EndLifetime();
  });
}

std::unique_ptr<ZarnBot> BasicMatchBot::CreateMind(HostedMatch& match, std::int32_t player, std::uint32_t seed) {
  return std::make_unique<BasicBot>(match, player, Data(), seed);
}

// ---- The tutorial's bot

FTUEBot::FTUEBot(SDK::Core& core, const SDK::BotData& data) : ZarnMatchBot(core, data) {
  core.TutorialManager()->RegisterHandler<IFTUEBot>(*this);
}

std::unique_ptr<ZarnBot> FTUEBot::CreateMind(HostedMatch& match, std::int32_t player, std::uint32_t seed) {
  return std::make_unique<NormalBot>(match, player, Data(), seed);
}

void FTUEBot::TryPlayCard(ZarnPosition role, FPVector2 position) {
  auto hasRole = [role](const ZarnCardTemplate& card) {
    // A card without unit attributes has no role, so it can't match whichever role is asked for.
    return card.GetUnitAttributes() && card.GetUnitAttributes()->Role() == role;
  };
  PlayFirst(hasRole, base::NameOf(role), position);
}

void FTUEBot::TryPlayCard(std::string_view id, FPVector2 position) {
  PlayFirst([id](const ZarnCardTemplate& card) { return card.CardName() == id; }, id, position);
}

// It does not wait for the simulation to confirm the selection.
void FTUEBot::PlayFirst(const std::function<bool(const ZarnCardTemplate&)>& isWanted, std::string_view name,
                        FPVector2 position) {
  Frame* f = m_match.CurrentFrame();
  SDK::MatchTeamMember& member = *TeamMember();
  const Cards& hand = member.CardsInHand();
  const auto card = std::ranges::find_if(hand, [&](const SDK::CardTemplate* held) {
    // An entry of the hand may be null, so that is tested before the card is read. At 3.9 mana a
    // card that costs 4 is passed over and one that costs 3 is taken.
    return held && static_cast<float>(held->ManaCost()) <= member.Mana() && isWanted(*ZarnCardTemplate::Of(held));
  });
  if (!f || card == hand.end()) return;

  const auto slot = static_cast<std::int32_t>(card - hand.begin());
  member.UpdateSelectedCard(slot);
  m_match.SelectCard(UserId(), slot);
  // The slot is named again here, so the play does not depend on the selection having arrived.
  m_match.PlaySelectedCard(UserId(), {simulation::ToFloat(position.x), simulation::ToFloat(position.y)}, slot);
  Helpers::Log(*f, fmt::format("[Bot] [FTUEBot:TryPlayCard] Play {}", name));
}

}  // namespace Kalvon::ZarnVorda
