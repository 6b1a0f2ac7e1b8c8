/*
 * Chooses which camera rig the match shows and fits cameras to the screen.
 * CinematicCameraController starts on the default rig, picks one opening as soon as game data
 * exists, and afterwards changes rigs when events are raised. GoLive is its usual switch: it makes
 * a rig the camera brain's solo. The real camera comes from GameplayManager, which finds it on
 * waking, so code that needs it has to wait for that manager or bear a null.
 */
#include "client/match/stage/match_cameras.h"

#include "client/match/stage/conversions.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"
#include "platform/engine/draw/renderers.h"
#include "platform/engine/draw/window.h"
#include "sim/rules/match_data.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Null before the manager exists, and also when the manager found no GameplayCamera as it woke.
engine::Camera* MatchCamera() { return GameplayManager::Instance() ? GameplayManager::Instance()->Camera() : nullptr; }

// The rig that was solo before is replaced but stays enabled; a caller that wants it off must do
// that itself.
void GoLive(engine::BlendListCamera& rig) {
  rig.SetEnabled(true);
  engine::CameraBrain::Solo() = rig;
}

}  // namespace

DEFINE_FIELDS(GameplayManager, MonoSingleton);

void GameplayManager::OnSingletonAwake() {
  // The search happens once, so a GameplayCamera added to the scene later is not picked up.
  if (const auto* marked = engine::FindFirst<GameplayCamera>()) m_camera = marked->Camera();
}

// ---- Which rig is live

DEFINE_FIELDS(CinematicCameraController, Component, m_initialCinematic, m_shortInitialCinematic,
              m_instantInitialCinematic, m_touchDownCinematic, m_endCinematic, m_defaultSettings, m_deactivateOnEnd,
              m_activateOnEnd, m_shouldTurnOnFog, m_minTimeForHide, m_timeForHide);

void CinematicCameraController::OnStart() {
  if (m_shouldTurnOnFog) engine::SceneFog().on = true;
  for (const Ref<Rig>& rig :
       {m_endCinematic, m_initialCinematic, m_touchDownCinematic, m_shortInitialCinematic, m_instantInitialCinematic}) {
    rig->SetEnabled(false);
  }
  GoLive(*m_defaultSettings);
  // Gathered once, here; EndOpening hides them. An object that gets the tag later is not among
  // them.
  for (Object* tagged : engine::FindByTag("HideOnEndCinematic")) m_taggedObjects.push_back(tagged);

  EventShowEndCinematic::OnRaised.Add(*this, [this](const auto&) { OnShowEndCinematic(); });
  EventShowTouchDownCinematic::OnRaised.Add(*this, [this](const auto& event) { OnShowTouchDownCinematic(event); });
  // The return goes to the instant opening's rig, not to m_defaultSettings, which
  // PlayInitialCinematic has switched off.
  EventReturnToDefaultCinematic::OnRaised.Add(*this, [this](const auto&) { GoLive(*m_instantInitialCinematic); });
}

// Asks again each frame until an opening has been chosen, since game data is null before the match
// has started. The longest opening that fits wins, and Instant is taken unchecked. With the start
// at 10, a full opening of 8 and a short one of 3, time 1.5 gives Full, 5 gives Short and 8 gives
// Instant.
void CinematicCameraController::OnFrame() {
  if (m_cinematicInit || !GameplayManager::Instance()) return;
  const ZarnGameData* game = QuantumHelper::GameData();
  if (!game) return;
  // The frame can't be null here, because the game data just came from it.
  const float now = ToFloat(QuantumHelper::CurrentFrame()->Globals().simulationTime);
  const float timeToStart = ToFloat(game->matchData->cinematicTime + game->matchData->matchWarmUpTime);
  if (!TryPlayInitialCinematic(EInitialCinematic::Full, now, timeToStart) &&
      !TryPlayInitialCinematic(EInitialCinematic::Short, now, timeToStart)) {
    PlayInitialCinematic(EInitialCinematic::Instant);
  }
}

// The last shot is where the camera stays, so its hold doesn't count: holds of 2, 3 and 5 seconds
// give 5. One shot or none gives 0. Writing i + 1 < size keeps the unsigned size from wrapping
// round when there are no shots.
float CinematicCameraController::GetCinematicsDuration(const Rig& rig) {
  float duration = 0;
  for (std::size_t i = 0; i + 1 < rig.shots.size(); ++i) duration += rig.shots[i].hold;
  return duration;
}

CinematicCameraController::Rig& CinematicCameraController::GetInitialCinematics(EInitialCinematic type) const {
  switch (type) {
    case EInitialCinematic::Full:
      return *m_initialCinematic;
    case EInitialCinematic::Short:
      return *m_shortInitialCinematic;
    case EInitialCinematic::Instant:
      return *m_instantInitialCinematic;
  }
  return *m_defaultSettings;
}

bool CinematicCameraController::TryPlayInitialCinematic(EInitialCinematic type, float simulationTime,
                                                        float timeToStart) {
  // An opening that would end exactly at the start still fits.
  const bool fits = simulationTime <= timeToStart - GetCinematicsDuration(GetInitialCinematics(type));
  if (fits) PlayInitialCinematic(type);
  return fits;
}

