// The result of a training match, and what the history makes of it.

#include <gmock/gmock.h>

#include "client/app/menu/info_holder.h"
#include "client/match/history/match_history.h"
#include "client/match/history/past_match.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/result/screenshot.h"
#include "client/started_client.h"
#include "platform/engine/services/links.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/match/match_controller.h"
#include "sdk/match/match_tracker.h"
#include "sdk/user/user.h"
#include "server/database.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// Plays training matches to a forced end, then checks the result screen and what the history lists
// and replays. Begin starts the client if need be and enters a match, End forces the outcome and
// waits for the result, and PlayAndLeave joins the two and returns to the menu with the match's
// id, by which the history finds it again. The client is constructed unstarted, so a test can edit
// its data before the first Begin. The tests outside the fixture cover an event's reward and the
// shared picture.
class AfterTheMatch : public testing::Test {
 protected:
  // Starts the client only the first time, so several matches can follow one another in one
  // client. Edited data has to be in place before that.
  void Begin() {
    if (!SDK::Core::Instance()) game.Start();
    game.StartTraining();
  }
  // Takes forcewin or forcelose. The second after the exit button appears gives the result time to
  // finish opening.
  void End(const std::string& instruction) {
    game.Do(instruction);
    game.Play("until m_exitButton\nwait 1");
  }
  std::string PlayAndLeave(const std::string& instruction) {
    Begin();
    // Copied while the match exists, as it is gone once the menu is back.
    const std::string id = MatchHelpers::GetMatch()->MatchID();
    game.Wait(3);
    End(instruction);
    game.Play("tap \"OK\"\nmenu");
    return id;
  }
  // Needs the menu to be open and at least one match in the list, as it waits for a replay button.
  void OpenHistory() { game.Play("tap MenuButton\ntap HistoryButton\nuntil m_replayBtn"); }

  StartedClient game{{.start = false}};
};

// The rating is read before the match ends, because the profile already holds the new one when the
// result opens. A rise from 100 to 130 would have to be shown as +30, not as +0.
TEST_F(AfterTheMatch, TrophiesAreShownThoughTheProfileHasThemBeforeTheResultOpens) {
  game.EditData("gamedata/match_types.json", [](base::Value& data) {
    base::Value(data["matchTypes"]["rows"].Items()[0]).Set("enableSkillRating", true);
  });
  Begin();
  const int before = game.User().SkillRating();
  End("forcewin");
  const int won = game.User().SkillRating() - before;
  ASSERT_GT(won, 0);
  EXPECT_EQ(game.Find("m_trophiesCounter").Get<Text>()->text, fmt::format("+{}", won));
  EXPECT_EQ(ZarnInfoHolder::Instance()->LastSkillRate, before);
  EXPECT_EQ(ZarnInfoHolder::Instance()->LastObtainedTrophies, won);
}

TEST_F(AfterTheMatch, ADefeatBringsNothingAndCanBeLeftThoughTheProfileNeverShowsIt) {
  Begin();
  End("forcelose");
  EXPECT_TRUE(game.Shows("Defeat"));
  for (const char* absent : {"m_trophies", "m_chestSlot", "m_rematchButton"}) EXPECT_FALSE(game.Sees(absent)) << absent;

  // Registers a match that the profile will never list, so leaving has something to wait for in
  // vain. Five seconds after OK the match is still there; after six more the menu must be
  // reachable.
  SDK::MatchPlayed unrecorded;
  unrecorded.matchId = "unrecorded";
  game.GetCore().MatchTracker()->RegisterNewMatch(unrecorded);
  game.Play("tap \"OK\"\nwait 5");
  EXPECT_NE(MatchHelpers::GetMatch(), nullptr);
  game.Wait(6);
  game.Play("menu\ntap MenuButton");
}

TEST_F(AfterTheMatch, TheStatisticsPutEachSideInItsColumnAndAreFilledOnce) {
  Begin();
  End("forcewin");
  const SDK::MatchStats& stats = *MatchHelpers::GetMatch()->LastMatchStats();
  const base::Value units = *base::ParseJson(R"({"a": {"passYards": 30}, "b": {"passYards": 12}, "c": {}})");
  // The returned value refers to the match's own statistics, so this writes into them. It has to
  // happen before the page is first opened, which fills the rows.
  stats.GetUserStatistics(std::to_string(MatchHelpers::GetLocalTeam()->TeamIdx()), game.User().UserID())
      .Set("units", units);
  // Opened, closed and opened again: filling the rows a second time would make 16 of them instead
  // of 8.
  game.Play("tap m_statsButton\nkey Escape\ngone m_statsValuesContainer\ntap m_statsButton\nwait 0.3");
  Object& rows = game.Find("m_statsValuesContainer");
  EXPECT_EQ(Labels(rows, "m_valueName").size(), 8u);
  // The units' yards are added up, 30 + 12, and the unit without an entry counts as 0.
  EXPECT_EQ(Labels(rows, "m_localText").at(0), "42");
  EXPECT_EQ(Labels(rows, "m_visitText").at(0), "0");
}

