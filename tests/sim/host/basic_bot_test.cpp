/*
 * Runs one BasicBot in a hosted match and checks which plays it calls, which cards it plays and
 * which limits it keeps, and how a BotView divides the field. BotScene does the groundwork: its
 * constructor ticks the match up to the pre-snap phase, after which a test writes the wanted
 * situation straight into the frame and lets the bot tick. Results are read from the offense
 * coach's forcedPlay or from the event that PlayedCard listens for.
 */
#include "sim/host/basic_bot.h"

#include <gtest/gtest.h>

#include "bot_game.h"
#include "sim/units/card_asset.h"
#include "sim/units/play_field.h"

namespace Kalvon::ZarnVorda {
namespace {

// One bot in a match that has come to a snap. Its opponent does nothing.
class BotScene {
 public:
  explicit BotScene(PossessionStart possession, const char* setting = "id", base::Value value = "tester1")
      : m_match(Arguments(possession)), m_bot(m_match, 0, Row(setting, value), 1) {
    // There may be no frame yet, so that check has to come first: Game() and Phase() dereference
    // the frame.
    while (!CurrentFrame() || Game().currentState.mainPhase != GamePhase::Snap || Phase() != GamePhase::PreSnap) {
      m_match.Tick();
    }
    hand = CurrentFrame()->Get(GetUser().cardsHand);
    // Sets the mana outright, so that a test does not depend on how much has built up on the way
    // to this phase.
    GetUser().manaBar.value = 10;
  }

  Frame* CurrentFrame() { return m_match.CurrentFrame(); }
  Frame& F() { return *CurrentFrame(); }
  ZarnGameData& Game() { return F().GetGameData(); }
  GamePhase Phase() { return Game().currentState.gamePhase; }
  User& GetUser() { return F().GetUser(0); }

  // The match waits; the bot thinks for this many ticks.
  void Think(int ticks = 1) {
    // A step is a sixteenth of a second, so 16 calls make one second of the bot's time.
    for (int i = 0; i < ticks; ++i) m_bot.Tick(1.0f / 16);
  }
  void Tick() {
    // The bot goes first, so its orders are given before the match takes its step.
    m_bot.Tick(1.0f / 16);
    m_match.Tick();
  }

  // Holds these cards only, from the left; the last one follows for ever.
  void Hold(std::initializer_list<const char*> cards) {
    // Needs at least one card, because the cards to follow are taken from index cardsCount - 1.
    // With {A, B} the hand is A, B and each later card is B.
    hand->cards = {};
    hand->cardsCount = 0;
    for (const char* card : cards) hand->cards[hand->cardsCount++] = AssetDatabase::Find<ZarnCardAsset>(card);
    for (auto& next : hand->nextCards) next = hand->cards[hand->cardsCount - 1];
  }

  // The card that the bot plays within some seconds.
  std::string PlayedCard(int ticks = 40) {
    // Stays empty when no card is queued in time, which is how the tests see that the bot held
    // back. The default of 40 ticks is 2.5 seconds.
    std::string played;
    auto listening = EventPlayCard::OnRaised.Add([&](const EventPlayCard& event) {
      if (event.teamIdx == 0 && event.type == PlayCardType::Queue && played.empty()) played = event.card->guid;
    });
    for (int i = 0; i < ticks && played.empty(); ++i) Tick();
    return played;
  }

  CardsHand* hand;

 private:
  static MatchArguments Arguments(PossessionStart possession) {
    MatchArguments arguments;
    arguments.sessionConfig.playerCount = 2;
    arguments.players = {PlayerOf(BotGame::Bot("tester1"), BotGame::Setup()),
                         PlayerOf(BotGame::Bot("tester2"), BotGame::Setup())};
    arguments.players[0].debugAttributes->fields.possessionStart = possession;
    arguments.players[0].debugAttributes->fields.presnapDuration = 20;
    return arguments;
  }
  static SDK::BotData Row(const char* setting, const base::Value& value) {
    // The override goes into a clone, so the shipped row stays as it is for the other scenes.
    base::Value row = BotGame::Bot("tester1").sourceData.Clone();
    row.Set(setting, value);
    return SDK::BotData(row);
  }

