#pragma once
// The developers' menus are built in code: labelled widgets on tabbed pages. A tab and its page come into being with
// the first widget that is placed on it. Only the stepped slider reports the value that it starts with.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A label, a text box, and a button that hands over what was typed.
class DebugMenuOption : public Component {
  DECLARE_FIELDS();

 public:
  using Action = std::function<void(const std::string&)>;

  void SetButtonLabel(std::string_view label) { m_button->GetLabel()->text = label; }
  void SetOnTapButtonAction(Action action) { m_onTapButtonAction = std::move(action); }

 private:
  void OnStart() override;

  Ref<engine::TextInput> m_textBox;
  Ref<Button> m_button;
  Action m_onTapButtonAction;
};

class DebugWidgets : public Component {
  DECLARE_FIELDS();

 public:
  using Words = std::string_view;

  void CreateButton(Words label, Words tab, std::function<void()> onClick);
  void CreateToggleButton(Words label, Words tab, bool value, std::function<void(bool)> action);
  void CreateDropDownButton(Words label, Words tab, int selected, std::vector<std::string> options,
                            std::function<void(int)> select);
  void CreateSliderButton(Words label, Words tab, float value, float minValue, float maxValue, float interval,
                          std::function<void(float)> action);
  void CreateSliderButton(Words label, Words tab, float value, std::vector<float> levels,
                          std::function<void(int)> action);
  void CreateTextBoxOption(Words label, Words tab, Words buttonLabel, DebugMenuOption::Action onTapButton);
  void CreateTextInput(Words tab, Words label, Words placeholder, std::function<void(const std::string&)> output);

  // In the same place in both menus.
  void CreateBotsDropDown(Words tab);

  bool IsEmpty() const { return m_tabs2Content.empty(); }
  void SelectTab(Words tab);  // nothing without such a tab

  static std::vector<float> LevelsOf(float minValue, float maxValue, float interval);  // the last may pass maxValue

 private:
  using Prefab = engine::Asset<engine::Template>;
  struct Page {
    Ref<engine::Toggle> header;
    Ref<Object> widgets;
  };

  Object& AddToTab(Words tab, const Prefab& widget, Words label);
  Page CreateTab(Words id);

  Ref<Object> m_contentParent, m_tabs;
  Ref<engine::ToggleGroup> m_toggleGroup;
  Prefab m_tabPrefab, m_contentPrefab, m_toggleButtonPrefab, m_dropdownButtonPrefab, m_sliderButtonPrefab,
      m_buttonPrefab, m_optionPrefab, m_inputPrefab;
  std::string m_languageCategory;  // before a tab's id, makes it a term; without it the id is the title
  std::map<std::string, Page, std::less<>> m_tabs2Content;
};

// -1 when it is not among them.
template <class Choices, class T>
int IndexAmong(const Choices& choices, const T& value) {
  const auto found = std::ranges::find(choices, value);
  return found == std::end(choices) ? -1 : static_cast<int>(found - std::begin(choices));
}

// Of an enumeration that counts from 0.
template <class E>
std::vector<std::string> NamesOf() {
  std::vector<std::string> names;
  for (int value = 0; !base::NameOf(static_cast<E>(value)).empty(); ++value) {
    names.emplace_back(base::NameOf(static_cast<E>(value)));
  }
  return names;
}

}  // namespace Kalvon::ZarnVorda
