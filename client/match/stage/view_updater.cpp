/*
 * Keeps the scene's views in step with the entities of the running match. OnGameStart subscribes
 * to the game's view updates, and each update compares the known views with the verified and the
 * current frame, creates what is missing, destroys what neither frame confirmed and moves the
 * rest. The views' own createBehaviour decides which of the two frames counts for them. Looks come
 * from UnityDB, so its assets must be in place before a view can be made.
 */
#include "client/match/stage/view_updater.h"

#include "client/match/stage/conversions.h"
#include "client/match/stage/unity_db.h"
#include "sim/schema/match_game.h"

namespace Kalvon::ZarnVorda {
namespace {

struct EntityPose {
  Vec3 position;
  engine::Quat rotation;
};

// Gives nothing without a frame, an entity or a transform. A 3D transform wins over a flat one,
// and the flat one is found by walking over its carriers and comparing addresses.
std::optional<EntityPose> PoseOf(Frame* frame, EntityRef reference) {
  Entity* entity = frame ? frame->Get(reference) : nullptr;
  if (!entity) return std::nullopt;
  if (const auto* solid = frame->Find<Transform3D>(entity)) {
    return EntityPose{AsVector3(solid->position), ToRotation(solid->rotation)};
  }
  std::optional<EntityPose> pose;
  frame->Each<Transform2D>([&](const Entity& carrier, const Transform2D& flat) {
    if (&carrier == entity) pose = EntityPose{ToWorld(flat.position), ToRotation(flat.rotation)};
  });
  return pose;
}

}  // namespace

DEFINE_FIELDS(EntityPrefabRoot, Component, interpolatePositionSpeed, interpolateRotationSpeed, createBehaviour);

EntityRefOf<ZarnUnit> EntityPrefabRoot::UnitRef() const { return EntityRefOf<ZarnUnit>::From(entityRef); }

void EntityPrefabViewUpdater::OnGameStart(Game& game) {
  // A high number left from an earlier game would silence the input warnings of a new one.
  m_lastVerifiedFrame = -1;
  m_viewUpdates =
      game.Callbacks().OnUpdateView.Add([this](Game& updated) { UpdateViews(static_cast<MatchGame&>(updated)); });
}

void EntityPrefabViewUpdater::OnGameDestroyed(Game&) {
  m_viewUpdates.End();
  DestroyViews();
}

EntityPrefabRoot* EntityPrefabViewUpdater::GetPrefab(EntityRef entity) const {
  for (const View& view : m_views) {
    if (view.root && view.root->entityRef == entity) return view.root.Get();
  }
  return nullptr;
}

void EntityPrefabViewUpdater::SetTeleportOnce() {
  // TeleportAlways must not be weakened here, because TeleportOnce turns into Interpolate after
  // the next update.
  if (interpolation == InterpolationBehaviour::Interpolate) interpolation = InterpolationBehaviour::TeleportOnce;
}

void EntityPrefabViewUpdater::UpdateViews(MatchGame& game) {
  if (game.CurrentFrame()) {
    CheckInputs(*game.VerifiedFrame());
    // The flags are cleared once before both passes, as each pass confirms just the views of its
    // own kind.
    for (View& view : m_views) view.confirmed = false;
    ConfirmViews(*game.VerifiedFrame(), EntityPrefabCreateBehaviour::Verified);
    ConfirmViews(*game.CurrentFrame(), EntityPrefabCreateBehaviour::NonVerified);
    // A view whose root is gone was skipped by the passes, so it is unconfirmed too and merely
    // drops out of the list. What remains has a root that Place can dereference.
    std::erase_if(m_views, [](const View& view) {
      if (view.root && !view.confirmed) Destroy(view.root->GetObject());
      return !view.confirmed;
    });
    for (const View& view : m_views) Place(*view.root, game);
  }
  if (interpolation == InterpolationBehaviour::TeleportOnce) interpolation = InterpolationBehaviour::Interpolate;
}

void EntityPrefabViewUpdater::CheckInputs(const Frame& verified) {
  // Views may be updated several times for one verified frame, and the warning should appear once.
  if (verified.Number() <= m_lastVerifiedFrame) return;
  m_lastVerifiedFrame = verified.Number();
  for (int player = 0; player < verified.PlayerCount(); ++player) {
    if (verified.PlayerInputFlags(player) != ReplacedByServer) continue;
    Logger::LogWarning("[F:{}] Verified frame: missing input for player {}", verified.Number(), player);
  }
}

// A view whose entity has changed its look stays unconfirmed, and goes at the end of the pass.
void EntityPrefabViewUpdater::ConfirmViews(Frame& frame, EntityPrefabCreateBehaviour kind) {
  frame.Each<Prefab>([&](Entity& entity, Prefab& prefab) {
    const EntityPrototype* prototype = prefab.current.Get();
    auto view = std::ranges::find_if(
        m_views, [&](const View& known) { return known.root && known.root->entityRef == entity.Ref(); });
    if (view != m_views.end()) {
      // The pass for the other frame decides about this view.
      if (view->root->createBehaviour != kind) return;
      view->confirmed = prototype && prototype->guid == view->root->assetGuid;
      if (view->confirmed) return;
    }
    // Reached without a view or with an outdated one. If the new look is of the other kind,
    // nothing is made now: its view follows in a later update, when the old one no longer stands
    // in the way.
    CreatePrefab(frame, entity, prototype, kind);
  });
}

void EntityPrefabViewUpdater::CreatePrefab(Frame& frame, Entity& entity, const EntityPrototype* prototype,
                                           EntityPrefabCreateBehaviour kind) {
  const auto* asset = UnityDB::FindAsset<EntityPrefabAsset>(prototype);
  // A null prototype ends here as well, since FindAsset answers null for it.
  if (!asset || asset->prefab->root->Get<EntityPrefabRoot>()->createBehaviour != kind) return;
  try {
    const Object& source = *asset->prefab->root;
    // The copy starts at the entity's pose; otherwise Place would let it glide in from wherever
    // the template stands.
    const std::optional<EntityPose> pose = PoseOf(&frame, entity.Ref());
    Object& object = pose ? Copy(source, pose->position, pose->rotation) : Copy(source);
    auto* root = object.Get<EntityPrefabRoot>();
    root->assetGuid = prototype->guid;
    root->entityRef = entity.Ref();
    m_views.push_back({root, true});
  } catch (...) {
    Logger::LogException(std::current_exception(), "Error on instantiate prefab Quantum GUID: {}", prototype->guid);
  }
}

void EntityPrefabViewUpdater::Place(EntityPrefabRoot& view, MatchGame& game) const {
  std::optional<EntityPose> pose = PoseOf(game.CurrentFrame(), view.entityRef);
  if (!pose) return;
  // Position is first blended between two ticks: from x 4 to x 8 with a factor of 0.25 it becomes
  // 5. An entity that is new in the current frame has no earlier pose and uses the current one.
  // Rotation skips this step.
  if (const std::optional<EntityPose> before = PoseOf(game.PreviousFrame(), view.entityRef)) {
    pose->position = engine::Lerp(before->position, pose->position, game.InterpolationFactor());
  }

  Object& object = view.GetObject();
  // The share of the remaining way covered in this update: 0.1 seconds of smoothing and a step of
  // 0.02 give 0.2. A share of 1 jumps to the goal, which is how both teleport modes and a
  // smoothing of 0 work.
  const auto share = [&](float seconds) {
    return interpolation == InterpolationBehaviour::Interpolate && seconds > 0 ? engine::Time().step / seconds : 1;
  };
  object.SetPosition(engine::Lerp(object.Position(), pose->position, share(view.interpolatePositionSpeed)));
  object.SetRotation(engine::Blend(object.Rotation(), pose->rotation, share(view.interpolateRotationSpeed)));
}

void EntityPrefabViewUpdater::DestroyViews() {
  // The list is emptied before the first Destroy, so a second call finds nothing left to destroy.
  for (const View& view : std::exchange(m_views, {})) {
    if (view.root) Destroy(view.root->GetObject());
  }
}

}  // namespace Kalvon::ZarnVorda
