#pragma once
// What a tutorial and the match's screens ask of each other, as handlers of the tutorial manager.

#include <cstdint>
#include <functional>
#include <string>

#include "platform/base/event.h"

namespace Kalvon::ZarnVorda {

class IHideMatchUIFeedback {
 public:
  virtual ~IHideMatchUIFeedback() = default;
  virtual void HideUIFeedback(const std::string& feedbackID, bool hide) = 0;
};

// The tutorial's: whether play calls may be offered.
class ISetPlayButton {
 public:
  virtual ~ISetPlayButton() = default;
  virtual void SetShowButton(bool show) = 0;
  virtual bool CanShowButton() const = 0;
  virtual void SetCanShowButton(bool can) = 0;
};

class IShowForceSetPlayButton {
 public:
  virtual ~IShowForceSetPlayButton() = default;
  virtual bool ActiveTab() const = 0;  // a play has been called; only the tutorial clears it
  virtual void SetActiveTab(bool active) = 0;
  virtual void SetForceShowButton(const std::function<void()>& callback) = 0;  // once for each play on offer
};

class IShowTrophiesMatchInResultUI {
 public:
  virtual ~IShowTrophiesMatchInResultUI() = default;
  virtual bool ShowTrophies() const = 0;  // also after a match that is not rated
  virtual void SetShowTrophies(bool show) = 0;
  virtual void ShowTrophiesMatchInResultUI(std::int32_t userScore) = 0;
};

// The tutorial's: screens report named events, and a step waits for one of them.
class IWaitEvent {
 public:
  virtual ~IWaitEvent() = default;
  virtual void WaitEvent(const std::string& eventName, std::function<void()> callback) = 0;
  virtual void EventCompleted(const std::string& eventName) = 0;
  virtual std::string GetWaitedEvent() const = 0;
};

class IUserAssistant {
 public:
  virtual ~IUserAssistant() = default;
  virtual base::Event<int /*handIdx*/>& CardSelected() = 0;
};

}  // namespace Kalvon::ZarnVorda
