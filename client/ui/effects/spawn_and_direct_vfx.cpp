/*
 * Runs a swarm of icons from its setup to its finish. The Setup overloads only store amounts,
 * values and finish actions, so they come before SpawnAndFollowTarget, whose delayed step copies
 * the prefab and gives each copy its own chain of tweens. Those chains meet again in
 * OnEachSpawnReachTarget, where icon 0 starts the one count that they share. m_spawnedObjects
 * holds the icons that have not yet faded out, and m_initSorting the canvas order to give back,
 * both at the finish and when the run is given up.
 */
#include "client/ui/effects/spawn_and_direct_vfx.h"

#include <glm/vector_relational.hpp>

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {
namespace {

// Each argument is a lower and an upper bound for one axis, not a corner: {-50, 50} and {0, 100}
// give an x from -50 to 50 and a y from 0 to 100.
Vec3 RandomFlightOffset(Vec2 boundsOfX, Vec2 boundsOfY) {
  return {engine::RandomFloat(boundsOfX.x, boundsOfX.y), engine::RandomFloat(boundsOfY.x, boundsOfY.y), 0};
}

}  // namespace

DEFINE_FIELDS(SpawnAndDirectVFX, Component, m_canvasOverride, m_doOverrideSort, m_overrideSortingLayerName,
              m_overrideSortingOrder, m_prefab, m_spawnPivot, m_spawnOffset, m_targetOffset, m_spawnRatePerSpawnDelay,
              m_spawnAndFollowDelay, m_duration, m_amountOfObjectsSpawned, m_queueOnStartAnimation, m_target,
              m_midwayPercentagePosition, m_midwayOffsetRandomRangeMin, m_midwayOffsetRandomRangeMax,
              m_targetOffsetRandomRangeMin, m_targetOffsetRandomRangeMax, m_movementEase, m_startDelay,
              m_randomPositionInCircleFactor, m_spawnFadeInDuration, m_spawnFadeInScaleMinMaxRange,
              m_spawnFadeOutOnReachDuration, m_doClamp, m_spawnClampMaxTo, m_doValueIncreaseOnReach,
              m_doValueIncreaseOnReachBump, m_forceIntValueIncreaseOnReach, m_targetTextToIncrease,
              m_targetSliderToIncrease, m_doPlayBumpOnItemReachTarget, m_targetHolder, m_bumpAnimIntensity,
              m_maxScaleInBumpTarget, m_clampBumpIntensity, m_clampIntensityDivider, m_bumpAnimDuration,
              m_disposeActionAfterFinish);

void SpawnAndDirectVFX::Setup(int amountToSpawn) {
  if (amountToSpawn > 0) m_amountOfObjectsSpawned = amountToSpawn;
  // The limit also falls on an amount kept from before: 50 becomes 35 under a limit of 35.
  if (m_doClamp) m_amountOfObjectsSpawned = std::min(m_amountOfObjectsSpawned, m_spawnClampMaxTo);
}

void SpawnAndDirectVFX::Setup(int amountToSpawn, float endValueTarget, float currentValue) {
  Setup(amountToSpawn);
  if (endValueTarget > 0) m_endValueTarget = endValueTarget;
  // Taken as it is, unlike the end, because a count may well begin at zero.
  m_currentIntervalValue = currentValue;
}

void SpawnAndDirectVFX::Setup(int amount, std::function<void()> onComplete, bool disposeAfterFinish) {
  Setup(amount);
  SetupFinishActions(std::move(onComplete), disposeAfterFinish);
}

void SpawnAndDirectVFX::SetupFinishActions(std::function<void()> onComplete, bool disposeAfterFinish) {
  // Without an action the dispose flag keeps its former value too. Actions add up: unless they are
  // disposed of, those of earlier runs are raised again.
  if (!onComplete) return;
  OnVFXAnimationFinishes.Add(*this, std::move(onComplete));
  m_disposeActionAfterFinish = disposeAfterFinish;
}

void SpawnAndDirectVFX::SetupAndRun(int amount, std::function<void()> onComplete, bool disposeAfterFinish) {
  Setup(amount, std::move(onComplete), disposeAfterFinish);
  SpawnAndFollowTarget();
}

void SpawnAndDirectVFX::SpawnAndFollowTarget() {
  // Queued, the delay begins when OnStartAnimation runs the action it is handed; otherwise it
  // begins at once, whatever an override does.
  if (m_queueOnStartAnimation) return OnStartAnimation([this] { DelayedLogic(); });
  OnStartAnimation(nullptr);
  DelayedLogic();
}

void SpawnAndDirectVFX::OnStartAnimation(std::function<void()> realStartAction) {
  // A run that starts while the canvas is still raised must not save the raised values as the ones
  // to restore.
  if (m_canvasOverride && m_doOverrideSort && !m_initSorting) {
    engine::Canvas& canvas = *m_canvasOverride;
    m_initSorting = Sorting{std::exchange(canvas.overrideSorting, true),
                            std::exchange(canvas.sortingLayer, m_overrideSortingLayerName),
                            std::exchange(canvas.sortingOrder, m_overrideSortingOrder)};
  }
  RunIfSet(realStartAction);
}

void SpawnAndDirectVFX::DelayedLogic() {
  engine::After(*this, m_startDelay, [this] { SpawnAndFollowTargetLogic(); }).RealTime();
}

void SpawnAndDirectVFX::SpawnAndFollowTargetLogic() {
  const CanvasGroup* prefab = GetPrefab();
  // With nothing to fly no arrival would ever start the count, so the finish is called here to run
  // the waiting actions and restore the canvas.
  if (m_amountOfObjectsSpawned <= 0 || !GetTarget() || !prefab) return OnFinishAnimation();
  for (int index = 0; index < m_amountOfObjectsSpawned; ++index) {
    CanvasGroup& icon = engine::Copy(*prefab, m_spawnPivot);
    icon.GetObject().SetPosition(m_spawnPivot->Position() + m_spawnOffset);
    icon.SetActive(true);
    m_spawnedObjects.push_back(icon);
    SequenceLogic(icon, index);
  }
}

void SpawnAndDirectVFX::SequenceLogic(CanvasGroup& projectile, int itemIndex) {
  Object& icon = projectile.GetObject();
  projectile.alpha = 0;
  icon.SetLocalScale(Vec3(0));
  const float scale = engine::RandomFloat(m_spawnFadeInScaleMinMaxRange.x, m_spawnFadeInScaleMinMaxRange.y);
  engine::Sequence appearance(icon);
  // The wait grows with the index. With 0.1 s per icon, a fade-in of 0.2 s and a follow delay of
  // 0.5 s, icon 3 sets off after 0.3 + 0.2 + 0.5 = 1 s.
  appearance.AppendInterval(itemIndex * m_spawnRatePerSpawnDelay);
  appearance.Append(engine::FadeTo(projectile, 1, m_spawnFadeInDuration));
  appearance.Join(engine::ScaleTo(icon, Vec3(scale), m_spawnFadeInDuration));
  appearance.Join(engine::MoveLocalTo(icon, Vec3(engine::RandomInCircle() * m_randomPositionInCircleFactor, 0),
                                      m_spawnFadeInDuration));
  appearance.AppendInterval(m_spawnAndFollowDelay);
  // The component may be gone before the icon sets off or arrives, so the Ref is tested at both
  // moments.
  appearance.OnEnd([self = Ref(this), &projectile, itemIndex] {
    if (!self) return;
    auto arrive = [self, &projectile, itemIndex] {
      if (self) self->OnEachSpawnReachTarget(projectile, itemIndex);
    };
    const Object* target = self->GetTarget();
    // A target that vanished in the meantime counts as reached, so that the icon still fades and
    // icon 0 still starts the count.
    if (!target) return arrive();
    engine::AlongPath(projectile.GetObject(), self->GetRandomPathToTarget(*target), self->m_duration)
        .SetEase(self->m_movementEase)
        .OnEnd(arrive);
  });
}

// Two curves that meet in a point beside the straight line. The first leaves level and arrives upright: the arc.
std::vector<Vec3> SpawnAndDirectVFX::GetRandomPathToTarget(const Object& target) const {
  using engine::Lerp;
  const Vec3 start = m_spawnPivot->Position() + m_spawnOffset;
  const Vec3 end = target.Position() + m_targetOffset +
                   RandomFlightOffset(m_targetOffsetRandomRangeMin, m_targetOffsetRandomRangeMax);
  const Vec3 middle = Lerp(start, end, m_midwayPercentagePosition) +
                      RandomFlightOffset(m_midwayOffsetRandomRangeMin, m_midwayOffsetRandomRangeMax);
  const Vec3 a = Lerp(start, middle, 0.3f), b = Lerp(start, middle, 0.7f);
  // Each curve is listed as its end and then its two control points; the start only shapes the
  // first one. From (0, 0) to (100, 100) with a midway share of 0.3 and no random offsets, middle
  // is (30, 30), its controls (9, 0) and (30, 21), those of the second curve (51, 51) and (79,
  // 79).
  return {middle, {a.x, start.y, a.z}, {middle.x, b.y, b.z}, end, Lerp(middle, end, 0.3f), Lerp(middle, end, 0.7f)};
}

void SpawnAndDirectVFX::OnEachSpawnReachTarget(CanvasGroup& item, int itemIndex) {
  engine::FadeTo(item, 0, m_spawnFadeOutOnReachDuration).OnEnd([self = Ref(this), &item] {
    item.SetActive(false);
    if (self) std::erase(self->m_spawnedObjects, Ref(item));
    engine::Destroy(item.GetObject(), 0.1f);
  });
  if (m_doPlayBumpOnItemReachTarget) Bump(GetTargetHolder());
  // Icon 0 has no wait of its own, so its arrival stands for the first one.
  if (itemIndex == 0) SmoothTargetValueToEnd();
  PlayBumpAnimationOnTargetValue();
}

void SpawnAndDirectVFX::PlayBumpAnimationOnTargetValue() {
  if (m_doValueIncreaseOnReachBump && GetTargetText()) Bump(&GetTargetText()->GetObject());
}

void SpawnAndDirectVFX::Bump(Object* node) {
  // Under the clamp a node that is above the limit on even one axis is left alone, which keeps
  // quick arrivals from swelling it further.
  if (!node || (m_clampBumpIntensity && glm::any(glm::greaterThan(node->LocalScale(), m_maxScaleInBumpTarget)))) return;
  // More icons mean weaker bumps: a divider of 10 gives 40 icons a share of 0.25, but 5 icons a
  // share of 2.
  const float share = m_clampBumpIntensity ? m_clampIntensityDivider / m_amountOfObjectsSpawned : 1;
  // A bump cut short leaves the node at an odd scale; the closing tween brings it to 1, which
  // therefore has to be its resting scale.
  engine::KillTweens(*node);
  engine::PunchScale(*node, m_bumpAnimIntensity * share, m_bumpAnimDuration)
      .OnEnd([node, seconds = m_bumpAnimDuration] { engine::ScaleTo(*node, Vec3(1), seconds); });
}

void SpawnAndDirectVFX::SmoothTargetValueToEnd() {
  // Only one count runs at a time. It lasts as long as the icons take to appear: 20 icons at 0.1 s
  // make 2 s.
  if (!m_doValueIncreaseOnReach || std::exchange(m_valueIncreaseOnReachStarted, true)) return;
  engine::NumberTo(*this, m_currentIntervalValue, m_endValueTarget, m_spawnRatePerSpawnDelay * m_amountOfObjectsSpawned,
                   [this](float value) { ShowCountedValue(value); })
      .OnEnd([this] {
        // Both are set before the finish actions run, so that one which starts another run can
        // count on from the value reached.
        m_valueIncreaseOnReachStarted = false;
        m_currentIntervalValue = m_endValueTarget;
        OnFinishAnimation();
      });
}

void SpawnAndDirectVFX::ShowCountedValue(float value) {
  // Halves go to the even neighbour: 2.5 is shown as 2 and 3.5 as 4.
  SetText(GetTargetText(),
          m_forceIntValueIncreaseOnReach ? std::to_string(engine::RoundHalfToEven(value)) : fmt::format("{}", value));
  if (m_targetSliderToIncrease) m_targetSliderToIncrease->SetValue(value);
}

void SpawnAndDirectVFX::OnFinishAnimation() {
  OnVFXAnimationFinishes.Raise();
  // Cleared only after the raise, or the actions would be lost unheard.
  if (m_disposeActionAfterFinish) OnVFXAnimationFinishes.Clear();
  RestoreSorting();
}

void SpawnAndDirectVFX::RestoreSorting() {
  // Emptying the saved state makes a second call harmless and lets the next run save afresh.
  const std::optional<Sorting> sorting = std::exchange(m_initSorting, std::nullopt);
  if (!sorting || !m_canvasOverride) return;
  m_canvasOverride->overrideSorting = sorting->overrides;
  m_canvasOverride->sortingLayer = sorting->layer;
  m_canvasOverride->sortingOrder = sorting->order;
}

// Only fades the icons: they stay in the list, and the run goes on to its finish.
void SpawnAndDirectVFX::HideSpawnedObjects() {
  for (const Ref<CanvasGroup>& icon : m_spawnedObjects) {
    if (icon) engine::FadeTo(*icon, 0, m_spawnFadeOutOnReachDuration);
  }
}

void SpawnAndDirectVFX::DestroySpawnedObjects() {
  // The list is emptied before the loop, so that nothing done to an icon can change what is being
  // walked through.
  for (const Ref<CanvasGroup>& icon : std::exchange(m_spawnedObjects, {})) {
    if (icon) engine::Destroy(icon->GetObject());
  }
  engine::KillTweens(*this);
  // The count was stopped short of its end, where this is otherwise reset; left true, it would
  // keep later runs from counting.
  m_valueIncreaseOnReachStarted = false;
  if (m_disposeActionAfterFinish) OnVFXAnimationFinishes.Clear();
  RestoreSorting();
}

}  // namespace Kalvon::ZarnVorda
