/*
 * Asks the settings service for the remote configuration and gives it back as a map, or None after
 * failure. RequestSettingsAsync repeats whole rounds; in each, LoadAsync builds one request body
 * and offers it to the addresses in order, and GetSettingsFromUrl lets through only an answer that
 * CoreConfig accepts. The first accepted map ends both loops and is raised through OnInitialized
 * before it is returned. Offline mode raises the same event for a map read from a file, without
 * the CoreConfig check.
 */
#include "sdk/core/remote_config.h"

#include <thread>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "platform/base/text.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

// With the two default addresses, three rounds make at most 3 * 2 = 6 calls of GetSettingsFromUrl,
// each of which hands SettingsHttpTries on to the HTTP layer.
constexpr int SettingsAttempts = 3;
constexpr int SettingsHttpTries = 3;
constexpr std::int64_t SettingsPauseMs = 1000;

// Five JSON objects, one a line.
std::string SettingsRequestBody(const RemoteConfigRequest& request, const std::string& userId) {
  const char* family = "Unix";
  // Scaled by 1000, so 2500 from the profiler goes out as 2500000.
  std::int64_t sinceStart = base::Profiler::TimeMs() * 1000;
  Value common = Value::Map({{"appid", request.projectId}, {"userid", userId}, {"t_since_start", sinceStart}});
  std::string body = base::WriteJson(Value::Map({{"common", common}})) + "\n";

  std::int64_t now = base::UtcNow();
  // Takes the message by value because it appends the time to it; all four messages carry the same
  // ts, read once above.
  auto add = [&](const char* type, std::vector<Value::Entry> message) {
    message.emplace_back("ts", now);
    body += base::WriteJson(Value::Map({{"type", type}, {"msg", Value::Map(std::move(message))}})) + "\n";
  };
  add("analytics.delivery.v1", {{"customUserId", {}}, {"environmentId", {}}, {"packageVersion", "1.0.0+RCR"}});
  add("analytics.deviceInfo.v1", {{"os_ver", family},
                                  {"app_ver", request.appVersion},
                                  {"debug_build", false},
                                  {"model", family},
                                  {"cpu_count", std::thread::hardware_concurrency()},
                                  {"app_name", request.appName},
                                  {"app_install_mode", "console"},
                                  {"app_install_store", ""},
                                  {"t_since_start", sinceStart}});
  add("analytics.deliveryUserAttributes.v1", {{"deviceId", request.deviceId}});
  add("analytics.deliveryAppAttributes.v1", {{"env", request.configTag},
                                             {"tag", request.configTag},
                                             {"platform", base::ToLower(base::NameOf(request.platform))},
                                             {"quality", base::ToLower(base::NameOf(request.quality))}});
  return body;
}

}  // namespace

// The user id is made once, so all rounds of a call share it. A round that yields None is followed
// by a pause, so three such rounds spend 3000 ms waiting; an exception out of LoadAsync leads to
// the next round without one.
Task<Value> RemoteConfigLoader::RequestSettingsAsync() {
  auto timer = base::Profiler::BeginTimer("remote_config_response_time", true);
  std::string userId = base::NewRandomId();
  Value settings;
  for (int attempt = 0; attempt < SettingsAttempts && settings.IsNone(); ++attempt) {
    try {
      settings = co_await LoadAsync(userId);
      if (settings.IsNone()) {
        co_await base::MainQueue::Delay(SettingsPauseMs);
      } else {
        // By now settings is filled, so an exception that a listener lets out is logged below but
        // neither starts another round nor keeps the settings from the caller.
        OnInitialized.Raise(settings);
      }
    } catch (const std::exception&) {
      Logger::LogException(ErrorCodesCore::BootRemoteConfigException, std::current_exception(),
                           "Error loading from remote config!");
    }
  }
  if (settings.IsNone()) {
    Logger::LogError(ErrorCodesCore::BootRemoteConfigMaxTriesReached,
                     "Could not get remote config... max tries reached!!!");
  }
  base::Profiler::EndTimer(timer);
  m_launchSettings.SetAppLaunchSettingsRemoteConfig(*timer);
  co_return settings;
}

Task<Value> RemoteConfigLoader::LoadAsync(std::string userId) {
  Logger::Log("Get Remote Config, configTag={} deviceId={} platform={} quality={}", m_request.configTag,
              ShortDeviceId(m_request.deviceId), base::ToLower(base::NameOf(m_request.platform)),
              base::ToLower(base::NameOf(m_request.quality)));
  std::string body = SettingsRequestBody(m_request, userId);
  for (const std::string& url : m_request.urls) {
    if (url.empty()) continue;
    // Noted before the request, so the last address given is the one that answered or, after a
    // failed round, the last one tried.
    m_launchSettings.SetAppLaunchSettings(url);
    try {
      Value settings = co_await GetSettingsFromUrl(url, body);
      if (!settings.IsNone()) co_return settings;
    } catch (const std::exception&) {  // such as the page of a network that asks for a sign-in
      Logger::LogException(ErrorCodesCore::BootRemoteConfigException, std::current_exception(),
                           "Error loading from remote config!");
    }
  }
  co_return Value();
}

Task<Value> RemoteConfigLoader::GetSettingsFromUrl(std::string url, std::string body) {
  Logger::Log("Get settings from: {}", url);
  Task<HttpResult> post = m_http.HttpPostJsonAsync(url, body, SettingsHttpTries);
  HttpResult result = co_await post;
  if (result.statusCode != 200) {
    Logger::LogError("Connectivity issue with remote config!");
    co_return Value();
  }
  Value answer = base::DeserializeDictionary(result.response);
  if (!answer.Find("settings")) {
    Logger::LogError("No settings in Remote Config response!");
    co_return Value();
  }
  CoreConfig config = CoreConfig::LoadFromDictionary(answer["settings"]);
  // Settings that are not valid still count when they demand a hard upgrade; refused here, that
  // demand would be lost. The config is built only for this test, and the caller gets the plain
  // map.
  if (config.IsValid() || config.ShowHardUpgradePrompt()) co_return answer["settings"];
  Logger::LogError("Invalid settings, try another source");
  co_return Value();
}

Task<Value> RemoteConfigLoader::RequestSettingsAsyncOfflineMode(std::filesystem::path path) {
  std::optional<std::string> text = base::ReadFile(path);
  if (!text) throw std::runtime_error("Could not read " + path.string());
  if (text->empty()) co_return Value();
  Value settings = base::DeserializeDictionary(*text);
  OnInitialized.Raise(settings);
  co_return settings;
}

}  // namespace Kalvon::SDK
