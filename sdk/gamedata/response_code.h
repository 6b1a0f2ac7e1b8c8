#pragma once
// How a backend request ended. The numbers up to 500 follow HTTP.

#include <cstdint>
#include <string_view>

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
  return code >= ResponseCode::SUCCESS && code <= ResponseCode::PARTIAL_CONTENT;
}

std::string_view NameOf(ResponseCode code);

}  // namespace Kalvon::SDK
