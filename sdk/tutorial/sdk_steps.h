#pragma once
// The steps that any game can script: popups, highlights, waits, checkpoints, a match, and the offline first run.

#include <vector>

#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::SDK {

std::vector<DefaultStepBuilder> SdkTutorialStepBuilders();

// Saves the progress. A player who quits goes on after the last one that he has passed.
class Checkpoint : public TutorialStep {
 public:
  explicit Checkpoint(const StepRow& row) : m_checkPointId(row.GetStringArg(0)) {}

  const std::string& CheckPointId() const { return m_checkPointId; }
  void ResumeTutorial() { Complete(); }

 private:
  void Execute() override;

  std::string m_checkPointId;
};

}  // namespace Kalvon::SDK
