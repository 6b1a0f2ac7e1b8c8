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

User* PlayerIfAny() { return Core::Instance() ? Core::Instance()->User() : nullptr; }

}  // namespace

Core& TheCore() { return StillThere(Core::Instance()); }
BackendClient& Backend() { return StillThere(TheCore().BackendClient()); }
User& Player() { return StillThere(PlayerIfAny()); }

std::shared_ptr<Clan> OwnClan() {
  if (!Player().Clan()) Player().ResetClan();
  return Player().Clan();
}

std::string PlayerId() { return PlayerIfAny() ? PlayerIfAny()->PlayFabId() : std::string(); }
std::string ClanId() { return PlayerIfAny() && PlayerIfAny()->Clan() ? PlayerIfAny()->Clan()->Id() : std::string(); }

}  // namespace Kalvon::SDK::SignedIn
