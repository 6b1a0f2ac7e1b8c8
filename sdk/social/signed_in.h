#pragma once
// How clans and the other records that outlive a core reach the running one. Where it, or the part asked for, has gone,
// these throw OwnerGone: the operation ends as quietly as those that the core owned. Otherwise: sdk/user/signed_in.h.

#include <memory>
#include <string>

namespace Kalvon::SDK {

class BackendClient;
class Clan;
class Core;
class User;

namespace SignedIn {

Core& TheCore();
BackendClient& Backend();
User& Player();
std::shared_ptr<Clan> OwnClan();  // never null: without a clan it is a blank record

// These two answer without a core as well: with the empty text.
std::string PlayerId();
std::string ClanId();

}  // namespace SignedIn
}  // namespace Kalvon::SDK
