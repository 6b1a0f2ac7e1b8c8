// Pause and speed of a replay. Whatever they have changed is put back when they go.

#include <cmath>

#include "client/match/hud/match_helpers.h"
#include "client/ui/common/views.h"
#include "platform/engine/services/localization.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

// Keeps the speed as a step and the pause as a flag of its own, so the chosen speed survives a
// pause.
class MatchReplayUI : public Component {
  FIELDS(MatchReplayUI, Component, m_replaySpeedText, m_increaseReplaySpeedButton, m_decreaseReplaySpeedButton,
         m_pauseButton, m_resumeButton, m_minReplaySpeed, m_maxReplaySpeed);

 protected:
  void OnStart() override {
    // Outside a replay the object goes before anything is recorded. m_matchLife and
    // m_originalTimeScale are then still empty, so OnDestroy changes nothing.
    if (!MatchHelpers::IsReplay()) return engine::Destroy(GetObject());
    // Held weakly: it tells whether the match still exists without keeping it alive.
    m_matchLife = MatchHelpers::GetMatch()->Token();
    // Both speeds are read before the buttons are connected, so they are the values from before
    // any change made here.
    m_originalTimeScale = engine::Time().scale;
    m_originalSimulationSpeed = MatchHelpers::GetMatch()->SimulationSpeed();
    OnTap(m_decreaseReplaySpeedButton, *this, [this] { ChangeStep(-1); });
    OnTap(m_increaseReplaySpeedButton, *this, [this] { ChangeStep(+1); });
    OnTap(m_pauseButton, *this, [this] { PauseBtnListener(); });
    OnTap(m_resumeButton, *this, [this] { ResumeBtnListener(); });
    UpdateViews();
  }

 private:
  void OnDestroy() override {
    SetMatchSpeed(m_originalSimulationSpeed);
    if (m_originalTimeScale) engine::Time().scale = *m_originalTimeScale;
  }

  void ChangeStep(int by) {
    // At either end of the range a further tap has no effect.
    m_currentReplaySpeed = std::clamp(m_currentReplaySpeed + by, m_minReplaySpeed, m_maxReplaySpeed);
    // While paused only the shown speed changes; the match gets it on resuming.
    if (!m_paused) SetMatchSpeed(GetSimulationSpeed());
    UpdateViews();
  }

  void PauseBtnListener() {
    m_paused = true;
    SetMatchSpeed(0);
    UpdateViews();
  }

  // The status bar carries the match's speed over to the engine's time, but cannot start a time that stands.
  void ResumeBtnListener() {
    m_paused = false;
    SetMatchSpeed(GetSimulationSpeed());
    engine::Time().scale = GetSimulationSpeed();
    UpdateViews();
  }

  // With the default limits the steps -2 to 2 give 0.25, 0.5, 1, 2 and 4.
  float GetSimulationSpeed() const { return std::ldexp(1.0f, m_currentReplaySpeed); }

  void SetMatchSpeed(float speed) {
    // The views may outlast the match, for instance in OnDestroy, and then there is nothing left
    // to set.
    if (!m_matchLife.expired()) MatchHelpers::GetMatch()->SetSimulationSpeed(speed);
  }

  void UpdateViews() {
    SetShown(m_pauseButton, !m_paused);
    SetShown(m_resumeButton, m_paused);
    // From step 0 up the speed is a whole number, so only the steps below need decimals; two are
    // enough for 0.25, but a step of -3 would be 0.125.
    SetText(m_replaySpeedText,
            "x" + engine::FormatNumber(GetSimulationSpeed(), m_currentReplaySpeed < 0 ? "0.00" : "0"));
  }

  Ref<Text> m_replaySpeedText;
  Ref<Button> m_increaseReplaySpeedButton, m_decreaseReplaySpeedButton, m_pauseButton, m_resumeButton;
  int m_minReplaySpeed = -2, m_maxReplaySpeed = 2;

  std::weak_ptr<const void> m_matchLife;
  int m_currentReplaySpeed = 0;  // the speed is two to this power
  bool m_paused = false;
  float m_originalSimulationSpeed = 1;
  std::optional<float> m_originalTimeScale;
};

class GameMatchReplayUI : public MatchReplayUI {
  FIELDS(GameMatchReplayUI, MatchReplayUI, m_root);

  void OnStart() override {
    // The root is made visible only for a replay; otherwise it stays as it was and the base's
    // OnStart removes the object.
    if (MatchHelpers::IsReplay()) {
      m_root->alpha = 1;
      m_root->SetActive(true);
    }
    MatchReplayUI::OnStart();
  }

  Ref<CanvasGroup> m_root;
};

}  // namespace Kalvon::ZarnVorda
