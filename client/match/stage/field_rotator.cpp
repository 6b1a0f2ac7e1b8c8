/*
 * Waits for the match to play, then finds out whether the local user belongs to a team other than
 * the first and, if so, turns the scene for him once. The turn covers this object, the objects
 * with the tag and the listed targets, all through Rotate.
 */
#include "client/match/stage/field_rotator.h"

#include "game/match/kalvon_game_match.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(FieldOpponentRotator, MonoSingleton, m_angle, m_axis, m_targets, m_rotateTag);

Routine FieldOpponentRotator::TurnWhenPlaying() {
  const SDK::MatchController* match = KalvonGameMatch::Current();
  // The match is fetched anew after each wait, as it may have gone by then.
  for (; match && match->State() != SDK::MatchController::EState::Playing; match = KalvonGameMatch::Current()) {
    co_await engine::NextFrame{};
  }
  if (!match) co_return;
  const SDK::MatchTeamMember* member = match->GetTeamMember(match->GetCore().User()->UserID());
  // A user who is no member of the match sees the field unturned.
  m_isRotated = member && &member->Team() != match->Teams().front().get();
  if (m_isRotated) RotateTargets();
}

void FieldOpponentRotator::RotateTargets() {
  Rotate(GetObject());
  if (!m_rotateTag.empty()) {
    for (Object* tagged : engine::FindByTag(m_rotateTag)) Rotate(*tagged);
  }
  for (const Ref<Object>& target : m_targets) Rotate(*target);
}

// Place and facing both turn about the world's origin: with 180 degrees about y, (3, 1, 5) goes to
// (-3, 1, -5). Turns add up, so an object that is both tagged and listed would end where it began.
void FieldOpponentRotator::Rotate(Object& target) const {
  const engine::Quat turn = engine::AngleAxis(m_angle, m_axis);
  target.SetPosition(turn * target.Position());
  target.SetRotation(turn * target.Rotation());
}

}  // namespace Kalvon::ZarnVorda
