// The classes around a match that the game does not place: each is put into a layout here and made to work once.

#include <gmock/gmock.h>

#include "client/app/core/device_settings.h"
#include "client/furnish.h"
#include "client/match/history/match_history.h"
#include "client/match/history/past_team.h"
#include "client/match/hud/draggable_hand.h"
#include "client/match/hud/emotes.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/hud/member_panel.h"
#include "client/match/hud/status_bar.h"
#include "client/match/result/result_screen_base.h"
#include "client/match/stage/quantum_helper.h"
#include "client/match/start/waiting_screen_base.h"
#include "client/started_client.h"
#include "platform/engine/services/links.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/core/menu_state.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Gives a match's helper classes a layout of their own and works each of them in a running client.
// PlainMatchClasses opens this text as one object, in which every group but Waiting starts
// inactive; a test switches on the group it needs, so the others do not interfere. Tests that need
// a match call BeginMatch first, and where the game already has an instance of the class, Dethrone
// removes it before the group is switched on. The last two tests bring small layouts of their own.
constexpr std::string_view kPlainMatchLayout = R"(
<object anchor="fill">
  <Canvas overrideSorting="true" sortingLayer="System" sortingOrder="50"/>

  <object name="Dealer" anchor="fill" active="false">
    <Image sprite="ui/plain"/>
    <DraggableCardSelectorUI cardsAsset="" m_nextCard="Next"/>
    <object name="m_cardContainer" size="1000 300">
      <object name="Slot1" at="-200 0" size="200 300">
        <Image sprite="ui/plain"/> <DraggableCardUI m_content="Face" m_elixirText="Cost" m_portraitImage="Face"/>
        <object name="Face"> <Image/> <object name="Cost"> <Text/> </object> </object>
      </object>
      <object name="Slot2" at="200 0" size="200 300">
        <Image sprite="ui/plain"/> <DraggableCardUI m_content="Face" m_elixirText="Cost" m_portraitImage="Face"/>
        <object name="Face"> <Image/> <object name="Cost"> <Text/> </object> </object>
      </object>
    </object>
    <object name="Next" at="0 -600">
      <DraggableCardUI m_content="Face" m_elixirText="Cost" m_portraitImage="Face"/>
      <object name="Face"> <Image/> <object name="Cost"> <Text/> </object> </object>
    </object>
  </object>

  <object name="Tip" active="false"> <Text/> <TipsChanger m_tipText="."/> </object>

  <object name="Waiting" anchor="fill">
    <WaitingOpponentUI m_debugStatusText="Debug"/>
    <object name="m_visualRoot" anchor="fill" active="false">
      <object name="m_cancelButton" template="ui/Button"/>
      <object name="m_statusText"> <Text/> </object>
      <object name="m_remainingTimeText"> <Text/> </object>
      <object name="Debug"> <Text/> </object>
      <object name="m_opponentRoot">
        <object name="m_opponentAvatar"> <Image/> </object> <object name="m_opponentName"> <Text/> </object>
      </object>
    </object>
  </object>

  <object name="History" anchor="fill" active="false">
    <MatchesUI m_itemPrefabs="Row"/>
    <object name="m_visualRoot" anchor="fill" active="false">
      <object name="m_closeBtn" template="ui/Button" at="0 -600"/> <object name="m_content"/>
    </object>
    <object name="Patterns" active="false">
      <object name="Row">
        <MatchItemUI m_itemPrefabs="Patterns/Team"/>
        <object name="m_itemTitleTxt"> <Text/> </object> <object name="m_finishedAtTxt"> <Text/> </object>
        <object name="m_replayBtn" template="ui/Button"/> <object name="m_content"/>
      </object>
      <object name="Team">
        <TeamMatchUI m_itemPrefabs="Patterns/Member"/>
        <object name="m_teamTitleText"> <Text/> </object> <object name="m_content"/>
      </object>
      <object name="Member">
        <MemberTeamMatch m_itemPrefab="@screens/cards/Face"/>
        <object name="m_memberIcon"> <Image/> </object> <object name="m_collectionContainer" active="false"/>
        <object name="m_memberAliasText"> <Text/> </object> <object name="m_memberIdText"> <Text/> </object>
      </object>
    </object>
  </object>

  <object name="Status" anchor="fill" active="false">
    <MatchStatusUI m_userTeamText="" m_opponentTeamText="" m_opponentTeamScoreText="" m_regularTimeLabel="" m_overtimeLabel=""
                   m_matchResultPrefab="Patterns/Result" m_matchErrorPrefab=""/>
    <object name="m_timerText"> <Text/> </object> <object name="m_userTeamScoreText"> <Text/> </object>
    <object name="Patterns" active="false">
      <object name="Result" anchor="fill">
        <Canvas sortingLayer="System" sortingOrder="60"/> <CanvasScaler/>
        <MatchResultUI m_shareReplayButton="" m_exitButton="" m_rematchButton="" m_opponentRematchRequest="" m_playerRematchRequest=""
                       m_opponentCantRematch="" m_remainingRematchLabel="" m_userTeamText="" m_userTeamScoreText="" m_opponentTeamText=""
                       m_opponentTeamScoreText="" m_victoryRoot="Won" m_defeatRoot="Lost" m_drawRoot="" m_shareStamp="" m_matchIdTxt=""/>
        <object name="Won" size="100"> <Image sprite="ui/plain"/> </object>
        <object name="Lost" size="100"> <Image sprite="ui/plain"/> </object>
      </object>
    </object>
  </object>

  <object name="Panel" active="false">
    <MatchTeamsUI m_userUI="." m_isOpponent="true"/> <MatchTeamMemberUI m_manaBarUI="Bar" m_cardSelectorUI="Hand" m_nextCardUI="NextCard"/>
    <object name="Bar"> <Image/> <Text/> <BarUI m_container="." m_image="." m_mainLabel="." m_maxLabel=""/> </object>
    <object name="Hand">
      <CardSelectorUI m_dontRegister="true"/>
      <object name="Card">
        <Image/> <CardUI m_dontRegister="true" m_image="." m_label="" m_manaCost="PlainCost" m_higlightVisual=""/>
        <object name="PlainCost"> <Text/> </object>
      </object>
    </object>
    <object name="NextCard"> <Image/> <CardUI m_dontRegister="true" m_image="." m_label="" m_manaCost="" m_higlightVisual=""/> </object>
    <object name="Pips"> <ZarnManaBarUI m_pipPrefab="Panel/Pip" m_isReplayEnemyUser="true"/> </object>
    <object name="Pip" active="false"/>
    <object name="Names"> <StadiumScreen/> <object name="m_localText"> <Text/> </object> <object name="m_rivalText"> <Text/> </object> </object>
  </object>

  <object name="Models" active="false"> <CardPreviewHandler m_cardSelector="Hand"/> <object name="Hand"> <CardSelectorUI m_dontRegister="true"/> </object> </object>

  <object name="Phases" active="false">
    <NotificationPopup m_fumble="" m_fadeImage="" m_background="Popup" m_offenseBackground="ui/plain" m_defenseBackground="ui/panel"/>
    <object name="Popup" active="false"> <Image/> <object name="m_notificationPopupText"> <Text/> </object> </object>
  </object>

  <object name="PlainEmotes" anchor="fill" active="false">
    <EmojiController m_emojiToggle="Mute"/> <EmojiButtons m_rootButton="Open"/>
    <object name="Mute" template="ui/Toggle" at="0 600"/>
    <object name="m_localTeamPosition"/> <object name="m_opposingTeamPosition"/>
    <object name="Open" template="ui/Button" at="0 300"/> <object name="m_emojiButtonRoot"/>
  </object>
