// The lock over a deck's tab. Only layouts name it.

#include "client/screens/cards/deck_screen_base.h"
#include "client/screens/common/feature_lock.h"
#include "client/screens/progress/level_up_window.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/tooltip.h"
#include "client/ui/effects/animation_utils.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {

// It springs open once the level that opens the deck has been celebrated, and never closes again.
class ZarnDeckSlotButton : public Component {
  FIELDS(ZarnDeckSlotButton, Component, m_slotIndex, m_overlayButton, m_slotLabel, m_overlayImg, m_overlayCanvasGroup,
         m_lockedTooltip, m_animationStartDelay, m_lockedSprite, m_unlockedSprite, m_movementDownDuration,
         m_movementDownEase, m_movementDownFraction, m_movementUpDuration, m_movementUpEase, m_movementUpFraction,
         m_overlayImageFadeTweenSettings, m_labelFadeTweenSettings, m_lockImageChangeDelay);

  void OnStart() override {
    // A deck that is already open at the start appears open at once. Only the call after a
    // level-up may play the animation.
    UpdateUnlockValue(false);
    UpdateTooltip();
    engine::Localization::Changed().Add(*this, [this] { UpdateTooltip(); });
    ZarnLevelUpNotificationWindow::OnAnimationComplete.Add(*this, [this] { UpdateUnlockValue(true); });
  }

  void UpdateUnlockValue(bool useAnimation) {
    // Once open, later level-ups stop here, so the animation cannot play a second time.
    if (m_isCurrentlyUnlocked) return;
    m_isCurrentlyUnlocked = ManageDeckUI::DeckIsUnloked(m_slotIndex);
    SetShown(m_overlayButton, !m_isCurrentlyUnlocked);
    m_overlayImg->sprite = m_lockedSprite;
    // Returns before the two alphas are set. The label is still at 0 and the overlay at 1 from the
    // earlier call, and the fades start from there.
    if (m_isCurrentlyUnlocked && useAnimation) return PlayUnlockedAnimation();
    m_slotLabel->colour.a = m_isCurrentlyUnlocked ? 1 : 0;
    m_overlayCanvasGroup->alpha = m_isCurrentlyUnlocked ? 0 : 1;
  }

  void UpdateTooltip() {
    if (!m_lockedTooltip) return Logger::Log("Tooltip missing reference");
    const int level = ZarnUnlockThresholds::GetUnlockThresholdLevel(fmt::format("DeckSlot{}", m_slotIndex));
    m_lockedTooltip->SetDescription(ZarnLoc::GetDeckSlotLockedMessage(level));
  }

  // Both moves are measured from the resting y, which is read once before anything moves. With the
  // default fractions of 2, a lock 80 high at y 0 sinks to -40 and then rises to 40, where it
  // stays.
  void PlayUnlockedAnimation() {
    Rect& lock = *m_overlayImg->GetRect();
    const float y = lock.AnchoredPosition().y, height = lock.Height();
    // With the defaults this is 1.08 seconds: the lock starts sinking at 1 and rising at 1.25, so
    // the sprite changes and the overlay begins to fade early in the downward move.
    const float opensAt = m_animationStartDelay + m_lockImageChangeDelay;
    engine::Sequence opening(*this);
    opening.AppendInterval(m_animationStartDelay);
    opening.Append(engine::AnchorYTo(lock, y - height / m_movementDownFraction, m_movementDownDuration)
                       .SetEase(m_movementDownEase));
    opening.Append(
        engine::AnchorYTo(lock, y + height / m_movementUpFraction, m_movementUpDuration).SetEase(m_movementUpEase));
    opening.InsertCall(opensAt, [this] { m_overlayImg->sprite = m_unlockedSprite; });
    opening.Insert(opensAt, ZarnAnimationUtils::FadeOut(*m_overlayCanvasGroup, m_overlayImageFadeTweenSettings));
    // Runs beside the sequence and not in it, so it needs the start delay itself to begin together
    // with the lock's first move.
    ZarnAnimationUtils::FadeIn(*m_slotLabel, m_labelFadeTweenSettings).Delay(m_animationStartDelay);
  }

  // Counts from 1, as DeckIsUnloked expects.
  int m_slotIndex = 1;  // the deck's number
  Ref<Button> m_overlayButton;
  Ref<Text> m_slotLabel;
  Ref<Image> m_overlayImg;
  Ref<CanvasGroup> m_overlayCanvasGroup;
  Ref<ZarnTooltip> m_lockedTooltip;
  engine::Asset<Sprite> m_lockedSprite, m_unlockedSprite;
  float m_animationStartDelay = 1, m_lockImageChangeDelay = 0.08f;
  float m_movementDownDuration = 0.25f, m_movementUpDuration = 0.25f;
  // A larger value makes a shorter move: 4 gives a quarter of the height. Zero must not be set, as
  // it is a divisor.
  float m_movementDownFraction = 2, m_movementUpFraction = 2;  // they divide the lock's height
  engine::Ease m_movementDownEase = engine::Ease::OutExpo, m_movementUpEase = engine::Ease::OutExpo;
  TweenSettings m_overlayImageFadeTweenSettings, m_labelFadeTweenSettings;

  bool m_isCurrentlyUnlocked = false;
};

}  // namespace Kalvon::ZarnVorda
