#pragma once
// One reward of an event's step, or of a match. The game data writes it as "TYPE.ID.QUANTITY": "Currency.Coins.200",
// "Chest.silver", "Currency.CoinsAndGems.100.5".

#include <array>
#include <string>
#include <string_view>

namespace Kalvon::SDK {
struct Item;
}

namespace Kalvon::ZarnVorda {

enum class EventRewardType { Currency, Card, Chest, Multiple, NotSpecified, NotFound };

class EventReward {
 public:
  using Parts = std::array<std::string, 4>;
  static Parts Split(std::string_view asset);  // missing parts are empty; the last keeps further dots

  EventReward() = default;
  explicit EventReward(const Parts& parts);
  EventReward(std::string assetID, std::string quantity, EventRewardType rewardType);
  EventReward(const SDK::Item& item, bool regularMatchReward);

  const std::string& AssetID() const { return m_assetID; }
  const std::string& Quantity() const { return m_quantity; }
  EventRewardType RewardType() const { return m_rewardType; }

  std::string Name() const;       // in the player's language
  std::string AssetPath() const;  // ids of the sprite collection
  std::string AssetIcon() const;

  bool operator==(const EventReward&) const = default;

 private:
  std::string m_assetID, m_quantity;
  EventRewardType m_rewardType = EventRewardType::NotFound;
  bool m_regularMatchReward = false;  // its id is that of its picture
};

}  // namespace Kalvon::ZarnVorda