</object>)";

// Holds one client and the opened layout for each test, with the steps they share.
class PlainMatchClasses : public testing::Test {
 protected:
  PlainMatchClasses() : root(game.OpenObject("test")) {}

  // The name must be that of a direct child of the root, as the pointer is not checked. The short
  // wait lets the newly active components start before a test reads them.
  Object& SwitchOn(std::string_view name) {
    Object& group = *root->Child(name);
    group.SetActive(true);
    game.Wait(0.1);
    return group;
  }
  // The layout is marked to survive scene changes before the training starts, because loading the
  // match would otherwise take it away. It therefore also survives the way back to the menu.
  void BeginMatch() {
    engine::KeepAcrossScenes(*root->Parent());
    game.StartTraining();
  }
  // Destroys the instance the game made, so that the one in the layout can take its place. An
  // instance must exist, and the frame afterwards lets the destruction take effect, so call this
  // before SwitchOn.
  template <class Singleton>
  void Dethrone() {
    engine::Destroy(*Singleton::Instance());
    game.Step();
  }
  // Searches at any depth below the object; both the object and its Text must exist.
  static std::string TextOf(const Object& within, std::string_view name) {
    return within.FindBelow(name)->Get<Text>()->text;
  }

  StartedClient game{{.layout = std::string(kPlainMatchLayout)}};
  // Opened through the game, so it has to be declared after it.
  Ref<Object> root;
};

