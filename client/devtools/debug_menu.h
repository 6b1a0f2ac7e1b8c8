#pragma once
// The developers' large menu. Most of it edits the rules that the next match starts with; online only those count that
// change what is shown. Nothing of it is stored.

#include "client/devtools/option_widgets.h"
#include "sim/rules/debug_config.h"

namespace Kalvon::ZarnVorda {

class DebugMenuUI : public Component {
  DECLARE_FIELDS();

 public:
  void Close() { SetActive(false); }
  void ResetUser();

 private:
  using Words = DebugWidgets::Words;
  using Rules = DebugConfigFields;

  void OnStart() override;
  void AddActions();
  void AddPresentation();
  void AddPlayRules();
  void AddMatchRules();
  void AddTestNotification();
  void AddCustomNotification();

  // Widgets of the match's rules.
  void AddSwitch(Words label, Words tab, bool Rules::*rule);
  void AddSlider(Words label, Words tab, FP Rules::*rule, float minValue, float maxValue);
  template <class T>
  void AddChoice(Words label, T Rules::*rule, std::vector<std::pair<std::string, T>> choices);
  void Edit(const std::function<void(Rules&)>& change);

  Task<> ResetUserAsync();

  Ref<Button> m_closeButton;
  Ref<DebugWidgets> m_widgets;
  DebugAttributes m_debugAttributes;  // a copy, written back whole after each change
};

// Hides what leads to the developers' tools from everybody else.
class DebugOptionsUI : public Component {
  DECLARE_FIELDS();

  void OnEnable() override;

  std::vector<Ref<Object>> m_hideObjects;
};

}  // namespace Kalvon::ZarnVorda
