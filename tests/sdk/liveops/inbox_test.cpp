/*
 * Tests the player's inbox and the gifts that claim themselves. Messages come either from the
 * simulated server or from a canned answer for GetInboxMessages, and are then read through Inbox.
 * Automatic claims are started by badges, so those tests list a badge, run the clock and count the
 * ClaimItem requests. A canned answer stays in force until it is replaced or cleared, and it
 * decides whether a claim is repeated or given up.
 */
#include "sdk/liveops/inbox/inbox.h"

#include "live_game.h"
#include "sdk/liveops/inbox/inbox_message.h"

namespace {

// Takes the messages as the text of a JSON array. Later updates get the same messages until the
// canned answer is cleared.
void Deliver(LiveGame& game, const std::string& messages) {
  game.answers["GetInboxMessages"] = R"({"code": 200, "message": "", "payload": {"inboxMessages": )" + messages + "}}";
  game.Await(game.User().Inbox().UpdateMessages());
}

// "title=Hi body=<Key>": angle brackets for the key of a text.
std::string TextsOf(const InboxMessage& message) {
  std::vector<std::string> parts;
  for (const InboxMessageText& text : message.textContents) {
    parts.push_back(text.id + "=" + (text.localized ? "<" + text.content + ">" : text.content));
  }
  return fmt::to_string(fmt::join(parts, " "));
}

// The simulated server has no message "m", so without a canned answer for ClaimItem the claim of
// this badge ends in NOT_FOUND.
constexpr const char* SelfClaimingBadge = R"([{"_id": "b", "type": "INBOX_NEW_MESSAGE", "payload":
    {"inboxId": "m", "type": "KALVON_ADMIN_MESSAGE", "autoClaim": true, "claimEvent": "gift"}}])";

TEST(Inbox, GivesEachTypeOfMessageItsTextsAndLoadsEachSenderOnce) {
  LiveGame game;
  OtherPlayer& robin = game.Other("robin");
  robin.Request("SetAlias", Json(R"({"DisplayName": "Robin", "Language": "en"})"));
  const std::string from = R"("playerId": ")" + robin.Id() + R"(", "clanId": "")";
  // Pairs of a message's members and the texts expected from it. An empty clanId gives an empty
  // subtitle, not a missing one. In the leader's message the inner <br> becomes a line break,
  // while the one at the end and the {0} stay as written.
  const std::pair<std::string, std::string> cases[] = {
      {R"("type": "ACHIEVEMENTS_REWARD")", ""},
      {R"("payload": {"message": "Hi"})", "body=Hi"},
      {R"("type": "KALVON_CS_MESSAGE", "payload": {"message": "Hi"})",
       "title=<InboxKalvonCsMessageTitle> subtitle=<InboxKalvonCsMessageSubTitle> "
       "subject=<InboxKalvonCsMessageSubject> body=Hi"},
      {R"("type": "FRIENDS_NEW_FRIEND_ADDED", "payload": {)" + from + "}",
       "title=Robin subtitle= subject=<InboxFriendsNewFriendAddedSubject> body=<InboxFriendsNewFriendAddedBody>"},
      {R"("type": "CLANS_PLAYER_LEFT", "payload": {)" + from + "}",
       "title=Robin subtitle= body=<InboxClansPlayerLeftBody>"},
      {R"("type": "CLANS_LEADER_MESSAGE", "payload": {"message": "Today<br>Win {0}<br>", )" + from + "}",
       "title=Robin subtitle= body=Today\nWin {0}<br>"},
  };
  std::vector<std::string> entries;
  for (const auto& [entry, texts] : cases) {
    entries.push_back(R"({"_id": "m", "createdAt": "2026-01-01", )" + entry + "}");
  }
  // Leaves only the requests of this update to be counted below.
  game.sent.clear();
  Deliver(game, fmt::format("[{}]", fmt::join(entries, ",")));

  const Inbox& inbox = game.User().Inbox();
  ASSERT_EQ(inbox.GetMessageCount(), std::ssize(cases));
  for (int i = 0; i < inbox.GetMessageCount(); ++i) EXPECT_EQ(TextsOf(*inbox.GetMessage(i)), cases[i].second);
  // In these two the body is a key, and the sender's name goes along as the argument for its text.
  for (int withName : {3, 4}) EXPECT_THAT(inbox.GetMessage(withName)->textContents.back().args, ElementsAre("Robin"));
  // Three messages come from Robin, yet his profile is asked for once.
  EXPECT_EQ(game.sent["GetPlayer"].size(), 1u);
}

