/*
 * Fades the tutorial's overlay in for a source object and out again, with a picture chosen by id.
 * m_lastSource tells whom it is shown for, and m_lastOnComplete holds the callback of the fade-out
 * under way. Activate and Deactivate both settle an earlier callback before they start their own
 * fade, so it is not lost.
 */
#include "client/tutorial/fade_overlay.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

const bool TutorialFadeUI::s_known = engine::AddType<TutorialFadeUI>("TutorialFadeUI");

void TutorialFadeUI::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  fields("m_canvasGroup, m_image, m_canvas, m_root, m_duration, setAlphaToZeroOnStart, m_colors", m_canvasGroup,
         m_image, m_canvas, m_root, m_duration, setAlphaToZeroOnStart, m_colors);
}

void TutorialFadeUI::OnStart() {
  // An Activate that came before the start has set a source, and its fade must not be reset.
  if (setAlphaToZeroOnStart && !m_lastSource) m_canvasGroup->alpha = 0;
}

void TutorialFadeUI::Activate(Object& source, const std::string& sortingLayer, int sortingOrder,
                              bool changeNavigation) {
  SetCookie(kCookieDefaultFullFilled, true);
  // The same source again renews only the picture; lock, layer and fade stay as they are.
  if (m_lastSource.Get() == &source) return;
  m_lastSource = source;
  if (changeNavigation) m_lock.SetHeld(true);
  m_root->SetActive(true);
  m_canvas->sortingLayer = sortingLayer;
  m_canvas->sortingOrder = sortingOrder;
  m_canvasGroup->blocksTouches = true;
  // A fade-out under way is stopped before its end, so its waiting callback runs here instead.
  RunLastOnComplete();
  engine::KillTweens(*m_canvasGroup);
  engine::FadeTo(*m_canvasGroup, 1, m_duration);
}

void TutorialFadeUI::Deactivate(std::function<void()> onComplete, bool changeNavigation) {
  if (changeNavigation) m_lock.SetHeld(false);
  engine::FinishTweens(*m_canvasGroup);  // an earlier fade's end would take this callback with it
  m_lastOnComplete = std::move(onComplete);
  engine::FadeTo(*m_canvasGroup, 0, m_duration).OnEnd([this] {
    m_root->SetActive(false);
    m_canvasGroup->blocksTouches = false;
    RunLastOnComplete();
  });
  // Cleared at once and not at the fade's end, so the same source can activate the overlay again
  // meanwhile.
  m_lastSource = nullptr;
  SetCookie(kCookieDefaultFullFilled, true);
}

// The member is emptied before the call, so a callback that starts another fade-out can store its
// own.
void TutorialFadeUI::RunLastOnComplete() { RunIfSet(std::exchange(m_lastOnComplete, nullptr)); }

void TutorialFadeUI::SetCookie(std::string_view spriteId, bool overrideColor) {
  const SpriteAddressableCollection* sprites =
      UnityCore::Instance() ? UnityCore::Instance()->SpriteCollection() : nullptr;
  engine::Asset<Sprite> picture = sprites ? sprites->GetAsset(spriteId) : nullptr;
  if (!picture) return;
  m_image->sprite = m_image->overrideSprite = picture;
  if (overrideColor) m_image->colour = m_colors->GetColorById(spriteId);
}

}  // namespace Kalvon::ZarnVorda
