#pragma once
// One clan (a "league" on screen), and the entry point of everything that a player does with clans.
//
// Many records exist side by side: the player's own, search results, the clans in a leaderboard. An operation leaves
// its outcome (Message, ActionIsOk) on the record that it was called on, and the clan that the player ends up in on the
// player's record. A refusal by the backend is such an outcome, never an exception.
//
// A record always lives in a std::shared_ptr: an operation that waits keeps it alive, also when its holder drops it.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/gamedata/response_code.h"
#include "sdk/social/clan_member.h"
#include "sdk/social/donation_records.h"

namespace Kalvon::SDK {

class BasicUserProfile;
class Clan;
struct LeaderboardData;
struct ProfileData;
struct Transaction;

using ClanList = std::vector<std::shared_ptr<Clan>>;

class Clan : public std::enable_shared_from_this<Clan> {
 public:
  using Members = std::vector<ClanMember>;
  static constexpr std::string_view NoResults = "Search did not yield results";

  Clan() = default;
  Clan(std::string name, std::string id);
  Clan(std::string name, std::string description, base::Value metadata, bool isPublic,
       std::int32_t trophyJoinRequirement);  // still to be created
  Clan(std::string id, std::string name, std::string description, base::Value metadata, bool isPublic,
       std::int32_t trophyJoinRequirement);
  explicit Clan(const base::Value& record);  // with its members; what is no object reads as no clan

  // Stand for the clan of that player, whichever it is; GetUserClan finds out.
  explicit Clan(const BasicUserProfile& profile);
  explicit Clan(const LeaderboardData& entry);

  Clan(const Clan&) = delete;
  Clan& operator=(const Clan&) = delete;

  // The record. A blank id stands for no clan.
  const std::string& Id() const { return m_id; }
  const std::string& Name() const { return m_name; }
  const std::string& Description() const { return m_description; }
  const base::Value& Metadata() const { return m_metadata; }  // a map whose keys the screens choose, or none
  bool IsPublic() const { return m_isPublic; }
  std::int32_t TrophyJoinRequirement() const { return m_trophyJoinRequirement; }
  const std::string& PlayfabIdProfileUser() const { return m_playfabIdProfileUser; }
  void SetId(std::string id) { m_id = std::move(id); }
  void SetName(std::string name) { m_name = std::move(name); }
  void SetDescription(std::string description) { m_description = std::move(description); }
  void SetMetadata(base::Value metadata) { m_metadata = std::move(metadata); }
  void SetIsPublic(bool isPublic) { m_isPublic = isPublic; }
  void SetTrophyJoinRequirement(std::int32_t trophies) { m_trophyJoinRequirement = trophies; }

  void InitializeClan(const base::Value& record = {}, bool loadMembers = true);  // none: everything is reset
  void InitClan();  // no clan any more; the trophy requirement stays
  void SetClan(const Clan& clan);
  std::string ToString() const;

  // The outcome of the last operation.
  const std::string& Message() const { return m_message; }
  bool ActionIsOk() const { return m_actionIsOk; }

  // Members. A list is never changed, only replaced: copy it to keep it over a wait.
  const Members& ClanMembers() const;
  std::int32_t ClanMembersCount() const;
  void SetClanMembers(Members members);
  void InitializeClanMembers(const base::Value& records);
  const ClanMember* GetMember(std::string_view playFabId) const;
  const RoleClanMember* GetRolMember(std::string_view playFabId) const;
  bool ExistsMember(std::string_view playFabId) const;  // among those whose profile is loaded
  bool MembersIsLoad() const;
  bool MembersAreFresh() const;  // loaded just now: names and trophies change
  bool IsAdmin() const;          // the signed-in player, of this clan
  bool CanKickPlayer() const { return CanKickPlayer(m_id); }
  bool CanKickPlayer(std::string_view clanId) const;

  // The members with their profiles, the signed-in player first. Returns at once while a load is running.
  base::Task<> ListMembersAsync();
  base::Task<> LoadMembersAsync(base::Value records);
  bool IsRunningSearchMembers() const { return m_isRunningSearchMembers; }

