#pragma once
// What screens ask about the first-run tutorial, to hold things back until it is over.

#include <string_view>

namespace Kalvon::ZarnVorda {

struct TutorialUtils {
  static bool OnFtue();  // it is running
  static bool IsFtueComplete();
  static bool IsFTUETutorialID(std::string_view tutorialId);
};

}  // namespace Kalvon::ZarnVorda
