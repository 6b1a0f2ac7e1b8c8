// Loading the clan of a player, and looking for clans.

#include "platform/base/task_tools.h"
#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/player_summaries.h"

namespace Kalvon::SDK {

// Works in two steps: the player's profile names the clan, then the clan is loaded by that id.
// Null means that there was no clan to ask for; after a failed clan request self still comes back,
// so callers must look at m_actionIsOk.
Task<std::shared_ptr<Clan>> Clan::GetUserClan() {
  auto self = shared_from_this();
  const std::string playerId(base::Trim(m_playfabIdProfileUser));
  const std::int32_t changesBefore = m_changes;
  if (playerId.empty()) co_return nullptr;

  std::optional<ProfileData> summary = co_await ProfileData::GetProfile(SignedIn::TheCore(), playerId);
  if (!summary || summary->clanId.empty()) {
    Logger::Log("Player {} is not a member of a clan", playerId);
    SetOutcome(true, "Not found");
    co_return nullptr;
  }

  auto result = co_await SignedIn::Backend().GetClanById(summary->clanId, Transaction("Clan.GetUserClan"));
  // A count that differs from the one taken before the first await means that this answer is out
  // of date and would overwrite newer contents. It starts again from the profile, since the clan
  // id may be outdated too.
  if (m_changes != changesBefore) co_return co_await GetUserClan();  // he may have joined or left one meanwhile
  m_actionIsOk = result.success;
  if (!result.success) {
    m_message = result.message;
  } else if (result.data) {
    InitializeClan(*result.data);
  }
  co_return self;
}

// "In no clan" is an answer too: waiting for a better one would hold up the start-up that it waits for.
Task<std::shared_ptr<Clan>> Clan::InitializeAsCoreUser() {
  auto self = shared_from_this();
  std::shared_ptr<Clan> loaded = co_await GetUserClan();
  // Repeats only while the clan request itself fails and the start-up is still running, with a
  // pause before each new attempt.
  while (loaded && !m_actionIsOk && !SignedIn::TheCore().CoreInitFinished()) {
    co_await base::MainQueue::Delay(1000);
    loaded = co_await GetUserClan();
  }

  if (loaded && !m_actionIsOk) {
    m_message = fmt::format("GetClan: {} Fail", SignedIn::PlayerId());
    Logger::Log("{}", m_message);
  } else if (!loaded || m_id.empty()) {
    // Reached only with an answer that brings no clan: null, or a success that left the id empty.
    // A failed request does not reset the clan.
    InitClan();
  }
  co_return self;
}

Task<std::optional<ClanList>> Clan::GetClansByNameAsync(std::string name) {
  auto self = shared_from_this();
  // Cleared before the check, so that after a refused search ShowClanList does not bring back the
  // results of the one before.
  m_clans.clear();
  if (!ValidSearch(name)) {
    m_message = "Name field is required.";
    UpdatedRequestClansListErrorEvent.Raise(ResponseCode::NOT_ALLOWED, m_message);
    co_return std::nullopt;
  }

  ClanList clans = co_await GetClans(std::move(name), std::nullopt, Transaction("Clan.GetClansByName"));
  if (m_actionIsOk) m_message = clans.empty() ? NoResults : "";
  m_clans = clans;
  // Raised after a failed request too, then with an empty list and the backend's message.
  UpdatedRequestClansListEvent.Raise(clans, std::string(m_message));
  co_return clans;
}

const ClanList& Clan::ShowClanList() {
  UpdatedRequestClansListEvent.Raise(ClanList(m_clans), {});
  return m_clans;
}

Task<std::shared_ptr<Clan>> Clan::GetClansByIdAsync(std::string id) {
  auto self = shared_from_this();
  Logger::Log("Clan.GetClansByIdAsync {} ", id);
  auto result = co_await SignedIn::Backend().GetClanById(id, Transaction("Clan.GetClansById"));

  // For an id that no clan has, the backend succeeds with an empty record.
  bool unknown = result.data && result.data->Entries().empty();
  m_actionIsOk = result.success && !unknown;
  // A success without any data is not an unknown id: it gives a clan built from an empty Value,
  // not null.
  if (m_actionIsOk) co_return std::make_shared<Clan>(result.data.value_or(Value()));

  m_message = NoResults;
  Logger::Log("Clan.GetClansByIdAsync {} {}", id, m_message);
  co_return nullptr;
}

Task<std::shared_ptr<Clan>> Clan::GetClansByIdAsync() {
  auto self = shared_from_this();
  std::shared_ptr<Clan> found = co_await GetClansByIdAsync(m_id);
  // Refreshes this object in place. If nothing is found the old contents stay and self is still
  // returned, with m_actionIsOk false.
  if (found) SetClan(*found);
  co_return self;
}

Task<ClanList> Clan::TryGetClan(std::vector<std::string> clanIds, bool isCritical) {
  auto self = shared_from_this();
  // The ids are copied and not moved into the call, because the log below still needs them.
  ClanList clans = co_await GetClans("", clanIds, Transaction("Clan.GetClan", isCritical));
  if (!m_actionIsOk) Logger::Log("Cant load clan data with clan Ids:{}", fmt::join(clanIds, ";"));
  co_return clans;
}

Task<ClanList> Clan::GetClansAsync(const std::vector<ProfileData>& profilesData) {
  auto self = shared_from_this();
  Logger::Log("Request clans profilesData.Count {} ", profilesData.size());
  std::vector<std::string> ids;
  for (const ProfileData& profile : profilesData) {
    // Players of one clan share its id, so each id is asked for once, in order of first
    // appearance: A, B, A becomes A, B.
    if (std::ranges::find(ids, profile.clanId) == ids.end()) ids.push_back(profile.clanId);
  }

  ClanList clans = co_await GetClans("", std::move(ids), Transaction("Clan.GetClansAsync"));
  if (m_actionIsOk) m_message = clans.empty() ? NoResults : "";
  co_return clans;
}

Task<ClanList> Clan::GetClans(std::string name, std::optional<std::vector<std::string>> ids, Transaction transaction) {
  auto self = shared_from_this();
  auto result = co_await SignedIn::Backend().GetClan(std::move(name), std::move(transaction), std::move(ids));
  // The only way for callers to tell a failed request from one that found nothing, as both return
  // an empty list.
  m_actionIsOk = result.success;
  ClanList clans;
  if (!result.success) {
    m_message = result.message;
  } else if (result.data) {
    for (const Value& record : result.data->Items()) clans.push_back(std::make_shared<Clan>(record));
  }
  co_return clans;
}

}  // namespace Kalvon::SDK
