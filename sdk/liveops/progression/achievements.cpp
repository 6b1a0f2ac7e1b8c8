/*
 * Measures achievements against the player's statistics and claims their rewards. Initialize
 * builds the progress entries from the game data, while Load fills the separate set of claimed
 * ids. A claim goes through RequestReward to the backend, and its id enters that set after a
 * successful answer.
 */
#include "sdk/liveops/progression/achievements.h"

#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

const std::string& AchievementProgress::ID() const { return m_definition->id; }

float AchievementProgress::Target() const { return m_definition->value; }

float AchievementProgress::Current() const {
  // Looked up anew at each call; a statistic that does not yield a number counts as 0.
  return base::ToFloat(m_core->User()->Statistics()[m_definition->field]).value_or(0);
}

bool AchievementProgress::IsClaimed() const { return m_core->Achievements()->IsAchievementClaimed(ID()); }

std::string AchievementProgress::ToString() const {
  return fmt::format("ID: {} field: {} current: {} target: {} claimed:{}", ID(), m_definition->field, Current(),
                     Target(), base::TextOf(Value(IsClaimed())));
}

void Achievements::Initialize() {
  m_progress.Clear();
  for (const AchievementDefinition& definition : m_core.GameData()->achievements) {
    m_progress.Add(definition.id, AchievementProgress(m_core, definition));
  }
}

void Achievements::Load(const Value& claimedIds) {
  if (!claimedIds.IsList()) Logger::LogWarning("No achievements in persistent data!");
  try {
    // The first entry that does not yield text ends the reading: ids before it stay claimed, those
    // after it are left out.
    for (const Value& id : claimedIds.Items()) m_claimedAchievements.insert(id.As<std::string>().value());
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error during achievements data reading");
  }
}

Task<std::optional<ItemCollection>> Achievements::Claim(std::string id) {
  if (!m_progress.ContainsKey(id)) co_return std::nullopt;
  // A copy, like the id, because the coroutine waits below and Initialize may rebuild the map
  // meanwhile.
  const AchievementProgress progress = m_progress.GetValue(id);
  const std::optional<ItemCollection> items = co_await RequestReward(progress);
  // Marked before the event, so that listeners already find it claimed. A failed request raises
  // the event too, without items.
  if (items) m_claimedAchievements.insert(id);
  AchievementClaimedEvent.Raise(progress, items);
  if (items) m_core.User()->NotifyUserItemsChanged();
  co_return items;
}

Task<std::optional<ItemCollection>> Achievements::RequestReward(AchievementProgress progress) {
  if (!progress.IsReadyToBeClaimed()) {
    Logger::LogError("Can't be claimed, already claimed or not ready. ID: {}", progress.ID());
    co_return std::nullopt;
  }
  const Transaction transaction("ClaimAchievement");
  const auto answer = co_await m_core.BackendClient()->ClaimAchievement(progress.ID(), transaction);
  if (!answer.success) co_return std::nullopt;
  // Success without data still counts as a claim: it gives an empty collection, not nullopt.
  const ItemCollection items = answer.data.value_or(ItemCollection());
  Analytics::SendGameReward(progress.Definition(), items.Items());
  co_return items;
}

}  // namespace Kalvon::SDK
