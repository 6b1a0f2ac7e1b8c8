#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "platform/simulation/log.h"
#include "sim/rules/played_match.h"

namespace Kalvon::ZarnVorda {
namespace {

void Play(Frame& f, int ticks) {
  for (int i = 0; i < ticks; ++i) f.Simulate({f.Number() + 1, {}});
}

// Writes some number into some field of the globals or of a living entity.
class Vandal {
 public:
  void ChangeAField(Frame& f) {
    m_records = {{&LayoutOf<Globals>(), &f.Globals()}};
    Collect(f, EntityTypes{});
    auto [layout, record] = m_records[m_random() % m_records.size()];
    if (layout->leaves.empty()) return;
    const LeafRun& run = layout->leaves[m_random() % layout->leaves.size()];
    std::size_t size = run.kind <= LeafKind::UInt8    ? 1
                       : run.kind <= LeafKind::UInt16 ? 2
                       : run.kind <= LeafKind::UInt32 ? 4
                                                      : 8;
    constexpr std::int64_t Numbers[] = {0,  1,   2,     3,      5,  8,
                                        40, 255, 65536, -65536, -1, std::numeric_limits<std::int64_t>::max()};
    std::int64_t number = run.kind == LeafKind::Bool ? m_random() % 2 : Numbers[m_random() % std::size(Numbers)];
    std::memcpy(static_cast<std::byte*>(record) + run.offset + m_random() % run.count * size, &number, size);
  }

 private:
  template <class... T>
  void Collect(Frame& f, TypeList<T...>) {
    auto collect = [&]<class E>(EntityRange<E> entities) {
      for (E& entity : entities) m_records.emplace_back(&LayoutOf<E>(), &entity);
    };
    (collect(f.All<T>()), ...);
  }

  std::mt19937 m_random{1};
  std::vector<std::pair<const RecordLayout*, void*>> m_records;
};

// The frame with which a returning player goes on comes from the other device. Whatever stands in it, the rules must
// not reach outside the frame or run for ever. What they then play does not matter: the next checksum ends the match.
TEST(ChangedFrames, AreRefusedOrPlayedWithoutHarm) {
  SimulationLog().info = SimulationLog().warning = SimulationLog().error =
      SimulationLog().exception = [](std::string_view) {};
  PlayedMatch match;
  Vandal vandal;
  Frame changed, played;
  for (int tick = 0; tick < 5000 && !match.IsOver(); ++tick) {
    match.Go(tick);
    if (tick % 10 != 9) continue;
    changed.CopyFrom(match.f);
    for (int n = 0; n <= tick % 3; ++n) vandal.ChangeAField(changed);
    if (!played.Deserialize(changed.Serialize())) continue;
    Play(played, 30);
  }
  SimulationLog() = {};
}

// Without the rules, which would notice.
template <class T>
void RemoveAll(Frame& f) {
  for (T& entity : f.All<T>()) f.Destroy(&entity);
  const std::uint32_t systems = std::exchange(f.Globals().systems, 0);
  Play(f, 1);
  f.Globals().systems = systems;
}
template <class... T>
std::vector<void (*)(Frame&)> RemoversOfEach(TypeList<T...>) {
  return {RemoveAll<T>...};
}

TEST(ChangedFrames, MayLackAllEntitiesOfAnyType) {
  SimulationLog().info = SimulationLog().warning = SimulationLog().error =
      SimulationLog().exception = [](std::string_view) {};
  PlayedMatch match;
  Frame changed, played;
  for (int tick = 0; tick < 5000 && !match.IsOver(); ++tick) {
    match.Go(tick);
    if (tick % 500 != 499) continue;
    for (auto remove : RemoversOfEach(EntityTypes{})) {
      changed.CopyFrom(match.f);
      remove(changed);
      if (played.Deserialize(changed.Serialize())) Play(played, 30);
    }
  }
  SimulationLog() = {};
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
