/*
 * Plays a list of steps, one at a time, driven by Update. A completed step is reported, then
 * NextStep leaves it and enters the following one, until the list ends and TutorialCompletedEvent
 * is raised. Progress is saved as a completed flag and the id of the last checkpoint reached. To
 * continue a saved tutorial, add its steps first, then call LoadProgressData, which looks for the
 * checkpoint among them, and then Resume.
 */
#include "sdk/tutorial/tutorial.h"

#include "sdk/analytics/analytics.h"
#include "sdk/core/core_state.h"
#include "sdk/gamedata/rows.h"
#include "sdk/tutorial/offline_steps.h"
#include "sdk/tutorial/sdk_steps.h"

namespace Kalvon::SDK {

Tutorial::Tutorial(TutorialManager& manager, std::string id, std::string name, std::string description,
                   std::int32_t version)
    : m_manager(manager),
      m_tutorialId(std::move(id)),
      m_name(std::move(name)),
      m_description(std::move(description)),
      m_tutorialVersion(version) {}

Tutorial::~Tutorial() { LeaveStep(); }

void Tutorial::AddStep(const Value& row) {
  std::unique_ptr<TutorialStep> step = m_manager.TutorialBuilder().BuildStep(row);
  if (!step) return Logger::LogError("Couldn't create tutorial step from data: \n{}", base::WriteJson(row));
  // Set after construction, so a step's constructor cannot use its manager yet.
  step->m_manager = &m_manager;
  m_tutorialSequence.push_back(std::move(step));
}

TutorialStep* Tutorial::CurrentTutorialInstruction() const {
  bool atStep = m_currentIndex >= 0 && m_currentIndex < std::ssize(m_tutorialSequence);
  return atStep ? m_tutorialSequence[m_currentIndex].get() : nullptr;
}

void Tutorial::StartTutorial(bool startIfCompleted) {
  if (m_completed && !startIfCompleted) {
    Logger::LogError("Trying to start a tutorial that has already been completed. ID: {}", m_tutorialId);
    return;
  }
  // Has to precede the reset of m_currentIndex, which is what identifies the step to leave. From
  // -1, NextStep then enters step 0.
  LeaveStep();
  m_completed = m_pendingExecution = false;
  m_currentCheckpoint.reset();
  m_currentIndex = -1;
  NextStep();
}

void Tutorial::Update() {
  // NextStep enters the step after the current one, so the index goes back by one to have the
  // current step itself entered: 0 becomes -1, and step 0 starts. The flag is cleared in the same
  // expression, so this happens once.
  if (std::exchange(m_pendingExecution, false)) {
    --m_currentIndex;
    NextStep();
    return;
  }
  if (m_completed || !CurrentTutorialInstruction()) return;

  do {
    if (CurrentTutorialInstruction()->Completed()) {
      Report(Analytics::EventTag::Ftue_step_completed);
      NextStep();
    } else {
      CurrentTutorialInstruction()->Poll();
    }
  } while (!m_completed && CurrentTutorialInstruction()->Completed());
}

void Tutorial::NextStep() {
  // With three steps and index 2 the tutorial is over. The index is not advanced, so the final
  // report still names the last step.
  if (m_currentIndex + 1 >= std::ssize(m_tutorialSequence)) return CompleteTutorial();
  LeaveStep();
  TutorialStep& step = *m_tutorialSequence[++m_currentIndex];
  if (AtFirstStep()) {
    Analytics::SendTutorialEvent(Analytics::EventTag::Ftue_startFirstTime, "0", step.Tag(), m_tutorialId,
                                 m_tutorialVersion);
  }
  // Other steps leave the earlier id in place, so the player resumes from the last checkpoint
  // passed.
  if (auto* checkpoint = dynamic_cast<Checkpoint*>(&step)) m_currentCheckpoint = checkpoint->CheckPointId();
  Report(Analytics::EventTag::Ftue_start);
  Logger::Log("NextTutorialStep: Index: [{}] ; Step: [{}]", m_currentIndex, FullNameOf(typeid(step)));
  step.Enter();
}

void Tutorial::LeaveStep() {
  if (TutorialStep* step = CurrentTutorialInstruction()) step->Leave();
}

// The state is final before the event is raised, so listeners see a completed tutorial, and
// clearing the pending flag keeps a later Update from starting a step again.
void Tutorial::CompleteTutorial() {
  LeaveStep();
  Logger::Log("Tutorial completed");
  m_completed = true;
  m_pendingExecution = false;
  TutorialCompletedEvent.Raise(*this);
  Report(Analytics::EventTag::Ftue_complete);
}

void Tutorial::SkipTutorialForced() {
  if (m_completed) {
    Logger::LogWarning("Tutorial already completed!");
  } else {
    CompleteTutorial();
  }
}

void Tutorial::Report(Analytics::EventTag event) const {
  const TutorialStep* step = CurrentTutorialInstruction();
  std::string name = std::to_string(m_currentIndex);
  // A step without a tag is reported by its index: step 4 sends "4" twice, or "4" and "intro" if
  // that is its tag.
  Analytics::SendTutorialEvent(event, name, step && !step->Tag().empty() ? step->Tag() : name, m_tutorialId,
                               m_tutorialVersion);
}

Value Tutorial::GetProgressData() const {
  return Value::Map(
      {{"completed", m_completed}, {"checkpoint", m_currentCheckpoint ? Value(*m_currentCheckpoint) : Value()}});
}

void Tutorial::LoadProgressData(const Value& progress) {
  Read(progress, "completed", m_completed);
  std::string saved;
  bool hasCheckpoint = Read(progress, "checkpoint", saved, EOnNotFound::Warning);
  // A completed tutorial needs no position, so the index stays as it was.
  if (m_completed) return;
  if (!hasCheckpoint) {
    m_currentIndex = 0;
    m_currentCheckpoint.reset();
    return;
  }

  // An empty id skips the search and ends as completed, like an id that is not found. If two
  // checkpoints share an id, the first one wins.
  for (std::int32_t index = 0; index < std::ssize(m_tutorialSequence) && !saved.empty(); ++index) {
    auto* checkpoint = dynamic_cast<Checkpoint*>(m_tutorialSequence[index].get());
    if (checkpoint && checkpoint->CheckPointId() == saved) {
      m_currentIndex = index;
      m_currentCheckpoint = saved;
      return;
    }
  }
  Logger::Log("Loading saved tutorial found with no checkpoint data, skipping (Setting as completed)");
  m_completed = true;
}

void Tutorial::Resume() {
  m_currentIndex = std::max(m_currentIndex, 0);  // nothing but its name was saved: it starts over
  // A loaded checkpoint is marked complete without being executed, so it does not save again. With
  // the checkpoint at index 3, the next Update enters step 4. Any other step has not been entered
  // yet and is left for Update to start.
  if (auto* checkpoint = dynamic_cast<Checkpoint*>(CurrentTutorialInstruction())) {
    checkpoint->ResumeTutorial();
  } else {
    m_pendingExecution = true;
  }
}

// Searches from the end, so of several such steps the last one's index is returned; nullopt means
// that the script has none.
std::optional<std::int32_t> Tutorial::IsOfflineTutorial() const {
  for (auto index = static_cast<std::int32_t>(m_tutorialSequence.size()) - 1; index >= 0; --index) {
    auto* step = dynamic_cast<OfflineFTUE*>(m_tutorialSequence[index].get());
    if (step && !step->Offline()) return index;
  }
  return std::nullopt;
}

}  // namespace Kalvon::SDK
