#pragma once
// How many rewarded ads the player has left at each placement. The backend keeps it; the client only reads.

#include <map>
#include <optional>
#include <string>

#include "platform/base/value.h"

namespace Kalvon::SDK {

// A window in which so many ads remain. Times are Unix milliseconds.
struct WatchToEarnProfileDataEntry {
  std::int64_t startedAt = 0;
  std::optional<std::int64_t> finishAt;
  std::int32_t remainingAds = 0;
};

class WatchToEarnProfileData {
 public:
  void LoadFromDeserializedObject(const base::Value& profile);  // the whole document; incomplete entries are left out

  // For the running core's player. An ad is offered only when both are true.
  bool HasRemainingAds(std::string_view placementId) const;
  bool HasRewardedSegment(std::string_view placementId) const;

 private:
  std::map<std::string, WatchToEarnProfileDataEntry, std::less<>> m_entries;
};

}  // namespace Kalvon::SDK
