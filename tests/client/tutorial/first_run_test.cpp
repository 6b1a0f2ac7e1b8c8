#include <gmock/gmock.h>

#include <random>

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "client/tutorial/coach_follower.h"
#include "client/tutorial/tutorial_utils.h"
#include "game/match/kalvon_game_match.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/file.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

struct NewPlayer : StartedClient {
  explicit NewPlayer(std::string tag = {})
      : StartedClient({.established = false,
                       .tag = tag,
                       .settings = base::Value::Map({{"skiptutorials", false}}),
                       .start = false}) {
    Begin();
  }

  // He does what is asked of him, and loses his match as soon as he has played a card.
  void GoOnUntil(
      const std::function<bool()>& isThere, const std::function<void()>& meanwhile = [] {}) {
    for (int turn = 0; !isThere(); ++turn) {
      if (turn == 300) return Play("list\n until NeverThere 0");
      meanwhile();
      if (!FollowCoach(*this)) AnswerScreen();
      Wait(0.5);
    }
  }
  void AnswerScreen() {
    const auto* hints = FindTutorialHandler<IJustInTimeHandler>();
    if (!TutorialMatch::IsOver() && !hints->LastCompletedJit().empty() &&
        GetCore().MatchController()->Teams()[1]->Score() < 50) {
      KalvonGameMatch::Current()->ForceOpponentTeamWin(User().UserID());
    } else if (Sees("m_settingSave") || (Sees("m_upgradeButton") && Shows("Level 2"))) {
      PressKey(engine::Key::Escape);  // he keeps his name; the card was upgraded before a restart
    }
    for (const char* choice : {"Team", "m_closeUpgradeButton", "m_screenInfo"}) {
      if (Sees(choice)) return TryTap(choice);
    }
  }
  void Restart() {
    base::Detach(UnityCore::ResetGame());
    Wait(0.5);
    WaitUntil([] { return UnityCore::HasInstance() && UnityCore::Instance()->MainMenuLoadedOnce(); }, 30);
  }

  static bool IsThrough() {
    return CurrentTutorialManager() && CurrentTutorialManager()->IsTutorialInProgress("BotsMatches");
  }
  void ExpectEachRewardOnce(int coinsWon = 0) {
    const SDK::CardStatus& finch = *User().CardCollection().GetCardStatus("c910009");
    EXPECT_EQ(finch.level, 2);
    EXPECT_EQ(finch.repetitions, 1);
    EXPECT_EQ(User().Currency().GetCurrencyValue("CM"), 530 + coinsWon);
    EXPECT_FALSE(GetCore().IsSimulatorDispatcher());
  }
};

TEST(FirstRun, LeadsANewPlayerToHisFirstOnlineMatch) {
  const std::string steps = base::ReadFile(DATA_FOLDER "/../tests/client/first_steps.txt").value();
  std::string script;
  for (std::string_view line : base::Split(steps, '\n')) {
    script += fmt::format("{}\n", line.starts_with("picture ") ? "" : line);
  }
  NewPlayer game;
  game.Play(script);
  game.ExpectEachRewardOnce(20);
  EXPECT_THAT(game.User().Alias(), testing::EndsWith("Robin"));
  EXPECT_FALSE(game.GetCore().TutorialManager()->IsTutorialRunning());
  EXPECT_THAT(game.TakeWarnings(), testing::IsEmpty());
}

TEST(FirstRun, GoesOnAfterARestartAtEveryStage) {
  NewPlayer game;
  for (const char* sight : {"m_dragLook", "m_screenInfo", "Team", "m_closeUpgradeButton", "m_settingSave"}) {
    game.GoOnUntil([&] { return game.Sees(sight); });
    game.Restart();
    ASSERT_TRUE(game.WaitUntil(TutorialUtils::OnFtue)) << sight;
  }
  game.GoOnUntil(NewPlayer::IsThrough);
  game.Wait(1);
  game.Restart();
  game.Play(R"(until "training match")");
  game.ExpectEachRewardOnce();
}

TEST(FirstRun, EndsWellWhenTapsLandAnywhere) {
  NewPlayer game;
  int escapes = 0;
  std::mt19937 random(std::getenv("SEED") ? std::atoi(std::getenv("SEED")) : 1);
  game.GoOnUntil(NewPlayer::IsThrough, [&] {
    for (int tap = 0; tap < 3; ++tap) game.TapAt(Vec2(random() % 540, random() % 960));
    if (game.Sees("m_upgradeButton") && escapes++ < 2) game.PressKey(engine::Key::Escape);
  });
  game.ExpectEachRewardOnce();
}

TEST(FirstRun, OnlyDevelopersCanSkipIt) {
  for (const std::string tag : {"", "dev"}) {
    NewPlayer game(tag);
    game.Play(R"(until "Welcome to the team!" 60)");
    for (int tap = 0; tap < 5; ++tap) game.Play("tap 10,10");
    EXPECT_EQ(TutorialUtils::OnFtue(), tag.empty());
    if (tag.empty()) continue;
    game.Play("menu\n wait 2\n tap tab_button_deck");
    EXPECT_FALSE(game.GetCore().TutorialManager()->IsTutorialRunning());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
