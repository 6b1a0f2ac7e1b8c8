#pragma once
// Signing in, linking the device, and the ways into the account's states. A refusal is told by the result's error.

#include "sdk/core/command.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

class CommandLoginCustomID : public CommandDef {
 public:
  Task<> Execute(bool createIfNotFound);
  base::Event<const LoginResult&> OnLoginWithDeviceCommand;
};

class CommandLoginEmailDef : public CommandDef {
 public:
  Task<LoginResult> Execute(std::string email, std::string password);
  base::Event<const LoginResult&> OnLoginWithEmail;
};

class CommandRegisterEmail : public CommandDef {
 public:
  Task<> Execute(std::string user, std::string email, std::string password);
  base::Event<const AccountResult<services::Registration>&> OnRegisterWithEmail;
};

class CommandAddPwdDef : public CommandDef {
 public:
  Task<> Execute(std::string user, std::string email, std::string password);
  base::Event<const AccountResult<>&> OnAddUserPwd;
};

class CommandLinkDeviceDef : public CommandDef {
 public:
  Task<> Execute(bool force);
  base::Event<const AccountResult<>&> OnLinkDevice;
};

class CommandLinkDeviceForcedDef : public CommandLinkDeviceDef {};

class CommandUnlinkDeviceDef : public CommandDef {
 public:
  Task<> Execute();
  base::Event<const AccountResult<>&> OnUnlinkDevice;
};

// The two answers to the question of a LoginProcessState. They do nothing before it has been asked.
class CommandConfirmLink : public CommandDef {
 public:
  Task<> Execute(bool waitingConfirmation);  // the device moves to the account just signed in to
  base::Event<const AccountResult<>&> OnConfirmLinkProcess;
};

class CommandCancelLink : public CommandDef {
 public:
  Task<> Execute(bool waitingConfirmation);  // back to the device's own account
  base::Event<> OnCancelLinkProcess;
  base::Event<const LoginResult&> OnCancelLinkProcessResult;
};

// No state holds it, so that no instruction can wipe a player.
class CommandResetUserDataDef : public CommandDef {
 public:
  Task<bool> Execute();
  base::Event<> OnResetUserProfileRequest;
  base::Event<bool> OnResetUserProfileResult;
};

// Both open their state below the given one, in place of the child that it has.
class EnterLoginState : public CommandDef {
 public:
  void Execute(CoreState& state);
  base::Event<> OnCommandEnterLoginSettingsRequest;
};

class EnterPlayerSettingsState : public CommandDef {
 public:
  void Execute(CoreState& state);
  base::Event<> OnCommandEnterPlayerSettings;
};

class CommandCancelInputDef : public CommandDef {
 public:
  void Execute();  // ends the search for an opponent
};

}  // namespace Kalvon::SDK
