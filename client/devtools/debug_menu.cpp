/*
 * Fills the pages of the debug menu with widgets and carries out what they ask for. Opening takes
 * a copy of the match rules first, because the rule widgets read their starting state from it;
 * later changes to a rule go through one editing step that alters the copy and writes it back to
 * the shared attributes. Other widgets skip the copy and act on the debug configuration, the
 * sound, the touch marks or the frame rate display. The two notification pages collect their input
 * in drafts shared by their callbacks. A small second component hides objects where the debug menu
 * is not allowed.
 */
#include "client/devtools/debug_menu.h"

#include "client/app/core/app_core.h"
#include "client/app/services/rating.h"
#include "client/devtools/crash_test.h"
#include "client/devtools/debug_config.h"
#include "client/devtools/touch_marks.h"
#include "client/match/history/match_history.h"
#include "client/match/hud/status_bar.h"
#include "client/screens/news/device_notices.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/dialog.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/sound/sound_manager.h"
#include "game/match/kalvon_game_builders.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/clock.h"
#include "platform/services/device.h"
#include "platform/services/services.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/custom_game_data.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// A widget names its page by one of these texts, and nothing else here ties the two together.
// Widgets that belong on one page must therefore use the same constant.
constexpr std::string_view kDefaultTab = "General", kAudioTab = "Audio", kQBTab = "QB", kCallPlayTab = "Call Play",
                           kRandomnessTab = "Randomness", kNotificationTab = "Notification",
                           kCustomNotificationTab = "Custom Notification";

// The ids, not the names, are listed, since the chosen text goes unchanged into the debug
// configuration. The order is that of the game data, and without an offline setup the list is
// empty.
std::vector<std::string> OfflineMatchTypes() {
  std::vector<std::string> ids;
  for (const SDK::MatchSetup& setup : SDK::Core::Instance()->GameData()->matches.GetAllTypes()) {
    if (setup.mode == SDK::MatchMode::Offline) ids.push_back(setup.id);
  }
  return ids;
}

// The default option is put in before the teams of the game data, so the list has an entry even
// when there are no teams, and index 0 stands for no particular team.
std::vector<std::string> GetFavoriteTeamOptions() {
  std::vector<std::string> ids{std::string(ZarnDebugConfig::kDefaultAwayTeamOption)};
  for (const auto& team : KalvonGameBuilders::Of(*SDK::Core::Instance()).CustomGameData().favoriteTeam.Teams()) {
    ids.push_back(team.id);
  }
  return ids;
}

// A choice among texts that is kept in the debug configuration.
void AddSetting(DebugWidgets& widgets, std::string_view label, std::string ZarnDebugConfig::*setting,
                const std::vector<std::string>& ids) {
  // The debug configuration must exist by now, as it is read without a check. The callback keeps
  // its own copy of the ids, because the caller's list is gone by the time somebody chooses, and
  // it asks for the configuration anew instead of holding on to the pointer of today.
  widgets.CreateDropDownButton(label, kDefaultTab, IndexAmong(ids, ZarnConfig::Config()->*setting), ids,
                               [=](int index) { ZarnConfig::Config()->*setting = ids[std::size_t(index)]; });
}

}  // namespace

DEFINE_FIELDS(DebugMenuUI, Component, m_closeButton, m_widgets, &DebugMenuUI::Close, &DebugMenuUI::ResetUser);

void DebugMenuUI::OnStart() {
  OnTap(m_closeButton, *this, [this] { Close(); });
  // This must come before the Add calls: each rule widget takes its first state from the copy, and
  // would otherwise show the defaults instead of the rules in force.
  m_debugAttributes = UnityDebugConfig::attributes;
  AddActions();
  AddPresentation();
  AddPlayRules();
  AddMatchRules();
  AddTestNotification();
  AddCustomNotification();
  m_widgets->SelectTab(kDefaultTab);
}

// ---- Widgets of the match's rules

void DebugMenuUI::Edit(const std::function<void(Rules&)>& change) {
  // The change is applied at once and the whole structure is then assigned, so the copy and the
  // shared attributes agree after each edit. A value that other code writes to the attributes
  // while the menu exists is not seen here, and the next edit puts the menu's own value back. A
  // new rule widget should go through this method too, or the copy falls behind.
  change(m_debugAttributes.fields);
  UnityDebugConfig::attributes = m_debugAttributes;
}

// The pointer to member lets one method serve the plain yes/no rules. The widget's callback stores
// that pointer by value; the inner one may refer to locals, as Edit has finished with it before it
// returns.
void DebugMenuUI::AddSwitch(Words label, Words tab, bool Rules::*rule) {
  m_widgets->CreateToggleButton(label, tab, m_debugAttributes.fields.*rule,
                                [this, rule](bool on) { Edit([&](Rules& rules) { rules.*rule = on; }); });
}

