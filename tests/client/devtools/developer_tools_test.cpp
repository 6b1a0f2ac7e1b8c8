/*
 * Drives the developer tools in a running client and checks both sides: a player gets none of
 * them, and a developer's choices take effect. Each client is a StartedClient or one of its
 * children Developer and ToolStart, moved by scripts, taps or direct calls on widgets. Choices
 * made in the menu land in UnityDebugConfig::attributes, and the next match takes its rules from
 * there. These attributes and those of GlobalDebugSettings are static, so a test that changes them
 * has to put them back.
 */
#include "client/devtools/developer_tools.h"

#include <gmock/gmock.h>

#include <set>

#include "client/devtools/animation_viewer.h"
#include "client/devtools/debug_config.h"
#include "client/devtools/option_widgets.h"
#include "client/devtools/touch_marks.h"
#include "client/started_client.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/services/device.h"
#include "platform/services/records.h"
#include "sdk/liveops/device/platform_notifications_manager.h"
#include "sdk/liveops/progression/timed_login_bonus.h"
#include "sdk/match/matchmaking_service.h"
#include "sdk/user/user.h"
#include "sim/schema/unit_events.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::HasSubstr;
using testing::Not;

// Whatever a page of the menus holds, also beyond its lower edge.
template <class T>
T& WidgetOf(std::string_view name) {
  // Both lookups are dereferenced at once, so the tools must be loaded and the name must exist
  // with a T below it.
  return *DeveloperTools::Instance()->GetObject().FindBelow(name)->GetBelow<T>(true);
}

// The option is found by its text, so the order of the list does not matter. ASSERT_GE needs a
// function returning void and leaves only this one: after a failure the calling test goes on with
// the old choice.
void ChooseOption(std::string_view name, std::string_view option) {
  auto& dropdown = WidgetOf<engine::Dropdown>(name);
  ASSERT_GE(IndexAmong(dropdown.options, option), 0) << option;
  dropdown.SetIndex(IndexAmong(dropdown.options, option));
}

struct Developer : StartedClient {
  explicit Developer(std::string_view window, bool pictures = false)
      : StartedClient({.tag = "dev", .pictures = pictures}) {
    DeveloperTools::Instance()->Open(window);
    Wait(0.1);
  }
  // The attributes outlive the client. Without this, a choice made here would rule the matches of
  // later tests in the same process.
  ~Developer() { UnityDebugConfig::attributes = UnityDebugConfig::Shipped(); }
};

TEST(DeveloperTools, AreNotLoadedForAPlayer) {
  StartedClient game;
  Object& tools = DeveloperTools::Instance()->GetObject();
  for (const char* name : {"DebugMenu", "LogViewer", "ProfileId", "FirstRun"}) {
    EXPECT_FALSE(tools.FindBelow(name)) << name;
  }
  const ZarnDebugConfig& config = *ZarnConfig::Config();
  EXPECT_FALSE(config.showDebugMenu || config.canSkipTutorial || config.canForceWinMatch ||
               config.enableDebugProfileInfo);
}

TEST(DeveloperTools, MarkAFirstRunWithoutGivingItsSecretAway) {
  StartedClient game({.start = false});
  game.ChangeSettings(
      base::Value::Map({{"debugOptions", R"({"showFTUEWatermark": true, "enableLogsReporter": true})"}}));
  game.Begin();
  // The mark shows the first eight characters of the device id. Waiting for them gives the next
  // check its meaning: the whole id is looked for while the mark is known to be up.
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(engine::Device::Id().substr(0, 8)); }));
  EXPECT_FALSE(game.Shows(engine::Device::Id()));
  game.AwaitMenu();
  game.Wait(0.1);
  EXPECT_FALSE(engine::FindByName("FirstRun")) << "this player is past the tutorial";
  EXPECT_TRUE(game.Sees("Lines"));
}

TEST(DeveloperTools, TellWhoPlaysWithoutGivingHisSecretAway) {
  StartedClient game({.tag = "dev"});
  game.Play(
      "tap MenuButton\ntap m_settingsButton\nuntil \"Music\"\nwait 0.5\ndrag 270,700 270,200\nwait 1\ntap "
      "m_debugInfoBtn\nuntil ProfileInfo");
  const std::string& info = engine::FindByName("ProfileInfo")->GetBelow<Text>()->text;
  // Finding the user id shows that the page has been filled; only then does the absence of the
  // device id say anything.
  EXPECT_THAT(info, HasSubstr(game.GetCore().User()->UserID()));
  EXPECT_THAT(info, Not(HasSubstr(engine::Device::Id())));
}

