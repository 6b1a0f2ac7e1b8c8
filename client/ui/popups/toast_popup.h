#pragma once
// A short message that comes and goes by itself.

#include "client/engine.h"

namespace Kalvon::SDK {
struct ToastData;
}

namespace Kalvon::ZarnVorda {

class ToastPopupBase : public Component {
  DECLARE_FIELDS();

 public:
  virtual void ShowToast(const SDK::ToastData& toastData) = 0;
  virtual bool IsReady() const = 0;  // for the next one
};

class ToastPopupUI : public ToastPopupBase {
  DECLARE_FIELDS();

 public:
  void ShowToast(const SDK::ToastData& toastData) override;
  bool IsReady() const override { return m_animator->CurrentState() == m_idleState; }

 private:
  Ref<Text> m_message;
  Ref<engine::Animator> m_animator;
  std::string m_revealState = "reveal", m_idleState = "idle";
};

}  // namespace Kalvon::ZarnVorda
