/*
 * Plays the first run of a new player up to the training match or the online match, and checks
 * that it survives restarts, resets, refused requests and stray taps. NewPlayer starts a client
 * with the tutorials on, and GoOnUntil keeps following the coach and answering screens until a
 * condition holds. LeftOnDisk carries the saved files and the clock from one client to the next.
 * ExpectEachRewardOnce then shows that nothing was granted twice or lost on the way.
 */
#include <gmock/gmock.h>

#include <random>

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "client/tutorial/coach_follower.h"
#include "client/tutorial/tutorial_utils.h"
#include "game/match/kalvon_game_match.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/clock.h"
#include "platform/base/file.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

// What a program that is killed now leaves on the disk.
struct LeftOnDisk {
  // Copies from the folder of a client that is still running, so nothing that its shutdown would
  // write is included.
  explicit LeftOnDisk(const StartedClient& game) { Copy(game.Folder(), folder.Path()); }

  // Used in both directions, out of the old client and into the new one. Both folders must exist,
  // as the iterator throws on a missing one.
  static void Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    namespace fs = std::filesystem;
    for (const char* kept : {"profile", "zarnvorda"}) {
      for (const fs::directory_entry& file : fs::recursive_directory_iterator(from / kept)) {
        if (!file.is_regular_file()) continue;
        // Keeps the place of the file below its root: from/profile/a becomes to/profile/a.
        const fs::path copy = to / file.path().lexically_relative(from);
        fs::create_directories(copy.parent_path());
        // The new client's folder may already hold a file of that name, and the saved one has to
        // win.
        fs::copy_file(file, copy, fs::copy_options::overwrite_existing);
      }
    }
  }

  TemporaryFolder folder;
  // Taken along with the files, so that the next client can start at a time that fits them.
  std::int64_t time = base::UtcNow();
};

struct NewPlayer : StartedClient {
  // Overrides these three options whatever the caller gave, and leaves the others alone. The start
  // is held back so that the constructor can put the saved files in place first.
  static ClientOptions WithTutorial(ClientOptions options) {
    options.established = options.start = false;
    options.settings = base::Value::Map({{"skiptutorials", false}});
    return options;
  }
  explicit NewPlayer(ClientOptions options = {}, const LeftOnDisk* before = nullptr)
      : StartedClient(WithTutorial(std::move(options))) {
    // The files and the clock must be set before Begin. The new run starts one minute after the
    // old one was cut off.
    if (before) {
      LeftOnDisk::Copy(before->folder.Path(), Folder());
      SetUtc(before->time + base::MinuteMs);
    }
    Begin();
  }

  // He does what is asked of him, and loses each match: the first as soon as he has played a card.
  void GoOnUntil(
      const std::function<bool()>& isThere, const std::function<void()>& meanwhile = [] {}) {
    constexpr double kBetweenTheCoachsWords = 1.5;
    // The condition is tried for up to 1.5 seconds a turn, and one action follows when it does not
    // hold. With 300 turns that is at most 450 seconds of waiting.
    for (int turn = 0; !WaitUntil(isThere, kBetweenTheCoachsWords); ++turn) {
      // Gives up by listing what is there and then asking for something that never comes, which
      // makes the script fail.
      if (turn == 300) return Play("list\n until NeverThere 0");
      meanwhile();
      if (Shows("training match")) {
        TryTap("PlayButton");
      } else if (!FollowCoach(*this)) {
        AnswerScreen();
      }
    }
  }
  void AnswerScreen() {
    const auto* hints = FindTutorialHandler<IJustInTimeHandler>();
    // During the first run he may lose once some hint has been completed, and after it as soon as
    // the match menu can be seen.
    const bool mayLose = TutorialUtils::OnFtue() ? !hints->LastCompletedJit().empty() : Sees("MatchMenuButton");
    // The limit on the opponent's score keeps a match that has already been decided from being
    // forced again.
    if (!TutorialMatch::IsOver() && mayLose && GetCore().MatchController()->Teams()[1]->Score() < 50) {
      KalvonGameMatch::Current()->ForceOpponentTeamWin(User().UserID());
    } else if (Sees("m_settingSave") || (Sees("m_upgradeButton") && Shows("Level 2"))) {
      PressKey(engine::Key::Escape);  // he keeps his name; the card was upgraded before a restart
    }
    // Taps the first of these that is seen and returns, so one call answers one screen.
    for (const char* choice : {"Team", "m_closeUpgradeButton", "m_screenInfo", "Ways/m_exitButton"}) {
      if (Sees(choice)) return TryTap(choice);
    }
  }
  void ResetGame() {
    base::Detach(UnityCore::ResetGame());
    // Lets the old instance go first, since it would already satisfy the condition below. That
    // result is not checked here, so a caller has to look for what it needs itself.
    Wait(0.5);
    WaitUntil([] { return UnityCore::HasInstance() && UnityCore::Instance()->MainMenuLoadedOnce(); }, 30);
  }

