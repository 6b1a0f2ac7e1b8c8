/*
 * Runs text commands as a console would and compares their answers and logged errors. The first
 * test walks a table in which earlier commands prepare the state for later ones; the second
 * derives bad instructions from the command tables themselves, so a command added there is tested
 * too. The last two share a list of commands that have to wait, and check that these end without a
 * backend and survive the end of the app.
 */
#include "live_game.h"
#include "platform/base/text.h"
#include "sdk/commands/catalogue.h"

namespace {

TEST(LiveOpsCommands, AnswerGoodArguments) {
  // The game is not started yet, because the store file has to be changed before Start reads it.
  LiveGame game(false);
  game.EditData("gamedata/stores.json", [](Value& file) {
    // Edits the file as text, which renames the placement wherever it occurs; claim.w2e below asks
    // for placementId1.
    file = Json(base::Replace(base::WriteJson(file), "rewardedVideo", "placementId1"));
  });
  game.Start();
  game.Do("startevent weekCup");
  // This one win with three touchdowns makes step 1 of the cup, firstWin and score3 claimable in
  // the table below.
  game.ReportMatch("weekCup", true, R"({"touchdown": 3})");
  game.Run(2000);
  // The order matters: the same claimreward succeeds and then conflicts, and inboxread has no
  // messages until inboxupdate has run. The answers are matched as substrings, so the empty one
  // accepts whatever inboxupdate says.
  const std::pair<const char*, const char*> cases[] = {
      {"eventdef", "AccumulateStats: True LinearCumulative: True\n -index: 1 condition: cupScore2 reward: coinsMedium"},
      {"availableevents", "ID: weekCup Event:cup Name: Week Cup Description: Reach every step"},
      {"test.listcompletedsteps", "No new steps."},
      {"claimreward weekCup 1", "Items:\nID: CM Amount: 150 Type: currency"},
      {"claimreward weekCup 1", "Response: CONFLICT"},
      {"claimitem unknown thing", "Response: NOT_FOUND\nItemCollection: "},
      {"achievements", "ID: firstWin field: matches.won current: 1 target: 1 claimed:False"},
      {"claimachievement firstWin", "By claiming achievement firstWin received reward: \n id: CM amount: 50"},
      {"claimachievement unknown", "By claiming achievement unknown received reward: \n"},
      {"claim.daily.challenge score3", "By claiming daily challenge score3 received reward: \n id: CM amount: 150"},
      {"daily.statistics", "\nmatches.won;1"},
      {"timed.login.claim", "Claimed timed login step"},
      {"claim.w2e placementId1", "Watch to earn claim result: \nType: "},
      {"claim.item.w2e other", "Claimed a WatchToEarn reward\nitem: "},
      {"inboxread", "- User has no cached messages"},
      {"inboxupdate", ""},
      {"inboxread", R"({Id: title Localized: False Content: "Welcome!" Mode: PlainText})"},
      {"notifications", "Type: HOME_BANNER ID: welcomebanner"},
      {"cn unknown", "Couldn't find notification + unknown"},
      {"homenews en", "Starter Pack - 1/2/2024 9:00:00 AM - "},
      {"load.from.file.homebanner content/home-banners/en/welcomebanner.json", "True"},
  };
  for (const auto& [instruction, answer] : cases) EXPECT_THAT(game.Do(instruction), HasSubstr(answer)) << instruction;

  EXPECT_THAT(game.Do("load.from.file.homebanner nowhere.json"), HasSubstr("False"));
  // Just three errors for the whole table and the missing file: the repeated claim, the unknown
  // item and the file. The unknown achievement and the unknown notification are answered without
  // an error.
  EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("CONFLICT"), HasSubstr("NOT_FOUND"),
                                             "Failed to load HomeBannerController file nowhere.json"));
}

TEST(LiveOpsCommands, AnswerBadArgumentsWithTheirHelpAndClaimNothing) {
  LiveGame game;
  std::vector<std::string> instructions;
  for (CommandTable table : {EventCommands(), RewardCommands(), InboxCommands()}) {
    for (const CommandInfo& command : table) {
      // No command of these tables may accept the arguments 1 2 3; a new one that does will fail
      // here.
      instructions.push_back(std::string(command.Name()) + " 1 2 3");
      // Without arguments only commands that require some are wrong, so the others are left out.
      if (command.minArgsCount > 0) instructions.emplace_back(command.Name());
    }
  }
  game.sent.clear();
  for (const std::string& instruction : instructions) {
    // The help starts with the command's name: "claimreward 1 2 3" must answer with "claimreward:
    // ". For a bare name find returns npos and substr keeps it whole.
    EXPECT_THAT(game.Do(instruction), HasSubstr(instruction.substr(0, instruction.find(' ')) + ": "));
    EXPECT_THAT(game.TakeErrors(), Not(IsEmpty())) << instruction;
  }
  // The number of arguments is right here, but a value is not: a step that is no number, step 0
  // and an empty id.
  for (const char* instruction : {"claimreward weekCup x", "claimreward weekCup 0", "claimitem \"\" thing"}) {
    game.Do(instruction);
  }
  EXPECT_THAT(game.TakeErrors(), ElementsAre("Wrong arguments"));
  // The proof that nothing was claimed: apart from the regular poll for badges no named operation
  // went out.
  EXPECT_THAT(game.sent, Each(Key(AnyOf("", "GetBadges"))));
}

// Each of these waits for the backend or the content store.
constexpr const char* WaitingInstructions[] = {"startevent weekCup",
                                               "claimreward weekCup 1",
                                               "claimitem a b",
                                               "timed.login.claim",
                                               "claim.w2e a",
                                               "claim.item.w2e",
                                               "inboxupdate",
                                               "inboxclear",
                                               "notifications",
                                               "cn shopId",
                                               "news fr",
                                               "homebanner fr",
                                               "logtextcontent https://content.invalid/support/none.json"};

TEST(LiveOpsCommands, ComeToAnEndInOfflineMode) {
  StartedGame game({.offline = true});
  for (const char* instruction : WaitingInstructions) game.Do(instruction);
  // Other errors are welcome, since there is no backend to answer; a command must just not end in
  // an exception.
  EXPECT_THAT(game.TakeErrors(), Not(Contains(HasSubstr("Error during command input handling"))));
}

TEST(LiveOpsCommands, MayBeCutOffByTheEndOfTheApp) {
  LiveGame game(false);
  // Cuts the commands off before their first frame, after one and after two, so that they are
  // caught at different points of their waiting.
  for (int frames = 0; frames < 3; ++frames) {
    game.Start();
    for (const char* instruction : WaitingInstructions) {
      // Detached, because Do would wait for the answer and leave nothing to cut off.
      base::Detach(game->GameStateManager()->ExecuteSingleInstruction(instruction, EInstructionSource::Internal));
    }
    for (int i = 0; i < frames; ++i) game.Frame();
    game.Stop();
    // Gives whatever is still under way time to come back after the app has gone, which is when a
    // task resumed wrongly would log its error.
    game.Run(1000);
    EXPECT_THAT(game.TakeErrors(),
                Not(Contains(AnyOf(HasSubstr("Task execution failed"), HasSubstr("Error during command")))));
  }
}

}  // namespace
