#pragma once
// A grid of pictures, of which the player taps one. What that means is the opener's business.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class SpriteAddressableCollection;

using OnPictureTapped = std::function<void(const std::string& id, engine::Asset<Sprite> sprite)>;

class AvatarUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::string id, engine::Asset<Sprite> sprite, OnPictureTapped actionOnTapped);
  virtual void OnTapped();  // reports it and hides the picker

 protected:
  Ref<Button> m_button;
  Ref<Image> m_avatar;
  engine::Asset<Sprite> m_sprite;
  std::string m_id;
  OnPictureTapped m_actionOnTapped;
};

class AvatarPopupUI : public MonoSingleton<AvatarPopupUI> {
  DECLARE_FIELDS();

 public:
  // Shows the pictures that are loaded, in the collection's order.
  virtual void Initialize(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped);
  void Hide() { m_visualRoot->SetActive(false); }

  const Ref<Button>& CloseButton() const { return m_closeBtn; }  // may be absent
  Object& Content() const { return *m_content; }

 protected:
  void OnSingletonAwake() override;
  virtual AvatarUIItem& InstantiateItem(Object& parent) { return engine::Copy(*m_prefabs, parent); }

  Ref<Object> m_visualRoot, m_content;
  Ref<Button> m_closeBtn;
  Ref<AvatarUIItem> m_prefabs;
};

}  // namespace Kalvon::ZarnVorda
