/*
 * Shows the store page once the stores have been fetched, and looks after its scroll position.
 * Show checks the unlock state and starts a routine that polls StoreUpdater::IsLoading each frame
 * before it turns the visual root on. The game's form then waits until the section list has all
 * its cells, rebuilds the layout and only then scrolls. Showing the page and returning to a
 * position share m_showRoutine, so only one of them runs at a time.
 */
#include "client/screens/store/store_screen.h"

#include "client/app/core/app_core.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/common/feature_lock.h"
#include "client/screens/store/buy_prompts.h"
#include "client/screens/store/store_buy_popup.h"
#include "client/screens/store/store_list.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/scroll_buttons.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr auto kStoreFeature = UnityCore::UnlockThesholdsFeature::Store;

}  // namespace

DEFINE_FIELDS(StoreUI, MonoSingleton, m_visualRoot, m_storeHeaderCloseButton);

void StoreUI::OnStart() {
  OnTap(m_storeHeaderCloseButton, *this, [this] { Hide(); });
}

void StoreUI::Show() {
  const bool unlocked = UnityCore::UnlockThresholds(kStoreFeature, [] { TellPlayer("Feature lock Store"); });
  Logger::Log(" ---> Show StoreUI");
  if (!unlocked || m_showRoutine) return;
  // The refresh runs detached and IsLoading does not cover it, so the page does not wait for the
  // segments.
  Ref(StoreUpdater::Instance())->GetSegments();
  m_showRoutine = Run(ShowRoutine());
}

Routine StoreUI::ShowRoutine() {
  if (StoreUpdater::IsLoading()) {
    PleaseWaitPopup::Scope waiting;
    while (StoreUpdater::IsLoading()) co_await engine::NextFrame{};
  }
  m_visualRoot->SetActive(true);
}

void StoreUI::ShowPopup(const SDK::ItemCollection& items) {
  if (s_popup) s_popup(items);
}

// ---- The game's page

DEFINE_FIELDS(ZarnStoreUI, StoreUI, m_loadingRoot, m_emptyRoot, m_buyPopup, m_buyCurrencyPopup, m_infoMsgAndButtonPopup,
              m_sectionsAssets, m_lockView, m_populateStoreUI, m_scrollRectHandlers, m_content);

void ZarnStoreUI::OnSingletonAwake() {
  m_content->OnTransformChildrenChangedEvent.Add(*this, [this](Rect&) { ShowWhetherEmpty(); });
}

void ZarnStoreUI::Show() {
  if (ZarnUnlockThresholds::GetUnlockThresholdState(kStoreFeature) != ZarnUnlockThresholds::State::Unlock) {
    m_visualRoot->SetActive(false);
    m_loadingRoot->SetActive(false);
  } else if (!m_showRoutine) {
    m_showRoutine = Run(ShowRoutine());
  }
  m_lockView->Show(kStoreFeature);
}

Routine ZarnStoreUI::ShowRoutine() {
  while (StoreUpdater::IsLoading()) co_await engine::NextFrame{};
  // Position and state are read before the root goes on, since activation enables the list, which
  // fills itself anew.
  const float lastPosition = m_scrollRectHandlers->LastPosition();
  const bool wasActive = IsActive();
  m_visualRoot->SetActive(true);
  ShowWhetherEmpty();

  // The list has its length only when the cells are there.
  while (!m_populateStoreUI->IsFilled()) co_await engine::NextFrame{};
  RebuildContent();
  // A request for the bottom wins and is used up here. Otherwise the old position comes back only
  // if the page was hidden, so an open page stays where the player scrolled it.
  if (std::exchange(m_moveToBottomOnLoad, false)) {
    m_scrollRectHandlers->MoveToPosition(0, true);
  } else if (!wasActive) {
    m_scrollRectHandlers->MoveToPosition(lastPosition, true);
  }
}

void ZarnStoreUI::KeepPosition() {
  if (!m_showRoutine) m_showRoutine = Run(ReturnTo(m_scrollRectHandlers->LastPosition()));
}

Routine ZarnStoreUI::ReturnTo(float position) {
  // The refill has only begun when this starts, so one frame passes before IsFilled is asked at
  // all.
  do {
    co_await engine::NextFrame{};
  } while (!m_populateStoreUI->IsFilled());
  ShowWhetherEmpty();
  RebuildContent();
  m_scrollRectHandlers->MoveToPosition(std::exchange(m_moveToBottomOnLoad, false) ? 0 : position, true);
}

void ZarnStoreUI::ShowWhetherEmpty() {
  // With sections there, neither root shows. The routines call this too, since loading can end
  // without a change of children.
  const bool isEmpty = m_content->GetObject().ChildCount() == 0, isLoading = StoreUpdater::IsLoading();
  m_loadingRoot->SetActive(isEmpty && isLoading);
  SetShown(m_emptyRoot, isEmpty && !isLoading);
}

void ZarnStoreUI::OpenAtBottom() {
  TabButton& tab = Ref(UIManager::Instance())->NavigationBar()->StoreTab();
  if (tab.IsOn() && IsReady()) return MoveToBottom();
  // Set before the click and Show, since the routine reads it at its end; one already under way
  // honours it as well.
  m_moveToBottomOnLoad = true;
  if (!tab.IsOn()) tab.InvokeClick();
  Show();
}

void ZarnStoreUI::MoveToBottom() {
  m_moveToBottomOnLoad = false;
  m_scrollRectHandlers->MoveToPosition(0);
}

bool ZarnStoreUI::IsReady() const { return IsActive() && !m_showRoutine && m_populateStoreUI->IsFilled(); }

const SectionStorePanel* ZarnStoreUI::SectionAsset(const std::string& key) const {
  auto found = m_sectionsAssets.find(key);
  return found == m_sectionsAssets.end() ? nullptr : found->second.Get();
}

void ZarnStoreUI::RebuildContent() { engine::RebuildLayoutNow(*m_content->GetRect()); }

}  // namespace Kalvon::ZarnVorda
