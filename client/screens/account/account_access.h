#pragma once
// What all ways of signing in share.

#include <optional>

#include "platform/base/task.h"
#include "platform/services/common.h"

namespace Kalvon::ZarnVorda {

using AccountError = std::optional<services::ServiceError>;  // none: it has succeeded

// Of an answer of the account service. In offline mode there is none, which is an error too.
template <class T>
AccountError ErrorOf(const std::optional<services::Outcome<T>>& result) {
  if (!result) return services::MakeError(services::ErrorCode::ConnectionError, "The game is offline");
  return result->Ok() ? AccountError() : result->Error();
}

// After a look into another account. Where that fails the game restarts, which signs the device in too: nothing may
// be bought or claimed in the other account behind this one's menu.
base::Task<> ReturnToDeviceAccount();

}  // namespace Kalvon::ZarnVorda
