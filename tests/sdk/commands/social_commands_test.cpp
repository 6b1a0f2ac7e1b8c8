/*
 * Plays clan, friend, chat, leaderboard and division instructions to a started game and looks for
 * the expected part of each answer in the log. Expect takes them as a dialogue whose lines build
 * on each other, so their order matters: a search, for example, fills the list that a later line
 * shows. Where the log doesn't tell enough, tests execute a command directly, listen to its events
 * or read the user's clan.
 */
#include <gmock/gmock.h>

#include "sdk/commands/clan_commands.h"
#include "sdk/commands/friend_commands.h"
#include "sdk/social/clan.h"
#include "sdk/user/user.h"
#include "support/started_game.h"

namespace Kalvon::SDK {
namespace {

struct SocialCommands : testing::Test {
  using Dialogue = std::vector<std::pair<std::string, std::string>>;  // an instruction, and a part of its answer

  void Expect(const Dialogue& dialogue) {
    for (const auto& [instruction, answer] : dialogue) {
      std::string log = game.Do(instruction);
      game.Run(300);  // some answer after they have returned
      // Joins what was logged at once with what came during the run, so an answer may arrive in
      // either part.
      EXPECT_THAT(log + game.TakeLog(), testing::HasSubstr(answer)) << instruction;
    }
  }

