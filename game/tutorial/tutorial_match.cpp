/*
 * Gives access to the running match for code that may run without one. The queries look up the
 * current match and its frame anew, so nothing is kept between calls, and they answer with null,
 * an empty or a default value when there is none. The two zone functions take the frame from their
 * caller instead and write into its game data.
 */
#include "game/tutorial/tutorial_match.h"

#include "game/match/kalvon_game_match.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda::TutorialMatch {

Frame* CurrentFrame() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  return match ? match->CurrentFrame() : nullptr;
}

ZarnGameData* GameData() {
  Frame* f = CurrentFrame();
  return f ? f->GetGameDataInstance() : nullptr;
}

bool IsOver() {
  Frame* f = CurrentFrame();
  return !f || f->Globals().matchFinished;
}

bool CanBeChanged() {
  const KalvonGameMatch* match = KalvonGameMatch::Current();
  return match && match->Mode() == SDK::MatchMode::Offline;
}

std::optional<FPVector2> BallCarrierPosition() {
  const ZarnUnit* carrier = GameData() ? GameData()->GetBallCarrier(*CurrentFrame()) : nullptr;
  return carrier ? std::optional(carrier->GetXZPosition()) : std::nullopt;
}

FPVector2 BallTargetPosition() { return GameData() ? GameData()->currentState.ballTargetPosition : FPVector2{}; }

void OverridePlayCardsZone(Frame& f, FPVector2 origin, FPVector2 size) {
  ZarnGameData& game = f.GetGameData();
  game.overridePlayCardsZone = true;
  game.overridePlayCardsOrigin = origin;
  game.overridePlayCardsSize = size;
  // The areas are worked out anew only after all three fields are set, so that the new rectangle
  // holds at once.
  game.UpdateDeploymentAreas(f);
}

void ReleasePlayCardsZone(Frame& f) {
  f.GetGameData().overridePlayCardsZone = false;
  f.GetGameData().UpdateDeploymentAreas(f);
}

}  // namespace Kalvon::ZarnVorda::TutorialMatch
