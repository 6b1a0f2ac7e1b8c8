#pragma once
// The timing of the clips that the rules depend on, as an animator writes it down: in frames. Exported, it is the game
// data's "animationData".

#include "client/engine.h"
#include "sim/behaviours/animation_data.h"

namespace Kalvon::ZarnVorda {

enum class UnitAnimationType { None, Juke, Kick, Pass, Reception, FailedTackleReaction };

struct BaseAnimationDataAsset {
  static constexpr int FRAMES_PER_SECOND = 30;

  virtual ~BaseAnimationDataAsset() = default;
  virtual void Describe(engine::Fields& fields);
  virtual UnitAnimationType Type() const = 0;
  virtual std::string_view ActionTitle() const = 0;  // what happens at the action time
  virtual base::Value ToDictionary() const;
  bool Filter(std::string_view text) const;  // its name or its clip's holds the text, in any case

  std::string name, animation, trigger;
  int totalFrames = 0, variantIndex = 0, duration = 0, actionTime = 0;
  float weight = 1;
};

struct MotionAnimationData {
  RECORD(startTime, duration, motion, direction);
  int startTime = 0, duration = 0;  // the second is the frame at which it ends
  Vec2 motion{0}, direction{0};
};

struct BaseMotionAnimationDataAsset : BaseAnimationDataAsset {
  void Describe(engine::Fields& fields) override;
  base::Value ToDictionary() const override;
  void AddMotion();  // two at most
  void RemoveMotion(int index);

  std::vector<MotionAnimationData> motion;
};

struct JukeAnimationDataAsset : BaseMotionAnimationDataAsset {
  void Describe(engine::Fields& fields) override;
  UnitAnimationType Type() const override { return UnitAnimationType::Juke; }
  std::string_view ActionTitle() const override { return "Juke Frame"; }
  base::Value ToDictionary() const override;

  JukeType juke{};
  JukeDirection direction{};
};

struct KickAnimationDataAsset : BaseMotionAnimationDataAsset {
  void Describe(engine::Fields& fields) override;
  UnitAnimationType Type() const override { return UnitAnimationType::Kick; }
  std::string_view ActionTitle() const override { return "Kick Frame"; }
  base::Value ToDictionary() const override;

  KickType kick{};
  int receptionTime = 0;
};

struct PassAnimationDataAsset : BaseAnimationDataAsset {
  void Describe(engine::Fields& fields) override;
  UnitAnimationType Type() const override { return UnitAnimationType::Pass; }
  std::string_view ActionTitle() const override { return "Pass Frame"; }
  base::Value ToDictionary() const override;

  PassType pass{};
};

struct ReceptionAnimationDataAsset : BaseAnimationDataAsset {
  void Describe(engine::Fields& fields) override;
  UnitAnimationType Type() const override { return UnitAnimationType::Reception; }
  std::string_view ActionTitle() const override { return "Catch Frame"; }
  base::Value ToDictionary() const override;

  ReceptionType reception{};
  bool success = true;
};

// A type without a list, or an index outside of it, changes nothing and gives null.
class AnimationDataAsset : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  static constexpr char ExportKey[] = "animationData";

  void AddAnimation(UnitAnimationType type);
  void RemoveAnimation(UnitAnimationType type, int index);
  BaseAnimationDataAsset* GetAnimation(UnitAnimationType type, int index);
  int GetAnimationCount(UnitAnimationType type);
  void SortAnimations();
  base::Value ExportAnimations();

  std::vector<JukeAnimationDataAsset> jukeAnimations;
  std::vector<KickAnimationDataAsset> kickAnimations;
  std::vector<PassAnimationDataAsset> passAnimations;
  std::vector<ReceptionAnimationDataAsset> receptionAnimations;

 private:
  template <class Visit>
  void WithList(UnitAnimationType type, Visit visit);
};

}  // namespace Kalvon::ZarnVorda
