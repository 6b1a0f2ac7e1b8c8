#pragma once
// What a phone and its stores would offer. Whatever only they could show is one small dialog: ServiceOptions::ask.

#include <filesystem>
#include <functional>
#include <optional>

#include "platform/base/event.h"
#include "platform/services/common.h"

namespace services {

using base::Event;

// Every call is a line of crash.log in the profile folder, written at once. Any thread may call.
class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;

  virtual Task<bool> CheckDependencies() = 0;  // true: available
  virtual void Log(std::string line) = 0;
  virtual void RecordError(std::string text) = 0;
  virtual void SetKey(std::string key, std::string value) = 0;
  virtual void SetUserId(std::string id) = 0;
};

struct PushMessage {
  std::string sender;
  std::string title;
  std::string body;
  Value data;
};

// Nobody pushes to this machine; tests raise the events.
class IPushMessages {
 public:
  Event<const std::string&> tokenReceived;
  Event<const PushMessage&> messageReceived;
};

struct DeviceNotification {
  std::string title;
  std::string text;
  std::int64_t fireTime = 0;
  std::optional<std::int64_t> repeatMs;
  std::int32_t number = -1;
  std::string smallIcon;
  std::string largeIcon;
  std::string intentData;
  std::optional<std::uint32_t> colour;
  bool autoCancel = true;
};

struct DeviceChannel {
  std::string id;
  std::string name;
  std::string description;
  std::int32_t importance = 3;  // 0, 2, 3 or 4
  bool showBadge = false;
  bool lights = false;
  bool vibration = false;
  bool bypassDnd = false;
  std::vector<std::int64_t> pattern;
  std::int32_t visibility = 0;  // -1, 0 or 1
};

struct ReceivedNotification {
  DeviceNotification notification;
  std::int32_t id = 0;
  std::string channel;
};

// Kept in memory and handed to the call-back when due: while the program does not run, nothing could show them.
class IDeviceNotifications {
 public:
  virtual ~IDeviceNotifications() = default;

  virtual void SetReceivedCallback(std::function<void(const ReceivedNotification&)> callback) = 0;
  virtual std::int32_t Send(DeviceNotification notification, std::string channel) = 0;
  virtual void SendWithId(DeviceNotification notification, std::string channel, std::int32_t id) = 0;  // replaces
  virtual void CancelScheduled(std::int32_t id) = 0;
  virtual void CancelDisplayed(std::int32_t id) = 0;
  virtual void CancelAllScheduled() = 0;
  virtual void CancelAllDisplayed() = 0;
  virtual std::optional<ReceivedNotification> GetOpeningNotification() = 0;
  virtual void RegisterChannel(DeviceChannel channel) = 0;
};

// The results of OnAdFinished.
namespace AdResult {
inline constexpr std::int32_t Skipped = 1;
inline constexpr std::int32_t Watched = 2;
}  // namespace AdResult

class IRewardedAdsListener {
 public:
  virtual ~IRewardedAdsListener() = default;

  virtual void OnAdReady(const std::string& placement) = 0;
  virtual void OnAdStarted(const std::string& placement) = 0;
  virtual void OnAdFinished(const std::string& placement, std::int32_t result) = 0;
  virtual void OnAdError(const std::string& text) = 0;
};

// An ad is ready a second after Initialize, and again a second after the last one.
class IRewardedAds {
 public:
  virtual ~IRewardedAds() = default;

  virtual void AddListener(IRewardedAdsListener* listener) = 0;
  virtual void RemoveListener(IRewardedAdsListener* listener) = 0;
  virtual void Initialize(std::string gameId, bool testMode) = 0;  // again: no effect
  virtual bool IsReady(const std::string& placement) const = 0;
  virtual void Show(std::string placement) = 0;
};

struct SocialLogin {
  std::string error;
  std::string rawText;
  std::string accessToken;
  bool cancelled = false;
};

struct GamesUser {
  std::string id;
  std::string name;
  bool signedIn = false;
};

struct GamesAuthentication {
  bool success = false;
  std::string message;
};

struct PlatformLogin {
  std::string identityToken;
  std::string error;
  std::string user;
};

// Each sign-in asks for an account name. Its tokens and codes are "local-" and that name.
class ISocialSignIn {
 public:
  virtual ~ISocialSignIn() = default;

  virtual Task<> InitializeNetwork() = 0;
  virtual Task<SocialLogin> LogIn(std::vector<std::string> readPermissions) = 0;
  virtual void LogOut() = 0;
  virtual std::optional<std::string> AccessToken() const = 0;
  virtual Task<std::string> SendGameRequest(std::string message, std::string title, std::string data) = 0;  // JSON text

  virtual void ConfigureGames(bool requestAuthCode, std::string scope) = 0;
  virtual void ActivateGames() = 0;
  virtual Task<GamesAuthentication> AuthenticateGames() = 0;
  virtual GamesUser CurrentGamesUser() const = 0;
  virtual void SignOutGames() = 0;
  virtual std::string AuthCode() const = 0;
  virtual Task<std::string> AnotherAuthCode() = 0;

  virtual Task<PlatformLogin> LogInPlatform() = 0;
};

struct SupportSettings {
  std::string appId;
  std::string domain;
  std::string apiKey;
  Value settings;
};

class ICustomerSupport {
 public:
  virtual ~ICustomerSupport() = default;

  virtual void Install(SupportSettings settings) = 0;
  virtual void SetCallbacks(std::function<void(std::int32_t unread)> onUnreadCount,
                            std::function<void(const std::string& event)> onEvent) = 0;
  virtual void RequestUnreadCount() = 0;
  virtual void SetLanguage(std::string language) = 0;
  virtual void SetMetadata(Value metadata) = 0;
  virtual void ShowQuestions(std::optional<Value> settings) = 0;
  virtual void ShowConversation(Value settings) = 0;
};

struct ReviewFlow {  // one of the two is empty
  std::string token;
  std::string error;
};

class IStoreReview {
 public:
  virtual ~IStoreReview() = default;

  virtual Task<ReviewFlow> RequestFlow() = 0;
  virtual Task<std::string> Launch(std::string token) = 0;  // the name of an error, or empty
};

struct IssueSettings {
  std::string baseAddress;  // https, or this machine
  std::string user;
  std::string password;
  std::string project;
};

struct IssueType {
  std::string id;
  std::string name;
};

struct Issue {
  std::string summary;
  std::string description;
  std::string typeId;
  std::filesystem::path log;         // may be empty
  std::filesystem::path screenshot;  // may be empty
};

// An issue becomes a folder issues/TIME/ in the profile folder.
class IIssueTracker {
 public:
  virtual ~IIssueTracker() = default;

  virtual void Configure(IssueSettings settings) = 0;
  virtual Answer<std::vector<IssueType>> GetIssueTypes() = 0;
  virtual Answer<Nothing> SendIssue(Issue issue) = 0;
};

}  // namespace services
