/*
 * Starts a client for each social test and gives it a second player to deal with. Sam is made when
 * a test first asks for him and acts by direct requests or chat messages, so the client learns of
 * his deeds only from the server. HearNews fetches such notifications at once and leaves a second
 * for the screens to follow. The founding and joining helpers build on these, and ClanId needs the
 * player to be in a clan.
 */
#pragma once
// The game on Home, and Sam: another player on its server, who runs no app.

#include <gmock/gmock.h>

#include "client/engine.h"
#include "client/started_client.h"
#include "platform/engine/services/links.h"
#include "platform/services/chat.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/clan.h"
#include "sdk/user/public_user.h"
#include "sdk/user/user.h"
#include "support/direct_player.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {

using base::Value;
using testing::ElementsAre;
using testing::HasSubstr;

struct SocialScene : testing::Test {
  static constexpr const char* kCard = "c910009";  // a common one, with six spare copies

  explicit SocialScene(ClientOptions options = {}) : game(std::move(options)) {}

  OtherPlayer& Sam() {
    if (m_sam) return *m_sam;
    services::Services& own = ClientProgram::Get().Services();
    services::ServiceOptions options = own.Options();
    // A folder of his own keeps Sam's stored profile apart from the player's.
    options.profileFolder += "_sam";
    // The pointer shares the game's hub without owning it, so both players meet on one server. The
    // hub must outlive Sam.
    options.hub = {std::shared_ptr<void>(), own.HostedHub()};
    m_sam.emplace(game, options);
    m_sam->Request("SetAlias", Json(R"({"DisplayName": "Sam", "language": "en"})"));
    return *m_sam;
  }

  std::shared_ptr<SDK::PublicUser> LoadedSam() {
    const auto sam = std::make_shared<SDK::PublicUser>(game.GetCore(), Sam().Id());
    game.Await(sam->GetUserDataFromPlayFab());
    return sam;
  }

  std::string ClanId() { return game.User().Clan()->Id(); }

  std::string FoundSamsClan(const std::string& description = "Ours") {
    Value clan = Json(R"({"name": "Sam's Crew", "public": true, "metadata": {}, "trophyJoinRequirement": 0})");
    clan.Set("description", description);
    return base::TextOf(Sam().Request("CreateClan", clan)["payload"]["clan"]["_id"]);
  }

  // Both end in the chat.
  void JoinSamsClan(const std::string& description = "Ours") {
    game.Do("joinclan " + FoundSamsClan(description));
    OpenClanPage();
  }
  void FoundClanWithSam() {
    game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:Estmark");
    SamJoins();
    OpenClanPage();
  }

  void SamJoins() {
    Sam().Request("JoinClan", Value::Map({{"id", ClanId()}}));
    HearNews();
  }
  void SamSends(std::string type, std::string text, std::string data = {}, double thenWait = 0.3) {
    services::IChatClient& chat = Sam().Services().Chat();
    // exchange returns the old value, so the first message alone connects Sam and enters the
    // channel of the clan the player has at that moment.
    if (!std::exchange(m_samIsInChat, true)) {
      game.Await(chat.Connect(Sam().Id(), base::TextOf(Sam().Request("GetChatAccessToken")["payload"]["token"])));
      game.Await(chat.EnterChannel(ClanId()));
    }
    ASSERT_TRUE(game.Await(chat.SendUserMessage(ClanId(), text, data, type)).Ok());
    game.Wait(thenWait);
  }

  void OpenClanPage() { game.Play("tap tab_button_social\nwait 1"); }
  void HearNews() {
    game.Await(game.GetCore().NotificationTracker()->UpdateNotifications());
    game.Wait(1);
  }

  std::vector<std::string> ChatLines() { return Labels(game.Find("Messages"), "txtMessage"); }

  // Declared before the members built on it, so it is destroyed after them.
  StartedClient game;
  ScriptedAnswers requests{game};

 private:
  std::optional<DirectPlayer<StartedClient>> m_sam;
  bool m_samIsInChat = false;
};

}  // namespace Kalvon::ZarnVorda
