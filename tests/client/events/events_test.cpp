/*
 * Plays through the events tab: joining, progress during a match, claiming, locking and the
 * calendar. Data are edited before the client starts; in the fixture, StartWith makes the last
 * edits, starts the client and opens the tab. Scripts then drive the screen, while ScriptedAnswers
 * refuses, passes and counts requests to the server. The counter in a match follows reports at
 * once, whereas Cup gives the progress recorded for the player, so tests wait for it to change.
 */
#include <gmock/gmock.h>
#include "client/app/core/app_core.h"
#include "client/furnish.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/events/event_list.h"
#include "client/screens/events/event_tiles.h"
#include "client/screens/events/events_tab.h"
#include "client/screens/events/events_utils.h"
#include "client/screens/events/joined_event_page.h"

#include "client/engine.h"
#include "client/screens/events/match_event_bar.h"
#include "client/screens/events/step_reward_popup.h"
#include "client/started_client.h"
#include "game/match/kalvon_game_match.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;

// The established player has reached two of the Week Cup's four steps, claimed one, and lost one of three tries. Here
// its matches are played against the local bot.
struct EventsTab : testing::Test {
  // Both texts are JSON objects merged by their top keys, so a given "steps" replaces the whole
  // list. The run is taken before the profile is changed, since those changes may empty "events"
  // and leave no entry 0.
  void StartWith(const char* changesOfHisRun = "{}", const char* changesOfHisProfile = "{}") {
    game.EditData("profiles/established_player.json", [&](base::Value& profile) {
      const base::Value ofRun = Json(changesOfHisRun), ofProfile = Json(changesOfHisProfile);
      base::Value run = profile["events"].Items().at(0);
      for (const auto& [key, value] : ofRun.Entries()) run.Set(key, value);
      for (const auto& [key, value] : ofProfile.Entries()) profile.Set(key, value);
    });
    game.EditData("gamedata/match_types.json", [](base::Value& data) {
      for (base::Value row : data["matchTypes"]["rows"].Items()) {
        if (TextOf(row["id"]) == "weekCup") row.Set("mode", "Offline");
      }
    });
    game.Start();
    game.Play("tap tab_button_events\nwait 1");
  }

  std::vector<std::string> Listed() {
    std::vector<std::string> ids;
    for (const auto* item : engine::FindAll<ZarnEventsUIListViewItem>()) ids.push_back(item->Event()->id);
    return ids;
  }
  // A mark counts once its first child is nearly opaque, so one that is still fading in does not.
  // A fresh loss therefore has to be waited for.
  int LostMarks() {
    return std::ranges::count_if(engine::FindAll<ZarnEventsFailItem>(), [](auto* mark) {
      return mark->GetObject().Child(0)->template Get<Image>()->colour.a > 0.9f;
    });
  }
  // Looked up anew at each call, so a wait on it sees the latest progress. The player must have
  // joined the Week Cup, as the result is dereferenced.
  const SDK::EventProgress& Cup() { return *ZarnEventsUtils::GetEventProgress("weekCup"); }

  StartedClient game{{.tag = "dev", .start = false}};
  ScriptedAnswers requests{game};
};

TEST_F(EventsTab, JoinsOnceAndSaysWhyItCannot) {
  // No event is joined yet, and 20 coins are too few for the Week Cup.
  StartWith("{}", R"({"events": [], "currencies": {"CM": 20, "LG": 0}})");
  game.Play("tap \"Week Cup\"\ntap m_joinEventButton\nuntil \"Not enough coins\"\nkey Escape");
  requests.Refuse("EnterEvent", 500);
  game.Play("tap \"Blitz Run\"\ntap m_joinEventButton\nuntil \"Week Cup\"");
  game.TakeErrors();

  requests.Pass("EnterEvent");
  requests.ForgetCalls();
  game.Play("tap \"Blitz Run\"\ntap Join/m_stepsContent/Step#2\nuntil \"Stop 3 drives\"");
  // Two presses with no frame between them: the second comes while the first is still unanswered,
  // and yet only one request may go out.
  for (int i = 0; i < 2; ++i) game.Find("m_joinEventButton").Get<Button>()->Press();
  game.Play("until \"0/3\"\ngone \"Losses\" 0\ntap Joined/m_closeButton\nuntil \"Blitz Run\"");
  EXPECT_EQ(requests.Count("EnterEvent"), 1);
  EXPECT_THAT(game.TakeWarnings(), testing::Not(testing::Contains(testing::HasSubstr("statistic"))));
}

