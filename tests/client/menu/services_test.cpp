/*
 * Checks where the client meets the outside: links, mail accounts, notifications, push tokens, the
 * rating dialog and support data. Where it matters what leaves the client, a test records the
 * outgoing requests through the game's intercept, or gathers the log as text, and searches that
 * for words that must or must not appear. Notices are put into the tracker first and handled
 * afterwards, and what the player is told is counted through callbacks. Since much of this runs in
 * the background, the tests wait before they judge.
 */
#include "platform/services/services.h"
#include "client/app/core/app_core.h"
#include "client/app/menu/menu_view.h"
#include "client/app/services/customer_support.h"
#include "client/app/services/email_account.h"
#include "client/app/services/notification_handlers.h"
#include "client/app/services/rating.h"
#include "client/started_client.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/links.h"
#include "platform/services/device.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Collects every log entry heard while it lives. The listener captures this, so an instance must
// not be copied or moved. The text is declared before the listener, so it exists before the first
// entry arrives and outlives the listener.
struct HeardLog {
  bool Has(std::string_view words) {
    // Entries still on their way must arrive first, or a word could seem missing.
    Logger::Flush();
    return text.find(words) != std::string::npos;
  }

  std::string text;
  base::LogListener listener{[this](const auto& entry) { text += entry.ToString(); }};
};

TEST(OutsideLinks, RunAnAllowedInstructionAndNoOther) {
  StartedClient game;
  std::vector<std::string> requests;
  game.intercept = [&](const services::Request& request) {
    requests.push_back(base::WriteJson(request.arguments));
    // Only listens: without a reply of its own, the request goes on as usual.
    return std::nullopt;
  };
  // Searches all requests gathered so far, not only those of this link, so each call needs a word
  // that no earlier one has sent.
  auto reachesServer = [&](std::string command, std::string_view word) {
    engine::OpenLink("zarnvorda://open?command=" + command);
    game.Wait(2);
    return std::ranges::any_of(requests, [&](auto& request) { return request.find(word) != std::string::npos; });
  };
  EXPECT_FALSE(reachesServer("setalias/Mallory", "Mallory"));
  EXPECT_TRUE(reachesServer("/joinclan/SOMECLAN", "SOMECLAN"));
  game.TakeErrors();  // there is no such clan
}

TEST(EmailAccount, OpensOnlyToWhoeverHasReadTheMail) {
  StartedClient game;
  // Three separate connections, so that what one has verified is not known to the others: the
  // owner, somebody who never had a code, and the owner signing in again.
  KalvonIDConnect first, stranger, second;
  game.Await(first.SendRegisterValidationCode("ann@example.org"));
  EXPECT_TRUE(game.Await(first.RegisterAccount("ann", "ann@example.org")));
  EXPECT_TRUE(game.Await(first.VerifyValidationCode(std::stoi(game.TakeMailedCode()))).Succeeded());
  // The address is taken now, so the same registration must fail.
  EXPECT_FALSE(game.Await(first.RegisterAccount("ann", "ann@example.org")));

  EXPECT_FALSE(game.Await(stranger.GetUserProfileData("ann@example.org")));
  // Written with capitals, the address must still find the same account, as the rating of 130
  // shows. Here the code from the mail is verified before the profile is asked for.
  game.Await(second.SendRecoverValidationCode("Ann@Example.org"));
  game.Await(second.VerifyValidationCode(std::stoi(game.TakeMailedCode())));
  EXPECT_EQ(game.Await(second.GetUserProfileData("Ann@Example.org")).value().skillRating, 130);
}

