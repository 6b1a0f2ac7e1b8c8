#pragma once
// The starter pack: the banner that presents it, and the time for which it is offered from then on.

#include "client/app/content/addressable_asset.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/popups/navigation_lock.h"

namespace Kalvon::SDK {
struct BundleContentDefinition;
class CoreStoreItem;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

struct StarterPackData;
class ZarnItemShopContentCardUI;
class ZarnItemShopContentCurrencyUI;

// Kept in the player's custom data.
namespace StarterPackOffer {

inline constexpr char kDurationKey[] = "starterPackDisableTime";  // of a store item, in milliseconds

bool IsOne(const SDK::CoreStoreItem& item);
Task<> Open();  // its time begins now, whatever the server answers
bool CanShow();
std::int64_t GetElapsedTime();  // in milliseconds; 0 before it is opened

}  // namespace StarterPackOffer

// What a banner of the news shows in place of a body. The close button hides it.
class GameHomeBannerPrefab : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Setup(const StarterPackData& data, Ref<Button> closeButton);

 protected:
  void HideWith(const Ref<Button>& closeButton);

 private:
  Ref<Text> m_description;
};

class DefaultGoToStoreTemplate : public GameHomeBannerPrefab {
  DECLARE_FIELDS();

 public:
  void Setup(const StarterPackData&, Ref<Button> closeButton) override { HideWith(closeButton); }
};

class StarterPackTemplate : public GameHomeBannerPrefab {
  DECLARE_FIELDS();

 public:
  void Setup(const StarterPackData& data, Ref<Button> closeButton) override;
  static inline Event<> ActionShowOffer;  // a banner has been closed, and the offer opened

 private:
  void OnEnable() override { m_navigationLock.SetHeld(true); }
  void OnDisable() override { m_navigationLock.SetHeld(false); }
  void ShowLine(const std::string& bundleId, const SDK::BundleContentDefinition& line);

  Ref<ZarnItemShopContentCardUI> m_card;
  Ref<ZarnItemShopContentCurrencyUI> m_coinCurrency, m_gemCurrency;
  Ref<Object> m_cardRarityInfo, m_cardRaritySlotPrefab;
  engine::Asset<ZarnUIColor> m_color;
  NavigationLock m_navigationLock;
};

// Stands in a banner's body for the template that its data names.
class ZarnDummyLoader : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const StarterPackData& data, Ref<Button> closeButton);

 private:
  AddressableAsset<engine::Template> m_loader;
};

}  // namespace Kalvon::ZarnVorda
