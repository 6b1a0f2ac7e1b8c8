#pragma once
// The game's picker of an avatar or a clan's badge, a content of the popup container.

#include "client/screens/account/avatar_picker.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::ZarnVorda {

// Reports its picture a moment after the tap, and then closes the picker. Meanwhile no item of any picker takes a tap.
class ZarnAvatarUIItem : public AvatarUIItem {
  DECLARE_FIELDS();

 public:
  void OnTapped() override;
};

class ZarnAvatarPopupUI : public AvatarPopupUI, public IPopupContent {
  DECLARE_FIELDS();

 public:
  static ZarnAvatarPopupUI* Instance() { return dynamic_cast<ZarnAvatarPopupUI*>(AvatarPopupUI::Instance()); }
  static void Open(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped);  // in the container

  void UpdateContent(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped);  // unless it is shown
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  void HidePopUp() { SetActive(false); }

  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override {}
  void OnHideContent() override { Hide(); }
  std::string GetTitle() override;
  bool IsPopupContent() override { return true; }

 private:
  std::string m_titleKey = "PlayerProfile/icons";
};

}  // namespace Kalvon::ZarnVorda
