#pragma once
// Fetches the clan's donation requests every few seconds, and follows the player's own.

#include <optional>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "sdk/social/donation_records.h"

namespace Kalvon::SDK {

class Core;

class UserDonationsListener : public base::Lifetime {
 public:
  static constexpr std::int64_t DonationsCheckIntervalMs = 5000;

  explicit UserDonationsListener(Core& core) : m_core(core) {}
  ~UserDonationsListener() { EndLifetime(); }

  // Only a running listener announces what it finds.
  void Start() { m_running = true; }
  void Stop() { m_running = false; }

  void CheckDonations();  // for every tick: starts an update when one is due
  base::Task<> UpdateDonationsAsync();

  const std::vector<DonationRequest>& DonationRequests() const { return m_donationRequests; }
  const DonationRequest* PlayerRequest() const { return m_request ? &*m_request : nullptr; }

  base::Event<const DonationRequest&> NewDonationEvent;  // somebody gave to the player's request
  base::Event<const std::vector<DonationRequest>&> UpdatedDonationsListEvent;

 private:
  void FollowOwnRequest();

  Core& m_core;
  std::optional<DonationRequest> m_request;
  bool m_running = false;
  std::vector<DonationRequest> m_donationRequests;
  std::int64_t m_nextDonationsCheck = 0;  // on the profiler's clock
};

}  // namespace Kalvon::SDK
