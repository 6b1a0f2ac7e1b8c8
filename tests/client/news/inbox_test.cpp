/*
 * Runs the inbox screen inside a whole client whose backend answers from editable data, so mails
 * have to be written into that data before the client starts. A test then plays taps and waits,
 * presses claims and compares unread counts, coins and the words on screen. Claims of season and
 * completionist rewards pass through the chest screen, which has to be closed before the inbox can
 * be used again. Other tests skip the screen, fetch a mail from the user's inbox and hand it
 * straight to one message view. The last one needs no mailbox at all and builds both its views and
 * its message by hand.
 */
#include "client/screens/news/inbox.h"

#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/app/core/device_settings.h"
#include "client/engine.h"
#include "client/furnish.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/inbox_message.h"
#include "client/screens/news/inbox_notice.h"
#include "client/started_client.h"
#include "client/ui/popups/fade_background.h"
#include "platform/engine/services/localization.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/inbox/message_rewards.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

// The client is created unstarted, so each test has to call StartWith before it plays anything.
struct Mailbox : testing::Test {
  // Takes a JSON array and appends its entries to the mails already in the backend data, which are
  // the gift and the help message. The default adds none. The edit comes before Start so that the
  // first fetch of mail already finds them.
  void StartWith(const char* moreMail = "[]") {
    game.EditData("backend/live.json", [&](base::Value& live) {
      const base::Value more = Json(moreMail);
      for (const base::Value& mail : more.Items()) live.Find("welcomeMail")->Add(mail);
    });
    game.Start();
  }
  // Waits for the notice of new mail before tapping, and returns only when a claim button is
  // there, so a caller may press it at once.
  void OpenInbox() { game.Play("until \"You have mail\"\ntap m_inboxButton\nuntil m_claimRewardButton"); }
  // The newest mail of that style, in a view of that class.
  Object& InPlainForm(std::string_view type, std::string_view style) {
    SDK::Inbox& inbox = game.User().Inbox();
    // The list has to be fetched before the search, which walks the messages from index 0 and
    // takes the first of the wanted style. The caller must have made sure that there is one.
    game.Await(inbox.UpdateMessages());
    int index = 0;
    while (inbox.GetMessage(index)->style != style) ++index;
    // The view gets a copy, so clearing the texts and changing the icon leaves the inbox's own
    // message as it was.
    const auto mail = std::make_shared<SDK::InboxMessage>(*inbox.GetMessage(index));
    mail->textContents.clear();
    mail->iconFallback = SDK::InboxMessage::IconFallbackMode::ClanDefault;
    Object& view = Furnish(type, {{"m_storeItemUIPrefab", ""}, {"m_rewardPrefab", ""}});
    // Awaited, so the labels and pictures are filled when the caller gets the view.
    game.Await(view.Get<InboxMessageUI>()->SetMessage(mail));
    return view;
  }
  int Unread() { return game.User().Inbox().GetUnreadCount(); }

  // Declared before the scripted answers, which are built on it. Members are destroyed in reverse,
  // so the client also outlives them.
  StartedClient game{{.start = false}};
  ScriptedAnswers requests{game};
};

