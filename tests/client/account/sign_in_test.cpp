/*
 * Plays the account flows of a running client through its screens: registering an address, signing
 * in with a mailed code, linking identities, settling conflicts between two accounts and logging
 * out. The SignIn fixture records the account the client begins with, and its helpers drive the
 * screens up to the point where a test takes over. Tests then make chosen requests fail or pass
 * through `requests` and compare the account in use with the recorded one. Logged errors have to
 * be taken where a failure is expected, as leftovers count against the test. The last tests cover
 * the popup that invites a player to secure the account.
 */
#include "client/account/account_scene.h"
#include "client/app/menu/menu_view.h"
#include "client/screens/account/email_check.h"
#include "client/screens/account/provider_connectors.h"
#include "client/screens/account/provider_sign_in.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"
#include "support/direct_player.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

// The pairs mark where the rules end. Outer spaces and one closing dot are tolerated, two closing
// dots are not. Only the last label is barred from beginning or ending with a digit, so
// "1.b-2..c.d" passes and "x.1y" fails. Quotes allow an @ and a line break before the @ sign, but
// the break must be followed by a space.
TEST(EmailCheck, KnowsTheFormOfAnAddress) {
  for (const char* good : {"ann@example.org", " Ann.Lee+x@Mail.Example.ORG. ", "ü@münchen.de", "a@1.b-2..c.d",
                           R"("a b\"@"@x.y)", "\"a\r\n b\"@x.y"}) {
    EXPECT_TRUE(IsEmailAddress(good)) << good;
  }
  for (const char* bad : {"", "ann", "ann@org", "@x.y", ".a@x.y", "a..b@x.y", "a b@x.y", "a@-x.y", "a@x-.y", "a@x.1y",
                          "a@x.y1", "a@x.y..", "a@b@x.y", "😀@x.y", R"("a"b"@x.y)", "\"a\r\nb\"@x.y"}) {
    EXPECT_FALSE(IsEmailAddress(bad)) << bad;
  }
  // A hundred thousand labels followed by a bad last one: a check that recursed or went back for
  // each label would run out of stack or time here.
  std::string manyLabels = "a@";
  for (int i = 0; i < 100'000; ++i) manyLabels += "a.";
  EXPECT_FALSE(IsEmailAddress(manyLabels + "1"));
}

// AccountScene supplies the started game, the `requests` switchboard and the steps that open the
// settings and fill fields.
struct SignIn : AccountScene {
  // Needs two Play calls, because the argument of the second is built before it runs. In a single
  // script the code would be taken before the field had appeared, and so perhaps before the mail
  // was sent.
  void EnterMailedCode() {
    game.Play("until m_verificationCodeInputField\n wait 0.5");
    game.Play("type " + game.TakeMailedCode() + "\n key Return");
  }
  // Expects the settings to be open. The address is typed without a tap, so the form must give its
  // first field the focus, and Tab must lead to the name. The rewards screen that follows a
  // registration is closed here, and the highlighted toggle shows that the account is linked. A
  // failed ASSERT leaves only this helper, not the test that called it.
  void Register() {
    game.Play(R"(tap m_kalvonToggle
                 tap m_showRegisterScreenButton
                 type ann@example.org
                 key Tab
                 type ann
                 key Return)");
    EnterMailedCode();
    ASSERT_TRUE(game.WaitUntil([] { return ZarnChestRewardsUI::Instance()->IsBeingShown(); }));
    ZarnChestRewardsUI::Instance()->Close();
    game.Play("until m_kalvonToggle/m_highlight\n wait 1");
  }

  // Answers the identity provider's dialog with a name. It returns right after the Return key, so
  // the caller must wait for the outcome.
  void SignInAs(const std::string& toggle, const std::string& name) {
    game.Play("tap " + toggle + "\n until ServiceDialog/m_input\n type " + name + "\n key Return");
  }

