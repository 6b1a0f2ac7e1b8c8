#pragma once
// Signs in with e-mail and password and links the device to that account. When the device belongs to another account,
// the state stays and asks: "yes" moves the device, "no" goes back to its account.
// In every other case it leaves at once.

#include "sdk/core/core_state.h"

namespace Kalvon::SDK {

class LoginProcessState : public CoreState {
 public:
  explicit LoginProcessState(Core& core);

  base::Task<> Loginprocess(std::string email, std::string password);
  bool WaitingConfirmation() const { return m_waitingConfirmation; }
  bool AllowInstructionsUp() const override { return false; }

 protected:
  void OnEnterState() override;

 private:
  base::Task<> LoginAndLink(std::string email, std::string password);
  void Leave();

  bool m_waitingConfirmation = false;
};

}  // namespace Kalvon::SDK