TEST_F(AfterTheMatch, AHistoryThatCannotBeFetchedSaysSoAndCanBeOpenedAgain) {
  PlayAndLeave("forcewin");
  ScriptedAnswers requests{game};
  requests.Fail("GetMatches", services::ErrorCode::InternalError);
  game.Play("tap MenuButton\ntap HistoryButton\ntap m_closeResponsePopupButton\nwait 0.5");
  game.TakeErrors();
  // The same request is answered normally from here on, so the failure must not have left the
  // history unusable.
  requests.Pass("GetMatches");
  OpenHistory();
}

TEST_F(AfterTheMatch, ABrokenMatchHasAWayOut) {
  Begin();
  // The state is set before the event is raised, so whoever handles the event already finds the
  // broken match.
  MatchHelpers::GetMatch()->SetState(SDK::MatchController::EState::AbortError);
  game.GetCore().InvokeOnMatchAbortError();
  game.Play("until \"Match called off\"\ntap LeaveButton\nmenu");
}

TEST_F(AfterTheMatch, TheHistoryReplaysTheLastMatchAskedForWithPauseAndSpeed) {
  // The win is played first, so the newest match, the defeat, heads the list.
  const std::string won = PlayAndLeave("forcewin"), lost = PlayAndLeave("forcelose");
  OpenHistory();
  EXPECT_THAT(Labels(game.Find("Matches"), "m_itemResult"), ElementsAre("Defeat", "Victory"));

  // Hiding the history while the recording is being fetched must drop the request; no match may
  // start afterwards.
  MatchesUI::Instance()->Replay(won);
  MatchesUI::Instance()->Hide();
  game.Wait(1);
  EXPECT_EQ(MatchHelpers::GetMatch(), nullptr) << "nobody waits for it any more";

  server::Database(game.Folder() / "zarnvorda/services/state.sqlite")
      .Run("UPDATE match_reports SET stats = json_set(stats, '$.statistics.leftBy', ?) WHERE match = ?",
           {game.User().UserID(), won});  // as if he had left it with more points
  // The list is opened again after the database was changed, so it brings the altered record.
  OpenHistory();
  MatchesUI::Instance()->Replay(lost);
  // The later request replaces the earlier one, so the replay must be that of the win.
  MatchesUI::Instance()->Replay(won);
  game.Play("until m_pauseButton 30\ntap m_pauseButton\nwait 0.2");
  SDK::MatchController& replay = *MatchHelpers::GetMatch();
  EXPECT_THAT(replay.MatchID(), EndsWith(won));
  // The frame is noted while paused. Changing the speed alters only the setting; the frame must
  // stay the same until the replay is resumed.
  const int tick = replay.GetSimulationLastFrame();
  for (int i = 0; i < 3; ++i) game.Tap("m_decreaseReplaySpeedButton");
  EXPECT_TRUE(game.Shows("x0.25"));
  for (int i = 0; i < 5; ++i) game.Tap("m_increaseReplaySpeedButton");
  EXPECT_TRUE(game.Shows("x4"));
  EXPECT_EQ(replay.GetSimulationLastFrame(), tick);

  game.Tap("m_resumeButton");
  EXPECT_EQ(replay.SimulationSpeed(), 4);
  // The win is now a defeat, because the record says that the player left it.
  game.Play("until \"Defeat\"\ntap m_shareReplayButton");
  EXPECT_THAT(engine::Clipboard(), EndsWith("?command=/rr/" + won + "/play"));
  game.Play("tap \"OK\"\nmenu");
  // The replay ran at four times the speed, which must not carry over into the menu.
  EXPECT_EQ(engine::Time().scale, 1);
}

TEST_F(AfterTheMatch, ARecordingThatIsGoneOrDamagedIsSaidAndCanBeAskedForAgain) {
  PlayAndLeave("forcewin");
  OpenHistory();
  for (const auto& file : std::filesystem::recursive_directory_iterator(game.Folder() / "zarnvorda/services/replays")) {
    // Cut to 20 bytes, the recording still exists but cannot be read.
    if (file.is_regular_file()) std::filesystem::resize_file(file, 20);
  }
  // The first attempt meets the damaged file and the second none at all, since the folder is
  // removed in between. Removing it again afterwards does no harm.
  for (int attempt = 0; attempt < 2; ++attempt) {
    game.Tap("m_replayBtn");
    EXPECT_TRUE(game.WaitUntil([this] { return game.Shows("cannot be replayed"); }));
    EXPECT_FALSE(game.Sees("m_loadingAnimation"));
    game.TakeErrors();
    game.Play("tap m_closeResponsePopupButton\nwait 0.3");
    std::filesystem::remove_all(game.Folder() / "zarnvorda/services/replays");
  }
  MatchesUI::Instance()->Hide();
  // The same message must come when a link asks for an unknown match with the history closed.
  game.GetCore().GameStateManager()->EnqueueExternalInstruction("rr gone play", "deep link");
  EXPECT_TRUE(game.WaitUntil([this] { return game.Shows("cannot be replayed"); }));
  game.TakeErrors();
}

