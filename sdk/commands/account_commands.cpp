#include "sdk/commands/account_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_builder.h"
#include "sdk/core/settings_states.h"
#include "sdk/user/login_process_state.h"

namespace Kalvon::SDK {
namespace {

template <class T>
T& OpenChildState(CoreState& state) {
  std::unique_ptr<T> child = state.GetCore().GameStateBuilder()->BuildGameState<T>();
  T& opened = *child;
  state.InitNewChildState(std::move(child));
  return opened;
}

Task<> LoginDevice(CommandLoginCustomID& command, Arguments args) {
  if (args.Trimmed(1).empty()) return base::WithoutResult(command.GetCore().User()->LoginWithDeviceID(false));
  if (!args.TryBool(1)) args.Fail(fmt::format("argument [{}] is not a boolean", args.Text(1)));
  return command.Execute(args.Bool(1));
}

bool IsAsking(const Arguments& args) {
  const LoginProcessState* process = args.State().Nearest<LoginProcessState>();
  return process && process->WaitingConfirmation();
}

}  // namespace

Task<> CommandLoginCustomID::Execute(bool createIfNotFound) {
  OnLoginWithDeviceCommand.Raise(co_await GetCore().User()->LoginWithDeviceID(createIfNotFound));
}

Task<LoginResult> CommandLoginEmailDef::Execute(std::string email, std::string password) {
  LoginResult result = co_await GetCore().User()->LoginWithEmailAsync(email, password);
  OnLoginWithEmail.Raise(result);
  co_return result;
}

Task<> CommandRegisterEmail::Execute(std::string user, std::string email, std::string password) {
  OnRegisterWithEmail.Raise(co_await GetCore().User()->RegisterEmail(user, email, password));
}

Task<> CommandAddPwdDef::Execute(std::string user, std::string email, std::string password) {
  OnAddUserPwd.Raise(co_await GetCore().User()->AddUserPassword(user, email, password));
}

Task<> CommandLinkDeviceDef::Execute(bool force) {
  OnLinkDevice.Raise(co_await GetCore().User()->LinkDeviceToAccountAsync(force));
}

Task<> CommandUnlinkDeviceDef::Execute() { OnUnlinkDevice.Raise(co_await GetCore().User()->UnlinkCurrentDevice()); }

Task<> CommandConfirmLink::Execute(bool waitingConfirmation) {
  if (!waitingConfirmation) co_return;
  OnConfirmLinkProcess.Raise(co_await GetCore().User()->LinkDeviceToAccountAsync(true));
}

Task<> CommandCancelLink::Execute(bool waitingConfirmation) {
  if (!waitingConfirmation) co_return;
  OnCancelLinkProcess.Raise();
  OnCancelLinkProcessResult.Raise(co_await GetCore().User()->LoginWithDeviceID(true));
}

Task<bool> CommandResetUserDataDef::Execute() {
  OnResetUserProfileRequest.Raise();
  CloudScriptResult result = co_await GetCore().User()->ResetUserData();
  OnResetUserProfileResult.Raise(result.Succeeded());
  co_return result.Succeeded();
}

void EnterLoginState::Execute(CoreState& state) {
  OnCommandEnterLoginSettingsRequest.Raise();
  OpenChildState<LoginState>(state);
}

void EnterPlayerSettingsState::Execute(CoreState& state) {
  OnCommandEnterPlayerSettings.Raise();
  OpenChildState<PlayerSettingsState>(state);
}

void CommandCancelInputDef::Execute() { GetCore().CancelMatchRequest(); }

CommandTable AccountCommands() {
  static const CommandInfo table[] = {
      {"logindevice", "Logins to a playfab acount using the current deviceid", "logindevice <createIfNotFound>", 0, 1,
       LoginDevice},
      {"loginemail le", "Logins to the given playfab account", "loginemail <email> <password>", 2, 0,
       [](CommandLoginEmailDef& command, Arguments args) { return command.Execute(args.Text(1), args.Text(2)); }},
      {"registeremail re", "register information to playfab account", "registeremail <user> <email> <password>", 3, 0,
       [](CommandRegisterEmail& command, Arguments args) {
         return command.Execute(args.Text(1), args.Text(2), args.Text(3));
       }},
      {"addpwd addre", "adds register information to playfab account", "addpwd <user> <email> <password>", 3, 0,
       [](CommandAddPwdDef& command, Arguments args) {
         return command.Execute(args.Text(1), args.Text(2), args.Text(3));
       }},
      {"linkdevice ld", "Requests the device account to be linked to the playfab account", "", 0, 0,
       [](CommandLinkDeviceDef& command) { return command.Execute(false); }},
      {"linkdeviceforced ldf", "Force the device account to be linked to the playfab account", "", 0, 0,
       [](CommandLinkDeviceForcedDef& command) { return command.Execute(true); }},
      {"unlinkdevice ud", "Unlinks the current device ID from the playfab account", "", 0, 0,
       [](CommandUnlinkDeviceDef& command) { return command.Execute(); }},
      {"loginprocess lp", "login process to login to a user account", "loginprocess <email> <password>", 2, 0,
       [](Core&, Arguments args) {
         return OpenChildState<LoginProcessState>(args.State()).Loginprocess(args.Text(1), args.Text(2));
       }},
      {"yes y ok", "confirm link process to login and link a user account", "yes", 0, 0,
       [](CommandConfirmLink& command, Arguments args) { return command.Execute(IsAsking(args)); }},
      {"no n cancel", "cancel link process to login and link a user account", "no", 0, 0,
       [](CommandCancelLink& command, Arguments args) { return command.Execute(IsAsking(args)); }},
      {"cancel", "Cancel the current matchmaking process", "", 0, 0,
       [](CommandCancelInputDef& command) { command.Execute(); }},
      {"linkfacebook", "Links a Facebok account", "linkfacebook <token>", 1, 0,
       [](Core& core, Arguments args) { base::Detach(core.User()->LoginWithFacebookAccount(args.Text(1), false)); }},
      {"changesession", "forces to change the session token", "changesession", 0, 0,
       [](Core& core) { core.User()->ChangeSessionTickets(); }},
      {"resetUser", "Resets the current user profile and saved data", "", 0, 0,
       [](CommandResetUserDataDef& command) { return command.Execute(); }},
      {"login", "Login state", "", 0, 0,
       [](EnterLoginState& command, Arguments args) { command.Execute(args.State()); }},
      {"playersettings", "Player settings state", "", 0, 0,
       [](EnterPlayerSettingsState& command, Arguments args) { command.Execute(args.State()); }},
  };
  return table;
}

}  // namespace Kalvon::SDK