TEST_F(EventsTab, ClaimsEveryStepThatWaitsAndOpensItsChest) {
  // Step 1 is claimed already and steps 2 to 4 are reached but unclaimed, hence the three requests
  // expected below.
  StartWith(R"({"completed": true, "steps": [{"index": 1, "completed": true, "claimed": true},
      {"index": 2, "completed": true, "claimed": false}, {"index": 3, "completed": true, "claimed": false},
      {"index": 4, "completed": true, "claimed": false}]})");
  EXPECT_EQ(Listed().front(), "weekCup");
  game.Play("popups on\nuntil \"Event complete!\"\ngone m_battleEventButton 0");
  ASSERT_TRUE(game.WaitUntil([] { return ZarnChestRewardsUI::Instance()->IsBeingShown(); }));
  EXPECT_EQ(requests.Count("ClaimRewardByEventAndStepId"), 3);
  EXPECT_GE(game.Gems(), 115);

  game.Play("popups off");
  ZarnChestRewardsUI::Instance()->Close();
  game.Play("tap Joined/m_closeButton\nwait 1");
  // With nothing left to claim, the finished event gives up its first place in the list.
  EXPECT_EQ(Listed().front(), "blitzRun");
}

TEST_F(EventsTab, FollowsTheMatchAndAfterTheLastTryTakesGemsToGoOn) {
  // Two of three tries are gone, so one more defeat locks the event.
  StartWith(R"({"tries": 2, "steps": [{"index": 1, "completed": true, "claimed": true},
      {"index": 2, "completed": true, "claimed": true}, {"index": 3, "completed": false, "claimed": false},
      {"index": 4, "completed": false, "claimed": false}]})");
  game.Play("tap \"Week Cup\"\nuntil \"4/6\"\ntap m_battleEventButton\nuntil \"Score 6 touchdowns\" 30");

  const auto counted = [] { return engine::FindByName("m_laurelGroup")->Child("m_winCounter")->Get<Text>()->text; };
  const auto report = [](std::uint8_t team) {
    KalvonGameMatch::Current()->GameEventsListener()->OnUnitStatUpdate.Raise({team, 0}, "c910009", "touchdown", 1);
  };
  // Team 1 is the other side, so its touchdown leaves the count at 4. The two of team 0 then bring
  // it to 6.
  report(1);
  EXPECT_EQ(counted(), "4");
  for (int i = 0; i < 2; ++i) report(0);
  EXPECT_EQ(counted(), "6");
  // The bar moves on to the next step when a play phase is shown, not at the report that fulfils
  // the step.
  EventShowPlayPhaseUI::OnRaised.Raise(EventShowPlayPhaseUI());
  game.Play(R"(until "Gain 900 yards"
               do forcelose
               until "Defeat" 30
               tap "OK"
               menu
               wait 2
               popups on
               until m_battleEventButton
               popups off)");

  ASSERT_TRUE(Cup().locked);  // the server counts only what was played
  EXPECT_TRUE(game.WaitUntil([&] { return LostMarks() == 3; }));
  // The step of 6 touchdowns comes again and not the one of 900 yards, as the reports raised by
  // hand did not count. Playing on is paid in gems and unlocks the event.
  game.Play("tap m_battleEventButton\nuntil \"Score 6 touchdowns\" 30");
  EXPECT_EQ(game.Gems(), 95);
  EXPECT_FALSE(Cup().locked);
}

TEST_F(EventsTab, AStepWithTwoConditionsIsReachedOnlyByBoth) {
  game.EditData("gamedata/events.json", [](base::Value& data) {
    base::Value conditions = data["eventStepConditions"]["cupScore6"];
    conditions.Add(Json(R"({"field": "fumble", "operator": "greater than or equal", "value": 2})"));
  });
  StartWith();
  game.Play("tap \"Week Cup\"\ntap m_battleEventButton\nuntil \"Score 6 touchdowns\" 30");
  auto& bar = *engine::FindFirst<ZarnEventsUIEventProgressInGame>();
  // Two touchdowns bring the recorded 4 to 6, which alone is not enough. The first fumble makes 1
  // of 2, and the second fulfils both conditions. In the first two rounds the wait has to run its
  // full 3 seconds to show that the next step stays away.
  for (const auto& [stat, value, isReached] :
       {std::tuple{"touchdown", 2, false}, {"fumble", 1, false}, {"fumble", 1, true}}) {
    bar.CalcStatOnCriterias(stat, value);
    EventShowPlayPhaseUI::OnRaised.Raise(EventShowPlayPhaseUI());
    EXPECT_EQ(game.WaitUntil([&] { return game.Shows("Gain 900 yards"); }, 3), isReached) << stat;
  }
}

