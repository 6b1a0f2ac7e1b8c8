/*
 * Turns what the simulation and the game push in into stored state, events and counts. The update
 * methods compare with the stored value first and store before they raise, so a handler reads the
 * new state from the object it is given. Counts enter through CollectStat into the maps that the
 * member's constructor builds and AddMember files under the user id in the team. From then on a
 * new count needs no further call to show up in the team's statistics.
 */
#include "sdk/match/match_team.h"

#include "platform/base/logger.h"

namespace Kalvon::SDK {
namespace {

using base::Logger;
using base::Value;

Value MapOrNew(const Value& value) { return value.IsMap() ? value : Value::Map(); }

// Counts may have come from the other player, so they may be anything.
void AddToCount(Value& counts, std::string_view key, std::int32_t amount) {
  // A count that is absent or no number starts from 0. The sum is made in 64 bits and then
  // clamped: 2147483647 plus 5 gives 2147483652, which is stored as 2147483647 and does not wrap
  // to a negative number.
  std::int64_t sum = std::int64_t{counts[key].As<std::int32_t>().value_or(0)} + amount;
  counts.Set(std::string(key), static_cast<std::int32_t>(std::clamp<std::int64_t>(sum, INT32_MIN, INT32_MAX)));
}

}  // namespace

// ---- Counts by card

MatchTeamMember::EntityStats::EntityStats(const Value& stats) {
  // Replays the given counts through CollectStat, so the sums are worked out anew and not taken
  // from the input. Two cards with 2 and 3 of one statistic give a sum of 5 for it.
  for (const auto& [entity, counts] : stats.Entries()) {
    for (const auto& [stat, count] : counts.Entries()) {
      if (std::optional<std::int32_t> number = count.As<std::int32_t>()) CollectStat(entity, stat, *number);
    }
  }
}

void MatchTeamMember::EntityStats::CollectStat(std::string_view entityId, std::string_view statId,
                                               std::int32_t statValue) {
  // The entity's map must exist before the next line dereferences what Find returns.
  if (!m_stats.Find(entityId)) m_stats.Set(std::string(entityId), Value::Map());
  AddToCount(*m_stats.Find(entityId), statId, statValue);
  AddToCount(m_statsSum, statId, statValue);
}

// ---- A member

MatchTeamMember::MatchTeamMember(std::unique_ptr<BaseMatchUserController> controller, MatchTeam& team,
                                 std::optional<std::string> stadiumId, const Value& userStats, const Value& customData)
    : m_controller(std::move(controller)),
      m_team(team),
      m_stadiumId(std::move(stadiumId)),
      m_cardStats(userStats["cards"]),
      m_unitStats(userStats["units"]),
      m_otherStats(MapOrNew(userStats["other"])),
      m_stats(Value::Map({{"cards", m_cardStats.Stats()}, {"units", m_unitStats.Stats()}, {"other", m_otherStats}})),
      m_statsSum(Value::Map({{"cards", m_cardStats.StatsSum()}, {"units", m_unitStats.StatsSum()}})),
      m_customData(MapOrNew(customData)) {
  // The controller points back to its member from here on. Members are held by pointer and can't
  // be copied, so this address stays right when the team's vector grows.
  m_controller->m_teamMember = this;
}

void MatchTeamMember::UpdateMana(float mana) {
  auto before = static_cast<std::int32_t>(std::exchange(m_mana, mana));
  auto now = static_cast<std::int32_t>(mana);
  // Only whole steps are announced: from 3.9 to 4.1 raises the event with 4, from 4.1 to 4.8
  // stores the value silently.
  if (now != before) OnManaUpdated.Raise(*this, now);
}

void MatchTeamMember::UpdateSelectedCard(std::int32_t selectedCard) {
  if (selectedCard == m_selectedCardIdx) return;
  m_selectedCardIdx = selectedCard;
  OnSelectedCardChanged.Raise(*this, selectedCard);
}

void MatchTeamMember::UpdateCardsInHand(const Cards& cardsInHand, const CardTemplate* nextCard) {
  if (nextCard == m_nextCard) return;
  m_nextCard = nextCard;
  m_cardsInHand = cardsInHand;
  OnCardsInHandUpdated.Raise(*this);
}

void MatchTeamMember::CollectStat(std::string_view statId, std::int32_t statValue) {
  AddToCount(m_otherStats, statId, statValue);
}

void MatchTeamMember::CollectStat(std::string_view statId, bool statValue) {
  // This replaces the count, where the overload for numbers adds to it.
  m_otherStats.Set(std::string(statId), statValue ? 1 : 0);
}

Value MatchTeamMember::GetCustomData(std::string_view key) const {
  if (!m_customData.Find(key)) Logger::LogError("Custom Member Data {} for Member {} not found", key, UserId());
  return m_customData[key];
}

void MatchTeamMember::SetCustomData(std::string key, Value value) {
  m_customData.Set(std::move(key), std::move(value));
}

// ---- A team

MatchTeam::MatchTeam(std::int32_t teamIdx, const Value& customData)
    : m_teamIdx(teamIdx), m_customData(MapOrNew(customData)) {}

MatchTeamMember& MatchTeam::AddMember(std::unique_ptr<BaseMatchUserController> controller,
                                      std::optional<std::string> stadiumId, const Value& userStats,
                                      const Value& customData) {
  // Read before the controller is moved into the member, and needed again for both maps below. The
  // controller must not be null.
  std::string userId = controller->UserId();
  // Checked before anything is added, so the exception leaves the team as it was.
  if (HasMember(userId)) throw std::invalid_argument(fmt::format("Team {} has {} twice", m_teamIdx, userId));
  MatchTeamMember& member = *m_members.emplace_back(
      new MatchTeamMember(std::move(controller), *this, std::move(stadiumId), userStats, customData));
  // HasMember looks in this map and not in the member list, so both have to be filled together.
  m_stats.Set(userId, member.Stats());
  m_statsSum.Set(userId, member.StatsSum());
  return member;
}

bool MatchTeam::HasMember(std::string_view userId) const { return m_stats.Find(userId) != nullptr; }

void MatchTeam::UpdateScore(std::int32_t score) {
  if (score == m_score) return;
  m_score = score;
  OnScoreUpdated.Raise(*this, score);
}

Value MatchTeam::GetCustomData(std::string_view key) const {
  if (!m_customData.Find(key)) Logger::LogError("Custom Team Data {} for Team {} not found", key, m_teamIdx);
  return m_customData[key];
}

void MatchTeam::SetCustomData(std::string key, Value value) { m_customData.Set(std::move(key), std::move(value)); }

}  // namespace Kalvon::SDK
