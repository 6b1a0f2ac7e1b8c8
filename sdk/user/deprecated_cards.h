#pragma once
// What the backend tells a player whose withdrawn cards it has taken away.

#include "sdk/gamedata/items.h"
#include "sdk/liveops/notifications/notification.h"
#include "sdk/user/deck.h"

namespace Kalvon::SDK {

struct DeprecatedCard {
  std::string name;
  std::int32_t level = 0;
  std::int32_t copies = 0;

  explicit DeprecatedCard(const Value& row);
};

// Its id is the names of its cards, one after the other.
class DeprecatedCardNotification final : public BackendNotification {
 public:
  static constexpr std::string_view TypeName = "DEPRECATED_CARDS";

  explicit DeprecatedCardNotification(const Value& entry);  // an incomplete payload is an exception

  const std::vector<DeprecatedCard>& Cards() const { return m_cards; }
  const std::vector<Item>& Rewards() const { return m_rewards; }  // given for them
  const std::vector<SDK::DeckModifications>& DeckModifications() const { return m_deckModifications; }

 private:
  std::vector<DeprecatedCard> m_cards;
  std::vector<Item> m_rewards;
  std::vector<SDK::DeckModifications> m_deckModifications;
};

}  // namespace Kalvon::SDK
