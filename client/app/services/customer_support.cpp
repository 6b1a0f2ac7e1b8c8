/*
 * Installs the support service with the selected configuration's keys, and opens its question list
 * or a conversation on request. Init comes first: it hands over the keys, then the callbacks, and
 * only then sets the flag that IsInstalled reports. The two click handlers don't check that flag
 * themselves. Each of them sends fresh metadata before it opens a screen, built anew from the
 * SDK's core and user, so that support sees the player's present state.
 */
#include "client/app/services/customer_support.h"

#include "client/app/core/app_core.h"
#include "platform/engine/services/device.h"
#include "platform/services/device.h"
#include "platform/services/services.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;

services::ICustomerSupport& SupportService() { return UnityCore::Services().CustomerSupport(); }

void HelpshiftLog(std::string_view message) { Logger::Log("[Helpshift] {}", message); }

// The callback object is given by name, so it has to be the name of the object that carries this
// script.
Value GetInstallConfig(const std::string& callbackObject) {
  return Value::Map({{"callbackObject", callbackObject},
                     {"enableInAppNotification", "yes"},
                     {"enableDefaultFallbackLanguage", "yes"},
                     {"disableEntryExitAnimations", "no"},
                     {"enableInboxPolling", "no"},
                     {"enableLogging", "yes"},
                     {"enableAutomaticThemeSwitching", "yes"},
                     {"disableErrorReporting", "no"},
                     {"screenOrientation", -1},
                     {"supportedFileFormats", Value::List({"token"})}});
}

// Only conversations use these settings. The question list gets a single override or none at all.
Value GetApiConfig() {
  return Value::Map({{"enableContactUs", "always"},
                     {"gotoConversationAfterContactUs", "no"},
                     {"requireEmail", "no"},
                     {"hideNameAndEmail", "no"},
                     {"enableFullPrivacy", "no"},
                     {"showSearchOnNewConversation", "no"},
                     {"showConversationResolutionQuestion", "yes"},
                     {"enableTypingIndicator", "yes"},
                     {"showConversationInfoScreen", "yes"}});
}

}  // namespace

DEFINE_FIELDS(HelpshiftScript, MonoSingleton);

void HelpshiftScript::Init() {
  const SDK::CoreConfig& config = *UnityCore::SelectedCoreConfig();
  SupportService().Install({config.helpShiftAppIdAndroid, config.helpShiftDomainName, config.helpShiftApiKeyAndroid,
                            GetInstallConfig(GetObject().name)});
  // The callbacks are set before the unread count is asked for, so that the answer finds a
  // listener.
  SupportService().SetCallbacks([](int unread) { HelpshiftLog(fmt::format("Unread messages: {}", unread)); },
                                HelpshiftLog);
  SupportService().RequestUnreadCount();
  m_installed = true;
}

void HelpshiftScript::OnShowFaQsClick(bool contactUsAfterViewingFaQs) {
  UpdateMetaData();
  HelpshiftLog("Show FAQs clicked!");
  std::optional<Value> settings;
  // Without the flag the settings stay empty and no override is passed on. With it, contact is
  // offered only after an answer was marked unhelpful.
  if (contactUsAfterViewingFaQs) settings = Value::Map({{"enableContactUs", "after_marking_answer_unhelpful"}});
  SupportService().ShowQuestions(settings);
}

void HelpshiftScript::OnShowConversationClick() {
  UpdateMetaData();
  HelpshiftLog("Show Conversation clicked!");
  SupportService().ShowConversation(GetApiConfig());
}

void HelpshiftScript::UpdateMetaData() {
  HelpshiftLog("Update metadata!");
  SupportService().SetMetadata(MetaData());
}

// There are three outcomes: without a user the map is empty; a banned user leaves out the player's
// ID, value and name but keeps title, app, device and version; any other user gets everything.
Value HelpshiftScript::MetaData() {
  Value data = Value::Map();
  const SDK::Core* core = SDK::Core::Instance();
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return data;
  if (!user->AccountIsBanned()) {
    data.Set("PlayFab ID: ", user->PlayFabId());
    data.Set("Value to date (USD): ", user->CurrentTotalValueToDateInUSD());
    // Alias "Striker" with ID "A1" reads "Striker (A1)".
    data.Set("User: ", fmt::format("{} ({})", user->Alias(), user->PlayFabId()));
  }
  data.Set("PlayFab Title ID: ", core->Config().playFabTitleId);
  data.Set("App: ", core->GameProductName());
  data.Set("Device Name: ", core->Device().name);
  data.Set("Device Model: ", core->Device().model);
  // Support gets the shortened ID, not the full one.
  data.Set("Device ID: ", SDK::ShortDeviceId(core->Device().id));
  data.Set("Platform: ", base::NameOf(engine::Device::GetPlatform()));
  data.Set("OS: ", core->Device().os);
  data.Set("Version Tag: ", core->Version()->configTag);
  data.Set("Build version: ", fmt::format("{} ({})", core->Version()->buildVersion, core->Version()->buildNumber));
  // The list is set even when it stays empty, so the key is there for every user. Its tags depend
  // on the amount spent and the number of logins.
  Value tags = Value::List();
  if (const SDK::GameData* game = core->GameData()) {  // a banned player has got none
    for (auto& tag : game->helpshiftTags.GetTags(user->CurrentTotalValueToDateInUSD(), user->LoginCount())) {
      tags.Add(tag);
    }
  }
  data.Set("hs-tags", tags);
  return data;
}

}  // namespace Kalvon::ZarnVorda
