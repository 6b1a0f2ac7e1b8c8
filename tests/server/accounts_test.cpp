/*
 * Checks who may act for an account: tokens, bans, linked devices and identities, presence,
 * passwords and mailed codes. Every test runs its own Served world, whose clock is moved by hand.
 * Clients speak in two ways: Do runs a typed operation that fails with an ErrorCode, while Ask,
 * Payload and Code send a named request whose envelope carries a number such as 404. Sessions are
 * plain members, so a test can copy or swap them to pose as somebody else.
 */
#include <gmock/gmock.h>

#include "served.h"
#include "support/log_lines.h"

namespace server {
namespace {

using services::IdentityProvider;

// Takes the one mail out of the mailbox.
std::int64_t TakeMailedCode(const Served& world) {
  // Takes the first entry of the outbox, so a request must have mailed something before, and the
  // mail is removed so that the next call finds only the newer one.
  std::filesystem::path mail = *std::filesystem::directory_iterator(world.StateFolder() / "outbox");
  std::string text = base::ReadFile(mail).value();
  std::filesystem::remove(mail);
  // The code stands at the very end of the mail. stol skips leading white space and stops at the
  // first character that is no digit, so the seven characters may hold more than the number.
  return std::stol(text.substr(text.size() - 7));
}

TEST(Accounts, OnlyTheRightTokenOfTheRightKindLetsSomebodyIn) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), stranger = world.Visitor();
  auto script = [&] { return ErrorOf(stranger.Do(op::ExecuteScript, "GetPlayer", Value(), false)); };
  auto function = [&] {
    return ErrorOf(stranger.Do(op::ExecuteFunction, ann.session.entity, "GetBadges", Value(), false));
  };

  EXPECT_EQ(std::pair(script(), function()), std::pair(ErrorCode::NotAuthenticated, ErrorCode::NotAuthenticated));
  // The two tokens are swapped: both are genuine, but each is offered where the other kind
  // belongs, and each door answers with its own error.
  stranger.session.sessionTicket = ann.session.entityToken;
  stranger.session.entityToken = ann.session.sessionTicket;
  EXPECT_EQ(std::pair(script(), function()), std::pair(ErrorCode::InvalidSessionTicket, ErrorCode::EntityTokenInvalid));
  stranger.session = bob.session;
  // Bob's session is good for a script, but the function names Ann's entity, which his token does
  // not cover.
  EXPECT_EQ(std::pair(script(), function()), std::pair(0, ErrorCode::EntityTokenInvalid));
  // The call itself succeeds and the error lies inside the result, because GetBadges is no request
  // that ExecuteScript knows.
  EXPECT_EQ(bob.Do(op::ExecuteScript, "GetBadges", Value(), false).Result().error->error, "UnknownRequest");

  EXPECT_EQ(world.backend->OwnerOfRealtimeToken(ann.Do(op::GetRealtimeToken, "").Result()), ann.Id());
  EXPECT_EQ(world.backend->OwnerOfRealtimeToken(ann.session.sessionTicket), std::nullopt);

  // Bob's ticket, accepted above, must be refused after 31 days by a server that has started again
  // from its stored state.
  world.clock.Advance(31 * base::DayMs);
  world.Restart();
  EXPECT_EQ(script(), ErrorCode::InvalidSessionTicket);
}

TEST(Accounts, ABanShutsEveryDoorUntilItEnds) {
  Served world;
  Client ann = world.SignIn("device");
  std::string realtime = ann.Do(op::GetRealtimeToken, "").Result();
  Ban(*world.backend, ann.Id(), "Rude", base::UtcNow() + base::HourMs);
  // The details pair the reason with the end of the ban, one hour after the test clock's noon.
  EXPECT_EQ(ann.Do(op::GetSegments).Error().details, (services::ErrorDetails{{"Rude", {"2024-01-10 13:00 UTC"}}}));
  EXPECT_EQ(ErrorOf(ann.Do(op::SignInWithCustomId, "device", true)), ErrorCode::AccountBanned);
  EXPECT_EQ(world.backend->OwnerOfRealtimeToken(realtime), std::nullopt);

  // At the very moment of its end the ban no longer holds, and the old session works again without
  // a new sign-in.
  world.clock.Advance(base::HourMs);
  EXPECT_TRUE(ann.Do(op::GetSegments).Ok());
  // An end of 0 stands for a ban without end, not for one that is long over.
  Ban(*world.backend, ann.Id(), "Rude", 0);
  EXPECT_EQ(ann.Do(op::GetSegments).Error().details.at(0).second.at(0), "Indefinite");
}

