#pragma once
// The small records of a profile: account dates, alias, streak, clock offset, last match.

#include <cstdint>
#include <string>

#include "platform/base/date_time.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

struct TitleInfo {
  std::string origination;
  base::DateTime createdDT;
  base::DateTime lastLoginDT;
  base::DateTime firstLoginDT;
  bool isBanned = false;
  std::string titlePlayerAccount;

  TitleInfo() = default;
  explicit TitleInfo(const base::Value& titleInfo);  // a date that cannot be read is an exception
};

struct InfoAlias {
  std::string alias;  // without blanks at its ends
  std::int32_t changesCount = 0;
  std::int64_t lastChange = 0;
  bool canChange = true;

  InfoAlias() = default;
  explicit InfoAlias(const base::Value& aliasInfo);
};

struct Streak {
  std::int32_t win = 0;
  std::int32_t lose = 0;

  Streak() = default;
  explicit Streak(const base::Value& streak);
  std::string ToString() const;  // "3/0"
};

// A developer's shift of one player's clock. Only a shift into the future counts.
struct TimeWarp {
  std::int64_t milliseconds = 0;

  base::DateTime Apply(base::DateTime time) const { return time + Shift(); }
  std::int64_t Apply(std::int64_t time) const { return time + Shift(); }
  std::int64_t Subtract(std::int64_t time) const { return time - Shift(); }
  std::int64_t Shift() const { return milliseconds > 0 ? milliseconds : 0; }
};

struct LastMatchInfoData {
  std::string matchId;
  std::string matchType;
  std::string event;
  std::int64_t startedAt = 0;
  std::int64_t finishedAt = 0;  // 0 until the backend has closed the match

  LastMatchInfoData() = default;
  explicit LastMatchInfoData(const base::Value& lastMatchInfo);
  bool IsUnfinishedMatch() const { return finishedAt == 0 && !matchId.empty(); }
};

// An entry of the document's "kalvonAdminRewards".
struct ProfileAdminReward {
  std::string rewardId;
  std::string inboxMessageId;
  bool claimed = false;

  explicit ProfileAdminReward(const base::Value& reward);
};

}  // namespace Kalvon::SDK