// It moves by halves, and the rule takes the whole part.
void DebugMenuUI::AddSlider(Words label, Words tab, FP Rules::*rule, float minValue, float maxValue) {
  // The cast cuts towards zero: 3.5 gives 3, and -3.5 gives -3. The rule is a fixed-point number,
  // so it is turned into a float for the slider, and only a whole number goes back, which keeps
  // fractions of a float out of the simulation.
  m_widgets->CreateSliderButton(
      label, tab, simulation::ToFloat(m_debugAttributes.fields.*rule), minValue, maxValue, 0.5f,
      [this, rule](float level) { Edit([&](Rules& rules) { rules.*rule = static_cast<int>(level); }); });
}

// Splits the pairs into two lists with a common index: the names are shown, the values are
// written. For a braced list the compiler takes T from the rule alone, so a plain 7 becomes
// whatever type the rule has.
template <class T>
void DebugMenuUI::AddChoice(Words label, T Rules::*rule, std::vector<std::pair<std::string, T>> choices) {
  std::vector<std::string> names;
  std::vector<T> values;
  for (const auto& [name, value] : choices) {
    names.push_back(name);
    values.push_back(value);
  }
  // The current rule is looked up among the values, so a choice has to equal it exactly to be
  // found. The callback owns a copy of the values; for the team sizes 7, 8, 9 and 10, index 2
  // writes 9.
  m_widgets->CreateDropDownButton(
      label, kDefaultTab, IndexAmong(values, m_debugAttributes.fields.*rule), names,
      [this, rule, values](int index) { Edit([&](Rules& rules) { rules.*rule = values[std::size_t(index)]; }); });
}

// ---- The entries, in the order in which they stand on their pages

void DebugMenuUI::AddActions() {
  m_widgets->CreateButton("Pre Rate App", kDefaultTab, [] { UnityCore::Instance()->PreRateApp(); });
  m_widgets->CreateButton("Rate App", kDefaultTab, [] { RateApplication::RateNow(); });
  m_widgets->CreateButton(fmt::format("{} - Test Fatal Crash", FirebaseDebug::kReporterName), kDefaultTab,
                          &FirebaseDebug::CrashAppFatalError);
  // The exception is wrapped without being thrown, so it reaches the log while the game goes on.
  // The button before this one is the one for a fatal end.
  m_widgets->CreateButton(fmt::format("{} - Test Non Fatal", FirebaseDebug::kReporterName), kDefaultTab, [] {
    Logger::LogException(std::make_exception_ptr(std::runtime_error("Failed to think a proper exception test message")),
                         "This is a test exception");
    TellPlayer("The test exception is in the log.");
  });
  // These two are texts of the debug configuration and not rules of the match, so they bypass Edit
  // and take effect wherever that configuration is read.
  AddSetting(*m_widgets, "Training Match Type", &ZarnDebugConfig::localTrainingMatchTypeId, OfflineMatchTypes());
  AddSetting(*m_widgets, "Away Team", &ZarnDebugConfig::opponentFavoriteTeam, GetFavoriteTeamOptions());
}

