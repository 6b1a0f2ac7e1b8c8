#pragma once
// Tabs that switch each other off, the highlight that slides behind them, and the panels that they open.

#include "client/engine.h"
#include "client/ui/common/ui_items.h"

namespace Kalvon::ZarnVorda {

// Beside a button, which cannot be tapped while the tab is on.
class TabButton : public Component {
  DECLARE_FIELDS();

 public:
  bool IsOn() const { return m_init ? m_isOn : m_startOn; }
  void SetIsOn(bool on);
  void TurnOn();       // and its grouped siblings off
  void InvokeClick();  // as a tap does, also on a tab that is on
  bool IsInteractable() const { return m_button && m_button->interactable; }
  void SetIsInteractable(bool interactable);
  bool HideTopBar() const { return m_hideTopBar; }
  void RecalculateSiblings();

  Event<> OnClickEvent;
  base::HandlerId AddListener(const base::Lifetime& owner, std::function<void()> onClickListener);
  void RemoveListener(base::HandlerId listener);

 private:
  void OnWake() override { Init(); }
  void Init();
  void ClickListener();

  std::vector<Ref<Object>> m_activateOnSelected, m_deactivateOnSelected;
  bool m_disabled = false, m_startOn = false, m_groupWithSiblings = true, m_hideTopBar = false;
  Ref<Button> m_button;
  std::vector<Ref<TabButton>> m_siblings;
  bool m_isOn = false, m_init = false;
};

// Above the tabs. The background stays where the layout puts it until the selection first changes.
class TabButtonGroupHighlight : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnFrame() override;

  Ref<Rect> m_selectedBackground;
  std::vector<Ref<TabButton>> m_tabButtons;
  Ref<TabButton> m_selected;
};

class TabSwitchUIHandler : public Component {
  DECLARE_FIELDS();

 public:
  void SelectTab(int tabId);
  void CloseAllTabs() { SelectTab(-1); }

  std::vector<Ref<UIItemBase>> tabs;
};

}  // namespace Kalvon::ZarnVorda
