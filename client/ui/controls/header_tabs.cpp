/*
 * Runs a strip of tabs in which opening one closes the other. ChangeTab is the way in for taps and
 * for code: it moves the highlight, then switches the buttons and calls the listeners, and last
 * swaps the panels. Buttons, panels and listeners are matched by the id alone, so the id must be
 * the same in all three. The visibility flag of a tab is separate from its selection and reaches
 * the holders through SetHolderVisibilityAuto or SetButtonSizeByTMPs. ZarnTabButtons is a simpler
 * strip that has no panels or ids.
 */
#include "client/ui/controls/header_tabs.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

// Over or under its neighbours; not in a layout, where the order is the place too.
void RestackTab(Object& tab, bool onTop) {
  if (tab.Parent() && tab.Parent()->Get<engine::LayoutGroup>()) return;
  onTop ? tab.SetLast() : tab.SetFirst();
}

void ShowTabAs(const HeaderTabs::TabButtonVFXData& tab, bool selected) {
  SetShown(tab.activeObjectsOnSelected, selected);
  SetShown(tab.inactiveObjectsOnSelected, !selected);
}

void ResetTabScrolls(const HeaderTabs::TabButtonVFXData& tab) {
  // Only the horizontal position is reset here; the vertical one is passed back as it stands. The
  // second loop does the reverse.
  for (const Ref<ScrollView>& view : tab.scrollRectsHorizontalToResetOnOpen) {
    engine::ScrollTo(*view, {tab.scrollRectsHorizontalDefaultValue, view->VerticalPosition()},
                     tab.scrollRectResetSmoothTime);
  }
  for (const Ref<ScrollView>& view : tab.scrollRectsVerticalToResetOnOpen) {
    engine::ScrollTo(*view, {view->HorizontalPosition(), tab.scrollRectsVerticalDefaultValue},
                     tab.scrollRectResetSmoothTime);
  }
}

}  // namespace

DEFINE_FIELDS(HeaderTabs, Component, m_tabButtonsData, m_tabContentData, m_defaultTabId, m_bottomTabImage,
              m_selectedTabImage, m_selectedTabMoveDuration, m_selectedTabMoveEase, m_spacing, &HeaderTabs::ChangeTab);

void HeaderTabs::Initialize() {
  // The flag is set before the work, because ChangeTab below calls Initialize while it is not set
  // and the two would call each other without end.
  if (std::exchange(m_initialized, true)) return;
  for (TabButtonVFXData& tab : m_tabButtonsData) {
    tab.button->clicked.Clear();
    tab.button->clicked.Add(*this, [this, id = tab.id] { ChangeTab(id); });
    ShowTabAs(tab, false);
    tab.isActive = false;
  }
  // All panels are hidden first, so whatever the layout left visible does not stay beside the
  // default one.
  for (const TabContentData& panel : m_tabContentData) SetShown(panel.content, false);
  if (m_defaultTabId.empty() && m_tabButtonsData.empty()) {
    return Logger::LogError("The '{}' tabs manager does not have any tabs configured.", GetObject().name);
  }
  ChangeTab(m_defaultTabId.empty() ? m_tabButtonsData.front().id : m_defaultTabId);
}

void HeaderTabs::AddChangeTabListener(std::string id, const base::Lifetime& owner, std::function<void()> onOpen,
                                      std::function<void()> onClose) {
  // The address serves to find the entry again in RemoveChangeTabListener, the token to notice
  // that the owner is gone. The owner is not kept alive by either.
  m_listeners.push_back({std::move(id), &owner, owner.Token(), std::move(onOpen), std::move(onClose)});
}

void HeaderTabs::RemoveChangeTabListener(std::string_view id, const base::Lifetime& owner) {
  // Both must match: an owner that listens to two tabs keeps the other entry, while entries it
  // added twice for one id go together.
  std::erase_if(m_listeners, [&](const Listener& each) { return each.id == id && each.owner == &owner; });
}

// A strip that has not woken yet would otherwise go back to its default tab when it does.
void HeaderTabs::ChangeTab(std::string tabId) {
  if (!m_initialized) Initialize();
  ChangeTabVFX(tabId);
  ChangeTabButton(tabId);
  ChangeTabContent(tabId);
}

HeaderTabs::TabButtonVFXData* HeaderTabs::FindTab(std::string_view id) {
  auto found = std::ranges::find(m_tabButtonsData, id, &TabButtonVFXData::id);
  return found == m_tabButtonsData.end() ? nullptr : &*found;
}

void HeaderTabs::ChangeTabVFX(const std::string& tab) {
  // The bottom image goes behind its siblings even when the id below is unknown.
  if (m_bottomTabImage) m_bottomTabImage->SetFirst();
  const TabButtonVFXData* opened = FindTab(tab);
  if (!opened || !m_selectedTabImage) return;
  // A slide still under way from a quick earlier change would pull the image against the new one.
  engine::KillTweens(*m_selectedTabImage);
  // Once the image hangs under the pivot, easing its anchored position to zero brings it onto the
  // tab. A strip with a highlight image therefore needs a pivot for each tab that can be opened.
  m_selectedTabImage->GetObject().SetParent(opened->selectedPivot->GetObject());
  engine::AnchorTo(*m_selectedTabImage, Vec2(0), m_selectedTabMoveDuration).SetEase(m_selectedTabMoveEase);
}

void HeaderTabs::ChangeTabButton(const std::string& tab) {
  // Closing comes before opening, so the onClose of the former tab runs before the onOpen of the
  // next. An unknown id closes the active tab and opens none.
  for (TabButtonVFXData& each : m_tabButtonsData) {
    if (each.isActive) Select(each, false);
  }
  if (TabButtonVFXData* opened = FindTab(tab)) Select(*opened, true);
}

