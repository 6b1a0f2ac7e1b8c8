#pragma once
// Another player's profile, as others may see it. It is empty until it has been loaded.

#include "platform/base/event.h"
#include "sdk/user/basic_user_profile.h"

namespace Kalvon::SDK {

class PublicUser final : public BasicUserProfile {
 public:
  PublicUser(Core& core, std::string playFabId) : BasicUserProfile(core), m_newPlayFabId(std::move(playFabId)) {}
  ~PublicUser() { EndLifetime(); }

  bool CanRequestPlayerProfile() const;  // a blank id is an error in the log

  base::Task<Value> RequestPlayerProfile(bool isCritical);      // his document, or none
  base::Task<bool> TryGetUserDataFromPlayFab(bool isCritical);  // a failure leaves the profile as it was
  base::Task<> GetUserDataFromPlayFab();                        // critical; a failure is an error in the log

  void Fill(const std::shared_ptr<PersistentData>& persistentData);
  void SetProfile(const BasicUserProfile& user);  // without a request

  base::Event<PublicUser&> LoadData;  // after each load

 private:
  std::string m_newPlayFabId;
};

}  // namespace Kalvon::SDK