TEST(DebugMenu, ShowsTheRulesAndGivesThemToTheNextMatch) {
  Developer game("DebugMenu");
  const std::pair<const char*, const char*> shown[] = {{"Players_Size", "115%"},
                                                       {"Match_Duration", "4 min"},
                                                       {"Last_Minute_Energy", "x2"},
                                                       {"Start_As", "Random"},
                                                       {"Max_Units_Per_Team", "10"},
                                                       {"Crowd_Multiplier", "1"},
                                                       {"Training_Custom_Stadium_to_play", "FTUE"}};
  for (auto [name, option] : shown) EXPECT_EQ(WidgetOf<engine::Dropdown>(name).Selected(), option) << name;

  game.Tap("Stamina_Drain/Switch");
  ChooseOption("Match_Duration", "30 secs");
  ChooseOption("Training_Match_Type", "fixedCardLevelLocalTest");
  WidgetOf<engine::Toggle>("Force_Running_Plays").SetOn(false);
  WidgetOf<engine::Slider>("Player_Drop_Offset").SetValue(13);  // 2.5
  game.Play("tap BackButton\ntap PlayLocalButton\nuntil m_nextCardUI 30");

  // Read from the frame of the running match and not from the menu, so the whole way of a rule is
  // covered. The level 2.5 arrives as a whole 2, and the one toggle Force_Running_Plays answers
  // for both enableHandoff and disablePass.
  const DebugConfigFields& rules = KalvonGameMatch::Current()->CurrentFrame()->GetDebugConfig()->fields;
  EXPECT_FALSE(rules.staminaDrain || rules.enableHandoff || rules.disablePass);
  EXPECT_EQ(rules.dropOffset, FP(2));
  EXPECT_LE(KalvonGameMatch::Current()->TimeLeft(), 30);
  EXPECT_EQ(KalvonGameMatch::Current()->Setup()->id, "fixedCardLevelLocalTest");
}

// Each noted state of the rules is encoded into a set. Two widgets that wrote the same field, or
// one that wrote none, would leave the set too small. A request to the server is a failure by
// itself.
TEST(DebugMenu, GivesEachRuleAWidgetOfItsOwnAndAsksNothingOfTheServer) {
  Developer game("DebugMenu");
  game.intercept = [](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    ADD_FAILURE() << request.operation;
    return std::nullopt;
  };
  // With both rules alike, flipping this toggle twice leads back to the record noted next. From
  // unequal rules it would not, and the toggles after it would be measured against another start.
  WidgetOf<engine::Toggle>("Force_Running_Plays").SetOn(false);  // its two rules begin unequal
  std::set<Bytes> records{EncodeRecord(UnityDebugConfig::attributes)};
  const auto note = [&] { records.insert(EncodeRecord(UnityDebugConfig::attributes)); };
  const Object& pages = *DeveloperTools::Instance()->GetObject().FindBelow("m_contentParent");
  // Flipped, noted and flipped back, so each record differs from the start by one widget alone.
  // The set ends with the start record and 31 distinct ones.
  for (engine::Toggle* toggle : pages.GetAllBelow<engine::Toggle>(true)) {
    toggle->SetOn(!toggle->On());
    note();
    toggle->SetOn(!toggle->On());
  }
  EXPECT_EQ(records.size(), 1u + 31);
  for (const char* name : {"Max_Units_Per_Team", "Players_Size", "Start_As", "Match_Duration", "Presnap_duration",
                           "1st_Down_PreSnap_EXTRA_Time", "Last_Minute_Energy", "Match_type"}) {
    const std::size_t before = records.size();
    auto& choice = WidgetOf<engine::Dropdown>(name);
    // Index 0 becomes 1 and any other becomes 0, so the choice surely changes. It is not set back:
    // the changes pile up, and each has to give a record not seen before.
    choice.SetIndex(choice.Index() == 0);
    note();
    EXPECT_GT(records.size(), before) << name;
  }
  // Requests made while the client is torn down must not count as failures.
  game.intercept = nullptr;
}