// Goes through a refused claim and a repeated one, and checks that only the repeated one pays.
TEST_F(Mailbox, ARewardIsClaimedOnceAndItsBadgeGoes) {
  StartWith();
  OpenInbox();
  EXPECT_TRUE(game.Shows("A small gift") && game.Shows("Need help?"));
  game.Play("key Escape\nwait 1");
  // Two mails were on screen, and looking at them was enough for the help message. A mail with a
  // reward stays unread until it is claimed.
  EXPECT_EQ(Unread(), 1);  // the gift
  EXPECT_TRUE(ZarnInboxIntroductionBanner::WasSeen());

  requests.Refuse("ClaimItem", 500);
  game.Play("tap m_inboxButton\ntap m_claimRewardButton\nwait 1");
  game.TakeErrors();
  // The button stays locked after the refusal until the player has confirmed the message, so a
  // second tap can't send another claim meanwhile.
  EXPECT_FALSE(game.Find("m_claimRewardButton").Get<Button>()->IsInteractable());
  requests.Pass("ClaimItem");
  // The count is reset after the refused call, so the 1 expected at the end covers just what is
  // sent from here on.
  requests.ForgetCalls();
  game.Play("until \"Please try again.\"\ntap \"OK\"\ntap m_claimRewardButton");
  ZarnChestRewardsUI& opening = *ZarnChestRewardsUI::Instance();
  // An assertion that ends the test, because closing the chest makes sense only once it is shown.
  ASSERT_TRUE(game.WaitUntil([&] { return opening.IsBeingShown(); }));
  opening.Close();
  game.Play("wait 1\nuntil \"Need help?\"\ngone \"A small gift\" 0");
  // With nothing left to claim or read, the inbox button itself leaves the menu.
  game.Play("key Escape\nwait 1\ngone m_inboxButton");
  EXPECT_EQ(requests.Count("ClaimItem"), 1);
  EXPECT_EQ(game.Coins(), 600);
  EXPECT_EQ(Unread(), 0);
}

// The rewardId is also what the plain form prints as the reward's name in a later test.
constexpr char kCompletionistMail[] =
    R"([{"type": "COMPLETIONIST_REWARD", "payload": {"rewards": [{"rewardId": "silver", "claimEvent": "completionist"}]}}])";

TEST_F(Mailbox, TheRewardsOfASeasonAndOfACompletionistOpenAsChests) {
  StartWith(kCompletionistMail);
  // One week, 7 * 24 * 3600 = 604800 seconds. The division reward isn't among the mails given to
  // StartWith. It comes from the season that ends in this time.
  game.Skip(7 * 24 * 3600);
  // The reset is only started here. The script below gives it time to run and then waits for the
  // menu.
  base::Detach(UnityCore::ResetGame());
  game.Play("wait 1\nmenu\ntap m_inboxButton\nuntil \"Division reward\"\nkey Escape\nwait 1");
  EXPECT_EQ(Unread(), 3);  // the gift and these two can still be claimed
  game.Play("tap m_inboxButton");
  for (const char* title : {"Division reward", "Completionist reward"}) {
    game.Play(fmt::format("until \"{}\"", title));
    // Both mails have a button of the same name, so the search goes up from the title to its own
    // message and down again from there.
    const Object& mail = game.FindText(title).GetAbove<InboxMessageUI>()->GetObject();
    // Read anew for each mail, since the first chest has already changed the balance.
    const int coins = game.Coins();
    Furnished<Button>(mail, "m_claimRewardButton").Press();
    ZarnChestRewardsUI& opening = *ZarnChestRewardsUI::Instance();
    ASSERT_TRUE(game.WaitUntil([&] { return opening.IsBeingShown(); })) << title;
    opening.Close();
    game.Wait(2);
    // Only growth is checked, so the test doesn't depend on what the chest holds.
    EXPECT_GT(game.Coins(), coins) << title;
  }
  game.Play("until \"Already claimed\"\ngone \"Completionist reward\" 0");
}

// The language changes after the start and before the inbox opens, so a text fixed at the start
// would still be in the old one.
TEST_F(Mailbox, TheFirstMailsSpeakThePlayersLanguage) {
  StartWith();
  DeviceSettings::SetCurrentLocale("de");
  game.Play("tap m_inboxButton\nuntil \"Willkommen!\"\nuntil \"kleines Geschenk\"\nuntil \"Antworten findest du\"");
}

TEST_F(Mailbox, ClosedDuringAClaimItStaysClosed) {
  StartWith();
  OpenInbox();
  game.Wait(0.5);
  // Pressed directly instead of through a script, so no waiting lies between the press and the
  // closing below and the claim is still under way.
  game.Find("m_claimRewardButton").Get<Button>()->Press();
  FadeBackgroundUI::CloseLastPopupInStack();
  ZarnChestRewardsUI& opening = *ZarnChestRewardsUI::Instance();
  // The reward is still presented although its inbox is gone.
  ASSERT_TRUE(game.WaitUntil([&] { return opening.IsBeingShown(); }));
  opening.Close();
  // Closing the chest must not bring the inbox back. The last tap proves that nothing covers the
  // menu any more.
  game.Play("wait 1\ngone \"Need help?\" 0\ngone m_inboxButton\ntap MenuButton");
}

