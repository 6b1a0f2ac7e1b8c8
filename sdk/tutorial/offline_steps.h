#pragma once
// The offline section of the first run. A new player's profile already holds what the tutorial is going to present: a
// chest, an upgrade, trophies. The script names each in a tip; when the section begins, the tips are undone in the
// local profile, so that the player can earn them before the server's profile comes back.

#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::SDK {

// Begins the section, or ends it.
class OfflineFTUE : public TutorialStep {
 public:
  explicit OfflineFTUE(const StepRow& row) : m_offline(row.JsonBool(0)) {}
  bool Offline() const { return m_offline; }

 private:
  void Execute() override;

  bool m_offline;
};

class ITutorialTip {
 public:
  virtual ~ITutorialTip() = default;
  virtual base::Task<> Revert() = 0;  // ends when the profile's next update has applied it
};

// Argument 0 is the kind of tip; none for an unknown one.
std::unique_ptr<TutorialStep> BuildTutorialTip(const StepRow& row);

// Claims an item, once a second until it is granted. Offline that is a timed chest.
class ClaimItemStep : public TutorialStep, public ITutorialTip {
 public:
  explicit ClaimItemStep(const StepRow& row) : m_claimId(row.GetStringArg(0)), m_itemId(row.GetStringArg(1)) {}
  base::Task<> Revert() override;

 private:
  void Execute() override { base::Detach(Claim()); }
  base::Task<> Claim();

  std::string m_claimId, m_itemId;
};

}  // namespace Kalvon::SDK
