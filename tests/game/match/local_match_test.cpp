/*
 * Plays whole matches against bots in one process and checks their results, cards, recordings and
 * bots. Trainee wraps the usual course: Begin gives the instruction and waits for the match state,
 * AwaitCards waits until cards may be played, PlayToTheResult speeds up to the end, and AwaitMenu
 * waits until the match is gone. Settings of the training match have to be edited before the game
 * starts, so those tests create it with start set to false.
 */
#include <gmock/gmock.h>

#include "game/match/kalvon_game_builders.h"
#include "game/match/kalvon_game_match.h"
#include "game/match/match_bots.h"
#include "platform/base/file.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_states.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"
#include "sim/host/recordings.h"
#include "support/started_game.h"

namespace Kalvon::ZarnVorda {
namespace {

using base::Value;
using testing::ElementsAre;
using testing::HasSubstr;

// The signed-in player and his matches against bots.
struct Trainee : StartedGame {
  using StartedGame::StartedGame;

  // Valid only while a match exists, since the pointer is dereferenced unchecked.
  static KalvonGameMatch& Match() { return *KalvonGameMatch::Current(); }

  void Begin(const std::string& instruction = "playmatch localTraining") {
    Do(instruction);
    RunUntil([&] { return InState<SDK::MatchGameState>(); });
  }
  void AwaitCards() {
    // Playing starts later than the match state does, so a test that plays a card or forces an end
    // waits for this first.
    RunUntil([] { return Match().CurrentFrame()->GetGameData().CanPlayCards(); });
  }
  void PlayToTheResult() {
    Match().SetSimulationSpeed(40);
    RunUntil([] { return Match().MatchEndProcessed(); });
  }
  void AwaitMenu() {
    // The menu state alone is not enough: the controller of the old match must be gone too before
    // the next one begins.
    RunUntil([&] { return InState<SDK::MenuState>() && !GetCore().MatchController(); });
  }
  // Of each tick from now on.
  static std::shared_ptr<std::map<std::int32_t, std::uint64_t>> Checksums() {
    // Shared between the handler, which stays with the match, and the caller, who still reads the
    // map when that match is over.
    auto checksums = std::make_shared<std::map<std::int32_t, std::uint64_t>>();
    HostedMatch& match = *Match().Hosted();
    match.Callbacks().OnSimulateFinished.Add(match, [checksums](simulation::Game&, const simulation::FrameBase& frame) {
      (*checksums)[frame.Number()] = frame.Checksum();
    });
    return checksums;
  }
  void EditTraining(const Value& keys) {
    EditData("gamedata/match_types.json", [&](Value& file) {
      // Changes the first row, the one the training matches of these tests are played with.
      Value training = file["matchTypes"]["rows"].Items()[0];
      for (const auto& [key, value] : keys.Entries()) training.Set(key, value);
    });
  }
};

TEST(LocalMatch, IsPlayedReportedAndRepeatedByItsReplay) {
  Trainee game;
  game.Begin("play");
  const auto played = game.Checksums();
  game.AwaitCards();
  SDK::MatchTeamMember& player = game.Match().MemberOf(0);
  // Kept as a pointer to tell when the card has been played: the slot then holds another one.
  const SDK::CardTemplate* card = player.CardsInHand()[2];
  game.Do("selectcard 2");
  EXPECT_EQ(player.SelectedCardIdx(), 2);
  game.Do("dropcard 0 100 2");  // far outside the field
  game.RunUntil([&] { return player.CardsInHand()[2] != card; });
  // The drop outside the field still counts as exactly one play.
  EXPECT_EQ(player.Stats()["cards"][card->CardName()]["play"].As<int>(), 1);

  game.PlayToTheResult();
  const std::string id = game.Match().MatchID();
  const SDK::MatchStats stats = *game.Match().LastMatchStats();
  // The reported result must agree with the score in the simulation itself.
  EXPECT_EQ(stats.teamResults[1], game.Match().CurrentFrame()->GetTeam(1).score);
  EXPECT_GT(game.Match().MemberOf(1).StatsSum()["cards"]["play"].As<int>(), 10) << "the bot plays at any speed";
  EXPECT_FALSE(game.Match().MemberOf(1).StatsSum()["units"].Entries().empty());
  game.Do("sf");
  game.AwaitMenu();

  game.Do("request.matches");
  EXPECT_THAT(game.Do("show.matches"),
              HasSubstr(fmt::format("Result: {} - {}", stats.teamResults[0], stats.teamResults[1])));
  // Fetches the replay of the reported match by its id; the next command plays it.
  game.Do("rreplay " + id);
  game.Begin("pdr");
  const auto replayed = game.Checksums();
  game.PlayToTheResult();
  // Both go on until the result is there, one longer than the other.
  const std::int32_t last = std::min(played->rbegin()->first, replayed->rbegin()->first);
  EXPECT_EQ(replayed->at(last), played->at(last));
  EXPECT_EQ(game.Match().MemberOf(1).GetCustomData("league").As<std::string>(), "Training Squad");
}

TEST(LocalMatch, NeedsNoBackend) {
  Trainee game({.offline = true});
  game.Begin();
  game.PlayToTheResult();
  game.Do("exit");
  game.AwaitMenu();
}

TEST(LocalMatch, EndsByForceAndIsLeftOnlyWithItsRewards) {
  Trainee game;
  // Team 0 is the player's, so a forced win gives winner 0 and a forced loss 1.
  for (auto [command, winner] : {std::pair{"forcewin", 0}, {"forcelose", 1}}) {
    game.Begin();
    game.AwaitCards();
    game.Do(command);
    game.RunUntil([&] { return game.InState<SDK::MatchFinishedState>(); });
    EXPECT_EQ(game.Match().GetWinningTeamIndex(), winner);
    // The match is decided but its end is not yet processed, so leaving is refused. After
    // PlayToTheResult the same command works.
    EXPECT_THAT(game.Do("sf"), HasSubstr("Match not ready to be exited yet"));
    game.PlayToTheResult();
    game.Do("sf");
    game.AwaitMenu();
  }
}

TEST(LocalMatch, CountsOvertimeBelowZero) {
  Trainee game;
  game.Begin();
  game.AwaitCards();
  // Written straight into the running frame, which spares the test a whole match with an even
  // score.
  game.Match().CurrentFrame()->GetMatchState()->matchState = MatchState::SetOvertime;
  game.RunUntil([&] { return game.Match().TimeLeft() < -2; });
  // The time runs on evenly below zero: the first value under -2 is still above -3, such as -2.1.
  EXPECT_GT(game.Match().TimeLeft(), -3);
  game.Do("forcewin");
  game.PlayToTheResult();
  EXPECT_TRUE(game.Match().LastMatchStats()->hasOvertime);
  EXPECT_EQ(game.Match().MemberOf(0).OtherStats()["winOvertime"].As<int>(), 1);
  EXPECT_EQ(game.Match().MemberOf(1).OtherStats()["winOvertime"].As<int>(), 0);
}

TEST(LocalMatch, DealsCardsAtTheLevelsOfItsType) {
  Trainee game({.start = false});
  game.EditTraining(Value::Map({{"maxCardLevel", 3}, {"botOverride", "champion1"}}));
  game.Start();
  game.Begin();
  // The limit of 3 does not raise the player's cards, which stay at 1, while the champion bot
  // plays at the full 3.
  EXPECT_EQ(game.Match().MemberOf(0).NextCard()->Level(), 1);
  EXPECT_EQ(game.Match().MemberOf(1).NextCard()->Level(), 3);
}

TEST(LocalMatch, MayBeLeftByWhoeverHearsOfIt) {
  Trainee game;
  game.Begin();
  // The match is left from inside one of its own events, so it has to survive being ended while it
  // is still calling its listeners. The second Begin shows that nothing of it stands in the way of
  // a new match.
  const base::Subscription leave = game.Match().GameEventsListener()->OnCardStatUpdate.Add(
      [&](MemberPlace, std::string_view, std::int32_t) { game->ExitCurrentMatch(); });
  game.Match().SetSimulationSpeed(200);
  game.AwaitMenu();
  game.Begin();
  game.AwaitCards();
}

TEST(LocalMatch, ThatNeverStartsIsCancelled) {
  Trainee game({.settings = Value::Map({{"failsetupquantumsession", true}})});
  game.Do("play");
  // At this point the match must still be waiting for the players' data; it is given up only after
  // that, and the player returns to the menu by himself.
  game.Run(19'000);
  EXPECT_EQ(game.Match().QuantumControllerState(), EQuantumMatchState::WaitingPlayersData);
  game.AwaitMenu();
}

TEST(Recordings, ASnapshotGoesOnWhereItWasTaken) {
  Trainee game;
  game.Begin();
  game.Run(20'000);
  const std::int32_t tick = game.Match().GetSimulationLastFrame();
  game.Match().TakeSnapshot()->SaveToFile(game->ProfileFolder() / "moment");
  game.Do("leave");
  game.Begin("loadsnapshot moment");
  // Allows ticks from the one of the snapshot to 16 later: not a fresh start, and not before the
  // moment that was saved.
  EXPECT_NEAR(game.Match().GetSimulationLastFrame(), tick + 8, 8);
}

TEST(Recordings, DamagedOnesLeadBackToTheMenu) {
  Trainee game;
  game.Begin();
  game.Run(20'000);
  // All five recordings are taken from the one match before it is left, and each has a different
  // fault: a replay without an end, a shortened frame, a missing team, a member without his data,
  // and a frame without its game parameters.
  const auto unfinished = game.Match().GenerateMatchReplay();
  const auto cut = std::static_pointer_cast<QuantumMatchSnapshot>(game.Match().TakeSnapshot());
  cut->data.snapshot.frame.resize(100);
  const auto lonely = std::static_pointer_cast<QuantumMatchSnapshot>(game.Match().TakeSnapshot());
  lonely->data.teams[0].reset();
  const auto bare = std::static_pointer_cast<QuantumMatchReplay>(game.Match().GenerateMatchReplay());
  bare->data.teams[0]->members[0].customData = {};
  // Takes the parameters out just for the snapshot and puts them back, so that the running match
  // can go on until it is left.
  const auto params = std::exchange(game.Match().CurrentFrame()->Globals().gameParams, {});
  const auto lawless = game.Match().TakeSnapshot();
  game.Match().CurrentFrame()->Globals().gameParams = params;
  game.Do("leave");

  // Saves the recording, tries to play it, waits until the game is back in the menu and returns
  // the errors logged on the way.
  auto errorsOf = [&](const SDK::MatchRecording& recording, const std::string& command) {
    recording.SaveToFile(game->ProfileFolder() / "recording");
    game.Do(command + " recording");
    game.AwaitMenu();
    return game.TakeErrors();
  };
  // These three were changed after they were taken, so they are encoded again. The other two were
  // recorded with their fault and need nothing.
  cut->EncodeData();
  lonely->EncodeData();
  bare->EncodeData();
  EXPECT_THAT(errorsOf(*cut, "loadsnapshot"), ElementsAre(HasSubstr("could not be started")));
  EXPECT_THAT(errorsOf(*lonely, "loadsnapshot"), ElementsAre(HasSubstr("could not be started")));
  EXPECT_THAT(errorsOf(*bare, "loadreplay"), ElementsAre(HasSubstr("could not be started")));
  EXPECT_THAT(errorsOf(*lawless, "loadsnapshot"), testing::Contains(HasSubstr("its state is damaged")));
  EXPECT_THAT(errorsOf(*unfinished, "loadreplay"), ElementsAre(HasSubstr("its replay ends here")));
  // Not a recording at all: this one is refused in the answer to the command, and the game never
  // leaves the menu.
  base::WriteFile(game->ProfileFolder() / "noise", "noise");
  EXPECT_THAT(game.Do("loadreplay noise"), HasSubstr("Couldn't read replay from: noise"));
  EXPECT_EQ(game.TakeErrors().size(), 1u);
  EXPECT_TRUE(game.InState<SDK::MenuState>());
}

TEST(Bots, SendEmojisOnlyWhenTheMatchTypeLetsThem) {
  for (bool allowed : {true, false}) {
    Trainee game({.start = false});
    game.EditTraining(Value::Map({{"botSendEmojis", allowed}, {"botOverride", "champion1"}}));
    game.Start();
    game.Begin();
    game.AwaitCards();
    std::vector<std::pair<int, int>> emojis;  // team, emoji
    const base::Subscription listener = game.Match().OnEmojiTriggered.Add(
        [&](SDK::MatchTeamMember& sender, std::int32_t emoji) { emojis.emplace_back(sender.Team().TeamIdx(), emoji); });
    // Raises the score event by hand, first for the bot's team 1 and then for the player's team 0.
    // The bot answers its own score with emoji 1 and the other's with 2; when the type forbids
    // emojis, the list stays empty.
    for (int scorer : {1, 0}) {
      EventOnScore score{};
      score.team = game.Match().CurrentFrame()->GetTeam(scorer).Ref();
      EventOnScore::OnRaised.Raise(score);
    }
    game.Run(500);
    EXPECT_EQ(emojis, (allowed ? decltype(emojis){{1, 1}, {1, 2}} : decltype(emojis){}));
  }
}

TEST(Bots, TheTutorialsPlaysOnlyWhatItIsTold) {
  Trainee game({.start = false});
  game.EditTraining(Value::Map({{"botOverride", "ftueBot"}, {"startMana", 10}}));
  game.Start();
  game.Begin();
  game.AwaitCards();
  SDK::MatchTeamMember& member = game.Match().MemberOf(1);
  IFTUEBot& bot = *game->TutorialManager()->GetHandler<IFTUEBot>();
  // The count runs over the whole match, so the expected numbers rise from 0 to 1 to 2. Before the
  // first card there is no entry, which reads as 0.
  auto plays = [&] {
    game.Run(1000);
    return member.StatsSum()["cards"]["play"].As<int>().value_or(0);
  };
  bot.TryPlayCard("no such card", {0, 0});
  EXPECT_EQ(plays(), 0);
  bot.TryPlayCard(member.CardsInHand()[1]->CardName(), {0, 0});
  EXPECT_EQ(plays(), 1);
  game.AwaitCards();
  // Besides a card's name the bot also takes a role, and plays a card that fits it.
  bot.TryPlayCard(ZarnCardTemplate::Of(member.CardsInHand()[0])->GetUnitAttributes()->Role(), {0, 0});
  EXPECT_EQ(plays(), 2);

  game.Do("leave");
  // The bot's handler goes with its match, so the tutorial finds none afterwards.
  EXPECT_EQ(game->TutorialManager()->FindHandler<IFTUEBot>(), nullptr);
}

TEST(Bots, FitThePlayersLevelAndAnUnknownOneLeavesNoMatchBehind) {
  Trainee game({.start = false});
  game.EditTraining(Value::Map({{"botOverride", "nobody"}}));
  game.Start();
  game.Do("play");
  // An unknown bot costs one error and the match; the game has to come back to the menu, fit for
  // the next Begin.
  EXPECT_EQ(game.TakeErrors().size(), 1u);
  game.AwaitMenu();

  game.Begin("playmatch fixedCardLevelLocalTest");
  EXPECT_THAT(game.Match().MemberOf(1).UserId(), testing::StartsWith("rookie"));
}

TEST(MatchCommands, RefuseBadArguments) {
  Trainee game;
  // A valid setting first, so that the check after the loop can show that the refused "7" has not
  // changed it.
  game.Do("set.allow.bots FORCENOBOTS");
  for (auto [instruction, error] : {std::pair{"set.allow.bots 7", "invalid DebugBotSetting enum argument: 7"},
                                    {"onlinebot a b two c", "Invalid bot Index: two"},
                                    {"playmatch nothing", "Event nothing can't be played!"}}) {
    game.Do(instruction);
    EXPECT_THAT(game.TakeErrors(), testing::Contains(error));
  }
  EXPECT_THAT(game.Do("get.allow.bots"), HasSubstr("matchmaking bots settings: ForceNoBots"));
  // The word is matched by case: "Play" instead of "play" brings up the usage text.
  EXPECT_THAT(game.Do("rreplay id Play"), HasSubstr("rreplay <matchId> <play>"));
  EXPECT_THAT(game.Do("replay"), HasSubstr("No replay is available!"));
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
