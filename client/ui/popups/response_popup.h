#pragma once
// Popups with one message and one way out.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace engine {
class TextInput;
}

namespace Kalvon::ZarnVorda {

// How every screen tells a result or an error.
class ResponsePopup : public MonoSingleton<ResponsePopup> {
  DECLARE_FIELDS();

 public:
  static constexpr Colour kNormalColour{1, 1, 1, 1}, kErrorColour{250 / 255.0f, 4 / 255.0f, 4 / 255.0f, 1};

  // The action stays until the next Show, and runs at every Hide.
  void Show(std::string_view message, std::function<void()> closeAction = {});
  void Show(std::string_view message, std::same_as<bool> auto activeButtonClose,
            std::function<void()> closeAction = {}) {
    Show(message, std::move(closeAction));
    SetMessage(message, activeButtonClose);
  }
  void Hide();
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

  virtual void SetMessage(std::string_view message, Colour colour, bool activeButtonClose);
  void SetMessage(std::string_view message, bool activeButtonClose = true);
  void SetMessageError(std::string_view message) { SetMessage(message, kErrorColour, true); }

 protected:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeResponsePopupButton;
  Ref<Text> m_messageText;
  std::function<void()> m_closeAction;
  Ref<engine::TextInput> m_fieldBelow;  // writes on once the message is gone
};

void TellPlayer(std::string_view message, bool canClose = true);  // in the response popup, where there is one

class ZarnResponsePopup : public ResponsePopup {
  DECLARE_FIELDS();

 public:
  using ResponsePopup::SetMessage;
  void SetMessage(std::string_view message, Colour colour, bool activeButtonClose) override;

 private:
  Ref<Object> m_button;  // shown with the close button
};

class SimpleOkPopUp : public MonoSingleton<SimpleOkPopUp> {
  DECLARE_FIELDS();

 public:
  void Show(std::string_view message, std::function<void()> onClickAction = {});
  void Hide();     // runs the action once
  void Dismiss();  // without it

 private:
  void OnStart() override;

  Ref<engine::Canvas> m_visualRoot;
  Ref<Button> m_closeResponsePopupButton;
  Ref<Text> m_messageText;
  std::function<void()> m_OnClickAction;
};

}  // namespace Kalvon::ZarnVorda
