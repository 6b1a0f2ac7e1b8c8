/*
 * Turns a dictionary of settings into typed fields and keeps them in step with the remote
 * configuration while the core runs. Loading from a file or from remote settings goes through
 * LoadFromDictionary, which lowers the keys before the constructor looks them up.
 * LoadFromRemoteConfig also attaches the loader, without which CheckRemoteConfig does nothing. A
 * finished request ends in Follow, which either asks the core for a restart or takes the new
 * values over and raises OnCoreConfigChanged.
 */
#include "sdk/core/core_config.h"

#include "platform/base/file.h"
#include "platform/base/profiler.h"
#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/core/remote_config.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

// In seconds, used when the configured interval is below 1.
constexpr std::int32_t DefaultUpdateSettingsTime = 300;

// A setting as a log may show it. The name is its key or its label.
std::string ShownSetting(std::string_view name, const Value& value) {
  // Entries must be in lower case, because the name is lowered before the comparison: both the key
  // "splunktoken" and the label "SplunkToken" match.
  constexpr std::string_view Secrets[] = {"adjustapptoken", "diveapptoken",           "divehashkey",
                                          "splunktoken",    "helpshiftapikeyandroid", "helpshiftapikeyios"};
  std::string text = base::TextOf(value);
  // An empty secret is shown as empty, so the log still tells that it is not set.
  return !text.empty() && std::ranges::count(Secrets, base::ToLower(name)) ? "***" : text;
}

// Logs the first difference with which the running core cannot go on.
bool HasCriticalChange(const CoreConfig& now, const CoreConfig& next) {
  // Returns true so that it can stand at the end of an && and make the whole check true.
  auto report = [](std::string_view name, const Value& before, const Value& after) {
    Logger::LogWarning("RESTART!! Detected critical change in remote config key: {} oldValue: {} newValue: {}", name,
                       ShownSetting(name, before), ShownSetting(name, after));
    return true;
  };
  auto value = [&](std::string_view name, auto member) {
    return now.*member != next.*member && report(name, now.*member, next.*member);
  };
  // For settings that are objects of their own, compared with Equals and logged as text.
  auto record = [&](std::string_view name, auto member) {
    return !(now.*member).Equals(next.*member) && report(name, (now.*member).ToString(), (next.*member).ToString());
  };
  // The chain stops at the first difference, since one is enough for a restart. A setting that a
  // running core can take over belongs in Follow instead.
  return value("AdjustAppToken", &CoreConfig::adjustAppToken) ||
         value("AdjustEnvironment", &CoreConfig::adjustEnvironment) ||
         record("AssetBundles", &CoreConfig::assetBundles) || value("ChatAppId", &CoreConfig::chatAppId) ||
         value("DiveAppToken", &CoreConfig::diveAppToken) || value("DiveHashKey", &CoreConfig::diveHashKey) ||
         value("DiveServerUrl", &CoreConfig::diveServerUrl) || value("GameDataVersion", &CoreConfig::gameDataVersion) ||
         value("HelpShiftApiKeyAndroid", &CoreConfig::helpShiftApiKeyAndroid) ||
         value("HelpShiftApiKeyiOS", &CoreConfig::helpShiftApiKeyiOS) ||
         value("HelpShiftAppIdAndroid", &CoreConfig::helpShiftAppIdAndroid) ||
         value("HelpShiftAppIdiOS", &CoreConfig::helpShiftAppIdiOS) ||
         value("HelpShiftDomainName", &CoreConfig::helpShiftDomainName) ||
         value("PhotonAppId", &CoreConfig::photonAppId) || value("PlayFabTitleId", &CoreConfig::playFabTitleId) ||
         value("RichTextStorage", &CoreConfig::richTextStorage) ||
         record("UpgradeModeConfig", &CoreConfig::upgradeModeConfig);
}

// Keys that both have are not compared.
void NoteAddedAndRemovedKeys(const Value& now, const Value& next, Value& changes) {
  for (const auto& [key, value] : next.Entries()) {
    if (now.Find(key)) continue;
    Logger::LogWarning("Detected minor change, new remote config key: {} value:{}", key, ShownSetting(key, value));
    changes.Set(key, value);
  }
  for (const auto& [key, value] : now.Entries()) {
    if (next.Find(key)) continue;
    Logger::LogWarning("Detected minor change, removed remote config key: {}", key);
    changes.Set(key, {});
  }
}

}  // namespace

