#pragma once
// What screens ask about the first-run tutorial, to hold things back until it is over.

#include <string_view>

namespace engine {
class Routine;
}

namespace Kalvon::ZarnVorda {

struct TutorialUtils {
  static bool OnFtue();          // it is running
  static bool IsFtueComplete();  // also where tutorials are switched off: nothing may wait for one there
  static bool IsFTUETutorialID(std::string_view tutorialId);
  static engine::Routine WaitFTUEDependencies();  // until these can be answered
};

}  // namespace Kalvon::ZarnVorda
