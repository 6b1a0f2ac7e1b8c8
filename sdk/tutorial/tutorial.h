#pragma once
// One scripted sequence of steps, and how far the player has come in it.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/value.h"
#include "sdk/analytics/event_tags.h"

namespace Kalvon::SDK {

class TutorialManager;
class TutorialStep;

class Tutorial {
 public:
  using Steps = std::vector<std::unique_ptr<TutorialStep>>;

  Tutorial(TutorialManager& manager, std::string id, std::string name, std::string description, std::int32_t version);
  ~Tutorial();

  TutorialManager& Manager() const { return m_manager; }
  const std::string& Id() const { return m_tutorialId; }
  const std::string& Name() const { return m_name; }
  const std::string& Description() const { return m_description; }
  std::int32_t Version() const { return m_tutorialVersion; }

  void AddStep(const base::Value& row);  // a row that gives no step is logged and dropped
  const Steps& TutorialSteps() const { return m_tutorialSequence; }
  TutorialStep* CurrentTutorialInstruction() const;
  std::int32_t CurrentIndex() const { return m_currentIndex; }  // -1 before the first step
  bool AtFirstStep() const { return m_currentIndex == 0; }
  bool Completed() const { return m_completed; }

  void StartTutorial(bool startIfCompleted);
  void Update();  // goes on for as long as steps complete
  void NextStep();
  void CompleteTutorial();
  void SkipTutorialForced();  // the remaining steps are neither executed nor reverted

  // {"completed", "checkpoint"}. A checkpoint that no step bears any more completes the tutorial.
  base::Value GetProgressData() const;
  void LoadProgressData(const base::Value& progress);
  void Resume();  // the next tick goes on after the loaded checkpoint, or without one from the start
  bool PendingExecution() const { return m_pendingExecution; }
  void SetCheckpoint(std::string id) { m_currentCheckpoint = std::move(id); }

  std::optional<std::int32_t> IsOfflineTutorial() const;  // the last step that switches the offline mode off

  base::Event<Tutorial&> TutorialCompletedEvent;

 private:
  void LeaveStep();
  void Report(Analytics::EventTag event) const;

  TutorialManager& m_manager;
  std::string m_tutorialId;
  std::string m_name;
  std::string m_description;
  std::int32_t m_tutorialVersion;
  Steps m_tutorialSequence;
  std::int32_t m_currentIndex = -1;
  std::optional<std::string> m_currentCheckpoint;
  bool m_completed = false;
  bool m_pendingExecution = false;
};

}  // namespace Kalvon::SDK
