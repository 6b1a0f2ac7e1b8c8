#pragma once
// Tells a match to readers.

#include <array>
#include <string>

#include "sim/host/play_recorder.h"

namespace Kalvon::ZarnVorda {

class Commentary {
 public:
  explicit Commentary(std::array<std::string, 2> teams) : m_teams(std::move(teams)) {}

  // Some lines for each play, with a headline where the ball changes sides.
  std::string Tell(const PlayRecord& play);

 private:
  std::string Headline(const PlayRecord& play);

  std::array<std::string, 2> m_teams;
  std::int32_t m_offense = -1;
};

}  // namespace Kalvon::ZarnVorda
