#pragma once
// A hand that needs no match: it deals the player's current deck, and a card that is played is replaced by the next.

#include "client/app/content/id_collections.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class DraggableCardSelectorUI;

struct DraggableCardDragInfo {
  Vec2 screenPosition;
  const SDK::CardTemplate* cardTemplate;
};

class DraggableCard : public Component, public engine::IPointerDown, public engine::IPointerUp {
  DECLARE_FIELDS();

 public:
  int Index() const { return m_index; }  // in the deck
  void SetIndex(int index);
  const SDK::CardTemplate* Card() const;
  void Hide(bool hidden) { m_content->SetActive(!hidden); }

  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;

 protected:
  virtual void SetUI(const SDK::CardTemplate& card) = 0;
  DraggableCardSelectorUI& Hand() const;  // above it

 private:
  Ref<Object> m_content;
  int m_index = 0;
};

class DraggableCardUI : public DraggableCard {
  DECLARE_FIELDS();

  void SetUI(const SDK::CardTemplate& card) override;

  Ref<Text> m_elixirText;
  Ref<Image> m_portraitImage;
};

class DraggableCardSelectorUI : public Component,
                                public engine::IDrag,
                                public engine::IEndDrag,
                                public engine::IPointerDown,
                                public engine::IPointerUp {
  DECLARE_FIELDS();

 public:
  void OnCardSelected(DraggableCard& card);
  void SetTapCard(DraggableCard& card);  // back to its place, and raised

  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  void OnPointerDown(const engine::PointerEvent& event) override { OnDrag(event); }
  void OnPointerUp(const engine::PointerEvent& event) override { OnEndDrag(event); }

  engine::Asset<CardAssetsCollection> cardsAsset;
  std::function<bool(const DraggableCardDragInfo&)> OnDropCard;  // whether the drop plays the card
  std::function<bool(const DraggableCardDragInfo&)> OnDragCard;  // whether the card is hidden there
  bool m_alwaysDropTheCard = false, m_alwaysHideCardOnDrag = false;

 private:
  void OnStart() override;
  int NextIndex() const;

  Ref<Rect> m_cardContainer;
  Ref<DraggableCard> m_nextCard, m_selectedCard;
  Vec3 m_selectedCardInitialPosition{0};
  int m_currentDeckCardIndex = 0;
};

}  // namespace Kalvon::ZarnVorda
