/*
 * Marks new cards by the notifications of the SDK's tracker: CardBadge lights up on a single card,
 * and NewCardsCount shows how many there are. The badge goes out when its card is selected or its
 * details are shown, and that clears the notification too.
 */
#include "client/screens/cards/card_badge.h"

#include "client/screens/cards/card_info_popup_base.h"
#include "client/ui/controls/selectable_item.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardBadge, Component, m_cardUIItem, m_highlightVisualRoot, m_cardInfoButton);

void CardBadge::OnStart() {
  UpdateState();
  SDK::RunningCore().NotificationTracker()->NotificationsUpdatedEvent.Add(*this, [this] { m_trackerChanged = true; });
  if (m_cardUIItem) m_cardUIItem->ItemSelectedEvent.Add(*this, [this](SelectableItemBase&) { Clear(); });
  if (m_cardInfoButton) m_cardInfoButton->CardInfoDisplayedEvent.Add(*this, [this] { Clear(); });
}

void CardBadge::OnFrame() {
  // Updates of the tracker just set the flag, so several within one frame cost a single lookup
  // here. The flag is reset before the lookup.
  if (std::exchange(m_trackerChanged, false)) UpdateState();
}

void CardBadge::UpdateState() { ShowHighlight(GetNotification() != nullptr); }

void CardBadge::Clear() {
  // Without a highlight there is nothing to clear, so repeated taps start no further requests.
  if (!m_highlightShown) return;
  // Clearing isn't waited for; the highlight goes out at once.
  if (const auto notification = GetNotification()) base::Detach(notification->ClearAsync());
  ShowHighlight(false);
}

// Finds the notification by a badge id made from the card's name. Null stands for "not new" as
// well as for a missing item, card, core or tracker, so the badge is dark in all these cases.
std::shared_ptr<SDK::Notification> CardBadge::GetNotification() const {
  const SDK::Core* core = SDK::Core::Instance();
  const SDK::CardTemplate* card = m_cardUIItem ? m_cardUIItem->CurrentCard() : nullptr;
  if (!card || !core || !core->NotificationTracker()) return nullptr;
  return core->NotificationTracker()->TryGetNotification(SDK::NewCardNotification::GetBadgeID(card->CardName()));
}

void CardBadge::ShowHighlight(bool show) {
  // The field must change together with the visual, as Clear relies on it.
  m_highlightShown = show;
  m_highlightVisualRoot->SetActive(show);
}

DEFINE_FIELDS(NewCardsCount, Component, m_label);

void NewCardsCount::OnStart() {
  UpdateState();
  SDK::RunningCore().NotificationTracker()->NotificationsUpdatedEvent.Add(*this, [this] { UpdateState(); });
}

void NewCardsCount::UpdateState() {
  const std::size_t count =
      SDK::RunningCore().NotificationTracker()->GetNotifications<SDK::NewCardNotification>().size();
  // Three notifications give "3 New!"; none empties the label instead of showing a zero.
  m_label->text = count > 0 ? fmt::format("{} New!", count) : "";
}

}  // namespace Kalvon::ZarnVorda
