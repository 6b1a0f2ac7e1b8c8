/*
 * Checks what a device offers a program, from notifications and ads to sign-in, support and
 * issues. Questions to the user, callbacks and listeners all write into one list, so their order
 * can be checked too. A question stays open until Reply sets its dialog, and Heard runs three
 * frames before it hands over the list and empties it.
 */
#include "platform/services/device.h"

#include "machine.h"

namespace services {
namespace {

class Device : public Machine, public IRewardedAdsListener {
 protected:
  Device() {
    options.ask = [this](std::string, std::string text, std::string) {
      heard.push_back("asked " + text);
      // A new source for each question, so only the latest one can be answered.
      dialog = {};
      return dialog.GetTask();
    };
    program = Open();
  }

  void Reply(std::optional<std::string> text) {
    dialog.Set(text);
    RunFrames();
  }
  std::vector<std::string> Heard() { return RunFrames(3), std::exchange(heard, {}); }

  void OnAdReady(const std::string&) override { heard.push_back("ready"); }
  void OnAdStarted(const std::string& placement) override { heard.push_back("started " + placement); }
  void OnAdFinished(const std::string&, std::int32_t result) override {
    heard.push_back(fmt::format("finished {}", result));
  }
  void OnAdError(const std::string&) override { heard.push_back("error"); }

  base::TaskSource<std::optional<std::string>> dialog;
  std::vector<std::string> heard;
  // Declared last, so it is destroyed first, while the dialog and the list that its callbacks use
  // still exist.
  std::unique_ptr<Services> program;
};

TEST_F(Device, NotificationsComeWhenDueUnlessReplacedOrCancelled) {
  IDeviceNotifications& notifications = program->DeviceNotifications();
  notifications.SetReceivedCallback([&](const ReceivedNotification& due) { heard.push_back(due.notification.title); });
  auto in = [](std::int64_t span, std::string title, std::optional<std::int64_t> repeatMs = {}) {
    DeviceNotification notification;
    notification.title = title;
    notification.fireTime = base::UtcNow() + span;
    notification.repeatMs = repeatMs;
    return notification;
  };
  // The second use of id 1 replaces the first, which leaves chest at 20 and daily at 10 and every
  // 100 after that. At 309 daily was due at 10, 110 and 210 but is told once, ahead of chest; at
  // 310 it comes again in its old rhythm.
  notifications.SendWithId(in(10, "replaced"), "", 1);
  notifications.SendWithId(in(20, "chest"), "", 1);
  notifications.Send(in(10, "daily", 100), "");
  notifications.CancelScheduled(notifications.Send(in(10, "cancelled"), ""));
  Pass(9);
  EXPECT_THAT(Heard(), IsEmpty());
  Pass(300);
  EXPECT_THAT(Heard(), ElementsAre("daily", "chest"));  // once for all that were slept through
  Pass(1);
  EXPECT_THAT(Heard(), ElementsAre("daily"));
}

TEST_F(Device, AnAdIsReadyASecondAfterTheLastAndMayBeSkipped) {
  IRewardedAds& ads = program->RewardedAds();
  ads.AddListener(this);
  ads.Initialize("game", true);
  ads.Initialize("game", true);
  // The wait of 1000 runs from Initialize, then from the end of the last ad, and the failed Show
  // at 999 does not restart it. An answered dialog counts as watched, result 2, a dismissed one as
  // skipped, result 1.
  for (bool watched : {true, false}) {
    Pass(999);
    ads.Show("video");
    EXPECT_THAT(Heard(), ElementsAre("error"));
    Pass(1);
    ads.Show("video");
    EXPECT_THAT(Heard(), ElementsAre("ready", "started video", HasSubstr("asked")));
    Reply(watched ? std::optional<std::string>("") : std::nullopt);
    EXPECT_THAT(Heard(), ElementsAre(watched ? "finished 2" : "finished 1"));
  }
}

TEST_F(Device, ASignInTakesItsTokenFromTheNameAndEndsWithItsDialog) {
  ISocialSignIn& social = program->SocialSignIn();
  Task<SocialLogin> login = social.LogIn({});
  Reply(" ann ");
  EXPECT_EQ(login.Result().accessToken, "local-ann");
  EXPECT_EQ(social.AccessToken(), "local-ann");

  Task<GamesAuthentication> games = social.AuthenticateGames();
  Reply(std::nullopt);
  EXPECT_FALSE(games.Result().success || social.CurrentGamesUser().signedIn);

  login = social.LogIn({});
  program.reset();
  // The dialog belongs to the fixture and outlives the program, so the test has to fail it; the
  // login then ends as cancelled.
  dialog.Fail(std::make_exception_ptr(base::OwnerGone{}));
  EXPECT_TRUE(Await(login).cancelled);
}

TEST_F(Device, SupportShowsTheMetadataAndHasNothingUnread) {
  ICustomerSupport& support = program->CustomerSupport();
  support.SetCallbacks([&](std::int32_t unread) { heard.push_back(std::to_string(unread)); }, nullptr);
  support.RequestUnreadCount();
  support.SetMetadata(Value::Map({{"User: ", "Ann"}, {"tags", Value::List({"new"})}}));
  support.ShowQuestions(std::nullopt);
  // The count was requested first but is heard last, so it is not told within the request. The key
  // gives up its own colon and space, and a list is written as JSON.
  EXPECT_THAT(Heard(), ElementsAre(testing::EndsWith("\nUser: Ann\ntags: [\"new\"]"), "0"));
  Reply("");
}

TEST_F(Device, AnIssueBecomesAFolderWithItsFilesOrNothing) {
  IIssueTracker& tracker = program->IssueTracker();
  tracker.Configure({"http://tracker.example", "ann", "password", "ZV"});
  EXPECT_EQ(CodeOf(tracker.GetIssueTypes()), ErrorCode::InvalidArguments);
  tracker.Configure({"https://tracker.example", "ann", "password", "ZV"});

  base::WriteFile(folder.Path() / "run.log", "lines");
  Issue issue{"Stuck", "At the snap", ResultOf(tracker.GetIssueTypes())[2].id, folder.Path() / "run.log", {}};
  EXPECT_EQ(CodeOf(tracker.SendIssue(issue)), 0);
  // One file that cannot be copied fails the whole issue, and no folder stays behind under the
  // next number.
  issue.screenshot = folder.Path() / "missing.png";
  EXPECT_EQ(CodeOf(tracker.SendIssue(issue)), ErrorCode::InternalError);
  EXPECT_EQ(FileText("a/issues/1773230400000/issue.txt"), "Bug: Stuck\n\nAt the snap\n");
  EXPECT_EQ(FileText("a/issues/1773230400000/log.log"), "lines");
  EXPECT_EQ(FileText("a/issues/1773230400001/issue.txt"), "missing");
}

}  // namespace
}  // namespace services
