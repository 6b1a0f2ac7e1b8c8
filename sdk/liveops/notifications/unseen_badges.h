#pragma once
// One badge each for stores, events and news that the player has not seen yet. Clearing it marks all of them as seen,
// which his custom data remembers.

#include <optional>
#include <set>

#include "platform/base/date_time.h"
#include "sdk/liveops/notifications/notification.h"

namespace Kalvon::SDK {

class Core;

class UnseenBadgeProvider : public base::Lifetime {
 public:
  NotificationPtr GetNotification() const;  // null without a badge
  void UpdateNotificationState();

 protected:
  // The badge's id is also the key in the custom data.
  UnseenBadgeProvider(Core& core, const char* id, const char* type) : m_core(core), m_id(id), m_type(type) {}
  virtual ~UnseenBadgeProvider() = default;

  void SeeAll();
  base::Value LoadState() const;
  void SaveState(base::Value state);

  Core& m_core;

 private:
  virtual int CountUnseen() const = 0;
  virtual void RememberAsSeen() = 0;
  base::Task<bool> DeleteNotification();

  const char* m_id;
  const char* m_type;
};

class ShopNotificationProvider final : public UnseenBadgeProvider {
 public:
  static constexpr const char* ShopId = "shopId";
  static constexpr const char* NotificationType = "shop";

  explicit ShopNotificationProvider(Core& core) : UnseenBadgeProvider(core, ShopId, NotificationType) {}
  void Initialize();
  int CountShop() const;  // all of them whenever their number has changed
  void SetVisitedToCurrent() { SeeAll(); }

 private:
  int CountUnseen() const override { return CountShop(); }
  void RememberAsSeen() override;

  using StoreIds = std::set<std::string, std::less<>>;
  StoreIds m_seenStoreIds;
};

// What is unseen follows from the time of the player's last look.
class LastSeenBadgeProvider : public UnseenBadgeProvider {
 public:
  bool HasPreviousDateTime() const { return m_lastTime.has_value(); }
  void SetDateToCurrent() { SeeAll(); }
  void SetLastTimeSeen(base::DateTime time);  // the badge follows at the next change only

 protected:
  using UnseenBadgeProvider::UnseenBadgeProvider;
  void LoadStateFromBackend();

  std::optional<base::DateTime> m_lastTime;

 private:
  void RememberAsSeen() override;
};

class EventNotificationProvider final : public LastSeenBadgeProvider {
 public:
  static constexpr const char* EventScreenId = "eventScreenDate";
  static constexpr const char* NotificationType = "event";

  explicit EventNotificationProvider(Core& core) : LastSeenBadgeProvider(core, EventScreenId, NotificationType) {}
  void Initialize();
  int CountEvents() const;  // all available ones for a player who has never looked

 private:
  int CountUnseen() const override { return CountEvents(); }
};

class NewsNotificationProvider final : public LastSeenBadgeProvider {
 public:
  static constexpr const char* NewsId = "newsDate";
  static constexpr const char* NotificationType = "news";

  explicit NewsNotificationProvider(Core& core) : LastSeenBadgeProvider(core, NewsId, NotificationType) {}
  void Initialize();
  int CountNews() const;  // none for a player who has never looked

 private:
  int CountUnseen() const override { return CountNews(); }
};

}  // namespace Kalvon::SDK
