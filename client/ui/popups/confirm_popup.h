/*
 * Declares a single shared popup and a variant with its own button text. Callers go through
 * Initialized, which stores the action and shows m_visualRoot; Show and Hide switch only that
 * object. The variant overrides the short form so that calls through the base class set the button
 * text too.
 */
#pragma once
// A question that is answered with OK or cancelled.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ConfirmPopupUI : public MonoSingleton<ConfirmPopupUI> {
  DECLARE_FIELDS();

 public:
  virtual void Initialized(std::function<void()> onOkAction, std::string_view title,
                           std::string_view question);  // shows
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }
  void OnOk();

 protected:
  void OnSingletonAwake() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_okButton, m_cancelButton, m_closeButton;
  Ref<Text> m_messageText, m_titleText;
  std::function<void()> m_onOkAction;
};

// With words of the asker's choice on the OK button.
class ZarnConfirmPopupUI : public ConfirmPopupUI {
  DECLARE_FIELDS();

 public:
  // Gives null when the shared popup is not of this class, so the result needs a test.
  static ZarnConfirmPopupUI* Instance() { return dynamic_cast<ZarnConfirmPopupUI*>(ConfirmPopupUI::Instance()); }

  void Initialized(std::function<void()> onOkAction, std::string_view title, std::string_view question) override;
  void Initialized(std::function<void()> onOkAction, std::string_view title, std::string_view question,
                   std::string_view button);

 private:
  Ref<Text> m_confirmButtonText;
};

}  // namespace Kalvon::ZarnVorda
