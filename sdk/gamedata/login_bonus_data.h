#pragma once
// The cycles of rewards for players who return.

#include <chrono>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

class TimedLoginData {
 public:
  enum class RewardType { Currency, Bundle, Card, Chest };
  enum class ConditionOperator { GreaterThanOrEqual, GreaterThan, Equals, LessThan, LessThanOrEqual };

  struct TimedLoginReward {
    RewardType type = RewardType::Currency;
    std::string item;
    std::int32_t quantity = 0;
    std::string asset;
    std::string conditionId;     // must hold before the step can be claimed
    bool isChaseReward = false;  // the one that the cycle is advertised with

    explicit TimedLoginReward(const Value& row);
    std::string GetNameKey() const;  // "Reward/Chest/gold"
  };

  struct TimedLoginCycleStep {
    std::vector<TimedLoginReward> rewards;

    const TimedLoginReward* GetChaseReward() const;  // null when there is none
    bool IsChaseReward() const { return GetChaseReward() != nullptr; }
  };

  struct TimedLoginCycle {
    std::string id;
    std::chrono::minutes rewardTimer{0};  // between two claims
    std::string segment;
    std::int32_t segmentWeight = 0;
    std::string asset;
    std::vector<TimedLoginCycleStep> steps;

    explicit TimedLoginCycle(const Value& row);
  };

  struct TimedLoginCondition {
    std::string id;
    std::string field;
    ConditionOperator op = ConditionOperator::GreaterThanOrEqual;
    float value = 0;

    explicit TimedLoginCondition(const Value& row);
  };

  TimedLoginData() = default;
  explicit TimedLoginData(const Value& titleData);

  const TimedLoginCycle* GetCycle(std::string_view id) const { return m_cycles.Find(id); }
  const TimedLoginCondition* GetCondition(std::string_view id) const { return m_conditions.Find(id); }

 private:
  void AddReward(const Value& row);

  ListedValuesDictionary<std::string, TimedLoginCycle> m_cycles;
  ListedValuesDictionary<std::string, TimedLoginCondition> m_conditions;
};

}  // namespace Kalvon::SDK
