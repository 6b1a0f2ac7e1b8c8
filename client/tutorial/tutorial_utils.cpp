#include "client/tutorial/tutorial_utils.h"

#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/tutorial_manager.h"

namespace Kalvon::ZarnVorda {
namespace {

template <class Test>
bool AnyFirstRunTutorial(Test test) {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core || !core->TutorialManager() || !core->GameData()) return false;
  std::string ids;
  if (!TryGetString(core->GameData()->general.sourceData, "supportedCSVTutorialIDs", ids,
                    base::EOnNotFound::LogError)) {
    return false;
  }
  return std::ranges::any_of(base::Split(ids, ','), [&](auto id) { return test(*core->TutorialManager(), id); });
}

}  // namespace

bool TutorialUtils::OnFtue() {
  return AnyFirstRunTutorial([](const auto& tutorials, auto id) { return tutorials.IsTutorialInProgress(id); });
}

bool TutorialUtils::IsFtueComplete() {
  if (SDK::Core::Instance() && SDK::Core::Instance()->Config().skipTutorials) return true;  // nothing waits for it
  return AnyFirstRunTutorial([](const auto& tutorials, auto id) { return tutorials.IsTutorialCompleted(id); });
}

bool TutorialUtils::IsFTUETutorialID(std::string_view tutorialId) {
  return AnyFirstRunTutorial([&](const auto&, auto id) { return id == tutorialId; });
}

}  // namespace Kalvon::ZarnVorda
