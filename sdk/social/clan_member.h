#pragma once
// One entry of a clan's member list: who it is, in which role, and his public profile once that has been loaded.

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/value.h"

namespace Kalvon::SDK {

class PublicUser;

struct RoleClanMember {
  std::string name;
  std::string roleId;
};

struct ClanMember {
  static constexpr std::string_view ROLE_ADMIN = "ADMIN";

  RoleClanMember role;
  std::shared_ptr<PublicUser> member;  // empty of values until it is loaded
  std::string memberId;

  // From {"playerId", "role"}; what is no object is an exception. The signed-in player's profile is filled at once.
  static ClanMember Read(const base::Value& record);

  ClanMember(std::string name, std::string roleId, std::string id, std::string playfabId);
  explicit ClanMember(std::string playfabId);

  bool IsAdmin() const { return role.roleId == ROLE_ADMIN; }
  bool ProfileIsLoad() const;
};

// How a profile document names its player's clan.
struct ClanData {
  std::string id;

  ClanData() = default;
  explicit ClanData(const base::Value& data);
};

}  // namespace Kalvon::SDK
