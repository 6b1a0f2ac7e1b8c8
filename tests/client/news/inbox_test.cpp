#include "client/screens/news/inbox.h"

#include <gmock/gmock.h>
#include "client/furnish.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/inbox_message.h"
#include "client/screens/news/inbox_notice.h"

#include "client/engine.h"
#include "client/started_client.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

struct Mailbox : testing::Test {
  void StartWith(const char* moreMail = "[]") {
    game.EditData("backend/live.json", [&](base::Value& live) {
      const base::Value more = Json(moreMail);
      for (const base::Value& mail : more.Items()) live.Find("welcomeMail")->Add(mail);
    });
    game.Start();
  }
  void OpenInbox() { game.Play("until \"You have mail\"\ntap m_inboxButton\nuntil m_claimRewardButton"); }
  int Unread() { return game.User().Inbox().GetUnreadCount(); }

  StartedClient game{{.start = false}};
  ScriptedAnswers requests{game};
};

TEST_F(Mailbox, ARewardIsClaimedOnceAndItsBadgeGoes) {
  StartWith();
  OpenInbox();
  EXPECT_TRUE(game.Shows("A small gift") && game.Shows("Need help?"));
  game.Play("key Escape\nwait 1");
  EXPECT_EQ(Unread(), 1);  // the gift
  EXPECT_TRUE(ZarnInboxIntroductionBanner::WasSeen());

  requests.Refuse("ClaimItem", 500);
  game.Play("tap m_inboxButton\ntap m_claimRewardButton\ntap m_closeResponsePopupButton");
  game.TakeErrors();
  requests.Pass("ClaimItem");
  requests.ForgetCalls();
  game.Play("tap m_claimRewardButton");
  ZarnChestRewardsUI& opening = *ZarnChestRewardsUI::Instance();
  ASSERT_TRUE(game.WaitUntil([&] { return opening.IsBeingShown(); }));
  opening.Close();
  game.Play("wait 1\nuntil \"Need help?\"\ngone \"A small gift\" 0");
  game.Play("key Escape\nwait 1\ngone m_inboxButton");
  EXPECT_EQ(requests.Count("ClaimItem"), 1);
  EXPECT_EQ(game.User().Currency().GetCurrencyValue("CM"), 600);
  EXPECT_EQ(Unread(), 0);
}

TEST_F(Mailbox, ShowsEachKindOnceWhateverIsWrongWithItsNeighbours) {
  StartWith(R"([
      {"type": "DIVISION_REWARD", "payload": {"rewards": [{"groupId": "g", "rewardId": "divisionHigh", "divisionId": 0,
                                                           "rank": 2, "newSeasonId": "b", "previousSeasonId": "a"}]}},
      {"type": "KALVON_ADMIN_MESSAGE", "payload": {"title": "<size=900>Plain", "rewards": [],
          "message": "<type>Image</type><content>https://content.invalid/no.png</content><type>Text</type><content>After the gap</content>"}},
      {"type": "KALVON_CS_MESSAGE", "payload": {"title": "Sorry", "message": "Here", "rewards": [{},
          {"currency": [{"itemType": "currency", "itemId": "LG", "quantity": 77}]}]}}])");
  game.Play("tap m_inboxButton\nwait 0.1");
  InboxUI::Instance()->Show();  // while the first refresh runs
  game.Wait(2);

  std::string words;
  for (const Text* label : InboxUI::Instance()->GetObject().GetAllBelow<Text>()) words += label->Plain() + "|";
  for (const char* part : {"You finished 2nd.", "<size=900>Plain", "After the gap", "77", "A small gift"}) {
    EXPECT_THAT(words, testing::HasSubstr(part));
  }
  EXPECT_EQ(InboxUI::Instance()->GetObject().GetAllBelow<InboxMessageUI>(true).size(), 5u);
  game.TakeErrors();
}

TEST_F(Mailbox, SaysSoWhenThereIsNothingToShow) {
  StartWith();
  requests.Refuse("GetInboxMessages", 500);
  game.Play("tap m_inboxButton\nuntil \"No mail\"\ngone m_loading/m_canvasGroup");
  game.TakeErrors();
  EXPECT_EQ(InboxUI::Instance()->FormatTimespan(95'400'000, "{0}d {1}h {2}m"), "1d 2h 30m");
  EXPECT_EQ(InboxUI::Instance()->FormatTimespan(95'400'000, ""), "1.02:30:00");
}

TEST_F(Mailbox, ThePlainFormsShowTheirRewardAndTellOfASecondClaim) {
  StartWith(
      R"([{"type": "KALVON_ADMIN_MESSAGE", "payload": {"message": "", "rewards": [{"claimEvent": "gift", "rewardId": "wonGold"}]}}])");
  SDK::Inbox& inbox = game.User().Inbox();
  game.Await(inbox.UpdateMessages());
  SDK::InboxMessage gift;
  for (int i = 0; i < inbox.GetMessageCount(); ++i) {
    if (inbox.GetMessage(i)->payload["message"].As<std::string>() == "") gift = *inbox.GetMessage(i);
  }
  gift.textContents.clear();
  gift.iconFallback = SDK::InboxMessage::IconFallbackMode::ClanDefault;

  Object& view = Furnish("InboxMessageUIAdmin", {{"m_storeItemUIPrefab", ""}, {"m_rewardPrefab", ""}});
  game.Await(view.Get<InboxMessageUI>()->SetMessage(std::make_shared<SDK::InboxMessage>(gift)));
  EXPECT_FALSE(Furnished<Text>(view, "m_rewardName").text.empty());
  EXPECT_TRUE(Furnished<Image>(view, "m_icon").sprite);
  EXPECT_FALSE(game.Await(view.Get<InboxMessageUI>()->ClaimReward()).collection.Empty());
  EXPECT_FALSE(game.Sees("m_closeResponsePopupButton"));
  game.Await(view.Get<InboxMessageUI>()->ClaimReward());
  game.Play("until m_closeResponsePopupButton");
  game.TakeErrors();
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
