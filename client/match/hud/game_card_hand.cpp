#include "client/match/hud/game_card_hand.h"

#include "client/match/hud/hud_tutorial.h"

namespace Kalvon::ZarnVorda {

void ZarnCardSelectorUI::OnStart() {
  CardSelectorUI::OnStart();
  HudTutorial::Register<IUserAssistant>(*this);
  EventPlayCardResolved.Add(*this, [this](int handIdx, PlayCardType type, const SDK::CardTemplate*) {
    if (type == PlayCardType::Queue || !m_lastPlayedCard || m_lastPlayedCard->Index() != handIdx) return;
    Object& face = m_lastPlayedCard->GetObject();  // it is back in the hand, and must not fade there
    engine::FinishTweens(face);
    engine::FinishTweens(*face.Get<CanvasGroup>());
  });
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
  group.blocksTouches = false;  // or the next card could not be dropped at the same place
  face.SetLocalScale(m_localScaleInit);
  engine::ScaleTo(face, Vec3(1), m_durationCardAnimationDrop).SetEase(m_movementDownEase);
  engine::FadeTo(group, 0, m_durationCardAnimationDrop).OnEnd([this, &card, &group] {
    if (IsQueued(card)) card.SetActive(false);  // or it would lie on the field until the answer comes
    group.alpha = 1;
    group.blocksTouches = true;
    if (m_lastPlayedCard.Get() == &card) m_lastPlayedCard = nullptr;
  });
}

}  // namespace Kalvon::ZarnVorda