TEST(NotificationHandlers, AClanNoticeIsToldOnceThoughTwoRunsMeetIt) {
  StartedClient game;
  const auto entry = base::DeserializeDictionary(
      R"({"_id": "1", "payload": {"groupId": "G", "groupName": "Owls", "playfabId": "P"}})");
  auto notice = std::make_shared<SDK::ClanNotification>(entry, SDK::ClanNotification::TypeNotification::GROUP_UPDATED);
  notice->reloadClan = true;
  game.GetCore().NotificationTracker()->AddNotification(notice, [](auto) -> Task<bool> { co_return true; });
  int told = 0;
  // The second run starts without waiting for the first, so both can meet the notice while it is
  // still in the tracker. It must be told once and then be gone.
  for (int run = 0; run < 2; ++run) HandlerNotificationClanNotification(game.GetCore(), [&](auto&) { ++told; });
  game.Wait(2);
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(game.GetCore().NotificationTracker()->TryGetNotification(notice->ID()));
}

TEST(NotificationHandlers, LevelsAreToldOneByOneInTheirOrder) {
  StartedClient game;
  SDK::NotificationTracker& tracker = *game.GetCore().NotificationTracker();
  std::vector<int> told;
  auto hearing = DeckManagementView::OnLevelUp.Add([&](int current, int) { told.push_back(current); });
  // All three are in the tracker before the update is raised, so one update has to work through
  // them in order. Each goes up by one level, from 4 to 5 and so on.
  for (int level : {5, 6, 7}) {
    const auto entry = base::DeserializeDictionary(
        fmt::format(R"({{"_id": "{}", "payload": {{"current": {}, "previous": {}}}}})", level, level, level - 1));
    tracker.AddNotification(std::make_shared<SDK::PlayerLevelUpNotification>(entry),
                            [](auto) -> Task<bool> { co_return true; });
  }
  tracker.NotificationsUpdatedEvent.Raise();
  game.Wait(1);
  EXPECT_EQ(told, (std::vector{5, 6, 7}));
}

TEST(PushNotifications, OnlyTheNewestTokenIsRegisteredAndNoneIsLogged) {
  StartedClient game;
  HeardLog log;
  std::string sent;
  game.intercept = [&](const services::Request& request) {
    sent += base::WriteJson(request.arguments);
    return std::nullopt;
  };
  // The second token follows at once, before the first has been sent. Only the newer one may reach
  // the server.
  for (const char* token : {"old-token", "new-token"}) UnityCore::Services().PushMessages().tokenReceived.Raise(token);
  game.Wait(6);
  EXPECT_EQ(sent.find("old-token"), std::string::npos);
  EXPECT_NE(sent.find("new-token"), std::string::npos);
  // Also proves that the log was heard, so the missing token below is not merely the silence of a
  // listener that caught nothing.
  EXPECT_TRUE(log.Has("Registration succeeded!"));
  EXPECT_FALSE(log.Has("-token"));
}

TEST(Rating, OnlyFourStarsOrMoreGoOnToTheStore) {
  StartedClient game;
  // The two shares lie just on either side of 0.6. The lower one ends with the dialog closed and
  // nothing recorded; the higher one brings a second dialog to confirm and one entry in the
  // history.
  for (auto [share, reviews] : {std::pair{0.59f, 0u}, {0.61f, 1u}}) {
    bool closed = false;
    UnityCore::Instance()->PreRateApp([&] { closed = true; });
    game.Play("until Stars");
    game.Find("Stars").Get<engine::Slider>()->SetNormalised(share);
    game.Play("tap Rate\n gone Stars\n wait 1");
    if (reviews > 0) game.Play("tap ServiceDialog/m_okButton\n wait 1");
    EXPECT_TRUE(closed);
    EXPECT_EQ(game.User().CustomDataGetRateNowHistory().size(), reviews);
  }
}

TEST(CustomerSupport, LearnsWhoAsksButNotTheIdThatSignsIn) {
  StartedClient game;
  const std::string told = base::WriteJson(HelpshiftScript::MetaData());
  EXPECT_NE(told.find(game.User().PlayFabId()), std::string::npos);
  // The device id is what signs the player in, so it must not appear anywhere in the data,
  // whatever its key.
  EXPECT_EQ(told.find(game.GetCore().Device().id), std::string::npos);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
