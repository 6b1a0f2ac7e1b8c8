#pragma once
// Securing an account with an e-mail address, and getting it back by one:
//
//   Send…ValidationCode -> VerifyValidationCode -> RegisterAccount or GetUserProfileData
//
// The player types no password. It is made of a secret with which the backend answers the right code, so only who can
// read the mail gets in. The secret lives as long as this object and is never stored.

#include "platform/base/task.h"
#include "platform/services/common.h"
#include "sdk/backend/request_types.h"
#include "sdk/user/user_profile_data.h"

namespace Kalvon::ZarnVorda {

class KalvonIDConnect : public base::Lifetime {
 public:
  ~KalvonIDConnect() { EndLifetime(); }

  // Their results hold only code and message.
  base::Task<SDK::CloudScriptResult> SendRegisterValidationCode(std::string email);
  base::Task<SDK::CloudScriptResult> SendRecoverValidationCode(std::string email);
  base::Task<SDK::CloudScriptResult> VerifyValidationCode(std::int32_t code);

  // The error, or none. It is the signed-in account that gets the address.
  base::Task<std::optional<services::ServiceError>> RegisterAccount(std::string username, std::string email);
  base::Task<std::optional<SDK::UserProfileData>> GetUserProfileData(std::string email);  // signs in to that account

 private:
  std::string GetPassword(std::string_view email) const;

  std::string m_secret;
};

}  // namespace Kalvon::ZarnVorda
