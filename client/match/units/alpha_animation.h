#pragma once
// Fades images and texts between two alphas: in and out again, once or for ever.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class AlphaAnimation : public Component {
  DECLARE_FIELDS();

 public:
  enum class EStart { Default, OnAwake, Hidden };

  struct Configurations {
    RECORD(maxAlpha, minAlpha, timeToMaxAlpha, timeToMinAlpha, curve, loop, startType, maxToMinDelay, minToMaxDelay);
    float maxAlpha = 1, minAlpha = 0;
    float timeToMaxAlpha = 0.25f, timeToMinAlpha = 0.25f;
    engine::Curve curve;  // without keys: straight
    bool loop = true;
    EStart startType = EStart::Default;
    float maxToMinDelay = 0, minToMaxDelay = 0;
  };

  void StartTransition(bool targetMaxAlpha, bool forceInitialAlpha);  // from midway it takes its share of the time
  void StartDelay(float delay);                                       // then it fades the other way
  void TestShow() { StartTransition(true, true); }
  void TestHide() { StartTransition(false, true); }

  void SetAlpha(float alpha);
  float GetAlpha() const;

  // Of the present direction.
  float InitialAlpha() const { return m_targetMaxAlpha ? m_configurations.minAlpha : m_configurations.maxAlpha; }
  float TargetAlpha() const { return m_targetMaxAlpha ? m_configurations.maxAlpha : m_configurations.minAlpha; }
  float TimeToAlpha() const;

  std::vector<Ref<Image>> m_targets;
  std::vector<Ref<Text>> m_textTargets;
  Configurations m_configurations;

 private:
  enum class State { Idle, Fading, Waiting };

  void OnWake() override;
  void OnFrame() override;
  void EndFade();

  State m_state = State::Idle;
  bool m_targetMaxAlpha = false;
  float m_remainingTime = 0;
};

}  // namespace Kalvon::ZarnVorda
