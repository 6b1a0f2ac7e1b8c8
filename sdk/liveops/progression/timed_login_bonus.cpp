/*
 * Follows the player through a cycle of login rewards and claims the current step at the backend.
 * SetUserData matches the profile's cycle and step to the game data and builds the step objects,
 * whose status then comes from the current index, the time since the last claim and the
 * conditions. Steps and conditions point back to their bonus and read its data at each question,
 * so they store no progress. A claim does not advance the cycle itself: currentStep changes only
 * through SetUserData.
 */
#include "sdk/liveops/progression/timed_login_bonus.h"

#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/conditions.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

float TimedLoginCondition::Current() const {
  const auto& statistics = m_bonus->UserData().statistics;
  // An unknown condition and a counter that was never written both end at 0.
  const auto found = m_data ? statistics.find(m_data->field) : statistics.end();
  return found == statistics.end() ? 0 : found->second;
}

bool TimedLoginCondition::IsComplete() const { return m_data && Holds(Current(), m_data->op, Target()); }

TimedLoginCycleStep::TimedLoginCycleStep(const TimedLoginBonus& bonus, const TimedLoginData& tables,
                                         const TimedLoginData::TimedLoginCycle& cycle, std::int32_t index)
    : m_bonus(&bonus), m_cycle(&cycle), m_index(index) {
  for (const TimedLoginData::TimedLoginReward& reward : Data().rewards) {
    if (reward.conditionId.empty()) continue;
    const TimedLoginData::TimedLoginCondition* condition = tables.GetCondition(reward.conditionId);
    if (!condition) Logger::LogError("Unknown timed login condition: {}", reward.conditionId);
    // An unknown condition is added all the same, with null data. It is never complete, so the
    // step cannot be claimed; skipping it would give the reward away without the test.
    m_conditions.emplace_back(bonus, condition);
  }
}

const TimedLoginData::TimedLoginCycleStep& TimedLoginCycleStep::Data() const {
  return m_cycle->steps.at(static_cast<std::size_t>(m_index));
}

bool TimedLoginCycleStep::CheckConditions() const {
  // A step without conditions passes, since all_of holds for an empty list.
  return std::ranges::all_of(m_conditions, &TimedLoginCondition::IsComplete);
}

StepStatus TimedLoginCycleStep::GetStatus() const {
  // Position decides first, then time, then conditions. With currentStep 2, step 1 is Claimed and
  // step 3 is Upcoming whatever their conditions say; only step 2 goes on to the tests below.
  const std::int32_t current = m_bonus->GetActiveCycle().currentStep;
  if (m_index < current) return StepStatus::Claimed;
  if (m_index > current) return StepStatus::Upcoming;
  if (!m_bonus->StepReady()) return StepStatus::Waiting;
  return CheckConditions() ? StepStatus::Claimable : StepStatus::Ready;
}

std::string TimedLoginCycleStep::ToHumanReadableString() const {
  std::vector<std::string> rewards;
  for (const TimedLoginData::TimedLoginReward& reward : Data().rewards) {
    rewards.push_back(fmt::format("{{ Item:{} Quantity:{}}}", reward.item, reward.quantity));
  }
  return fmt::format("Status:{} Chase:{} Rewards:[{}]", base::NameOf(GetStatus()),
                     base::TextOf(Value(Data().IsChaseReward())), fmt::join(rewards, ", "));
}

void TimedLoginBonus::SetUserData(const TimedLoginBonusUserData& userData) {
  const TimedLoginData& tables = m_core.GameData()->timedLogin;
  const TimedLoginData::TimedLoginCycle* cycle = tables.GetCycle(userData.cycleId);
  // GetActiveStep indexes the steps without a check of its own and relies on this range test.
  if (cycle && userData.step >= 0 && userData.step < std::ssize(cycle->steps)) {
    m_userData = userData;
    m_activeCycle.currentStep = userData.step;
    // While the cycle stays the same its step objects are kept and only currentStep moves. They
    // are rebuilt only when the pointer to the cycle changes.
    if (std::exchange(m_activeCycle.data, cycle) == cycle) return;
    m_activeCycle.steps.clear();
    for (std::int32_t i = 0; i < std::ssize(cycle->steps); ++i) {
      m_activeCycle.steps.emplace_back(*this, tables, *cycle, i);
    }
    return;
  }

  // The cycle is dropped, but m_userData keeps what the last accepted profile said. An empty cycle
  // id is the normal case of a player in no cycle and is not logged.
  m_activeCycle = {};
  if (cycle) {
    Logger::LogError(
        "User's step index is outside of bounds for active timed login cycle. the cycle might have been modified "
        "while in use");
  } else if (!userData.cycleId.empty()) {
    Logger::LogError(
        "User's timed login cycle id does not match any known cycle. the cycle might have been removed while in use");
  }
}

