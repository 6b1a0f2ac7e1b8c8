/*
 * Works out the seconds left until delivery.
 */
#include "sdk/liveops/device/game_notification.h"

#include "platform/base/clock.h"

namespace Kalvon::SDK {

PendingNotification::PendingNotification(GameNotification pending) : notification(std::move(pending)) {
  const std::int64_t now = base::UtcNow();
  // An empty optional is less than any number, so no time gives -1; 1500 ms ahead gives 1.5.
  const bool isToCome = notification.deliveryTime >= now;
  remainingTime = isToCome ? static_cast<double>(*notification.deliveryTime - now) / 1000 : -1;
}

}  // namespace Kalvon::SDK
