/*
 * Builds menus from prefabs at run time. The Create methods go through AddToTab, which makes the
 * tab on first use, copies the widget into its page and labels it; they then set the start value
 * and hook up the callback. m_tabs2Content maps a tab's id to its header and the object that takes
 * its widgets. DebugMenuOption wires its own button in OnStart.
 */
#include "client/devtools/option_widgets.h"

#include "client/app/core/app_core.h"
#include "sdk/core/core.h"
#include "sdk/match/matchmaking_service.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DebugMenuOption, Component, m_textBox, m_button);

void DebugMenuOption::OnStart() {
  // The action must be set before OnStart, or the button gets no handler. The tap reads
  // m_onTapButtonAction afresh, so a later replacement takes effect.
  if (m_onTapButtonAction) m_button->clicked.Add(*this, [this] { m_onTapButtonAction(m_textBox->GetText()); });
}

// ---- Tabs

DEFINE_FIELDS(DebugWidgets, Component, m_contentParent, m_tabs, m_toggleGroup, m_tabPrefab, m_contentPrefab,
              m_toggleButtonPrefab, m_dropdownButtonPrefab, m_sliderButtonPrefab, m_buttonPrefab, m_optionPrefab,
              m_inputPrefab, m_languageCategory);

DebugWidgets::Page DebugWidgets::CreateTab(Words id) {
  const Ref<Object> page = engine::Copy(*m_contentPrefab->root, m_contentParent);
  // Hidden until its header goes on; SelectTab opens it the same way, through changed.
  page->SetActive(false);
  engine::Toggle& header = *engine::Copy(*m_tabPrefab->root, m_tabs).Get<engine::Toggle>();
  header.GetLabel()->text = UnityCore::GetTranslationOrDefault(m_languageCategory + std::string(id));
  header.group = m_toggleGroup;
  header.changed.Add(*this, [page](bool on) { page->SetActive(on); });
  return {header, page->FindBelow("Content")};
}

// The widget is named like its label, so that scripts find it.
Object& DebugWidgets::AddToTab(Words tab, const Prefab& widget, Words label) {
  auto page = m_tabs2Content.find(tab);
  if (page == m_tabs2Content.end()) page = m_tabs2Content.emplace(tab, CreateTab(tab)).first;
  Object& made = engine::Copy(*widget->root, page->second.widgets);
  // Trimmed first, so that outer spaces do not turn into underscores: " Unlimited energy " becomes
  // Unlimited_energy.
  made.name = base::Replace(base::Trim(label), " ", "_");
  made.GetBelow<Text>(true)->text = label;
  return made;
}

void DebugWidgets::SelectTab(Words tab) {
  if (auto page = m_tabs2Content.find(tab); page != m_tabs2Content.end()) page->second.header->SetOn(true);
}

// ---- Widgets

void DebugWidgets::CreateButton(Words label, Words tab, std::function<void()> onClick) {
  AddToTab(tab, m_buttonPrefab, label).Get<Button>()->clicked.Add(*this, std::move(onClick));
}

void DebugWidgets::CreateToggleButton(Words label, Words tab, bool value, std::function<void(bool)> action) {
  engine::Toggle& toggle = *AddToTab(tab, m_toggleButtonPrefab, label).GetBelow<engine::Toggle>(true);
  // Set without notice and before the handler is added, so that building the menu does not call
  // action.
  toggle.SetWithoutNotify(value);
  toggle.changed.Add(*this, std::move(action));
}

void DebugWidgets::CreateDropDownButton(Words label, Words tab, int selected, std::vector<std::string> options,
                                        std::function<void(int)> select) {
  engine::Dropdown& dropdown = *AddToTab(tab, m_dropdownButtonPrefab, label).GetBelow<engine::Dropdown>(true);
  dropdown.options = std::move(options);
  dropdown.SetWithoutNotify(selected);
  dropdown.changed.Add(*this, std::move(select));
}

std::vector<float> DebugWidgets::LevelsOf(float minValue, float maxValue, float interval) {
  // From 0 to 10 by 4 this gives 0, 4, 8 and 12. An interval of 0 or less gives minValue alone.
  std::vector<float> levels{minValue};
  while (interval > 0 && maxValue > levels.back()) levels.push_back(levels.back() + interval);
  return levels;
}

void DebugWidgets::CreateSliderButton(Words label, Words tab, float value, float minValue, float maxValue,
                                      float interval, std::function<void(float)> action) {
  const std::vector<float> levels = LevelsOf(minValue, maxValue, interval);
  CreateSliderButton(label, tab, value, levels,
                     [levels, action](int step) { action(levels[static_cast<std::size_t>(step)]); });
}

void DebugWidgets::CreateSliderButton(Words label, Words tab, float value, std::vector<float> levels,
                                      std::function<void(int)> action) {
  // Keeps levels[step] valid and the maximum from wrapping: size() - 1 on an empty list would be
  // huge.
  if (levels.empty()) levels = {value};
  Object& widget = AddToTab(tab, m_sliderButtonPrefab, label);
  engine::Slider& slider = *widget.GetBelow<engine::Slider>(true);
  slider.minimum = 0;
  slider.maximum = static_cast<float>(levels.size() - 1);
  // On a tie the lower index wins: 3 among 1, 2 and 4 picks 2, at index 1.
  const auto nearest = std::ranges::min_element(levels, {}, [value](float level) { return std::abs(level - value); });
  slider.SetWithoutNotify(static_cast<float>(nearest - levels.begin()));

  const auto report = [levels, action, shown = Ref(widget.FindBelow("TextValue")->Get<Text>())](float position) {
    // The position is a float and is rounded to an index; a half goes to the even one, so 1.5 and
    // 2.5 both give 2.
    const int step = engine::RoundHalfToEven(position);
    shown->text = fmt::to_string(levels[static_cast<std::size_t>(step)]);
    action(step);
  };
  // Fills in the text and calls action at once, with the level nearest to value rather than value
  // itself.
  report(slider.Value());
  slider.changed.Add(*this, report);
}

void DebugWidgets::CreateTextBoxOption(Words label, Words tab, Words buttonLabel, DebugMenuOption::Action onTapButton) {
  DebugMenuOption& option = *AddToTab(tab, m_optionPrefab, label).Get<DebugMenuOption>();
  option.SetButtonLabel(buttonLabel);
  option.SetOnTapButtonAction(std::move(onTapButton));
}

// Here tab comes before label, unlike in the other methods that take both; both are string views,
// so a swap still compiles.
void DebugWidgets::CreateTextInput(Words tab, Words label, Words placeholder,
                                   std::function<void(const std::string&)> output) {
  engine::TextInput& input = *AddToTab(tab, m_inputPrefab, label).GetBelow<engine::TextInput>(true);
  input.placeholder = placeholder;
  input.changed.Add(*this, std::move(output));
}

void DebugWidgets::CreateBotsDropDown(Words tab) {
  const auto* service = SDK::Core::Instance()->MatchmakingService();
  // An option's index is the enum's value, as NamesOf counts from 0. Without a service -1 is
  // passed.
  CreateDropDownButton("Bots matchmaking settings", tab, service ? static_cast<int>(service->GetDebugBotSetting()) : -1,
                       NamesOf<SDK::DebugBotSetting>(), [](int index) {
                         // Fetched again at each choice rather than kept from when the menu was
                         // built; without a service the choice is dropped.
                         if (auto* now = SDK::Core::Instance()->MatchmakingService()) {
                           now->SetDebugBotSetting(static_cast<SDK::DebugBotSetting>(index));
                         }
                       });
}

}  // namespace Kalvon::ZarnVorda
