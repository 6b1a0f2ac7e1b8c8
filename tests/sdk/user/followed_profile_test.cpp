// What the player chooses holds, and what others change comes by itself.

#include "player_tools.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/clan.h"
#include "sdk/social/social_notifications.h"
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
TEST(Choices, KeepTheNewestWhenAnAnswerIsLost) {
  for (const char* lost : {"SetDeckSlotCard", "SetCurrentDeck", "UpdateAvatar"}) {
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
    base::Detach(user.SetAvatar("avatar2"));
    base::Detach(user.SetAvatar("avatar3"));
    auto chosen = [&] {
      return fmt::format("{} {} {}", user.Avatar(), user.CurrentDeckIndex(),
                         fmt::join(user.GetDeck(0)->CardNames(), " "));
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

std::string ShownClan(StartedGame& game) { return game.User().Clan()->ToString(); }

auto ClanNotices(StartedGame& game) { return game->NotificationTracker()->GetNotifications<ClanNotification>(); }

// The game asks for all that it shows of him, he chooses, and then comes what was true when it asked.
TEST(Choices, AreNotUndoneByAnswersThatWereSlow) {
  struct Choice {
    const char* name;
    std::function<void(StartedGame&)> make;
    std::function<std::string(StartedGame&)> shown;
  };
  const Choice choices[] = {
      {"team", [](auto& game) { game.Await(game.User().SetCustomDataByKey("favTeam", "team02")); },
       [](auto& game) { return TextOf(game.User().GetCustomData("favTeam")); }},
      {"avatar", [](auto& game) { game.Await(game.User().SetAvatar("avatar3")); },
       [](auto& game) { return game.User().Avatar(); }},
      {"name", [](auto& game) { game.Await(game.User().SetAlias("Robin", "en")); },
       [](auto& game) { return game.User().Alias(); }},
      {"card", [](auto& game) { game.User().CurrentDeck().PlayerSetCard(0, "c910023"); },
       [](auto& game) { return game.User().GetDeck(0)->CardNames().front(); }},
      {"deck", [](auto& game) { game.User().SetCurrentDeckIndex(1); },
       [](auto& game) { return std::to_string(game.User().CurrentDeckIndex()); }},
      {"left clan", [](auto& game) { game.Await(game.User().LeaveClan()); }, ShownClan},
      {"removed member", [](auto& game) { game.Await(game.User().KickOutMemberClan(game.Other("sam").Id())); },
       ShownClan},
      {"read badge", [](auto& game) { base::Detach(ClanNotices(game).front()->ClearAsync()); },
       [](auto& game) { return std::to_string(ClanNotices(game).size()); }},
  };
  for (const Choice& choice : choices) {
    StartedGame game(Established);
    User& user = game.User();
    game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:NZ");
    game.Other("sam").Request("JoinClan", Value::Map({{"id", user.Clan()->Id()}}));
    game.Await(user.RefreshClanAsync());
    game.Run(6'000);
    services::IBackend* server = nullptr;
    game.WithServer([&](services::IBackend& backend) { server = &backend; });
    std::map<std::string, services::Outcome<Value>> slow;
    bool hasChosen = false;
    game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
      const std::string name = TextOf(request.arguments["name"]);
      if (!name.starts_with("Get")) return std::nullopt;
      const std::string key = name + TextOf(request.arguments["argument"]["PlayFabId"]);
      if (!hasChosen) {
        slow.emplace(key, server->Serve(request));
        return services::MakeError(services::ErrorCode::ConnectionError, "not yet");
      }
      auto answer = slow.extract(key);
      return answer ? std::optional(answer.mapped()) : std::nullopt;
    };
    base::Detach(user.RefreshProfileAsync());
    base::Detach(user.RefreshClanAsync());
    base::Detach(user.Clan()->ListMembersAsync());
    base::Detach(game->NotificationTracker()->UpdateNotifications());
    game.Run(200);
    choice.make(game);
    game.Run(200);
    hasChosen = true;
    const std::string chosen = choice.shown(game);
    for (int tenths = 0; tenths < 80; ++tenths) {
      game.Run(100);
      EXPECT_EQ(choice.shown(game), chosen) << choice.name << " after " << tenths;
    }
    EXPECT_FALSE(slow.contains("GetPlayer")) << choice.name;
    game.Await(user.RefreshProfileAsync());
    EXPECT_EQ(choice.shown(game), chosen) << choice.name << " at the backend";
    game.TakeErrors();
  }
}

}  // namespace