void DebugMenuUI::AddPresentation() {
  const Ref<WWiseManager> sound = WWiseManager::Instance();
  // The list serves both as the labels and as the lookup for the chosen index, so the callback
  // copies it along with the sound manager's reference.
  const std::vector<std::string> songs = WWiseManager::MusicName();
  m_widgets->CreateToggleButton("Show Crowd Number", kAudioTab, sound->showDebugCrowd,
                                [sound](bool on) { sound->showDebugCrowd = on; });
  m_widgets->CreateDropDownButton("Main Menu Music", kAudioTab, IndexAmong(songs, sound->CurrentMusic()), songs,
                                  [sound, songs](int index) { sound->PlayMusic(songs[std::size_t(index)], "Menu"); });
  // The modifier counts from 1 and the list from 0. A modifier of 3 therefore selects index 2, and
  // choosing index 5, the text 6, sets the modifier to 6. A longer list needs no other change
  // here.
  m_widgets->CreateDropDownButton("Crowd Multiplier", kAudioTab, sound->CrowdModifier() - 1,
                                  {"1", "2", "3", "4", "5", "6"},
                                  [sound](int index) { sound->SetCrowdModifier(index + 1); });

  // The value type has to be exactly that of the stadium rule, since a named vector takes part in
  // deducing T, unlike a braced list.
  std::vector<std::pair<std::string, FP>> stadiums;
  for (const auto& stadium : UnityCore::Instance()->MatchScenes().GetStadiums()) {
    // The size is read before the entry is added, so the first stadium gets 0, the second 1 and so
    // on. The rule thus holds a position in the order of GetStadiums, and changes its meaning if
    // that order changes.
    stadiums.emplace_back(stadium.first, static_cast<int>(stadiums.size()));
  }
  const Ref<TouchFeedbackManager> touches = TouchFeedbackManager::Instance();
  AddSwitch("Stamina Drain", kDefaultTab, &Rules::staminaDrain);
  AddSwitch("Show Archetype Labels", kDefaultTab, &Rules::showArchetypeLabels);
  // The flag is a static one of the status bar and no rule of the match, so it is set directly and
  // needs no Edit.
  m_widgets->CreateToggleButton("Show FPS", kDefaultTab, ZarnMatchStatusUI::showFPS,
                                [](bool on) { ZarnMatchStatusUI::showFPS = on; });
  AddSwitch("Use custom stadium", kDefaultTab, &Rules::useCustomStadiumForTraining);
  AddChoice("Training Custom Stadium to play", &Rules::stadiumForTraining, stadiums);
  AddChoice("Max Units Per Team", &Rules::maxUnitsPerTeam, {{"7", 7}, {"8", 8}, {"9", 9}, {"10", 10}});
  AddSwitch("Hide OnField Labels", kDefaultTab, &Rules::hideOnFieldLabels);
  AddSwitch("Show AFUs", kDefaultTab, &Rules::showAfus);
  AddSwitch("Show Enemy Underlays", kDefaultTab, &Rules::showEnemyTeamUnderlays);
  // With the whole part taken, the positions -0.5, 0 and 0.5 all mean no offset, while 4 and -4
  // are reached only at the very ends.
  AddSlider("Player Drop Offset", kDefaultTab, &Rules::dropOffset, -4, 4);
  AddSwitch("Hide OnField Gameplay Effects", kDefaultTab, &Rules::hideOnFieldGameplayEffects);
  // Sums, as the usual size is one: a decimal would not be equal to it.
  AddChoice("Players Size", &Rules::unitSize,
            {{"100%", 1},
             {"115%", 1 + FP_0_05 + FP_0_10},
             {"125%", 1 + FP_0_25},
             {"130%", 1 + FP_0_05 + FP_0_25},
             {"135%", 1 + FP_0_10 + FP_0_25},
             {"140%", 1 + FP_0_05 + FP_0_10 + FP_0_25}});
  m_widgets->CreateToggleButton("Show Touches ", kDefaultTab, touches->Active(),
                                [touches](bool on) { touches->SetMarksActive(on); });
}

void DebugMenuUI::AddPlayRules() {
  // The first two are made from their numbers, 0 for offense and 1 for defense, while the third
  // has a name of its own.
  AddChoice("Start As", &Rules::possessionStart,
            {{"Offense", PossessionStart{0}}, {"Defense", PossessionStart{1}}, {"Random", PossessionStart::Random}});
  AddSwitch("Allow QB Passes", kQBTab, &Rules::allowQBPasses);
  AddSwitch("QB Checks for Deepest WR", kQBTab, &Rules::qbCheckForDeepestWR);
  AddSwitch("Allow QB Throw Ball Away", kQBTab, &Rules::allowQBThrowBallAway);
  AddSwitch("Allow QB Collapsed Pocket Check", kQBTab, &Rules::allowQBCheckForCollapsedPocket);
  AddSwitch("Enable Debug Logging", kQBTab, &Rules::enableLogging);
  AddSwitch("Allow Queue Cards", kDefaultTab, &Rules::allowQueueCards);
  AddSwitch("Pause the mana bar during the decision", kCallPlayTab, &Rules::pauseManaBar);
  AddSwitch("Pause the clock during the decision", kCallPlayTab, &Rules::pauseClock);
  AddSwitch("Trigger on 4th Down Only", kCallPlayTab, &Rules::playCallOnLastDownOnly);
  AddSwitch("Lock placing cards during the decision", kCallPlayTab, &Rules::lockPlacingCards);
  AddSwitch("Hide decision UI after selection is done", kCallPlayTab, &Rules::hideDecisionUI);
  // Half positions count as the second below them, so 4.5 still gives 4, and 5 needs the slider at
  // its end.
  AddSlider("Decision duration in seconds", kCallPlayTab, &Rules::playCallDuration, 2, 5);
  AddSwitch("Activate in Block", kRandomnessTab, &Rules::useRandomnessBlock);
  AddSwitch("Activate in Tackle", kRandomnessTab, &Rules::useRandomnessTackle);
  AddSwitch("Activate in Pass", kRandomnessTab, &Rules::useRandomnessPass);
  AddSwitch("Force Pass Interception", kRandomnessTab, &Rules::forcePassInterception);
  AddSwitch("Show Dice Rolls", kRandomnessTab, &Rules::showDiceRolls);
  AddSwitch("Tackles Always Succeed", kRandomnessTab, &Rules::tacklesAlwaysSucceed);
}

