/*
 * Steps through a set of rewards, one for each tap. Show opens the screen and presents the first,
 * OnInputDown moves m_rewardIndex along m_rewards, and running past the end closes the screen.
 * UpdateReward fills the card or the currency panel and passes start and end values to virtual
 * methods, so that a derived screen can animate what this one sets at once.
 */
#include "client/screens/chests/chest_rewards_base.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/screens/common/currency_text.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/rewards_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ChestRewardsUI, MonoSingleton, m_visualRoot, m_remainingLabel, m_icon, m_cardContainer,
              m_currencyContainer, m_cardsBar, m_cardNameLabel, m_rarityLabel, m_levelLabel, m_nextLevelLabel,
              m_upgradeAvailable, m_currencyLabel, m_currencyAmountLabel);

void ChestRewardsUI::OnSingletonAwake() { m_rewardsItemList = GetObject().GetBelow<RewardItemListUI>(true); }

void ChestRewardsUI::Show(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon) {
  // UpdateReward reads m_rewards[0] without a check, so an empty set must not get that far.
  if (rewards.Empty()) return;
  Open(rewards, std::move(chestIcon));
  m_rewardIndex = 0;
  UpdateRemainingLabel();
  UpdateReward();
}

void ChestRewardsUI::Open(const SDK::ItemCollection& rewards, engine::Asset<Sprite> chestIcon) {
  // The subscription lives until Close ends it; otherwise taps would go on moving the index behind
  // a hidden screen.
  m_touches = InputController::Instance()->OnInputDown.Add([this](Vec2, int) { OnInputDown(); });
  m_visualRoot->SetActive(true);
  m_rewards = rewards.ItemsWithoutDuplicates();
  if (m_icon) m_icon->sprite = std::move(chestIcon);
}

void ChestRewardsUI::Close() {
  m_touches.End();
  m_visualRoot->SetActive(false);
  if (SDK::User* user = SDK::User::GetInstance()) base::Detach(user->RefreshProfileAsync());
}

void ChestRewardsUI::OnInputDown() {
  // With 3 rewards the first two taps give index 1 and 2; the third gives 3 and closes before
  // anything reads past the end.
  if (++m_rewardIndex >= m_rewards.size()) return Close();
  UpdateRemainingLabel();
  UpdateReward();
}

void ChestRewardsUI::UpdateRemainingLabel() {
  // Counts the reward on view: of 3 rewards the first shows 3 and the last shows 1.
  SetText(m_remainingLabel, std::to_string(m_rewards.size() - m_rewardIndex));
}

void ChestRewardsUI::UpdateReward() {
  const SDK::Item& reward = m_rewards[m_rewardIndex];
  // A card reward for which the lookup gives null shows neither panel.
  const SDK::CardTemplate* card = IsCardReward(reward) ? CardsUtils::GetOwnedOrLowest(reward.id) : nullptr;
  Logger::Log("{} {} {}", reward.type, reward.id, reward.amount);
  if (m_rewardsItemList) m_rewardsItemList->Show(reward, [this](UIBaseRewardItem& item) { OnShowReward(item); });
  SetShown(m_cardContainer, card != nullptr);
  SetShown(m_currencyContainer, IsCurrencyReward(reward));
  if (card) {
    SetText(m_cardNameLabel, UnityCore::GetCardLabelLocalized(*card));
    SetText(m_rarityLabel, card->Data().rarity->name);
    SetText(m_levelLabel, GetLevelText(card->Level(), false));
    SetBar(*card, reward);
  } else if (IsCurrencyReward(reward)) {
    // The balance is taken to hold the reward already: 150 after a reward of 50 runs from 100 to
    // 150.
    const int balance = SDK::SignedInUser().Currency().GetCurrencyValue(reward.id);
    Logger::Log("Currency{} {}", reward.id, balance);
    SetText(m_currencyLabel, ZarnLoc::GetTranslationOrDefault(reward.id));
    m_currencyAmountLabel->SetValue(reward.id, balance);
    DisplayCurrencyValue(balance - reward.amount, balance);
  }
}

void ChestRewardsUI::SetBar(const SDK::CardTemplate& card, const SDK::Item& reward) {
  // Clamped, so 3 copies and a reward of 5 start at 0 and not at -2. At the highest level there is
  // no value to show.
  if (const auto copies = PrepareBar(card, reward)) DisplayCardValue(std::max(0, *copies - reward.amount), *copies);
}

std::optional<int> ChestRewardsUI::PrepareBar(const SDK::CardTemplate& card, const SDK::Item& reward) {
  const SDK::UpgradeRequirement* cost = card.NextUpgradeCost();
  // For a card not yet owned, the reward itself is the whole count.
  const int copies = CardsUtils::IsOwned(card) ? CardsUtils::GetCopies(card) : reward.amount;
  SetText(m_nextLevelLabel, cost ? GetLevelText(card.Level() + 1, true) : "");
  SetShown(m_upgradeAvailable, cost && copies >= cost->cardCount);
  if (!cost) {
    m_cardsBar->SetAsMaxLevel();
    return std::nullopt;
  }
  m_cardsBar->SetAsNormalLevel();
  m_cardsBar->SetMaxValue(cost->cardCount);
  return copies;
}

void ChestRewardsUI::DisplayCardValue(int, int target) { m_cardsBar->SetValue(target); }

void ChestRewardsUI::DisplayCurrencyValue(int, int target) { m_currencyAmountLabel->SetAmount(target); }

std::string ChestRewardsUI::GetLevelText(int level, bool nextLevel) const {
  return fmt::format("{}: {}", ZarnLoc::GetTranslationOrDefault(nextLevel ? "nextLevel" : "LevelTitle"), level);
}

}  // namespace Kalvon::ZarnVorda