// The record lacks the steps that were added to the event since he joined.
TEST_F(EventsTab, ARefusedStepIsClaimedAtTheNextVisitToTheMenu) {
  // Set before the start, so that the first claim already meets the refusal.
  requests.Refuse("ClaimRewardByEventAndStepId", 500);
  StartWith(R"({"steps": [{"index": 1, "completed": true, "claimed": false}]})");
  game.Play("popups on");
  ASSERT_TRUE(game.WaitUntil([&] { return requests.Count("ClaimRewardByEventAndStepId") == 1; }));
  game.Play("popups off\nwait 2\ntap Joined/m_closeButton");
  EXPECT_THAT(game.TakeErrors(), testing::Contains(testing::HasSubstr("[ZarnEvents]")));

  requests.Pass("ClaimRewardByEventAndStepId");
  // The new visit to the menu is what brings the second try. The task is detached because the
  // script below waits for the menu.
  base::Detach(UnityCore::Instance()->LoadMainMenuScene());
  game.Play("menu\ntap tab_button_events\nwait 2\npopups on");
  EXPECT_TRUE(game.WaitUntil([&] { return Cup().status[0].claimed; }));
  EXPECT_EQ(game.Coins(), 650);
}

TEST_F(EventsTab, TheRewardOfAClaimedStepCanBePresentedOnce) {
  StartWith();
  game.Play("popups on");
  ASSERT_TRUE(game.WaitUntil([&] { return Cup().status[1].claimed; }));
  game.Play("popups off\nwait 1");
  const SDK::EventDefinition& cup = *game.GetCore().GameData()->events.definitions.Find("weekCup");
  ZarnEventsClaimReward::Instance()->Setup(*ZarnEventsUI::Instance());
  // The step is claimed by now, so only the presentation is left: the popup has to appear, take
  // the tap and go. steps[1] is the second step, like status[1] above, though the data number it
  // 2.
  ZarnEventsUI::Instance()->ShowStepReward(nullptr, cup, cup.stepsDefinition->steps[1]);
  game.Play("until m_claimedMessageHolder\ntap StepReward/m_claimButton\nwait 1\ngone m_rewardPrefab 0");
}

TEST_F(EventsTab, StaysLockedUntilTheProfileBringsTheLevel) {
  game.EditData("gamedata/progression.json", [](base::Value& data) {
    for (base::Value row : data["unlockThresholds"].Items()) {
      if (TextOf(row["feature"]) == "Events") row.Set("levelUnlock", 3);
    }
  });
  StartWith("{}", R"({"events": [], "experience": 245, "experienceLevel": 2})");
  game.Play("until \"to unlock\"\ngone \"Week Cup\" 0");
  // The player starts at level 2, one short of the threshold of 3. The upgrade has to bring the
  // missing level, and the tab opens without a restart.
  game.Do("upgradecard c910009");
  game.Play("until \"Week Cup\"\ngone \"to unlock\" 0");
}

TEST_F(EventsTab, ListsRunningEventsThenComingOnesAndFollowsTheCalendar) {
  game.EditData("gamedata/events.json", [](base::Value& data) {
    for (base::Value row : data["events"]["rows"].Items()) {
      // Rows without showSinceDate keep their dates. The others are set to come later, stoneTrophy
      // first.
      if (!row.Find("showSinceDate")) continue;
      row.Set("startDate", TextOf(row["id"]) == "stoneTrophy" ? "2026-01-05T12:01:00Z" : "2026-02-01T00:00:00Z");
      row.Set("endDate", "2026-03-01T00:00:00Z");
    }
  });
  game.EditData("gamedata/general.json",
                [](base::Value& data) { data.Find("generalParameters")->Set("maxNumberOfUpcomingEvents", 1); });
  StartWith();
  EXPECT_THAT(Listed(), ElementsAre("weekCup", "blitzRun", "stoneTrophy", "frostBowl"));
  // The skip carries the clock just past the start of stoneTrophy. It runs now and no longer
  // counts among the coming events, so lanternNight moves up behind frostBowl.
  game.Play("skip 61\nwait 2");
  EXPECT_THAT(Listed(), ElementsAre("weekCup", "blitzRun", "stoneTrophy", "frostBowl", "lanternNight"));
  game.Play("tap Running/m_infoButton\nuntil \"The second step gives\"\ngone m_deepLinkButton 0");
}

