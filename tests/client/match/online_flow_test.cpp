// From Play to the result and into a rematch, against a console in a process of its own.

#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/unit_hud.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/start/helmet_carousel.h"
#include "client/match/start/info_windows.h"
#include "client/match/units/unit.h"
#include "client/started_client.h"
#include "game/match/kalvon_game_match.h"
#include "platform/base/json_tools.h"
#include "platform/services/hub.h"
#include "platform/services/services.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"
#include "sim/schema/runtime_player.h"
#include "support/console_process.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

// Plays online matches from the search to the result and back home, with the client in this
// process and its opponent in a second one. Meet starts the opponent and puts both into a search.
// From then on Until, and the helpers built on it, move both programs by the same simulated time,
// so that neither runs ahead of the other. The tests cut links, leave, restart or ask for a
// rematch at a chosen stage and then check what the player is shown.
class OnlineFlow : public testing::Test {
 protected:
  using Stage = SDK::MatchController::EState;

  // The game is constructed unstarted, so the match length and the overtime constant are already
  // changed when Start loads the client.
  explicit OnlineFlow(int seconds = 3) {
    game.SetMatchLength(seconds);
    game.EditData("gamedata/constants.json",
                  [](base::Value& data) { data.Find("constants")->Set("overtimeTime", 100); });
    game.Start();
    game.Wait(1);
  }

  // Needs the client at home, where Play can be tapped. A second call replaces the earlier rival,
  // since emplace destroys the old process object before it builds the new one.
  void Meet() {
    auto frameWithoutTime = [] { base::MainQueue::Run(0); };  // the queue's clock is the engine's to move
    rival.emplace(game.Folder(), std::vector<std::string>{"--profile", "rival", "--stepped"}, frameWithoutTime);
    game.Play(R"(tap "Play")");
    rival->Send("playmatch ladderOnline");
  }
  // Polls every 0.1 simulated seconds: two client frames of 0.05, then the same 0.1 for the rival
  // if there is one. The default of 90 therefore allows about 900 rounds and says nothing of real
  // time. The condition is asked again for the return value, so it must bear being called
  // repeatedly and must not change anything.
  [[nodiscard]] bool Until(const std::function<bool()>& holds, double seconds = 90) {
    for (; !holds() && seconds > 0; seconds -= 0.1) {
      for (int frame = 0; frame < 2; ++frame) game.Step(0.05);
      if (rival) rival->Send("wait 0.1");
    }
    return holds();
  }
  [[nodiscard]] bool UntilShown(std::string_view words) {
    return Until([&] { return game.Shows(words); });
  }
  // GetMatch is null while no match exists, hence the check before State. The comparison is for
  // equality, so a stage that begins and ends between two polls is missed.
  [[nodiscard]] bool UntilStage(Stage stage) {
    return Until([&] { return MatchHelpers::GetMatch() && MatchHelpers::GetMatch()->State() == stage; });
  }
  // The condition never holds, so the whole time runs out, with the rival kept in step; the result
  // would always be false and is dropped.
  void Pass(double seconds) {
    std::ignore = Until([] { return false; }, seconds);
  }

  StartedClient game{{.start = false}};
  // Empty until Meet, and declared after the game so that it is destroyed first.
  std::optional<ConsoleProcess> rival;
};

TEST_F(OnlineFlow, ASearchCanBeGivenUpAndBegunAgain) {
  // The second round shows that a cancelled search leaves nothing behind that hinders the next.
  for (int search = 0; search < 2; ++search) {
    game.Play(R"(tap "Play"
                 until "Finding an opponent"
                 until "Special abilities")");
    EXPECT_EQ(engine::FindAll<MatchmakingCarouselItem>().size(), 8u);
    game.Play(R"(tap "Cancel"
                 gone "Finding an opponent"
                 wait 0.5)");
    EXPECT_FALSE(game.Sees("m_closeResponsePopupButton"));
    EXPECT_EQ(MatchHelpers::GetMatch(), nullptr);
  }
  game.Play("tap \"Play\"\nuntil \"Finding an opponent\"");
  // Going to the background and back is enough to end a search. The drag afterwards reaches the
  // deck page only if the menu takes input again.
  game.Pause(true);
  game.Pause(false);
  game.Play(R"(until "The search has ended."
               tap m_closeResponsePopupButton
               wait 0.5
               drag 80,700 460,700
               until DeckPage)");
}

