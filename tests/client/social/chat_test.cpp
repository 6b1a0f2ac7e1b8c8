/*
 * Plays the clan chat from the player's side while Sam, a second member, writes and asks for cards
 * through requests of his own. The tests follow a message from the server to its line on the
 * screen, including repeated fetches, broken contents and refused requests. Others cover pinned
 * messages and donations, whose counts have to agree between the chat, the list of requests and
 * the player's cards.
 */
#include "client/app/core/device_settings.h"
#include "client/screens/social/chat_messages.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/social_tools.h"
#include "client/social/social_scene.h"
#include "client/ui/controls/selectable_item.h"
#include "platform/services/records.h"
#include "sdk/core/clock.h"
#include "sdk/social/user_donations_listener.h"

namespace Kalvon::ZarnVorda {
namespace {

struct ClanChat : SocialScene {
  // The line goes into a script in which each line is a command, so it must not contain a line
  // break.
  void Write(const std::string& line) { game.Play(fmt::format("tap ChatInput\ntype {}\nkey Return\nwait 0.3", line)); }

  // Takes two steps: the server first creates the request and gives its id, then a chat message
  // carries that id to the members. The doubled braces become single ones in fmt.
  std::string SamAsksFor(const std::string& card) {
    const Value request = Sam().Request("RequestClanDonation", Value::Map({{"ClanId", ClanId()}, {"Card", card}}));
    const std::string id = base::TextOf(request["payload"]["_id"]);
    SamSends("Donation", "", fmt::format(R"({{"donationId": "{}"}})", id));
    return id;
  }
  bool MayDonate() { return game.Find("DonateButton").Get<Button>()->IsInteractable(); }
};

TEST_F(ClanChat, LinesArriveInOrderAndOnlyOnce) {
  JoinSamsClan();
  game.Play("until ClanCard");
  SamSends("Simple", "Welcome");
  Write("Thanks");
  game.Play("type Glad to be here\nkey Return\nwait 0.3");  // the input has kept the keyboard
  const auto lines = ElementsAre("Welcome", "Thanks", "Glad to be here");
  EXPECT_THAT(ChatLines(), lines);
  EXPECT_THAT(Labels(game.Find("Messages"), "txtRole"), ElementsAre("Leader", "Member", "Member"));

  // The second update starts one step after the first, so their fetches can overlap; no line may
  // appear twice.
  ClanHubUI::Instance()->UpdateView();
  game.Step();
  ClanHubUI::Instance()->UpdateView();
  game.Wait(1);
  EXPECT_THAT(ChatLines(), lines);

  // One that is stored just before the latest ones are fetched arrives before them, and is among them.
  services::IBackend* server = nullptr;
  // The pointer is taken out here because the interceptor below has to reach the server by itself.
  game.WithServer([&](services::IBackend& running) { server = &running; });
  std::optional<services::Request> held;
  // Sam's message is held back and answered as if it had been sent. When the client then fetches
  // the latest messages, the held one is served first, so it reaches the client both by itself and
  // within the fetched list. An empty result lets a request take its usual course.
  game.intercept = [&](const services::Request& request) -> std::optional<services::Outcome<Value>> {
    // The exchange empties `held`, so later fetches do not serve the message again.
    if (request.operation == "LoadPreviousMessages" && held) server->Serve(*std::exchange(held, std::nullopt));
    if (request.operation != "SendUserMessage") return std::nullopt;
    held = request;
    return services::ToValue(services::ChatServiceMessage());
  };
  SamSends("Simple", "Right now");
  ClanHubUI::Instance()->UpdateView();
  game.Wait(1);
  // The function refers to local variables of this test, while the game outlives them, so it has
  // to be removed before the end.
  game.intercept = nullptr;
  EXPECT_THAT(ChatLines(), ElementsAre("Welcome", "Thanks", "Glad to be here", "Right now"));

  Write("you jerk");
  EXPECT_TRUE(game.Shows("This message cannot be sent."));
  EXPECT_EQ(game.TakeErrors().size(), 1u);
}

TEST_F(ClanChat, WhatOthersSendSpoilsNothing) {
  JoinSamsClan("<size=900>" + std::string(3000, 'W'));
  SamSends("Simple", "<size=900>big</b>\n\n\n\x07\u202Eturned");
  SamSends("Emoji", "", R"({"emojiIndex": 9999})");
  SamSends("Emoji", "", "[");
  SamSends("Donation", "", R"({"donationId": 7})");
  SamSends("Donation", "", R"({"donationId": "gone"})");
  SamSends("JSON", "", "{}");
  // Of the five messages after the first, none becomes a line and four leave a warning: an index
  // out of range, broken JSON, an id of the wrong type and an unknown one are among them.
  EXPECT_EQ(game.TakeWarnings().size(), 4u);
  // The tags stay as plain text, the line breaks shrink to one space, and the control and
  // direction characters are gone.
  EXPECT_THAT(ChatLines(), ElementsAre("<size=900>big</b> turned"));

  SamSends("Simple", std::string(4000, 'W'));
  SamSends("Simple", "The end");
  EXPECT_TRUE(game.Shows("The end"));
  // The clan's 3000 letters must not push the card or its button out of reach.
  game.Play("until ClanCard 20\ntap ClanCard\ntap m_inviteBtn");

  Text& label = engine::CreateObject().Add<Text>();
  label.text = "<b>" + SocialTools::InMarkup("a<size=900></b><<br>") + "</b>";
  // What InMarkup has treated comes back unchanged as plain text, and only the bold tags around it
  // take effect.
  EXPECT_EQ(label.Plain(), "a<size=900></b><<br>");
}

TEST_F(ClanChat, TheLeaderPinsAMessageAndWithdrawsIt) {
  FoundClanWithSam();
  game.Play(R"(until ClanCard 20
               tap ClanCard
               tap m_messageBtn
               tap PinTitle
               type Training
               key Tab
               type At eight
               tap PinButton
               until "Message sent"
               tap "OK"
               key Escape)");
  Write("See you");
  // The pinned message was sent first and yet stands last.
  EXPECT_THAT(ChatLines(), ElementsAre("See you", "At eight"));
  EXPECT_THAT(Labels(game.Find("Pinned"), "m_txtTitle"), ElementsAre("Training"));
  // The draft is left with Escape and never sent; the withdrawal afterwards concerns the message
  // pinned before.
  game.Play(R"(tap ClanCard
               tap m_messageBtn
               tap PinTitle
               type A draft
               key Escape
               gone PinTitle
               key Escape
               gone m_messageBtn
               tap m_disableBtn
               until "Message deleted"
               tap "OK"
               gone Pinned)");
}

TEST_F(ClanChat, AWithdrawalLeavesWhatTheLeaderWritesNext) {
  FoundClanWithSam();
  game.Play("until ClanCard 20\ntap ClanCard\ntap m_messageBtn\ntap PinTitle\ntype Training\nkey Tab\ntype At eight");
  auto& title = *game.Find("PinTitle").Get<engine::TextInput>();
  game.Play("tap PinButton\nuntil \"Message sent\"\ntap \"OK\"\nkey Escape\nuntil m_disableBtn");
  // Pressed directly, because a script line could let time pass and the answer arrive before the
  // new title is set.
  game.Find("m_disableBtn").Get<Button>()->Press();
  title.SetText("Next match");  // before the answer has come
  game.Play("until \"Message deleted\"");
  EXPECT_EQ(title.GetText(), "Next match");
}

TEST_F(ClanChat, AFailedConnectionCanBeTriedAgainOrLeft) {
  requests.Refuse("GetChatAccessToken", 409);
  JoinSamsClan();
  // The refusal still holds during Reconnect, so the trouble has to be shown a second time.
  game.Play("until \"cannot be reached\"\ntap ChatTrouble/CloseButton\ntap Reconnect\nuntil ChatTrouble/CloseButton");
  requests.Pass("GetChatAccessToken");
  game.TakeErrors();
  game.Play("tap ChatTrouble/m_closeResponsePopupButton\nuntil \"has joined\"\ngone Reconnect");
}

TEST_F(ClanChat, APlayerGivesCardsUpToHisLimit) {
  JoinSamsClan();
  SamAsksFor(kCard);
  game.Play("tap DonateButton\nuntil \"x1\"\nwait 0.3");
  // The player began with 6 copies and has given one.
  EXPECT_THAT(Labels(game.Find("Messages"), "Copies"), ElementsAre("5"));
  // Keeps the server's answer from before the second gift, to be served later as an outdated one.
  const Value older = Sam().Request("GetClanDonationRequests", Value::Map({{"ClanId", ClanId()}}));
  game.Play("tap RequestsButton\ntap Requests/DonateButton\nwait 0.5");
  EXPECT_THAT(Labels(game.Find("Requests"), "Copies"), ElementsAre("4"));
  requests.Envelope("GetClanDonationRequests", base::WriteJson(older));
  game.Wait(6);
  // The outdated answer still says 1. Six seconds are enough for it to arrive, and it must not
  // turn the count back.
  EXPECT_THAT(Labels(game.Find("Requests"), "Given"), ElementsAre("2"));
  requests.Pass("GetClanDonationRequests");

  requests.Refuse("DonateCardToClan", 200);  // an answer that cannot be read
  game.Play("tap Requests/DonateButton\nuntil \"The donation failed\"\ntap \"OK\"\ntap BackButton");
  game.TakeErrors();
  requests.Pass("DonateCardToClan");
  // The failed gift has not counted: after 2 come the third and the fourth, which reaches the
  // limit, and 6 - 4 leaves 2 copies.
  game.Play("tap DonateButton\nuntil \"x3\"\ntap DonateButton\nuntil \"x4\"\nwait 0.3");
  EXPECT_FALSE(MayDonate());
  EXPECT_EQ(game.Copies(kCard), 2);
}

TEST_F(ClanChat, ARequestComesToTheOpenListAndGoesAwayAfterADay) {
  JoinSamsClan();
  game.Play("tap RequestsButton\nuntil \"Nobody\"");
  // Sent while the list is open and empty, so the request has to appear there without opening it
  // again.
  SamAsksFor(kCard);
  game.Play(R"(until Requests/DonateButton
               tap BackButton
               until DonateButton
               skip 86400
               gone DonateButton
               tap RequestsButton
               until "Nobody")");
}

TEST_F(ClanChat, APlayerAsksForACardAndSeesItCome) {
  JoinSamsClan();
  game.Play("tap AskButton\ntap m_pageUpBtn\nuntil \"2/\"\ntap m_pageDownBtn");
  // The cell is looked for by its card, so the test does not depend on the order. The loop must
  // end after the tap, since that closes the window the cells belong to.
  for (SelectableItemBase* cell : game.Find("AskForCards").GetAllBelow<SelectableItemBase>()) {
    if (cell->CurrentCard()->CardName() != kCard) continue;
    game.Tap(cell->GetObject());
    break;
  }
  game.Play("gone \"Card request\"\nuntil DonateButton\nwait 6");
  // The player sees his own request but cannot give to it.
  EXPECT_FALSE(MayDonate());
  game.Play("tap AskButton\ntap AskForCards/Picture\ngone \"Card request\"");  // he has one open: it is refused
  game.TakeErrors();

  // at() throws if the client does not know the request yet.
  const std::string id = game.GetCore().UserDonationsListener()->DonationRequests().at(0).donationId;
  Sam().Request("DonateCardToClan", Value::Map({{"DonationId", id}, {"Amount", 2}}));
  game.Play("until \"Your clan has sent you\"\nwait 1");
  EXPECT_THAT(Labels(game.Find("Messages"), "Given"), ElementsAre("2"));
  // The 6 copies he had and the 2 from Sam.
  EXPECT_EQ(game.Copies(kCard), 8);
}

TEST_F(ClanChat, ItAndTheMembersFollowThePlayersNameAndLanguage) {
  FoundClanWithSam();
  Write("Hello");
  game.Do("setalias Robin en");
  // The line was written under the old name, so the chat has to rename lines that are already
  // shown.
  game.Play("until \"[Robin]:\"\ntap MembersTab\nuntil \"Robin\"\ntap ChatTab\nuntil \"Leader\"");
  DeviceSettings::SetCurrentLocale("de");
  game.Play("until \"Anführer\"");
  // The role is translated, the player's own words are not.
  EXPECT_THAT(ChatLines(), ElementsAre("Hello"));
}

TEST_F(ClanChat, PlainDatesCountBackFromNow) {
  auto& view = engine::CreateObject().Add<ClanChatMessageUIElement>();
  view.dateStype = ClanChatMessageUIElement::DateStyle::TimeSpan;
  // The clock's time less the zero date gives milliseconds, the unit GetDateString is given.
  const std::int64_t now = game.GetCore().Clock()->Time() - base::DateTime::Clamped(0);
  // 7,500 s are 2 h and 300 s, hence 5 min. 273,600 s are 3 days of 86,400 and 14,400 s, hence 4
  // h; from a day on the minutes are dropped.
  for (auto [seconds, text] : {std::pair{7, "0h0min7s ago"}, {7500, "2h5min ago"}, {273'600, "3d 4h ago"}}) {
    EXPECT_EQ(view.GetDateString(now - seconds * 1000), text);
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