  // Creates a second player on the same server and links the identity to that player. The copied
  // options get a profile folder of their own, otherwise Sam would start as this device's player.
  // The second client is gone when the function returns, while its account and link stay on the
  // server.
  void LetSamHold(services::IdentityProvider provider) {
    services::ServiceOptions options = UnityCore::Services().Options();
    options.profileFolder += "_sam";
    // The empty owner makes this a pointer that does not keep the hub alive. That suffices, since
    // the hosting client outlives `sam`.
    options.hub = {std::shared_ptr<void>(), UnityCore::Services().HostedHub()};
    DirectPlayer<StartedClient> sam(game, options);
    sam.Request("InitPlayer", Json(R"({"alias": "Sam"})"));
    // Must be the identity that the dialog yields for the name "sam", or MeetSam would link
    // without a conflict.
    game.Await(sam.Services().Accounts().LinkIdentity(provider, "local-sam"));
  }
  // Sam's account holds that identity, and this device's tries to link it.
  void MeetSam(const std::string& toggle, services::IdentityProvider provider) {
    LetSamHold(provider);
    SignInAs(toggle, "sam");
    game.Play("until OtherSide\n wait 0.5");
    EXPECT_EQ(game.Words("OtherSide/Alias"), "Sam");
    EXPECT_EQ(game.Words("ThisSide/Alias"), ownAlias);
    game.TakeErrors();  // a conflict is logged as one
  }
  // Takes the id from the server's account reply and not from PlayFabId(), so that a session left
  // in the other account shows up.
  std::string SessionAccount() { return game.Await(game.User().GetAccountInfo())->Result().accountId; }

  // Read while the fixture is built, before a test can change accounts, and const so that it stays
  // the point of comparison.
  const std::string ownId = game.User().PlayFabId(), ownAlias = game.User().Alias();
};

// Logging out restarts the client as a guest with another id. Signing in by address then conflicts
// with that guest, and the loop answers first with Cancel, which keeps the guest, and then with
// Yes, which brings the registered account back.
TEST_F(SignIn, AnAccountIsRegisteredLeftAndFoundAgainByItsAddress) {
  Register();
  game.Play("tap m_kalvonToggle\n tap m_loginSettingsPopup/m_rightOptionButton");
  game.AwaitRestart();
  const std::string guestId = game.User().PlayFabId();
  EXPECT_NE(guestId, ownId);

  for (const char* choice : {"m_conflictCancelButton", "m_conflictYesButton"}) {
    OpenSettings();
    game.Play("tap m_kalvonToggle\n tap m_showLoginScreenButton\n type Ann@\n key Return");
    game.Play("until \"Email is not valid\"\n type Example.org\n key Return");  // the field has the focus again
    EnterMailedCode();
    game.Play("until OtherSide\n wait 0.5");
    EXPECT_FALSE(game.Find("m_conflictNoButton").Get<Button>()->IsInteractable());
    game.Tap(choice);
    // Yes restarts the client, so the screens that the next line closes no longer exist. The
    // string_view makes this a comparison of text instead of pointers.
    if (choice == std::string_view("m_conflictYesButton")) break;
    game.Play("wait 2\n tap m_visualRootCodeVerification/CloseButton\n tap Settings/BackButton");
    EXPECT_EQ(SessionAccount(), guestId);
  }
  game.AwaitRestart();
  EXPECT_EQ(game.User().PlayFabId(), ownId);
}

