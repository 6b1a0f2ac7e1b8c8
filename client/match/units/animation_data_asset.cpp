/*
 * Holds clip timings in four typed lists and turns them into the dictionary that the match reads.
 * WithList maps a type to its list, and adding, removing, finding, counting and sorting go through
 * it. Export walks the lists and asks each entry for its dictionary, which a derived entry builds
 * by extending its parent's. Times are kept in frames and leave as seconds.
 */
#include "client/match/units/animation_data_asset.h"

#include "platform/engine/services/localization.h"
#include "platform/simulation/float_conversion.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr std::size_t kMostMotions = 2;
// Sorting and exporting follow this order; a type missing here would be left out of both.
constexpr UnitAnimationType kListedTypes[] = {UnitAnimationType::Juke, UnitAnimationType::Kick, UnitAnimationType::Pass,
                                              UnitAnimationType::Reception};

// Exports the raw integer of the simulation's number, not a decimal, so a reader has to convert it
// back.
base::Value RawNumber(float value) { return std::int64_t{FromFloatChecked(value).raw}; }
// 45 frames become 1.5 seconds. Without the cast the integer division would give 1.
base::Value RawSeconds(int frames) {
  return RawNumber(static_cast<float>(frames) / BaseAnimationDataAsset::FRAMES_PER_SECOND);
}

void SerializeVector2(base::Value& data, const std::string& key, Vec2 vector) {
  data.Set(key + "X", RawNumber(vector.x));
  data.Set(key + "Y", RawNumber(vector.y));
}

base::Value WithEntries(base::Value record, std::vector<base::Value::Entry> entries) {
  for (auto& [key, value] : entries) record.Set(key, value);
  return record;
}

}  // namespace

// ---- The entries

void BaseAnimationDataAsset::Describe(engine::Fields& fields) {
  // The names in the text and the arguments after it must keep the same order. Derived entries
  // register their own fields first, then pass the result on to this method.
  fields("name, animation, trigger, totalFrames, variantIndex, duration, actionTime, weight", name, animation, trigger,
         totalFrames, variantIndex, duration, actionTime, weight);
}

// The name, the clip and the total frames stay behind: they aren't exported.
base::Value BaseAnimationDataAsset::ToDictionary() const {
  return base::Value::Map({{"Type", base::NameOf(Type())},
                           {"Trigger", trigger},
                           {"VariantIndex", variantIndex & 0xFF},
                           {"Weight", RawNumber(weight)},
                           {"Duration", RawSeconds(duration)},
                           {"ActionTime", RawSeconds(actionTime)}});
}

// The wanted text is lowered once, when the lambda is made, and each candidate when it is tested.
// An empty text matches every entry.
bool BaseAnimationDataAsset::Filter(std::string_view text) const {
  const auto holds = [wanted = engine::Localization::LowerCase(text)](const std::string& whole) {
    return engine::Localization::LowerCase(whole).find(wanted) != std::string::npos;
  };
  return holds(name) || holds(animation);
}

void BaseMotionAnimationDataAsset::Describe(engine::Fields& fields) {
  BaseAnimationDataAsset::Describe(fields("motion", motion));
}

// The match wants the whole way from the clip's start to each segment's end.
base::Value BaseMotionAnimationDataAsset::ToDictionary() const {
  base::Value segments = base::Value::List();
  Vec2 way{0};
  for (const MotionAnimationData& segment : motion) {
    // The segment's duration is an end frame, so the start is taken off: from 10 to 25 gives 15
    // frames, exported as half a second.
    base::Value row = base::Value::Map(
        {{"StartTime", RawSeconds(segment.startTime)}, {"Duration", RawSeconds(segment.duration - segment.startTime)}});
    // The sum is updated inside the call. Segments of (0, 1) and (0, 2) are written as (0, 1) and
    // (0, 3), while the direction stays that of the single segment.
    SerializeVector2(row, "Motion", way += segment.motion);
    SerializeVector2(row, "Direction", segment.direction);
    segments.Add(row);
  }
  return WithEntries(BaseAnimationDataAsset::ToDictionary(), {{"Motion", segments}});
}

void BaseMotionAnimationDataAsset::AddMotion() {
  // The limit is checked only here; a list filled by other means can be longer, and is exported
  // whole.
  if (motion.size() >= kMostMotions) {
    return engine::Log(engine::LogKind::Error, "Animation motion currently clamped to 2 instances!");
  }
  motion.emplace_back();
}

void BaseMotionAnimationDataAsset::RemoveMotion(int index) {
  if (index >= 0 && index < std::ssize(motion)) motion.erase(motion.begin() + index);
}

