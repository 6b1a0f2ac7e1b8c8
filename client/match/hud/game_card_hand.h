#pragma once
// The game's hand. It can keep a card in sight over the field, where a dropped one then fades away.

#include "client/match/hud/card_hand.h"
#include "game/match/match_screen_handlers.h"
#include "game/tutorial/card_drag.h"

namespace Kalvon::ZarnVorda {

class ZarnUIPopUpBase;

class ZarnCardSelectorUI : public CardSelectorUI, public IUserAssistant, public ICardDrag {
  DECLARE_FIELDS();

 public:
  Event<int>& CardSelected() override { return EventCardSelected; }
  bool IsDraggingCard() const override { return m_isDragging; }

 private:
  void OnStart() override;
  void UseTutorialSetup();
  void FadeLastPopup(bool away);
  bool ShowCardOverField() const override { return m_showCardOnDrag; }
  void InternalOnDrop(CardUI& card, Vec2 point, int fingerId) override;
  void CardDropAction(CardUI& card) override;

  bool m_isDragging = false;
  bool m_showCardOnDrag = false;
  float m_durationCardAnimationDrop = 0.5f;
  Vec3 m_localScaleInit{1.5f, 1.5f, 1};
  engine::Ease m_movementDownEase = engine::Ease::InOutBounce;
  Ref<CardUI> m_lastPlayedCard;      // while it fades
  Ref<ZarnUIPopUpBase> m_lastPopup;  // the coach's, when the drag began
  bool m_hidLastPopupOnDrag = false;
};

}  // namespace Kalvon::ZarnVorda
