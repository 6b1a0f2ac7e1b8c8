/*
 * Runs the part of a computer player that does not depend on its strategy: when it may act, and
 * how a card reaches the match. Tick passes a chain of gates and then hands over to the offense or
 * defense hook of the derived class. That hook acts through PlayCard, which raises the counts and
 * sets the delay that Tick checks the next time.
 */
#include "sim/host/bot.h"

#include "platform/simulation/float_conversion.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::EOnNotFound;

bool IsPresnap(const ZarnGameData& data) { return data.currentState.gamePhase == GamePhase::PreSnap; }

}  // namespace

BotSettings::BotSettings(const base::Value& bot) {
  std::int32_t milliseconds = 0;
  base::TryGetInt(bot, "dropInterval", milliseconds, EOnNotFound::LogError);
  // The data holds milliseconds, Tick counts in seconds: 1500 becomes 1.5.
  dropInterval = static_cast<float>(milliseconds) / 1000;
  base::TryGetInt(bot, "maxUnitCount", maxUnitCount, EOnNotFound::LogError);
  base::TryGetInt(bot, "maxCardsPerDownPreSnap", maxCardsPerDownPreSnap, EOnNotFound::LogError);
  base::TryGetInt(bot, "maxCardsPerDownPostSnap", maxCardsPerDownPostSnap, EOnNotFound::LogError);
  base::TryGetBool(bot, "canPlayOffenseCardOnKickoff", canPlayOffenseCardOnKickoff, EOnNotFound::Nothing, true);
  base::TryGetBool(bot, "canPlayDefenseCardOnKickoff", canPlayDefenseCardOnKickoff, EOnNotFound::Nothing, true);
}

ZarnBot::ZarnBot(HostedMatch& match, std::int32_t player, const SDK::BotData& bot, std::uint32_t seed)
    : m_match(match), m_player(player), m_settings(bot.sourceData), m_random(seed) {}

void ZarnBot::Tick(float deltaTime) {
  Frame* f = m_match.CurrentFrame();
  const ZarnGameData* data = f ? f->GetGameDataInstance() : nullptr;
  if (!data || f->IsMatchPaused() || !data->CanPlayCards()) return;
  // Both counts start again here, which makes the limits hold for one down. The delay is kept and
  // runs on in the next down.
  if (data->currentState.gamePhase == GamePhase::DeadBall || data->OnFieldGoal()) {
    m_cardsPlayedPreSnap = m_cardsPlayedPostSnap = 0;
    return;
  }

  const bool offense = data->IsOffenseTeam(&GetUser(*f));
  // Comes before the delay as well as the limits, so a call need not wait for dropInterval.
  if (offense && CallsPlay(*f)) return;

  const std::int32_t limit = IsPresnap(*data) ? m_settings.maxCardsPerDownPreSnap : m_settings.maxCardsPerDownPostSnap;
  const std::int32_t played = IsPresnap(*data) ? m_cardsPlayedPreSnap : m_cardsPlayedPostSnap;
  // With a limit of 2, a third card stops here. The delay stands still meanwhile, because its
  // countdown comes later.
  if (limit >= 0 && played >= limit) return;
  // The tick that uses up the delay still returns; the bot acts in the next one at the earliest.
  if (m_currentDelay > 0) {
    m_currentDelay -= deltaTime;
    return;
  }

  const int units = data->teamsData[offense ? 0 : 1].GetUnitsCount();
  if (units >= f->GetDebugConfig()->fields.maxUnitsPerTeam) return;
  if (m_settings.maxUnitCount >= 0 && units >= m_settings.maxUnitCount) return;
  if (offense) {
    OnUpdateOffense(*f);
  } else {
    OnUpdateDefense(*f);
  }
}

void ZarnBot::PlayCard(Frame& f, std::optional<std::uint8_t> handIndex, FPVector2 position) {
  if (!handIndex) return;
  m_match.SelectCard(m_player, *handIndex);
  const CardsHand* hand = f.Get(GetUser(f).cardsHand);
  // Leaving here changes neither count nor delay, so waiting for the confirmation costs the bot
  // nothing.
  if (!hand || !hand->IsValidSelectedCard()) return;
  m_match.PlayCard(m_player, hand->selectedCardIndex, position);
  ++(IsPresnap(f.GetGameData()) ? m_cardsPlayedPreSnap : m_cardsPlayedPostSnap);
  m_currentDelay = m_settings.dropInterval;
}

FP ZarnBot::Random(FP one, FP two) {
  // The + 1.0 makes this a floating-point division and keeps the share below 1. The bounds may
  // come in either order: from 10 to 4, a share of 0.5 gives 7.
  const double share = static_cast<double>(m_random() - m_random.min()) / (m_random.max() - m_random.min() + 1.0);
  return one + (two - one) * simulation::FromFloat(static_cast<float>(share));
}

}  // namespace Kalvon::ZarnVorda
