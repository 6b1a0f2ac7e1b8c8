#pragma once
// Tells a match to readers.

#include <array>
#include <string>

#include "sim/host/play_recorder.h"

namespace Kalvon::ZarnVorda {

class Commentary {
 public:
  explicit Commentary(std::array<std::string, 2> teams) : m_teams(std::move(teams)) {}

  std::string Title() const;
  std::string Verdict() const;

  // Some lines for each play, with a headline where the ball changes sides.
  std::string Tell(const PlayRecord& play);
  std::string Tell(std::string_view event) const;  // half time, overtime

 private:
  std::string Headline(const PlayRecord& play);
  std::string Score() const;

  std::array<std::string, 2> m_teams;
  std::array<std::int32_t, 2> m_score{};
  std::int32_t m_offense = -1;  // of the last headline
};

}  // namespace Kalvon::ZarnVorda
