/*
 * Plays a tutorial match through the driver by answering what the coach shows. Each call of
 * FollowCoach gives at most one answer, tried in the order of hand, message and card, and the
 * match loop repeats this after each wait until the match is over.
 */
#include "client/tutorial/coach_follower.h"

#include "client/match/hud/status_bar.h"
#include "client/tutorial/tutorial_hand.h"
#include "client/ui/popups/tutorial_popups.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/engine/drive/driver.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Also of what is only just fading in.
Vec2 MiddleOf(const Object& widget) {
  // The mean of two opposite corners is the middle: (100, 200) and (300, 400) give (200, 300).
  const std::array<Vec3, 4> corners = widget.GetRect()->WorldCorners();
  return (corners[0] + corners[2]) / 2.f;
}

bool DragAskedCard(engine::Driver& driver) {
  const ZarnMatchStatusUI* hud = ZarnMatchStatusUI::Instance();
  if (!hud || !hud->CardSelectorUI() || TutorialMatch::IsOver()) return false;
  if (!TutorialMatch::CurrentFrame()->IsMatchPaused()) return false;
  for (const Ref<CardUI>& card : hud->CardSelectorUI()->Cards()) {
    if (!card->GetObject().ActiveInScene() || !card->IsInteractable()) continue;
    const Vec2 from = MiddleOf(card->GetObject());
    // Keeps x and triples y: from (400, 120) to (400, 360).
    driver.Drag(from, {from.x, 3 * from.y});
    return true;
  }
  return false;
}

}  // namespace

bool FollowCoach(engine::Driver& driver) {
  for (const TutorialHand* hand : engine::FindAll<TutorialHand>()) {
    // A hand that shows a drag wants no tap, so it is passed over and the card can be reached
    // below.
    if (hand->IsLeaving() || hand->IsDragging()) continue;
    driver.TapAt(MiddleOf(*hand->GetObject().Parent()));
    return true;
  }
  if (const auto* area = engine::FindFirst<ZarnUITouchInputArea>()) {
    driver.TapAt(MiddleOf(area->GetObject()));
    return true;
  }
  return DragAskedCard(driver);
}

void FollowCoachThroughMatch(engine::Driver& driver) {
  constexpr int kLongestMatchSeconds = 900;
  for (int second = 0; !TutorialMatch::IsOver(); ++second) {
    // The loop asks for the end first, so a match that ends during the last wait does not throw.
    if (second == kLongestMatchSeconds) throw std::runtime_error("The match has not ended");
    FollowCoach(driver);
    driver.Wait(1);
  }
}

}  // namespace Kalvon::ZarnVorda
