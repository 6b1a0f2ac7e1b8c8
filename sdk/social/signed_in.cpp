/*
 * Gives access to the running core, its backend client and the signed-in player, and turns a
 * missing one into OwnerGone through StillThere.
 */
#include "sdk/social/signed_in.h"

#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK::SignedIn {
namespace {

template <class T>
T& StillThere(T* part) {
  if (!part) throw base::OwnerGone{};
  return *part;
}

}  // namespace

Core& TheCore() { return StillThere(Core::Instance()); }
BackendClient& Backend() { return StillThere(TheCore().BackendClient()); }
User& Player() { return StillThere(User::GetInstance()); }

// ResetClan supplies the blank record, so the clan is read again after it.
std::shared_ptr<Clan> OwnClan() {
  if (!Player().Clan()) Player().ResetClan();
  return Player().Clan();
}

// Tests the instance itself, because Player() would throw where an empty text is wanted.
std::string PlayerId() { return User::GetInstance() ? User::GetInstance()->PlayFabId() : std::string(); }
std::string ClanId() {
  return User::GetInstance() && User::GetInstance()->Clan() ? User::GetInstance()->Clan()->Id() : std::string();
}

}  // namespace Kalvon::SDK::SignedIn
