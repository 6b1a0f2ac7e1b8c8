#pragma once
// What decides the number on each badge of the menu.

#include "client/app/core/singleton.h"
#include "client/ui/common/ui_element.h"
#include "client/ui/controls/badge.h"

namespace Kalvon::SDK {
class NotificationTracker;
}

namespace Kalvon::ZarnVorda {

// Counts at its start, and in the frame after each change of the tracker.
class ZarnBadgeUpdaterBase : public Component {
  DECLARE_FIELDS();

 protected:
  void OnStart() override;
  void OnFrame() override;
  virtual void OnNotifictaionsUpdated(SDK::NotificationTracker& tracker, ZarnBadge* badge) = 0;

  Ref<ZarnBadge> m_badge;

 private:
  bool m_changed = false;
};

// The number of notifications whose type it accepts.
class ZarnBadgeCountingUpdater : public ZarnBadgeUpdaterBase {
  void OnNotifictaionsUpdated(SDK::NotificationTracker& tracker, ZarnBadge* badge) override;
  virtual bool IsValidNotification(std::string_view type) const = 0;
};

class ZarnBadgeAchievementsUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override { return type == "Achievement"; }
};

class ZarnBadgeDailyChallengesUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override { return type == "DailyChallenges"; }
};

// Both of these, the second only while that feature is open.
class ZarnBadgeChallengesUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override;
};

class ZarnBadgeNewsUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override { return type == "news"; }
};

class ZarnBadgeShopUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override { return type == "shop"; }
};

// With a second badge for the cards that can be upgraded.
class ZarnBadgeNewCardsUpdater : public ZarnBadgeCountingUpdater {
  DECLARE_FIELDS();
  bool IsValidNotification(std::string_view type) const override { return type == "ADD_CARD"; }
  void OnEnable() override;
  void OnDisable() override { m_userData.End(); }
  void OnDeckUpdate();

  Ref<ZarnBadge> m_cardUpgradeBadge;
  base::Subscription m_userData;
};

// Stays from a change of division until the player has looked at it; only in a running season.
class ZarnBadgeNewDivision : public MonoSingleton<ZarnBadgeNewDivision> {
  DECLARE_FIELDS();

 public:
  static constexpr char kNewDivisionBadge[] = "newDivisionBadge";

  Task<> SetDivisionBadge(std::string value);  // kept in his custom data
  bool CanCheckSeasonActive() const;

 private:
  void OnStart() override;
  Task<> CheckSeasonActive();

  Ref<ZarnBadge> m_badge;
  bool m_seasonActive = false;
  int m_level = -1;
};

// The tutorial sets it, and the first visit to the lessons takes it away.
class ZarnBadgeTrainingCampFromCustomDataPulse : public UIElement {
  DECLARE_FIELDS();

 public:
  static constexpr char kFirstTrainingCampBadge[] = "firstTrainingCampBadge";

  void SetFirstBadge(const std::string& value);  // kept in the player's custom data
  void ClaimFirstBadge();

 private:
  void OnEnable() override;

  Ref<ZarnBadge> m_badge;
  bool m_alreadyFirstClaimed = false;
};

}  // namespace Kalvon::ZarnVorda
