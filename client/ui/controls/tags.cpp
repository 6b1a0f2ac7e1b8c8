/*
 * Shows a card's tags as rows and opens an overlay that explains a tapped one. TagsContainer
 * rebuilds its rows from the definitions it is given, and each row keeps a pointer to its
 * definition, which must therefore outlive it. A ZarnTagItem passes that definition to a new
 * overlay, which animates itself in and removes itself when pressed.
 */
#include "client/ui/controls/tags.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/tags.h"

namespace Kalvon::ZarnVorda {
namespace {

engine::Asset<Sprite> IconOfTag(const SDK::TagDefinition& tag) {
  // Gives no icon while the app or its tag collection does not exist.
  const UnityCore* app = UnityCore::Instance();
  return app && app->TagCollection() ? app->TagCollection()->GetAsset(tag.id) : nullptr;
}

}  // namespace

DEFINE_FIELDS(TagsItem, Component, m_id, m_description, m_button, m_icon);

void TagsItem::Setup(const SDK::TagDefinition& tag) {
  m_definition = &tag;
  SetText(m_id, tag.id);
  // A description without a translation is shown as it stands.
  SetText(m_description, engine::Localization::Find(tag.description).value_or(tag.description));
  if (m_icon) m_icon->sprite = IconOfTag(tag);
}

void TagsItem::SetAction(std::function<void()> action) { OnTap(m_button, *this, std::move(action)); }

DEFINE_FIELDS(TagsContainer, Component, visualRoot, container, tagItemPrefab);

void TagsContainer::Set(const std::vector<const SDK::TagDefinition*>& tags) {
  engine::DestroyChildren(*container, &tagItemPrefab->GetObject());
  m_tags.clear();
  for (const SDK::TagDefinition* tag : tags) {
    if (!tag->visible) continue;
    m_tags.push_back(engine::Copy(*tagItemPrefab, container));
    m_tags.back()->SetActive(true);
    m_tags.back()->Setup(*tag);
  }
}

DEFINE_FIELDS(ZarnTagItem, TagsItem, m_overlayPrefab, m_overlaySpawnLockingTime);

// Drops the action and removes the button, since this kind of item reacts through OnPointerClick
// instead.
void ZarnTagItem::SetAction(std::function<void()>) {
  if (m_button) engine::Destroy(*m_button);
}

void ZarnTagItem::OnPointerClick(const engine::PointerEvent&) {
  const auto* popup = GetObject().GetAbove<ITagOverlayHost>();
  // A click does nothing without an overlay host above, before Setup, or during the lock. With a
  // locking time of 1, a click at 10 seconds blocks further overlays until 11.
  if (!popup || !m_definition || engine::Time().realTime < m_lockedUntil) return;
  m_lockedUntil = engine::Time().realTime + m_overlaySpawnLockingTime;
  engine::Copy(*m_overlayPrefab, popup->CardInfoTabContainer()->GetObject()).Setup(*m_definition);
}

DEFINE_FIELDS(ZarnTagItemOverlay, Component, m_contentGroup, m_description, m_tapToGoBack, m_icon, m_fadeInDuration,
              m_fadeOutDuration);

void ZarnTagItemOverlay::Setup(const SDK::TagDefinition& tag) {
  m_description->text = ZarnLoc::GetTranslationOrDefault(kTagsLocSectionKey + tag.description);
  m_icon->sprite = IconOfTag(tag);
  m_tapToGoBack->text = ZarnLoc::GetTranslationOrDefault(kTapToGoBackKey);
  Rect& rect = *GetRect();
  rect.SetAnchorMin(Vec2(0));
  rect.SetAnchorMax(Vec2(1));
  // With the anchors stretched to the parent's corners, the size is relative to it: in a parent of
  // 400 by 300 the overlay measures 358 by 298.
  rect.SetSizeDelta({-42, -2});
  rect.SetAnchoredPosition(Vec2(0));
  SetActive(true);
  GetObject().SetLocalScale(Vec3(0));
  m_contentGroup->alpha = 0;
  engine::ScaleTo(GetObject(), Vec3(1), m_fadeInDuration).SetEase(engine::Ease::OutExpo);
  // The fade starts halfway through the scaling and ends shortly after it: for a duration of 0.6
  // it runs from 0.3 to 0.7.
  engine::FadeTo(*m_contentGroup, 1, m_fadeInDuration * 2 / 3).Delay(m_fadeInDuration / 2);
}

void ZarnTagItemOverlay::OnPointerDown(const engine::PointerEvent&) {
  // Only the first press counts, so closing is not started twice.
  if (std::exchange(m_clicked, true)) return;
  // An opening animation still running would work against the shrinking.
  engine::KillTweens(GetObject());
  engine::ScaleTo(GetObject(), Vec3(0), m_fadeOutDuration).SetEase(engine::Ease::OutExpo);
  // Destruction waits for the fade-out time, so that the shrinking can be seen.
  engine::Destroy(GetObject(), m_fadeOutDuration);
}

DEFINE_FIELDS(ZarnTagsContainer, TagsContainer);

DEFINE_FIELDS(ZarnLayoutTagsContainer, Component, elements, container);

}  // namespace Kalvon::ZarnVorda
