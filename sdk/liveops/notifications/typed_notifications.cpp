/*
 * Turns entries of the backend into typed notifications. Each constructor hands the entry to its
 * base, reads its fields from the payload and then sets type and id; the reading has to come first
 * where the id is built from those fields. Equal content gives an equal id, so an entry that is
 * polled again meets the badge already in the tracker. Where there is a GetBadgeID, constructor
 * and screens share one formula.
 */
#include "sdk/liveops/notifications/typed_notifications.h"

#include "sdk/analytics/analytics.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"
#include "sdk/liveops/notifications/notification_tracker.h"

namespace Kalvon::SDK {

std::string NewCardNotification::GetBadgeID(const std::string& card) { return TypeName + card; }

NewCardNotification::NewCardNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "card", card, EOnNotFound::LogError);
  SetType(TypeName);
  SetID(GetBadgeID(card));
}

std::string NewCardNotification::ToLoggableString() const {
  return Notification::ToLoggableString() + " card: " + card;
}

// Built from the id and not the alias, so a changed alias does not make a second badge.
std::string NewFriendNotification::GetBadgeID(const std::string& friendId) { return TypeName + friendId; }

NewFriendNotification::NewFriendNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "id", friendId, EOnNotFound::LogError);
  Read(Payload(), "alias", friendAlias, EOnNotFound::LogError);
  SetType(TypeName);
  SetID(GetBadgeID(friendId));
}

std::string NewFriendNotification::ToLoggableString() const {
  return Notification::ToLoggableString() + " ALIAS: " + friendAlias;
}

std::string PlayerInstallNotification::GetBadgeID(std::int64_t createdAt) {
  // The number has to become text first, as adding it to TypeName itself would move the pointer.
  // 17 gives CREATE_PLAYER17.
  return TypeName + std::to_string(createdAt);
}

PlayerInstallNotification::PlayerInstallNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "createdAt", createdAt, EOnNotFound::LogError);
  SetType(TypeName);
  SetID(GetBadgeID(createdAt));
}

AdvanceNotification::AdvanceNotification(const Value& entry, const char* type) : BackendNotification(entry) {
  Read(Payload(), "current", current, EOnNotFound::LogError);
  Read(Payload(), "previous", previous, EOnNotFound::LogError);
  SetType(type);
  SetID(IdOf(type, current, previous));
}

std::string AdvanceNotification::IdOf(const char* type, std::int32_t current, std::int32_t previous) {
  // The new number comes first: a level-up from 4 to 5 gives PLAYER_LEVEL_UP-5-4.
  return fmt::format("{}-{}-{}", type, current, previous);
}

DivisionUpdateNotification::DivisionUpdateNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "newDivision", newDivisionId, EOnNotFound::LogError);
  Read(Payload(), "previousDivision", previousDivisionId, EOnNotFound::LogError);
  Read(Payload(), "rank", rank, EOnNotFound::LogError);
  Read(Payload(), "previousReward", previousReward, EOnNotFound::Nothing);
  Read(Payload(), "previousSeasonId", previousSeasonId, EOnNotFound::Nothing);
  Read(Payload(), "newSeasonId", newSeasonId, EOnNotFound::Nothing);
  // The higher id is the better division: from 3 to 4 is a promotion, while equal ids leave None.
  if (newDivisionId > previousDivisionId) divisionState = State::Promoted;
  if (newDivisionId < previousDivisionId) divisionState = State::Demoted;
  SetType(TypeName);
  // Here the previous division comes before the new one: rank 2, from 3 to 4, gives
  // DIVISION_UPDATE-2-3-4.
  SetID(fmt::format("{}-{}-{}-{}", TypeName, rank, previousDivisionId, newDivisionId));
}

void DivisionUpdateNotification::AfterCreated() {
  // The same result can be listed again and built as a new object, so the memory of what was
  // reported lies in the tracker, not here.
  if (Core::Instance()->NotificationTracker()->IsFirstReport(*this)) Analytics::SendDivisionsResult(*this);
}

FacebookRewardNotification::FacebookRewardNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "AcceptorPlayerId", acceptorPlayerId, EOnNotFound::LogError);
  Read(Payload(), "AcceptorAlias", acceptorPlayerAlias, EOnNotFound::LogError);
  SetType(TypeName);
  SetID(fmt::format("{}_{}", TypeName, acceptorPlayerId));
}

EventCompletedNotification::EventCompletedNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "event", event, EOnNotFound::LogError);
  // Held in a variable so that the list outlives the loop over its items. A step that does not
  // yield a number throws, and no notification comes about.
  const Value completed = ReadList(Payload(), "stepsCompleted");
  for (const Value& step : completed.Items()) steps.push_back(step.As<double>().value());
  SetType(TypeName);
  SetID(GetBadgeID());
}

HomeBannerNotification::HomeBannerNotification(const Value& entry) : BackendNotification(entry) {
  std::string bannerId;
  Read(Payload(), "id", bannerId, EOnNotFound::LogError);
  SetType(TypeName);
  // The banner's own id, without the type in front.
  SetID(std::move(bannerId));
}

}  // namespace Kalvon::SDK
