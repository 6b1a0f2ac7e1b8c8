#pragma once
// What tells the player of his season: that one has begun, how the last one ended, and what it has earned him.

#include "client/app/core/singleton.h"
#include "client/screens/chests/chest_picture.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/popups/popup_animation.h"

namespace Kalvon::ZarnVorda {

class BaseDivisionsPopup : public Component {
  DECLARE_FIELDS();

 public:
  static inline bool DivisionPopupIsActive = false;

  virtual void Setup(const std::string& currentUserDivisionName, std::function<void()> onClose);  // and shows
  void Close();

 private:
  void OnDestroy() override;

  Ref<Object> m_root;
  Ref<Button> m_closeButton;
  Ref<ZarnPopupAnimation> m_popupAnim;
  std::function<void()> m_onClose;
  base::Subscription m_closing;
};

// For the player's first season.
class DivisionsIntroductionPopup : public BaseDivisionsPopup {
  DECLARE_FIELDS();
};

class DivisionsStartedPopup : public BaseDivisionsPopup {
  DECLARE_FIELDS();

 public:
  void Setup(const std::string& currentUserDivisionName, std::function<void()> onClose) override;

 private:
  Ref<Text> m_title, m_description, m_currentUserDivisionName, m_footer;
};

// Promoted, demoted or staying.
class ZarnDivisionUpdateNotificationWindow : public Component {
  DECLARE_FIELDS();

 public:
  // Shows it, in place of what it showed. The action runs when the player goes on.
  void OnDivisionChanges(int currentDivision, int nextDivision, int place, std::function<void()> action);
  bool IsBeingShown() const { return m_root->GetObject().ActiveSelf(); }

 private:
  void Show();
  void Close();

  Ref<CanvasGroup> m_root;
  Ref<Text> m_divisionIndicator, m_rankInDivision, m_rankInfo, m_userDivision;
  Ref<Button> m_continueBtn;
  Ref<Object> m_glowEffects;
  Vec3 m_showFadeInScaleFrom{0.8f};
  float m_showFadeInDuration = 0.2f, m_closeFadeOutDuration = 0.2f;
  engine::Ease m_showFadeInEase = engine::Ease::OutQuad, m_closeFadeOutEase = engine::Ease::OutQuad;
  base::Subscription m_continuing;
  engine::Tween m_motion;
};

// It only tells of the chest, which the player takes from his inbox.
class ZarnDivisionRewardsPopup : public MonoSingleton<ZarnDivisionRewardsPopup> {
  DECLARE_FIELDS();

 public:
  void Show(int playerRank, int divisionID, std::function<void()> onClose = {});
  void Close();
  bool IsBeingShown() const { return m_root->ActiveSelf(); }

 private:
  void OnSingletonAwake() override;
  void OnClaimReward();

  Ref<FadeBackgroundUI> m_fade;
  Ref<Text> m_title, m_congratulationsText;
  Ref<Object> m_rewardIconRoot, m_root;
  Ref<Button> m_closeButton, m_claimButton;
  std::function<void()> m_onCloseAction;
  ChestPicture m_chest;
};

}  // namespace Kalvon::ZarnVorda