// Members are initialized in the order of their declaration, not of this list. The first three
// read lowerKeyData, so data, which moves it away, has to be declared after them.
CoreConfig::CoreConfig(Value lowerKeyData)
    : maintenanceConfig(std::make_unique<MaintenanceConfig>(lowerKeyData)),
      assetBundles(lowerKeyData),
      upgradeModeConfig(lowerKeyData),
      data(std::move(lowerKeyData)) {
  // The last argument of Read sets how a missing key is reported. Whether the configuration can be
  // used is decided separately by IsValid, which does not ask for every key marked as needed:
  // envname, for example, is not among its requirements.
  constexpr EOnNotFound Needed = EOnNotFound::LogError, Optional = EOnNotFound::Nothing;
  std::int32_t offline = 0;
  Read(data, "envname", envName, Needed);
  Read(data, "playfabtitleid", playFabTitleId, Needed);
  Read(data, "richtextstorage", richTextStorage, Needed);
  Read(data, "photonappid", photonAppId, Needed);
  Read(data, "chatappid", chatAppId, Needed);
  Read(data, "deeplinkuri", deepLinkUri, Needed);
  Read(data, "adjustapptoken", adjustAppToken, Needed);
  Read(data, "adjustenvironment", adjustEnvironment, Needed);
  Read(data, "offlinemode", offline, Optional);
  Read(data, "backendfilelog", logBackendClientToFile, Optional);
  Read(data, "skiptutorials", skipTutorials, Optional);
  Read(data, "sendcloudscriptevents", sendCloudscriptEvents, Optional);
  Read(data, "timeoutretries", commRetries, Optional);
  Read(data, "showdebugoptions", showDebugOptions, Optional);
  Read(data, "helpshiftapikeyandroid", helpShiftApiKeyAndroid, Optional);
  Read(data, "helpshiftapikeyios", helpShiftApiKeyiOS, Optional);
  Read(data, "helpshiftappidandroid", helpShiftAppIdAndroid, Optional);
  Read(data, "helpshiftappidios", helpShiftAppIdiOS, Optional);
  Read(data, "helpshiftdomainname", helpShiftDomainName, Optional);
  Read(data, "diveserverurl", diveServerUrl, Optional);
  Read(data, "divehashkey", diveHashKey, Optional);
  Read(data, "diveapptoken", diveAppToken, Optional);
  Read(data, "gamedataversion", gameDataVersion, Needed);
  Read(data, "remotefunctionfailrate", remoteFunctionFailRate, Optional);
  Read(data, "updatesettingstime", updateSettingsTime, Optional);
  Read(data, "photonserveraddress", photonServerAddress, Optional);
  Read(data, "failsetupquantumsession", debugFailSetupQuantumSession, Optional);
  Read(data, "splunktoken", splunkToken, EOnNotFound::Warning);
  Read(data, "splunkurl", splunkUrl, EOnNotFound::Warning);
  Read(data, "splunkloglevel", splunkLogLevel, Optional);
  Read(data, "alwaysupdatestores", alwaysUpdateStores, Optional);
  // Just the number 1 turns offline mode on; 0 or 2 leaves it off.
  offlineMode = offline == 1;
}

// Anything but a map is refused with an exception. A file that cannot be read ends here too,
// because its loader logs the error and returns an empty value.
CoreConfig CoreConfig::LoadFromDictionary(const Value& data) {
  if (!data.IsMap()) throw std::invalid_argument("Null config dictionary");
  return CoreConfig(CreateLowerKeyDataDictionary(data));
}

CoreConfig CoreConfig::LoadFromFile(const std::filesystem::path& filePath) {
  return LoadFromDictionary(LoadConfigDictionaryFromFile(filePath));
}

CoreConfig CoreConfig::LoadFromRemoteConfig(const Value& data, std::shared_ptr<RemoteConfigLoader> loader) {
  CoreConfig config = LoadFromDictionary(data);
  config.m_loader = std::move(loader);
  // Counts the settings just received as the first check, so the next one waits a full interval.
  config.m_lastCheckMs = base::Profiler::TimeMs();
  return config;
}

