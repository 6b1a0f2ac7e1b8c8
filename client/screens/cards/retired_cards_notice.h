#pragma once
// Tells the player which of his cards have left the game: each tap shows the next one, with what stands in his decks
// instead, and the last one leads to what he is given for them.

#include "client/app/core/singleton.h"
#include "client/screens/cards/card_list_item.h"
#include "sdk/gamedata/items.h"
#include "sdk/user/deck.h"
#include "sdk/user/deprecated_cards.h"

namespace Kalvon::ZarnVorda {

// A deck, and the card that was put into it.
class DeckModificationsUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initialized(int indexDeck, const std::string& cardName);

 private:
  Ref<Object> m_cardsContainer;
  Ref<Text> m_itemTitleText;
  Ref<CardBaseUIItem> m_itemTemplate;
};

class SunsetCardsItemsUI : public MonoSingleton<SunsetCardsItemsUI> {
  DECLARE_FIELDS();

 public:
  // The notification's handler has cleared it.
  void Show(const SDK::DeprecatedCardNotification& notification, engine::Asset<Sprite> icon = nullptr);
  void Close();  // and tells the backend that he has seen it
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }

 private:
  void OnSingletonAwake() override;
  void OnInputDown();
  void ShowCurrentCard();
  void AddCard(const SDK::DeprecatedCard& card, Object& parent) const;

  Ref<Object> m_visualRoot, m_collectionContainer, m_deckContainer, m_deprecatedCardContainer;
  engine::Asset<Sprite> m_defaultIcon;
  Ref<CardBaseUIItem> m_itemPrefabCardBaseUIItem;
  Ref<DeckModificationsUI> m_itemPrefabDeckModificationsUI;

  std::vector<SDK::DeprecatedCard> m_cards;
  std::vector<SDK::DeckModifications> m_deckModifications;
  SDK::ItemCollection m_rewards;
  engine::Asset<Sprite> m_icon;
  std::size_t m_index = 0;
  base::Subscription m_touches;
};

}  // namespace Kalvon::ZarnVorda
