/*
 * Builds the entries of a member list from backend records and ties the signed-in player's own
 * entry to his live User, so that his name and trophies follow later data events.
 */
#include "sdk/social/clan_member.h"

#include "platform/base/text.h"
#include "sdk/gamedata/rows.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

// A list of members may be shown for hours, in which his name and trophies change.
static void FollowSignedInPlayer(PublicUser& member) {
  User& player = SignedIn::Player();
  member.SetProfile(player);
  // The handler captures by reference, so member must stay at its address. It does while the entry
  // is returned or copied, because it lives behind a shared_ptr.
  player.UserDataReceivedEvent.Add(member, [&] { member.SetProfile(player); });
}

ClanMember ClanMember::Read(const Value& record) {
  std::string id, roleId;
  SDK::Read(record, "playerId", id, EOnNotFound::Nothing);
  SDK::Read(record, "role", roleId, EOnNotFound::Nothing);
  // The record has no separate role name or profile id, so the role id and the player id each
  // serve twice.
  ClanMember entry(roleId, roleId, id, id);
  if (id == SignedIn::PlayerId()) FollowSignedInPlayer(*entry.member);
  return entry;
}

ClanMember::ClanMember(std::string name, std::string roleId, std::string id, std::string playfabId)
    : role{std::move(name), std::move(roleId)},
      member(std::make_shared<PublicUser>(SignedIn::TheCore(), std::move(playfabId))),
      memberId(std::move(id)) {}

ClanMember::ClanMember(std::string playfabId) : ClanMember({}, {}, {}, std::move(playfabId)) {}

bool ClanMember::ProfileIsLoad() const { return member && !base::IsBlank(member->UserID()); }

ClanData::ClanData(const Value& data) : id(base::TextOf(data["id"])) {}

}  // namespace Kalvon::SDK
