/*
 * Shows a button while a clip can be watched, says on it what the clip earns, and hands over the
 * reward after a claim. OnFrame polls the controller and drives both the fade and the offer, while
 * the callbacks set in OnStart do no more than raise m_shouldSetupAd or pass on claim events. The
 * flag is used up on the next frame on which a clip is offered. SetupAd keeps the chest's id,
 * which ShowReward later needs to open the right chest.
 */
#include "client/screens/store/clip_button.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/progress/claim_reward_popup.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(WatchToEarnButton, Component, m_rewardName, m_rewardQty, m_rewardImage, m_rootCanvas, m_wteButton,
              m_controller, m_gameId, m_testMode, m_placementId, m_locButtonTitle);

void WatchToEarnButton::OnStart() {
  SetOffered(false);
  if (!SDK::User::GetInstance()) return;
  m_controller->Initialize(std::make_unique<WatchToEarnAds>(m_gameId, m_testMode));
  // The amounts are saved before the rewards arrive. ShowReward then either lets the chest screen
  // open or drops what was saved here.
  m_controller->OnClaimBegins.Add(*this, [] {
    if (ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance()) opening->SaveCurrenciesAndCardsBeforeShow();
  });
  m_controller->OnClaimEnds.Add(*this, [this](const SDK::ItemCollection& rewards) { ShowReward(rewards); });
  OnTap(m_wteButton, *this, [this] { m_controller->ShowAd(m_placementId); });
  engine::Localization::Changed().Add(*this, [this] { m_shouldSetupAd = true; });
}

void WatchToEarnButton::OnFrame() {
  const bool offered = m_controller->IsAdReady(m_placementId) && !TutorialUtils::OnFtue();
  // The order of the test matters: the flag is cleared only when a clip is offered, so a request
  // made earlier waits. The texts are filled before the fade starts.
  if (offered && std::exchange(m_shouldSetupAd, false)) SetupAd();
  if (offered != m_isOffered) SetOffered(offered);
}

void WatchToEarnButton::SetOffered(bool offered) {
  m_isOffered = m_rootCanvas->blocksTouches = offered;
  // A fade still running would go on writing alpha over the value set next. Hiding is therefore
  // instant, and showing starts from 0.
  engine::KillTweens(*m_rootCanvas);
  m_rootCanvas->alpha = 0;
  if (offered) engine::FadeTo(*m_rootCanvas, 1, 1);
}

void WatchToEarnButton::SetupAd() {
  const SDK::WatchToEarnGameData& clips = SDK::LoadedGameData().watchToEarnData;
  const auto* rule =
      clips.CalculateBestReward(m_placementId, SDK::SignedInUser().Segments().value_or(SDK::User::SegmentNames()));
  // Cleared before the early return, so a placement with no matching rule does not keep the last
  // chest.
  m_chestPicture.Clear();
  if (!rule) return;
  const SDK::ItemCollection rewards = clips.FindRewards(m_placementId, rule->rewardId);
  for (const SDK::Item& reward : rewards.Items()) ShowOffer(reward);
}

void WatchToEarnButton::ShowOffer(const SDK::Item& reward) {
  m_rewardQty->text = fmt::format("x{}", reward.amount);
  const bool isChest = reward.type == "bundle" || reward.type == "chest", isCard = reward.type == "card";
  if (!isChest && !isCard && reward.type != "currency") return;

  const std::string name = isChest ? ZarnLoc::GetChestDisplayName(reward.id)
                                   : ZarnLoc::GetAmountName(isCard ? "cards" : reward.id, reward.amount);
  SetText(m_rewardName, ZarnLoc::Format(m_locButtonTitle, {name}));
  // The chest picture gets the image's object to stand in, so the image's own sprite is turned off
  // for it.
  m_rewardImage->SetEnabled(!isChest);
  if (isChest) {
    m_chestAssetId = reward.id;
    m_chestPicture.Show(reward.id, {m_rewardImage->GetObject()});
  } else {
    m_chestPicture.Clear();
    // All cards share one picture, while a currency has its own: the id "gems" gives "store_gems".
    m_rewardImage->sprite = CardsUtils::GetSprite(isCard ? "currencyCard" : "store_" + reward.id);
  }
}

void WatchToEarnButton::ShowReward(const SDK::ItemCollection& rewards) {
  m_shouldSetupAd = true;
  ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance();
  // Two or more items go to the chest screen. With one, or without that screen, the saved amounts
  // are dropped and the popup takes a single item; an empty collection shows nothing.
  if (opening && rewards.Count() > 1) return opening->ShowReward(rewards, m_chestAssetId);
  if (opening) opening->ResetSavedCurrenciesAndCards();
  ClaimRewardPopup* popup = ClaimRewardPopup::Instance();
  if (!popup || rewards.Count() != 1) return;
  popup->Show(rewards.Items().front());
  popup->SpawnCurrencyVFX(rewards.Items().front());
}

}  // namespace Kalvon::ZarnVorda
