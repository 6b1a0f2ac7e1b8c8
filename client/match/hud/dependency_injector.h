#pragma once
// Hands out what several pieces of the match scene share, so that none has to search for it.

#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

class SelectorPreviewOverrider;

class MatchDependencyInjector : public MonoSingleton<MatchDependencyInjector> {
  DECLARE_FIELDS();

 public:
  static SelectorPreviewOverrider* Preview();  // null where no card can be dropped

 private:
  void OnSingletonAwake() override;

  Ref<SelectorPreviewOverrider> m_preview;
};

}  // namespace Kalvon::ZarnVorda
