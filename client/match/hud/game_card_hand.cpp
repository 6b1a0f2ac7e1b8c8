#include "client/match/hud/game_card_hand.h"

#include "client/match/hud/hud_tutorial.h"

namespace Kalvon::ZarnVorda {

void ZarnCardSelectorUI::OnStart() {
  CardSelectorUI::OnStart();
  HudTutorial::Register<IUserAssistant>(*this);
}

void ZarnCardSelectorUI::InternalOnDrop(CardUI& card, Vec2 point, int fingerId) {
  if (m_lastPlayedCard.Get() == &card) return OnSelectedCardChanged(-1);
  CardSelectorUI::InternalOnDrop(card, point, fingerId);
}

void ZarnCardSelectorUI::CardDropAction(CardUI& card) {
  if (!ShowCardOverField()) return CardSelectorUI::CardDropAction(card);
  m_lastPlayedCard = card;
  Object& face = card.GetObject();
  CanvasGroup& group = face.Get<CanvasGroup>() ? *face.Get<CanvasGroup>() : face.Add<CanvasGroup>();
  face.SetLocalScale(m_localScaleInit);
  engine::ScaleTo(face, Vec3(1), m_durationCardAnimationDrop).SetEase(m_movementDownEase);
  engine::FadeTo(group, 0, m_durationCardAnimationDrop).OnEnd([this, &card, &group] {
    if (IsQueued(card)) card.SetActive(false);  // or it would lie on the field until the answer comes
    group.alpha = 1;
    m_lastPlayedCard = nullptr;
  });
}

}  // namespace Kalvon::ZarnVorda
