/*
 * Shows and claims the rewards that messages carry. The admin, completionist and division messages
 * each turn their reward into bundle content for the preview and choose m_chestReward, which the
 * rewards screen gets along with the claimed items. They share one claim, which saves what the
 * player has, sends the request and then either opens that screen or drops the saved amounts.
 * Closing the screen or the error popup refreshes the inbox, which builds the messages anew.
 * ZarnInboxCSMessageUI only adds a preview of its items.
 */
#include "client/screens/news/inbox_rewards.h"

#include "client/app/screens/loading_ball.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/inbox.h"
#include "client/screens/news/plain_inbox_rewards.h"
#include "client/screens/progress/division_rows.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/chest_contents_panel.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/ordinals.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/inbox/inbox.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/inbox/message_rewards.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kClaimFadeSeconds = 0.25f;

void PreviewContent(ZarnChestPopupContent& preview, const BundleContentPtr& content) {
  // Null and empty content both hide the preview, but only null is kept from being processed.
  preview.SetActive(content && !content->IsEmpty());
  if (content) preview.ProcessBundleContent(*content, "", false);
}

// Puts plain items into a bundle without an id, so that they can go through the same preview as a
// real one.
BundleContentPtr ContentOfCurrencies(const SDK::ItemCollection& items) {
  SDK::BundleContents lines;
  for (const SDK::Item& item : items.Items()) {
    SDK::BundleContentDefinition& line = lines.emplace_back();
    line.itemType = item.type;
    line.itemId = item.id;
    line.quantity = item.amount;
  }
  return BundleUtils::Instance().GetBundleContent("", lines);
}

// What opens for a bundle: the chest that it is, or that it holds.
std::string ChestOfBundle(const std::string& bundleId, const BundleContentPtr& content) {
  const BundleUtils& bundles = BundleUtils::Instance();
  std::optional<std::string> chest = bundles.TryConvertBundleIdToChestId(bundleId);
  // Only the first inner bundle is tried. If it has no chest either, the bundle's own id comes
  // back, so the result need not be a chest.
  if (!chest && content && !content->internalBundles.empty()) {
    chest = bundles.TryConvertBundleIdToChestId(content->internalBundles.begin()->first);
  }
  return chest.value_or(bundleId);
}

}  // namespace

DEFINE_FIELDS(ZarnInboxCSMessageUI, ZarnInboxMessageUI, m_popupContent);

Task<> ZarnInboxCSMessageUI::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  SDK::BundleContents lines;
  for (const base::Value& row : SupportRewardItems(*message)) lines.emplace_back(row);
  PreviewContent(*m_popupContent, BundleUtils::Instance().GetBundleContent("", lines));
}

DEFINE_FIELDS(ZarnInboxRewardMessageUI, ZarnInboxMessageUI, m_popupContent, m_loading, m_chestReward);

// Null means that the message has no reward, and the preview and button are then hidden. A reward
// of another kind makes the cast throw, and InboxUI::Refresh logs that and hides the message.
template <class Reward>
const Reward* ZarnInboxRewardMessageUI::RewardOf(const SDK::InboxMessage& message) {
  if (message.rewardContent) return &dynamic_cast<const Reward&>(*message.rewardContent);
  HideReward();
  return nullptr;
}

void ZarnInboxRewardMessageUI::ShowPreview(const BundleContentPtr& content) {
  // Needs the m_currentMessage that InboxMessageUI::SetMessage sets. That call may already have
  // run ShowClaimed, and without this check the preview hidden there would come back.
  if (!m_currentMessage->rewardContent->IsClaimed(m_currentMessage->id)) PreviewContent(*m_popupContent, content);
}

void ZarnInboxRewardMessageUI::ShowClaimed() {
  ZarnInboxMessageUI::ShowClaimed();
  m_popupContent->SetActive(false);
  m_claimRewardButton->GetLabel()->SetTerm("Inbox/alreadyClaimed");
}

void ZarnInboxRewardMessageUI::HideReward() {
  m_popupContent->SetActive(false);
  m_claimRewardButton->GetObject().Parent()->SetActive(false);
}

