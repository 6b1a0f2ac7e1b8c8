/*
 * Turns a tutorial's JSON document into the switches and role lists of a match setup, and prints
 * them for logs. The constructor starts from the defaults in the header and overwrites only what
 * the document holds. Role lists pass through the same setters that other code can call later, and
 * each call replaces the whole list. Parsing is lenient: an unknown role is replaced rather than
 * refused.
 */
#include "game/tutorial/match_setup.h"

#include "platform/base/json_tools.h"
#include "platform/base/text.h"

namespace Kalvon::ZarnVorda {
namespace {

// Order and duplicates are kept. Spaces around a name do no harm: "OLine, Foo" gives OLine and
// then DCornerback, since Foo is no role.
std::vector<ZarnPosition> ParseRoles(std::string_view text) {
  std::vector<ZarnPosition> roles;
  for (std::string_view piece : base::Split(text, ',')) {
    roles.push_back(base::ParseEnum<ZarnPosition>(base::Trim(piece)).value_or(ZarnPosition::DCornerback));
  }
  return roles;
}

std::string NamesOfRoles(const std::vector<ZarnPosition>& roles) {
  std::vector<std::string_view> names;
  for (ZarnPosition role : roles) names.push_back(base::NameOf(role));
  return fmt::format("{}", fmt::join(names, ","));
}

}  // namespace

std::string TutorialTackle::ToString() const {
  return fmt::format("Roles that can tackle ball runner: {}\nRoles to be ignored as target: {}",
                     NamesOfRoles(canTackleBRunnerList), NamesOfRoles(targetIgnoreList));
}

TutorialMatchSetup::TutorialMatchSetup(const base::Value& document) : forceTackle(false) {
  // The pairs hold references, so the loop below writes straight into the members. A key may
  // differ from its member, as canShowTDBanner does.
  const std::pair<std::string_view, bool&> flags[] = {
      {"showCardOnDragOverField", showCardOnDragOverField},
      {"alwaysShowPlayArea", alwaysShowPlayArea},
      {"showSetPlayButton", showSetPlayButton},
      {"animateResultScreen", animateResultScreen},
      {"animateResultScreenBigWin", animateResultScreenBigWin},
      {"hidePopupWhenDraggingCard", hidePopupWhenDraggingCard},
      {"canShowHalfTimeBanner", canShowHalfTimeBanner},
      {"canShowTDBanner", canShowTouchDownBanner},
      {"forceTackle", forceTackle},
      {"canTackleRunner", canTackleRunner},
      {"ignoreFreeUnitsInTackle", ignoreFreeUnitsInTackle},
  };
  // Each flag is also its own fallback, and so a missing key leaves it as it was.
  for (const auto& [key, flag] : flags) base::TryGetBool(document, key, flag, base::EOnNotFound::Nothing, flag);

  // Shared by both reads, but used only after one has succeeded, so the first list's text cannot
  // slip into the second.
  std::string roles;
  if (TryGetString(document, "zarnPositionsTackleFilter", roles, base::EOnNotFound::Nothing)) {
    SetTacklerRolesFilter(roles);
  }
  if (TryGetString(document, "tacklersIgnoreRolesFilter", roles, base::EOnNotFound::Nothing)) {
    SetTargetIgnoreRoles(roles);
  }
}

void TutorialMatchSetup::SetTacklerRolesFilter(std::string_view roles) {
  tutorialTackleData.canTackleBRunnerList = ParseRoles(roles);
}

void TutorialMatchSetup::SetTargetIgnoreRoles(std::string_view roles) {
  tutorialTackleData.targetIgnoreList = ParseRoles(roles);
}

// The role lists are not in this text; TutorialTackle prints them itself.
std::string TutorialMatchSetup::ToString() const {
  auto text = [](bool flag) { return flag ? "True" : "False"; };
  return fmt::format(
      "[TutorialMatchSetup] showCardOnDragOverField: {}\nalwaysShowPlayArea: {}\nshowSetPlayButton : {}\n"
      "animateResultScreen : {}\nanimateResultScreenBigWin : {}\nhidePopupWhenDraggingCard: {}\n"
      "canShowHalfTimeBanner: {}\ncanShowTouchDownBanner: {}\nforceTackle: {}\ncanTackle: {}",
      text(showCardOnDragOverField), text(alwaysShowPlayArea), text(showSetPlayButton), text(animateResultScreen),
      text(animateResultScreenBigWin), text(hidePopupWhenDraggingCard), text(canShowHalfTimeBanner),
      text(canShowTouchDownBanner), text(forceTackle), text(canTackleRunner));
}

}  // namespace Kalvon::ZarnVorda
