/*
 * Shows the client's popups in a small toolkit scene, without a menu or a match, and closes them
 * the ways a player can. A test opens a popup through its class, usually waits a few tenths of a
 * second until it can be touched, then taps or presses the back key and asks the scene which words
 * are left. The response, confirm and dialog popups are reached through Instance() and come with
 * the shared kSystemPopups layout. Open popups stand in one close stack, and the pages stay locked
 * until the last of them has gone.
 */
#include <gmock/gmock.h>

#include "client/furnish.h"
#include "client/ui/popups/confirm_popup.h"
#include "client/ui/popups/dialog.h"
#include "client/ui/popups/plain_popups.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/popup_container.h"
#include "client/ui/popups/popup_ui.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/popups/toast_popup.h"
#include "client/ui/popups/tutorial_popups.h"
#include "sdk/liveops/notifications/toaster.h"
#include "toolkit_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

// PleaseWaitPopup is spelled out here with its own canvas and root. The picture of the root is
// clear but takes touches, and the root is inactive until somebody waits.
constexpr char kSystemPopups[] = R"(
  <object template="popups/shared/Response"/> <object template="popups/shared/Confirm"/>
  <object template="popups/shared/Dialog"/>
  <object anchor="fill">
    <Canvas overrideSorting="true" sortingOrder="700"/> <PleaseWaitPopup/>
    <object name="m_visualRoot" anchor="fill" active="false"> <Image sprite="ui/plain" colour="clear" touches="yes"/> </object>
  </object>)";

TEST(Popups, TheBackKeyClosesOneAtATimeAndTheLastOneFreesThePages) {
  ToolkitScene scene(kSystemPopups);
  bool pagesMove = true;
  base::Subscription pages = NavigationLock::EnableNavigation().Add([&](bool enabled) { pagesMove = enabled; });
  ResponsePopup::Instance()->Show("First");
  ConfirmPopupUI::Instance()->Initialized({}, "Title", "Second");
  scene.Wait(0.3);
  {
    // The wait lasts as long as this scope. Escape pressed during it must leave Second open, and
    // the closing brace ends the wait before the key is pressed again.
    PleaseWaitPopup::Scope waiting;
    scene.PressKey(engine::Key::Escape);
    EXPECT_TRUE(scene.Shows("Second"));
  }
  EXPECT_FALSE(pagesMove);
  scene.PressKey(engine::Key::Escape);
  EXPECT_FALSE(scene.Shows("Second"));
  EXPECT_TRUE(scene.Shows("First"));
  EXPECT_FALSE(pagesMove);

  scene.PressKey(engine::Key::Escape);
  EXPECT_TRUE(FadeBackgroundUI::CloseStackIsEmpty());
  EXPECT_TRUE(pagesMove);
}

TEST(Popups, ATapBesideAResponseClosesItUnlessItHasNoButton) {
  ToolkitScene scene(kSystemPopups);
  int closed = 0;
  // The argument false takes the button away, and with it both ways out: neither the tap in the
  // corner nor the back key may run the callback.
  ResponsePopup::Instance()->Show("Wait here", false, [&] { ++closed; });
  scene.Wait(0.3);
  scene.TapAt({20, 20});
  scene.PressKey(engine::Key::Escape);
  EXPECT_EQ(closed, 0);

  // Takes over the popup while the first message is still open. The first callback must be dropped
  // and not run: closed is still 0 after the tap on the text and 1, not 2, after the tap beside
  // it.
  ResponsePopup::Instance()->Show("Done", [&] { ++closed; });
  scene.Wait(0.3);
  scene.TryTap("m_messageText");
  EXPECT_EQ(closed, 0);
  scene.TapAt({20, 20});
  EXPECT_EQ(closed, 1);
}

TEST(Popups, OnlyTheLatestQuestionIsAnswered) {
  ToolkitScene scene(kSystemPopups);
  std::string answered;
  // Both classes end up at the one Confirm popup of the layout, so the second question has to
  // replace the action, the words and the button label Leave of the first.
  ZarnConfirmPopupUI::Instance()->Initialized([&] { answered += "first"; }, "Title", "One?", "Leave");
  ConfirmPopupUI::Instance()->Initialized([&] { answered += "second"; }, "Title", "Two?");
  scene.Wait(0.3);
  EXPECT_FALSE(scene.Shows("Leave"));
  scene.Tap("m_okButton");
  EXPECT_EQ(answered, "second");
  EXPECT_FALSE(scene.Shows("Two?"));
}

