#pragma once
// A member's request for copies of a card, what the others have given to it, and the backend's answers about both.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

struct Donation {
  std::string userId;
  std::int32_t amount = 0;

  explicit Donation(const base::Value& record);
};

// A snapshot: every list and every answer makes new ones.
struct DonationRequest {
  std::string donationId;
  std::string clanId;
  std::string cardName;
  std::string userId;  // who asks
  std::int32_t requestedAmount = 0;
  std::int32_t donatedAmount = 0;
  std::string createdAt;
  std::vector<Donation> donations;

  // A record without its amounts or its list of donations is an exception.
  explicit DonationRequest(const base::Value& record);

  bool IsComplete() const { return donatedAmount >= requestedAmount; }
  bool HasRunOut() const;  // it stands for a day

  // As the signed-in player sees it.
  bool WasMadeByOwnUser() const;
  std::int32_t OwnDonationsCount() const;
  bool CanCurrentUserDonate() const;
};

// The answer to a new request. The names of the codes are parts of the keys of their texts.
struct RequestDonationResponse {
  enum class ErrorCodes { none, unknown, invalid_card, donation_already_exists };

  bool success = false;
  std::optional<DonationRequest> donationRequest;
  ErrorCodes errorCode = ErrorCodes::none;

  // The response is the payload as JSON text on success, else the backend's error text.
  RequestDonationResponse(bool succeeded, std::string_view response);
  void SetErrorStatus(std::string_view response);
};

// The answer to a donation.
struct DonationRequestResponse {
  enum class ErrorCodes {
    None,
    unknown,
    donation_amount_required,
    invalid_donation_id,
    donation_does_not_exists_or_completed,
    user_without_enough_cards,
    user_donating_more_cards_than_allowed,
    user_donating_to_itself,
  };

  base::Value state;                               // the giver's profile afterwards
  std::optional<DonationRequest> donationRequest;  // as it stands afterwards
  std::string errorMsg;
  ErrorCodes errorCode = ErrorCodes::None;
  bool isValid = true;  // false: there is no use in offering this request any longer

  // The response is the payload as JSON text on success, else the backend's error text.
  DonationRequestResponse(bool succeeded, std::string_view response);
  void SetErrorStatus(std::string_view response);
};

}  // namespace Kalvon::SDK