TEST(DebugMenu, SetsTheBotsLoadsAReplayAndBringsAReminderForward) {
  Developer game("DebugMenu");
  SDK::Core& core = game.GetCore();
  ChooseOption("Bots_matchmaking_settings", "ForceNoBots");
  EXPECT_EQ(core.MatchmakingService()->GetDebugBotSetting(), SDK::DebugBotSetting::ForceNoBots);

  const auto claim = game.User().TimedLoginBonus().TryClaimCurrent();
  game.Wait(1);
  WidgetOf<engine::TextInput>("Add_notification_in:_(seconds)").SetText("12");
  WidgetOf<Button>("Override_Schedule_Notification").Press();
  EXPECT_TRUE(std::ranges::any_of(core.PlatformNotifications()->PendingNotifications(), [](const auto& pending) {
    // The clock counts milliseconds, so 12 seconds are 12'000. The comparison is exact: a Wait
    // between the press and this check would break it.
    return pending->notification.deliveryTime == base::UtcNow() + 12'000;
  }));

  game.Play("do playmatch localTraining\nuntil MatchMenuButton 30\nwait 3");
  // Taken while the match still runs, since the replay is asked for by this id after the match has
  // ended.
  const std::string id = core.MatchController()->MatchID();
  game.Play("do forcewin\nuntil m_exitButton\nwait 1\ntap \"OK\"\nmenu");
  DeveloperTools::Instance()->Open("DebugMenu");
  WidgetOf<engine::TextInput>("Load_Replay").SetText(id);
  WidgetOf<Button>("Load_Replay").Press();
  game.Play("until m_increaseReplaySpeedButton 30\ngone ResetUser 0");
}

TEST(OptionsMenu, TakesTheForcedEndOutOfTheNextMatch) {
  Developer game("Options");
  // Developer restores only UnityDebugConfig, so this setting needs its own way back. Declared
  // after the client, it runs before the client is torn down.
  base::OnExit restore([] { GlobalDebugSettings::attributes.enableForceWinLose = true; });
  game.Play(R"(tap Show_Force_win_or_lose/Switch
               key Escape
               gone Show_Force_win_or_lose
               do playmatch localTraining
               until MatchMenuButton 30
               do forcewin
               wait 3)");
  EXPECT_EQ(game.GetCore().MatchController()->State(), SDK::MatchController::EState::Playing);
}

TEST(DebugMenu, TellsWhetherTheUserWasReset) {
  Developer game("DebugMenu");
  game.intercept = [](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    if (base::TextOf(request.arguments["name"]) != "DeleteCurrentPlayer") return std::nullopt;
    // The call itself comes back as a value; the refusal is the code 500 inside its text, and the
    // client has to read that far to ask for another try.
    return services::ToValue(services::Execution{R"({"code": 500, "message": "no"})", {}});
  };
  game.Play(R"(tap ResetUser
               tap "Continue"
               until "Please try again."
               tap m_closeResponsePopupButton)");
  game.TakeErrors();
  game.intercept = nullptr;
  game.Play(R"(tap ResetUser
               tap "Continue"
               until "Restart the Application")");
}

TEST(DiceRolls, FloatOverAMatchFromThePickerForAWhile) {
  Developer game("MatchPicker");
  UnityDebugConfig::attributes.fields.showDiceRolls = true;
  game.Play(R"(tap "localTraining"
               until m_nextCardUI 30)");
  EventShowDiceRoll event{};
  // The text drops the fraction: 37.5 shows as 37, where rounding up would give 38.
  event.roll = 37 + FP_0_50;
  EventShowDiceRoll::OnRaised.Raise(event);
  game.Wait(1.5);
  const Object* roll = engine::FindByName("DiceRoll");
  ASSERT_TRUE(roll);
  EXPECT_EQ(roll->Get<engine::WorldText>()->text, "37");
  game.Wait(2.1);
  EXPECT_FALSE(engine::FindByName("DiceRoll"));
}

TEST(DebugWidgets, CountTheirLevels) {
  // From -4 to 4 there are 16 steps of 0.5, which with the first level makes 17. Steps of 0.3 do
  // not meet 1, so the last level lies beyond it, as 1.2 follows 0.9. A step of 0 gives one level,
  // not an endless row.
  EXPECT_EQ(DebugWidgets::LevelsOf(-4, 4, 0.5f).size(), 17u);
  EXPECT_GT(DebugWidgets::LevelsOf(0, 1, 0.3f).back(), 1);
  EXPECT_EQ(DebugWidgets::LevelsOf(0, 1, 0).size(), 1u);
}

TEST(TouchMarks, FollowFingersAndGoWithThem) {
  Developer game("DebugMenu");
  const auto marks = [] { return engine::FindAll<TouchFeedback>().size(); };
  // Runs all the touches and then a single step, so that two fingers go down in the same frame.
  const auto act = [&](auto... touches) { (touches(), ...), game.Step(); };
  WidgetOf<engine::Toggle>("Show_Touches").SetOn(true);
  act([&] { game.Press({20, 940}, 0); }, [&] { game.Press({300, 940}, 1); });
  EXPECT_EQ(marks(), 2u);
  // Only finger 1 moves, so one trail is expected beside two marks.
  act([&] { game.Move({340, 940}, 1); });
  EXPECT_EQ(engine::FindAll<TouchTrail>().size(), 1u);

  act([&] { game.Release(1); });
  game.Wait(1);
  EXPECT_EQ(marks(), 1u);
  act([&] { game.Cancel(0); });
  game.Wait(1);
  EXPECT_EQ(marks() + engine::FindAll<TouchTrail>().size(), 0u);
}

