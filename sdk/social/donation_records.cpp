/*
 * Turns the backend's donation records and answers into typed objects. A DonationRequest is built
 * from a parsed record, along with the gifts in it, and then answers questions about itself with
 * the clock, the signed-in player and his cards, so those answers can change while the record does
 * not. The two response types take either path from their constructors: on success they parse the
 * payload into a request, on failure SetErrorStatus matches the backend's English text against
 * known phrases to pick a code. A change of wording at the backend therefore ends in the unknown
 * code.
 */
#include "sdk/social/donation_records.h"

#include "platform/base/date_time.h"
#include "platform/base/text.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/rarities.h"
#include "sdk/gamedata/rows.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

bool Mentions(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

void WarnOfUnknownDonationError(std::string_view text) {
  Logger::LogWarning("Unknown donation error message: {}", text);
}

}  // namespace

Donation::Donation(const Value& record) {
  Read(record, "UserId", userId, EOnNotFound::LogError);
  Read(record, "Amount", amount);
}

DonationRequest::DonationRequest(const Value& record) {
  Read(record, "_id", donationId, EOnNotFound::LogError);
  Read(record, "ClanId", clanId, EOnNotFound::LogError);
  Read(record, "Card", cardName, EOnNotFound::LogError);
  Read(record, "UserId", userId, EOnNotFound::LogError);
  Read(record, "RequestedAmount", requestedAmount);
  Read(record, "DonatedAmount", donatedAmount);
  Read(record, "CreatedAt", createdAt, EOnNotFound::LogError);
  Value gifts = ReadList(record, "Donations");
  for (const Value& gift : gifts.Items()) donations.emplace_back(gift);
}

// The limit itself counts: at exactly 24 hours after createdAt the request has run out. Needs a
// running core for its clock, else TheCore throws OwnerGone.
bool DonationRequest::HasRunOut() const {
  return SignedIn::TheCore().Clock()->Time() - base::ToUtcDateTime(createdAt) >= base::DayMs;
}

bool DonationRequest::WasMadeByOwnUser() const { return userId == SignedIn::PlayerId(); }

// Adds up copies, not gifts: two gifts of 1 and 2 copies from the player give 3.
std::int32_t DonationRequest::OwnDonationsCount() const {
  std::string player = SignedIn::PlayerId();
  std::int32_t count = 0;
  for (const Donation& gift : donations) {
    if (gift.userId == player) count += gift.amount;
  }
  return count;
}

// The player must own a spare copy, and the limit comes from the card's rarity. With a
// maxUserDonate of 4, a player who has given 3 may go on and one who has given 4 may not. The age
// of the request plays no part here; HasRunOut answers that.
bool DonationRequest::CanCurrentUserDonate() const {
  const CardCollection& cards = SignedIn::Player().CardCollection();
  const CardStatus* owned = cards.GetCardStatus(cardName);
  if (!owned || owned->repetitions <= 0 || WasMadeByOwnUser() || IsComplete()) return false;
  const CardTemplate* card = cards.GetCurrentlyOwnedCardTemplate(cardName);
  return card && OwnDonationsCount() < card->Data().rarity->maxUserDonate;
}

RequestDonationResponse::RequestDonationResponse(bool succeeded, std::string_view response) : success(succeeded) {
  if (succeeded) {
    donationRequest.emplace(base::DeserializeDictionary(response));
  } else {
    SetErrorStatus(response);
  }
}

// The code starts as unknown, so blank and unrecognised texts keep it. The known phrases may stand
// anywhere in the text.
void RequestDonationResponse::SetErrorStatus(std::string_view response) {
  success = false;
  errorCode = ErrorCodes::unknown;
  if (base::IsBlank(response)) {
    Logger::LogWarning("Null donation error message");
  } else if (Mentions(response, "The donation already exists")) {
    errorCode = ErrorCodes::donation_already_exists;
  } else if (Mentions(response, "Invalid card")) {
    errorCode = ErrorCodes::invalid_card;
  } else {
    WarnOfUnknownDonationError(response);
  }
}

// A successful answer leaves errorCode at None and isValid at true, their defaults.
DonationRequestResponse::DonationRequestResponse(bool succeeded, std::string_view response) {
  if (!succeeded) {
    SetErrorStatus(response);
    return;
  }
  Value answer = base::DeserializeDictionary(response);
  donationRequest.emplace(ReadMap(answer, "donation", EOnNotFound::LogError));
  state = ReadMap(answer, "status", EOnNotFound::LogError);
}

// isValid is cleared where the request itself is gone or its id is bad, and also for unrecognised
// text. Errors about the amount or the giver keep it true, since the request may still take
// another donation. A blank text returns early and keeps it true as well, with the code unknown.
void DonationRequestResponse::SetErrorStatus(std::string_view response) {
  errorMsg = response;
  errorCode = ErrorCodes::unknown;
  if (base::IsBlank(response)) return;

  if (Mentions(response, "The donation does not exist or was completed")) {
    errorCode = ErrorCodes::donation_does_not_exists_or_completed;
    isValid = false;
  } else if (Mentions(response, "The donation id is invalid")) {
    errorCode = ErrorCodes::invalid_donation_id;
    isValid = false;
  } else if (Mentions(response, "Amount is required")) {
    errorCode = ErrorCodes::donation_amount_required;
  } else if (response.starts_with("Trying to donate more than the user has")) {
    errorCode = ErrorCodes::user_without_enough_cards;
  } else if (response.starts_with("Trying to donate more than it is allowed")) {
    errorCode = ErrorCodes::user_donating_more_cards_than_allowed;
  } else if (response == "You cannot donate to yourself") {
    errorCode = ErrorCodes::user_donating_to_itself;
  } else {
    WarnOfUnknownDonationError(response);
    isValid = false;
  }
}

}  // namespace Kalvon::SDK