// The keys are written in lower case, the form in which the constructor looks them up.
Value CoreConfig::GetDefaultDict() {
  Value map = Value::Map({{"envname", "offline"}, {"offlinemode", false}});
  for (const char* key : {"forcedeviceid", "playfabtitleid", "richtextstorage", "photonappid", "chatappid",
                          "deeplinkuri", "adjustapptoken", "adjustenvironment", "gamedataversion", "splunktoken",
                          "splunkurl", "maintenancesupporturl", "assetbundles"}) {
    map.Set(key, {});
  }
  map.Set("assetbundlesjson", Value::Map());
  map.Set("alwaysupdatestores", false);
  return map;
}

// Lowers the keys of the top level and leaves nested values as they are. Two keys that differ only
// in case, such as "EnvName" and "envname", are an exception, as otherwise one would silently
// replace the other.
Value CoreConfig::CreateLowerKeyDataDictionary(const Value& dictionary) {
  if (!dictionary.IsMap()) return {};
  Value lowered = Value::Map();
  for (const auto& [key, value] : dictionary.Entries()) {
    std::string lower = base::ToLower(key);
    if (lowered.Find(lower)) throw std::invalid_argument("The config dictionary has this key twice: " + lower);
    lowered.Set(std::move(lower), value);
  }
  return lowered;
}

Value CoreConfig::LoadConfigDictionaryFromFile(const std::filesystem::path& filePath) {
  Logger::Log("Loading Core Config from {}", filePath.string());
  if (std::optional<std::string> text = base::ReadFile(filePath)) return base::DeserializeDictionary(*text);
  Logger::LogError("Does not exist: {}", filePath.string());
  return {};
}

bool CoreConfig::IsValid() const {
  // Offline mode needs none of the identifiers below.
  if (offlineMode) return true;
  bool valid = true;
  // Does not stop at the first empty setting, so one call logs all that are missing.
  auto require = [&](std::string_view name, const std::string& value) {
    if (!value.empty()) return;
    Logger::LogError("Invalid {}: ", name);
    valid = false;
  };
  require("PlayFabId", playFabTitleId);
  require("PhotonAppId", photonAppId);
  require("ChatAppId", chatAppId);
  require("DeepLinkUri", deepLinkUri);
  require("AdjustAppToken", adjustAppToken);
  require("AdjustEnvironment", adjustEnvironment);
  return valid;
}

// An invalid configuration shows the prompt only if it brings a message: with an empty PlayFab
// title and a message this is true, without the message it is false. Unless hardPrompt is set,
// each call runs IsValid and so logs the missing settings again.
bool CoreConfig::ShowHardUpgradePrompt() const {
  return upgradeModeConfig.hardPrompt || (!IsValid() && !upgradeModeConfig.hardPromptMessage.empty());
}

std::string CoreConfig::ToString() const {
  std::string text;
  // The label also decides whether the value is masked. It must equal the secret's key apart from
  // case: "DiveHashKey" is recognized, "Dive Hash Key" would not be.
  auto line = [&](std::string_view label, const Value& value) {
    text += fmt::format("{}: {}\n", label, ShownSetting(label, value));
  };
  line("EnvName", envName);
  line("PhotonAppId", photonAppId);
  line("ChatAppId", chatAppId);
  line("DeepLinkUri", deepLinkUri);
  line("OfflineMode", offlineMode);
  line("backendFileLog", logBackendClientToFile);
  line("playFabTitleId", playFabTitleId);
  line("richTextStorage", richTextStorage);
  line("skipTutorials", skipTutorials);
  line("timeoutRetries", commRetries);
  line("updateSettingsTime", updateSettingsTime);
  line("sendCloudscriptEvents", sendCloudscriptEvents);
  line("GameDataVersion", gameDataVersion);
  line("ShowDebugOptions", showDebugOptions);
  line("AdjustAppToken", adjustAppToken);
  line("AdjustEnvironment", adjustEnvironment);
  line("MaintenanceConfig", maintenanceConfig->ToString());
  line("AssetBundles", assetBundles.ToString());
  line("UpgradeModeConfig", upgradeModeConfig.ToString());
  line("HelpShiftApiKeyAndroid", helpShiftApiKeyAndroid);
  line("HelpShiftApiKeyiOS", helpShiftApiKeyiOS);
  line("HelpShiftAppIdAndroid", helpShiftAppIdAndroid);
  line("HelpShiftAppIdiOS", helpShiftAppIdiOS);
  line("HelpShiftDomainName", helpShiftDomainName);
  line("DiveServerUrl", diveServerUrl);
  line("DiveHashKey", diveHashKey);
  line("DiveAppToken", diveAppToken);
  line("SplunkToken", splunkToken);
  line("SplunkUrl", splunkUrl);
  line("SplunkLogLevel", splunkLogLevel);
  return text + "AlwaysUpdateStores" + base::TextOf(alwaysUpdateStores);
}