TEST(Popups, TheActionOfADialogMayShowItAgain) {
  ToolkitScene scene(kSystemPopups);
  ZarnDialogUI& dialog = *ZarnDialogUI::Instance();
  // The left action shows the same dialog from within its own callback. The dialog therefore has
  // to finish closing before it runs the action, or it would hide the new question. The second
  // Show gives no right label, which must also remove that button.
  dialog.Show("Title", "Sure?", "Yes", "No", [&] { dialog.Show("Title", "Really?", "Yes"); }, {});
  scene.Wait(0.3);
  scene.Tap("m_leftButton");
  scene.Wait(0.3);
  EXPECT_TRUE(scene.Shows("Really?"));
  EXPECT_FALSE(scene.Sees("m_rightButton"));
}

TEST(Popups, TheInfoButtonDoesWhatTheLatestShowAsks) {
  ToolkitScene scene(R"(<object template="popups/shared/Info"/>)");
  auto& info = scene.The<ZarnInfoMsgAndButtonPopup>();
  info.ShowSimpleMessage("Errors/default_title", "Errors/default_msg", "Common/ok", false);
  info.ShowDropInfo();
  scene.Wait(0.3);
  scene.Tap("m_infoButton");
  EXPECT_TRUE(scene.Shows("What is inside?"));

  // The button was bound to the drop description a moment ago. A new simple message has to undo
  // that, or the tap would bring m_description up again.
  info.ShowSimpleMessage("Errors/default_title", "Errors/default_msg", "Common/ok");
  scene.Tap("m_infoButton");
  EXPECT_FALSE(scene.Sees("m_description"));
}

// The title is the object's name, so a test can look for Deck on the screen. Showing and hiding
// touch the active flag and not the parent, so bringing a content home is left to the container.
struct TitledContent : Component, IPopupContent {
  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override { SetActive(true); }
  void OnHideContent() override { SetActive(false); }
  std::string GetTitle() override { return GetObject().name; }
  bool IsPopupContent() override { return true; }
};

TEST(Popups, TheContainerGoesBackAndSendsEveryContentHome) {
  ToolkitScene scene(R"(<object name="Deck"/> <object name="Card"/> <object template="popups/shared/Container"/>)");
  auto& deck = scene.Named("Deck").Add<TitledContent>();
  auto& card = scene.Named("Card").Add<TitledContent>();
  auto& container = *ZarnPopupContainerUI::Instance();
  container.Show(deck);
  container.Show(card);
  scene.Wait(0.4);
  scene.Tap("m_backButton");
  EXPECT_TRUE(scene.Shows("Deck"));
  EXPECT_FALSE(scene.Sees("m_backButton"));

  // Showing the same content twice must not make it lose its home. The tap beside the container
  // closes everything at once, and Deck, which lay underneath, goes home too.
  container.Show(card);
  container.Show(card);
  scene.TapAt({20, 20});
  EXPECT_FALSE(scene.Sees("m_visualsContainer"));
  for (Component* content : {&deck, &card}) {
    EXPECT_EQ(content->GetObject().Parent(), &scene.root);
    EXPECT_FALSE(content->GetObject().ActiveSelf());
  }
}

TEST(Popups, OneThatIsOpenedWhileItClosesStaysOpen) {
  ToolkitScene scene(R"(<ZarnPopupAnimation m_pivot="." m_fadeBackground=""/>)");
  bool closed = false;
  scene.The<ZarnPopupAnimation>().PlayDisableAnimation([&] { closed = true; });
  // The opening cuts in after 0.1 seconds, while the closing is under way. It has to cancel the
  // closing together with its callback and bring the scale back to full size.
  scene.Wait(0.1);
  scene.The<ZarnPopupAnimation>().PlayEnableAnimation();
  scene.Wait(0.5);
  EXPECT_FALSE(closed);
  EXPECT_EQ(scene.root.LocalScale(), Vec3(1));
}

TEST(Popups, AToastIsBusyUntilItHasGone) {
  ToolkitScene scene(R"(<object template="popups/shared/Toast"/>)");
  auto& toast = scene.The<ToastPopupUI>();
  ASSERT_TRUE(toast.IsReady());
  toast.ShowToast({.message = "Saved"});
  scene.Wait(1);
  EXPECT_TRUE(scene.Shows("Saved"));
  EXPECT_FALSE(toast.IsReady());
  scene.Wait(2);
  EXPECT_TRUE(toast.IsReady());
}

