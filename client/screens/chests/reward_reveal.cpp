// How one reward comes out of the chest: it rises while its details slide in, and the next tap waits for both.

#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/chests/chest_stage.h"
#include "client/screens/chests/reward_stage_pieces.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/sound/sound_manager.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

using ChestSound = WWiseManager::SoundsChestSequence;
// Later rewards repeat the last sound: the third plays PlayChestSting_03, the fifteenth
// PlayChestSting_12.
constexpr int kMaxStinger = 12;
constexpr float kRewardCountSeconds = 1.5f;

}  // namespace

// Takes the next reward off the list, which must not be empty, and starts its two halves side by
// side. The item is copied before the erase, and both routines take it by value because they
// outlive this call.
void ZarnChestRewardsUI::UpdateReward() {
  m_subtractInitialRewardsCount = WereCardsUpdatedAfterShow();
  const SDK::Item reward = m_remainingItems.front();
  m_remainingItems.erase(m_remainingItems.begin());
  // Set before either routine runs, as each counts it down once at its end.
  m_halvesRevealing = 2;
  Run(RevealDetails(reward));
  Run(RevealInHolder(reward, ++m_soundCounter));
  m_visualRoot3D->PunchChestVfx(m_pace.m_chestPunchDuration);
}

Routine ZarnChestRewardsUI::RevealInHolder(SDK::Item reward, int number) {
  co_await m_cardHolder->Leave(m_pace.m_cardMovementDuration / m_durationInFractions);
  co_await m_cardHolder->ShowFromChestCenter(reward, m_visualRoot3D->ChestCenter(), m_pace.m_cardMovementDuration);
  if (IsCardReward(reward)) WWiseManager::Play(ChestSound::PlayChestPlayerReward);
  WWiseManager::Play(fmt::format("PlayChestSting_{:02}", std::min(number, kMaxStinger)));
  // This waits for the short delay before the celebration, not for the celebration itself, so a
  // tap may cut it short.
  if (IsNewCardReward(reward, m_oldCards)) co_await m_cardHolder->NewCardEffect().PlayIsNewCardAnimation();
  OnHalfRevealed();
}

Routine ZarnChestRewardsUI::RevealDetails(SDK::Item reward) {
  const float seconds = m_pace.m_rewardDetailsDuration;
  // The labels are shared by all rewards, so the former details fade out before the texts change.
  co_await m_details->Leave(seconds / m_durationInFractions);
  // A count still running for the former reward would go on writing into the labels filled below.
  m_counter.Kill();
  const ZarnCardTemplate* card =
      IsCardReward(reward) ? ZarnCardTemplate::Of(CardsUtils::GetOwnedOrLowest(reward.id)) : nullptr;
  if (card) {
    FillCardDetails(*card, reward);
  } else {
    FillCurrencyDetails(reward);
  }
  co_await m_details->Arrive(card != nullptr, m_pace.m_cardMovementDuration, seconds / 2);
  // The bar starts counting after the panel has arrived, and nothing waits for it. A currency
  // starts its count while being filled in, before the arrival.
  if (card) AnimateCardBar(*card, reward);
  OnHalfRevealed();
}

void ZarnChestRewardsUI::OnHalfRevealed() {
  if (--m_halvesRevealing == 0) AllowNextStep(m_screenInfoFadeDelayAfterEachStep);
}

// ---- A card

void ZarnChestRewardsUI::FillCardDetails(const ZarnCardTemplate& card, const SDK::Item& reward) {
  const std::string& rarity = card.Data().rarity->name;
  m_cardNameLabel->text = card.FullName();
  m_rarityLabel->text = ZarnLoc::GetRarity(rarity);
  m_levelLabel->text = GetLevelText(card.Level(), false);
  m_rarityLabel->colour = m_levelLabel->colour = m_rarityColours->GetColorById(rarity);
  m_details->ShowArchetype(card);
  SetBar(card, reward);
}

void ZarnChestRewardsUI::SetBar(const SDK::CardTemplate& card, const SDK::Item& reward) {
  if (PrepareBar(card, reward)) m_cardsBar->SetValue(GetCardsInitialValue(CardsUtils::GetCopies(card), reward.amount));
}

