#pragma once
// An animator for entities that are no units: it plays the animations of its data by name.
// The presentation follows the index.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class KalvonAnimatorData : public AssetOf<KalvonAnimatorData> {
 public:
  static constexpr std::uint8_t InvalidAnimIdx = 255;

  std::vector<std::string> animations;  // names

  std::uint8_t GetAnimationIdx(std::string_view name) const;  // InvalidAnimIdx, and an error, for an unknown name
};

struct KalvonAnimator {
  AssetRef<KalvonAnimatorData> data;
  std::uint8_t currentAnimIdx;
  std::uint8_t randomAnimIdx;  // the presentation's
  using Fields = FieldList<&KalvonAnimator::data, &KalvonAnimator::currentAnimIdx, &KalvonAnimator::randomAnimIdx>;

  void Init(const KalvonAnimatorData* animatorData);
  void PlayAnimation(std::uint8_t animIdx);
  void PlayAnimation(std::string_view animName) { PlayAnimation(data->GetAnimationIdx(animName)); }
};

}  // namespace Kalvon::ZarnVorda