TEST(Popups, ACoachsMessageClosesOnceAndLetsTheTouchThroughOnlyWhenSensitive) {
  for (bool sensitive : {false, true}) {
    ToolkitScene scene(
        R"(<object name="Below" template="ui/Button"/> <object template="popups/tutorial/ZarnInGamePopUp"/>)");
    int tapsBelow = 0, closed = 0;
    scene.Named("Below").Get<Button>()->clicked.Add(scene.root, [&] { ++tapsBelow; });
    auto& popup = scene.The<ZarnUIPopUp>();
    popup.CloseEvent.Add(scene.root, [&](UIElement&) { ++closed; });
    popup.Show("ftue/welcome_msg", "ftue/progressSubTitle07", ZarnUIPopUp::kTapToContinueKey, false);
    if (sensitive) popup.SetSensitive();
    scene.Wait(0.3);
    // The first tap closes the popup and the second falls while it is still going. Both are
    // swallowed or both reach the button below, hence 0 or 2, and the close event comes once
    // either way.
    scene.TryTap("Below");
    scene.TryTap("Below");
    scene.Wait(0.5);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(tapsBelow, sensitive ? 2 : 0);
  }
}

TEST(Popups, ATimedMessageClosesByItselfUnlessItHasNoTime) {
  for (const float closeTime : {0, 3}) {
    ToolkitScene scene(R"(<object template="popups/tutorial/ZarnPopUpTimed"/>)");
    scene.The<ZarnUITimedPopUp>().Show("Errors/default_msg", "", closeTime);
    // A time of 3 leaves the message up at 2.9 seconds and gone at 3.9; a time of 0 means that it
    // stays.
    scene.Wait(2.9);
    EXPECT_TRUE(scene.Shows("Please try again."));
    scene.Wait(1);
    EXPECT_EQ(scene.Shows("Please try again."), closeTime == 0);
  }
}

TEST(Popups, AnOptionRunsItsLatestActionAndHidesThePopup) {
  ToolkitScene scene(R"(<object template="popups/shared/Options"/>)");
  std::string chosen;
  for (const std::string action : {"former", "latest"}) {
    // The popup is shown twice without being closed. The action is replaced and not added to, or
    // the tap would yield formerlatest.
    scene.The<ZarnPopupUI>().Show("Title", "Which?", "Left", "Right", nullptr, [&, action] { chosen += action; });
  }
  scene.Wait(0.3);
  scene.Tap("m_rightOptionButton");
  EXPECT_EQ(chosen, "latest");
  EXPECT_FALSE(scene.Shows("Which?"));
}

TEST(Popups, ThePlainOnesShowTheirWordsAndCloseByTheirButtons) {
  ToolkitScene scene;
  auto& content = scene.root.Add<TitledContent>();
  struct Case {
    const char *type, *body, *button, *label, *words;
    std::function<void(Object&)> show;
  };
  // The words tell how a type treats its texts: UIPopUp and UISimplePopUp trim the blanks,
  // ZarnUISimplePopUp looks its keys up, so Common/ok becomes OK, and PopupContainerUI asks the
  // content for its title.
  for (const Case& each : std::vector<Case>{
           {"DialogUI", "m_visuals", "m_leftButton", "m_description", "Hello",
            [](Object& popup) { popup.Get<DialogUI>()->Show("Title", "Hello", "OK"); }},
           {"UIPopUp", "m_visualRoot", "m_closeResponsePopupButton", "m_messageText", "Hello",
            [](Object& popup) { popup.Get<UIPopUp>()->Show("Title", " Hello "); }},
           {"UISimplePopUp", "m_visualRoot", "m_closeResponsePopupButtonWithText", "m_buttonText", "On",
            [](Object& popup) { popup.Get<UISimplePopUp>()->Show("Hello", " On "); }},
           {"ZarnUISimplePopUp", "m_visualRoot", "m_closeResponsePopupButtonWithText", "m_buttonText", "OK",
            [](Object& popup) { popup.Get<ZarnUISimplePopUp>()->Show("Errors/default_msg", "Common/ok"); }},
           {"PopupContainerUI", "m_visualsContainer", "m_closeButton", "m_title", scene.root.name.c_str(),
            [&](Object& popup) { popup.Get<PopupContainerUI>()->Show(content); }},
       }) {
    SCOPED_TRACE(each.type);
    Object& popup = Furnish(each.type, {{"m_fadeUIElement", ""}});
    scene.Step();
    each.show(popup);
    EXPECT_TRUE(popup.FindBelow(each.body)->ActiveSelf());
    EXPECT_EQ(Furnished<Text>(popup, each.label).text, each.words);
    // No frame passes between the press and the check, so these popups have to close at once,
    // without a closing animation.
    Furnished<Button>(popup, each.button).Press();
    EXPECT_FALSE(popup.FindBelow(each.body)->ActiveSelf());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
