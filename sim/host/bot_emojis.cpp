/*
 * Turns match events into emojis that the bot sends. The constructor reads the emoji numbers from
 * the bot's data and subscribes to the events; from then on the events drive everything. Each
 * handler picks a reaction, and React compares the team behind the deed with the bot's own to
 * choose between the two emojis of the pair. Tackles pass a random draw first.
 */
#include "sim/host/bot_emojis.h"

#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda {

ZarnBotEmojiData::ZarnBotEmojiData(const base::Value& bot) {
  auto number = [&](const std::string& key) {
    std::int32_t value = 0;
    base::TryGetInt(bot, key, value, base::EOnNotFound::LogError);
    return value;
  };
  auto reaction = [&](const std::string& deed) {
    // The keys are put together from the deed: "Score" reads selfScoreEmojiIdx and
    // userScoreEmojiIdx.
    return Reaction{number("self" + deed + "EmojiIdx"), number("user" + deed + "EmojiIdx")};
  };
  score = reaction("Score");
  fumble = reaction("Fumble");
  interception = reaction("Interception");
  passIncomplete = reaction("PassIncomplete");
  tackle = reaction("Tackle");
  tackleLowYards = reaction("TackleLowYards");
  // The data holds percent: 25 becomes 0.25.
  tackleEmojiChance = static_cast<float>(number("tackleEmojiChance")) / 100;
  lowYardsTackle = number("lowYardsTackle");
}

BotEmojis::BotEmojis(HostedMatch& match, std::int32_t player, const base::Value& bot, std::uint32_t seed)
    : m_match(match), m_player(player), m_data(bot), m_random(seed) {
  // The handlers keep a bare this, so the object has to stay at its address while they are
  // registered.
  EventOnScore::OnRaised.Add(*this, [this](const EventOnScore& e) { React(m_data.score, e.team); });
  EventOnFumbleRecovered::OnRaised.Add(*this,
                                       [this](const EventOnFumbleRecovered& e) { React(m_data.fumble, e.unit); });
  EventOnInterception::OnRaised.Add(
      *this, [this](const EventOnInterception& e) { React(m_data.interception, e.interceptorUnit); });
  // Other results of a pass get no answer here. The quarterback's team counts as the doer, so self
  // is the emoji for the bot's own failed pass.
  EventOnPassResolution::OnRaised.Add(*this, [this](const EventOnPassResolution& e) {
    if (e.resolutionType == PassResolutionType::Incomplete || e.resolutionType == PassResolutionType::Knockdown) {
      React(m_data.passIncomplete, e.quarterback);
    }
  });
  EventOnTackle::OnRaised.Add(*this, [this](const EventOnTackle& e) { OnTackle(e); });
}

EntityRefOf<Team> BotEmojis::OwnTeam() const { return m_match.CurrentFrame()->GetUser(m_player).team; }

void BotEmojis::React(ZarnBotEmojiData::Reaction reaction, EntityRefOf<Team> team) {
  const std::int32_t emoji = team == OwnTeam() ? reaction.self : reaction.user;
  if (emoji > 0) m_match.SendEmoji(m_player, emoji);
}

void BotEmojis::React(ZarnBotEmojiData::Reaction reaction, EntityRefOf<ZarnUnit> unit) {
  // A unit that the frame no longer has gets no reaction, as its team can't be read.
  if (const ZarnUnit* doer = m_match.CurrentFrame()->Get(unit)) React(reaction, doer->team);
}

// Yards count in the direction in which the bot attacks, whoever has run them.
void BotEmojis::OnTackle(const EventOnTackle& event) {
  Frame& f = *m_match.CurrentFrame();
  if (event.mainPhase == GamePhase::Kickoff || event.mainPhase == GamePhase::Punt) return;
  // The draw is at least 0 and below 1, so a chance of 1 lets each tackle through and 0.25 about
  // one in four.
  if (std::uniform_real_distribution<float>()(m_random) > m_data.tackleEmojiChance || !f.Get(event.tackled)) return;
  const FP gain = (event.runnerPos - event.initialLoSPos) * (TeamNumber(OwnTeam()) == 0 ? 1 : -1);
  // The sign is put back after rounding, so a loss and a gain of the same length give the same
  // number of yards.
  const std::int32_t yards = Round(f.FieldUnitsToYards(Abs(gain))) * (gain < 0 ? -1 : 1);
  // With a limit of 3, both 3 and -2 yards take tackleLowYards, and 4 takes tackle. Self or user
  // depends on the tackler's team, not the runner's.
  React(yards <= m_data.lowYardsTackle ? m_data.tackleLowYards : m_data.tackle, event.tackler);
}

}  // namespace Kalvon::ZarnVorda
