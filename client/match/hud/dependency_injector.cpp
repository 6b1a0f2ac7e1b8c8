/*
 * Looks the preview up once, when the singleton awakes; Preview returns that result, or null while
 * there is no instance.
 */
#include "client/match/hud/dependency_injector.h"

#include "client/match/underlays/drop_preview.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(MatchDependencyInjector, MonoSingleton);

SelectorPreviewOverrider* MatchDependencyInjector::Preview() {
  return Instance() ? Instance()->m_preview.Get() : nullptr;
}

void MatchDependencyInjector::OnSingletonAwake() { m_preview = engine::FindFirst<SelectorPreviewOverrider>(); }

}  // namespace Kalvon::ZarnVorda
