// What the player chooses holds, and what others change comes by itself.

#include "player_tools.h"
#include "support/scripted_answers.h"

namespace {

TEST(Profile, IsFetchedOnlyWhenSomebodyElseHasChangedIt) {
  StartedGame game(Established);
  game.Run(6'000);
  ScriptedAnswers requests(game);
  game.Do("upgradecard c910009");
  game.Run(20'000);
  EXPECT_EQ(requests.Count("GetPlayer"), 0);

  game.Other("first").Request("UpdateAvatar", Json(R"({"imageUrl": "avatar3"})"));
  game.Run(6'000);
  EXPECT_EQ(game.User().Avatar(), "avatar3");
  game.Run(20'000);
  EXPECT_EQ(requests.Count("GetPlayer"), 1);
}

// The first answer is lost, so that its request comes again.
TEST(Decks, KeepTheNewestChoiceWhenAnAnswerIsLost) {
  for (const char* lost : {"SetDeckSlotCard", "SetCurrentDeck"}) {
    StartedGame game(Established);
    services::IBackend* server = nullptr;
    game.WithServer([&](services::IBackend& backend) { server = &backend; });
    bool isLost = false;
    game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
      if (isLost || TextOf(request.arguments["name"]) != lost) return std::nullopt;
      isLost = true;
      server->Serve(request);
      return services::MakeError(services::ErrorCode::ConnectionError, "lost");
    };
    User& user = game.User();
    user.CurrentDeck().PlayerSetCard(0, "c910023");
    user.CurrentDeck().PlayerSetCard(0, "c910028");
    user.CurrentDeck().PlayerSetCard(4, "c910033");
    user.SetCurrentDeckIndex(1);
    user.SetCurrentDeckIndex(2);
    auto chosen = [&] {
      return fmt::format("{} {}", user.CurrentDeckIndex(), fmt::join(user.GetDeck(0)->CardNames(), " "));
    };
    const std::string choice = chosen();
    for (int second = 0; second < 10; ++second) {
      game.Run(1'000);
      EXPECT_EQ(chosen(), choice) << lost << " after " << second;
    }
    game.Await(user.RefreshProfileAsync());
    EXPECT_EQ(chosen(), choice) << lost;
    game.TakeErrors();
  }
}

// A part of them is chosen when it is back again.
TEST(Choices, ReachTheServerHoweverLongTheLinkWasAway) {
  for (const std::int64_t span : {300, 60'000}) {
    StartedGame game(Established);
    const std::int64_t linkIsBackAt = base::SteadyNow() + span;
    game.intercept = [&](const services::Request&) -> std::optional<services::Outcome<Value>> {
      if (base::SteadyNow() >= linkIsBackAt) return std::nullopt;
      return services::MakeError(services::ErrorCode::ConnectionError, "no link");
    };
    User& user = game.User();
    user.CurrentDeck().PlayerSetCard(0, "c910023");
    base::Detach(user.SetCustomDataByKey("favTeam", "team02"));
    base::Detach(user.SetAvatar("avatar3"));
    game.Run(400);
    user.SetCurrentDeckIndex(1);
    base::Detach(user.SetCustomDataByKey("user-language-code", "de"));
    game.Run(span + 10'000);
    game.Await(user.RefreshProfileAsync());
    EXPECT_EQ(user.GetDeck(0)->CardNames().front(), "c910023");
    EXPECT_EQ(user.CurrentDeckIndex(), 1);
    EXPECT_EQ(TextOf(user.GetCustomData("favTeam")) + TextOf(user.GetCustomData("user-language-code")), "team02de");
    EXPECT_EQ(user.Avatar(), "avatar3");
    game.TakeErrors();
  }
}

}  // namespace