TEST_F(AfterTheMatch, ARowPutsThePlayerFirstAndBearsARecordWithoutScores) {
  game.Start();
  SDK::MatchStats match;
  match.matchType = "localTraining";
  // The player is in the second team on purpose. Scores follow the order of the teams, so 7 and 14
  // must be turned round to 14–7.
  match.teams = {{{{"Bot1", "Rival", {}}}}, {{{game.User().UserID(), "Me", {}}}}};
  const std::string self = game.User().UserID();
  const struct {
    std::vector<std::int32_t> scores;
    std::string leaver, result, title;
  } cases[] = {{{7, 14}, "", "Victory", "14–7"},
               {{7, 14}, self, "Defeat", "14–7"},
               {{3, 3}, "Bot1", "Victory", "3–3"},
               {{3, 3}, "", "Tie", "3–3"},
               {{}, "", "", ""}};
  for (const auto& [scores, leaver, result, title] : cases) {
    match.teamResults = scores;
    match.statistics = base::Value::Map({{"leftBy", leaver}});
    auto& row = game.Open<ZarnMatchItemUI>("popups/match/PastMatch");
    row.OnInit(match, {});
    EXPECT_THAT(Labels(row.GetObject(), "m_itemResult"), ElementsAre(result));
    EXPECT_THAT(Labels(row.GetObject(), "m_itemTitleTxt"), ElementsAre(title));
    EXPECT_THAT(Labels(row.GetObject(), "m_memberAliasText"), ElementsAre("Me", "Rival"));
  }
}

// The established player has a step of the Week Cup to claim, and plays for the next: six touchdowns.
TEST(AfterAnEventMatch, TheRewardOfItsStepIsShownOnlyWhenThatIsReached) {
  for (int touchdowns : {4, 6}) {
    // A new client for each count, so that no progress is carried from one to the next.
    StartedClient game{{.start = false}};
    game.EditData("gamedata/match_types.json", [](base::Value& data) {
      // The row is a copy that still refers to the data, so setting the mode changes every match
      // type.
      for (base::Value row : data["matchTypes"]["rows"].Items()) row.Set("mode", "Offline");
    });
    game.EditData("profiles/established_player.json", [&](base::Value& profile) {
      base::Value(profile["events"].Items()[0]["stats"]).Set("touchdown", touchdowns);
    });
    game.Start();
    game.Play("do playmatch weekCup\nuntil MatchMenuButton 30\ndo forcewin\nuntil m_exitButton\nwait 2");
    EXPECT_EQ(game.Shows("15 Gems"), touchdowns == 6) << touchdowns;
  }
}

// Places are given as shares of the screen. A stamp of 50 by 50 fitted into 200 by 100 is doubled
// to 100 by 100, so it takes half the width, from 0.25 to 0.75, and the full height. Filling takes
// the larger factor, 4, which makes it 200 by 200 and lets it reach beyond the top and bottom,
// from -0.5 to 1.5.
TEST(Screenshot, TheStampKeepsItsProportions) {
  using enum OverlayAnchor;
  using enum OverlayScaling;
  const struct {
    Vec2 screen, stamp;
    OverlayAnchor anchor;
    OverlayScaling scaling;
    Vec2 min, max;
  } cases[] = {{{200, 100}, {50, 50}, Bottom, Fit, {0.25f, 0}, {0.75f, 1}},
               {{100, 200}, {200, 100}, Top, Fit, {0, 0.75f}, {1, 1}},
               {{200, 100}, {50, 50}, Right, Fit, {0.5f, 0}, {1, 1}},
               {{200, 100}, {50, 50}, Center, Fill, {0, -0.5f}, {1, 1.5f}}};
  for (const auto& c : cases) {
    const ShareScreen::OverlayPlace place = ShareScreen::PlaceOverlay(c.screen, c.stamp, c.anchor, c.scaling);
    // The shares are exact in binary, so they can be compared without a tolerance. The difference
    // of addresses prints the number of the failing case.
    EXPECT_TRUE(place.min == c.min && place.max == c.max) << &c - cases;
  }
}

TEST(Screenshot, TwoInOneSecondGetTwoFiles) {
  engine::Harness game({.drawing = engine::Drawing::Offscreen, .sound = false});
  std::set<std::filesystem::path> files;
  // Both are asked for without a frame in between. A set keeps equal paths once, so two captures
  // under the same name would leave one entry.
  for (int i = 0; i < 2; ++i) ShareScreen::SaveCapture({}, {}, [&](const auto& path) { files.insert(path); });
  // The paths are counted only after some frames have run, to give both captures time to be
  // written and reported.
  game.Wait(0.1);
  ASSERT_EQ(files.size(), 2u);
  for (const auto& file : files) EXPECT_GT(std::filesystem::file_size(file), 0u);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
