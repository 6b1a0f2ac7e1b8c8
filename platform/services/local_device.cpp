/*
 * Stands in for the services of a phone on a machine that has none: notifications, rewarded ads,
 * sign-in, support and store review. What a store or network would ask is put to the player
 * through AskPlayer, and its result decides the outcome. Work that waits runs as coroutines on the
 * main queue, so each class has to allow for its own end during a wait, by a Lifetime or by
 * copying what it needs beforehand. Apart from the name for the games service, which is kept in a
 * file, the state lives in memory only.
 */
#include "platform/services/local_device.h"

#include <map>

#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/json.h"
#include "platform/base/main_queue.h"
#include "platform/base/text.h"
#include "platform/services/listeners.h"

namespace services {
namespace {

using base::MainQueue;

// Nothing stays on display here, no notification opens the program, and channels change nothing.
class LocalNotifications final : public IDeviceNotifications, public base::Lifetime {
 public:
  LocalNotifications() { base::Detach(DeliverWhenDue()); }
  ~LocalNotifications() override { EndLifetime(); }

  void SetReceivedCallback(std::function<void(const ReceivedNotification&)> callback) override {
    m_callback = std::move(callback);
  }

  std::int32_t Send(DeviceNotification notification, std::string channel) override {
    // Skips ids that callers have chosen through SendWithId: with m_lastId at 4 and 5 still
    // scheduled, the new one gets 6.
    do ++m_lastId;
    while (m_scheduled.contains(m_lastId));
    SendWithId(std::move(notification), std::move(channel), m_lastId);
    return m_lastId;
  }
  void SendWithId(DeviceNotification notification, std::string channel, std::int32_t id) override {
    // A notification already scheduled under this id is replaced.
    m_scheduled[id] = {std::move(notification), id, std::move(channel)};
  }

  void CancelScheduled(std::int32_t id) override { m_scheduled.erase(id); }
  void CancelAllScheduled() override { m_scheduled.clear(); }
  void CancelDisplayed(std::int32_t) override {}
  void CancelAllDisplayed() override {}
  std::optional<ReceivedNotification> GetOpeningNotification() override { return std::nullopt; }
  void RegisterChannel(DeviceChannel) override {}

 private:
  // One in a frame, the earliest first. The times are those of a clock that the player may set, so no timer would do.
  Task<> DeliverWhenDue() {
    while (true) {
      co_await MainQueue::NextFrame();
      // Taken whether or not there is a callback, so one that falls due without a callback is
      // lost. The callback is copied before the call because it may set another one in its place.
      std::optional<ReceivedNotification> due = TakeDue(base::UtcNow());
      if (auto callback = due ? m_callback : nullptr) CallAndLogFailure([&] { callback(*due); });
    }
  }

  // Among equal times the lowest id comes first, since the map is ordered by id.
  std::optional<ReceivedNotification> TakeDue(std::int64_t now) {
    auto first =
        std::ranges::min_element(m_scheduled, {}, [](auto& entry) { return entry.second.notification.fireTime; });
    if (first == m_scheduled.end() || first->second.notification.fireTime > now) return std::nullopt;
    // Copied before the entry changes, so the receiver sees the time for which it was planned.
    ReceivedNotification due = first->second;
    if (std::int64_t interval = due.notification.repeatMs.value_or(0); interval > 0) {
      // Keeps to the original rhythm and skips the repeats that were missed: planned for 1000,
      // every 300, delivered at 1700, it is next due at 1700 + 300 - 700 % 300 = 1900. The result
      // is later than now, so a long pause brings one delivery and not a burst.
      first->second.notification.fireTime = now + interval - (now - due.notification.fireTime) % interval;
    } else {
      m_scheduled.erase(first);
    }
    return due;
  }

  std::function<void(const ReceivedNotification&)> m_callback;
  std::map<std::int32_t, ReceivedNotification> m_scheduled;
  std::int32_t m_lastId = 0;
};

// There is one ad for all placements: m_ready is set when loading ends and cleared by Play, which
// starts the next loading itself.
class LocalAds final : public IRewardedAds, public base::Lifetime {
 public:
  explicit LocalAds(Ask ask) : m_ask(std::move(ask)) {}
  ~LocalAds() override { EndLifetime(); }

  void AddListener(IRewardedAdsListener* listener) override { m_listeners.Add(listener); }
  void RemoveListener(IRewardedAdsListener* listener) override { m_listeners.Remove(listener); }

  void Initialize(std::string, bool) override {
    // Later calls do nothing, or several loadings would run side by side.
    if (!std::exchange(m_initialized, true)) base::Detach(Load("rewardedVideo"));
  }
  bool IsReady(const std::string&) const override { return m_ready; }
  void Show(std::string placement) override { base::Detach(Play(std::move(placement))); }

