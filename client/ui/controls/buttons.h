#pragma once
// Thin components that give a button its meaning.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

// A later action replaces the former one, here and in ButtonSave.
class ButtonBlock : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::function<void(ButtonBlock&)> actionOnTapped);

 private:
  Ref<Button> m_button;
  base::Subscription m_actionOnTapped;
};

class ButtonSave : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::function<void()> actionOnTapped);

 private:
  Ref<Button> m_button;
  base::Subscription m_actionOnTapped;
};

// A button that the tutorial can highlight and lock.
class ButtonUIElement : public UIElement {
  DECLARE_FIELDS();

 public:
  using UIElement::Enable;
  using UIElement::Highlight;
  engine::Button& Button() const { return *Ref(GetObject().Get<engine::Button>()); }
  void Highlight(bool highlighted) override;
  void Enable(bool enable) override { Button().interactable = enable; }

 private:
  Ref<Object> m_objectToEnable;
};

// Turns a tap into a call of Clicked, after the calls that the layout gives onClick.
class BaseButtonListener : public Component {
  DECLARE_FIELDS();

 public:
  engine::LayoutEvent<> onClick;

 protected:
  void OnWake() override;
  virtual void Clicked() {}

  Ref<Button> m_button;  // left empty: the one on its object
};

// A hidden entry for developers: it acts only after several taps.
class MultipleClickButton : public Component {
  DECLARE_FIELDS();

 protected:
  void OnWake() override;
  virtual void InvokeAction() { m_onClickAction.Raise(); }

  int m_clicksToActivate = 5;
  engine::LayoutEvent<> m_onClickAction;
  bool m_restartCount = false;  // otherwise every further tap acts
  std::string m_eventName;

 private:
  void Count();

  int m_currentClicks = 0;
};

// Beside a button: every tap steps to the next of its labelled values.
class MultiLabelButtonUI : public Component {
  DECLARE_FIELDS();

 public:
  void AddLabel(int value, std::string label);
  void UpdateLabelValue(int value, std::string label);  // shown at the next UpdateCurrentLabel
  void UpdateCurrentLabel() { m_label->text = m_labels.at(m_index).label; }
  int GetValue() const { return m_labels.at(m_index).value; }

  Event<MultiLabelButtonUI&> OnClickEvent;  // after the step

 private:
  struct KeyValue {
    int value;
    std::string label;
  };

  void OnWake() override;
  void Step();

  Ref<Text> m_label;
  Ref<engine::Animator> m_animator;
  std::vector<KeyValue> m_labels;
  std::size_t m_index = 0;
};

// A key presses the button, whatever lies over it and even when it is not interactable.
class ZarnMapButtonKey : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void OnFrame() override;

  engine::Key m_key = engine::Key::Escape;
  Ref<Button> m_button;
};

// Hides its object where a match may not be left: online and in the tutorial.
class ExitButtonController : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
};

}  // namespace Kalvon::ZarnVorda