// First come refusals made on the form itself, which must cost no request. Names of 2 and 26
// characters lie just outside the permitted 3 to 25.
TEST_F(SignIn, AFormSaysWhatIsWrongAndMailsOnlyToTheAddressThatWasSent) {
  game.Play("tap m_kalvonToggle\n tap m_showRegisterScreenButton");
  const std::tuple<const char*, std::string, const char*> kCases[] = {
      {"ann", "ann", "Email is not valid"},
      {"ann@example.org", "an", "A user name has 3 to 25 characters"},
      {"ann@example.org", std::string(26, 'a'), "A user name has 3 to 25 characters"}};
  for (const auto& [email, name, message] : kCases) {
    Write("m_emailRegisterInputField", email);
    Write("m_userNameRegisterInputField", name);
    game.Play("tap m_registerButton");
    EXPECT_EQ(game.Words("m_messageRegisterText"), message);
  }
  EXPECT_EQ(requests.Count("sendRegisterValidationCode"), 0);

  Write("m_userNameRegisterInputField", "ann");
  game.Find("m_registerButton").Get<Button>()->Press();
  Write("m_emailRegisterInputField", "victim@example.org");
  game.Play("until m_verificationCodeInputField\n wait 0.5");
  // "12a" fails for its letter, while "0042" has the right form and fails as a code.
  for (auto [code, message] :
       {std::pair{"12a", "The verification code must only contain numbers!"}, {"0042", "The code is wrong"}}) {
    Write("m_verificationCodeInputField", code);
    game.Play("tap m_verifyCodeButton\n wait 1");
    EXPECT_EQ(game.Words("m_messageVerificationCodeText"), message);
  }
  game.TakeErrors();
  // The refused code is still in the field, and EnterMailedCode only types. Without clearing and
  // tapping, the new digits would join the old ones or go nowhere.
  Write("m_verificationCodeInputField", "");
  game.Tap("m_verificationCodeInputField");
  EnterMailedCode();
  game.Wait(2);
  EXPECT_EQ(game.Await(game.User().GetAccountInfo())->Result().privateEmail, "ann@example.org");
}

// The name is refused only after the code has been accepted. The form must come back with its
// address, and another name must go through on the code already given, so the count of mails stays
// at 1.
TEST_F(SignIn, ATakenNameCanBeChangedWithoutASecondMail) {
  requests.Fail("AddUserNameAndPassword", services::ErrorCode::NameOrEmailTaken);
  game.Play(
      "tap m_kalvonToggle\n tap m_showRegisterScreenButton\n type ann@example.org\n key Tab\n type sam\n key Return");
  EnterMailedCode();
  game.Play("until \"Not today\"\n wait 0.5");
  EXPECT_EQ(game.Find("m_emailRegisterInputField").GetBelow<engine::TextInput>()->GetText(), "ann@example.org");
  requests.Pass("AddUserNameAndPassword");
  Write("m_userNameRegisterInputField", "ann");
  game.Play("tap m_registerButton\n wait 2");
  EXPECT_EQ(requests.Count("sendRegisterValidationCode"), 1);
  EXPECT_EQ(game.Await(game.User().GetAccountInfo())->Result().userName, "ann");
  game.TakeErrors();
}

// A 404 shows the text that came with the refusal, a 429 leaves the message empty, and a failure
// without a code asks for another try. Once requests pass again, the server itself answers that
// the address is unknown.
TEST_F(SignIn, AFormHasTheServersWordsForTheRefusalsThatItKnows) {
  game.Play("tap m_kalvonToggle\n tap m_showLoginScreenButton");
  Write("m_emailLoginInputField", "ann@example.org");
  for (auto [code, message] : {std::pair{404, "Not today"}, {429, ""}}) {
    requests.Refuse("sendRecoverValidationCode", code);
    game.Play("tap m_loginButton\n wait 1");
    EXPECT_EQ(game.Words("m_messageLoginText"), message) << code;
  }
  requests.Fail("sendRecoverValidationCode");
  game.Play("tap m_loginButton\n until \"Please try again.\" 20");
  requests.Pass("sendRecoverValidationCode");
  game.Play("wait 1\n tap m_loginButton\n until \"No account has this e-mail address\"");
  game.TakeErrors();
}

// The failed unlink must leave the player signed in: the error is logged, no restart begins and
// the name is still shown.
TEST_F(SignIn, ALogOutThatFailsRestartsNothing) {
  Register();
  requests.Fail("UnlinkCustomId");
  game.Play("tap m_kalvonToggle\n tap m_loginSettingsPopup/m_rightOptionButton\n wait 1");
  EXPECT_THAT(game.TakeErrors(), testing::Contains(testing::HasSubstr("Error: Not today")));
  EXPECT_FALSE(game.IsWaiting());
  EXPECT_EQ(game.Words("UserName/Value"), "ann");
}

