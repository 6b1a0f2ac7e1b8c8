/*
 * Runs a sign-in followed by linking the device, and decides whether the player has to be asked.
 * Loginprocess starts LoginAndLink, which sets m_waitingConfirmation only when a question is open;
 * otherwise Loginprocess calls Leave. With a question open, the result of the confirm or cancel
 * command calls Leave instead.
 */
#include "sdk/user/login_process_state.h"

#include "platform/base/property_logger.h"
#include "sdk/commands/account_commands.h"
#include "sdk/core/core.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {
namespace {

// What a player knows an account by.
std::string DescribeAccount(const UserProfileState& profile) {
  // Uses the processed document if there is one, and otherwise reads just the user's part of the
  // raw one. The profile itself is not applied to the model.
  UserProfileData user = profile.IsDataProcessed() ? profile.persistentData->userProfile
                                                   : UserProfileData::LoadUserProfiledata(profile.dictionary);
  return base::GetObjectProperties(Value::Map({{"Alias", user.infoAliasData.alias},
                                               {"Avatar", user.userAvatar},
                                               {"AccountType", user.accountType},
                                               {"ExperienceLevel", user.experienceLevel},
                                               {"Experience", user.experience},
                                               {"SkillRating", user.skillRating},
                                               {"MaxSkillRatingReached", user.maxSkillRatingReached},
                                               {"Streak", user.streak.ToString()},
                                               {"CurrentDeck", user.currentDeck},
                                               {"Statistics", user.statistics}}));
}

}  // namespace

LoginProcessState::LoginProcessState(Core& core) : CoreState(core) { AddCommands("yes no"); }

void LoginProcessState::OnEnterState() {
  // Going back is refused while the question is open, so the state ends through Leave. Both
  // handlers ignore the result they get: a failed confirmation or cancellation leads out as well.
  CanGoBack = [] { return false; };
  Command<CommandConfirmLink>().OnConfirmLinkProcess.Add(*this, [this](const AccountResult<>&) { Leave(); });
  Command<CommandCancelLink>().OnCancelLinkProcessResult.Add(*this, [this](const LoginResult&) { Leave(); });
}

// Only an answer leads out of this state, so it must not stay without having asked.
Task<> LoginProcessState::Loginprocess(std::string email, std::string password) {
  // An exception must lead out of the state too; it is then passed on, so that the caller still
  // learns of the failure.
  try {
    co_await LoginAndLink(email, password);
  } catch (const std::exception&) {
    Leave();
    throw;
  }
  if (!m_waitingConfirmation) Leave();
}

// The profile request is detached, so the state goes back at once without waiting for the new
// profile.
void LoginProcessState::Leave() {
  base::Detach(GetCore().User()->RequestPlayerProfile(true));  // he may be another player now
  Back();
}

Task<> LoginProcessState::LoginAndLink(std::string email, std::string password) {
  LoginResult login = co_await GetCore().User()->LoginWithEmailAsync(email, password);
  if (!Succeeded(login)) co_return;
  AccountResult<> link = co_await GetCore().User()->LinkDeviceToAccountAsync(false);
  // No answer and a successful link are alike here: neither leaves anything to ask.
  if (!link || link->Ok()) co_return;
  // Only a device that is already claimed by another account leads to the question; other errors
  // are logged and the state is left.
  if (link->Error().code != services::ErrorCode::LinkedIdentifierAlreadyClaimed) {
    Logger::LogError("Link process failed");
    co_return;
  }

  Logger::Log("This device is not linked to this email, replace the link endpoint with this email account?");
  std::optional<UserProfileState> profile = co_await GetCore().User()->RequestPlayerProfile(false);
  if (!profile) co_return;
  Logger::Log("Replace the current account with: \n{}", DescribeAccount(*profile));
  // Set last, so a missing profile or an exception on the way leaves it false and the state
  // doesn't stay.
  m_waitingConfirmation = true;
}

}  // namespace Kalvon::SDK
