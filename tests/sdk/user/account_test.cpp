#include "platform/services/rooms.h"
#include "player_tools.h"
#include "sdk/core/settings_states.h"
#include "sdk/match/match_tracker.h"
#include "sdk/match/online_session.h"
#include "sdk/user/account_link_reward.h"
#include "sdk/user/login_process_state.h"
#include "server/server.h"

namespace {

// The player "first" has secured his account; "second" stands in the login state. Gives the id of the first.
std::string PrepareSecondDevice(StartedGame& game) {
  game.Do("addpwd robin robin@example.com hunter22");
  std::string id = game.User().PlayFabId();
  game.SwitchTo("second");
  game.Do("settings");
  game.Do("login");
  return id;
}

TEST(LoginProcess, AsksBeforeItMovesADeviceAndGoesBackOnNo) {
  StartedGame game;
  std::string robin = PrepareSecondDevice(game);
  std::string own = game.User().PlayFabId();

  EXPECT_THAT(game.Do("loginprocess robin@example.com hunter22"), HasSubstr("Replace the current account with: "));
  game.Run(20'000);  // the game's polls must not undo the sign-in while he thinks
  EXPECT_EQ(game.User().PlayFabId(), robin);
  game.Do("back");
  game.Do("alias");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Unknown command 'alias'")));
  ASSERT_TRUE(game.InState<LoginProcessState>());

  game.Do("no");
  EXPECT_FALSE(game.InState<LoginProcessState>());
  EXPECT_EQ(game.User().PlayFabId(), own);
  game.Restart();
  EXPECT_EQ(game.User().PlayFabId(), own);
}

TEST(LoginProcess, LeavesAtOnceWhenThereIsNothingToAsk) {
  StartedGame game;
  std::string robin = PrepareSecondDevice(game);

  EXPECT_THAT(game.Do("loginprocess robin@example.com hunter23"), Not(HasSubstr("hunter23")));
  EXPECT_THAT(game.TakeErrors(), Contains("Playfab LoginWithEmailAddress failed"));
  EXPECT_TRUE(game.InState<LoginState>() && !game.InState<LoginProcessState>());

  Lose(game, "GetAccountInfo", 1);
  game.Do("loginprocess robin@example.com hunter22");
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Error during command input handling")));
  EXPECT_FALSE(game.InState<LoginProcessState>());

  game.Restart();
  game.Do("addpwd sam sam@example.com hunter24");
  game.Do("unlinkdevice");
  EXPECT_FALSE(game.User().IsPlayfabIdLinkedToDevice());
  game.Do("settings");
  game.Do("login");
  game.Do("loginprocess robin@example.com hunter22");
  EXPECT_FALSE(game.InState<LoginProcessState>());
  EXPECT_TRUE(game.User().IsPlayfabIdLinkedToDevice());
  game.Restart();
  EXPECT_EQ(game.User().PlayFabId(), robin);
}

TEST(Account, WhoseDeviceHasMovedGetsTheOtherProfileAlsoWhenTheAnswersWereLost) {
  StartedGame game;
  PrepareSecondDevice(game);
  User& user = game.User();
  const std::string own = user.TitleInfo().titlePlayerAccount;
  game.Await(user.LoginWithEmailAsync("robin@example.com", "hunter22"));
  LoseAnswers(game, "LinkCustomId");
  game.Await(user.LinkDeviceToAccountAsync(true));
  game.intercept = nullptr;
  game.Await(user.LoginWithDeviceID(false));
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    if (TextOf(request.arguments["name"]).empty()) return std::nullopt;
    return services::MakeError(services::ErrorCode::ConnectionError, "lost");
  };
  game.Await(user.RequestPlayerProfile(true));
  game.intercept = nullptr;
  game.Run(120'000);
  game.TakeErrors();
  EXPECT_NE(user.TitleInfo().titlePlayerAccount, own);
}

// Signs in to the account of the first while the game still tries to do what the player has chosen without a link.
void LookWhileChoicesWait(StartedGame& game) {
  User& user = game.User();
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    // As a request does that is given up in the middle of the sign-in.
    if (request.operation == "GetAccountInfo") base::Detach(user.RefreshProfileAsync());
    const std::string name = request.arguments["name"].As<std::string>().value_or(request.operation);
    const char* const choices[] = {"UpdateAvatar", "SetCurrentDeck", "UnlockFreeChest", "StartPurchase"};
    if (std::ranges::count(choices, name) == 0) return std::nullopt;
    return services::MakeError(services::ErrorCode::ConnectionError, "no link");
  };
  base::Detach(user.SetAvatar("avatar3"));
  for (int choice : {1, 2}) user.SetCurrentDeckIndex(choice);  // the second waits for the first
  base::Detach(user.UnlockFreeChest());
  base::Detach(BuyCoins(game.GetCore()));
  game.Run(300);
  game.Await(user.LoginWithEmailAsync("robin@example.com", "hunter22"));
  game.TakeErrors();
  game.intercept = nullptr;
}

std::int64_t MarkOfSignedIn(StartedGame& game) { return FetchDocument(game)["mark"].As<std::int64_t>().value(); }

TEST(Account, ALookIntoAnotherOneLeavesBothAsTheyAre) {
  StartedGame game(Established);
  const std::string robin = PrepareSecondDevice(game);
  User& user = game.User();
  const std::string own = user.TitleInfo().titlePlayerAccount;
  MatchPlayed played;
  played.matchId = "m1";  // the server has not heard of its end yet
  game->MatchTracker()->RegisterNewMatch(played);
  LookWhileChoicesWait(game);
  const std::int64_t mark = MarkOfSignedIn(game);
  services::IRoomClient& rooms = game->OnlineMatchSession()->Client();
  rooms.Disconnect();
  game.Run(60'000);
  game.TakeErrors();
  EXPECT_NE(rooms.LocalPlayer().userId, robin);
  EXPECT_EQ(MarkOfSignedIn(game), mark) << "what was chosen before is not repeated in the other account";
  EXPECT_EQ(user.TitleInfo().titlePlayerAccount, own);

  EXPECT_FALSE(game.Await(user.SetCustomDataByKey("seen", true)).Succeeded());
  game.Await(user.RequestPlayerProfile(true));
  EXPECT_TRUE(game.Await(user.SetCustomDataByKey("seen", true)).Succeeded());
  EXPECT_EQ(FetchDocument(game)["customData"]["favteamNum"].As<int>(), 12);
}

TEST(Account, WhoMovesToItBringsNoChoicesAlong) {
  StartedGame game(Established);
  PrepareSecondDevice(game);
  const std::string own = game.User().TitleInfo().titlePlayerAccount;
  LookWhileChoicesWait(game);
  const std::int64_t mark = MarkOfSignedIn(game);
  game.Await(game.User().LinkDeviceToAccountAsync(true));
  game.Run(60'000);
  game.TakeErrors();
  EXPECT_NE(game.User().TitleInfo().titlePlayerAccount, own);
  EXPECT_EQ(MarkOfSignedIn(game), mark);
}

TEST(Account, ALostAnswerToItsRegistrationDoesNotMatter) {
  StartedGame game;
  LoseAnswers(game, "AddUserNameAndPassword");
  EXPECT_TRUE(Succeeded(game.Await(game.User().AddUserPassword("robin", " Robin@example.com", "hunter22"))));
  EXPECT_TRUE(game.User().IsLoggedinUsingEmail());
  game.intercept = nullptr;
  EXPECT_TRUE(Succeeded(game.Await(game.User().AddUserPassword("robin", "robin@example.com", "hunter22"))));
  EXPECT_FALSE(Succeeded(game.Await(game.User().AddUserPassword("robin", "robin@example.com", "another secret"))));
}

TEST(Account, OneThatCannotBeReadOnceDoesNotEndTheStart) {
  StartedGame game({.start = false});
  Lose(game, "GetAccountInfo", 1);
  game.Start();
  EXPECT_FALSE(game.TakeErrors().empty());
}

TEST(Account, ANewlyRegisteredOneTakesTheDeviceOnlyByForce) {
  StartedGame game;
  std::string guest = game.User().PlayFabId();
  game.Do("registeremail robin robin@example.com hunter22");
  game.Run(20'000);
  std::string registered = game.User().PlayFabId();
  EXPECT_NE(registered, guest);

  game.Do("linkdevice");
  EXPECT_FALSE(game.User().IsPlayfabIdLinkedToDevice());
  game.Do("linkdeviceforced");
  game.Restart();
  EXPECT_EQ(game.User().PlayFabId(), registered);
  EXPECT_EQ(game.User().CurrentPlayFabUsername(), "robin");
}

TEST(Account, SocialIdentitiesAreLinkedRewardedAndOpenItElsewhere) {
  StartedGame game;
  User* user = &game.User();
  std::string id = user->PlayFabId();
  EXPECT_TRUE(Succeeded(game.Await(user->LinkAppleAccount("local-robin"))));
  EXPECT_TRUE(game.Await(user->IsAppleAccountLinked()));
  EXPECT_FALSE(game.Await(user->HasSecuredAccount()));
  EXPECT_EQ(game.Await(user->ResolveAccountLinkReward())->error, "Account not secured");
  game.Await(user->RefreshProfileAsync());
  EXPECT_GT(Gems(game), 100);  // for the connection

  EXPECT_TRUE(Succeeded(game.Await(user->LinkFacebookAccount("local-Robin", true))));
  EXPECT_EQ(user->Alias(), "Robin");
  EXPECT_TRUE(game.Await(user->HasSecuredAccount()));
  EXPECT_FALSE(game.Await(user->ResolveAccountLinkReward())->rewards.Empty());
  EXPECT_TRUE(Succeeded(game.Await(user->UnlinkAppleAccount())));
  EXPECT_FALSE(game.Await(user->IsAppleAccountLinked()));

  game.SwitchTo("second");
  user = &game.User();
  EXPECT_EQ(game.Await(user->LinkFacebookAccount("local-Robin", true))->Error().code,
            services::ErrorCode::LinkedAccountAlreadyClaimed);
  EXPECT_FALSE(Succeeded(game.Await(user->LoginWithGoogleAccount("local-Robin"))));
  EXPECT_EQ(game.TakeErrors().size(), 2u);
  EXPECT_TRUE(Succeeded(game.Await(user->LoginWithFacebookAccount("local-Robin", false))));
  EXPECT_EQ(user->PlayFabId(), id);
  EXPECT_EQ(user->GetLoginType(), " facebook ");
}

TEST(Account, ASpoiledSessionRenewsItselfAndNoSecretIsLogged) {
  StartedGame game;
  std::string session = game.User().SessionId();
  Raised signIns(game->OnAuthenticated);
  game.Do("changesession");
  std::string log = game.Do("setalias Robin en");
  log += game.Do("user");
  EXPECT_EQ(game.User().Alias(), "Robin");
  EXPECT_EQ(signIns.Take(), 2);
  EXPECT_NE(game.User().SessionId(), session);
  EXPECT_THAT(log, HasSubstr("IsPlayfabIDLinkedToDevice: True"));
  EXPECT_THAT(log, Not(HasSubstr(game.User().SessionId())));
  EXPECT_THAT(log, Not(HasSubstr(game.User().DeviceID())));
}

TEST(Account, ABanDuringPlayIsToldWithItsReason) {
  StartedGame game;
  std::string reason;
  auto listener =
      game.User().OnBanned.Add([&](const services::ErrorDetails& details) { reason = details.at(0).first; });
  game.WithServer([&](services::IBackend& backend) { server::Ban(backend, game.User().PlayFabId(), "Cheating", 0); });
  base::Detach(game.User().RefreshProfileAsync());
  game.RunUntil([&] { return !reason.empty(); });
  EXPECT_EQ(reason, "Cheating");
  game.TakeErrors();
}

}  // namespace
