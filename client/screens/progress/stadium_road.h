#pragma once
// All stadiums from the first at the bottom to the last, beside a bar that shows how far the player has come. After the
// match that took him into a new one it opens by itself at the one below, climbs, and unlocks it.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class ScrollRectExtended;
class ZarnInfoMsgAndButtonPopup;
class ZarnStadiumProgressionItem;
struct ZarnStadium;

class ZarnStadiumProgressionRewardsPopUp : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(const ZarnStadium& stadium);  // and shows
  void Show() { m_root->SetActive(true); }
  void Hide() { m_root->SetActive(false); }

 private:
  void OnWake() override;

  Ref<Object> m_root;
  Ref<Text> m_popupTitle, m_victoryCurrency;
  Ref<Button> m_close;
};

class ZarnStadiumProgression : public MonoSingleton<ZarnStadiumProgression> {
  DECLARE_FIELDS();

 public:
  void Show();
  void Hide();  // not while it unlocks a stadium
  bool IsBeingShown() const { return m_root->GetObject().ActiveSelf(); }

  static bool ItHasBeenAnStadiumUpgradeAfterLastMatch();  // until the road has shown it
  void ShowStadiumUpgrade();                              // if there is one, when the menu is free

  ZarnStadiumProgressionItem& GetStadiumItem(int index) const;  // the nearest that there is
  ZarnStadiumProgressionItem& GetCurrentStadiumItem() const;    // the one below, while that is still to be unlocked
  void FocusStadium(const ZarnStadiumProgressionItem& stadium, float movementDuration, float delay,
                    std::function<void()> onComplete = {});
  void ShowRewardPopup(const ZarnStadium& clickedStadium);
  void SetupFTUEAnimation();
  void CleanStadiums();

  Event<> OnShowAnimationFinish, OnHideAnimationFinish, OnStadiumsSetup;

 private:
  void OnSingletonAwake() override;
  void GetStadiums();
  void InstantiateStadium(ZarnStadium stadium, const base::Value& row);
  void ShowProgress();
  void PlayOpening();
  void UpdateStadium();
  void SetProgressionOnSlider();
  void SetRewardsMarks();
  float LevelOnBar(int stadiumIndex) const;
  void HighlightNewStadiumIfValid();
  void HighlightCurrentStadiumAndUpdateStadium();

  Ref<Button> m_stadiumProgressionButton, m_closeButton;
  Ref<CanvasGroup> m_root;
  Ref<Rect> m_stadiumsHolder, m_rewardMark, m_playerMark;
  Ref<ZarnStadiumProgressionItem> m_stadiumPrefab;
  Ref<Object> m_stadiumDividerPrefab, m_rewardMarks;
  Ref<ZarnStadiumProgressionRewardsPopUp> m_stadiumRewardsPopup;
  Ref<ScrollRectExtended> m_scrollRect;
  Ref<engine::Slider> m_progressionSlider;
  Ref<Text> m_trophiesCounter;
  Ref<ZarnInfoMsgAndButtonPopup> m_infoMsgAndButtonPopup;
  bool m_showInfoButton = false, m_showCloseButton = true;

  float m_showFadeInDuration = 0.4f, m_hideFadeOutDuration = 0.2f, m_lagCompensationDelayOnShow = 0.1f;
  float m_normalFocusTime = 0, m_focusTimeOnHiglight = 0.5f, m_stadiumPreviewTime = 1, m_showVfxTime = 0.25f;
  int m_startingFTUEStadium = 5;
  float m_ftueAnimTime = 2.5f, m_ftueAnimDelay = 2;
  engine::Ease m_ftueScrollAnimCurve = engine::Ease::OutExpo;  // of every scroll

  std::map<int, Ref<ZarnStadiumProgressionItem>> m_stadiums;  // by index; made at the first opening
  engine::Tween m_fade;
  bool m_isAnimatingStadiumProgress = false;
};

}  // namespace Kalvon::ZarnVorda
