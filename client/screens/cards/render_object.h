#pragma once
// A camera that takes the picture of one object, which is put before it for that and then put back.

#include <filesystem>

#include "client/engine.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

class RenderObject : public Component {
  DECLARE_FIELDS();

 public:
  struct Pose {
    Vec3 positionOffset{0, 0, 1};  // from the camera
    Vec3 rotation{0}, scale{1};
  };

  // On an object of its own, which the caller destroys. A layer outside 0 to 31 is an exception.
  static RenderObject& MakeSnapshotCamera(int layer, std::string name);
  static RenderObject& MakeSnapshotCamera(std::string_view layerName, std::string name);

  // A piece of a screen is drawn with one pixel for each of its units. A template is an exception.
  engine::Picture TakeObjectSnapshot(Object& object, int width, int height);
  engine::Picture TakeObjectSnapshot(Object& object, Colour background, const Pose& pose, int width, int height);
  engine::Picture TakeSnapshot(Colour background, int width, int height);

  // Without a name it is called after the time; without a directory it lies in Snapshots, beside the player's data.
  static std::filesystem::path SavePNG(const engine::Picture& picture, std::string_view filename,
                                       std::filesystem::path directory = {});
  static std::string SanitizeFilename(std::string_view dirty);

 private:
  Ref<engine::Camera> m_camera;
  Ref<Object> m_canvas;
};

}  // namespace Kalvon::ZarnVorda