// The four mails here are a division result, one with a picture that can't be loaded, one whose
// message has no markup, and one whose first reward is empty. Each has to appear in spite of the
// others.
TEST_F(Mailbox, ShowsEachKindOnceWhateverIsWrongWithItsNeighbours) {
  StartWith(R"([
      {"type": "DIVISION_REWARD", "payload": {"rewards": [{"groupId": "g", "rewardId": "divisionHigh", "divisionId": 0,
                                                           "rank": 2, "newSeasonId": "b", "previousSeasonId": "a"}]}},
      {"type": "KALVON_ADMIN_MESSAGE", "payload": {"title": "<size=900>Plain", "rewards": [],
          "message": "<type>Image</type><content>https://content.invalid/no.png</content><type>Text</type><content>After the gap</content>"}},
      {"type": "KALVON_ADMIN_MESSAGE", "payload": {"message": "Words without a form"}},
      {"type": "KALVON_CS_MESSAGE", "payload": {"title": "Sorry", "message": "Here", "rewards": [{},
          {"currency": [{"itemType": "currency", "itemId": "LG", "quantity": 77}]}]}}])");
  game.Play("tap m_inboxButton\nwait 0.1");
  InboxUI::Instance()->Show();  // while the first refresh runs
  game.Wait(2);

  std::string words;
  // All labels are joined into one text, with a bar after each so that words of neighbours don't
  // run together.
  for (const Text* label : InboxUI::Instance()->GetObject().GetAllBelow<Text>()) words += label->Plain() + "|";
  // Rank 2 becomes "2nd", the size tag in a title is shown as plain characters, the text behind
  // the failed picture survives, and 77 is found behind the empty reward.
  for (const char* part :
       {"You finished 2nd.", "<size=900>Plain", "After the gap", "Words without a form", "77", "A small gift"}) {
    EXPECT_THAT(words, testing::HasSubstr(part));
  }
  // Four mails from above and the two of the welcome make 6. If the second Show had filled the
  // list again, there would be more.
  EXPECT_EQ(InboxUI::Instance()->GetObject().GetAllBelow<InboxMessageUI>(true).size(), 6u);
  game.TakeErrors();
}

TEST_F(Mailbox, SaysSoWhenThereIsNothingToShow) {
  StartWith();
  requests.Refuse("GetInboxMessages", 500);
  // After the failed fetch the player gets a message first and then an empty inbox, with the
  // loading sign gone.
  game.Play("tap m_inboxButton\nuntil \"try again\"\ntap \"OK\"\nuntil \"No mail\"\ngone m_loading/m_canvasGroup");
  game.TakeErrors();
  // 95,400,000 ms are one day of 86,400,000 and a rest of 9,000,000, which is 2 hours and 30
  // minutes. An empty format gives the days, a point and the time instead.
  EXPECT_EQ(InboxUI::Instance()->FormatTimespan(95'400'000, "{0}d {1}h {2}m"), "1d 2h 30m");
  EXPECT_EQ(InboxUI::Instance()->FormatTimespan(95'400'000, ""), "1.02:30:00");
}

TEST_F(Mailbox, ThePlainFormsShowTheirRewardAndTellOfASecondClaim) {
  StartWith(
      R"([{"type": "KALVON_ADMIN_MESSAGE", "payload": {"message": "", "rewards": [{"claimEvent": "gift", "rewardId": "wonGold"}]}}])");
  Object& view = InPlainForm("InboxMessageUIAdmin", "admin");
  EXPECT_FALSE(Furnished<Text>(view, "m_rewardName").text.empty());
  EXPECT_TRUE(Furnished<Image>(view, "m_icon").sprite);
  // The first claim hands back what was won and raises no popup. The second one, on the same view,
  // has to end in the response popup, so the absence is checked between the two.
  EXPECT_FALSE(game.Await(view.Get<InboxMessageUI>()->ClaimReward()).collection.Empty());
  EXPECT_FALSE(game.Sees("m_closeResponsePopupButton"));
  game.Await(view.Get<InboxMessageUI>()->ClaimReward());
  game.Play("until m_closeResponsePopupButton");
  game.TakeErrors();
}

