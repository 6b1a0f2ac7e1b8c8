/*
 * Finds the current tutorial rules through a link created on first use.
 */
#include "sim/rules/tutorial_rules.h"

namespace Kalvon::ZarnVorda {

const TutorialRules* TutorialRules::Current() {
  static const AssetLink<TutorialRules> link{"tutorial_rules"};
  return link.Instance();
}

}  // namespace Kalvon::ZarnVorda
