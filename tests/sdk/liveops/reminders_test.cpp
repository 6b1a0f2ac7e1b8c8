// The device's notifications, down to what the device is told.

#include "live_game.h"
#include "platform/services/device.h"
#include "sdk/liveops/device/android_notifications_platform.h"
#include "sdk/liveops/device/default_serializer.h"
#include "sdk/liveops/device/platform_notifications_manager.h"
#include "support/temporary_folder.h"

namespace {

// Stands in for the device: what the game schedules is kept by id, and a test plays the device's
// part by calling deliver or by filling opening. It belongs to the test and not to the game, so it
// outlives a restart as a real device would.
struct Phone : services::IDeviceNotifications {
  std::map<std::int32_t, services::ReceivedNotification> scheduled;
  std::optional<services::ReceivedNotification> opening;
  std::function<void(const services::ReceivedNotification&)> deliver;
  // Ids given out by Send begin at 1001, out of the way of those that a test picks itself, such as
  // 7.
  std::int32_t lastId = 1000;

  void SetReceivedCallback(std::function<void(const services::ReceivedNotification&)> to) override { deliver = to; }
  std::int32_t Send(services::DeviceNotification notification, std::string channel) override {
    SendWithId(notification, channel, ++lastId);
    return lastId;
  }
  void SendWithId(services::DeviceNotification notification, std::string channel, std::int32_t id) override {
    // Sending again with an id that is already scheduled replaces the earlier notification.
    scheduled[id] = {notification, id, channel};
  }
  void CancelScheduled(std::int32_t id) override { scheduled.erase(id); }
  void CancelAllScheduled() override { scheduled.clear(); }
  void CancelDisplayed(std::int32_t) override {}
  void CancelAllDisplayed() override {}
  std::optional<services::ReceivedNotification> GetOpeningNotification() override { return opening; }
  void RegisterChannel(services::DeviceChannel) override {}

  std::string Titles() const {
    std::string titles;
    for (const auto& [id, sent] : scheduled) titles += sent.notification.title;
    // Sorted, so the result depends neither on ids nor on the order of scheduling.
    std::ranges::sort(titles);
    return titles;
  }
};

// The order matters: notifications normally go to the first channel, and the second takes those
// beyond the badge cap on Android.
const NotificationChannels TwoChannels{{"loud", "", ""}, {"silent", "", ""}};

class Reminders : public Test {
 protected:
  // Writes each callback as a word into the test's own string, so a test can check which came and
  // in what order.
  struct Handler : PlatformNotificationsHandler {
    Handler(Core& core, std::string& told) : PlatformNotificationsHandler(core), news(told) {}
    NotificationChannels GetNotificationChannels() const override { return TwoChannels; }
    void OnAppOpenByNotification(const GameNotification&) override { news += "opened "; }
    void OnLocalNotificationDelivered(const PendingNotification&) override { news += "delivered "; }
    void OnLocalNotificationExpired(const PendingNotification&) override { news += "expired "; }
    std::string& news;
  };

  struct Config : PlatformNotificationsConfig {
    // The enum is written with its full name because the method OperatingMode hides it inside this
    // struct.
    Config(Reminders& test, Kalvon::SDK::OperatingMode chosen) : phone(test.phone), file(test.File()), mode(chosen) {}
    std::unique_ptr<IGameNotificationsPlatform> Platform(PlatformNotificationsHandler& handler) override {
      // Used for either runtime platform, so a test that launches as iOS still finds its
      // notifications in the same phone.
      return std::make_unique<AndroidNotificationsPlatform>(phone, handler.GetNotificationChannels());
    }
    std::unique_ptr<IPendingNotificationsSerializer> Serializer() override {
      return std::make_unique<DefaultSerializer>(file);
    }
    Kalvon::SDK::OperatingMode OperatingMode() const override { return mode; }
    bool AutoBadging() const override { return true; }
    bool CanScheduleNotifications() const override { return true; }
    std::string GetTranslationOrDefault(const std::string& key, const Parameters& parameters) const override {
      // Angle brackets mark what went through translation: key "m" with "gold" as its first
      // parameter gives "<m gold>". Further parameters are not shown.
      return "<" + key + (parameters.empty() ? "" : " " + parameters.begin()->second) + ">";
    }
    Phone& phone;
    std::filesystem::path file;
    Kalvon::SDK::OperatingMode mode;
  };

