/*
 * Draws one reward in one of three looks: a currency with its picture and amount, a chest, or a
 * card. The SetReward calls end in GetAssetInfo, which keeps the reward and branches on its type.
 * Currency and chest share ShowParts, which switches their pieces on or off together, while the
 * card is switched separately by ShowCard and HideCard. Calling SetCurrency or SetChest directly
 * changes neither the card nor what Reward() returns.
 */
#include "client/screens/events/event_reward_view.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/store/store_items.h"
#include "client/ui/controls/small_pieces.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/gamedata/events.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnEventsUIEventReward, Component, m_background, m_icon, m_label, m_chest, m_quantity, m_quantityCard,
              m_rarityLabel, m_card, m_color, m_colorQntGem, m_colorQntCoin, m_assetPrefix, m_backgroundPrefix,
              m_currencyQuantityPrefix, m_cardQuantityPrefix);

void ZarnEventsUIEventReward::SetReward(const SDK::EventStepDefinition& step) {
  SetReward(EventReward::Split(step.assetName));
}

void ZarnEventsUIEventReward::GetAssetInfo(const EventReward& reward) {
  m_reward = reward;
  switch (reward.RewardType()) {
    case EventRewardType::Chest:
      HideCard();
      return SetChest(reward.AssetID());
    case EventRewardType::Card:
      ShowCard();
      HideNonCardRewards();
      return SetCard();
    case EventRewardType::Currency:
      HideCard();
      return SetCurrency(reward.AssetID(), reward.Quantity());
    // Multiple, NotSpecified and NotFound have no look here, so what was drawn before stays,
    // though Reward() already returns the new one.
    default:
      Logger::LogError("[ZarnEvent] Reward not found");
  }
}

// Reads m_reward, so GetAssetInfo must have stored it first.
void ZarnEventsUIEventReward::SetCard() {
  m_quantityCard->text = m_cardQuantityPrefix + m_reward.Quantity();
  const SDK::CardTemplate* card =
      SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(m_reward.AssetID());
  // A card that the player does not own has no template in the collection, so the general
  // definitions supply it.
  if (!card) card = SDK::RunningCore().CardDef()->GetCardTemplate(m_reward.AssetID());
  if (card && m_rarityLabel) {
    m_rarityLabel->text = ZarnLoc::GetRarity(card->Data().rarityId);
    m_rarityLabel->colour = m_color->GetColorById(card->Data().rarityId);
  }
  m_card->ChangeCard(card);
}

// With the default prefixes, "Coins" and "200" give the sprites "eventReward_bg_Coins" and
// "eventReward_Coins" and the text "+200".
void ZarnEventsUIEventReward::SetCurrency(const std::string& currency, const std::string& quantity) {
  // A match's reward names its currency by the code.
  const std::string name = currency == StoreUtilities::kCoinID  ? "Coins"
                           : currency == StoreUtilities::kGemID ? "Gems"
                                                                : currency;
  const SpriteAddressableCollection& sprites = *UnityCore::Instance()->SpriteCollection();
  m_background->sprite = sprites.GetAsset(m_assetPrefix + m_backgroundPrefix + name);
  m_icon->sprite = sprites.GetAsset(m_assetPrefix + name);
  m_quantity->colour = name.find("Gem") != name.npos ? m_colorQntGem : m_colorQntCoin;
  m_quantity->text = m_currencyQuantityPrefix + quantity;
  ShowParts(true, false);
}

void ZarnEventsUIEventReward::SetChest(const std::string& chestName) {
  m_chestAssets.Show(chestName, {m_chest});
  m_quantity->text.clear();
  ShowParts(false, true);
}

void ZarnEventsUIEventReward::ShowCard() { m_card->SetActive(true); }

void ZarnEventsUIEventReward::HideCard() { m_card->SetActive(false); }

void ZarnEventsUIEventReward::HideNonCardRewards() { ShowParts(false, false); }

void ZarnEventsUIEventReward::ShowParts(bool ofCurrency, bool ofChest) {
  m_background->SetEnabled(ofCurrency);
  m_icon->SetActive(ofCurrency);
  m_label->SetActive(ofCurrency);
  m_quantity->SetActive(ofCurrency);
  m_chest->SetActive(ofChest);
}

// While the sequence exists, calls just pause or resume it, so repeated calls do not stack scale
// tweens on one object.
void ZarnEventsUIEventReward::PlayPulseEffect(bool play) {
  if (!play) return pulseAnimation.Pause();
  if (pulseAnimation.Exists()) return pulseAnimation.Play();
  engine::Sequence pulse(*this);
  pulse.Append(engine::ScaleTo(GetObject(), Vec3(1.1f), 0.1f));
  pulse.Append(engine::ScaleTo(GetObject(), Vec3(0.98f), 0.1f));
  pulseAnimation = pulse.Delay(1.5f).Loops(-1, engine::Loop::PingPong);
}

}  // namespace Kalvon::ZarnVorda