  static bool IsThrough() {
    return CurrentTutorialManager() && CurrentTutorialManager()->IsTutorialInProgress("BotsMatches");
  }
  // A reward given twice, or lost in a restart, would change the card's level, its copies or the
  // coins.
  void ExpectEachRewardOnce() {
    const SDK::CardStatus& finch = *User().CardCollection().GetCardStatus("c910009");
    EXPECT_EQ(finch.level, 2);
    EXPECT_EQ(finch.repetitions, 1);
    EXPECT_EQ(Coins(), 530);
    EXPECT_FALSE(GetCore().IsSimulatorDispatcher());
  }
};

TEST(FirstRun, LeadsANewPlayerToHisFirstOnlineMatch) {
  const std::string script = base::ReadFile(DATA_FOLDER "/../tests/client/first_steps.txt").value();
  // The script is cut at this marker so that the rewards can be checked before the training match.
  // Without the marker the second substr throws.
  const std::size_t training = script.find("# A training match");
  NewPlayer game({.popups = true, .house = true});
  game.Play(script.substr(0, training));
  game.Wait(2);
  game.ExpectEachRewardOnce();
  EXPECT_EQ(game.User().Alias(), "Robin");
  EXPECT_FALSE(game.Shows("You have mail!"));

  game.Play(script.substr(training));
  EXPECT_EQ(game.GetCore().MatchController()->Mode(), SDK::MatchMode::Online);
  EXPECT_FALSE(game.GetCore().TutorialManager()->IsTutorialRunning());
  EXPECT_THAT(game.TakeWarnings(), testing::Each(testing::HasSubstr("invoke event is deprecated")));
}

// The steps are shared out among some cases, which can run side by side.
constexpr int kEndingCases = 4;
using FirstRunEnded = testing::TestWithParam<int>;
INSTANTIATE_TEST_SUITE_P(AtEachStep, FirstRunEnded, testing::Range(0, kEndingCases));

// Each case plays the whole first run but restarts at every fourth stop: case 1 does so at stops
// 1, 5, 9 and so on. Together the four cases cover all the stops.
TEST_P(FirstRunEnded, GoesOnWhenTheProgramIsStartedAgain) {
  constexpr int kTraining = 100, kEnd = 200;
  // Maps progress to one rising number: -1 while nothing can be told, the step's index in the
  // first run, 100 more in the training tutorial, and 200 at the end. Index 3 gives 3 and later
  // 103, so an index has to stay below 100.
  const auto step = [] {
    const SDK::TutorialManager* tutorials = CurrentTutorialManager();
    if (!tutorials || !ClientProgram::Get().GameInitFinished()) return -1;
    if (!tutorials->CurrentTutorial()) return tutorials->IsTutorialCompleted("BotsMatches") ? kEnd : -1;
    return tutorials->CurrentTutorial()->CurrentIndex() + (NewPlayer::IsThrough() ? kTraining : 0);
  };
  auto game = std::make_unique<NewPlayer>();
  for (int reached = -1, count = 0; reached < kEnd; ++count) {
    // Asks for more than the last number and not for the next one, as steps may pass between two
    // looks. A restart may fall back to an earlier step, and this carries the player past it.
    game->GoOnUntil([&] { return step() > reached; });
    reached = step();
    SCOPED_TRACE(fmt::format("at step {}", reached));
    if (reached >= kTraining && !game->GetCore().MatchController()) game->ExpectEachRewardOnce();
    if (count % kEndingCases != GetParam()) continue;
    // The copy comes before the reset: the old client's shutdown must not reach it. The old client
    // is then gone before the new one is made.
    const LeftOnDisk left(*game);
    const std::string player = game->User().UserID();
    game.reset();
    game = std::make_unique<NewPlayer>(ClientOptions{}, &left);
    ASSERT_TRUE(game->WaitUntil([&] { return step() >= 0; }, 30));
    ASSERT_EQ(game->User().UserID(), player);
  }
}

