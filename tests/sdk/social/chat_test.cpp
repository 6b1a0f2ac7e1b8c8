/*
 * Tests the clan chat from two sides. The ClanChat tests use a whole game, where a second player
 * writes, blocks and kicks through the server, and compare what the chat handler has collected in
 * heard. The last test puts ChatServiceClient alone on top of a hand-written service, so that it
 * can answer with errors, lookalike channels and odd messages at will.
 */
#include "clan_scene.h"
#include "sdk/social/chat_service_client.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {

using ClanChat = ClanScene;

// Sends at each stage of the setup, so each refusal names the step that is still to be done: first
// the connection, then the clan, then the channel.
TEST_F(ClanChat, SaysWhatIsMissingBeforeItSends) {
  auto send = [&] { return game.Await(Chat().SendSimpleTextMessage("Hello")).errorMsg; };
  EXPECT_EQ(send(), "Unable to join to clan chat. client is not ready");

  game.TakeLog();
  // Not awaited, so the second call comes while the first may still be under way. Equal results of
  // find and rfind mean that the log line does not occur twice.
  auto first = Chat().Initialize();
  EXPECT_TRUE(game.Await(Chat().Initialize()).Ok());
  std::string log = game.TakeLog();
  EXPECT_EQ(log.find("initialization complete"), log.rfind("initialization complete")) << "one connection for both";
  EXPECT_EQ(send(), "Unable to send chat message. client is not part of any clan chat");
  EXPECT_EQ(game.Await(Chat().JoinClanChat({})).errorMsg, "Unable to join to clan chat. User is not part of any clan");

  JoinSamsClan();
  // The close is left running on purpose: entering the chat right after it must still give a
  // working connection.
  auto closing = Chat().Close();
  EnterChat();
  EXPECT_EQ(send(), "");
  // The player only joined this clan and is no admin in it, so the announcement is refused.
  EXPECT_FALSE(game.Await(Chat().SendClanAdminMessage("Listen!")).Ok());
  EXPECT_THAT(game.Await(Chat().SendSimpleTextMessage("you jerk")).errorMsg, HasSubstr("profanity filter"));
  EXPECT_THAT(Said(heard), ElementsAre("Hello"));
  // One for each refused call: not ready, no clan chat, no clan, the admin message and the
  // profanity.
  EXPECT_EQ(game.TakeErrors().size(), 5u);
}

TEST_F(ClanChat, TextsArriveAsTheyWereWritten) {
  FoundClanWithSam();
  EnterChat();
  // Mixes format placeholders, markup, quotes, a line break, command words, SQL and letters
  // outside ASCII. It must come through unchanged, which shows that no layer on the way interprets
  // it.
  const std::string tricky = "{0} {} %s <b>\"; quitclan\nshutdown '); DROP TABLE clans; -- żółć";
  SamSays(tricky);
  game.Await(Chat().SendEmojiMessage(3));
  game.Await(Chat().SendClanAdminMessage("Training at six"));

  ASSERT_THAT(Said(heard), ElementsAre(tricky, testing::_, "Training at six"));
  EXPECT_EQ(heard[0].senderId, Sam().Id());
  EXPECT_EQ(ChatCustomMessageTypes::Emoji::Read(heard[1].content).value().emojiIndex, 3);
  // Plain text must not pass for an emoji, whatever braces it contains.
  EXPECT_FALSE(ChatCustomMessageTypes::Emoji::Read(tricky));
  EXPECT_EQ(heard[2].type, ChatMessageType::Admin);
  // An admin message goes to the members' inboxes as well as to the channel.
  EXPECT_THAT(base::WriteJson(Sam().Request("GetInboxMessages", Value::Map({{"playfabId", Sam().Id()}}))),
              HasSubstr("Training at six"));

  game.Await(game.User().KickOutMemberClan(Sam().Id()));
  game.Run(100);
  // The notice of the kick is a System message, which Said leaves out, so it is read directly from
  // the end of heard.
  auto notice = ChatCustomMessageTypes::System::Read(heard.back().content).value();
  EXPECT_EQ(notice.type, ChatCustomMessageTypes::SystemMessageTypes::GroupPlayerKicked);
  EXPECT_EQ(notice.playFabId, Sam().Id());
}

TEST_F(ClanChat, ABlockedPlayerIsNotHeardNorReadAlsoAfterARestart) {
  JoinSamsClan();
  EnterChat();
  SamSays("before");
  game.Await(Chat().BlockUserById(Sam().Id()));
  SamSays("after");
  // "after" has reached the channel but not the handler. That it was stored shows below, once the
  // block is lifted.
  EXPECT_THAT(Said(heard), ElementsAre("before"));

  game.Restart();
  EnterChat();
  EXPECT_TRUE(Chat().IsUserIdBlockedByMe(Sam().Id()));
  EXPECT_THAT(Said(game.Await(Chat().GetLastMessages(10)).messages), IsEmpty());
  game.Await(Chat().UnblockUserById(Sam().Id()));
  // The history comes newest first.
  EXPECT_THAT(Said(game.Await(Chat().GetLastMessages(10)).messages), ElementsAre("after", "before"));
}

