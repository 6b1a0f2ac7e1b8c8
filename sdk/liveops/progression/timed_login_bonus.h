#pragma once
// Rewards for returning: a cycle of steps, each ready a fixed time after the claim of the one before. The backend
// moves the player on; this side only follows his profile.

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/gamedata/items.h"
#include "sdk/gamedata/login_bonus_data.h"
#include "sdk/liveops/progression/timed_login_user_data.h"

namespace Kalvon::SDK {

class Core;
class TimedLoginBonus;

enum class StepStatus {
  Upcoming,
  Waiting,  // for its time
  Ready,    // but for its conditions
  Claimable,
  Claimed,
};

// A test on what the player has done since his last claim.
class TimedLoginCondition {
 public:
  TimedLoginCondition(const TimedLoginBonus& bonus, const TimedLoginData::TimedLoginCondition* data)
      : m_bonus(&bonus), m_data(data) {}

  const TimedLoginData::TimedLoginCondition* Data() const { return m_data; }  // null: unknown, and never met
  float Target() const { return m_data ? m_data->value : 0; }
  float Current() const;
  bool IsComplete() const;

 private:
  const TimedLoginBonus* m_bonus;
  const TimedLoginData::TimedLoginCondition* m_data;
};

// May be copied and kept while its bonus lives.
class TimedLoginCycleStep {
 public:
  TimedLoginCycleStep(const TimedLoginBonus& bonus, const TimedLoginData& tables,
                      const TimedLoginData::TimedLoginCycle& cycle, std::int32_t index);

  const TimedLoginData::TimedLoginCycle& CycleData() const { return *m_cycle; }
  const TimedLoginData::TimedLoginCycleStep& Data() const;
  std::int32_t Index() const { return m_index; }  // from 0
  const std::vector<TimedLoginCondition>& Conditions() const { return m_conditions; }
  bool CheckConditions() const;
  StepStatus GetStatus() const;
  std::string ToHumanReadableString() const;

 private:
  const TimedLoginBonus* m_bonus;
  const TimedLoginData::TimedLoginCycle* m_cycle;
  std::int32_t m_index;
  std::vector<TimedLoginCondition> m_conditions;
};

struct TimedLoginCycle {
  const TimedLoginData::TimedLoginCycle* data = nullptr;  // null: the player is in none, and there are no steps
  std::int32_t currentStep = 0;                           // from 0
  std::vector<TimedLoginCycleStep> steps;
};

class TimedLoginBonus : public base::Lifetime {
 public:
  explicit TimedLoginBonus(Core& core) : m_core(core) {}
  ~TimedLoginBonus() { EndLifetime(); }

  void SetUserData(const TimedLoginBonusUserData& userData);  // of every profile document
  const TimedLoginBonusUserData& UserData() const { return m_userData; }

  const TimedLoginCycle& GetActiveCycle() const { return m_activeCycle; }
  const TimedLoginCycleStep* GetActiveStep() const;  // null without a cycle

  bool IsActive() const;
  bool IsUnlocked() const;  // by the player's level
  bool IsReadyToClaim() const { return Offers(StepStatus::Claimable); }
  bool IsWaiting() const { return Offers(StepStatus::Waiting); }

  base::DateTime GetStepReadyTime() const;
  std::int64_t GetStepTimeRemaining() const;  // milliseconds, never below 0
  bool StepReady() const;

  base::Task<std::optional<ItemCollection>> TryClaimCurrent();  // none: not granted
  Value PrepareClaimEventData(const TimedLoginCycleStep& step) const;

  base::Event<const TimedLoginCycle&, const TimedLoginCycleStep&> OnTimedLoginBonusClaimedEvent;  // the claimed step
  base::Event<const ItemCollection&> OnRewardsReceived;

 private:
  bool Offers(StepStatus status) const;

  Core& m_core;
  TimedLoginCycle m_activeCycle;
  TimedLoginBonusUserData m_userData;
};

}  // namespace Kalvon::SDK
