#pragma once
// For the view of an entity that is no unit: of its graph's switches, the one is on that the entity's animator names.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class KalvonAnimatorData;
struct KalvonAnimator;

class KalvonAnimatorUpdater : public Component {
  DECLARE_FIELDS();

 public:
  void Show(const KalvonAnimatorData& data, std::size_t animation, int variant);

 private:
  void OnStart() override;
  void OnFrame() override;
  const KalvonAnimator* FindPlaying() const;

  std::string m_randomVariationParameter = "variant_id";
  std::string m_lastAnimation;  // empty: none
};

}  // namespace Kalvon::ZarnVorda