TEST_F(OnlineFlow, ASearchEndsWhenTheGameHasBeenUpdatedMeanwhile) {
  ScriptedAnswers answers(game);
  answers.Answer("GetTicket", services::Ticket{"Canceled", "", "Outdated"});
  game.Play(R"(tap "Play"
               until "The game has been updated." 4
               tap m_closeResponsePopupButton
               wait 0.5)");
  // Meet starts a search of its own, which the scripted cancellation would end as well.
  answers.Pass("GetTicket");
  Meet();
  EXPECT_TRUE(UntilStage(Stage::Playing));
}

TEST_F(OnlineFlow, ARematchThatIsAskedForBeforeTheResultOpensIsShownAndPlayed) {
  Meet();
  // The first round is the match that Meet arranged, the second its rematch; both must open with
  // the same signs and without remains of the search.
  for (int match = 0; match < 2; ++match) {
    SCOPED_TRACE(match);
    ASSERT_TRUE(UntilStage(Stage::Playing));
    Pass(1.5);
    Frame& f = *QuantumHelper::CurrentFrame();
    // The team on offense receives the kick-off, so the expected word depends on which side the
    // local team drew.
    const bool receives = MatchHelpers::IsLocalTeam(TeamNumber(f.GetGameData().GetOffenseTeamGameData().team));
    EXPECT_TRUE(game.Shows(receives ? "Receiving" : "Kicking"));
    EXPECT_FALSE(game.Shows("Cancel"));
    EXPECT_THAT(engine::FindAll<MatchmakingCarouselItem>(), testing::IsEmpty());
    ASSERT_TRUE(Until([this] { return !game.Shows("VS"); }, 6));
    ASSERT_TRUE(UntilStage(Stage::Results));
    Pass(0.5);
    if (match == 1) break;

    // Sent half a second into the results stage, before this client has been seen to show its
    // result; the request must still be there once it opens.
    rival->Send("rematch");
    ASSERT_TRUE(UntilShown("3 rematches left"));
    Pass(0.5);
    EXPECT_TRUE(game.Shows("wants a rematch"));
    game.Tap("m_rematchButton");
    game.Play(R"(until "Waiting for the opponent")");  // his program stands still meanwhile
    EXPECT_FALSE(game.Shows("Cancel"));
    EXPECT_FALSE(game.Shows("Finding an opponent"));
  }
  rival->Send("sf");
  ASSERT_TRUE(UntilShown("Your opponent has left"));
  EXPECT_FALSE(game.Find("m_rematchButton").Get<Button>()->interactable);
  game.Play("tap \"OK\"\nmenu");
}

TEST_F(OnlineFlow, TheDebugMenusSwitchesStayAtHome) {
  UnityDebugConfig::attributes.fields.showAfus = false;  // would take the opponent's underlays away too
  Meet();
  const bool playing = UntilStage(Stage::Playing);
  // The switches are shared by the whole process, so they are put back before the assertion can
  // leave the test.
  UnityDebugConfig::attributes = UnityDebugConfig::Shipped();
  ASSERT_TRUE(playing);
  // Both players' data must carry the switch as on, although it was off here while the match was
  // being arranged.
  for (int player = 0; player < 2; ++player) {
    const auto sent = RuntimePlayer::FromByteArray(QuantumHelper::CurrentFrame()->PlayerData(player));
    EXPECT_TRUE(sent.value().debugAttributes.value().fields.showAfus) << player;
  }
}

TEST_F(OnlineFlow, AMatchWhoseLinkWasLostStillEndsOnItsResult) {
  Meet();
  ASSERT_TRUE(Until([this] { return game.Sees("MatchMenuButton"); }));
  // The hub is hosted by this process, so the test can cut the player's own link from the server's
  // side.
  ClientProgram::Get().Services().HostedHub()->CutLinks(game.User().PlayFabId());
  ASSERT_TRUE(UntilShown("3 rematches left"));
  game.Play("tap \"OK\"\nmenu");
  // Exactly one error may come of the cut. Each also accepts an empty list, so the warnings are
  // allowed but not required.
  EXPECT_THAT(game.TakeErrors(), ElementsAre("OnDisconnected ConnectionLost"));
  EXPECT_THAT(game.TakeWarnings(), Each(HasSubstr("invoke event is deprecated")));
}