TEST(Accounts, DevicesAndIdentitiesBelongToOneAccountWhichKeepsAWayIn) {
  Served world;
  Client ann = world.SignIn("phone"), bob = world.SignIn("tablet");
  EXPECT_EQ(ErrorOf(ann.Do(op::SignInWithCustomId, "unknown", false)), ErrorCode::AccountNotFound);
  EXPECT_EQ(ErrorOf(ann.Do(op::SignInWithIdentity, IdentityProvider::Google, "local-ann")), ErrorCode::AccountNotFound);
  // The phone is Ann's only way in, so it cannot be unlinked yet; the tablet is refused for
  // another reason, being Bob's.
  EXPECT_EQ(ErrorOf(ann.Do(op::UnlinkCustomId, "phone")), ErrorCode::WrongState);
  EXPECT_EQ(ErrorOf(ann.Do(op::UnlinkCustomId, "tablet")), ErrorCode::NotLinked);
  EXPECT_EQ(Text(ann.Payload("ResolveAccountLinkReward")["error"]), "Account not secured");

  EXPECT_EQ(ErrorOf(ann.Do(op::LinkIdentity, IdentityProvider::Google, "forged")), ErrorCode::InvalidCredentials);
  EXPECT_TRUE(ann.Do(op::LinkIdentity, IdentityProvider::Google, "local-ann").Ok());
  // An account holds one identity of a provider, so a second Google one is refused even though
  // nobody else has it.
  EXPECT_EQ(ErrorOf(ann.Do(op::LinkIdentity, IdentityProvider::Google, "local-other")), ErrorCode::WrongState);
  EXPECT_EQ(ErrorOf(bob.Do(op::LinkIdentity, IdentityProvider::Google, "local-ann")),
            ErrorCode::LinkedAccountAlreadyClaimed);

  for (int twice = 0; twice < 2; ++twice) {
    ann.Ask("ResolveAccountLinkReward");
    ann.Ask("ConnectAccountAchievement", R"({"account": "google"})");
  }
  // The 100 gems of a new player plus 15 and 5, each paid once: 120, where paying on both rounds
  // would give 140.
  EXPECT_EQ(ann.Gems(), 100 + 15 + 5);
  EXPECT_EQ(ann.Code("ConnectAccountAchievement", R"({"account": "facebook"})"), 404);

  // Without the last argument set, a device that belongs to somebody stays there; with it, the
  // device moves from Ann to Bob, and signing in with it leads to him.
  EXPECT_EQ(ErrorOf(bob.Do(op::LinkCustomId, "phone", false)), ErrorCode::LinkedIdentifierAlreadyClaimed);
  EXPECT_TRUE(bob.Do(op::LinkCustomId, "phone", true).Ok());
  EXPECT_EQ(world.SignIn("phone").Id(), bob.Id());
  services::AccountInfo left =
      bob.Do(op::SignInWithIdentity, IdentityProvider::Google, "local-ann").Result().accountInfo;
  EXPECT_EQ(left.accountId, ann.Id());
  EXPECT_TRUE(left.google && !left.hasCustomId);

  Client moving = world.Visitor();  // "Keep this player": the identity leaves the other one, also as his last
  moving.session = moving.Do(op::SignInWithIdentity, IdentityProvider::Google, "local-ann").Result();
  EXPECT_TRUE(moving.Do(op::UnlinkIdentity, IdentityProvider::Google).Ok());
  EXPECT_TRUE(bob.Do(op::LinkIdentity, IdentityProvider::Google, "local-ann").Ok());
}

TEST(Accounts, APlayerIsThereOnlyWhileHisLinkSpeaksForHim) {
  Served world;
  // The copy starts with Ann's session and receives another account's below, so the test can ask
  // about both.
  Client ann = world.NewPlayer(), bob = world.NewPlayer(), other = ann;
  auto lastSeen = [&](const Client& who) {
    Value query = Value::Map({{"playerIds", Value::List({who.Id()})}, {"keys", Value::List({"lastConnection"})}});
    return Text(bob.Payload("GetProfile", query)["profiles"].Items().at(0)["lastConnection"]);
  };
  other.session = ann.Do(op::SignInWithCustomId, "another device", true).Result();
  const std::string then = IsoTime(base::UtcNow());
  world.clock.Advance(base::MinuteMs);
  // Ann's last sign stays at the moment when the other account signed in through her client, while
  // that account is current a minute later. One request of hers brings her up to now again.
  EXPECT_EQ(lastSeen(ann), then);
  EXPECT_EQ(lastSeen(other), IsoTime(base::UtcNow()));
  ann.Ask("GetBadges");
  EXPECT_EQ(lastSeen(ann), IsoTime(base::UtcNow()));
}

