#pragma once
// What the SDK's tutorial steps ask of the screens. A screen registers under each interface that it serves
// (TutorialManager::RegisterHandler); what the ids and addresses mean is its own business.

#include <functional>
#include <string>

namespace Kalvon::SDK {

class IShowPopUp {
 public:
  virtual ~IShowPopUp() = default;
  virtual void ShowPopUp(const std::string& popUpId, const std::string& title, const std::string& message) = 0;
  virtual void ShowSimplePopUp(const std::string& popUpId, const std::string& message, const std::string& variant) = 0;
};

class IHighlight {
 public:
  virtual ~IHighlight() = default;
  virtual void Highlight(const std::string& elementId, bool enabled) = 0;
};

class IHighlightLastMessage {
 public:
  virtual ~IHighlightLastMessage() = default;
  virtual void HighlightLastTutorialMessage() = 0;
};

class IHighlightUnit {
 public:
  virtual ~IHighlightUnit() = default;
  virtual void HighlightUnit(const std::string& unit) = 0;
};

class IEnableElement {
 public:
  virtual ~IEnableElement() = default;
  virtual void Enable(const std::string& element, bool enable) = 0;
};

class IWaitButton {
 public:
  virtual ~IWaitButton() = default;
  virtual void WaitButtonTap(const std::string& buttonAddress, std::function<void()> callback) = 0;
};

class IWaitClosePopUpHandler {
 public:
  virtual ~IWaitClosePopUpHandler() = default;
  virtual bool IsPopUpOpen(const std::string& popUp) const = 0;
  virtual bool IsLastTutorialPopupOpen() const = 0;
};

}  // namespace Kalvon::SDK
