// How the user's profile, segments and experiments come from the backend.

#include "platform/base/clock.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/backend/backend_dispatcher.h"
#include "sdk/backend/backend_services_monitor.h"
#include "sdk/backend/backend_transports.h"
#include "sdk/core/core.h"
#include "sdk/liveops/config/experiment_data.h"
#include "sdk/user/other_account.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

Task<CloudScriptResult> User::InitPlayer() { return Backend().InitPlayer(Transaction("User.InitPlayer")); }

Task<std::optional<UserProfileState>> User::RequestPlayerProfile(bool updateData) {
  // Only one request runs at a time, and a second caller gets none at once. The guard below comes
  // after this line, so that a caller turned away does not clear the flag of the running request.
  if (std::exchange(m_updatingProfile, true)) co_return std::nullopt;
  base::OnExit done([this] { m_updatingProfile = false; });
  // Cleared before the request and not after it, so that a refresh asked for in the meantime is
  // not lost.
  if (updateData) m_refreshIsDue = false;
  Transaction transaction("User.RequestPlayerProfile");
  // An updating request is not to be repeated by the transaction. When it brings no profile,
  // m_refreshIsDue is set again and RefreshWhenDue starts the next one.
  transaction.triesOnce = updateData;
  try {
    UserProfileState state = co_await m_core.Dispatcher()->RequestPlayerProfile(transaction);
    if (!state.HasProfile()) {  // the backend client has logged why
      m_refreshIsDue |= updateData;
      co_return std::nullopt;
    }
    if (updateData) co_await SetNewUserDataReceivedFromBackend(state);
    co_return state;
  } catch (const std::exception&) {
    // Unlike an answer without a profile, an exception does not make the refresh due again.
    Logger::LogException(std::current_exception(), "Failed to request profile!");
    co_return std::nullopt;
  }
}

Task<> User::RefreshProfileAsync() {
  if (OfflineMode() || (LooksIntoOtherAccount(*this) && !IsPlayfabIdLinkedToDevice())) co_return;
  Logger::Log("Refreshing player profile");
  // While a request is running, the call below returns at once with nothing. The flag has
  // RefreshWhenDue ask again afterwards.
  m_refreshIsDue |= m_updatingProfile;  // that answer may be older than what the caller wants to see
  co_await RequestPlayerProfile(true);
}

// Made to be called again and again: it starts a refresh when one is due, none is running and the
// pause is over. After a start at 5000 the next comes at 6000 at the earliest.
void User::RefreshWhenDue() {
  constexpr std::int64_t PauseMs = 1000;
  const std::int64_t now = base::SteadyNow();
  if (!m_refreshIsDue || m_updatingProfile || m_accountIsBanned || now < m_nextRefresh) return;
  // Set before the refresh starts, so that one that fails or returns at once is also followed by
  // the pause.
  m_nextRefresh = now + PauseMs;
  base::Detach(RefreshProfileAsync());
}

Task<> User::UpdatedProfileDeprecatedCards() {
  co_await RequestPlayerProfile(true);
  // Runs whether or not the request has brought a profile.
  NotifyUserItemsChanged();
}

// The flag keeps a second loop from starting while one is still catching up.
void User::CheckMatchInfoUpdated() {
  if (!m_catchingUpWithMatch && !OfflineMode() && !IsProfileUpdatedWithMatchInfo(false)) {
    base::Detach(CatchUpWithMatch());
  }
}

// The waits grow, because the backend may never close that match.
Task<> User::CatchUpWithMatch() {
  m_catchingUpWithMatch = true;
  base::OnExit done([this] { m_catchingUpWithMatch = false; });
  for (std::int32_t tries = 1; !IsProfileUpdatedWithMatchInfo(false); ++tries) {
    co_await RefreshProfileAsync();
    // Asked again right after the refresh, so that the loop ends without a last wait once the
    // profile has caught up.
    if (!IsProfileUpdatedWithMatchInfo(false)) {
      co_await base::MainQueue::Delay(BackendClient::CalculateRetryDelayMs(tries));
    }
  }
}

bool User::HasSegment(std::string_view segment) const {
  // A blank name asks for nothing and is met, and so is any name while the segments are unknown.
  // Once they are known, " gold " is looked up as "gold". HasAnySegment, in contrast, is false
  // while they are unknown.
  return base::IsBlank(segment) || !Segments() || Segments()->contains(base::Trim(segment));
}

bool User::HasAnySegment() const { return Segments() && !Segments()->empty(); }

Task<User::SegmentNames> User::GetSegmentsAsync() {
  // Callers that come while a request is running share its task; a new one starts only after the
  // last has finished.
  if (!m_getSegmentsTask || m_getSegmentsTask->Done()) m_getSegmentsTask = GetSegmentsFromPlayFab();
  return *m_getSegmentsTask;
}

Task<> User::RefreshSegments() { co_await GetSegmentsAsync(); }

Task<User::SegmentNames> User::GetSegmentsFromPlayFab() {
  try {
    // Being offline or having the backend disabled is checked before each try, so either also ends
    // a loop that is already retrying.
    for (std::int32_t retries = 0; !OfflineMode() && !Backend().Disabled(); ++retries) {
      std::optional<std::vector<services::Segment>> segments = co_await Backend().PlayfabClient().GetSegmentsAsync();
      if (segments) UpdatedSegments(*segments);
      // Start-up asks before there is a monitor. It goes on without segments rather than wait where nobody would tell.
      if (segments || !m_core.BackendServicesMonitor()) break;
      m_core.BackendServicesMonitor()->PushCommunicationResult("PlayFab", "GetPlayerSegmentsAsync", false, true);
      Logger::Log("GetSegmentsAsync failed retrying... (retries: {})", retries);
      co_await base::MainQueue::Delay(100);
    }
  } catch (const std::exception&) {
    Logger::LogWarning({.exception = std::current_exception()}, "Failed to refresh segments!");
  }
  // After a failure these are the segments known from before, or an empty set when there were
  // none.
  co_return Segments().value_or(SegmentNames());
}

Task<ExperimentData> User::GetExperimentVariants() {
  CloudScriptResult result = co_await Backend().GetExperimentVariants(Transaction("GetExperimentVariants"));
  // A failed request gives the default data and not an exception, so the caller goes on without
  // experiments.
  if (!result.Succeeded()) co_return ExperimentData();
  Value experiments;
  base::TryGetList(ReadMap(result.response, "payload", EOnNotFound::LogError), "userExperiments", experiments);
  co_return ExperimentData(experiments);
}

}  // namespace Kalvon::SDK
