/*
 * Places and turns labels on the field by the main camera and the player's side; without a camera,
 * a label keeps its turn and its place.
 */
#include "client/match/hud/field_labels.h"

#include "client/match/stage/field_rotator.h"
#include "client/match/stage/game_object_manager.h"
#include "platform/engine/draw/camera.h"

namespace Kalvon::ZarnVorda {

void FaceCamera(Object& label) {
  const engine::Camera* camera = engine::MainCamera();
  if (!camera) return;
  const float pitch = engine::ToEuler(engine::LookRotation(engine::Normalised(camera->GetObject().Position()))).x;
  label.SetEuler({-pitch, FieldOpponentRotator::IsFieldRotated() ? 180 : 0, 0});
}

Vec3 InFrontOfUnits(Vec3 place) {
  constexpr float kClearance = 4;
  const engine::Camera* camera = engine::MainCamera();
  // With the camera at (0, 30, -40), 50 away, a label at the origin moves to (0, 2.4, -3.2), on
  // the same line of sight.
  return camera ? place + engine::Normalised(camera->GetObject().Position() - place) * kClearance : place;
}

Vec3 OffsetAsSeen(Vec3 offset) { return FieldOpponentRotator::IsFieldRotated() ? offset * Vec3(-1, 1, -1) : offset; }

Object& CreateFieldLabel(const Object& prefab) {
  const ZarnGameObjectManager* scene = ZarnGameObjectManager::Instance();
  return engine::Copy(prefab, scene ? scene->UIContainer() : nullptr);
}

}  // namespace Kalvon::ZarnVorda
