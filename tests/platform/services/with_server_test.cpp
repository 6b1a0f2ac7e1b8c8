// The clients against the real server, across lost links and lost hosts.

#include <signal.h>
#include <sys/wait.h>

#include "machine.h"
#include "platform/services/chat.h"
#include "platform/services/rooms.h"
#include "platform/services/state_folder.h"
#include "server/server.h"
#include "support/json_text.h"

namespace services {
namespace {

// Runs the fixture's services on the real server. Scripts and functions are called through a
// player, and their results pass two checks: ResultOf throws if the call fails, and the envelope
// within must carry the code 200.
class WithServer : public Machine {
 protected:
  struct Player {
    Services* operator->() const { return services.get(); }
    Value Script(const std::string& name, std::string_view argument = "{}") const {
      return PayloadOf(services->Functions().ExecuteScript(name, Json(argument), false));
    }
    Value Function(const std::string& name, std::string_view argument = "{}") const {
      return PayloadOf(services->Functions().ExecuteFunction(session.entity, name, Json(argument), false));
    }
    static Value PayloadOf(Answer<Execution> request) {
      Value envelope = Json(ResultOf(request).returnText);
      EXPECT_EQ(envelope["code"].As<int>(), 200) << base::WriteJson(envelope["message"]);
      return envelope["payload"];
    }

    std::unique_ptr<Services> services;
    SignIn session;
  };

  WithServer() { options.openBackend = server::OpenBackend; }

  // Signing in with true creates the account if there is none. The name is pasted into JSON as it
  // stands, so it may hold no quotes or backslashes.
  Player SignedIn(const std::string& name) {
    Player player{Open(name), {}};
    player.session = ResultOf(player->Accounts().SignInWithCustomId("device of " + name, true));
    player.Script("InitPlayer",
                  R"({"titleData": true, "gameDataVersion": 0, "buildNumber": 1, "alias": ")" + name + "\"}");
    return player;
  }

  // Two members of one clan, both in its channel; Bob listens.
  void MeetInChat(const Player& ann, const Player& bob) {
    Value created = ann.Function("CreateClan", R"({"name": "Test Eleven", "description": "", "public": true,
        "metadata": {}, "trophyJoinRequirement": 0, "language": "en"})");
    // The clan's id is also the name of its chat channel, so Bob joins the clan before both enter.
    clan = created["clan"]["_id"].As<std::string>().value();
    bob.Function("JoinClan", R"({"id": ")" + clan + "\"}");
    for (const Player* player : {&ann, &bob}) {
      std::string token = player->Function("GetChatAccessToken")["token"].As<std::string>().value();
      ResultOf((*player)->Chat().Connect(player->session.accountId, token));
      ResultOf((*player)->Chat().EnterChannel(clan));
    }
    bob->Chat().SetChannelHandler(
        "test", [&](const std::string&, const ChatServiceMessage& message) { heard.push_back(message.text); });
  }

  void Say(const Player& player, const std::string& text) {
    EXPECT_EQ(ResultOf(player->Chat().SendUserMessage(clan, text, "", "Text")).text, text);
    RunFrames(2);
  }

  std::string clan;
  std::vector<std::string> heard;
};

TEST_F(WithServer, WhenTheHostIsKilledTheOtherGoesOnInTheSameSession) {
  // The child is forked before this process opens any services, and it only runs the hub. Its
  // alarm ends it after 120 seconds if the parent stops before killing it.
  pid_t host = fork();
  if (host == 0) {
    auto hub = Hub::Open(options);
    for (alarm(120);; usleep(200)) RunFrames();
  }
  // Without this wait the parent could open first and become the host itself.
  RunUntil([&] { return bool(StateFolder(options.stateFolder).Connect()); });
  Player ann = SignedIn("Ann");
  ann.Script("SetAlias", R"({"DisplayName": "Annabel", "Language": "en"})");
  ASSERT_FALSE(ann->HostedHub());

  // SIGKILL lets the child tidy up nothing, and waitpid returns only when it is gone. Ann's
  // services must then take over the hub and find the alias in the saved state, without a new
  // sign-in.
  kill(host, SIGKILL);
  waitpid(host, nullptr, 0);
  RunFrames();
  EXPECT_TRUE(ann->HostedHub());
  EXPECT_EQ(ann.Script("GetPlayer")["profile"]["aliasInfo"]["alias"].As<std::string>(), "Annabel");
}