 private:
  Task<> Load(std::string placement) {
    constexpr std::int64_t kLoadingMs = 1000;
    co_await MainQueue::Delay(kLoadingMs);
    m_ready = true;
    // The placement belongs to this coroutine and not to the object, as Tell demands: a listener
    // may destroy the object during the call.
    m_listeners.Tell(&IRewardedAdsListener::OnAdReady, placement);
  }

  Task<> Play(std::string placement) {
    // Cleared before the first wait, so a second Show during the ad ends in OnAdError. The wait
    // that follows keeps the listeners from being called inside Show.
    bool wasReady = std::exchange(m_ready, false);
    co_await MainQueue::NextFrame();
    if (!wasReady) {
      m_listeners.Tell(&IRewardedAdsListener::OnAdError, "No ad is ready for the placement " + placement);
      co_return;
    }
    // False means that a listener has destroyed this object, so no member may be touched from here
    // on.
    if (!m_listeners.Tell(&IRewardedAdsListener::OnAdStarted, placement)) co_return;
    // Any text counts as watched, even an empty one; a dismissed or failed dialog counts as
    // skipped. Without a dialog function AskPlayer returns its proposal, so the ad is watched at
    // once.
    std::optional<std::string> watched =
        co_await AskPlayer(m_ask, "Advertisement", "Watch this ad to earn your reward.");
    // Started before the listeners are told, since one of them may destroy this object. The
    // loading delay still puts OnAdReady behind OnAdFinished.
    base::Detach(Load(placement));
    m_listeners.Tell(&IRewardedAdsListener::OnAdFinished, placement, watched ? AdResult::Watched : AdResult::Skipped);
  }

  Ask m_ask;
  Listeners<IRewardedAdsListener> m_listeners;
  bool m_initialized = false;
  bool m_ready = false;
};

// It has no Lifetime to end its coroutines, so after a dialog they use only their own copies and
// the shared Names, never a member.
class LocalSignIn final : public ISocialSignIn {
 public:
  LocalSignIn(Ask ask, std::filesystem::path gamesFile) : m_ask(std::move(ask)), m_gamesFile(std::move(gamesFile)) {}

  Task<> InitializeNetwork() override { co_return; }

  Task<SocialLogin> LogIn(std::vector<std::string>) override {
    std::shared_ptr<Names> names = m_names;
    std::optional<std::string> name = co_await AskForName("Social network");
    SocialLogin login;
    // A cancelled dialog leaves an earlier login in place.
    if (name) names->network = name;
    login.cancelled = !name;
    login.accessToken = TokenOf(name);
    login.rawText = CancelledText(!name);  // without the token: this text is logged
    co_return login;
  }
  void LogOut() override { m_names->network.reset(); }
  std::optional<std::string> AccessToken() const override {
    return m_names->network ? std::optional(TokenOf(m_names->network)) : std::nullopt;
  }
  // Reported as cancelled in either case; the dialog only tells a signed-in player what to do
  // instead.
  Task<std::string> SendGameRequest(std::string, std::string, std::string) override {
    if (m_names->network) {
      co_await AskPlayer(m_ask, "Social network", "Invitations cannot be sent from here. Copy your link instead.");
    }
    co_return CancelledText(true);
  }

  void ConfigureGames(bool, std::string) override {}
  void ActivateGames() override {}
  // The game does this at every start, so the name is asked for only once, until the player signs out.
  Task<GamesAuthentication> AuthenticateGames() override {
    // Both are copied now because this object may be gone when the dialog closes.
    std::shared_ptr<Names> names = m_names;
    const std::filesystem::path file = m_gamesFile;
    std::optional<std::string> name = base::ReadFile(file);
    // A name on file signs the player in without a dialog. One who cancels leaves no file behind
    // and is asked again next time.
    if (!name) name = co_await AskForName("Games service");
    if (name) base::WriteFile(file, *name);
    if (name) names->games = name;
    GamesAuthentication result{name.has_value(), name ? "" : "Canceled"};
    co_return result;
  }
  GamesUser CurrentGamesUser() const override {
    std::string name = m_names->games.value_or("");
    return {name, name, m_names->games.has_value()};
  }
  void SignOutGames() override {
    m_names->games.reset();
    std::error_code ignored;
    // Without the file the next AuthenticateGames asks again. The overload with an error code does
    // not throw when the removal fails.
    std::filesystem::remove(m_gamesFile, ignored);
  }
  std::string AuthCode() const override { return TokenOf(m_names->games); }
  Task<std::string> AnotherAuthCode() override { co_return AuthCode(); }

  // Nothing is remembered, so each call asks anew.
  Task<PlatformLogin> LogInPlatform() override {
    std::optional<std::string> name = co_await AskForName("Platform account");
    PlatformLogin login{TokenOf(name), name ? "" : "Canceled", name.value_or("")};
    co_return login;
  }

 private:
  struct Names {
    std::optional<std::string> network;
    std::optional<std::string> games;
  };

