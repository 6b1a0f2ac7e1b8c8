// The HUD in a running training match.

#include "client/app/core/device_settings.h"
#include "client/match/hud/emotes.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/status_bar.h"
#include "client/match/stage/quantum_helper.h"
#include "client/screens/cards/hand_card_face.h"
#include "client/started_client.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/engine/draw/camera.h"
#include "sdk/match/match_controller.h"
#include "sim/host/card_template.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Every test plays in a fresh training match of its own. It acts either as the player does, with
// taps and drags on the HUD, or from behind, by writing into the simulation's state and raising
// its events; then it lets the game run and reads what the HUD shows. Tests that play cards call
// AwaitSnap first, because cards are taken only at certain times and cost energy. The waits are
// part of the checks: many of them lie just before or just after a time limit of the HUD.
class Hud : public testing::Test {
 protected:
  Hud() { game.StartTraining(); }

  // Before a snap, with a full bar that holds still for the test.
  void AwaitSnap() {
    ASSERT_TRUE(game.WaitUntil(
        [] { return Data().OnSnap() && Data().CanPlayCards() && State().gamePhase == GamePhase::PreSnap; }, 60));
    SetEnergy(10);
    game.Wait(0.6);
  }
  void SetEnergy(int energy) {
    // Written straight into the simulation; the short wait lets the HUD catch up.
    QuantumHelper::GetLocalQuantumUser()->manaBar.value = energy;
    game.Wait(0.1);
  }
  // Raises the event as if the match had sent it, with fields left at their defaults unless fill
  // sets them. The 0.3 seconds afterwards count towards the time that a banner is up.
  template <class E>
  void Raise(std::function<void(E&)> fill = {}) {
    E event{};
    if (fill) fill(event);
    E::OnRaised.Raise(event);
    game.Wait(0.3);
  }

  static ZarnGameData& Data() { return *QuantumHelper::GameData(); }
  static GameState& State() { return Data().currentState; }
  static SDK::MatchTeamMember& Me() { return *MatchHelpers::GetLocalTeamMember(); }
  static CardSelectorUI& Hand() { return *ZarnMatchStatusUI::Instance()->CardSelectorUI(); }
  // Looked up anew at each call, so after a play it is whatever card now sits in that place.
  static Object& Card(int place) { return Hand().CardAt(place)->GetObject(); }
  // A fixed spot on the field, turned into pixels by the camera as it stands at the moment of the
  // call.
  static Vec2 OnField() { return Vec2(engine::MainCamera()->WorldToScreen({1, 0, -5})); }

  // The listener shares ownership of the list, so it can be called safely for as long as it is
  // registered. Only the kind of answer is kept, in the order of arrival.
  std::shared_ptr<std::vector<PlayCardType>> WatchAnswers() {
    auto answers = std::make_shared<std::vector<PlayCardType>>();
    Hand().EventPlayCardResolved.Add(Hand(), [answers](int, PlayCardType type, auto*) { answers->push_back(type); });
    return answers;
  }

  StartedClient game;
};