// Works the hand through taps, a refused drop and enough accepted drops to go through the deck.
TEST_F(PlainMatchClasses, TheDraggableHandDealsTheDeckAndDrawsTheCardThatWasShownAsNext) {
  Object& dealer = SwitchOn("Dealer");
  auto& card = *dealer.FindBelow("Slot1")->Get<DraggableCard>();
  const auto& next = *dealer.Child("Next")->Get<DraggableCard>();
  // The resting place is kept from before the first touch, as later checks measure the card's
  // position against it.
  const Vec2 rest = card.GetRect()->AnchoredPosition();
  EXPECT_EQ(TextOf(card.GetObject(), "Cost"), std::to_string(card.Card()->ManaCost()));
  // After two taps the card must lie 40 above its rest: neither back at rest nor raised twice
  // over.
  for (int tap = 0; tap < 2; ++tap) game.TapAt(game.PixelsOf(card.GetObject()));
  EXPECT_LT(glm::distance(card.GetRect()->AnchoredPosition(), rest + Vec2(0, 40)), 0.1f);

  // The handler decides whether a drop counts. At a height of 600 it is refused and the card keeps
  // index 0; at 800 it is accepted and a new card is drawn.
  dealer.Get<DraggableCardSelectorUI>()->OnDropCard = [](const auto& drop) { return drop.screenPosition.y > 700; };
  game.Drag(game.PixelsOf(card.GetObject()), {270, 600});
  EXPECT_EQ(card.Index(), 0);
  // One draw for each card of the deck, so the order is followed through to its end.
  for (std::size_t draw = 0; draw < game.User().CurrentDeck().CardNames().size(); ++draw) {
    // Read before the drop, because the drop moves the announced card into the slot and puts
    // another in its place.
    const int announced = next.Index();
    game.Drag(game.PixelsOf(card.GetObject()), {270, 800});
    ASSERT_EQ(card.Index(), announced);
    ASSERT_LT(glm::distance(card.GetRect()->AnchoredPosition(), rest), 0.1f);
  }
}

// The tip is a reference to the live label and the first text a copy, so the two can differ later.
// An empty text or a bare key starting with GameTips would mean that no tip was found.
TEST_F(PlainMatchClasses, TipsTakeTurns) {
  const Text& tip = *SwitchOn("Tip").Get<Text>();
  const std::string first = tip.text;
  EXPECT_THAT(first, testing::Not(testing::AnyOf("", testing::StartsWith("GameTips"))));
  // With the 0.1 seconds of SwitchOn, the tip still stands at 4.6 seconds and has changed by 5.6.
  game.Wait(4.5);
  EXPECT_EQ(tip.text, first);
  game.Wait(1);
  EXPECT_NE(tip.text, first);
}

// Uses a real search for the screen to give up, but raises the opponent's attributes itself, so no
// second player is needed.
TEST_F(PlainMatchClasses, TheWaitingScreenShowsTheOpponentAndGivesUp) {
  game.Play("tap PlayButton\nwait 1");
  auto& waiting = *root->GetBelow<WaitingOpponentUI>();
  waiting.Show(true);
  // The opponent's part stays hidden until the attributes arrive.
  EXPECT_FALSE(game.Sees("m_opponentRoot"));
  game.GetCore().OnMatchAttributes.Raise(*base::ParseJson(R"({"Display": {"Alias": "Wren", "Avatar": "unknown"}})"));
  EXPECT_TRUE(game.Shows("Wren"));
  // The avatar's name matches nothing on purpose; a picture must be shown all the same.
  EXPECT_TRUE(root->FindBelow("m_opponentAvatar")->Get<Image>()->sprite);
  EXPECT_TRUE(game.WaitUntil([&] { return TextOf(*root, "m_remainingTimeText").ends_with(" s"); }));

  Object& cancel = *root->FindBelow("m_cancelButton");
  game.Tap(cancel);
  // The button goes out with the tap itself, before the search has ended, so it cannot be pressed
  // twice.
  EXPECT_FALSE(cancel.ActiveSelf());
  EXPECT_TRUE(game.WaitUntil([] { return !MatchHelpers::GetMatch(); }));
}