// Where the copies already include the reward, it is taken off again: 12 copies with a reward of 5
// start at 7. A new card's first copy is the card itself, so a reward of 1 may leave 0 copies, and
// the result is held at 0 instead of -1.
int ZarnChestRewardsUI::GetCardsInitialValue(int repetitions, int rewardAmount) const {
  return std::max(0, repetitions - (m_subtractInitialRewardsCount ? rewardAmount : 0));
}

// Without a further upgrade there is nothing to count towards, and the badge stays hidden.
void ZarnChestRewardsUI::AnimateCardBar(const SDK::CardTemplate& card, const SDK::Item& reward) {
  const SDK::UpgradeRequirement* cost = card.NextUpgradeCost();
  if (!cost) return;
  // Asked again, since the player's cards may have been updated while the details were moving in.
  m_subtractInitialRewardsCount = WereCardsUpdatedAfterShow();
  const int copies = CardsUtils::GetCopies(card);
  const int stillToCome = reward.amount - (CardsUtils::IsOwned(card) ? 0 : 1);  // the first is the card itself
  // Both cases show the same gain. With 7 copies and a reward of 5 still to come it runs from 7 to
  // 12; once the update is in, copies are 12 and it again runs from 7 to 12. A card not yet owned
  // gains 4 from a reward of 5.
  DisplayCardValue(GetCardsInitialValue(copies, reward.amount),
                   copies + (m_subtractInitialRewardsCount ? 0 : stillToCome));
  SetShown(m_upgradeAvailable, copies >= cost->cardCount);
  m_details->RaiseUpgradeBadge();
}

void ZarnChestRewardsUI::DisplayCardValue(int initial, int target) {
  m_cardsBar->SetValue(initial);
  // Truncated, so the bar moves in whole copies.
  m_counter = engine::NumberTo(*this, initial, target, kRewardCountSeconds,
                               [this](float copies) { m_cardsBar->SetValue(std::trunc(copies)); });
  m_counter.Delay(m_cardsCounterDelay);
}

// ---- A currency, and what is neither

void ZarnChestRewardsUI::FillCurrencyDetails(const SDK::Item& reward) {
  const bool isCurrency = IsCurrencyReward(reward);
  const std::string name =
      reward.type == "chest" ? ZarnLoc::GetChestDisplayName(reward.id) : ZarnLoc::GetTranslationOrDefault(reward.id);
  m_currencyLabel->text = name;
  m_details->ShowBalanceOf(isCurrency ? name : "");
  if (!isCurrency) return m_currencyAmountLabel->SetMoney(fmt::format("x{}", reward.amount));

  WWiseManager::Play(reward.id == StoreUtilities::kGemID ? ChestSound::PlayChestGemsReward
                                                         : ChestSound::PlayChestCoinReward);
  const int balance = SDK::SignedInUser().Currency().GetCurrencyValue(reward.id);
  // A balance of 500 that already holds a reward of 100 counts from 400 to 500, otherwise from 500
  // to 600. The floor of 0 covers a balance smaller than the reward.
  const int before = IsCurrencyUpdate(balance, reward.id) ? std::max(0, balance - reward.amount) : balance;
  m_currencyAmountLabel->SetCurrencyIcon(reward.id);
  DisplayCurrencyValue(before, before + reward.amount);
}

// It counts the gain, which a float holds exactly where it would not hold a large balance.
void ZarnChestRewardsUI::DisplayCurrencyValue(int initial, int target) {
  m_currencyAmountLabel->SetAmount(initial);
  // A float is exact for whole numbers up to 16777216, so a balance of 20000001 could not be
  // counted directly. The gain is added to it as an integer.
  m_counter = engine::NumberTo(*this, 0, target - initial, kRewardCountSeconds, [this, initial](float gained) {
    m_currencyAmountLabel->SetAmount(initial + static_cast<int>(gained));
  });
}

}  // namespace Kalvon::ZarnVorda
