/*
 * Puts the tutorial's hands and play zones into the scene by copying templates when a registered
 * handler call asks for them. Hands over cards go through SetupTutorialHand, which keeps one entry
 * per card index in m_activeHands; OnFrame then shows, hides and re-aims them. Zones are not
 * stored here: later requests to hide or destroy them go out as events. Card hands need the card
 * selector, so until SubscribeToCardHand has found one, requests for them do nothing.
 */
#include "client/tutorial/visuals_controller.h"

#include "client/match/hud/status_bar.h"
#include "client/match/stage/conversions.h"
#include "client/tutorial/play_card_zone.h"
#include "client/tutorial/tutorial_hand.h"
#include "game/tutorial/handler_lookup.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

const bool TutorialVisualsController::s_known = engine::AddType<TutorialVisualsController>("TutorialVisualsController");

void TutorialVisualsController::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  fields("m_handTemplate, m_zoneTemplate", m_handTemplate, m_zoneTemplate);
}

void TutorialVisualsController::OnSingletonAwake() {
  SubscribeToCardHand();
  // The status UI may exist already or be created later, so both cases are covered.
  MatchStatusUI::EventCreated.Add(*this, [this](MatchStatusUI&) { SubscribeToCardHand(); });
  RegisterTutorialHandler<IShowHandOnInGameCard, IChangePlayCardZone, IShowHandOnInGameCardToKickOffDestiny,
                          IShowHandOnInGameCardToQBDestiny>(*this);
}

void TutorialVisualsController::SubscribeToCardHand() {
  const ZarnMatchStatusUI* status = ZarnMatchStatusUI::Instance();
  // Stops when a selector is already held, since a second subscription would raise DestroyPlayZone
  // twice for one played card.
  if (m_cardSelector || !status || !status->CardSelectorUI()) return;
  m_cardSelector = status->CardSelectorUI();
  m_cardSelector->EventCardPlayed.Add(*this, [this](auto&&...) { DestroyPlayZone.Raise(); });
}

// ---- Hands

TutorialHand& TutorialVisualsController::HandFor(Rect& parent) {
  // A hand that is leaving is passed over, so a request during its exit gets a fresh copy.
  for (TutorialHand* hand : parent.GetObject().GetAllBelow<TutorialHand>()) {
    if (!hand->IsLeaving()) return *hand;
  }
  return engine::Copy(*m_handTemplate, parent.GetObject());
}

TutorialHand& TutorialVisualsController::ActivateTutorialHand(Rect& parent, Vec2 displacement) {
  TutorialHand& hand = HandFor(parent);
  hand.Activate(parent, displacement, false);
  return hand;
}

TutorialHand& TutorialVisualsController::ActivateTutorialHand(Rect& parent, Vec2 displacement, Vec2 target) {
  TutorialHand& hand = HandFor(parent);
  hand.SetAnimationVelocity(0.3f);
  hand.SetTargetPosition(target);
  hand.Activate(parent, displacement, true);
  return hand;
}

// Returns an entry only when this call made its hand. For index 2, enabling gives the entry,
// enabling again gives null and leaves the first hand and its target as they were, and disabling
// deactivates the hand and gives null.
auto TutorialVisualsController::SetupTutorialHand(std::int32_t index, bool enable, Vec2 target) -> CardHand* {
  if (!m_cardSelector) return nullptr;
  CardHand& entry = m_activeHands[index];
  // The exchange empties the whole entry, so the destiny goes with the hand and the next enabling
  // starts anew.
  if (!enable && entry.hand) std::exchange(entry, {}).hand->Deactivate();
  if (!enable || entry.hand) return nullptr;

  TutorialHand& hand = ActivateTutorialHand(*m_cardSelector->Cards().at(index)->GetRect(), {100, -50}, target);
  hand.GetObject().SetParent(m_cardSelector->GetObject());  // or it would be dragged along with the card
  entry = {hand, std::nullopt};
  return &entry;
}

void TutorialVisualsController::ShowHandOnInGameCard(std::int32_t index, bool enable, TargetPos target) {
  // The returned entry is not needed: without a destiny, OnFrame leaves the drag target at this
  // fixed point.
  SetupTutorialHand(index, enable, Vec2(target.x, target.y));
}

void TutorialVisualsController::ShowHandOnInGameCardToKickOffDestiny(std::int32_t index, bool enable) {
  ShowHandOnInGameCardToDestiny(GetPassTargetPosition(), index, enable);
}

void TutorialVisualsController::ShowHandOnInGameCardToQBDestiny(std::int32_t index, bool enable) {
  ShowHandOnInGameCardToDestiny(GetBallCarrierPosition(), index, enable);
}

void TutorialVisualsController::ShowHandOnInGameCardToDestiny(Vec2 targetPosition, std::int32_t index, bool enable) {
  // Only enabling needs the camera; disabling must still get through to remove the hand.
  if (enable && !engine::MainCamera()) return;
  // The zero target is provisional, as OnFrame replaces it with the projected destiny.
  if (CardHand* entry = SetupTutorialHand(index, enable, {0, 0})) {
    entry->hand->SetDragAnimationDuration(3);
    entry->destiny = targetPosition;
  }
}

// A hand is away while its card is: the player is dragging it.
void TutorialVisualsController::OnFrame() {
  const engine::Camera* camera = engine::MainCamera();
  for (const auto& [index, entry] : m_activeHands) {
    if (!entry.hand) continue;
    const CardUI* card = m_cardSelector->CardAt(index);
    card && card->GetObject().ActiveInScene() ? entry.hand->Show() : entry.hand->Hide();
    // A field point lies on the ground plane, so its y becomes the world's z: (3, 20) is projected
    // from (3, 0, 20).
    if (entry.destiny && camera) entry.hand->DragTo(camera->WorldToScreen({entry.destiny->x, 0, entry.destiny->y}));
  }
}

// ---- Zones

void TutorialVisualsController::ChangePlayCardZone(bool enable, float x, float y, float width, float height,
                                                   bool showAnimation, const std::string& messageHelper) {
  if (!enable) return HidePlayZone.Raise();
  engine::Copy(*m_zoneTemplate).Activate(x, y, width, height, showAnimation, !messageHelper.empty(), messageHelper);
}

void TutorialVisualsController::ChangePlayCardZoneToQBDestiny(bool enable, float width, float height,
                                                              std::int32_t offSetX, std::int32_t offSetY,
                                                              bool showAnimation, const std::string& messageHelper) {
  // The place is worked out once, at the call, so the zone does not follow the carrier. A carrier
  // at (10, 30) with offsets 2 and -5 gives (12, 25).
  const Vec2 place = GetBallCarrierPosition() + Vec2(offSetX, offSetY);
  ChangePlayCardZone(enable, place.x, place.y, width, height, showAnimation, messageHelper);
}

void TutorialVisualsController::ChangePlayCardZoneToKickOffDestiny(bool enable, float width, float height,
                                                                   const std::string& messageHelper,
                                                                   bool showAnimation) {
  const Vec2 place = GetPassTargetPosition();
  ChangePlayCardZone(enable, place.x, place.y, width, height, showAnimation, messageHelper);
}

Vec2 TutorialVisualsController::GetBallCarrierPosition() {
  return AsVector2(TutorialMatch::BallCarrierPosition().value_or(FPVector2{}));
}

Vec2 TutorialVisualsController::GetPassTargetPosition() { return AsVector2(TutorialMatch::BallTargetPosition()); }

}  // namespace Kalvon::ZarnVorda
