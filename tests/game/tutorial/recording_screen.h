/*
 * Lets tests run a scripted tutorial without a real user interface. ScriptedTutorial writes the
 * script into the game data, starts the game and registers a RecordingScreen for the interfaces
 * through which the tutorial reaches the screen. From then on the tutorial's calls end up in plain
 * fields, which tests read to see what was asked and write to act as the player. Load has to come
 * before the use of Manager, and Match needs a match that is under way.
 */
#pragma once
// A started game whose tutorial "Script" has the given rows, and a screen that only notes what it is asked.

#include <gmock/gmock.h>

#include "game/match/kalvon_game_match.h"
#include "game/tutorial/card_drag.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/match_setup.h"
#include "game/tutorial/tutorial_match.h"
#include "sdk/core/core_config.h"
#include "sdk/user/user.h"
#include "sim/schema/frame.h"
#include "support/json_text.h"
#include "support/started_game.h"
#include "support/tutorial_rows.h"

namespace Kalvon::ZarnVorda {

// One object takes the part of all these interfaces, so that requests made through different ones
// land in a single list in the order they came.
struct RecordingScreen : base::Lifetime,
                         ZarnPopUp,
                         SDK::IWaitClosePopUpHandler,
                         SDK::IEnableElement,
                         SDK::IHighlight,
                         IZarnHighlight,
                         IChangePlayCardZone,
                         IShowHandOnInGameCardToQBDestiny,
                         IZoneAreaRBDestiny,
                         ISetupTutorialMatch,
                         ISetPlayButton,
                         IShowForceSetPlayButton,
                         IJustInTimeHandler,
                         IUserAssistant,
                         ICardDrag {
  using Text = const std::string&;

  // Names the same interfaces as the list of bases, apart from Lifetime. One that is added there
  // has to be added here as well.
  void Register() {
    RegisterTutorialHandler<ZarnPopUp, IWaitClosePopUpHandler, IEnableElement, IHighlight, IZarnHighlight,
                            IChangePlayCardZone, IShowHandOnInGameCardToQBDestiny, IZoneAreaRBDestiny,
                            ISetupTutorialMatch, ISetPlayButton, IShowForceSetPlayButton, IJustInTimeHandler,
                            IUserAssistant, ICardDrag>(*this);
  }

  void ZarnShowPopUp(Text id, Text text, Text, Text, bool, bool) override { Open(id, text); }
  void ShowSensitivePopUp(Text id, Text text, Text, Text) override { Open(id, text); }
  // The duration is noted behind the text: "Go" for 2.5 seconds is recorded as "Go 2.5".
  void ShowTimedPopUp(Text id, Text text, Text, float seconds) override {
    Open(id, fmt::format("{} {}", text, seconds));
  }
  // Keeps one open pop-up, so a second replaces the first. The message outlives the closing, and
  // tests can still read the last text.
  void Open(Text id, Text text) { popup = id, asked.push_back(message = text); }
  void CloseZarnPopUp(Text id) override {
    // A late call to close an earlier pop-up must not shut the one that has replaced it.
    if (popup == id) popup.clear();
  }
  void ChangeZarnPopupPosition(Text, int x, int y) override { asked.push_back(fmt::format("move {} {}", x, y)); }
  Text LastTutorialPopup() const override { return popup; }
  bool IsPopUpOpen(Text id) const override { return popup == id; }
  bool IsLastTutorialPopupOpen() const override { return !popup.empty(); }

  void Enable(Text, bool) override {}
  // Lighting an id twice keeps one entry, and putting out an unlit one does nothing. The casts are
  // needed because insert and erase return different types, which ?: could not join.
  void Highlight(Text id, bool on) override { on ? (void)lit.insert(id) : (void)lit.erase(id); }
  // Shares the set with Highlight, so tests need not know which way an element was lit. The
  // callback is dropped and never runs.
  void ZarnHighlight(Text id, bool on, int, int, std::function<void()>) override { Highlight(id, on); }

  void ChangePlayCardZone(bool, float x, float y, float width, float height, bool, Text) override {
    asked.push_back(fmt::format("zone {} {} {}x{}", x, y, width, height));
  }
  void ChangePlayCardZoneToQBDestiny(bool on, float width, float height, int, int y, bool, Text) override {
    // Only switching on is noted, with y before the size: y 0, width 2 and height 2 give "carrier
    // 0 2x2".
    if (on) asked.push_back(fmt::format("carrier {} {}x{}", y, width, height));
  }
  void ChangePlayCardZoneToKickOffDestiny(bool, float, float, Text, bool) override {}
  void HidePlayCardZone() override {}
  void DestroyPlayCardZone() override {}
  // Holds the place of the card that is pointed at, or -1 when the hand is hidden.
  void ShowHandOnInGameCardToQBDestiny(int index, bool on) override { hand = on ? index : -1; }
  void ShowZoneAreaRBDestiny(Text) override {}
  void HideZoneAreaRBDestiny(Text) override {}

  ZarnVorda::TutorialMatchSetup& TutorialMatchSetup() override { return setup; }
  void SetTutorialMatchSetup(const ZarnVorda::TutorialMatchSetup& given) override { setup = given; }
  // Shares its flag with SetCanShowButton, so whichever was called last decides what CanShowButton
  // answers.
  void SetShowButton(bool show) override { showsCalls = show; }
  bool CanShowButton() const override { return showsCalls; }
  void SetCanShowButton(bool can) override { showsCalls = can; }
  bool ActiveTab() const override { return false; }
  void SetActiveTab(bool) override {}
  // Runs the callback on the spot instead of keeping it for a button press. An empty function
  // would throw here.
  void SetForceShowButton(const std::function<void()>& callback) override { callback(); }
  Text LastCompletedJit() const override { return lastHint; }
  void SetLastCompletedJit(std::string name) override { lastHint = name; }
  base::Event<int>& CardSelected() override { return selected; }
  bool IsDraggingCard() const override { return isDragging; }

  std::vector<std::string> asked;
  std::set<std::string> lit;
  std::string popup, message, lastHint;
  int hand = -1;
  bool showsCalls = false, isDragging = false;
  ZarnVorda::TutorialMatchSetup setup;
  base::Event<int> selected;
};

struct ScriptedTutorial : testing::Test {
  // Rows as [command, argument...]. The hints, if given, are the rows of the set "hints".
  void Load(std::string_view steps, std::string_view hints = "[]") {
    // The data is changed while the game has not started, and a test may have made its own edits
    // before. The handlers follow after Start, because Manager goes through the running game.
    game.EditData("gamedata/tutorials.json", [&](base::Value& tables) {
      const base::Value states = Json(hints);
      // These refer to the tables inside the document, so adding to them changes what the game
      // will load.
      base::Value rows = tables["tutorialSteps"], sets = tables["jits"], known = tables["tutorials"];
      for (const base::Value& row : TutorialRows(steps)) rows.Add(row);
      known.Add(Json(R"({"id": "Script", "name": "Script"})"));
      // Without hints the sets and states stay as the game data has them.
      if (states.Items().empty()) return;
      // Hint rows have to use the ids a, b or c to belong to this set.
      sets.Add(Json(R"({"id": "hints", "states": "a,b,c", "completeOnEndOfMatch": true})"));
      // Replaces the whole table, unlike the rows above, which join those already there.
      tables.Set("jitStates", states);
    });
    game.Start();
    screen.Register();
    // Lets the tutorial advance whenever it asks, with no condition of the screen to wait for.
    Manager().CanExecuteTutorialTick = [] { return true; };
  }
  void Run(std::string_view steps, std::string_view hints = "[]") {
    Load(steps, hints);
    Manager().StartTutorial("Script");
    // Gives the first steps time to run, so the game is already 200 ms further when this returns.
    game.Run(200);
  }

  SDK::TutorialManager& Manager() { return *game->TutorialManager(); }
  bool Ended() { return Manager().IsTutorialCompleted("Script"); }
  // Looks the frame up at each call and dereferences it at once, so there has to be a match.
  static Frame& Match() { return *TutorialMatch::CurrentFrame(); }
  void PlayCard(int place) {
    const std::string player = game.User().UserID();
    // Choosing and dropping are two inputs with 200 ms for the match between them, so a call moves
    // time on by 400 ms unless the match is paused. The card always goes to the same spot.
    game->MatchController()->SelectCard(player, place);
    game.Run(200);
    game->MatchController()->PlaySelectedCard(player, {5, -11}, place);
    game.Run(200);
  }

  // Declared before the game and so destroyed after it: the game holds this screen as its handler
  // and must not outlive it.
  RecordingScreen screen;
  // The start is left to Load, which edits the data first. Tutorials are switched on here, since
  // the script could not run if they were skipped.
  StartedGame game{
      {.established = true, .start = false, .prepare = [](SDK::Core& core) { core.Config().skipTutorials = false; }}};
};

}  // namespace Kalvon::ZarnVorda
