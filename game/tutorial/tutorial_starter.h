#pragma once
// Starts the first-run tutorial for a player who has not done it. It decides once,
// on the first tick on which tutorials may run.

#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

// Knows one tutorial only, "FTUE".
class TutorialStarter {
 public:
  virtual ~TutorialStarter() = default;
  void Initialize(SDK::Core& core);

 protected:
  virtual void CheckFTUE();
  void StartUnlessDone(const std::string& tutorialId, bool isDone);
  void FinishCheckFTUE() { m_ticks.End(); }

  SDK::Core* m_core = nullptr;

 private:
  base::Subscription m_ticks;
};

// The game data lists the first-run tutorials, the configuration may choose among them, and any one of them counts.
class ZarnTutorialStarter : public TutorialStarter {
 public:
  // Empty, or false, without a core or its game data.
  static std::vector<std::string> SupportedTutorialIDs();
  static bool OnFtue();
  static bool IsFTUEComplete();

  std::string GetStartingFTUE() const;
  static std::string GetStartingFTUEFromRemoteConfig(const base::Value& configData);  // empty: no choice

 private:
  void CheckFTUE() override;
};

}  // namespace Kalvon::ZarnVorda
