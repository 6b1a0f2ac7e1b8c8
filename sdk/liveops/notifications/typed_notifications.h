#pragma once
// The small notifications of the backend. GetBadgeID gives the id under which a screen finds one in the tracker.

#include <vector>

#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

struct NewCardNotification : BackendNotification {
  static constexpr const char* TypeName = "ADD_CARD";
  static std::string GetBadgeID(const std::string& card);

  explicit NewCardNotification(const base::Value& entry);
  std::string ToLoggableString() const override;

  std::string card;
};

struct NewFriendNotification : BackendNotification {
  static constexpr const char* TypeName = "ADD_FRIEND";
  static std::string GetBadgeID(const std::string& friendId);

  explicit NewFriendNotification(const base::Value& entry);
  std::string ToLoggableString() const override;

  std::string friendId;
  std::string friendAlias;
};

struct PlayerInstallNotification : BackendNotification {
  static constexpr const char* TypeName = "CREATE_PLAYER";
  static std::string GetBadgeID(std::int64_t createdAt);

  explicit PlayerInstallNotification(const base::Value& entry);

  std::int64_t createdAt = 0;
};

// A number of the player has grown.
struct AdvanceNotification : BackendNotification {
  std::int32_t current = 0;
  std::int32_t previous = 0;

 protected:
  AdvanceNotification(const base::Value& entry, const char* type);
  static std::string IdOf(const char* type, std::int32_t current, std::int32_t previous);
};

struct PlayerLevelUpNotification : AdvanceNotification {
  static constexpr const char* TypeName = "PLAYER_LEVEL_UP";
  static std::string GetBadgeID(std::int32_t now, std::int32_t before) { return IdOf(TypeName, now, before); }
  explicit PlayerLevelUpNotification(const base::Value& entry) : AdvanceNotification(entry, TypeName) {}
};

struct PlayerRankUpNotification : AdvanceNotification {
  static constexpr const char* TypeName = "INCREASE_SKILLRATING";
  static std::string GetBadgeID(std::int32_t now, std::int32_t before) { return IdOf(TypeName, now, before); }
  explicit PlayerRankUpNotification(const base::Value& entry) : AdvanceNotification(entry, TypeName) {}
};

struct StadiumUnlockNotification : AdvanceNotification {
  static constexpr const char* TypeName = "STADIUM_UNLOCK";
  static std::string GetBadgeID(std::int32_t now, std::int32_t before) { return IdOf(TypeName, now, before); }
  explicit StadiumUnlockNotification(const base::Value& entry) : AdvanceNotification(entry, TypeName) {}
};

// A season has ended.
struct DivisionUpdateNotification : BackendNotification {
  static constexpr const char* TypeName = "DIVISION_UPDATE";
  enum class State { None, Promoted, Demoted };

  explicit DivisionUpdateNotification(const base::Value& entry);
  void AfterCreated() override;  // reports the result to analytics, once

  std::int32_t newDivisionId = 0;
  std::int32_t previousDivisionId = 0;
  std::int32_t rank = 0;
  std::string previousReward;
  std::string previousSeasonId;
  std::string newSeasonId;
  State divisionState = State::None;
};

// Somebody has accepted the player's invitation.
struct FacebookRewardNotification : BackendNotification {
  static constexpr const char* TypeName = "FB_REQUEST_ACCEPTED";

  explicit FacebookRewardNotification(const base::Value& entry);

  std::string acceptorPlayerId;
  std::string acceptorPlayerAlias;
};

// Steps of an event are done. All share one id, so the tracker holds one at a time.
struct EventCompletedNotification : BackendNotification {
  static constexpr const char* TypeName = "STEPS_UNLOCK";
  static std::string GetBadgeID() { return TypeName; }

  explicit EventCompletedNotification(const base::Value& entry);  // an exception without the steps

  std::string event;
  std::vector<double> steps;  // counted from 0
};

// Announces the banner that has its id.
struct HomeBannerNotification : BackendNotification {
  static constexpr const char* TypeName = "HOME_BANNER";

  explicit HomeBannerNotification(const base::Value& entry);
};

}  // namespace Kalvon::SDK
