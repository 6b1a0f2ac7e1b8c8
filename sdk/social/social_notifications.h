#pragma once
// The backend's notifications about clans and division rewards.

#include <vector>

#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

// Its three flags say what the app has to do, judged by the clan that the player had when it was made.
struct ClanNotification : BackendNotification {
  enum class TypeNotification {  // their names are the backend's types
    GROUP_PLAYER_JOINED,
    GROUP_PLAYER_LEFT,
    GROUP_PLAYER_KICKED_OUT,
    GROUP_DELETED,
    GROUP_UPDATED,
    GROUP_DONATION_REQUEST,
    GROUP_DONATION_FINISH,
    KICKED_FROM_CLAN,
  };

  TypeNotification kind;
  std::string groupId;
  std::string groupName;
  std::string playfabId;    // whom it is about
  bool reloadClan = false;  // User::RefreshClanAsync
  bool resetClan = false;   // User::ResetClan, after the reload: he is no member any more
  bool showMessagePopup = false;

  ClanNotification(const base::Value& entry, TypeNotification typeNotification);
  static std::string GetBadgeID(TypeNotification kind, std::string_view groupId, std::string_view playfabId);
};

// A season's reward is ready to be claimed.
struct DivisionRewardsNotification : BackendNotification {
  static constexpr const char* TypeName = "DIVISION_REWARDS";

  std::int32_t division = 0;
  std::string group;
  std::string reward;
  std::int32_t rank = 0;
  bool deprecated = false;  // the reward comes as an inbox message instead
  std::string previousSeasonId;
  std::string newSeasonId;

  explicit DivisionRewardsNotification(const base::Value& entry);
  void AfterCreated() override;

  static std::vector<std::shared_ptr<DivisionRewardsNotification>> FindPending();
};

}  // namespace Kalvon::SDK
