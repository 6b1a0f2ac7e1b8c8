#pragma once
// What a finger works: buttons, switches, sliders. All notices run inside the setting call.

#include <functional>

#include "platform/engine/ui/graphic.h"
#include "platform/engine/ui/pointer.h"
#include "platform/engine/ui/text.h"

namespace engine {

// While a control is pressed or not interactable, it and what lies below it are drawn so; nothing else changes.
class Control : public Component {
  DECLARE_FIELDS();

 public:
  bool interactable = true;
  bool greysOut = true;                 // off for what takes no touch without being out of use: the open tab, a gauge
  Text* GetLabel() const;               // the first text on or below it
  virtual bool IsInteractable() const;  // false also below a group that is not
};

class Button : public Control, public IPointerClick {
  DECLARE_FIELDS();

 public:
  LayoutEvent<> clicked;
  void Press();  // raises clicked whatever interactable says

  // Starts the task on a click. Until it has ended the button cannot be pressed again, so a request goes out once.
  // The task ends with its owner, not with the button, and a lambda lives as long as its task.
  // A further call replaces the former one.
  void Runs(const Lifetime& owner, std::function<Task<>()> task);

  Image* GetImage() const { return GetObject().Get<Image>(); }
  bool IsInteractable() const override { return !m_running && Control::IsInteractable(); }
  void OnPointerClick(const PointerEvent& event) override;

 private:
  static Task<> RunTask(Ref<Button> button, std::function<Task<>()> task, const Lifetime& owner);

  std::function<Task<>()> m_task;
  const Lifetime* m_taskOwner = nullptr;
  std::weak_ptr<const void> m_taskOwnerLife;
  bool m_running = false;
};

// Of the toggles that name one group, exactly one is on.
class ToggleGroup : public Component {
  DECLARE_FIELDS();

 public:
  bool allowNone = false;
};

class Toggle : public Control, public IPointerClick {
 public:
  void Describe(Fields& fields) override;

  bool On() const { return m_on; }
  void SetOn(bool on) { Set(on, true); }
  void SetWithoutNotify(bool on) { Set(on, false); }

  Ref<ToggleGroup> group;
  Ref<Object> mark;  // shown while on
  LayoutEvent<bool> changed;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void OnWake() override { Show(); }
  void Set(bool on, bool notify);
  void Show();
  static const bool s_known;

  bool m_on = false;
};

class Slider : public Control, public IPointerDown, public IDrag {
 public:
  void Describe(Fields& fields) override;

  float minimum = 0, maximum = 1;
  bool wholeNumbers = false;
  float Value() const { return m_value; }
  void SetValue(float value);
  void SetWithoutNotify(float value);
  float Normalised() const;  // 0 to 1 between the bounds
  void SetNormalised(float share);

  Ref<Image> fill;
  Ref<Rect> handle;
  LayoutEvent<float> changed;
  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }

 private:
  void OnWake() override { SetWithoutNotify(m_value); }
  void Follow(const PointerEvent& event);
  static const bool s_known;

  float m_value = 0;
};

}  // namespace engine