Task<SDK::ItemCollectionResult> ZarnInboxRewardMessageUI::ClaimReward() {
  m_loading->FadeIn(kClaimFadeSeconds, true);
  OnBeforeClaimReward();
  // Stays empty and UNKNOWN if the claim throws, so the steps below still run: the spinner fades
  // out and the saved amounts are reset.
  SDK::ItemCollectionResult result{SDK::ItemCollection(), SDK::ResponseCode::UNKNOWN};
  try {
    result = co_await InboxMessageUI::ClaimReward();
  } catch (const std::exception& error) {
    Logger::LogError("[{}] {}", Kind(), error.what());
  }
  m_loading->FadeOut(kClaimFadeSeconds);
  // Hiding the inbox leaves mail with a reward unread, so a claimed message is cleared here.
  if (result.Succeeded()) base::Detach(SDK::SignedInUser().Inbox().ClearUnread(m_currentMessage->id));

  const auto refreshInbox = [self = Ref(this)] {
    // Closed during the claim, the inbox would come back without its frame, and so without a way out.
    InboxUI* inbox = InboxUI::Instance();
    // This runs when a screen or popup closes, and by then a refresh may have destroyed the view,
    // so the Ref is checked first.
    if (inbox && self && self->GetObject().ActiveInScene()) inbox->Show();
  };
  // A reward claimed before opens nothing and shows no error; only the saved amounts are reset. A
  // success that brings no items ends the same way.
  const bool wasClaimed = result.code == SDK::ResponseCode::CONFLICT;
  ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance();
  if (opening && !wasClaimed && !result.collection.Empty()) {
    opening->OnClose = refreshInbox;
    opening->ShowReward(result.collection, m_chestReward);
    // Leaves before OnClaimRewardFailed, because the opening still counts up from the saved
    // amounts.
    co_return result;
  }
  OnClaimRewardFailed();
  ResponsePopup* response = ResponsePopup::Instance();
  if (response && !result.Succeeded() && !wasClaimed && GetObject().ActiveInScene()) {
    response->Show(DefaultErrorText(), true, refreshInbox);  // which brings back the button
  }
  co_return result;
}

DEFINE_FIELDS(ZarnInboxMessageUIAdmin, ZarnInboxRewardMessageUI);

Task<> ZarnInboxMessageUIAdmin::SetMessage(Message message) {
  co_await InboxMessageUI::SetMessage(message);
  const SDK::AdminInboxMessageReward* reward = message->AdminRewardContent();
  if (!reward) co_return HideReward();
  const std::string bundle = reward->RewardId();
  // Without a bundle id the reward's own items are previewed.
  const BundleContentPtr content =
      bundle.empty() ? ContentOfCurrencies(reward->contents) : BundleUtils::Instance().GetChestOrBundleContent(bundle);
  ShowPreview(content);
  m_chestReward = ChestOfBundle(bundle, content);
}

Task<SDK::ItemCollectionResult> ZarnInboxMessageUIAdmin::ClaimReward() {
  // Without the rewards screen nothing is sent. The button stays usable, since only
  // InboxMessageUI::ClaimReward locks it.
  if (!ZarnChestRewardsUI::Instance()) co_return SDK::ItemCollectionResult();
  co_return co_await ZarnInboxRewardMessageUI::ClaimReward();
}

DEFINE_FIELDS(ZarnInboxMessageCompletionist, ZarnInboxRewardMessageUI);

Task<> ZarnInboxMessageCompletionist::SetMessage(Message message) {
  const auto* reward = RewardOf<SDK::CompletionistInboxMessageReward>(*message);
  co_await InboxMessageUI::SetMessage(message);
  // The texts are already filled here, so a message without a reward can still be read.
  if (!reward) co_return;
  const auto* challenge = SDK::LoadedGameData().dailyChallenges.Find(InboxMessageCompletionist::kChallengeDefinitionId);
  // If the challenge is not found, m_chestReward keeps the value it had.
  if (challenge) m_chestReward = challenge->asset;
  ShowPreview(BundleUtils::Instance().GetChestOrBundleContent(reward->rewardId));
}

DEFINE_FIELDS(ZarnInboxMessageDivision, ZarnInboxRewardMessageUI);

Task<> ZarnInboxMessageDivision::SetMessage(Message message) {
  const auto* reward = RewardOf<SDK::DivisionInboxMessageReward>(*message);
  if (!reward) co_return;
  // Must be set before the base fills the texts, because GetTranslation below reads it.
  m_rank = reward->rank;  // the texts name it
  co_await InboxMessageUI::SetMessage(message);
  // The chest to open follows from division and rank, while the preview follows from the reward's
  // id.
  m_chestReward = ZarnDivisionUtils::GetDivisionReward(reward->divisionId, reward->rank).asset;
  ShowPreview(BundleUtils::Instance().GetChestOrBundleContent(reward->rewardId));
}

std::string ZarnInboxMessageDivision::GetTranslation(const std::string& key) const {
  // The rank takes {0} in every term of this message, before ShownText puts in the text's own
  // arguments.
  return engine::Format(ZarnInboxMessageUI::GetTranslation(key), {NumberUtils::NumberToOrdinalPosition(m_rank)});
}

}  // namespace Kalvon::ZarnVorda