TEST_F(EventsTab, ThePlainFormsListJoinAndClaim) {
  StartWith();
  Object& screen = Furnish("EventsUI", {{"m_listView", "EventsUIListView"},
                                        {"m_defaultEventPrefab", "EventsUIListViewItem"},
                                        {"m_infoView", "EventsUIInfo"},
                                        {"m_linearEventView", "EventsUIEventInfo"},
                                        {"m_accumulativeEventView", "EventsUIEventInfo"},
                                        {"m_defaultPreviewStepPrefab", "EventsUIPreviewStepItem"}});
  // Both the Week Cup and the Blitz Run appear in this one view, so its texts belong to the event
  // that was opened last.
  const Object &items = *screen.FindBelow("m_availableEventsContent"),
               &joined = *screen.Child("m_accumulativeEventView");
  // The wait gives the view that a press opens time to fill before its texts are read.
  const auto press = [&](const Object& within, const char* button) {
    Furnished<Button>(within, button).Press();
    game.Wait(1);
  };
  EXPECT_EQ(Furnished<Text>(*items.Child(0), "m_status").text, "InProgress");
  press(*items.Child(0), "m_openPreviewButton");
  EXPECT_EQ(Furnished<Text>(joined, "m_textTries").text, "Number of defeats: 1");
  EXPECT_EQ(Furnished<Text>(joined, "m_stepInfoDescription").text, "3 Wins Reward!");
  // Child 1 is the second step, which is reached but unclaimed. Popups are not switched on in this
  // test, so the claim is left to the button.
  press(*joined.Child("m_stepsContent")->Child(1), "m_clickButton");
  joined.Child("m_claimButton")->Get<Button>()->OnPointerClick({});
  EXPECT_TRUE(game.WaitUntil([&] { return Cup().status[1].claimed; }));

  press(*items.Child(1), "m_openPreviewButton");
  EXPECT_EQ(Furnished<Text>(*screen.Child("m_infoView"), "m_textJoinButton").text, "Join");
  press(screen, "m_joinEventButton");
  EXPECT_EQ(Furnished<Text>(joined, "m_title").text, "Blitz Run");
  EXPECT_EQ(Furnished<Text>(joined, "m_textJoinButton").text, "Battle");

  Object& card = Furnish("ZarnEventsInstruction");
  card.Get<ZarnEventsInstruction>()->Initialize("Score", "As often as you can");
  EXPECT_EQ(Furnished<Text>(card, "m_message").text, "As often as you can");

  Object& tile = Furnish("ZarnEventItem");
  tile.Get<ZarnEventItem>()->SetEventData(*game.GetCore().GameData()->events.definitions.Find("weekCup"), "weekCup");
  Furnished<Button>(tile, "m_playButton").Press();
  EXPECT_TRUE(game.WaitUntil(KalvonGameMatch::Current));
}

// Cards are counted by their rarity: the one statistic that does not hang on the luck of a match.
TEST(EventOnline, IsJoinedAndItsFirstStepIsPlayedAndClaimed) {
  StartedClient game{{.start = false, .house = true}};
  game.EditData("profiles/established_player.json", [](base::Value& profile) { profile.Set("events", Json("[]")); });
  game.EditData("gamedata/events.json", [](base::Value& data) {
    // On the screen the step still speaks of touchdowns, but what fulfils it now is the statistic
    // "common".
    for (base::Value condition : data["eventStepConditions"]["cupScore2"].Items()) condition.Set("field", "common");
  });
  game.SetMatchLength(30);
  game.EditData("gamedata/constants.json", [](base::Value& data) { data.Find("constants")->Set("overtimeTime", 100); });
  game.Start();
  game.Play(R"(tap tab_button_events
               tap "Week Cup"
               tap m_joinEventButton
               tap m_battleEventButton
               until "Score 2 touchdowns" 90
               play "Stop 3 drives" 200
               wait 1)");
  // Read before the match ends, while the counter is still there. It stops at the goal of 2 even
  // if more cards were played, so an exact text can be expected.
  const std::string counted = engine::FindByName("m_laurelGroup")->Child("m_winCounter")->Get<Text>()->text;
  game.Play("until m_statsButton 300\ntap \"OK\"\nmenu\nwait 2\npopups on");
  EXPECT_TRUE(game.WaitUntil([] { return ZarnEventsUtils::GetStepProgress("weekCup", 1)->claimed; }));
  EXPECT_EQ(counted, "2") << "however many he has played";
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
