#pragma once
// The strip of helmets that moves by itself while an opponent is looked for.

#include "client/app/content/addressable_asset.h"

namespace Kalvon::ZarnVorda {

class MatchmakingNavigationManager;

class MatchmakingCarouselItem : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(engine::Asset<Sprite> sprite, Vec2 size);

 private:
  Ref<Image> m_image;
};

// Scrolls over its children, step by step or after a finger, and shows the nearest one larger than the others.
class MatchmakingInfoSwipe : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(int length);
  int CurrentView() const { return m_currentView; }
  bool Enable() const { return m_enable; }
  void SetEnable(bool enable) { m_enable = enable; }

 private:
  void OnEnable() override;
  void OnDisable() override { m_touches.clear(); }
  void OnFrame() override;

  float PositionOf(int child) const;
  std::optional<int> ChildAtTarget() const;
  void StepAutomatically();
  void MoveTowards(float position);
  void Emphasise(int child);

  Ref<ScrollView> m_scrollRect;
  Ref<MatchmakingNavigationManager> m_navigationManager;
  bool m_automaticSwipe = false;
  float m_durationToMove = 0.1f;  // the share of the way made in a frame, and a tenth of the time between steps
  float m_durationToScale = 0.25f;
  int m_firstIndex = 0;

  int m_currentView = 0;
  Ref<Object> m_emphasised;
  bool m_input = false, m_enable = true;
  float m_scrollPos = 0, m_timer = 0;
  int m_targetPosition = 0;  // children from the end
  std::vector<base::Subscription> m_touches;
};

class MatchmakingCarouselController : public Component {
  DECLARE_FIELDS();

 public:
  void Setup();  // for an online match only
  void Reset();
  void FadeContainer(float endValue, float duration, std::function<void()> onComplete = {});

 private:
  void OnFrame() override { m_assetsLoader.Update(); }
  void OnDisable() override { Reset(); }
  void OnInitialize();
  void AddItem(const std::string& teamId);

  Ref<MatchmakingCarouselItem> m_prefabMatchmakingCarouselItem;
  Ref<CanvasGroup> m_container;
  Vec2 m_scaleItem{256, 256};
  float m_fadeDuration = 2;
  std::vector<std::string> m_listHelmetId;

  AddressableAssetList<Sprite> m_assetsLoader{[this] { OnInitialize(); }};
};

}  // namespace Kalvon::ZarnVorda
