#pragma once
// The message popups of the plain tutorial manager. They take texts, not terms,
// and are registered by whoever makes them.

#include "client/engine.h"
#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

class MessagePopUpElement : public UIElement {
  DECLARE_FIELDS();

 public:
  void SetMessage(std::string_view message) { m_messageText->text = base::Trim(message); }
  using UIElement::Highlight;
  void Highlight() { m_messageText->colour = {1, 0, 0, 1}; }
  void Close() override;

 protected:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeResponsePopupButton;
  Ref<Text> m_messageText;
};

class UIPopUp : public MessagePopUpElement {
  DECLARE_FIELDS();

 public:
  void Show(std::string_view title, std::string_view message);
  void SetTitle(std::string_view title) { m_title->text = base::Trim(title); }

 private:
  Ref<Text> m_title;
};

class UISimplePopUp : public MessagePopUpElement {
  DECLARE_FIELDS();

 public:
  // With a button text the labelled close button shows in place of the plain one.
  void Show(std::string_view message, std::optional<std::string_view> buttonText = {});

 private:
  void OnStart() override;

  Ref<Button> m_closeResponsePopupButtonWithText;
  Ref<Text> m_buttonText;
};

}  // namespace Kalvon::ZarnVorda
