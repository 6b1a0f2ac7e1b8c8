/*
 * Runs a hand of cards dealt by index from the signed-in user's current deck. A touched card
 * reports to the selector above it, which remembers where the card lay, moves it with the drag
 * and, at the end, asks OnDropCard whether it was played. If so, the same card object goes back to
 * its place with the next deck index; if not, it returns slightly raised and stays selected.
 */
#include "client/match/hud/draggable_hand.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

const std::vector<std::string>& CurrentDeckNames() { return SDK::SignedInUser().CurrentDeck().CardNames(); }

}  // namespace

DEFINE_FIELDS(DraggableCard, Component, m_content);

DraggableCardSelectorUI& DraggableCard::Hand() const {
  return *Ref<DraggableCardSelectorUI>(GetObject().GetAbove<DraggableCardSelectorUI>());
}

const SDK::CardTemplate* DraggableCard::Card() const {
  return SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(CurrentDeckNames().at(m_index));
}

void DraggableCard::SetIndex(int index) {
  m_index = index;
  if (const SDK::CardTemplate* card = Card()) SetUI(*card);
}

void DraggableCard::OnPointerDown(const engine::PointerEvent&) { Hand().OnCardSelected(*this); }

void DraggableCard::OnPointerUp(const engine::PointerEvent&) { Hand().SetTapCard(*this); }

DEFINE_FIELDS(DraggableCardUI, DraggableCard, m_elixirText, m_portraitImage);

void DraggableCardUI::SetUI(const SDK::CardTemplate& card) {
  m_elixirText->text = std::to_string(card.ManaCost());
  const auto assets = Hand().cardsAsset ? Hand().cardsAsset->GetAsset(card.CardName()) : nullptr;
  if (!assets) Logger::Log("Couldn't find draggableCardUI asset for:{}", card.ToString());
  // A missing asset clears the picture, so that the one of the card before does not remain.
  m_portraitImage->sprite = assets ? assets->uiImage : nullptr;
}

DEFINE_FIELDS(DraggableCardSelectorUI, Component, cardsAsset, m_cardContainer, m_nextCard, m_alwaysDropTheCard,
              m_alwaysHideCardOnDrag);

void DraggableCardSelectorUI::OnStart() {
  const std::vector<DraggableCard*> cards = m_cardContainer->GetObject().GetAllBelow<DraggableCard>();
  if (CurrentDeckNames().size() < cards.size()) return Logger::LogError("Insufficient number of cards in the deck");
  for (DraggableCard* card : cards) card->SetIndex(m_currentDeckCardIndex++);
  m_nextCard->SetIndex(NextIndex());
}

int DraggableCardSelectorUI::NextIndex() const {
  // After the last name the round goes on at 1: with 8 names, 6 gives 7 and 7 gives 1.
  return m_currentDeckCardIndex + 1 < std::ssize(CurrentDeckNames()) ? m_currentDeckCardIndex + 1 : 1;
}

void DraggableCardSelectorUI::OnCardSelected(DraggableCard& card) {
  // A second touch finds the card raised by SetTapCard; storing that position would lift it 40
  // further with each tap.
  if (m_selectedCard.Get() == &card) return;
  if (m_selectedCard) m_selectedCard->GetObject().SetPosition(m_selectedCardInitialPosition);
  m_selectedCard = card;
  m_selectedCardInitialPosition = card.GetObject().Position();
}

void DraggableCardSelectorUI::SetTapCard(DraggableCard& card) {
  if (m_selectedCard.Get() != &card) return;
  card.GetObject().SetPosition(m_selectedCardInitialPosition);
  card.GetRect()->SetAnchoredPosition(card.GetRect()->AnchoredPosition() + Vec2(0, 40));
}

void DraggableCardSelectorUI::OnDrag(const engine::PointerEvent& event) {
  if (!m_selectedCard) return;
  m_selectedCard->GetObject().SetLocalPosition(Vec3(m_cardContainer->ScreenToLocal(event.position, nullptr), 0));
  // A listener's answer decides whether the card hides; m_alwaysHideCardOnDrag counts only without
  // one.
  m_selectedCard->Hide(OnDragCard ? OnDragCard({event.position, m_selectedCard->Card()}) : m_alwaysHideCardOnDrag);
}

void DraggableCardSelectorUI::OnEndDrag(const engine::PointerEvent& event) {
  engine::Log(engine::LogKind::Log, "OnDrop");
  if (!m_selectedCard) return;
  // Without a listener no card counts as played, and only m_alwaysDropTheCard can use it up.
  const bool played = OnDropCard && OnDropCard({event.position, m_selectedCard->Card()});
  m_selectedCard->Hide(false);
  if (!played && !m_alwaysDropTheCard) return SetTapCard(*m_selectedCard);
  // With 8 names and the index at 4, the played card gets 5, the one m_nextCard was showing, and
  // m_nextCard then shows 6.
  m_selectedCard->SetIndex(m_currentDeckCardIndex = NextIndex());
  m_nextCard->SetIndex(NextIndex());
  std::exchange(m_selectedCard, nullptr)->GetObject().SetPosition(m_selectedCardInitialPosition);
}

}  // namespace Kalvon::ZarnVorda
