/*
 * Implements tabs of which one at a time is on within a group, a background that slides to the
 * selected tab, and a switch between panels. A tap reaches ClickListener, which turns the grouped
 * siblings off and this tab on before raising OnClickEvent. Init is run by whichever entry point
 * comes first, so a tab can be used before it wakes.
 */
#include "client/ui/controls/tab_button.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(TabButton, Component, m_activateOnSelected, m_deactivateOnSelected, m_disabled, m_startOn,
              m_groupWithSiblings, m_hideTopBar, &TabButton::TurnOn, &TabButton::InvokeClick);

void TabButton::Init() {
  // The flag has to be set before the work, because SetIsOn below calls Init again.
  if (std::exchange(m_init, true)) return;
  RecalculateSiblings();
  m_button = GetObject().Get<Button>();
  OnTap(m_button, *this, [this] { ClickListener(); });
  SetIsOn(m_startOn);
}

void TabButton::RecalculateSiblings() {
  const Object* parent = GetObject().Parent();
  const std::vector<TabButton*> siblings = (parent ? *parent : GetObject()).GetAllBelow<TabButton>();
  m_siblings.assign(siblings.begin(), siblings.end());
}

void TabButton::SetIsOn(bool on) {
  Init();
  m_isOn = on;
  SetIsInteractable(!on && !m_disabled);
  SetShown(m_activateOnSelected, on);
  SetShown(m_deactivateOnSelected, !on);
}

void TabButton::SetIsInteractable(bool interactable) {
  Init();
  if (m_button) m_button->interactable = interactable;
}

void TabButton::TurnOn() {
  Init();
  // The list is gathered from the parent and so can hold this tab too; turning it on must
  // therefore come after the loop. Both sides have to be grouped for a sibling to be switched off.
  for (const Ref<TabButton>& sibling : m_siblings) {
    if (m_groupWithSiblings && sibling && sibling->m_groupWithSiblings) sibling->SetIsOn(false);
  }
  SetIsOn(true);
}

void TabButton::ClickListener() {
  TurnOn();
  OnClickEvent.Raise();
}

void TabButton::InvokeClick() {
  Init();
  m_button->Press();
}

base::HandlerId TabButton::AddListener(const base::Lifetime& owner, std::function<void()> onClickListener) {
  // Fetches m_button, which is not set before the first Init.
  Init();
  return m_button->clicked.Add(owner, std::move(onClickListener));
}

void TabButton::RemoveListener(base::HandlerId listener) {
  if (m_button) m_button->clicked.Remove(listener);
}

DEFINE_FIELDS(TabButtonGroupHighlight, Component, m_selectedBackground);

void TabButtonGroupHighlight::OnStart() {
  const std::vector<TabButton*> tabs = GetObject().GetAllBelow<TabButton>();
  m_tabButtons.assign(tabs.begin(), tabs.end());
}

void TabButtonGroupHighlight::OnFrame() {
  if (!m_selectedBackground) return;
  Ref<TabButton> selected;
  for (const Ref<TabButton>& tab : m_tabButtons) {
    // If several tabs are on, the last in the list counts.
    if (tab && tab->IsOn()) selected = tab;
  }
  // A slide needs a selection in the previous frame as well: after a frame with no tab on, the
  // next selection leaves the background where it is.
  if (selected && m_selected && selected != m_selected) {
    engine::AnchorTo(*m_selectedBackground, selected->GetRect()->AnchoredPosition(), 0.25f);
  }
  m_selected = selected;
}

DEFINE_FIELDS(TabSwitchUIHandler, Component, tabs, &TabSwitchUIHandler::SelectTab, &TabSwitchUIHandler::CloseAllTabs);

void TabSwitchUIHandler::SelectTab(int tabId) {
  // An id that matches no index, such as -1, hides every panel.
  for (int i = 0; i < std::ssize(tabs); ++i) i == tabId ? tabs[i]->Show() : tabs[i]->Hide();
}

}  // namespace Kalvon::ZarnVorda