TEST_F(Hud, ACardIsPlayedOnceByADragOrByTwoTaps) {
  AwaitSnap();
  const auto answers = WatchAnswers();
  // Remembered before the play, since this is the card that should then take the empty place.
  const SDK::CardTemplate* next = Me().NextCard();
  const Vec3 rest = Card(0).Position();

  // Over the hand it follows the pointer at once, and letting go there plays nothing.
  const Vec2 beside = game.PixelsOf(Card(0)) + Vec2(60, 10);
  game.Press(game.PixelsOf(Card(0)));
  game.Step();
  game.Move(beside);
  for (int frame = 0; frame < 10; ++frame) {
    game.Step();
    // Checked in every one of ten frames, so a card that glides after the pointer would fail in
    // the first ones.
    EXPECT_LT(glm::distance(Vec2(Card(0).Position()), beside), 1) << frame;
  }
  game.Release();
  game.Wait(0.3);
  // Letting go over the hand leaves the card selected, though nothing was played.
  EXPECT_EQ(Hand().SelectedCardIndex(), 0);
  EXPECT_TRUE(answers->empty());

  game.Drag(game.PixelsOf(Card(0)), OnField());
  // A play is answered twice, first with Queue and then with Play. The limit stays below the two
  // seconds after which an unanswered card comes back.
  ASSERT_TRUE(game.WaitUntil([&] { return answers->size() == 2; }, 1.9));
  game.Wait(0.1);
  EXPECT_EQ(*answers, (std::vector{PlayCardType::Queue, PlayCardType::Play}));
  EXPECT_EQ(Card(0).Get<ZarnCardUI>()->Content().CardTemplate(), next);
  EXPECT_LT(glm::distance(Card(0).Position(), rest), 1);

  answers->clear();
  SetEnergy(10);
  game.Tap(Card(1));
  game.TapAt(OnField());
  // Waits the whole time and not just until two answers are in, so that a card played twice would
  // show up as extra answers.
  game.Wait(1.9);
  EXPECT_EQ(*answers, (std::vector{PlayCardType::Queue, PlayCardType::Play}));
}

TEST_F(Hud, TheAnswerToOneCardDoesNotEndTheDragOfTheNext) {
  AwaitSnap();
  const auto answers = WatchAnswers();
  game.Drag(game.PixelsOf(Card(0)), OnField());
  // Begins while the first card's answers are still coming in. If one of them ended this drag,
  // there would be one Queue and not two.
  game.Drag(game.PixelsOf(Card(1)), OnField());
  game.Wait(0.2);
  EXPECT_EQ(std::ranges::count(*answers, PlayCardType::Queue), 2);
}

TEST_F(Hud, ACardIsAlsoPlayedBeforeTheMatchHasToldOfItsSelection) {
  AwaitSnap();
  const auto answers = WatchAnswers();
  // Clears away what was logged so far, so that the last check sees only the warnings of this
  // play.
  game.TakeWarnings();
  ASSERT_EQ(Me().SelectedCardIdx(), -1);
  // Goes straight to the match, past the hand, so no selection was ever announced. The play is
  // accepted all the same and leaves a single warning.
  ASSERT_TRUE(MatchHelpers::GetMatch()->PlaySelectedCard(Me().UserId(), {1, -5}, 0));
  ASSERT_TRUE(game.WaitUntil([&] { return answers->size() == 2; }, 1.9));
  EXPECT_EQ(answers->back(), PlayCardType::Play);
  EXPECT_EQ(game.TakeWarnings(), std::vector<std::string>{"Invalid card index received"});
}

TEST_F(Hud, ATouchThatPlaysNothingSaysWhy) {
  AwaitSnap();
  FindTutorialHandler<ZarnPopUp>()->ShowSensitivePopUp("ZarnInGamePopUp", "ftue/goal_msg", "", "");
  game.Wait(0.5);
  // Pressing and lifting are kept apart, because neither half of the touch that closes the message
  // may also count as a tap on the field.
  game.Press(OnField());
  game.Wait(0.5);
  game.Release();
  game.Wait(0.2);
  EXPECT_FALSE(game.Shows("Pick a card first") || game.Shows("end zone")) << "it has closed the coach's message";

  game.TapAt(OnField());
  game.Wait(0.2);
  EXPECT_TRUE(game.Shows("Pick a card first"));

  SetEnergy(0);
  game.Drag(game.PixelsOf(Card(0)), OnField());
  game.Wait(0.5);
  EXPECT_TRUE(game.Shows("Not enough energy"));
  EXPECT_FALSE(game.Shows("Pick a card first"));
  // The refused card is back in the hand.
  EXPECT_TRUE(game.Sees("RealHand/Card1"));
  EXPECT_GT(Card(0).FindBelow("m_energyFill")->Get<Image>()->fillAmount, 0.3f);

  // With no units allowed, the team counts as complete at once and no card needs to be played for
  // it.
  QuantumHelper::CurrentFrame()->GetDebugConfig()->fields.maxUnitsPerTeam = 0;
  game.Wait(0.3);
  game.TapAt(OnField());
  EXPECT_TRUE(game.WaitUntil([this] { return game.Shows("Your team is complete"); }, 1));
  EXPECT_NE(Card(1).FindBelow("Picture")->Get<Image>()->material, nullptr);
}