// Follows one match through the layout's own status bar, its result and the history, and then into
// its replay.
TEST_F(PlainMatchClasses, TheStatusBarOpensTheResultAndTheHistoryListsTheMatch) {
  BeginMatch();
  engine::Destroy(*engine::FindByName("Underlays"));  // they need the game's own bar
  Dethrone<MatchStatusUI>();
  Object& status = SwitchOn("Status");
  // Accepts any time from 3:00 to 4:59, since some of the match has already gone by.
  EXPECT_THAT(TextOf(status, "m_timerText"), testing::MatchesRegex("[34]:[0-5][0-9]"));
  // The losing sign must not be visible beside the winning one.
  game.Play("do forcewin\nuntil Won\ngone Lost 0\nwait 1");
  status.Get<MatchStatusUI>()->MatchResultUI()->ExitMatch();
  // The layout was kept across scenes, so the bar would otherwise follow into the menu.
  engine::Destroy(status);
  game.AwaitMenu();

  // Done only in the menu, where the game's own history exists to be removed.
  Dethrone<MatchesUI>();
  auto& history = *SwitchOn("History").Get<MatchesUI>();
  history.Show(*game.GetCore().GameStateManager()->GetState<SDK::MenuState>());
  ASSERT_TRUE(game.WaitUntil([this] { return game.Shows("Team #2"); }));
  EXPECT_TRUE(game.Shows(game.User().UserID()));
  // The pause button belongs to a running replay, so its appearance shows that the row's button
  // started one.
  game.Play("wait 0.5\ntap History/m_replayBtn\nuntil m_pauseButton 30");
}

// Compares the opponent's panel with the match's own data for the same player.
TEST_F(PlainMatchClasses, APanelPipsAndTheStadiumsScreenShowTheOpponent) {
  BeginMatch();
  // Time is stopped before anything is read, as the energy would otherwise grow between reading it
  // and comparing the labels.
  game.GetCore().MatchController()->SetSimulationSpeed(0);
  const Object& panel = SwitchOn("Panel");
  const SDK::MatchTeamMember& rival = *MatchHelpers::GetOpponentTeamMember();
  // Fractions are cut off, not rounded: at 6.7 the bar must say 6 and the pips numbered 0 to 5
  // must be lit, out of ten.
  const int energy = static_cast<int>(rival.Mana());
  EXPECT_EQ(TextOf(panel, "Bar"), std::to_string(energy));
  EXPECT_EQ(TextOf(panel, "PlainCost"), std::to_string(rival.CardsInHand().at(0)->ManaCost()));
  const Object& pips = *panel.Child("Pips");
  ASSERT_EQ(pips.ChildCount(), 10);
  for (int pip = 0; pip < 10; ++pip) EXPECT_EQ(pips.Child(pip)->ActiveSelf(), pip < energy) << pip;
  EXPECT_EQ(TextOf(panel, "m_rivalText"), rival.UserName());
}

// Raises the hand's events by hand, in the order in which a dragged and dropped card causes them.
TEST_F(PlainMatchClasses, ACardsModelsStayOnTheFieldUntilItsDropIsAnswered) {
  BeginMatch();
  auto& hand = *SwitchOn("Models").GetBelow<CardSelectorUI>();
  const SDK::CardTemplate* card = MatchHelpers::GetLocalTeamMember()->CardsInHand().at(0);
  hand.EventShowPreview.Raise(card, {1, 0, 2});
  // A Ref turns false once its object is destroyed, which is how the loop below tells whether the
  // models are gone.
  const Ref<Object> models = engine::FindByName("Preview");
  ASSERT_TRUE(models);
  // One model for each unit the card brings.
  EXPECT_EQ(models->ChildCount(), std::ssize(card->Data().units));

  // The card is reported as played before its preview is hidden. With that drop still unanswered,
  // hiding must not remove the models.
  hand.EventCardPlayed.Raise({1, 0, 2}, card, 0);
  hand.EventHidePreview.Raise();
  // A queued card has not reached the field yet, so its models stay; only the second answer, that
  // it is played, takes them away. The step lets the removal happen before the check.
  for (PlayCardType answer : {PlayCardType::Queue, PlayCardType::Play}) {
    hand.EventPlayCardResolved.Raise(0, answer, card);
    game.Step();
    EXPECT_EQ(static_cast<bool>(models), answer == PlayCardType::Queue);
  }
}

