/*
 * Two families of button looks. The highlight buttons share one interface, report clicks through
 * an event and leave it to other code to call Highlight. ZarnButtonStates picks one of four styles
 * from a ZarnUIStyle asset, either by itself from pointer and button, or when UpdateButtonState is
 * called from outside.
 */
#pragma once
// Buttons that look different when they are highlighted, pressed or disabled.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// A click does not change the look by itself; it only passes this button to the listeners, which
// can then call Highlight on it or on others.
class HighlightButtonUI : public Component, public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  virtual void Highlight(bool value) = 0;
  void OnPointerClick(const engine::PointerEvent&) override { OnClickEvent.Raise(*this); }

  Event<HighlightButtonUI&> OnClickEvent;
};

// Swaps two objects, exactly one of which is meant to be on; either reference may be left empty.
class HighlightButtonGameObjectUI : public HighlightButtonUI {
  DECLARE_FIELDS();

 public:
  void Highlight(bool value) override;

 private:
  Ref<Object> m_normal, m_highlight;
};

// Combines a sprite swap, a fade and two lists of objects to switch; the background, the group and
// the lists may each be left out.
class HighlightButtonImageUI : public HighlightButtonUI {
  DECLARE_FIELDS();

 public:
  void Highlight(bool value) override;

 private:
  Ref<Image> m_background;
  engine::Asset<Sprite> m_normalImage, m_highlightImage;
  Ref<CanvasGroup> m_canvasGroup;
  // With these defaults a highlighted group fades to full opacity and any other to 0.6.
  float m_highlightOpacity = 1, m_fadeOpacity = 0.6f, m_fadeDuration = 0.4f;
  std::vector<Ref<Object>> m_toDisableOnHighlight, m_toEnableOnHighlight;
};

// What is left empty stays as it is.
struct ButtonStyle {
  engine::Asset<Sprite> sprite;
  engine::Asset<engine::Material> textMaterial;
  RECORD(sprite, textMaterial)
};

// Holds one style for each ButtonState; the getters return references into the asset, so they are
// good only as long as it lives.
class ZarnUIStyle : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  const ButtonStyle& Normal() const { return m_normal; }
  const ButtonStyle& Highlight() const { return m_highlight; }
  const ButtonStyle& Pressed() const { return m_pressed; }
  const ButtonStyle& Disabled() const { return m_disabled; }

 private:
  ButtonStyle m_normal, m_highlight, m_pressed, m_disabled;
};

// The values serve as indexes in GetStyleByState, so a new or moved state needs the same change in
// the array there.
enum class ButtonState { Normal, Highlight, Pressed, Disabled };

// Release and entry both lead to Highlight, and exit leads to Normal. The disabled look has no
// pointer event; it comes from comparing the button's flag in each frame.
class ZarnButtonStates : public Component,
                         public engine::IPointerDown,
                         public engine::IPointerUp,
                         public engine::IPointerEnter,
                         public engine::IPointerExit {
  DECLARE_FIELDS();

 public:
  void UpdateButtonState(ButtonState buttonState);
  const ButtonStyle* GetStyleByState(ButtonState state) const;  // none without styles

  void OnPointerDown(const engine::PointerEvent&) override { Follow(ButtonState::Pressed); }
  void OnPointerUp(const engine::PointerEvent&) override { Follow(ButtonState::Highlight); }
  void OnPointerEnter(const engine::PointerEvent&) override { Follow(ButtonState::Highlight); }
  void OnPointerExit(const engine::PointerEvent&) override { Follow(ButtonState::Normal); }

 private:
  void OnWake() override;
  void OnFrame() override;
  void Follow(ButtonState state);

  Ref<Button> m_button;
  Ref<Text> m_text;
  // While this is off, waking, frames and pointer events change nothing, and only direct calls of
  // UpdateButtonState set the look.
  bool m_readButtonState = false;
  engine::Asset<ZarnUIStyle> m_styles;
  // The state last asked for, which OnFrame compares with the button; it does not prove that a
  // style was applied.
  ButtonState m_currenButtonState = ButtonState::Normal;
};

}  // namespace Kalvon::ZarnVorda
