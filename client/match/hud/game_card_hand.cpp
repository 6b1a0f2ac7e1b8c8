/*
 * Lets a dropped card stay in sight and fade out over the field, and moves a tutorial popup out of
 * the way during a drag. The drag events keep m_isDragging up to date, while m_lastPlayedCard
 * marks the card whose fade still runs. Three paths meet at that mark: a second drop of the same
 * card is turned down, the answer to the play cuts its fade short, and the end of the fade clears
 * it.
 */
#include "client/match/hud/game_card_hand.h"

#include "client/tutorial/tutorial_ui_manager.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/popups/tutorial_popups.h"
#include "game/tutorial/handler_lookup.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnCardSelectorUI, CardSelectorUI, m_showCardOnDrag, m_durationCardAnimationDrop, m_localScaleInit,
              m_movementDownEase);

void ZarnCardSelectorUI::OnStart() {
  CardSelectorUI::OnStart();
  if (TutorialUtils::OnFtue()) UseTutorialSetup();
  RegisterTutorialHandler<IUserAssistant, ICardDrag>(*this);
  EventOnBeginDrag.Add(*this, [this](Vec3) { m_isDragging = true; });
  EventOnDrop.Add(*this, [this](Vec2) { m_isDragging = false; });
  EventOnCancelDrag.Add(*this, [this] { m_isDragging = false; });
  EventPlayCardResolved.Add(*this, [this](int handIdx, PlayCardType type, const SDK::CardTemplate*) {
    // A queued play goes on fading. Any other answer must name the fading card's own place: one
    // for place 2 leaves a card from place 1 alone.
    if (type == PlayCardType::Queue || !m_lastPlayedCard || m_lastPlayedCard->Index() != handIdx) return;
    Object& face = m_lastPlayedCard->GetObject();  // it is back in the hand, and must not fade there
    engine::FinishTweens(face);
    engine::FinishTweens(*face.Get<CanvasGroup>());
  });
}

void ZarnCardSelectorUI::UseTutorialSetup() {
  ZarnTutorialUIManager* tutorial = ZarnTutorialUIManager::Instance();
  if (!tutorial) return;
  m_showCardOnDrag = tutorial->TutorialMatchSetup().showCardOnDragOverField;
  if (!tutorial->TutorialMatchSetup().hidePopupWhenDraggingCard) return;
  // The popup is looked up anew as each drag begins, since the last one may have changed since the
  // start.
  EventOnBeginDrag.Add(*this, [this, tutorial = Ref(tutorial)](Vec3) {
    m_lastPopup = dynamic_cast<ZarnUIPopUpBase*>(tutorial->GetActiveUIElement(tutorial->LastTutorialPopup()));
  });
  EventShowPreview.Add(*this, [this](auto&&...) { FadeLastPopup(true); });
  EventHidePreview.Add(*this, [this] { FadeLastPopup(false); });
  EventCardPlayed.Add(*this, [this](auto&&...) {
    if (m_lastPopup) engine::Destroy(std::exchange(m_lastPopup, nullptr)->GetObject());
    m_hidLastPopupOnDrag = false;
  });
}

void ZarnCardSelectorUI::FadeLastPopup(bool away) {
  FadeUIElement* fade = m_lastPopup ? m_lastPopup->FadeUIElement() : nullptr;
  // Only a change of the flag starts a fade, so a repeated preview event does nothing, nor does a
  // hide without a show before it.
  if (fade && std::exchange(m_hidLastPopupOnDrag, away) != away) away ? fade->FadeOut(1) : fade->FadeIn();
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
  // With the default values the face shrinks from 1.5 to 1 in half a second, while the fade runs
  // beside it for the same time.
  engine::ScaleTo(face, Vec3(1), m_durationCardAnimationDrop).SetEase(m_movementDownEase);
  engine::FadeTo(group, 0, m_durationCardAnimationDrop).OnEnd([this, &card, &group] {
    if (IsQueued(card)) card.SetActive(false);  // or it would lie on the field until the answer comes
    group.alpha = 1;
    group.blocksTouches = true;
    // Another card may have been dropped during this fade and taken the mark, which must then
    // stay.
    if (m_lastPlayedCard.Get() == &card) m_lastPlayedCard = nullptr;
  });
}

}  // namespace Kalvon::ZarnVorda
