/*
 * Decides on an update tick whether a first-run tutorial must start, and then ends its own tick
 * subscription. Initialize has to come first, because it stores the core that the checks use. The
 * derived class replaces the check: it takes the id from the configuration or else from the game
 * data, and one completed tutorial of the supported list is enough to start none.
 */
#include "game/tutorial/tutorial_starter.h"

#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {

void TutorialStarter::Initialize(SDK::Core& core) {
  m_core = &core;
  m_ticks = core.OnUpdateTickEvent.Add([this](auto&&...) {
    if (m_core->TutorialManager()->CanExecuteTutorialTick()) CheckFTUE();
  });
}

void TutorialStarter::CheckFTUE() { StartUnlessDone("FTUE", m_core->TutorialManager()->IsTutorialCompleted("FTUE")); }

void TutorialStarter::StartUnlessDone(const std::string& tutorialId, bool isDone) {
  // Ends the ticks before anything starts, so that no later tick decides again, whichever way this
  // one goes.
  FinishCheckFTUE();
  if (isDone) return base::Logger::Log("Tutorial: FTUE already executed, finishing FTUE initializer routine");
  base::Logger::Log("Tutorial: Starting {}, removing ftue init routine", tutorialId);
  m_core->TutorialManager()->StartTutorial(tutorialId, false);
}

std::vector<std::string> ZarnTutorialStarter::SupportedTutorialIDs() {
  const SDK::GameData* gameData = CurrentTutorialManager() ? SDK::Core::Instance()->GameData() : nullptr;
  std::string ids;
  if (!gameData ||
      !TryGetString(gameData->general.sourceData, "supportedCSVTutorialIDs", ids, base::EOnNotFound::LogError)) {
    return {};
  }
  const std::vector<std::string_view> pieces = base::Split(ids, ',');
  // The pieces are only views, so they become strings of their own before ids goes away.
  return {pieces.begin(), pieces.end()};
}

bool ZarnTutorialStarter::OnFtue() {
  const SDK::Tutorial* current = CurrentTutorialManager() ? CurrentTutorialManager()->CurrentTutorial() : nullptr;
  return current && std::ranges::count(SupportedTutorialIDs(), current->Id()) > 0;
}

bool ZarnTutorialStarter::IsFTUEComplete() {
  // Without a tutorial manager the list is empty, so the lambda is not called and needs no null
  // check.
  return std::ranges::any_of(SupportedTutorialIDs(),
                             [](const std::string& id) { return CurrentTutorialManager()->IsTutorialCompleted(id); });
}

void ZarnTutorialStarter::CheckFTUE() {
  if (OnFtue()) return FinishCheckFTUE();  // it was resumed
  StartUnlessDone(GetStartingFTUE(), IsFTUEComplete());
}

std::string ZarnTutorialStarter::GetStartingFTUE() const {
  std::string id = GetStartingFTUEFromRemoteConfig(m_core->Config().data);
  // A missing, empty or unreadable configuration ends up here alike, and the default of the game
  // data takes its place.
  if (id.empty()) {
    TryGetString(m_core->GameData()->general.sourceData, "defaultStartingTutorial", id, base::EOnNotFound::LogError);
  }
  return id;
}

std::string ZarnTutorialStarter::GetStartingFTUEFromRemoteConfig(const base::Value& configData) {
  std::string document;
  if (!TryGetString(configData, "ftue", document, base::EOnNotFound::Warning) || document.empty()) return {};
  try {
    // The entry is a text that itself holds a JSON document: {"start":"A"} gives A.
    return base::TextOf(base::DeserializeDictionary(document)["start"]);
  } catch (const std::exception&) {
    base::Logger::LogException(std::current_exception(), "Failed to deserialize ftue config info");
    return {};
  }
}

}  // namespace Kalvon::ZarnVorda
