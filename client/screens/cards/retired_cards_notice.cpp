/*
 * Shows the notice card by card. Show copies the cards, deck changes and rewards out of the
 * notification, lists the cards in the collection container and opens on the first; each touch
 * then moves the index and rebuilds the single-card and deck areas. After the last card a touch
 * opens the rewards screen, if there are rewards, and closes the notice, which reports it to the
 * backend. The popup queue is held while the root is visible.
 */
#include "client/screens/cards/retired_cards_notice.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_rewards_base.h"
#include "client/screens/common/popup_queue.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(DeckModificationsUI, Component, m_cardsContainer, m_itemTitleText, m_itemTemplate);

void DeckModificationsUI::Initialized(int indexDeck, const std::string& cardName) {
  m_itemTitleText->text = fmt::format("{} {}", ZarnLoc::GetTranslationOrDefault("Deck"), indexDeck);
  engine::Copy(*m_itemTemplate, m_cardsContainer).Setup(cardName);
}

DEFINE_FIELDS(SunsetCardsItemsUI, MonoSingleton, m_visualRoot, m_defaultIcon, m_itemPrefabCardBaseUIItem,
              m_itemPrefabDeckModificationsUI, m_collectionContainer, m_deckContainer, m_deprecatedCardContainer);

void SunsetCardsItemsUI::OnSingletonAwake() {
  PopupQueue::HoldWhile(*this, [this] { return IsBeingShown(); });
}

void SunsetCardsItemsUI::Show(const SDK::DeprecatedCardNotification& notification, engine::Asset<Sprite> icon) {
  m_cards = notification.Cards();
  m_deckModifications = notification.DeckModifications();
  m_rewards = {};
  for (const SDK::Item& reward : notification.Rewards()) {
    // Type strings are trimmed and lowered, so " Gold" and "gold" arrive as the same type.
    m_rewards.AddItem({base::ToLower(base::Trim(reward.type)), reward.id, reward.amount});
  }
  m_icon = icon ? std::move(icon) : m_defaultIcon;
  m_index = 0;
  // Listening starts here and ends in Close, so touches outside the notice do not move the index.
  m_touches = InputController::Instance()->OnInputDown.Add([this](Vec2, int) { OnInputDown(); });

  engine::DestroyChildren(*m_collectionContainer);
  for (const SDK::DeprecatedCard& card : m_cards) AddCard(card, *m_collectionContainer);
  ShowCurrentCard();
  m_visualRoot->SetActive(true);
}

void SunsetCardsItemsUI::ShowCurrentCard() {
  engine::DestroyChildren(*m_deprecatedCardContainer);
  engine::DestroyChildren(*m_deckContainer);
  if (m_cards.empty()) return;
  AddCard(m_cards[m_index], *m_deprecatedCardContainer);
  for (const SDK::DeckModifications& change : m_deckModifications) {
    // One card can have been replaced in several decks, and each matching change gets its own row.
    if (change.originalCard != m_cards[m_index].name) continue;
    engine::Copy(*m_itemPrefabDeckModificationsUI, m_deckContainer).Initialized(change.deckId, change.replacementCard);
  }
}

void SunsetCardsItemsUI::AddCard(const SDK::DeprecatedCard& card, Object& parent) const {
  if (!CardsUtils::GetCardTemplate(card.name)) return;  // the game data may have dropped it altogether
  engine::Copy(*m_itemPrefabCardBaseUIItem, parent).Setup(card.name, card.level);
}

void SunsetCardsItemsUI::OnInputDown() {
  // With three cards the first two touches show indices 1 and 2 and the third goes on to the
  // rewards. With no cards the first touch already does.
  if (++m_index < m_cards.size()) return ShowCurrentCard();
  if (ChestRewardsUI* chest = ChestRewardsUI::Instance(); chest && !m_rewards.Empty()) chest->Show(m_rewards, m_icon);
  Close();
}

void SunsetCardsItemsUI::Close() {
  m_touches.End();
  m_visualRoot->SetActive(false);
  base::Detach(SDK::SignedInUser().UpdatedProfileDeprecatedCards());
}

}  // namespace Kalvon::ZarnVorda