void HeaderTabs::Select(TabButtonVFXData& tab, bool selected) {
  ShowTabAs(tab, selected);
  if (selected) ResetTabScrolls(tab);
  if (tab.holder) RestackTab(tab.holder->GetObject(), selected);
  tab.isActive = selected;
  // Works on a copy, because a callback may add or remove listeners and so move the entries of
  // m_listeners. One added meanwhile waits for the next change; one removed meanwhile is still
  // called in this round if its owner lives.
  for (const Listener& each : std::vector(m_listeners)) {
    if (each.id == tab.id && !each.life.expired()) RunIfSet(selected ? each.onOpen : each.onClose);
  }
}

// Comes after the listeners have run, so an onOpen callback does not yet find its panel shown by
// this change. With an unknown id all panels stay hidden.
void HeaderTabs::ChangeTabContent(const std::string& tab) {
  for (const TabContentData& panel : m_tabContentData) SetShown(panel.content, false);
  auto opened = std::ranges::find(m_tabContentData, tab, &TabContentData::id);
  if (opened != m_tabContentData.end()) SetShown(opened->content, true);
}

void HeaderTabs::HideContent(std::string_view id) {
  for (const TabContentData& panel : m_tabContentData) {
    if (panel.id == id) SetShown(panel.content, false);
  }
}

void HeaderTabs::LocalizeAllTabButtons() {
  for (const TabButtonVFXData& tab : m_tabButtonsData) {
    // A tab without a key keeps the text that the layout gave it.
    if (tab.localizationKey.empty()) continue;
    const std::string label = ZarnLoc::GetTranslationOrDefault(tab.localizationKey);
    SetText(tab.text, label);
    SetText(tab.selectedText, label);
  }
}

void HeaderTabs::ToggleTabByID(std::string_view id, bool newVisibility) {
  for (TabButtonVFXData& tab : m_tabButtonsData) {
    if (tab.id == id) tab.isVisible = newVisibility;
  }
  // Making a tab visible does not open its panel; that is left to ChangeTab.
  if (!newVisibility) HideContent(id);
}

std::vector<HeaderTabs::TabButtonVFXData*> HeaderTabs::GetVisibleButtonsData() {
  std::vector<TabButtonVFXData*> visible;
  for (TabButtonVFXData& tab : m_tabButtonsData) {
    if (tab.isVisible) visible.push_back(&tab);
  }
  return visible;
}

void HeaderTabs::SetHolderVisibilityAuto() {
  for (const TabButtonVFXData& tab : m_tabButtonsData) {
    SetShown(tab.holder, tab.isVisible);
    // A panel must not stay open when the tab leading to it is gone from the strip.
    if (!tab.isVisible) HideContent(tab.id);
  }
}

Routine HeaderTabs::SetButtonSizeByTMPs() {
  const Ref<HeaderTabs> self = this;  // its owner runs this
  // These point into m_tabButtonsData, which must not be resized during the wait below. A tab
  // toggled in that time is not taken into account.
  const std::vector<TabButtonVFXData*> tabs = GetVisibleButtonsData();
  SetHolderVisibilityAuto();
  if (tabs.empty()) {
    Logger::LogError("There's no header tabs to calculate button positions and size.");
    co_return;
  }
  co_await engine::EndOfFrame{};
  // The strip may have been destroyed during the wait; no member may be touched before this test.
  if (!self) co_return;

  auto widthOf = [](const TabButtonVFXData* tab) { return tab->text ? tab->text->PreferredWidth() : 0; };
  float total = 0;
  for (const TabButtonVFXData* tab : tabs) total += widthOf(tab);
  float left = 0;
  for (const TabButtonVFXData* tab : tabs) {
    // Labels 60, 90 and 50 wide give shares of 0.3, 0.45 and 0.25, so the anchors run 0 to 0.3,
    // 0.3 to 0.75 and 0.75 to 1. If no label has a width, the shares are equal, 0.25 each for four
    // tabs.
    const float right = left + (total > 0 ? widthOf(tab) / total : 1.0f / tabs.size());
    // The outer tabs keep their full share. With a spacing of 10 a tab between them gets an x of
    // 10 and a size delta of -20.
    const float spacing = tab == tabs.front() || tab == tabs.back() ? 0 : m_spacing;
    Rect& holder = *tab->holder;
    holder.SetAnchorMin({left, holder.AnchorMin().y});
    holder.SetAnchorMax({right, holder.AnchorMax().y});
    holder.SetAnchoredPosition({spacing, 0});
    holder.SetSizeDelta({-2 * spacing, 0});
    left = right;
  }
}

DEFINE_FIELDS(ZarnTabButtons, Component, m_tabButtons);

void ZarnTabButtons::OnWake() {
  for (const Ref<ZarnTabHeaderButton>& tab : m_tabButtons) {
    // The lambda holds its own copy of the reference, as the loop variable is gone by the time of
    // the tap.
    tab->Button().clicked.Add(*this, [this, tab] { SetSelectedButton(*tab); });
  }
}

void ZarnTabButtons::SetSelectedButton(ZarnTabHeaderButton& onButton) {
  for (const Ref<ZarnTabHeaderButton>& tab : m_tabButtons) tab->SelectedImage().SetActive(tab.Get() == &onButton);
  m_activeButton = onButton;
  // Only the tapped one is moved; the others keep their order among themselves.
  RestackTab(onButton.GetObject(), true);
}

DEFINE_FIELDS(ZarnTabHeaderButton, Component, m_button, m_selectedImage);

}  // namespace Kalvon::ZarnVorda
