/*
 * Loads the login reward cycles, sorts the reward rows into their numbered steps, and keeps the
 * conditions in a table of their own. Cycles must be loaded before steps, because AddReward
 * attaches each reward to a cycle that it finds by id. Disabled cycles are not stored, so their
 * step rows are logged as unmatched and dropped. Rewards name their condition by id only, and
 * nothing here checks that it exists.
 */
#include "sdk/gamedata/login_bonus_data.h"

#include "platform/base/text.h"

namespace Kalvon::SDK {
namespace {

constexpr std::int32_t MostSteps = 1000;  // a number far beyond any cycle would only eat memory

// Of two rows with one id the first stays.
template <class Row>
void AddFirst(ListedValuesDictionary<std::string, Row>& table, Row row, std::string_view what,
              std::string_view lacksId) {
  // Also catches rows whose constructor gave up early, since their id is still empty.
  if (row.id.empty()) {
    Logger::LogError("{}", lacksId);
  } else if (table.ContainsKey(row.id)) {
    Logger::LogWarning("Conflicting definitions for {} id:{}. keeping first", what, row.id);
  } else {
    table.Add(row.id, std::move(row));
  }
}

}  // namespace

TimedLoginData::TimedLoginReward::TimedLoginReward(const Value& row) {
  // Returning here leaves item empty and quantity at 0, and by these AddReward recognises the
  // reward as unusable and drops it.
  if (!base::TryGetEnum(row, "type", type, EOnNotFound::LogError, RewardType::Currency, true)) {
    Logger::LogWarning("Timed bonus reward with invalid type will not be deserialized");
    return;
  }
  Read(row, "item", item, EOnNotFound::LogError);
  Read(row, "quantity", quantity, EOnNotFound::LogError);
  Read(row, "asset", asset, EOnNotFound::Nothing);
  Read(row, "timedLoginConditionId", conditionId, EOnNotFound::Nothing);
  Read(row, "isChaseReward", isChaseReward, EOnNotFound::Nothing);
}

std::string TimedLoginData::TimedLoginReward::GetNameKey() const {
  return fmt::format("Reward/{}/{}", base::NameOf(type), item);
}

const TimedLoginData::TimedLoginReward* TimedLoginData::TimedLoginCycleStep::GetChaseReward() const {
  // The first marked reward wins if several are marked. The pointer leads into the rewards vector
  // and is valid only until that vector changes.
  auto found = std::ranges::find(rewards, true, &TimedLoginReward::isChaseReward);
  return found == rewards.end() ? nullptr : &*found;
}

TimedLoginData::TimedLoginCycle::TimedLoginCycle(const Value& row) {
  Read(row, "id", id, EOnNotFound::LogError);
  std::int32_t minutes = 0;
  Read(row, "rewardTimerInMinutes", minutes, EOnNotFound::LogError);
  rewardTimer = std::chrono::minutes(minutes);
  Read(row, "segment", segment, EOnNotFound::Nothing);
  Read(row, "segmentWeight", segmentWeight, EOnNotFound::Nothing);
  Read(row, "asset", asset, EOnNotFound::Nothing);
}

TimedLoginData::TimedLoginCondition::TimedLoginCondition(const Value& row) {
  if (!Read(row, "id", id, EOnNotFound::Nothing)) {
    Logger::LogError("Timed login condition id not available");
    return;
  }
  Read(row, "field", field, EOnNotFound::LogError);
  std::string text;
  Read(row, "operator", text, EOnNotFound::LogError);
  // Without spaces the text becomes "greaterthanorequal", which differs from the enumerator's name
  // only in case.
  text = base::Replace(text, " ", "");  // "greater than or equal"
  if (auto known = base::EnumOf<ConditionOperator>(text, true)) {
    op = *known;
  } else {
    // The condition is still stored, with op at its initial GreaterThanOrEqual.
    Logger::LogError("operator:\"{}\" could not be parsed into a recognized operator", text);
  }
  Read(row, "value", value, EOnNotFound::LogError);
}

TimedLoginData::TimedLoginData(const Value& titleData) {
  ForEachRow(ReadList(titleData, "timedLogin", EOnNotFound::LogError), "timedLogin", [&](const Value& row) {
    // Starts as true, so a row that says nothing about "enable" counts as enabled.
    bool enabled = true;
    Read(row, "enable", enabled, EOnNotFound::Nothing);
    if (enabled) {
      AddFirst(m_cycles, TimedLoginCycle(row), "timed login bonus", "timed bonus cycle can not be added, missing id");
    }
  });
  ForEachRow(ReadList(titleData, "timedLoginSteps", EOnNotFound::LogError), "timedLoginSteps",
             [&](const Value& row) { AddReward(row); });
  ForEachRow(ReadList(titleData, "timedLoginConditions", EOnNotFound::LogError), "timedLoginConditions",
             [&](const Value& row) {
               AddFirst(m_conditions, TimedLoginCondition(row), "timed login condition",
                        "Timed login condition can not be added. missing id");
             });
}

void TimedLoginData::AddReward(const Value& row) {
  std::string cycleId;
  if (!Read(row, "timedLoginId", cycleId, EOnNotFound::Nothing)) {
    Logger::LogWarning("Timed bonus entry did not specify cycle id. skipping");
    return;
  }
  // The pointer is used only within this call, during which nothing is added to m_cycles that
  // could move the cycle.
  TimedLoginCycle* cycle = m_cycles.Find(cycleId);
  if (!cycle) {
    Logger::LogWarning("Timed login step data does not match any cycle id:{}. Skipping", cycleId);
    return;
  }
  std::int32_t step = 0;
  if (!Read(row, "step", step, EOnNotFound::LogError)) return;
  // Steps count from 1 in the data, and this range check must come before the resize and the index
  // below, which rely on it.
  if (step < 1 || step > MostSteps) {
    // Logs the zero-based index, so step 0 appears as -1. The subtraction is done in 64 bits
    // because the lowest 32-bit number has no predecessor.
    Logger::LogWarning("Invalid reward step:{}, discarding", std::int64_t{step} - 1);
    return;
  }
  auto number = static_cast<std::size_t>(step);
  // Rows may come in any order: if step 5 comes first, five steps are made and the first four stay
  // empty until their own rows arrive. This happens before the reward is checked, so a dropped
  // reward can leave an empty step behind.
  if (cycle->steps.size() < number) cycle->steps.resize(number);
  TimedLoginReward reward(row);
  if (reward.item.empty() || reward.quantity <= 0) {
    Logger::LogWarning("Skipping invalid reward item:{} quantity:{}", reward.item, reward.quantity);
    return;
  }
  cycle->steps[number - 1].rewards.push_back(std::move(reward));
}

}  // namespace Kalvon::SDK
