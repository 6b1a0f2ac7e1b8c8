// The record and its members. Searches are in clan_search.cpp, what changes a membership in clan_membership.cpp.

#include "sdk/social/clan.h"

#include "platform/base/profiler.h"
#include "platform/base/task_tools.h"
#include "sdk/backend/backend_client.h"
#include "sdk/gamedata/rows.h"
#include "sdk/social/leaderboard_data.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/public_user.h"

namespace Kalvon::SDK {
namespace {

constexpr int MaxProfileRequests = 25;
constexpr std::int64_t MembersStayFreshMs = 10'000;

// Turns an exception into false, so one unreadable profile costs one member and not the whole
// list. The profile is taken by value to stay alive during the wait.
Task<bool> LoadMemberProfile(std::shared_ptr<PublicUser> profile) {
  try {
    co_return co_await profile->TryGetUserDataFromPlayFab(false);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Couldn't read the profile of a clan member");
  }
  co_return false;
}

}  // namespace

// Mind the order: here the name comes before the id, while the constructor with six arguments
// takes the id first. Both are strings, so a swap compiles.
Clan::Clan(std::string name, std::string id) : m_id(std::move(id)), m_name(std::move(name)) {}

Clan::Clan(std::string name, std::string description, Value metadata, bool isPublic, std::int32_t trophyJoinRequirement)
    : Clan({}, std::move(name), std::move(description), std::move(metadata), isPublic, trophyJoinRequirement) {}

Clan::Clan(std::string id, std::string name, std::string description, Value metadata, bool isPublic,
           std::int32_t trophyJoinRequirement)
    : m_id(std::move(id)),
      m_name(std::move(name)),
      m_description(std::move(description)),
      m_metadata(std::move(metadata)),
      m_isPublic(isPublic),
      m_trophyJoinRequirement(trophyJoinRequirement) {}

Clan::Clan(const Value& record) { InitializeClan(record); }
Clan::Clan(const BasicUserProfile& profile) : m_playfabIdProfileUser(profile.PlayFabId()) {}
Clan::Clan(const LeaderboardData& entry) : m_playfabIdProfileUser(entry.playFabId) {}

// Everything is reset first, so what the record lacks does not linger from the former clan. With
// loadMembers false the member list stays empty.
void Clan::InitializeClan(const Value& record, bool loadMembers) {
  InitClan();
  // InitClan leaves this value alone, so it is reset separately.
  m_trophyJoinRequirement = 0;
  if (!record.IsMap()) return;

  // The id may come under either key; if both are there, "_id" wins.
  Read(record, record.Find("_id") ? "_id" : "id", m_id, EOnNotFound::Nothing);
  Read(record, "name", m_name, EOnNotFound::Nothing);
  Read(record, "public", m_isPublic, EOnNotFound::Nothing);
  Read(record, "trophyJoinRequirement", m_trophyJoinRequirement, EOnNotFound::Nothing);
  Read(record, "description", m_description, EOnNotFound::Nothing);
  m_metadata = ReadMap(record, "metadata", EOnNotFound::Nothing);
  if (loadMembers) InitializeClanMembers(record["members"]);
}

void Clan::InitClan() {
  // Tells a member load that is waiting on this record that its reply belongs to an older state
  // and must be discarded.
  ++m_changes;
  m_id.clear();
  m_name.clear();
  m_description.clear();
  m_metadata = {};
  m_isPublic = false;
  SetClanMembers({});
}

// Takes over the clan's data and shares its member list without copying it. The outcome, the event
// handlers and the player whom this record stands for stay its own.
void Clan::SetClan(const Clan& clan) {
  ++m_changes;
  m_id = clan.m_id;
  m_name = clan.m_name;
  m_description = clan.m_description;
  m_metadata = clan.m_metadata;
  m_isPublic = clan.m_isPublic;
  m_trophyJoinRequirement = clan.m_trophyJoinRequirement;
  ShareMembersOf(clan);
}

std::string Clan::ToString() const {
  return fmt::format(
      " Clan Id {}\n Name: {}\n Description: {}\n TrophyJoinRequirement: {}\n IsPublic {}\n Metadata: {}\n"
      " ClanMembersCount: {}\n IsAdmin: {}\n\n",
      m_id, m_name, m_description, m_trophyJoinRequirement, base::TextOf(Value(m_isPublic)), base::TextOf(m_metadata),
      ClanMembersCount(), base::TextOf(Value(IsAdmin())));
}

void Clan::SetOutcome(bool ok, std::string message) {
  m_actionIsOk = ok;
  m_message = std::move(message);
}

// Gives an empty list when no record holds the members any more. The reference does not keep the
// list alive: it dangles once the last holder has replaced or dropped its list.
const Clan::Members& Clan::ClanMembers() const {
  static const Members nobody;
  auto members = m_members.lock();
  return members ? *members : nobody;
}

std::int32_t Clan::ClanMembersCount() const { return static_cast<std::int32_t>(ClanMembers().size()); }

void Clan::SetClanMembers(Members members) {
  // The shared pointer owns the list and the weak one is what readers use, so ownership can be
  // given up later without losing sight of it.
  m_members = m_heldMembers = std::make_shared<const Members>(std::move(members));
}

void Clan::ShareMembersOf(const Clan& clan) {
  // Locking the weak pointer also works for a record that merely sees its list. If that list is
  // gone, this record ends up without members.
  m_members = m_heldMembers = clan.m_members.lock();
  m_membersTime = clan.m_membersTime;
}

void Clan::InitializeClanMembers(const Value& records) {
  Members members;
  for (const Value& record : records.Items()) members.push_back(ClanMember::Read(record));
  SetClanMembers(std::move(members));
}

// Searches by memberId, so it finds members without a loaded profile too, unlike ExistsMember. The
// pointer leads into the list and is valid no longer than that.
const ClanMember* Clan::GetMember(std::string_view playFabId) const {
  const Members& members = ClanMembers();
  auto found = std::ranges::find(members, playFabId, &ClanMember::memberId);
  return found != members.end() ? &*found : nullptr;
}

const RoleClanMember* Clan::GetRolMember(std::string_view playFabId) const {
  const ClanMember* member = GetMember(playFabId);
  return member ? &member->role : nullptr;
}

bool Clan::ExistsMember(std::string_view playFabId) const {
  return std::ranges::any_of(ClanMembers(), [&](const ClanMember& entry) {
    return entry.ProfileIsLoad() && entry.member->PlayFabId() == playFabId;
  });
}

bool Clan::MembersIsLoad() const {
  // all_of is true for an empty list, so without the first test a clan whose members were not
  // fetched would count as loaded.
  return !ClanMembers().empty() && std::ranges::all_of(ClanMembers(), &ClanMember::ProfileIsLoad);
}

bool Clan::MembersAreFresh() const {
  // With profiles loaded at 50'000 ms the list is fresh up to 59'999 and stale from 60'000 on.
  return MembersIsLoad() && base::Profiler::TimeMs() < m_membersTime + MembersStayFreshMs;
}

// An administrator whose profile is not loaded does not count, so this is false until the member
// list has its profiles.
bool Clan::IsAdmin() const {
  std::string player = SignedIn::PlayerId();
  return !m_id.empty() && std::ranges::any_of(ClanMembers(), [&](const ClanMember& entry) {
    return entry.IsAdmin() && entry.ProfileIsLoad() && entry.member->PlayFabId() == player;
  });
}

bool Clan::CanKickPlayer(std::string_view clanId) const {
  // The right is asked of the player's own record, because this one may be a search result without
  // members.
  return !clanId.empty() && clanId == SignedIn::ClanId() && SignedIn::OwnClan()->IsAdmin();
}

// The old list stays until the new one is whole: without it the player would be no administrator in the meantime.
Task<> Clan::ListMembersAsync() {
  if (m_isRunningSearchMembers) co_return;
  // Declared before the guard below and so destroyed after it: the guard still writes to this
  // record when the task ends. The call throws if no shared_ptr owns the record.
  auto self = shared_from_this();
  m_isRunningSearchMembers = true;
  base::OnExit finished([this] { m_isRunningSearchMembers = false; });
  std::int32_t changesBefore;
  do {  // again, if he has removed somebody, or is in another clan by now
    changesBefore = m_changes;
    // If m_changes was 4 and SetClan makes it 5 during the wait, FetchMembers stores nothing and
    // the loop asks again for the new id. A blank id ends the loop, as there is no clan to ask
    // about.
    co_await FetchMembers();
  } while (m_changes != changesBefore && !m_id.empty());
}

Task<> Clan::FetchMembers() {
  const std::int32_t changesBefore = m_changes;
  const std::string id = m_id;
  Logger::Log("Id clan: {} Name: {}", id, m_name);

  auto result = co_await SignedIn::Backend().GetClanMembers(id, Transaction("Clan.ListMembersAsync"));
  // Comes before the test for success, or a late failure for the former clan would empty the list
  // of the present one.
  if (m_changes != changesBefore) co_return;
  if (!result.success) {
    Logger::Log("ListMembersAsync: {} Fail", id);
    SetClanMembers({});
    co_return;
  }

  co_await LoadMembersAsync(result.data.value_or(Value()));
  Logger::Log("ListMembersAsync: {} Success", id);
  // The id is compared again because loading the profiles was another wait. If this is the
  // player's clan but a separate record, his own record gets the same list and load time.
  if (m_id == id && id == SignedIn::ClanId()) SignedIn::OwnClan()->ShareMembersOf(*this);
}

Task<> Clan::LoadMembersAsync(Value records) {
  auto self = shared_from_this();
  const std::int32_t changesBefore = m_changes;
  Logger::Log("LoadMembersAsync");

  Members members, others;
  base::ParallelTasks<bool> requests;
  // Members whose profile is there already go first, the others follow in the order of the
  // records: of A, B and C with only B loaded, the result is B, A, C.
  for (const Value& record : records.Items()) {
    ClanMember entry = ClanMember::Read(record);
    if (entry.ProfileIsLoad()) {
      members.push_back(std::move(entry));
      continue;
    }
    std::function<Task<bool>()> load = [profile = entry.member] { return LoadMemberProfile(profile); };
    others.push_back(std::move(entry));
    co_await base::AddParallel(requests, load, MaxProfileRequests);
  }
  // Each member in others has its request at the same index. Waiting by index keeps their order,
  // whichever request finishes first.
  for (std::size_t i = 0; i < others.size(); ++i) {
    bool loaded = co_await requests[i];
    if (loaded) {
      members.push_back(others[i]);
    } else {
      Logger::Log("Discarding clan member {}: user data is not available", others[i].memberId);
    }
  }
  if (m_changes != changesBefore) co_return;  // these were the members of another clan, or before one was removed

  SetClanMembers(std::move(members));
  m_membersTime = base::Profiler::TimeMs();
  for (const ClanMember& entry : ClanMembers()) {
    if (const auto& shown = entry.member->Clan()) {
      // SetClan also raises the change count of the member's record, so a load running there is
      // discarded and repeated.
      shown->SetClan(*this);
      // List, profile and clan record would otherwise form a ring of shared pointers that is never
      // freed. That record's ClanMembers turns empty once no other record holds the list.
      shown->m_heldMembers.reset();
    }
  }
  Logger::Log("LoadMembersAsync count: {}", ClanMembersCount());
}

}  // namespace Kalvon::SDK
