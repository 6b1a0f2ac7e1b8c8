/*
 * Reads clan and division reward notifications from their payloads and gives each a type and an
 * id. A clan notification also works out at once what the app has to do, by comparing its group
 * with the player's present clan. Division rewards marked as deprecated clear themselves after
 * creation and are left out of FindPending.
 */
#include "sdk/social/social_notifications.h"

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/signed_in.h"

namespace Kalvon::SDK {

ClanNotification::ClanNotification(const Value& entry, TypeNotification typeNotification)
    : BackendNotification(entry), kind(typeNotification) {
  using enum TypeNotification;
  // An update comes in two shapes. Without a groupId the payload is the clan's own record, whose
  // id and name have other keys.
  bool isClanRecord = kind == GROUP_UPDATED && !Payload().Find("groupId");
  Read(Payload(), isClanRecord ? "_id" : "groupId", groupId, EOnNotFound::LogError);
  Read(Payload(), isClanRecord ? "name" : "groupName", groupName, EOnNotFound::LogError);
  if (kind != GROUP_DELETED && kind != GROUP_UPDATED) Read(Payload(), "playfabId", playfabId, EOnNotFound::LogError);
  // The one kicked is the signed-in player, whatever the payload says. This must precede SetID, as
  // the badge id contains playfabId.
  if (kind == KICKED_FROM_CLAN) playfabId = SignedIn::PlayerId();
  SetType(std::string(base::NameOf(kind)));
  SetID(GetBadgeID(kind, groupId, playfabId));
  // News of another clan leaves all three flags false.
  if (groupId != SignedIn::ClanId()) return;

  // A reload that finds no clan leaves the record as it is, so every end of the membership must ask for the reset.
  bool playerIsOut =
      (kind == GROUP_PLAYER_LEFT || kind == GROUP_PLAYER_KICKED_OUT) && playfabId == SignedIn::PlayerId();
  resetClan = playerIsOut || kind == GROUP_DELETED || kind == KICKED_FROM_CLAN;
  // These comparisons rest on the order of the enum, so a new or moved kind can change the flags.
  // GROUP_PLAYER_JOINED reloads without a popup, GROUP_DELETED does both, and
  // GROUP_DONATION_REQUEST shows a popup without a reload.
  reloadClan = kind <= GROUP_UPDATED;
  showMessagePopup = kind >= GROUP_PLAYER_KICKED_OUT;
}

std::string ClanNotification::GetBadgeID(TypeNotification kind, std::string_view groupId, std::string_view playfabId) {
  return fmt::format("{}-{}-{}", base::NameOf(kind), groupId, base::Trim(playfabId));
}

DivisionRewardsNotification::DivisionRewardsNotification(const Value& entry) : BackendNotification(entry) {
  Read(Payload(), "division", division, EOnNotFound::LogError);
  Read(Payload(), "group", group, EOnNotFound::LogError);
  Read(Payload(), "reward", reward, EOnNotFound::LogError);
  Read(Payload(), "rank", rank, EOnNotFound::LogError);
  Read(Payload(), "deprecated", deprecated, EOnNotFound::Nothing);
  Read(Payload(), "previousSeasonId", previousSeasonId, EOnNotFound::Nothing);
  Read(Payload(), "newSeasonId", newSeasonId, EOnNotFound::Nothing);
  SetType(TypeName);
  // A rank of 3 with the reward "gold" gives DIVISION_REWARDS-3-gold, and the suffix keeps a
  // deprecated one apart from it.
  SetID(fmt::format("{}-{}-{}{}", TypeName, rank, reward, deprecated ? "-Deprecated" : ""));
}

void DivisionRewardsNotification::AfterCreated() {
  if (!deprecated) return;
  Logger::Log("Discarding division reward notification. matching inbox message expected");
  base::Detach(ClearAsync());
}

// Clearing runs detached, so the tracker may still hold deprecated notifications, and they are
// filtered out here. Without a core or a tracker the list is empty.
std::vector<std::shared_ptr<DivisionRewardsNotification>> DivisionRewardsNotification::FindPending() {
  const NotificationTracker* tracker = Core::Instance() ? Core::Instance()->NotificationTracker() : nullptr;
  if (!tracker) return {};
  auto pending = tracker->GetNotifications<DivisionRewardsNotification>();
  std::erase_if(pending, [](const auto& notification) { return notification->deprecated; });
  return pending;
}

}  // namespace Kalvon::SDK