const TimedLoginCycleStep* TimedLoginBonus::GetActiveStep() const {
  return m_activeCycle.data ? &m_activeCycle.steps[static_cast<std::size_t>(m_activeCycle.currentStep)] : nullptr;
}

bool TimedLoginBonus::IsActive() const { return m_activeCycle.data && !base::IsBlank(m_activeCycle.data->id); }

bool TimedLoginBonus::IsUnlocked() const {
  const GameData* gameData = m_core.GameData();
  return gameData && gameData->unlockThresholds.IsUnlock("TimedLogin", m_core.User()->ExperienceLevel());
}

// A cycle without a picture cannot be shown, so it is never offered.
bool TimedLoginBonus::Offers(StepStatus status) const {
  // IsActive must come first: it ensures that the cycle's data and the active step are not null
  // for the tests after it.
  return IsActive() && IsUnlocked() && !base::IsBlank(m_activeCycle.data->asset) &&
         GetActiveStep()->GetStatus() == status;
}

base::DateTime TimedLoginBonus::GetStepReadyTime() const {
  if (!m_activeCycle.data) return m_userData.lastClaim;
  // The timer is converted to milliseconds before it is added: 90 minutes become 5400000.
  return m_userData.lastClaim + std::chrono::milliseconds(m_activeCycle.data->rewardTimer).count();
}

std::int64_t TimedLoginBonus::GetStepTimeRemaining() const {
  if (!m_activeCycle.data) return 0;
  // A time already past gives 0. No cycle gives 0 as well, which is why StepReady also asks for
  // the cycle.
  return std::max<std::int64_t>(GetStepReadyTime().milliseconds - m_core.User()->PlayerClock().Now(), 0);
}

bool TimedLoginBonus::StepReady() const { return m_activeCycle.data && GetStepTimeRemaining() == 0; }

// Whether the time has come, the backend decides.
Task<std::optional<ItemCollection>> TimedLoginBonus::TryClaimCurrent() {
  if (!IsActive()) {
    Logger::LogWarning("Attempted claiming current timed login step without active cycle");
    co_return std::nullopt;
  }
  if (!IsUnlocked()) {
    Logger::LogWarning("Cant claim timed login step. feature locked");
    co_return std::nullopt;
  }
  const TimedLoginCycleStep step = *GetActiveStep();  // the answer's profile moves the cycle on
  // Only the conditions are tested here, not StepReady, so a step still waiting for its time is
  // sent to the backend too.
  if (!step.CheckConditions()) {
    Logger::Log("Cant claim timed login step. conditions unmet");
    co_return std::nullopt;
  }

  // Gathered before the request, because the claim may change the currency that is reported as the
  // amount before.
  const Value eventData = PrepareClaimEventData(step);
  const Transaction transaction("TimedLoginBonus.TryClaimCurrent");
  const Task<std::optional<ItemCollectionResult>> request =
      m_core.BackendClient()->ClaimItem("timedLoginStep", transaction);
  const std::optional<ItemCollectionResult> result = co_await request;
  if (!result || !result->Succeeded()) {
    Logger::LogError("Failed to claim timed login step");
    co_return std::nullopt;
  }

  // The step is the copy taken before the request, while m_activeCycle may already stand at the
  // next one. Listeners should take the claimed step from the second argument.
  OnTimedLoginBonusClaimedEvent.Raise(m_activeCycle, step);
  Logger::Log("Claimed timed login step");
  OnRewardsReceived.Raise(result->collection);
  m_core.User()->NotifyUserItemsChanged();
  Analytics::SendEventTimedLoginClaimed(*result, eventData);
  co_return result->collection;
}

Value TimedLoginBonus::PrepareClaimEventData(const TimedLoginCycleStep& step) const {
  Value chests = Value::List();
  for (const TimedLoginData::TimedLoginReward& reward : step.Data().rewards) {
    // Only chests are listed for analytics; rewards of other types are left out.
    if (reward.type != TimedLoginData::RewardType::Chest) continue;
    chests.Add(Value::Map({{"id", reward.item}, {"amount", reward.quantity}}));
  }
  // The timer counts minutes, so 90 is reported as 1.5 hours. The streak is the step's index and
  // starts from 0.
  return Value::Map({{"currency_before", m_core.User()->Currency().SortedResourcesValue()},
                     {"hours", static_cast<double>(step.CycleData().rewardTimer.count()) / 60},
                     {"streak", step.Index()},
                     {"chests", chests}});
}

}  // namespace Kalvon::SDK