void DebugMenuUI::AddMatchRules() {
  // The rule is in seconds: 3 min is 3 times 60, or 180. A new entry must be converted in the same
  // way.
  AddChoice("Match Duration", &Rules::matchTimeOverride,
            {{"3 min", 180}, {"4 min", 240}, {"5 min", 300}, {"30 secs", 30}});
  AddChoice("Presnap duration", &Rules::presnapDuration, {{"2 secs", 2}, {"3 secs", 3}, {"4 secs", 4}, {"5 secs", 5}});
  AddChoice("1st Down PreSnap EXTRA Time ", &Rules::preSnapTimeTurnOver,
            {{"0 secs", 0}, {"1 sec", 1}, {"2 secs", 2}, {"3 secs", 3}});
  // The middle factor is again a sum of fixed-point constants, so no float has to be converted and
  // the lookup can compare for equality.
  AddChoice("Last Minute Energy", &Rules::manaSpeedUpFactor, {{"x1", 1}, {"x1.5", 1 + FP_0_50}, {"x2", 2}});
  AddSwitch("Half Time", kDefaultTab, &Rules::activateHalfTime);
  AddSwitch("Stop Time Until Snap", kDefaultTab, &Rules::stopTimerOnDeadBall);
  // One switch drives two rules, which AddSwitch cannot do. Passing is disabled exactly when
  // handoffs are enabled, and the starting state is read from the handoff rule alone.
  m_widgets->CreateToggleButton(
      "Force Running Plays", kDefaultTab, m_debugAttributes.fields.enableHandoff,
      [this](bool on) { Edit([on](Rules& rules) { rules.disablePass = rules.enableHandoff = on; }); });
  AddSwitch("Display PlayType on Field", kDefaultTab, &Rules::displayPlaytypeOnField);
  AddSwitch("Spawn Free QB & OL", kDefaultTab, &Rules::spawnFreeQB);
  AddSwitch("Spawn Free LB", kDefaultTab, &Rules::spawnFreeLB);
  AddSwitch("Spawn Free S", kDefaultTab, &Rules::spawnFreeS);
  // Here the index itself is the rule, without a list of values between them: 0 is the normal
  // match and 1 the fixed card level. Reordering the texts would change what a stored index means.
  m_widgets->CreateDropDownButton("Match type", kDefaultTab, m_debugAttributes.fields.debugMatchIndex,
                                  {"Normal", "Fixed card level"}, [this](int index) {
                                    Edit([index](Rules& rules) { rules.debugMatchIndex = index; });
                                    Logger::Log("{}", index == 0 ? "localTraining" : "Fixed card level");
                                  });
  m_widgets->CreateBotsDropDown(kDefaultTab);
  m_widgets->CreateTextBoxOption("Load Replay", kDefaultTab, "Load", [](const std::string& matchId) {
    // Spaces around a pasted id are cut off. Without a match history on hand the button does
    // nothing.
    if (MatchesUI* history = MatchesUI::Instance()) history->Replay(std::string(base::Trim(matchId)));
  });
}

