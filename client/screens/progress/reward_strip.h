#pragma once
// What the bundle of a challenge gives, in a row: its currencies, cards and chests.

#include "client/screens/chests/chest_picture.h"
#include "client/screens/common/currency_text.h"
#include "client/ui/common/object_pool.h"

namespace Kalvon::ZarnVorda {

struct ZarnBundleContent;

// An amount that can show a chest in place of its icon.
class ZarnAddressableCurrency : public ZarnCurrencyText {
  DECLARE_FIELDS();

 public:
  void SetChestAddressable(const std::string& chestId);
  void Clean();  // the icon is back

 private:
  Ref<Object> m_iconRoot;
  ChestPicture m_chest;
};

class ZarnDailyChallengesReward : public Component {
  DECLARE_FIELDS();

 public:
  void Show(const std::string& bundleId);

  // The chest that the bundle is in the player's stadium, if it is one.
  static std::optional<std::string> ChestOf(const std::string& bundleId);

 private:
  ZarnAddressableCurrency& CreateResourceSlot();
  void FillCurrency(const ZarnBundleContent& contents);
  void FillCards(const ZarnBundleContent& contents);
  void FillBundles(const ZarnBundleContent& contents);

  Ref<Object> m_rewardsContainer, m_rewardPrefab;
  std::optional<ZarnObjectPool> m_rewardPool;
};

}  // namespace Kalvon::ZarnVorda