TEST(Inbox, ShowsALeadersWordsPlainlyWithHisClanAndLosesNoGiftAmongThem) {
  LiveGame game;
  OtherPlayer& robin = game.Other("robin");
  robin.Request("SetAlias", Json(R"({"DisplayName": "Robin", "Language": "en"})"));
  const Value founded = robin.Request("CreateClan", Json(R"({"name": "Owls", "description": "Ours", "public": true,
      "metadata": {"avatar": " owl "}, "trophyJoinRequirement": 0})"));
  const std::string clanId = base::TextOf(founded["payload"]["clan"]["_id"]);
  game.Do("joinclan " + clanId);
  // With the two welcome messages these would make 102, but the inbox holds 101. One had to give
  // way, and the claim at the end shows that it was not the gift.
  for (int i = 0; i < 100; ++i) {
    robin.Request("CreateClanInboxMessages", Value::Map({{"clanId", clanId}, {"message", "<b>Win</b>"}}));
  }

  Inbox& inbox = game.User().Inbox();
  game.Await(inbox.UpdateMessages());
  ASSERT_EQ(inbox.GetMessageCount(), 101);
  EXPECT_EQ(TextsOf(*inbox.GetMessage(0)), "title=Robin subtitle=Owls body=<b>Win</b>");
  // The mode keeps the <b> of a leader from being taken as formatting; the reader sees the
  // characters themselves.
  EXPECT_THAT(inbox.GetMessage(0)->textContents,
              Each(testing::Field(&InboxMessageText::mode, InboxTextMode::PlainText)));
  // The clan's avatar was given as " owl ", so the blanks around it have been cut off.
  EXPECT_EQ(inbox.GetMessage(0)->icon, "owl");

  const auto gift = inbox.GetMessage(100);
  ASSERT_TRUE(gift->rewardContent);
  EXPECT_TRUE(game.Await(gift->rewardContent->ClaimReward(gift->id)).Succeeded());
}

TEST(Inbox, LosesOnlyTheDamagedMessageAndMixesNoTwoUpdates) {
  LiveGame game;
  // The 7 is dropped with the one error. Message "a" stays in spite of its unknown type and
  // unreadable date, which makes "b" the second of two.
  Deliver(game, R"([7, {"_id": "a", "type": "UNKNOWN", "createdAt": "yesterday"},
    {"_id": "b", "type": "KALVON_ADMIN_MESSAGE", "createdAt": "2026-01-01", "payload": {"message": "", "rewards": [
      {"rewardId": "gold", "claimEvent": "x", "currency": [{"itemId": "CM", "quantity": 5}, {"quantity": 1}]},
      {"rewardId": "silver", "claimEvent": "x"}]}}])");
  EXPECT_THAT(game.TakeErrors(), SizeIs(1));
  Inbox& inbox = game.User().Inbox();
  ASSERT_EQ(inbox.GetMessageCount(), 2);
  const AdminInboxMessageReward* reward = inbox.GetMessage(1)->AdminRewardContent();
  // Each reward adds a chest with its id and then its currencies: gold, 5 CM, silver. The currency
  // without an itemId is left out.
  EXPECT_THAT(reward->contents.Items(),
              ElementsAre(Item{"chest", "gold", 1}, Item{"currency", "CM", 5}, Item{"chest", "silver", 1}));
  EXPECT_EQ(reward->RewardId(), "gold");

  // From here on the server answers itself.
  game.answers.clear();
  // The second update starts while the first is open. Awaiting the second must also see the first
  // done, and their results must not add up to four messages.
  const base::Task<> first = inbox.UpdateMessages(), second = inbox.UpdateMessages();
  game.Await(second);
  EXPECT_TRUE(first.Done());
  EXPECT_EQ(inbox.GetMessageCount(), 2) << "the two welcome messages";
}

TEST(Inbox, KeepsAGiftUnreadUntilItIsClaimedAndGrantsItOnce) {
  LiveGame game;
  Inbox& inbox = game.User().Inbox();
  game.Do("inboxupdate");
  EXPECT_THAT(game.Do("inboxcount"), HasSubstr("unread: 2 cached: 2"));
  game.Do("inboxclear");
  // Finds the gift by its content, so the order of the two welcome messages does not matter.
  const auto gift = inbox.GetMessage(inbox.GetMessage(0)->rewardContent ? 0 : 1);
  // inboxclear has marked the other message as read; the unclaimed gift stays unread.
  EXPECT_EQ(inbox.GetUnreadCount(), 1);
  EXPECT_TRUE(inbox.IsUnread(gift.get()));

  const int coins = game.Coins();
  // Both claims leave before either is answered, so the server has to decide: the first succeeds,
  // the second conflicts.
  const auto first = gift->rewardContent->ClaimReward(gift->id), second = gift->rewardContent->ClaimReward(gift->id);
  EXPECT_TRUE(game.Await(first).Succeeded());
  EXPECT_EQ(game.Await(second).code, ResponseCode::CONFLICT);
  EXPECT_EQ(game.Await(gift->rewardContent->ClaimReward(gift->id)).code, ResponseCode::CONFLICT);
  EXPECT_THAT(game.TakeErrors(), Contains("Failed to claim rewards!"));
  EXPECT_EQ(game.sent["ClaimItem"].size(), 2u) << "the third knew from the profile";
  // The gift is worth 100 coins, and three claims have granted it once.
  EXPECT_EQ(game.Coins(), coins + 100);
  EXPECT_THAT(game.itemSources, ElementsAre("InboxAdminReward"));

  game.Do("inboxclear");
  EXPECT_EQ(inbox.GetUnreadCount(), 0);
}

