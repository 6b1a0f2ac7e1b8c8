/*
 * Builds tutorials from the rows of the game data, keeps a raw pointer to the one that runs, and
 * passes ticks on to it. Control enters a tutorial through StartTutorial, Resume or Update and
 * comes back through its completion event, which clears that pointer, tells the listeners and
 * saves. Saved progress is handed to tutorials that exist already, so the game data must be read
 * before it. Handlers are kept by interface type, each with a weak link to its owner's life.
 */
#include "sdk/tutorial/tutorial_manager.h"

#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/core_state.h"
#include "sdk/gamedata/error_codes.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/tutorial/offline_steps.h"

namespace Kalvon::SDK {

// Members are destroyed before the base class, so the lifetime is ended here, while they all still
// exist.
TutorialManager::~TutorialManager() { EndLifetime(); }

void TutorialManager::RegisterStepBuilder(std::vector<DefaultStepBuilder> builders) {
  for (DefaultStepBuilder& builder : builders) m_tutorialBuilder.RegisterStepBuilder(std::move(builder));
}

// The current pointer points into m_tutorials and is dropped before the map is cleared. All
// tutorials are made before the first step is read, because a step finds its tutorial by id; one
// that finds none is logged and left out.
void TutorialManager::InitializeFromGameData() {
  m_currentTutorial = nullptr;
  m_tutorials.clear();
  const GameData& gameData = *m_core.GameData();
  for (const Value& row : gameData.tutorialsData.Items()) AddTutorial(row);

  for (const Value& row : gameData.tutorialStepsData.Items()) {
    std::string id;
    Read(row, "tutorialId", id, EOnNotFound::LogError);
    if (Tutorial* tutorial = GetTutorial(id)) {
      tutorial->AddStep(row);
    } else {
      Logger::LogError(ErrorCodesCore::BootFailedToFindTutorialStep, "Couldn't find tutorial for step, tutorialId: {}",
                       id);
    }
  }
}

void TutorialManager::AddTutorial(const Value& row) {
  std::string id, name, description;
  std::int32_t version = 0;
  if (!Read(row, "id", id, EOnNotFound::LogError)) return;
  Read(row, "name", name, EOnNotFound::LogError);
  Read(row, "description", description, EOnNotFound::Nothing);
  Read(row, "version", version, EOnNotFound::Nothing);
  // The map ignores case, so "Intro" and "intro" count as the same id. The test must come before
  // the assignment below, which would otherwise replace and destroy the first tutorial.
  if (m_tutorials.contains(id)) throw std::runtime_error("Two tutorials have the id " + id);

  auto& tutorial = m_tutorials[id] = std::make_unique<Tutorial>(*this, id, name, description, version);
  tutorial->TutorialCompletedEvent.Add(*this, std::bind_front(&TutorialManager::OnTutorialCompleted, this));
}

bool TutorialManager::TutorialsAreSkipped() const {
  if (m_core.Config().skipTutorials) Logger::Log("Skipping tutorials!");
  return m_core.Config().skipTutorials;
}

// An empty document or skipped tutorials leave everything as built. Progress without a tutorial in
// the game data is logged and passed over, and the rest is still loaded.
void TutorialManager::LoadTutorialStatus(const Value& document) {
  if (document.Entries().empty()) {
    Logger::Log("No tutorial data");
    return;
  }
  if (TutorialsAreSkipped()) return;

  Value saved = ReadMap(document, "tutorials", EOnNotFound::LogError);
  for (const auto& [id, progress] : saved.Entries()) {
    if (Tutorial* tutorial = GetTutorial(id)) {
      tutorial->LoadProgressData(progress);
    } else {
      Logger::LogError(ErrorCodesCore::BootCanNotFindTutorialIdInGameData,
                       "Found saved data for tutorial ID but couldn't find it in gamedata; ID: {}", id);
    }
  }
  // This comes after the loop, as Resume asks whether the tutorial is completed and the offline
  // check asks for its step, and both depend on the progress loaded above.
  if (std::string current = base::TextOf(document["current"]); !current.empty()) Resume(current);
}

void TutorialManager::Resume(const std::string& id) {
  Logger::Log("Found tutorial in progress data id: {}", id);
  Tutorial* tutorial = GetTutorial(id);
  if (!tutorial) {
    Logger::LogError("Couldn't find saved tutorial in progress with ID: {}", id);
  } else if (tutorial->Completed()) {
    Logger::LogWarning(
        "Saved current tutorial was already completed or had no checkpoint identifier data. Setting current tutorial "
        "as None (null)");
  } else {
    m_currentTutorial = tutorial;
    Logger::Log("Resuming tutorial");
    // The offline mode is decided before the tutorial resumes, so that its steps already run in
    // the right mode.
    CheckForOfflineFTUE(id);
    tutorial->Resume();
  }
}

void TutorialManager::StartTutorial(std::string tutorialId, bool startIfCompleted) {
  if (TutorialsAreSkipped()) return;
  OnTutorialStarted.Raise(tutorialId);
  Logger::Log("Starting tutorial: {}", tutorialId);

  Tutorial* tutorial = GetTutorial(tutorialId);
  // Ids are compared exactly here: while "Intro" runs, a request for "intro" falls through to the
  // next branch and is refused as another tutorial.
  if (IsTutorialInProgress(tutorialId)) {
    Logger::LogWarning("Trying to start tutorial {} but it's already in progress. Ignoring command", tutorialId);
  } else if (m_currentTutorial) {
    Logger::LogError("Trying to initialize tutorial [{}] but there is another one in progress [{}]. Ignoring command",
                     tutorialId, m_currentTutorial->Id());
  } else if (!tutorial) {
    Logger::LogError("Couldn't find tutorial: {}", tutorialId);
  } else if (tutorial->Completed() && !startIfCompleted) {
    Logger::LogError("Trying to start a tutorial that has already been completed. ID: {}", tutorialId);
  } else {
    // Set before the call, because the first step runs inside it; a tutorial that ended there
    // would otherwise not be recognised by OnTutorialCompleted.
    m_currentTutorial = tutorial;
    tutorial->StartTutorial(startIfCompleted);
  }
}

void TutorialManager::Update() {
  // The gate is asked even when no tutorial runs. Its default answers false, so nothing ticks
  // until someone sets it.
  if (CanExecuteTutorialTick() && m_currentTutorial) m_currentTutorial->Update();
}

void TutorialManager::OnTutorialCompleted(Tutorial& tutorial) {
  if (&tutorial != m_currentTutorial) {
    Logger::LogError("Finished a different tutorial ({}) than the current one: {}", tutorial.Id(),
                     m_currentTutorial ? m_currentTutorial->Id() : "");
    return;
  }
  // A listener may start the tutorial that follows at once: with a save between the two, a player who quits there would
  // never get it.
  m_currentTutorial = nullptr;
  try {
    OnTutorialFinished.Raise(tutorial.Id());
  } catch (const std::exception&) {  // whatever a listener does, the tutorial is over
    Logger::LogException(std::current_exception(), "Exception in callback!");
  }
  // Saving last covers both changes: if a listener has started B after A, one document holds the
  // progress of A and names B as current.
  SaveTutorial();
}

// Always to the server, also from the offline section. All saves share the document: the repetition of an older one
// sends what is so by then, and undoes nothing.
void TutorialManager::SaveTutorial() {
  Value tutorials = Value::Map();
  for (const auto& [id, tutorial] : m_tutorials) tutorials.Set(id, tutorial->GetProgressData());
  m_progress.Set("tutorials", tutorials);
  // m_progress lives on between saves, so the key has to be erased when nothing runs; otherwise
  // the id of an earlier save would be sent again.
  m_currentTutorial ? m_progress.Set("current", m_currentTutorial->Id()) : m_progress.Erase("current");

  if (BackendClient* backend = m_core.BackendClient()) {
    // The task is kept for WaitForSave as well as detached, so the caller need not wait for the
    // answer.
    m_lastSave = base::WithoutResult(backend->SendTutorialProgress(m_progress, Transaction("SendTutorialData")));
    base::Detach(*m_lastSave);
  }
}

Task<> TutorialManager::WaitForSave() {
  if (m_lastSave) co_await *m_lastSave;
}

// Gives null for an unknown id. The pointer is good until InitializeFromGameData clears the map.
Tutorial* TutorialManager::GetTutorial(std::string_view id) const {
  auto found = m_tutorials.find(id);
  return found != m_tutorials.end() ? found->second.get() : nullptr;
}

bool TutorialManager::IsTutorialCompleted(std::string_view id) const {
  const Tutorial* tutorial = GetTutorial(id);
  if (!tutorial) Logger::LogError("Couldn't find tutorial");
  return tutorial && tutorial->Completed();
}

bool TutorialManager::IsTutorialInProgress(std::string_view id) const {
  return m_currentTutorial && m_currentTutorial->Id() == id;
}

// An entry whose owner has ended does not count as a handler, so it can be replaced even without
// overwrite.
void TutorialManager::StoreHandler(const std::type_info& type, HandlerEntry entry, bool overwrite) {
  if (!overwrite && HandlerOf(type, false)) {
    throw std::logic_error("There is a handler already for " + FullNameOf(type));
  }
  m_handlers.insert_or_assign(type, std::move(entry));
}

// The pointer was stored as exactly the interface that is its key, and the templates cast it back
// to the same one. An object with several interfaces may have a different address for each, so an
// entry must not be read under another type.
void* TutorialManager::HandlerOf(const std::type_info& type, bool expected) const {
  auto found = m_handlers.find(type);
  if (found != m_handlers.end() && !found->second.life.expired()) return found->second.handler;
  if (expected) Logger::LogError("Couldn't get handler for type {}", FullNameOf(type));
  return nullptr;
}

// Sets just the flag; CheckForOfflineFTUE and SetOfflineFTUEOff also switch the core.
void TutorialManager::SetOfflineFTUEMode(bool offline) {
  Logger::Log("Setting tutorial offline mode to: {}", base::TextOf(Value(offline)));
  m_offline = offline;
}

std::optional<std::int32_t> TutorialManager::IsTutorialOfflineFTUE(std::string_view id) const {
  if (const Tutorial* tutorial = GetTutorial(id)) return tutorial->IsOfflineTutorial();
  Logger::LogError("Couldn't find tutorial {}", id);
  return std::nullopt;
}

bool TutorialManager::CheckForOfflineFTUE(std::string_view id) {
  if (m_offline || IsTutorialCompleted(id)) return false;
  std::optional<std::int32_t> sectionEnd = IsTutorialOfflineFTUE(id);
  const Tutorial* tutorial = GetTutorial(id);
  // A section end exists only if the tutorial was found, so the pointer is not null in the second
  // test. The last step of the section still counts: with the end at 5, index 5 begins the mode
  // and index 6 does not.
  if (!sectionEnd || tutorial->CurrentIndex() > *sectionEnd) return false;

  Logger::Log("Set offline FTUE: True");
  SetOfflineFTUEMode(true);
  base::Detach(RevertFTUE(*tutorial, tutorial->CurrentIndex()));
  m_core.EnableOfflineTutorial();
  return true;
}

// The profile runs its edits in order, so the last step is undone first.
Task<> TutorialManager::RevertFTUE(const Tutorial& tutorial, std::int32_t stepIndex) {
  Logger::Log("Offline FTUE: Reverting user profile");
  const Tutorial::Steps& steps = tutorial.TutorialSteps();
  std::vector<Task<>> reverts;
  // With 8 steps and stepIndex 3 this visits 7, 6, 5 and 4; any index below 0 takes in all steps.
  // The count is signed, so an empty list starts at -1 and ends at once. All Revert calls are made
  // before the first wait, which keeps their order unbroken.
  for (auto index = std::ssize(steps) - 1; index > std::max(stepIndex, -1); --index) {
    if (auto* tip = dynamic_cast<ITutorialTip*>(steps[index].get())) reverts.push_back(tip->Revert());
  }
  for (const Task<>& revert : reverts) {
    // Each revert has its own try, so that one failure does not stop the wait for the others.
    try {
      co_await revert;
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Offline FTUE: a revert failed");
    }
  }
}

void TutorialManager::SetOfflineFTUEOff() {
  SetOfflineFTUEMode(false);
  m_core.DisableOfflineTutorialMode();
}

}  // namespace Kalvon::SDK