TEST_F(ClanChat, FollowsAKickedPlayerIntoHisNextClanBeItTheSame) {
  const std::string samsClan = JoinSamsClan();
  // One round returns to the same clan, the other founds a new one. After the first the player is
  // in Sam's clan again, so the kick in the second finds him there.
  for (const std::string& next : {"joinclan " + samsClan, std::string("createclan Exiles Alone true 0")}) {
    EnterChat();
    Sam().Request("KickOutMemberClan", Value::Map({{"id", samsClan}, {"playerId", Me()}}));
    // The kick happened on the server alone; handling its notification is what makes the app drop
    // the clan.
    ObeyNotifications();
    ASSERT_FALSE(game.User().HasClan());
    game.Do(next);
    EnterChat();
    EXPECT_TRUE(game.Await(Chat().SendSimpleTextMessage("Back again")).Ok()) << next;
  }
}

namespace {

// A service that does what ours never would.
struct CarelessChatService : services::IChatClient {
  template <class T>
  using Answer = services::Answer<T>;
  using Nothing = services::Nothing;
  using Message = services::ChatServiceMessage;
  using Users = std::vector<services::ChatServiceUser>;

  void Initialize(std::string) override {}
  Answer<services::ChatServiceUser> Connect(std::string, std::string) override {
    co_return services::ChatServiceUser();
  }
  base::Task<> Disconnect() override { co_return; }
  // Kept so that the test can call it with a channel and message of its choice.
  void SetChannelHandler(std::string, services::ChatHandler handler) override { deliver = handler; }
  void RemoveChannelHandler(std::string) override {}
  Answer<std::vector<std::string>> ListOpenChannels(std::string) override { co_return channels; }
  // Notes the requested name, by which the test sees whether a channel was created.
  Answer<std::string> CreateOpenChannel(std::string name) override { co_return created = name; }
  Answer<Nothing> EnterChannel(std::string) override { co_return Nothing(); }
  Answer<Nothing> ExitChannel(std::string) override { co_return Nothing(); }
  Answer<Message> SendUserMessage(std::string, std::string, std::string, std::string) override { co_return Message(); }
  Answer<std::vector<Message>> LoadPreviousMessages(std::string, int, bool) override {
    co_return std::vector<Message>();
  }
  Answer<Users> ListParticipants(std::string) override { co_return Users(); }
  Answer<Users> ListBlockedUsers() override { co_return Users(); }
  Answer<Nothing> BlockUser(std::string) override { co_return Nothing(); }
  Answer<Nothing> UnblockUser(std::string) override { co_return Nothing(); }

  // The list fails until a test assigns one.
  services::Outcome<std::vector<std::string>> channels =
      services::MakeError(services::ErrorCode::InternalError, "Busy");
  std::string created;
  services::ChatHandler deliver;
};

}  // namespace

TEST(ChatService, IsNotBelievedInEverything) {
  LogLines log;
  CarelessChatService service;
  ChatServiceClient client(service, "app");
  std::vector<ChatMessageType> types;
  auto enter = [&] {
    return client.ConnectToChannel("c7", [&](const ChatMessage& message) { types.push_back(message.type); }).Result();
  };
  ASSERT_TRUE(client.Initialize("me", "token").Result().Ok());
  EXPECT_EQ(enter().errorMsg, "Busy");
  // A failed listing says nothing about which channels exist, so it must not lead to a new one.
  EXPECT_EQ(service.created, "") << "the channel may well exist";
  // One name merely begins with "c7" and the other differs in case. Neither is the wanted channel,
  // so it has to be created.
  service.channels = std::vector<std::string>{"c77", "C7"};
  EXPECT_TRUE(enter().Ok());
  EXPECT_EQ(service.created, "c7");

  auto post = [&](std::string channel, services::ChatMessageKind kind, std::string customType) {
    services::ChatServiceMessage message;
    message.kind = kind;
    message.customType = customType;
    service.deliver(channel, message);
  };
  // Of these five, three arrive. Only the service itself may send a System message; the same type
  // from a user becomes Simple, and so does the unknown "emoji". The message of kind Other and the
  // one for channel c77 are dropped.
  post("c7", services::ChatMessageKind::Service, "System");
  post("c7", services::ChatMessageKind::User, "System");
  post("c7", services::ChatMessageKind::User, "emoji");
  post("c7", services::ChatMessageKind::Other, "Simple");
  post("c77", services::ChatMessageKind::User, "Simple");
  EXPECT_THAT(types, ElementsAre(ChatMessageType::System, ChatMessageType::Simple, ChatMessageType::Simple));
}

}  // namespace Kalvon::SDK
