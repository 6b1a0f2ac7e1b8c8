/*
 * Fades an explanation in and out through one tween at a time. Show fades it in and, at the end of
 * that, queues the fade out; Hide or a new touch replaces whatever is under way. OnShow is raised
 * before the texts are set, and the toggle uses it to hide the other tooltips in its list.
 */
#include "client/ui/controls/tooltip.h"

#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnTooltip, Component, m_button, m_canvasGroup, m_title, m_description, m_overrideTitle,
              m_overrideDescription, m_fadeTime, m_visibleTime, m_ease, m_locKey, &ZarnTooltip::Show,
              &ZarnTooltip::Hide);

void ZarnTooltip::OnWake() {
  m_canvasGroup->alpha = 0;
  OnTap(m_button, *this, [this] { Show(); });
}

void ZarnTooltip::Show() {
  // The touch that pressed the button may still be down. OnFrame waits until it is lifted before
  // another touch counts, or the tooltip would go as soon as it came.
  m_isTapping = engine::TouchCount() > 0;
  OnShow.Raise(*this);
  if (m_overrideTitle && m_title) m_title->text = ZarnLoc::GetTooltipTitle(m_locKey);
  if (m_overrideDescription && m_description) m_description->text = ZarnLoc::GetTooltipDescription(m_locKey);
  FadeTo(1).OnEnd([self = Ref(this)] {
    if (self) self->FadeTo(0).Delay(self->m_visibleTime);
  });
}

void ZarnTooltip::Hide() {
  if (IsVisible()) FadeTo(0);
}

engine::Tween& ZarnTooltip::FadeTo(float alpha) {
  m_activeTween.Kill();
  // The time shrinks with the way left to go: from alpha 0.6 to 0 with a fade time of 0.75 it
  // takes 0.45 seconds. The old tween is killed first, so that two never pull at the same alpha.
  m_activeTween = engine::FadeTo(*m_canvasGroup, alpha, m_fadeTime * std::abs(alpha - m_canvasGroup->alpha));
  return m_activeTween.SetEase(m_ease);
}

void ZarnTooltip::OnFrame() {
  if (m_isTapping) {
    m_isTapping = engine::TouchCount() > 0;
  } else if (engine::TouchCount() > 0) {
    Hide();
  }
}

void ZarnTooltip::OnDisable() {
  // The tween goes before the alpha is cleared, so the tooltip is hidden when its object comes
  // back.
  m_activeTween.Kill();
  if (m_canvasGroup) m_canvasGroup->alpha = 0;
}

DEFINE_FIELDS(ZarnTooltipsToggle, Component, m_tooltipList);

void ZarnTooltipsToggle::OnWake() {
  for (const Ref<ZarnTooltip>& tooltip : m_tooltipList) {
    if (tooltip) Listen(*tooltip);
  }
}

void ZarnTooltipsToggle::Listen(ZarnTooltip& tooltip) {
  // The subscription is kept under the tooltip's address, which lets RemoveTooltip end the
  // listening by erasing the entry.
  m_listening[&tooltip] = tooltip.OnShow.Add([this](ZarnTooltip& shown) {
    for (const Ref<ZarnTooltip>& other : m_tooltipList) {
      if (other && other.Get() != &shown) other->Hide();
    }
  });
}

void ZarnTooltipsToggle::AddTooltip(Ref<ZarnTooltip> tooltip) {
  if (!tooltip) return;
  m_tooltipList.push_back(tooltip);
  Listen(*tooltip);
}

void ZarnTooltipsToggle::RemoveTooltip(Ref<ZarnTooltip> tooltip) {
  if (!tooltip) return;
  tooltip->Hide();
  m_listening.erase(tooltip.Get());
}

void ZarnTooltipsToggle::Clean() {
  // The member list is emptied before the loop, which then walks a list of its own. RemoveTooltip
  // skips the empty entries.
  for (const Ref<ZarnTooltip>& tooltip : std::exchange(m_tooltipList, {})) RemoveTooltip(tooltip);
  m_listening.clear();
}

}  // namespace Kalvon::ZarnVorda
