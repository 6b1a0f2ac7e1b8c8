#pragma once
// The match has one camera. Rigs say where it stands; this chooses the rig.
//
//   default --> opening (as long as the time before the kick-off allows) --> play <--> touchdown shot
//                                                                             '--> end of the match

#include "client/app/core/singleton.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

struct EventShowTouchDownCinematic;

class GameplayCamera : public Component {
  DECLARE_FIELDS();

 public:
  engine::Camera* Camera() const { return m_camera.Get(); }

 private:
  Ref<engine::Camera> m_camera;
};

// Holds the match's camera for whoever needs it.
class GameplayManager : public MonoSingleton<GameplayManager> {
  DECLARE_FIELDS();

 public:
  engine::Camera* Camera() const { return m_camera.Get(); }

 private:
  void OnSingletonAwake() override;
  Ref<engine::Camera> m_camera;
};

enum class EInitialCinematic { Full, Short, Instant };

class CinematicCameraController : public Component {
  DECLARE_FIELDS();

 public:
  using Rig = engine::BlendListCamera;

  static float GetCinematicsDuration(const Rig& rig);  // until its last shot begins
  Rig& GetInitialCinematics(EInitialCinematic type) const;
  bool TryPlayInitialCinematic(EInitialCinematic type, float simulationTime, float timeToStart);  // if it still fits
  void PlayInitialCinematic(EInitialCinematic type);
  bool WaitInitialCinematic(float simulationTime, float timeToStart, float postCinematicTime) const;
  void DisablePostProcessingCameraEffects();

 private:
  void OnStart() override;
  void OnFrame() override;
  Routine EndOpening(float duration);
  void OnShowTouchDownCinematic(const EventShowTouchDownCinematic& event);
  void OnShowEndCinematic();

  Ref<Rig> m_initialCinematic, m_shortInitialCinematic, m_instantInitialCinematic;
  Ref<Rig> m_touchDownCinematic, m_endCinematic, m_defaultSettings;
  std::vector<Ref<Object>> m_deactivateOnEnd;  // of the opening
  std::vector<Ref<Object>> m_activateOnEnd;    // of the match
  bool m_shouldTurnOnFog = false;
  float m_minTimeForHide = 0.5f, m_timeForHide = 0.2f;

  std::vector<Ref<Object>> m_taggedObjects;
  bool m_cinematicInit = false;
};

// The places of the next two count from their parents, which turn with the field.

// Keeps the whole field in the picture on a slim screen, or one with a notch.
class ZarnZoomCameraController : public Component {
  DECLARE_FIELDS();

 public:
  static bool DeviceHasNotch();
  bool SlimDevice() const;

 private:
  void OnStart() override;

  Ref<engine::VirtualCamera> m_camera;
  Vec3 m_positionDeviceWithNotch{0};
  float m_FOVDeviceWithNotch = 40, m_ZoomDeviceAspect = 0;
};

// Puts cameras back at their place when the screen changes its size.
class CameraSizeScaler : public MonoSingleton<CameraSizeScaler> {
  DECLARE_FIELDS();

 private:
  void OnSingletonAwake() override { PlaceCameras(); }
  void OnFrame() override;
  void PlaceCameras();

  Vec3 m_gamePosition{0};
  std::vector<Ref<Object>> m_gameCamerasRefs;
  engine::IVec2 m_resolution{0};
};

class DollyCartController : public Component {
  DECLARE_FIELDS();

 public:
  void SetSpeed(float speed);
};

enum class CoachDisplayMode { BallRunner, Blocker, Blitzer, Tackler, Interceptor, PassReceiver, Formation };

class CoachViewer : public Component {
  DECLARE_FIELDS();

 public:
  CoachDisplayMode DisplayMode() const { return m_displayMode; }

 private:
  CoachDisplayMode m_displayMode = CoachDisplayMode::BallRunner;
};

}  // namespace Kalvon::ZarnVorda
