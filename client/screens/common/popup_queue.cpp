/*
 * Keeps popups waiting in one list and opens the next once the menu has stayed free for a moment.
 * Add files an entry, OnFrame picks the first and runs its show, and the entry's turn then joins
 * the holds, where it blocks the others until it is over. HoldWhile puts in holds that have no
 * popup. The lists belong to the file, so both can be called without a component, but only OnFrame
 * opens anything.
 */
#include "client/screens/common/popup_queue.h"

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/app/menu/info_holder.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/app/screens/loading_ui.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/popups/fade_background.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/engine/input/input.h"
#include "sdk/core/core.h"
#include "sdk/core/game_state_manager.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda {
namespace {

// Where one screen hands over to the next, a few frames may pass with neither of them up.
constexpr float kQuietSecondsBeforePopup = 0.3f;

// The weak owner tells whether isBusy may still be called, since the function may use what died
// with the owner. A plain hold that is not busy stays and can block again later.
struct PopupHold {
  std::weak_ptr<const void> owner;
  std::function<bool()> isBusy;
  bool isTurn = false;  // forgotten once it is over
};

struct WaitingPopup {
  std::function<void()> show;
  PopupHold turn;
};

std::vector<PopupHold> s_popupHolds;
// Sorted by kind, and equal kinds keep the order in which they were added, so begin() is the next
// in line. After adding Banner, Welcome, Welcome it is the first Welcome.
std::multimap<PopupQueue::Kind, WaitingPopup> s_waitingPopups;
bool s_isOpeningPopup = false;  // it is not open yet, and what it sets off may ask whether the menu is idle

// The owner is tested before isBusy, so a dead owner's function is not called.
void ForgetEndedPopups() {
  std::erase_if(s_waitingPopups, [](const auto& waiting) { return waiting.second.turn.owner.expired(); });
  std::erase_if(s_popupHolds,
                [](const PopupHold& hold) { return hold.owner.expired() || (hold.isTurn && !hold.isBusy()); });
}

// The holds are asked here without a look at their owners, so ForgetEndedPopups has to run first,
// as it does in IsIdle and OnFrame.
bool IsMenuAtRest() {
  const SDK::Core* core = SDK::Core::Instance();
  const UnityCore* app = UnityCore::Instance();
  if (!core || !app || !core->GameStateManager() || !ClientProgram::Get().popupsComeByThemselves) return false;
  const bool isLoading = app->MainMenuBeingLoaded() || (app->LoadingUI() && app->LoadingUI()->Active());
  return !isLoading && core->GameStateManager()->IsInMainMenu() && !core->MatchController() && !IsTutorialRunning() &&
         FadeBackgroundUI::CanClosePopup() &&
         std::ranges::none_of(s_popupHolds, [](const PopupHold& hold) { return hold.isBusy(); });
}

// Not every popup locks the pages or waits for the back key, but each takes the touches in their middle.
bool IsMenuUncovered() {
  const Navigation* pages = UIManager::MenuNavigation();
  if (!pages || !pages->IsEnabled() || !FadeBackgroundUI::CloseStackIsEmpty()) return false;
  const Vec2 middle = Vec2(engine::Screen::Width(), engine::Screen::Height()) / 2.0f;
  // Nothing under the middle counts as uncovered, and so does anything that belongs to the pages'
  // own content.
  const Object* touched = InputController::GetRayCastHitFromInput(middle);
  return !touched || touched->IsWithin(pages->Content().GetObject());
}

bool IsAtHome() {
  const Navigation* pages = UIManager::MenuNavigation();
  return pages && pages->Index() == static_cast<int>(MainMenuTab::Main);
}

}  // namespace

DEFINE_FIELDS(PopupQueue, Component);

// While the entry waits only its owner is checked; isOpen is first asked after the turn has moved
// to the holds.
void PopupQueue::Add(Kind kind, const base::Lifetime& owner, std::function<void()> show, std::function<bool()> isOpen) {
  s_waitingPopups.emplace(kind, WaitingPopup{std::move(show), {owner.Token(), std::move(isOpen), true}});
}

void PopupQueue::HoldWhile(const base::Lifetime& owner, std::function<bool()> isBusy) {
  s_popupHolds.push_back({owner.Token(), std::move(isBusy)});
}

bool PopupQueue::IsIdle() {
  // This comes before the clean-up on purpose: the turn is already among the holds while show
  // runs, and if isOpen is still false then, the clean-up would drop it.
  if (s_isOpeningPopup) return false;
  ForgetEndedPopups();
  return s_waitingPopups.empty() && IsAtHome() && IsMenuAtRest() && IsMenuUncovered();
}

void PopupQueue::OnFrame() {
  ForgetEndedPopups();
  const auto next = s_waitingPopups.begin();
  // The test against end() must stay first, as the later ones read next->first.
  const bool isFree = next != s_waitingPopups.end() && IsMenuAtRest() &&
                      (next->first == Kind::LevelUp || IsMenuUncovered()) &&
                      (next->first <= Kind::EventStep || IsAtHome());
  // One frame that is not free starts the count again. With steps of 0.2 s, the second free frame
  // in a row reaches 0.4 and opens the popup.
  m_quietSeconds = isFree ? m_quietSeconds + engine::Time().step : 0;
  if (m_quietSeconds < kQuietSecondsBeforePopup) return;

  m_quietSeconds = 0;
  // The entry leaves the list before show runs, so show may call Add, and the popup cannot come
  // twice.
  const WaitingPopup popup = std::move(s_waitingPopups.extract(next).mapped());
  // From the next clean-up on, isOpen must hold or the turn counts as over and another popup may
  // follow.
  s_popupHolds.push_back(popup.turn);
  s_isOpeningPopup = true;
  // Clears the flag on leaving the function, also if show throws.
  base::OnExit opened([] { s_isOpeningPopup = false; });
  popup.show();
}

}  // namespace Kalvon::ZarnVorda
