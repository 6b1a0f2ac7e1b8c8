#pragma once
// Turns a watched ad into its reward. Whoever shows the ads owns one, and lets it go before the core.

#include <optional>
#include <string>

#include "platform/base/task.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {

using base::Task;

class Core;

class WatchToEarnCoreController : public base::Lifetime {
 public:
  static constexpr float CheckInterval = 40;  // seconds between two looks at the segments, which choose the reward

  explicit WatchToEarnCoreController(Core& core);
  ~WatchToEarnCoreController() { EndLifetime(); }

  void HandleAdStarted(std::string_view placementId);
  Task<std::optional<ItemCollection>> HandleAdFinished(std::string placementId);  // none: the claim failed
  Task<std::optional<ItemCollection>> TryClaim(std::string placementId);

 private:
  void OnUserDataReceivedEvent();
  std::string BestRewardId(std::string_view placementId) const;

  Core& m_core;
  float m_nextCheck = 0;
};

}  // namespace Kalvon::SDK
