/*
 * A component with two ways in: one opens the challenges screen, the other asks for a refresh. The
 * engine's callbacks and the listeners set up at the start do the rest.
 */
#pragma once
// On Home: how the day's challenges stand, and the way to them.

#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

class ZarnFragmentBar;
class ZarnUnlockThesholdsButton;

class ZarnDailyChallengesButton : public Component {
  DECLARE_FIELDS();

 public:
  void ShowDailyChallenges();
  void OnDailyChallengesUpdate();  // its look follows a moment later

 private:
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;
  void ConstructBar();
  void Listen();
  void UpdateState();
  // True if the bar has moved; it also stores the new count.
  bool TryUpdateProgressBar();
  void UpdateUIObjectState();
  void UpdateRemainingTime();

  Ref<Button> m_button;
  Ref<ZarnFragmentBar> m_fragmentBar;
  Ref<ZarnUnlockThesholdsButton> m_unlockFeature;
  Ref<engine::Animator> m_animator;
  Ref<Object> m_glowImage, m_newDailyChallengesBadge;
  Ref<Text> m_nextDailyChallengegsRemainingTime;
  StateUIObjects m_onDailyChallengesComplete, m_onDailyChallengesRemaining;
  float m_updateUITimerDelay = 1.2f, m_dailyChallengesUpdateDelay = 0.5f, m_dailyChallengesStateUpdateDelay = 0.5f;
  // Time gathered by OnFrame since the countdown was last written.
  float m_timer = 0;
};

}  // namespace Kalvon::ZarnVorda
