/*
 * Looks up animation names in the animator's data and keeps the index of the one to play. An
 * unknown name becomes InvalidAnimIdx, which PlayAnimation refuses, so the current animation
 * stays. Init has to run first, because playing reads the data.
 */
#include "sim/units/kalvon_animator.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/simulation/log.h"

namespace Kalvon::ZarnVorda {

std::uint8_t KalvonAnimatorData::GetAnimationIdx(std::string_view name) const {
  auto found = std::find(animations.begin(), animations.end(), name);
  // The first of equal names wins. Index 255 means invalid, so only the first 255 names can be
  // told apart.
  if (found != animations.end()) return static_cast<std::uint8_t>(found - animations.begin());
  SimulationLog().Error(fmt::format("Could not find animation {} in animator {}", name, guid));
  return InvalidAnimIdx;
}

void KalvonAnimator::Init(const KalvonAnimatorData* animatorData) {
  data = animatorData;
  currentAnimIdx = KalvonAnimatorData::InvalidAnimIdx;
}

void KalvonAnimator::PlayAnimation(std::uint8_t animIdx) {
  if (animIdx != KalvonAnimatorData::InvalidAnimIdx && animIdx < data->animations.size()) {
    currentAnimIdx = animIdx;
  } else {
    SimulationLog().Error(
        fmt::format("Cannot Play invalid animation index {} in animator {}", static_cast<int>(animIdx), data->guid));
  }
}

}  // namespace Kalvon::ZarnVorda
