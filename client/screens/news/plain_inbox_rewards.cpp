/*
 * Shows inbox rewards as plain texts and pictures: the currencies from customer support, an
 * admin's gift, and the chests of a challenge and of a division. SetMessage first waits for the
 * base class to fill the message, then adds the reward. The classes below InboxRewardMessageUI log
 * a reward of another kind and leave its display unfilled, and they share one way to claim and one
 * to show a chest.
 */
#include "client/screens/news/plain_inbox_rewards.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/popups/response_popup.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/inbox/message_rewards.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

std::vector<base::Value> SupportRewardItems(const SDK::InboxMessage& message) {
  std::vector<base::Value> items;
  // The rewards are flattened into one list: two of them with two currencies and one give three
  // rows. An entry without a "currency" list is logged.
  for (const base::Value& entry : message.payload["rewards"].Items()) {
    base::Value list;
    TryGetList(entry, "currency", list, base::EOnNotFound::LogError);
    std::ranges::copy(list.Items(), std::back_inserter(items));
  }
  return items;
}

DEFINE_FIELDS(InboxCSMessageUI, InboxMessageUI, m_currencies);

Task<> InboxCSMessageUI::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  std::vector<SDK::Item> items;
  for (const base::Value& row : SupportRewardItems(*message)) items.push_back(SDK::Item::FromQuantityForm(row));

  // Labels and currencies are paired by position. The label moves on even when the gift holds none
  // of its currency, so the third label belongs to the third currency of the game data; currencies
  // beyond the last label are not shown.
  auto label = m_currencies.begin();
  for (const SDK::CurrencyDefinitionData& currency : SDK::LoadedGameData().currency) {
    if (label == m_currencies.end()) break;
    for (const SDK::Item& item : items) {
      if (item.type != "currency" || item.id != currency.currencyCode) continue;
      (*label)->text = fmt::format("{} : {}", item.id, item.amount);
    }
    ++label;
  }
}

DEFINE_FIELDS(InboxRewardMessageUI, InboxMessageUI, m_rewardImage, m_alreadyClaimedKey);

Task<SDK::ItemCollectionResult> InboxRewardMessageUI::ClaimReward() {
  const SDK::ItemCollectionResult result = co_await InboxMessageUI::ClaimReward();
  // A conflict means that the reward was claimed before. The player is told so, and the result
  // still goes to the caller unchanged.
  if (result.code == SDK::ResponseCode::CONFLICT) {
    TellPlayer(UnityCore::GetTranslationOrDefault(m_alreadyClaimedKey));
  }
  co_return result;
}

void InboxRewardMessageUI::ShowChest(const std::string& asset) {
  m_rewardImage->sprite = CardsUtils::GetChestSprite(asset);
}

DEFINE_FIELDS(InboxMessageUIAdmin, InboxRewardMessageUI, m_rewardName, m_rewardContainer, m_rewardPrefab);

Task<> InboxMessageUIAdmin::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  const SDK::AdminInboxMessageReward* reward = message->AdminRewardContent();
  if (!reward) {
    Logger::LogWarning("Attempted displaying wrong reward type as admin reward");
    co_return;
  }
  // Done before the display is chosen, so the button is hidden for both the list of items and the
  // single picture.
  if (reward->autoClaim && m_claimRewardButton) m_claimRewardButton->SetActive(false);
  if (m_rewardContainer && m_rewardPrefab) {
    for (const SDK::Item& item : reward->contents.Items()) AddRewardItem(item);
    co_return;
  }
  Logger::LogWarning("Using deprecated reward display. some contents may not be shown");
  // This display shows the name and picture of one bundle only. If the game data does not know the
  // bundle, both stay as they are.
  if (const SDK::BundleDefinition* bundle = SDK::LoadedGameData().bundleContentData.GetById(reward->RewardId())) {
    m_rewardName->text = bundle->displayName;
    ShowChest(bundle->asset);
  }
}

void InboxMessageUIAdmin::AddRewardItem(SDK::Item item) {
  // A chest's id names a bundle, while the item's view is given that bundle's asset as its id. The
  // item is a copy, so the message keeps the original id. An unknown bundle throws, which ends
  // SetMessage with the earlier items already shown.
  if (item.type == "chest") {
    Logger::Log("Changed item id with bundle content");
    const SDK::BundleDefinition* bundle = SDK::LoadedGameData().bundleContentData.GetById(item.id);
    if (!bundle) throw std::runtime_error("The game data has no bundle " + item.id);
    item.id = bundle->asset;
  }
  engine::Copy(*m_rewardPrefab, m_rewardContainer).Initialize(item);
}

DEFINE_FIELDS(InboxMessageCompletionist, InboxRewardMessageUI, m_rewardName);

Task<> InboxMessageCompletionist::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  // The cast gives null for a missing reward as well as for one of another kind, so one check
  // covers both.
  const auto* reward = dynamic_cast<const SDK::CompletionistInboxMessageReward*>(message->rewardContent.get());
  if (!reward) {
    Logger::LogWarning("Attempted showing message with wrong reward contents as completionist reward");
  } else if (const auto* challenge = SDK::LoadedGameData().dailyChallenges.Find(kChallengeDefinitionId)) {
    // The reward gives only the text; the picture comes from the one challenge with the fixed id.
    m_rewardName->text = reward->rewardId;
    ShowChest(challenge->asset);
  } else {
    Logger::LogError("No definition found challenge with id: {}", kChallengeDefinitionId);
  }
}

DEFINE_FIELDS(InboxMessageDivision, InboxRewardMessageUI);

Task<> InboxMessageDivision::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  const auto* reward = dynamic_cast<const SDK::DivisionInboxMessageReward*>(message->rewardContent.get());
  if (!reward) {
    Logger::LogError("Attempted displaying division reward message without valid rewards");
    co_return;
  }
  const std::vector<SDK::DivisionReward>& bands = SDK::LoadedGameData().divisions.allRewards;
  // The reward names no picture itself, so the first band that gives the same reward supplies it.
  const auto band = std::ranges::find(bands, reward->rewardId, &SDK::DivisionReward::reward);
  ShowChest(band == bands.end() ? "" : band->asset);
}

}  // namespace Kalvon::ZarnVorda
