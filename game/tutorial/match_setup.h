#pragma once
// What the screens show and the rules force in a tutorial's match. The script installs it, and it outlives the match.

#include <string>
#include <string_view>
#include <vector>

#include "sim/schema/enumerations.h"

namespace base {
class Value;
}

namespace Kalvon::ZarnVorda {

struct TutorialTackle {
  std::vector<ZarnPosition> canTackleBRunnerList;  // empty: all may
  std::vector<ZarnPosition> targetIgnoreList;      // no threats to the ball carrier

  std::string ToString() const;
};

struct TutorialMatchSetup {
  TutorialMatchSetup() = default;
  explicit TutorialMatchSetup(const base::Value& document);  // unlike the other, it forces no tackle unless told to

  // Names or numbers of roles, between commas. What is no role counts as the first one.
  void SetTacklerRolesFilter(std::string_view roles);
  void SetTargetIgnoreRoles(std::string_view roles);
  std::string ToString() const;

  bool showCardOnDragOverField = false;
  bool alwaysShowPlayArea = false;
  bool showSetPlayButton = false;
  bool animateResultScreen = false;
  bool animateResultScreenBigWin = false;
  bool hidePopupWhenDraggingCard = false;
  bool canShowHalfTimeBanner = true;
  bool canShowTouchDownBanner = true;
  bool forceTackle = true;  // the next one decides, not the runner's state
  bool canTackleRunner = true;
  bool ignoreFreeUnitsInTackle = false;
  TutorialTackle tutorialTackleData;
};

}  // namespace Kalvon::ZarnVorda