void DebugMenuUI::AddTestNotification() {
  struct Draft {
    services::DeviceNotification notification;
    double seconds = 0;
  };
  // The callbacks run long after this method has returned, so they share ownership of the draft.
  // It lives as long as one of them does, and keeps its values between two taps of the button.
  const auto draft = std::make_shared<Draft>();
  // Has to agree with the starting state of the Auto Cancel switch below, which is given as a
  // plain false and not read from the draft.
  draft->notification.autoCancel = false;
  // This helper refers to locals and is used only within this method. The callback it hands to the
  // widget holds the draft and the field by value, and so may outlive it.
  const auto input = [&](Words label, Words placeholder, std::string services::DeviceNotification::*field) {
    m_widgets->CreateTextInput(kNotificationTab, label, placeholder,
                               [draft, field](const std::string& text) { draft->notification.*field = text; });
  };
  using services::DeviceNotification;
  input("Notification Title", "Zarn Vorda Reminder", &DeviceNotification::title);
  input("Notification Message", "Play Zarn Vorda", &DeviceNotification::text);
  m_widgets->CreateToggleButton("Auto Cancel", kNotificationTab, false,
                                [draft](bool on) { draft->notification.autoCancel = on; });
  m_widgets->CreateTextInput(kNotificationTab, "Notification Color Hex", "FFFFFF", [draft](const std::string& text) {
    draft->notification.colour = ZarnNotificationsHandler::NoticeColourOf(text);
  });
  input("Notification Icon Small", "ic_stat_noticon", &DeviceNotification::smallIcon);
  input("Notification Icon Big", "ic_stat_noticon", &DeviceNotification::largeIcon);
  m_widgets->CreateTextInput(kNotificationTab, "Launch notification in: (seconds)", "5",
                             [draft](const std::string& text) {
                               // Text that is no number leaves the former delay as it was. A
                               // negative delay becomes 0, and the upper limit keeps the
                               // milliseconds, at most 1e12, well within 64 bits.
                               if (double seconds = 0; engine::FromText(text, seconds)) {
                                 draft->seconds = std::clamp(seconds, 0.0, 1e9);
                               }
                             });
  m_widgets->CreateButton("Schedule Notification", kNotificationTab, [draft] {
    // The time is worked out at the tap and not while typing, so 2.5 means 2500 ms from this
    // moment, and a second tap counts from its own time.
    draft->notification.fireTime = base::UtcNow() + std::llround(draft->seconds * 1000);
    UnityCore::Services().DeviceNotifications().Send(draft->notification, "game_channel0");
    TellPlayer(fmt::format("The notification comes in {} s.", draft->seconds));
  });
}

void DebugMenuUI::AddCustomNotification() {
  struct Draft {
    int type = 0;
    std::int64_t milliseconds = 0;
  };
  const auto draft = std::make_shared<Draft>();
  m_widgets->CreateDropDownButton("Notification Type", kCustomNotificationTab, 0, {"Time Login", "Event about to end"},
                                  [draft](int index) { draft->type = index; });
  m_widgets->CreateTextInput(kCustomNotificationTab, "Add notification in: (seconds)", "0",
                             [draft](const std::string& text) {
                               if (double seconds = 0; engine::FromText(text, seconds)) {
                                 // Seconds are rounded to whole milliseconds, so 1.5 becomes 1500.
                                 // Unreadable text keeps the former value, and the starting 0
                                 // means that there is no override.
                                 draft->milliseconds = std::llround(seconds * 1000);
                               }
                             });
  m_widgets->CreateButton("Override Schedule Notification", kCustomNotificationTab, [this, draft] {
    // A delay of 0 is the way to switch the override off: the rule is active only for other
    // values, and the message below makes the same distinction.
    Edit([&](Rules& rules) { rules.debugNotificationActive = draft->milliseconds != 0; });
    ZarnNotificationsHandler::NotificationTest(draft->type, draft->milliseconds);
    TellPlayer(draft->milliseconds == 0
                   ? "Notifications come at their own time again."
                   : fmt::format("Notifications of this type now come after {} s.", draft->milliseconds / 1000));
  });
}

// ---- A new beginning

void DebugMenuUI::ResetUser() {
  // Nothing is reset before the player confirms, and the cancel button has no action. The tap
  // handler cannot wait for the server, so the task is detached and reports its own outcome.
  ZarnDialogUI::Instance()->Show("Reset User", "Are you sure you want to reset your user?", "Continue", "Cancel",
                                 [menu = Ref(this)] { base::Detach(menu->ResetUserAsync()); }, {});
}

// After the wait no field of the menu is used, only the dialog, whose existence is checked first.
// Success merely asks for a restart; this method does not reload anything itself.
Task<> DebugMenuUI::ResetUserAsync() {
  const SDK::CloudScriptResult result = co_await SDK::User::GetInstance()->ResetUserData();
  if (!ZarnDialogUI::HasInstance()) co_return;  // the menu has been left meanwhile
  if (result.Succeeded()) {
    ZarnDialogUI::Instance()->Show("Restart the Application",
                                   "Please restart the application in order to the changes take effect", "Ok");
  } else {
    TellDefaultError();
  }
}

DEFINE_FIELDS(DebugOptionsUI, Component, m_hideObjects);

void DebugOptionsUI::OnEnable() {
  // Missing settings count as a refusal, and must be tested before the flag is read. This only
  // hides: objects hidden before the settings came are not shown again from here.
  if (!ZarnConfig::Config() || !ZarnConfig::Config()->showDebugMenu) SetShown(m_hideObjects, false);
}

}  // namespace Kalvon::ZarnVorda