TEST_F(Hud, ACardWithoutAnAnswerComesBackAfterTwoSeconds) {
  AwaitSnap();
  const auto answers = WatchAnswers();
  // Without its listeners nobody passes the play on, so no answer can come.
  Hand().EventCardPlayed.Clear();
  game.Drag(game.PixelsOf(Card(2)), OnField());
  // Together with the next wait this brackets the limit: still away after 1.8 seconds, back after
  // 2.1, and reported once as Invalid.
  game.Wait(1.8);
  EXPECT_FALSE(Card(2).ActiveSelf());
  game.Wait(0.3);
  EXPECT_TRUE(Card(2).ActiveSelf());
  EXPECT_EQ(*answers, std::vector{PlayCardType::Invalid});
}

TEST_F(Hud, ShowsDownClockEnergyAndScore) {
  AwaitSnap();
  EXPECT_EQ(game.Words("m_downsCount"), "1");
  SetEnergy(4);
  EXPECT_EQ(game.Words("m_manaBarUI/Label"), "4");

  struct Case {
    int timeLeft;
    bool secondHalf;
    const char *clock, *half;
  };
  // In the first half the clock runs to half-time, which is at 120 seconds left: 200 - 120 = 80,
  // or 1:20. In the second half it shows all that is left, so 96 is 1:36.
  for (const Case& c : {Case{200, false, "1:20", "1st"}, Case{96, true, "1:36", "2nd"}}) {
    QuantumHelper::CurrentFrame()->GetTimer()->value = c.timeLeft;
    State().halfTimeActivated = c.secondHalf;
    game.Step();
    EXPECT_EQ(game.Words("m_timerText"), c.clock);
    EXPECT_EQ(game.Words("m_regularTimeLabel"), c.half);
  }

  QuantumHelper::GetLocalQuantumTeam()->score += 7;
  game.Wait(0.4);
  EXPECT_TRUE(game.Shows("+7"));
  // The gain is announced first, and the total keeps its old value until about a second later.
  EXPECT_EQ(game.Words("m_userTeamScoreText"), "0");
  game.Wait(1);
  EXPECT_EQ(game.Words("m_userTeamScoreText"), "7");
}

TEST_F(Hud, APuntCanBeCalledAndTheHandTurnsToDefense) {
  // WaitUntil calls this over and over, and every call sets the timer back to 200, so the half
  // cannot run out during the long wait for a punt.
  const auto isOffered = [this] {
    QuantumHelper::CurrentFrame()->GetTimer()->value = 200;  // the clock is held: at a half's end no call is taken
    return game.Sees("Punt");
  };
  ASSERT_TRUE(game.WaitUntil(isOffered, 400));
  EXPECT_EQ(game.Words("Category"), "Offense");
  game.Wait(0.3);
  game.Tap("Punt");
  EXPECT_TRUE(game.WaitUntil([] { return Data().OnPunt(); }));
  ASSERT_TRUE(game.WaitUntil([this] { return game.Words("Category") == "Defense"; }, 30));
  EXPECT_FALSE(game.Sees("Punt"));
  // The label alone would not do: the cards in the hand must have been exchanged too.
  EXPECT_EQ(Card(0).Get<ZarnCardUI>()->Content().CardTemplate()->Category(), ZarnCardCategory::Defense);
}

