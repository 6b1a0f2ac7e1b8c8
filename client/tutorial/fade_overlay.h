#pragma once
// The dark layer just below whatever the tutorial highlights. It takes every touch that misses that.

#include "client/app/core/singleton.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::ZarnVorda {

class ZarnUIColor;

class TutorialFadeUI : public MonoSingleton<TutorialFadeUI> {
 public:
  static constexpr char kCookieDefaultFullFilled[] = "TextureCookie_FullFilled";

  void Describe(engine::Fields& fields) override;

  // With changeNavigation the menu's pages are held meanwhile.
  void Activate(Object& source, const std::string& sortingLayer, int sortingOrder, bool changeNavigation);
  // The callback runs once: when the layer has faded out, or earlier when it is needed again.
  void Deactivate(std::function<void()> onComplete, bool changeNavigation);
  bool IsUpForOtherThan(const Object& source) const { return m_lastSource && m_lastSource.Get() != &source; }
  void SetCookie(std::string_view spriteId, bool overrideColor);  // its picture, which may have a hole

 private:
  void OnStart() override;
  void RunLastOnComplete();

  Ref<CanvasGroup> m_canvasGroup;
  Ref<Image> m_image;
  Ref<engine::Canvas> m_canvas;
  Ref<Object> m_root;
  float m_duration = 0.25f;
  bool setAlphaToZeroOnStart = true;
  engine::Asset<ZarnUIColor> m_colors;

  NavigationLock m_lock;
  std::function<void()> m_lastOnComplete;
  Ref<Object> m_lastSource;  // while it is active
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
