#pragma once
// Hands the tutorial's choices to the simulation. Only a match on this device alone gets them:
// any other would play out differently here.

#include <memory>

#include "game/tutorial/handlers.h"
#include "platform/base/lifetime.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class TutorialRules;

class TutorialRulesFeed : public base::Lifetime, public IQBCommand {
 public:
  explicit TutorialRulesFeed(SDK::Core& core);

  // The number of a PlayType. It holds to the end of the match.
  std::int32_t ForcedPlayType() const override;
  void SetForcedPlayType(std::int32_t playType) override;

 private:
  void OnMatchInit();
  void Update();

  SDK::Core& m_core;
  std::shared_ptr<TutorialRules> m_rules;
};

}  // namespace Kalvon::ZarnVorda
