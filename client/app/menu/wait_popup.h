#pragma once
// The game's way of asking the player to wait: a spinning ball, which may hold touches and pages too.

#include "client/ui/popups/navigation_lock.h"
#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {

class LoadingBall;

class GamePleaseWaitPopup : public PleaseWaitPopup {
 public:
  static GamePleaseWaitPopup* Instance() { return dynamic_cast<GamePleaseWaitPopup*>(PleaseWaitPopup::Instance()); }
  void Describe(engine::Fields& fields) override;

  void Show() override;
  void Show(bool blockInput, bool blockNav);
  void Hide() override;
  void SetActiveLoadingBall(bool enable);
  void ChangeInputBlockerState(bool state) { m_inputBlocker->SetActive(state); }
  void ChangeNavigationEnable(bool state) { m_navigationLock.SetHeld(!state); }

 private:
  Ref<LoadingBall> m_loadingBall;
  Ref<Object> m_inputBlocker;
  NavigationLock m_navigationLock;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