TEST_F(OnlineFlow, ARoomThatEndsAfterTheWhistleLeavesNobodyToPlayAgainWith) {
  for (const bool isResultOpen : {true, false}) {
    SCOPED_TRACE(isResultOpen);
    Meet();
    // One round cuts the links with the result already open, the other at the final whistle before
    // it opens. Both must end with the rematch button disabled.
    ASSERT_TRUE(isResultOpen ? UntilShown("3 rematches left") : UntilStage(Stage::Finished));
    services::Hub& hub = *ClientProgram::Get().Services().HostedHub();
    for (const auto& team : MatchHelpers::GetMatch()->Teams()) hub.CutLinks(team->Members()[0]->UserId());
    ASSERT_TRUE(UntilShown("Your opponent has left"));
    EXPECT_FALSE(game.Find("m_rematchButton").Get<Button>()->interactable);
    // Leads back to the menu, from which the next round's Meet taps Play.
    game.Play("until m_exitButton\nkey Escape\nmenu");
    game.TakeErrors();
  }
}

TEST_F(OnlineFlow, AnOpponentWhoGoesBeforeTheKickOffLeavesAMessageOnHome) {
  Meet();
  ASSERT_TRUE(UntilShown("Kickoff is near"));
  // Destroys the opponent's process object; Until then goes on with this client alone.
  rival.reset();
  ASSERT_TRUE(Until([this] { return game.Sees("m_closeResponsePopupButton"); }));
  game.Play(R"(tap m_closeResponsePopupButton
               gone m_closeResponsePopupButton
               menu
               tap "Play"
               until "Finding an opponent")");
  EXPECT_FALSE(game.Shows("Kickoff is near"));
  game.TakeErrors();
}

TEST_F(OnlineFlow, WhoGivesUpHimselfIsNotToldThatTheOpponentHasLeft) {
  Meet();
  ASSERT_TRUE(UntilShown("Kickoff is near"));
  game.Play(R"(tap "Cancel"
               menu
               wait 2)");
  EXPECT_FALSE(game.Sees("m_closeResponsePopupButton"));
}

TEST_F(OnlineFlow, WhoComesBackWhenTheMatchIsOverFindsHome) {
  // Reads the user afresh at each call, so it still works after the restart. A profile without the
  // entry counts as 0.
  auto played = [this] { return game.User().Statistics()["matches.played"].As<int>().value_or(0); };
  const int before = played();
  Meet();
  ASSERT_TRUE(Until([this] { return game.Sees("MatchMenuButton"); }));
  ClientProgram::Get().Services().HostedHub()->CutLinks(game.User().PlayFabId());  // no word of leaving gets out
  // Only the rival's time moves here, one second a round, until its answer names the finished
  // state. The bound keeps a match that never ends from hanging the test.
  for (int second = 0; rival->Send("wait 1").find("MatchFinishedState") == std::string::npos; ++second) {
    ASSERT_LT(second, 300);
  }
  game.Restart();
  // One more than before, so the match is counted although the player was away, and not twice.
  EXPECT_TRUE(game.WaitUntil([&] { return played() == before + 1; }));
  game.TakeErrors();
}

class LongOnlineMatch : public OnlineFlow {
 protected:
  // With 100 seconds instead of 3 the match is still running while the tests act on it.
  LongOnlineMatch() : OnlineFlow(100) {}
  void SetUp() override {
    Meet();
    // A failed assertion in SetUp keeps the test body from running, so each body may rely on a
    // match in progress.
    ASSERT_TRUE(Until([this] { return game.Sees("MatchMenuButton"); }));
  }
};