TEST(Accounts, WhoTriesManyPasswordsWaitsAndTheOwnerDoesNot) {
  Served world;
  Client ann = world.NewPlayer(), eve = world.NewPlayer();
  ann.Do(op::AddUserNameAndPassword, "ann", "ann@example.org", "open sesame");
  auto signIn = [](const Client& who, const char* password) {
    return who.Do(op::SignInWithEmail, "ann@example.org", password);
  };
  for (int tries = 0; tries < 5; ++tries) EXPECT_FALSE(signIn(eve, "open").Ok());
  // The sixth try has the right password and still has to wait. Failures are held against the one
  // who tries, so Ann gets in at once with the same password.
  EXPECT_THAT(signIn(eve, "open sesame").Error().message, testing::HasSubstr("Wait"));
  EXPECT_TRUE(signIn(ann, "open sesame").Ok());
  world.clock.Advance(10'000);
  EXPECT_TRUE(signIn(eve, "open sesame").Ok());
}

TEST(Accounts, AMailedCodeWorksOnceForTenMinutesAndFiveTries) {
  Served world;
  Client ann = world.NewPlayer(), bob = world.NewPlayer();
  auto verify = [](const Client& who, std::int64_t code) {
    return who.Ask("verifyValidationCode", Value::Map({{"code", code}}));
  };
  auto send = [&](const char* request) {
    // The leading blank and the capitals are part of the test: the address must still be
    // recognised as Ann's.
    EXPECT_EQ(ann.Code(request, R"({"email": " Ann@Example.org"})"), 200);
    return TakeMailedCode(world);
  };
  EXPECT_EQ(ann.Code("sendRecoverValidationCode", R"({"email": "ann@example.org"})"), 404);

  std::int64_t code = send("sendRegisterValidationCode");
  // A code belongs to the player who asked for it. Bob's try does not use up one of Ann's five,
  // which all get 406 below; after them even the right code gets 410.
  EXPECT_EQ(Number(verify(bob, code)["code"]), 404);
  for (int wrong = 0; wrong < 5; ++wrong) EXPECT_EQ(Number(verify(ann, code + 1)["code"]), 406);
  EXPECT_EQ(Number(verify(ann, code)["code"]), 410);

  code = send("sendRegisterValidationCode");
  // One millisecond past the ten minutes, the right code is refused.
  world.clock.Advance(10 * base::MinuteMs + 1);
  EXPECT_EQ(Number(verify(ann, code)["code"]), 410);

  code = send("sendRegisterValidationCode");
  std::string secret = Text(verify(ann, code)["payload"]["secret"]);
  EXPECT_EQ(Number(verify(ann, code)["code"]), 404);

  // The secret won with the code serves as the password here, and the one from the recovery
  // replaces it further down.
  EXPECT_TRUE(ann.Do(op::AddUserNameAndPassword, "ann", "ann@example.org", secret).Ok());
  EXPECT_EQ(ann.Code("sendRegisterValidationCode", R"({"email": "ann@example.org"})"), 403);
  secret = Text(verify(ann, send("sendRecoverValidationCode"))["payload"]["secret"]);
  EXPECT_EQ(bob.Do(op::SignInWithEmail, "ANN@example.org", secret).Result().accountId, ann.Id());
}

TEST(Accounts, PasswordsAreCheckedAndNoFileOrLogHoldsASecret) {
  // Stands before the server so that the lines of its start are searched too.
  LogLines log;
  Served world;
  Client ann = world.SignIn("the-device-of-ann");
  EXPECT_TRUE(ann.Do(op::AddUserNameAndPassword, "ann", "ann@example.org", "open sesame").Ok());
  EXPECT_EQ(ErrorOf(ann.Do(op::AddUserNameAndPassword, "anne", "anne@example.org", "open sesame")),
            ErrorCode::WrongState);
  EXPECT_EQ(ErrorOf(ann.Do(op::SignInWithEmail, "ann@example.org", "open")), ErrorCode::InvalidCredentials);
  // An unknown address gets the same error as a wrong password, so the answer does not tell which
  // addresses have an account.
  EXPECT_EQ(ErrorOf(ann.Do(op::SignInWithEmail, "bob@example.org", "open sesame")), ErrorCode::InvalidCredentials);
  struct {
    const char *name, *email, *password;
    int error;
  } registrations[] = {{"ANN", "bob@example.org", "123456", ErrorCode::NameOrEmailTaken},
                       {"bob", "Ann@example.org", "123456", ErrorCode::NameOrEmailTaken},
                       {"bob", "bob@", "123456", ErrorCode::InvalidArguments},
                       {"bob", "bob@example.org", "12345", ErrorCode::InvalidArguments},
                       {"bob", "bob@example.org", "123456", 0}};
  // Names and addresses are compared without regard to case, and a password needs six characters.
  // The last row repeats a name and address from refused rows, so it succeeds only if a refusal
  // reserves nothing.
  for (const auto& [name, email, password, error] : registrations) {
    EXPECT_EQ(ErrorOf(ann.Do(op::RegisterUser, name, email, password)), error) << name << ' ' << email;
  }

  ann.Do(op::LinkIdentity, IdentityProvider::Apple, "local-ann");
  std::string secrets[] = {"the-device-of-ann",
                           "open sesame",
                           "local-ann",
                           ann.session.sessionTicket,
                           ann.session.entityToken,
                           ann.Do(op::GetRealtimeToken, "").Result(),
                           Text(ann.Payload("GetChatAccessToken")["token"])};
  std::string written = fmt::format("{}", fmt::join(log.Take(), "\n"));
  for (const auto& file : std::filesystem::directory_iterator(world.StateFolder())) {
    EXPECT_EQ(file.status().permissions(), std::filesystem::perms(0600)) << file;
    written += base::ReadFile(file).value();
  }
  // Proves that log and files were really gathered; with an empty text the search for secrets
  // would pass without checking anything.
  ASSERT_NE(written.find("ann@example.org"), written.npos);
  for (const std::string& secret : secrets) EXPECT_EQ(written.find(secret), written.npos) << secret;
}

}  // namespace
}  // namespace server
