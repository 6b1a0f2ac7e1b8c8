#pragma once
// What the reward of a band of ranks holds, beside its slot in the division's list.
// popups/store/DivisionChest is its layout.

#include "client/screens/store/chest_contents_panel.h"
#include "client/ui/effects/animation_utils.h"

namespace Kalvon::SDK {
struct DivisionReward;
}

namespace Kalvon::ZarnVorda {

class ZarnChestPopupDivision : public Component {
  DECLARE_FIELDS();

 public:
  // A fast move of the list hides it, and so does a tap anywhere. While it is shown it hangs in the parent, where the
  // list does not cut it off.
  void SetList(Ref<ScrollView> list, Ref<Object> tooltipParent);
  void FillReward(const SDK::DivisionReward& reward, Object& anchor, bool centerLeft);  // it ends with the anchor
  void Show();
  void Hide();

 private:
  void OnWake() override;
  void OnLateFrame() override;
  void SetTitle();
  void HideAtTap();
  void FadeTo(float alpha);

  Ref<ZarnChestPopupInfoContent> m_popupContent;
  Ref<Text> m_chestTitle;
  Ref<Object> m_chanceOfLabel;
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Rect> tooltipRect;
  float m_fadeTime = 0.5f;
  engine::Ease m_fadeEase = engine::Ease::OutExpo;
  float m_minScrollValue = 0.25f;

  Ref<Object> m_anchor, m_tooltipParent;
  std::optional<int> m_lowestRank;
  bool m_isVisible = false;
  std::optional<Vec2> m_pressedAt;
  engine::Tween m_fadeTween;
  base::Subscription m_scrolling;
};

}  // namespace Kalvon::ZarnVorda
