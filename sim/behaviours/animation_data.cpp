#include "sim/behaviours/animation_data.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/enum_names.h"
#include "platform/base/json_tools.h"
#include "platform/simulation/log.h"
#include "sim/behaviours/odds.h"

namespace Kalvon::ZarnVorda {
namespace {

// Init has no branch for None and FailedTackleReaction, so rows of these types are passed over.
enum class UnitAnimationType { None, Juke, Kick, Pass, Reception, FailedTackleReaction };

// A key must be there; what cannot be read as a number counts as 0.
std::int64_t ReadNumber(const base::Value& row, std::string_view key) {
  // This first lookup only enforces that the key exists; its value is not used.
  base::Value present;
  base::TryGetValueFromDic(row, key, present, base::EOnNotFound::ThrowException);
  std::int64_t number = 0;
  base::TryGetLong(row, key, number, base::EOnNotFound::Nothing);
  return number;
}

// Times and lengths lie in the data as raw numbers.
FP ReadRaw(const base::Value& row, std::string_view key) { return FP::FromRaw(ReadNumber(row, key)); }

// Both parts must be readable; if one is not, the whole vector is zero rather than half filled.
FPVector2 ReadVector(const base::Value& row, std::string_view x, std::string_view y) {
  std::int64_t rawX = 0, rawY = 0;
  bool good = base::TryGetLong(row, x, rawX, base::EOnNotFound::Nothing);
  good &= base::TryGetLong(row, y, rawY, base::EOnNotFound::Nothing);
  return good ? FPVector2{FP::FromRaw(rawX), FP::FromRaw(rawY)} : FPVector2{};
}

void Read(const base::Value& row, BaseAnimationData& animation) {
  base::TryGetEnum(row, "Trigger", animation.trigger);
  std::int64_t variant = ReadNumber(row, "VariantIndex");
  // A number outside 0 to 255 becomes 0. A bare cast would turn 300 into 44, which could be the
  // index of another variant.
  animation.variantIndex = std::in_range<std::uint8_t>(variant) ? static_cast<std::uint8_t>(variant) : std::uint8_t{0};
  animation.weight = ReadRaw(row, "Weight");
  animation.duration = ReadRaw(row, "Duration");
  animation.actionTime = ReadRaw(row, "ActionTime");
}

void Read(const base::Value& row, BaseMotionAnimationData& animation) {
  // The cast picks the overload for the base part. Without it the function would call itself
  // without end.
  Read(row, static_cast<BaseAnimationData&>(animation));
  base::Value steps;
  base::TryGetList(row, "Motion", steps, base::EOnNotFound::LogError);
  for (const base::Value& step : steps.Items()) {
    std::int64_t start = 0, duration = 0;
    // A step without a readable start or duration is left out, while the rest of the motion stays.
    if (!step.IsMap() || !base::TryGetLong(step, "StartTime", start, base::EOnNotFound::Nothing) ||
        !base::TryGetLong(step, "Duration", duration, base::EOnNotFound::Nothing)) {
      continue;
    }
    animation.motion.push_back({FP::FromRaw(start), FP::FromRaw(duration), ReadVector(step, "MotionX", "MotionY"),
                                ReadVector(step, "DirectionX", "DirectionY")});
  }
}

template <class Animation, class Fits>
const Animation& Draw(Frame& f, const std::vector<Animation>& animations, Fits fits) {
  std::array<const Animation*, 32> fitting;
  std::size_t count = 0;
  for (const Animation& animation : animations) {
    if (fits(animation) && count < fitting.size()) fitting[count++] = &animation;
  }
  int drawn = RollIndexByWeight(f, static_cast<int>(count),
                                [&](int i) { return fitting[static_cast<std::size_t>(i)]->weight; });
  return *fitting[static_cast<std::size_t>(drawn)];
}

// Adds an animation of this kind when the data have none, so that a kick, pass or catch never waits for ever.
template <class Animation, class Fits>
void StandIn(std::vector<Animation>& animations, Animation standIn, UnitAnimationTrigger trigger, Fits fits) {
  // The condition is the same as in the getter that draws later, so what passes here is also found
  // there.
  if (std::any_of(animations.begin(), animations.end(), fits)) return;
  standIn.trigger = trigger;
  standIn.weight = 1;
  standIn.duration = standIn.actionTime = FP_0_50;
  animations.push_back(std::move(standIn));
}

UnitAnimationTrigger TriggerOf(PassType pass) {
  switch (pass) {
    case PassType::Handoff:
      return UnitAnimationTrigger::PassHandoff;
    case PassType::Move:
      return UnitAnimationTrigger::PassMove;
    default:
      return UnitAnimationTrigger::Pass;
  }
}

UnitAnimationTrigger TriggerOf(ReceptionType reception) {
  switch (reception) {
    case ReceptionType::Jump:
    case ReceptionType::Tipped:
      return UnitAnimationTrigger::ReceptionJump;
    case ReceptionType::Move:
    case ReceptionType::Rozi:
      return UnitAnimationTrigger::ReceptionMove;
    case ReceptionType::MoveJump:
      return UnitAnimationTrigger::ReceptionMoveJump;
    case ReceptionType::Fumble:
      return UnitAnimationTrigger::ReceptionFumble;
    case ReceptionType::QB:
      return UnitAnimationTrigger::ReceptionQB;
    default:
      return UnitAnimationTrigger::ReceptionStand;
  }
}

}  // namespace

void ZarnAnimationData::Init(const base::Value& rows) {
  for (const base::Value& row : rows.Items()) {
    UnitAnimationType type{};
    base::TryGetEnum(row, "Type", type);
    if (type == UnitAnimationType::Juke) {
      JukeAnimationData& juke = m_jukes.emplace_back();
      Read(row, juke);
      base::TryGetEnum(row, "Juke", juke.juke);
      base::TryGetEnum(row, "Direction", juke.direction);
    } else if (type == UnitAnimationType::Kick) {
      KickAnimationData& kick = m_kicks.emplace_back();
      Read(row, kick);
      base::TryGetEnum(row, "Kick", kick.kick);
      kick.receptionTime = ReadRaw(row, "ReceptionTime");
    } else if (type == UnitAnimationType::Pass) {
      PassAnimationData pass;
      Read(row, pass);
      base::TryGetEnum(row, "Pass", pass.pass);
      if (pass.actionTime > 0) {
        m_passes.push_back(pass);
      } else {  // the ball would never leave the hand
        SimulationLog().Error(fmt::format("Pass animation {} has no ActionTime", base::NameOf(pass.trigger)));
      }
    } else if (type == UnitAnimationType::Reception) {
      ReceptionAnimationData& reception = m_receptions.emplace_back();
      Read(row, reception);
      base::TryGetEnum(row, "Reception", reception.reception);
      base::TryGetBool(row, "Success", reception.success);
    }
  }
  // Brings equal jukes together, which GetJukeAnimations needs to return them as one span. Being
  // stable, the sort keeps the order of the rows within a group.
  std::stable_sort(m_jukes.begin(), m_jukes.end(), [](const auto& a, const auto& b) { return a.juke < b.juke; });

  for (KickType kick : {KickType::Kickoff, KickType::Punt, KickType::FieldGoal}) {
    KickAnimationData standIn;
    standIn.kick = kick;
    standIn.receptionTime = FP_0_25;
    StandIn(m_kicks, standIn, UnitAnimationTrigger::Kick, [=](const auto& other) { return other.kick == kick; });
  }
  for (PassType pass : {PassType::Default, PassType::Handoff, PassType::Move}) {
    PassAnimationData standIn;
    standIn.pass = pass;
    StandIn(m_passes, standIn, TriggerOf(pass), [=](const auto& other) { return other.pass == pass; });
  }
  for (int i = 0; i <= static_cast<int>(ReceptionType::Tipped); ++i) {
    for (bool success : {true, false}) {
      auto reception = static_cast<ReceptionType>(i);
      ReceptionAnimationData standIn;
      standIn.reception = reception;
      standIn.success = success;
      StandIn(m_receptions, standIn, TriggerOf(reception),
              [=](const auto& other) { return other.reception == reception && other.success == success; });
    }
  }
}

std::span<const JukeAnimationData> ZarnAnimationData::GetJukeAnimations(JukeType juke) const {
  auto isOther = [=](const JukeAnimationData& animation) { return animation.juke != juke; };
  auto first = std::find_if_not(m_jukes.begin(), m_jukes.end(), isOther);
  return {first, std::find_if(first, m_jukes.end(), isOther)};
}

// An index of 0 or more asks for that variant of the kick. A negative index, or one that no
// animation of this kick has, leads to a draw by weight.
const KickAnimationData& ZarnAnimationData::GetKickAnimation(Frame& f, KickType kick, int index) const {
  for (const KickAnimationData& animation : m_kicks) {
    if (index >= 0 && animation.kick == kick && animation.variantIndex == index) return animation;
  }
  return Draw(f, m_kicks, [=](const auto& animation) { return animation.kick == kick; });
}

const PassAnimationData& ZarnAnimationData::GetPassAnimation(Frame& f, PassType pass) const {
  return Draw(f, m_passes, [=](const auto& animation) { return animation.pass == pass; });
}

const ReceptionAnimationData& ZarnAnimationData::GetReceptionAnimation(Frame& f, ReceptionType reception,
                                                                       bool success) const {
  return Draw(f, m_receptions,
              [=](const auto& animation) { return animation.reception == reception && animation.success == success; });
}

}  // namespace Kalvon::ZarnVorda
