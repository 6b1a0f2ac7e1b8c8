// Operations of earlier versions, which only say what has taken their place.

#include "platform/base/logger.h"
#include "sdk/social/clan.h"

namespace Kalvon::SDK {
namespace {

void WarnObsolete(std::string_view operation, std::string_view successor) {
  base::Logger::LogWarning("Obsolete: {} is deprecated, please use {} instead.", operation, successor);
}

}  // namespace

// The co_return makes this a coroutine that finishes with nothing done; with an empty body the
// function would end without a Task to return. It logs no warning.
base::Task<> Clan::RequestClansByName(std::string, bool) { co_return; }

void Clan::Create(const Clan&) { WarnObsolete("Create(Clan clan)", "Task<bool> CreateAsync(string language)"); }

base::Task<bool> Clan::CreateAsync(const Clan& clan) {
  // Borrows the warning of Create, which ignores the clan; the false below tells the caller that
  // none was founded.
  Create(clan);
  co_return false;
}

void Clan::Delete(std::string_view) {
  base::Logger::LogWarning("Obsolete: Delete(string clanId) is deprecated instead.");
}

base::Task<std::shared_ptr<Clan>> Clan::GetUserClanAsync(std::string) {
  WarnObsolete("GetUserClanAsync", "Core.Instance.User.GetClanAsync");
  // Null whatever the id, which is also what GetUserClan gives for a player in no clan.
  co_return nullptr;
}

base::Task<bool> Clan::IsMemberAsync(std::string) {
  base::Logger::LogWarning("Obsolete: IsMemberAsync is deprecated.");
  // False for any id and without asking the backend, so it says nothing about real membership.
  co_return false;
}

void Clan::JoinMembers(std::string_view) { WarnObsolete("JoinMembers(Clan clan)", "Core.Instance.User.JoinClan()"); }

base::Task<> Clan::JoinMembersAsync(std::string, const Clan*) {
  WarnObsolete("JoinMembersAsync", "Core.Instance.User.JoinClan");
  co_return;
}

void Clan::KickPlayer(std::string_view, std::string_view) {
  WarnObsolete("KickPlayer(string clanId, string playerToKickoutId)",
               "Core.Instance.User.KickPlayer(playerToKickoutId)");
}

void Clan::KickPlayer(std::string_view) {
  WarnObsolete("KickPlayer(string string playerToKickoutId)", "Core.Instance.User.KickPlayer(playerToKickoutId)");
}

bool Clan::ListMembers() {
  WarnObsolete("ListMembers()", "ListMembersAsync()");
  // True although nothing was requested, so it must not be read as a sign that the members are
  // loaded.
  return true;
}

base::Task<> Clan::ListMembersAsync(std::string) {
  WarnObsolete("ListMembersAsync(string playfabId)", "ListMembersAsync()");
  co_return;
}

void Clan::QuitMember() { WarnObsolete("QuitMember()", "Core.Instance.User.LeaveClan()"); }

base::Task<> Clan::RemoveMembersAsync(std::string) {
  // The successor named here is itself obsolete and sends the caller on to LeaveClan.
  WarnObsolete("RemoveMembersAsync", "QuitMember");
  co_return;
}

void Clan::RequestClan() { WarnObsolete("RequestClan()", "Core.Instance.User.GetClanAsync"); }

}  // namespace Kalvon::SDK