  StartedGame game;
};

TEST_F(SocialCommands, AClanFromFoundingToLeaving) {
  const std::string me = game.User().PlayFabId();
  // The first seven lines need a player without a clan, and cclan then founds one. In its metadata
  // a:1,b:2,a:3 the last a wins, and the {0} in the name must come through as plain text. An
  // update with just a language and a name keeps the rest. In the later one b:4 is merged in
  // beside a, and perhaps is no boolean, so IsPublic stays True. The line rclans must come before
  // sclans, which shows what was found.
  Expect({{"showuserclan", "Player is not a member of a clan"},
          {"uclan en Owls", "Player is not already a member of a clan"},
          {"qclan", "Player is not a member of the clan."},
          {"rmembersclan", "Player is not a member of the clan."},
          {"clan.kick.player somebody", " - User Not HasClan"},
          {"sclans", "Search did not yield results"},
          {"get.clan.id nothing", "Search did not yield results"},
          {"cclan \"{0} Owls\" \"Up late\" True 5 a:1,b:2,a:3", "Clan {0} Owls was created"},
          {"cclan Larks Early true 0", "Player is already a member of a clan"},
          {"uclan en Owls", "Clan was updated"},
          {"suserclan",
           " Description: Up late\n TrophyJoinRequirement: 5\n IsPublic True\n"
           R"( Metadata: {"a":"3","b":"2"})"},
          {"uclan en Owls Asleep b:4 perhaps 9", "Clan was updated"},
          {"rclans owls", "Trying to request a clan: owls"},
          {"sclans",
           " Description: Asleep\n TrophyJoinRequirement: 9\n IsPublic True\n"
           R"( Metadata: {"a":"3","b":"4"})"},
          {"dclan", "Trying to delete clan: Owls"},
          {"ruserclan", "Owls"},
          {"smembersclan", "PlayFabId: " + me}});
  // The id is known once the clan has been founded, so the lines that need it form a second
  // dialogue. Its last line shows that no clan is found under the id after the only member has
  // left.
  const std::string id = game.User().Clan()->Id();
  Expect({{"get.clan.id " + id, " IsAdmin: True"},
          {"rmembersclan " + id, " Rol: ADMIN."},
          {"quitclan", "Successfully leave clan Owls!"},
          {"joinclan " + id, "Search did not yield results"}});
}

TEST_F(SocialCommands, BadArgumentsGetTheHelpAndChangeNothing) {
  game.Do("createclan Owls Late true 0 a:1");
  // The clan as text, compared again at the end to show that no rejected update got through in
  // part.
  const std::string before = game.User().Clan()->ToString();
  const Dialogue complaints = {
      {"createclan \" \" Early yes 0", " - IsPublic field is required, bool true/false."},
      {"createclan Larks Early true many", "Create clan"},
      {"uclan en Larks Early a:2,b", "a:2,b - Argument is not a valid  Metadata: 'key:value,key:value'"},
      {"uclan \"\" Larks", " - Language is required."},
      {"clan.kick.player \" \"", " - playfabId is required. "},
      {"rclans \" \"", " - name field is required. "},
      {"get.clan.id \"\"", " - clan id field is required. "},
      {"requestlb skillRating x y", "y - invalid maxResultsCount"}};
  for (const auto& [instruction, complaint] : complaints) {
    // Both parts are required: the complaint about the argument and the help with its sample.
    EXPECT_THAT(game.Do(instruction), testing::AllOf(testing::HasSubstr(complaint), testing::HasSubstr("Sample: ")));
  }
  // Unlike those above, these commands don't answer a bad value with the help; they log a parse
  // error.
  for (const char* instruction : {"requestlbnxt x", "requestlbp skillRating y", "get.division.an soon"}) {
    EXPECT_THAT(game.Do(instruction), testing::Not(testing::HasSubstr("Sample: ")));
  }
  // The exact list also shows that the complaints in the table above were not logged as errors.
  EXPECT_THAT(game.TakeErrors(),
              testing::ElementsAre("Couldn't parse x to int", "Couldn't parse y to int", "Failed to parse date: soon"));
  EXPECT_EQ(game.User().Clan()->ToString(), before);
  // None of the malformed leaderboard requests may have left a leaderboard behind.
  Expect({{"getlb", "Leaderboard not available"}});
}

TEST_F(SocialCommands, ARefusalIsNoSuccess) {
  game.Do("requestclans a");  // leaves a success on the player's record
  auto rude = std::make_shared<Clan>("jerk club", "Rude", Value(), true, 0);
  // Must be false although the search before it succeeded: the command has to report on its own
  // request and not on what the record still holds.
  EXPECT_FALSE(game.Await(game.Command<CommandCreateClan>().Execute(rude, "en")));
  game.TakeErrors();
  // Takes the clan with the highest trophy requirement from the list that the search above has
  // filled, one whose bar this player doesn't reach. The list must not be empty, as max needs at
  // least one element.
  std::shared_ptr<Clan> elite = std::ranges::max(game.User().Clan()->ShowClanList(), {}, &Clan::TrophyJoinRequirement);
  EXPECT_FALSE(game.Await(game.Command<CommandJoinClan>().Execute(elite->Id())));
}

TEST_F(SocialCommands, FriendsAreAnsweredWithTheServersCode) {
  std::vector<ResponseCode> codes;
  // Shared by both events, so the codes stand in the order in which the commands were answered.
  auto note = [&](ResponseCode code, const std::string&) { codes.push_back(code); };
  auto accepts = game.Command<CommandAcceptFriendRequestDef>().OnAcceptFriendRequestResult.Add(note);
  auto removals = game.Command<CommandRemoveFriendDef>().OnRemoveFriendResult.Add(note);
  const std::string sam = game.Other("sam").Id();
  // A blank id gives NOT_ALLOWED, an unknown one NOT_FOUND, sam SUCCESS, and sam a second time
  // CONFLICT. The removal afterwards adds the last SUCCESS.
  for (const std::string& id : {std::string("\" \""), std::string("nobody"), sam, sam}) game.Do("afr " + id);
  game.Do("removefriend " + sam);
  using enum ResponseCode;
  EXPECT_THAT(codes, testing::ElementsAre(NOT_ALLOWED, NOT_FOUND, SUCCESS, CONFLICT, SUCCESS));
  game.TakeErrors();
  // An unknown id is left out of the answer without spoiling the rest; on its own it gives an
  // empty list.
  Expect({{"request.status.online nobody;" + sam, " PlayerId: " + sam + "\n Online: True"},
          {"request.status.online nobody", "Player online:\n\n- Player online \n"}});
}

TEST_F(SocialCommands, TheChatsAreForAStateThatAddsThem) {
  game.Do("createclan Owls Late true 0");
  // Must come before AddCommands, to show that the menu doesn't know the chat commands by itself.
  game.Do("chat.open");
  EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Unknown command 'chat.open'")));

  game.State<MenuState>()->AddCommands(
      "chat.open chat.connect chat.sendmessage chat.gethistory chat.close chat.blockuser chat.unblockuser "
      "chat.isuserblockedbyme chat.blockedusers division.isseasonactive");
  // The message holds braces and the name of a command. It has to appear in the chat as typed,
  // neither used as a format nor run.
  const std::string sam = game.Other("sam").Id(), line = "[" + game.User().PlayFabId() + "]: {} quitclan";
  Expect({{"chat.open", "Chat client initialization complete"},
          {"chat.connect", "successfully"},
          {"chat.sendmessage \"{} quitclan\"", line},
          {"chat.gethistory 5", line},
          {"chat.blockuser " + sam, "UserId " + sam + " blocked"},
          {"chat.blockedusers", "id=" + sam},
          {"chat.unblockuser " + sam, "unblocked"},
          {"chat.isuserblockedbyme " + sam, "is not blocked"},
          {"chat.close", "Client disconnected"},
          {"division.isseasonactive", "Checking whether"}});
  // The player still has the clan created at the start, so the quitclan inside the message was not
  // carried out.
  EXPECT_TRUE(game.User().HasClan());
}

TEST_F(SocialCommands, LeaderboardsAndTheDivisionArePrinted) {
  // Each line relies on the position that the one before has left. The next page needs a
  // leaderboard first, a request for 99 items is cut to 15, and after requestlbf there is no
  // previous page. The second getlb follows a request around the player, which is why it can mark
  // the player's own row.
  Expect({{"requestlbnxt", "Please request a leaderboard before call for more items."},
          {"requestlb skillRating 40 10", "retrieving 10 items"},
          {"requestlbnxt 99", "retrieving 15 items"},
          {"requestlbpvs", "retrieving 15 items"},
          {"getlb", "Position: 85 "},
          {"requestlbf", "retrieving 10 items"},
          {"requestlbpvs", "Already got first position"},
          {"requestlbl", "doesnt support get last position"},
          {"requestlbp touchdowns 3", "stat gameName: touchdowns doesn't exists"},
          {"requestlbp", "around player: SkillRating success"},
          {"getlb", game.User().PlayFabId() + " <================ You"},
          {"updatedivision", "Number of data retrieved: 10"},
          {"dlb", "PlayFab Id: " + game.User().PlayFabId() + " Rank: "},
          {"get.division.an", "Name This Week StartDate 3/9/2026 12:00:00 AM"},
          {"get.division.an 2030-01-28T19:47:00Z", "No matching division announcement"}});
}

}  // namespace
}  // namespace Kalvon::SDK
