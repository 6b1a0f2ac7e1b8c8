// What a player does as a member: founding, editing, joining, leaving, kicking, and giving cards.

#include "platform/base/text.h"
#include "sdk/analytics/analytics.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// In offline mode every clan request succeeds without a record, and nothing has happened.
bool BringsClan(const RequestResult<>& result) { return result.success && result.data && result.data->IsMap(); }

// Leaving is reported in the same words: analytics has no others.
void ReportLeagueJoin(const std::string& clanId) {
  Analytics::SendPlayerEvent(Analytics::EventTag::League_join,
                             Value::Map({{"league_id", clanId}, {"leaguejoin_step", "accepted"}}));
}

// After a failure, because perhaps only the answer was lost. True: he is in a clan now, and was in none.
Task<bool> FollowOwnClan() {
  // Read before the refresh, which can change the answer; without it a player who was a member all
  // along would be announced as newly joined.
  const bool hadClan = SignedIn::Player().HasClan();
  co_await SignedIn::Player().RefreshClanAsync();
  const bool hasJoined = !hadClan && SignedIn::Player().HasClan();
  if (hasJoined) SignedIn::TheCore().InvokeOnJoinClanRequest(true, {});
  co_return hasJoined;
}

}  // namespace

// Each call starts a new outcome, so a good name also wipes the message of an earlier operation;
// ValidSave builds on that.
bool Clan::ValidSearch(std::string_view name) {
  bool valid = !base::IsBlank(name);
  SetOutcome(false, valid ? "" : " Name field is required.");
  if (!valid) Logger::Log("{}", m_message);
  return valid;
}

// Checks the name first because that resets the message, then adds to it. With both fields blank
// the text becomes " Name field is required. Description field is required."
bool Clan::ValidSave(const Clan& clan) {
  bool validName = ValidSearch(clan.m_name);
  if (!base::IsBlank(clan.m_description)) return validName;
  m_message += " Description field is required.";
  Logger::Log("{}", m_message);
  return false;
}

Task<bool> Clan::CreateAsync(std::string language) {
  // Held by the coroutine so that the clan outlives the awaits even if the caller drops it. The
  // clan must already be owned by a shared_ptr, or shared_from_this throws.
  auto self = shared_from_this();
  if (!ValidSave()) co_return false;

  auto result = co_await SignedIn::Backend().CreateClan(*this, std::move(language), Transaction("Clan.CreateClan"));
  if (!result.success) {
    const bool hasJoined = co_await FollowOwnClan();
    // The clan counts as founded when the player went from no clan to one that bears the trimmed
    // name he asked for: " Wolves " matches "Wolves", while a clan of another name leaves the
    // failure standing.
    const bool wasFounded = hasJoined && SignedIn::OwnClan()->m_name == base::Trim(m_name);
    m_message = fmt::format("Clan {} {}", m_name, wasFounded ? "was created " : "could not be created");
    OnCreated.Raise(wasFounded ? ResponseCode::SUCCESS : result.responseCode, wasFounded, result.message);
    co_return wasFounded;
  }
  // Offline the caller gets true, but no event is raised and the player's own clan stays as it
  // was.
  if (!BringsClan(result)) co_return true;

  InitializeClan(*result.data);
  m_message = fmt::format("Clan {} was created ", m_name);
  Logger::Log("{} Id: {}", m_message, m_id);
  SignedIn::OwnClan()->SetClan(*this);
  co_await SignedIn::OwnClan()->ListMembersAsync();
  OnCreated.Raise(result.responseCode, true, result.message);
  co_return true;
}

Task<bool> Clan::Update(std::shared_ptr<Clan> clan, std::string language) {
  auto self = shared_from_this();
  // Only a clan other than the player's own costs this extra request. If it does not exist, the
  // update ends here without raising OnUpdated.
  if (clan->m_id != SignedIn::ClanId()) {
    bool exists = co_await SignedIn::Backend().ClanExistsById(clan->m_id, Transaction("Clan.Update"));
    if (!exists) {
      m_message = fmt::format("Clan {} does not exist", clan->m_name);
      Logger::Log("{}", m_message);
      co_return false;
    }
  }

  bool isAdmin = SignedIn::OwnClan()->IsAdmin();
  auto result =
      co_await SignedIn::Backend().UpdateClan(*clan, std::move(language), isAdmin, Transaction("Clan.Update"));
  if (!result.success) {
    m_message = "Clan could not be updated";
    Logger::LogError("{}", m_message);
    OnUpdated.Raise(result.responseCode, false, result.message);
    // Not awaited, as the result is false whatever the refresh finds; CreateAsync has to wait
    // because its own answer depends on it.
    base::Detach(FollowOwnClan());
    co_return false;
  }
  if (!BringsClan(result)) co_return false;

  InitializeClan(*result.data);
  m_message = "Clan was updated ";
  Logger::Log("{} Id: {}", m_message, clan->m_id);
  SignedIn::OwnClan()->SetClan(*this);
  OnUpdated.Raise(result.responseCode, true, result.message);
  co_return true;
}