// The openings and the default go off first and the chosen one comes on last, as it is itself
// among those switched off. Setting m_cinematicInit ends the choosing in OnFrame.
void CinematicCameraController::PlayInitialCinematic(EInitialCinematic type) {
  for (const Ref<Rig>& rig : {m_initialCinematic, m_shortInitialCinematic, m_instantInitialCinematic}) {
    rig->SetEnabled(false);
  }
  m_defaultSettings->SetEnabled(false);
  Rig& chosen = GetInitialCinematics(type);
  GoLive(chosen);
  m_cinematicInit = true;
  Run(EndOpening(GetCinematicsDuration(chosen)));
}

Routine CinematicCameraController::EndOpening(float duration) {
  // A longer opening hides its things slightly before it ends, a short one exactly at its end.
  // With the defaults 0.5 and 0.2, 3 seconds wait 2.8, but 0.4 seconds wait the full 0.4. Keep
  // m_timeForHide no larger than m_minTimeForHide, or the wait could become negative.
  co_await engine::Seconds{duration > m_minTimeForHide ? duration - m_timeForHide : duration};
  SetShown(m_taggedObjects, false);
  engine::SceneFog().on = false;
  SetShown(m_deactivateOnEnd, false);
}

// Measures against the full opening, whichever one was played. With the start at 10, a full
// opening of 8 and time 1, there is 1 second to spare: 0.5 gives true, 1 gives false.
bool CinematicCameraController::WaitInitialCinematic(float simulationTime, float timeToStart,
                                                     float postCinematicTime) const {
  return postCinematicTime < timeToStart - GetCinematicsDuration(*m_initialCinematic) - simulationTime;
}

void CinematicCameraController::DisablePostProcessingCameraEffects() {
  // The action uses the camera without a check of its own, so the condition must hold first.
  Run(CoroutinesUtils::WaitCheckAndExecuteAction([] { return MatchCamera() != nullptr; },
                                                 [] { MatchCamera()->postProcessing = false; }));
}

// The scorer's position is read once, so the rig stays where he was at the event and looks at its
// own object. If the unit can't be found, the current rig stays live.
void CinematicCameraController::OnShowTouchDownCinematic(const EventShowTouchDownCinematic& event) {
  const ZarnUnit* scorer = QuantumHelper::FindUnit(EntityRefOf<ZarnUnit>::From(event.unit));
  if (!scorer) return;
  m_touchDownCinematic->GetObject().SetPosition(AsVector3(scorer->transform.position));
  m_touchDownCinematic->lookAt = m_touchDownCinematic->GetObject();
  GoLive(*m_touchDownCinematic);
}

// Unlike GoLive this leaves no rig solo: the end rig is merely enabled and the brain is free to
// choose among the enabled ones.
void CinematicCameraController::OnShowEndCinematic() {
  engine::CameraBrain::Solo() = nullptr;
  m_endCinematic->SetEnabled(true);
  SetShown(m_activateOnEnd, true);
}

// ---- The screen's shape

DEFINE_FIELDS(ZarnZoomCameraController, Component, m_camera, m_positionDeviceWithNotch, m_FOVDeviceWithNotch,
              m_ZoomDeviceAspect);

bool ZarnZoomCameraController::DeviceHasNotch() {
  // A safe area as high as the window counts as no notch; cut-outs at the sides alone go
  // unnoticed.
  return engine::Window::SafeArea().height < static_cast<float>(engine::Window::Size().y);
}

bool ZarnZoomCameraController::SlimDevice() const {
  // False without a camera, and also with the default m_ZoomDeviceAspect of 0, since no aspect is
  // below it.
  return MatchCamera() && MatchCamera()->Aspect() < m_ZoomDeviceAspect;
}

void ZarnZoomCameraController::OnStart() {
  const auto fit = [this] {
    if (!DeviceHasNotch() && !SlimDevice()) return;
    GetObject().SetLocalPosition(m_positionDeviceWithNotch);
    m_camera->fieldOfView = m_FOVDeviceWithNotch;
  };
  // The fitting waits for the manager because SlimDevice reads the camera from it.
  Run(CoroutinesUtils::WaitCheckAndExecuteAction(GameplayManager::HasInstance, fit, true));
}

DEFINE_FIELDS(CameraSizeScaler, MonoSingleton, m_gamePosition, m_gameCamerasRefs);

void CameraSizeScaler::OnFrame() {
  // PlaceCameras stored the size on waking, so this object itself is moved only after a later
  // change of size.
  if (engine::Window::Size() == m_resolution) return;
  GetObject().SetLocalPosition(m_gamePosition);
  PlaceCameras();
}

void CameraSizeScaler::PlaceCameras() {
  m_resolution = engine::Window::Size();
  for (const Ref<Object>& camera : m_gameCamerasRefs) camera->SetLocalPosition(m_gamePosition);
}

DEFINE_FIELDS(DollyCartController, Component, &DollyCartController::SetSpeed);

void DollyCartController::SetSpeed(float speed) {
  // An object without a cart ignores the speed.
  if (auto* cart = GetObject().Get<engine::DollyCart>()) cart->speed = speed;
}

DEFINE_FIELDS(GameplayCamera, Component, m_camera);

DEFINE_FIELDS(CoachViewer, Component, m_displayMode);

}  // namespace Kalvon::ZarnVorda
