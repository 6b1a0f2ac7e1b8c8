/*
 * Sends choices, debug keys and card commands the way a player does and checks which of them the
 * match accepts. Select, Press and Send each run one tick, so the effect can be read right after
 * the call. A refused input must leave the state as it was: no forced play, no queued card, no
 * selected card.
 */
#include "sim/rules/scripted_match.h"

namespace Kalvon::ZarnVorda {
namespace {

TEST(PlayerInput, ChoosesAPlayOnlyForTheOffenseBetweenPlays) {
  ScriptedMatch match;
  match.KickOffAndReturnTo(-5);
  auto forced = [&](int team) { return match.Data().GetCoach(match.f, match.f.GetTeam(team).Ref())->forcedPlay; };
  // Team 0 caught the kick-off and has the ball, so this choice has to be dropped.
  match.Select(1, PlayType::Punt);
  EXPECT_EQ(forced(1), PlayType::None);

  match.RunTo(GamePhase::Snap);
  match.Snap();
  // The same choice that counts after the tackle is ignored while the play runs.
  match.Select(0, PlayType::Punt);
  EXPECT_EQ(forced(0), PlayType::None);
  match.StopAt(StopPlayType::Tackle, -5);
  match.Select(0, static_cast<PlayType>(77));  // from a changed client
  EXPECT_EQ(forced(0), PlayType::None);
  match.Select(0, PlayType::Punt);  // in the dead ball: holds until the next snap
  match.RunTo(GamePhase::Punt);
}

TEST(PlayerInput, ForcesTheEndOnlyAgainstTheMachine) {
  Input win{};
  win.forceUserTeamWin = true;
  for (const char* mode : {"Offline", "Online"}) {
    // ScriptedMatch switches the forced win on for both players, so the mode alone decides whether
    // the key works.
    ScriptedMatch match({}, [&](base::Value& matchType) { matchType.Set("mode", mode); });
    match.RunTo(GamePhase::Kickoff);
    match.Press(1, win);
    match.Seconds(3);
    const bool ended = std::string_view(mode) == "Offline";
    EXPECT_EQ(match.f.Globals().matchFinished, ended);
    EXPECT_EQ(match.Score(1), ended ? 50 : 0);
  }
}

// ---- Cards

struct DroppedCards : testing::Test {
  DroppedCards() {
    match.KickOffAndReturnTo(-5);
    match.RunTo(GamePhase::Snap, GamePhase::PreSnap);
  }
  // The long pre-snap leaves time to drop cards before the snap.
  ScriptedMatch match{[](DebugConfigFields& config) { config.presnapDuration = 20; }};
  // Refers into the match and so has to be declared after it.
  User& user = match.f.GetUser(0);

  const ZarnCardAsset& CardAt(std::uint8_t slot) {
    return static_cast<const ZarnCardAsset&>(*match.f.Get(user.cardsHand)->GetCardAtIndex(slot));
  }
  static constexpr std::uint8_t slot = 2;  // a running back: he joins the stand-ins instead of replacing one

  int Queued() {
    int queued = 0;
    for ([[maybe_unused]] PlayCardAction& action : match.f.All<PlayCardAction>()) ++queued;
    return queued;
  }
  int UnitsOnField() { return match.Data().GetTeamGameData(user.team).GetUnitsCount(); }
};

TEST_F(DroppedCards, ComeToPlayAndArePaid) {
  const ZarnCardAsset& card = CardAt(slot);
  ASSERT_EQ(card.category, ZarnCardCategory::Offense);
  const int before = UnitsOnField();
  user.manaBar.value = 8;
  // Without the pause, energy gained in the meantime would blur the price checked below.
  user.manaBar.Pause();
  match.Send(0, PlayCardCommand{slot, {3, 30}});
  EXPECT_EQ(Queued(), 1);
  match.Seconds(1);
  EXPECT_EQ(Queued(), 0);
  EXPECT_EQ(UnitsOnField(), before + 1);
  EXPECT_EQ(user.manaBar.value, 8 - card.manaCost);
  // The place in the hand has been filled with another card.
  EXPECT_NE(&CardAt(slot), &card);
  const ZarnUnit& unit = *match.f.Get(match.Data().GetOffenseCoach(match.f)->lastPlayedUnit);
  EXPECT_LT(unit.deploymentPosition.z, match.Line());  // whatever the client says, on the own side

  // The play is not played: the energy comes back with the empty field.
  match.Select(0, PlayType::Punt);
  // The pre-snap alone takes 20 seconds here, hence more than the usual 30.
  match.RunTo(GamePhase::Punt, GamePhase::PreSnap, 60);
  EXPECT_EQ(user.manaBar.value, 8);
}

TEST_F(DroppedCards, AreRefusedWhenTheyAreNotInHand) {
  // Places 0 to 3 can hold a card; 4 is the first one outside.
  for (std::uint8_t index : {4, 200, 255}) {
    match.Send(0, PlayCardCommand{index, {0, -7}});
    match.Send(0, SelectCardCommand{index});
    EXPECT_FALSE(match.f.Get(user.cardsHand)->IsValidSelectedCard());
  }
  EXPECT_EQ(Queued(), 0);

  // Twice the same place of the hand: the second card would be another one.
  const int before = UnitsOnField();
  user.manaBar.value = 10;
  match.Send(0, PlayCardCommand{slot, {0, -7}});
  match.Send(0, PlayCardCommand{slot, {0, -7}});
  match.Seconds(1);
  EXPECT_EQ(UnitsOnField(), before + 1);
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
