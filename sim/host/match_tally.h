#pragma once
// The figures of many matches, added up.

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "sim/host/play_recorder.h"

namespace Kalvon::ZarnVorda {

// One counter per name, so that tallies of several processes can be sent as text and added.
class MatchTally {
 public:
  void Add(std::string_view name, std::int64_t count = 1);
  std::int64_t operator[](std::string_view name) const;

  void Add(const PlayRecord& play);
  void AddResult(std::int32_t home, std::int32_t away);

  std::string ToText() const;  // "count name" in lines
  void AddText(std::string_view text);
  std::string Table() const;  // for people

 private:
  std::map<std::string, std::int64_t, std::less<>> m_counts;
};

}  // namespace Kalvon::ZarnVorda