  // Loading and searching.
  base::Task<std::shared_ptr<Clan>> GetUserClan();           // this record; none when its player is in no clan
  base::Task<std::shared_ptr<Clan>> InitializeAsCoreUser();  // the same, tried again until start-up has ended
  base::Task<std::optional<ClanList>> GetClansByNameAsync(std::string name);  // none for a blank name
  base::Task<std::optional<ClanList>> GetClansByNameAsync() { return GetClansByNameAsync(m_name); }
  base::Task<std::shared_ptr<Clan>> GetClansByIdAsync(std::string id);  // a new record, or none
  base::Task<std::shared_ptr<Clan>> GetClansByIdAsync();                // this record, read again
  base::Task<ClanList> TryGetClan(std::vector<std::string> clanIds, bool isCritical = false);
  base::Task<ClanList> GetClansAsync(const std::vector<ProfileData>& profilesData);
  const ClanList& ShowClanList();  // the last search by name, which is announced again

  // Membership.
  bool ValidSearch(std::string_view name);
  bool ValidSave() { return ValidSave(*this); }
  bool ValidSave(const Clan& clan);
  base::Task<bool> CreateAsync(std::string language);
  base::Task<bool> Update(std::shared_ptr<Clan> clan, std::string language);  // clan: the id and the edited values
  base::Task<> Join(Transaction transaction);                                 // on the clan to join
  base::Task<> Leave(Transaction transaction);                                // on the player's record, as all below
  base::Task<> Kick(std::string playerToKickoutId, Transaction transaction);

  // Card donations.
  base::Task<std::vector<DonationRequest>> GetListOfRequestedDonationsAsync();
  base::Task<RequestDonationResponse> RequestCard(std::string cardId);
  base::Task<DonationRequestResponse> DonateCard(std::string donationRequestId, std::int32_t amount);

  // What is left of earlier versions: none of it sends anything, and all but the first log what to use instead.
  base::Task<> RequestClansByName(std::string name, bool fullList);
  void Create(const Clan& clan);
  base::Task<bool> CreateAsync(const Clan& clan);
  void Delete(std::string_view clanId);
  base::Task<std::shared_ptr<Clan>> GetUserClanAsync(std::string playfabIdProfileUser = {});
  base::Task<bool> IsMemberAsync(std::string playfabId);
  void JoinMembers(const Clan& clan) { JoinMembers(clan.Id()); }
  void JoinMembers(std::string_view clanId);
  base::Task<> JoinMembersAsync(std::string playFabId, const Clan* clan = nullptr);
  void KickPlayer(std::string_view clanId, std::string_view playerToKickoutId);
  void KickPlayer(std::string_view playerToKickoutId);
  bool ListMembers();
  base::Task<> ListMembersAsync(std::string playfabId);
  void QuitMember();
  base::Task<> RemoveMembersAsync(std::string playFabId);
  void RequestClan();

  base::Event<ResponseCode, bool, const std::string&> OnCreated;  // code, success, the backend's message
  base::Event<ResponseCode, bool, const std::string&> OnUpdated;
  base::Event<const ClanList&, const std::string&> UpdatedRequestClansListEvent;
  base::Event<ResponseCode, const std::string&> UpdatedRequestClansListErrorEvent;  // refused before any request
  base::Event<const std::string&, const DonationRequest&> OnDonationRequestUpdated;

 private:
  void SetOutcome(bool ok, std::string message = {});
  bool MayJoin();
  base::Task<ClanList> GetClans(std::string name, std::optional<std::vector<std::string>> ids, Transaction transaction);
  base::Task<> FetchMembers();
  void ShareMembersOf(const Clan& clan);

  std::string m_id;
  std::int32_t m_changes = 0;  // what was asked for before the last one is older than this record
  std::string m_name;
  std::string m_description;
  base::Value m_metadata;
  bool m_isPublic = false;
  std::int32_t m_trophyJoinRequirement = 0;

  // A member's profile has a record of this clan again. That one only sees the list, or the two would hold each other.
  std::shared_ptr<const Members> m_heldMembers;
  std::weak_ptr<const Members> m_members;
  std::int64_t m_membersTime = 0;  // when their profiles were loaded, on the profiler's clock
  bool m_isRunningSearchMembers = false;

  std::string m_playfabIdProfileUser;
  ClanList m_clans;
  std::string m_message;
  bool m_actionIsOk = false;
};

}  // namespace Kalvon::SDK
