#pragma once
// Celebrates a new level, once the experience that brought it has flown into its counter:
//
//   the window fades in -> the badge drops, swells and changes its number -> the perks come one by one -> Close shows

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

struct LeveLUpData {
  int level = 0;
  engine::Asset<Sprite> icon;
  std::string title, subTitle;  // terms
};

// One thing that the new level brings.
class ZarnLevelUpPerkItem : public Component {
  DECLARE_FIELDS();

 public:
  void Build(const LeveLUpData& lvlData);  // still unseen
  void SetDefaultBackground() { m_background->overrideSprite = m_backgroundDefaultSprite; }
  CanvasGroup& ContentHolder() const { return *m_canvasGroup; }
  Object& HighlightVfx() const { return *m_highlightVfx; }

 private:
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Image> m_icon, m_background;
  Ref<Text> m_title, m_subTitle;
  engine::Asset<Sprite> m_backgroundDefaultSprite, m_backgroundUpgradeSprite;
  Ref<Object> m_highlightVfx;
};

class ZarnLevelUpNotificationWindow : public Component {
  DECLARE_FIELDS();

 public:
  static bool IsLevelingUp() { return s_rootActive; }
  static inline Event<> OnAnimationComplete;  // the window has closed

  // The window opens when it has heard of both the level and the experience, in either order.
  void OnLevelUp(int currentLevel, int previousLevel);
  void ResetDeliverExperience() { m_experienceDelivered = false; }
  void SetDeliverExperience();
  void CheckShouldShow();

  void Show();
  void Close();

  static std::vector<LeveLUpData> GetLevelUpData(int desiredLevel);

 private:
  void OnWake() override;
  void OnDestroy() override { s_rootActive = false; }
  void Build();
  void BodyFadeInSequence();
  void HeadHighlightSequence();
  void HolderGrowSequence();
  void PerkItemsSequence();
  void ShowNewLevel();

  Ref<CanvasGroup> m_root, m_levelUpHeadCanvasGroup, m_perksHolder, m_closeButtonVisuals;
  Ref<Rect> m_levelUpHeadHolder;
  Ref<Text> m_levelUpHeadText;
  std::vector<Ref<CanvasGroup>> m_levelUpHeadIconHighlight;
  Ref<ZarnLevelUpPerkItem> m_perkItemPrefab;
  Ref<Object> m_vfxGlow;

  float m_showInitDelay = 0.1f, m_showFadeInDuration = 0.2f, m_closeFadeOutDuration = 0.2f;
  Vec3 m_showFadeInScaleFrom{0.8f};
  engine::Ease m_showFadeInEase = engine::Ease::OutQuad, m_closeFadeOutEase = engine::Ease::OutQuad;

  Vec2 m_levelUpHeadFromPosition{0, 200}, m_levelUpHeadToPosition{0};
  float m_levelUpHeadInDuration = 0.3f, m_headerFadeInDuration = 0.15f, m_innerMidScaleDuration = 0.4f;
  float m_changeLevelStartDelay = 0.35f, m_changeLevelDelay = 1;
  Vec3 m_innerMidScaleTo{1.2f}, m_innerMidPunchFactor{0.2f};
  engine::Ease m_levelUpHeadInEase = engine::Ease::OutQuad, m_innerMidScaleEase = engine::Ease::OutBack,
               m_innerMidTextScaleEase = engine::Ease::OutQuad;

  Vec3 m_holderScaleInFrom{0.8f}, m_perkScaleFrom{0.5f};
  float m_holderFadeInDelay = 0.1f, m_holderFadeInDuration = 0.6f;
  float m_perkAppearInterval = 0.2f, m_perkAppearDuration = 0.3f, m_closeBtnAppearDelay = 0.5f;
  engine::Ease m_holderFadeInEase = engine::Ease::OutQuad, m_perkScaleInEase = engine::Ease::OutBack;

  std::vector<Ref<ZarnLevelUpPerkItem>> m_builtPerkItems;
  int m_lastLevel = -1, m_currentLevel = -1;
  bool m_levelUpReadyToTrigger = false, m_experienceDelivered = false, m_waitsForTurn = false;
  static inline bool s_rootActive = false;
};

}  // namespace Kalvon::ZarnVorda
