#pragma once
// What a tutorial holds to while it runs. Exists only in local matches; the tutorial's steps change it between ticks.

#include <optional>
#include <vector>

#include "platform/simulation/assets.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

class TutorialRules : public AssetOf<TutorialRules> {
 public:
  static const TutorialRules* Current();  // none outside a tutorial

  std::optional<bool> canTackleRunner;             // set while tackles are forced to succeed or to fail
  std::vector<ZarnPosition> canTackleBRunnerList;  // the only roles that tackle the runner; empty for all
  bool ignoreFreeUnitsInTackle = false;
  std::vector<ZarnPosition> targetIgnoreList;  // roles that blockers leave alone
  std::optional<PlayType> forcedPlayType;
};

}  // namespace Kalvon::ZarnVorda
