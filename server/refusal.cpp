/*
 * Throws the two kinds of early ending, and translates a Refusal for answers that can carry only a
 * ServiceError.
 */
#include "server/refusal.h"

namespace server {

void Refuse(Code code, std::string message) { throw Refusal{code, std::move(message)}; }

void RefuseArgument(std::string_view key) { Refuse(Code::BAD_REQUEST, "Invalid argument: " + std::string(key)); }

void Fail(int errorCode, std::string message) { throw services::MakeError(errorCode, std::move(message)); }

// Three codes have a counterpart; the others, such as FORBIDDEN, become InternalError, so there
// only the message tells the reason.
services::ServiceError ToServiceError(const Refusal& refusal) {
  switch (refusal.code) {
    case Code::BAD_REQUEST:
      return services::MakeError(ErrorCode::InvalidArguments, refusal.message);
    case Code::INSUFFICIENT_FUNDS:
      return services::MakeError(ErrorCode::InsufficientFunds, refusal.message);
    case Code::NOT_FOUND:
      return services::MakeError(ErrorCode::NotFound, refusal.message);
    default:
      return services::MakeError(ErrorCode::InternalError, refusal.message);
  }
}

}  // namespace server
