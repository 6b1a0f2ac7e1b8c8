/*
 * Polls the clan's donation requests and follows the player's own one between polls.
 * CheckDonations limits the rate and starts UpdateDonationsAsync, which replaces the list,
 * announces it and lets FollowOwnRequest compare the new list with the remembered m_request.
 */
#include "sdk/social/user_donations_listener.h"

#include "platform/base/logger.h"
#include "platform/base/profiler.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void UserDonationsListener::CheckDonations() {
  std::int64_t now = base::Profiler::TimeMs();
  if (now < m_nextDonationsCheck) return;
  // Set before the update starts, so a failed update also waits out the interval.
  m_nextDonationsCheck = now + DonationsCheckIntervalMs;
  base::Detach(UpdateDonationsAsync(), [](std::exception_ptr failure) {
    base::Logger::LogException(failure, "Couldn't update clan donations");
  });
}

base::Task<> UserDonationsListener::UpdateDonationsAsync() {
  User* player = m_core.User();
  if (!player || !player->HasClan()) {
    m_donationRequests.clear();  // they were another clan's
    m_request.reset();
    co_return;
  }

  m_donationRequests = co_await player->Clan()->GetListOfRequestedDonationsAsync();
  // The listener may have been stopped during the wait, and then no event may follow.
  if (!m_running) co_return;
  UpdatedDonationsListEvent.Raise(m_donationRequests);
  FollowOwnRequest();
}

// The first sight of a request is only remembered; gifts already in it raise no event. Afterwards
// it is followed by its id, and once that is gone, a later check can pick up a new request.
void UserDonationsListener::FollowOwnRequest() {
  if (!m_request) {
    auto own = std::ranges::find(m_donationRequests, m_core.User()->PlayFabId(), &DonationRequest::userId);
    if (own == m_donationRequests.end()) return;
    base::Logger::Log("Donation request detected, current count {}", own->donations.size());
    m_request = *own;
    return;
  }

  auto current = std::ranges::find(m_donationRequests, m_request->donationId, &DonationRequest::donationId);
  if (current == m_donationRequests.end()) {
    base::Logger::Log("Donations finished for {}", m_request->cardName);
    m_request.reset();
  } else {
    // Must be compared before m_request is overwritten: a rise from 2 to 3 raises the event, an
    // unchanged amount does not.
    bool received = current->donatedAmount != m_request->donatedAmount;
    m_request = *current;
    if (received) NewDonationEvent.Raise(*m_request);
  }
}

}  // namespace Kalvon::SDK
