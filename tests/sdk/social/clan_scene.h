/*
 * Gives each test a fresh game and short ways to the usual clan situations. The player acts
 * through the app's commands and classes, while Sam sends requests straight to the server. The
 * app's own clan record can therefore lag behind, and ObeyNotifications brings it up to date.
 * EnterChat comes before the first look at heard, which its handler fills.
 */
#pragma once
// A started game, a second player on its server, and the ways in which the two get into one clan.

#include <gmock/gmock.h>

#include "platform/services/chat.h"
#include "platform/services/hub.h"
#include "platform/services/services.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/social/chat_client_wrapper.h"
#include "sdk/social/clan.h"
#include "sdk/social/social_notifications.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/started_game.h"

namespace Kalvon::SDK {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct ClanScene : testing::Test {
  explicit ClanScene(GameOptions options = {.established = true}) : game(std::move(options)) {}

  // The record can be used without a membership, for searches for instance; HasClan() tells
  // whether the player is in a clan.
  Clan& OwnClan() { return *game.User().Clan(); }
  ChatClientWrapper& Chat() { return *game->ChatClient(); }
  std::string Me() { return game.User().PlayFabId(); }
  OtherPlayer& Sam() { return game.Other("sam"); }

  static std::string FoundedBy(OtherPlayer& founder, std::string name) {
    Value clan = Json(R"({"description": "Ours", "public": true, "metadata": {}, "trophyJoinRequirement": 0,
                          "language": "en"})");
    // Set after parsing, so a name with quotes needs no escaping in the JSON.
    clan.Set("name", name);
    return base::TextOf(founder.Request("CreateClan", clan)["payload"]["clan"]["_id"]);
  }

  std::string JoinSamsClan() {
    std::string id = FoundedBy(Sam(), "Sam's Crew");
    game.Do("joinclan " + id);
    return id;
  }

  std::string FoundClanWithSam() {
    game.Do("createclan \"Night Owls\" \"Up late\" true 0 country:NZ");
    Sam().Request("JoinClan", Value::Map({{"id", OwnClan().Id()}}));
    // Sam's request went past the app, so the own clan shows him only after this reload.
    ObeyNotifications();
    return OwnClan().Id();
  }

  // What the app does with the clan's notifications. Gives their kinds.
  std::vector<std::string> ObeyNotifications() {
    std::vector<std::string> kinds;
    game.Await(game->NotificationTracker()->UpdateNotifications());
    for (const auto& notification : game->NotificationTracker()->GetNotifications<ClanNotification>()) {
      // A notification may ask for both. The reset comes second, so that a reload cannot bring
      // back a clan the player is no longer in.
      if (notification->reloadClan) game.Await(game.User().RefreshClanAsync());
      if (notification->resetClan) game.User().ResetClan();
      game.Await(notification->ClearAsync());
      kinds.push_back(notification->Type());
    }
    return kinds;
  }

  void AnswerInsteadOfServer(std::string name, std::string envelope) {
    // The envelope goes in as raw text, so it may hold a payload the server would not send. The
    // handler stays until another is set.
    game.intercept = [=](const services::Request& request) -> std::optional<services::Outcome<Value>> {
      if (request.arguments["name"].As<std::string>() != name) return std::nullopt;
      return Value::Map({{"returnText", envelope}});
    };
  }

  void EnterChat() {
    // A failed ASSERT leaves only this method; the test itself goes on.
    ASSERT_TRUE(game.Await(Chat().Initialize()).Ok());
    ASSERT_TRUE(game.Await(Chat().JoinClanChat([this](const ChatMessage& message) { heard.push_back(message); })).Ok());
  }

  void SamSays(std::string text) {
    services::IChatClient& chat = Sam().Services().Chat();
    game.Await(chat.Connect(Sam().Id(), base::TextOf(Sam().Request("GetChatAccessToken")["payload"]["token"])));
    // The clan's id is the channel name, so the player must be in Sam's clan when this is called.
    game.Await(chat.EnterChannel(OwnClan().Id()));
    ASSERT_TRUE(game.Await(chat.SendUserMessage(OwnClan().Id(), text, "", "Simple")).Ok());
    game.Run(100);
  }

  static std::vector<std::string> Said(const std::vector<ChatMessage>& messages) {
    std::vector<std::string> contents;
    for (const ChatMessage& message : messages) {
      // Notices of the system are left out, so tests compare only what people wrote.
      if (message.type != ChatMessageType::System) contents.push_back(message.content);
    }
    return contents;
  }

  // Declared before the game and thus destroyed after it, because the chat handler writes here
  // while the game lives.
  std::vector<ChatMessage> heard;
  StartedGame game;
};

}  // namespace Kalvon::SDK