TEST_F(Mailbox, ThePlainFormsOfAChallengeAndASeasonShowTheirChests) {
  StartWith(kCompletionistMail);
  game.Skip(7 * 24 * 3600);
  // The profile is refreshed without restarting the client. InPlainForm then fetches the mails,
  // among them the division reward of the week that was skipped.
  game.Await(game.User().RefreshProfileAsync());
  EXPECT_TRUE(Furnished<Image>(InPlainForm("InboxMessageDivision", "division"), "m_rewardImage").sprite);
  const Object& prize = InPlainForm("InboxMessageCompletionist", "completionist");
  EXPECT_EQ(Furnished<Text>(prize, "m_rewardName").text, "silver");
  EXPECT_TRUE(Furnished<Image>(prize, "m_rewardImage").sprite);
}

// The layout holds two bare message views that share one icon and one label for the date. The
// support form writes amounts into labels that already exist, while the gift form adds children to
// a container.
TEST(PlainMail, ListsTheLastAmountOfEachCurrencyAndEachItemOfAGift) {
  StartedClient game({.layout = R"(<object anchor="fill">
    <object name="Support">
      <InboxCSMessageUI m_currencies="Amounts/*" m_icon="../Icon" m_sent="../Sent" m_expiry="" m_claimRewardButton="" m_storeItemUIPrefab=""
          m_horizontalLayoutGroupPrefab="" m_textElementPrefab="" m_imageElementPrefab="" m_buttonElementPrefab=""/>
      <object name="Amounts"> <object><Text/></object> <object><Text/></object> </object>
    </object>
    <object name="Gift">
      <InboxMessageUIAdmin m_rewardContainer="Items" m_rewardPrefab="@screens/chests/RewardItem" m_rewardName="" m_rewardImage=""
          m_icon="../Icon" m_sent="../Sent" m_expiry="" m_claimRewardButton="Claim" m_storeItemUIPrefab=""
          m_horizontalLayoutGroupPrefab="" m_textElementPrefab="" m_imageElementPrefab="" m_buttonElementPrefab=""/>
      <object name="Items"/> <object name="Claim" template="ui/Button"/>
    </object>
    <object name="Icon"><Image/></object> <object name="Sent"><Text/></object>
  </object>)"});
  Object& views = game.OpenObject("test");
  const auto mail = std::make_shared<SDK::InboxMessage>();
  // The same currency comes twice, with 1 and then 7. The later amount replaces the earlier, so 7
  // is shown and not 8.
  mail->payload = Json(R"({"rewards": [{"claimEvent": "gift", "rewardId": "wonGold", "currency": [
      {"itemType": "currency", "itemId": "LG", "quantity": 1}, {"itemType": "currency", "itemId": "LG", "quantity": 7}]}]})");
  game.Await(views.FindBelow("Support")->Get<InboxMessageUI>()->SetMessage(mail));
  std::string amounts;
  for (const Text* label : views.FindBelow("Amounts")->GetAllBelow<Text>()) amounts += label->text + "|";
  // There are two labels and one currency. The first label is empty and leaves just its bar, the
  // second carries the amount.
  EXPECT_EQ(amounts, "|LG : 7|");

  // The gift form reads its items from this content, so it has to be set before the message is
  // handed over.
  mail->rewardContent = std::make_shared<SDK::AdminInboxMessageReward>(game.GetCore(), mail->payload["rewards"], true);
  game.Await(views.FindBelow("Gift")->Get<InboxMessageUI>()->SetMessage(mail));
  EXPECT_EQ(views.FindBelow("Items")->ChildCount(), mail->AdminRewardContent()->contents.Count());
  EXPECT_FALSE(views.FindBelow("Claim")->ActiveSelf());  // it claims itself
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