TEST(FirstRun, GoesOnAfterAResetInTheMiddleOfEveryTask) {
  NewPlayer game;
  // One sight for each task, in the order in which the tasks come.
  for (const char* sight : {"m_dragLook", "m_screenInfo", "Team", "m_closeUpgradeButton", "m_settingSave"}) {
    game.GoOnUntil([&] { return game.Sees(sight); });
    game.ResetGame();
    ASSERT_TRUE(game.WaitUntil(TutorialUtils::OnFtue)) << sight;
  }
  game.GoOnUntil(NewPlayer::IsThrough);
  game.Wait(1);
  game.ResetGame();
  game.Play(R"(until "training match")");
  game.ExpectEachRewardOnce();
}

TEST(FirstRun, GoesOnWhenTheTeamAndTheUpgradeAreRefused) {
  NewPlayer game;
  ScriptedAnswers requests(game);
  game.GoOnUntil([&] { return game.Sees("Team"); });
  for (const char* request : {"SetPlayerCustomData", "UpgradeCard"}) {
    requests.Refuse(request, 500);
    // The count is taken when the lambda is made, so the wait ends at the first new request, the
    // refused one. It passes from then on, and the player has to get through by trying again.
    game.GoOnUntil([&, before = requests.Count(request)] { return requests.Count(request) > before; });
    requests.Pass(request);
  }
  game.GoOnUntil(NewPlayer::IsThrough);
  game.ExpectEachRewardOnce();
  game.TakeErrors();
}

TEST(FirstRun, EndsWellWhenTapsLandAnywhere) {
  NewPlayer game;
  int escapes = 0;
  // The same seed is used unless SEED gives another, so a run can be repeated.
  std::mt19937 random(std::getenv("SEED") ? std::atoi(std::getenv("SEED")) : 1);
  game.GoOnUntil(NewPlayer::IsThrough, [&] {
    for (int tap = 0; tap < 3; ++tap) game.TapAt(Vec2(random() % 540, random() % 960));
    // The counter rises only while the button is seen, which limits Escape to two presses.
    if (game.Sees("m_upgradeButton") && escapes++ < 2) game.PressKey(engine::Key::Escape);
  });
  game.ExpectEachRewardOnce();
}

TEST(FirstRun, TheLastDownPointsAtItsCallAndATapThereMakesIt) {
  using enum PlayType;
  // Each case needs its own game, because the match is put into the fourth down by hand. The line
  // decides which advice the coach gives: -5 is far from the goal and 6 is close.
  for (const auto& [call, line, advice] : {std::tuple{Punt, -5, "far to go"}, {Kick, 6, "you are close"}}) {
    NewPlayer game;
    game.GoOnUntil([&] { return game.Shows("He throws the ball"); });
    GameState& state = TutorialMatch::GameData()->currentState;
    state.downs = 4;
    state.nextLoSZPosition = line;
    EventShowPlayDecisionUI offer{};
    // One bit for each play type, so a single call is on offer.
    offer.playTypes = 1 << static_cast<int>(call);
    offer.time = 6;
    EventShowPlayDecisionUI::OnRaised.Raise(offer);
    // The coach may still have words or cards to get through, so he is followed up to three times
    // before the advice is required.
    for (int card = 0; card < 3 && !game.WaitUntil([&] { return game.Shows(advice); }, 1); ++card) FollowCoach(game);
    EXPECT_TRUE(game.Shows(advice));
    game.Play(fmt::format("until m_tapLook\n tap {}", base::NameOf(call)));
    game.Play("gone m_tapLook");
    EXPECT_TRUE(FindTutorialHandler<IShowForceSetPlayButton>()->ActiveTab());
    EXPECT_FALSE(TutorialMatch::CurrentFrame()->IsMatchPaused());
  }
}

TEST(FirstRun, TheBackKeyDoesNotLeaveTheCoachsPage) {
  NewPlayer game;
  game.GoOnUntil([&] { return game.Sees("m_deckItemMenu/m_infoButton"); });
  for (int press = 0; press < 3; ++press) game.Play("key Escape\n wait 0.6");
  EXPECT_FALSE(game.Sees("PlayButton"));
}

TEST(FirstRun, OnlyDevelopersCanSkipIt) {
  for (const std::string tag : {"", "dev"}) {
    NewPlayer game({.tag = tag});
    game.Play(R"(until "Welcome to the team!" 60)");
    for (int tap = 0; tap < 5; ++tap) game.Play("tap 10,10");
    // Five taps in the corner end the first run with the developer's tag, and change nothing
    // without it.
    EXPECT_EQ(TutorialUtils::OnFtue(), tag.empty());
    if (tag.empty()) continue;
    game.Play("menu\n wait 2\n tap tab_button_deck");
    EXPECT_FALSE(game.GetCore().TutorialManager()->IsTutorialRunning());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
