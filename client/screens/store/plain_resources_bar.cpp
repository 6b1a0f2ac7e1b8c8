/*
 * Writes the player's gold, gems, experience and skill rating as plain numbers, and writes all
 * four again whenever the user's items change.
 */
#include "client/screens/store/plain_resources_bar.h"

#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ResourcesUI, BaseResourcesUI, m_purchaseGoldButton, m_purchaseGemsButton, m_goldCountText,
              m_gemsCountText, m_experienceCountText, m_skillRatingCountText);

void ResourcesUI::OnInitialize() {
  // Wiring up fills in no numbers by itself; they appear with the first UpdateValues, which this
  // event or an outside caller can start.
  SDK::SignedInUser().UserItemsChangedEvent.Add(*this, [this] { UpdateValues(); });
  // Both buttons open the same store, with no jump to gold or gems.
  for (const Ref<Button>& button : {m_purchaseGoldButton, m_purchaseGemsButton}) {
    OnTap(button, *this, [] { Ref(StoreUI::Instance())->Show(); });
  }
}

void ResourcesUI::UpdateValues() {
  m_goldCountText->text = std::to_string(GetGold());
  m_gemsCountText->text = std::to_string(GetGems());
  m_experienceCountText->text = std::to_string(SDK::SignedInUser().Experience());
  m_skillRatingCountText->text = std::to_string(SDK::SignedInUser().SkillRating());
}

}  // namespace Kalvon::ZarnVorda