void CoreConfig::CheckRemoteConfig(Core& core) {
  // One request at a time: a new one would replace the task in m_update while it is still running.
  if (!m_loader || (m_update && !m_update->Done())) return;
  std::int64_t seconds = updateSettingsTime < 1 ? DefaultUpdateSettingsTime : updateSettingsTime;
  std::int64_t now = base::Profiler::TimeMs();
  // With an interval of 0 the default applies, so after a check at 10000 ms the next can start at
  // 310000 ms.
  if (now < m_lastCheckMs + seconds * 1000) return;
  // Set before the request starts, so a failed one also waits a full interval before the next
  // attempt.
  m_lastCheckMs = now;
  m_update = UpdateFromRemoteConfigAsync(core);
}

// Exceptions end here in the log. A failed request or an unusable dictionary throws before Follow
// is called, so the current settings stay in force. The configuration built from the answer has no
// loader; it just lends its values to the running one.
base::Task<> CoreConfig::UpdateFromRemoteConfigAsync(Core& core) {
  try {
    Value settings = co_await core.Config().m_loader->RequestSettingsAsync();
    if (settings.IsNone()) throw std::runtime_error("Connectivity issue");
    core.Config().Follow(LoadFromDictionary(settings), core);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to get updated remote config settings");
  }
}

void CoreConfig::Follow(const CoreConfig& remote, Core& core) {
  // Checked before anything is taken over, so the core keeps its old values until the app has
  // restarted it.
  if (HasCriticalChange(*this, remote)) return core.RequestRestart();

  Value changes = Value::Map();
  auto note = [&](std::string name, Value value) {
    Logger::LogWarning("Detected minor change in remote config key: {}", name);
    changes.Set(std::move(name), std::move(value));
  };
  // The new settings are taken before maintenance mode is queried. If it is on, the restart
  // replaces the event: subscribers of OnCoreConfigChanged hear nothing. If it is off, the change
  // is reported with the others below.
  if (!maintenanceConfig->Equals(*remote.maintenanceConfig)) {
    maintenanceConfig->MoveTo(*remote.maintenanceConfig);
    note("MaintenanceConfig", maintenanceConfig->ToString());
    if (InMaintenanceMode()) {
      Logger::LogWarning("NOW IN MAINTENANCE MODE!");
      return core.RequestRestart();
    }
  }

  auto take = [&](const char* name, auto member) {
    // std::exchange stores the new value and returns the old one, so this compares old with new
    // after the assignment: with 3 retries here and 5 remotely, the field becomes 5, 3 differs
    // from 5, and 5 is noted.
    if (std::exchange(this->*member, remote.*member) != remote.*member) note(name, remote.*member);
  };
  take("CommRetries", &CoreConfig::commRetries);
  take("DeepLinkUri", &CoreConfig::deepLinkUri);
  take("RemoteFunctionFailRate", &CoreConfig::remoteFunctionFailRate);
  take("SendCloudscriptEvents", &CoreConfig::sendCloudscriptEvents);
  take("ShowDebugOptions", &CoreConfig::showDebugOptions);
  take("UpdateSettingsTime", &CoreConfig::updateSettingsTime);
  NoteAddedAndRemovedKeys(data, remote.data, changes);

  if (changes.Entries().empty()) return;
  // Replaced before the event is raised, so subscribers that look into data find the new
  // dictionary. It also becomes the basis for the next comparison of keys; otherwise the same
  // additions would be reported at each check.
  data = remote.data;
  core.OnCoreConfigChanged.Raise(changes);
}

}  // namespace Kalvon::SDK