TEST_F(LongOnlineMatch, TheRivalsEmoteAndLeavingAreSeenAndTheOwnLeavingIsAskedAbout) {
  rival->Send("emoji 2");
  ASSERT_TRUE(Until([this] { return game.Sees("m_opposingTeamPosition/m_rivalEmoji"); }, 2));
  rival->Send("leave");
  ASSERT_TRUE(UntilShown("Your opponent has left"));
  game.Play(R"(tap MatchMenuButton
               tap m_exitButton
               until "If you leave, you lose this match."
               tap m_okButton
               menu)");
  EXPECT_THAT(game.TakeWarnings(), Each(HasSubstr("invoke event is deprecated")));
  game.Play("tap PlayButton\nuntil \"Finding an opponent\"");
}

TEST_F(LongOnlineMatch, AMatchThatIsLostIsExplainedOnHome) {
  services::Hub& hub = *ClientProgram::Get().Services().HostedHub();
  // Both sides lose their link in mid-match, so no result follows and the message must explain
  // why.
  for (const auto& team : MatchHelpers::GetMatch()->Teams()) hub.CutLinks(team->Members()[0]->UserId());
  ASSERT_TRUE(UntilShown("The match has ended: the connection to it was lost."));
  game.Play("tap m_closeResponsePopupButton\nmenu");
  game.TakeErrors();
}

TEST_F(LongOnlineMatch, ARestartLeadsBackIntoItWithHandAndStaminaBars) {
  // A copy, because the controller it comes from does not outlast the reset.
  const std::string id = MatchHelpers::GetMatch()->MatchID();
  Pass(2);
  ClientProgram::Get().Services().HostedHub()->CutLinks(game.User().PlayFabId());  // no word of leaving gets out
  base::Detach(UnityCore::ResetGame());
  // The old match's button has to vanish first; otherwise the next wait would be satisfied by it
  // at once.
  ASSERT_TRUE(Until([this] { return !game.Sees("MatchMenuButton"); }));
  ASSERT_TRUE(Until([this] { return game.Sees("MatchMenuButton"); }));
  game.TakeErrors();
  Pass(1);
  EXPECT_FALSE(game.Shows("VS"));
  EXPECT_EQ(MatchHelpers::GetMatch()->MatchID(), id);
  EXPECT_TRUE(game.Sees("RealHand/Card1"));
  // Comparing the units that have a bar with all bars in the scene uncovers doubled or orphaned
  // ones after the return. Two empty sets would match too, hence the last check.
  std::set<const Unit*> withBar;
  for (const Unit* unit : engine::FindAll<Unit>()) {
    if (unit->StaminaBar()) withBar.insert(unit);
  }
  EXPECT_THAT(engine::FindAll<Stamina>(), testing::SizeIs(withBar.size())) << "one each";
  EXPECT_FALSE(withBar.empty());
}

TEST(MatchmakingPages, OneOfEachKindIsChosenWhateverTheLimit) {
  for (int limit : {-1, 0, 1, 2, 50}) {
    base::Value data = *base::ParseJson(R"({"matchmakingSetup": [{"segment": "Default"}], "matchmaking": [
        {"segment": "Default", "asset_id": "star", "type_id": 0}, {"segment": "other", "asset_id": "pair", "type_id": 1},
        {"segment": "Default", "asset_id": "tip1", "type_id": 2}, {"segment": "Default", "asset_id": "tip2", "type_id": 2}]})");
    // Set before the table is built from the data; the temporary value refers to the same entry,
    // so the change reaches it.
    base::Value(data["matchmakingSetup"].Items()[0]).Set("maxNumberOfTips", limit);
    const MatchmakingUtilInfo table(data);
    auto chosenFor = [&](std::vector<std::string> segments) {
      std::vector<std::string> ids;
      for (const auto& page : table.Choose(segments)) ids.push_back(page.assetId);
      return ids;
    };
    EXPECT_THAT(chosenFor({"unknown", "other"}), ElementsAre("pair"));
    for (int draw = 0; draw < 20; ++draw) {
      const std::vector<std::string> pages = chosenFor({});
      // Limits of -1 and 0 give tip1, and 1 and 2 give tip2, on every draw. With 50 the tip is
      // left open and only the leading page is checked.
      if (limit <= 2) {
        EXPECT_THAT(pages, ElementsAre("star", limit < 1 ? "tip1" : "tip2")) << limit;
      }
      EXPECT_EQ(pages.at(0), "star");
    }
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
