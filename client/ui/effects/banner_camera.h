#pragma once
// A camera that draws only while a banner of the match is shown.

#include "client/engine.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

class GameBannerVFXCamera : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  Ref<engine::Camera> m_camera;
};

}  // namespace Kalvon::ZarnVorda
