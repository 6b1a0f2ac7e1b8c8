#pragma once
// A game whose data a test changes before it starts, and whose requests it can count or refuse.

#include <gmock/gmock.h>

#include "client/screens/chests/chest_rewards_screen.h"
#include "client/started_client.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"

class ProgressScene : public StartedClient {
 public:
  explicit ProgressScene(bool popups = false) : StartedClient({.start = false}) {
    if (popups) Play("popups on");
    EditData("backend/live.json", [](base::Value& live) { live.Set("homeBanners", base::Value::List()); });
  }

  void SetProfile(const std::string& key, base::Value value) {
    EditData("profiles/established_player.json", [&](base::Value& profile) { profile.Set(key, value); });
  }
  void SetLoginDay(int day, std::int64_t lastClaim = 0) {
    const auto current = base::Value::Map({{"id", "week"}, {"currentStep", day}, {"lastClaimTimestamp", lastClaim}});
    SetProfile("timedLogin", base::Value::Map({{"current", current}}));
  }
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
  void EmptyTheChest() {
    const auto& chest = *Kalvon::ZarnVorda::ZarnChestRewardsUI::Instance();
    ASSERT_TRUE(WaitUntil([&] { return chest.IsBeingShown(); }));
    for (int taps = 0; taps < 40 && chest.IsBeingShown(); ++taps) Play("wait 1\n tap 270,480\n wait 0.5");
    ASSERT_FALSE(chest.IsBeingShown());
  }

  // The texts that are shown under this name below a list, from the top.
  std::vector<std::string> Column(std::string_view list, std::string_view name) {
    std::vector<std::string> texts;
    for (const engine::Text* text : Find(list).GetAllBelow<engine::Text>()) {
      if (text->GetObject().name == name) texts.push_back(text->text);
    }
    return texts;
  }
  std::string BadgeOf(std::string_view button) {
    const engine::Object& badge = *Find(button).FindBelow("Badge");
    return badge.ActiveSelf() ? badge.GetBelow<engine::Text>()->text : "";
  }
  std::int64_t Coins() const { return User().Currency().GetCurrencyValue("CM"); }

  ScriptedAnswers requests{*this};
};