TEST(IssueForm, KeepsAReportUntilItIsWrittenWithLogAndPicture) {
  Developer game("IssueForm", true);
  const std::filesystem::path issues = engine::Device::PersistentFolder() / "issues";
  game.Play(R"(tap sendButton
               until "Please complete the title."
               tap titleInput
               type Ball stuck
               tap descriptionInput
               type In the stands)");
  // A plain file under this name keeps the folder from being made, so sending fails. The form must
  // still hold the title, and the second try goes out without typing it again.
  base::WriteFile(issues, "a file where the folder would be");
  game.Play(R"(tap sendButton
               until "Could not send the report."
               until "Ball stuck")");
  std::filesystem::remove(issues);
  game.Play("tap sendButton\ngone sendButton");

  const std::filesystem::path report = std::filesystem::directory_iterator(issues)->path();
  const std::string text = base::ReadFile(report / "issue.txt").value(),
                    log = base::ReadFile(report / "log.txt").value();
  EXPECT_THAT(text, testing::StartsWith("Bug: Ball stuck\n\nIn the stands\nMatchID: \nUser: " + game.User().Alias()));
  EXPECT_THAT(log, testing::AllOf(HasSubstr("Begin Log"), HasSubstr("SendIssueForm")));
  EXPECT_THAT(text + log, testing::AllOf(Not(HasSubstr(game.User().DeviceID())), Not(HasSubstr("unchecked"))));
  EXPECT_GT(std::filesystem::file_size(report / "screenshot.png"), 20'000u);
}

struct ToolStart : StartedClient {
  explicit ToolStart(std::string tool) : StartedClient({.start = false}) {
    // Has to be set before Begin, which is why the base is built without starting.
    ClientProgram::Get().toolScene = std::move(tool);
    Begin();
  }
};

TEST(AnimationViewer, PlaysEveryAnimationAndMovesTheModel) {
  ToolStart game("AnimationViewer");
  game.Play("until m_animationList");
  EXPECT_FALSE(SDK::Core::Instance());
  auto& animator = *engine::FindByName("m_characterContainer")->GetBelow<engine::Animator>();
  auto& list = *game.Find("m_animationList").Get<engine::Dropdown>();
  ASSERT_GT(list.options.size(), 50u);
  for (int i = 1; i < std::ssize(list.options); ++i) {
    game.Tap("m_resetButton");
    game.Wait(0.3);
    list.SetIndex(i);
    game.Wait(0.1);
    // Choosing an entry sets the animator's parameter of that name, and the transition that takes
    // it clears it. One that is still set found no transition to take it.
    EXPECT_FALSE(animator.GetBool(list.Selected())) << list.Selected() << " was not taken";
  }

  game.Tap("m_resetButton");
  engine::FindFirst<AnimationViewer>()->AttemptMoveUnit({0, 0, -4});
  game.Wait(1);
  EXPECT_GT(animator.GetFloat("Forward"), 1);
  game.Wait(1.1);
  EXPECT_NEAR(animator.GetObject().Position().z, -4, 0.01);

  // A side step, to either side.
  game.Find("m_dropdownAnimType").Get<engine::Dropdown>()->SetIndex(1);
  // The reset brings the model back, so each side step is measured from 0: direction 1 ends at x
  // -0.5, direction -1 at 0.5. SetWithoutNotify leaves it to the replay button to start the step.
  for (const float direction : {1.0f, -1.0f}) {
    game.Tap("m_resetButton");
    animator.SetFloat("Direction", direction);
    game.Find("m_dropdownAnimData").Get<engine::Dropdown>()->SetWithoutNotify(1);
    game.Play("tap m_replayButton\nwait 1");
    EXPECT_NEAR(animator.GetObject().Position().x, -0.5 * direction, 0.01);
  }
}

TEST(Slides, LeadIntoTheGame) {
  ToolStart game("Slides");
  // Back comes before Play, and the slides must lead on all the same.
  game.Play(R"(tap Back
               tap Play
               until Slide2
               tap Next
               tap Next
               menu
               until DeckPage)");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
