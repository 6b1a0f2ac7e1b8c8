/*
 * Tests the search for an opponent, from single calls of the ticket service up to whole matches
 * against a Rival. The service test holds calls that are still under way and checks which others
 * are refused meanwhile, and how many requests are let through in a time window. The search tests
 * go through RequestNewMatch and step the game until a ticket, a match or the menu is reached.
 * WaitingTickets shows which tickets are still open at the backend, and WatchTickets shows which
 * ones the game has asked for.
 */
#include "platform/base/clock.h"
#include "rival.h"
#include "sdk/match/matchmaking_service.h"
#include "sdk/match/session_matchmaking.h"

namespace Kalvon::SDK {
namespace {

using Error = PlayfabMatchmakingErrorType;

// Asks the backend and not the game's own matchmaking service, so a ticket that the game no longer
// knows of would show up too.
std::vector<std::string> WaitingTickets(PlainGame& game) {
  return game.Await(game->Services().Matchmaking().ListTickets(game.User().EntityKey(), Rival::Queue)).Result();
}

// The tickets that the game asks for from now on.
std::shared_ptr<std::vector<Value>> WatchTickets(PlainGame& game) {
  // Shared with the interceptor, which stays in the game after this function has returned.
  auto tickets = std::make_shared<std::vector<Value>>();
  // Takes the place of any interceptor set before. Returning nullopt lets the request go on to the
  // backend, so watching changes nothing.
  game.intercept = [tickets](const services::Request& request) {
    if (request.operation == "CreateTicket") tickets->push_back(request.arguments);
    return std::nullopt;
  };
  return tickets;
}

TEST(MatchmakingService, KeepsMakingAndCancellingApartAndWithinTheLimit) {
  PlainGame game;
  PlayfabMatchmakingService& service = *game->MatchmakingService();
  const services::EntityKey player = game.User().EntityKey();
  const Value attributes = Value::Map({{"Version", "1"}});
  auto create = [&] { return service.CreateMatchmakingTicketAsync(player, attributes, 600, Rival::Queue); };
  auto cancel = [&] { return service.CancelAllMatchmakingTicketsForPlayerAsync(player, Rival::Queue, false); };

  EXPECT_EQ(game.Await(cancel()).errorType, Error::HasNoTickets);
  auto creating = create();
  // Read without Await: the refusal has to be there at once, while the first creation is still
  // under way.
  EXPECT_EQ(create().Result().errorType, Error::AlreadyDoingIt);
  EXPECT_EQ(cancel().Result().errorType, Error::IsCreatingTicket);
  EXPECT_TRUE(game.Await(creating).result);
  auto cancelling = cancel();
  EXPECT_EQ(create().Result().errorType, Error::IsCancellingTickets);
  EXPECT_EQ(game.Await(cancelling).errorType, Error::None);

  // The creation made at the start is still in the window. With the four calls that follow it
  // makes five, which is the limit, so the nine after them are refused at once. A call that ends
  // in TooManyTickets uses up a place as well.
  game.Run(30'000);
  EXPECT_EQ(game.Await(create()).errorType, Error::None);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(game.Await(create()).errorType, Error::TooManyTickets);
  for (int i = 0; i < 9; ++i) EXPECT_EQ(create().Result().errorType, Error::TooManyRequests);
  game.Run(30'000);  // the first has left the window, and those that were refused never counted
  // Takes the one place that has become free, so the next call is over the limit again.
  EXPECT_EQ(game.Await(create()).errorType, Error::TooManyTickets);
  EXPECT_EQ(create().Result().errorType, Error::TooManyRequests);

  // Creating and cancelling report an errorType, but asking for a ticket that does not exist
  // throws.
  EXPECT_THAT([&] { game.Await(service.GetMatchmakingTicketAsync("none", Rival::Queue)); },
              testing::ThrowsMessage<std::runtime_error>(testing::EndsWith("Error code:NotFound-9006\nHttp code:404")));
}

TEST(Matchmaking, AFourthMatchWithinAMinuteIsPlayedToo) {
  PlainGame game;
  Rival rival(game);
  const std::int64_t start = base::SteadyNow();
  for (int match = 1; match <= 4; ++match) {
    if (match == 4) {
      // Guards the premise of the test: unless the fourth match starts well within the same
      // minute, a pass would not show what the name says.
      ASSERT_LT(base::SteadyNow() - start, base::MinuteMs - 10'000);
    }
    rival.Play();
    ASSERT_TRUE(game->MatchController()) << match;
    game->ExitCurrentMatch();
    game.WaitForMenu();
    rival.Leave();
  }
}

TEST(Matchmaking, TheFirstTicketRefusesBotsAndTheNextAcceptsThem) {
  PlainGame game;
  auto tickets = WatchTickets(game);
  game->RequestNewMatch(Rival::Queue);
  const MatchmakingParameters& parameters = *game.Match().Setup()->matchmakingParameters;
  game.Run(1000);
  // A cast to a reference throws if the session is in any other state. The same search object is
  // used again at the end, after the second ticket.
  auto& search = dynamic_cast<OnlineSessionMatchmaking&>(game.Session().SessionState());
  EXPECT_GT(search.GetEstimatedTimeToFindOpponent().value_or(0), 0);

  ASSERT_TRUE(game.RunUntil([&] { return tickets->size() == 2; }));
  // The first ticket refuses bots with an explicit 0, while the second leaves the attribute out.
  // Their durations differ as well: the first gives up after MatchBotSeconds(1), the second after
  // the full ticket duration.
  EXPECT_EQ((*tickets)[0]["attributes"]["AllowBot"].As<int>(), 0);
  EXPECT_EQ((*tickets)[0]["giveUpSeconds"].As<int>(), parameters.MatchBotSeconds(1));
  EXPECT_FALSE((*tickets)[1]["attributes"].Find("AllowBot"));
  EXPECT_EQ((*tickets)[1]["giveUpSeconds"].As<int>(), parameters.ticketDurationSeconds);
  game.Run(40'000);
  // Late in the search there is no estimate at all, which is not the same as an estimate of 0.
  EXPECT_FALSE(search.GetEstimatedTimeToFindOpponent());
}

TEST(Matchmaking, WhatWaitsForTheMenuGoesOnWhenTheSearchIsCancelled) {
  PlainGame game;
  game->RequestNewMatch(Rival::Queue);
  int links = 0;
  // Has to wait for as long as the search runs, and then run exactly once when the cancellation
  // has led back to the menu.
  game->ExecuteAtMainMenu([&] { ++links; });
  game.Run(1500);
  EXPECT_EQ(links, 0);
  game.Do("cancel");
  game.Run(1500);
  EXPECT_EQ(links, 1);
}

TEST(Matchmaking, NoWayOfGivingUpLeavesATicketBehind) {
  const std::pair<const char*, std::function<void(PlainGame&)>> ways[] = {
      {"cancelled at once", [](PlainGame& game) { game->CancelMatchRequest(); }},
      {"paused at once", [](PlainGame& game) { game->ApplicationPause(true), game->ApplicationPause(false); }},
      {"cancelled while waiting", [](PlainGame& game) { game.Run(1500), game.Do("cancel"); }},
  };
  PlainGame game;
  // Set once for the three rounds. They share one game, so each round also starts from what the
  // way before it has left.
  game->MatchmakingService()->SetDebugBotSetting(DebugBotSetting::ForceBots);
  for (const auto& [name, giveUp] : ways) {
    game->RequestNewMatch(Rival::Queue);
    giveUp(game);
    EXPECT_TRUE(game.WaitForMenu(1500)) << name;
    // Gives a creation or cancellation that is still under way the time to finish; a ticket made
    // just after the player gave up would show only now.
    game.Run(500);
    EXPECT_THAT(WaitingTickets(game), IsEmpty()) << name;
  }
}

TEST(Matchmaking, ATicketOfAnEarlierRunIsTakenOverAndCancelled) {
  PlainGame game;
  const Value attributes = Value::Map({{"Version", "old"}});
  // Created at the backend directly, past the game's own service, so the game meets a ticket it
  // did not make, as after an earlier run. Its version is "old", and still the search has to find
  // it and the cancellation has to remove it.
  game.Await(game->Services().Matchmaking().CreateTicket(game.User().EntityKey(), attributes, 600, Rival::Queue));
  game->RequestNewMatch(Rival::Queue);
  game.Run(3000);
  EXPECT_THAT(game.TakeLog(), HasSubstr("Lost ticket found."));
  game->CancelMatchRequest();
  game.WaitForMenu();
  EXPECT_THAT(WaitingTickets(game), IsEmpty());
}

TEST(Matchmaking, GoesOnAfterALostConnection) {
  PlainGame game;
  Rival rival(game);
  game->RequestNewMatch(Rival::Queue);
  // Cut straight after the request, before the game is stepped, so the search itself has to get
  // over the loss for the match to come about.
  game.Hub().CutLinks(game.User().UserID());
  rival.Play();
  game.TakeErrors();
}

}  // namespace
}  // namespace Kalvon::SDK
