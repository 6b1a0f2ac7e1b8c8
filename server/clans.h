#pragma once
// Clans and their members. Who administers one stands in the database; what a request says about that is not read.

#include "server/call.h"

namespace server {

std::string ClanOf(World& world, const std::string& player);  // empty: none

// Who knows the id of a private clan has been invited, as its members' links hold it. Strangers know each clan by a
// second id, which does not let them into a private one. A public one may become private after they have seen it.
std::string ClanIdFor(World& world, const std::string& clan, const std::string& player);

bool IsMember(World& world, const std::string& clan, const std::string& player);
bool IsAdministrator(World& world, const std::string& clan, const std::string& player);

struct ClanTerms {
  std::string name;
  std::string description;
  bool isPublic = true;
  std::int64_t requirement = 0;  // trophies
  Value metadata;
  std::string language;
};

// Both without a word to anybody. The first member becomes the administrator.
void SaveClan(World& world, const std::string& id, const ClanTerms& terms);
void AddMember(World& world, const std::string& clan, const std::string& player);

void LeaveAnyClan(World& world, const std::string& player);

// A badge about a player for all members but one.
void BadgeForClan(World& world, const std::string& clan, const std::string& type, const std::string& about,
                  const std::string& except);

NamedRequests ClanRequests();

}  // namespace server
