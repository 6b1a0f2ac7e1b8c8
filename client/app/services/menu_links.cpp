/*
 * Follows an address such as "store/S1/I7": it clicks the tab, scrolls to the store and opens the
 * item's buy popup. Open does the tab at once and leaves the rest to HandleStoreCommand, a routine
 * that spreads over many frames while the input blocker is shown. Only one such routine is kept,
 * and a new store link stops the one before. ZarnDeepLinkButton is the way in from a button's
 * click.
 */
#include "client/app/services/menu_links.h"

#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/ui_manager.h"
#include "client/screens/store/daily_deal_slot.h"
#include "client/screens/store/store_list.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/scroll_buttons.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {
namespace {

// Scrolls to the store's section; null when there is none.
SectionStorePanel* FocusStore(ZarnStoreUI& page, std::string_view storeId) {
  const std::vector<SectionStorePanel*> sections = page.PopulateStoreUI()->Sections();
  for (std::size_t index = 0; index < sections.size(); ++index) {
    if (sections[index]->CoreStore()->StoreId() != storeId) continue;
    // Position 1 is the first section and the value falls from there: of four sections, index 0
    // gives 1, index 2 gives 0.5 and index 3 gives 0.25.
    page.ScrollRectHandlers()->MoveToPosition(1 - static_cast<float>(index) / static_cast<float>(sections.size()));
    return sections[index];
  }
  return nullptr;
}

// A link opens nothing that a tap could not: what is locked or sold out is only scrolled to.
void BuyItemIfExist(const SectionStorePanel* section, std::string_view itemId) {
  ZarnItemShopUI* found = nullptr;
  if (section) {
    for (ZarnItemShopUI* cell : section->GetObject().GetAllBelow<ZarnItemShopUI>()) {
      // The search runs on after a match, so the last cell wins if an item is shown twice.
      if (cell->CoreStoreItem()->ItemId() == itemId) found = cell;
    }
  }
  if (!found) return TellPlayer(ZarnLoc::GetStoreLoc("MissingItem"));
  const auto* slot = found->GetObject().Get<GameDailyDealSlot>();
  if (!slot || !slot->IsLocked()) found->ShowBuyPopup();
}

}  // namespace

DEFINE_FIELDS(ZarnDeepLink, MonoSingleton, m_inputBlocker, &ZarnDeepLink::Open);

void ZarnDeepLink::Open(const std::string& address) {
  const std::vector<std::string_view> fields = base::Split(address, '/');
  // Every address opens its tab, but only "store" with a second field goes further.
  OpenTab(fields.at(0));
  if (fields.size() < 2 || fields[0] != "store") return;
  // Two commands at once would both scroll the page and overwrite m_selectedSection.
  Stop(m_storeCommand);
  // The fields are views into the address, which may be gone by the time the routine resumes, so
  // it gets strings of its own.
  m_storeCommand = Run(HandleStoreCommand(std::string(fields[1]), std::string(fields.size() > 2 ? fields[2] : "")));
}

Routine ZarnDeepLink::HandleStoreCommand(std::string storeId, std::string itemId) {
  constexpr float kTabChangeTime = 0.45f, kScrollTime = 0.25f, kLongestLoad = 10;
  if (!m_inputBlocker) Logger::LogError("Input Blocker is null!");
  SetShown(m_inputBlocker, true);
  // Lifts the blocker on the early ways out as well. Otherwise the menu would stay locked after a
  // failure.
  base::OnExit unblock([blocker = m_inputBlocker] { SetShown(blocker, false); });
  co_await engine::Seconds{kTabChangeTime};

  const Ref page = ZarnStoreUI::Instance();
  // Gives up after ten seconds and goes on regardless, which is why readiness is asked again below
  // before the sections are touched.
  for (float waited = 0; waited < kLongestLoad; waited += engine::Time().step) {
    if (!StoreUpdater::IsLoading() && page->IsReady()) break;
    co_await engine::NextFrame{};
  }
  if (!storeId.empty()) {
    if (SectionStorePanel* section = page->IsReady() ? FocusStore(*page, storeId) : nullptr) {
      m_selectedSection = section;
    }
    co_await engine::Seconds{kScrollTime};
  }
  // Without a section the item counts as missing, and the player is told so.
  if (!itemId.empty()) BuyItemIfExist(m_selectedSection.Get(), itemId);
}

void ZarnDeepLink::OpenTab(std::string_view tabName) {
  TabButton* tab = UIManager::Instance()->NavigationBar()->FindTab(fmt::format("tab_button_{}", tabName));
  if (!tab) return Logger::LogError("Tab button is null Deeplink has no effect!");
  // A tab that is already on isn't clicked again.
  if (!tab->IsOn()) tab->InvokeClick();
}

DEFINE_FIELDS(ZarnDeepLinkButton, Component, m_button);

void ZarnDeepLinkButton::SetupLink(std::string address) {
  if (!m_button) return;
  m_button->clicked.Clear();
  // The handler keeps its own copy of the address. If there is no ZarnDeepLink, a click still
  // raises OnClick.
  m_button->clicked.Add(*this, [this, address] {
    OnClick.Raise();
    if (ZarnDeepLink* links = ZarnDeepLink::Instance()) links->Open(address);
  });
}

}  // namespace Kalvon::ZarnVorda
