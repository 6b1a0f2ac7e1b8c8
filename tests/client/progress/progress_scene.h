/*
 * Holds back the start of a StartedClient so that a test can first rewrite the JSON its server,
 * profile and game data come from. The setters all end in EditData: goals and unlock levels go
 * through SetInRows, the login day through SetProfile. They belong before Start, after which a
 * test plays its script and looks at `requests`.
 */
#pragma once
// A game whose data a test changes before it starts, and whose requests it can count or refuse.

#include <gmock/gmock.h>

#include "client/screens/chests/chest_rewards_screen.h"
#include "client/started_client.h"
#include "platform/base/json_tools.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"

class ProgressScene : public StartedClient {
 public:
  explicit ProgressScene(bool popups = false, std::string layout = {})
      : StartedClient({.start = false, .layout = std::move(layout)}) {
    if (popups) Play("popups on");
    // No test meets a home banner, whatever the live data holds.
    EditData("backend/live.json", [](base::Value& live) { live.Set("homeBanners", base::Value::List()); });
  }

  void SetProfile(const std::string& key, base::Value value) {
    EditData("profiles/established_player.json", [&](base::Value& profile) { profile.Set(key, value); });
  }
  // In the table of a file of the game data: each row whose `key` is `id`.
  void SetInRows(const std::string& file, const char* table, const char* key, const base::Value& id, const char* field,
                 const base::Value& value) {
    EditData("gamedata/" + file, [&](base::Value& data) {
      for (base::Value row : data[table].Items()) {
        // Comparing the written JSON lets `id` be a number or a text, but 7 does not match "7". If
        // no row matches, nothing is changed and nothing is reported.
        if (base::WriteJson(row[key]) == base::WriteJson(id)) row.Set(field, value);
      }
    });
  }
  void SetGoal(const char* table, const char* id, int goal) {
    SetInRows("challenges.json", table, "id", id, "value", goal);
  }
  void SetUnlockLevel(const char* feature, int level) {
    SetInRows("progression.json", "unlockThresholds", "feature", feature, "levelUnlock", level);
  }
  void SetLoginDay(int day, std::int64_t lastClaim = 0) {
    const auto current = base::Value::Map({{"id", "week"}, {"currentStep", day}, {"lastClaimTimestamp", lastClaim}});
    SetProfile("timedLogin", base::Value::Map({{"current", current}}));
  }
  // The last claim lies 100 days after the usual start, ahead of the game's clock, so no day is
  // due.
  void WithoutLoginBonus() { SetLoginDay(1, kUsualStart + 100 * base::DayMs); }
  void WinAMatch() {
    Play(R"(do playmatch localTraining
            until MatchMenuButton 30
            wait 3
            do forcewin
            until "Victory"
            tap "OK"
            menu)");
  }
  // Starts a first run that consists of waiting for these events.
  void StartInTutorialThatAwaits(std::initializer_list<const char*> events) {
    // Replaces the whole table, so FTUE consists of one waitevent step for each name, in the order
    // given.
    EditData("gamedata/tutorials.json", [&](base::Value& data) {
      base::Value steps = base::Value::List();
      for (const char* event : events) {
        steps.Add(base::Value::Map({{"tutorialId", "FTUE"}, {"command", "waitevent"}, {"arg0", event}}));
      }
      data.Set("tutorialSteps", steps);
    });
    SetProfile("tutorialSteps", {});  // he has not had the one that follows
    Start();
    GetCore().TutorialManager()->StartTutorial("FTUE", true);
    // Gives the tutorial time to reach its first waiting step before the test sends an event.
    Wait(0.5);
  }
  bool IsInTutorial() const { return GetCore().TutorialManager()->IsTutorialRunning(); }

  // Gives an empty text for a hidden badge, which therefore looks the same as a visible one
  // without text. The button and the badge object have to exist.
  std::string BadgeOf(std::string_view button, std::string_view name = "Badge") {
    const engine::Object& badge = *Find(button).FindBelow(name);
    return badge.ActiveSelf() ? badge.GetBelow<engine::Text>()->text : "";
  }

  // Is there before the game starts, so requests can be refused or replaced from the first one on.
  ScriptedAnswers requests{*this};
};
