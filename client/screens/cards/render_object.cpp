/*
 * Takes a still picture of one object with a camera that stays disabled and renders on request.
 * The factory builds the camera with a world-space canvas under it; a snapshot then moves the
 * object to their layer, places it relative to the camera, renders into a temporary target and
 * reads the pixels. A guard object on the stack undoes the layer, parent and transform changes on
 * return or exception. Saving is separate: it cleans the name, encodes PNG and writes the file.
 */
#include "client/screens/cards/render_object.h"

#include <fmt/chrono.h>

#include "platform/base/date_time.h"
#include "platform/base/file.h"
#include "platform/engine/services/device.h"

namespace Kalvon::ZarnVorda {
namespace {

// Half of the camera's view in world units, so a picture spans 40 units from bottom to top,
// whatever its pixel height.
constexpr float kSnapshotHalfHeight = 20;

// Puts the object back as it was, whatever happens meanwhile.
class ObjectStateSnapshot {
 public:
  explicit ObjectStateSnapshot(Object& object)
      : m_object(object),
        m_parent(object.Parent()),
        m_index(object.SiblingIndex()),
        m_position(object.LocalPosition()),
        m_scale(object.LocalScale()),
        m_rotation(object.LocalRotation()) {}

  void MoveToLayer(Object& object, int layer) {
    // The exchange stores the old layer while setting the new one, and the recursion covers the
    // children, since the camera sees one layer only.
    m_layers.emplace_back(&object, std::exchange(object.layer, layer));
    for (int i = 0; i < object.ChildCount(); ++i) MoveToLayer(*object.Child(i), layer);
  }

  ~ObjectStateSnapshot() {
    for (auto [object, layer] : m_layers) object->layer = layer;
    // The parent comes first: the sibling index and the local values have their meaning only under
    // it.
    m_object.SetParent(m_parent, engine::Keep::Local);
    m_object.SetSiblingIndex(m_index);
    m_object.SetLocalPosition(m_position);
    m_object.SetLocalScale(m_scale);
    m_object.SetLocalRotation(m_rotation);
  }

 private:
  Object& m_object;
  Object* m_parent;
  int m_index;
  Vec3 m_position, m_scale;
  engine::Quat m_rotation;
  std::vector<std::pair<Object*, int>> m_layers;
};

}  // namespace

DEFINE_FIELDS(RenderObject, Component);

RenderObject& RenderObject::MakeSnapshotCamera(std::string_view layerName, std::string name) {
  return MakeSnapshotCamera(engine::LayerByName(layerName), std::move(name));
}

RenderObject& RenderObject::MakeSnapshotCamera(int layer, std::string name) {
  if (layer < 0 || layer > 31) throw std::out_of_range("layer argument must specify a valid layer between 0 and 31");
  Object& object = engine::CreateObject(std::move(name));
  engine::Camera& camera = object.Add<engine::Camera>();
  camera.SetEnabled(false);
  // The layers are a bit mask: layer 5 gives 32, so nothing on another layer gets into the
  // picture.
  camera.layers = 1u << layer;
  camera.orthographic = true;
  camera.orthographicSize = kSnapshotHalfHeight;

  Object& canvas = engine::CreateObject("Canvas", object);
  canvas.layer = layer;
  canvas.SetActive(false);  // until it has its mode: any other would fit itself to the screen
  canvas.Add<Rect>();
  canvas.Add<engine::Canvas>().mode = engine::Canvas::Mode::World;
  canvas.SetActive(true);

  RenderObject& snapshots = object.Add<RenderObject>();
  snapshots.m_camera = camera;
  snapshots.m_canvas = canvas;
  return snapshots;
}

engine::Picture RenderObject::TakeObjectSnapshot(Object& object, int width, int height) {
  return TakeObjectSnapshot(object, {0, 0, 0, 0}, Pose(), width, height);
}

engine::Picture RenderObject::TakeObjectSnapshot(Object& object, Colour background, const Pose& pose, int width,
                                                 int height) {
  if (!object.InScene()) throw std::invalid_argument("The object must be an instance in a scene, not a template");
  ObjectStateSnapshot before(object);
  before.MoveToLayer(object, m_canvas->layer);
  if (object.GetRect()) {
    // At a height of 400 the scale is 40 / 400 = 0.1, so 400 canvas units fill the 40 world units
    // of the view.
    m_canvas->SetLocalScale(Vec3(2 * kSnapshotHalfHeight / height));
    object.SetParent(m_canvas, engine::Keep::Local);
  }
  // Placed after the change of parent, which with Keep::Local would otherwise move it again in the
  // world.
  object.SetPosition(GetObject().Position() + pose.positionOffset);
  object.SetEuler(pose.rotation);
  object.SetLocalScale(pose.scale);
  return TakeSnapshot(background, width, height);
}

engine::Picture RenderObject::TakeSnapshot(Colour background, int width, int height) {
  m_camera->background = background;
  m_camera->target = engine::TemporaryTarget(width, height);
  m_camera->Render();
  return std::exchange(m_camera->target, nullptr)->Read();
}

std::filesystem::path RenderObject::SavePNG(const engine::Picture& picture, std::string_view filename,
                                            std::filesystem::path directory) {
  if (directory.empty()) directory = engine::Device::PersistentFolder() / "Snapshots";
  std::string name = SanitizeFilename(filename);
  if (name.empty()) {
    const std::int64_t now = base::ToLocalTime(base::DateTime::Now()).milliseconds;
    // The time is already shifted to local, so gmtime must not shift it again. The remainder is
    // padded to three digits with a 0 after it: 7 ms ends as 0070.
    name = fmt::format("{:%Y-%m-%d-%H-%M-%S}-{:03}0", fmt::gmtime(now / 1000), now % 1000);
  }
  const std::filesystem::path file = directory / (name + ".png");
  const std::vector<std::byte> png = engine::EncodePng(picture);
  if (!base::WriteFile(file, {reinterpret_cast<const char*>(png.data()), png.size()})) {
    throw std::runtime_error("Cannot write " + file.string());
  }
  return file;
}

// Each run of what no file name may hold becomes one underscore, and so do the dots at the end.
std::string RenderObject::SanitizeFilename(std::string_view dirty) {
  // For a name of dots only, or an empty one, npos + 1 wraps to 0 and every character counts as a
  // trailing dot: "..." gives "_", "a//b.." gives "a_b_", and an empty name stays empty, which
  // makes SavePNG use the time.
  const std::size_t dots = dirty.find_last_not_of('.') + 1;
  std::string clean;
  bool inRun = false;
  for (std::size_t i = 0; i < dirty.size(); ++i) {
    const bool unfit = dirty[i] == '/' || dirty[i] == '\0' || i >= dots;
    if (!unfit || !inRun) clean += unfit ? '_' : dirty[i];
    inRun = unfit;
  }
  return clean;
}

}  // namespace Kalvon::ZarnVorda