  // Restarts the game with a new core, while phone, news and the file stay. A second call
  // therefore acts like opening the app again. Handler and config have to be registered before
  // InitializeNotifications, which works with them.
  void Launch(OperatingMode mode, Platform platform = Platform::Console) {
    game.Restart();
    const_cast<PlatformSpecificConfig&>(game->PlatformConfig()).runtimePlatform = platform;
    Manager().Register(std::make_unique<Handler>(game.GetCore(), news), std::make_unique<Config>(*this, mode));
    game->InitializeNotifications();
  }
  PlatformNotificationsManager& Manager() { return *game->PlatformNotifications(); }
  std::filesystem::path File() const { return game.Folder() / "notifications.bin"; }
  PendingNotificationPtr Remind(std::string title, std::int64_t seconds, bool reschedule = false) {
    return Manager().ScheduleNotification(NotificationContent{.title = title,
                                                              .body = "",
                                                              .deliveryTime = base::UtcNow() + seconds * 1000,
                                                              .data = "{}",
                                                              .reschedule = reschedule});
  }

  Phone phone;
  std::string news;
  // Declared last so that it is destroyed first: its handler and config hold references to phone
  // and news. It is created without a start, which leaves a test free to edit the game data before
  // Launch.
  LiveGame game{false};
};

TEST_F(Reminders, AreHeldBackUntilThePlayerLeavesUnlessTheyAreTooNear) {
  Launch(OperatingMode::Queue);
  Remind("a", 1);
  Remind("b", 3);
  Remind("c", 5);
  Remind("d", 5);  // in the same millisecond
  // After 1.5 seconds a has passed unseen and counts as expired. Of the others b has 1.5 seconds
  // left, and c and d have 3.5.
  game.Run(1500);
  EXPECT_EQ(news, "expired ");
  EXPECT_EQ(phone.Titles(), "");

  // Leaving hands over c and d but not b, which is too near by now. Nothing was on the phone
  // before, as this mode queues while the game is in front.
  game->ApplicationFocus(false);
  EXPECT_EQ(phone.Titles(), "cd");
  phone.deliver(phone.scheduled.begin()->second);
  EXPECT_EQ(news, "expired ") << "not in the background";

  game->ApplicationFocus(true);
  phone.deliver(phone.scheduled.begin()->second);
  EXPECT_EQ(news, "expired delivered ");
  // One of c and d has been delivered and the other is still waiting; b is no longer pending.
  EXPECT_EQ(Manager().PendingNotifications().size(), 1u);
}

TEST_F(Reminders, ComeBackAfterAReturnAsTheModeSaysAndKeepTheirData) {
  using enum OperatingMode;
  // The letters are what the phone holds after the last departure. Only b asks to be rescheduled,
  // so it alone survives the mode that clears on return and schedules anew, while plain
  // QueueAndClear loses both.
  const std::pair<OperatingMode, const char*> cases[] = {
      {NoQueue, "ab"}, {Queue, "ab"}, {QueueAndClear, ""}, {QueueClearAndReschedule, "b"}};
  for (const auto& [mode, left] : cases) {
    // Phone and file outlast a launch, so what the previous case left has to be removed from both.
    phone.scheduled.clear();
    std::filesystem::remove(File());
    Launch(mode);
    Remind("a", 600);
    Remind("b", 600, true);
    // Leaves three times with two returns in between, so b has to come through being cleared and
    // rescheduled more than once.
    for (bool focus : {false, true, false, true, false}) game->ApplicationFocus(focus);
    EXPECT_EQ(phone.Titles(), left);
    for (const auto& [id, sent] : phone.scheduled) EXPECT_EQ(sent.notification.intentData, "{}");

    Launch(mode);
    // The new launch reads the file back and must find as many reminders as the phone holds: 2, 2,
    // 0 and 1.
    EXPECT_EQ(Manager().PendingNotifications().size(), std::strlen(left));
  }
}

TEST_F(Reminders, CarryBadgesUpToTheCap) {
  game.EditData("gamedata/general.json", [](Value& file) { file.Find("generalParameters")->Set("BadgeCountCap", 2); });
  // The digits are the badge numbers. With a cap of 2, iOS counts up to 2 and gives -1 to what
  // lies beyond. Android gives each a 1 up to the cap, and the one beyond gets -1 and the silent
  // channel.
  const std::pair<Platform, const char*> cases[] = {{Platform::iOS, "a1loud b2loud c-1loud"},
                                                    {Platform::Android, "a1loud b1loud c-1silent"}};
  for (const auto& [platform, badges] : cases) {
    Launch(OperatingMode::QueueAndClear, platform);
    // Scheduled out of order on purpose: the numbers follow the delivery times, so a with 10
    // seconds is first and c with 30 is the one beyond the cap.
    Remind("b", 20);
    Remind("a", 10);
    Remind("c", 30);
    game->ApplicationFocus(false);
    std::set<std::string> seen;
    for (const auto& [id, sent] : phone.scheduled) {
      seen.insert(fmt::format("{}{}{}", sent.notification.title, sent.notification.number, sent.channel));
    }
    EXPECT_EQ(fmt::to_string(fmt::join(seen, " ")), badges);
  }
}

TEST_F(Reminders, OfAKindTakeTextsDelayAndActionsFromTheGameData) {
  game.EditData("gamedata/messages.json", [](Value& file) {
    file.Set("notifications", Json(R"([{"id": "off", "messageID": "m"},
      {"id": "on", "messageID": "m", "enabled": true, "delay": 60000, "actions": {"command": "rr 1", "x": 1}}])"));
  });
  Launch(OperatingMode::NoQueue);
  // The kind has no "enabled", which counts as switched off: nothing is scheduled and the returned
  // pointer is null.
  EXPECT_FALSE(Manager().ScheduleNotification(NotificationOfKind{"off"}));
  Manager().ScheduleNotification(NotificationOfKind{.type = "on",
                                                    .id = 7,
                                                    .additionalData = Json(R"({"x": 2})"),
                                                    .localizationParams = {{"chest", "gold"}},
                                                    .translateParams = true});

  const services::DeviceNotification& sent = phone.scheduled.at(7).notification;
  // The parameter is translated first, from gold to <gold>, and then put into the message m. Title
  // and text are joined, so it does not matter which of them the message fills.
  EXPECT_EQ(sent.title + sent.text, "<m <gold>>");
  EXPECT_EQ(sent.fireTime, base::UtcNow() + base::MinuteMs);
  // Additional data wins over the kind's actions: x stays 2 although the actions say 1. The
  // command and the id of the kind are added to it.
  EXPECT_EQ(sent.intentData, R"({"x":2,"command":"rr 1","notificationId":"on"})");
  EXPECT_FALSE(sent.repeatMs);
}

TEST_F(Reminders, ThatOpenTheAppRunOnlyAllowedCommandsAndOnlyOnce) {
  Launch(OperatingMode::NoQueue);
  // The command's first word decides. In the third case the forbidden command is in quotes and an
  // allowed name follows as its argument, which must not let it through. The last text is no JSON,
  // so it yields an error and no command.
  const std::pair<const char*, bool> cases[] = {{R"({"command": "friendrequest nobody"})", true},
                                                {R"({"command": "timed.login.claim"})", false},
                                                {R"({"command": "\"timed.login.claim\" friendrequest"})", false},
                                                {"friendrequest nobody", false}};
  for (const auto& [data, runs] : cases) {
    phone.opening.emplace();
    phone.opening->notification.intentData = data;
    phone.opening->notification.fireTime = base::UtcNow();
    news.clear();
    // Empties the log so that an [INPUT] line, the trace of a command that was run, can only come
    // from this case.
    game.TakeLog();
    game->ApplicationFocus(true);
    // The phone still reports the same opening notification on the second return, yet it may be
    // handled once only: news must hold a single "opened ".
    game->ApplicationFocus(true);
    game.Run(1000);
    EXPECT_EQ(news, "opened ");
    EXPECT_EQ(game.TakeLog().find("[INPUT]") != std::string::npos, runs) << data;
  }
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("while Deserialize notification data")));
}