TEST_F(WithServer, ASavedGameThatCannotBeOpenedIsNamedWithTheReason) {
  std::filesystem::create_directories(options.stateFolder / "state.sqlite");
  const auto opened = OpenServices(options);
  ASSERT_FALSE(opened.Ok());
  EXPECT_THAT(opened.Error().message, HasSubstr("unable to open database file"));
  // Taking the log here also keeps these lines from the check in the fixture's destructor.
  EXPECT_FALSE(log.Take().empty());
}

TEST_F(WithServer, ARegistrationSignsInAndItsRealtimeTokenOpensTheRooms) {
  options.manual = false;
  auto program = Open();
  EXPECT_EQ(CodeOf(program->Accounts().GetAccountInfo()), ErrorCode::NotAuthenticated);
  Registration account = ResultOf(program->Accounts().RegisterUser("annabel", "ann@example.org", "secret word"));
  EXPECT_EQ(account.userName, "annabel");
  EXPECT_EQ(CodeOf(program->Accounts().SignInWithCustomId("unknown", false)), ErrorCode::AccountNotFound);
  // The failed sign-in before this must leave the registered session as it was.
  EXPECT_EQ(ResultOf(program->Accounts().GetAccountInfo()).accountId, account.accountId);

  std::unique_ptr<IRoomClient> rooms = program->CreateRoomClient();
  rooms->SetIdentity({"app", "1", account.accountId, "Ann", ResultOf(program->Players().GetRealtimeToken("app"))});
  rooms->ConnectToRegion("us");
  // The comma calls Service before every look at the state, so the client can make progress while
  // waiting.
  RunUntil([&] { return rooms->Service(), rooms->ConnectedAndReady(); });
}

TEST_F(WithServer, ChatComesBackByItselfAfterALostLinkAndALostHost) {
  auto host = Open("host");
  Player ann = SignedIn("Ann"), bob = SignedIn("Bob");
  MeetInChat(ann, bob);
  Say(ann, "one");
  Say(bob, "his own");

  // No frame is run here between the send and the cut, so the text gets no ack and fails. What Ann
  // says while Bob is away is delivered after he returns, in order.
  Answer<ChatServiceMessage> lost = bob->Chat().SendUserMessage(clan, "lost", "", "Text");
  host->HostedHub()->CutLinks(bob.session.accountId);
  Say(ann, "while he was away");
  EXPECT_THAT(Await(lost).Error().message, HasSubstr("received no ack"));
  Say(ann, "two");

  host.reset();
  RunFrames(3);
  Say(ann, "three");

  // After an exit the coming back must not enter the channel again, so the last text stays
  // unheard.
  ResultOf(bob->Chat().ExitChannel(clan));
  ann->HostedHub()->CutLinks(bob.session.accountId);
  RunFrames(3);
  Say(ann, "after he has left");
  EXPECT_THAT(heard, ElementsAre("one", "while he was away", "two", "three"));
}

TEST_F(WithServer, ADisconnectEndsChatAlsoWhenAnAnswerIsOnItsWay) {
  Player ann = SignedIn("Ann"), bob = SignedIn("Bob");
  MeetInChat(ann, bob);
  bob->Chat().SetChannelHandler("broken",
                                [](const std::string&, const ChatServiceMessage&) { throw std::runtime_error(""); });
  Say(ann, "one");
  EXPECT_THAT(heard, ElementsAre("one"));
  EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("listener")));

  std::string token = bob.Function("GetChatAccessToken")["token"].As<std::string>().value();
  // Connect isn't awaited, so its answer may arrive after Disconnect was asked for. Neither that
  // answer nor the lost link may bring chat back, which the failing request at the end shows.
  base::Detach(bob->Chat().Connect(bob.session.accountId, token));
  Await(bob->Chat().Disconnect());
  ann->HostedHub()->CutLinks(bob.session.accountId);
  RunFrames(3);
  EXPECT_NE(CodeOf(bob->Chat().ListBlockedUsers()), 0);
}

}  // namespace
}  // namespace services