  // The order of these members matters: the assets have to be loaded before the match is built,
  // and they are disposed of only after the bot and the match are gone.
  BotGame m_game;
  HostedMatch m_match;
  BasicBot m_bot;
};

TEST(BasicBot, CallsNoFieldGoalWhileItWaitsForAKickOff) {
  BotScene scene(PossessionStart::Offense);
  scene.Think(17);
  scene.Game().currentState.mainPhase = GamePhase::Kickoff;
  scene.Game().currentState.halfTimeActivated = true;
  scene.F().GetTimer()->value = 8;
  scene.Game().GetLineOfScrimmage(scene.F())->transform.position.z = 4;
  scene.Tick();
  EXPECT_EQ(scene.Game().GetOffenseCoach(scene.F())->forcedPlay, PlayType::None);
}

// The field's length without end zones is 20 units, so a yard is a fifth of one.
TEST(BasicBot, KicksOrPuntsOnTheLastDownAndWhenTimeRunsOut) {
  // With 60 seconds left on fourth down, 50 yards give a punt and 35 a kick, while 15 yards give a
  // kick only to a team that is behind. With 8 seconds left, 30 yards give a kick on second down
  // already, but 15 and 50 yards give none.
  const struct {
    int secondsLeft, yardsToGoal, down, behindBy;
    PlayType call;
  } cases[] = {
      {60, 50, 4, 0, PlayType::Punt}, {60, 35, 4, 0, PlayType::Kick}, {60, 15, 4, 0, PlayType::None},
      {60, 15, 4, 7, PlayType::Kick}, {60, 35, 3, 7, PlayType::None}, {8, 30, 2, 7, PlayType::Kick},
      {8, 30, 2, 0, PlayType::Kick},  {8, 15, 2, 0, PlayType::None},  {8, 50, 4, 0, PlayType::None},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.secondsLeft << " s, " << c.yardsToGoal << " yards, down " << c.down);
    BotScene scene(PossessionStart::Offense, "maxUnitCount", 0);  // what may stand on the field limits cards only
    scene.Game().currentState.halfTimeActivated = true;
    scene.F().GetTimer()->value = c.secondsLeft;
    // The goal lies at z = 10, so 35 yards put the line at 10 - 35 / 5 = 3 and 50 yards put it at
    // 0.
    scene.Game().GetLineOfScrimmage(scene.F())->transform.position.z = 10 - FP(c.yardsToGoal) / 5;
    scene.Game().currentState.downs = static_cast<std::uint8_t>(c.down);
    scene.F().GetTeam(1).score = scene.F().GetTeam(0).score + c.behindBy;
    scene.Tick();
    EXPECT_EQ(scene.Game().GetOffenseCoach(scene.F())->forcedPlay, c.call);
  }
}

TEST(BasicBot, ChoosesWhatItsTeamLacks) {
  // Where the hand has two cards, the expected one lies on the right, so a bot that took the
  // leftmost would fail.
  const struct {
    const char* what;
    PossessionStart possession;
    std::initializer_list<const char*> hand;
    const char* played;
  } cases[] = {
      {"a blocker first", PossessionStart::Offense, {"c910016_1", "c910005_1"}, "c910005_1"},
      {"a quarterback in place of the stand-in", PossessionStart::Offense, {"c910001_1"}, "c910001_1"},
      {"a safety before a cornerback", PossessionStart::Defense, {"c910031_1", "c910036_1"}, "c910036_1"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    BotScene scene(c.possession);
    scene.Hold(c.hand);
    EXPECT_EQ(scene.PlayedCard(), c.played);
  }
}

TEST(BasicBot, BringsOneQuarterback) {
  BotScene scene(PossessionStart::Offense);
  scene.Hold({"c910001_1"});
  EXPECT_EQ(scene.PlayedCard(), "c910001_1");
  for (int i = 0; i < 16; ++i) scene.Tick();
  // The hand still offers the same card and the mana is back, so neither can be the reason that
  // nothing is played.
  scene.GetUser().manaBar.value = 10;
  EXPECT_EQ(scene.PlayedCard(), "");
}

TEST(BasicBot, KeepsItsLimits) {
  const struct {
    const char* setting;
    base::Value value;
  } cases[] = {{"maxCardsPerDownPreSnap", 0}, {"maxUnitCount", 0}};
  for (const auto& c : cases) {
    BotScene scene(PossessionStart::Defense, c.setting, c.value);
    EXPECT_EQ(scene.PlayedCard(), "") << c.setting;
  }

  // The interval counts in milliseconds: 47 ticks are 2.9375 seconds, just short of 3, so the
  // second card may come only after them.
  BotScene scene(PossessionStart::Defense, "dropInterval", 3000);
  EXPECT_NE(scene.PlayedCard(), "");
  EXPECT_EQ(scene.PlayedCard(47), "");
  EXPECT_NE(scene.PlayedCard(), "");
}

TEST(BotView, SeesTheFieldInBands) {
  BotScene scene(PossessionStart::Offense);
  // The outer edge belongs to the field: 6 is still on the right, half a unit further is on no
  // side. Clamping pulls x back to that edge and y back to the line.
  const BotView view(scene.F(), scene.GetUser().team);
  EXPECT_EQ(view.SideAt(-6), SideOfField::Left);
  EXPECT_EQ(view.SideAt(-2), SideOfField::Middle);
  EXPECT_EQ(view.SideAt(2), SideOfField::Middle);
  EXPECT_EQ(view.SideAt(6), SideOfField::Right);
  EXPECT_EQ(view.SideAt(6 + FP_0_50), SideOfField::None);
  const FPVector2 beyond = view.ClampToOwnHalf({99, view.line + 5});
  EXPECT_EQ(beyond.x, 6);
  EXPECT_EQ(beyond.y, view.line);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