TEST_F(SignIn, AToggleLinksAndUnlinksAndACancelledSignInAsksNothing) {
  for (const std::string toggle : {"m_facebookToggle", "m_googleToggle"}) {
    // The count runs on through both toggles, so each round compares with its own starting value.
    const int links = requests.Count("LinkIdentity");
    game.Play("tap " + toggle + "\n tap ServiceDialog/m_cancelButton\n wait 1");
    game.TakeErrors();
    EXPECT_EQ(requests.Count("LinkIdentity"), links);

    game.Play("tap Settings/BackButton");  // a second visit must not add a second action
    OpenSettings();
    SignInAs(toggle, "ann");
    // The second tap unlinks. The count has to rise by exactly one over linking and unlinking; two
    // actions on the toggle would send more.
    game.Play("until " + toggle + "/m_highlight\n tap " + toggle + "\n until " + toggle + "/m_normal");
    EXPECT_EQ(requests.Count("LinkIdentity"), links + 1);
  }
}

// The first Yes fails at LinkCustomId. The dialog has to stay usable, since the second Yes is
// tapped on the same button, and the restart then signs this device in as Sam.
TEST_F(SignIn, YesTakesTheDeviceToTheOtherAccountAlsoAtASecondTry) {
  MeetSam("m_facebookToggle", services::IdentityProvider::Facebook);
  requests.Fail("LinkCustomId");
  game.Play("tap m_conflictYesButton\n wait 1");
  requests.Pass("LinkCustomId");
  game.Play("tap m_conflictYesButton");
  game.AwaitRestart();
  EXPECT_EQ(game.User().Alias(), "Sam");
}

// No keeps this device's account and moves the identity to it. The sign-in back by device id fails
// at first, and the second tap must complete the move from wherever the first one stopped.
TEST_F(SignIn, NoTakesTheIdentityAlsoWhenItsFirstTryStoppedHalfWay) {
  MeetSam("m_facebookToggle", services::IdentityProvider::Facebook);
  requests.Fail("SignInWithCustomId");
  game.Play("tap m_conflictNoButton\n wait 1");
  requests.Pass("SignInWithCustomId");
  game.Play("tap m_conflictNoButton");
  game.AwaitRestart();
  game.TakeErrors();
  EXPECT_EQ(game.User().PlayFabId(), ownId);
  EXPECT_TRUE(game.Await(game.User().IsFacebookAccountLinked()));
}

TEST_F(SignIn, CancelNeverLeavesTheSessionInTheOtherAccount) {
  MeetSam("m_googleToggle", services::IdentityProvider::Google);
  game.Play("tap m_conflictCancelButton\n wait 2");
  EXPECT_EQ(SessionAccount(), ownId);
  EXPECT_TRUE(game.Sees("m_googleToggle/m_normal"));

  // This time the way back is blocked, so Cancel cannot simply return to the own account, and the
  // client starts anew instead.
  MeetSam("m_facebookToggle", services::IdentityProvider::Facebook);
  requests.Fail("SignInWithCustomId");
  const Ref<UnityCore> former = UnityCore::Instance();
  game.Play("tap m_conflictCancelButton");
  // The Ref turns false once the old core is destroyed. Requests may pass only after that,
  // otherwise the old core could still find its way back and the restart would go untested.
  ASSERT_TRUE(game.WaitUntil([&] { return !former; }));
  requests.Pass("SignInWithCustomId");
  game.AwaitMenu();
  game.TakeErrors();
  EXPECT_EQ(SessionAccount(), ownId);
}