TEST(AutoClaims, GrantAGiftOnceThoughEveryPollListsIt) {
  LiveGame game(false);
  game.EditData("backend/live.json",
                [](Value& live) { Value(live["welcomeMail"].Items()[0]["payload"]).Set("autoClaim", true); });
  game.Start();
  // Twelve seconds hold two polls at five seconds each, and the six after the restart one more.
  // The single ClaimItem is counted over both runs.
  game.Run(12'000);
  game.Restart();
  game.Run(6000);
  EXPECT_EQ(game.sent["ClaimItem"].size(), 1u);
  EXPECT_THAT(game.itemSources, ElementsAre("InboxAutoClaimReward"));
}

TEST(AutoClaims, RepeatAFailedClaimInOneLoopAndEndAtAConflict) {
  LiveGame game;
  game.answers["ClaimItem"] = Refusal(500);
  game.ListBadges(SelfClaimingBadge);
  game.Run(30'000);
  // Claims leave at 0, 0.5, 1.5, 3.5, 7.5 and then every 4 seconds up to 27.5, which makes ten. A
  // second loop, started by a poll that lists the badge again, would go well beyond that.
  EXPECT_THAT(game.sent["ClaimItem"].size(), AllOf(Ge(9u), Le(10u))) << "after 0.5, 1, 2, and then every 4 seconds";
  EXPECT_THAT(game.Do("inboxclear"), HasSubstr("id: m contains unclaimed rewards"));

  game.answers["ClaimItem"] = Refusal(409);
  // With the badge off the list no poll can start a new claim, so the one request counted below
  // comes from the loop already running. The conflict ends it, and no items are reported.
  game.ListBadges("[]");
  game.sent.clear();
  game.Run(30'000);
  EXPECT_EQ(game.sent["ClaimItem"].size(), 1u);
  EXPECT_THAT(game.itemSources, IsEmpty());
  game.TakeErrors();
}

TEST(AutoClaims, EndAtADefiniteRefusalAndWithThePlayer) {
  LiveGame game;
  game.ListBadges(SelfClaimingBadge);  // the server knows no such message
  // The claim goes on without its badge, and no later poll can begin another one.
  game.ListBadges("[]");
  game.Run(10'000);
  EXPECT_EQ(game.sent["ClaimItem"].size(), 1u);
  EXPECT_THAT(game.TakeErrors(), Contains(HasSubstr("was refused: NOT_FOUND")));

  game.answers["ClaimItem"] = Refusal(500);
  game.ListBadges(SelfClaimingBadge);
  game.ListBadges("[]");
  // A 500 alone would be repeated. The change of player ends the loop after its first attempt, so
  // the total is one claim from above and one from here.
  game.User().ChangePlayFabId(game.Other("robin").Id());
  game.Run(10'000);
  EXPECT_EQ(game.sent["ClaimItem"].size(), 2u);
  game.TakeErrors();
}

TEST(AutoClaims, ClearTheBadgeOfASupportGiftAlsoWhenALaterPollHasClaimedIt) {
  LiveGame game;
  const std::string badge =
      R"([{"_id": "b", "type": "AUTO_CLAIM_CS_REWARD", "payload": {"rewardId": "r", "claimEvent": "e"}}])";
  game.ListBadges(badge);
  game.Run(1000);
  game.TakeErrors();

  // The conflict says that the gift has been claimed already. The badge has then done its work and
  // must be removed, here and on the backend.
  game.answers["ClaimItem"] = Refusal(409);
  game.ListBadges(badge);
  game.ListBadges("[]");
  game.Run(1000);
  // The id joins type, rewardId "r" and claimEvent "e".
  EXPECT_FALSE(game.Badge("AUTO_CLAIM_CS_REWARDre"));
  // Counted over the whole test: the first claim, which did not succeed, has removed nothing.
  EXPECT_EQ(game.sent["RemoveBadges"].size(), 1u);
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("CONFLICT")));
}

}  // namespace
