#pragma once
// One reward of an event or a match, shown as a currency, a card or a chest.

#include "client/screens/chests/chest_picture.h"
#include "client/screens/events/event_reward.h"

namespace Kalvon::SDK {
struct EventStepDefinition;
}

namespace Kalvon::ZarnVorda {

class ZarnSelectableItem;
class ZarnUIColor;

// Its layout is screens/events/Reward.
class ZarnEventsUIEventReward : public Component {
  DECLARE_FIELDS();

 public:
  void SetReward(const SDK::EventStepDefinition& step);
  void SetReward(const EventReward::Parts& parts) { GetAssetInfo(EventReward(parts)); }
  void SetReward(const EventReward& reward) { GetAssetInfo(reward); }
  void GetAssetInfo(const EventReward& reward);  // keeps it and shows it
  const EventReward& Reward() const { return m_reward; }

  void SetCurrency(const std::string& currency, const std::string& quantity);
  void SetChest(const std::string& chestName);
  void ShowCard();
  void HideCard();
  void HideNonCardRewards();
  void PlayPulseEffect(bool play);

 private:
  void SetCard();
  void ShowParts(bool ofCurrency, bool ofChest);

  Ref<Image> m_background, m_icon, m_label;
  Ref<Object> m_chest;
  Ref<Text> m_quantity, m_quantityCard, m_rarityLabel;
  Ref<ZarnSelectableItem> m_card;
  engine::Asset<ZarnUIColor> m_color;  // of the rarities
  Colour m_colorQntGem{}, m_colorQntCoin{};
  std::string m_assetPrefix = "eventReward_", m_backgroundPrefix = "bg_";
  std::string m_currencyQuantityPrefix = "+", m_cardQuantityPrefix = "x";

  EventReward m_reward;
  engine::Tween pulseAnimation;
  ChestPicture m_chestAssets;
};

}  // namespace Kalvon::ZarnVorda