// The three answers trace the whole cycle: cancelling reports "cancelled", accepting reports
// "linked", and the third call finds a link and removes it without a dialog, hence "wait 0".
TEST_F(SignIn, CallersWithoutAToggleHearOfEachOutcome) {
  std::string heard;
  const base::Subscription listening[] = {Authenticator::OnLinked.Add([&](auto) { heard += "linked "; }),
                                          Authenticator::OnUnlinked.Add([&](auto) { heard += "unlinked "; }),
                                          Authenticator::OnCanceled.Add([&](auto) { heard += "cancelled "; })};
  for (const std::string answer : {"tap ServiceDialog/m_cancelButton", "tap ServiceDialog/m_okButton", "wait 0"}) {
    // Started before the answer, because the flow opens the dialog, and awaited after it, because
    // it cannot end without one.
    const Task<> flow = Authenticator::EnterFacebookLogin();
    game.Play(answer);
    game.Await(flow);
  }
  game.TakeErrors();
  EXPECT_EQ(heard, "cancelled linked unlinked ");

  const Task<AutheticationResult> apple = AppleConnect::ToggleAuthentication();
  game.Play("tap ServiceDialog/m_okButton");
  EXPECT_EQ(game.Await(apple).resultCode, ResultCode::Linked);
  EXPECT_EQ(game.Await(AppleConnect::GetUserProfileData())->infoAliasData.alias, ownAlias);
}

// With Apple the conflict comes back as an error code instead of a dialog, and the profile read
// next is Sam's. UnlinkFromPlayFabAccount is expected to return false, yet afterwards the session
// is in the own account and the identity is linked to it.
TEST_F(SignIn, TheOtherPlatformsIdentityMovesBackToThisDevice) {
  LetSamHold(services::IdentityProvider::Apple);
  const Task<AutheticationResult> toggle = AppleConnect::ToggleAuthentication();
  game.Play("until ServiceDialog/m_input\n type sam\n key Return");
  EXPECT_EQ(game.Await(toggle).playFabErrorCode, services::ErrorCode::LinkedAccountAlreadyClaimed);
  EXPECT_EQ(game.Await(AppleConnect::GetUserProfileData())->infoAliasData.alias, "Sam");
  EXPECT_FALSE(game.Await(AppleConnect::UnlinkFromPlayFabAccount()));
  EXPECT_EQ(SessionAccount(), ownId);
  EXPECT_TRUE(game.Await(game.User().IsAppleAccountLinked()));
  game.TakeErrors();
}

// Without the login bonus and the banner, which would take their turns too.
void LetOnlyWelcomePopupsCome() {
  for (const char* others : {"ProgressPopups", "NewsPopups"}) engine::DestroyChildren(*engine::FindByName(others));
  ClientProgram::Get().popupsComeByThemselves = true;
}

// The cases fix the level at 3, to be crossed from below: 1 to 2 does not reach it, 3 to 5 begins
// on it, and 2 to 4 jumps over it. The inviting case comes last, as its popup stays open. Once a
// password is added, the same jump invites no more.
TEST(Welcome, ComesAtTheLevelAlsoWhenThatIsJumpedOver) {
  StartedClient game;
  LetOnlyWelcomePopupsCome();
  game.Step();
  for (auto [current, previous, invites] : {std::tuple{2, 1, false}, {5, 3, false}, {4, 2, true}}) {
    DeckManagementView::OnLevelUp.Raise(current, previous);
    game.Wait(1.5);
    EXPECT_EQ(game.Shows("Secure your account"), invites) << current;
  }
  game.Play("tap WelcomeLogin/Later\n gone WelcomeLogin/Later\n do addpwd ann ann@example.org not-a-secret\n wait 1");
  DeckManagementView::OnLevelUp.Raise(4, 2);
  game.Wait(1.5);
  EXPECT_FALSE(game.Shows("Secure your account")) << "it is secured";
}

TEST(Welcome, ComesAtTheStartAfterTheFirstRunAndGoesWithALink) {
  // Held back so that the setting is in place before the client reads it.
  StartedClient game({.start = false});
  engine::Settings::SetInt("FirstRunEnded", 1);
  game.Start();
  LetOnlyWelcomePopupsCome();
  // Closing the connect form must leave the popup standing, while a finished link removes it
  // without a tap on Later.
  game.Play(R"(tap WelcomePopup/m_kalvonToggle
               tap m_visualRootConnect/CloseButton
               tap WelcomePopup/m_facebookToggle
               tap ServiceDialog/m_okButton
               gone WelcomePopup/Later)");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
