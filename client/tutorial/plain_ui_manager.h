#pragma once
// The SDK's own handlers for a game that brings none. This game has its ZarnTutorialUIManager and places no such one.

#include "client/app/core/singleton.h"
#include "client/tutorial/element_registry.h"
#include "sdk/tutorial/tutorial_handlers.h"

namespace Kalvon::ZarnVorda {

class TutorialUIManager : public MonoSingleton<TutorialUIManager>,
                          public TutorialElementRegistry,
                          public SDK::IShowPopUp,
                          public SDK::IHighlight,
                          public SDK::IHighlightLastMessage,
                          public SDK::IHighlightUnit,
                          public SDK::IWaitClosePopUpHandler,
                          public SDK::IEnableElement {
  DECLARE_FIELDS();

 public:
  void RegisterUIElement(UIElement& element) override;
  void UnRegisterUIElement(UIElement& element) override;

  // Null is an error in the log: for the first an element that is missing, for the second one that is there already.
  UIElement* GetActiveUIElement(const std::string& elementId) const;
  UIElement* InstantiateUIELement(const std::string& elementId);

  void ShowSimplePopUp(const std::string& popUpId, const std::string& message, const std::string& variant) override;
  bool IsPopUpOpen(const std::string& popUp) const override { return Find(popUp) != nullptr; }
  bool IsLastTutorialPopupOpen() const override { return IsPopUpOpen(m_lastTutorialPopup); }
  void Highlight(const std::string& elementId, bool enabled) override;
  void Enable(const std::string& element, bool enable) override;

  // These are left to a game, and throw.
  void ShowPopUp(const std::string& popUpId, const std::string& title, const std::string& message) override;
  void HighlightLastTutorialMessage() override;
  void HighlightUnit(const std::string& unit) override;

 protected:
  virtual void RegisterHandlers();

 private:
  void OnSingletonAwake() override;

  std::string m_lastTutorialPopup;
};

}  // namespace Kalvon::ZarnVorda
