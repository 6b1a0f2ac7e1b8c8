/*
 * Fills a grid with one tappable item per loaded sprite and hands the tapped id and sprite to the
 * opener's callback. Each opening rebuilds the grid, and a tap runs the callback first and hides
 * the picker after it.
 */
#include "client/screens/account/avatar_picker.h"

#include "client/app/content/id_collections.h"
#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(AvatarUIItem, Component, m_button, m_avatar);

void AvatarUIItem::Initialize(std::string id, engine::Asset<Sprite> sprite, OnPictureTapped actionOnTapped) {
  m_id = std::move(id);
  m_avatar->sprite = m_sprite = std::move(sprite);
  m_actionOnTapped = std::move(actionOnTapped);
  OnTap(m_button, *this, [this] { OnTapped(); });
}

void AvatarUIItem::OnTapped() {
  if (m_actionOnTapped) m_actionOnTapped(m_id, m_sprite);
  // There may be no picker, as when the item sits in another popup's grid.
  if (AvatarPopupUI* picker = AvatarPopupUI::Instance()) picker->Hide();
  if (m_sprite) Logger::Log("{}", m_sprite->name);
}

DEFINE_FIELDS(AvatarPopupUI, MonoSingleton, m_visualRoot, m_closeBtn, m_prefabs, m_content);

void AvatarPopupUI::OnSingletonAwake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void AvatarPopupUI::Initialize(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped) {
  DestroyChildren(*m_content);
  if (sprites && sprites->LoadedAssetsCount() > 0) {
    for (const auto& entry : sprites->Entries()) {
      engine::Asset<Sprite> sprite = sprites->GetAsset(entry.m_id);
      // A sprite that is not loaded gets no item; with none at all the picker still opens, empty.
      if (sprite) InstantiateItem(*m_content).Initialize(entry.m_id, sprite, actionOnTapped);
    }
  }
  m_visualRoot->SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
