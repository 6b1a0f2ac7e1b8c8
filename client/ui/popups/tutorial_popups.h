#pragma once
// The coach's messages. The tutorial makes each from a template, registers it, and destroys it when it closes. Their
// messages, titles and button texts are terms.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"
#include "client/ui/effects/fades.h"

namespace Kalvon::ZarnVorda {

// On a picture that covers the screen.
class ZarnUITouchInputArea : public Component, public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  void OnPointerClick(const engine::PointerEvent&) override { OnClick.Raise(); }

  Event<> OnClick;
  Event<> OnPointerDown;  // once, for the first finger anywhere, also one that was down before

 private:
  void OnFrame() override;

  bool m_alreadyTriggeredOnUpdate = false;
};

class ZarnUIPopUpBase : public UIElement {
  DECLARE_FIELDS();

 public:
  void SetMessage(std::string_view translationID);
  virtual void SetButtonText(std::string_view translationID);  // it fades in, late and blinking if so set
  using UIElement::Highlight;
  void Highlight();       // the message turns red
  void Close() override;  // after its fade, when it has one

  virtual void SetPosition(Vec2 position);
  virtual void SetAnchors(Vec2 anchorMin, Vec2 anchorMax);
  virtual void SetPivot(Vec2 pivot);
  void EnableNotchUIHelper();
  ZarnVorda::FadeUIElement* FadeUIElement() const { return m_fadeUIElement.Get(); }

 protected:
  static void Translate(const Ref<Text>& label, std::string_view translationID);
  static void ShowTitle(const Ref<Text>& label, std::string_view translationID);  // an empty one takes no room

  Ref<Object> m_visualRoot;
  Ref<Rect> m_objectToMove;
  Ref<ZarnVorda::FadeUIElement> m_fadeUIElement;
  Ref<Text> m_messageText, m_buttonText;
  bool m_tapToContinueDelayed = false, m_tapToContinueBlink = false;
  float m_tapToContinueShowDelay = 1;

 private:
  bool m_isFadingOut = false;
};

// With a title. Its button closes it, and so does a tap anywhere.
class ZarnUIPopUp : public ZarnUIPopUpBase {
  DECLARE_FIELDS();

 public:
  static constexpr char kTapToContinueKey[] = "Common/tapToContinue";

  virtual void Show();
  virtual void Show(std::string_view message);
  virtual void Show(std::string_view message, std::string_view title);
  virtual void Show(std::string_view message, std::string_view title, std::string_view buttonText, bool hideBackground);
  void SetTitle(std::string_view translationID) { ShowTitle(m_title, translationID); }
  void SetButtonText(std::string_view translationID) override;  // without one there is no button
  void SetSensitive();  // the first touch anywhere closes it, and goes on to what lies below

 protected:
  void OnStart() override;

  Ref<Button> m_closeResponsePopupButton;
  Ref<ZarnUITouchInputArea> m_touchInputArea;
  Ref<Text> m_title;
  bool m_overrideSorting = false;
  std::string m_sortingLayer = "Banners";
  int m_orderInLayer = 100;
  Ref<Object> m_backgroundArea;
};

class ZarnUISimplePopUp : public ZarnUIPopUpBase {
  DECLARE_FIELDS();

 public:
  void Show(std::string_view message);                               // with the plain close button
  void Show(std::string_view message, std::string_view buttonText);  // with the labelled one

 private:
  void OnStart() override;
  void ShowWithButton(std::string_view message, bool labelled);

  Ref<Button> m_closeResponsePopupButton, m_closeResponsePopupButtonWithText;
};

class ZarnUITimedPopUp : public ZarnUIPopUpBase {
  DECLARE_FIELDS();

 public:
  void Show(std::string_view message, std::string_view title, float closeTime);  // 0: it stays
  void SetTitle(std::string_view translationID) { ShowTitle(m_title, translationID); }

 private:
  void OnEnable() override;
  Routine CloseAfter(float seconds);

  Ref<Text> m_title;
  bool m_hideButtonOnEnable = true, m_OverrideCanvasLayer = false;
  std::string m_sortingLayer = "Banners";
};

// Beside a button: asks the tutorial for a popup.
class OpenPopUp : public Component {
  DECLARE_FIELDS();

 public:
  std::string popupID, popupTitle, popupMessage;

 private:
  void OnWake() override;
};

}  // namespace Kalvon::ZarnVorda
