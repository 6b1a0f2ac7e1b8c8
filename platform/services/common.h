#pragma once
// What all services share: an operation ends with a value or with a ServiceError. None throws, no task fails, and every
// accepted request is answered exactly once. Texts are UTF-8, times are milliseconds since 1970 in UTC.

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "platform/base/task.h"
#include "platform/base/value.h"

namespace services {

using base::Task;
using base::Value;

// The values of ServiceError::code.
namespace ErrorCode {
inline constexpr int ConnectionError = 2;  // no link to the hub, or lost before the answer
inline constexpr int AccountBanned = 1002;
inline constexpr int LinkedAccountAlreadyClaimed = 1012;
inline constexpr int InsufficientFunds = 1059;
inline constexpr int NotAuthenticated = 1074;
inline constexpr int InvalidSessionTicket = 1100;
inline constexpr int LinkedIdentifierAlreadyClaimed = 1184;
inline constexpr int EntityTokenInvalid = 1335;
inline constexpr int MatchmakingTicketMembershipLimitExceeded = 2055;
inline constexpr int InvalidArguments = 9001;
inline constexpr int AccountNotFound = 9002;
inline constexpr int InvalidCredentials = 9003;
inline constexpr int NotLinked = 9004;
inline constexpr int NameOrEmailTaken = 9005;
inline constexpr int NotFound = 9006;
inline constexpr int InternalError = 9007;
inline constexpr int WrongState = 9008;
}  // namespace ErrorCode

using ErrorDetails = std::vector<std::pair<std::string, std::vector<std::string>>>;

struct ServiceError {
  int code = 0;
  std::string name;            // "InvalidSessionTicket"
  int httpStatus = 0;          // 401
  std::string httpStatusText;  // "Unauthorized"
  std::string message;
  ErrorDetails details;

  std::string Report() const;  // name, message, then one line "detail: text" for each text of the details
};

// The error with the name and the status that belong to its code.
ServiceError MakeError(int code, std::string message, ErrorDetails details = {});

struct Nothing {};

template <class T>
class Outcome {
 public:
  Outcome(T result) : m_content(std::in_place_index<0>, std::move(result)) {}
  Outcome(ServiceError error) : m_content(std::in_place_index<1>, std::move(error)) {}

  bool Ok() const { return m_content.index() == 0; }
  const T& Result() const { return std::get<0>(m_content); }
  T& Result() { return std::get<0>(m_content); }
  const ServiceError& Error() const { return std::get<1>(m_content); }

 private:
  std::variant<T, ServiceError> m_content;
};

template <class T>
using Answer = Task<Outcome<T>>;

}  // namespace services