// Raises the phase event directly, so the popup's timing can be checked without waiting for a
// touchback.
TEST_F(PlainMatchClasses, APhaseWithoutABannerGetsThePlainPopup) {
  BeginMatch();
  const Object& popup = *SwitchOn("Phases").Child("Popup");
  EventShowPlayPhaseUI event{};
  event.message = PlayPhaseMessage::Touchback;
  event.delay = FP_0_50;
  event.time = FP_0_50;
  EventShowPlayPhaseUI::OnRaised.Raise(event);
  EXPECT_EQ(TextOf(popup, "m_notificationPopupText"), "Touchback");
  // Looks at 0.4, 0.8 and 1.2 seconds. With a delay of 0.5 and a showing time of 0.5 the popup is
  // visible only at the second; its text is already set before that.
  for (bool shown : {false, true, false}) {
    game.Wait(0.4);
    EXPECT_EQ(popup.ActiveSelf(), shown);
  }
}

// Muting is switched on first, and the player's own emote must appear nevertheless.
TEST_F(PlainMatchClasses, ThePlainPickerSendsAnEmoteThatShowsForAMoment) {
  BeginMatch();
  Dethrone<EmojiController>();
  const Object& emotes = SwitchOn("PlainEmotes");
  game.Tap("Mute");
  EXPECT_TRUE(DeviceSettings::MuteEmojis());
  game.Play("tap Open\ntap PlainEmotes/m_emojiButtonRoot/Emote");
  // Choosing an emote closes the picker.
  EXPECT_FALSE(game.Sees("PlainEmotes/m_emojiButtonRoot/Emote"));
  EXPECT_EQ(emotes.Child("m_localTeamPosition")->ChildCount(), 1);
  // The emote removes itself; 1.2 seconds are enough for that.
  game.Wait(1.2);
  EXPECT_EQ(emotes.Child("m_localTeamPosition")->ChildCount(), 0);
}

// Needs only loaded content, so the client is not started.
TEST(PlainEmotes, AreFoundByTheirPlaceInTheList) {
  StartedClient game({.start = false, .layout = R"(<EmojiCollection m_emojiData="emotes/emote0; emotes/emote1"/>)"});
  auto load = engine::Content::Get<EmojiCollection>("test");
  auto second = engine::Content::Get<engine::Template>("emotes/emote1");
  // Both loads finish during later frames, so their results are not read before this.
  game.Wait(0.1);
  // Without this check two failed loads would compare as equal below.
  ASSERT_TRUE(load.Result() && second.Result());
  EXPECT_EQ(load.Result()->GetEmojiByIndex(1), second.Result());
  // One place before the list and one behind its two entries must give nothing instead of reading
  // outside it.
  for (int beyond : {-1, 2}) EXPECT_FALSE(load.Result()->GetEmojiByIndex(beyond)) << beyond;
}

// Fills the same row first for the player and then for a bot, so the second round also shows that
// the first plate is switched off again.
TEST(PastPlayer, HisTrophiesStandOnThePlateOfHisSide) {
  StartedClient game({.layout = R"(<object template="popups/match/PastPlayer">
    <ZarnMemberTeamMatch m_userSkills="OwnTrophies" m_opponentSkills="RivalTrophies"/>
    <object name="OwnTrophies"> <Text/> <ZarnPlayerSkill m_memberSkills="."/> </object>
    <object name="RivalTrophies"> <Text/> <ZarnPlayerSkill m_memberSkills="."/> </object> </object>)"});
  SDK::MatchStats match;
  match.matchType = "localTraining";
  auto& player = game.Open<ZarnMemberTeamMatch>("test");
  for (bool own : {true, false}) {
    // Setup tells the row whose side it stands for by the user's id, so it comes before
    // SetupSkills, which picks the plate accordingly.
    player.Setup({own ? game.User().UserID() : "Bot1", "Somebody", {}}, match);
    player.SetupSkills(own ? 130 : 95);
    EXPECT_EQ(Furnished<Text>(player.GetObject(), own ? "OwnTrophies" : "RivalTrophies").text, own ? "130" : "95");
    EXPECT_FALSE(player.GetObject().Child(own ? "RivalTrophies" : "OwnTrophies")->ActiveSelf());
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
