/*
 * Turns a tap on a picture into a delayed callback and then closes the picker. The tap starts a
 * timer shared by the items; when it fires, the action given at opening gets the id and the
 * sprite. Open shows the popup in the container first and fills it afterwards.
 */
#include "client/screens/social/picture_picker.h"

#include "client/app/core/app_core.h"
#include "client/screens/account/favorite_team_picker.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kPickDelay = 0.25f;

engine::Tween s_pendingPick;  // the lock of all items; it ends with the app core at the latest

void ClosePicturePicker() {
  ZarnPopupContainerUI* container = ZarnPopupContainerUI::Instance();
  if (!container) return;
  // With something to go back to, the container just steps back; the popups are hidden here when
  // it closes as a whole.
  if (container->GetCanGoBack()) return container->Back();
  container->InternalHide();
  if (AvatarPopupUI* avatars = AvatarPopupUI::Instance()) avatars->Hide();
  auto* teams = ZarnFavoriteTeamPopupUI::Instance();
  if (teams && teams->IsBeingShown()) teams->Hide();
}

}  // namespace

DEFINE_FIELDS(ZarnAvatarUIItem, AvatarUIItem);

void ZarnAvatarUIItem::OnTapped() {
  // A second tap within the 0.25 seconds is dropped, even on another picture.
  if (s_pendingPick.Running()) return;
  auto pick = [item = Ref(this), id = m_id, sprite = m_sprite, action = m_actionOnTapped] {
    if (!item) return;  // the menu has gone, and the opener with it
    if (action) action(id, sprite);
    // The action may have destroyed the item or hidden it, so both are checked again before
    // anything is closed.
    if (item && item->GetObject().ActiveInScene()) ClosePicturePicker();
  };
  s_pendingPick = engine::After(*UnityCore::Instance(), kPickDelay, pick).RealTime();
}

DEFINE_FIELDS(ZarnAvatarPopupUI, AvatarPopupUI, m_titleKey);

void ZarnAvatarPopupUI::Open(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped) {
  const Ref<ZarnAvatarPopupUI> picker = Instance();
  Ref(PopupContainerBaseUI::Instance())->Show(*picker);
  picker->UpdateContent(sprites, std::move(actionOnTapped));
}

void ZarnAvatarPopupUI::UpdateContent(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped) {
  if (!IsBeingShown()) Initialize(sprites, std::move(actionOnTapped));
}

std::string ZarnAvatarPopupUI::GetTitle() { return ZarnLoc::GetTranslationOrDefault(m_titleKey); }

}  // namespace Kalvon::ZarnVorda
