#pragma once
// The catalogue of animations whose timing the rules depend on, from the game data's "animationData".

#include <cstdint>
#include <span>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

// One step on the field, relative to the unit that plays the animation.
struct AnimationMotionData {
  FP startTime, duration;
  FPVector2 motion, direction;
};

struct BaseAnimationData {
  UnitAnimationTrigger trigger{};
  std::uint8_t variantIndex = 0;
  FP weight;
  FP duration;
  FP actionTime;  // when the ball is kicked, thrown or caught
};

struct BaseMotionAnimationData : BaseAnimationData {
  std::vector<AnimationMotionData> motion;

  bool MotionValid() const { return !motion.empty(); }
  FPVector2 TotalMotion() const { return motion.empty() ? FPVector2{} : motion.back().motion; }
};

struct JukeAnimationData : BaseMotionAnimationData {
  JukeType juke{};
  JukeDirection direction{};
};

struct KickAnimationData : BaseMotionAnimationData {
  KickType kick{};
  FP receptionTime;
};

enum class PassType : std::int32_t { Default, Handoff, Move };

struct PassAnimationData : BaseAnimationData {
  PassType pass{};
};

struct ReceptionAnimationData : BaseAnimationData {
  ReceptionType reception{};
  bool success = false;
};

// Where several animations fit, one is drawn by weight; a single one takes no draw. Where none fits, a stand-in with
// the kind's usual trigger keeps the play going.
class ZarnAnimationData : public AssetOf<ZarnAnimationData> {
 public:
  void Init(const base::Value& rows);

  std::span<const JukeAnimationData> GetJukeAnimations(JukeType juke) const;  // in catalogue order, perhaps none
  const KickAnimationData& GetKickAnimation(Frame& f, KickType kick, int index) const;  // a variant, or -1 for any
  const PassAnimationData& GetPassAnimation(Frame& f, PassType pass) const;
  const ReceptionAnimationData& GetReceptionAnimation(Frame& f, ReceptionType reception, bool success) const;

 private:
  std::vector<JukeAnimationData> m_jukes;  // sorted by type
  std::vector<KickAnimationData> m_kicks;
  std::vector<PassAnimationData> m_passes;
  std::vector<ReceptionAnimationData> m_receptions;
};

}  // namespace Kalvon::ZarnVorda