  // The same name gives the same token each time: "player" becomes "local-player". No name gives
  // an empty text.
  static std::string TokenOf(const std::optional<std::string>& name) { return name ? "local-" + *name : ""; }
  static std::string CancelledText(bool cancelled) { return base::WriteJson(Value::Map({{"cancelled", cancelled}})); }

  Task<std::optional<std::string>> AskForName(std::string title) {
    std::optional<std::string> typed = co_await AskPlayer(m_ask, title, "Sign in with the account name:", "player");
    // A blank name counts as cancelled, so a login cannot succeed without a name; otherwise the
    // spaces around it are cut off.
    if (!typed || base::IsBlank(*typed)) co_return std::nullopt;
    co_return std::string(base::Trim(*typed));
  }

  Ask m_ask;
  std::filesystem::path m_gamesFile;
  std::shared_ptr<Names> m_names = std::make_shared<Names>();  // a dialog may stay open longer than the services
};

// Nobody answers here, so there are no unread messages and no events of a conversation.
class LocalSupport final : public ICustomerSupport, public base::Lifetime {
 public:
  explicit LocalSupport(Ask ask) : m_ask(std::move(ask)) {}

  void Install(SupportSettings) override {}
  void SetLanguage(std::string) override {}
  void SetMetadata(Value metadata) override { m_metadata = metadata.Clone(); }
  void SetCallbacks(std::function<void(std::int32_t)> onUnreadCount, std::function<void(const std::string&)>) override {
    m_onUnreadCount = std::move(onUnreadCount);
  }

  void RequestUnreadCount() override {
    // Posted so that the caller is not called back inside its own request. The token is checked
    // before the member is read, as the object may have ended by then.
    MainQueue::Post([this, life = Token()] {
      if (auto callback = life.expired() ? nullptr : m_onUnreadCount) callback(0);
    });
  }

  void ShowQuestions(std::optional<Value>) override { Show("Questions and answers"); }
  void ShowConversation(Value) override { Show("Contact support"); }

 private:
  void Show(std::string title) {
    std::string text = "No support desk is connected. One would be told:\n\n";
    for (const auto& [key, value] : m_metadata.Entries()) {
      // A key that ends in a space brings its own separator: "Id " with the text "7" gives "Id 7",
      // while "Id" gives "Id: 7". Values that cannot be had as text appear as JSON.
      text += key + (key.ends_with(' ') ? "" : ": ") + value.As<std::string>().value_or(base::WriteJson(value)) + "\n";
    }
    base::Detach(AskPlayer(m_ask, std::move(title), std::string(base::Trim(text))));
  }

  Ask m_ask;
  Value m_metadata;
  std::function<void(std::int32_t)> m_onUnreadCount;
};

class LocalReview final : public IStoreReview {
 public:
  explicit LocalReview(Ask ask) : m_ask(std::move(ask)) {}

  Task<ReviewFlow> RequestFlow() override {
    ReviewFlow flow{"local-review", ""};
    co_return flow;
  }

  // A store does not tell whether the player has written one.
  Task<std::string> Launch(std::string) override {
    // Awaited only so that the caller goes on after the dialog; yes, no and a failure all return
    // the same empty text.
    co_await AskPlayer(m_ask, "Review", "Would you recommend this game?");
    co_return std::string();
  }

 private:
  Ask m_ask;
};

}  // namespace

// The parameters are taken by value because the coroutine can outlive its caller. Without a dialog
// function the proposal counts as the player's answer, so a sign-in succeeds as "player".
Task<std::optional<std::string>> AskPlayer(Ask ask, std::string title, std::string text, std::string proposal) {
  if (!ask) co_return proposal;
  try {
    // A failing dialog looks to the caller like a cancelled one. The title is passed on without a
    // move, as the log message below still needs it.
    co_return co_await ask(title, text, proposal);
  } catch (const base::OwnerGone&) {
  } catch (...) {
    base::Logger::LogException(std::current_exception(), "The dialog \"{}\" failed", title);
  }
  co_return std::nullopt;
}

std::unique_ptr<IDeviceNotifications> MakeDeviceNotifications() { return std::make_unique<LocalNotifications>(); }
std::unique_ptr<IRewardedAds> MakeRewardedAds(Ask ask) { return std::make_unique<LocalAds>(std::move(ask)); }
std::unique_ptr<ISocialSignIn> MakeSocialSignIn(Ask ask, const std::filesystem::path& profileFolder) {
  // The file lies in the profile folder, so each profile remembers its own games account.
  return std::make_unique<LocalSignIn>(std::move(ask), profileFolder / "games_account.txt");
}
std::unique_ptr<ICustomerSupport> MakeCustomerSupport(Ask ask) {
  return std::make_unique<LocalSupport>(std::move(ask));
}
std::unique_ptr<IStoreReview> MakeStoreReview(Ask ask) { return std::make_unique<LocalReview>(std::move(ask)); }

}  // namespace services
