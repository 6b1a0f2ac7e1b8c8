#pragma once
// A short explanation that fades in, stays a while and goes. The next touch anywhere sends it away sooner.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnTooltip : public Component {
  DECLARE_FIELDS();

 public:
  void Show();
  void Hide();
  bool IsVisible() const { return m_canvasGroup && m_canvasGroup->alpha > 0; }

  void SetLocKey(std::string key) { m_locKey = std::move(key); }  // "Tooltips/KEY_title" and "_description"
  void SetTitle(std::string_view text) { m_title->text = text; }
  void SetDescription(std::string_view text) { m_description->text = text; }

  Event<ZarnTooltip&> OnShow;

 private:
  void OnWake() override;
  void OnFrame() override;
  void OnDisable() override;
  engine::Tween& FadeTo(float alpha);

  Ref<Button> m_button;  // shows it
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Text> m_title, m_description;
  bool m_overrideTitle = true, m_overrideDescription = true;  // from the key, at every Show
  float m_fadeTime = 0.75f, m_visibleTime = 3.5f;
  engine::Ease m_ease = engine::Ease::OutExpo;
  std::string m_locKey;

  engine::Tween m_activeTween;
  bool m_isTapping = false;  // the touch that opened it is still there
};

// When one of its tooltips shows, the others hide.
class ZarnTooltipsToggle : public Component {
  DECLARE_FIELDS();

 public:
  void AddTooltip(Ref<ZarnTooltip> tooltip);
  void RemoveTooltip(Ref<ZarnTooltip> tooltip);  // it hides no other any more, but is still hidden by them
  void Clean();

 private:
  void OnWake() override;
  void Listen(ZarnTooltip& tooltip);

  std::vector<Ref<ZarnTooltip>> m_tooltipList;
  std::map<const ZarnTooltip*, base::Subscription> m_listening;
};

}  // namespace Kalvon::ZarnVorda
