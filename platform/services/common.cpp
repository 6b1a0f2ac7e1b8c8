/*
 * Builds errors from a bare code and turns them into text for a reader. The name and the HTTP
 * status come from one table, and the status text follows from that status, so a caller supplies
 * just code, message and details. A code outside the table still gives a complete error.
 */
#include "platform/services/common.h"

#include <algorithm>

#include "platform/services/http.h"

namespace services {
namespace {

struct ErrorKind {
  int code;
  const char* name;
  int httpStatus;
};

// ConnectionError has status 0 because there was no HTTP answer, and so its status text is empty.
constexpr ErrorKind kErrorKinds[] = {
    {ErrorCode::ConnectionError, "ConnectionError", 0},
    {ErrorCode::AccountBanned, "AccountBanned", 403},
    {ErrorCode::LinkedAccountAlreadyClaimed, "LinkedAccountAlreadyClaimed", 400},
    {ErrorCode::InsufficientFunds, "InsufficientFunds", 400},
    {ErrorCode::NotAuthenticated, "NotAuthenticated", 401},
    {ErrorCode::InvalidSessionTicket, "InvalidSessionTicket", 401},
    {ErrorCode::LinkedIdentifierAlreadyClaimed, "LinkedIdentifierAlreadyClaimed", 400},
    {ErrorCode::EntityTokenInvalid, "EntityTokenInvalid", 401},
    {ErrorCode::MatchmakingTicketMembershipLimitExceeded, "MatchmakingTicketMembershipLimitExceeded", 400},
    {ErrorCode::InvalidArguments, "InvalidArguments", 400},
    {ErrorCode::AccountNotFound, "AccountNotFound", 404},
    {ErrorCode::InvalidCredentials, "InvalidCredentials", 401},
    {ErrorCode::NotLinked, "NotLinked", 400},
    {ErrorCode::NameOrEmailTaken, "NameOrEmailTaken", 409},
    {ErrorCode::NotFound, "NotFound", 404},
    {ErrorCode::InternalError, "InternalError", 500},
    {ErrorCode::WrongState, "WrongState", 400},
};

}  // namespace

std::string ServiceError::Report() const {
  std::string report = name + "\n" + message;
  // A detail "Email" with two texts gives two lines that both start with "Email: "; one without
  // texts gives none.
  for (const auto& [detail, texts] : details) {
    for (const std::string& text : texts) report += "\n" + detail + ": " + text;
  }
  return report;
}

ServiceError MakeError(int code, std::string message, ErrorDetails details) {
  auto found = std::ranges::find(kErrorKinds, code, &ErrorKind::code);
  // Code 7, which has no row, becomes "Unknown" with status 500 and keeps 7 as its code.
  ErrorKind kind = found != std::end(kErrorKinds) ? *found : ErrorKind{code, "Unknown", 500};
  return {code, kind.name, kind.httpStatus, HttpReasonPhrase(kind.httpStatus), std::move(message), std::move(details)};
}

}  // namespace services
