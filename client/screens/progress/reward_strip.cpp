/*
 * Fills a strip with the contents of a reward bundle, using pooled slots. A bundle that stands for
 * a chest takes one slot with the chest itself, and another is spread out into currencies, cards
 * and inner chests.
 */
#include "client/screens/progress/reward_strip.h"

#include "client/screens/store/bundle_contents.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnAddressableCurrency, ZarnCurrencyText, m_iconRoot);

void ZarnAddressableCurrency::SetChestAddressable(const std::string& chestId) {
  // The plain icon gives way to the chest, and Clean undoes both steps.
  _icon->SetEnabled(false);
  m_chest.Show(chestId, {m_iconRoot});
}

void ZarnAddressableCurrency::Clean() {
  m_chest.Clear();
  _icon->SetEnabled(true);
}

DEFINE_FIELDS(ZarnDailyChallengesReward, Component, m_rewardsContainer, m_rewardPrefab);

// The player's stadium index is appended to the id, so "daily" at index 3 is looked up as
// "daily3". The result is empty when that is no chest.
std::optional<std::string> ZarnDailyChallengesReward::ChestOf(const std::string& bundleId) {
  return BundleUtils::Instance().TryConvertBundleIdToChestId(
      fmt::format("{}{}", bundleId, SDK::SignedInUser().CurrentStadiumIndex()));
}

void ZarnDailyChallengesReward::Show(const std::string& bundleId) {
  if (!m_rewardPool) m_rewardPool.emplace(m_rewardPrefab);
  // Slots of the previous bundle go back first, or they would stay beside the new ones. A bundle
  // with neither chest nor contents leaves the strip empty.
  m_rewardPool->RecycleAll();
  if (const std::optional<std::string> chest = ChestOf(bundleId)) {
    ZarnAddressableCurrency& slot = CreateResourceSlot();
    slot.SetChestAddressable(*chest);
    slot.SetLabelValue(1);
  } else if (const BundleContentPtr contents = BundleUtils::Instance().GetBundleContent(bundleId)) {
    FillCurrency(*contents);
    FillCards(*contents);
    FillBundles(*contents);
  }
}

ZarnAddressableCurrency& ZarnDailyChallengesReward::CreateResourceSlot() {
  auto& slot = m_rewardPool->Instantiate<ZarnAddressableCurrency>(m_rewardsContainer);
  // A recycled slot may still hold a chest and a disabled icon from its last use.
  slot.Clean();
  return slot;
}

void ZarnDailyChallengesReward::FillCurrency(const ZarnBundleContent& contents) {
  for (const auto& [id, drop] : contents.currency) {
    // The drop's minimum is the amount shown, and it is also what the name is chosen by. Cards and
    // inner bundles use it too.
    CreateResourceSlot().SetValue(ZarnLoc::GetAmountName(id, drop.min), id, drop.min);
  }
}

void ZarnDailyChallengesReward::FillCards(const ZarnBundleContent& contents) {
  for (const auto& [rarity, drop] : contents.cardRarity) {
    CreateResourceSlot().SetValue(ZarnLoc::GetCardRarityLoc(rarity, drop.min), "Card" + rarity, drop.min);
  }
}

void ZarnDailyChallengesReward::FillBundles(const ZarnBundleContent& contents) {
  for (const auto& [id, drop] : contents.internalBundlesDrop) {
    const std::optional<std::string> chest = ChestOf(id);
    // An inner bundle that is no chest at this stadium is left out without a slot.
    if (!chest) continue;
    ZarnAddressableCurrency& slot = CreateResourceSlot();
    // Inner chests use the plain icon, which CreateResourceSlot has just enabled again.
    slot.SetIcon("chest_" + *chest);
    slot.SetLabelValue(drop.min);
  }
}

}  // namespace Kalvon::ZarnVorda
