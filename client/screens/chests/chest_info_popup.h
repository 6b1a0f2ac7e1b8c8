/*
 * Declares a popup for a single chest and the game's variant of it. The base class owns the views,
 * the buttons and the refresh in each frame; the variant changes the icon, content and time text
 * through virtual hooks and extends Show and Close.
 */
#pragma once
// What a chest may give and how long it takes, with the button that starts it or the price that opens it now.

#include "client/app/core/singleton.h"
#include "client/screens/chests/chest_picture.h"
#include "sdk/gamedata/bundles.h"

namespace Kalvon::SDK {
class StatChest;
}

namespace Kalvon::ZarnVorda {

class ChestUIItem;
class CurrencyText;
class FadeBackgroundUI;
class ItemGroup;
class ZarnChestPopupContent;

class ChestInfoPopup : public MonoSingleton<ChestInfoPopup> {
  DECLARE_FIELDS();

 public:
  // The flag selects both the view and the way the price is worked out, and it is not stored here.
  virtual void Show(ChestUIItem& item, bool anotherChestUnlockInProgress);
  virtual void Show(const SDK::StatChest& statChest);  // without the parts about unlocking
  virtual void Close();
  bool IsActive() const { return m_root->ActiveSelf(); }

 protected:
  void OnSingletonAwake() override;
  virtual void SetChestIcon(const std::string& typeChest);
  virtual void SetContent(const std::string& typeChest, const SDK::BundleContents& lines);  // never empty
  virtual std::string TimeText(const std::string& time) const { return time; }

  Ref<Button> m_closeBtn;

 private:
  void OnFrame() override;
  // Calls SetChestIcon, and SetContent only if there are lines.
  void ShowChest(const std::string& typeChest, int indexStadium, const std::optional<SDK::BundleContents>& lines);
  void SetView(const Ref<Object>& shown);
  // Call it after SetView, and only while m_chestItem is set.
  void SetSpeedUpUnlockProcess(bool anotherChestUnlockInProgress);
  void UnlockBtnListener();
  void SpeedUpBtnListener();

  Ref<Object> m_root, m_items;
  Ref<ItemGroup> m_itemGroupPrefab;
  Ref<Image> m_chestIcon;
  Ref<Text> m_stadiumLabel, m_remainingTimeLabel, m_unlockTimeLabel;
  Ref<Button> m_speedUpBtn, m_unlockBtn;
  Ref<CurrencyText> m_speedUp;
  Ref<Object> m_unlockContainer, m_unlockingContainer, m_anotherUnlockingContainer, m_speedUpContainer,
      m_highlightContainer;

  Ref<ChestUIItem> m_chestItem;  // only while the popup shows it
  // Tells a stat chest, which never has an item, from a slot's chest whose item has gone: both
  // leave m_chestItem empty, but only the second closes the popup.
  bool m_showsSlotChest = false;
};

// The game's. It tells the tutorial when it opens and closes.
class ZarnChestInfoPopup : public ChestInfoPopup {
  DECLARE_FIELDS();

 public:
  // Null if there is no popup or if it is not the game's variant.
  static ZarnChestInfoPopup* Instance() { return dynamic_cast<ZarnChestInfoPopup*>(ChestInfoPopup::Instance()); }

  void Show(ChestUIItem& item, bool anotherChestUnlockInProgress) override;
  void Show(const SDK::StatChest& statChest) override;
  void Close() override;

 private:
  void OnSingletonAwake() override;
  void SetChestIcon(const std::string& typeChest) override;
  void SetContent(const std::string& typeChest, const SDK::BundleContents& lines) override;
  std::string TimeText(const std::string& time) const override;

  Ref<FadeBackgroundUI> m_fade;
  Ref<Text> m_title;
  Ref<ZarnChestPopupContent> m_popupContent;
  Ref<Object> m_chestIconRoot;
  bool m_showSpecificCardDrops = false, m_hideCloseButtonOnTutorial = false;
  // Cleared by Close; its destructor also cuts off a load still under way.
  ChestPicture m_picture;
};

}  // namespace Kalvon::ZarnVorda
