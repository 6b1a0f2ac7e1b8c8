/*
 * Turns a dotted text or a game item into a reward, and derives from its type the name and the
 * asset paths to show. The constructors all end in the one that takes an id, a quantity and a
 * type, and a type name that is not recognized becomes NotFound.
 */
#include "client/screens/events/event_reward.h"

#include "client/screens/events/events_utils.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/enum_names.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::ZarnVorda {
namespace {

EventRewardType RewardTypeNamed(std::string_view name) {
  return base::EnumOf<EventRewardType>(name, true).value_or(EventRewardType::NotFound);
}

}  // namespace

EventReward::Parts EventReward::Split(std::string_view asset) {
  Parts parts;
  for (std::string& part : parts) {
    // The last part takes the whole rest, dots included. "Card.gold.5" gives "Card", "gold" and
    // "5", and parts beyond these stay empty.
    const std::size_t dot = &part == &parts.back() ? asset.npos : asset.find('.');
    part = asset.substr(0, dot);
    // Without this, npos + 1 would wrap to 0, nothing would be removed, and the same text would
    // fill the next part too.
    if (dot == asset.npos) break;
    asset.remove_prefix(dot + 1);
  }
  return parts;
}

EventReward::EventReward(const Parts& parts) : EventReward(parts[1], parts[2], RewardTypeNamed(parts[0])) {}

EventReward::EventReward(std::string assetID, std::string quantity, EventRewardType rewardType)
    : m_assetID(std::move(assetID)), m_quantity(std::move(quantity)), m_rewardType(rewardType) {}

EventReward::EventReward(const SDK::Item& item, bool regularMatchReward)
    : EventReward(item.id, std::to_string(item.amount), RewardTypeNamed(item.type)) {
  m_regularMatchReward = regularMatchReward;
}

std::string EventReward::Name() const {
  if (m_rewardType == EventRewardType::Chest) return ZarnLoc::GetChestDisplayName(m_assetID);
  // Compared as text, so an empty quantity gives the plural.
  if (m_rewardType == EventRewardType::Card) return ZarnLoc::GetEventReward(m_quantity == "1" ? "Card" : "Cards");
  return ZarnLoc::GetEventReward(m_assetID);
}

std::string EventReward::AssetPath() const {
  // For a regular match reward the id itself serves as the path.
  if (m_regularMatchReward) return m_assetID;
  return ZarnEventsUtils::kEventRewardAssetPrefix + (m_rewardType == EventRewardType::Card ? "Card" : m_assetID);
}

std::string EventReward::AssetIcon() const {
  if (m_regularMatchReward || m_rewardType == EventRewardType::Chest) return AssetPath();
  return ZarnEventsUtils::kEventRewardIconAssetPrefix + (m_rewardType == EventRewardType::Card ? "Card" : m_assetID);
}

}  // namespace Kalvon::ZarnVorda