TEST_F(Reminders, GoOnWithOneLogLineWhenTheirFileCannotBeReadOrWritten) {
  base::WriteFile(File(), "damaged");
  Launch(OperatingMode::Queue);
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Failed to deserialize loaded platform notifications"));

  std::filesystem::remove(File());
  // A directory in the file's place makes writing fail. The reminder must reach the phone all the
  // same, with one line in the log.
  std::filesystem::create_directory(File());
  Remind("a", 60);
  game->ApplicationFocus(false);
  EXPECT_EQ(phone.Titles(), "a");
  EXPECT_THAT(game.TakeErrors(), SizeIs(1));
}

TEST(RemindersFile, HasItsLayoutAndRefusesEveryCutOfIt) {
  const TemporaryFolder folder;
  const std::filesystem::path path = folder.Path() / "notifications.bin";
  Phone phone;
  AndroidNotificationsPlatform platform(phone, TwoChannels);
  DefaultSerializer file(path);
  // A file that does not exist means no reminders. An existing but empty one is refused, as the
  // cuts below show.
  EXPECT_THAT(file.Deserialize(platform), IsEmpty());

  GameNotification saved;
  saved.id = 7;
  saved.title = "Hi";
  saved.deliveryTime = base::ToUtcDateTime("2024-01-01").milliseconds;  // midnight on this device
  file.Serialize({saved, GameNotification()});
  // The length has to be given because the text contains zero bytes, and a string made from the
  // bare literal would end at the first.
  const std::string bytes("\0\1\0\0\0\1\7\0\0\0\2Hi\0\0\0\0\0\xc0\0\x99\x5c\x0a\xdc\x08", 25);
  EXPECT_EQ(base::ReadFile(path), bytes);

  // 198 letters and the two bytes of é make 200 bytes but only 199 characters, so a length counted
  // in characters would not bring the body back whole.
  saved.body = std::string(198, 'x') + "é";
  saved.badgeNumber = -3;
  file.Serialize({saved});
  const GameNotification loaded = file.Deserialize(platform).at(0);
  EXPECT_EQ(std::tie(loaded.id, loaded.body, loaded.badgeNumber, loaded.deliveryTime),
            std::tie(saved.id, saved.body, saved.badgeNumber, saved.deliveryTime));

  std::vector<std::string> damaged = {std::string("\0\xff\xff\xff\xff", 5), std::string("\0\xff\xff\xff\x7f", 5),
                                      bytes.substr(0, 10) + "\xff\xff\xff\xff\xff\xff"};
  // Adds every beginning of the file from 0 to 24 bytes, so wherever the file breaks off, reading
  // must throw instead of returning a part of the list.
  for (std::size_t length = 0; length < bytes.size(); ++length) damaged.push_back(bytes.substr(0, length));
  for (const std::string& content : damaged) {
    base::WriteFile(path, content);
    EXPECT_THROW(file.Deserialize(platform), std::runtime_error);
  }
}

}  // namespace
