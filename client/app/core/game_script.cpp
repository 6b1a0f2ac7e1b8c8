/*
 * Gives scripts the game's own words and holds the functions behind them. They act through the
 * driver, which lets frames pass while a condition is awaited, and a wait that fails becomes an
 * exception that ends the word. Instructions go to the SDK's game state manager, after the main
 * menu has come unless a match is there.
 */
#include "client/app/core/game_script.h"

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/app/screens/loading_ui.h"
#include "client/match/hud/status_bar.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/tutorial/coach_follower.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/drive/sight.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/match/match_team.h"

namespace Kalvon::ZarnVorda {

// Holds for each wait by itself: an instruction that first needs the menu can take twice as long,
// 60 seconds.
constexpr double kScriptPatienceSeconds = 30;

// To some place a little short of the middle of the screen, and then a player's pause.
static void DragPayableCard(engine::Driver& driver) {
  const ZarnMatchStatusUI* hud = ZarnMatchStatusUI::Instance();
  const CardSelectorUI* hand = hud ? hud->CardSelectorUI() : nullptr;
  const SDK::MatchTeamMember* member = hand ? hand->Member() : nullptr;
  if (!member) return;
  // The place goes up for skipped cards too, which keeps each card beside its face in the hand.
  for (int place = 0; const SDK::CardTemplate* card : member->CardsInHand()) {
    const CardUI* face = hand->CardAt(place++);
    // Mana is compared as a fraction: a card that costs 4 stays in the hand at 3.9.
    if (!card || !face || static_cast<float>(card->ManaCost()) > member->Mana()) continue;
    const std::optional<Vec2> from = engine::Sight().ReachOf(face->GetObject()).point;
    if (!from) continue;
    // The place has already gone up by one, so the first card lands at 0.35 of the width and the
    // fourth at 0.65.
    driver.Drag(*from, Vec2(engine::Window::Size()) * Vec2(0.25f + 0.1f * static_cast<float>(place), 0.45f));
    break;
  }
  driver.Wait(0.5);
}

GameScript::GameScript(engine::Driver& driver, std::ostream& out) : Script(driver, out) {
  // The words hold the driver and the output by reference, so both must outlive the script.
  AddWord("do", [&driver](std::string_view rest) { RunInstruction(driver, std::string(rest)); });
  // Anything but exactly "off" lets the popups come, even no word at all.
  AddWord("popups", [](std::string_view rest) { ClientProgram::Get().popupsComeByThemselves = rest != "off"; });
  AddWord("follow", [&driver](std::string_view) { FollowCoachThroughMatch(driver); });
  AddWaitingWord("play", [&driver] { DragPayableCard(driver); });
  AddWord("unpack", [&driver](std::string_view) { EmptyTheChest(driver); });
  AddWord("say", [&out](std::string_view rest) { out << rest << std::endl; });
  AddWord("menu", [&driver](std::string_view) { AwaitMainMenu(driver); });
}

static bool IsClientRunning() {
  return UnityCore::HasInstance() && UnityCore::Instance()->Initialized() && !ClientProgram::Get().resetting;
}

void AwaitMainMenu(engine::Driver& driver) {
  auto isThere = [] {
    const UnityCore* app = UnityCore::Instance();
    // The app pointer is used only after the check that the client runs. A loading screen or a
    // match still in place means that the menu is not there yet.
    return IsClientRunning() && app->MainMenuLoadedOnce() && !app->MainMenuBeingLoaded() &&
           !app->LoadingUI()->Active() && !SDK::Core::Instance()->MatchController();
  };
  if (!driver.WaitUntil(isThere, kScriptPatienceSeconds)) throw std::runtime_error("The main menu has not come");
}

void EmptyTheChest(engine::Driver& driver) {
  constexpr int kMostTaps = 150;
  const auto isOpening = [] { return Ref(ZarnChestRewardsUI::Instance())->IsBeingShown(); };
  if (!driver.WaitUntil(isOpening)) throw std::runtime_error("No chest opens");
  for (int taps = 0; isOpening(); ++taps) {
    // 150 rounds of 0.4 seconds give the chest about a minute.
    if (taps == kMostTaps) throw std::runtime_error("The chest's opening does not end");
    driver.Wait(0.4);
    // Asked again because the screen may have closed during the wait, and the tap would then hit
    // whatever lies beneath.
    if (isOpening()) driver.TapAt({10, 400});
  }
  driver.Wait(1);
}

void RunInstruction(engine::Driver& driver, std::string instruction) {
  if (!IsClientRunning() || !SDK::Core::Instance()->MatchController()) AwaitMainMenu(driver);
  Task<bool> run = SDK::Core::Instance()->GameStateManager()->EnqueueInstructionAwaitExecution(std::move(instruction));
  // The result is read only when the task is done; a timeout throws without touching it.
  if (!driver.WaitUntil([&] { return run.Done(); }, kScriptPatienceSeconds) || !run.Result()) {
    throw std::runtime_error("The instruction has failed");
  }
}

}  // namespace Kalvon::ZarnVorda
