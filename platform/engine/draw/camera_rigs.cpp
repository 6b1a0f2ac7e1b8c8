// Rigs that move cameras: shots one after the other, and carts on paths.

#include <algorithm>

#include "platform/engine/core/frame.h"
#include "platform/engine/core/module.h"
#include "platform/engine/draw/camera.h"

namespace engine {
namespace {

struct Pose {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};
  float fieldOfView = 40;
};

// The shot's own lookAt goes before the list's. The shot's camera must be set, as it is read
// without a check.
Pose PoseOf(const BlendListCamera& list, const BlendListCamera::Shot& shot) {
  const VirtualCamera& camera = *shot.camera;
  Pose pose{camera.GetObject().Position(), camera.GetObject().Rotation(), camera.fieldOfView};
  const Object* aim = camera.lookAt ? camera.lookAt.Get() : list.lookAt.Get();
  Vec3 way = aim ? aim->Position() - pose.position : Vec3(0);
  // A target exactly at the camera gives no direction, so the camera's own rotation stays.
  if (way != Vec3(0)) pose.rotation = LookRotation(way);
  return pose;
}

// Each shot holds, then the next comes over its own time; the last one stays.
Pose PoseAt(const BlendListCamera& list, float time) {
  // Needs at least one shot. With a hold of 3 and a next blend of 2, time 4 leaves 1 after the
  // hold, so the share is SmoothStep at 1 / 2, which is half way. A blend of 0 cuts straight over.
  // The first shot's blend and the last one's hold are not read.
  const auto& shots = list.shots;
  for (std::size_t i = 0; i + 1 < shots.size(); ++i) {
    if (time < shots[i].hold) return PoseOf(list, shots[i]);
    time -= shots[i].hold;
    float blend = shots[i + 1].blend;
    if (time < blend) {
      Pose from = PoseOf(list, shots[i]), to = PoseOf(list, shots[i + 1]);
      float share = SmoothStep(0, 1, time / blend);
      return {Lerp(from.position, to.position, share), glm::slerp(from.rotation, to.rotation, share),
              Lerp(from.fieldOfView, to.fieldOfView, share)};
    }
    time -= blend;
  }
  return PoseOf(list, shots.back());
}

class RigModule : public Module {
 public:
  // After the animators, and before anybody looks at the cameras.
  void Run(FrameStep step) override {
    if (step != FrameStep::Animators) return;
    for (CameraBrain* brain : AllLive<CameraBrain>()) Guarded(&brain->GetObject(), [&] { brain->Place(); });
  }
  // The reference is static and would otherwise carry over into the next engine of the process.
  void Stop() override { CameraBrain::Solo() = nullptr; }
};

const bool s_cameraRigsAdded =
    AddModule(900, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<RigModule>(); });

}  // namespace

void BlendListCamera::OnEnable() {
  static std::uint64_t enablings = 0;
  // Counts from 1, so 0 stands for a list that was never enabled.
  m_enabledAs = ++enablings;
}

Ref<BlendListCamera>& CameraBrain::Solo() {
  static Ref<BlendListCamera> solo;
  return solo;
}

// A solo list wins; without one, the list enabled last does. The time starts again at 0 when
// another list goes live, and also when the same one was enabled anew, which its number shows.
void CameraBrain::Place() {
  BlendListCamera* live = Solo().Get();
  for (BlendListCamera* list : live ? std::vector<BlendListCamera*>{} : AllLive<BlendListCamera>()) {
    if (!live || list->m_enabledAs > live->m_enabledAs) live = list;
  }
  if (!live || live->shots.empty()) return;
  if (live != m_live.Get() || live->m_enabledAs != m_liveSince) {
    m_live = live;
    m_liveSince = live->m_enabledAs;
    m_time = 0;
  } else {
    m_time += Time().step;
  }
  Pose pose = PoseAt(*live, m_time);
  GetObject().SetPosition(pose.position);
  GetObject().SetRotation(pose.rotation);
  if (Camera* camera = GetObject().Get<Camera>()) camera->fieldOfView = pose.fieldOfView;
}

// The cart stops at both ends of the path. On parts of 3 and 4 units, position 5 uses up the first
// part and leaves 2, which puts it half way along the second.
void DollyCart::OnFrame() {
  if (path.empty()) return;
  float length = 0;
  for (std::size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
  position = std::clamp(position + speed * Time().step, 0.0f, length);
  float rest = position;
  Vec3 at = path.front();
  for (std::size_t i = 1; i < path.size() && rest > 0; ++i) {
    float part = glm::distance(path[i - 1], path[i]);
    // Two equal points make a part of length 0, by which rest must not be divided.
    at = part > 0 ? Lerp(path[i - 1], path[i], rest / part) : path[i];
    rest -= part;
  }
  GetObject().SetPosition(at);
}

}  // namespace engine
