#pragma once
// A gain shown as a swarm of icons that pop up at its source and fly into the counter that receives it:
//
//   start delay -> icons appear one by one -> each flies -> first arrival starts the count-up -> its end is the finish
//
// Without m_doValueIncreaseOnReach nothing counts, and so a run that has icons never reaches the finish.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class SpawnAndDirectVFX : public Component {
  DECLARE_FIELDS();

 public:
  // An amount or an end that is not positive leaves the former one.
  void Setup(int amountToSpawn);
  void Setup(int amountToSpawn, float endValueTarget, float currentValue);
  void Setup(int amount, std::function<void()> onComplete, bool disposeAfterFinish);
  void SetupFinishActions(std::function<void()> onComplete, bool disposeAfterFinish);
  void SetSpawnPosition(const Object& node) { SetSpawnPosition(node.Position()); }
  void SetSpawnPosition(Vec3 position) { m_spawnPivot->SetPosition(position); }

  virtual void SetupAndRun(int amount, std::function<void()> onComplete = {}, bool disposeAfterFinish = true);
  void SpawnAndFollowTarget();
  void HideSpawnedObjects();
  virtual void DestroySpawnedObjects();  // gives the run up, without its finish actions

  Event<> OnVFXAnimationFinishes;

 protected:
  void OnEnable() override { AutoSetTargetOnEnable(); }
  virtual void AutoSetTargetOnEnable() {}
  virtual void OnStartAnimation(std::function<void()> realStartAction);
  virtual void OnEachSpawnReachTarget(CanvasGroup& item, int itemIndex);
  virtual void PlayBumpAnimationOnTargetValue();
  virtual void ShowCountedValue(float value);
  virtual void OnFinishAnimation();
  void Bump(Object* node);

  virtual CanvasGroup* GetPrefab() { return m_prefab.Get(); }
  virtual Object* GetTarget() { return m_target.Get(); }
  virtual Object* GetTargetHolder() { return m_targetHolder.Get(); }
  virtual Text* GetTargetText() { return m_targetTextToIncrease.Get(); }

  Ref<engine::Canvas> m_canvasOverride;
  bool m_doOverrideSort = false;
  std::string m_overrideSortingLayerName = "Default";
  int m_overrideSortingOrder = 0;

  Ref<CanvasGroup> m_prefab;
  Ref<Object> m_spawnPivot;
  Vec3 m_spawnOffset{0};
  int m_amountOfObjectsSpawned = 0;
  bool m_doClamp = false;
  int m_spawnClampMaxTo = 35;
  bool m_queueOnStartAnimation = false;  // OnStartAnimation decides when the delay begins
  float m_startDelay = 1, m_spawnRatePerSpawnDelay = 0, m_spawnFadeInDuration = 0, m_spawnAndFollowDelay = 0;
  float m_randomPositionInCircleFactor = 1;
  Vec2 m_spawnFadeInScaleMinMaxRange{0.7f, 1.3f};

  Ref<Object> m_target;
  Vec3 m_targetOffset{0};
  float m_duration = 0, m_spawnFadeOutOnReachDuration = 0, m_midwayPercentagePosition = 0.3f;
  // Of each pair the first holds the bounds of x, the second those of y.
  Vec2 m_midwayOffsetRandomRangeMin{0}, m_midwayOffsetRandomRangeMax{0};
  Vec2 m_targetOffsetRandomRangeMin{0}, m_targetOffsetRandomRangeMax{0};
  engine::Ease m_movementEase = engine::Ease::OutQuad;

  bool m_doValueIncreaseOnReach = false, m_doValueIncreaseOnReachBump = false, m_forceIntValueIncreaseOnReach = false;
  Ref<Text> m_targetTextToIncrease;
  Ref<engine::Slider> m_targetSliderToIncrease;
  float m_currentIntervalValue = 0, m_endValueTarget = 0;

  bool m_doPlayBumpOnItemReachTarget = false;
  Ref<Object> m_targetHolder;
  Vec3 m_bumpAnimIntensity{0.03f}, m_maxScaleInBumpTarget{1};
  bool m_clampBumpIntensity = false;
  float m_clampIntensityDivider = 10, m_bumpAnimDuration = 0.1f;
  bool m_disposeActionAfterFinish = false;

 private:
  struct Sorting {
    bool overrides;
    std::string layer;
    int order;
  };

  void DelayedLogic();
  void SpawnAndFollowTargetLogic();
  void SequenceLogic(CanvasGroup& projectile, int itemIndex);
  std::vector<Vec3> GetRandomPathToTarget(const Object& target) const;
  void SmoothTargetValueToEnd();
  void RestoreSorting();

  std::optional<Sorting> m_initSorting;  // while the canvas is raised
  std::vector<Ref<CanvasGroup>> m_spawnedObjects;
  bool m_valueIncreaseOnReachStarted = false;
};

}  // namespace Kalvon::ZarnVorda