TEST_F(Hud, BannersOfOnePlaceWaitReplaceOrGiveWay) {
  // The match stands still, so that no event of its own brings up a banner between those raised
  // here. The time scale is set after it, because the banners need time to run.
  game.GetCore().MatchController()->SetSimulationSpeed(0);
  engine::Time().scale = 1;
  ZarnMatchStatusUI::Instance()->SetEnabled(false);  // so that the screen's time goes on
  game.Wait(5);

  Raise<EventOnInterception>();
  EXPECT_TRUE(game.Shows("Intercepted!"));
  Raise<EventShowOvertimeUI>();
  EXPECT_TRUE(game.Sees("m_overTimeBanner"));
  EXPECT_FALSE(game.Shows("Intercepted!"));
  // Overtime has replaced the interception, and another interception does not push it away in
  // turn.
  Raise<EventOnInterception>();
  EXPECT_FALSE(game.Shows("Intercepted!"));

  Raise<EventShowPlayPhaseUI>([](auto& event) { event.message = PlayPhaseMessage::Down2; });
  // Two messages of the same kind queue up: the second down stays, and the third follows within a
  // second.
  Raise<EventShowPlayPhaseUI>([](auto& event) { event.message = PlayPhaseMessage::Down3; });
  EXPECT_TRUE(game.Shows("Second Down"));
  EXPECT_TRUE(game.WaitUntil([this] { return game.Shows("Third Down"); }, 1));

  game.Wait(3);
  // A second overtime event shows nothing, and it does not keep the interception after it from
  // being shown.
  Raise<EventShowOvertimeUI>();
  EXPECT_FALSE(game.Sees("m_overTimeBanner"));
  Raise<EventOnInterception>();
  EXPECT_TRUE(game.Shows("Intercepted!"));
}

TEST_F(Hud, EmotesAreSentMutedAndChecked) {
  game.Wait(0.3);
  const auto bubbles = [this](const char* side) {
    return ZarnMatchStatusUI::Instance()->GetObject().FindBelow(side)->ChildCount();
  };
  const auto receive = [](int index) {
    MatchHelpers::GetMatch()->OnEmojiTriggered.Raise(*MatchHelpers::GetOpponentTeamMember(), index);
  };
  // There is no emote with this index, so it is ignored.
  receive(4711);
  EXPECT_EQ(bubbles("m_opposingTeamPosition"), 0);

  game.Tap("EmoteButton");
  // The first tap opens the row of emotes; the second, while it is open, mutes them.
  game.Tap("EmoteButton");
  EXPECT_TRUE(DeviceSettings::MuteEmojis());
  receive(1);
  EXPECT_EQ(bubbles("m_opposingTeamPosition"), 0);

  game.Tap("EmoteButton");
  game.TapAt(OnField());
  game.Wait(0.2);
  EXPECT_FALSE(game.Sees("m_emojiButtonRoot"));
  // The tap on the field only closes the row. It neither counts as a try to play a card nor
  // changes the muting.
  EXPECT_FALSE(game.Shows("Pick a card first"));
  EXPECT_TRUE(DeviceSettings::MuteEmojis());

  game.Tap("EmoteButton");
  game.Tap(*game.Find("m_emojiButtonRoot").Child(3));
  game.Wait(0.2);
  // Sending an emote of one's own ends the muting.
  EXPECT_FALSE(DeviceSettings::MuteEmojis());
  receive(1);
  receive(2);
  EXPECT_EQ(bubbles("m_localTeamPosition"), 1);
  // Two emotes came in one right after the other, yet there is only one bubble on that side.
  EXPECT_EQ(bubbles("m_opposingTeamPosition"), 1);
  game.Wait(2.5);
  EXPECT_EQ(bubbles("m_localTeamPosition"), 0);

  game.Do("forcewin");
  EXPECT_TRUE(game.WaitUntil([this] { return game.Shows("Final whistle"); }, 20));
  // The end of the match leaves the setting as it was.
  EXPECT_FALSE(DeviceSettings::MuteEmojis());
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
