#pragma once
// A chest of the store, or the one that an event's step gives: its picture, what it may hold, and one button.

#include "client/app/content/addressable_asset.h"
#include "client/app/core/singleton.h"
#include "client/screens/chests/chest_picture.h"
#include "sdk/gamedata/bundles.h"

namespace Kalvon::SDK {
class CoreStoreItem;
struct EventDefinition;
struct EventStepDefinition;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class EventReward;
class FadeBackgroundUI;
class ZarnBuyButton;
class ZarnChestPopupContent;

class ZarnChestBuyPopup : public MonoSingleton<ZarnChestBuyPopup> {
  DECLARE_FIELDS();

 public:
  void Show(const SDK::CoreStoreItem& coreStoreItem, std::function<void()> buy);
  void SetInfoButton(std::function<void()> onClick);  // after Show; it goes with the popup

  // Of a step that is completed but not claimed the only way out is OK, which runs the action and shows the rewards.
  void Show(const SDK::BundleContents& contentBundle, const EventReward& eventReward,
            const SDK::EventDefinition& eventDefinition, const SDK::EventStepDefinition& eventStep,
            std::function<void()> onSuccess = {});

  void Close();
  void EnableCloseButton(bool enable) { m_closeButton->SetActive(enable); }
  static std::string GetTitle(const SDK::CoreStoreItem& coreStoreItem);

 private:
  void OnSingletonAwake() override;
  void Open(std::string_view title, bool hasPicture);

  Ref<Object> m_root, m_chestIconRoot, m_chestShine, m_claimedMessageHolder;
  Ref<Text> m_title, m_claimedMessage;
  Ref<Image> m_chestIcon;
  Ref<ZarnBuyButton> m_buyButton;
  Ref<FadeBackgroundUI> m_fade;
  Ref<Button> m_closeButton, m_infoButton;
  Ref<ZarnChestPopupContent> m_popupContent;

  AddressableAsset<Sprite> m_chestSprite;
  ChestPicture m_picture;
  base::Subscription m_infoAction;
};

}  // namespace Kalvon::ZarnVorda
