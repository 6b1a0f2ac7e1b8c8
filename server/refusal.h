#pragma once
// How a request ends early, from whatever depth. Both kinds are thrown, and undo all that the request has done.

#include <string>

#include "platform/services/common.h"
#include "sdk/gamedata/response_code.h"

namespace server {

using Code = Kalvon::SDK::ResponseCode;
namespace ErrorCode = services::ErrorCode;

// Of the game's rules: it becomes the answer's code and message, which a player may see. The client counts other codes
// than 402 to 406, 409, 410 and 422 as an outage.
struct Refusal {
  Code code;
  std::string message;
};

[[noreturn]] void Refuse(Code code, std::string message);
[[noreturn]] void RefuseArgument(std::string_view key);

// Of the service around the game: throws the ServiceError of this code.
[[noreturn]] void Fail(int errorCode, std::string message);

services::ServiceError ToServiceError(const Refusal& refusal);

}  // namespace server
