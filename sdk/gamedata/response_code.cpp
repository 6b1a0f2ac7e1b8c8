/*
 * Finds the name of a response code by comparing it with a fixed list of enumerators.
 */
#include "sdk/gamedata/response_code.h"

#include "platform/base/enum_names.h"

namespace Kalvon::SDK {
namespace {

template <ResponseCode... Codes>
std::string_view NameAmong(ResponseCode code) {
  std::string_view name;
  // The fold compares one code after the other and stops at the first match, since the comma
  // expression yields true after storing the name. Without a match the name stays empty, as for a
  // value of 418.
  static_cast<void>(((code == Codes && (name = base::detail::EnumeratorName<Codes>(), true)) || ...));
  return name;
}

}  // namespace

std::string_view NameOf(ResponseCode code) {
  using enum ResponseCode;
  return NameAmong<SUCCESS, READY, NOT_READY, NON_AUTHORITATIVE_INFORMATION, NO_CONTENT, RESET_CONTENT, PARTIAL_CONTENT,
                   BAD_REQUEST, UNAUTHORIZED, INSUFFICIENT_FUNDS, FORBIDDEN, NOT_FOUND, NOT_ALLOWED, NOT_ACCEPTABLE,
                   PROXY_AUTHENTICATION_REQUIRED, REQUEST_TIMEOUT, CONFLICT, GONE, UNPROCESSABLE_ENTITY, INTERNAL_ERROR,
                   UNKNOWN, SERVICE_ERROR, CLIENT_DISABLED>(code);
}

}  // namespace Kalvon::SDK