void JukeAnimationDataAsset::Describe(engine::Fields& fields) {
  BaseMotionAnimationDataAsset::Describe(fields("juke, direction", juke, direction));
}

base::Value JukeAnimationDataAsset::ToDictionary() const {
  return WithEntries(BaseMotionAnimationDataAsset::ToDictionary(),
                     {{"Juke", base::NameOf(juke)}, {"Direction", base::NameOf(direction)}});
}

void KickAnimationDataAsset::Describe(engine::Fields& fields) {
  BaseMotionAnimationDataAsset::Describe(fields("kick, receptionTime", kick, receptionTime));
}

base::Value KickAnimationDataAsset::ToDictionary() const {
  return WithEntries(BaseMotionAnimationDataAsset::ToDictionary(),
                     {{"Kick", base::NameOf(kick)}, {"ReceptionTime", RawSeconds(receptionTime)}});
}

void PassAnimationDataAsset::Describe(engine::Fields& fields) {
  BaseAnimationDataAsset::Describe(fields("pass", pass));
}

base::Value PassAnimationDataAsset::ToDictionary() const {
  return WithEntries(BaseAnimationDataAsset::ToDictionary(), {{"Pass", base::NameOf(pass)}});
}

void ReceptionAnimationDataAsset::Describe(engine::Fields& fields) {
  BaseAnimationDataAsset::Describe(fields("reception, success", reception, success));
}

base::Value ReceptionAnimationDataAsset::ToDictionary() const {
  return WithEntries(BaseAnimationDataAsset::ToDictionary(),
                     {{"Reception", base::NameOf(reception)}, {"Success", success}});
}

// ---- The lists

DEFINE_FIELDS(AnimationDataAsset, DataAsset, jukeAnimations, kickAnimations, passAnimations, receptionAnimations);

// The visitor must be generic, as the lists hold different types. None and FailedTackleReaction
// match no line, so the visitor isn't called and the caller keeps its default.
template <class Visit>
void AnimationDataAsset::WithList(UnitAnimationType type, Visit visit) {
  if (type == UnitAnimationType::Juke) visit(jukeAnimations);
  if (type == UnitAnimationType::Kick) visit(kickAnimations);
  if (type == UnitAnimationType::Pass) visit(passAnimations);
  if (type == UnitAnimationType::Reception) visit(receptionAnimations);
}

void AnimationDataAsset::AddAnimation(UnitAnimationType type) {
  WithList(type, [&](auto& list) { list.emplace_back().name = fmt::format("New {} Anim", base::NameOf(type)); });
}

void AnimationDataAsset::RemoveAnimation(UnitAnimationType type, int index) {
  // The lookup serves as the range check, so erase gets a valid index.
  if (GetAnimation(type, index)) WithList(type, [&](auto& list) { list.erase(list.begin() + index); });
}

BaseAnimationDataAsset* AnimationDataAsset::GetAnimation(UnitAnimationType type, int index) {
  BaseAnimationDataAsset* found = nullptr;
  // The index is applied to the list's real type before the pointer becomes one to the base;
  // stepping through base pointers would miss, since derived entries are larger. The pointer goes
  // stale when the list grows or shrinks, and after a sort it may show another entry.
  if (index >= 0 && index < GetAnimationCount(type)) WithList(type, [&](auto& list) { found = list.data() + index; });
  return found;
}

int AnimationDataAsset::GetAnimationCount(UnitAnimationType type) {
  int count = 0;
  WithList(type, [&](auto& list) { count = static_cast<int>(list.size()); });
  return count;
}

void AnimationDataAsset::SortAnimations() {
  const auto before = [](const std::string& a, const std::string& b) {
    return engine::Localization::Compare(a, b) < 0;
  };
  for (const UnitAnimationType type : kListedTypes) {
    // The sort isn't stable: entries with equal names may change places.
    WithList(type, [&](auto& list) { std::ranges::sort(list, before, &BaseAnimationDataAsset::name); });
  }
}

base::Value AnimationDataAsset::ExportAnimations() {
  base::Value rows = base::Value::List();
  for (const UnitAnimationType type : kListedTypes) {
    // The index stays below the count, so the lookup can't give null here. Rows of different types
    // share one list and are told apart by their "Type".
    for (int i = 0; i < GetAnimationCount(type); ++i) rows.Add(GetAnimation(type, i)->ToDictionary());
  }
  return base::Value::Map({{ExportKey, rows}});
}

}  // namespace Kalvon::ZarnVorda
