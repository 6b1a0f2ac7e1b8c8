/*
 * Defines the result codes of requests, the test for success, and the list of values that goes
 * with the enum's names. Code that handles an answer can ask IsSuccess first and look at the
 * single code afterwards.
 */
#pragma once
// How a backend request ended. The numbers up to 500 follow HTTP.

#include <cstdint>

#include "platform/base/enum_names.h"

namespace Kalvon::SDK {

enum class ResponseCode : std::int32_t {
  SUCCESS = 200,
  READY = 201,
  NOT_READY = 202,
  NON_AUTHORITATIVE_INFORMATION = 203,
  NO_CONTENT = 204,
  RESET_CONTENT = 205,
  PARTIAL_CONTENT = 206,
  BAD_REQUEST = 400,
  UNAUTHORIZED = 401,
  INSUFFICIENT_FUNDS = 402,
  FORBIDDEN = 403,
  NOT_FOUND = 404,
  NOT_ALLOWED = 405,
  NOT_ACCEPTABLE = 406,
  PROXY_AUTHENTICATION_REQUIRED = 407,
  REQUEST_TIMEOUT = 408,
  CONFLICT = 409,
  GONE = 410,
  UNPROCESSABLE_ENTITY = 422,
  INTERNAL_ERROR = 500,
  UNKNOWN = 999,
  SERVICE_ERROR = 1000,
  CLIENT_DISABLED = 8888,
};

constexpr bool IsSuccess(ResponseCode code) {
  // The range covers 200 to 206, so NOT_READY (202) counts as a success too; a caller that needs a
  // finished result has to check for it separately.
  return code >= ResponseCode::SUCCESS && code <= ResponseCode::PARTIAL_CONTENT;
}

using base::NameOf;

}  // namespace Kalvon::SDK

// Repeats the enum's numbers by hand, so a new enumerator has to be added here as well. It stands
// outside Kalvon::SDK because a specialization must be declared in a namespace that encloses its
// template.
template <>
inline constexpr auto base::NamedValues<Kalvon::SDK::ResponseCode> =
    std::integer_sequence<int, 200, 201, 202, 203, 204, 205, 206, 400, 401, 402, 403, 404, 405, 406, 407, 408, 409, 410,
                          422, 500, 999, 1000, 8888>();