// What the backend would refuse anyway, as far as this record can tell.
bool Clan::MayJoin() {
  const User& player = SignedIn::Player();
  if (player.HasClan()) {
    m_message = "Impossible to join, player is already a member of a clan! " + player.Clan()->m_name;
    return false;
  }
  // Equality is enough for trophies but not for room: with a requirement of 1000 a rating of 1000
  // passes and 999 does not, and with a cap of 50 a clan of 49 takes him while one of 50 is full.
  if (player.SkillRating() < m_trophyJoinRequirement) {
    m_message = "Player doesnt meet trophy join requirement!";
  } else if (ClanMembersCount() >= SignedIn::TheCore().GameData()->general.leaguesMemberCountCap) {
    m_message = "Clan is full!";
  } else {
    return true;
  }
  Logger::Log("{}", m_message);
  return false;
}

// A refusal by MayJoin, a success and a failure each raise the core's join event, so a listener
// gets an answer on each of these paths.
Task<> Clan::Join(Transaction transaction) {
  auto self = shared_from_this();
  SetOutcome(false);
  if (!MayJoin()) {
    SignedIn::TheCore().InvokeOnJoinClanRequest(false, m_message);
    co_return;
  }

  auto result = co_await SignedIn::Backend().JoinClan(m_id, std::move(transaction));
  bool joined = BringsClan(result);
  if (joined) {
    // The record goes into the player's own clan and not into this object, which may be just a
    // search result.
    SignedIn::OwnClan()->InitializeClan(*result.data);
    if (ChatClientWrapper* chat = SignedIn::TheCore().ChatClient()) chat->ForgetChannel();
    ReportLeagueJoin(m_id);
    SetOutcome(true, fmt::format("Successfully joined clan {}!", m_name));
    co_await SignedIn::OwnClan()->ListMembersAsync();
    Logger::Log("{}", m_message);
  } else {
    SetOutcome(false, result.message);
    Logger::Log("Failure joining the clan: {} playFabId: {} !", m_id, SignedIn::PlayerId());
  }
  SignedIn::TheCore().InvokeOnJoinClanRequest(joined, result.message);
  // If only the answer was lost, this raises the join event again with true, so listeners must
  // accept a success after a failure.
  if (!joined) base::Detach(FollowOwnClan());
}

Task<> Clan::Leave(Transaction transaction) {
  auto self = shared_from_this();
  SetOutcome(false);
  if (!SignedIn::Player().HasClan()) {
    m_message = "Impossible to leave, player is not already a member of a clan! ";
    co_return;
  }

  // Copied because this may be the player's own clan, which InitClan resets before the report and
  // the message use them.
  const std::string id = m_id, name = m_name;
  auto result = co_await SignedIn::Backend().LeaveClan(id, std::move(transaction));
  // Not found: he is out already, by somebody else's doing.
  if (!result.success && result.responseCode != ResponseCode::NOT_FOUND) {
    SetOutcome(false, result.message);
    Logger::Log("Failure leave the clan: {} playFabId: {} !", id, SignedIn::PlayerId());
    co_return;
  }
  SignedIn::OwnClan()->InitClan();
  ReportLeagueJoin(id);
  SetOutcome(true, fmt::format("Successfully leave clan {}!", name));
  Logger::Log("{}", m_message);
}

Task<> Clan::Kick(std::string playerToKickoutId, Transaction transaction) {
  auto self = shared_from_this();
  auto result =
      co_await SignedIn::Backend().KickOutMemberclan(m_id, std::move(playerToKickoutId), std::move(transaction));
  m_actionIsOk = BringsClan(result);
  if (!m_actionIsOk) {
    m_message = result.message;
    co_return;
  }
  // The member is already out on the backend, so an unreadable record is only logged: m_actionIsOk
  // stays true and the exception does not reach the caller.
  try {
    InitializeClan(*result.data);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Couldn't read the clan after the kick");
  }
}

Task<std::vector<DonationRequest>> Clan::GetListOfRequestedDonationsAsync() {
  return SignedIn::Backend().GetClanDonationRequests(m_id);
}

Task<RequestDonationResponse> Clan::RequestCard(std::string cardId) {
  RequestDonationResponse answer = co_await SignedIn::Backend().PostClanDonationRequest(std::move(cardId));
  ChatClientWrapper* chat = SignedIn::TheCore().ChatClient();
  // Detached so that the chat cannot hold up the answer. A successful answer is expected to carry
  // its request, which is dereferenced here.
  if (answer.success && chat) base::Detach(chat->SendCardDonationMessage(*answer.donationRequest));
  co_return answer;
}

Task<DonationRequestResponse> Clan::DonateCard(std::string donationRequestId, std::int32_t amount) {
  auto self = shared_from_this();
  DonationRequestResponse answer = co_await SignedIn::Backend().DonateCardToClan(donationRequestId, amount);
  // Goes by the presence of the record and not by a success flag. The id was not moved into the
  // call above because it is needed here.
  if (answer.donationRequest) OnDonationRequestUpdated.Raise(donationRequestId, *answer.donationRequest);
  co_return answer;
}

}  // namespace Kalvon::SDK
