#pragma once
// Join the SDK's match states to the HUD. Each is made with its state and lives as long as that.

#include "client/engine.h"

namespace Kalvon::SDK {
class CoreState;
}

namespace Kalvon::ZarnVorda {

class MatchResultUI;
class ZarnMatchStatusUI;

// Binds the status bar's exit button on the first tick on which there is a bar, until the state exits.
class ReplayView : public base::Lifetime {
 public:
  explicit ReplayView(SDK::CoreState& state);
  virtual ~ReplayView() = default;

 protected:
  virtual void Initialize(ZarnMatchStatusUI& statusBar);

  SDK::CoreState& m_state;

 private:
  void OnTick();

  bool m_initialized = false;
};

// The same, and the hand and the developers' buttons become commands.
class MatchView : public ReplayView {
 public:
  using ReplayView::ReplayView;

 private:
  void Initialize(ZarnMatchStatusUI& statusBar) override;
};

class MatchFinishedView : public base::Lifetime {
 public:
  explicit MatchFinishedView(SDK::CoreState& state);

  MatchResultUI* ResultUI() const { return m_resultUI.Get(); }

 private:
  Ref<MatchResultUI> m_resultUI;
};

}  // namespace Kalvon::ZarnVorda
