#pragma once
// The player's side of live events: which are open now, how far he is, and entering, going on and claiming.

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/events/event_progress.h"

namespace Kalvon::SDK {

class Core;
struct EventDefinition;

struct EventRewardsResult {
  ResponseCode code = ResponseCode::SUCCESS;
  std::string message;
  ItemCollection rewards;
};

class Events : public base::Lifetime {
 public:
  using ResultEvent = base::Event<ResponseCode, bool, const std::string&>;  // code, succeeded, message

  explicit Events(Core& core) : m_core(core) {}
  ~Events() { EndLifetime(); }

  void Update();        // every tick; looks once a second
  void UpdateEvents();  // tells the core of each event that has opened or closed, and at first of all
  std::vector<const EventDefinition*> GetAvailableEvents() const;  // in the order of the game data
  const EventDefinition* GetEventDefinition(std::string_view eventId) const;

  // The records last until the next profile arrives. Null: he has not entered the event.
  const EventProgress* GetEventProgress(std::string_view eventId) const;
  std::vector<const EventProgress*> GetAllEventsProgress() const;
  static bool IsEventCompletedAndClaimed(const EventProgress* progress);
  std::int32_t GetEventStatisticProgress(std::string_view eventId, std::string_view statistic) const;  // "wins.total"

  bool IsLocked(std::string_view eventId) const;  // also when he has not entered it
  bool IsRematchAvailable(std::string_view eventId) const;
  bool CanEventBePlayed(std::string_view eventId) const;
  bool ValidEvent(std::string_view eventId, std::string& message, bool unlock) const;

  base::Task<bool> StartEvent(std::string eventId);
  base::Task<bool> UnlockEvent(std::string eventId);
  base::Task<EventRewardsResult> ClaimStep(std::string eventId, std::int32_t stepIndex);  // from 1; needs the menu

  ResultEvent OnStartEventResult;
  ResultEvent OnUnlockEventResult;
  base::Event<ResponseCode, const std::string&, const ItemCollection&> OnClaimStepResult;

 private:
  struct Availability {
    const EventDefinition* definition;
    bool available;
  };

  const EventDefinition* FindOrComplain(std::string_view eventId) const;
  base::Task<bool> Enter(std::string eventId, bool unlock);

  Core& m_core;
  base::ListedValuesDictionary<std::string, Availability> m_eventAvailability;  // as last told
  std::int64_t m_nextEventsCheck = 0;
};

}  // namespace Kalvon::SDK
